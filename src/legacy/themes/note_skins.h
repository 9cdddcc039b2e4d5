#pragma once

#include "legacy/notes/note_multi.h"
#include "legacy/notes/note_simple.h"

// Notes with a look of their own. Themes bring them, and the field takes its notes from there.

using Orvane::Cantrels::NoteMultiSyncOp3;
using Orvane::Cantrels::NoteSimpleSyncOp3;

class BLUESKY_simple_note : public NoteSimpleSyncOp3 {};

// With an ornament at each end, and a bar between them that rises in steps.
class BLUESKY_multi_note : public NoteMultiSyncOp3 {
 public:
  Ref<SceneObject> topNew, botNew;  // the ornaments
  Ref<SceneObject> pointTop;

  void SetUpTileUI() override;
  void OnShowUIWhenPressSub() override { objActive->SetActive(true); }
  void ActiveTouchUI(float heightActive) override;
  void EffectWhenFinishSub() override { ShowBody(false); }
  void OnKeepTouchEndSub() override {}

 private:
  static constexpr float sizeMidtile = 3, sizeTopBot = 90;
  void ShowBody(bool isShown);
};

// May give way to the light of its theme.
class POPULAR_simple_note : public NoteSimpleSyncOp3 {
 public:
  bool useNotePos = false;  // then that light takes its place

  void Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
             int _column, bool _isSilentNote) override;
  void Press(const TouchCover* _touchCover, int mode, Camera* cam) override;

 protected:
  bool IsLitItself() const override { return useNotePos || NoteSimpleSyncOp3::IsLitItself(); }

 private:
  const std::vector<SpriteRenderer*>& spts();
  std::vector<SpriteRenderer*> _spts;
};

// Tells its theme where its bar begins, and when it is let go.
class POPULAR_multi_note : public NoteMultiSyncOp3 {
 public:
  float lineScaleX = 0.21f, addHeightLine = 0;  // in hundredths of the field's units
  Ref<SceneObject> topTails;                    // the bar's upper end

  void SetUpTileUI() override;
  void OnShowUIWhenPressSub() override {}
  void ActiveTouchUI(float heightActive) override;
  void Press(const TouchCover* _touchCover, int mode, Camera* cam) override;
  void OnReleaseTouch() override;
  void OnKeepTouchEnd() override;

 private:
  static constexpr float CACHE_WIDTH_NOTE = 2.45f, CACHE_HEIGHT_LINE = 2.5f, MID_NOTE = 1.24f,
                         TAIL_SCALE = 1.081501f;

  // The notes of a pair have one index, but a light each.
  int LightIndex() const { return 4 * tileIndex + indexColumn; }

  Ref<Camera> myCam;  // of the last press
};
