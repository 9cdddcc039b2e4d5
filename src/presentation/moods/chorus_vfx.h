#pragma once

#include "base/bus/message_bus.h"
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "gameplay/tiles/tile_base.h"

struct OnTileHit_PointerDownArgs;

namespace Orvane {

// What a theme shows while the song is in its chorus: light at both borders and on the perfect line, a burst
// at each hit, and perhaps tiles of its own.
class ChorusVFX : public Component {
  DESCRIBED;

 public:
  std::vector<Ref<TileBase>> GetTiles() const { return _tiles; }
  void SetPerfectLineRoot(SceneObject* root) { _perfectLineRoot = root; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  void OnTileHit(const OnTileHit_PointerDownArgs& hit);

  Ref<ParticleSystem> _leftEffect, _rightEffect;
  std::vector<Ref<ParticleSystem>> _enableEffect, _hitEffect;
  Ref<SceneObject> _leftRoot, _rightRoot;             // stand on the field's borders
  std::vector<Ref<SceneObject>> _perfectLineContent;  // stay on the perfect line
  std::vector<Ref<TileBase>> _tiles;
  Ref<SceneObject> _perfectLineRoot;
};

// A picture that changes together with the theme's background.
class ChangeSpriteByEvent : public Component {
  DESCRIBED;

 public:
  void SetSpriteTile(int index);
  void OnCreated() override;

 private:
  void OnChangeSprite(Message& message);

  Ref<SpriteRenderer> spriteTile;
  std::vector<Ref<Sprite>> arrSprTile;  // by background
};

}  // namespace Orvane
