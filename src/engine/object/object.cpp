/*
 * Links objects into a tree, works out their places in the world and searches among them. An
 * object stores local values, or leaves its position to a placer; world values are computed
 * through the parents at every read and turned back into local ones at every write. Whatever
 * wakes, rests or ends something goes on to World, which also hands out the sibling list to edit.
 * Objects on their way out can still be linked, so the searches check the stage and skip them with
 * their branches.
 */
#include "engine/object/object.h"

#include <numbers>

#include "engine/app/log.h"
#include "engine/data/describe.h"
#include "engine/scene/world.h"

namespace engine {

// --- Making and naming ---

SceneObject::SceneObject(std::string_view name) : name_(name) {}

// An object owns its children through plain pointers. References are emptied first, so they
// already read as none while the children, and after them this object's components, are destroyed.
SceneObject::~SceneObject() {
  EmptyRefs();
  for (SceneObject* child : children_) delete child;
}

std::unique_ptr<SceneObject> SceneObject::MakeAsleep(std::string_view name) {
  return std::unique_ptr<SceneObject>(new SceneObject(name));
}

SceneObject& SceneObject::Make(std::string_view name, SceneObject* parent) {
  std::unique_ptr<SceneObject> made = MakeAsleep(name);
  SceneObject& object = *made;
  World& world = World::Current();
  std::vector<std::unique_ptr<SceneObject>> trees;
  trees.push_back(std::move(made));
  world.Enter(std::move(trees), world.activeScene(), parent);
  return object;
}

std::string SceneObject::Path() const {
  return parent_ ? parent_->Path() + "/" + name_ : name_;
}

Scene* SceneObject::scene() const {
  const SceneObject* root = this;
  while (root->parent_) root = root->parent_;
  // Only a root carries its scene, which is why the way leads up first.
  return root->scene_;
}

// --- The tree ---

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPosition) {
  if (parent == parent_ || stage_ == LifeStage::Gone) return;
  if (parent && parent->stage_ == LifeStage::Gone) throw DeadReference(typeid(SceneObject).name());
  // IsChildOf also holds for the object itself, so this refuses a loop of one as well. The checks
  // stand before any change: a throw leaves the tree as it was.
  if (parent && parent->IsChildOf(*this)) throw std::logic_error(Path() + " can't stand below itself");
  const Vec3 position = Position();
  const float rotation = Rotation();
  const Vec2 scale = Scale();

  // Read while the old parent is still linked: an object that becomes a root stays in the scene of
  // its former root.
  Scene* const scene = this->scene();
  // Siblings is asked twice, for the list to leave and, once parent_ and scene_ are changed, for
  // the list to join.
  if (std::vector<SceneObject*>* siblings = World::Siblings(*this)) std::erase(*siblings, this);
  parent_ = parent;
  scene_ = parent ? nullptr : scene;
  if (std::vector<SceneObject*>* siblings = World::Siblings(*this)) siblings->push_back(this);

  if (keepWorldPosition) {
    SetPosition(position);
    SetRotation(rotation);
    // A world scale of 6 below a parent of 2 becomes a local 3. Where the parent's scale is 0 no
    // local value could do it, so the old one stays.
    const Vec2 above = parent ? parent->Scale() : Vec2{1, 1};
    SetLocalScale({above.x != 0 ? scale.x / above.x : scale_.x, above.y != 0 ? scale.y / above.y : scale_.y});
  }
  if (placer_) placer_->OnParentChanged();
  SceneObject* const top = this;
  World::Current().UpdateActivity({&top, 1});
}

int SceneObject::SiblingIndex() const {
  const std::vector<SceneObject*>* siblings = World::Siblings(*this);
  return siblings ? int(std::find(siblings->begin(), siblings->end(), this) - siblings->begin()) : 0;
}

void SceneObject::SetSiblingIndex(int index) {
  std::vector<SceneObject*>* siblings = World::Siblings(*this);
  if (!siblings || stage_ == LifeStage::Gone) return;
  // The index counts without the object itself: moving A to 1 in A, B, C first leaves B, C and
  // then gives B, A, C.
  siblings->erase(siblings->begin() + SiblingIndex());
  siblings->insert(siblings->begin() + std::clamp(index, 0, int(siblings->size())), this);
}

