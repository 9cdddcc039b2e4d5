/*
 * Plays the lights for the search and for its end. Search and Found both begin with Rest, which
 * stops the seat routine and resets ring and night, so one effect doesn't run into the next.
 */
#include "online/lobby/lobby_lights.h"

#include "ui/effects/fade_group.h"

DESCRIBE(LobbyLights) {
  field("seats", &LobbyLights::seats).Required();
  field("ring", &LobbyLights::ring).Required();
  field("night", &LobbyLights::night).Required();
}

namespace {
constexpr float kBetweenLamps = 0.6f;
constexpr float kRingTime = 0.9f, kRingGrows = 4;
constexpr float kNightAfter = 2.3f, kNightFalls = 0.8f;
}  // namespace

void LobbyLights::Search() {
  Rest();
  search_ = StartRoutine(LookAround());
}

Routine LobbyLights::LookAround() {
  while (true) {
    for (const Ref<MutilItemView>& seat : seats) {
      if (seat->itemPlayer) continue;
      seat->Glow(kBetweenLamps);
      co_await Seconds(kBetweenLamps);
    }
    // When each seat is taken, the loop above waits for nothing; without this line the routine
    // would never yield and the game would hang.
    co_await NextFrame();
  }
}

void LobbyLights::Rest() {
  StopRoutine(search_);
  for (const Ref<CanvasGroup>& group : {ring, night}) {
    KillTweens(*group);
    group->alpha = 0;
  }
}

void LobbyLights::Found() {
  Rest();
  for (const Ref<MutilItemView>& seat : seats) seat->Shine();
  ring->alpha = 1;
  ring->object().SetLocalScale(0.3f);
  FadeGroup(*ring, 0, kRingTime);
  TweenScale(ring->object(), kRingGrows, kRingTime);
  // The dark begins after 2.3 seconds and is complete after 3.1.
  FadeGroup(*night, 1, kNightFalls).SetDelay(kNightAfter).SetEase(Ease::InQuad);
}
