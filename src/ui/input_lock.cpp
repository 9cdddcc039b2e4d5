/*
 * Turns the game's input off while at least one locker is left, checking on each change and as a
 * frame step.
 */
#include "ui/input_lock.h"

#include "engine/input/touch.h"

namespace Norq::Runtime::EventSystem {

namespace {
// Nobody tells of a locker that was destroyed.
[[maybe_unused]] const bool watches =
    AddFrameStep(FrameStep::MainQueue, [] { EventSystemController::Instance()->UpdateEventSystemStatus(); });
}  // namespace

void EventSystemController::AddEventSystemLocker(Tracked& locker) {
  // A locker counts once however often it is added, so one removal is enough.
  if (std::find(lockers_.begin(), lockers_.end(), &locker) == lockers_.end()) lockers_.emplace_back(locker);
  UpdateEventSystemStatus();
}

void EventSystemController::RemoveEventSystemLocker(const Tracked& locker) {
  std::erase_if(lockers_, [&](const Ref<Tracked>& one) { return one == &locker; });
  UpdateEventSystemStatus();
}

void EventSystemController::UpdateEventSystemStatus() {
  std::erase_if(lockers_, [](const Ref<Tracked>& locker) { return !locker; });
  // Input is switched only when the state turns, not at each check.
  if (isLocked_ == !lockers_.empty()) return;
  isLocked_ = !lockers_.empty();
  SetInputEnabled(!isLocked_);
}

}  // namespace Norq::Runtime::EventSystem
