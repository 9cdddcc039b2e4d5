#pragma once

#include "gameplay/field/game_play_core.h"
#include "missions/daily/daily_quest.h"

// Watches a play that a quest asked for, and tells the player as soon as the quest is done. What the play
// counts for it is booked at the end, with all else.
class DailyQuestReporter : public Component {
 public:
  Event<const QuestElementModel&> OnQuestCompleted;
  Ref<SceneObject> questCompletedAnim;          // a banner; made when a quest is played
  std::vector<Ref<SceneObject>> activeEffects;  // that stand in its place while they are active

  std::optional<QuestElementModel> currentQuest;
  ConfigDailyQuest::Row questData;
  int remainValue = 0;  // what this play has to reach
  bool hasCompleted = false;

  void RegisterEvents();
  void UnregisterEvents();

  void OnEnabled() override;
  void OnDisabled() override { UnregisterEvents(); }

 private:
  void OnGameSetUp();
  void OnScoreChange(int score) { Check(score, DAILYQUEST_PARAM::SCORE); }
  void OnStarChange(int star, bool isEarned);
  void OnTileHit(const OnTileHit_PointerDownArgs& touch);
  void Check(int value, DAILYQUEST_PARAM type);
  Routine ShowCompleted();
};
