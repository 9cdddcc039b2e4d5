/*
 * Runs the opening of a reward box: OnSet stores the rewards and closes the chest, OnAfterShow
 * starts Open, and that routine brings in the rewards one after another and the button last. The
 * flag isOpened_ ties the steps together, as the back key does nothing until it is true. The
 * samples skip the waiting and set the end state at once.
 */
#include "missions/open_mission_gift_box.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/layout.h"

DESCRIBE(OpenMissionGiftBox) {
  base<SVView>();
  field("chest", &OpenMissionGiftBox::chest).Required();
  field("rewards", &OpenMissionGiftBox::rewards).Required();
  field("okButton", &OpenMissionGiftBox::okButton).Required();
  method("ShowSample", &OpenMissionGiftBox::ShowSample);
  method("ShowSampleLong", &OpenMissionGiftBox::ShowSampleLong);
}

namespace {
constexpr int kRichestChest = 2;
constexpr double kBoxWaits = 1;  // seconds
constexpr float kRewardRises = 0.35f, kBetweenRewards = 0.15f, kRiseFrom = -120;
}  // namespace

void OpenMissionGiftBox::OnSet(const Any& data) {
  data_ = data.Or(RewardPopupData());
  isOpened_ = false;
  chest->Close(kRichestChest);
  rewards->SetActive(false);
  okButton->SetActive(false);
}

void OpenMissionGiftBox::OnAfterShow() {
  SVView::OnAfterShow();
  if (!isOpened_) StartRoutine(Open());
}

void OpenMissionGiftBox::OnKeyBack() {
  if (isOpened_) OnClose();
}

Routine OpenMissionGiftBox::Open() {
  co_await Seconds(kBoxWaits);
  const std::function<void()> ring = [] { AudioEffectManager::Instance()->PlayOpenBoxEffect(); };
  co_await chest->Open(kRichestChest, ring);
  // A subclass that returns false ends the routine here: no rewards, no button, and the back key
  // stays off, so closing is left to the subclass.
  if (!OnOpened()) co_return;
  rewards->SetActive(true);
  const std::vector<SceneObject*> shown = ShowRewards(*rewards, data_.data);
  ForceLayout(*rewards);
  float delay = 0;
  for (SceneObject* const reward : shown) {
    // The inner object moves rather than the reward itself, whose place the layout has just set.
    SceneObject& content = *reward->Find("Content");
    content.SetLocalScale({});
    content.SetLocalPosition({0, kRiseFrom});
    TweenScale(content, 1, kRewardRises).SetDelay(delay).SetEase(Ease::OutBack);
    TweenLocalY(content, 0, kRewardRises).SetDelay(delay);
    delay += kBetweenRewards;
  }
  // Three rewards start at 0, 0.15 and 0.3 and leave delay at 0.45, so the button comes after 0.8
  // seconds, when the last has settled at 0.65.
  co_await Seconds(delay + kRewardRises);
  okButton->SetActive(true);
  isOpened_ = true;
}

// ---- Samples

void OpenMissionGiftBox::ShowOpen(std::vector<QuestReward> given) {
  StartRoutine(chest->Open(kRichestChest, {}));
  ShowRewards(*rewards, given);
  rewards->SetActive(true);
  okButton->SetActive(true);
  // Keeps OnAfterShow from starting the timed opening on top of the sample.
  isOpened_ = true;
}
void OpenMissionGiftBox::ShowSample() {
  ShowOpen({{QuestRewardType::SHIELD, 1}});
}
void OpenMissionGiftBox::ShowSampleLong() {
  ShowOpen({{QuestRewardType::INF_MULTIPLIER, 3},
            {QuestRewardType::CHECKPOINT, 12},
            {QuestRewardType::SONGS, 1, "Twelve variations on Ah! vous dirai-je, maman"}});
}
