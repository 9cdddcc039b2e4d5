/*
 * Runs the home screen: orders the tabs and their buttons, opens a tab, starts the menu music and
 * handles the back key. OnSet prepares the tabs and picks one, OnFirstFrame shows the bars, and
 * OnEnabled subscribes to the bus messages that drive the rest. Buttons and the back key don't
 * switch tabs themselves: they announce SetSceneType, and OnTabChanged, which hears
 * OnChangeSceneType, adjusts what stands around the tab. The current tab is kept in
 * controlContentScene and asked for anew wherever it matters.
 */
#include "home/shell/merge_scene_ui_3.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "analytics/small_trackers.h"
#include "audio/audio_effect_manager.h"
#include "audio/audio_questions.h"
#include "audio/play_song_preview_manager.h"
#include "base/preference_keys.h"
#include "cards/discount_songs_service.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/playlists/stack_view_controller.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/input/touch.h"
#include "engine/net/http.h"
#include "home/feed/ugui_home.h"
#include "home/shell/home_hints.h"
#include "home/shell/home_tabs.h"
#include "missions/quest_manager.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rankings/songs/level_ranking_service.h"
#include "session/global_service.h"
#include "session/song_of_the_day.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(MergeSceneUI_3) {
  base<SSController>();
  field("controlLayout", &MergeSceneUI_3::controlLayout).Required();
  field("controlContentScene", &MergeSceneUI_3::controlContentScene).Required();
  field("_groupUserProfile", &MergeSceneUI_3::_groupUserProfile).Required();
  // Not required, so it is checked for null before each use.
  field("joinTour", &MergeSceneUI_3::joinTour);
  field("wayHome", &MergeSceneUI_3::wayHome).Required();
  field("UICanvasGroup", &MergeSceneUI_3::UICanvasGroup).Required();
  field("layoutBotItem", &MergeSceneUI_3::layoutBotItem).Required();
  field("_botBtnItems", &MergeSceneUI_3::_botBtnItems);
  field("_botSceneTypes", &MergeSceneUI_3::_botSceneTypes);
  method("OnProfileClick", &MergeSceneUI_3::OnProfileClick);
  method("OnHomeClick", &MergeSceneUI_3::OnHomeClick);
}

namespace {

constexpr float kHomeFades = 0.1f;  // seconds
// Seconds between two looks at IsSurveyDone while PlayMusic waits.
constexpr float kAskForSurvey = 0.5f;

// Also true when no survey is coming; otherwise PlayMusic would wait for an answer that nobody is
// asked for.
bool IsSurveyDone() {
  return preferences().GetInt(PreferenceKey::kIsSurveyDone) != 0 || !AskedByHome().isSurveyComing();
}

// Takes the first of that tab out of a pool; none when there is none.
template <class T>
Ref<T> TakeTab(std::vector<Ref<T>>& pool, MergeSceneType tab) {
  const auto found = std::find_if(pool.begin(), pool.end(),
                                  [tab](const Ref<T>& item) { return item && item->mySceneType == tab; });
  if (found == pool.end()) return {};
  // Copied before the erase, which makes the iterator invalid.
  const Ref<T> taken = *found;
  pool.erase(found);
  return taken;
}

// The variable exists only for its initialiser, which registers this step before the program's own
// start.
[[maybe_unused]] const bool tellsMusicOfPages = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByAudio().openPages = [] {
    using Orvane::Playlist::UI::StackViewController;
    const auto stack = SSSceneManager::Instance();
    // Null when home isn't on the stack or the controller is of another type; home then adds
    // nothing to the count.
    const auto* const home =
        stack ? dynamic_cast<MergeSceneUI_3*>(stack->GetController("MergeSceneUI_3")) : nullptr;
    const int playlists =
        StackViewController::IsInstanceValid() ? StackViewController::Instance()->Count() : 0;
    // The bool adds 0 or 1: two playlists over a home with an open list make 3.
    return playlists + (home && home->HasOpenList());
  };
});

}  // namespace

