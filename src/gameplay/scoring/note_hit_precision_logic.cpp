/*
 * Takes the hits the field reports, has the field grade them, and turns each grade into counter
 * entries, a streak and an event. The handlers are attached only while the component is enabled,
 * and the events are kept per run behind static accessors, so listeners don't need this component.
 * The streak is split between the counter and the grade remembered from the touch before.
 */
#include "gameplay/scoring/note_hit_precision_logic.h"

#include "engine/data/describe.h"
#include "session/counter.h"

DESCRIBE_ENUM(HitPrecision) {
  value("NONE", HitPrecision::NONE);
  value("PERFECT", HitPrecision::PERFECT);
  value("GREAT", HitPrecision::GREAT);
  value("GOOD", HitPrecision::GOOD);
  value("BAD", HitPrecision::BAD);
}
DESCRIBE(NoteHitPrecisionLogic) {
  field("field", &NoteHitPrecisionLogic::field).Required();
}

namespace {
struct News {
  Event<const OnTileHit_PointerDownArgs&> down;
  Event<TileBase&, Vec3, float> up;
  Event<TileBase&, Vec3, HitPrecision> shield;
};
}  // namespace

Event<const OnTileHit_PointerDownArgs&>& NoteHitPrecisionLogic::OnTileHit_PointerDown() {
  return PerRun<News>().down;
}
Event<TileBase&, Vec3, float>& NoteHitPrecisionLogic::OnTileHit_PointerUp() {
  return PerRun<News>().up;
}
Event<TileBase&, Vec3, HitPrecision>& NoteHitPrecisionLogic::OnShieldHit_FakeScore() {
  return PerRun<News>().shield;
}

void NoteHitPrecisionLogic::OnEnabled() {
  if (!field) return;
  field->OnTileHit_PointerDown.Add(this, &NoteHitPrecisionLogic::OnHit_Begin);
  field->OnShieldHit_Completed.Add(this, &NoteHitPrecisionLogic::OnShieldHit_Fake);
  field->OnLoseGame.Add(this, &NoteHitPrecisionLogic::OnMiss);
  field->OnGameStart.Add(this, &NoteHitPrecisionLogic::OnStart);
}

void NoteHitPrecisionLogic::OnDisabled() {
  if (!field) return;
  field->OnTileHit_PointerDown.Remove(this, &NoteHitPrecisionLogic::OnHit_Begin);
  field->OnShieldHit_Completed.Remove(this, &NoteHitPrecisionLogic::OnShieldHit_Fake);
  field->OnLoseGame.Remove(this, &NoteHitPrecisionLogic::OnMiss);
  field->OnGameStart.Remove(this, &NoteHitPrecisionLogic::OnStart);
}

void NoteHitPrecisionLogic::OnHit_Begin(TileBase& tile, Vec3 place) {
  const HitPrecision grade = field->Judge(tile);
  if (grade == HitPrecision::NONE) return;
  // A spectator's touch moves the streak and is passed on to listeners, but leaves the grade
  // counts and tile_hit alone.
  if (field->isInSpectatorMode()) {
    PerfectStreak(grade);
    return OnTileHit_PointerDown()({tile, place, grade, false});
  }
  field->CheckFeverModeCond();  // it still sees the streak before this touch
  if (!field->IsInTutorial()) PerfectStreak(grade);
  Counter& count = counter();
  // NONE has already returned, so whatever fails the three tests is BAD; one grade and tile_hit
  // rise together.
  ++(grade == HitPrecision::PERFECT ? count.perfect
     : grade == HitPrecision::GREAT ? count.great
     : grade == HitPrecision::GOOD  ? count.good
                                    : count.bad);
  ++count.tile_hit;
  // Too early means that the tile was still above the line when it was pressed.
  const bool isTooEarly = field->HeightAtPress(tile) > field->perfectLine->Position().y;
  OnTileHit_PointerDown()({tile, place, grade, isTooEarly});
}

void NoteHitPrecisionLogic::OnHit_End(TileBase& tile, Vec3 place) {
  OnTileHit_PointerUp()(tile, place, tile.GetCompletePercent());
}

void NoteHitPrecisionLogic::OnShieldHit_Fake(TileBase&, Vec3) {
  // A shield hit is booked as a bad tile. The streak is cleared first, so the fever check sees
  // zero here.
  ++counter().bad;
  ++counter().tile_hit;
  counter().current_perfect_streak = 0;
  field->CheckFeverModeCond();
}

void NoteHitPrecisionLogic::OnMiss() {
  counter().current_perfect_streak = 0;
  hitBefore = HitPrecision::NONE;
}

// The first of a run doesn't count yet.
void NoteHitPrecisionLogic::PerfectStreak(HitPrecision grade) {
  if (!CheckIsPassStreak(grade)) {
    counter().current_perfect_streak = 0;
  } else if (CheckIsPassStreak(hitBefore)) {
    Counter& count = counter();
    // From a cleared state, PERFECT, GREAT, PERFECT gives 0, 1, 2. A GOOD after that sets the
    // current streak to 0 while the best stays 2.
    count.perfect_streak = std::max(count.perfect_streak, ++count.current_perfect_streak);
  }
  hitBefore = grade;
}
