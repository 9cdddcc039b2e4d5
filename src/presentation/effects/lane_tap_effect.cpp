/*
 * Lights a lane when a tile in it is hit or when the first finger goes down in it. The controller
 * builds one light per lane between the field's left and right edges, and rebuilds them when the
 * lane size is calculated anew. A tile hit brings its own lane number, while a bare touch is
 * converted to world space and matched to a lane by its x. Both ways end in PlayEffect, which
 * moves the light to the height of the perfect line and starts its animation.
 */
#include "presentation/effects/lane_tap_effect.h"

#include "config/framework/game_config_manager.h"
#include "config/framework/offload_features_manager.h"
#include "engine/data/describe.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(LaneTapEffect) {
  field("_animator", &LaneTapEffect::_animator).Required();
  field("_mainSpriteRenderer", &LaneTapEffect::_mainSpriteRenderer).Required();
  field("_leftBorder", &LaneTapEffect::_leftBorder);
  field("_rightBorder", &LaneTapEffect::_rightBorder);
}
DESCRIBE(LaneTapEffectController) {
  field("_gamePlayCore", &LaneTapEffectController::_gamePlayCore).Required();
  field("_laneTapEffectPrefab", &LaneTapEffectController::_laneTapEffectPrefab).Required();
  field("_parentTransform", &LaneTapEffectController::_parentTransform).Required();
}

namespace {
constexpr float kBorderInset = 0.03f;
}

void LaneTapEffect::SetYPosition(float y) {
  OrvHelpers::SetY(object(), y);
}

void LaneTapEffect::SetSize(float width) {
  // Only the width changes. For a width of 1.2 the borders stand at -0.57 and 0.57, just inside
  // the ends.
  if (_mainSpriteRenderer) _mainSpriteRenderer->size = {width, _mainSpriteRenderer->LocalBounds().height};
  if (_leftBorder) _leftBorder->SetLocalPosition({kBorderInset - width / 2, 0});
  if (_rightBorder) _rightBorder->SetLocalPosition({width / 2 - kBorderInset, 0});
}

void LaneTapEffectController::OnEnabled() {
  using Norq::GameConfig::GameConfigManager;
  const bool isIncluded = OffloadFeaturesManager::Instance()->IsIncluded(OffloadFeatureType::LaneTapVFX);
  if (!_gamePlayCore || !isIncluded || !GameConfigManager::Shared().FeatureConfig->LaneTapEffect.IsEnabled())
    return object().SetActive(false);
  OnLaneSizeCalculated();
  _gamePlayCore->OnLaneSizeCalculated.Add(this, &LaneTapEffectController::OnLaneSizeCalculated);
  _gamePlayCore->OnTileHit_PointerDown.Add(this, &LaneTapEffectController::OnTileHit);
}

void LaneTapEffectController::OnDisabled() {
  if (!_gamePlayCore) return;
  _gamePlayCore->OnLaneSizeCalculated.Remove(this, &LaneTapEffectController::OnLaneSizeCalculated);
  _gamePlayCore->OnTileHit_PointerDown.Remove(this, &LaneTapEffectController::OnTileHit);
}

float LaneTapEffectController::LaneWidth() const {
  return (_gamePlayCore->right->Position().x - _gamePlayCore->left->Position().x) / GamePlayCore::MAX_LANE;
}

void LaneTapEffectController::OnLaneSizeCalculated() {
  // The list is emptied first, because an index in it is a lane number and old lights would shift
  // the new ones.
  for (const Ref<LaneTapEffect>& light : std::exchange(_laneTapEffects, {})) {
    if (light) Destroy(light->object());
  }
  if (!_laneTapEffectPrefab) return;
  const float width = LaneWidth(), left = _gamePlayCore->left->Position().x;
  for (int lane = 0; lane < GamePlayCore::MAX_LANE; ++lane) {
    SceneObject& made = Instantiate(*_laneTapEffectPrefab, _parentTransform.Get());
    auto* const light = made.Get<LaneTapEffect>();
    if (!light) return Destroy(made);
    // The half puts it in the middle: with a left edge of -2 and a width of 1, lane 0 is centred
    // at -1.5.
    light->SetPosition(
        {left + width * (float(lane) + 0.5f), _gamePlayCore->perfectLine->Position().y, made.Position().z});
    light->SetSize(width);
    _laneTapEffects.emplace_back(light);
  }
}

int LaneTapEffectController::CalculateLaneIndex(Vec3 place) const {
  const float width = LaneWidth(), left = _gamePlayCore->left->Position().x;
  for (int lane = 0; lane < GamePlayCore::MAX_LANE; ++lane) {
    // A place on a border belongs to the lane on its right, and the right edge of the field to
    // none.
    if (left + width * float(lane) <= place.x && place.x < left + width * float(lane + 1)) return lane;
  }
  return -1;
}

void LaneTapEffectController::PlayEffect(int lane, float y) {
  // Drops the -1 of CalculateLaneIndex, and lanes for which no light was made.
  if (lane < 0 || size_t(lane) >= _laneTapEffects.size() || !_laneTapEffects[size_t(lane)]) return;
  LaneTapEffect& light = *_laneTapEffects[size_t(lane)];
  light.SetYPosition(y);
  light.PlayEffect();
}

void LaneTapEffectController::OnTileHit(TileBase& tile, Vec3) {
  PlayEffect(tile.lane, _gamePlayCore->perfectLine->Position().y);
}

// A touch beside all tiles lights its lane too.
void LaneTapEffectController::OnFrame() {
  if (!_gamePlayCore || !_gamePlayCore->isPlaying || _gamePlayCore->isEnded) return;
  // Only the frame of the press counts, so a held finger does not start the light again.
  if (Fingers().empty() || Fingers().front().phase != FingerPhase::Pressed) return;
  const Vec3 place = _gamePlayCore->cam->ToWorld(Fingers().front().position);
  PlayEffect(CalculateLaneIndex(place), _gamePlayCore->perfectLine->Position().y);
}
