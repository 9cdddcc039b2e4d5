/*
 * Seven pictures of a coin or diamond are scattered around the middle of the canvas and jump in an
 * arc to the matching counter. They are children of that counter, so its origin is their goal, and
 * each destroys itself on landing.
 */
#include "results/rewards/reward_flight.h"

#include "engine/data/random.h"
#include "engine/scene/scenes.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "home/shell/currency_counters.h"

namespace {

constexpr int kFlyingRewards = 7;
constexpr float kRewardFlies = 0.5f, kRewardFollows = 0.05f;  // seconds
constexpr float kRewardSpreads = 70, kRewardArc = 120;        // units

}  // namespace

void FlyToCounter(RewardKind kind) {
  const auto counterOf = [](const auto& found) -> SceneObject* {
    return found.empty() ? nullptr : &found.front()->object();
  };
  SceneObject* const counter = kind == RewardKind::Coins ? counterOf(FindAllOfType<CoinTopbar>())
                                                         : counterOf(FindAllOfType<DiamondTopbar>());
  // A screen without the counter shows no flight.
  if (!counter) return;
  const Vec3 middle = counter->GetInParents<Canvas>()->object().Position();
  const Ref<Sprite> picture = LoadResource<Sprite>(kind == RewardKind::Coins ? "reward/coin" : "reward/diamond");
  for (int i = 0; i < kFlyingRewards; ++i) {
    SceneObject& reward = SceneObject::Make("Reward", counter);
    reward.Add<UiRect>().sizeDelta = {52, 52};
    reward.Add<Image>().sprite = picture;
    reward.SetPosition(middle);
    // Read back after the world position is set, so the scatter is added in the counter's own
    // units.
    const Vec3 start = reward.LocalPosition();
    reward.SetLocalPosition(start + Vec3(Dice().Range(-kRewardSpreads, kRewardSpreads),
                                         Dice().Range(-kRewardSpreads, kRewardSpreads)));
    // The last picture, i = 6, waits 0.3 seconds and lands after 0.8.
    TweenJump(reward, {}, kRewardArc, 1, kRewardFlies)
        .SetDelay(kRewardFollows * float(i))
        .SetEase(Ease::InQuad)
        .OnComplete([landed = Ref<SceneObject>(reward)] {
          // The picture may have gone with its counter before the jump ends.
          if (landed) Destroy(*landed);
        });
  }
}
