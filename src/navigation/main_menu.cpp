/*
 * Two timed ways lead on from the menu. OnSet, given a Data record, starts OpenNext, which holds
 * until OnFirstFrame has set readyStart and then for the configured time before it opens the
 * screen. The two ChangeToMainGame methods start EnterSong, which differs only in the data that it
 * hands to the song.
 */
#include "navigation/main_menu.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

DESCRIBE(MainMenu) {
  base<SSController>();
  field("smoothScene", &MainMenu::smoothScene);
  method("ChangeToMainGame", &MainMenu::ChangeToMainGame);
  method("ChangeToMainGameReplay", &MainMenu::ChangeToMainGameReplay);
}

void MainMenu::OnFirstFrame() {
  SSController::OnFirstFrame();
  readyStart = true;
}

void MainMenu::OnEnableFS() {
  SSController::OnEnableFS();
  Cantrels::SceneManager::Instance()->RegisterMenu(*this);
}

void MainMenu::OnSet(const Any& data) {
  // Cleared before OpenNext starts, or a first frame from earlier would let that routine through
  // at once.
  readyStart = false;
  SSController::OnSet(data);
  const Data* const next = data.As<Data>();
  if (!next) return;
  sceneNext = next->nextScene;
  StartRoutine(OpenNext(next->data));
}

// The data is taken by value because the routine runs on after OnSet has returned.
Routine MainMenu::OpenNext(Any data) {
  while (!readyStart) co_await EndOfFrame();
  // In this time the song's memory goes.
  co_await Seconds(ConfigManager::Instance()->configsFrb->TIME_WAIT_LOAD_MENU);
  Cantrels::SceneManager::Instance()->OpenSceneNormal(sceneNext, std::move(data));
}

Routine MainMenu::EnterSong(Any data) {
  constexpr float kSongCovered = 0.25f;  // seconds before it opens
  if (smoothScene) smoothScene->SetActive(true);
  co_await Seconds(kSongCovered);
  if (const auto scenes = Cantrels::SceneManager::Instance())
    scenes->OpenScene(Scenes::GamePlay, std::move(data));
}
