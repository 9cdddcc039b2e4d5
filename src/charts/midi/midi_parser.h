#pragma once

#include "charts/midi/chart.h"
#include "charts/midi/tempo_map.h"

// Reads a chart with a main track. Throws ChartFault.
class AMidiParser {
 public:
  explicit AMidiParser(const ChartSource& source);
  virtual ~AMidiParser() = default;

  void ParseDataME(ParsedChart& chart);

 protected:
  // Whether the lane of a note that begins there is the chart's own choice.
  virtual bool KeepsLane(uint32_t tick) const = 0;
  virtual bool MarksItsSlides() const = 0;
  virtual bool HasFlicks() const { return false; }

  const ChartSource& source_;

 private:
  void FindMoods(const MidiEvents& notes, ParsedChart& chart) const;
  SpeedList FindSpeeds(float tickPerTile) const;
  void CutToWindow(Cantrel::NoteList& notes) const;

  TempoMap tempos_;
};

// Of the track "main".
class MidiParserDefault : public AMidiParser {
 public:
  explicit MidiParserDefault(const ChartSource& source);

 protected:
  bool KeepsLane(uint32_t tick) const override;
  bool MarksItsSlides() const override { return false; }

 private:
  std::unordered_set<uint32_t> motif_;  // where its notes begin
};

// Of the track "main2", which has flicks.
class MidiParserMainTrack2 : public AMidiParser {
 public:
  using AMidiParser::AMidiParser;

 protected:
  bool KeepsLane(uint32_t) const override { return true; }
  bool MarksItsSlides() const override { return true; }
  bool HasFlicks() const override { return source_.task.switches.WavyAndFlickNote; }
};
