#include "engine/scene/scenes.h"

#ifndef SANITIZED
#include <gperftools/malloc_extension_c.h>
#endif

#include <thread>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/text.h"
#include "engine/scene/foresight.h"
#include "engine/scene/scene_news.h"
#include "engine/scene/scene_reader.h"
#include "engine/scene/world.h"
#include "engine/time/scheduler.h"

namespace engine {
namespace {

// How long a scene that comes over several frames may hold up each of them.
constexpr double kSecondsAFrame = 0.004;
// Where progress stands while a scene waits to be activated.
constexpr float kReady = 0.9f;
constexpr double kSettled = 3;  // seconds after a scene has come: by then nothing of it loads any more

std::string FileOf(const std::string& scene) {
  constexpr std::string_view kExtensions[] = {".xml"};
  return ResourceFile("scenes/" + scene, kExtensions);
}

std::unique_ptr<SceneReader> Read(const std::string& file) {
  return file.empty() ? nullptr : std::make_unique<SceneReader>(file);
}

// What only the way to a scene took goes back to the system. That locks all large memory: in parts, with a
// pause after each, whoever asks for some meanwhile waits for one part and not for all.
void GiveBackFreeMemory() {
#ifndef SANITIZED
  constexpr size_t kPart = 1 << 20;
  size_t free = 0;
  MallocExtension_GetNumericProperty("tcmalloc.pageheap_free_bytes", &free);
  for (size_t given = 0; given < free; given += kPart) {
    MallocExtension_ReleaseToSystem(kPart);
    std::this_thread::sleep_for(std::chrono::microseconds(100));
  }
#endif
}

}  // namespace

// Normally nothing is left; what was made after the end goes without a word.
Scene::~Scene() {
  for (SceneObject* root : roots_) delete root;
}

// What is done of a load.
struct SceneLoad::Work {
  std::string name;
  SceneMode mode;
  bool overFrames;
  enum { NotBegun, Reading, Building, Ready } stage = NotBegun;
  std::unique_ptr<SceneReader> reader;
  std::vector<Ref<Texture>> pictures;  // that it shows: there before its first object
};

std::shared_ptr<SceneLoad> World::Load(std::string_view name, SceneMode mode, bool overFrames) {
  auto load = std::make_shared<SceneLoad>();
  load->work_ = std::make_shared<SceneLoad::Work>(SceneLoad::Work{std::string(name), mode, overFrames});
  loads_.push_back(load);
  return load;
}

// Brings a load as far as it gets before it takes its place; answers whether it can.
bool World::Prepare(SceneLoad& load) {
  using Work = SceneLoad::Work;
  const std::shared_ptr<Work>& work = load.work_;
  if (work->stage == Work::NotBegun) {
    if (work->overFrames) {
      work->stage = Work::Reading;
      const std::string file = FileOf(work->name);
      const auto loadPictures = [work, file] {
        LoadPicturesOf(file, [work](std::vector<Ref<Texture>> pictures) {
          work->pictures = std::move(pictures);
          work->stage = Work::Building;
        });
      };
      RunInBackground([work, file] { work->reader = Read(file); }, loadPictures);
      return false;
    }
    work->reader = Read(FileOf(work->name));
    work->stage = Work::Building;
  }
  if (work->stage == Work::Building) {
    load.error_ = work->reader ? work->reader->error() : "there is no scene \"" + work->name + "\"";
    if (load.HasFailed()) return true;
    const bool isBuilt = work->reader->Build(work->overFrames ? kSecondsAFrame : 1e9);
    load.progress_ = kReady * work->reader->Progress();
    if (!isBuilt) return false;
    work->stage = Work::Ready;
  }
  return work->stage == Work::Ready && load.allowActivation;
}

void World::ChangeScenes() {
  for (const Ref<Scene>& scene : std::exchange(unloads_, {})) {
    if (scene) Drop({scene.Get()});
  }
  const auto end = [](SceneLoad& load) {
    load.done_ = true;
    try {
      if (load.whenDone) std::exchange(load.whenDone, nullptr)();
    } catch (...) {
      LogCurrentException("scene load");
    }
  };
  // A scene that wakes may ask for the next one, which then comes a frame later.
  for (const std::shared_ptr<SceneLoad>& load : std::vector(loads_)) {
    if (!Prepare(*load)) continue;
    std::erase(loads_, load);
    const std::shared_ptr<SceneLoad::Work> work = std::exchange(load->work_, nullptr);
    if (load->HasFailed()) {
      LogError("Can't load a scene: " + load->error_);
      end(*load);
      continue;
    }
    const std::vector<Scene*> old = Scenes();
    Scene& scene = *scenes_.emplace_back(std::make_unique<Scene>());
    scene.name_ = work->name;
    if (work->mode == SceneMode::Replace) Drop(old);
    load->scene_ = scene;
    Enter(work->reader->TakeRoots(), scene);
    load->progress_ = 1;
    end(*load);
    OnSceneLoaded()();
    if (!App::Current()->options().headless) CallLater(kSettled, [] { RunInBackground(GiveBackFreeMemory); });
  }
}

namespace {
struct SceneNews {
  Event<> loaded;
};
}  // namespace

Event<>& OnSceneLoaded() {
  return PerRun<SceneNews>().loaded;
}

void World::Drop(const std::vector<Scene*>& scenes) {
  Empty(scenes);
  const auto isDropped = [&](const auto& scene) {
    return std::find(scenes.begin(), scenes.end(), &*scene) != scenes.end();
  };
  if (isDropped(active_)) active_ = nullptr;
  std::erase_if(scenes_, isDropped);
  if (active_) return;
  // There is always one for new objects.
  if (scenes_.empty()) AddEmptyScene();
  active_ = scenes_.front().get();
}

std::shared_ptr<SceneLoad> LoadScene(std::string_view name, SceneMode mode) {
  return World::Current().Load(name, mode, false);
}

std::shared_ptr<SceneLoad> LoadScene(int index, SceneMode mode) {
  const Ref<TextAsset> list = LoadResource<TextAsset>("scenes/index");
  const std::vector<std::string> names = list ? Split(list->text, '\n') : std::vector<std::string>();
  const bool exists = index >= 0 && size_t(index) < names.size();
  return LoadScene(exists ? Trim(names[index]) : std::string_view("number " + std::to_string(index)), mode);
}

std::shared_ptr<SceneLoad> LoadSceneOverFrames(std::string_view name, SceneMode mode) {
  return World::Current().Load(name, mode, true);
}

void UnloadScene(Scene& scene) {
  World::Current().Unload(scene);
}

Scene* ActiveScene() {
  return &World::Current().activeScene();
}
void SetActiveScene(Scene& scene) {
  World::Current().SetActiveScene(scene);
}

std::vector<Scene*> LoadedScenes() {
  return World::Current().Scenes();
}

}  // namespace engine
