/*
 * Picks tile numbers when a song first starts and puts a gift beside those tiles as the field sets
 * them up. The manager listens to the field: the first start draws the numbers, a tile's setup
 * hands out a free box, and moves and removals are passed on to the box that follows that tile.
 * cacheIndexRandom holds the numbers and currBonusIndex the next one to serve, so both must change
 * together. A pressed box raises an event kept per run; the manager then counts it and sends a
 * copy flying to the counter.
 */
#include "gameplay/extras/bonus_boxes.h"

#include "analytics/analytics_helper.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/time/tween.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/global_service.h"
#include "ui/fitting/orv_helpers.h"
#include "ui/use_currency_with_config.h"

using Cantrel::NoteDataType;

DESCRIBE(TileBonus) {
  field("bonusSprite", &TileBonus::bonusSprite).Required();
  field("hitBox", &TileBonus::hitBox).Required();
}
DESCRIBE(BonusTileManager) {
  using Boxes = BonusTileManager;
  field("tileBonus", &Boxes::tileBonus);
  field("tileEffect", &Boxes::tileEffect);
  field("topAddBonus", &Boxes::topAddBonus).Required();
  field("topMove", &Boxes::topMove).Required();
  field("uiCounter", &Boxes::uiCounter).Required();
  field("counterSpr", &Boxes::counterSpr).Required();
  field("numbers", &Boxes::numbers);
  field("posXWithRatio", &Boxes::posXWithRatio);
}

namespace {

constexpr int kMostBoxes = 3, kFirstBox = 5;
constexpr float kBehindTiles = 1;  // a touch that meets a tile, too, is the tile's
constexpr float kOpenedAlpha = 0.2f, kFlight = 1.5f, kArrives = 0.35f;

struct BoxNews {
  Event<TileBonus&> hit;
};

bool TakesBox(const TileBase& tile) {
  const NoteDataType type = tile.noteData->type;
  return !tile.noteData->inCompanionPhase &&
         (type == NoteDataType::Single || type == NoteDataType::Multi || type == NoteDataType::Multi_Sfx);
}

// The box of that tile could lie on the held one, which takes the finger.
bool IsHeldBeside(const TileBase& held, const TileBase& tile) {
  // Its upper end doesn't count: beside a held tile that reaches from 2 to 8, a tile whose bottom
  // is at 2 or 7.9 is in its way, one at 8 is not.
  if (&held == &tile || held.Kind() == TileKind::Short) return false;
  return held.Bottom() <= tile.Bottom() && tile.Bottom() < held.GetYTop();
}
bool IsBesideHeldTile(const TileBase& tile) {
  return std::ranges::any_of(GamePlayCore::Instance()->activeTiles, [&tile](const Ref<TileBase>& other) {
    return other && IsHeldBeside(*other, tile);
  });
}

}  // namespace

Event<TileBonus&>& BonusTileManager::OnTileBonus_Hit() {
  return PerRun<BoxNews>().hit;
}

// ---- One gift

void TileBonus::Setup(TileBase& tile) {
  tileFocus = tile;
  const GamePlayCore& field = *GamePlayCore::Instance();
  hitBox->size = {field.tileSizeX, field.tileSizeY};
  Place();
  bonusSprite->SetAlpha(1);
  object().SetActive(true);
  isSetup = true;
}

void TileBonus::Place() {
  if (!tileFocus) return;
  const GamePlayCore& field = *GamePlayCore::Instance();
  object().SetPosition({field.LaneCentre(GetLane(tileFocus->lane)), tileFocus->Bottom(), kBehindTiles});
}

// Leaves the object shown, so whoever wants it gone hides it, too. From here on the box counts as
// free and may be set up for another tile, even while it can still be seen.
void TileBonus::ResetTile() {
  tileFocus = nullptr;
  isSetup = false;
}

void TileBonus::CheckMeForChangeFos(const TileBase& tile) {
  if (isSetup && tileFocus && tileFocus->globalIndex == tile.globalIndex) Place();
}
void TileBonus::CheckMeRemove(const TileBase& tile) {
  if (!isSetup || !tileFocus || tileFocus->globalIndex != tile.globalIndex) return;
  ResetTile();
  object().SetActive(false);
}

void TileBonus::OnPressed(const Touch&) {
  if (!isSetup) return;
  Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue("EventBox_Click", {});
  bonusSprite->SetAlpha(kOpenedAlpha);
  BonusTileManager::OnTileBonus_Hit()(*this);
  // Without its tile the box ignores further touches, so it is counted once. It also stops
  // following the tile and stays where it is, faded, until OnFrame hides it below the field.
  ResetTile();
}

void TileBonus::OnFrame() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  // Waits for a whole tile height below the border: with the border at -5 and tiles 2 high, the
  // box goes once it is lower than -7.
  if (!field || field->bottom->Position().y <= object().Position().y + field->tileSizeY) return;
  ResetTile();
  object().SetActive(false);
}

// ---- All of them

void BonusTileManager::OnFirstFrame() {
  uiCounter->SetActive(false);
  for (const Ref<TileBonus>& box : tileBonus) box->object().SetActive(false);
  for (const Ref<SceneObject>& copy : tileEffect) copy->SetActive(false);
  OnTileBonus_Hit().Add(this, &BonusTileManager::OnHit);
  const Ref<GamePlayCore> field = GamePlayCore::Instance();
  if (!field) return;
  field->OnTile_Setup.Add(this, &BonusTileManager::OntileSetupTileEvent);
  field->OnChangePosTileForSync.Add(this, &BonusTileManager::OnChangePosTileForSync);
  field->OnRemoveTileForSync.Add(this, &BonusTileManager::OnRemoveTileForSync);
  field->OnGameFirstStart.Add(this, &BonusTileManager::OnSetupBonusTile);
}

