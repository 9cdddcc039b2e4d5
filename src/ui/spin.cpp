#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "ui/effects/fade_group.h"

// Signs that something is being waited for.

// Turns its object for as long as it is seen.
class Spin : public Component {
 public:
  float degreesPerSecond = 180;
  void OnFrame() override {
    object().SetLocalRotation(object().LocalRotation() + degreesPerSecond * Time().RealDeltaTime());
  }
};

// Its object is seen only after a moment, so that what comes quickly doesn't flicker.
class SeenLater : public Component {
 public:
  float after = 0.3f, fadesIn = 0.15f;  // seconds

  void OnCreated() override {
    group_ = object().Get<CanvasGroup>() ? object().Get<CanvasGroup>() : &object().Add<CanvasGroup>();
  }
  void OnEnabled() override {
    group_->alpha = 0;
    FadeGroup(*group_, 1, fadesIn).SetDelay(after).SetRealTime();
  }
  void OnDisabled() override { KillTweens(*group_); }

 private:
  Ref<CanvasGroup> group_;
};

DESCRIBE(Spin) {
  field("degreesPerSecond", &Spin::degreesPerSecond);
}
DESCRIBE(SeenLater) {
  field("after", &SeenLater::after);
  field("fadesIn", &SeenLater::fadesIn);
}
