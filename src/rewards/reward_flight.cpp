/*
 * Sends copies of a counter's picture from a gift to that counter, and tells the caller how long
 * the flight takes.
 */
#include "rewards/reward_flight.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/ui_rect.h"
#include "navigation/scene_manager.h"

DESCRIBE(RewardFlight) {
  field("coins", &RewardFlight::coins).Required();
  field("diamonds", &RewardFlight::diamonds).Required();
  field("time", &RewardFlight::time);
}

namespace {

constexpr int kMostFly = 6;
constexpr float kBetweenFlights = 0.05f;  // seconds
constexpr float kFlightArc = 90;

}  // namespace

void RewardFlight::StandAsBelow() {
  constexpr float kBesidePlayer = -64, kAtEdge = -148;  // at home, and on a result
  const bool isResult = Cantrels::SceneManager::Instance()->CurrentScene() == Scenes::ResultUI;
  RectOf(*object().Find("Balances")).position.x = isResult ? kAtEdge : kBesidePlayer;
}

float RewardFlight::Fly(const SceneObject& from, int coin, int diamond) {
  // Both kinds fly at the same time, so the longer flight counts; with nothing to fly the answer
  // is 0.
  return std::max(coin > 0 ? Launch(from, *coins, coin) : 0,
                  diamond > 0 ? Launch(from, *diamonds, diamond) : 0);
}

float RewardFlight::Launch(const SceneObject& from, const SceneObject& to, int amount) {
  const int count = std::min(amount, kMostFly);
  // The pieces become children of this object, so the target is turned into its local space.
  const Vec3 target = object().ToLocal(to.Position());
  for (int i = 0; i < count; ++i) {
    SceneObject& piece = Instantiate(to, &object());
    piece.SetPosition(from.Position());
    TweenJump(piece, target, kFlightArc, 1, time)
        .SetDelay(float(i) * kBetweenFlights)
        .SetEase(Ease::InOutQuad)
        .OnComplete([flown = Ref(piece)] { Destroy(*flown); });
  }
  // The last piece starts count - 1 gaps late: 100 coins make 6 pieces, landing after 0.5 + 5 ×
  // 0.05 = 0.75 seconds.
  return time + float(count - 1) * kBetweenFlights;
}
