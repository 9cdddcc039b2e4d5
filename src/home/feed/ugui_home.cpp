/*
 * Shows the home's song feed in a recycling list and keeps it in step with the song table, the
 * chosen tab, the player and the song of the day. TakeSongs picks up the current table, corrects
 * the tab and calls Rebuild, which replaces mSongDataItem and then shows it through MakeRow. Songs
 * and the first frame may come in either order, so isInit and isFirstFramePast make whichever is
 * later run Begin, once. Until then rows are gathered but not shown, and a navigation request
 * waits in navigateData.
 */
#include "home/feed/ugui_home.h"

#include "actions/home_questions.h"
#include "base/time/time_manager.h"
#include "cards/local_song_pack.h"
#include "cards/song_card_ugui.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/local_song.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "discovery/packs/song_banner.h"
#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "engine/time/tween.h"
#include "missions/daily/achivement_in_home_item.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rankings/tournaments/tournament.h"
#include "rewards/song_pack_reward.h"
#include "session/song_location.h"
#include "session/song_of_the_day.h"

using Orvane::Cantrels::ShowSongCard;

// Only the list is required. The code tests the other references before it uses them, so a scene
// may leave them out.
DESCRIBE(UGUI_Home) {
  field("mLoopListView", &UGUI_Home::mLoopListView).Required();
  field("scrollViewTab", &UGUI_Home::scrollViewTab);
  field("dragHandler", &UGUI_Home::dragHandler);
  field("topShade", &UGUI_Home::topShade);
  field("emptyState", &UGUI_Home::emptyState);
  field("aside", &UGUI_Home::aside);
  field("toolTip", &UGUI_Home::toolTip);
  method("OnClickSongBannerItem", &UGUI_Home::OnClickSongBannerItem);
  method("OpenTournamentLeaderboard", &UGUI_Home::OpenTournamentLeaderboard);
  method("ShowSample", &UGUI_Home::ShowSample);
  method("ShowSampleLong", &UGUI_Home::ShowSampleLong);
  method("ShowSampleEmpty", &UGUI_Home::ShowSampleEmpty);
}

namespace {

constexpr float kHandleStays = 1, kHandleFades = 1, kScrollToSong = 0.5f;  // seconds
constexpr float kShadeComes = 64;                                          // units of the way down
constexpr Colour kHandleColour{1, 1, 1, 0.5f};

void OpenAlbum(const std::string& id) {
  MessageBus::Announce(
      Message(MessageBusType::OnClickSongsBanner, NavigateData{.mergeScene = MergeSceneType::DISCOVERY,
                                                               .paths = {"ALBUM", id},
                                                               .onSuccess = [] {},
                                                               .onFail = [] {}}));
}

// It outlives the screen, but not the player: the first row with its distance from the top.
struct LastPlace {
  // The row's index first, then the distance. The pair {0, 0} means that nothing is kept, and
  // Begin then leaves the list at its top.
  std::pair<int, float> PosHomeTab;
};
// The constant exists for the sake of its initialiser, which registers the step before the game
// starts. Without the reset, another player would be taken to the place where the last one
// stopped.
[[maybe_unused]] const bool beginsAtTheTop = AddStartStep(StartStage::TypesDescribed, [] {
  whoPlays().onAnother.Add([](AnotherPlays) { PerRun<LastPlace>() = {}; });
});

}  // namespace

// ---- Its life

void UGUI_Home::OnCreated() {
  // Before isInit there are no rows to replace; the first TakeSongs builds them with whatever song
  // is set by then.
  SongOfTheDay::Instance()->OnSetSOTD.Add(this, [this](const std::optional<SongOfTheDay::SongId>&) {
    if (isInit) Rebuild(true);
  });
  // Banners are made anew each time, one of a kind.
  mLoopListView->idOf = [this](int index) {
    // The list uses these ids to recognise a row after a rebuild. A song is known by the address
    // of its data, other rows by their kind, and an empty row gets 0. Hashing a banner's address
    // would give it a new id with each rebuild.
    const auto& row = mSongDataItem[size_t(index)];
    const bool isSong =
        row && (row->typeData == ItemSongType::SONG || row->typeData == ItemSongType::LOCAL_SONG);
    return isSong ? std::hash<decltype(row.get())>()(row.get()) : row ? size_t(row->typeData) : 0;
  };
  mLoopListView->View().moved.Add(this, &UGUI_Home::OnScrolled);
  if (dragHandler) dragHandler->colour.a = 0;
}

