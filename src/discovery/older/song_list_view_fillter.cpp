#include "discovery/older/song_list_view_fillter.h"

#include "base/game_const.h"
#include "catalogue/songs/config_song_pack.h"
#include "config/config_manager.h"
#include "discovery/items/song_card_ugui.h"
#include "discovery/packs/song_pack_ugui.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "playerdata/player_data_service.h"

DESCRIBE(SongListViewFillter) {
  using List = SongListViewFillter;
  field("itemScrollList", &List::itemScrollList).Required();
  field("nothing", &List::nothing).Required();
  method("ShowSongs", &List::ShowTab<SongListTabType::SONGS>);
  method("ShowPremium", &List::ShowTab<SongListTabType::PREMIUM>);
  method("ShowFavourites", &List::ShowTab<SongListTabType::FARIVOTE>);
  method("ShowAlbums", &List::ShowTab<SongListTabType::ALBUM>);
}

namespace {

constexpr int kEveryInstrument = -2;

// Where a tab was left; none for tabs that begin at the top.
float* PlaceOfTab(SongListTabType tab) {
  auto& now = GameConst::Now();
  switch (tab) {
    case SongListTabType::SONGS: return &now.SONGLIST_SONGS_POS_Y;
    case SongListTabType::NORMAL: return &now.SONGLIST_NORMAL_POS_Y;
    case SongListTabType::PREMIUM: return &now.SONGLIST_PREMIUM_POS_Y;
    case SongListTabType::FARIVOTE: return &now.SONGLIST_FAVORITE_POS_Y;
    case SongListTabType::CHART: return &now.SONGLIST_EVENT_POS_Y;
    case SongListTabType::ALBUM: return &now.SONGLIST_ALBUM_POS_Y;
    default: return nullptr;
  }
}

}  // namespace

void SongListViewFillter::OnFirstFrame() {
  LoadForSample(*this, [this] {
    const auto last = SongListTabType(GameConst::Now().SONGLIST_CHACHE_TAB);
    SetType(last == SongListTabType::NONE ? SongListTabType::SONGS : last);
  });
}

void SongListViewFillter::SetType(SongListTabType type) {
  if (type == _type) return;
  CachePosSongList();
  _type = type;
  UpdateSongsList();
}

bool SongListViewFillter::SetDefaultTab() {
  if (_type == SongListTabType::SONGS) return false;
  SetType(SongListTabType::SONGS);
  return true;
}

void SongListViewFillter::UpdateSongsList() {
  AddItemsCustom();
  nothing->SetActive(dataItem.empty());
  itemScrollList->Show(int(dataItem.size()), [this](int index) { return MakeRow(index); });
  ReturnPosSongList();
}

void SongListViewFillter::AddItemsCustom() {
  dataItem.clear();
  const auto config = ConfigManager::Instance();
  if (const auto songs = config->configSongData()) {
    for (const SongRow& song : songs->GetSongListFilter(_type, kEveryInstrument)) dataItem.push_back({.song = song});
  }
  if (_type != SongListTabType::ALBUM || !config->configSongPack) return;
  for (const auto& album : config->configSongPack->GetAllPacks()) {
    const size_t place = size_t(std::max(album->position, 0));
    if (place >= 1 && place <= dataItem.size() + 1) dataItem.insert(dataItem.begin() + ptrdiff_t(place) - 1, {.album = album});
  }
}

SceneObject* SongListViewFillter::MakeRow(int index) {
  const Entry& entry = dataItem[size_t(index)];
  if (entry.song) return &Orvane::Cantrels::ShowSongCard(*itemScrollList, entry.song, index, "songlist");
  SceneObject& view = itemScrollList->Take("ItemSongPack");
  SongPackUGUI& card = *view.Get<SongPackUGUI>();
  card.SetUp(entry.album);
  card.UpdateTheme();
  return &view;
}

void SongListViewFillter::ReturnPosSongList() {
  const float* const place = PlaceOfTab(_type);
  const bool isAboutLevels = _type == SongListTabType::SONGS || _type == SongListTabType::NORMAL;
  if (isAboutLevels && !std::exchange(GameConst::Now().SONGLIST_FORCELEVEL, true)) {
    const int level = PlayerDataService::Instance()->GetPlayerData().Level();
    const auto first = std::find_if(dataItem.begin(), dataItem.end(),
                                    [level](const Entry& entry) { return entry.song && entry.song->levelUnlock >= level; });
    if (first != dataItem.end()) itemScrollList->MoveTo(int(first - dataItem.begin()));
  } else if (place && *place >= 0) {
    itemScrollList->View().SetOffset({0, *place});
  }
}

void SongListViewFillter::CachePosSongList() {
  if (_type == SongListTabType::NONE) return;
  if (float* const place = PlaceOfTab(_type)) *place = itemScrollList->View().Offset().y;
  GameConst::Now().SONGLIST_CHACHE_TAB = int(_type);
}
