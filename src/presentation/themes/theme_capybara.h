#pragma once

#include "engine/draw/animator.h"
#include "presentation/cosmetics/theme_normal.h"

namespace Orvane {

// Who sits at the end of a lane. It nods at each touch there, and goes on nodding while a tile is held. How
// it does that is its animator's: the states Rest, Nod and Hold.
class ThemeCapybaraAnimDecor : public Component {
  DESCRIBED;

 public:
  void Play() { _animation->Play(isLooping_ ? "Hold" : "Nod"); }
  void Stop();
  void SetLoop(bool loop) { isLooping_ = loop; }
  void SetLightEffectColor(Colour colour) { _lightEffect->colour = colour; }

 private:
  Ref<Animator> _animation;
  Ref<SpriteRenderer> _lightEffect;
  bool isLooping_ = false;
};

// A hot spring with somebody at the end of each lane.
class ThemeCapybara : public ThemeNormal {
  DESCRIBED;

 public:
  void ChangeBgMainSprite(int mood) override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void ReplacePerfectLineVisual() override {}  // it brings its own
  void InitThemeVisual() override;

 private:
  void SetUpPerfectlineDecor();
  void SetUpCapyAnimDecor();
  void OnTileHitStart(TileBase& tile, Vec3 place);
  void OnTileHitComplete(TileBase& tile);
  void OnTileHitEnd(TileBase& tile, Vec3 place);
  ThemeCapybaraAnimDecor* DecorOf(const TileBase& tile) const;

  Ref<SceneObject> _capyHeadDecor;  // looks over the perfect line
  Ref<SpriteRenderer> _bottomBlur;
  // By mood; those without one of their own take the first.
  std::vector<Colour> _perfectLinePhaseColor, _bottomBlurColors, _capyAnimHilightColors;
  std::vector<Ref<ThemeCapybaraAnimDecor>> _animDecors;  // by lane
  std::vector<Ref<SpriteRenderer>> _perfectLineSprites;
};

}  // namespace Orvane
