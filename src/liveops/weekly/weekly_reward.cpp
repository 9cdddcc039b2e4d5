/*
 * Shows a gift of diamonds and pays it out once. OnSet passes the data to OpenWeeklyReward, which
 * sets the picture, the amount and a fresh collected mark; OnClickCollect then adds that same
 * amount to the player, closes the popup and logs it. Closing by ClosePopUp alone pays nothing.
 */
#include "liveops/weekly/weekly_reward.h"
#include "analytics/log_action_service.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"

DESCRIBE(WeeklyReward) {
  base<SSController>();
  field("skilledSprite", &WeeklyReward::skilledSprite).Required();
  field("beginnerSprite", &WeeklyReward::beginnerSprite).Required();
  field("lblRubyReward", &WeeklyReward::lblRubyReward).Required();
  field("rubyReward", &WeeklyReward::rubyReward);
  method("OnClickCollect", &WeeklyReward::OnClickCollect);
  method("ClosePopUp", &WeeklyReward::ClosePopUp);
  method("ShowSample", &WeeklyReward::ShowSample);
  method("ShowSampleLong", &WeeklyReward::ShowSampleLong);
}

void WeeklyReward::OnSet(const Any& data) {
  SSController::OnSet(data);
  // Data of another type leaves the popup as it was.
  if (const DataWeeklyReward* const reward = data.As<DataWeeklyReward>())
    OpenWeeklyReward(reward->type, reward->rubyReward);
}

void WeeklyReward::OpenWeeklyReward(WeeklyRewardType type, int amount) {
  isCollected_ = false;
  skilledSprite->SetActive(type == WeeklyRewardType::skilled);
  beginnerSprite->SetActive(type == WeeklyRewardType::beginner);
  rubyReward = amount;
  lblRubyReward->SetText("+" + std::to_string(amount));
}

void WeeklyReward::OnClickCollect() {
  // The mark is set before the diamonds are added, so a second tap while closing pays nothing.
  if (std::exchange(isCollected_, true)) return;
  PlayerDataService::Instance()->AddRuby(rubyReward);
  ClosePopUp();
  LogActionService::Instance()->logRubyReceive(rubyReward, RubyReceiveType::From_Challenge);
}

void WeeklyReward::ClosePopUp() {
  ::Cantrels::SceneManager::Instance()->CloseScene();
}
