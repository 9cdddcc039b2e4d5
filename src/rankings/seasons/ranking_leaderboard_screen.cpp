/*
 * Shows the season's board as a screen that opens the rules in a popup and logs both that click
 * and the exit.
 */
#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "navigation/view_stack/sv_root.h"

// The season's board, as a screen of its own.
class RankingLeaderboardScreen : public SVView {
 public:
  void RuleClicked();
  void OnClose() override;
};

DESCRIBE(RankingLeaderboardScreen) {
  base<SVView>();
  method("RuleClicked", &RankingLeaderboardScreen::RuleClicked);
}

void RankingLeaderboardScreen::RuleClicked() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_info_click");
  SV_Root::Instance()->LoadPopup("BattleRankingSeasonRulePopup");
}

// Logs the exit before the base class closes the view, so the event is sent while the screen is
// still there.
void RankingLeaderboardScreen::OnClose() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_exit");
  SVView::OnClose();
}