// Three cases: no table yet, so loading starts and OnSongListChanged goes on from there; a table
// other than the one the rows came from, so they are built again; or the same table, where
// redrawing what is visible is enough. On the first visit table_ is empty, which counts as another
// table.
void UGUI_Home::OnEnabled() {
  MessageBus::Hear(MessageBusType::UnlockSongPackReward, this, &UGUI_Home::OnRewardUnlocked);
  MessageBus::Hear(MessageBusType::SongListChanged, this, &UGUI_Home::OnSongListChanged);
  MessageBus::Hear(MessageBusType::ShowToolTip, this, &UGUI_Home::OnShowToolTip);
  const auto table = ConfigManager::Instance()->configSongData();
  if (!table) {
    Orvane::SongManager::SongManager::LoadMainSongList({}, this);  // it tells when they are there
  } else if (table != table_.lock()) {
    TakeSongs();
  } else if (isListViewInited) {
    mLoopListView->RefreshShown();
  }
}

// The flag has to be set even if the songs are missing, because TakeSongs reads it to decide
// whether it must call Begin itself.
void UGUI_Home::OnFirstFrame() {
  whoPlays().onAnother.Add(this, &UGUI_Home::OnAnotherPlays);
  MessageBus::Subscribe(MessageBusType::LanguageChanged, this, &UGUI_Home::OnLanguageChanged);
  MessageBus::Subscribe(MessageBusType::LocalSongDataChanged, this, &UGUI_Home::OnOwnSongsChanged);
  isFirstFramePast = true;
  if (isInit) Begin();
}

// The songs are there and the list has its size, whichever came last.
void UGUI_Home::Begin() {
  // Set first, since from here on Rebuild also shows its rows and Navigate answers at once.
  isListViewInited = true;
  ShowRows(false);
  // The exchange empties the kept place, so it is used for one opening only. The size is checked
  // because the feed may be shorter now: a kept row 40 is dropped when there are 30 rows.
  const auto [row, distance] = std::exchange(PerRun<LastPlace>().PosHomeTab, {});
  if ((row != 0 || distance != 0) && size_t(row) < mSongDataItem.size()) mLoopListView->MoveTo(row, distance);
  // Comes after the return to the old place, so that a requested song wins over it. The request is
  // taken out before it is handled and can't run twice.
  if (const auto pending = std::exchange(navigateData, std::nullopt)) HandleNavigation(*pending);
}

void UGUI_Home::OnDestroyed() {
  // A screen that goes before its list was ever shown has no place of its own, and leaves the kept
  // one as it was.
  if (isListViewInited && mLoopListView) PerRun<LastPlace>().PosHomeTab = mLoopListView->Place();
}

// ---- Rows

void UGUI_Home::TakeSongs() {
  // Asked with each new table and each change of player, as OnAnotherPlays comes through here too.
  if (aside) aside->SetActive(whoPlays().IsGrownUp());
  const auto table = ConfigManager::Instance()->configSongData();
  // Held weakly: the screen doesn't keep a replaced table alive, and once that is gone the
  // comparison in OnEnabled sees a difference.
  table_ = table;
  // Other songs may have other tabs.
  if (!table->GetFilterSongTab().Has(songLocation().selectedSongTab)) songLocation().selectedSongTab = "All";
  // The tab must be corrected before this point, because the strip marks it as active and Rebuild
  // filters by it.
  InitFilterTab();
  Rebuild(true);
  // The exchange gives the old value, so Begin can follow only from the first call. If the first
  // frame is still to come, OnFirstFrame calls it instead.
  if (!std::exchange(isInit, true) && isFirstFramePast) Begin();
}

void UGUI_Home::InitSongDataItem() {
  mSongDataItem = MakeFeedRows(songLocation().selectedSongTab);
  if (emptyState) emptyState->SetActive(mSongDataItem.empty());
}

void UGUI_Home::ShowRows(bool keepsPlace) {
  // The list gets a count and a way to make a row by its index, not the rows themselves. After any
  // change to mSongDataItem it must be shown anew, or its indices would point to other rows or
  // past the end.
  mLoopListView->Show(
      int(mSongDataItem.size()), [this](int index) { return MakeRow(index); }, keepsPlace);
}

