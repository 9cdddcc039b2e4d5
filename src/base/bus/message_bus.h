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

  // Calls owner->method(Message&) for each message of the type; a second time only moves it to the front.
  template <class T, class Method>
  static void Subscribe(MessageBusType type, T* owner, Method method) {
    Ref<MessageBus> bus = Instance();
    if (!bus) return;
    Event<Message&>& listeners = bus->listeners_[type];
    listeners.Remove(owner, method);
    listeners.Add(owner, method);
  }
  // One that isn't subscribed is fine, and so is an app that is closing.
  template <class T, class Method>
  static void Unsubscribe(MessageBusType type, T* owner, Method method) {
    if (!IsInstanceValid()) return;
    const Ref<MessageBus> bus = Instance();
    if (!bus) return;
    if (const auto found = bus->listeners_.find(type); found != bus->listeners_.end()) {
      found->second.Remove(owner, method);
    }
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

  std::unordered_map<MessageBusType, Event<Message&>> listeners_;
  std::deque<Message> normalMSGs_;
  bool isInit_ = false;
};

}  // namespace Orvane::Utils::MessageBus

using Orvane::Utils::MessageBus::Message;
using Orvane::Utils::MessageBus::MessageBus;
using Orvane::Utils::MessageBus::MessageBusType;
