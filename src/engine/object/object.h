#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/math.h"
#include "engine/object/any.h"
#include "engine/object/component.h"

namespace engine {

class Scene;
class World;

enum Hook : uint8_t { kFrame = 1, kLateFrame = 2, kFixedFrame = 4 };

// Places an object in place of its own local position. A component that is one (an interface rectangle)
// takes its object over as it is added.
class Placer {
 public:
  virtual ~Placer() = default;
  virtual Vec3 LocalPosition() const = 0;  // asked at every read
  virtual void SetLocalPosition(Vec3 position) = 0;
  virtual void OnParentChanged() {}
};

// What the engine knows of a component class, described or not.
struct ComponentType {
  const std::type_info& id;
  std::unique_ptr<Component> (*make)();
  uint8_t hooks;  // which frame hooks the class overrides
  bool places;    // it is a Placer
};

template <class T>
const ComponentType& ComponentTypeOf();

// A thing in a scene: a name, a place among its parent's children, a transform, components.
class SceneObject final : public Tracked {
 public:
  // Makes an empty, active object: below `parent`, or at the root of the active scene.
  static SceneObject& Make(std::string_view name, SceneObject* parent = nullptr);
  // Makes the root of a tree that can be built and read but doesn't act: a template, or a scene on its way.
  // It wakes as it enters the world: see World::Enter.
  static std::unique_ptr<SceneObject> MakeAsleep(std::string_view name);
  ~SceneObject() override;

  const std::string& name() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }
  std::string tag;
  int layer = 0;
  std::string Path() const;  // "Home/Panel/Title"
  Scene* scene() const;

  // The tree. A new parent keeps the world position unless told otherwise.
  SceneObject* parent() const { return parent_; }
  void SetParent(SceneObject* parent, bool keepWorldPosition = true);
  std::span<SceneObject* const> children() const { return children_; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);                    // beyond the end: last
  bool IsChildOf(const SceneObject& ancestor) const;  // or the object itself
  SceneObject& Root();

  bool IsActive() const { return active_; }                        // by itself
  bool IsActiveInHierarchy() const { return activeInHierarchy_; }  // with all its parents
  void SetActive(bool active);

  // Transform. The rotation turns about z, in degrees.
  Placer* placer() const { return placer_; }
  Vec3 LocalPosition() const { return placer_ ? placer_->LocalPosition() : position_; }
  float LocalRotation() const { return rotation_; }
  Vec2 LocalScale() const { return scale_; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(float degrees);
  void SetLocalScale(Vec2 scale);
  void SetLocalScale(float scale) { SetLocalScale(Vec2{scale, scale}); }
  Vec3 Position() const;
  float Rotation() const;
  Vec2 Scale() const;  // in the world, as far as it can be told with turned parents
  void SetPosition(Vec3 position);
  void SetRotation(float degrees);
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;  // a scale of 0 gives 0 on that axis

  // Components. Add runs OnCreated before it returns (on an active object); `setup` runs before that.
  template <class T>
  T& Add() {
    return static_cast<T&>(AddOfType(ComponentTypeOf<T>(), nullptr));
  }
  template <class T, class Setup>
  T& Add(Setup&& setup) {
    return static_cast<T&>(AddOfType(ComponentTypeOf<T>(), [&](Component& c) { setup(static_cast<T&>(c)); }));
  }
  Component& AddOfType(const ComponentType& type, const std::function<void(Component&)>& setup);
  // The first component that is a T (a class or an interface), or none.
  template <class T>
  T* Get() const {
    for (const auto& c : components_) {
      if (T* found = As<T>(*c)) return found;
    }
    return nullptr;
  }
  template <class T>
  T& GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
  }
  std::span<const std::unique_ptr<Component>> components() const { return components_; }
  // Here or below, in tree order.
  template <class T>
  T* GetInChildren(bool withInactive = false) const {
    T* found = nullptr;
    Visit(withInactive, [&](const SceneObject& o) { return (found = o.Get<T>()) != nullptr; });
    return found;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool withInactive = false) const {
    std::vector<T*> all;
    Visit(withInactive, [&](const SceneObject& o) {
      for (const auto& c : o.components_) {
        if (T* found = As<T>(*c)) all.push_back(found);
      }
      return false;
    });
    return all;
  }
  // Here or above.
  template <class T>
  T* GetInParents() const {
    for (const SceneObject* o = this; o; o = o->parent_) {
      if (T* found = o->Get<T>()) return found;
    }
    return nullptr;
  }

  // A child by path ("Panel/Title"), or the first below by name; inactive ones too.
  SceneObject* Find(std::string_view path) const;
  SceneObject* FindBelow(std::string_view name) const;

  // Walks this object and those below, parents first, until `visit` answers true.
  bool Visit(bool withInactive, const std::function<bool(const SceneObject&)>& visit) const;

