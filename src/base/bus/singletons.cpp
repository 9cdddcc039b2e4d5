#include "base/bus/singletons.h"

#include "engine/object/type_name.h"

namespace singletons {
namespace {

// Any thread may add to it, so it is no part of what a run makes on first use.
struct KeptForRun {
  std::mutex lock;
  std::vector<std::shared_ptr<void>> all;
};
KeptForRun& kept() {
  static KeptForRun* const kept = new KeptForRun;
  return *kept;
}

// Lets them go with the run, the newest first.
struct RunEnd {
  ~RunEnd() {
    while (true) {
      std::shared_ptr<void> last;
      const std::lock_guard guard(kept().lock);
      if (kept().all.empty()) return;
      last.swap(kept().all.back());
      kept().all.pop_back();
    }
  }
};
[[maybe_unused]] const bool singletonsRegistered =
    AddStartStep(StartStage::ProgramEntered, [] { PerRun<RunEnd>(); });

}  // namespace

Ref<Component> Find(const Service& service, Making making, bool searchAnyway) {
  if (!IsPlaying()) return {};
  if (service.instance && !searchAnyway) return service.instance;
  for (Component* component : FindAllOfType<Component>()) {
    if (service.isOne(*component)) return service.instance = component;
  }
  const std::string name = TypeName(service.type.id);
  SceneObject& object = SceneObject::Make(making == Making::OfTheRun ? name : "[@" + name + "]");
  if (making != Making::OfTheSceneAt) KeepAcrossScenes(object);
  // Its OnCreated may ask for the instance already.
  object.AddOfType(service.type, [&](Component& made) { service.instance = made; });
  return service.instance;
}

void KeepForRun(std::shared_ptr<void> made) {
  const std::lock_guard guard(kept().lock);
  kept().all.push_back(std::move(made));
}

}  // namespace singletons
