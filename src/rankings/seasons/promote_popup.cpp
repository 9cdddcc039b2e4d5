/*
 * Invites players to the battle's seasons with a popup whose timing and design come from an
 * experiment's option. A start step adds InviteToSeason to what runs before the popup flow; it
 * registers the popup if CheckShowPopup agrees. Once open, OnSet picks the design, fills in the
 * season and raises the counters in Shows, which the next check and the next design depend on.
 * Playing leads to the battle mode and closes the popup.
 */
#include "rankings/seasons/promote_popup.h"

#include "analytics/analytics_helper.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/battle_ranking_config.h"
#include "ui/text/fill_text.h"

DESCRIBE(ConditionBattleRankingPromote) {
  using Condition = ConditionBattleRankingPromote;
  field("enableTutorial", &Condition::enableTutorial);
  field("enablePopup", &Condition::enablePopup);
  field("dayDiff", &Condition::dayDiff);
  field("hours", &Condition::hours);
  field("numShow", &Condition::numShow);
  field("loopIndex", &Condition::loopIndex);
}
DESCRIBE(BattleRankingPromotePopup) {
  using Popup = BattleRankingPromotePopup;
  base<SVView>();
  field("statePopup", &Popup::statePopup).Required();
  field("textSeason", &Popup::textSeason).Required();
  method("OnPlay_Click", &Popup::OnPlay_Click);
  method("ShowSample", &Popup::ShowSample);
  method("ShowSampleSecond", &Popup::ShowSampleSecond);
  method("ShowSampleThird", &Popup::ShowSampleThird);
}

namespace {

// An old registration is removed before the conditions are looked at, so the popup is queued only
// if they hold now.
void InviteToSeason() {
  const auto& remote = ConfigManager::Instance()->configsFrb;
  const bool isThere = remote->IsBattleThere() && !remote->newRankingUrl.empty() && IsBattleRankingOn();
  Cantrels::SceneManager& screens = *Cantrels::SceneManager::Instance();
  screens.RemovePopupFlowShow(Scenes::BattleRankingPromotePopup);  // it may be kept from an earlier run
  if (isThere && BattleRankingPromotePopup::CheckShowPopup())
    screens.RegisterPopupFlowShow(Scenes::BattleRankingPromotePopup,
                                  StackPopUpShowFlow::BattleRankingPromotePopup);
}
// Nothing reads this constant; it exists so that its initializer adds the step when the program
// loads.
[[maybe_unused]] const bool invitesToSeasons =
    AddStartStep(StartStage::TypesDescribed, [] { BeforePopupFlow().Add(InviteToSeason); });

}  // namespace

std::optional<ConditionBattleRankingPromote> ConditionBattleRankingPromote::Read() {
  const std::string text = AbtestController::Instance()->GetDataOptionAb(ABName::AB_BATTLE_RANKING_PROMOTE);
  ConditionBattleRankingPromote condition;
  // An empty option and one that can't be read both mean that the player isn't invited.
  if (text.empty() || !ReadJsonText(text, condition)) return std::nullopt;
  return condition;
}

// The counts live outside the popup, as CheckShowPopup needs them before there is one.
BattleRankingPromotePopup::Shows& BattleRankingPromotePopup::shows() {
  return PerRun<Shows>();
}

bool BattleRankingPromotePopup::CheckShowPopup() {
  const auto condition = ConditionBattleRankingPromote::Read();
  if (!condition || !condition->enablePopup || shows().countShow >= condition->numShow) return false;
  const BattleRankingTrace& trace = APIRankingController::Instance()->RankingData().battleRankingTrace;
  // Who never played is invited from day dayDiff on, with no pause between shows except the limit
  // of numShow. Before that day the code runs on, and the isPlayed test below returns false.
  if (!trace.isPlayed && PlayerDataService::Instance()->install_day_0h >= condition->dayDiff) return true;
  Cantrels::SceneManager::Instance()->RemovePopupFlowShow(Scenes::BattleRankingPromotePopup);
  constexpr int64_t kTicksPerHour = 36'000'000'000;
  // One hour is added to the configured ones: 24 gives 25 hours, or 900,000,000,000 ticks. The
  // time is local, as in SetLastTimePlayed, so the two can be compared.
  const int64_t pause = (condition->hours + 1) * kTicksPerHour;
  return trace.isPlayed && IsDayOver(trace.lastTimePlayed, Time().LocalNow().ticks, pause);
}

int BattleRankingPromotePopup::GetIndexPromote() {
  const auto condition = ConditionBattleRankingPromote::Read();
  if (!condition || condition->loopIndex.empty()) return 0;
  // Wraps after the last design: with {0, 0, 1, 2} the fifth show has index 4, goes back to 0 and
  // gets design 0. This changes the shared counter, though the method looks like a plain getter.
  if (size_t(shows().currentIndex) >= condition->loopIndex.size()) shows().currentIndex = 0;
  return condition->loopIndex[size_t(shows().currentIndex)];
}

void BattleRankingPromotePopup::OnSet(const Any&) {
  textSeason->SetText("");
  APIRankingController& seasons = *APIRankingController::Instance();
  // A season that is already known is shown at once; the fetch then corrects it or fills the gap.
  if (seasons.serverSeason > 0) UpdateSeason(seasons.serverSeason);
  seasons.FetchSeasonRanking([self = Ref(this)](const BattleMode::ResultDataSession& reply) {
    // The answer may come after the popup is gone, hence the check of self. A reply without data
    // leaves the text as it is.
    if (self && reply.data) self->UpdateSeason(reply.data->season);
  });
  // The order matters: the index is wrapped first, then logged, and only then are the counters
  // raised. The first show of a run is thus logged as version 0, number 1.
  const int design = GetIndexPromote();
  LogShow("battleranking_promo_popup_show");
  statePopup->SetState(design, true);
  ++shows().currentIndex;
  ++shows().countShow;
}

void BattleRankingPromotePopup::UpdateSeason(int season) {
  textSeason->SetText(Localization::Get("953") + " " + std::to_string(season));
}

void BattleRankingPromotePopup::LogShow(const char* event) const {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
      event, {{"popup_version", std::to_string(shows().currentIndex)},
              {"popup_no_in_session", std::to_string(shows().countShow + 1)}});
}

void BattleRankingPromotePopup::OnPlay_Click() {
  const auto scenes = Cantrels::SceneManager::Instance();
  // If that scene is already open, a message switches its mode; from elsewhere the scene is opened
  // with the mode as its argument.
  if (scenes->CurrentScene() == Scenes::MergeSceneUI_3) {
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::BATTLE_MODE));
  } else {
    scenes->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::BATTLE_MODE);
  }
  LogShow("battleranking_promo_popup_click");
  OnClose();
}

// Shows a design with a fixed season, without asking the service or raising the counters.
void BattleRankingPromotePopup::ShowSample() {
  UpdateSeason(7);
  statePopup->SetState(0, true);
}
void BattleRankingPromotePopup::ShowSampleSecond() {
  statePopup->SetState(1, true);
}
void BattleRankingPromotePopup::ShowSampleThird() {
  statePopup->SetState(2, true);
}
