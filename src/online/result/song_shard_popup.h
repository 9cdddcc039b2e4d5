#pragma once

#include "cards/song_cover.h"
#include "engine/ui/canvas.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/move_text_box.h"

struct WonSong {
  SongCover::Song song;
  std::function<void()> play;  // the player wants to hear it now
};

// A full set of shards: they join to a record, which bursts into a song. It is opened with a WonSong.
class SongShardPopup : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnClickPlay();

  void ShowSample();
  void ShowSampleLong();

 private:
  Routine Reveal();

  Ref<SceneObject> record;               // of its shards
  std::vector<Ref<SceneObject>> shards;  // each turned to its place
  Ref<Image> light;
  Ref<SceneObject> square;
  Ref<SongCover> cover;
  Ref<MoveTextBox> title, artist;
  Ref<CanvasGroup> rest;  // name and buttons
  WonSong won_;
};
