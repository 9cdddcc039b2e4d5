#pragma once

#include <functional>
#include <set>
#include <string>

#include "game.h"

class SSRoot;
class SSSceneManager;

// Loads the scenes of the screen stack. A scene has one root object, named like the scene and with an SSRoot,
// which reports itself once the whole scene is awake. Every load ends with one of its two callbacks.
struct SSApplication {
  using OnLoadedDelegate = std::function<void(SSRoot&)>;
  using OnFailedDelegate = std::function<void()>;

  static void LoadLevel(const std::string& sceneName, bool isAsync, bool isAdditive,
                        OnLoadedDelegate onLoaded, OnFailedDelegate onFailed = {});
  static void LoadScene(const std::string& sceneName);  // in place of all that isn't kept

  // A name stays taken from the start of its load until its root is unloaded.
  static void OnLoaded(SSRoot& root);
  static void OnUnloaded(const std::string& sceneName);

  // The manager that loaded last. It carries the loads that are long enough to be shown as a progress.
  static Ref<SSSceneManager>& sceneManager();
  static const std::set<std::string>& m_ProgressiveScenes();
  static float progressiveSceneLoadPercent();  // 0 to 1
  // The name of such a scene, in each frame of its load.
  static Event<const std::string&>& onProgress();
};
