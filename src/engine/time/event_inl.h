/*
 * Keeps an event's handlers in a shared list that is copied before a change while anyone else
 * holds it. Insert and RemoveLast change the list that Own gives them, and Raise walks a snapshot,
 * so a handler may add or remove handlers during the call.
 */
#pragma once

#include "engine/app/log.h"

namespace engine {

template <class... Args>
typename Event<Args...>::Handlers& Event<Args...>::Own() {
  if (!handlers_) {
    handlers_ = std::make_shared<Handlers>();
  } else if (handlers_.use_count() > 1) {
    handlers_ = std::make_shared<Handlers>(*handlers_);
  }
  return *handlers_;
}

template <class... Args>
EventHandle Event<Args...>::Insert(Ref<Tracked> owner, MethodKey method, std::function<void(Args...)> call) {
  Handlers& handlers = Own();
  // Handlers whose owner has died are swept out here; those inserted without an owner stay.
  std::erase_if(handlers, [](const Handler& h) { return h.owned && !h.owner; });
  const bool owned = bool(owner);
  handlers.push_back({++lastId_, std::move(owner), owned, method, std::move(call)});
  return {lastId_};
}

template <class... Args>
template <class Match>
void Event<Args...>::RemoveLast(Match match) {
  if (IsEmpty()) return;
  Handlers& handlers = Own();
  for (size_t i = handlers.size(); i-- > 0;) {
    if (match(handlers[i])) {
      handlers.erase(handlers.begin() + i);
      return;
    }
  }
}

template <class... Args>
void Event<Args...>::Raise(Args... args) const {
  if (!handlers_) return;
  const std::shared_ptr<Handlers> snapshot = handlers_;
  for (const Handler& handler : *snapshot) {
    // An earlier handler of this same raise may have ended the owner.
    if (handler.owned && !handler.owner) continue;
    try {
      handler.call(args...);
    } catch (...) {
      LogCurrentException("event handler");
    }
  }
}

}  // namespace engine
