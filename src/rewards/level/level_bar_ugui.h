#pragma once

#include "base/bus/message_bus.h"
#include "engine/time/tween.h"
#include "engine/ui/controls.h"
#include "ui/text/text_orv.h"

// The player's level, and how far the next one is.
class levelBarUGUI : public Component {
  DESCRIBED;

 public:
  void OpenLeaderBoard();
  void OpenProfile();
  void playEccfecLevelUp(int level);
  // From there on it shows what it is told, and no news.
  void HoldAt(int level, int experience);
  void FillUp(int level, int experience);

  void ShowSample();

  void OnEnabled() override;

 private:
  void Refresh();
  void OnNews(Message&) { Refresh(); }
  void Show(double levels);  // 2.5 is halfway from the second to the third
  static double LevelsOf(int level, int experience);

  Ref<Slider> progressbar;
  Ref<TextOrv> lblLevel, lblNext;
  Ref<SceneObject> effect;  // shines as a level is reached
  double shown_ = 1;
  bool isHeld_ = false;
};
