/*
 * Runs the battle part of home's tab: the ways into a match, the season's board, the song shards
 * and the tutorial. OnCreated settles which layout is shown, and OnFrame fits the flexible part
 * into the height that is left. When the tab opens, the shard explanation comes first if it is
 * due, and the tutorial is checked once that closes, or at once if there is nothing to explain.
 * While the tutorial is about to open, lockClick holds back the ways out and a message locks the
 * tabs.
 */
#include "online/menu/mode_menu_controller.h"

#include "actions/home_questions.h"
#include "analytics/analytics_helper.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "navigation/navigation_questions.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "online/lobby/lobby_scene_controller.h"
#include "online/lobby/online_analytic_helper.h"
#include "playerdata/player_data_service.h"
#include "rankings/seasons/battle_ranking_config.h"
#include "rankings/seasons/promote_popup.h"
#include "rankings/seasons/season_tutorial.h"

using Online = OnlineAnalyticHelper;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(ModeMenuController) {
  using Menu = ModeMenuController;
  field("oldUI", &Menu::oldUI).Required();
  field("newUI", &Menu::newUI).Required();
  field("door", &Menu::door).Required();
  field("textShard", &Menu::textShard).Required();
  field("quickBattleDesc", &Menu::quickBattleDesc).Required();
  field("SongShardTag", &Menu::SongShardTag).Required();
  field("MusicNoteGuideline", &Menu::MusicNoteGuideline).Required();
  field("textPrizes", &Menu::textPrizes).Required();
  field("rankBtnRect", &Menu::rankBtnRect).Required();
  field("newLeaderboardBtn", &Menu::newLeaderboardBtn).Required();
  method("QuickMatch", &Menu::QuickMatch);
  method("CustomMatch", &Menu::CustomMatch);
  method("OnLeaderboardClicked", &Menu::OnLeaderboardClicked);
  method("ShowInfo", &Menu::ShowInfo);
  method("OnClickMusicNoteGuideline", &Menu::OnClickMusicNoteGuideline);
  method("CheckShowMusicNoteGuideline", &Menu::CheckShowMusicNoteGuideline);
  method("ShowSample", &Menu::ShowSample);
  method("ShowSampleLong", &Menu::ShowSampleLong);
}

namespace {

constexpr const char* kWereShardsExplained = "ShardBattle";

// Home asks through this hook and so needs no knowledge of this class. The configuration is read
// at each question, not when the hook is set.
[[maybe_unused]] const bool hasBattleMenu = AddStartStep(StartStage::TypesDescribed, [] {
  AskedByHome().hasBattleMenu = [] { return ConfigManager::Instance()->configsFrb->IsBattleThere(); };
});

const AbTestNextEvolution& ShardRules() {
  return ABTestManager::Instance()->ABTestNextEvolution();
}

void LockTabs(bool areLocked) {
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::ShowBattleRankingTut, areLocked));
}

}  // namespace

// ---- Its life

void ModeMenuController::OnCreated() {
  // The season needs both its switch and an address to load from; without either the tab has just
  // the ways into a match.
  enableRanking = IsBattleRankingOn() && !ConfigManager::Instance()->configsFrb->newRankingUrl.empty();
  // With ranking off the experiment isn't asked at all. With it on, a negative option means the
  // older layout.
  abtestNewUI =
      !enableRanking || AbtestController::Instance()->GetOptionAb(ABName::AB_BATTLE_RANKING_NEWUI) >= 0;
  ShowLayout();
}

void ModeMenuController::ShowLayout() {
  // At most one of the two is active, and neither is when ranking is off.
  newUI->SetActive(enableRanking && abtestNewUI);
  oldUI->SetActive(enableRanking && !abtestNewUI);
}

void ModeMenuController::OnEnabled() {
  // Synced data can bring another count of today's shards, so CheckShards has to run again.
  MessageBus::Hear(MessageBusType::PlayerDataSyncFinished, this,
                   &ModeMenuController::OnPlayerDataSyncFinished);
  MusicNoteGuideline->SetActive(false);
  CheckShards();
}

void ModeMenuController::OnDisabled() {
  // Gives back what OpenTutorial may still hold when the tab closes during its waits. The exchange
  // sends the unlocking message only if the tabs were locked from here.
  lockClick = false;
  if (std::exchange(areTabsLocked_, false)) LockTabs(false);
}

