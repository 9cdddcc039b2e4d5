#pragma once

#include "presentation/cosmetics/theme_normal.h"
#include "presentation/themes/decor.h"

// Themes that answer the player's touches.

namespace Orvane {

// A light goes on behind the stage for a moment.
class ThemeStageNew : public ThemeNormal {
  DESCRIBED;

 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnTileHit(TileBase& tile, Vec3 place);
  Routine hideBackgroundLightVFX();

  Ref<SceneObject> backgroundLightVFX;
};

// A lamp blinks at each touch, in another colour for each mood.
class ThemeStage : public ThemeNormal {
  DESCRIBED;

 public:
  void ChangeBgMainSprite(int mood) override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnTileHit(TileBase& tile, Vec3 place);
  Routine blink();

  Ref<SpriteRenderer> stageLight;
  std::vector<Ref<Sprite>> modeChangeStageLights;
};

}  // namespace Orvane

// The light, and somebody on the stage who changes with the mood.
class ThemeCircular : public Orvane::ThemeStageNew {
  DESCRIBED;

 public:
  void ChangeBgMainSprite(int mood) override;

 private:
  Ref<SpriteRenderer> girlSprite;
  std::vector<Ref<Sprite>> modeChangeGirls;
};
class ThemeGirl : public ThemeCircular {};

// A rock stage: a spectrum that grows with the touches, and an audience that changes behind it.
class ThemeRock : public ThemeController {
  DESCRIBED;

 public:
  void ChangeBgMainSprite(int mood) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void OnChangeActionPhase(Message& message) override;

 private:
  void TileTouched(TileBase& tile, Vec3 place);
  void TileEnded(TileBase& tile, Vec3 place);
  void OnGameEndRound(int round);

  Ref<SceneObject> fireUp, musicNote1, musicNote2;
  Ref<SpectrumController> spectrum;
  std::vector<Ref<SpriteRenderer>> effects;  // take turns
  std::vector<Colour> effectColors;          // by mood
};
