#include "base/bus/message_bus.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"

namespace Orvane::Utils::MessageBus {

void MessageBus::Initialize() {
  normalMSGs_.clear();
  isInit_ = true;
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
  const auto handlers = found->second.Snapshot();
  if (!handlers) return;
  const std::string_view name = EnumName(message.messageType);
  for (size_t i = handlers->size(); i-- > 0;) (*handlers)[i].handler.Call(name, message);
}

void MessageBus::DeliverWaiting() {
  if (!isInit_ || normalMSGs_.empty()) return;
  const double lastBreakTime = Time().RealTime();
  size_t delivered = 0;
  while (delivered < normalMSGs_.size() && Time().RealTime() - lastBreakTime < MAX_FRAME_TIME) {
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
