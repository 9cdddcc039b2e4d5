#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/object/object.h"
#include "engine/scene/scenes.h"

namespace engine {

// All living objects of a run: it knows who is awake, whose hooks run in a frame and who is about to go.
// For the engine's own parts; the game sees objects and scenes.
class World {
 public:
  World();
  static World& Current();

  // The parts of a frame.
  void RunFirstFrames();  // of all that wait for theirs, also of what is made meanwhile
  void RunFixedFrames();
  void RunFrames();
  void RunLateFrames();
  void RemoveDestroyed();

  // News for everyone who acts, in tree order.
  void TellPaused(bool paused);
  void TellFocused(bool focused);
  void TellQuit();
  // Destroys all objects, those that are kept too.
  void End();

  // Gives sleeping trees a place in the world and wakes them together: everyone is created before anyone is
  // enabled. None for `parent`: they become roots of `scene`.
  void Enter(std::vector<std::unique_ptr<SceneObject>> trees, Scene& scene, SceneObject* parent = nullptr);

  // After a change above or at these objects: works out who is active now and runs the hooks.
  void UpdateActivity(std::span<SceneObject* const> tops);
  void UpdateActing(Component& component);
  void Create(Component& component);

  void Destroy(SceneObject& object);
  void Destroy(Component& component);
  void DestroyLater(Ref<SceneObject> object, Ref<Component> component, float delay);
  void DestroyNow(std::span<SceneObject* const> tops);
  void DestroyNow(Component& component);

  // Where an object stands: among its parent's children, the roots of its scene, or nowhere.
  static bool IsLeaving(const SceneObject& object) { return object.stage_ != LifeStage::Here; }
  static std::vector<SceneObject*>* Siblings(const SceneObject& object);
  void Keep(SceneObject& root);
  std::vector<SceneObject*> Roots() const;

  std::shared_ptr<SceneLoad> Load(std::string_view name, SceneMode mode, bool overFrames);
  void Unload(Scene& scene) { unloads_.emplace_back(scene); }
  // Between two frames: brings the scenes that were asked for and takes away others.
  void ChangeScenes();
  Scene& activeScene() { return *active_; }
  void SetActiveScene(Scene& scene) { active_ = &scene; }
  std::vector<Scene*> Scenes() const;

 private:
  struct Listed {
    uint64_t order;
    Component* component;
  };
  using List = std::vector<Listed>;
  struct Doomed {
    Ref<SceneObject> object;
    Ref<Component> component;
    double due;
  };

  void Call(Component& component, void (Component::*hook)(), const char* name);
  template <class Tell>
  void TellAll(const char* name, Tell tell);
  void RunHooks(List& list, void (Component::*hook)(), const char* name);
  void AddToLists(Component& component);
  void UpdateLists();
  void Collect(SceneObject& object);
  static void Bury(SceneObject& object);
  bool Prepare(SceneLoad& load);
  void AddEmptyScene();
  void Empty(const std::vector<Scene*>& scenes);
  void Drop(const std::vector<Scene*>& scenes);

  std::vector<std::unique_ptr<Scene>> scenes_;
  Scene kept_;
  Scene* active_ = nullptr;
  std::vector<std::shared_ptr<SceneLoad>> loads_;
  std::vector<Ref<Scene>> unloads_;

  uint64_t created_ = 0;
  uint32_t timesActed_ = 0;  // by all components
  int64_t fixedFrames_ = 0;
  std::vector<Component*> awaitFirstFrame_, firstFrames_;

  // Those who act and have such a hook, in the order of creation. They change only between two rounds of
  // calls.
  List frame_, late_, fixed_;
  List entering_, merging_;
  bool someLeft_ = false;

  // The objects that are being woken, put to sleep or taken down. A stack, since their hooks do the same.
  std::vector<SceneObject*> turning_;

  std::vector<Doomed> doomedLater_;
  std::vector<SceneObject*> doomed_;
  std::vector<Component*> doomedComponents_, goneComponents_;
  std::vector<std::unique_ptr<SceneObject>> gone_;  // their memory stays until the frame ends
};

}  // namespace engine
