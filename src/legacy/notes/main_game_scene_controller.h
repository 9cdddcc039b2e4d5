#pragma once

#include "engine/ui/controls.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "legacy/notes/level_loader.h"
#include "navigation/screen_stack/ss_controller.h"
#include "session/run_result.h"

namespace Orvane::Cantrels {

// The screen of the older note engine. It is opened with a PlayRequest, loads that song, and leads to the offer to go
// on and to the result.
class MainGameSceneControllerSyncOp3 : public SSController {
 public:
  enum class UIState : int32_t {
    Initialized,
    Downloading,
    DownloadError,
    ParsingLevelData,
    ParseError,
    TransitioningToGamePlay,
  };

  Ref<LevelLoader> levelLoader;
  Ref<DururIviroduzoGamePlaySyncOp3> gamelogic;
  Ref<Slider> progressbar;
  Ref<TextOrv> lbMessage;
  Ref<SceneObject> buttons;  // after an error: once more, and home

  UIState CurrentState() const { return currentState; }
  void ChangeState(UIState state);
  void DownloadAndParseLevel();
  void StartNewGame();
  void EndGame() { End(RunEnding::Lost); }
  void ContinueGame(bool afterPause);
  void OnRetryButtonClicked() { DownloadAndParseLevel(); }
  void OnHomeButtonClicked();

  void OnSet(const Any& data) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnKeyBack() override { Field().KeyBackInGame(); }

  // A song that plays itself; in it a loss, a long note that is held, and a song with a long name.
  void ShowSample();
  void ShowSampleLoss();
  void ShowSampleHeld();
  void ShowSampleStart();

 private:
  InGameUIControllerSyncOp3& Field() const { return *gamelogic->field; }
  void OnSongDownloading(float progress);
  void OnSongDownloadError(const std::string& error);
  void OnSongParsed(bool success);
  Routine waitStartGame();
  void OnGameStart();
  void OnGameOver();
  void OnTrialOver();
  void OfferToGoOn();
  void End(RunEnding ending);
  RunResult ResultOfRun(RunEnding ending) const;
  Routine PlaySample(std::function<void()> then);

  UIState currentState = UIState::Initialized;
  bool hasBegun_ = false, isOver_ = false;
  bool isSample_ = false;
};

}  // namespace Orvane::Cantrels
