/*
 * Keeps the life of all objects of a run: trees enter, wake, get their frame hooks and are taken
 * down. Activity flows from the top of a tree to its leaves; components follow it, and those that
 * act stand in one sorted list for each kind of frame hook. Hooks may make, switch or destroy
 * objects at any moment, so changes to these lists are only noted and then worked in between two
 * rounds. Destruction goes in stages: mark and disable, tell and unlink, and at last free the
 * memory in RemoveDestroyed, so that plain pointers in the queues hold until then.
 */
#include "engine/scene/world.h"

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"

namespace engine {

// activeScene() follows active_ without asking, so a scene has to exist from the start.
World::World() {
  AddEmptyScene();
  active_ = scenes_.back().get();
}

World& World::Current() {
  return PerRun<World>();
}

// A hook that throws is logged and ends there; the caller goes on with the next component.
void World::Call(Component& component, void (Component::*hook)(), const char* name) {
  try {
    (component.*hook)();
  } catch (...) {
    LogCurrentException(component.Path() + "." + name);
  }
}

// --- Who acts ---

void World::UpdateActivity(std::span<SceneObject* const> tops) {
  // Hooks may come back into this method. They push above this mark and cut back to their own, so
  // the entries of this round stay in place.
  const size_t first = turning_.size();
  const auto turn = [this](auto& self, SceneObject& object) -> void {
    // A root needs a scene to be active: a tree that has neither parent nor scene sleeps.
    const bool above = object.parent_ ? object.parent_->activeInHierarchy_ : object.scene_ != nullptr;
    const bool active = above && object.active_ && object.stage_ == LifeStage::Here;
    // Children depend on what is above them only through this flag, so where it stays the same the
    // descent can end.
    if (active == object.activeInHierarchy_) return;
    object.activeInHierarchy_ = active;
    turning_.push_back(&object);
    for (SceneObject* child : object.children_) self(self, *child);
  };
  for (SceneObject* top : tops) turn(turn, *top);

  // Whoever is turned once more inside a hook is done by the time we come to it.
  const size_t end = turning_.size();
  // All are created before any is enabled, so OnEnabled can count on the OnCreated of the others.
  // The loops go by index because a hook may grow both vectors.
  for (size_t i = first; i < end; ++i) {
    for (size_t c = 0; c < turning_[i]->components_.size(); ++c) Create(*turning_[i]->components_[c]);
  }
  for (size_t i = first; i < end; ++i) {
    for (size_t c = 0; c < turning_[i]->components_.size(); ++c) UpdateActing(*turning_[i]->components_[c]);
    if (!turning_[i]->activeInHierarchy_) detail::EndRoutines(*turning_[i]);
  }
  turning_.resize(first);
}

void World::Create(Component& component) {
  if (component.created_ || component.stage_ != LifeStage::Here || !component.object_->activeInHierarchy_)
    return;
  component.created_ = true;
  // Numbered before the hook runs: what a component makes in its OnCreated gets a higher number
  // and comes after it in each frame.
  component.order_ = ++created_;
  Call(component, &Component::OnCreated, "OnCreated");
}

void World::UpdateActing(Component& component) {
  const bool acts = component.created_ && component.enabled_ && component.stage_ == LifeStage::Here &&
                    component.object_->activeInHierarchy_;
  if (acts == component.IsActing()) return;
  // The state changes before the hook is called, so whatever the hook sets off already finds the
  // new one.
  component.actingSince_ = acts ? ++timesActed_ : 0;
  if (!acts) {
    // The frame lists may be in the middle of a round, so the component stays in them for now.
    // RunHooks skips it, and the next UpdateLists takes it out.
    someLeft_ = true;
    Call(component, &Component::OnDisabled, "OnDisabled");
    return;
  }
  // Whoever has had its first frame goes back to the lists at once. The others queue for
  // RunFirstFrames, and stand there once even if they are switched off and on meanwhile.
  if (component.started_) {
    AddToLists(component);
  } else if (!component.awaitsFirstFrame_) {
    component.awaitsFirstFrame_ = true;
    awaitFirstFrame_.push_back(&component);
  }
  Call(component, &Component::OnEnabled, "OnEnabled");
}

void World::Enter(std::vector<std::unique_ptr<SceneObject>> trees, Scene& scene, SceneObject* parent) {
  std::vector<SceneObject*> tops;
  for (std::unique_ptr<SceneObject>& tree : trees) {
    SceneObject& top = *tops.emplace_back(tree.release());
    top.parent_ = parent;
    // Only roots know their scene; for a child it is null and the way leads over the parent.
    top.scene_ = parent ? nullptr : &scene;
    Siblings(top)->push_back(&top);
    if (top.placer_) top.placer_->OnParentChanged();
  }
  // Woken only when all trees have their place, so a hook in the first can already find the last.
  UpdateActivity(tops);
}

// --- The frame ---

void World::AddToLists(Component& component) {
  // A component switched off and on between two updates is still listed and simply stays, instead
  // of being entered twice.
  if (component.listed_ || !component.type_->hooks) return;
  component.listed_ = true;
  entering_.push_back({component.order_, &component});
}

void World::UpdateLists() {
  if (someLeft_) {
    // Goes by IsActing and not by listed_, since a component may stand in several lists and each
    // has to let go of it.
    const auto left = [](const Listed& listed) {
      if (listed.component->IsActing()) return false;
      listed.component->listed_ = false;
      return true;
    };
    for (List* list : {&frame_, &late_, &fixed_, &entering_}) std::erase_if(*list, left);
    someLeft_ = false;
  }
  if (entering_.empty()) return;
  std::sort(entering_.begin(), entering_.end(), [](Listed a, Listed b) { return a.order < b.order; });
  const std::pair<List*, Hook> lists[] = {{&frame_, kFrame}, {&late_, kLateFrame}, {&fixed_, kFixedFrame}};
  for (const auto& [list, hook] : lists) {
    // Merges from the back, in place.
    size_t old = list->size();
    for (Listed entry : entering_) {
      if (entry.component->type_->hooks & hook) list->push_back(entry);
    }
    size_t added = list->size() - old, to = list->size();
    // Nothing to merge if no one came, the list was empty, or the newcomers are all younger than
    // the last old entry.
    if (!added || !old || (*list)[old - 1].order < (*list)[old].order) continue;
    // With 2, 5, 9 in the list and 4, 7 new, the places are filled from the back with 9, 7, 5, 4.
    // Then no newcomer is left, and 2 already stands right.
    merging_.assign(list->begin() + old, list->end());
    while (added) {
      const bool takeOld = old && (*list)[old - 1].order > merging_[added - 1].order;
      (*list)[--to] = takeOld ? (*list)[--old] : merging_[--added];
    }
  }
  entering_.clear();
}

void World::RunHooks(List& list, void (Component::*hook)(), const char* name) {
  UpdateLists();
  // The list keeps its length during the round: who is switched off by an earlier hook is skipped,
  // who is newly listed waits for the next round.
  for (const Listed& listed : list) {
    if (listed.component->IsActing()) Call(*listed.component, hook, name);
  }
}

void World::RunFirstFrames() {
  while (!awaitFirstFrame_.empty()) {
    // The swap leaves an empty queue for whoever is made by these hooks; the outer loop then takes
    // them in turn.
    std::swap(firstFrames_, awaitFirstFrame_);
    std::sort(firstFrames_.begin(), firstFrames_.end(),
              [](const Component* a, const Component* b) { return a->order_ < b->order_; });
    for (Component* component : firstFrames_) {
      component->awaitsFirstFrame_ = false;
      if (!component->IsActing()) continue;  // asks again when it acts
      // Set before the hook: if that switches the component off and on, it goes to the lists and
      // doesn't wait for a first frame again.
      component->started_ = true;
      Call(*component, &Component::OnFirstFrame, "OnFirstFrame");
      if (component->IsActing()) AddToLists(*component);
    }
    firstFrames_.clear();
  }
}

void World::RunFixedFrames() {
  Clock& time = Time();
  // Counts steps instead of adding up times, so no rounding error grows. If a step were 0.02 and 3
  // were done at game time 0.09, the one due at 0.08 would run and the one due at 0.10 would wait.
  const auto isDue = [&] { return HasCome((fixedFrames_ + 1) * double(Clock::kFixedStep), time.GameTime()); };
  if (!isDue()) return;
  time.EnterFixedStep(true);
  for (; isDue(); ++fixedFrames_) RunHooks(fixed_, &Component::OnFixedFrame, "OnFixedFrame");
  time.EnterFixedStep(false);
}

void World::RunFrames() {
  RunHooks(frame_, &Component::OnFrame, "OnFrame");
}
void World::RunLateFrames() {
  RunHooks(late_, &Component::OnLateFrame, "OnLateFrame");
}

// --- The end of objects ---

void World::Destroy(SceneObject& object) {
  // A second call does nothing. The first runs OnDisabled at once, as a leaving object counts as
  // inactive; OnDestroyed waits for RemoveDestroyed.
  if (object.stage_ != LifeStage::Here) return;
  object.stage_ = LifeStage::Leaving;
  doomed_.push_back(&object);
  SceneObject* const top = &object;
  UpdateActivity({&top, 1});
}

void World::Destroy(Component& component) {
  if (component.stage_ != LifeStage::Here) return;
  component.stage_ = LifeStage::Leaving;
  doomedComponents_.push_back(&component);
  UpdateActing(component);
  detail::EndRoutines(component);
}

// Holds Refs and not pointers, as the target may be gone before its time comes.
void World::DestroyLater(Ref<SceneObject> object, Ref<Component> component, float delay) {
  doomedLater_.push_back({std::move(object), std::move(component), Time().GameTime() + delay});
}

void World::Collect(SceneObject& object) {
  turning_.push_back(&object);
  for (SceneObject* child : object.children_) Collect(*child);
}

void World::Bury(SceneObject& object) {
  object.stage_ = LifeStage::Gone;
  object.EmptyRefs();
  for (const std::unique_ptr<Component>& component : object.components_) {
    component->stage_ = LifeStage::Gone;
    component->EmptyRefs();
  }
  for (SceneObject* child : object.children_) Bury(*child);
}

void World::DestroyNow(std::span<SceneObject* const> tops) {
  for (SceneObject* top : tops) {
    if (top->stage_ == LifeStage::Here) top->stage_ = LifeStage::Leaving;
  }
  // Puts the trees to sleep as a whole, so their OnDisabled hooks come before the first
  // OnDestroyed.
  UpdateActivity(tops);

  // The trees are written down before any OnDestroyed runs, since these hooks may change the lists
  // of children.
  const size_t first = turning_.size();
  for (SceneObject* top : tops) Collect(*top);
  const size_t end = turning_.size();
  for (size_t i = first; i < end; ++i) {
    // A hook may have moved it to safety.
    const SceneObject* above = turning_[i];
    while (above && above->stage_ == LifeStage::Here) above = above->parent_;
    // Null means that all the way up to the root nothing is leaving, so this object lives on.
    if (!above) continue;
    for (size_t c = 0; c < turning_[i]->components_.size(); ++c) {
      Component& component = *turning_[i]->components_[c];
      // Clearing created_ along with the question keeps OnDestroyed from coming twice, even if the
      // hook destroys the same object again.
      if (std::exchange(component.created_, false)) Call(component, &Component::OnDestroyed, "OnDestroyed");
    }
  }
  turning_.resize(first);

  std::vector<std::vector<SceneObject*>*> left;
  for (SceneObject* top : tops) {
    if (top->stage_ == LifeStage::Gone) continue;  // a hook was faster
    Bury(*top);
    if (std::vector<SceneObject*>* siblings = Siblings(*top)) left.push_back(siblings);
    gone_.emplace_back(top);
  }
  // A thousand roots of one scene name the same list a thousand times; cleaned once, it is walked
  // only once.
  std::sort(left.begin(), left.end());
  left.erase(std::unique(left.begin(), left.end()), left.end());
  for (std::vector<SceneObject*>* siblings : left) {
    std::erase_if(*siblings, [](const SceneObject* o) { return o->stage_ == LifeStage::Gone; });
  }
}

void World::DestroyNow(Component& component) {
  if (component.stage_ == LifeStage::Gone) return;
  component.stage_ = LifeStage::Leaving;
  UpdateActing(component);
  detail::EndRoutines(component);
  if (std::exchange(component.created_, false)) Call(component, &Component::OnDestroyed, "OnDestroyed");
  // OnDestroyed may have destroyed the component itself, and then the rest is done already.
  if (component.stage_ == LifeStage::Gone) return;
  component.stage_ = LifeStage::Gone;
  component.EmptyRefs();
  SceneObject& object = *component.object_;
  if (component.type_->places && object.placer_ == dynamic_cast<Placer*>(&component)) {
    // The object keeps the place it has now, which has to be asked for while the placer is still
    // there.
    object.position_ = object.LocalPosition();
    object.placer_ = nullptr;
  }
  goneComponents_.push_back(&component);
}

void World::RemoveDestroyed() {
  for (size_t i = 0; i < doomedLater_.size(); ++i) {
    if (!HasCome(doomedLater_[i].due, Time().GameTime())) continue;
    // Destroy runs hooks that may add to this vector and move it, so the entry is taken out first.
    // The empty one left behind is swept below.
    const Doomed doomed = std::exchange(doomedLater_[i], {{}, {}, 0});
    if (doomed.object) Destroy(*doomed.object);
    if (doomed.component) Destroy(*doomed.component);
  }
  std::erase_if(doomedLater_, [](const Doomed& doomed) { return !doomed.object && !doomed.component; });

  // Hooks may doom more objects, so this goes on until both queues stay empty.
  while (!doomed_.empty() || !doomedComponents_.empty()) {
    for (Component* component : std::exchange(doomedComponents_, {})) DestroyNow(*component);
    std::vector<SceneObject*> tops = std::exchange(doomed_, {});
    // One below another goes with that.
    std::erase_if(tops, [](const SceneObject* object) {
      if (object->stage_ == LifeStage::Gone) return true;
      const SceneObject* above = object->parent_;
      while (above && above->stage_ == LifeStage::Here) above = above->parent_;
      return above != nullptr;
    });
    DestroyNow(tops);
  }

  // From here on no code runs in them.
  UpdateLists();
  // This queue holds plain pointers, as the frame lists do, and must forget the gone before they
  // are freed below.
  std::erase_if(awaitFirstFrame_, [](const Component* c) { return c->stage_ == LifeStage::Gone; });
  // The owners are noted first because the component pointers don't last: an object with two gone
  // components frees both on its first turn and finds none on its second.
  std::vector<SceneObject*> owners;
  for (const Component* component : goneComponents_) owners.push_back(component->object_);
  goneComponents_.clear();
  for (SceneObject* owner : owners) {
    if (owner->stage_ == LifeStage::Gone) continue;
    // Out of the list first: a destructor may look at it.
    auto& all = owner->components_;
    const auto gone = std::stable_partition(
        all.begin(), all.end(), [](const auto& component) { return component->stage_ != LifeStage::Gone; });
    const std::vector<std::unique_ptr<Component>> dropped(std::make_move_iterator(gone),
                                                          std::make_move_iterator(all.end()));
    all.erase(gone, all.end());
  }
  // Moved out before clearing, so gone_ is already empty while the destructors run.
  std::exchange(gone_, {}).clear();
}

void World::Empty(const std::vector<Scene*>& scenes) {
  // What is made while the others go, goes too; a few rounds will do.
  for (int round = 0; round < 10; ++round) {
    std::vector<SceneObject*> roots;
    for (const Scene* scene : scenes) roots.insert(roots.end(), scene->roots_.begin(), scene->roots_.end());
    if (roots.empty()) break;
    DestroyNow(roots);
  }
  // Frees the objects now, before Drop takes away the scenes they stood in.
  RemoveDestroyed();
}

void World::End() {
  std::vector<Scene*> all = Scenes();
  // The kept objects are in no scene of scenes_, so their list is added here.
  all.push_back(&kept_);
  Empty(all);
}

// --- News for all ---

template <class Tell>
void World::TellAll(const char* name, Tell tell) {
  // Refs, since a hook may destroy components further down; those are then skipped.
  std::vector<Ref<Component>> all;
  for (const SceneObject* root : Roots()) {
    for (Component* component : root->GetAllInChildren<Component>()) all.emplace_back(component);
  }
  for (const Ref<Component>& component : all) {
    if (!component || !component->IsActing()) continue;
    try {
      tell(*component);
    } catch (...) {
      LogCurrentException(component->Path() + "." + name);
    }
  }
}

void World::TellPaused(bool paused) {
  TellAll("OnPaused", [paused](Component& c) { c.OnPaused(paused); });
}
void World::TellFocused(bool focused) {
  TellAll("OnFocused", [focused](Component& c) { c.OnFocused(focused); });
}
void World::TellQuit() {
  TellAll("OnQuit", [](Component& c) { c.OnQuit(); });
}

// --- Places ---

std::vector<SceneObject*>* World::Siblings(const SceneObject& object) {
  if (object.parent_) return &object.parent_->children_;
  return object.scene_ ? &object.scene_->roots_ : nullptr;
}

void World::AddEmptyScene() {
  scenes_.push_back(std::make_unique<Scene>());
}

std::vector<Scene*> World::Scenes() const {
  std::vector<Scene*> scenes;
  for (const std::unique_ptr<Scene>& scene : scenes_) scenes.push_back(scene.get());
  return scenes;
}

std::vector<SceneObject*> World::Roots() const {
  std::vector<SceneObject*> roots;
  for (const std::unique_ptr<Scene>& scene : scenes_) {
    roots.insert(roots.end(), scene->roots_.begin(), scene->roots_.end());
  }
  roots.insert(roots.end(), kept_.roots_.begin(), kept_.roots_.end());
  return roots;
}

void World::Keep(SceneObject& root) {
  // A child has no scene of its own, so for it this does nothing.
  if (!root.scene_ || root.scene_ == &kept_ || root.stage_ == LifeStage::Gone) return;
  std::erase(root.scene_->roots_, &root);
  root.scene_ = &kept_;
  kept_.roots_.push_back(&root);
}

}  // namespace engine
