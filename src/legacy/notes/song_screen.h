#pragma once

#include "engine/ui/controls.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"
#include "legacy/notes/in_game_ui_controller.h"
#include "legacy/notes/level_loader.h"
#include "navigation/screen_stack/ss_controller.h"

namespace Orvane::Cantrels {

// The base of every screen of the older note engine: sets up the room of the song's theme, loads the song,
// and tells on its cover how far it is.
class SongScreen : public SSController {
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
  Ref<SceneObject> buttons;       // after an error: once more, and home
  Ref<SceneObject> themesParent;  // of the room

  UIState CurrentState() const { return currentState; }
  void ChangeState(UIState state);
  void DownloadAndParseLevel();
  void StartNewGame();
  virtual void ContinueGame(bool afterPause);
  void OnRetryButtonClicked() { DownloadAndParseLevel(); }
  virtual void OnHomeButtonClicked();

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  InGameUIControllerSyncOp3& Field() const { return *gamelogic->field; }
  void OpenSong();  // that of the session
  virtual void OnSongReady() = 0;
  void ChooseSampleSong();     // for pictures, where none is chosen
  virtual void OnNewGame() {}  // the notes are about to be laid out

 private:
  void OnSongDownloading(float progress);
  void OnSongDownloadError(const std::string& error);
  void OnSongParsed(bool success);

  UIState currentState = UIState::Initialized;
  bool hasTheme_ = false;
};

}  // namespace Orvane::Cantrels