SeasonBoard* ModeMenuController::Season() const {
  return object().GetInChildren<SeasonBoard>();
}

void ModeMenuController::OnTabOpened() {
  if (!object().IsActiveInHierarchy()) return;
  if (OnboardingManager::Instance()->CanShowOnboarding) CheckShowMusicNoteGuideline();
  // The exchange returns the old value, so the first opening only sets the flag and later ones are
  // logged.
  if (!std::exchange(firstCreated, true)) return;
  Online::LogEventOnlineNormal(Online::ONLINEMODE_CLICK, {{"from", "mainmenu"}});
  AnalyticsHelper::Instance().LogEventWithNumber(Online::ONLINEMODE_CLICK, Online::PREF_ONLINEMODE_CLICK,
                                                 Online::LOG_ONLINEMODE_CLICK_LIST, {{"from", "mainmenu"}});
}

// It fills what the tab has left, and of that the flexible part takes the rest: the board, or else the door.
void ModeMenuController::OnFrame() {
  constexpr float kLowestDoor = 130, kHighestDoor = 420;
  // The parent's height, less each active sibling that takes part in the layout and one spacing
  // for it. In a parent of 1000 with spacing 10, siblings of 200 and 100 leave 1000 - 210 - 110 =
  // 680.
  const auto roomFor = [](const SceneObject& part) {
    const SceneObject& all = *part.parent();
    const LineLayout* const line = all.Get<LineLayout>();
    const float spacing = line ? line->spacing : 0;
    float room = RectOf(all).Height();
    for (const SceneObject* const other : all.children()) {
      const LayoutElement* const element = other->Get<LayoutElement>();
      const bool takesRoom = other->IsActive() && !(element && element->ignored);
      if (other != &part && takesRoom) room -= RectOf(*other).Height() + spacing;
    }
    return room;
  };
  const auto setHeight = [](SceneObject& part, float height) {
    // Differences up to half a unit are left alone, so the height isn't set anew in every frame.
    if (std::abs(RectOf(part).Height() - height) > 0.5f) RectOf(part).SetHeight(height);
  };
  setHeight(object(), roomFor(object()));
  if (oldUI->IsActive()) {
    door->SetActive(false);
    return setHeight(*oldUI, roomFor(*oldUI));
  }
  // The door's own height doesn't count in its room, so hiding it can't make room that would show
  // it again. A room of 100 hides it, 300 gives a door of 300, and 600 one of 420.
  const float room = roomFor(*door);
  door->SetActive(room >= kLowestDoor);
  setHeight(*door, std::min(room, kHighestDoor));
}

// ---- Shards

void ModeMenuController::CheckShards() {
  const AbTestNextEvolution& rules = ShardRules();
  const bool areOn = rules.isUsingSongShard;
  textShard->SetActive(areOn);
  quickBattleDesc->SetActive(!areOn);
  SongShardTag->SetActive(areOn);
  if (!areOn) return;
  for (size_t place = 0; place < textPrizes.size(); ++place) {
    // A place for which the rules list no prize shows "+0".
    const int shards = place < rules.shardClaimPerRank.size() ? rules.shardClaimPerRank[place] : 0;
    textPrizes[place]->SetText("+" + std::to_string(shards));
  }
  // This is a reference into the profile, so the cap is written back: with 50 counted and a daily
  // limit of 30, 30 remain.
  int& today = Profile().SyncLocalData().ShardsOfToday();
  today = std::min(today, rules.dailyShard);
}

void ModeMenuController::OnClickMusicNoteGuideline(bool isOn) {
  constexpr float kTime = 0.2f;
  SceneObject& card = *MusicNoteGuideline->children()[0];
  // Stops a tween that is still running, so that opening and closing don't both change the card's
  // scale.
  KillTweens(card);
  if (isOn) {
    MusicNoteGuideline->SetActive(true);
    card.SetLocalScale(0);
    TweenScale(card, 1, kTime);
  } else if (MusicNoteGuideline->IsActive()) {
    // The guideline stays active until its card has shrunk, and only then may the tutorial follow.
    // Closing one that is already hidden does nothing.
    TweenScale(card, 0, kTime).OnComplete([this] {
      MusicNoteGuideline->SetActive(false);
      CheckTutorial();
    });
  }
}

