/*
 * Drives the frame pacing with clocks that move only when told, so its choices can be checked to
 * the millisecond. Lead runs one frame on a MadeDisplay and returns the time from its beginning to
 * its picture; the last test feeds a FramePace by hand instead.
 */
#include "engine/app/made_display.h"

namespace {
// How long before its picture is shown a frame begins, in milliseconds.
int Lead(MadeDisplay& display, double takes = 0.002, bool asksForLate = true) {
  const double begun = display.Frame(takes, asksForLate);
  // After Frame, the display's clock stands at the refresh that showed the picture. A whole
  // refresh of 16.67 ms rounds to 17.
  return int(std::lround((display.now - begun) * 1000));
}
}  // namespace

TEST(FramePace, BeginsAsLateAsTheLastFramesAllow) {
  MadeDisplay display;
  for (int frame = 0; frame < 60; ++frame) EXPECT_EQ(Lead(display), 17) << "it knows too little yet";
  EXPECT_EQ(Lead(display), 7);
  // This frame still begins 7 ms ahead, which is enough for its 6 ms. Only the next one begins
  // earlier, at 11 ms.
  EXPECT_EQ(Lead(display, 0.006), 7);  // within the margin
  EXPECT_EQ(Lead(display), 11);
  EXPECT_EQ(Lead(display, 0.002, false), 17);
  // Sixty short frames are enough for the 6 ms one to be forgotten.
  for (int frame = 0; frame < 60; ++frame) display.Frame(0.002);
  EXPECT_EQ(Lead(display), 7);
  EXPECT_EQ(display.missed, 0);
}

TEST(FramePace, TakesALongerBreakAfterEachLatePicture) {
  MadeDisplay display;
  for (int frame = 0; frame < 70; ++frame) display.Frame(0.002);
  for (const double seconds : {1, 2, 4}) {
    // With a lead of 7 ms, 9 ms of work misses its refresh.
    display.Frame(0.009);
    const double late = display.now;
    // Runs frames until one begins late again; the time since the missed refresh is the length of
    // the break.
    while (Lead(display) > 16) {
    }
    EXPECT_NEAR(display.now - late, seconds, 0.03);
  }
  EXPECT_EQ(display.missed, 3);
}

TEST(FramePace, WaitsForNoDisplayThatDoesNot) {
  engine::FramePace pace;
  double now = 0;
  int waits = 0;
  for (int frame = 0; frame < 1000; ++frame) {
    pace.BeginLate();
    waits += pace.NextFrame() > now;
    now = std::max(now, pace.NextFrame());
    pace.FrameBegun(now);
    // The clock moves on within the argument, so the picture is shown at the very moment it is
    // drawn.
    pace.PictureDrawn(now += 0.002);
    pace.PictureShown(now, 1.0 / 60);  // at once
  }
  EXPECT_LE(waits, 2);
}
