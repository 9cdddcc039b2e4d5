#pragma once

#include "catalogue/assets/as_loader.h"

// What a template dresses.
enum class ThemeType : int32_t { Background, TileSet, MoodChange };

// What most plays wear. Its pictures are large, so it stays from one play to the next.
struct DefaultLook {
  Ref<Template> theme = LoadResource<Template>("themes/default");
  Ref<Template> room = LoadResource<Template>("themes/SliceAnim");
};

// Loads one template of a play's look, once. Whoever drops the loader hears no more of it.
class ThemeLoader : public Tracked, public std::enable_shared_from_this<ThemeLoader> {
 public:
  using Callback = std::function<void(ThemeLoader&)>;
  static constexpr const char* THEME_LOCAL = "themes/default";  // is there at once

  explicit ThemeLoader(std::string_view themeId, ThemeType type = ThemeType::Background);

  ThemeLoader& setComplete(Callback callback);
  ThemeLoader& setError(Callback callback);
  ThemeLoader& setProgress(Callback callback);
  void StartLoad();

  const std::string themeId;  // "themes/summer"
  const ThemeType type;
  Orvane::LoadingState state = Orvane::LoadingState::Idle;
  Ref<Template> Object;
  float progress = 0;  // 0 to 1
  std::string error;

 private:
  void OnComplete(Ref<Template> loaded);
  void OnError(const std::string& text);
  void OnProgress(float value);
  void Tell(const Callback& callback);

  Callback onComplete, onError, onProgress;
};
