/*
 * Declares a popup that draws one day's quests as rows which it keeps and reuses. Claims and
 * headset reports rebuild them from the service's day through ShowRows, and the samples go the
 * same way with days of their own.
 */
#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "missions/daily/achivement_item.h"
#include "navigation/view_stack/sv_view.h"

// Today's quests, the open ones first.
class AchivementController : public SVView {
  DESCRIBED;

 public:
  void OnEnableFS() override;
  void OnDisabled() override;

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleDone();
  void ShowSampleEmpty();

 private:
  void BuildRows();
  void ShowRows(DailyQuestModel* day);
  static DailyQuestModel SampleDay(size_t song);
  void OnClaimed(Message&) { BuildRows(); }
  Routine WaitForHeadset();

  Ref<TextOrv> title;
  Ref<ScrollView> list;
  Ref<Template> row;
  Ref<SceneObject> empty;
  Ref<RewardFlight> flight;
  std::vector<Ref<AchivementItem>> rows_;
  RoutineHandle headset_;
};
