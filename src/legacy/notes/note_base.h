#pragma once

#include "charts/note_data.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "game.h"
#include "ui/touch_cover.h"

namespace Orvane::Cantrels {

class InGameUIControllerSyncOp3;

// What all notes of the older engine share. A note stands still in the field and the camera climbs. Its place
// is its lower left corner, in units of the field: 1080 x 1920 are seen, whatever the screen's shape, and a
// note is 480 high.
class NoteBase : public Component {
 public:
  static constexpr int kHeight = 480;

  Ref<SpriteRenderer> sprite;                 // the main picture
  Ref<Sprite> pressNoteSimple, onNoteSimple;  // for it, once it is pressed and while it waits; or none
  bool isLongNote = false, isBonus = false;
  Ref<SpriteRenderer> addAvatar;  // a score that is reached here
  Ref<SpriteRenderer> sptLine;    // gives way to that mark, if the next one says so
  bool hideLineNoteWhenBestScore = false;

  Ref<NoteBase> dual_note_referen;  // the other one of a pair
  std::shared_ptr<Cantrel::NoteData> data;
  int tileIndex = 0;    // in the chart
  int indexColumn = 0;  // from 0 to 3
  int height = kHeight;
  int coffLoop = 0;     // the round
  int GlobalIndex = 0;  // counts on over rounds
  bool isClickable = true, isFinish = false;
  bool isSilentNote = false;   // brings no sound and isn't counted
  bool isNotSyncNote = false;  // tells nothing of where the player likes to press
  float distanTouchFalse = 0;  // how far it stands above its own place
  Vec2 posNative;              // that place
  float boxHeight = 0;         // of the area that takes touches

  virtual void Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
                     int _column, bool _isSilentNote);
  virtual void Reset();
  virtual void Press(const TouchCover* /*_touchCover*/, int /*mode*/, Camera* /*cam*/) {}
  virtual void OnKeepTouch() {}
  virtual void OnReleaseTouch() {}
  virtual void EffectWhenFinish() {}
  virtual float GetDistanceAcceptPass() const { return kHeight; }
  virtual void FadeOut(float fadeDuration);

  void SetupInPool(SceneObject& _rootPool);
  // 3 best, 2 good, 1 plain. All heights are of the field; the press has to be near the line, the note
  // decides.
  int GetModePerfect(float vecPerfect, float pressLocation) const;
  static int GradeOf(float pressDistance, float noteDistance);
  float GetTopHeightForPass() const;   // it is missed once the screen's lower edge is above
  float GetTopHeightForReset() const;  // a finished one is out of sight
  void ResetClickable() { isClickable = true; }
  void RefeshUI();

  float Y() const { return object().LocalPosition().y; }
  bool Spans(float y) const { return y >= Y() && y <= Y() + float(height); }
  // Whether a touch there is meant for it; `probe` reaches so far down from the point.
  bool Takes(Vec3 point, float probe) const;

  // Draws a picture as wide as a column and so many hundredths of a simple note high. What it shows keeps its
  // shape on every screen.
  static void Stretch(SpriteRenderer& picture, float percent);

 protected:
  static InGameUIControllerSyncOp3& Field();
  // The first half of a press, for all notes: its sound, its count and its points.
  void CountPress(const TouchCover* touch, int mode, Camera* cam);

 private:
  Ref<SceneObject> poolRoot;
};

}  // namespace Orvane::Cantrels
