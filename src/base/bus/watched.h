#pragma once

#include "engine/object/component.h"
#include "engine/time/event.h"

// A value that tells its changes to those who show it.
//
//   Watched<int> lamps;
//   void OnEnabled() override { lamps.Watch(this, &LampCounter::Show); }  // void Show(int lamps)
//
// Watching calls the component at once with the present value, then at each change. It ends by itself once
// the component is disabled or its object inactive or gone; watching in OnEnabled begins it anew, with what
// has changed meanwhile. A component watches a value once: a second time replaces the first.
template <class T>
class Watched {
 public:
  explicit Watched(T value = {}) : value_(std::move(value)) {}

  const T& Get() const { return value_; }

  void Set(T value) {
    if (value == value_) return;
    value_ = std::move(value);
    const uint64_t change = ++changes_;
    std::erase_if(watchers_, [](const Watcher& w) { return !w.IsThere(); });
    for (const Watcher& watcher : std::vector(watchers_)) {
      if (watcher.IsThere()) watcher.show.Call("a watched value", value_);
      if (change != changes_) return;  // one of them set it again: all know the newer value
    }
  }

  // `show` is a method or a function that takes the value.
  template <class C, class Show>
  void Watch(C* component, Show show) const {
    std::erase_if(watchers_, [&](const Watcher& w) { return !w.IsThere() || w.component == component; });
    watchers_.push_back({component, {component, std::move(show)}});
    Watcher(watchers_.back()).show.Call("a watched value", value_);
  }

 private:
  struct Watcher {
    Ref<engine::Component> component;
    engine::Handler<const T&> show;
    bool IsThere() const { return component && component->IsActing(); }
  };

  T value_;
  uint64_t changes_ = 0;
  mutable std::vector<Watcher> watchers_;  // who may look may watch
};
