#pragma once

#include "game.h"

namespace dovik {

// Makes copies like the engine does, and tells, once the frame is over, that there are new objects.
struct ExtendedGameObject {
  // Who waits for the end of the frame; without one nothing is told.
  static Ref<Component>& Behaviour();
  static Event<>& OnObjectInstantiated();

  // `original` is an object or one of its components; the answer is its copy.
  template <class T>
  static T& Instantiate(const T& original, SceneObject* parent = nullptr, bool keepWorldPosition = false) {
    T& copy = engine::Instantiate(original, keepWorldPosition ? nullptr : parent);
    if (keepWorldPosition && parent) ObjectOf(copy).SetParent(parent);
    Tell();
    return copy;
  }
  template <class T>
  static T& Instantiate(const T& original, Vec3 position, float rotation, SceneObject* parent = nullptr) {
    T& copy = engine::Instantiate(original, parent);
    ObjectOf(copy).SetPosition(position);
    ObjectOf(copy).SetRotation(rotation);
    Tell();
    return copy;
  }

 private:
  static SceneObject& ObjectOf(SceneObject& object) { return object; }
  static SceneObject& ObjectOf(Component& component) { return component.object(); }
  static void Tell();
};

}  // namespace dovik
