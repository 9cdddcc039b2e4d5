/*
 * Builds the tabbed song list as a flat vector of entries and turns them into recycled rows on
 * demand. A change of tab or category, a sign-in or other news leads to ShowSongs, which rebuilds
 * dataItem, hands its size to the scroll list and lets MakeRow fill a row by its index. Scroll
 * offsets and the last tab are kept in GameConst::Now, outside this component. An offset is filed
 * under the current tab, so it has to be saved before _type changes.
 */
#include "discovery/older/song_list_view_fillter.h"

#include "ads/cross_promotion/cross_promotion.h"
#include "base/game_const.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/local_song.h"
#include "config/config_manager.h"
#include "config/text/localization.h"
#include "discovery/older/chart_ranking_manager.h"
#include "discovery/older/local_song_pack.h"
#include "discovery/older/song_item_view.h"
#include "discovery/packs/song_pack_ugui.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "results/rewards/level_reward_card.h"

DESCRIBE(SongListViewFillter) {
  using List = SongListViewFillter;
  field("itemScrollList", &List::itemScrollList).Required();
  field("nothing", &List::nothing).Required();
  field("nothingText", &List::nothingText).Required();
  method("ShowSongs", &List::ShowTab<SongListTabType::SONGS>);
  method("ShowPremium", &List::ShowTab<SongListTabType::PREMIUM>);
  method("ShowFavourites", &List::ShowTab<SongListTabType::FARIVOTE>);
  method("ShowChart", &List::ShowTab<SongListTabType::CHART>);
  method("ShowAlbums", &List::ShowTab<SongListTabType::ALBUM>);
  method("ShowAll", &List::ShowCategory<ConfigSongData::kEveryCategory>);
  method("ShowPiano", &List::ShowCategory<1>);
  method("ShowBand", &List::ShowCategory<2>);
  method("ShowGuitar", &List::ShowCategory<3>);
}

