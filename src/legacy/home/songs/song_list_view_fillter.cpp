/*
 * Builds the rows of the song menu for the open tab and category, remembers where a tab was
 * scrolled to, and leads the player through a first purchase. SetType, SetCategory and a new
 * sign-in go through UpdateSongsList, which rebuilds dataItem in AddItemsCustom and then picks a
 * place to scroll to; news goes through RefreshSongList, which rebuilds without that choice. Rows
 * are set up by OnSongItemNeedInitialized, which takes an index into the same vector. Places and
 * the last tab live in GameConst::Now(), outside this object, and are stored under the current
 * _type, so they must be saved before it changes.
 */
#include "legacy/home/songs/song_list_view_fillter.h"

#include "ads/native/native_ads_item.h"
#include "base/game_const.h"
#include "base/preference_keys.h"
#include "cards/local_song_pack.h"
#include "catalogue/lazy_config_loader.h"
#include "catalogue/songs/config_song_pack.h"
#include "catalogue/songs/local_song.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "discovery/packs/song_pack_ugui.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "legacy/home/songs/chart_label.h"
#include "legacy/home/songs/chart_ranking_manager.h"
#include "legacy/home/songs/song_item_view.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rewards/notifications_manager.h"
#include "rewards/reward_tables.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"

DESCRIBE(SongListViewFillter) {
  using List = SongListViewFillter;
  base<Orvane::Cantrels::SongListView>();
  field("tabControll", &List::tabControll).Required();
  field("nothing", &List::nothing).Required();
  field("nothingText", &List::nothingText).Required();
  method("ShowSampleChart", &List::ShowSampleChart);
  method("ShowSampleOwnSongs", &List::ShowSampleOwnSongs);
  method("ShowSampleRows", &List::ShowSampleRows);
}

namespace {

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
    // Callers test for null: ReturnPosSongList then begins at 0, and CachePosSongList stores no
    // place but still notes the tab.
    default: return nullptr;
  }
}

constexpr ptrdiff_t kNativeAdPlace = 6;
constexpr MessageBusType kOlderListNews[] = {MessageBusType::FavoriteChanged,
                                             MessageBusType::LocalSongDataChanged};

// The type is checked before the cast, because a static cast checks nothing at run time. Entries
// of other kinds, such as gifts, albums and labels, give null, so callers test the result.
SongRow SongOfEntry(const WrapSongList::Entry& entry) {
  return entry->GetTypeData() == ItemSongType::SONG ? std::static_pointer_cast<ConfigSongDataItem>(entry)
                                                    : nullptr;
}

// The player gets what the first song to buy costs, once. Who has spent that learns it when there is enough
// again.
bool CanPayLesson() {
  // The catalogue must be loaded by now. With a price of 50 and 20 rubies, 30 are missing; if the
  // gift is made the player has 50 and can pay, and if it was made before, 20 remain and the
  // answer is false. That is why the balance is read again at the end.
  const int price = ConfigManager::Instance()->configSongData()->GetMinimumPriceSong();
  PlayerDataService& player = *PlayerDataService::Instance();
  if (const int missing = price - player.GetRuby(); missing > 0)
    player.GiveOnce("diamonds for the first song to buy", [&] { player.AddRuby(missing); });
  return player.GetRuby() >= price;
}

}  // namespace

// Subscribed here and not in OnEnabled, because ResetSonglistLogin has work to do for a hidden
// list too: it leaves a flag that OnEnabled picks up.
void SongListViewFillter::OnCreated() {
  MessageBus::Subscribe(MessageBusType::PlayerDataSyncFinished, this,
                        &SongListViewFillter::ResetSonglistLogin);
}

void SongListViewFillter::OnFirstFrame() {
  // Everything in here needs the catalogue, so it runs at once if that is there and otherwise as
  // the callback of LoadForSample.
  const auto begin = [this] {
    const auto last = SongListTabType(GameConst::Now().SONGLIST_CHACHE_TAB);
    // NONE has to be replaced: _type starts as NONE, so SetType would see no change, return at
    // once and leave the list unfilled.
    SetType(last == SongListTabType::NONE ? SongListTabType::SONGS : last);
    CheckLesson();
    if (ChartRankingManager::Instance().Data().empty()) ChartRankingManager::Instance().InitRankChart();
  };
  ConfigManager::Instance()->configSongData() ? begin() : LoadForSample(*this, begin);
}

