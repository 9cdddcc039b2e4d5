#pragma once

#include "gameplay/tiles/long/bonus_score_in_long_tile.h"
#include "gameplay/tiles/long/sprite_gradients.h"
#include "gameplay/tiles/tile_config.h"

// Pulses in the hand while long tiles are held: one row of them, however many are held.
class HoldPulse {
 public:
  void Begin(Component& tile);
  void End();
  bool IsOf(const Component& tile) const { return tile_ == &tile; }

 private:
  static Routine C_TransientHaptic();

  Ref<Component> tile_;  // whose routine it is
  RoutineHandle pulse_;
};

// A held note: a head to press, and a body as long as the note. Pressed once it can't lose the run any more;
// held to its end it pays a bonus. How the hold looks is its skin's.
class TileLong : public TileBase {
  DESCRIBED;

 public:
  enum class Type : int32_t { NORMAL, HOLD };

  TileKind Kind() const override { return TileKind::Long; }
  Type TileType() const { return tileType; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetSize(float sizeX, float sizeY) override;
  void UpdatePosition(float deltaTime, float currentCameraSpeed) override;
  void OnPointerDown(const Touch& touch) override;
  void OnPointerUp(const Touch& touch) override;
  void OnHit(const Touch& touch) override;
  void Hit(Vec3 worldPosition) override;
  void DoHitEffect(Vec3 worldPosition) override;
  bool IsTotallyOutOfScreen(float bottomY) const override { return Bottom() + SizeSpriteLong.y < bottomY; }
  // As soon as the head has passed, however long the body is.
  bool IsTouchableAreaOutOfScreen(float bottomY) const override { return Bottom() + tileSizeY < bottomY; }
  bool IsYInsideTouchableRange(Vec3 point) const override;
  float GetYTop() const override { return Bottom() + SizeSpriteLong.y; }
  void LoseEffect() override;
  Vec2 GetSizeRender() const override { return SizeSpriteLong; }
  float GetCompletePercent() const override;
  void OnUnused() override;
  void SetNewLength(float length) override;
  void OnFeverModeActivate(Message& message) override;
  void OnCreated() override;

  // How long a tile is drawn for its note.
  static float LengthOf(const Cantrel::NoteData& note, const TileSetup& setup);

 protected:
  virtual void SetLengthSpriteLong(float length);
  // Shows or hides what only an unfinished tile has.
  virtual void ResetContent(bool /*show*/) {}
  // Each frame of a hold. The finger stays where it is on the screen while the tile passes beneath it.
  virtual void DoUpdateHitEffect(float touchY) = 0;
  virtual float FillTop(float touchY) { return touchY + distanFillNoteWithTouch; }
  // How much of the body was held, in world units.
  float FillHeight() const { return std::clamp(fillTop - Bottom(), 0.0f, SizeSpriteLong.y); }
  virtual void EndHitEffect() { shouldUpdateEffect = false; }
  virtual void CompleteTile();
  // The pulses that tiles of this skin share; none: it has none.
  virtual HoldPulse* Pulse() { return nullptr; }

  // The second tile of a pair is filled with another picture.
  bool IsSecondOfPair() const { return dual_tile && dual_tile->globalIndex < globalIndex; }
  void SetCorrectSpriteEffect();
  static void SetHeight(SpriteRenderer& picture, float height);

  Ref<SpriteRenderer> spriteLong;  // the body; it stands on the tile's lower edge
  Ref<SpriteRenderer> spriteHold;
  Ref<SpriteRenderer> spriteEffect;  // the fill
  Ref<Sprite> s1, s2, s3;            // its pictures: usual, for the second tile of a pair, in a fever
  Ref<SpriteRenderer> mark;          // lies across the place that is judged, until the tile is pressed
  Ref<BonusScoreInLongTile> scoreBonus;
  Ref<SpriteGradient> spriteGradient;
  Ref<AlphaGradient> gradientFever, gradientHold;
  std::vector<Ref<SpriteRenderer>> blinks;  // tinted during a fever
  Colour blinkColor{1, 0, 0.945098f, 1};
  Vec2 SizeSpriteLong;  // its y is the tile's length
  Vec2 paddingTile{0.9896544f, 0.995f};
  bool isUsePadding = true;
  Ref<HitArea> _colliderLongSprite;

  bool shouldUpdateEffect = false;    // it is being held
  float distanFillNoteWithTouch = 1;  // the fill's top stands that far above the finger
  float fillTop = 0;                  // up to where it was held

 private:
  void UpdateColors();
  void UpdateFeverGradients(bool isDone);
  void SetColorDefault();
  void ApplyColorToRenderer(TileConfigItem& item);
  void ShowFever();

  Type tileType = Type::NORMAL;
  Vec2 posScreen;  // where the finger went down
  std::optional<int> finger;
};

// The usual long tile: while it is held, a fill grows up its body with the finger.
class TileLongDefault : public TileLong {
  DESCRIBED;

 public:
  void SetSize(float sizeX, float sizeY) override;
  void DoHitEffect(Vec3 worldPosition) override;
  Look GetLook() const override { return {spriteLong.Get(), spriteLine.Get()}; }
  void OnCreated() override;

 protected:
  void SetLengthSpriteLong(float length) override;
  // How far below the tile's top the guide line ends.
  virtual float GetSpriteLineOffsetY() const { return tileSizeY / 3; }
  void ResetContent(bool show) override;
  void DoUpdateHitEffect(float touchY) override;
  void EndHitEffect() override;
  HoldPulse* Pulse() override { return &PerRun<HoldPulse>(); }

  Ref<SpriteRenderer> spriteCircle, spriteLine;

 private:
  Ref<SceneObject> blinkEffect;  // rides on the fill's top
  Ref<SceneObject> effectTouch;  // a ring around the finger
  Ref<Orvane::EffectPlayer> completeHeadEffect;
};
