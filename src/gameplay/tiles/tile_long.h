#pragma once

#include "gameplay/tiles/bonus_score_in_long_tile.h"

// A held note: a head to press, and a body as long as the note. Pressed once it can't lose the run any more;
// held to its end it pays a bonus.
class TileLong : public TileBase {
  DESCRIBED;

 public:
  enum class Type : int32_t { NORMAL, HOLD };

  TileKind Kind() const override { return TileKind::Long; }
  Type TileType() const { return tileType; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetSize(float sizeX, float sizeY) override;
  void OnHit(const Touch& touch) override;
  void DoHitEffect(Vec3 worldPosition) override;
  bool IsTotallyOutOfScreen(float bottomY) const override { return GetYTop() < bottomY; }
  // As soon as the head has passed, however long the body is.
  bool IsTouchableAreaOutOfScreen(float bottomY) const override { return Bottom() + tileSizeY < bottomY; }
  bool IsYInsideTouchableRange(Vec3 point) const override;
  float GetYTop() const override { return Bottom() + SizeSpriteLong.y; }
  void LoseEffect() override;
  Vec2 GetSizeRender() const override { return SizeSpriteLong; }
  float GetCompletePercent() const override { return isHit ? 1 : 0; }
  void SetNewLength(float length) override;
  void OnFeverModeActivate(Message& message) override;
  void OnCreated() override;

  // How long a tile is drawn for its note.
  static float LengthOf(const Cantrel::NoteData& note, const TileSetup& setup);

 protected:
  virtual void SetLengthSpriteLong(float length);

  Ref<SpriteRenderer> spriteLong;  // the body; it stands on the tile's lower edge
  Ref<SpriteRenderer> spriteHold;
  Ref<BonusScoreInLongTile> scoreBonus;
  std::vector<Ref<SpriteRenderer>> blinks;  // tinted during a fever
  Colour blinkColor{1, 0, 0.945098f, 1};
  Vec2 SizeSpriteLong;  // its y is the tile's length
  Vec2 paddingTile{0.9896544f, 0.995f};
  bool isUsePadding = true;

 private:
  void TintBlinks();

  Type tileType = Type::NORMAL;
  Ref<HitArea> _colliderLongSprite;
};

// The usual long tile: while it is held, a fill grows up its body with the finger.
class TileLongDefault : public TileLong {
  DESCRIBED;

 public:
  void SetSize(float sizeX, float sizeY) override;
  void UpdatePosition(float deltaTime, float currentCameraSpeed) override;
  void OnPointerUp(const Touch& touch) override;
  void DoHitEffect(Vec3 worldPosition) override;
  float GetCompletePercent() const override;
  void OnUnused() override;
  void OnCreated() override;

 protected:
  void SetLengthSpriteLong(float length) override;
  // How far below the tile's top the guide line ends.
  virtual float GetSpriteLineOffsetY() const { return tileSizeY / 3; }
  virtual void EndHitEffect();

 private:
  void ResetContent(bool show);
  void SetCorrectSpriteEffect();
  void CompleteTile();

  Ref<SpriteRenderer> spriteEffect;  // the fill
  Ref<Sprite> s1, s2, s3;            // its pictures: usual, for the second tile of a pair, in a fever
  Ref<SceneObject> blinkEffect;      // rides on the fill's top
  Ref<SpriteRenderer> spriteCircle, spriteLine;
  Ref<SceneObject> effectTouch;  // a ring around the finger
  Ref<Orvane::EffectPlayer> completeHeadEffect;
  Vec2 posScreen;  // where the finger went down
  bool shouldUpdateEffect = false;
  float distanFillNoteWithTouch = 1;  // the fill's top stands that far above the finger
  float fillTop = 0;
};
