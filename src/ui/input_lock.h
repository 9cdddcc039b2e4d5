#pragma once

#include "base/bus/singletons.h"

namespace Norq::Runtime::EventSystem {

// Keeps all touches away from the game for as long as anybody locks it. A locker that is destroyed no longer
// does.
class EventSystemController : public Cantrel::Singleton<EventSystemController> {
 public:
  void AddEventSystemLocker(Tracked& locker);
  void RemoveEventSystemLocker(const Tracked& locker);
  void UpdateEventSystemStatus();

 private:
  std::vector<Ref<Tracked>> lockers_;
  bool isLocked_ = false;
};

}  // namespace Norq::Runtime::EventSystem

using Norq::Runtime::EventSystem::EventSystemController;
