#pragma once

#include "engine/draw/animator.h"
#include "engine/scene/scenes.h"
#include "gameplay/tiles/tile_base.h"

// The light of one lane. Its animator has the state "LaneTapEffect".
class LaneTapEffect : public Component {
  DESCRIBED;

 public:
  void PlayEffect() {
    if (_animator) _animator->Play("LaneTapEffect");
  }
  void SetPosition(Vec3 place) { object().SetPosition(place); }
  void SetYPosition(float y);
  void SetSize(float width);

 private:
  Ref<Animator> _animator;
  Ref<SpriteRenderer> _mainSpriteRenderer;
  Ref<SceneObject> _leftBorder, _rightBorder;
};

// Lights the lane of each touch, where the perfect line crosses it.
class LaneTapEffectController : public Component {
  DESCRIBED;

 public:
  void PlayEffect(int lane, float y);
  int CalculateLaneIndex(Vec3 place) const;  // 0 to 3 from the left, or -1

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void OnLaneSizeCalculated();
  void OnTileHit(TileBase& tile, Vec3 place);
  float LaneWidth() const;

  Ref<GamePlayCore> _gamePlayCore;
  Ref<Template> _laneTapEffectPrefab;
  Ref<SceneObject> _parentTransform;
  std::vector<Ref<LaneTapEffect>> _laneTapEffects;
};
