#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/object/any.h"
#include "engine/time/event.h"
#include "navigation/project_constants.h"

// The order in which popups that wait for a quiet moment are shown.
enum class StackPopUpShowFlow : int32_t {
  Test = 0,
  DailyQuestPopup = 1,
  BattleRankingPromotePopup = 4,
  AlbumPromotePopup = 5,
  SagaPromotePopup = 6,
  PopularSongPopup = 7,
  DailyRewardPopUp = 9,
  Rating = 10,
  FirstAdsReward = 12,
  DailyAdsOffer = 13,
  SpecialGift = 14,
  LogInFB = 15,
  HalloweenPopup = 16,
  NotificationsEventPopup = 17,
};

struct ModelPopUpShowWithFlow {
  Scenes scene;
  StackPopUpShowFlow flow;
  engine::Any data;
  std::function<void()> callback;  // right after it has been opened
};

// The list is about to be read: who has something to show now puts it there.
engine::Event<>& BeforePopupFlow();

// The list as it is kept over a restart. Data that is a number, a text or a described record stays with its
// popup; other data and the callbacks don't.
std::string WritePopupFlow(const std::vector<ModelPopUpShowWithFlow>& list);
std::vector<ModelPopUpShowWithFlow> ReadPopupFlow(const std::string& text);
