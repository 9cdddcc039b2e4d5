/*
 * Picks a lane for each tile as it is spawned, and corrects earlier tiles where that lane collides
 * with theirs. ChooseLane and ChooseDualLanes take the chart's lane for fixed notes and ask
 * GetLaneForTile for the others, which leaves most notes of a companion phase to
 * CheckLaneForCompanion. The choice rests on shared memory: previousLanes, prevCompLaneMain and
 * prevCompLaneSupport, where -1 means that a hand has no lane yet. So tiles have to come in the
 * order of the chart, and before they join activeTiles, which RemapLaneBeforeThisTile walks
 * backwards.
 */
#include "charts/midi_generator_new.h"
#include "engine/data/random.h"
#include "gameplay/field/game_play_core.h"

// Which lane a tile falls on. Only fixed notes keep the lane of the chart; all others are laid out anew for
// each play, so that no two that follow each other share a lane. In a companion phase two hands play: support
// notes on the outer lanes, main notes beside them.

using Cantrel::NoteData;
using Cantrel::NoteDataType;

namespace {

constexpr float kJoined = 0.75f;  // of a tile: notes with a smaller gap are joined

int Either(int a, int b) {
  return Dice().Chance(0.5) ? a : b;
}
bool IsMain(const NoteData& note) {
  return note.nodeID >= MidiGeneratorNew::NOTE_MAIN;
}
bool IsSlide(const NoteData& note) {
  return note.type == NoteDataType::Slide;
}
// Flips the lowest bit, so 0 and 1 change places, as do 2 and 3. A lane off the field gives 0.
int OtherOfPair(int lane) {
  return lane >= 0 && lane < GamePlayCore::MAX_LANE ? lane ^ 1 : 0;
}
// The gap, in ticks, beyond that of joined notes.
float Apart(const NoteData& earlier, const NoteData& later) {
  // Below 0 the notes are joined. With 400 ticks to a tile the limit is 300: a gap of 200 gives
  // -100, one of 350 gives 50.
  return float(later.midiTimeOn - earlier.midiTimeOff()) - kJoined * MidiGeneratorNew::tickPerTile();
}

}  // namespace

bool GamePlayCore::IsDual(const NoteData& note) {
  switch (note.type) {
    case NoteDataType::Dual_Single:
    case NoteDataType::Dual_Multi:
    case NoteDataType::Dual_Slide:
    case NoteDataType::Dual_Multi_Sfx:
    case NoteDataType::Dual_Single_Flick:
    case NoteDataType::Red_Tile_Dual_Single:
    case NoteDataType::Red_Tile_Dual_Multi: return true;
    default: return false;
  }
}

bool GamePlayCore::isDualNote(const TileBase* tile) {
  return tile && tile->noteData && IsDual(*tile->noteData);
}

int GamePlayCore::ChooseLane(TileBase& tile, TileBase* previous, const NoteData* next) {
  const NoteData& note = *tile.noteData;
  if (note.forceLanePos) {
    const int lane = note.laneIndex;
    // In a companion phase each hand remembers its own lane, and earlier tiles aren't moved.
    // Outside it both hands are forgotten.
    if (note.inCompanionPhase) {
      (IsMain(note) ? prevCompLaneMain : prevCompLaneSupport) = lane;
    } else {
      prevCompLaneMain = prevCompLaneSupport = -1;
      // RemapLaneBeforeThisTile compares with tile.lane, so the lane has to be set before the
      // call.
      tile.lane = lane;
      if (lane == previousLanes) RemapLaneBeforeThisTile(tile);
    }
    previousLanes = lane;
    return lane;
  }
  int lane = GetLaneForTile(&tile, previous, next);
  // GetLaneForTile adds MAX_LANE to say that the tiles before have to be checked too. With four
  // lanes, 6 means lane 2 and a remap.
  if (lane >= MAX_LANE) {
    lane -= MAX_LANE;
    tile.lane = lane;
    RemapLaneBeforeThisTile(tile);
  }
  if (IsSlide(note)) ReshapeSliderTile(tile, lane);
  return lane;
}

