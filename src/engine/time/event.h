#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/app/log.h"
#include "engine/object/member_bytes.h"
#include "engine/object/ref.h"

namespace engine {

// What is called when something happens: a method of something that is tracked, a function that lives as
// long as its owner, or a function that stays until it is taken away.
template <class... Args>
class Handler {
 public:
  template <class T, class Method>
  requires std::derived_from<T, Tracked> && std::is_member_function_pointer_v<Method> Handler(T* owner,
                                                                                              Method method)
      : owner_(owner),
        owned_(true),
        method_(detail::MemberBytes::Of(method)),
        callMethod_([](Tracked* target, const detail::MemberBytes& bytes, Args... args) {
          (static_cast<T*>(target)->*bytes.As<Method>())(args...);
        }) {}
  template <class F>
  requires std::invocable<F, Args...> Handler(Tracked* owner, F function)
      : owner_(owner), owned_(true), call_(std::move(function)) {}
  template <class F>
  requires std::invocable<F, Args...> Handler(F function) : call_(std::move(function)) {}

  // False once its owner has died.
  bool IsAlive() const { return !owned_ || owner_; }
  // The same method of the same owner. A function is like no other.
  bool IsSame(const Handler& other) const {
    return method_ != detail::MemberBytes() && method_ == other.method_ && owner_.SameAs(other.owner_);
  }
  // The function that it was made from, if it is an F.
  template <class F>
  const F* As() const {
    return call_.template target<F>();
  }
  // Calls it unless its owner has died. What it throws is logged, with `place`, and ends here.
  void Call(std::string_view place, const Args&... args) const {
    if (!IsAlive()) return;
    try {
      callMethod_ ? callMethod_(owner_.Get(), method_, args...) : call_(args...);
    } catch (...) {
      LogCurrentException(place);
    }
  }

 private:
  Ref<Tracked> owner_;
  bool owned_ = false;
  detail::MemberBytes method_;  // none for a function
  // Not a function object of its own: what comes and goes with every screen shall take nothing from the heap.
  void (*callMethod_)(Tracked* target, const detail::MemberBytes& method, Args... args) = nullptr;
  std::function<void(Args...)> call_;
};

// Names one handler of one event, for taking it away again.
struct EventHandle {
  uint64_t id = 0;
};

// Raises news to those who asked for it, in the order in which they came. A handler that is added
// twice is called twice. While it is raised it can be changed: those who were there at the start are
// called. Handlers go by themselves when their owner dies, but are called while it is only inactive; one
// that throws is logged and ends alone.
template <class... Args>
class Event {
 public:
  // Add(this, &Clock::OnStruck), Add(this, [this] { ... }) or Add([] { ... }).
  template <class... What>
  requires std::constructible_from<Handler<Args...>, What...> EventHandle Add(What... what) {
    List& list = Own();
    std::erase_if(list, [](const Entry& e) { return !e.handler.IsAlive(); });
    list.push_back({++lastId_, Handler<Args...>(std::move(what)...)});
    return {lastId_};
  }

  // Takes away the newest such handler; none is fine.
  template <class T, class Method>
  requires std::is_member_function_pointer_v<Method>
  void Remove(T* owner, Method method) {
    RemoveLast([same = Handler<Args...>(owner, method)](const Entry& e) { return e.handler.IsSame(same); });
  }
  void Remove(EventHandle handle) {
    RemoveLast([handle](const Entry& e) { return e.id == handle.id; });
  }
  void RemoveAll() { list_.reset(); }

  // The handlers that were made from an F, in their order.
  template <class F>
  std::vector<F> All() const {
    std::vector<F> all;
    if (!list_) return all;
    for (const Entry& entry : *list_) {
      if (const F* function = entry.handler.template As<F>()) all.push_back(*function);
    }
    return all;
  }

  bool IsEmpty() const { return !list_ || list_->empty(); }
  size_t Count() const { return list_ ? list_->size() : 0; }

  void Raise(const Args&... args) const {
    if (!list_) return;
    const std::shared_ptr<const List> snapshot = list_;
    for (const Entry& entry : *snapshot) entry.handler.Call("event handler", args...);
  }
  void operator()(const Args&... args) const { Raise(args...); }

 private:
  struct Entry {
    uint64_t id;
    Handler<Args...> handler;
  };
  using List = std::vector<Entry>;

  // The list to change: a copy while the old one is being called.
  List& Own() {
    if (!list_) {
      list_ = std::make_shared<List>();
    } else if (list_.use_count() > 1) {
      list_ = std::make_shared<List>(*list_);
    }
    return *list_;
  }
  template <class Match>
  void RemoveLast(Match match) {
    if (IsEmpty()) return;
    List& list = Own();
    const auto last = std::find_if(list.rbegin(), list.rend(), match);
    if (last != list.rend()) list.erase(std::next(last).base());
  }

  std::shared_ptr<List> list_;
  uint64_t lastId_ = 0;
};

}  // namespace engine