// With keepsPlace the player stays where they were, as for a new song of the day; without it the
// feed starts from the top, as after a change of tab.
void UGUI_Home::Rebuild(bool keepsPlace) {
  InitSongDataItem();
  if (isListViewInited) ShowRows(keepsPlace);
}

// A new one stands first: who has waited for it in the popup sees it there. Who has gone on isn't called
// back.
void UGUI_Home::OnOwnSongsChanged(Message&) {
  // With a popup open, keepsPlace is false and the list goes to its top; with none it is true and
  // the list stays.
  Rebuild(!SV_Root::Instance()->HavePopup());
}

// None for a row that is empty or whose kind has no template: it takes no room.
SceneObject* UGUI_Home::MakeRow(int index) {
  const std::shared_ptr<DataItemSongList>& row = mSongDataItem[size_t(index)];
  if (!row) return nullptr;
  const auto features = Norq::GameConfig::GameConfigManager::Shared().FeatureConfig;
  // The kind decides the casts below: SONG rows must be ConfigSongDataItem and LOCAL_SONG rows
  // LocalSongItem, as neither cast is checked at run time.
  switch (row->typeData) {
    case ItemSongType::SONG: {
      SceneObject& card =
          ShowSongCard(*mLoopListView, std::static_pointer_cast<ConfigSongDataItem>(row), index, "");
      card.GetInChildren<Orvane::Cantrels::SongCardUGUI>(true)->ShowTut();
      return &card;
    }
    case ItemSongType::NewSongDiscoveryBanner:
      return MakeBanner("ItemSongBanner", features->NewSongsDiscovery.Config()->BannerUrl,
                        [this] { OnClickSongBannerItem(); });
    case ItemSongType::SeasonalBanner: {
      const auto season = features->SeasonalUIConfig.Config();
      // The album's id is copied into the action, which runs at a later click, when the local
      // season no longer exists.
      return MakeBanner("SeasonalBanner", season->SeasonalBannerConfig.BannerURL,
                        [album = season->SeasonalBannerConfig.AlbumID] { OpenAlbum(album); });
    }
    case ItemSongType::SongChallengePromoteBanner: {
      SceneObject* const banner = MakeBanner(
          "SongChallengePromotionBanner", features->ChallengePromoteConfig.Config()->BannerURL,
          [] { MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::BATTLE_MODE)); });
      banner->Get<Orvane::SongBanner>()->SetClickEventPram({{"id", "song_challenge_home"}});
      return banner;
    }
    case ItemSongType::SongPackRewardBanner:
      // Whether there is an offer is asked whenever the row is made, so RefreshShown after an
      // unlocked reward can take the row away without a new feed.
      return SongPackOffer::IsThere() ? &mLoopListView->Take("SongPackRewardBanner") : nullptr;
    case ItemSongType::CrossPromo:
      return AskedByHome().promotionPlace() ? &mLoopListView->Take("CrossPromo") : nullptr;
    case ItemSongType::NativeAdsSongCard: return &mLoopListView->Take("NativeAdsSongCard");
    case ItemSongType::DailyQuest:
      return AchivementInHomeItem::IsThere() ? &mLoopListView->Take("DailyQuest") : nullptr;
    case ItemSongType::TOURNAMENT: return Tournament::IsOpen() ? &mLoopListView->Take("TOURNAMENT") : nullptr;
    case ItemSongType::LOCAL_SONG_PACK: {
      SceneObject& head = mLoopListView->Take("LocalSongPack");
      LocalSongPack& pack = *head.Get<LocalSongPack>();
      // Take may hand out a row that was hooked up before. Removing first leaves one registration;
      // otherwise a single unfolding would rebuild the feed several times.
      pack.OnExpandChanged.Remove(this, &UGUI_Home::OnOwnSongsUnfolded);
      pack.OnExpandChanged.Add(this, &UGUI_Home::OnOwnSongsUnfolded);
      pack.Setup(LocalSong::Instance().PackData());
      return &head;
    }
    case ItemSongType::LOCAL_SONG: {
      SceneObject& song = mLoopListView->Take("LocalSongPackItem");
      song.Get<LocalSongPackItem>()->Setup(static_cast<LocalSongItem&>(*row));
      return &song;
    }
    default: return nullptr;
  }
}

