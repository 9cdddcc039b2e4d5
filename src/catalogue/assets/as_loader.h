#pragma once

#include <functional>
#include <string>

#include "engine/scene/scenes.h"
#include "game.h"

namespace Orvane {

enum class LoadingState : int32_t { Idle, Loading, Error, Loaded };

// Loads one template after another from a folder of the asset bundles. Callbacks may be set while it loads.
class ASLoader : public Tracked {
 public:
  explicit ASLoader(std::string prefix) : prefix_(std::move(prefix)) {}

  void StartLoad(std::string_view id);
  ASLoader& OnError(std::function<void(const std::string&)> callback);
  ASLoader& OnLoaded(std::function<void(Ref<Template>)> callback);
  ASLoader& OnProgress(std::function<void(float)> callback);
  LoadingState state() const { return state_; }

 private:
  std::string prefix_;
  LoadingState state_ = LoadingState::Idle;
  std::function<void(const std::string&)> onError_;
  std::function<void(Ref<Template>)> onLoaded_;
  std::function<void(float)> onProgress_;
};

// The effects of the chorus.
struct ChorusASLoader : ASLoader {
  ChorusASLoader() : ASLoader("chorus") {}
};

}  // namespace Orvane
