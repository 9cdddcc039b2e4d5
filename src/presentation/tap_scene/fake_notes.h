#pragma once

#include "engine/draw/animator.h"
#include "engine/draw/particles.h"
#include "engine/draw/text_renderer.h"
#include "gameplay/tiles/start/tile_start.h"
#include "presentation/tap_scene/tap_area.h"

// A place to try tap effects: notes that belong to no song fall onto a button.

// For each of the four mood levels one; a shorter list ends with its last.
using PerMood = std::vector<Ref<SceneObject>>;

// A tap goes to the next mood level, in which all notes and bursts here are shown.
class MoodManager : public TapArea {
  DESCRIBED;

 public:
  static int currentMoodLevel();
  static void SetMoodLevel(int mood);
  void OnFirstFrame() override { ShowLevel(); }

 private:
  void OnTapped() override;
  void ShowLevel();
  Ref<TextRenderer> moodText;
};

// Judged by how far it is above or below the button, and gone with a burst.
class FakeNote : public TapArea {
  DESCRIBED;

 public:
  PerMood appearStates, explosionPerfect, explosionGood, explosionMiss;
  Ref<SceneObject> button;
  float DistPerfect = 5, DistGood = 12;  // units

  void OnNoteClick();
  void OnFirstFrame() override;

 private:
  void OnTapped() override { OnNoteClick(); }
  bool isGone_ = false;
};

// Bursts by itself when it reaches the button.
class FakeNoteAutoTrigger : public Component {
  DESCRIBED;

 public:
  void OnFrame() override;

 private:
  Ref<SceneObject> button;
  PerMood explosionPerfect;
  float DistPerfect = 1;
};

class FakeNoteMovement : public Component {
 public:
  float moveSpeed = 2;  // units in a second, downwards
  void OnFrame() override;
};

class FakeNoteSpawner : public Component {
  DESCRIBED;

 public:
  void StartSpawning();
  void OnDisabled() override { StopRoutine(spawning_); }

 private:
  Routine Spawn();
  Ref<SceneObject> fakenoteTemplate;
  std::vector<Ref<SceneObject>> positionPool;
  float spawnInterval = 0.5f;  // seconds
  float moveSpeed = 2;
  RoutineHandle spawning_;
};

// A start tile that bursts first, and then starts the song.
class FakeNoteStarting : public TileStart {
  DESCRIBED;

 public:
  void OnEnabled() override {}
  void OnFirstFrame() override;
  void OnPointerClick(const Touch& touch) override;
  void PlayAfterClickFX() override {}
  void Hide() override {}

 private:
  PerMood appearStates, explosionPerfect;
  Ref<TextRenderer> _songName, _authorName;
  Ref<Animator> _animator;
};

// Counts hits in a row, and celebrates them by bands.
class ButtonClickParticle : public TapArea {
  DESCRIBED;

 public:
  int streak() const { return streakCount; }
  void OnButtonClick();
  void OnOutsideClick();
  void UpdateStreakText();
  void PlayParticleGroupComboFx(int index);
  void PlayParticleGroupPerfectLine(int index);
  void OnFirstFrame() override;

 private:
  void OnTapped() override;
  void OnTappedElsewhere() override { OnOutsideClick(); }

  std::vector<Ref<ParticleSystem>> particleGroupsComboFx;  // each tenth hit, then each band
  std::vector<Ref<ParticleSystem>> particleGroupsPerfectLineTop, particleGroupsPerfectLineBottom;
  Ref<ParticleSystem> particleGroupMiss;
  std::vector<int> streakThresholds;  // where the bands begin
  Ref<SceneObject> hitObject, missObject;
  Ref<TextRenderer> streakText;
  int streakCount = 0;
};
