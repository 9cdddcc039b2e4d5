#pragma once

// How many times each point of a solo play counts: by the player's level of it, a boost chosen for the play,
// and an item that never ends. An experiment switches it; without that everything counts once.
struct MultiplierSystem {
  int BoostedMultiplier = 0;  // 1 for the coming play, if the player has chosen it

  static bool IsUsingMultiplier();
  static int MaxCap();
  static int CurrentMultiplier();  // the player's own
  int TotalMultiplier() const;
  static void IncreaseMultiplier();  // the profile isn't saved by it
};

// That of this run.
MultiplierSystem& multiplierSystem();
