#pragma once

#include "engine/object/type_name.h"
#include "game.h"

// Base of a service that lives on an object for the whole run: found in a scene, or made on first use.
template <class T>
class MonoSingleton : public Component {
 public:
  // Empty while the app isn't playing.
  static Ref<T> Instance() {
    if (!IsPlaying()) return {};
    Ref<T>& instance = PerRun<Slot>().instance;
    if (!instance) instance = FindOfType<T>();
    if (!instance) {
      SceneObject& object = SceneObject::Make(TypeName(typeid(T)));
      KeepAcrossScenes(object);
      // OnCreated may ask for the instance already.
      object.Add<T>([&](T& service) { instance = service; });
    }
    return instance;
  }
  static Ref<T> instance() { return Instance(); }

  // The next call of Instance searches and makes anew.
  void OnDestroyed() override {
    if (!IsPlaying()) return;
    Ref<T>& instance = PerRun<Slot>().instance;
    if (!instance || &instance->object() != &object()) return;
    if (instance.Get() != this) Destroy(*instance);
    instance = nullptr;
  }

 private:
  struct Slot {
    Ref<T> instance;
  };
};
