/*
 * Draws a count of shards as a bar with text such as "7/10". Show sets the scale at once and has
 * to come before Fill, which reads the bar to learn how many shards are new. Both change the bar
 * and the text through Write.
 */
#include "online/result/result_song_shard_component.h"

#include "engine/data/describe.h"
#include "engine/time/tween.h"

DESCRIBE(ResultSongShardComponent) {
  field("bar", &ResultSongShardComponent::bar).Required();
  field("count", &ResultSongShardComponent::count).Required();
  field("shard", &ResultSongShardComponent::shard).Required();
  field("score", &ResultSongShardComponent::score).Required();
}

void ResultSongShardComponent::Show(int held, int needed) {
  KillTweens(*this);
  object().SetActive(true);
  needed_ = needed;
  // No count equals -1, so the text is written even if only `needed` has changed.
  written_ = -1;
  // At least 1, because Fill divides by it.
  bar->max = float(std::max(needed, 1));
  Write(float(held));
}

void ResultSongShardComponent::Write(float held) {
  bar->SetSilently(held);
  // The text is set only when the rounded number changes: 7.4 after 7.1 leaves it alone, 7.6 makes
  // it 8.
  if (const int whole = int(std::lround(held)); std::exchange(written_, whole) != whole)
    count->SetText(std::to_string(whole) + "/" + std::to_string(needed_));
}

void ResultSongShardComponent::Fill(int held, std::function<void()> then) {
  constexpr float kFlight = 0.5f, kBetween = 0.08f, kArc = 60, kFill = 1;
  // From 7 to 10, three pieces start at 0, 0.08 and 0.16 seconds. With nothing gained no piece
  // flies, and the bar moves without delay.
  const int gained = held - int(bar->Value());
  const UiRect& track = RectOf(bar->object());
  // The pieces aim at where the bar will end, not where it is now, and no further than its right
  // edge.
  const Vec3 target = object().ToLocal(bar->object().ToWorld(
      {track.Local().x + track.Width() * std::min(float(held) / bar->max, 1.0f), track.Local().Centre().y}));
  for (int i = 0; i < gained; ++i) {
    SceneObject& piece = Instantiate(*shard, &object());
    piece.SetActive(true);
    piece.SetPosition(score->Position());
    TweenJump(piece, target, kArc, 1, kFlight)
        .SetDelay(float(i) * kBetween)
        .SetEase(Ease::InOutQuad)
        .OnComplete([flown = Ref(piece)] { Destroy(*flown); });
  }
  TweenNumber(*this, bar->Value(), float(held), kFill, [this](float now) { Write(now); })
      .SetDelay(gained > 0 ? kFlight : 0)
      .OnComplete(std::move(then));
}
