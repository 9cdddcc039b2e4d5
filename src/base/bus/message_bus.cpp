/*
 * Calls the listeners registered for a message's type, either at once or from a queue. Ordinary
 * messages wait in a deque that the frame step at the end drains within a time limit; urgent ones
 * go through the same dispatch inside the caller's call. Until Initialize has run the queue only
 * fills, while urgent messages already get through.
 */
#include "base/bus/message_bus.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"

namespace Orvane::Utils::MessageBus {

void MessageBus::Initialize() {
  normalMSGs_.clear();
  isInit_ = true;
}

void MessageBus::Add(MessageBusType type, Listener listener) {
  const Ref<MessageBus> bus = Instance();
  if (!bus) return;
  Listeners& listeners = bus->listeners_[type];
  // Taking out an equal handler first leaves one entry for each handler and puts it at the back,
  // where dispatch begins.
  listeners.RemoveIf([&](const Listener& l) { return !l.IsThere() || l.handler.IsSame(listener.handler); });
  listeners.Add(std::move(listener));
}

void MessageBus::Remove(MessageBusType type, const engine::Handler<Message&>& handler) {
  // Asks for validity first, since Instance() alone would make a bus just to remove something from
  // it.
  const Ref<MessageBus> bus = IsInstanceValid() ? Instance() : nullptr;
  if (!bus) return;
  if (const auto found = bus->listeners_.find(type); found != bus->listeners_.end())
    found->second.RemoveIf([&](const Listener& l) { return l.handler.IsSame(handler); });
}

void MessageBus::Announce(Message message) {
  if (const Ref<MessageBus> bus = Instance()) bus->SendMessage(std::move(message), false);
}

void MessageBus::AnnouceHighPriorityMessage(Message message) {
  if (const Ref<MessageBus> bus = Instance()) bus->SendMessage(std::move(message), true);
}

void MessageBus::SendMessage(Message message, bool immidiately) {
  if (immidiately) {
    DispatchMessage(message);
  } else {
    normalMSGs_.push_back(std::move(message));
  }
}

void MessageBus::DispatchMessage(Message& message) {
  const auto found = listeners_.find(message.messageType);
  if (found == listeners_.end()) return;
  // Whoever rests by now hears nothing; who goes to rest during the call still does.
  found->second.RemoveIf([](const Listener& l) { return !l.IsThere(); });
  // Holding this pointer makes a handler that subscribes or unsubscribes change a copy, so the
  // loop's vector stays as it is.
  const auto listeners = found->second.Now();
  if (!listeners) return;
  const std::string_view name = EnumName(message.messageType);
  for (size_t i = listeners->size(); i-- > 0;) (*listeners)[i].handler.Call(name, message);
}

void MessageBus::DeliverWaiting() {
  if (!isInit_ || normalMSGs_.empty()) return;
  const double lastBreakTime = Time().RealTime();
  size_t delivered = 0;
  // Size and clock are read anew before each message: what a handler announces meanwhile can still
  // go out in this frame, and a slow handler can overrun the limit.
  while (delivered < normalMSGs_.size() && Time().RealTime() - lastBreakTime < MAX_FRAME_TIME) {
    // Moved out first, because a handler may call Initialize, which destroys what is in the deque.
    Message message = std::move(normalMSGs_[delivered++]);
    DispatchMessage(message);
  }
  // All at once: so the queue stays where its memory is.
  const size_t gone = std::min(delivered, normalMSGs_.size());  // a handler may have begun it anew
  normalMSGs_.erase(normalMSGs_.begin(), normalMSGs_.begin() + ptrdiff_t(gone));
}

[[maybe_unused]] static const bool messageBusRegistered = AddFrameStep(FrameStep::Bus, [] {
  if (MessageBus::IsInstanceValid()) MessageBus::Instance()->DeliverWaiting();
});

}  // namespace Orvane::Utils::MessageBus
