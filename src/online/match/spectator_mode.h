#pragma once

#include "gameplay/field/game_play_core.h"
#include "online/net/battle_records.h"

// Who has lost a match may watch the others. The field plays itself, beside the one that was lost, and each
// tile is worth what the watched player has won meanwhile.
class SpectatorMode : public PlaySpectator {
  DESCRIBED;

 public:
  using Player = std::shared_ptr<const Mutiplayer::ServerPlayerView>;
  // While others can be watched; else none.
  static SpectatorMode* Current();

  Player inspectedPlayer;  // the match keeps the score up to date
  int lastInspectedPlayerScore = 0;

  void StartSpectatorMode() override;
  void End();                    // the match is over; a round's end isn't
  void ChangeTo(Player player);  // when the field is next shown
  void Watch(Player player);     // now, after a moment in which the change is told
  // Shows the watched player's field after some seconds; without sound it only gets dark.
  void StartFakeLoading(float seconds, bool withSound);
  int GetLastSpectatorScore();  // won since the last question
  // The watched player has lost: so does the field, and then it shows another one.
  void FakeDieOnline();

  bool IsWatching() const override { return isInSpectatorMode; }
  std::optional<int> WatchedScore() const override;
  HitPrecision Judge(const TileBase& tile) override;

  void OnFirstFrame() override;
  void OnPaused(bool paused) override;

 private:
  Routine LeaveLostField();
  void GoOn(bool isChange);
  void MoveAside();
  Routine ShowWatched(float seconds, bool withSound);

  bool isInSpectatorMode = false;
  bool spectatorReady = false;
  double timeDie = 0;  // when the field stopped, in real time
  RoutineHandle loading_;
  int judgedTile_ = -1;
  HitPrecision grade_ = HitPrecision::NONE;
};
