#include "home/menu/menu_scene_ugui.h"

#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

DESCRIBE(MenuSceneUGUI) {
  base<SSController>();
}

void MenuSceneUGUI::OnFirstFrame() {
  MainMenu::OnFirstFrame();
  readyStart = true;
}

void MenuSceneUGUI::OnEnableFS() {
  MainMenu::OnEnableFS();
  Cantrels::SceneManager::Instance()->RegisterMenu(*this);
}

void MenuSceneUGUI::OnSet(const Any& data) {
  readyStart = false;
  MainMenu::OnSet(data);
  const Data* const next = data.As<Data>();
  if (!next) return;
  sceneNext = next->nextScene;
  StartRoutine(OpenNext(next->data));
}

Routine MenuSceneUGUI::OpenNext(Any data) {
  while (!readyStart) co_await EndOfFrame();
  // In this time the song's memory goes.
  co_await Seconds(ConfigManager::Instance()->configsFrb->TIME_WAIT_LOAD_MENU);
  Cantrels::SceneManager::Instance()->OpenSceneNormal(sceneNext, std::move(data));
}
