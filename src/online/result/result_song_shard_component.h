#pragma once

#include "engine/ui/controls.h"
#include "ui/text/text_orv.h"

// How many shards of a song the player has, as a thin bar.
class ResultSongShardComponent : public Component {
  DESCRIBED;

 public:
  void Show(int held, int needed);
  // New ones fly there from the score; `then` comes once they have landed.
  void Fill(int held, std::function<void()> then);

 private:
  void Write(float held);

  Ref<Slider> bar;
  Ref<TextOrv> count;
  Ref<SceneObject> shard, score;  // the pattern of one, and where they come from
  int needed_ = 0, written_ = -1;
};
