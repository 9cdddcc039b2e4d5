#pragma once

#include "engine/draw/animator.h"
#include "engine/ui/canvas.h"
#include "navigation/screen_stack/ss_controller.h"
#include "ui/text/text_orv.h"

class ConfigSongDataItem;

// The earlier welcome: greets, names the first song and plays it. Nobody has to wait for the greeting.
class OnBoarding : public SSController {
 public:
  void OnFirstFrame() override;
  void OnKeyBack() override;
  void PlaySong();

  void ShowSample();
  void ShowSampleLong();

  Ref<CanvasGroup> helloAlpha, wellcomeAnm, pcAlpha, wcAlpha, decorAlpha;  // in the order in which they come
  Ref<TextOrv> lbNameSong;

 private:
  Routine AbOp0();

  std::shared_ptr<ConfigSongDataItem> m;
  bool canPlay = true;
};

// Comes into view, then taps.
class OnboadingAnimation : public Component {
 public:
  void PlayAnimation();
  void TapEffect() { anm->SetTrigger("play"); }

  Ref<CanvasGroup> alphaTween;
  Ref<Animator> anm;
};

// Of two forms of a panel the second one was chosen.
class ABtutorialController : public Component {
 public:
  void OnEnabled() override;
  Ref<SceneObject> ab0, ab1;
};
