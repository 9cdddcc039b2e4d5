/*
 * Small parts shown around a loss: a free revive tile, a row of hearts, an ad offer for more
 * revives and a shade split at the line. FreeReviveTile sets isBlockOnFreeRevive while it waits,
 * and its tap clears that, stores the claim and hits the missed tile. The other parts work on
 * their own, set up from configuration or by their callers.
 */
#include "gameplay/scene/revive_pieces.h"

#include "ads/ad_helper.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "playerdata/player_data_service.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(FreeReviveTile) {
  field("_tileSprite", &FreeReviveTile::_tileSprite).Required();
  method("OnTap", &FreeReviveTile::OnTap);
}
DESCRIBE(HeartGroup) {
  field("heart", &HeartGroup::heart).Required();
}
DESCRIBE(ExtraRevivePackageManager) {
  field("_extraReviveCount", &ExtraRevivePackageManager::_extraReviveCount).Required();
  method("OnClick", &ExtraRevivePackageManager::OnClick);
}
DESCRIBE(ABReviveUIOverlayBackgroundController) {}

namespace {
constexpr const char* kClaimed = "first_free_revive_show";
}

int LaneToRevive(const TileBase& missed) {
  if (missed.Kind() == TileKind::Big) return 0;
  const bool isInner = missed.lane == 1 || missed.lane == 2;
  const bool isPair = missed.noteData->type == Cantrel::NoteDataType::Dual_Multi;
  // Only a Dual_Multi tile in lane 1 or 2 is moved, to the lane GetDualLane gives; in an outer
  // lane it keeps its own.
  return isPair && isInner ? GamePlayCore::GetDualLane(missed.lane) : missed.lane;
}

// ---- The first free revive

bool FreeReviveTile::IsClaimed() {
  return preferences().GetInt(kClaimed) == 1;
}

void FreeReviveTile::Show() {
  if (IsClaimed() || !PlayerDataService::Instance()->isTutorialDone()) return;
  TileBase* const missed = GamePlayLoseLogic::Instance()->GetLowestTile();
  if (!missed) return;
  // Set only after the checks above, so the field is never blocked without a tile on show whose
  // claim can lift it.
  GamePlayCore::Instance()->isBlockOnFreeRevive = true;
  _targetTile = missed;
  const GamePlayCore& field = *GamePlayCore::Instance();
  object().SetActive(true);
  object().SetPosition(
      {field.LaneCentre(LaneToRevive(*missed)), field.perfectLine->Position().y - field.tileSizeY / 2, -1});
  OrvHelpers::SetSize(_tileSprite.Get(), {field.tileSizeX, field.tileSizeY});
}

void FreeReviveTile::Claim() {
  GamePlayCore::Instance()->isBlockOnFreeRevive = false;
  // Stored on the claim and not on showing, so a tile that was left untouched can be offered
  // again.
  preferences().SetInt(kClaimed, 1);
  object().SetActive(false);
}

void FreeReviveTile::OnTap() {
  if (GamePlayCore::Instance()->isEnded) return;  // the run goes on in a moment
  Claim();
  // Comes after Claim, so the block is already lifted when the missed tile is hit. The hit is
  // placed at this tile, not at the touch.
  if (_targetTile) _targetTile->Hit(object().Position());
}

// ---- Hearts

void HeartGroup::SetMax(int count) {
  for (const Ref<VisualState>& old : _hearts) {
    if (old) Destroy(old->object());
  }
  _hearts.clear();
  for (int i = 0; i < count; ++i) _hearts.emplace_back(Instantiate(*heart, &object()).Get<VisualState>());
  SetValue(count);
}

void HeartGroup::SetValue(int left) {
  const int lost = int(_hearts.size()) - left;
  // Hearts go out from the front: of 3 with 1 left, lost is 2, so the first two get state 0 and
  // the last gets 1. A negative count puts out the whole row.
  for (int i = 0; i < int(_hearts.size()); ++i) _hearts[i]->SetState(i >= lost ? 1 : 0);
}

void ExtraRevivePackageManager::OnCreated() {
  _extraReviveCount->SetText("+ " + std::to_string(ConfigManager::Instance()->configsFrb->FreeReviveCount()));
}

void ExtraRevivePackageManager::OnEnabled() {
  MessageBus::Hear(MessageBusType::RewardForExtraRevivePackage, this,
                   &ExtraRevivePackageManager::ReceiveReward);
}

void ExtraRevivePackageManager::OnClick() {
  // The tap only asks for the ad; the reward comes as a message, heard by ReceiveReward since
  // OnEnabled.
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ExtraRevivePackage, "multi_revive", "action_phrase");
}

// ---- The dark above the line

void ABReviveUIOverlayBackgroundController::OnCreated() {
  // Must be in place before OnEnabled, which writes the split position into this material.
  object().Get<SpriteRenderer>()->material = Material::Make(Shader::Split);
  object().SetActive(ConfigManager::Instance()->configsFrb->abReviveUI().IsOverlay);
}

void ABReviveUIOverlayBackgroundController::OnEnabled() {
  const GamePlayCore& field = *GamePlayCore::Instance();
  const float bottom = field.bottom->Position().y, height = field.top->Position().y - bottom;
  // The line's share of the field's height: with bottom -5, top 5 and line -3 it is 0.2. A field
  // without height gives 0 instead of a division by zero.
  const float line = height > 0 ? Clamp01((field.perfectLine->Position().y - bottom) / height) : 0;
  object().Get<SpriteRenderer>()->material->SetFloat("_MiddlePosition", line);
}
