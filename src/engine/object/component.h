#pragma once

#include <string>
#include <string_view>

#include "engine/data/described.h"
#include "engine/object/ref.h"
#include "engine/time/routine.h"

namespace engine {

class SceneObject;
class TypeInfo;
struct ComponentType;

// Of objects and components: one that leaves is no longer found or called; once gone, only its memory is
// left, for the code that still runs in it.
enum class LifeStage : uint8_t { Here, Leaving, Gone };

enum class InterfaceRole : uint8_t { None, Canvas, Graphic, Group, Clip, Mask };

// Behaviour on an object. A class overrides the hooks it needs; a hook that throws is logged and
// ends alone.
class Component : public Tracked {
 public:
  // What it is to a canvas, which asks thousands of components in every frame. Its class sets it.
  InterfaceRole interfaceRole = InterfaceRole::None;

  SceneObject& object() const { return *object_; }
  // Enabled by itself; it acts only while its object is active in the hierarchy too.
  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsActing() const { return actingSince_ != 0; }
  // Each time that it acts has a number of its own; 0 while it rests.
  uint32_t ActingSince() const { return actingSince_; }

  // Once, when its object is first active in the hierarchy, also for a component that is disabled.
  virtual void OnCreated() {}
  // Each time it becomes active and enabled, and each time it stops being so.
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  // Once, before its first OnFixedFrame or OnFrame and before it is first drawn.
  virtual void OnFirstFrame() {}
  virtual void OnFixedFrame() {}  // each 0.02 s of game time
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  // After OnDisabled, if it was ever created; the rest of its tree can still be read.
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool /*paused*/) {}
  virtual void OnFocused(bool /*focused*/) {}
  virtual void OnQuit() {}

  // Starts a routine that ends with this component's object. It runs at once up to its first wait.
  // On an object that isn't active it doesn't start.
  RoutineHandle StartRoutine(Routine routine, std::string_view name = {});
  void StopRoutine(const RoutineHandle& routine);
  void StopRoutine(std::string_view name);
  void StopAllRoutines();

  // The description of its type, or none for a type without one.
  const TypeInfo* Type() const;
  // "Home/Title:Clock", for log lines.
  std::string Path() const;

 protected:
  Component() = default;

 private:
  friend class Copier;
  friend class SceneObject;
  friend class World;

  uint32_t actingSince_ = 0;
  SceneObject* object_ = nullptr;
  const ComponentType* type_ = nullptr;
  uint64_t order_ = 0;  // of creation
  bool enabled_ = true;
  bool created_ = false;
  bool awaitsFirstFrame_ = false;
  bool started_ = false;  // has had its first frame
  bool listed_ = false;   // among those whose frame hooks are called
  LifeStage stage_ = LifeStage::Here;
};

}  // namespace engine
