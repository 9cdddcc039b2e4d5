/*
 * Turns the JSON text of a player's test option into a T and keeps it for later reads. Init has to
 * run first, as CurrentConfig is null until then.
 */
#pragma once

#include <memory>
#include <string>

#include "config/abtest/abtest_controller.h"
#include "engine/app/log.h"
#include "engine/data/describe.h"

// The settings that the player's option of one test carries, or others for who isn't in it.
template <class T>
class ABConfigLoader {
 public:
  const std::shared_ptr<T>& Init(ABName abName, std::shared_ptr<T> defaultConfig = nullptr) {
    // The default counts only while nothing is held; later calls keep the present settings if the
    // option has no text.
    if (!currentConfig_) currentConfig_ = defaultConfig ? std::move(defaultConfig) : std::make_shared<T>();
    const std::string text = AbtestController::Instance()->GetDataOptionAb(abName);
    if (text.empty()) return currentConfig_;
    // Reading into a fresh T keeps the former settings whole when the read fails.
    auto config = std::make_shared<T>();
    const engine::Json json = engine::Json::Parse(text).value;
    if (engine::ReadJson(json, *config, {.textIsValue = true})) {
      currentConfig_ = std::move(config);
    } else {
      engine::LogError("[Editor] Cannot parse json config: " + std::string(engine::EnumName(abName)));
    }
    return currentConfig_;
  }
  const std::shared_ptr<T>& CurrentConfig() const { return currentConfig_; }

 private:
  std::shared_ptr<T> currentConfig_;
};
