/*
 * Draws the parts of a result: the line with the best score, the points for stars and crowns, the
 * warming room and the header that shrinks under the songs. A point starts at Hide; Reach fills it
 * for good, while Glimmer lights it for a moment and goes back to Hide. Motion is left to tweens,
 * so these calls return before it ends.
 */
#include "results/presentation/result_pieces.h"

#include <numbers>

#include "engine/data/colour.h"
#include "engine/data/describe.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"
#include "ui/text/fill_text.h"

DESCRIBE(ResultRoom) {
  field("warmer", &ResultRoom::warmer);
}
DESCRIBE(NewResultScrollAnim) {
  field("_moveTopGroupMultiply", &NewResultScrollAnim::_moveTopGroupMultiply);
  field("_fadeColorMultiply", &NewResultScrollAnim::_fadeColorMultiply);
  field("height", &NewResultScrollAnim::height);
  field("crownHeight", &NewResultScrollAnim::crownHeight);
}

namespace {
constexpr float kRingTime = 0.45f, kRingFrom = 0.5f, kRingTo = 1.9f, kRingAlpha = 0.8f;
constexpr float kWarmTime = 0.35f;
constexpr float kGlimmerTime = 0.6f, kGlimmerAlpha = 0.4f;

void SetPointAlpha(const SceneObject& picture, float alpha) {
  picture.Get<Image>()->colour.a = alpha;
}
}  // namespace

void ShowBestLine(TextOrv& label, const RunResult& run) {
  // With no record and an earlier best of 0 there is nothing to beat, so the line is hidden.
  label.object().SetActive(run.isNewBest || run.bestBefore > 0);
  label.SetText(run.isNewBest ? Localization::Get("6", true)
                              : FillText("138", "[highScore]", std::to_string(run.bestBefore)));
  label.colour = run.isNewBest ? Colour() : ParseColour("mist").value_or(Colour());
}

void ResultPoint::Hide(SceneObject& point) {
  SceneObject& on = *point.Find("On");
  KillTweens(on);
  on.SetLocalScale({});
  // Glimmer ends with an alpha near 0, and without this a later Reach would grow something unseen.
  SetPointAlpha(on, 1);
  point.Find("Ring")->SetActive(false);
}

void ResultPoint::Reach(SceneObject& point, float seconds) {
  TweenScale(*point.Find("On"), 1, seconds).SetEase(Ease::Linear);
  const Ref<SceneObject> ring = point.Find("Ring");
  ring->SetActive(true);
  // Half open, the ring has scale 1.2 and alpha 0.4; fully open it has faded to 0. The function
  // holds its own Ref, since it still runs after Reach has returned.
  const auto open = [ring](float share) {
    const float scale = std::lerp(kRingFrom, kRingTo, share);
    ring->SetLocalScale({scale, scale});
    SetPointAlpha(*ring, kRingAlpha * (1 - share));
  };
  // During the delay the ring would otherwise look as its last opening left it.
  open(0);
  TweenNumber(*ring, 0, 1, kRingTime, open).SetDelay(seconds / 2).OnComplete([ring] {
    ring->SetActive(false);
  });
}

void ResultPoint::Glimmer(SceneObject& point) {
  SceneObject& on = *point.Find("On");
  on.SetLocalScale({1, 1});
  const auto shine = [&on](float share) {
    // Half a sine wave: 0 at the start, 0.4 in the middle and about 0 at the end, so there is no
    // jump when Hide takes over.
    SetPointAlpha(on, kGlimmerAlpha * std::sin(share * std::numbers::pi_v<float>));
  };
  shine(0);
  TweenNumber(on, 0, 1, kGlimmerTime, shine).SetEase(Ease::Linear).OnComplete([&point] { Hide(point); });
}

void ResultRoom::Warm(int stars) {
  // shown_ is how many pictures are on, so Warm(3) after Warm(1) fades in the second and the
  // third. A number above 0 that isn't above shown_ changes nothing.
  for (; shown_ < stars; ++shown_) {
    Image& next = *warmer.at(size_t(shown_));
    next.object().SetActive(true);
    const Ref below = shown_ > 0 ? warmer[size_t(shown_ - 1)] : Ref<Image>();
    TweenAlpha(next, 1, kWarmTime).OnComplete([below] {
      if (below) below->object().SetActive(false);  // nobody sees it any more
    });
  }
  if (stars > 0) return;
  shown_ = 0;
  for (const Ref<Image>& room : warmer) {
    KillTweens(*room);
    room->colour.a = 0;
    room->object().SetActive(false);
  }
}

void NewResultScrollAnim::Follow(float scrolled) {
  constexpr float kWay = 1000, kSmallest = 0.7f, kFaintest = 0.3f;
  const float share = std::clamp(scrolled / kWay, 0.0f, 1.0f);
  // With the default multipliers, 100 scrolled is a share of 0.1 and gives a scale of 0.94 and an
  // alpha of 0.5.
  const float scale = std::lerp(kSmallest, 1.0f, std::clamp(1 - share * _moveTopGroupMultiply, 0.0f, 1.0f));
  object().SetLocalScale({scale, scale});
  const float alpha = 1 - share * _fadeColorMultiply;
  // What is fainter than 0.3 goes straight to 0, and ResultStanding::Follow relies on that exact
  // 0.
  object().Get<CanvasGroup>()->alpha = alpha < kFaintest ? 0 : alpha;
}
