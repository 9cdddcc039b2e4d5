#pragma once

#include "engine/draw/sprite_renderer.h"
#include "engine/draw/text_renderer.h"

class ConfigSongDataItem;

// Beside the revive tile: what the player could still reach in this run, and how far it is.
class NextRankCard : public Component {
  DESCRIBED;

 public:
  // Gone when nothing is near.
  void Show(const ConfigSongDataItem* song);
  void ShowSample();
  void ShowSampleBest();

 private:
  // The player's own best has no place.
  struct Goal {
    int missing = 0;  // points; 0: there is none
    int place = 0;    // from 1
  };
  static Goal FindGoal(const ConfigSongDataItem* song, int score);
  static Goal NextOfSong(const ConfigSongDataItem* song, int score);
  void Show(const Goal& goal);

  Ref<TextRenderer> milestone, missing, place;
  Ref<SpriteRenderer> badge;
  std::vector<Ref<Sprite>> badges;  // of the classes of places
  Ref<Sprite> ownBest;
};