void SongListViewFillter::OnEnabled() {
  for (const MessageBusType news : kOlderListNews) MessageBus::Hear(news, this, &SongListViewFillter::OnNews);
  ChartRankingManager::Instance().onCallbackGetCharSong.Add(this, &SongListViewFillter::RefreshSongList);
  itemScrollList->_onMoveConten.Add(this, &SongListViewFillter::CompleteTweenMoveItem);
  CheckRefeshSonglist();
  // Without a tab the lesson is left to OnFirstFrame, which calls CheckLesson after its SetType.
  if (_type != SongListTabType::NONE) CheckLesson();
}
void SongListViewFillter::OnDisabled() {
  ChartRankingManager::Instance().onCallbackGetCharSong.Remove(this, &SongListViewFillter::RefreshSongList);
  itemScrollList->_onMoveConten.Remove(this, &SongListViewFillter::CompleteTweenMoveItem);
  CachePosSongList();
  tutorialmode = false;  // it begins anew
}

// ---- What it lists

void SongListViewFillter::SetType(SongListTabType type) {
  if (type == _type) return;
  // Must come before _type changes. The place is stored under the current tab, so a later call
  // would write the old tab's scroll place over that of the new one.
  CachePosSongList();
  _type = type;
  tabControll->SetActiveItem(type);
  UpdateSongsList();
  // During the lesson, going to the premium tab shows other entries, so the song to point at is
  // looked for again there.
  if (tutorialmode && type == SongListTabType::PREMIUM) StartRoutine(TutorialStep2());
}

void SongListViewFillter::SetCategory(int category) {
  // Stores the new value and compares the old one in one step; choosing the same category twice
  // rebuilds nothing. SetType leaves _category alone, so the choice carries over to the next tab.
  if (std::exchange(_category, category) != category) UpdateSongsList();
}

bool SongListViewFillter::SetDefaultTab() {
  if (_type == SongListTabType::SONGS) return false;
  SetType(SongListTabType::SONGS);
  return true;
}

// Another profile may have come, with a level of its own. A list that isn't seen waits until it is.
void SongListViewFillter::ResetSonglistLogin(Message&) {
  // Makes the next visit to the SONGS or NORMAL tab count as the first again, so that
  // ReturnPosSongList goes to the level of the new profile.
  GameConst::Now().SONGLIST_FORCELEVEL = false;
  waitForResetList = true;
  if (object().IsActiveInHierarchy()) CheckRefeshSonglist();
}

void SongListViewFillter::CheckRefeshSonglist() {
  // The flag is cleared as it is read, so a sign-in heard while the list was hidden leads to one
  // rebuild and not to another at each enabling.
  if (std::exchange(waitForResetList, false)) UpdateSongsList();
}

void SongListViewFillter::UpdateSongsList() {
  if (_type == SongListTabType::NONE) return;
  AddItemsCustom();
  ReturnPosSongList();
}

void SongListViewFillter::RefreshSongList() {
  if (_type == SongListTabType::NONE) return;
  // Unlike UpdateSongsList, this does not call ReturnPosSongList, so the tab's stored place is not
  // brought back when a favourite changes or the chart arrives.
  AddItemsCustom();
  SongListView::RefreshSongList();
}

void SongListViewFillter::AddItemsCustom() {
  std::vector<WrapSongList::Entry>& entries = itemScrollList->dataItem;
  // This is the row list's own vector, not a copy. The steps below depend on their order: albums
  // are placed by counting the entries already there, and the second chart label has to come after
  // the songs.
  entries.clear();
  if (IsInChart()) entries.push_back(std::make_shared<lblChartData>(true));
  if (_type == SongListTabType::SONGS && LocalSong::IsActiveLocalSong()) AddOwnSongs();
  AddSongs();
  if (_type == SongListTabType::ALBUM) AddAlbums();
  if (IsInChart()) entries.push_back(std::make_shared<lblChartData>(false));
  NotificationsManager::Instance().CheckNotifi(NotificationType::G1_levelUpReward);
  // Asked before the ad and the cross promotion are added, so that these two don't hide the
  // message of a list that is empty otherwise.
  nothing->SetActive(entries.empty());
  nothingText->SetText(
      Localization::Get(_type == SongListTabType::FARIVOTE ? "FavouriteTutorialText" : "NoSongsInList"));
  // With seven entries the ad takes index 6 and the seventh entry moves down to 7; with six there
  // is no ad. It therefore has at least one entry below it. The songs were numbered earlier and
  // keep their indexInList.
  if (_type == SongListTabType::SONGS && entries.size() > kNativeAdPlace && NativeAdsItem::HasAny())
    entries.insert(entries.begin() + kNativeAdPlace,
                   std::make_shared<DataItemSongList>(ItemSongType::NativeAdsSongCard));
  const bool hasOtherGame = _type == SongListTabType::SONGS || _type == SongListTabType::FARIVOTE;
  if (hasOtherGame && crossPM().CheckHaveCross())
    entries.push_back(std::make_shared<DataItemSongList>(ItemSongType::CROSS));
}

