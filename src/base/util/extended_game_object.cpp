/*
 * Starts one routine per copy on the shared Behaviour, so three copies made in a frame raise the
 * event three times when that frame ends.
 */
#include "base/util/extended_game_object.h"

namespace dovik {
namespace {

struct Notice {
  Ref<Component> behaviour;
  Event<> instantiated;
};

Routine TellAtEndOfFrame() {
  co_await EndOfFrame();
  ExtendedGameObject::OnObjectInstantiated()();
}

}  // namespace

Ref<Component>& ExtendedGameObject::Behaviour() {
  return PerRun<Notice>().behaviour;
}
Event<>& ExtendedGameObject::OnObjectInstantiated() {
  return PerRun<Notice>().instantiated;
}

void ExtendedGameObject::Tell() {
  if (Behaviour()) Behaviour()->StartRoutine(TellAtEndOfFrame());
}

}  // namespace dovik
