/*
 * Builds the field's way as straight pieces of constant speed and reads it in both directions,
 * At() from time to way and TimeAt() back.
 */
#include "gameplay/field/field_way.h"

#include <algorithm>

FieldWay::FieldWay(double speed, const std::vector<Steps>& reasons) {
  std::vector<double> moments{0};
  for (const Steps& steps : reasons) {
    for (const Step& step : steps) moments.push_back(step.time);
  }
  std::sort(moments.begin(), moments.end());
  moments.erase(std::unique(moments.begin(), moments.end()), moments.end());
  for (const double moment : moments) {
    double now = speed;
    for (const Steps& steps : reasons) {
      const Step* valid = nullptr;
      for (const Step& step : steps) {
        // Steps must come in order of time, since the last one listed at or before the moment
        // wins.
        if (step.factor > 0 && (!valid || step.time <= moment)) valid = &step;
      }
      if (valid) now *= valid->factor;
    }
    // Read from the pieces so far, so the way never jumps: speed 2 from second 0 and 6 from second
    // 10 give At(12) = 20 + 2 * 6 = 32.
    const double way = pieces_.empty() ? 0 : At(moment);
    if (pieces_.empty() || pieces_.back().speed != now) pieces_.push_back({moment, way, now});
  }
}

const FieldWay::Piece& FieldWay::PieceAt(double time) const {
  const auto next = std::upper_bound(pieces_.begin(), pieces_.end(), time,
                                     [](double t, const Piece& piece) { return t < piece.time; });
  return next == pieces_.begin() ? *next : *(next - 1);
}

double FieldWay::At(double time) const {
  const Piece& piece = PieceAt(time);
  return piece.way + (time - piece.time) * piece.speed;
}

double FieldWay::TimeAt(double way) const {
  // Needs ways that rise with time, hence a positive speed; 32 leads back to 10 + 12 / 6 = 12.
  const auto next = std::upper_bound(pieces_.begin(), pieces_.end(), way,
                                     [](double w, const Piece& piece) { return w < piece.way; });
  const Piece& piece = next == pieces_.begin() ? *next : *(next - 1);
  return piece.time + (way - piece.way) / piece.speed;
}