  // Calls a described method by name on every acting component of this tree; a value fits as the
  // method's argument, or none is passed. Answers how many were called.
  int Broadcast(std::string_view method, const Any* argument = nullptr);

 private:
  friend class Component;
  friend class Copier;
  friend class World;
  explicit SceneObject(std::string_view name);

  template <class T>
  static T* As(Component& c) {
    if (c.stage_ != LifeStage::Here) return nullptr;
    if constexpr (std::is_same_v<T, Component>) {
      return &c;
    } else {
      return dynamic_cast<T*>(&c);
    }
  }

  std::string name_;
  Scene* scene_ = nullptr;  // of a root; none for one that is asleep
  SceneObject* parent_ = nullptr;
  std::vector<SceneObject*> children_;
  std::vector<std::unique_ptr<Component>> components_;
  Placer* placer_ = nullptr;
  Vec3 position_;
  Vec2 scale_{1, 1};
  float rotation_ = 0;
  bool active_ = true;
  bool activeInHierarchy_ = false;
  LifeStage stage_ = LifeStage::Here;
};

// Copies a template or a living object with all below it, name included, and puts it under `parent`
// with the original's local place. References inside the tree then point into the copy.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
SceneObject& Instantiate(const SceneObject& original, Vec3 position, SceneObject* parent = nullptr);
// The same for a component's object; answers the copy's component.
template <std::derived_from<Component> T>
T& Instantiate(const T& original, SceneObject* parent = nullptr);

// Takes effect at the end of the frame (after `delay` seconds of game time). Until then references
// hold, but the object is inactive (OnDisabled runs inside this call) and no longer found.
void Destroy(SceneObject& object, float delay = 0);
void Destroy(Component& component, float delay = 0);
void Destroy(const Ref<SceneObject>& object, float delay = 0);  // none and gone are fine
// At once: every Ref is empty when this returns. Code still running in the object stays safe.
void DestroyNow(SceneObject& object);
void DestroyNow(Component& component);

// Keeps a root object, with all below it, when scenes are replaced.
void KeepAcrossScenes(SceneObject& object);

// Searches answer in tree order and leave out what is inactive, unless asked.
SceneObject* FindObject(std::string_view nameOrPath, bool withInactive = false);
SceneObject* FindObjectWithTag(std::string_view tag);
std::vector<SceneObject*> FindObjectsWithTag(std::string_view tag);
std::vector<SceneObject*> RootObjects();
template <class T>
T* FindOfType(bool withInactive = false) {
  for (SceneObject* root : RootObjects()) {
    if (!withInactive && !root->IsActiveInHierarchy()) continue;
    if (T* found = root->GetInChildren<T>(withInactive)) return found;
  }
  return nullptr;
}
template <class T>
std::vector<T*> FindAllOfType(bool withInactive = false) {
  std::vector<T*> all;
  for (SceneObject* root : RootObjects()) {
    if (!withInactive && !root->IsActiveInHierarchy()) continue;
    for (T* found : root->GetAllInChildren<T>(withInactive)) all.push_back(found);
  }
  return all;
}

namespace detail {
Component& InstantiateWith(const Component& original, SceneObject* parent);
// For trees that are still being built: a copy, and a new child.
std::unique_ptr<SceneObject> CopyAsleep(const SceneObject& original);
void AddAsleep(std::unique_ptr<SceneObject> child, SceneObject& parent);

// A hook counts as overridden when T, or a class between T and Component, declares it.
template <class T>
constexpr uint8_t OverriddenHooks() {
  uint8_t hooks = 0;
  using Empty = void (Component::*)();
  if constexpr (requires { &T::OnFrame; }) {
    if (!std::is_same_v<decltype(&T::OnFrame), Empty>) hooks |= kFrame;
  } else {
    hooks |= kFrame;
  }
  if constexpr (requires { &T::OnLateFrame; }) {
    if (!std::is_same_v<decltype(&T::OnLateFrame), Empty>) hooks |= kLateFrame;
  } else {
    hooks |= kLateFrame;
  }
  if constexpr (requires { &T::OnFixedFrame; }) {
    if (!std::is_same_v<decltype(&T::OnFixedFrame), Empty>) hooks |= kFixedFrame;
  } else {
    hooks |= kFixedFrame;
  }
  return hooks;
}
}  // namespace detail

template <std::derived_from<Component> T>
T& Instantiate(const T& original, SceneObject* parent) {
  return static_cast<T&>(detail::InstantiateWith(original, parent));
}

template <class T>
const ComponentType& ComponentTypeOf() {
  static const ComponentType type{typeid(T),
                                  []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
                                  detail::OverriddenHooks<T>(), std::is_base_of_v<Placer, T>};
  return type;
}

}  // namespace engine
