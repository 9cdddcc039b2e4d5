/*
 * Moves a gift along beside the note it follows, and shapes the tile that marks a wrong touch. The
 * gift reads its note anew in OnFrame, so `noteFollow` has to be set before the first frame, or
 * the gift destroys itself. A press and being passed both end in FinishBox, but only the press is
 * counted.
 */
#include "legacy/notes/note_bonus.h"

#include "analytics/analytics_helper.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "session/counter.h"

using namespace Orvane::Cantrels;

DESCRIBE(NoteBonus) {
  base<NoteBase>();
}
DESCRIBE(NoteDieOp4) {
  base<NoteDie>();
  field("top", &NoteDieOp4::top).Required();
  field("bot", &NoteDieOp4::bot).Required();
  field("noteSimple", &NoteDieOp4::noteSimple).Required();
}

namespace {

// Keeps the place within the half: 0 and 2 change places, as do 1 and 3.
int OtherHalf(int column) {
  return column < 2 ? column + 2 : column - 2;
}

}  // namespace

namespace Orvane::Cantrels {

void NoteBonus::Setup(std::shared_ptr<Cantrel::NoteData> _data, Vec3 _spawnPos, int _coffLoop, int _tileIndex,
                      int _column, bool _isSilentNote) {
  NoteBase::Setup(std::move(_data), _spawnPos, _coffLoop, _tileIndex, OtherHalf(_column), _isSilentNote);
  sprite->object().SetLocalScale({100, 100 / Field().scale()});
  // Keeps the note's own column, not the mirrored one, so that OnFrame can see when the note
  // changes lanes.
  followedColumn_ = _column;
}

void NoteBonus::Press(const TouchCover*, int, Camera*) {
  if (isFinish) return;
  // Sets `isFinish`, so a second touch can't count the same gift again.
  FinishBox();
  Utils::AnalyticsHelper::Instance().LogNormalAnalytic("EventBox_Click");
  ++counter().boxEventInGame;
  Field().PlayAnimGetBoxEvent(sprite->object().Position());
}

void NoteBonus::FinishBox() {
  // Serves both as the alpha that is left and as the seconds it takes.
  constexpr float kGone = 0.1f;
  isFinish = true;
  TweenAlpha(*sprite, kGone, kGone);
}

// The note may have been moved since, or be on its way in a later round.
void NoteBonus::OnFrame() {
  constexpr float kPassed = 300;
  if (!noteFollow || noteFollow->coffLoop != coffLoop || noteFollow->tileIndex != tileIndex)
    return Destroy(object());
  // This comes after the test above, so a finished gift stands still but is still destroyed once
  // its note is used anew.
  if (isFinish) return;
  if (noteFollow->indexColumn != followedColumn_) {
    followedColumn_ = noteFollow->indexColumn;
    indexColumn = OtherHalf(followedColumn_);
  }
  object().SetLocalPosition({Field().tileWidth() * float(indexColumn), noteFollow->Y()});
  if (Field().GetBottomPosition().y > Y() + kPassed) FinishBox();
}

// Up to 480 the single tile is shown at its full height. A tile of 960 gets its upper end centred
// at 885, and the 810 between the ends give the middle a scale of 167.
void NoteDieOp4::Setup(float height) {
  LogInfo("Setup die: " + ToText(height));
  const bool isLong = height > NoteBase::kHeight;
  noteSimple->object().SetActive(!isLong);
  for (SceneObject* part : {top.Get(), bot.Get(), &sprite->object()}) part->SetActive(isLong);
  if (!isLong) return NoteBase::Stretch(*noteSimple, 100);
  const float middle = height - SIZE_IMG_TOP_BOT;
  sprite->object().SetLocalScale({100, std::trunc(middle / NoteBase::kHeight * 100 / 1.01f)});
  top->SetLocalPosition({top->LocalPosition().x, height - SIZE_IMG_TOP_BOT / 2});
}

void NoteDieOp4::FadeOut(float wait, float duration) {
  // Takes the renderers from the object, so it needn't ask which of the two looks Setup chose.
  for (SpriteRenderer* part : object().GetAllInChildren<SpriteRenderer>())
    TweenAlpha(*part, 0, duration).SetDelay(wait).SetRealTime();
}

}  // namespace Orvane::Cantrels
