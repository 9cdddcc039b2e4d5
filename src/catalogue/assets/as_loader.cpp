/*
 * Starts the load of a template and passes its progress, error and result on to callbacks that the
 * owner sets. These are read from the members only when something happens, so one that is set
 * after StartLoad still gets what comes later, and one that isn't set is skipped.
 */
#include "catalogue/assets/as_loader.h"

#include "catalogue/assets/resources2.h"

namespace Orvane {

void ASLoader::StartLoad(std::string_view id) {
  state_ = LoadingState::Loading;
  // With the prefix "chorus" and the id "spark" the link is "chorus/spark".
  Resources2::Load_AssetBundle<Template>(prefix_ + "/" + std::string(id))
      .Set_OnProgress(this,
                      [this](float progress) {
                        if (onProgress_) onProgress_(progress);
                      })
      .Set_OnError(this,
                   [this](const std::string& error) {
                     state_ = LoadingState::Error;
                     LogError("AS Loader : laod error: " + error);
                     if (onError_) onError_(error);
                   })
      .Set_OnComplete(this, [this](Ref<Template> loaded) {
        // Set before the callback, so that it sees the new state and may start the next load from
        // there.
        state_ = LoadingState::Loaded;
        if (onLoaded_) onLoaded_(loaded);
      });
}

ASLoader& ASLoader::OnError(std::function<void(const std::string&)> callback) {
  onError_ = std::move(callback);
  return *this;
}
ASLoader& ASLoader::OnLoaded(std::function<void(Ref<Template>)> callback) {
  onLoaded_ = std::move(callback);
  return *this;
}
ASLoader& ASLoader::OnProgress(std::function<void(float)> callback) {
  onProgress_ = std::move(callback);
  return *this;
}

}  // namespace Orvane
