#pragma once

#include <optional>

#include "game.h"

enum class HitPrecision : int32_t;
class TileBase;

// What a play's boosters do for the field, in scenes that have them.

// Takes faults in the player's place.
class PlayShield : public Component {
 public:
  virtual void Setup() = 0;
  virtual bool IsShieldActive() const = 0;  // for some seconds after each fault that it took
  // Then every touch on a tile counts, and a fault isn't played for the player.
  virtual bool IsNewGameplay() const = 0;
  virtual bool ActivateShield() = 0;  // takes a fault; false when nothing is left
  virtual void CountDownShield(float seconds) = 0;
  virtual void SetupShieldOneTime() = 0;  // one more, after a continue
  virtual void HideShield() = 0;
  virtual void DeActiveBtnExit() = 0;
};

// Sets the field on fire after a long streak, and announces its colour.
class PlayFever : public Component {
 public:
  virtual void CheckFeverModeCondition(int streak) = 0;
};

// The way to a checkpoint, before the play begins there.
class PlayFilm : public Component {
 public:
  virtual void Show(int star, int score, std::function<void()> then) = 0;
};

// What a match shows on the field of a player who has lost: how another one plays on.
class PlaySpectator : public Component {
 public:
  virtual void StartSpectatorMode() = 0;
  virtual bool IsWatching() const = 0;
  virtual std::optional<int> WatchedScore() const = 0;  // none while nobody is shown
  // By what the other one has won; NONE while nobody is shown.
  virtual HitPrecision Judge(const TileBase& tile) = 0;
};