// Only the first tile of a pair is chosen for. Its partner follows from GetDualLane, unless the
// note is fixed: then both take their lanes from the chart. KeepInHalves comes last because it
// needs both final lanes.
void GamePlayCore::ChooseDualLanes(TileBase& tile, TileBase& partner, TileBase* previous,
                                   const NoteData* next) {
  const NoteData& note = *tile.noteData;
  if (note.forceLanePos) {
    tile.lane = note.laneIndex;
    partner.lane = partner.noteData->laneIndex;
    if (tile.lane == previousLanes) RemapLaneBeforeThisTile(tile);
    previousLanes = tile.lane;
    prevCompLaneMain = prevCompLaneSupport = -1;
    KeepInHalves(tile, partner);
    return;
  }
  tile.lane = GetLaneForTile(&tile, previous, next);
  if (tile.lane >= MAX_LANE) {
    tile.lane -= MAX_LANE;
    RemapLaneBeforeThisTile(tile);
  }
  partner.lane = GetDualLane(tile.lane);
  KeepInHalves(tile, partner);
}

// The cases go from the most to the least binding: no tile before, a big tile, a fixed note that
// follows closely, a companion phase, and at last a free choice. A result of MAX_LANE or more asks
// the caller for a remap; that can only happen when next is given.
int GamePlayCore::GetLaneForTile(TileBase* tile, TileBase* previous, const NoteData* next) {
  if (!tile || !tile->noteData) return previousLanes = 0;
  const NoteData& note = *tile->noteData;
  if (!previous) {
    if (!note.inCompanionPhase) return previousLanes = Dice().Range(0, MAX_LANE);
    if (IsMain(note)) return previousLanes = prevCompLaneMain = Either(2, 3);
    return previousLanes = prevCompLaneSupport = 0;
  }
  if (note.type == NoteDataType::Big_Tile) return previousLanes = note.laneIndex;
  // The next note can't give way, so this one takes its chart lane. Before a pair the parity has
  // to differ as well: with four lanes, a note on 0 before a pair on 2 goes to 3.
  if (next && next->forceLanePos && Apart(note, *next) < 0) {
    int lane = note.laneIndex;
    if (IsDual(*next) && next->laneIndex % 2 == lane % 2) lane = (next->laneIndex + 1) % MAX_LANE;
    return lane + MAX_LANE;
  }
  const bool previousIsDual = isDualNote(previous);
  if (previous->noteData->inCompanionPhase) {
    if (note.inCompanionPhase) {
      // Another support note comes next, so the main note takes the inner lane on the side of the
      // last support note: 2 if that was on 2 or 3, else 1. For a slide, the lane remembered is
      // the outer one of that half.
      if (next && next->inCompanionPhase && !IsMain(*next) && prevCompLaneSupport >= 0) {
        const bool onTheRight = prevCompLaneSupport >= 2;
        const int lane = onTheRight ? 2 : 1;
        prevCompLaneMain = !IsSlide(note) ? lane : onTheRight ? 3 : 0;
        return lane;
      }
      return CheckLaneForCompanion(*tile, previousIsDual);
    }
    // The first note after a companion phase goes to the half away from the last support lane, and
    // there avoids the main hand: support on 0 and main on 2 lead to 3.
    const int lane =
        prevCompLaneSupport == 0 ? (prevCompLaneMain == 2 ? 3 : 2) : (prevCompLaneMain == 0 ? 1 : 0);
    prevCompLaneMain = prevCompLaneSupport = -1;
    return previousLanes = lane;
  }
  if (note.inCompanionPhase) return CheckLaneForCompanion(*tile, previousIsDual);
  const NoteDataType before = previous->noteData->type;
  // Even lanes lead to odd ones and odd to even, so the lane always changes, and its parity too.
  if (before != NoteDataType::Slide && before != NoteDataType::Dual_Slide) {
    switch (previousLanes) {
      case 0:
      case 2: return previousLanes = Either(1, 3);
      case 1:
      case 3: return previousLanes = Either(0, 2);
      default: return previousLanes = 0;
    }
  }
  // After a slide, the lane on which it ended counts, not the one on which it began. Next to a
  // pair the parity has to change, so 3 wraps to 0 with four lanes; otherwise the other half is
  // used.
  const int end = previous->GetCorrectEndLane();
  if (previousIsDual || IsDual(note)) return previousLanes = (end + 1) % MAX_LANE;
  return previousLanes = end <= 1 ? Either(2, 3) : Either(0, 1);
}

