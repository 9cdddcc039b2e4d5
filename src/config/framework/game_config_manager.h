#pragma once

#include <memory>
#include <optional>

#include "config/framework/feature_config.h"
#include "config/framework/game_info.h"
#include "config/framework/sdk_choices.h"
#include "config/framework/sound_assets.h"

namespace Norq::GameConfig {

// The authored settings that ship with the game. They are only read.
struct GameConfigManager : std::enable_shared_from_this<GameConfigManager> {
  static std::shared_ptr<GameConfigManager> LoadFromResource();
  // That of this run, loaded when it is first asked for.
  static GameConfigManager& Shared();

  // Loads what is still empty. Afterwards the game info and the features are always there, with defaults
  // where the game ships without them; the others may be none.
  void Init() { ValidateProjectConfig(); }
  bool ValidateProjectConfig();  // answers whether it loaded something

  std::shared_ptr<GameConfig::GameInfo> GameInfo;
  std::shared_ptr<GameConfig::FeatureConfig> FeatureConfig;
  std::shared_ptr<SpinOff::Runtime::BaseAdSdk> AdSdk;
  std::shared_ptr<Norq::SDKInfoSO> SDKInfoSO;
  std::shared_ptr<GameConfig::ActionPhraseSoundSO> ActionPhraseSoundSO;

  // Of the project's build settings, which an installed game doesn't have; the game itself asks
  // GameSettingInitial::bDevMode.
  bool IsDevMode();
  void SetIsDevMode(bool isDevMode);

 private:
  std::optional<bool> isDevMode_;
};

}  // namespace Norq::GameConfig