void SongListViewFillter::AddOwnSongs() {
  std::vector<WrapSongList::Entry>& entries = itemScrollList->dataItem;
  const LocalSongPackData& own = LocalSong::Instance().PackData();
  entries.push_back(std::make_shared<DataItemSongList>(ItemSongType::LOCAL_SONG_PACK));
  // The songs are entries of their own behind the pack's header row, so opening or closing the
  // pack changes dataItem. For this reason its OnExpandChanged leads to RefreshSongList.
  if (own.isExpanded) entries.insert(entries.end(), own.songDataItems.begin(), own.songDataItems.end());
}

// Among songs that open with a level stands what that level brings, unless it was taken long ago.
void SongListViewFillter::AddSongs() {
  const auto config = ConfigManager::Instance();
  const auto songs = config->configSongData();
  if (!songs) return;
  PlayerDataService& player = *PlayerDataService::Instance();
  const auto& rewards = config->config_level_reward;
  const bool hasRewards = rewards && (_type == SongListTabType::SONGS || _type == SongListTabType::NORMAL);
  // How many of the rewards met first in the list may be left out. Without rewards it isn't used,
  // since the loop below goes on before reading it.
  const int firstShown = hasRewards ? rewards->GetIndexBycacheLevelItemRewardShow(Profile().Level()) : 0;
  int place = 0, number = 0;
  for (const SongRow& song : songs->GetSongListFilter(_type, _category)) {
    itemScrollList->dataItem.push_back(song);
    // Counts from 1, and counts songs alone, so gifts and the player's own songs leave no gaps in
    // the numbers. It is written into the shared song object, so it holds for the list built last.
    song->indexInList = ++number;
    const int level = song->levelUnlock;
    if (!hasRewards || number == 1 || !std::ranges::count(rewards->GetDataLevel(), level)) continue;
    // The place advances for each reward met, whether or not it is shown. With firstShown at 2,
    // the rewards at places 0 and 1 are dropped if they were claimed and kept if not; the one at
    // place 2 is shown even when claimed.
    const bool isOld = place++ < firstShown && player.GetStateLevelReward(level) == RewardLevelState::Claimed;
    if (!isOld) itemScrollList->dataItem.push_back(std::make_shared<LevelRewardDataInSongList>(level));
  }
}

void SongListViewFillter::AddAlbums() {
  const auto& albums = ConfigManager::Instance()->configSongPack;
  if (!albums) return;
  std::vector<WrapSongList::Entry>& entries = itemScrollList->dataItem;
  for (const auto& album : albums->GetAllPacks()) {
    // Positions count from 1, in the list as it stands with the albums already put in, so the
    // order of the packs matters. With five entries, position 1 goes to the front, 6 to the end,
    // and 7 is left out. Raising negative values to 0 keeps them from turning into huge unsigned
    // numbers; 0 itself means the album isn't listed.
    const size_t place = size_t(std::max(album->position, 0));
    if (place >= 1 && place <= entries.size() + 1)
      entries.insert(entries.begin() + ptrdiff_t(place) - 1, album);
  }
}

// ---- Its rows