// Shared by the three kinds of banner. Address and action are set on every use, so nothing remains
// from the row's earlier use. The result is never null, which lets the caller add to it directly.
SceneObject* UGUI_Home::MakeBanner(const char* pattern, const std::string& url, std::function<void()> open) {
  SceneObject& row = mLoopListView->Take(pattern);
  Orvane::SongBanner& banner = *row.Get<Orvane::SongBanner>();
  banner.SetUrl(url);
  banner.SetBannerClickAction(std::move(open), Orvane::SongBannerSetUpType::OVERRIDE);
  return &row;
}

// ---- Tabs

void UGUI_Home::OnAnotherPlays(AnotherPlays) {
  if (!isInit) return;
  // TakeSongs keeps the place in the list, which belonged to the player before. Showing the rows
  // once more without it brings the new player to the top.
  TakeSongs();
  if (isListViewInited) ShowRows(false);
}

void UGUI_Home::OnLanguageChanged(Message&) {
  // Only the strip is filled again; the rows and the place in the list stay. InitFilterTab marks
  // the chosen tab anew.
  if (isInit) InitFilterTab();
}

void UGUI_Home::InitFilterTab() {
  if (!scrollViewTab) return;
  scrollViewTab->Init(ConfigManager::Instance()->configSongData()->GetFilterSongTab());
  scrollViewTab->OnClickFilterItemCB = [this](const std::string& key) { OnFilterChanged(key); };
  scrollViewTab->SetTabActiveByName(songLocation().selectedSongTab);
}

void UGUI_Home::OnFilterChanged(const std::string& key) {
  // Stored before the rebuild, because InitSongDataItem reads the filter from there and not from
  // an argument.
  songLocation().selectedSongTab = key;
  Rebuild(false);
}

// ---- Ways to a song

void UGUI_Home::Navigate(const NavigateData& data) {
  if (data.paths.size() != 2 || data.paths[0] != "SONG_LIST") return data.onFail();
  // Before Begin there are no shown rows to scroll to, so a copy of the request is kept with its
  // callbacks.
  isListViewInited ? HandleNavigation(data) : void(navigateData = data);
}

// Searches the rows of the current tab only, and the first match wins. A song that the tab leaves
// out ends in onFail, as does an empty id, which stops the loop before its first step.
void UGUI_Home::HandleNavigation(const NavigateData& data) {
  const std::string& id = data.paths[1];
  for (size_t i = 0; i < mSongDataItem.size() && !id.empty(); ++i) {
    const auto& row = mSongDataItem[i];
    if (!row || row->typeData != ItemSongType::SONG ||
        static_cast<const ConfigSongDataItem&>(*row).qrdID != id)
      continue;
    ScrollToRow(int(i));
    return data.onSuccess();
  }
  data.onFail();
}

void UGUI_Home::OnClickSongBannerItem() {
  if (Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->NewSongsDiscovery.IsEnabled())
    OpenAlbum("1000036");
}

// Who hasn't entered yet is asked anew for a name.
void UGUI_Home::OpenTournamentLeaderboard() {
  Tournament& its = tournament();
  // The order matters: a reward still to be shown comes before everything else, then a joining
  // that was put off while the tournament runs, and only then the popup.
  if (!Tournament::Untold().reward.empty()) return void(its.ShowReward());
  if (its.IsJoiningPutOff() && its.tournamentStatus == Tournament::kRunning) {
    its.PutOffJoining(false);
    return MessageBus::Announce(Message(MessageBusType::UpdateHomeTournament));
  }
  SV_Root::Instance()->LoadScreen("TournamentPopup");
}

// Comes from one window below, wherever the player was.
void UGUI_Home::ScrollToRow(int index) {
  ScrollView& view = mLoopListView->View();
  // Moves there and back within one call to learn the target offset. The second move puts the row
  // one window's height below the top edge, just out of view, and the tween covers the rest in
  // half a second.
  mLoopListView->MoveTo(index);
  const float there = view.Offset().y;
  mLoopListView->MoveTo(index, RectOf(view.object()).Height());
  KillTweens(view);
  TweenNumber(view, view.Offset().y, there, kScrollToSong, [&view](float y) {
    // While the player drags, the tween runs on without effect, so it doesn't pull the list from
    // under the finger.
    if (!view.IsDragged()) view.SetOffset({view.Offset().x, y});
  });
}