bool MergeSceneUI_3::HasOpenList() const {
  const HomeTabView* const tab = controlContentScene->View(controlContentScene->CurrentSceneType());
  return object().IsActiveInHierarchy() && tab && tab->HasOpenList();
}

// Moves tabs and buttons out of the two pools into their places. What has been taken is no longer
// in a pool, so another OnSet doesn't insert it a second time.
void MergeSceneUI_3::OrderTabs() {
  std::vector<Ref<LayoutSceneType>>& tabs = controlContentScene->listScene;
  std::vector<Ref<LayoutSceneType>> ordered;
  // This is the order in which the tabs are listed; one that is missing from a pool is passed
  // over.
  for (const MergeSceneType tab : {MergeSceneType::HOME, MergeSceneType::LEADERBOARD,
                                   MergeSceneType::BATTLE_MODE, MergeSceneType::PROFILE}) {
    if (const Ref<BotBtnItem> button = TakeTab(_botBtnItems, tab)) {
      button->object().SetParent(layoutBotItem.Get());
      button->SetActive(false);  // until the tab is there
    }
    if (const Ref<LayoutSceneType> layout = TakeTab(_botSceneTypes, tab)) ordered.push_back(layout);
  }
  // What is left in the pool belongs to no tab of the bar and stays hidden.
  for (const Ref<BotBtnItem>& button : _botBtnItems) {
    if (button) button->object().SetActive(false);
  }
  // Discovery gets no button here but comes second: HOME, DISCOVERY, LEADERBOARD and so on. If
  // nothing was ordered, the minimum is 0 and it comes first, where an offset of 1 would lie past
  // the end.
  if (const Ref<LayoutSceneType> discovery = TakeTab(_botSceneTypes, MergeSceneType::DISCOVERY))
    ordered.insert(ordered.begin() + std::min<ptrdiff_t>(1, std::ssize(ordered)), discovery);
  tabs.insert(tabs.begin(), ordered.begin(), ordered.end());  // before those that have no button
}

void MergeSceneUI_3::ShowBars() {
  controlLayout->InitState(MainMenuState::ShowAll);
  ShowWayHome(controlContentScene->CurrentSceneType());
}

void MergeSceneUI_3::ShowWayHome(MergeSceneType tab) {
  const bool hasNone = tab == MergeSceneType::DISCOVERY || tab == MergeSceneType::QUEST ||
                       tab == MergeSceneType::COSMETIC_SHOP;  // of its own
  // Needed only where neither the tab nor the bottom bar offers a way back.
  wayHome->SetActive(hasNone && !IsTabBarThere());
}

void MergeSceneUI_3::OnEnabled() {
  SSController::OnEnabled();
  MessageBus::Hear(MessageBusType::OnChangeSceneType, this, &MergeSceneUI_3::OnTabChanged);
  MessageBus::Hear(MessageBusType::OnClickSongsBanner, this, &MergeSceneUI_3::OnBannerClicked);
  // Either may have covered home, so the hints are tried again; GiveHints itself checks the tab.
  for (const MessageBusType end : {MessageBusType::ClosePlaylist, MessageBusType::DoneInappSurvey})
    MessageBus::Hear(end, this, &MergeSceneUI_3::OnUncovered);
  MessageBus::Hear(MessageBusType::OnMergeSceneShowLoading, this, &MergeSceneUI_3::OnLeavingForSong);
  MessageBus::Hear(MessageBusType::OnHideMergeSceneUI, this, &MergeSceneUI_3::OnHideUI);
  MessageBus::Hear(MessageBusType::OnShowMergeSceneUI, this, &MergeSceneUI_3::OnShowUI);
  // Undoes an earlier OnHideUI, so that home doesn't come back invisible.
  UICanvasGroup->ToggleOnOff(true);
  // For a child no music is started from here. The handle is kept for OnDisabled.
  if (whoPlays().IsGrownUp()) music_ = StartRoutine(PlayMusic());
  LaunchTimeTracker::LogLaunchTime();
}
void MergeSceneUI_3::OnDisabled() {
  // PlayMusic may still be waiting for the survey; left running, it would start music after home
  // is gone.
  StopRoutine(music_);
}