namespace {

// Where a tab was left; none for tabs that begin at the top.
float* PlaceOfTab(SongListTabType tab) {
  // The pointer leads into the shared state itself, so the same lookup serves for reading a place
  // and for writing it.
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

template <class Row, class Fill>
SceneObject* ShowRow(RecyclingList& list, const char* pattern, Fill fill) {
  // The view comes from the list's pattern of that name, and a Row component must be on it, since
  // the result of Get is used unchecked.
  SceneObject& view = list.Take(pattern);
  fill(*view.Get<Row>());
  return &view;
}

}  // namespace

void SongListViewFillter::OnFirstFrame() {
  LoadForSample(*this, [this] {
    const auto last = SongListTabType(GameConst::Now().SONGLIST_CHACHE_TAB);
    const bool isLesson = preferences().GetInt(PreferenceKey::kPremiumSongLesson) == 1;
    // A lesson that is due overrides the remembered tab. The list has to be filled before the
    // routine below starts, as that searches dataItem for the song to buy.
    SetType(isLesson || last == SongListTabType::NONE ? SongListTabType::SONGS : last);
    if (isLesson) StartRoutine(TutorialStep2());
    if (ChartRankingManager::Instance().Data().empty()) ChartRankingManager::Instance().InitRankChart();
  });
}

void SongListViewFillter::OnEnabled() {
  MessageBus::Subscribe(MessageBusType::LogedIntoServer, this, &SongListViewFillter::OnSignedIn);
  for (const MessageBusType news : {MessageBusType::FavoriteChanged, MessageBusType::LocalSongDataChanged})
    MessageBus::Subscribe(news, this, &SongListViewFillter::OnNews);
  ChartRankingManager::Instance().onCallbackGetCharSong.Add(this, &SongListViewFillter::Refresh);
}
void SongListViewFillter::OnDisabled() {
  MessageBus::Unsubscribe(MessageBusType::LogedIntoServer, this, &SongListViewFillter::OnSignedIn);
  for (const MessageBusType news : {MessageBusType::FavoriteChanged, MessageBusType::LocalSongDataChanged})
    MessageBus::Unsubscribe(news, this, &SongListViewFillter::OnNews);
  ChartRankingManager::Instance().onCallbackGetCharSong.Remove(this, &SongListViewFillter::Refresh);
  // Leaving the menu saves the place too, not just a change of tab.
  CachePosSongList();
}

void SongListViewFillter::SetType(SongListTabType type) {
  if (type == _type) return;
  // Has to run while _type still names the tab being left, or its offset would be stored as the
  // place of the new one.
  CachePosSongList();
  _type = type;
  UpdateSongsList();
}

// Another profile may have come, with a level of its own.
void SongListViewFillter::OnSignedIn(Message&) {
  // With the flag down, the next unkept showing of SONGS or NORMAL goes to the songs of the
  // player's level instead of the stored offset.
  GameConst::Now().SONGLIST_FORCELEVEL = false;
  UpdateSongsList();
}

void SongListViewFillter::SetCategory(int category) {
  if (std::exchange(_category, category) != category) UpdateSongsList();
}

bool SongListViewFillter::SetDefaultTab() {
  if (_type == SongListTabType::SONGS) return false;
  SetType(SongListTabType::SONGS);
  return true;
}

void SongListViewFillter::ShowSongs(bool keepsPlace) {
  AddItemsCustom();
  // Decided before the promotion row is added, so favourites without a song show the notice even
  // when that row follows. SONGS and CHART have rows of their own and are never empty here.
  nothing->SetActive(dataItem.empty());
  const bool hasOtherGame = _type == SongListTabType::SONGS || _type == SongListTabType::FARIVOTE;
  if (hasOtherGame && crossPM().CheckHaveCross()) dataItem.push_back({.kind = ItemSongType::CROSS});
  nothingText->SetText(
      Localization::Get(_type == SongListTabType::FARIVOTE ? "FavouriteTutorialText" : "NoSongsInList"));
  // The rows are made from dataItem by index, so any rebuild of it has to be followed by Show with
  // the new size.
  itemScrollList->Show(int(dataItem.size()), [this](int index) { return MakeRow(index); }, keepsPlace);
  if (!keepsPlace) ReturnPosSongList();
}

void SongListViewFillter::AddItemsCustom() {
  dataItem.clear();
  const bool isChart = _type == SongListTabType::CHART;
  if (isChart) dataItem.push_back({.label = lblChartData{.top = true}});
  if (_type == SongListTabType::SONGS) AddOwnSongs();
  AddSongs();
  // Albums go in after the songs because their positions count the rows that are already there.
  if (_type == SongListTabType::ALBUM) AddAlbums();
  if (isChart) dataItem.push_back({.label = lblChartData{.top = false}});
}

void SongListViewFillter::AddOwnSongs() {
  const LocalSongPackData& own = LocalSong::Instance().PackData();
  dataItem.push_back({.kind = ItemSongType::LOCAL_SONG_PACK});
  // A closed pack is only its heading. Opening or closing it calls Refresh, which rebuilds the
  // list and keeps the place.
  if (!own.isExpanded) return;
  for (const auto& song : own.songDataItems) dataItem.push_back({.ownSong = song});
}

// Among songs that open with a level stands what that level brings, unless it was taken long ago.
void SongListViewFillter::AddSongs() {
  const auto config = ConfigManager::Instance();
  const auto songs = config->configSongData();
  if (!songs) return;
  PlayerDataService& player = *PlayerDataService::Instance();
  const auto& rewards = config->config_level_reward;
  const bool hasRewards = rewards && (_type == SongListTabType::SONGS || _type == SongListTabType::NORMAL);
  // The number of leading reward places at which a claimed reward is left out.
  const int firstShown = hasRewards ? rewards->GetIndexBycacheLevelItemRewardShow(player.GetPlayerData().Level()) : 0;
  int place = 0;
  bool isFirst = true;
  for (const SongRow& song : songs->GetSongListFilter(_type, _category)) {
    dataItem.push_back({.song = song});
    const int level = song->levelUnlock;
    // The first song never gets a reward row, even if its level has one. Songs whose level brings
    // nothing are passed over before the place is counted.
    if (!hasRewards || std::exchange(isFirst, false) || !std::ranges::count(rewards->GetDataLevel(), level)) continue;
    // The place moves on whether or not the reward was claimed. With firstShown at 2, places 0 and
    // 1 are dropped if claimed, while place 2 and later ones are shown in any state.
    const bool isOld = place++ < firstShown && player.GetStateLevelReward(level) == RewardLevelState::Claimed;
    if (!isOld) dataItem.push_back({.levelReward = level});
  }
}

void SongListViewFillter::AddAlbums() {
  const auto& albums = ConfigManager::Instance()->configSongPack;
  if (!albums) return;
  for (const auto& album : albums->GetAllPacks()) {
    // Positions count from 1, and zero or less leaves the album out. With 10 rows, position 3
    // inserts before index 2, 11 appends and 12 is skipped. Each insertion shifts the rows behind
    // it and makes the list longer for the albums that follow.
    const size_t place = size_t(std::max(album->position, 0));
    if (place >= 1 && place <= dataItem.size() + 1) dataItem.insert(dataItem.begin() + ptrdiff_t(place) - 1, {.album = album});
  }
}

// The order of the tests matters: entries with data keep the default kind, so they are told apart
// by which member is set, and the chart's songs must be caught before the general song card. What
// is left at the end is taken for an album.
SceneObject* SongListViewFillter::MakeRow(int index) {
  const Entry& entry = dataItem[size_t(index)];
  RecyclingList& list = *itemScrollList;
  if (entry.label) return ShowRow<lblChart>(list, "ChartLabel", [&](auto& row) { row.SetUp(*entry.label); });
  if (entry.levelReward > 0)
    return ShowRow<LevelRewardInfo>(list, "LevelReward", [&](auto& row) { row.Init(entry.levelReward); });
  if (entry.kind == ItemSongType::CROSS)
    return ShowRow<ItemCrossPromotionSongList_UI>(list, "GameRow", [](auto& row) { row.RanCross(); });
  if (entry.kind == ItemSongType::LOCAL_SONG_PACK) {
    return ShowRow<LocalSongPack>(list, "LocalSongPack", [this](LocalSongPack& row) {
      // The view may have served before, so handlers from its earlier use are removed before this
      // one is added.
      row.OnExpandChanged.RemoveAll();
      row.OnExpandChanged.Add(this, &SongListViewFillter::Refresh);
      row.Setup(LocalSong::Instance().PackData());
    });
  }
  if (entry.ownSong)
    return ShowRow<LocalSongPackItem>(list, "LocalSongPackItem", [&](auto& row) { row.Setup(*entry.ownSong); });
  if (entry.song && _type == SongListTabType::CHART)
    return ShowRow<SongItemView>(list, "SongItemView", [&](auto& row) { row.SetModel(entry.song, index); });
  if (entry.song) return &Orvane::Cantrels::ShowSongCard(list, entry.song, index, "songlist");
  return ShowRow<SongPackUGUI>(list, "ItemSongPack", [&](auto& row) {
    row.SetUp(entry.album);
    row.UpdateTheme();
  });
}

// ---- The lesson in buying

// The player gets what it costs.
int SongListViewFillter::GetIndexPremiumSong() const {
  const int price = ConfigManager::Instance()->configSongData()->GetMinimumPriceSong();
  PlayerDataService& player = *PlayerDataService::Instance();
  // Only the difference is given: at a price of 50, a player with 30 gets 20, and one with 50 or
  // more gets nothing. This happens even if no matching song is found below.
  if (player.GetRuby() < price) player.AddRuby(price - player.GetRuby());
  const auto meant = std::ranges::find_if(dataItem, [&](const Entry& entry) {
    return entry.song && entry.song->priceRuby == price && !player.IsSongPurchased(entry.song.get());
  });
  // Without an unbought song at that price the answer is 0, the top of the list. On SONGS that is
  // the heading of the player's own songs.
  return meant == dataItem.end() ? 0 : int(meant - dataItem.begin());
}

Routine SongListViewFillter::TutorialStep2() {
  const int index = GetIndexPremiumSong();
  itemScrollList->MoveTo(index);
  co_await Frames(2);  // by then it stands there
  const SceneObject* const row = itemScrollList->ShownItem(index);
  const auto* const card = row ? row->GetInChildren<Orvane::Cantrels::SongCardUGUI>() : nullptr;
  // The lesson stays due while there is a visible price to point at. If the row isn't shown, has
  // no card or hides its price, the lesson is switched off for good below, so that it doesn't
  // start again at the next visit.
  if (card && card->SongPriceCtrl->object().IsActiveInHierarchy()) {
    setPosPointTutorial(card->SongPriceCtrl->object().Position());
    co_return;
  }
  preferences().SetInt(PreferenceKey::kPremiumSongLesson, 0);
  preferences().Save();
}

// ---- Where it stands

void SongListViewFillter::ReturnPosSongList() {
  const float* const place = PlaceOfTab(_type);
  const bool isAboutLevels = _type == SongListTabType::SONGS || _type == SongListTabType::NORMAL;
  // The exchange makes the jump to the player's level happen once for both tabs together, until a
  // sign-in lowers the flag. Other tabs don't touch the flag, because the test stops before it.
  if (isAboutLevels && !std::exchange(GameConst::Now().SONGLIST_FORCELEVEL, true)) {
    const int level = PlayerDataService::Instance()->GetPlayerData().Level();
    // At level 7, songs that open at 1, 5 and 8 lead to the one at 8. The index counts all rows,
    // rewards and headings included. If no song is high enough, the list isn't moved.
    const auto first = std::find_if(dataItem.begin(), dataItem.end(),
                                    [level](const Entry& entry) { return entry.song && entry.song->levelUnlock >= level; });
    if (first != dataItem.end()) itemScrollList->MoveTo(int(first - dataItem.begin()));
  } else if (place && *place >= 0) {
    itemScrollList->View().SetOffset({0, *place});
  }
}

void SongListViewFillter::CachePosSongList() {
  // Before the first SetType there is no tab to file an offset under.
  if (_type == SongListTabType::NONE) return;
  if (float* const place = PlaceOfTab(_type)) *place = itemScrollList->View().Offset().y;
  // Written also for tabs without a stored place, so that OnFirstFrame can reopen them.
  GameConst::Now().SONGLIST_CHACHE_TAB = int(_type);
}
