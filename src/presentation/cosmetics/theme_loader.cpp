/*
 * Loads the template of one theme and reports the outcome once. The state goes from Idle to
 * Loading and then to Loaded or Error; whatever comes after that is ignored, so the first of
 * result, failure and time-out wins. Set the callbacks before StartLoad(), since the local theme
 * completes or fails within that call.
 */
#include "presentation/cosmetics/theme_loader.h"

#include "catalogue/assets/resources2.h"
#include "engine/data/text.h"
#include "engine/time/scheduler.h"
#include "presentation/cosmetics/theme_controller.h"

using Orvane::LoadingState;

namespace {

constexpr double kWaitTime = 30;  // seconds: then a part is given up

// A file from outside may be something else.
bool IsOfType(const SceneObject& root, ThemeType type) {
  switch (type) {
    case ThemeType::Background: return root.Get<ThemeController>();
    case ThemeType::TileSet: return root.Get<TileSetData>();
    default: return true;
  }
}

}  // namespace

ThemeLoader::ThemeLoader(std::string_view themeId, ThemeType type) : themeId(ToLower(themeId)), type(type) {}

ThemeLoader& ThemeLoader::setComplete(Callback callback) {
  onComplete = std::move(callback);
  return *this;
}
ThemeLoader& ThemeLoader::setError(Callback callback) {
  onError = std::move(callback);
  return *this;
}
ThemeLoader& ThemeLoader::setProgress(Callback callback) {
  onProgress = std::move(callback);
  return *this;
}

void ThemeLoader::StartLoad() {
  if (state != LoadingState::Idle) return LogWarning("Invalid theme loading state! ");
  state = LoadingState::Loading;
  if (themeId == THEME_LOCAL) return OnComplete(PerRun<DefaultLook>().theme);
  Resources2::Load_AssetBundle<Template>(themeId)
      .Set_OnComplete(this, &ThemeLoader::OnComplete)
      .Set_OnError(this, &ThemeLoader::OnError)
      .Set_OnProgress(this, &ThemeLoader::OnProgress);
  // Nothing comes while the game is hidden: that time doesn't count.
  CallLater(kWaitTime, [this] { OnError("LOAD COSMETIC timer out !!!!!"); },
            {.owner = this, .gameTime = true});
}

void ThemeLoader::OnComplete(Ref<Template> loaded) {
  if (state != LoadingState::Loading) return;  // it came too late
  // Checked while the state is still Loading, or OnError() would ignore the call.
  if (!loaded || !IsOfType(loaded->root(), type)) return OnError("Load theme default error : " + themeId);
  state = LoadingState::Loaded;
  Object = std::move(loaded);
  progress = 1;
  // Object and progress are set by now, as the callback gets the loader itself.
  Tell(onComplete);
}

void ThemeLoader::OnError(const std::string& text) {
  if (state != LoadingState::Loading) return;
  state = LoadingState::Error;
  error = text;
  LogWarning(themeId + ": " + text);
  Tell(onError);
}

void ThemeLoader::OnProgress(float value) {
  if (state != LoadingState::Loading) return;
  progress = value;
  Tell(onProgress);
}

// The owner may drop the loader meanwhile.
void ThemeLoader::Tell(const Callback& callback) {
  // The loader must belong to a std::shared_ptr, or shared_from_this() throws; this copy keeps it
  // alive until the callback returns.
  const std::shared_ptr<ThemeLoader> self = shared_from_this();
  if (callback) callback(*this);
}
