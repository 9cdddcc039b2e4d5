#pragma once

#include "legacy/notes/song_screen.h"
#include "session/run_result.h"

namespace Orvane::Cantrels {

// The screen of the older note engine. It is opened with a PlayRequest, loads that song, and leads to the
// offer to go on and to the result.
class MainGameSceneControllerSyncOp3 : public SongScreen {
 public:
  void EndGame() { End(RunEnding::Lost); }
  void ContinueGame(bool afterPause) override;

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnKeyBack() override { Field().KeyBackInGame(); }

  // A song that plays itself; in it a loss, a long note that is held, and a song with a long name.
  void ShowSample();
  void ShowSampleLoss();
  void ShowSampleHeld();
  void ShowSampleStart();
  // In a room of that name, with three stars, with the usual notes; beside those above.
  void ShowSampleTheme(const std::string& theme);
  void ShowSampleStars();
  void ShowSamplePlain();

 private:
  void OnSongReady() override { StartRoutine(waitStartGame()); }
  void OnNewGame() override;
  Routine waitStartGame();
  void OnGameStart();
  void OnGameOver();
  void OnTrialOver();
  void OfferToGoOn();
  void End(RunEnding ending);
  RunResult ResultOfRun(RunEnding ending) const;
  Routine PlaySample(std::function<void()> then);

  bool hasBegun_ = false, isOver_ = false;
  bool isSample_ = false;
};

}  // namespace Orvane::Cantrels
