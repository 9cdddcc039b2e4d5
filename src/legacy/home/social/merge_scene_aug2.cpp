/*
 * Runs the social tab: which buttons it shows, where they lead, and a pointer that introduces the
 * online mode. Remote settings and the theme experiment choose the groups, some at creation and
 * others each time the tab is enabled. Enabling also starts Arrive, which waits for the home to
 * rest, shows the pointer if it was asked for and then goes online by itself. OlderClip fits the
 * scrolling panel to the shape of the screen.
 */
#include "legacy/home/social/merge_scene_aug2.h"

#include "actions/actions.h"
#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/ui/canvas.h"
#include "legacy/home/main_menu_controller.h"
#include "legacy/home/older_home.h"
#include "navigation/scene_manager.h"

DESCRIBE(MergeScene_Aug2_Op_3_4) {
  using Tab = MergeScene_Aug2_Op_3_4;
  field("table", &Tab::table).Required();
  field("leaderBoard", &Tab::leaderBoard).Required();
  field("panelScale", &Tab::panelScale).Required();
  field("btnSetting", &Tab::btnSetting);
  field("group1EventAndDailyReward", &Tab::group1EventAndDailyReward).Required();
  field("group2Dailyreward", &Tab::group2Dailyreward).Required();
  field("group3Event", &Tab::group3Event).Required();
  field("groupAllParent", &Tab::groupAllParent).Required();
  field("MoreGameButton", &Tab::MoreGameButton).Required();
  field("MoreGameButtonAndAppleMusic", &Tab::MoreGameButtonAndAppleMusic).Required();
  field("top", &Tab::top).Required();
  field("bot", &Tab::bot).Required();
  field("end", &Tab::end).Required();
  method("PlayBattleModeTap", &Tab::PlayBattleModeTap);
  method("ChallengeModeTap", &Tab::ChallengeModeTap);
  method("FreeDiamondsTap", &Tab::FreeDiamondsTap);
  method("MoreGame", &Tab::MoreGame);
  method("ShowDailyReward", &Tab::ShowDailyReward);
  method("AppleMusic", &Tab::AppleMusic);
  method("OpenOnlineMode", &Tab::OpenOnlineMode);
  method("OpenLeaderBoard", &Tab::OpenLeaderBoard);
  method("OpenDailyQuest", &Tab::OpenDailyQuest);
  method("ShowSample", &Tab::ShowSample);
  method("ShowSampleLong", &Tab::ShowSampleLong);
  method("ShowSamplePointer", &Tab::ShowSamplePointer);
}

namespace {

constexpr double kPointerStays = 3;  // seconds

Cantrels::SceneManager& Screens() {
  return *Cantrels::SceneManager::Instance();
}
const GameConfigFirebase& Remote() {
  return *ConfigManager::Instance()->configsFrb;
}

}  // namespace

// ---- Its life

void MergeScene_Aug2_Op_3_4::OnCreated() {
  const bool hasMusic = Remote().showAppleMusicButton;
  MoreGameButton->SetActive(!hasMusic);
  MoreGameButtonAndAppleMusic->SetActive(hasMusic);
}

void MergeScene_Aug2_Op_3_4::OnFirstFrame() {
  const bool hasSettings = ABTestManager::Instance()->currThemes != ABSceneThemesAug2::Op2;
  for (const Ref<SceneObject>& button : btnSetting) button->SetActive(hasSettings);
  SetupScreen();
}

void MergeScene_Aug2_Op_3_4::OnEnabled() {
  // At most one of the three groups shows: the first for event and gift together, the second for
  // the gift alone, the third for the event alone. With neither, their parent goes too.
  const bool hasEvent = Remote().isActivePopupEvent, hasGift = Remote().isActiveDailyBonus;
  group1EventAndDailyReward->SetActive(hasEvent && hasGift);
  group2Dailyreward->SetActive(!hasEvent && hasGift);
  group3Event->SetActive(hasEvent && !hasGift);
  groupAllParent->SetActive(hasEvent || hasGift);
  leaderBoard->SetActive();
  StartRoutine(Arrive());
}

void MergeScene_Aug2_Op_3_4::OnDisabled() {
  // The pointer belongs to the main menu and not to this tab, so it wouldn't disappear along with
  // it.
  HidePointer();
}

// Once the tab is in view.
Routine MergeScene_Aug2_Op_3_4::Arrive() {
  // Without an older home there is nothing to wait for, and this counts as at rest.
  const auto isAtRest = [] { return !OlderHome::Instance() || !OlderHome::Instance()->IsBusy(); };
  co_await NextFrame();
  co_await Until(isAtRest);
  // Reading the flag also clears it, so one request shows the pointer once, however often the tab
  // is enabled.
  if (!std::exchange(Screens().activeOnboardingControll, false)) co_return;
  menu_ = FindOfType<MainMenuController>();
  if (menu_) menu_->ActiveOnboardingOnline(top->Position(), bot->Position(), end->Position());
  co_await Seconds(kPointerStays);
  GoOnlineFromOnboarding();
}

