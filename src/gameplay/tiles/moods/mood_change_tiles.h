#pragma once

#include "engine/draw/particles.h"
#include "engine/sound/clip.h"
#include "gameplay/tiles/tile_base.h"

// What marks a change of the song's mood, and what its tap sounds like.

// The sounds of such taps, by mood. That of mood 0 stands in for those that are missing.
struct MoodTaps {
  struct Sound {
    Ref<AudioClip> Clip;
    float Average_dBs = 0;
  };
  std::map<int, Sound> _tapSFXDict;

  MoodTaps();
  // That many decibels below the song.
  void Play(std::optional<int> mood, float below) const;
  // 1 where one of the levels isn't known.
  static float Gain(float tap, float song, float below);
};

namespace Orvane {

// Shows only the inner edge of its picture.
class InnerSpriteOutline : public Component {
  DESCRIBED;

 public:
  void AddTexturePadding();  // anew for each picture
  void OnCreated() override;

 private:
  Ref<SpriteRenderer> _spriteRenderer;  // none: the one beside it
  int padding = -1;                     // pixels
};

// A tile of its own for the change; it brings the mood when it is tapped.
class TileMoodChange : public TileBase {
  DESCRIBED;

 public:
  TileKind Kind() const override { return TileKind::MoodChange; }
  void Setup(std::shared_ptr<Cantrel::NoteData> note, const TileSetup& setup) override;
  void SetSize(float sizeX, float sizeY) override;
  void Hit(Vec3 worldPosition) override;
  bool IsYInsideTouchableRange(Vec3 point) const override;
  float GetYTop() const override { return Bottom() + GetSizeRender().y; }
  void LoseEffect() override;
  Vec2 GetSizeRender() const override;
  float GetCompletePercent() const override { return isHit ? 1 : 0; }
  void OnCreated() override;

 private:
  void OnTap();
  void Show(bool shows);

  Ref<SpriteRenderer> _frame, _centerSprite;
  Ref<ParticleSystem> _appearParticleEffect;
};

// Lies over a tile until that is tapped. It goes back to its pool then, or with the tile.
class TileOverlay : public Component {
 public:
  Event<TileOverlay&> OnTapComplete;
  virtual void SetUp(TileBase& tile) = 0;
};

// Marks any short or long tile on which a mood begins.
class TileMoodChangeOverlay : public TileOverlay {
  DESCRIBED;

 public:
  void SetUp(TileBase& tile) override;
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnTap(TileBase& tile, Vec3 place);
  void SetSize(float sizeX, float sizeY);
  void CopyLook(const TileBase::Look& look);
  static void MoveBottomUp(SpriteRenderer& line, Vec3 to);

  Ref<TileBase> tile_;
  Ref<SpriteRenderer> _sprite, _spriteLine;  // as on the tile
  Ref<SpriteRenderer> _frame, _centerSprite;
  Ref<ParticleSystem> _appearParticleEffect;
  Ref<InnerSpriteOutline> _outlineTexturePreprocessor;
};

}  // namespace Orvane
