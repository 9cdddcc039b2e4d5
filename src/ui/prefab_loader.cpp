/*
 * Makes one instance of a template when it is first asked for, and keeps it for later calls. Calls
 * during a load queue their callbacks in OnEndLoad_ instead of starting a second load. OnLoaded
 * creates the part, and TriggerCallback then answers those who wait. After a failed load the
 * target stays empty, so the next call tries again.
 */
#include "ui/prefab_loader.h"

#include "analytics/analytics_helper.h"
#include "base/game_const.h"
#include "base/util/extended_game_object.h"
#include "engine/data/describe.h"

DESCRIBE(PrefabLoader) {
  field("PrefabPathName", &PrefabLoader::PrefabPathName).Required();
  field("Parent", &PrefabLoader::Parent);
}

void PrefabLoader::Load(Loaded callback) {
  if (target_) {
    if (callback) callback(target_.Get());
    return;
  }
  if (loading_) {
    if (callback) OnEndLoad_.Add(std::move(callback));
    return LogInfo("PrefabLoader is loading: " + PrefabPathName);
  }
  const char* path = GameConst::ResourcesPath::Find(PrefabPathName);
  if (!path) return LogWarning("Cannot find field: " + PrefabPathName);
  if (!*path) return LogWarning("Field " + PrefabPathName + ": is empty.");
  // Set, like the callback below, before the request, so the state is right even if the answer
  // comes at once.
  loading_ = true;
  if (callback) OnEndLoad_.Add(std::move(callback));
  // Named as in scene files, where the folder of the templates is left out. It takes no turn between pictures
  // from the web.
  LoadResourceLater<Template>(
      HasResource(path) ? path : "templates/" + std::string(path),
      [this, path](Ref<Template> loaded) {
        if (!loaded) {
          LogWarning("Load prefab " + PrefabPathName + " error: there is none");
          Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(
              "log_null", {{"info", std::string(path)}, {"placement", "prefabloader"}});
        }
        OnLoaded(loaded);
      },
      *this);
}

void PrefabLoader::OnLoaded(Ref<Template> loaded) {
  loading_ = false;
  if (loaded) {
    target_ = dovik::ExtendedGameObject::Instantiate(loaded->root(), Parent.Get());
    target_->SetActive(true);
    // The loader's own object is switched on too, not just the new part.
    object().SetActive(true);
  }
  TriggerCallback();
}

void PrefabLoader::TriggerCallback() {
  // Emptied before the calls, so a callback that calls Load again can't disturb the list being
  // walked, and nobody is called twice. After a failure they get null.
  const Event<SceneObject*> waiting = std::exchange(OnEndLoad_, {});
  waiting(target_.Get());
}
