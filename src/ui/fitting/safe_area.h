#pragma once

#include "base/bus/message_bus.h"
#include "base/bus/question.h"
#include "engine/ui/ui_rect.h"
#include "game.h"

enum class NotchScreenOrientaton : int32_t { Landscape = 0, Portrait = 1 };

struct NotchScreenUtils {
  // Whether the screen has a part at its lower edge (sideways: at its left) that isn't safe to use.
  static bool IsNotchScreen(NotchScreenOrientaton orientation = NotchScreenOrientaton::Portrait);
  static Rect GetAreaSafe();  // in pixels
};

// Whoever shows adverts at the top answers whether there is one now.
struct TopBannerQuestions {
  Question<bool()> CheckTopBannerShown = [] { return false; };
  Question<float()> StripHeight = [] { return 0.0f; };  // in pixels
};
TopBannerQuestions& AskedBySafeArea();

// Keeps a full-screen rectangle clear of notches and rounded corners. An advert at the top covers them
// itself.
class DetectNotchScreen : public Component {
 public:
  bool skipReset = false;  // keeps clear with an advert, too

  void CalculateNotchScreen();
  void ResetOldPos();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnTopBannerStatus(Message& message);
  void Follow(bool isBannerShown);
};

// Moves something of the world on screens with a notch.
class ChangePositionOnNotchScreen : public Component {
 public:
  Vec2 PosOffset;
  NotchScreenOrientaton GameOrientation = NotchScreenOrientaton::Portrait;
  void OnFirstFrame() override;
};

struct ObjectPositionInfo {
  Ref<SceneObject> Target;
  Vec3 DeltaChange, DeltaChangeForNotch;  // without and with a notch
};

// Something to read below a camera, at the top of its view. A notch and an advert move it down by their
// height.
class BelowNotch : public Component {
 public:
  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  float CoveredHeight() const;  // of the view, in the world
  void MoveBelow(float height);
  void OnTopBannerStatus(Message&);

  float above_ = 0;
};

// Moves a list of objects once.
class FixPositionIPX : public Component {
 public:
  std::vector<ObjectPositionInfo> FixPositonObjects;
  void OnFirstFrame() override;
};