void MergeSceneUI_3::OnFirstFrame() {
  SSController::OnFirstFrame();
  inputEvents().key.Add(this, &MergeSceneUI_3::OnKey);
  whoPlays().onAnother.Add(this, &MergeSceneUI_3::OnAnotherPlays);
  if (const auto songs = ConfigManager::Instance()->configSongData()) songs->PushUnplayedSongsToTop();
  ShowBars();
}

// For trying things: ends the weekly challenge.
void MergeSceneUI_3::OnKey(std::string_view name) {
  if (name == "F1" && object().IsActiveInHierarchy() && PlayerDataService::GetDevMode())
    MessageBus::Announce(Message(MessageBusType::EndWeeklyChallengeEvent));
}

void MergeSceneUI_3::OnSet(const Any& data) {
  SSController::OnSet(data);
  LevelRankingService::Instance()->Begin();
  DiscountSongsService::Instance()->Begin();  // before its lists show prices
  OrderTabs();
  // On the first opening OnFirstFrame does this.
  if (IsStarted) ShowBars();  // the player may have reached the level for them
  PlayerDataModel& player = Profile();
  // Takes the local clock's ticks as if they were UTC, with no shift: 08:00 local is stored as the
  // seconds of 08:00 UTC in any time zone. Line up any other reader of LastLogin with this.
  const auto localSeconds = [](LocalTime time) { return UnixSeconds(UtcTime{time.ticks}); };
  const LocalTime now = Time().LocalNow();
  const bool isGrownUp = whoPlays().IsGrownUp();
  if (isGrownUp) {
    // The reverse of localSeconds: the seconds are read back as local time, again without a shift.
    const LocalTime last{FromUnixSeconds(player.LastLogin()).ticks};
    // Counts from the midnight that began the day of the last login, so that calendar days matter
    // and not 24 hours between logins. Last at 23:50 and now at 00:10 is 24 hours and 10 minutes
    // from that midnight: a new day.
    if (IsDayOver(last.Date().ticks, now.ticks, kTicksPerDay))
      QuestManager::Instance()->CountQuest(QuestType::Login, 1, true);
    // Must follow the comparison, which would otherwise measure from today and miss the new day.
    player.SetLastLogin(localSeconds(now));
  }
  if (isGrownUp && ConfigManager::Instance()->configsFrb->tutorialFlow().NeedRearrange())
    PlayerDataService::Instance()->ArrangeSongBasedOnData();
  // The opener may name a tab; without one the tab that ConfigManager holds is opened.
  controlContentScene->InitSceneType(data.Or(ConfigManager::Instance()->CurrentSceneType()));
  if (isGrownUp && joinTour) joinTour->Check();
  // Announced last, so that those who hear it find the tabs ordered and one chosen.
  MessageBus::Announce(Message(MessageBusType::OnMergeSceneOpened, Ref<SSController>(this)));
}

void MergeSceneUI_3::OnShow() {
  SSController::OnShow();
  AskedByNavigation().closeSplash();
  GiveHints();
}

// Called on several occasions, some of them while another tab is open, so the check for HOME
// stands here.
void MergeSceneUI_3::GiveHints() {
  if (controlContentScene->CurrentSceneType() == MergeSceneType::HOME)
    GiveHomeHints(object().GetInChildren<UGUI_Home>(), _groupUserProfile->object(), *layoutBotItem);
}

void MergeSceneUI_3::OnFocus(bool isFocus) {
  SSController::OnFocus(isFocus);
  // Home has bars of its own.
  if (isFocus) Cantrels::SceneManager::Instance()->SetMenuState(MainMenuState::HideAll);
}

