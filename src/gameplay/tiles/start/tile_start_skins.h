#pragma once

#include "gameplay/tiles/start/tile_start.h"

// A start tile with a label of its own; the idle effect draws it, where the skin wants it.
class TileStartCustom : public TileStart {
  DESCRIBED;

 public:
  void InitIdleFx(StartTileIdle& idle) override;

 private:
  Vec3 _startIdleFxLocalPosition;
};

// One that never shows a start text.
class TileStartCustomMeow : public TileStartCustom {
 public:
  void OnEnabled() override;
  void HideAdsStateUnlock() override;

 private:
  void HideText();
};

// A tile on the line that offers a theme.
class TileUnlockTheme : public Component, public TouchTarget {
  DESCRIBED;

 public:
  std::function<void()> OnTapUnlockTheme;
  int lane = 0;

  virtual void SetLane(int newLane);
  virtual void OnPointerClick(const Touch& touch);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnClicked(const Touch& touch) final { OnPointerClick(touch); }

  Ref<SpriteRenderer> sprite;
};
