#pragma once

#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_song_model.h"

// A second start tile: the song goes on after the last round that the player has ever finished, with the
// stars and points of then. Hidden from who has finished none.
class TileStartCheckPoint : public TileStart {
  DESCRIBED;

 public:
  static constexpr int MIN_STAR_CHECKPOINT = 3;
  // The stars and crowns at the end of the last finished round: 3, 5 or 6; -1 when there is none.
  static int ClampCheckpointToEndLoop(int star);
  static bool IsEndLoopCheckpoint(int star) {
    return star == ClampCheckpointToEndLoop(star) && star >= MIN_STAR_CHECKPOINT;
  }
  // Of all that is drawn below an object.
  static void SetSortingLayer(const SceneObject& root, std::string_view layer);

  const std::optional<CheckpointDataModel>& Checkpoint() const { return checkpointData; }
  void OnPointerClick(const Touch& touch) override;
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void Show(const CheckpointDataModel* checkpoint);

  Ref<VisualState> visualState;  // waiting, start
  Ref<VisualState> starState;    // 3, 5, 6
  std::string checkpointType;    // the look in which it can be tapped; analytics gets its name too
  std::optional<CheckpointDataModel> checkpointData;
};