// The song of the day, or what the menus play without one.
Routine MergeSceneUI_3::PlayMusic() {
  PlaySongPreviewManager::Instance()->SinkPreview();  // one that the result has left
  co_await SongOfTheDay::Instance()->CheckSongOfTheDay();
  while (!IsSurveyDone()) co_await Seconds(kAskForSurvey);
  // Read only after both waits, when the check for today's song has ended.
  const auto& today = SongOfTheDay::Instance()->songOfTheDayID;
  // Null without a song of the day; PlayBGwithCache is then called with null.
  const SongRow song = today ? GlobalService::Instance()->GetSongByQrdID(today->second) : nullptr;
  AudioEffectManager& sounds = *AudioEffectManager::Instance();
  // The intro takes the place of the song and needs all three: a song of the day, a network and
  // the config switch.
  if (today && NetworkReachability() != Reachability::None &&
      ConfigManager::Instance()->configsFrb->showXmasIntro) {
    sounds.PlaySoundIntro();
    co_return;
  }
  sounds.SetInIntro(false);
  sounds.PlayBGwithCache(song);
}

// ---- Ways through home

void MergeSceneUI_3::OnKeyBack() {
  // The key goes to the first that can use it: an open survey, the tournament's question, the tab
  // itself. Only then does it lead to HOME, and from HOME to the question about quitting.
  const auto scenes = Cantrels::SceneManager::Instance();
  if (scenes->IsWaiting()) return;
  if (AskedByHome().isSurveyOpen()) return AskedByHome().passSurveyQuestion();
  if (joinTour && joinTour->IsAsking()) return joinTour->PutOff();
  const MergeSceneType tab = controlContentScene->CurrentSceneType();
  if (tab == MergeSceneType::HOME) {
    scenes->QuitGame();
    return AnalyticsHelper::Instance().LogNormalAnalytic("ExitGame_Popup_Show");
  }
  HomeTabView* const view = controlContentScene->View(tab);
  // True means that the tab has used the key for itself, so home stays on that tab.
  if (view && view->OnKeyBack()) return;
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
}

void MergeSceneUI_3::Navigate(const NavigateData& data) {
  // The caller learns of the failure through its own callback.
  if (!controlContentScene) return data.onFail();
  controlContentScene->Navigate(data);
}

void MergeSceneUI_3::OnProfileClick() {
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::PROFILE));
}

void MergeSceneUI_3::OnHomeClick() {
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
}

void MergeSceneUI_3::OnBannerClicked(Message& message) {
  // A message that carries anything else is ignored.
  if (const NavigateData* const way = message.data.As<NavigateData>()) Navigate(*way);
}

void MergeSceneUI_3::OnTabChanged(Message& message) {
  // Without a tab in the message this is NONE: the profile group is shown and the way home hidden.
  const MergeSceneType tab = message.data.Or(MergeSceneType::NONE);
  _groupUserProfile->object().SetActive(tab != MergeSceneType::PROFILE);
  ShowWayHome(tab);
}

// What belongs to the other player isn't shown to this one.
void MergeSceneUI_3::OnAnotherPlays(AnotherPlays news) {
  // The bars are redone for any change of player, the rest only when a child takes over.
  ShowBars();
  if (news != AnotherPlays::KidMode) return;
  DiscountSongsService::Instance()->Begin();  // a child has no use for offers
  switch (controlContentScene->CurrentSceneType()) {
    case MergeSceneType::LEADERBOARD:
    case MergeSceneType::ONLINE:
    case MergeSceneType::QUEST:
    case MergeSceneType::PROFILE:
    case MergeSceneType::BATTLE_MODE:
    case MergeSceneType::COSMETIC_SHOP:
      return MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
    // HOME is already open, so no change of tab is announced and the hints are given directly.
    case MergeSceneType::HOME: return GiveHints();
    default: return;
  }
}

// ---- All of it

void MergeSceneUI_3::OnHideUI(Message& message) {
  // True in the message switches without a fade; a message without data fades over kHomeFades.
  // OnShowUI reads it the same way.
  const bool atOnce = message.data.Or(false);
  atOnce ? UICanvasGroup->ToggleOnOff(false) : UICanvasGroup->ToggleFadeOnOff(false, kHomeFades);
}
void MergeSceneUI_3::OnShowUI(Message& message) {
  const bool atOnce = message.data.Or(false);
  atOnce ? UICanvasGroup->ToggleOnOff(true) : UICanvasGroup->ToggleFadeOnOff(true, kHomeFades);
}
