// The game's own traces beside those of the service's client.

#include "bridge/qrd_helper.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"

DESCRIBE(QrdObserveEvent) {
  field("name", &QrdObserveEvent::name);
  field("percent", &QrdObserveEvent::percent);
}
DESCRIBE(QrdObservability) {
  field("enable", &QrdObservability::enable);
  field("events", &QrdObservability::events);
}

namespace {

constexpr const char* kObservability = "Observability";

}  // namespace

void QRDHelper::ReadObservability() {
  const std::string kept = preferences().GetText(kObservability);
  // Emptied first, so a kept text that lacks a field doesn't leave an older value in it.
  _observability = {};
  if (kept.empty()) _observability = {true, {{"fn_loading_screen", 100}, {"loading_screen", 100}}};
  else ReadJsonText(kept, _observability);
}

// Replaces the settings as a whole and keeps them as the JSON that ReadObservability reads at the
// next start.
void QRDHelper::UpdateObservability(const QrdObservability& settings) {
  _observability = settings;
  preferences().SetText(kObservability, WriteJson(settings).Dump());
}

// Null means that this one isn't traced, and callers must expect it. The percent decides by a
// throw: at 30, a 29 is traced and a 30 isn't. The test for a missing event has to stand before
// the throw, which reads the event.
Music::QRD::Span QRDHelper::CreateActivity(std::string_view name) const {
  const auto event = std::ranges::find(_observability.events, name, &QrdObserveEvent::name);
  if (!_observability.enable || event == _observability.events.end() ||
      Dice().Range(0, 100) >= event->percent)
    return nullptr;
  const Music::QRD::Span span = Music::QRD::Activity::Begin(name);
  span->PresamplingWithValue(1);
  span->Trace().service_name = SERVICE_NAME;
  return span;
}

// Throws no dice of its own: a child is traced when its parent is, and a null parent gives a null
// child.
Music::QRD::Span QRDHelper::CreateChildActivity(std::string_view name, const Music::QRD::Span& parent) const {
  return parent && _observability.enable ? parent->CreateChildWithServiceName(name, SERVICE_NAME) : nullptr;
}
