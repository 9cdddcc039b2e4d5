#pragma once

#include <deque>

#include "base/bus/message_bus_type.h"
#include "base/bus/singletons.h"

namespace Orvane::Utils::MessageBus {

struct Message {
  explicit Message(MessageBusType type, Any data = {}) : messageType(type), data(std::move(data)) {}

  MessageBusType messageType;
  Any data;
};

// The game's news. What is announced reaches the subscribers of its type in later frames, in order; the last
// to subscribe is called first. A handler that throws is logged and ends alone, one whose owner has died is
// gone. Main thread only.
class MessageBus : public MonoSingleton<MessageBus> {
 public:
  // From here on announced messages are delivered; those announced before are dropped.
  void Initialize();

  // Calls component->method(Message&) for each message of the type while the component acts; it ends by
  // itself as that is disabled or its object inactive. To be said in OnEnabled, each time anew.
  template <class T, class Method>
  requires std::derived_from<T, engine::Component>
  static void Hear(MessageBusType type, T* component, Method method) {
    if (component->IsActing()) Add(type, {{component, method}, component, component->ActingSince()});
  }

  // The same until the owner dies or ends it; a second time only moves it to the front.
  template <class T, class Method>
  static void Subscribe(MessageBusType type, T* owner, Method method) {
    Add(type, {{owner, method}});
  }
  // Ends either. One that isn't there is fine, and so is an app that is closing.
  template <class T, class Method>
  static void Unsubscribe(MessageBusType type, T* owner, Method method) {
    Remove(type, {owner, method});
  }

  static void Announce(Message message);
  // Delivers it inside this call, ahead of all that wait.
  static void AnnouceHighPriorityMessage(Message message);

  void SendMessage(Message message, bool immidiately);
  void DispatchMessage(Message& message);

  // Once a frame: delivers what waits, until the frame's share of time is used up.
  void DeliverWaiting();

 private:
  static constexpr float MAX_FRAME_TIME = 1 / 60.0f;  // seconds of real time

  struct Listener {
    engine::Handler<Message&> handler;
    const engine::Component* component = nullptr;  // that it rests with
    uint32_t actingSince = 0;

    bool IsThere() const {
      return handler.IsAlive() && (!component || component->ActingSince() == actingSince);
    }
  };
  // In the order in which they came.
  class Listeners {
   public:
    template <class Match>
    void RemoveIf(Match match) {
      if (all_ && std::any_of(all_->begin(), all_->end(), match)) std::erase_if(Own(), match);
    }
    void Add(Listener listener) { Own().push_back(std::move(listener)); }
    std::shared_ptr<const std::vector<Listener>> Now() const { return all_; }

   private:
    // Those to change: a copy while the old ones are being called.
    std::vector<Listener>& Own() {
      if (!all_) all_ = std::make_shared<std::vector<Listener>>();
      if (all_.use_count() > 1) all_ = std::make_shared<std::vector<Listener>>(*all_);
      return *all_;
    }

    std::shared_ptr<std::vector<Listener>> all_;
  };

  static void Add(MessageBusType type, Listener listener);
  static void Remove(MessageBusType type, const engine::Handler<Message&>& handler);

  std::unordered_map<MessageBusType, Listeners> listeners_;
  std::deque<Message> normalMSGs_;
  bool isInit_ = false;
};

}  // namespace Orvane::Utils::MessageBus

using Orvane::Utils::MessageBus::Message;
using Orvane::Utils::MessageBus::MessageBus;
using Orvane::Utils::MessageBus::MessageBusType;
