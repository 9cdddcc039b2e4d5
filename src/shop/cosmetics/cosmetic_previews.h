#pragma once

#include "gameplay/tiles/short/object_effect_tile.h"
#include "presentation/cosmetics/scale_to_fill.h"

// What the cosmetics shop shows of a theme: its room, with the lines between the lanes.
class PreviewThemeShop : public Component {
 public:
  Ref<ScaleToFill> _scaleToFill;
  Ref<SceneObject> line, leftObj, rightObj;  // a line, and the edges of the field
  void InitWithCamera(Camera& camera);
};

// What it shows of a tile set: a short tile and a long one, which are hit over and over.
class PreviewTileShop : public Component {
 public:
  std::vector<ObjectEffectTile> shortEffects, longEffects;
  Ref<SpriteRenderer> spriteEffect;                // fills the long tile while it is held
  std::vector<Ref<SceneObject>> followEffects;     // ride on its upper end
  std::vector<Ref<SceneObject>> needCorrectScale;  // grow with the preview
  float beforeHit1 = 0.5f, afterHit1 = 0.75f, afterHit2 = 1, tweening = 0.5f;  // seconds
  float height = 5;                                                            // of the filling at its end
  bool isLoop = true;

  void Play();
  void Resize();
  void UpdateLongTile(float newHeight);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { StopAllRoutines(); }

 private:
  Routine IEPlay();
  Routine IEUpdate();
  void Hit(std::vector<ObjectEffectTile>& effects);
  void SetupShort();
  void SetupLong();

  std::vector<Vec2> madeWith_;  // the scales of those that need correction
};
