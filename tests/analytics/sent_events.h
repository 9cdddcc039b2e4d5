#pragma once

#include <string>
#include <vector>

#include "services/local_sink.h"

// The names of the events that a service got since localSink().clear(), in order.
inline std::vector<std::string> SentEvents(std::string_view sink = "analytics") {
  std::vector<std::string> names;
  for (const SinkRecord& record : localSink().records({.kind = "event", .sink = sink}))
    names.push_back(record.name);
  return names;
}
