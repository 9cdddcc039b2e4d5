/*
 * Starts scene loads and hands each loaded root to the callback that waits for it. LoadLevel files
 * the callback under the scene name; when the load is done, its root reports and OnLoaded finds
 * the callback by the root object's name. The entry outlives that call and blocks another load of
 * the name until OnUnloaded erases it. Scenes named in m_ProgressiveScenes also get a routine on
 * the scene manager that publishes their progress.
 */
#include "navigation/screen_stack/ss_application.h"

#include "engine/scene/scenes.h"
#include "navigation/screen_stack/ss_root.h"
#include "navigation/screen_stack/ss_scene_manager.h"

namespace {

struct Loads {
  std::unordered_map<std::string, SSApplication::OnLoadedDelegate> m_OnLoaded;
  Ref<SSSceneManager> sceneManager;
  float percent = 0;
  Event<const std::string&> onProgress;
};

// The share of a load at which the scene waits to be activated.
constexpr float kReady = 0.9f;

// Both arguments are taken by value, because the routine goes on over many frames after LoadLevel
// has returned.
Routine ShowProgress(std::string sceneName, std::shared_ptr<SceneLoad> load) {
  Loads& loads = PerRun<Loads>();
  while (!load->IsDone()) {
    loads.percent = load->Progress();
    loads.onProgress(sceneName);
    // Listeners hear of the 0.9 before the scene may wake. A load seen at 0.4 and then 0.9 is
    // reported as 0.4, 0.9 and, once done, 1.
    if (load->Progress() >= kReady) load->allowActivation = true;
    co_await NextFrame();
  }
  loads.percent = 1;
  loads.onProgress(sceneName);
}

}  // namespace

void SSApplication::LoadLevel(const std::string& sceneName, bool isAsync, bool isAdditive,
                              OnLoadedDelegate onLoaded, OnFailedDelegate onFailed) {
  Loads& loads = PerRun<Loads>();
  // While a name is taken, the first callback stays in place and the second caller gets onFailed
  // at once.
  if (!loads.m_OnLoaded.try_emplace(sceneName, std::move(onLoaded)).second) {
    LogWarning("Loaded this scene before. Please check again. (" + sceneName + ")");
    if (onFailed) onFailed();
    return;
  }
  // The progress routine runs on the manager, so without one a listed scene loads like the others.
  const bool isProgressive = loads.sceneManager && m_ProgressiveScenes().contains(sceneName);
  const SceneMode mode = isAdditive || isProgressive ? SceneMode::Add : SceneMode::Replace;
  const std::shared_ptr<SceneLoad> load =
      isAsync || isProgressive ? LoadSceneOverFrames(sceneName, mode) : engine::LoadScene(sceneName, mode);
  // The load owns this callback, so it is held weakly here; a shared pointer would make the load
  // keep itself alive.
  load->whenDone = [load = std::weak_ptr(load), sceneName, onFailed = std::move(onFailed)] {
    const std::shared_ptr<SceneLoad> done = load.lock();
    bool hasReported = false;
    if (!done->HasFailed()) {
      // A report can destroy a root or move it below the manager, so the loop runs over a copy of
      // the list.
      for (SceneObject* root : std::vector(done->scene()->roots().begin(), done->scene()->roots().end())) {
        SSRoot* const reporting = root->Get<SSRoot>();
        if (!reporting || root->name() != sceneName) continue;
        hasReported = true;
        reporting->Report();
      }
      if (hasReported) return;
      LogError("Can't open " + sceneName + ": it has no root object of that name with an SSRoot");
      UnloadScene(*done->scene());
    }
    // The name is free before onFailed runs, so that callback can ask for the same scene again.
    OnUnloaded(sceneName);
    if (onFailed) onFailed();
  };
  if (!isProgressive) return;
  load->allowActivation = false;
  loads.percent = 0;
  loads.sceneManager->StartRoutine(ShowProgress(sceneName, load));
}

void SSApplication::LoadScene(const std::string& sceneName) {
  engine::LoadScene(sceneName);
}

void SSApplication::OnLoaded(SSRoot& root) {
  const auto& waiting = PerRun<Loads>().m_OnLoaded;
  const auto found = waiting.find(root.object().name());
  if (found == waiting.end()) return;
  // The delegate is copied first: it may end in OnUnloaded, which erases the entry it would be
  // running from.
  if (const OnLoadedDelegate onLoaded = found->second) onLoaded(root);
}

void SSApplication::OnUnloaded(const std::string& sceneName) {
  PerRun<Loads>().m_OnLoaded.erase(sceneName);
}

Ref<SSSceneManager>& SSApplication::sceneManager() {
  return PerRun<Loads>().sceneManager;
}
const std::set<std::string>& SSApplication::m_ProgressiveScenes() {
  static const std::set<std::string> names = {"MergeSceneUI_1", "MergeSceneUI_3", "OnBoarding"};
  return names;
}
float SSApplication::progressiveSceneLoadPercent() {
  return PerRun<Loads>().percent;
}
Event<const std::string&>& SSApplication::onProgress() {
  return PerRun<Loads>().onProgress;
}
