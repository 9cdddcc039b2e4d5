#pragma once

#include "engine/ui/graphic.h"
#include "gameplay/field/made_notes.h"
#include "gameplay/scene/play_cosmetics.h"
#include "gameplay/tiles/start/tile_start.h"

class GamePlayCore;

// Plays the songs of the catalogue on the field alone. A lost run goes on by a tap, an endless one is
// accepted.
class BareField : public Component {
  DESCRIBED;

 public:
  Ref<GamePlayCore> field;
  Ref<TileStart> startTile;
  Ref<PlayBackground> room;

  const std::vector<std::shared_ptr<ConfigSongDataItem>>& songs() const { return songs_; }
  void Choose(int song);  // loads it and puts the start tile on the line
  void BackToList();

  void OnCreated() override;
  void OnFirstFrame() override;

  // For pictures: a song that plays itself; in it, after some seconds, a fever or a loss.
  void ShowSample();
  void ShowSampleFever();
  void ShowSampleLoss();

 private:
  void ReadSongs();
  void FillList();
  Routine Load(std::shared_ptr<ConfigSongDataItem> song);
  void Begin(const Cantrel::NoteList& notes);
  Routine StartWhenLoaded();
  void ShowStartTile();
  Routine GoOn();
  void OnOver(Message& message);
  void OnStar(int star, bool manual);
  void OnFever(Message& message);

  Ref<SceneObject> list, menu;
  Ref<Label> message;

  std::vector<std::shared_ptr<ConfigSongDataItem>> songs_;
  std::optional<MadeSong> made_;  // the last of them
  std::shared_ptr<ConfigSongDataItem> song_;
  Cantrel::NoteList notes_;
};
