#pragma once

#include <array>

#include "base/bus/singletons.h"
#include "charts/note_data.h"
#include "charts/play_questions.h"
#include "engine/sound/clip.h"

namespace Cantrel {
enum class Difficulty : int32_t;
}

// What the theme of a play is told, as long as there is one.
class PlayTheme : public Component {
 public:
  virtual void NoteTouched(bool touchOn, bool endRoundMidi) = 0;
  virtual void NoteTouched(Vec3 place, int tileIndex, bool isLongNote) = 0;
  virtual void NoteTouched(SceneObject& place, int tileIndex, bool isLongNote) = 0;
  virtual void NoteEnded(int tileIndex) = 0;
  virtual void OnChangeCameraSpeed(float speed) = 0;
  virtual bool isHaveStyleNote() const { return false; }  // it has tiles of its own
};

// The state of the play in the note engine. Chart loaders, results and the star bar read some of it too.
class CantrelGameplayData : public Cantrel::Singleton<CantrelGameplayData> {
 public:
  CantrelGameplayData();

  Cantrel::Difficulty difficult;  // of the chart to build and play
  Cantrel::NoteList notesData;
  Ref<AudioClip> backgroundTrack;
  float timeInGamePlay = 0;  // seconds since the last reset
  Ref<PlayTheme> currentThemes;
  int InGamePointPress = 0;  // notes pressed
  int InGameTrack = 0;       // the section of the song, counted on over loops

  int Star() const { return star_; }  // 1 to 3 are stars, 4 to 6 crowns
  void SetStar(int star) { star_ = std::min(star, 6); }
  float Speed() const { return speed_; }
  void SetSpeed(float speed);
  float CameraSpeed() const { return cameraSpeed_; }
  void SetCameraSpeed(float speed);
  // Reckons it from the song, its section and the screen.
  void SetCameraSpeed();
  // The presses at which each star is reached.
  const std::array<int, 7>& PointToNextStart() const { return pointToNextStar_; }

  void NoteTouch(bool touchOn, bool endRoundMidi);
  void NoteTouch(Vec3 place, int tileIndex, bool isLongNote);
  void NoteTouch(SceneObject& place, int tileIndex, bool isLongNote);
  void NoteEnded(int tileIndex);
  void OnChangeCameraSpeed(float speed);

  int GetTotalNote() const;          // presses that the chart needs
  float GetSpeedSoundTrack() const;  // without regard to the screen
  int GetNumTileTillNextStar() const;
  void ResetNewGame();
  bool IsChallengeMode() const { return IsChallenge(AskedByPlay().mode()); }
  // The lane of the other note of a pair.
  static int GetIndexOfCouple(int lane);

 private:
  float SectionSpeed() const;

  int star_ = 0;
  float speed_ = 0, cameraSpeed_ = 0;
  std::array<int, 7> pointToNextStar_{};
};
