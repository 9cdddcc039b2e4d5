#pragma once

#include <memory>
#include <string>

#include "engine/data/describe.h"
#include "engine/files/resources.h"
#include "game.h"

// A described record that ships as "so/NAME.json", read when it is first asked for. None where it is missing,
// which the log says once.
template <class T>
T* SettingsAsset(const std::string& name, void (*prepare)(T&) = nullptr) {
  struct Shared {
    bool isTried = false;
    std::unique_ptr<T> asset;
  };
  Shared& shared = PerRun<Shared>();
  if (std::exchange(shared.isTried, true)) return shared.asset.get();
  const Ref<TextAsset> text = LoadResource<TextAsset>("so/" + name);
  auto asset = std::make_unique<T>();
  if (text && ReadJsonText(text->text, *asset)) {
    if (prepare) prepare(*asset);
    shared.asset = std::move(asset);
  } else {
    LogWarning("Resources not found: " + name);
  }
  return shared.asset.get();
}
