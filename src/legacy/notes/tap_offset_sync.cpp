/*
 * Sorts each press by its distance from the reference into bands, lets a limited number pass in
 * each direction, and moves the reference to the press when the limit of its band is used up.
 */
#include "legacy/notes/tap_offset_sync.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace {

constexpr int kFarthest = TapOffsetSync::kBands - 1;

std::array<int, TapOffsetSync::kBands> ReadBands(const std::vector<int>& values, int missing) {
  std::array<int, TapOffsetSync::kBands> bands;
  bands.fill(missing);
  std::copy_n(values.begin(), std::min(values.size(), bands.size()), bands.begin());
  return bands;
}

}  // namespace

TapOffsetSync::TapOffsetSync(const std::vector<int>& distances, const std::vector<int>& up,
                             const std::vector<int>& down)
    : listDistanSyncConfig(ReadBands(distances, INT_MAX)),
      listlimitTouchFalseUp(ReadBands(up, 0)),
      listlimitTouchFalseDown(ReadBands(down, 0)) {}

// The distances have to rise: with 50, 100, 200 and 400 a press 120 away gives band 1, and one 30
// away gives -1.
int TapOffsetSync::GetIndexSync(float distance) const {
  int band = kFarthest;
  while (band >= 0 && distance < float(listDistanSyncConfig[size_t(band)])) --band;
  return band;
}

// Who taps far off twice in a row taps anywhere: the farthest band then lets one pass.
void TapOffsetSync::ProgressSyncLoanxangau(int band) {
  int& far = cacheSyncFalseMaxCount;
  // Far presses count up; a nearer one brings the count to 2 at most, then 1, then 0. At 1 the
  // limits stay as they are, so after two far presses a single near one does not undo the
  // allowance.
  far = band == kFarthest ? far + 1 : std::max(std::min(far, 3) - 1, 0);
  int &up = listlimitTouchFalseUp[kFarthest], &down = listlimitTouchFalseDown[kFarthest];
  if (up > 1 || far == 1) return;
  up = down = far == 0 ? 0 : 1;
}

bool TapOffsetSync::IsTolerated(int band, Bands& counted, const Bands& limits) {
  const bool isTolerated = counted[size_t(band)] < limits[size_t(band)];
  if (!isTolerated) counted = {};
  // A press also uses up the nearer bands. With limits 3, 2, 1 and 0, two presses in band 1 pass,
  // and a third clears the counts and moves the notes.
  for (int i = 0; isTolerated && i <= band; ++i) ++counted[size_t(i)];
  return isTolerated;
}

float TapOffsetSync::Press(float height) {
  const float above = height - reference_;
  const int band = GetIndexSync(std::abs(above));
  ProgressSyncLoanxangau(band);
  const bool isAbove = above > 0;
  if (band < 0 || isAbove) listDown = {};
  if (band < 0 || !isAbove) listUp = {};
  if (band < 0) return 0;
  if (isAbove ? IsTolerated(band, listUp, listlimitTouchFalseUp)
              : IsTolerated(band, listDown, listlimitTouchFalseDown))
    return 0;
  reference_ = height;
  return above;
}
