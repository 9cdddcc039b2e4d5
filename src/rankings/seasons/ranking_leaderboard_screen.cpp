#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "navigation/view_stack/sv_root.h"
#include "rankings/seasons/season_board.h"

// The season's board, as a screen of its own.
class RankingLeaderboardScreen : public SVView {
 public:
  Ref<SeasonBoard> board;

  void OnSet(const Any&) override { board->Load(); }
  void RuleClicked();
  void OnClose() override;
};

DESCRIBE(RankingLeaderboardScreen) {
  base<SVView>();
  field("board", &RankingLeaderboardScreen::board).Required();
  method("RuleClicked", &RankingLeaderboardScreen::RuleClicked);
}

void RankingLeaderboardScreen::RuleClicked() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_info_click");
  SV_Root::Instance()->LoadPopup("BattleRankingSeasonRulePopup");
}

void RankingLeaderboardScreen::OnClose() {
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalytic("battleranking_exit");
  SVView::OnClose();
}
