/*
 * Runs the older song screens without a home screen. A request for home is turned into one for
 * this manager's first scene, while other names pass through unchanged, and the main menu is
 * hidden whenever that first scene gets the focus.
 */
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"

// The screens of the scene "OlderSongs": its list stands in home's place.
class OlderSongsTrial : public SSSceneManager {
 public:
  void Screen(const std::string& sceneName, Any data, SSCallBackDelegate onActive,
              SSCallBackDelegate onDeactive) override {
    const bool isHome = sceneName == GetName(Scenes::MergeSceneUI_3);
    SSSceneManager::Screen(isHome ? m_FirstSceneName : sceneName, std::move(data), std::move(onActive),
                           std::move(onDeactive));
  }
  void OnFirstSceneLoad() override {
    Cantrels::SceneManager::Instance()->Initialize();
    // Added before the base loads the first scene, so that its first focus is not missed.
    onSceneFocus.Add(this, &OlderSongsTrial::HideMenu);
    SSSceneManager::OnFirstSceneLoad();
  }

 private:
  void HideMenu(const std::string& sceneName) {
    if (sceneName == m_FirstSceneName) Cantrels::SceneManager::Instance()->SetMenuState(MainMenuState::HideAll);
  }
};

DESCRIBE(OlderSongsTrial) {
  base<SSSceneManager>();
}