// Works from the lanes as they were on entry and updates only the hand that the note belongs to;
// previousLanes stays as it is. The hands' own lanes count first, and previousLanes serves only
// where the hand looked at has none.
int GamePlayCore::CheckLaneForCompanion(TileBase& tile, bool previousIsDual) {
  const NoteData& note = *tile.noteData;
  const int p = previousLanes, m = prevCompLaneMain, s = prevCompLaneSupport;
  // What lane 0, 1, 2, 3 and any other leads to.
  const auto by = [](int lane, std::array<int, 5> to) { return to[size_t(lane < 0 || lane > 3 ? 4 : lane)]; };
  int lane;
  if (!IsMain(note)) {
    // Support goes to the outer lane of the half where the main hand isn't: main on 1 gives 3,
    // main on 2 gives 0.
    if (m >= 0) {
      lane = m < 2 ? 3 : 0;
    } else if (previousIsDual) {
      lane = p == 0 || p == 2 ? 3 : 0;
    } else {
      lane = p == 0 ? 3 : p == 3 ? 0 : Either(0, 3);
    }
    // A slide is remembered by the inner lane beside its start, so a support slide on 3 counts as
    // 2 from here on.
    prevCompLaneSupport = !IsSlide(note) ? lane : lane == 0 ? 1 : 2;
    return lane;
  }
  if (s < 0) {
    if (m >= 0) {
      lane = OtherOfPair(m);
    } else if (previousIsDual) {
      lane = by(p, {1, 2, 1, 2, 0});
    } else {
      lane = p == 1 || p == 2 ? Either(0, 3) : by(p, {1, 0, 0, 2, 0});
    }
  } else if (s >= 2) {
    // Support is on the right, so main stays on 0 or 1. Coming from 0 it goes to 1 and from 1 to
    // 0; from the right half either will do. The branch below mirrors this for support on the
    // left.
    if (m >= 0) {
      lane = m >= 2 ? Either(0, 1) : by(m, {1, 0, 0, 0, 0});
    } else if (previousIsDual) {
      lane = p == 0 || p == 2 ? 1 : 0;
    } else {
      lane = p == 2 || p == 3 ? Either(0, 1) : by(p, {1, 0, 0, 0, 0});
    }
  } else {
    if (m >= 0) {
      lane = m <= 1 ? Either(2, 3) : by(m, {0, 0, 3, 2, 0});
    } else if (previousIsDual) {
      lane = by(p, {3, 2, 3, 2, 0});
    } else {
      lane = p == 0 || p == 1 ? Either(2, 3) : by(p, {0, 0, 3, 2, 0});
    }
  }
  // A slide that starts on 2 is remembered as 3, so the next main note avoids the lane on which it
  // ends.
  prevCompLaneMain = IsSlide(note) ? OtherOfPair(lane) : lane;
  return lane;
}

void GamePlayCore::MoveToChartLane(TileBase& tile) {
  const NoteData& note = *tile.noteData;
  tile.lane = note.laneIndex;
  tile.endSliderLane = note.laneSlider;
  if (std::vector<int>* lanes = tile.SegmentLanes(); lanes && note.segmentLane) *lanes = *note.segmentLane;
}

void GamePlayCore::Redraw(TileBase& tile) {
  tile.UpdateLanePos(tile.lane, LaneCentre(tile.lane));
}

