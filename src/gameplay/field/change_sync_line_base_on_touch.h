#pragma once

#include "gameplay/tiles/tile_base.h"

// Keeps the line and the tiles above the view together, wherever the line goes. For players in an experiment
// it follows the hand: a touch on a tile that is clearly above or below it takes it there.
class ChangeSyncLineBaseOnTouch : public Component {
  DESCRIBED;

 public:
  static bool IsActiveABMovingPerfectLine();
  static bool IsFixedPerfectLine();  // it doesn't follow the hand
  // Takes the line to its own place: the share of the screen's height that the player has fixed, else a
  // quarter.
  static void SetPerfectAreaPosition();
  static float ShareOfFixedLine();
  static void FixLineAt(float share);

  // Takes the line to that height, as far as it may go, and the tiles above the view with it.
  void ChangeSyncLine(float height);
  // The field goes on at this tile, which lies on the line: those above the view take their places after it.
  void ChangeSyncLineFirstTileOrDeadAtTile(TileBase& tile);
  void ResetPerfectLine() { SetPerfectAreaPosition(); }  // for a new round

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  // The new lower edge of a tile, or none when it stays.
  using PlaceOf = std::function<std::optional<float>(const TileBase&)>;

  void OnTileHit(TileBase& tile, Vec3 place);
  float ClampMoveSyncLine(float height) const;
  float MoveLine(float height);  // how far up it went
  void MoveTilesAbove(const PlaceOf& placeOf);
  bool MoveTile(TileBase& tile, float place, float free) const;

  Ref<GamePlayCore> gamePlay;
};
