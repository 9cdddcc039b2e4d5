#pragma once

#include "gameplay/loading/theme_selection.h"

// What dresses a play, as the screen knows it: the theme, the tiles, and a background with moods.

class PlayBackground : public Component {
 public:
  bool bInitialized = false;
  int phaseBkup = 0;  // the mood to show after the fever
  virtual void Init() = 0;
  virtual void RunPhase(int phase) = 0;
  virtual void RunBgFeverMode(bool isOn) = 0;
  virtual void FillView(Camera& camera) = 0;

  // The mood that so many stars and crowns bring, or none.
  static std::optional<int> PhaseOf(int star) {
    if (star == 4 || star == 5) return std::nullopt;
    return std::min(star, 4);
  }
};

class PlayCosmetics : public Component {
 public:
  Event<std::string> OnError;  // a text for the player
  Event<> OnProgress, OnFinish;
  Event<PlayBackground&> OnLoadedSliceAnim;
  float _themeProgress = 0;  // 0 to 1

  // Again after an error.
  virtual void StartLoadCosmetic() = 0;
  virtual void OnParsedMidiCompleted() {}
  // Asked after each OnFinish: there may be more to come.
  virtual bool IsThemesReady() = 0;
  virtual void ApplyThemes() = 0;
  virtual TileSet GetTileSet() = 0;
};
