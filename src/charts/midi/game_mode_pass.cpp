/*
 * Reworks ordered notes into tiles: they move into places, one walk reshapes these, and what is
 * left goes back into the list. At each place a run is tried first, then a chain that makes a
 * slide, then accompaniment and doubling. Notes swallowed by others are flagged, not erased, so
 * indices and references into the places hold during the walk. The order by ticks matters
 * throughout: chains end at the first gap, and companions are found by bisection.
 */
#include "charts/midi/game_mode_pass.h"

using Cantrel::NoteData;
using Cantrel::NoteDataType;

namespace {

constexpr int kPair = 100, kSpecial = 127;  // velocities; flicks lie below
constexpr int kHighestFlick = 99;
constexpr int kSupport = 84, kMain = 96;  // the notes of lane 0
constexpr int kTouch = 4;                 // ticks between notes that touch
constexpr int kOverlap = 6;               // ticks by which notes of a chain overlap at least

int Opposite(int lane) {
  return (lane + 2) % 4;
}

float EndOf(const NoteData& note) {
  return note.timeAppear + note.realDuration;
}

// Leaves `realDuration` alone, so EndOf still answers from the note's own length afterwards. The
// speed must not be 0.
void Hold(NoteData& note, float seconds) {
  note.duration = seconds;
  note.durationScaleApplied = seconds / note.speedBegin;
}

// A tile from `note` to that tick and second: held when it is longer than a tile, else tapped.
void Stretch(NoteData& note, int tick, float second, float tickPerTile) {
  note.midiDuration = tick - note.midiTimeOn;
  // Exactly one tile's length still counts as a tap.
  const bool isLong = float(note.midiDuration) > tickPerTile;
  note.type = isLong ? NoteDataType::Multi : NoteDataType::Single;
  Hold(note, isLong ? second - note.timeAppear : 0);
}

}  // namespace

void GameModePass::Run(Cantrel::NoteList& notes) {
  // The places start afresh, but the flags for the tutorials carry over from one run to the next.
  places_.clear();
  places_.reserve(notes.size());
  for (auto& note : notes) places_.push_back({std::move(note), nullptr});
  for (size_t at = 0; at < places_.size(); ++at) {
    // Shape answers the last place it used, so the loop goes on behind a joined run.
    if (!places_[at].removed && !places_[at].placed) at = Shape(at);
  }
  notes.clear();
  for (Place& place : places_) {
    if (place.twin) notes.push_back(std::move(place.twin));
    if (!place.removed) notes.push_back(std::move(place.note));
  }
}

int GameModePass::Tutorial(int seen) const {
  // Slides go before companions and those before big tiles. With slide and big tile met and `seen`
  // 1, the answer is 3.
  if (slideSeen_ && !(seen & 1)) return 1;
  if (companionSeen_ && !(seen & 2)) return 2;
  return bigTileSeen_ && !(seen & 4) ? 3 : 0;
}

bool GameModePass::IsShort(const NoteData& note) const {
  return float(note.midiDuration) <= 0.8f * tickPerTile_;
}

// Answers the last place that it dealt with.
size_t GameModePass::Shape(size_t at) {
  // A run returns here, so it is neither accompanied nor doubled.
  if (BeginsRun(at)) return JoinRun(at);
  NoteData& note = *places_[at].note;
  int end = note.midiTimeOff();
  if (const std::vector<size_t> chain = Chain(at); !chain.empty()) {
    // Taken for the whole chain, so that Accompany looks under the full slide and not just its
    // first hold.
    end = places_[chain.back()].note->midiTimeOff();
    if (!on_.SliderTile) {
      Split(at, chain);
      return at;
    }
    MakeSlide(note, chain);
  }
  if (Accompany(at, end)) Double(places_[at]);
  return at;
}

// ---- Runs

bool GameModePass::BeginsRun(size_t at) const {
  const NoteData& note = *places_[at].note;
  if (!IsShort(note) || at + 1 == places_.size()) return false;
  const NoteData& next = *places_[at + 1].note;
  // A gap and an overlap of up to 4 ticks both count as touching.
  return next.nodeID == note.nodeID && std::abs(next.midiTimeOn - note.midiTimeOff()) <= kTouch;
}

