/*
 * Copies a tree in two passes: first the objects with their components, noting which copy belongs
 * to which original, then the members, once each reference has its counterpart. The copy is built
 * asleep and enters the world in one piece, so its hooks don't meet a half-built tree. A Copier
 * serves for one copy, since entering or taking the root empties it.
 */
#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/object/object.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"

namespace engine {

// Makes copies of trees and puts them into the world.
class Copier {
 public:
  explicit Copier(const SceneObject& original) : root_(SceneObject::MakeAsleep(original.name())) {
    CopyTree(original, *root_);
    // All references can be led into the copy now.
    for (const auto& [from, to] : components_) CopyMembers(*from, *to, copies_);
  }
  SceneObject& root() { return *root_; }
  std::unique_ptr<SceneObject> TakeRoot() { return std::move(root_); }
  // Throws std::out_of_range for a component that CopyTree passed over because it was leaving.
  Component& CopyOf(const Component& original) { return static_cast<Component&>(*copies_.at(&original)); }

  SceneObject& Enter(SceneObject* parent) {
    // Taken before root_ is moved away; the object itself stays where it is in memory.
    SceneObject& copy = *root_;
    World& world = World::Current();
    std::vector<std::unique_ptr<SceneObject>> trees;
    trees.push_back(std::move(root_));
    world.Enter(std::move(trees), world.activeScene(), parent);
    return copy;
  }

 private:
  void CopyTree(const SceneObject& from, SceneObject& to) {
    copies_[&from] = &to;
    to.tag = from.tag;
    to.layer = from.layer;
    // Written straight into the fields: no component is copied yet, so no placer can stand in
    // between.
    to.position_ = from.position_;
    to.rotation_ = from.rotation_;
    to.scale_ = from.scale_;
    to.active_ = from.active_;
    for (const std::unique_ptr<Component>& component : from.components_) {
      if (component->stage_ != LifeStage::Here) continue;
      // The copy is asleep, so adding doesn't run OnCreated, and enabled_ can still be set without
      // a hook.
      Component& copy = to.AddOfType(*component->type_, {});
      copy.enabled_ = component->enabled_;
      copies_[component.get()] = &copy;
      components_.emplace_back(component.get(), &copy);
    }
    for (const SceneObject* child : from.children_) {
      if (child->stage_ == LifeStage::Here) CopyTree(*child, SceneObject::Make(child->name_, &to));
    }
  }

  std::unique_ptr<SceneObject> root_;
  Copies copies_;
  std::vector<std::pair<const Component*, Component*>> components_;
};

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
  return Copier(original).Enter(parent);
}

SceneObject& Instantiate(const SceneObject& original, Vec3 position, SceneObject* parent) {
  Copier copier(original);
  // The position is meant in the world. It is set before entering, so that hooks that run on
  // waking already see it.
  copier.root().SetLocalPosition(parent ? parent->ToLocal(position) : position);
  return copier.Enter(parent);
}

SceneObject& Instantiate(const Template& original, SceneObject* parent) {
  return Instantiate(original.root(), parent);
}

Component& detail::InstantiateWith(const Component& original, SceneObject* parent) {
  Copier copier(original.object());
  // Looked up first, so that a failed lookup throws before anything has entered the world.
  Component& copy = copier.CopyOf(original);
  copier.Enter(parent);
  return copy;
}

std::unique_ptr<SceneObject> detail::CopyAsleep(const SceneObject& original) {
  return Copier(original).TakeRoot();
}

void detail::AddAsleep(std::unique_ptr<SceneObject> child, SceneObject& parent) {
  std::vector<std::unique_ptr<SceneObject>> trees;
  trees.push_back(std::move(child));
  World::Current().Enter(std::move(trees), World::Current().activeScene(), &parent);
}

}  // namespace engine
