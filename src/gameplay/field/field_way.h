#pragma once

#include <vector>

// How far the field has climbed when the song's sound stands at a given second. Made once for a song: tiles
// are placed by it and the field climbs by it, so that both meet on the line whatever changes the speed on
// the way. A faster loop runs through the same way in less time.
class FieldWay {
 public:
  // One reason for a speed: from each moment on, until the next, the field runs so many times as fast. The
  // first holds before its moment too.
  struct Step {
    double time;    // seconds of the song's sound
    double factor;  // one of 0 counts for nothing: the field never stands still
  };
  using Steps = std::vector<Step>;

  FieldWay() : FieldWay(1, {}) {}
  // `speed` in world units for a second of the song, times the factors of all steps.
  FieldWay(double speed, const std::vector<Steps>& reasons);

  double At(double time) const;
  double SpeedAt(double time) const { return PieceAt(time).speed; }
  double TimeAt(double way) const;

 private:
  struct Piece {
    double time, way, speed;  // from that moment on
  };
  const Piece& PieceAt(double time) const;

  std::vector<Piece> pieces_;  // the first holds before its moment too
};
