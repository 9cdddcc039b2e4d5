#pragma once

#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

struct SwitchModePopupData {
  std::function<void()> onClosed;  // the game is in the mode that it says to be in
};

// Covers the game while the songs of the mode that was chosen take the place of the others.
class SwitchModePopup : public SVView {
 public:
  Ref<TextOrv> loadingTxt;
  Ref<SceneObject> kidLight;  // on the way to the child's mode

  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnKeyBack() override {}
  void ShowSample();
  void ShowSampleBack();

 private:
  void ShowWay(bool isToKidMode);
  Routine DoTaskHere();
  Routine ShowNewSongs(bool isKidMode);

  std::function<void()> onClosed_;
};
