#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "engine/ui/recycling_list.h"
#include "missions/daily/daily_quest.h"
#include "ui/text/text_orv.h"

// The current quest in one row among home's songs. It leads to all of today's.
class AchivementInHomeItem : public Component {
  DESCRIBED;

 public:
  static bool IsThere();  // as long as one of today's quests brings something

  void ResetQuest();
  void ShowPopUpQuest();
  void OnClaimed(Message& message);
  void OnLocalize() { ResetQuest(); }
  void ShowSample();

  void OnEnabled() override;

 private:
  void Show(const QuestElementModel& shown, int waiting);
  Routine WaitForHeadset();

  Ref<TextOrv> lbTitle, lbEXP, lbRuby, lbProgress;
  Ref<Slider> fillImg;
  Ref<SceneObject> notifi;  // how many wait to be collected
  Ref<TextOrv> numNotifiCanClaim;
  Ref<RecyclingList> parentTable;

  QuestElementModel qModel;
  ConfigDailyQuest::Row quest;
  RoutineHandle headset_;
};
