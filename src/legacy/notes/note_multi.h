#pragma once

#include "legacy/notes/note_base.h"

namespace Orvane::Cantrels {

// Pressed like a simple note, then held: a bar of light rises in it, and pays at the top.
class NoteMultiSyncOp3 : public NoteBase {
 public:
  static constexpr int MAX_COLLIDER_ADDITIONAL_SIZE = 240, TOP_SIZE = 30;

  // ---- The picture. Skins without ends of their own leave out the first three.
  Ref<SpriteRenderer> topSprite, BotSprite;
  Ref<SceneObject> posEnd;                       // where the upper end is
  Ref<SpriteRenderer> tailSprite, headSprite;    // the bar, and what moves at its top
  Ref<SceneObject> objActive;                    // both of them
  Ref<SceneObject> bgSpriteObject;               // hidden once it is done
  Ref<SpriteRenderer> lineSprite;                // along the middle
  Ref<SceneObject> blinkEffectObject;            // while it is held
  Ref<SceneObject> lbScoreLabel;                 // "+3"
  std::vector<Ref<Sprite>> LspriteNum;           // 0 to 9
  std::vector<Ref<SpriteRenderer>> LUISriteNum;  // its two digits
  Ref<SceneObject> spriteNumParent;

  int score = 1;
  float cacheYHeight = 0;                       // how high the bar has risen
  bool isMoveComplete = false;                  // to the top, and has paid
  bool isActive = false, isActiveAuto = false;  // a finger holds it; it holds itself

  NoteMultiSyncOp3() { isLongNote = true; }
  void Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
             int _column, bool _isSilentNote) override;
  void Press(const TouchCover* _touchCover, int mode, Camera* cam) override;
  void OnReleaseTouch() override;
  void EffectWhenFinish() override;
  float GetDistanceAcceptPass() const override { return 700; }
  void FadeOut(float fadeDuration) override;

  virtual void SetUpTileUI();
  virtual void ForceCut(float newHeight);
  virtual void ForceCutSub();
  virtual void OnShowUIWhenPressSub() {}
  virtual void ActiveTouchUI(float heightActive);
  virtual void OnKeepTouchEnd();  // the finger has left it
  virtual void OnKeepTouchEndSub();
  virtual void EffectWhenFinishSub();

  void OnShowUIWhenPress(Vec3 posTouch);
  void ActiveNotes() { isActive = true; }
  bool IsMoveCompleted() const { return isMoveComplete; }
  void IncreaseActiveHeight(float addY);
  static int BonusFor(int height);
  void OnFrame() override;

 private:
  void SetBox();
  void SetTextNumScore(int points);
};

}  // namespace Orvane::Cantrels
