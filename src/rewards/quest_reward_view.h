#pragma once

#include "engine/ui/graphic.h"
#include "playerdata/quest_reward.h"
#include "ui/text/text_orv.h"

// What a popup of rewards is opened with.
struct RewardPopupData {
  int type = 0;  // 1: of a tournament's rank
  std::vector<QuestReward> data;
  bool showAnim = true;
  int rank = 0;
};

// A reward with its picture, amount and name.
class QuestRewardView : public Component {
 public:
  std::vector<Ref<Sprite>> pictures;  // by kind; in the place of none that of diamonds
  Ref<Image> picture;
  Ref<TextOrv> quantity, name;
  void Set(const QuestReward& reward);
  const QuestReward& Data() const { return data_; }

 private:
  QuestReward data_;
};
// One view for each, beside each other; makes those that are missing from the first.
std::vector<SceneObject*> ShowRewards(SceneObject& row, const std::vector<QuestReward>& rewards);
