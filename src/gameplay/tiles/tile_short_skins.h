#pragma once

#include "gameplay/tiles/mood_icons.h"
#include "gameplay/tiles/tile_short.h"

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