// Nobody meets them in the first songs, or where there are neither coins nor diamonds.
void BonusTileManager::OnSetupBonusTile() {
  counter().bonusTileHit = 0;
  currBonusIndex = 0;
  cacheIndexRandom.clear();
  for (const Ref<TileBonus>& box : tileBonus) {  // one may be left from the song before
    box->ResetTile();
    box->object().SetActive(false);
  }
  isActiveBonusBox = ConfigManager::Instance()->configsFrb->isActiveBoxEvent &&
                     !UseCurrencyWithConfig::IsRemoveCurrency() &&
                     GlobalService::Instance()->Rules().hasSurprises &&
                     PlayerDataService::Instance()->isTutorialDone() && StarCrownManager::GetInstance(false);
  if (isActiveBonusBox) ActiveBonusBoxEvent();
}

void BonusTileManager::ActiveBonusBoxEvent() {
  const auto& points = StarCrownManager::Instance()->pointToNextStar;
  // Each box has a stretch of the song to itself. With points 3, 4 and 5 at 40, 60 and 80 the
  // stretches begin at 5, 40 and 60 and end at 40, 60 and 80. The list thus runs upwards, which
  // the search in OntileSetupTileEvent needs; it must be long enough for index 5. An empty stretch
  // gives -1, which lies below the tile numbers and is passed over.
  for (int box = 0; box < kMostBoxes; ++box) {
    const int from = box == 0 ? kFirstBox : points[size_t(box) + 2], to = points[size_t(box) + 3];
    cacheIndexRandom.push_back(from < to ? Dice().Range(from, to) : -1);
  }
}

void BonusTileManager::OntileSetupTileEvent(TileBase& tile) {
  if (!isActiveBonusBox) return;
  for (const Ref<TileBonus>& box : tileBonus) {
    // A held tile may be set up after the box that it would cover, so boxes already given out are
    // checked again here; IsBesideHeldTile looks the other way, from a new tile to those on the
    // field.
    if (!box->IsInUse() || !IsHeldBeside(tile, *box->Focus())) continue;
    box->CheckMeRemove(*box->Focus());
    // Steps back to the number just served and overwrites it. If tile 12 has the box and held tile
    // 13 covers it, the entry becomes 14, so tile 13 itself is left out below and tile 14 is the
    // next to be tried.
    cacheIndexRandom[--currBonusIndex] = tile.globalIndex + 1;  // a later tile brings it
  }
  while (currBonusIndex < cacheIndexRandom.size() && cacheIndexRandom[currBonusIndex] < tile.globalIndex)
    ++currBonusIndex;  // that tile has passed, or there never was one
  if (currBonusIndex == cacheIndexRandom.size() || cacheIndexRandom[currBonusIndex] != tile.globalIndex)
    return;
  if (!TakesBox(tile) || IsBesideHeldTile(tile)) {
    // An unsuitable tile 20 turns the entry into 21, and so on until one fits. Should it catch up
    // with the next entry, the two share a tile: the first is served there, and the second is
    // passed over at the following one.
    ++cacheIndexRandom[currBonusIndex];  // the next tile brings it
    return;
  }
  const auto free = std::ranges::find_if(tileBonus, [](const auto& box) { return !box->IsInUse(); });
  if (free != tileBonus.end()) (*free)->Setup(tile);
  // Moves on even if no box was free; that gift is then left out, not put off.
  ++currBonusIndex;
}

void BonusTileManager::OnChangePosTileForSync(TileBase& tile) {
  for (const Ref<TileBonus>& box : tileBonus) box->CheckMeForChangeFos(tile);
}
void BonusTileManager::OnRemoveTileForSync(TileBase& tile) {
  for (const Ref<TileBonus>& box : tileBonus) box->CheckMeRemove(tile);
}

void BonusTileManager::OnHit(TileBonus& box) {
  int& boxes = counter().bonusTileHit;
  // Counted before the effect starts, because TopShow reads the number from the counter and may
  // run at once.
  boxes = std::min(boxes + 1, kMostBoxes);
  counter().boxEventInGame = boxes;
  OrvHelpers::SetX(*topAddBonus, GamePlayCore::Instance()->right->Position().x - posXWithRatio);
  PlayEffectHitBonus(box);
}

void BonusTileManager::PlayEffectHitBonus(const TileBonus& box) {
  const auto free = std::ranges::find_if(tileEffect, [](const auto& copy) { return !copy->IsActive(); });
  // A copy is in use as long as it is active. When all of them are in the air, the counter is
  // shown without a flight.
  if (free == tileEffect.end()) return TopShow();
  SceneObject& copy = **free;
  copy.SetPosition(box.GiftPlace());
  copy.SetLocalScale({1, 1});
  copy.SetActive(true);
  TweenJump(copy, topMove->LocalPosition(), 2, 1, kFlight);
  TweenScale(copy, kArrives, kFlight).OnComplete([this, flown = Ref(copy)] {
    // The count is read on landing, not at the hit: after two quick hits the first copy to land
    // already shows 2.
    TopShow();
    flown->SetActive(false);
  });
}

void BonusTileManager::TopShow() {
  const size_t boxes = size_t(counter().bonusTileHit);
  // Leaves the picture as it is for a count of 0 or one beyond the list.
  if (boxes >= 1 && boxes <= numbers.size()) counterSpr->sprite = numbers[boxes - 1];
  uiCounter->SetActive(true);
  // A hit during the last shrink would otherwise leave two tweens pulling at the same scale.
  KillTweens(*uiCounter);
  uiCounter->SetLocalScale({1.3f, 1.3f});
  TweenScale(*uiCounter, 1, 0.3f);
}
