/*
 * Plays a click and shows a light where the first finger touches a menu, unless a navigation icon
 * lies there. OnFinger takes an effect from the pool or makes one, places it and activates it;
 * MenuTapLight then starts its animation in OnEnabled. A second later the effect is deactivated
 * and goes back into the pool, ready to be enabled again.
 */
#include "home/menu/menu_tap_controller.h"

#include "audio/audio_effect_manager.h"
#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "engine/time/tween.h"
#include "engine/ui/canvas.h"

DESCRIBE(Orvane::MenuTapController) {
  field("_tapEffectPref", &Orvane::MenuTapController::_tapEffectPref).Required();
  field("_touchCamera", &Orvane::MenuTapController::_touchCamera);
  field("_effectScale", &Orvane::MenuTapController::_effectScale);
}
DESCRIBE(Orvane::MenuTapLight) {
  field("ring", &Orvane::MenuTapLight::ring).Required();
  field("sparks", &Orvane::MenuTapLight::sparks);
}

namespace Orvane {
namespace {

constexpr float kTapReturns = 1, kTapLight = 0.4f;  // seconds
constexpr float kSparkWay = 44;                     // units

// Looks through everything hit at the point, so an icon counts even when something else lies over
// it.
bool IsNavigationIcon(Vec2 point) {
  const std::vector<TouchHit> hits = HitsAt(point);
  return std::any_of(hits.begin(), hits.end(),
                     [](const TouchHit& hit) { return hit.object->tag == "NavigationIcon"; });
}

}  // namespace

void MenuTapController::OnCreated() {
  inputEvents().fingerPressed.Add(this, &MenuTapController::OnFinger);
}

void MenuTapController::OnFinger(const Finger& finger) {
  // Only the finger at the front of the list counts; a second one, pressed while the first is
  // held, gets neither light nor click.
  if (!IsActing() || Fingers().empty() || Fingers().front().id != finger.id) return;
  _tapPosition = finger.position;
  if (IsNavigationIcon(_tapPosition)) return;
  AudioEffectManager::Instance()->PlayButtonClickSound();

  Ref<SceneObject> effect;
  // The pool starts empty and grows by need: three taps within one second make three effects, and
  // a tap after they have returned reuses the one that came back first.
  if (_tapEffectPool.empty()) {
    effect = Instantiate(*_tapEffectPref, &object());
  } else {
    effect = _tapEffectPool.front();
    _tapEffectPool.erase(_tapEffectPool.begin());
  }
  // Without a touch camera, the controller has to sit below a Canvas, whose camera is used
  // instead.
  const Camera& camera = _touchCamera ? *_touchCamera : *object().GetInParents<Canvas>()->ShownBy();
  effect->SetPosition(camera.ToWorld(_tapPosition));
  effect->SetLocalScale(_effectScale);
  // Activation comes last, as it starts the animation, which should begin at the right place and
  // size.
  effect->SetActive(true);
  // The second of waiting is longer than the 0.4 s of the light, so an effect is never pooled
  // while it still shines.
  CallLater(kTapReturns,
            [this, effect] {
              if (!effect) return;
              effect->SetActive(false);
              _tapEffectPool.push_back(effect);
            },
            {.owner = this});
}

// Runs anew each time the pooled object is enabled, so alpha, ring and sparks are all put back to
// their start here.
void MenuTapLight::OnEnabled() {
  CanvasGroup& light = object().GetOrAdd<CanvasGroup>();
  TweenNumber(*this, 1, 0, kTapLight, [group = Ref(light)](float alpha) {
    group->alpha = alpha;
  }).SetEase(Ease::InQuad);
  ring->SetLocalScale(0.3f);
  TweenScale(*ring, 1, kTapLight);
  for (size_t i = 0; i < sparks.size(); ++i) {
    // The half step keeps the sparks off the axes when there are four: they fly at 45, 135, 225
    // and 315 degrees.
    const float angle = (float(i) + 0.5f) / float(sparks.size()) * 6.2831853f;
    sparks[i]->SetLocalPosition({});
    TweenLocalPosition(*sparks[i], Vec3(std::cos(angle), std::sin(angle)) * kSparkWay, kTapLight);
  }
}

}  // namespace Orvane