void SongListViewFillter::OnSongItemNeedInitialized(ItemInSongList& item, int index) {
  const WrapSongList::Entry& entry = itemScrollList->dataItem[size_t(index)];
  // The casts of the item below hold because WrapSongList first swaps in a slot of the kind that
  // the entry needs. A song of the day has a slot of its own kind but still reports SONG here, so
  // the base class sets it up as well.
  switch (entry->GetTypeData()) {
    case ItemSongType::SONG: return SongListView::OnSongItemNeedInitialized(item, index);
    case ItemSongType::CROSS: static_cast<ItemCrossPromotionSongList_UI&>(item).RanCross(); return;
    case ItemSongType::NativeAdsSongCard: return static_cast<NativeAdsItem&>(item).OnInit();
    case ItemSongType::CHARTLBL:
      return static_cast<lblChart&>(item).SetUp(static_cast<const lblChartData&>(*entry));
    case ItemSongType::GIFT:
      return item.InitDataForGift(static_cast<const LevelRewardDataInSongList&>(*entry).levelFocus);
    case ItemSongType::SONGPACK: {
      auto& row = static_cast<SongPackUGUI&>(item);
      row.isInOlderList = true;
      // Slots are reused, and the same row passes here many times. Removing the handler before
      // adding it keeps one opening from being answered several times.
      row.expend.Remove(this, &SongListViewFillter::OnSongPackExpend);
      row.expend.Add(this, &SongListViewFillter::OnSongPackExpend);
      row.SetUp(std::static_pointer_cast<ConfigSongPackItem>(entry));
      return row.UpdateTheme();
    }
    case ItemSongType::LOCAL_SONG_PACK: {
      auto& row = static_cast<LocalSongPack&>(item);
      row.OnExpandChanged.Remove(this, &SongListViewFillter::RefreshSongList);
      row.OnExpandChanged.Add(this, &SongListViewFillter::RefreshSongList);
      return row.Setup(LocalSong::Instance().PackData());
    }
    case ItemSongType::LOCAL_SONG:
      return static_cast<LocalSongPackItem&>(item).Setup(static_cast<LocalSongItem&>(*entry));
    default: return;
  }
}

void SongListViewFillter::OnSongPackExpend(bool, std::shared_ptr<ConfigSongPackItem>) {
  // An album unfolds inside its own entry, so dataItem stays as it is and just the heights and the
  // length of the content have to be worked out again.
  itemScrollList->ReloadItemHeight();
}

void SongListViewFillter::CompleteTweenMoveItem() {
  for (const Ref<ItemInSongList>& item : itemScrollList->mChildItem()) {
    // WrapContent calls this before slots change their entries; a tween left running could
    // otherwise go on in a slot that by then shows something else.
    if (item->type == ItemSongType::SONGPACK) KillTweens(*item, true);
  }
}

// ---- The lesson in buying

void SongListViewFillter::CheckLesson() {
  // The order matters: CanPayLesson may hand out rubies, so it is asked last, when a lesson is due
  // and none is running.
  if (tutorialmode || preferences().GetInt(PreferenceKey::kPremiumSongLesson) != 1 || !CanPayLesson()) return;
  tutorialmode = true;
  SetType(SongListTabType::SONGS);
  TutorialStep1();
  // Started by hand, because SetType begins this step for the premium tab alone.
  StartRoutine(TutorialStep2());
}

// A hand comes, and first shows where the songs are.
void SongListViewFillter::TutorialStep1() {
  // Comes before the popup, because ForceTutorialUI looks at posPoint as soon as it is given the
  // list, and hides its content if there is none.
  PointAt(tabControll->object(), 1);
  if (const auto screens = SSSceneManager::Instance())
    screens->PopUpNoShield("ForceTutorialUI", Ref<Orvane::Cantrels::SongListView>(this));
}

int SongListViewFillter::GetIndexPremiumSong() const {
  const int price = ConfigManager::Instance()->configSongData()->GetMinimumPriceSong();
  const auto& entries = itemScrollList->dataItem;
  // Takes the first song at the lowest price that isn't open to everyone that day. If the entries
  // are a pack, a song for 0 and two for 50, with 50 the lowest price, the answer is 2. With no
  // match it is 0, and TutorialStep2 then judges the first row by whether it shows a price.
  const auto meant = std::ranges::find_if(entries, [&](const WrapSongList::Entry& entry) {
    const SongRow song = SongOfEntry(entry);
    return song && song->priceRuby == price && !IsOpenEveryDay(*song);
  });
  return meant == entries.end() ? 0 : int(meant - entries.begin());
}

