#pragma once

#include "engine/ui/controls.h"
#include "game.h"
#include "ui/text/text_orv.h"

// A strip at the top in which a play is changed while it goes on. What it says at home holds for the next
// song.
class GMGameplay : public Component {
 public:
  static bool IsShown();
  static void Show(bool isShown);

  Ref<SceneObject> content, lower, upper;  // what folds; its rows: switches and sliders
  Ref<UiRect> strip;
  Ref<TextOrv> hideText;

  void ShowHideContent();
  void OnResetSpeed();
  void OnCloseBtnClicked() { object().SetActive(false); }
  void OnCreated() override;
  void OnEnabled() override { Write(); }

 private:
  void Write();
};
