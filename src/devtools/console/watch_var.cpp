/*
 * Enters each watched value in a table by name when it is built and takes it out when it is
 * destroyed, so the console can list what lives now.
 */
#include "devtools/console/watch_var.h"

#include "engine/data/text.h"
#include "game.h"

namespace {
struct WatchTable {
  std::map<std::string, WatchVar*> watched;
};
}  // namespace

WatchVar::WatchVar(std::string given) : name(std::move(given)) {
  if (!PerRun<WatchTable>().watched.emplace(name, this).second)
    throw std::invalid_argument("A variable \"" + name + "\" is watched already");
}

WatchVar::~WatchVar() {
  // Searches by address, so only this object's own entry goes.
  std::erase_if(PerRun<WatchTable>().watched, [this](const auto& entry) { return entry.second == this; });
}

const std::map<std::string, WatchVar*>& WatchVar::All() {
  return PerRun<WatchTable>().watched;
}

std::string WatchFloat::Text() const {
  return engine::ToText(Value);
}
