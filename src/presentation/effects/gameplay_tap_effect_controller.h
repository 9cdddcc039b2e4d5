#pragma once

#include <array>

#include "engine/scene/scenes.h"
#include "presentation/effects/game_play_tap_effect.h"

enum class TapEffectType : int32_t { ShortTile, MoodChangeTile, TileFlick };
inline constexpr int kTapEffectTypes = 3;

struct TapEffectData {
  TapEffectType Type = TapEffectType::ShortTile;
  Ref<Template> Prefab;  // a GamePlayTapEffect
  float EffectDuration = 0;
};

// Which effect a kind of tile gets.
struct GameplayTapEffectConfig {
  std::vector<TapEffectData> TapEffectDict;
  bool isSimpleTapEffectOn = false;  // as the controller found the switch when it was enabled

  // None for a kind without an effect, or with one that is switched off.
  const TapEffectData* TryGetTapEffect(TapEffectType type) const;
  bool IsTapEffectPrefabEnable(const Template* prefab) const;
};

// Puts light on each tile that is touched. Effects come from a pool that grows when all are busy.
class GameplayTapEffectController : public Component {
  DESCRIBED;

 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Found {
    GamePlayTapEffect* effect = nullptr;
    const TapEffectData* data = nullptr;
  };

  void OnTileHit(TileBase& tile, Vec3 place);
  Found GetTapEffect(TileBase& tile);
  Found GetEffect(TapEffectType type);
  Found GetEffectAt(TapEffectType type, const TileBase& tile);
  GamePlayTapEffect* GetEffectObject(const TapEffectData& data);
  GamePlayTapEffect* CreateNewEffectObject(const TapEffectData& data);
  void OnEffectComplete(GamePlayTapEffect& effect);

  GameplayTapEffectConfig _config;
  Ref<SceneObject> _parentTransform;
  std::array<std::vector<Ref<GamePlayTapEffect>>, kTapEffectTypes> _gameplayTapEffectPool;
};
