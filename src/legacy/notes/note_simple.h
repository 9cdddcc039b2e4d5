#pragma once

#include "base/bus/message_bus.h"
#include "legacy/notes/note_base.h"

namespace Orvane::Cantrels {

// Tapped once.
class NoteSimpleSyncOp3 : public NoteBase {
 public:
  Ref<SceneObject> notePoint;  // seen until it is pressed
  Ref<SceneObject> midlePoint;

  void Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
             int _column, bool _isSilentNote) override;
  void Press(const TouchCover* _touchCover, int mode, Camera* cam) override;
  void EffectWhenFinish() override;
  void SetVisible();  // as one that is played already

 protected:
  // Its theme may light the note, or the finger. A song that plays itself has none.
  virtual bool IsLitItself() const;

 private:
  void TellTheme(const TouchCover& touch, Camera* cam) const;
};
// That of the generation before.
using NoteSimple = NoteSimpleSyncOp3;

// The song begins with it.
class NoteStartSyncOp3 : public NoteBase {
 public:
  Ref<SceneObject> UIcurrent, UIThemes;  // its usual look, and that of the theme
  Ref<SpriteRenderer> tileStyles;        // in the latter

  void OnEnabled() override;
  void Press(const TouchCover* _touchCover, int mode, Camera* cam) override;
  void ResetForNewGame();

 private:
  void RedeshUI(Message&);
};

}  // namespace Orvane::Cantrels