bool SceneObject::IsChildOf(const SceneObject& ancestor) const {
  const SceneObject* object = this;
  while (object && object != &ancestor) object = object->parent_;
  return object != nullptr;
}

SceneObject& SceneObject::Root() {
  return parent_ ? parent_->Root() : *this;
}

void SceneObject::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  SceneObject* const top = this;
  World::Current().UpdateActivity({&top, 1});
}

// --- The transform ---

namespace {
// Turns (1, 0) by 90 degrees into (0, 1). Zero degrees returns the vector exactly, without
// rounding.
Vec2 Turn(Vec2 v, float degrees) {
  if (degrees == 0) return v;
  const float angle = degrees * (std::numbers::pi_v<float> / 180);
  const float c = std::cos(angle), s = std::sin(angle);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}
// One negative axis mirrors; two make a half turn, so (-1, -1) answers 1.
float Mirrored(Vec2 scale) {
  return scale.x * scale.y < 0 ? -1.0f : 1.0f;
}
}  // namespace

void SceneObject::SetLocalPosition(Vec3 position) {
  if (placer_) {
    // The placer keeps the position then, and position_ is left as it was.
    placer_->SetLocalPosition(position);
  } else {
    position_ = position;
  }
}
void SceneObject::SetLocalRotation(float degrees) {
  rotation_ = degrees;
}
void SceneObject::SetLocalScale(Vec2 scale) {
  scale_ = scale;
}

Vec3 SceneObject::ToWorld(Vec3 local) const {
  // Scales, turns, then shifts at each level up to the root; z is only shifted. With scale 2,
  // rotation 90 and origin (5, 0), the local point (1, 0) lands at (5, 2).
  for (const SceneObject* object = this; object; object = object->parent_) {
    const Vec3 origin = object->LocalPosition();
    local = Vec3(Turn(local.XY() * object->scale_, object->rotation_), local.z) + origin;
  }
  return local;
}

Vec3 SceneObject::ToLocal(Vec3 world) const {
  // The recursion begins at the root and undoes ToWorld's steps in reverse: (5, 2) less the origin
  // (5, 0) is (0, 2), turned back (2, 0), divided by 2 gives (1, 0).
  if (parent_) world = parent_->ToLocal(world);
  const Vec3 place = world - LocalPosition();
  const Vec2 turned = Turn(place.XY(), -rotation_);
  return {scale_.x != 0 ? turned.x / scale_.x : 0, scale_.y != 0 ? turned.y / scale_.y : 0, place.z};
}