// ---- Its buttons

void MergeScene_Aug2_Op_3_4::PlayBattleModeTap() {
  Screens().OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::BATTLE_MODE);
}
void MergeScene_Aug2_Op_3_4::ChallengeModeTap() {
  // Seen.
  for (const char* const news : {"ChallengeWeeklyReward", "BattleMode"}) preferences().SetInt(news, 0);
  Screens().OpenScene(Scenes::MergeSceneUI_1, MergeSceneType::CHALLENGE);
}
void MergeScene_Aug2_Op_3_4::FreeDiamondsTap() {
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "Social tab", "DiamondSocial");
}
void MergeScene_Aug2_Op_3_4::MoreGame() {
  Screens().OpenPopup(Scenes::CrossPromotionPopup);
}
void MergeScene_Aug2_Op_3_4::ShowDailyReward() {
  Screens().OpenPopup(Scenes::DailyRewardPopUp);
}
void MergeScene_Aug2_Op_3_4::AppleMusic() {
  Orvane::ActionSystem::OpenPage(Remote().appleMusicLink);
}
void MergeScene_Aug2_Op_3_4::OpenLeaderBoard() {
  // OlderHome listens for this while enabled and opens its leader board, so this tab needs no home
  // at hand.
  MessageBus::Announce(Message(MessageBusType::MenuBtnLeaderBoardClick));
}

void MergeScene_Aug2_Op_3_4::OpenDailyQuest() {
  if (OlderHome::Instance()) OlderHome::Instance()->OpenDailyQuest();
}

void MergeScene_Aug2_Op_3_4::OpenOnlineMode() {
  // The click is logged only where there is a home to open the menu, though that home may still
  // drop the request while it is busy.
  if (!OlderHome::Instance()) return;
  OlderHome::Instance()->OpenOnlineMenu();
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("MP_Click", "from", "Social");
}

void MergeScene_Aug2_Op_3_4::GoOnlineFromOnboarding() {
  Screens().blockBackBtn = false;  // the pointer held it
  HidePointer();
  OpenOnlineMode();
}

void MergeScene_Aug2_Op_3_4::HidePointer() {
  // menu_ stays empty until Arrive has had a pointer to show.
  if (menu_) menu_->OffOnboardingOnline();
}

// ---- Its room

void MergeScene_Aug2_Op_3_4::SetupScreen() {
  OlderClip::For(*panelScale, {114, 906}, {201, 728}, {260, 610}).Apply(*panelScale);
}

OlderClip OlderClip::For(const UiRect& panel, OlderClip tall, OlderClip wide, OlderClip tablet) {
  constexpr float kOlderWidth = 640, kTall = 0.5625f;  // width to height
  // All of it is one column, also on a wide screen.
  const float height = RectOf(panel.object().GetInParents<Canvas>()->object()).Height() / kOurs;
  // 1 stands for a 9:16 screen, and more for a taller one. A height of 1280 gives 0.5625 / 0.5 =
  // 1.125 and the tall clip, 960 gives about 0.84 and the wide one, and 853 gives about 0.75 and
  // the tablet's.
  const float shape = kTall / (kOlderWidth / height);
  OlderClip clip = shape >= 0.99f ? tall : shape > 0.8f ? wide : tablet;
  // This is the height beyond 9:16, and zero on shorter screens. At 1280 it is 640 / 0.5625 *
  // 0.125, about 142.
  const float longer = std::max(0.0f, kOlderWidth / kTall * (shape - 1));
  clip.height += longer;
  // y is the middle of the clip, so half of the growth comes off it. The upper edge stays where it
  // was and the room is gained at the bottom.
  clip.y -= longer / 2;
  return clip;
}

void OlderClip::Apply(UiRect& panel) const {
  constexpr float kTop = 567;  // of these screens, from where their places are counted
  panel.SetAnchor("top");
  panel.SetHeight(height * kOurs);
  // Turns the middle into the distance of the upper edge from the top. With y 114 and height 906
  // that is 114 + 453 - 567 = 0.
  panel.position.y = (y + height / 2 - kTop) * kOurs;
}

// ---- To be looked at

void MergeScene_Aug2_Op_3_4::ShowSample() {
  group1EventAndDailyReward->SetActive(true);
  groupAllParent->SetActive(true);
  for (const Ref<SceneObject>& button : btnSetting) button->SetActive(true);
  leaderBoard->ShowSample();
}
void MergeScene_Aug2_Op_3_4::ShowSampleLong() {
  ShowSample();
  MoreGameButton->SetActive(false);
  MoreGameButtonAndAppleMusic->SetActive(true);
}
void MergeScene_Aug2_Op_3_4::ShowSamplePointer() {
  // Arrive ends early without this flag, so it is set before the routine starts.
  Screens().activeOnboardingControll = true;
  StartRoutine(Arrive());
}
