#pragma once

#include <array>
#include <vector>

// Learns at which height the player likes to meet the notes. It hears of each press and answers how far the
// notes to come move. Heights are in the view, in units of the field.
class TapOffsetSync {
 public:
  static constexpr int kBands = 4;
  // From each distance on a press counts as off; so many of them are let pass before the notes follow.
  TapOffsetSync(const std::vector<int>& distances, const std::vector<int>& up, const std::vector<int>& down);

  void SetReference(float height) { reference_ = height; }
  float Reference() const { return reference_; }
  // 0: they stay. Else the press is the new reference.
  float Press(float height);

 private:
  using Bands = std::array<int, kBands>;
  int GetIndexSync(float distance) const;  // -1: near enough
  void ProgressSyncLoanxangau(int band);
  static bool IsTolerated(int band, Bands& counted, const Bands& limits);

  Bands listDistanSyncConfig, listlimitTouchFalseUp, listlimitTouchFalseDown;
  Bands listUp{}, listDown{};  // presses let pass, above and below
  int cacheSyncFalseMaxCount = 0;
  float reference_ = 0;
};
