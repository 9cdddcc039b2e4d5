/*
 * Turns written notes into tiles and finds a lane for each of them. AddTiles appends the tiles for
 * one list of notes to song.tiles. FinishTiles then works on the whole list, so it belongs after
 * the last AddTiles: it sorts, splits the tiles into a support and a melody hand, fits their
 * lengths and draws the lanes. The hands hold pointers into song.tiles, which mustn't grow or be
 * sorted while they are in use. Faults go to Complaints, and the tile stays in the song all the
 * same.
 */
#include "kit/songs/tiles.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace songs {
namespace {

constexpr int kLanes = 4;
constexpr double kTapLength = 0.5;    // tiles
constexpr double kLiftLength = 0.35;  // between the end of a hold and the next tile, where there is room

bool Has(const Written& note, char mark) {
  return note.marks.find(mark) != std::string::npos;
}

int FlickOf(const Written& note) {
  return Has(note, 'v') ? 96 : Has(note, '<') ? 97 : Has(note, '^') ? 98 : Has(note, '>') ? 99 : 0;
}

// The cost of following the melody from one note to the next on these lanes.
double StepCost(int fromPitch, int toPitch, int from, int to) {
  int rise = toPitch - fromPitch, step = to - from;
  if (rise == 0) return step == 0 ? 0.5 : 0.3 * std::abs(step);
  double wanted = std::copysign(std::clamp(std::abs(rise) / 3.0, 1.0, 3.0), rise);
  return std::abs(step - wanted) + (step * rise < 0 ? 1.5 : 0);
}

// Lays a slide's points beside each other, from the lane where it starts. Each slide of a pair stays in its
// half.
void DrawPath(Tile& tile) {
  int lane = tile.lane, pitch = tile.pitch;
  for (Tile::Point& point : tile.path) {
    int step = point.pitch >= pitch ? 1 : -1;
    if (std::abs(point.pitch - pitch) > 7) step *= 2;
    // At the edge the path turns back by one lane: from lane 3, a rise of 12 wants lane 5 and gets
    // lane 2.
    if (lane + step < 0 || lane + step >= kLanes) step = step > 0 ? -1 : 1;
    // This overrides the steps above: a path swings between lanes 0 and 1, or between 2 and 3, so
    // the twin two lanes away never meets it.
    if (tile.pair) step = lane % 2 ? -1 : 1;
    point.lane = lane += step;
    pitch = point.pitch;
  }
}

// Works on a copy of the tile, so lanes can be tried out without touching the song.
int EndLane(Tile tile, int lane) {
  tile.lane = lane;
  DrawPath(tile);
  return tile.path.empty() ? lane : tile.path.back().lane;
}

// Finds the cheapest way through all tiles of one hand. A supporting one stays at a side, mostly at
// `outside`.
void DrawLanes(const Song& song, std::vector<Tile*>& hand, const std::vector<Tile*>& other, int outside = 0) {
  // Added to a cost rather than ruling a lane out, so that some way is still found when every lane
  // is forbidden.
  constexpr double kNever = 1e6;
  struct Step {
    std::array<double, kLanes> cost;
    std::array<int, kLanes> from;
  };
  std::vector<Step> steps(hand.size());
  int low = 127, high = 0;
  for (const Tile* tile : hand) low = std::min(low, tile->pitch), high = std::max(high, tile->pitch);
  for (size_t i = 0; i < hand.size(); ++i) {
    const Tile& tile = *hand[i];
    // The hand's range of pitches is spread over the lanes: between 60 and 72, a pitch of 64 has
    // its middle at lane 1. Where all pitches are equal it lies between lanes 1 and 2.
    double middle = high > low ? double(tile.pitch - low) / (high - low) * (kLanes - 1) : 1.5;
    for (int lane = 0; lane < kLanes; ++lane) {
      double cost = 0.35 * std::abs(lane - middle);
      // Replaces the cost by pitch: the outside lane is free, the opposite edge costs 2 and the
      // inner lanes are forbidden.
      if (tile.support) cost = lane == outside ? 0 : lane == kLanes - 1 - outside ? 2 : kNever;
      if (!(tile.lanes >> lane & 1)) cost += kNever;
      // A big tile lies across lanes 1 and 2, wherever its notes are written.
      if (tile.kind == TileKind::Big && lane != 1) cost += kNever;
      auto taken = [&](int by) { return by == lane || (tile.pair && by == (lane + 2) % kLanes); };
      for (const Tile* beside : other) {
        // A tile of the other hand still counts for half a tile after its end, so its lane isn't
        // reused at once.
        const bool isTogether =
            beside->on <= std::max(tile.on + 6, tile.off) && beside->off + song.tileTicks / 2 > tile.on;
        if (isTogether && taken(beside->lane)) cost += kNever;
      }
      steps[i].cost[lane] = i == 0 ? cost : 1e9;
      steps[i].from[lane] = 0;
      if (i == 0) continue;
      const Tile& before = *hand[i - 1];
      double pause = double(tile.on - before.on) / song.tileTicks;
      bool after = before.kind == TileKind::Run || before.kind == TileKind::Big;
      for (int from = 0; from < kLanes; ++from) {
        // A slide leaves the finger on the lane of its last point, so the step is measured from
        // there and from that point's pitch.
        int end = EndLane(before, from);
        double step = steps[i - 1].cost[from] + cost;
        int last = before.path.empty() ? before.pitch : before.path.back().pitch;
        step += StepCost(last, tile.pitch, end, lane);
        bool same = end == lane || (before.pair && (end + 2) % kLanes == lane) ||
                    (tile.pair && (lane + 2) % kLanes == end) || (before.kind == TileKind::Big && lane == 2);
        // Using a lane again is forbidden after a run or a big tile. It costs 60 when the tiles
        // follow closely or the one before is long, which outweighs the costs by pitch of a single
        // step (at most 7.5), and otherwise only 3.
        if (same && !tile.support)
          step += after ? kNever : pause < 2.2 || before.off > before.on + song.tileTicks ? 60 : 3;
        if (step < steps[i].cost[lane]) steps[i].cost[lane] = step, steps[i].from[lane] = from;
      }
    }
  }
  if (hand.empty()) return;
  auto& last = steps.back().cost;
  int lane = int(std::min_element(last.begin(), last.end()) - last.begin());
  // Follows `from` back from the cheapest end. The path is drawn again here because the search
  // only drew it on copies.
  for (size_t i = hand.size(); i-- > 0;) {
    hand[i]->lane = lane;
    DrawPath(*hand[i]);
    lane = steps[i].from[lane];
  }
}

// Ends each tile before the next one of its hand begins, and lets a hold that has become too short be a tap.
void FitLengths(const Song& song, std::vector<Tile*>& hand, Complaints& complaints) {
  uint32_t tap = uint32_t(song.tileTicks * kTapLength), lift = uint32_t(song.tileTicks * kLiftLength);
  for (size_t i = 0; i < hand.size(); ++i) {
    Tile& tile = *hand[i];
    uint32_t next = i + 1 < hand.size() ? hand[i + 1]->on : UINT32_MAX;
    if (next <= tile.on + 8) {
      complaints.Add(tile.line, "two tiles of one hand begin together");
      continue;
    }
    if (tile.kind == TileKind::Hold || tile.kind == TileKind::Companion) {
      uint32_t free = next - lift;
      bool marked = tile.covered || tile.kind == TileKind::Companion;
      // Leaves the lift free, but gives some of it up to keep a hold longer than a tile. With 100
      // ticks a tile and a hold from 0, a next tile at 300 ends it at 265. One at 120 ends it at
      // 108, still a hold; one at 110 ends it at 102, which makes it a tap.
      if (tile.off > free) tile.off = std::max(free, std::min(next - 8, tile.on + song.tileTicks + 8));
      if (tile.off <= tile.on + song.tileTicks + 4) {
        if (marked) complaints.Add(tile.line, "this note is too short for its mark: a tile is longer");
        tile.kind = TileKind::Tap;
      }
    }
    if (tile.kind == TileKind::Tap) {
      tile.off = tile.on + std::min(tap, (next - tile.on) * 3 / 4);
    } else if (tile.off + 8 > next) {
      tile.off = next - 8;
    }
    // Keeps the last point of a slide from lying after the shortened end.
    if (!tile.path.empty() && tile.path.back().tick > tile.off) tile.path.back().tick = tile.off;
  }
}

}  // namespace

