/*
 * Lets the player pick a tile set from a list and puts it on the field at once. The button opens
 * the list, AddTileSet fills it, and a tap on an entry runs ChangeTileSet, which swaps start
 * tiles, field templates and the marked entry. _previousTileSet is the entry in use, and the first
 * game start hides button and list.
 */
#include "analytics/analytics_helper.h"
#include "engine/data/text.h"
#include "engine/time/tween.h"
#include "engine/ui/ui_rect.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/tiles/start/tile_start.h"
#include "session/global_service.h"

using Orvane::Utils::AnalyticsHelper;

// Before the first tap some players may choose with which tiles they play.

void GamePlaySceneController::OfferTileSets() {
  const bool isOffered =
      ConfigABThemeSelection::RunSelectionThemeTiles() || ConfigABThemeSelection::RunSelectionTheme();
  if (!tileSetButton || !isOffered) return;
  tileSetButton->SetActive(true);
  coreGamePlay->OnGameFirstStart.Add(this, &GamePlaySceneController::HideTileSets);
}

void GamePlaySceneController::HideTileSets() {
  tileSetButton->SetActive(false);
  panelSelectTileSet->SetActive(false);
}

void GamePlaySceneController::ShowTileSetSelection() {
  tileSetButton->SetActive(false);
  panelSelectTileSet->SetActive(true);
  // Entries from an earlier opening go first, or the list would hold them twice.
  for (SceneObject* const old : contentSelection->children()) Destroy(*old);
  _previousTileSet = AddTileSet(loading->_Cosmetic->GetTileSet());
  _previousTileSet->Select();
  for (const Ref<Template>& set : _tileSets) AddTileSet(set->root().Get<TileSetData>()->tileSet);
}

TileSetItem& GamePlaySceneController::AddTileSet(TileSet set) {
  if (ConfigABThemeSelection::RunSelectionThemeV2()) {
    for (const SelectionThemeV2Data& badge : ConfigABThemeSelection::configTheme().listTheme) {
      // The set was passed by value, so the badge is written to this entry's own copy.
      if (badge.name == set.name) set.selectionThemeV2Data = badge;
    }
  }
  TileSetItem& item = *Instantiate(*tileSetItem, contentSelection.Get()).Get<TileSetItem>();
  item.Setup(std::make_shared<TileSet>(std::move(set)), &object());
  item.OnClick = [this](TileSetItem& chosen) { ChangeTileSet(chosen); };
  return item;
}

void GamePlaySceneController::ChangeTileSet(TileSetItem& item) {
  // A second tap on the entry in use changes nothing and is not logged.
  if (_previousTileSet == &item || !item.tileSet()) return;
  const TileSet& set = *item.tileSet();
  SetTileStart(set);
  coreGamePlay->SetTileTemplates(set.tiles);
  if (_previousTileSet) _previousTileSet->UnSelect();
  item.Select();
  _previousTileSet = item;
  AnalyticsHelper::Instance().LogNormalAnalytic("theme_selection", "name", ToLower(set.name));
  ScrollItemSelectTile(item);
}

// The set's tiles take the places of those that stand on the line.
void GamePlaySceneController::SetTileStart(const TileSet& set) {
  const auto replace = [](Ref<TileStart>& standing, const Ref<TileStart>& next) {
    // Only a visible tile is replaced, and only if the set has one for it; a hidden checkpoint
    // tile stays hidden. The lane is read from the old tile and given to the new one.
    if (!next || !standing || !standing->object().IsActive()) return;
    const int lane = standing->lane;
    standing->Hide();
    standing = next;
    standing->ShowAtLane(lane);
  };
  replace(startTile, set.tileStart);
  replace(startTileCheckPoint, set.tileStartCheckPoint);
  if (set.tileLose) GamePlayLoseLogic::Instance()->SetSpriteLose(*set.tileLose);
  TileStart::Picture() = startTile->sprite;
  startTile->selectionThemeV2Data = set.selectionThemeV2Data;
  startTile->UpdateUIThemeSelectionV2();
  OnStartTileChanged();
}

// To the middle of the view, as far as the list goes.
void GamePlaySceneController::ScrollItemSelectTile(const TileSetItem& item) {
  constexpr float kTime = 0.2f;
  const Ref<ScrollView> view = panelSelectTileScrollRect;
  const auto edges = [](const SceneObject& object) {
    const std::array<Vec3, 4> corners = RectOf(object).WorldCorners();
    return Vec2{corners[0].x, corners[2].x};
  };
  const Vec2 shown = edges(view->object()), all = edges(*view->content), chosen = edges(item.object());
  const float hidden = (all.y - all.x) - (shown.y - shown.x);
  // A list that fits into the view has nothing to scroll, and the division below would fail at 0.
  if (hidden <= 0) return;
  const float from = view->Position().x;
  // Half the difference of the edge sums is the distance between the two middles. With a view from
  // 0 to 100, a list from 0 to 300 and an entry from 140 to 160, that is 100 of 200 hidden, so the
  // position grows by 0.5. Entries near an end are held at 0 or 1.
  const float to = Clamp01(from + (chosen.x + chosen.y - shown.x - shown.y) / 2 / hidden);
  KillTweens(*view);
  TweenNumber(*view, from, to, kTime, [view](float x) { view->SetPosition({x, view->Position().y}); });
}
