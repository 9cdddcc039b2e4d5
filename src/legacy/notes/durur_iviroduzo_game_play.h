#pragma once

#include <array>

#include "legacy/notes/note_bonus.h"
#include "legacy/themes/info_tile.h"
#include "presentation/hud/sprite_number.h"
#include "ui/text/text_orv.h"

namespace Orvane::Cantrels {

// One play of the older engine: its state, which note comes next, the score, and whether a lost one may go
// on.
class DururIviroduzoGamePlaySyncOp3 : public Component {
 public:
  enum class GameState : int32_t {
    Invalid,
    Initialized,
    Playing,
    Paused,
    GameOver,
    Continue,
    AutoPlay,
    Tutorial
  };

  // That of the present play, of whichever generation; or none.
  static Ref<DururIviroduzoGamePlaySyncOp3>& m_Instance();
  // For developers. Without a play the last two do nothing.
  static void GMSetGameSpeed(float newSpeed);
  static void GMSetAutoPlay(bool shouldAutoPlay);
  static void GMPauseGame();
  static void GMContinueGame();

  // ---- The scene

  Ref<InGameUIControllerSyncOp3> field;
  Ref<SceneObject> tilesContainer;  // what is told of the song before it starts
  Ref<InfoTile> infoTile;
  Ref<SceneObject> resumeHint;       // while a touch is needed to go on
  Ref<SceneObject> endLessIcon;      // with the third star
  Ref<SceneObject> questFinishIcon;  // with a finished daily quest
  std::vector<Ref<SceneObject>> starList, crownList;
  Ref<SpriteNumberGeneric> scoreDisplay;
  Ref<Animator> animScoreDisplay;

  // ---- State

  GameState CurrentState() const { return gameState; }
  void SetState(GameState state);
  void StartGame() { SetState(GameState::Playing); }
  void PauseGame() { SetState(GameState::Paused); }
  void TutorialGame() { SetState(GameState::Tutorial); }
  bool IsRunning() const { return gameState == GameState::Playing || gameState == GameState::AutoPlay; }
  void OnStartGame(bool isOnline);
  void ContinueGame(bool afterPausing);
  void ChangeStatusToGameOver();  // no touch counts any more
  void ProcessGameOverEvent();    // and the loss has been shown
  Event<> OnGameStart, OnGameOver;
  bool isListenThisSong = false;  // it plays itself, for nobody's score

  // ---- Notes

  void ResetGame();
  void PrepareNewGame();
  void SpawnTiles();
  void GenerateNextTile2();
  void ResetNumtileGeneratedFlowCoffLoop();
  int numTileGenerated = 0;  // counts on over rounds

  // ---- Score and stars

  void IncreaseAndShowScore(int mode, int score);
  void EffectStar();
  void ShowRecordProgress(int stars);
  void ProcessBonusTile(const NoteBonus& tile);

  // ---- Going on after a loss

  bool CanContinue() const;
  int GetPriceForContinuePlaying() const;
  int GetNumContinue() const { return numContinue; }

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnFocused(bool focused) override;

 private:
  void ShowSong();
  Routine GoOnSoon();
  void SetAutoPlayUI();

  GameState gameState = GameState::Invalid;
  int numContinue = 0;
  bool isAway_ = false;
  RoutineHandle goingOn_;
};
// The generation before has the same play with a few other values: GameConfigModel::useBackupGamePlay.
using DururIviroduzoGamePlay = DururIviroduzoGamePlaySyncOp3;

}  // namespace Orvane::Cantrels
