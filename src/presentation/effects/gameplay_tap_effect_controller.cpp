/*
 * Answers a tile hit with a light that suits the tile, reusing finished lights from a pool per
 * effect type. The hit is turned into an effect type, the config gives the entry for that type,
 * and the pool gives a hidden effect or a new one. The effect is set up or placed from the tile
 * before PlayEffect runs. Its OnComplete comes back here and hides it, and being inactive is what
 * marks it as free.
 */
#include "presentation/effects/gameplay_tap_effect_controller.h"

#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"

using Cantrel::NoteDataType;
using Norq::GameConfig::GameConfigManager;

DESCRIBE_ENUM(TapEffectType) {
  value("ShortTile", TapEffectType::ShortTile);
  value("MoodChangeTile", TapEffectType::MoodChangeTile);
  value("TileFlick", TapEffectType::TileFlick);
}
DESCRIBE(TapEffectData) {
  field("Type", &TapEffectData::Type);
  field("Prefab", &TapEffectData::Prefab);
  field("EffectDuration", &TapEffectData::EffectDuration);
}
DESCRIBE(GameplayTapEffectConfig) {
  field("TapEffectDict", &GameplayTapEffectConfig::TapEffectDict);
}
DESCRIBE(GameplayTapEffectController) {
  field("_config", &GameplayTapEffectController::_config);
  field("_parentTransform", &GameplayTapEffectController::_parentTransform).Required();
}

namespace {
constexpr size_t kReadyEffects = 4;  // of each kind
}

const TapEffectData* GameplayTapEffectConfig::TryGetTapEffect(TapEffectType type) const {
  for (const TapEffectData& data : TapEffectDict) {
    // The first entry of the type decides. One that is switched off gives null without the
    // warning, which is kept for a type that has no entry.
    if (data.Type == type) return IsTapEffectPrefabEnable(data.Prefab.Get()) ? &data : nullptr;
  }
  LogWarning("[GameplayTapEffectConfig] Can't get tap effect " + std::string(EnumName(type)));
  return nullptr;
}

bool GameplayTapEffectConfig::IsTapEffectPrefabEnable(const Template* prefab) const {
  // The switch concerns prefabs with a SimpleTapEffect on their root; an empty prefab passes here
  // and is turned down in CreateNewEffectObject.
  return isSimpleTapEffectOn || !prefab || !prefab->root().Get<SimpleTapEffect>();
}

void GameplayTapEffectController::OnEnabled() {
  _config.isSimpleTapEffectOn = GameConfigManager::Shared().FeatureConfig->SimpleTapEffect.IsEnabled();
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Add(this, &GameplayTapEffectController::OnTileHit);
  for (const TapEffectData& data : _config.TapEffectDict) {
    // Counts what the pool holds already, so enabling this again adds nothing to a full pool.
    while (_gameplayTapEffectPool[size_t(data.Type)].size() < kReadyEffects) {
      GamePlayTapEffect* const made = CreateNewEffectObject(data);
      // Without a usable prefab the pool would never grow and the loop would not end.
      if (!made) break;
      OnEffectComplete(*made);
    }
  }
}

void GameplayTapEffectController::OnDisabled() {
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnTileHit_PointerDown.Remove(this, &GameplayTapEffectController::OnTileHit);
}

void GameplayTapEffectController::OnTileHit(TileBase& tile, Vec3) {
  const Found found = GetTapEffect(tile);
  if (found.effect) found.effect->PlayEffect(found.data->EffectDuration);
}

GameplayTapEffectController::Found GameplayTapEffectController::GetTapEffect(TileBase& tile) {
  const Cantrel::NoteData& note = *tile.noteData;
  // A mood code outranks the note type, so a single tile that carries one gets the mood change
  // light.
  if (note.MoodCode()) return GetEffectAt(TapEffectType::MoodChangeTile, tile);
  Found found;
  switch (note.type) {
    case NoteDataType::Single:
    case NoteDataType::Dual_Single:
    case NoteDataType::Red_Tile_Single:
    case NoteDataType::Red_Tile_Dual_Single:
      if (!tile.sprite) return {};
      found = GetEffect(TapEffectType::ShortTile);
      if (found.effect) found.effect->SetUp(*tile.sprite);
      // The tile is hidden even when no effect was found.
      tile.sprite->SetAlpha(0);
      return found;
    case NoteDataType::Single_Flick:
    case NoteDataType::Dual_Single_Flick:
      if (!tile.sprite) return {};
      found = GetEffect(TapEffectType::TileFlick);
      if (found.effect) {
        found.effect->SetUp(*tile.sprite);
        // Gives the arrow its direction, which PlayEffect reads later.
        found.effect->SetUp(note);
      }
      tile.sprite->SetAlpha(0);
      return found;
    case NoteDataType::Single_Mood_Change: return GetEffectAt(TapEffectType::MoodChangeTile, tile);
    default: return {};
  }
}

GameplayTapEffectController::Found GameplayTapEffectController::GetEffect(TapEffectType type) {
  const TapEffectData* const data = _config.TryGetTapEffect(type);
  // The entry may be set while the effect is null, so callers test the effect.
  return {data ? GetEffectObject(*data) : nullptr, data};
}

GameplayTapEffectController::Found GameplayTapEffectController::GetEffectAt(TapEffectType type,
                                                                            const TileBase& tile) {
  const Found found = GetEffect(type);
  if (found.effect) found.effect->object().SetPosition(tile.object().Position());
  return found;
}

GamePlayTapEffect* GameplayTapEffectController::GetEffectObject(const TapEffectData& data) {
  for (const Ref<GamePlayTapEffect>& effect : _gameplayTapEffectPool[size_t(data.Type)]) {
    // An empty entry is passed over, and an active effect is still playing.
    if (!effect || effect->object().IsActive()) continue;
    effect->object().SetActive(true);
    return effect.Get();
  }
  return CreateNewEffectObject(data);
}

GamePlayTapEffect* GameplayTapEffectController::CreateNewEffectObject(const TapEffectData& data) {
  if (!data.Prefab) return nullptr;
  SceneObject& made = Instantiate(*data.Prefab, _parentTransform.Get());
  auto* const effect = made.Get<GamePlayTapEffect>();
  if (!effect) {
    Destroy(made);
    return nullptr;
  }
  effect->OnComplete.Add(this, &GameplayTapEffectController::OnEffectComplete);
  _gameplayTapEffectPool[size_t(data.Type)].emplace_back(effect);
  made.SetActive(true);
  return effect;
}

void GameplayTapEffectController::OnEffectComplete(GamePlayTapEffect& effect) {
  // OnEnabled also comes through here with fresh effects, to put them away until they are needed.
  effect.ResetState();
  effect.object().SetActive(false);
}