void ModeMenuController::CheckShowMusicNoteGuideline() {
  if (!ShardRules().isUsingSongShard || preferences().GetInt(kWereShardsExplained) != 0)
    return CheckTutorial();
  OnClickMusicNoteGuideline(true);
  preferences().SetInt(kWereShardsExplained, 1);
}

// ---- The tutorial

void ModeMenuController::CheckTutorial() {
  const auto condition = ConditionBattleRankingPromote::Read();
  if (!enableRanking || !condition || !condition->enableTutorial) return;
  const PlayerDataModel& player = Profile();
  constexpr const char* kStep = BattleRankingTutorial::PREF_BATTLE_TUT;
  constexpr int kKnowsAll = 2;
  // Players with a linked account and a ranking history have seen a season already. Their step
  // becomes 2, and the tutorial opens only at 0.
  if (!player.facebook_id.empty() && !APIRankingController::Instance()->RankingData().history.empty())
    preferences().SetInt(kStep, kKnowsAll);
  if (preferences().GetInt(kStep) == 0) ShowTutorial();
}

void ModeMenuController::ShowTutorial() {
  // lockClick is also the guard against a second start: a call while the tutorial is on its way
  // finds it true and does nothing. With ranking off it isn't touched.
  if (enableRanking && !std::exchange(lockClick, true)) StartRoutine(OpenTutorial());
}

Routine ModeMenuController::OpenTutorial() {
  constexpr double kOpensAfter = 0.35, kOpensFor = 1.35;  // seconds
  areTabsLocked_ = true;
  LockTabs(true);
  co_await Seconds(kOpensAfter);
  std::vector<Ref<UiRect>> lit{rankBtnRect};
  if (abtestNewUI) lit.push_back(newLeaderboardBtn);
  SV_Root::Instance()->LoadPopup("BattleRankingTutorial", std::move(lit));
  lockClick = false;  // what it shows can be pressed
  // The tabs stay locked after the popup was asked for, about 1.7 seconds in all.
  co_await Seconds(kOpensFor);
  // Cleared before the message goes out, so OnDisabled doesn't announce the unlocking again.
  areTabsLocked_ = false;
  LockTabs(false);
}

// ---- The ways out

void ModeMenuController::QuickMatch() {
  if (lockClick) return;
  Online::LogEventOnlineWithType(Online::ONLINEMODE_TYPEMODE_CLICK, false);
  OpenQuickMatch();
}

void ModeMenuController::CustomMatch() {
  if (lockClick) return;
  Online::LogEventOnlineWithType(Online::ONLINEMODE_TYPEMODE_CLICK, true);
  Online::SetCurrentLocation(Online::LOCATION::login_cm);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::RoomPlayer);
}

void ModeMenuController::OnLeaderboardClicked() {
  if (lockClick) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_btn_click");
  Cantrels::SceneManager::Instance()->OpenScreen(Scenes::RankingLeaderboardScreen);
}

void ModeMenuController::ShowInfo() {
  AnalyticsHelper::Instance().LogNormalAnalytic(Online::BATTLERANKING_INFO_CLICK);
  SV_Root::Instance()->LoadPopup("BattleRankingSeasonRulePopup");
}

void ModeMenuController::Navigate(const NavigateData& data) {
  if (!data.paths.empty()) {
    // The one path known here is the custom match, and it fails where battles aren't offered.
    if (data.paths[0] != "CUSTOM_MATCH" || !AskedByHome().hasBattleMenu()) return data.onFail();
    constexpr double kSplashStays = 1;  // seconds
    // CustomMatch ignores the call while the lock is set, so a pending tutorial must not hold it.
    lockClick = false;
    CustomMatch();
    CallLater(kSplashStays, [] { AskedByNavigation().closeSplash(); });
  }
  data.onSuccess();
}

// ---- Samples

void ModeMenuController::ShowSample() {
  enableRanking = abtestNewUI = true;
  ShowLayout();
  if (SeasonBoard* const season = Season()) season->ShowSample();
}
void ModeMenuController::ShowSampleLong() {
  // enableRanking stays as it is, so the older layout shows only if ranking is on or ShowSample
  // ran before.
  abtestNewUI = false;
  ShowLayout();
  if (SeasonBoard* const season = Season()) season->ShowSampleLong();
}