Vec3 SceneObject::Position() const {
  return parent_ ? parent_->ToWorld(LocalPosition()) : LocalPosition();
}
void SceneObject::SetPosition(Vec3 position) {
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

// A mirrored parent turns its children the other way.
float SceneObject::Rotation() const {
  // Below a mirrored parent at 30 degrees, a local 10 gives 20 in the world.
  return parent_ ? parent_->Rotation() + Mirrored(parent_->Scale()) * rotation_ : rotation_;
}
void SceneObject::SetRotation(float degrees) {
  // Undoes Rotation: (20 - 30) * -1 is 10 again. The sign is its own inverse, so multiplying does
  // for dividing.
  SetLocalRotation(parent_ ? (degrees - parent_->Rotation()) * Mirrored(parent_->Scale()) : degrees);
}
Vec2 SceneObject::Scale() const {
  return parent_ ? parent_->Scale() * scale_ : scale_;
}

// --- Components ---

Component& SceneObject::AddOfType(const ComponentType& type, const std::function<void(Component&)>& setup) {
  Component& component = *components_.emplace_back(type.make());
  component.object_ = this;
  component.type_ = &type;
  // From now on the object's position is read from and written to this component.
  if (type.places) placer_ = dynamic_cast<Placer*>(&component);
  if (setup) setup(component);
  // OnCreated comes before OnEnabled. On an inactive object both wait until World wakes it.
  if (activeInHierarchy_) {
    World& world = World::Current();
    world.Create(component);
    world.UpdateActing(component);
  }
  return component;
}

// --- Searches ---

SceneObject* SceneObject::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  for (SceneObject* child : children_) {
    if (child->stage_ != LifeStage::Here || child->name_ != path.substr(0, slash)) continue;
    if (slash == path.npos) return child;
    // A child of the right name without the rest of the path doesn't end the search: of two
    // Panels, the one that holds the Title is followed.
    if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view name) const {
  for (SceneObject* child : children_) {
    if (child->stage_ != LifeStage::Here) continue;
    // Goes depth first, so a match deep below the first child comes before the second child
    // itself.
    if (child->name_ == name) return child;
    if (SceneObject* found = child->FindBelow(name)) return found;
  }
  return nullptr;
}

bool SceneObject::Visit(bool withInactive, const std::function<bool(const SceneObject&)>& visit) const {
  // An inactive object closes its whole branch. True means that the visitor stopped the walk, and
  // it passes up through all levels.
  if (!withInactive && !activeInHierarchy_) return false;
  if (visit(*this)) return true;
  for (const SceneObject* child : children_) {
    if (child->stage_ == LifeStage::Here && child->Visit(withInactive, visit)) return true;
  }
  return false;
}

int SceneObject::Broadcast(std::string_view method, const Any* argument) {
  // A called method may destroy components or change the tree, so the list is gathered first, as
  // Refs, and each is checked again just before its call.
  std::vector<Ref<Component>> all;
  for (Component* component : GetAllInChildren<Component>()) all.emplace_back(component);
  int called = 0;
  for (const Ref<Component>& component : all) {
    if (!component || !component->IsActing()) continue;
    try {
      called += CallMethod(*component, method, argument);
    } catch (...) {
      // A method that threw was still called, so it counts, and the others get their turn.
      ++called;
      LogCurrentException(component->Path() + "." + std::string(method));
    }
  }
  return called;
}

std::vector<SceneObject*> RootObjects() {
  std::vector<SceneObject*> roots = World::Current().Roots();
  std::erase_if(roots, [](const SceneObject* root) { return World::IsLeaving(*root); });
  return roots;
}

namespace {
std::vector<SceneObject*> Search(bool withInactive, bool all,
                                 const std::function<SceneObject*(SceneObject&)>& match) {
  std::vector<SceneObject*> found;
  for (const SceneObject* root : RootObjects()) {
    const bool done = root->Visit(withInactive, [&](const SceneObject& object) {
      SceneObject* const matched = match(const_cast<SceneObject&>(object));
      // A match can lie deeper than the visited object, as with a path, so its own activity is
      // checked too.
      if (matched && (withInactive || matched->IsActiveInHierarchy())) found.push_back(matched);
      return !all && !found.empty();
    });
    if (done) break;
  }
  return found;
}
}  // namespace

SceneObject* FindObject(std::string_view nameOrPath, bool withInactive) {
  const size_t slash = nameOrPath.find('/');
  const std::vector<SceneObject*> found =
      Search(withInactive, false, [&](SceneObject& object) -> SceneObject* {
        // The first name of a path may fit at any depth, not only at a root; the rest is followed
        // from there.
        if (object.name() != nameOrPath.substr(0, slash)) return nullptr;
        return slash == nameOrPath.npos ? &object : object.Find(nameOrPath.substr(slash + 1));
      });
  return found.empty() ? nullptr : found[0];
}

std::vector<SceneObject*> FindObjectsWithTag(std::string_view tag) {
  return Search(false, true, [tag](SceneObject& object) { return object.tag == tag ? &object : nullptr; });
}
SceneObject* FindObjectWithTag(std::string_view tag) {
  const std::vector<SceneObject*> found = FindObjectsWithTag(tag);
  return found.empty() ? nullptr : found[0];
}

// --- Copies and the end ---

void Destroy(SceneObject& object, float delay) {
  if (delay > 0) {
    World::Current().DestroyLater(object, {}, delay);
  } else {
    World::Current().Destroy(object);
  }
}
void Destroy(Component& component, float delay) {
  if (delay > 0) {
    World::Current().DestroyLater({}, component, delay);
  } else {
    World::Current().Destroy(component);
  }
}
void Destroy(const Ref<SceneObject>& object, float delay) {
  if (object) Destroy(*object, delay);
}
void DestroyNow(SceneObject& object) {
  SceneObject* const top = &object;
  World::Current().DestroyNow({&top, 1});
}
void DestroyNow(Component& component) {
  World::Current().DestroyNow(component);
}

void KeepAcrossScenes(SceneObject& object) {
  if (object.parent()) {
    // Only warns; the object stays as it was.
    LogWarning(object.Path() + " isn't a root, so it goes with its scene");
  } else {
    World::Current().Keep(object);
  }
}

}  // namespace engine
