#pragma once

#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "rewards/level_reward_card.h"
#include "rewards/reward_flight.h"
#include "rewards/reward_tables.h"
#include "ui/effects/small_animations.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// A day of the calendar.
class DailyRewardItemView2 : public Component {
 public:
  Ref<VisualState> bgState;     // claimed, today, nextday_song, nextday_diamond, nextday_normal
  Ref<VisualState> itemStates;  // gift, song, diamond, coin, coin_big
  Ref<VisualState> status;      // done, today, normal
  Ref<TextOrv> txtDay, txtQuantity;
  Ref<Breathe> breath;

  void RefreshView(const ConfigDailyRewardModel& gift, int indexActive);
};

// The calendar of gifts: one a day, in their order. A new day brings the next one at midnight.
class DailyRewardPopUp : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;  // who opens it by itself hands over what to do as it appears
  void OnEnableFS() override;
  void OnDisabled() override;
  void OnClaimDailyRewardItem();

  void ShowSample() { ShowSampleDay(9, false); }
  void ShowSampleEmpty() { ShowSampleDay(0, false); }
  void ShowSampleLong() { ShowSampleDay(28, true); }

 private:
  void InitUI();
  void ShowDays(int dayActiveReward, bool isSecondRound);
  void ShowClaimed(bool isClaimed);
  Routine CountDown();
  Routine Give(DailyRewardFacts gift);
  void ShowSampleDay(int day, bool isClaimed);

  Ref<SceneObject> tb2;  // the days stand in it
  Ref<Template> dayView;
  Ref<ScrollView> days;
  Ref<Button> btnClaim;
  Ref<SceneObject> waiting;  // in its place, with the time
  Ref<TextOrv> txtTime;
  Ref<LevelRewardInfo> levelGift;
  Ref<RewardFlight> flight;

  std::vector<Ref<DailyRewardItemView2>> listDailyItem2;
  int dayActiveReward = 1;
  bool isAuto = false, eventAnalytic = false;
  std::function<void()> onShown_;
  RoutineHandle countDown_;
};