size_t GameModePass::JoinRun(size_t at) {
  NoteData& note = *places_[at].note;
  size_t last = at;
  // After the first two, pitch and length decide and gaps no longer matter.
  if (note.velocity >= kPair) {
    while (last + 1 < places_.size() && places_[last + 1].note->nodeID == note.nodeID &&
           IsShort(*places_[last + 1].note))
      places_[++last].removed = true;
  }
  // Nothing was joined, because the note is too weak or its follower too long. The note goes and
  // the follower gets its own turn, so of a weak run of touching notes the last remains.
  if (last == at) {
    places_[at].removed = true;
    return at;
  }
  const NoteData& end = *places_[last].note;
  note.midiDuration = end.midiTimeOff() - note.midiTimeOn;
  Hold(note, EndOf(end) - note.timeAppear);
  if (note.velocity == kSpecial && on_.BigTile) {
    note.type = NoteDataType::Big_Tile;
    note.laneIndex = 1;
    note.forceLanePos = true;
    // Counts the notes that were joined on: a run of five gives 4.
    note.numberOfTap = int(last - at);
    bigTileSeen_ = true;
  } else {
    note.type = on_.LongDotTile ? NoteDataType::Multi_Sfx : NoteDataType::Multi;
  }
  return last;
}

// ---- Slides

std::vector<size_t> GameModePass::Chain(size_t at) const {
  std::vector<size_t> chain;
  const NoteData& first = *places_[at].note;
  if (first.type != NoteDataType::Multi || (markedSlides_ && first.velocity != kSpecial)) return chain;
  int end = first.midiTimeOff();
  for (size_t next = at + 1; next < places_.size(); ++next) {
    const NoteData& note = *places_[next].note;
    // Measured from the end of the last link, not of the first note. A link that ends at tick 100
    // takes a note at 94 but not one at 95. Later notes begin no earlier, so the search can stop.
    if (end - note.midiTimeOn < kOverlap) break;
    // Passed over without ending the chain; `end` stays where it was.
    if (std::abs(note.nodeID - first.nodeID) > 3 || (markedSlides_ && note.velocity != kSpecial)) continue;
    chain.push_back(next);
    end = note.midiTimeOff();
  }
  return chain;
}

// Each point lasts until the next one begins; the first begins with the slide.
void GameModePass::MakeSlide(NoteData& slide, const std::vector<size_t>& chain) {
  // The chain must not be empty. For a slide from tick 0 with points at 90 to 190 and 180 to 280,
  // the segments are 180 and 100 ticks and add up to the slide's 280.
  slide.segmentLane.emplace();
  slide.segmentMidi.emplace();
  slide.segmentDurationScaled.emplace();
  int tick = slide.midiTimeOn;
  float second = slide.timeAppear;
  for (size_t i = 0; i < chain.size(); ++i) {
    const NoteData& point = *places_[chain[i]].note;
    const NoteData* next = i + 1 < chain.size() ? places_[chain[i + 1]].note.get() : nullptr;
    const int endTick = next ? next->midiTimeOn : point.midiTimeOff();
    const float end = next ? next->timeAppear : EndOf(point);
    slide.segmentLane->push_back(point.laneIndex);
    slide.segmentMidi->push_back(endTick - tick);
    slide.segmentDurationScaled->push_back((end - second) / slide.speedBegin);
    tick = endTick;
    second = end;
    places_[chain[i]].removed = true;
  }
  slide.type = NoteDataType::Slide;
  slide.midiDuration = tick - slide.midiTimeOn;
  Hold(slide, second - slide.timeAppear);
  slide.laneSlider = slide.segmentLane->back();
  slideSeen_ = true;
}

// Without slides their points become tiles of their own, one after the other.
void GameModePass::Split(size_t at, const std::vector<size_t>& chain) {
  // Copied first, because SpreadLanes overwrites lanes while it still needs those of the points.
  std::vector<int> lanes;
  for (const size_t point : chain) lanes.push_back(places_[point].note->laneIndex);
  std::vector<size_t> parts;
  size_t current = at;
  for (size_t i = 0; i + 1 < chain.size(); ++i) {
    const NoteData& point = *places_[chain[i]].note;
    NoteData& tile = *places_[current].note;
    // A point this near the start of the current tile would leave too short a piece, so it is
    // dropped and the tile runs on.
    if (float(point.midiTimeOn - tile.midiTimeOn) < 0.8f * tickPerTile_) {
      places_[chain[i]].removed = true;
      continue;
    }
    Stretch(tile, point.midiTimeOn, point.timeAppear, tickPerTile_);
    parts.push_back(current);
    current = chain[i];
  }
  const NoteData& last = *places_[chain.back()].note;
  NoteData& tile = *places_[current].note;
  parts.push_back(current);
  // The last point stands alone only if it and the piece before it both last a tile. With 48 ticks
  // to a tile, a last point of 50 ticks can stay, while one of 40 is taken into the tile before.
  if (float(last.midiTimeOn - tile.midiTimeOn) >= tickPerTile_ && float(last.midiDuration) >= tickPerTile_) {
    Stretch(tile, last.midiTimeOn, last.timeAppear, tickPerTile_);
    parts.push_back(chain.back());
  } else {
    Stretch(tile, last.midiTimeOff(), EndOf(last), tickPerTile_);
    places_[chain.back()].removed = true;
  }
  SpreadLanes(parts, lanes);
  // Comes after SpreadLanes, which may take a part away. The mark keeps the walk from shaping
  // these tiles again.
  for (const size_t part : parts) places_[part].placed = true;
}