void AddTiles(Song& song, const std::vector<Written>& notes, const TileRules& rules, Complaints& complaints) {
  bool old = song.chart == ChartKind::Old;
  for (size_t i = 0; i < notes.size(); ++i) {
    const Written& note = notes[i];
    // Any mark makes a tile of a note off the grid, except "x", which drops it.
    if (Has(note, 'x') || (note.marks.empty() && !rules.onGrid(note.at))) continue;
    Tile tile;
    tile.line = note.line;
    tile.on = rules.tickOf(note.at);
    tile.off = rules.tickOf(note.at + note.length);
    // A chord becomes one tile at its highest pitch; `pitches` mustn't be empty.
    tile.pitch = *std::max_element(note.pitches.begin(), note.pitches.end());
    tile.pair = Has(note, '=');
    tile.flick = FlickOf(note);
    tile.support = rules.support;
    tile.motif = rules.motif;
    tile.lanes = rules.lanes;
    bool plain = tile.flick == 0 && !Has(note, '!');
    // The small margin lets a length that rounding left just under the limit still be held.
    if (plain && (note.length >= rules.holds - 1e-6 || Has(note, '_'))) tile.kind = TileKind::Hold;
    if (Has(note, '~')) {
      tile.kind = TileKind::Slide;
      while (i + 1 < notes.size()) {
        // Moves the outer loop's index too, so the notes of a slide don't become tiles of their
        // own. Of three notes marked "~", "~" and nothing, the first is the tile, the others are
        // its points, and it ends where the third begins.
        const Written& next = notes[++i];
        if (Has(next, 'x')) continue;  // passed on the way
        int pitch = *std::max_element(next.pitches.begin(), next.pitches.end());
        tile.path.push_back({rules.tickOf(next.at), pitch, 0});
        tile.off = tile.path.back().tick;
        if (!Has(next, '~')) break;
      }
      if (tile.path.empty()) complaints.Add(note.line, "this slide leads nowhere");
    } else if (Has(note, '@') || Has(note, '&')) {
      tile.kind = Has(note, '@') ? TileKind::Big : old ? TileKind::Hold : TileKind::Run;
      tile.covered = Has(note, '&');
      tile.off = rules.tickOf(note.at + (note.covered > 0 ? note.covered : note.length));
      for (double inside : note.inside) tile.inside.push_back(rules.tickOf(inside));
    } else if (Has(note, '$')) {
      tile.kind = TileKind::Companion;
    }

    const char* fault = nullptr;
    if (old && (tile.kind == TileKind::Slide || tile.kind == TileKind::Big || tile.flick)) {
      fault = "an old chart has no slides, flicks and big tiles";
    } else if (!old && tile.kind == TileKind::Companion) {
      fault = "companion tiles are for old charts; others have a support part";
    } else if (tile.flick && song.chart != ChartKind::Main2) {
      fault = "flicks are for main2 charts";
    } else if (tile.pair && (tile.kind == TileKind::Run || tile.kind == TileKind::Big ||
                             tile.kind == TileKind::Companion)) {
      fault = "this tile can't be a pair";
    } else if (tile.pair && tile.kind == TileKind::Slide && song.chart == ChartKind::Main2) {
      fault = "slides for two fingers are for main charts";
    }
    // Comes last and replaces a fault found above, so a tile gets at most one of these messages.
    if (tile.flick && tile.pair) fault = "two fingers aren't flicked at once";
    if (fault) complaints.Add(note.line, fault);
    song.tiles.push_back(std::move(tile));
  }
}

void FinishTiles(Song& song, Complaints& complaints) {
  std::stable_sort(song.tiles.begin(), song.tiles.end(), [](auto& a, auto& b) { return a.on < b.on; });
  std::vector<Tile*> melody, support;
  for (Tile& tile : song.tiles) (tile.support ? support : melody).push_back(&tile);
  // Lengths come before lanes, because DrawLanes judges by `off` which tiles sound together.
  FitLengths(song, support, complaints);
  FitLengths(song, melody, complaints);
  // Who sings above the other hand is on its right, as on the keys.
  const auto pitchOf = [](const std::vector<Tile*>& hand) {
    double sum = 0;
    for (const Tile* tile : hand) sum += tile->pitch;
    return hand.empty() ? 0 : sum / double(hand.size());
  };
  // The support is drawn first, with nothing to avoid; the melody then keeps off its lanes.
  DrawLanes(song, support, {}, pitchOf(support) > pitchOf(melody) ? kLanes - 1 : 0);
  DrawLanes(song, melody, support);
}

}  // namespace songs
