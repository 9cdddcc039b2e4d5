#include "engine/data/describe.h"
#include "navigation/messages/message_popup.h"
#include "navigation/scene_manager.h"
#include "navigation/screen_stack/ss_scene_manager.h"

// A screen or popup of the scene "Demo", in which the whole navigation can be tried by hand.
class NavigationDemo : public SSController {
 public:
  void GoTo(std::string screen) { SSSceneManager::Instance()->Screen(screen); }
  void Add(std::string screen) { SSSceneManager::Instance()->AddScreen(screen); }
  void PopUp(std::string popup) { SSSceneManager::Instance()->PopUp(popup); }
  void Wait(float seconds) { SSSceneManager::Instance()->ShowLoading(0.5f, seconds); }
  void ShowWait() { SSSceneManager::Instance()->ShowLoading(); }
  void ShowLock() { SSSceneManager::Instance()->ShowLoading(0, 0, {}, 0, true); }
  // Two templates: the second covers the first and brings it back.
  void Ask() {
    MessagePopup::MessagePopupData question{.title = "A question",
                                            .content = "Shall somebody else ask, too?"};
    question.OnYes = [question] {
      Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessagePopup, question);
      Cantrels::SceneManager::Instance()->QuitGame();
    };
    Cantrels::SceneManager::Instance()->OpenPopup(Scenes::MessagePopup, question);
  }
  void Leave() { SSSceneManager::Instance()->Close(); }
  // An added screen closes too.
  void OnKeyBack() override {
    if (!SSSceneManager::Instance()->M_IsBusy()) Leave();
  }
};

DESCRIBE(NavigationDemo) {
  base<SSController>();
  method("GoTo", &NavigationDemo::GoTo);
  method("Add", &NavigationDemo::Add);
  method("PopUp", &NavigationDemo::PopUp);
  method("Wait", &NavigationDemo::Wait);
  method("ShowWait", &NavigationDemo::ShowWait);
  method("ShowLock", &NavigationDemo::ShowLock);
  method("Ask", &NavigationDemo::Ask);
  method("Leave", &NavigationDemo::Leave);
}
