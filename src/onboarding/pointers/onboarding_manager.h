#pragma once

#include <deque>
#include <functional>
#include <string>

#include "base/bus/singletons.h"

class HighlightPanel;

// Says "look here": dims the screen but for one element, with a word beside it. What is appended waits for
// its turn and for a quiet screen. The game gives no hints now: the switch is off, and an append does
// nothing.
class OnboardingManager : public MonoSingleton<OnboardingManager> {
 public:
  static constexpr const char *PREF_ONBOARDING_RESULT = "PREF_TUTORIAL_FAVORITE",
                              *PREF_ONBOARDING_CROWN = "PREF_TUTORIAL_CROWN",
                              *PREF_ONBOARDING_HOME = "PREF_ONBOARDING_HOME",
                              *PREF_ONBOARDING_BATTLE = "PREF_ONBOARDING_BATTLE",
                              *PREF_ONBOARDING_DISCOVERY = "PREF_ONBOARDING_DISCOVERY",
                              *PREF_ONBOARDING_ORVMIX = "PREF_ONBOARDING_ORVMIX",
                              *PREF_ONBOARDING_KIDMODETOGGLE = "PREF_ONBOARDING_KIDMODETOGGLE";

  // Where the word stands beside its element; two can be added.
  enum TOOLTIPPOS : int32_t { LEFT = 1, RIGHT = 2, TOP = 4, BOTTOM = 8 };
  enum class Title : int32_t { NONE = 0 };
  using Action = std::function<void()>;

  struct Highlight {
    Ref<SceneObject> rect;           // stays light
    Ref<SceneObject> targetTooltip;  // has the word beside it; none: the same
    std::string text;
    int pos = TOP;
    int fontSize = 30;                         // in layout units
    bool lockBackgroundTouch = false;          // only the element, or the exit button, closes it
    float delay = 0;                           // seconds of game time, each time that the screen is asked
    bool dontNotifyHighlightCallback = false;  // a tap on the element only closes it
    float unmaskScale = 1;                     // of the light part to the element
    bool haveExit = false;
    Title title = Title::NONE;
    Action onAppend, onShow, onHighlightClick, onExit;
  };

  bool CanShowOnboarding = false;
  static void SetCanShowOnboarding(bool /*status*/) {}

  void Append(Highlight highlight);
  void Append(Action action, float delay);
  // Shows it at once, whatever waits.
  void FocusAt(Highlight highlight);
  void ClearAll();  // what is shown stays
  bool IsTaskRunning() const { return !tasks_.empty(); }
  bool IsShowing() const;
  // Whether the dark part and the light one take touches.
  void SetMaskRaycastTarget(bool isEnabled);

 private:
  struct Task {
    Action run;
    float delay;
  };
  void Add(Task task);
  Routine DoTask();
  void HoldTouches(bool areHeld);
  bool IsScreenBusy() const;
  HighlightPanel& Panel();

  std::deque<Task> tasks_;
  RoutineHandle doTask_;
  Ref<SceneObject> cover_;  // over all else, while a task waits for the first time
  Ref<HighlightPanel> panel_;
};