Routine SongListViewFillter::TutorialStep2() {
  constexpr double kWayIsShown = 1;  // seconds
  const int index = GetIndexPremiumSong();
  co_await Seconds(kWayIsShown);
  ShowFrom(itemScrollList->TopOf(index));
  co_await Frames(2);  // by then it stands there
  // Null if the entry has no slot; the row may also hold no song card, and the price may be
  // hidden. In each of these cases there is nothing to point at, and the lesson ends below.
  const ItemInSongList* const row = itemScrollList->ShownItem(index);
  const auto* const card = row ? row->object().GetInChildren<Orvane::Cantrels::SongCardUGUI>() : nullptr;
  if (card && card->SongPriceCtrl->object().IsActiveInHierarchy()) {
    PointAt(card->SongPriceCtrl->object(), 2);
    co_return;
  }
  // Here the lesson is given up for good: CheckLesson wants the preference to be 1. When the hand
  // did find a price, the preference is left alone and tutorialmode stays on until the list is
  // disabled.
  tutorialmode = false;
  // ForceTutorialUI watches this in its OnFrame and closes its popup once it is null.
  posPoint = nullptr;
  preferences().SetInt(PreferenceKey::kPremiumSongLesson, 0);
  preferences().Save();
}

// ---- Where it stands

void SongListViewFillter::ReturnPosSongList() {
  const float* const place = PlaceOfTab(_type);
  const bool isAboutLevels = _type == SongListTabType::SONGS || _type == SongListTabType::NORMAL;
  // The flag is read and set only on the two tabs ordered by level. Opening the premium tab first
  // doesn't use up the first visit, but SONGS uses it up for NORMAL too.
  const bool isFirstVisit = isAboutLevels && !std::exchange(GameConst::Now().SONGLIST_FORCELEVEL, true);
  // A stored place can be negative if the list was pulled beyond its top, so -3 becomes 0 while
  // 12.5 stays. Tabs without a stored place begin at 0.
  ShowFrom(isFirstVisit ? PlaceOfLevel() : place ? std::max(*place, 0.0f) : 0);
}

// Adds up the heights above the first song that needs at least the player's level. At level 5,
// with songs for levels 1, 3 and 6, that is the height of everything before the third song. If no
// song qualifies, it is the end of the list. The heights are summed here because dataItem is new
// and TopOf still answers from the last ReloadItemHeight.
float SongListViewFillter::PlaceOfLevel() const {
  const int level = Profile().Level();
  float place = 0;
  for (const WrapSongList::Entry& entry : itemScrollList->dataItem) {
    if (const SongRow song = SongOfEntry(entry); song && song->levelUnlock >= level) return place;
    place += WrapSongList::GetSizeByType(*entry);
  }
  return place;
}

void SongListViewFillter::CachePosSongList() {
  // Before the first tab is set there is nothing to store, and writing NONE would wipe out the tab
  // remembered from last time.
  if (_type == SongListTabType::NONE) return;
  if (float* const place = PlaceOfTab(_type)) *place = itemScrollList->Place();
  GameConst::Now().SONGLIST_CHACHE_TAB = int(_type);
}

// ---- To be looked at

void SongListViewFillter::ShowSampleChart() {
  LoadForSample(*this, [this] {
    ChartRankingManager::Instance().InitRankChart();
    SetType(SongListTabType::CHART);
  });
}

void SongListViewFillter::ShowSampleOwnSongs() {
  LoadForSample(*this, [this] {
    for (const char* const file :
         {"Lullaby.mp3", "Evening by the lake, recorded from the old radio.mp3", "夜想曲.mp3"})
      LocalSong::Instance().AddLocalSong(std::string("file:///music/") + file);
    SongOfTheDay::Instance()->songOfTheDayID = {1, ""};
    SetType(SongListTabType::SONGS);
    // SetType may have gone to the player's level or to a stored place, while the player's own
    // songs stand at the top.
    ShowFrom(0);
  });
}

void SongListViewFillter::ShowSampleRows() {
  LoadForSample(*this, [this] {
    LazyConfigLoader::TakeKeptRewards();
    PromoteForSample();
    crossPM().RefeshData(crossPM().GetAllData());
    Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->NativeAd.Read(
        Json::Object({{"_preferDefaultValue", true}, {"_defaultIsEnabledValue", true}}));
    Profile().levelNew = 3;
    SetType(SongListTabType::SONGS);
    // SetType does nothing if SONGS is already open, so the list is rebuilt here to take in what
    // was just prepared.
    UpdateSongsList();
    ShowFrom(itemScrollList->TopOf(kNativeAdPlace));
  });
}
