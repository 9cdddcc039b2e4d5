/*
 * Declares a popup that pays diamonds, and the data that opens it: a type, which picks one of two
 * pictures, and an amount.
 */
#pragma once

#include "navigation/screen_stack/ss_controller.h"
#include "ui/text/text_orv.h"

enum class WeeklyRewardType : int32_t { beginner, skilled };

struct DataWeeklyReward {
  WeeklyRewardType type = WeeklyRewardType::beginner;
  int rubyReward = 0;  // diamonds
};

// Diamonds for a week of the beginners' or the skilled players' challenge.
class WeeklyReward : public SSController {
 public:
  Ref<SceneObject> skilledSprite, beginnerSprite;
  Ref<TextOrv> lblRubyReward;
  // Replaced by OpenWeeklyReward, and paid as it stands on collecting.
  int rubyReward = 50;

  void OnSet(const Any& data) override;
  void OpenWeeklyReward(WeeklyRewardType type, int amount);
  void OnClickCollect();
  void ClosePopUp();
  void ShowSample() { OpenWeeklyReward(WeeklyRewardType::beginner, 50); }
  void ShowSampleLong() { OpenWeeklyReward(WeeklyRewardType::skilled, 12000); }

 private:
  // Lowered at each opening, so one popup can serve several gifts.
  bool isCollected_ = false;
};