// A fixed lane takes back to their lanes in the chart those joined tiles before it that would collide.
void GamePlayCore::RemapLaneBeforeThisTile(TileBase& tile) {
  TileBase* current = &tile;
  for (int i = int(activeTiles.size()) - 1; i >= 0; --i) {
    TileBase* const before = activeTiles[size_t(i)].Get();
    if (!before) continue;
    const NoteData& note = *before->noteData;
    // Tiles further back can't collide through a gap, and a fixed note already is where the chart
    // wants it.
    if (Apart(note, *current->noteData) > 0 || note.forceLanePos) return;
    const NoteData& after = *current->noteData;
    // Passed over without becoming current: the tile before it is still compared with the later
    // one.
    if (note.inCompanionPhase && after.inCompanionPhase && !IsMain(after)) continue;
    const bool ends = IsSlide(note) || note.type == NoteDataType::Dual_Slide;
    const int lane = ends ? before->endSliderLane : before->lane;
    const bool byParity = IsDual(note) || IsDual(after);
    // As soon as one of the two is a pair only parity counts, so lanes 0 and 2 collide.
    if (byParity ? lane % 2 != current->lane % 2 : lane != current->lane) return;
    MoveToChartLane(*before);
    // Pairs lie next to each other in activeTiles, so the other half is the entry before. Stepping
    // i past it keeps it from being compared with its own partner.
    if (IsDual(note) && i > 0 && activeTiles[size_t(i) - 1]) {
      TileBase& partner = *activeTiles[size_t(--i)];
      partner.lane = GetDualLane(before->lane);
      KeepInHalves(*before, partner);
      Redraw(partner);
    }
    Redraw(*before);
    // The moved tile may now collide with the one before it, so the walk goes on from here.
    current = before;
  }
}

// The path moves along with its first lane; what would leave the field is mirrored.
void GamePlayCore::ReshapeSliderTile(TileBase& tile, int lane) {
  const NoteData& note = *tile.noteData;
  tile.lane = lane;
  std::vector<int>* const lanes = tile.SegmentLanes();
  if (!lanes || !note.segmentLane || note.segmentLane->empty()) return;
  lanes->clear();
  for (const int segment : *note.segmentLane) {
    const int offset = segment - note.laneIndex;
    // A chart path 1, 2 that starts on lane 3 would reach 4, so the step is mirrored and gives 3,
    // 2. If the mirrored step leaves the field too, the clamp holds it at the edge.
    const bool leaves = lane + offset >= MAX_LANE || lane + offset < 0;
    lanes->push_back(std::clamp(lane + (leaves ? -offset : offset), 0, MAX_LANE - 1));
  }
  tile.endSliderLane = lanes->back();
}

// Each slide of a pair moves between the two lanes of its half, and ends on the other one.
void GamePlayCore::KeepInHalves(TileBase& tile, TileBase& partner) {
  if (tile.noteData->type != NoteDataType::Dual_Slide) return;
  for (TileBase* const slide : {&tile, &partner}) {
    const NoteData& note = *slide->noteData;
    const int other = slide->endSliderLane = OtherOfPair(slide->lane);
    std::vector<int>* const lanes = slide->SegmentLanes();
    if (!lanes || !note.segmentLane || note.segmentLane->empty()) continue;
    *lanes = *note.segmentLane;
    // The chart's path is reduced to start lane or other lane. For a slide on 2, a path 1, 3, 1
    // charted from lane 1 becomes 2, 3, 2, and the last entry is then set to 3 so that it agrees
    // with endSliderLane.
    for (int& lane : *lanes) lane = lane == note.laneIndex ? slide->lane : other;
    lanes->back() = other;
  }
}

void GamePlayCore::SetNewLaneForTile(TileBase& tile, TileBase* previous) {
  if (!previous || tile.lane < 0 || tile.lane >= MAX_LANE) return;
  int lane;
  // The later tile of a pair follows its partner, which must have its new lane by then; callers
  // therefore go through the tiles in order.
  if (tile.dual_tile && tile.dual_tile->globalIndex < tile.globalIndex) {
    lane = GetDualLane(tile.dual_tile->lane);
  } else if (tile.Kind() == TileKind::Slide && !tile.dual_tile) {
    lane = GetLaneForTile(&tile, nullptr, nullptr);
    ReshapeSliderTile(tile, lane);
  } else {
    // By now previousLanes belongs to the tile spawned last, so it is set back to the neighbour of
    // this one. Without a next note the result carries no request for a remap.
    previousLanes = previous->lane;
    lane = GetLaneForTile(&tile, previous, nullptr);
  }
  previousLanes = tile.lane = lane;
  Redraw(tile);
  OnChangePosTileForSync(tile);
}
