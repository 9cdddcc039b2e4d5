#pragma once

#include "base/bus/message_bus.h"
#include "engine/data/described.h"
#include "engine/draw/sprite_renderer.h"

// Pictures on a tile that follow the song's mood.
class MoodIcons : public Component {
  DESCRIBED;

 public:
  void Show(bool show);
  void ChangeBgMainSprite(int mood);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnMoodChange(Message& message);

  Ref<SpriteRenderer> iconSprite, touchSprite, lineSprite;
  std::vector<Ref<Sprite>> moodChangeIcons, moodChangeTouchs, moodChangeLine;
  std::vector<int> mapIndexForIcon{0, 0, 1, 2, 3};  // which picture each mood has
  float timeChangeIcon = 0.1f;                      // seconds from the news of a mood to its pictures
};
