/*
 * Gives buttons in scene files their actions: the described fields say what to open, and the
 * described methods pass it on to SceneManager or, for a named template, to SV_Root.
 */
#include "navigation/scene_buttons.h"

#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "navigation/view_stack/sv_root.h"

DESCRIBE(GotoScene) {
  field("sceneName", &GotoScene::sceneName);
  method("GoScene", &GotoScene::GoScene);
  method("GoPopUp", &GotoScene::GoPopUp);
}
DESCRIBE(Cantrels::PopupButton) {
  field("popupScene", &Cantrels::PopupButton::popupScene);
  field("popup", &Cantrels::PopupButton::popup);
  method("OpenSpecifiedPopup", &Cantrels::PopupButton::OpenSpecifiedPopup);
}

void GotoScene::GoScene() {
  Cantrels::SceneManager::Instance()->OpenScene(sceneName);
}
void GotoScene::GoPopUp() {
  Cantrels::SceneManager::Instance()->OpenPopup(sceneName);
}

void Cantrels::PopupButton::OpenSpecifiedPopup() {
  const Ref<SceneManager> scenes = SceneManager::Instance();
  if (scenes->CurrentScene() == Scenes::RoomPlayer) return;
  // A template name wins over popupScene and goes straight to SV_Root, past the message that
  // OpenPopup announces.
  popup.empty() ? scenes->OpenPopup(popupScene) : SV_Root::Instance()->LoadPopup(popup);
}
