/*
 * Moves the notes still above the view by the gap between a press and the reference height, so
 * that later notes meet the finger where it tends to land. IncreasePressSuccessSync either takes a
 * new reference or gets a correction from sync_; an upward one goes to MoveNotesUp, a downward one
 * to MoveNotesDown. Notes already in view keep their place and are marked isNotSyncNote. Only the
 * way down can run into them, so it also cuts long notes, changes lanes and swaps notes that no
 * longer fit for new ones.
 */
#include "engine/time/tween.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"

// Notes that aren't seen yet come to where the player likes to meet them.

namespace Orvane::Cantrels {
namespace {

// Lanes run from 0 to 3, so 0 and 3 change places, as do 1 and 2.
int MirroredLane(int lane) {
  return 3 - lane;
}

// No two notes follow each other in one lane.
void ChooseLane(const NoteBase* before, NoteBase& note) {
  // A partner comes right after its note and was mirrored with it; a second turn would undo that.
  if (!before || before->dual_note_referen.Get() == &note) return;
  NoteBase* const partner = note.dual_note_referen.Get();
  const auto isTaken = [&](const NoteBase* other) {
    return other &&
           (other->indexColumn == before->indexColumn ||
            (before->dual_note_referen && other->indexColumn == before->dual_note_referen->indexColumn));
  };
  // After a single note a pair turns if either half is in that lane; after a pair only the note's
  // own lane decides. Lanes 0 and 2 after 0 and 2 become 3 and 1.
  if (!isTaken(&note) && (before->dual_note_referen || !isTaken(partner))) return;
  note.indexColumn = MirroredLane(note.indexColumn);
  if (partner) partner->indexColumn = MirroredLane(partner->indexColumn);
}

}  // namespace

void InGameUIControllerSyncOp3::IncreasePressSuccessSync(const Cantrel::NoteData& ndata, Vec3 touchPos) {
  tileOderSync = ndata.noteOrder;
  const float height = lineRoot->ToLocal(touchPos).y - GetBottomPosition().y;
  // With nothing to compare to yet, this press sets the reference and moves no note.
  if (ndata.noteOrder == 0 || cacheForContinue) {
    sync_->SetReference(height);
    distanTouchFalse = 0;
    return ShowReference();
  }
  if (PlaysItself()) return;  // it follows nobody
  const float way = sync_->Press(height);
  if (way == 0) return;
  distanTouchFalse += way;
  ShowReference();
  way > 0 ? MoveNotesUp(way) : MoveNotesDown(way);
}

void InGameUIControllerSyncOp3::ShowReference() {
  if (!pointStartLine->object().IsActive()) return;
  const float world = lineRoot->ToWorld({0, GetBottomPosition().y + sync_->Reference()}).y;
  const Vec3 place = pointStartLine->object().Position();
  pointStartLine->object().SetPosition({place.x, world, place.z});
  pointStartLine->SetAlpha(0);
  TweenAlpha(*pointStartLine, 0.4f, 0.3f);
}

// Going up only widens the gap to the notes in view, so nothing has to be cut or dropped.
void InGameUIControllerSyncOp3::MoveNotesUp(float way) {
  const float top = GetTopPositionY();
  for (const Ref<NoteBase>& note : listNoteActive) {
    if (!note) continue;
    if (note->Y() < top) note->isNotSyncNote = true;
    else if (note->isClickable)
      note->object().SetLocalPosition({note->object().LocalPosition().x, note->Y() + way});
  }
}

// Where the notes on the screen end. A long one is cut for those that come nearer.
float InGameUIControllerSyncOp3::CutLastNote(float top, float way) {
  constexpr float kBeyond = 10, kLeast = 750;
  NoteBase* const last = GetLastNoteActive();
  if (!last) return top;
  const float beyond = last->Y() + float(last->height) - top;
  if (beyond > kBeyond && last->isLongNote) {
    // With top 1900, a note at 1000 of height 1200 reaches 300 beyond; a way of -200 cuts it to
    // 1000, and the limit becomes 2000.
    const float height = std::max(float(last->height) - std::min(beyond, std::abs(way)), kLeast);
    for (NoteBase* note : {last, last->dual_note_referen.Get()}) {
      if (note && note->isLongNote) static_cast<NoteMultiSyncOp3&>(*note).ForceCut(height);
    }
  }
  return last->Y() + float(last->height);
}

void InGameUIControllerSyncOp3::MoveNotesDown(float way) {
  constexpr float kTooClose = 50;
  constexpr int kEndOfRound = 5;
  const float top = GetTopPositionY();
  std::vector<Ref<NoteBase>> toMove;
  // The list is rebuilt with the staying notes first, so that GetLastNoteActive then gives the
  // last of those.
  for (const Ref<NoteBase>& note : std::exchange(listNoteActive, {})) {
    if (!note) continue;
    const bool stays = note->Y() < top || !note->isClickable;
    note->isNotSyncNote |= stays;
    (stays ? listNoteActive : toMove).push_back(note);
  }
  cacheLastPosLimit = CutLastNote(top, way);
  const NoteBase* before = GetLastNoteActive();
  int dropped = 0;
  for (const Ref<NoteBase>& note : toMove) {
    // An overlap of 50 is allowed: with the limit at 2000, a note that would come to 1960 moves
    // and one that would come to 1900 doesn't.
    if (note->Y() + way >= cacheLastPosLimit - kTooClose) {
      ChooseLane(before, *note);
      before = note.Get();
      note->object().SetLocalPosition({float(tileWidth() * note->indexColumn), note->Y() + way});
      listNoteActive.push_back(note);
    } else if (note->data->noteEvent > kEndOfRound) {
      // CheckNoteFinished starts the next round from this note, so it is kept where it is and
      // never dropped.
      note->isNotSyncNote = true;
      listNoteActive.push_back(note);
    } else {
      // CreateNewNote makes both halves of a pair at once, so the silent half asks for no
      // replacement.
      dropped += !note->isSilentNote;
      PushToPool(*note);
    }
  }
  for (; dropped > 0; --dropped) gameplay->GenerateNextTile2();
}

}  // namespace Orvane::Cantrels
