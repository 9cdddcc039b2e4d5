#pragma once

#include <functional>

#include "engine/object/object.h"
#include "engine/time/routine.h"

// A panel over the field that can be closed only when it has been seen for a while.
template <class Panel>
class ClosableCard : public Panel {
 protected:
  // Then `prompt`, if any, says that it can be closed.
  void Open(std::function<void()> closed, double seconds, const Ref<SceneObject>& prompt) {
    cbAfterClose = std::move(closed);
    okToClose = false;
    this->StopRoutine(autoCloseCor);
    autoCloseCor = this->StartRoutine(CanCloseAfter(seconds, prompt));
  }
  // Once it can be, `hide` takes it away before those who wait for it are told.
  template <class Hide>
  void Close(const Hide& hide) {
    if (!std::exchange(okToClose, false)) return;
    hide();
    if (const auto closed = std::exchange(cbAfterClose, {})) closed();
  }

 private:
  Routine CanCloseAfter(double seconds, Ref<SceneObject> prompt) {
    co_await Seconds(seconds);
    okToClose = true;
    if (prompt) prompt->SetActive(true);
  }

  RoutineHandle autoCloseCor;
  std::function<void()> cbAfterClose;
  bool okToClose = false;
};
