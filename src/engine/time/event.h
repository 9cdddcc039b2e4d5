#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/object/ref.h"

namespace engine {

// Names one handler of one event, for taking it away again.
struct EventHandle {
  uint64_t id = 0;
};

// Raises news to those who asked for it, in the order in which they came. A handler that is added
// twice is called twice. While it is raised it can be changed: those who were there at the start are
// called. Handlers go by themselves when their owner dies; one that throws is logged and ends alone.
template <class... Args>
class Event {
 public:
  // A method of something that is tracked.
  template <class T, class Base>
    requires std::derived_from<T, Tracked> && std::derived_from<T, Base>
  EventHandle Add(T* owner, void (Base::*method)(Args...)) {
    return Insert(Ref<Tracked>(owner), KeyOf(method),
                  [owner, method](Args... args) { (owner->*method)(args...); });
  }
  // A function that lives as long as its owner.
  template <class F>
  EventHandle Add(Tracked* owner, F function) {
    return Insert(Ref<Tracked>(owner), {}, std::move(function));
  }
  // A function that stays until it is removed.
  template <class F>
    requires std::invocable<F, Args...>
  EventHandle Add(F function) {
    return Insert({}, {}, std::move(function));
  }

  // Takes away the newest such handler; none is fine.
  template <class T, class Base>
  void Remove(T* owner, void (Base::*method)(Args...)) {
    RemoveLast([owner, key = KeyOf(method)](const Handler& h) { return h.owner.Get() == owner && h.method == key; });
  }
  void Remove(EventHandle handle) {
    RemoveLast([handle](const Handler& h) { return h.id == handle.id; });
  }
  void RemoveAll() { handlers_.reset(); }

  bool IsEmpty() const { return !handlers_ || handlers_->empty(); }
  size_t Count() const { return handlers_ ? handlers_->size() : 0; }

  void Raise(Args... args) const;
  void operator()(Args... args) const { Raise(args...); }

 private:
  // Enough for a pointer to any method.
  struct MethodKey {
    std::array<unsigned char, 16> bytes{};
    friend bool operator==(const MethodKey&, const MethodKey&) = default;
  };
  struct Handler {
    uint64_t id;
    Ref<Tracked> owner;
    bool owned;
    MethodKey method;
    std::function<void(Args...)> call;
  };
  using Handlers = std::vector<Handler>;

  template <class M>
  static MethodKey KeyOf(M method) {
    static_assert(sizeof(M) <= sizeof(MethodKey));
    MethodKey key;
    std::memcpy(key.bytes.data(), &method, sizeof(M));
    return key;
  }
  EventHandle Insert(Ref<Tracked> owner, MethodKey method, std::function<void(Args...)> call);
  template <class Match>
  void RemoveLast(Match match);
  Handlers& Own();  // the list to change: a copy while it is being raised

  mutable std::shared_ptr<Handlers> handlers_;
  uint64_t lastId_ = 0;
};

}  // namespace engine

#include "engine/time/event_inl.h"
