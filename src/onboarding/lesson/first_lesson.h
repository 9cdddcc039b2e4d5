#pragma once

#include "engine/sound/source.h"
#include "gameplay/scene/play_lesson.h"
#include "gameplay/tiles/tile_base.h"

class EffectTouchStart;
class ConfigSongDataItem;
class TutorialInGameManager;
class UITutorial2;

// Teaches a new player to tap on the beat, with the lesson that the table of tutorial songs holds under the
// id -1. A lesson that doesn't come is left out.
class FirstLesson : public PlayLesson {
 public:
  static constexpr int kId = -1;  // of its row; rows below 0 are no songs
  // The songs that a new player may begin with.
  static std::vector<std::shared_ptr<ConfigSongDataItem>> Songs();
  static bool IsInPhases();  // the player learns, one thing after the other
  static bool IsTaught();    // the next play begins with it

  void Load() override;
  bool IsReady() const override { return !isLoading_; }
  void Begin() override;
  Ref<Template> StartTile() const override;
  void OnFrame() override;

  Ref<UITutorial2> overlay;
  Ref<TutorialInGameManager> practice;  // for who has asked for the lesson
  Ref<EffectTouchStart> touchHint;      // marks a tile that waits
  Ref<AudioSource> source;              // the song's own player keeps the song ready meanwhile

 private:
  Routine LoadLesson();
  void OnTutorialStop(TileBase& tile);
  void OnFirstStart();
  SceneObject& StartTileOfPlay() const;
  void OnResume();
  void OnEndRound(int loop);
  Routine GoOnToSong();

  std::shared_ptr<ConfigSongDataItem> row_;
  Cantrel::NoteList notes_;
  Ref<AudioClip> clip_;
  bool isLoading_ = false;
};
