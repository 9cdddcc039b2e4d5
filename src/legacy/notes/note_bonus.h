#pragma once

#include "gameplay/extras/older_engine_marks.h"
#include "legacy/notes/note_base.h"

namespace Orvane::Cantrels {

enum class BonusType : int32_t { Diamond, Life };

// A gift in the other half of the field, beside a note that it follows.
class NoteBonus : public NoteBase {
 public:
  BonusType bonusType = BonusType::Diamond;
  Ref<NoteBase> noteFollow;

  NoteBonus() { isBonus = true; }
  void Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
             int _column, bool _isSilentNote) override;
  void Press(const TouchCover* _touchCover, int mode, Camera* cam) override;
  void FinishBox();
  void OnFrame() override;

 private:
  int followedColumn_ = 0;
};

// The red tile of a wrong touch: in one piece, or with ends where the row was that of a long note.
class NoteDieOp4 : public NoteDie {
 public:
  static constexpr int SIZE_IMG_TOP_BOT = 150;  // of both ends

  Ref<SceneObject> top, bot;  // `sprite` lies between them
  Ref<SpriteRenderer> noteSimple;

  void Setup(float height) override;
  void FadeOut(float wait, float duration) override;
};

}  // namespace Orvane::Cantrels
