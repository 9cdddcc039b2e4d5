#pragma once

#include "engine/data/describe.h"
#include "navigation/view_stack/sv_view.h"
#include "rankings/seasons/ranking_records.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// Whether and how players are invited to the seasons; the option of an experiment.
struct ConditionBattleRankingPromote {
  bool enableTutorial = false;
  bool enablePopup = false;
  int dayDiff = 1;  // the first day in the game, from 0, for who never played a match
  int hours = 24;   // since the last match, for the others
  int numShow = 3;  // in a run
  std::vector<int> loopIndex = {0, 0, 1, 2};  // the designs, in turn

  // None for a player who isn't in the experiment.
  static std::optional<ConditionBattleRankingPromote> Read();
};

// Invites the player to the battle's seasons.
class BattleRankingPromotePopup : public SVView {
 public:
  Ref<VisualState> statePopup;
  Ref<TextOrv> textSeason;

  struct Shows {
    size_t currentIndex = 0;  // in loopIndex
    int countShow = 0;
  };
  static Shows& shows();  // of this run

  static bool CheckShowPopup();
  static int GetIndexPromote();

  void OnSet(const Any& data) override;
  void OnPlay_Click();

  void ShowSample();
  void ShowSampleSecond();
  void ShowSampleThird();

 private:
  void UpdateSeason(int season);
  void LogShow(const char* event) const;
};
