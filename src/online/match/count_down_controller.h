#pragma once

#include "engine/draw/sprite_renderer.h"
#include "ui/text/text_orv.h"

// The song's name, and 3, 2, 1. With each figure light runs along the perfect line to its middle, where the
// eyes are to be.
class CountDownController : public Component {
  DESCRIBED;

 public:
  void StartCountDown(std::function<void()> complete, bool showsSong);

 private:
  void ShowSong();
  Routine Count(std::function<void()> complete);
  void RunLight(SpriteRenderer& light, float from);

  Ref<TextOrv> songName, author, difficulty, figure;
  Ref<SpriteRenderer> leftLight, rightLight;
  Ref<SceneObject> line;  // where no GamePlayCore has one
};
