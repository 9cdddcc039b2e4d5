#pragma once

#include "engine/scene/scenes.h"
#include "game.h"

// Shows the clip of how to tap to somebody new. When it has been seen, a touch on its play object leads into
// the first song.
class OnboardingVideo : public Component {
 public:
  void OnFirstFrame() override;
  void OnFrame() override;
  void PlaySong();

  Ref<SceneObject> onboarding;  // the play object, which comes when touches count

 private:
  static void PlaySongActive();

  bool isCanPlay = false;
  bool canPlay = true;  // until the first touch on it
};
