#pragma once

#include "engine/draw/animator.h"
#include "engine/input/touch.h"
#include "gameplay/field/game_play_core.h"

// A gift that travels beside a tile. It is no tile: nobody judges it, and who misses it loses nothing.
class TileBonus : public Component, public TouchTarget {
  DESCRIBED;

 public:
  bool IsInUse() const { return isSetup && tileFocus; }
  const Ref<TileBase>& Focus() const { return tileFocus; }
  void Setup(TileBase& tile);
  void CheckMeForChangeFos(const TileBase& tile);  // the tile has moved
  void CheckMeRemove(const TileBase& tile);        // it is gone
  void ResetTile();
  static int GetLane(int lane) { return GamePlayCore::GetDualLane(lane); }
  Vec3 GiftPlace() const { return bonusSprite->object().Position(); }

  void OnFrame() override;

 private:
  void OnPressed(const Touch& touch) override;
  void Place();

  Ref<SpriteRenderer> bonusSprite;
  Ref<HitArea> hitBox;
  Ref<TileBase> tileFocus;
  bool isSetup = false;
};

// Up to three gifts in a song: one in its first loop, the others in the second.
class BonusTileManager : public Component {
  DESCRIBED;

 public:
  static Event<TileBonus&>& OnTileBonus_Hit();

  void OnSetupBonusTile();
  const std::vector<int>& chosenTiles() const { return cacheIndexRandom; }
  void OnFirstFrame() override;

 private:
  void ActiveBonusBoxEvent();
  void OntileSetupTileEvent(TileBase& tile);
  void OnChangePosTileForSync(TileBase& tile);
  void OnRemoveTileForSync(TileBase& tile);
  void OnHit(TileBonus& box);
  void PlayEffectHitBonus(const TileBonus& box);
  void TopShow();

  bool isActiveBonusBox = false;
  std::vector<int> cacheIndexRandom;  // the tiles that bring a gift; -1: none
  size_t currBonusIndex = 0;
  std::vector<Ref<TileBonus>> tileBonus;
  std::vector<Ref<SceneObject>> tileEffect;  // fly to the counter
  Ref<SceneObject> topAddBonus, topMove, uiCounter;
  Ref<SpriteRenderer> counterSpr;
  std::vector<Ref<Sprite>> numbers;  // 1 to 3
  float posXWithRatio = 1.2f;        // from the right border
};
