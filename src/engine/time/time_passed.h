#pragma once

namespace engine {

// Real time with the time that the device slept, for whatever goes by dates. Frames and sound leave that out.
double TimePassed();
// How long no frame came when the game was last away: hidden, held by the system, or asleep with the device.
double TimeAway();

namespace detail {
// For a test's app: no other sleep counts from the first time on.
void LetDeviceSleep(double seconds);
}  // namespace detail

}  // namespace engine
