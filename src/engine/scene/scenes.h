#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/resources.h"
#include "engine/object/object.h"

namespace engine {

// One loaded scene: a list of root objects from a file.
class Scene : public Tracked {
 public:
  ~Scene() override;
  const std::string& name() const { return name_; }
  std::span<SceneObject* const> roots() const { return roots_; }

 private:
  friend class World;
  friend class SceneObject;
  std::string name_;
  std::vector<SceneObject*> roots_;
};

enum class SceneMode {
  Replace,  // in place of all that isn't kept
  Add,      // beside the others
};

// A scene on its way. The change comes between two frames, never inside the call.
class SceneLoad {
 public:
  bool IsDone() const { return done_; }
  bool HasFailed() const { return !error_.empty(); }
  const std::string& error() const { return error_; }
  Scene* scene() const { return scene_.Get(); }
  float Progress() const { return progress_; }  // stands at 0.9 until the scene may be activated
  bool allowActivation = true;
  // Called once: when all its objects are awake but before their first frame, or when it has failed.
  std::function<void()> whenDone;

 private:
  friend class World;
  struct Work;
  std::shared_ptr<Work> work_;
  bool done_ = false;
  std::string error_;
  Ref<Scene> scene_;
  float progress_ = 0;
};

// By name ("Home", from scenes/) or by its line in scenes/index.txt.
std::shared_ptr<SceneLoad> LoadScene(std::string_view name, SceneMode mode = SceneMode::Replace);
std::shared_ptr<SceneLoad> LoadScene(int index, SceneMode mode = SceneMode::Replace);
// The same, made over several frames so that none of them is long.
std::shared_ptr<SceneLoad> LoadSceneOverFrames(std::string_view name, SceneMode mode = SceneMode::Replace);
void UnloadScene(Scene& scene);

Scene* ActiveScene();  // where new objects go
void SetActiveScene(Scene& scene);
std::vector<Scene*> LoadedScenes();

// An object tree from templates/. It can be read but never acts; Instantiate makes living copies.
class Template : public Asset {
 public:
  explicit Template(std::unique_ptr<SceneObject> root) : root_(std::move(root)) {}
  const SceneObject& root() const { return *root_; }

 private:
  std::unique_ptr<SceneObject> root_;
};
SceneObject& Instantiate(const Template& original, SceneObject* parent = nullptr);

}  // namespace engine
