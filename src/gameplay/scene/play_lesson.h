#pragma once

#include "engine/scene/scenes.h"
#include "game.h"

// What a player learns on the field before the song begins. The screen of the play loads it with the song.
class PlayLesson : public Component {
 public:
  virtual void Load() = 0;
  virtual bool IsReady() const = 0;  // also when there is none to give
  virtual void Begin() = 0;          // the field is set up with the song
  // The start tile for those who have never seen one; none: the theme's own.
  virtual Ref<Template> StartTile() const = 0;
  Event<> OnReady;
};
