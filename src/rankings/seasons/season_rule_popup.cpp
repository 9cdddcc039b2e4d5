/*
 * Shows the points a match brings and one block for each band of places that RuleRewards returns.
 * Everything is built in OnSet from the configuration and from what APIRankingController holds at
 * that moment, so a season that arrives later appears only at the next OnSet.
 */
#include "analytics/analytics_helper.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/seasons/season_rules.h"
#include "ui/text/fill_text.h"
#include "ui/text/text_orv.h"

// How a season goes, and what its places win.
class BattleRankingSeasonRulePopup : public SVView {
 public:
  Ref<TextOrv> pointsTxt;  // what a match brings
  Ref<SceneObject> block;  // the pattern of a band

  void OnSet(const Any& data) override;
  void OnClose() override;
  void ShowSample();

 private:
  std::vector<Ref<SceneObject>> blocks_;
};

DESCRIBE(BattleRankingSeasonRulePopup) {
  base<SVView>();
  field("pointsTxt", &BattleRankingSeasonRulePopup::pointsTxt).Required();
  field("block", &BattleRankingSeasonRulePopup::block).Required();
  method("ShowSample", &BattleRankingSeasonRulePopup::ShowSample);
}

void BattleRankingSeasonRulePopup::OnSet(const Any&) {
  std::vector<std::string> points;
  for (const int value : ConfigManager::Instance()->configsFrb->pointForRankBattle)
    points.push_back(std::to_string(value));
  // The text is always given four values: 30 and 20 become 30, 20, 0, 0, and a fifth would be
  // dropped.
  points.resize(4, "0");
  pointsTxt->SetText(FillText("SeasonPoints", points));

  // Blocks of an earlier OnSet go first, or the bands would be listed twice. The pattern is never
  // in this list, so it survives to be copied again.
  for (const Ref<SceneObject>& old : blocks_) Destroy(old);
  blocks_.clear();
  const APIRankingController& seasons = *APIRankingController::Instance();
  for (const PattenReward& band : RuleRewards(seasons.seasonRewards, seasons.SeasonDuration)) {
    SceneObject& made = Instantiate(*block, block->parent());
    made.SetActive(true);
    made.Find("Title")->Get<TextOrv>()->SetText(band.id);
    made.Find("Content")->Get<TextOrv>()->SetText(band.content);
    blocks_.push_back(made);
  }
}

void BattleRankingSeasonRulePopup::OnClose() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_info_close");
  SVView::OnClose();
}

void BattleRankingSeasonRulePopup::ShowSample() {
  // The sample season must be set before OnSet reads it; 86400 seconds leave one day.
  APIRankingController::Instance()->ShowForSample(86400);
  OnSet({});
}
