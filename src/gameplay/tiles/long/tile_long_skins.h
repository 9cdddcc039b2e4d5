#pragma once

#include "gameplay/tiles/long/tile_long.h"
#include "gameplay/tiles/moods/mood_icons.h"

// The usual long tile with a shorter guide line.
class TileLongSquidGame : public TileLongDefault {
 protected:
  float GetSpriteLineOffsetY() const override { return tileSizeY / 1.2f; }
};

// A long tile whose fill only grows, with particles around the finger and icons that may follow the song's
// mood.
class TileLongCustom : public TileLong {
  DESCRIBED;

 public:
  void SetSize(float sizeX, float sizeY) override;
  void DoHitEffect(Vec3 worldPosition) override;
  Look GetLook() const override { return {spriteLong.Get(), spriteLine.Get()}; }

 protected:
  void SetLengthSpriteLong(float length) override;
  void ResetContent(bool show) override;
  void DoUpdateHitEffect(float touchY) override;
  void EndHitEffect() override;

  Ref<SpriteRenderer> spriteLine;

 private:
  Ref<ParticleSystem> effectTouch, effectEndTouch;  // while it is held, and where that ended
  bool setSizeTouchEffect = false;                  // they are as wide as the tile
  Ref<MoodIcons> moodIcons;
};

// The same with a fill that follows the tile, down too, and one effect on its top.
class TileLongIndependenceDay : public TileLongCustom {
  DESCRIBED;

 public:
  void DoHitEffect(Vec3 worldPosition) override;

 protected:
  void ResetContent(bool show) override;
  void DoUpdateHitEffect(float touchY) override;
  void EndHitEffect() override;

 private:
  Ref<SceneObject> effectTouch1;
};

// A long tile that is used up from below at the height where its head was when the hold began. It pays no
// bonus. Its body hangs from its upper end.
class TileLongCustomMeow : public TileLong {
  DESCRIBED;

 public:
  void SetSize(float sizeX, float sizeY) override;
  void DoHitEffect(Vec3 worldPosition) override;
  float GetYTop() const override { return TileLong::GetYTop() - kLeftOver; }
  void OnDestroyed() override;

 protected:
  void SetLengthSpriteLong(float length) override;
  float FillTop(float touchY) override;
  void DoUpdateHitEffect(float touchY) override;
  void EndHitEffect() override;
  void CompleteTile() override;
  HoldPulse* Pulse() override;

 private:
  static constexpr float kLeftOver = 4;  // world units that needn't be held

  std::optional<float>
      distanceStartEffectNote;  // from the finger down to the tile's lower edge, as the hold began
  Ref<ParticleSystem> FxHitTile, FxHitTileLongEnd;
  Ref<ParticleSystem> CatGlow1, CatGlow2;  // as wide as the tile
  Ref<SpriteRenderer> headTile, spriteEffectOverLay;
  bool checkSetSizeTile = false;
};

namespace Orvane {

// A long tile with a line through its middle. Its picture may be scaled; its hit box isn't.
class TileLongCircular : public TileLongDefault {
  DESCRIBED;

 public:
  void SetBoxSize(float sizeX, float sizeY, float offsetY) override;

 private:
  void FixHitBoxSize(float sizeX, float sizeY, float offsetY);
  void UpdateTile();

  Ref<SpriteRenderer> middleLineSprite;
};

// A long tile with a marker that follows the finger.
class TileLongCapybara : public TileLongCustom {
  DESCRIBED;

 public:
  void SetSize(float sizeX, float sizeY) override;
  void DoHitEffect(Vec3 worldPosition) override;

 protected:
  void SetLengthSpriteLong(float length) override;
  void DoUpdateHitEffect(float touchY) override;
  void EndHitEffect() override;

 private:
  Ref<SceneObject> _spriteTouchEffect;
};

// A long tile with a row of dots.
class TileLongAnime : public TileLongDefault {
  DESCRIBED;

 protected:
  void SetLengthSpriteLong(float length) override;

 private:
  SceneObject& GetPoolDot(size_t index);

  Ref<SceneObject> _noteLongDot;  // what they are copies of
  std::vector<Ref<SceneObject>> _noteLongDotList;
};

}  // namespace Orvane
