// What the profile knows of notes.
#include "charts/note_data.h"
#include "game.h"
#include "playerdata/profile_neighbours.h"

namespace {

// Pairs and the Sfx kinds of Multi count as long, but Hold, Slide and the red Multi types don't.
// Both times are in the song's sound, not the chart.
NoteFacts FactsOf(const Cantrel::NoteData& note) {
  using Type = Cantrel::NoteDataType;
  const bool isLong = note.type == Type::Multi || note.type == Type::Dual_Multi ||
                      note.type == Type::Multi_Sfx || note.type == Type::Dual_Multi_Sfx;
  return {.isLong = isLong, .time = note.timeAppearScaleApplied, .duration = note.durationScaleApplied};
}

// Only the initialiser matters: it adds the step that hands FactsOf to the profile.
[[maybe_unused]] const bool chartsToldToProfile =
    AddStartStep(StartStage::TypesDescribed, [] { AskedByProfile().note = FactsOf; });

}  // namespace
