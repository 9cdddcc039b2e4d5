/*
 * Shows quest rewards as a row of views, each with a picture, an amount and a name. ShowRewards
 * fits the number of views to the rewards and has each view fill itself through Set.
 */
#include "rewards/quest_reward_view.h"

#include "config/text/localization.h"
#include "engine/data/describe.h"

DESCRIBE(QuestRewardView) {
  field("pictures", &QuestRewardView::pictures).Required();
  field("picture", &QuestRewardView::picture).Required();
  field("quantity", &QuestRewardView::quantity).Required();
  field("name", &QuestRewardView::name).Required();
}

void QuestRewardView::Set(const QuestReward& reward) {
  data_ = reward;
  constexpr size_t kDiamonds = 7;
  // Songs take precedence over diamonds. Types count from 1, so type 1 takes pictures[0]; type 0
  // wraps round to a huge index, which the range check turns into no picture.
  const bool areDiamonds = reward.diamonds > 0 && reward.songs.empty();
  const size_t place = areDiamonds ? kDiamonds : size_t(reward.type) - 1;
  picture->sprite = place < pictures.size() ? pictures[place] : nullptr;
  quantity->SetText("×" + std::to_string(areDiamonds ? reward.diamonds : reward.quantity));
  name->SetPlainText(!reward.songs.empty() ? reward.songs
                                           : Localization::Get(areDiamonds ? "Diamonds" : reward.GetName()));
}

std::vector<SceneObject*> ShowRewards(SceneObject& row, const std::vector<QuestReward>& rewards) {
  std::vector<SceneObject*> shown;
  std::vector<QuestRewardView*> views = row.GetAllInChildren<QuestRewardView>(true);
  // The row must hold at least one view to copy if there are rewards. Surplus views are hidden and
  // kept for the next call.
  while (views.size() < rewards.size())
    views.push_back(Instantiate(views.front()->object(), &row).Get<QuestRewardView>());
  for (size_t i = 0; i < views.size(); ++i) {
    views[i]->object().SetActive(i < rewards.size());
    if (i >= rewards.size()) continue;
    views[i]->Set(rewards[i]);
    shown.push_back(&views[i]->object());
  }
  return shown;
}
