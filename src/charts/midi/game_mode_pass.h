#pragma once

#include "charts/midi/chart.h"

// Turns the taps and holds of a main track into the tiles of the game. Patterns of notes and the codes in
// their velocities say what is meant:
// - short notes of one pitch, the first two touching: one long tile, or a big one to be tapped (127);
// - a hold with others that overlap it in a chain: a slide along their lanes;
// - a note of the support track under others: they are played together;
// - a velocity from 100 to 126: a pair.
// A kind that is switched off becomes plain tiles.
class GameModePass {
 public:
  // `markedSlides`: only notes of velocity 127 begin a slide and belong to one.
  GameModePass(const ChartSwitches& switches, float tickPerTile, bool markedSlides)
      : on_(switches), tickPerTile_(tickPerTile), markedSlides_(markedSlides) {}

  // The notes come in the order of their ticks.
  void Run(Cantrel::NoteList& notes);
  // The tutorial for the first new kind of tile that the player hasn't been shown.
  int Tutorial(int seen) const;

 private:
  // A note of the chart on its way through the pass.
  struct Place {
    std::shared_ptr<Cantrel::NoteData> note;
    std::shared_ptr<Cantrel::NoteData> twin;  // goes before it
    bool removed = false;
    bool placed = false;  // part of another's tile: stays as it is
  };

  bool IsShort(const Cantrel::NoteData& note) const;
  size_t Shape(size_t at);
  bool BeginsRun(size_t at) const;
  size_t JoinRun(size_t at);
  std::vector<size_t> Chain(size_t at) const;
  void MakeSlide(Cantrel::NoteData& slide, const std::vector<size_t>& chain);
  void Split(size_t at, const std::vector<size_t>& chain);
  void SpreadLanes(std::vector<size_t>& parts, const std::vector<int>& lanes);
  bool Accompany(size_t at, int end);
  void Double(Place& place);

  const ChartSwitches& on_;
  const float tickPerTile_;
  const bool markedSlides_;
  std::vector<Place> places_;
  bool slideSeen_ = false, companionSeen_ = false, bigTileSeen_ = false;
};
