/*
 * Exposes by name a single action that closes the screen through the scene manager.
 */
#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

// A screen that explains missions.
class IntroQuests : public SSController {
 public:
  void CloseScene() { Cantrels::SceneManager::Instance()->CloseScene(); }
};
DESCRIBE(IntroQuests) {
  base<SSController>();
  method("CloseScene", &IntroQuests::CloseScene);
}
