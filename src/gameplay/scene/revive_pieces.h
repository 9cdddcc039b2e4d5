#pragma once

#include "base/bus/message_bus.h"
#include "engine/data/described.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scenes.h"
#include "gameplay/tiles/tile_base.h"
#include "ui/text/text_orv.h"
#include "ui/visual_state/visual_state.h"

// Where a missed tile is tapped: a pair that is held has its place on the outer lane.
int LaneToRevive(const TileBase& missed);

// Shows a player once how a lost song goes on: nothing else can be touched until it is tapped, which plays
// the missed tile.
class FreeReviveTile : public Component {
  DESCRIBED;

 public:
  static bool IsClaimed();
  void Show();
  void OnTap();

 private:
  void Claim();

  Ref<SpriteRenderer> _tileSprite;
  Ref<TileBase> _targetTile;
};

// Hearts side by side. Those that are left are the last of them.
class HeartGroup : public Component {
  DESCRIBED;

 public:
  void SetMax(int count);  // all on
  void SetValue(int left);

 private:
  Ref<Template> heart;
  std::vector<Ref<VisualState>> _hearts;  // off, on
};

// Gives more hearts before the song, for an ad.
class ExtraRevivePackageManager : public Component {
  DESCRIBED;

 public:
  Event<> OnRewarded;
  void OnClick();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void ReceiveReward(Message&) { OnRewarded(); }

  Ref<TextOrv> _extraReviveCount;
};

// Darkens the screen above the line during a revive, for players whose settings want it.
class ABReviveUIOverlayBackgroundController : public Component {
 public:
  void OnCreated() override;
  void OnEnabled() override;
};
