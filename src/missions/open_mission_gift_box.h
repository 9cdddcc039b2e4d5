#pragma once

#include "navigation/view_stack/sv_view.h"
#include "rewards/gift_chest.h"
#include "rewards/quest_reward_view.h"

// The box at the end of a pack. The player owns what is in it already.
class OpenMissionGiftBox : public SVView {
 public:
  Ref<GiftChest> chest;
  Ref<SceneObject> rewards, okButton;

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnKeyBack() override;

  void ShowSample();
  void ShowSampleLong();

 protected:
  virtual bool OnOpened() { return true; }  // false: there is nothing in it any more
  const std::vector<QuestReward>& Given() const { return data_.data; }

 private:
  Routine Open();
  void ShowOpen(std::vector<QuestReward> given);
  RewardPopupData data_;
  bool isOpened_ = false;
};