// No tile of a split slide lies in the lane of the one before or of the last one.
void GameModePass::SpreadLanes(std::vector<size_t>& parts, const std::vector<int>& lanes) {
  if (parts.size() < 2) return;
  NoteData& first = *places_[parts.front()].note;
  NoteData& last = *places_[parts.back()].note;
  // The last part may be an earlier tile that took in the last point, so it is given that point's
  // lane.
  last.laneIndex = lanes.back();
  // Two tiles in one lane with none between them become a single hold.
  if (parts.size() == 2 && first.laneIndex == last.laneIndex) {
    first.type = NoteDataType::Multi;
    first.midiDuration = last.midiTimeOff() - first.midiTimeOn;
    Hold(first, first.duration + last.duration);
    places_[parts.back()].removed = true;
    parts.pop_back();
    return;
  }
  int before = first.laneIndex;
  for (size_t i = 1; i + 1 < parts.size(); ++i) {
    int lane = lanes[i - 1];
    const int step = lane < before ? 3 : 1;  // down, or up
    while (lane == before || lane == last.laneIndex) lane = (lane + step) % 4;
    places_[parts[i]].note->laneIndex = before = lane;
  }
}

// ---- Two hands, two fingers

// Answers whether the note may still become a pair.
bool GameModePass::Accompany(size_t at, int end) {
  Place& support = places_[at];
  if (support.note->nodeID < kSupport || support.note->nodeID >= kSupport + 4) return true;
  std::vector<std::pair<Place*, NoteData*>> companions;
  // Begins at the support note's tick, not its place, to catch companions that stand before it on
  // the same tick. Removed places still hold their notes, which the bisection reads.
  const auto from =
      std::lower_bound(places_.begin(), places_.end(), support.note->midiTimeOn,
                       [](const Place& place, int tick) { return place.note->midiTimeOn < tick; });
  for (auto place = from; place != places_.end() && place->note->midiTimeOn < end; ++place) {
    // A twin has no place of its own, hence the null pointer; its lane is forced all the same.
    if (place->twin && place->twin->nodeID >= kMain) companions.emplace_back(nullptr, place->twin.get());
    if (place->note->nodeID >= kMain) companions.emplace_back(&*place, place->note.get());
  }
  if (companions.empty()) return true;
  for (const auto& [place, note] : companions) {
    note->forceLanePos = true;
    if (!on_.CompanionTile) {
      if (place) place->placed = true;
      continue;
    }
    note->inCompanionPhase = true;
    // Below 100 a note can't be doubled, so lowering the velocity keeps companions from becoming
    // pairs. The same goes for the support note below, though the answer is true.
    note->velocity = std::min(note->velocity, kHighestFlick);
  }
  if (!on_.CompanionTile) {
    support.removed = true;
    return false;
  }
  support.note->inCompanionPhase = support.note->forceLanePos = true;
  support.note->velocity = std::min(support.note->velocity, kHighestFlick);
  companionSeen_ = true;
  return true;
}

void GameModePass::Double(Place& place) {
  NoteData& note = *place.note;
  if (note.velocity < kPair || note.velocity >= kSpecial) return;
  if (!on_.Intensity) {
    if (note.type != NoteDataType::Slide) return;
    note.type = NoteDataType::Dual_Multi;
  } else if (note.type == NoteDataType::Single) {
    note.type = NoteDataType::Dual_Single;
  } else if (note.type == NoteDataType::Multi) {
    note.type = NoteDataType::Dual_Multi;
  } else if (note.type == NoteDataType::Slide) {
    note.type = NoteDataType::Dual_Slide;
  }
  // Cloned once the type is set, so that both halves carry it.
  place.twin = note.Clone();
  if (note.type == NoteDataType::Dual_Slide) {
    for (int& lane : *place.twin->segmentLane) lane = Opposite(lane);
    place.twin->laneSlider = place.twin->segmentLane->back();
  }
  place.twin->laneIndex = Opposite(note.laneIndex);
  // Puts the twin among the main notes, where Accompany looks for companions. A note in lane 3
  // gets a twin in lane 1 with node 97.
  place.twin->nodeID = kMain + place.twin->laneIndex;
}
