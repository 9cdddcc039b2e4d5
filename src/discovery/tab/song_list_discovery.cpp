#include "discovery/tab/song_list_discovery.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/config_manager.h"
#include "discovery/items/song_card_ugui.h"
#include "discovery/packs/song_pack_ugui.h"
#include "discovery/tab/songs_of_rows.h"
#include "engine/data/text.h"
#include "playerdata/player_data_service.h"

DESCRIBE(SongListDiscovery) {
  base<BaseListDiscovery>();
  field("list", &SongListDiscovery::list).Required();
  field("noItemObj", &SongListDiscovery::noItemObj).Required();
}

void SongListDiscovery::InitSongs(BackupSongListDiscovery songs) {
  object().SetActive(true);
  // A row with a number below 0 stands for that album. The first one is the list's own.
  if (!songs.data.empty() && songs.data.front()->packid < 0) songs.data.erase(songs.data.begin());
  songs_ = std::move(songs);
  if (songs_.description.empty()) {
    SetTitle(songs_.title, songs_.played, songs_.total, true);
  } else {
    SetTitleAndDescription(songs_.title, songs_.description);
  }
  noItemObj->SetActive(songs_.data.empty());
  list->Show(int(songs_.data.size()) + (songs_.forSale ? 1 : 0), [this](int index) { return OnGetItemByIndex(index); });
  if (songs_.pos.x > 0 || songs_.pos.y > 0) list->MoveTo(int(songs_.pos.x), songs_.pos.y);
}

SceneObject* SongListDiscovery::OnGetItemByIndex(int index) {
  if (songs_.forSale && index-- == 0) return ShowAlbumCard(songs_.forSale, true);
  const SongRow& song = songs_.data[size_t(index)];
  if (song->packid >= 0) return &Orvane::Cantrels::ShowSongCard(*list, song, index, "discovery");
  const auto& albums = ConfigManager::Instance()->configSongPack;
  const auto album = albums ? albums->GetPackById(-song->packid) : nullptr;
  return album ? ShowAlbumCard(album, false) : nullptr;
}

SceneObject* SongListDiscovery::ShowAlbumCard(const std::shared_ptr<ConfigSongPackItem>& album, bool isFixed) {
  SceneObject& view = list->Take("ItemSongPack");
  SongPackUGUI& card = *view.Get<SongPackUGUI>();
  card.araw->SetActive(!isFixed);  // its songs stand below
  card.SetUp(album);
  card.UpdateTheme();
  return &view;
}

// Lists that belong to a collection of the content service begin anew.
BackupSongListDiscovery SongListDiscovery::GetBackupSongList() const {
  using Kind = BackupSongListDiscovery::Kind;
  BackupSongListDiscovery kept = songs_;
  const auto [row, distance] = list->Place();
  const bool isCollection = kept.typePlayed == Kind::kGenre || kept.typePlayed == Kind::kArtist ||
                            (kept.typePlayed == Kind::kAlbum && !Trim(kept.qrdID).empty());
  kept.pos = isCollection ? Vec2() : Vec2{float(row), distance};
  return kept;
}

void SongListDiscovery::RefreshKept(BackupSongListDiscovery& songs) {
  const auto player = PlayerDataService::Instance();
  switch (songs.typePlayed) {
    case BackupSongListDiscovery::kFavourites: songs.data = FavouriteSongs(); break;
    case BackupSongListDiscovery::kGenre: songs.played = player->NumPlayedByGenre(songs.genre); break;
    case BackupSongListDiscovery::kAlbum:
      if (!songs.data.empty()) songs.played = player->NumPlayedByAlbum(std::abs(songs.data.front()->packid));
      if (songs.forSale && player->GetPlayerData().songpack_buy.Has(std::to_string(songs.forSale->id))) {
        songs.forSale = nullptr;  // its card has gone
        songs.pos.x = std::max(0.0f, songs.pos.x - 1);
      }
      break;
    default: break;
  }
}