// Goes by itself.
void UGUI_Home::OnShowToolTip(Message&) {
  constexpr float kFades = 6;  // seconds
  if (!toolTip) return;
  toolTip->SetActive(true);
  CanvasGroup& group = *toolTip->Get<CanvasGroup>();
  // The cubic ease keeps the tip readable for long: after 3 of the 6 seconds alpha is 1 - 0.5 *
  // 0.5 * 0.5 = 0.875, and most of the fading falls into the last part.
  TweenNumber(group, 1, 0, kFades, [&group](float alpha) { group.alpha = alpha; })
      .SetEase(Ease::InCubic)
      .OnComplete([this] { toolTip->SetActive(false); });
}

// ---- The handle at the list's edge

void UGUI_Home::OnScrolled(Vec2 position) {
  // Each movement starts the waiting time afresh and wakes OnFrame, which does the showing and
  // fading.
  scrollHandlerFadeDelay = kHandleStays;
  stopHandlerAnim = false;
  // The shade follows the offset: none at the top, half at 32 units, full from 64 on.
  if (topShade) topShade->colour.a = std::clamp(mLoopListView->View().Offset().y / kShadeComes, 0.0f, 1.0f);
  if (!dragHandler) return;
  UiRect& rect = RectOf(dragHandler->object());
  const float way = rect.Parent()->Height() - rect.Height();
  // position.y is 1 at the top and 0 at the end. With 400 units of way, 0.25 puts the handle at
  // -300. The clamp holds it on its track when the list is pulled past an end.
  rect.position.y = -way * std::clamp(1 - position.y, 0.0f, 1.0f);
}

void UGUI_Home::OnFrame() {
  if (!dragHandler || stopHandlerAnim) return;
  if (scrollHandlerFadeDelay > 0) {
    // A fade that still runs would go on lowering the alpha set in the next step.
    KillTweens(*dragHandler);
    dragHandler->colour = kHandleColour;
    scrollHandlerFadeDelay -= Time().DeltaTime();
    return;
  }
  // Set before the fade starts, or every further frame would start another one. The next scroll
  // clears it.
  stopHandlerAnim = true;
  TweenNumber(*dragHandler, kHandleColour.a, 0, kHandleFades,
              [handle = dragHandler](float alpha) { handle->colour.a = alpha; });
}

// ---- To be looked at

void UGUI_Home::ShowSample() {
  const auto table = ConfigManager::Instance()->configSongData();
  // The sample uses places up to 7, so it needs eight songs. With fewer it changes nothing.
  if (!table || table->count() < 8) return;
  PlayerDataModel& player = Profile();
  player.levelNew = 5;
  const auto play = [&](size_t place, int star, int crown) {
    const ConfigSongDataItem& song = *table->records[place];
    // The model takes the crown before the star, the reverse of the order in play.
    player.SetSongData(song.IdToString(),
                       std::make_shared<PlayerSongModel>(song.id, crown, star, 100, 100, false, song.qrdID));
  };
  play(0, 3, 0), play(1, 2, 0), play(3, 3, 2);
  const auto today = SongOfTheDay::Instance();
  today->songOfTheDayID = {table->records[7]->id, table->records[7]->qrdID};
  // Leaves 5 hours, 12 minutes and 9 seconds, 18729 seconds in all, so that each part of a
  // countdown has a different value.
  today->endOfSOTD = TimeManager::Instance()->GameTime().AddSeconds(5 * 3600 + 12 * 60 + 9);
  Rebuild(false);
}

void UGUI_Home::ShowSampleLong() {
  // Lengthens the names in the loaded table itself, so they stay long after this rebuild and grow
  // again with each call.
  for (const auto& song : ConfigManager::Instance()->configSongData()->records)
    song->songName += " with a dozen variations, arranged for four hands";
  Rebuild(false);
}

void UGUI_Home::ShowSampleEmpty() {
  // Takes the same way as a click on a tab, so "none" stays chosen until another tab is, or until
  // TakeSongs finds no such tab and returns to "All".
  OnFilterChanged("none");
}
