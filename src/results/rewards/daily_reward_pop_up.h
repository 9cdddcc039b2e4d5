#pragma once

#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "results/rewards/daily_reward.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// A day of the calendar.
class DailyRewardItemView2 : public Component {
 public:
  Ref<VisualState> bgState;     // claimed, today, nextday_normal, nextday_diamond, nextday_song
  Ref<VisualState> itemStates;  // gift, song, diamond, coin, coin_big
  Ref<TextOrv> txtDay, txtQuantity;
  Ref<SceneObject> done;
  void RefreshView(const ConfigDailyRewardModel& model, int active);
};

// The calendar of daily gifts, scrolled to today's.
class DailyRewardPopUp : public SVView {
 public:
  Ref<SceneObject> tb2;  // the days stand in it; the first is the pattern of the others
  Ref<ScrollView> days;
  Ref<Button> btnClaim;
  Ref<TextOrv> txtTime;  // until the next gift
  int dayActiveReward = 0;
  bool isAuto = false;  // nobody asked for it
  bool eventAnalytic = false;

  void OnSet(const Any& data) override;  // whether it comes by itself
  void OnAfterShow() override;
  void OnAfterHide() override;
  void OnClaimDailyRewardItem();
  void ShowSample();         // on the tenth day
  void ShowSampleClaimed();  // with all days gone but one

 private:
  void ShowDays();
  void ShowTodaysRow();
  void TellShown();
  Routine CountDown();
  RoutineHandle counting_;
};

// Leads to the calendar, with a dot while a gift waits.
class GiftButton : public Component {
 public:
  void OnClick();
  void OnEnabled() override;
};
