#pragma once

#include "config/remote/config_blocks.h"
#include "engine/scene/scenes.h"
#include "engine/sound/clip.h"
#include "gameplay/tiles/short/tile_short.h"
#include "ui/visual_state/visual_state.h"

// A key of the rows after a song: it carries a coin or a diamond, and can't be lost.
class BonusTile : public TileShort {
  DESCRIBED;

 public:
  std::function<void(BonusTile&)> OnOutOfScreen;

  BonusTile() { noteData = std::make_shared<Cantrel::NoteData>(); }
  void Setup(float startX, float startY, int index, bool isDiamond);
  void DoHitEffect(Vec3 worldPosition) override;
  void OnFrame() override;

 private:
  using TileShort::Setup;
  Ref<SpriteRenderer> iconSprite;
  Ref<quillet::vs::VisualState> typeState;  // coin, diamond
  bool outScreen = false;
};

// After the last note rows of such keys follow.
class EndLoopBonusControl : public Component {
  DESCRIBED;

 public:
  Event<> onBegun;  // the first keys are seen

  static bool IsActiveABBonus();

  void CheckAndInitBonusTiles();
  void StartBonusTime();
  bool IsActiveBonusTime() const { return bonusTime; }
  const std::vector<int>& rows() const { return tilePosition; }

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void Begin(int loop);
  void End();
  void Spawn(size_t row);
  BonusTile& GetBonusTile();
  void OnTileBonusHit();

  Ref<Template> tile;
  Ref<SceneObject> title;  // while they come
  Ref<AudioClip> bell;     // of the scale that they ring
  std::vector<Ref<BonusTile>> poolTiles;
  std::vector<Ref<BonusTile>> shown_;
  std::vector<int> tilePosition;                   // keys in each row, the lowest first
  std::vector<std::vector<int>> tileLanePosition;  // the order in which its lanes are filled
  bool bonusTime = false, isOver_ = false, isSeen_ = false;
  float startBonusY = 0, seconds_ = 0;
  int lastLine = -1, tileCount = 0, collected_ = 0;
};
