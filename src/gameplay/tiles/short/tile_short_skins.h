#pragma once

#include "gameplay/tiles/moods/mood_icons.h"
#include "gameplay/tiles/short/tile_short.h"

// A short tile with effects of its own for a hit, and an icon that may follow the song's mood.
class TileShortCustom : public TileShort {
  DESCRIBED;

 public:
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void DoHitEffect(Vec3 worldPosition) override;

 private:
  std::vector<ObjectEffectTile> effectObjects;
  std::vector<Ref<SpriteRenderer>> resizeWithMainSprite;
  bool isSetalphaTile = false;  // it can still be seen after a hit
  Ref<MoodIcons> moodIcons;
};

// A short tile that goes at once when it is hit: its lane flashes, and particles stay on the screen.
class TileShortCustomMeow : public TileShort {
  DESCRIBED;

 public:
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetBoxSize(float sizeX, float sizeY, float offsetY) override;
  void DoHitEffect(Vec3 worldPosition) override;
  void OnDestroyed() override;

 private:
  Ref<ParticleSystem> FxHitTile;
  Ref<SpriteRenderer> spriteEffectOverLay;
};

namespace Orvane {

// A short tile that gives way to an effect of its own when it is hit.
class TileShortBoy : public TileShort {
  DESCRIBED;

 public:
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void DoHitEffect(Vec3 worldPosition) override;

 private:
  ObjectEffectTile TapVFX;
};

// The same with a dotted line to the next tile.
class TileShortCircular : public TileShortBoy {
  DESCRIBED;

 public:
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void DoHitEffect(Vec3 worldPosition) override;

 private:
  Ref<SceneObject> dotLine;
};
class TileShortNGE : public TileShortCircular {};

// A short tile with an icon that grows dim when it is hit.
class TileShortCapybara : public TileShort {
  DESCRIBED;

 public:
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void DoHitEffect(Vec3 worldPosition) override;

 private:
  Ref<SpriteRenderer> _capyBaraIconDecor;
};

}  // namespace Orvane
