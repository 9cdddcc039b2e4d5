#pragma once

#include <atomic>
#include <mutex>

#include "game.h"

// Bases of the game's services. Each service derives from one with itself as the argument, and is reached
// through Instance(). All services belong to the run: the next game in the process starts without them.

namespace singletons {

// How a service comes to life when no loaded scene has one.
enum class Making {
  OfTheRun,      // on an object named after it that outlasts the scenes
  OfTheRunAt,    // the same, the name in "[@" and "]"
  OfTheSceneAt,  // on such an object that goes with its scene
};

struct Service {
  const ComponentType& type;
  bool (*isOne)(Component& component);
  Ref<Component>& instance;
};
// Answers the living instance, else searches the loaded scenes, else makes one. Empty while the app isn't
// playing.
Ref<Component> Find(const Service& service, Making making, bool searchAnyway = false);

template <class T, Making kMaking>
class SceneService : public Component {
 public:
  static Ref<T> Instance() { return As(Find(ThisService(), kMaking)); }
  static Ref<T> instance() { return Instance(); }
  // Whether there is one, without making it.
  static bool IsInstanceValid() { return IsPlaying() && PerRun<Slot>().instance; }

 protected:
  struct Slot {
    Ref<Component> instance;
  };
  static Ref<T> As(const Ref<Component>& instance) { return static_cast<T*>(instance.Get()); }
  static Service ThisService() {
    return {ComponentTypeOf<T>(), [](Component& c) { return dynamic_cast<T*>(&c) != nullptr; },
            PerRun<Slot>().instance};
  }
};

// Keeps something until the run ends, from any thread.
void KeepForRun(std::shared_ptr<void> kept);

}  // namespace singletons

// A service of the whole run.
template <class T>
class MonoSingleton : public singletons::SceneService<T, singletons::Making::OfTheRun> {};

template <class T>
class SingletonMonoDontDestroy : public singletons::SceneService<T, singletons::Making::OfTheRunAt> {};

namespace Cantrel {

// A service of its scene: once that is unloaded, the next access makes a fresh one.
template <class T>
class SingletonMono : public singletons::SceneService<T, singletons::Making::OfTheSceneAt> {
 public:
  // With `autoNew` it is searched for again, and made if need be; else what is known, maybe none.
  static Ref<T> GetInstance(bool autoNew) {
    if (autoNew)
      return SingletonMono::As(Find(SingletonMono::ThisService(), singletons::Making::OfTheSceneAt, true));
    return IsPlaying() ? SingletonMono::As(SingletonMono::ThisService().instance) : Ref<T>();
  }
};

// A plain object, made on first use.
template <class T>
class Singleton {
 public:
  static T* Instance() { return &PerRun<T>(); }
  static T* instance() { return Instance(); }
};

}  // namespace Cantrel

namespace Orvane::Push {
template <class T>
using SingletonMono = Cantrel::SingletonMono<T>;
template <class T>
using Singleton = Cantrel::Singleton<T>;
}  // namespace Orvane::Push

namespace Norq::Gdk::Utilities {

// A service that stands in a scene and is never made by itself. The first to wake is the instance.
template <class T>
class SingletonMono : public Component {
 public:
  static Ref<T> Instance() { return PerRun<Slot>().instance; }

  void OnCreated() override {
    Ref<T>& instance = PerRun<Slot>().instance;
    if (instance) return Destroy(*this);
    instance = static_cast<T*>(this);
    Init();
  }

 protected:
  virtual void Init() = 0;

 private:
  struct Slot {
    Ref<T> instance;
  };
};

// A plain object that any thread may ask for; its constructor may be private to it and this base. After
// Dispose the next call of Instance makes a new one; the old one can be used until the run ends.
template <class T>
class SingletonBase {
 public:
  virtual ~SingletonBase() = default;

  static T* Instance() {
    T* found = instance_.load(std::memory_order_acquire);
    if (found) return found;
    const std::lock_guard guard(lock_);
    if ((found = instance_.load())) return found;
    const std::shared_ptr<T> made(new T, [](T* ended) {
      Forget(ended);
      delete ended;
    });
    singletons::KeepForRun(made);
    instance_.store(made.get(), std::memory_order_release);
    return made.get();
  }

  virtual void Dispose() {
    if (!isDisposed_) OnDispose();
  }
  virtual void OnDestroy() {}
  virtual void OnDispose() {
    if (isDisposed_) return;
    isDisposed_ = true;
    Forget(static_cast<T*>(this));
  }

 private:
  static void Forget(T* ended) { instance_.compare_exchange_strong(ended, nullptr); }

  static inline std::atomic<T*> instance_ = nullptr;
  static inline std::mutex lock_;
  bool isDisposed_ = false;
};

}  // namespace Norq::Gdk::Utilities
