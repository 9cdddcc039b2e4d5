#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "ui/text/text_orv.h"

// The player's level, and how far the next one is.
class levelBarUGUI : public Component {
  DESCRIBED;

 public:
  void OpenLeaderBoard();
  void OpenProfile();
  void playEccfecLevelUp(int level);
  void ShowSample();

  void OnEnabled() override;

 private:
  void Refresh();
  void OnNews(Message&) { Refresh(); }

  Ref<Slider> progressbar;
  Ref<TextOrv> lblLevel;
  Ref<SceneObject> effect;  // shines as a level is reached
};
