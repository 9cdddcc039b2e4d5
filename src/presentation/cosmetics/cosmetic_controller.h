#pragma once

#include <map>

#include "catalogue/assets/as_loader.h"
#include "gameplay/scene/play_cosmetics.h"
#include "gameplay/tiles/tile_provider.h"
#include "presentation/cosmetics/slice_anim.h"
#include "presentation/cosmetics/theme_controller.h"
#include "presentation/cosmetics/theme_loader.h"
#include "presentation/moods/chorus_vfx.h"
#include "presentation/presentation_questions.h"
#include "session/theme_choice.h"

// Dresses the field for the chosen song: with a theme that holds everything, or with a background, a tile set
// and a mood part that are chosen one by one. What can't be loaded gives way to the default.
class CosmeticController : public PlayCosmetics {
  DESCRIBED;

 public:
  // ---- For the screen of the play

  void StartLoadCosmetic() override;
  void OnParsedMidiCompleted() override;
  bool IsThemesReady() override;
  void ApplyThemes() override;
  TileSet GetTileSet() override;

  ThemeController* GetCurTheme() const { return _dataTheme.Get(); }
  SceneObject* GetThemeParent() const { return themesParent.Get(); }
  bool IsLoadCosmetic() const { return _loadCosmetic; }
  static bool IsOldTheme(std::string_view name);  // has everything in one template
  static bool IsSupportSliceAnim(std::string_view name);

  // ---- For the theme shop

  using Callback = ThemeLoader::Callback;
  void StartLoadThemeFromShop(const std::string& themeID, Callback OnComplete, Callback OnError,
                              Callback OnProgress);
  void ApplyThemesByThemeLoader(ThemeLoader& themeLoaderItem, const std::string& themeId);

  void OnCreated() override { InitChorus(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using Loader = std::shared_ptr<ThemeLoader>;

  void EvaluateLoadCosmetic();
  CosmeticIds ChooseCosmetics() const;
  void LoadCosmetic(const CosmeticIds& ids);
  void LoadPart(ThemeType type, const std::string& id);
  void OnPartFailed(ThemeLoader& part);
  void NoteTheme(const ThemeLoader& loader);  // that it came
  void LoadTheme(const std::string& id, bool mayBeDefault);
  void DropLoaders();
  float getCosmeticProgress() const;
  void Tell(Callback callback, ThemeLoader& loader);

  void ShowParts();
  void ShowTheme(const Ref<Template>& theme);
  SceneObject& Show(const Ref<Template>& part) const;
  void LoadExtras(const std::string& themeId, const std::string& roomId);
  void LoadSliceAnim(const std::string& themeId);
  void ShowSliceAnim(const Ref<Template>& room);

  // ---- The chorus (cosmetic_chorus.cpp)

  void InitChorus();
  void OnMoodChange(Message& message);
  void ChorusProgress(int mood);
  void LoadChorus(const ThemeController* themeController);
  void LoadChorus(ChorusVFXId chorusId);
  void ClearCurrentChorus();
  void OnLoadChorusError(ChorusVFXId chorusId, const std::string& error);
  void OnLoadChorusComplete(ChorusVFXId chorusId, const Ref<Template>& loaded);
  void SetUpTile(int currentLoop);

  Ref<Orvane::ChorusVFX> _chorusDefault;
  std::map<ChorusVFXId, Ref<Orvane::ChorusVFX>> _chorusLoaded;
  Ref<Orvane::ChorusVFX> _currentChorus;  // the live theme's
  std::optional<ChorusVFXId> chorusWanted_;
  std::map<ChorusVFXId, Orvane::ChorusASLoader> chorusLoaders_;
  std::shared_ptr<TileOverridedData> tileOverrideAdded;
  bool _status = false;  // the song is in its chorus

  // ---- The rest

  Ref<SceneObject> themesParent, tranSliceAnim;  // they climb with the view
  std::vector<Ref<Template>> usualLook;          // comes with the scene, so that it is there at once

  bool _loadCosmetic = false;    // in parts
  std::array<Loader, 3> _parts;  // by ThemeType
  Loader themeLoader;            // of a theme that holds everything
  Callback loaded_, failed_, progressed_;
  LoadedTheme asked_;

  // What the play wears.
  Ref<ThemeController> _dataTheme;
  Ref<SceneObject> _dataMoodChange;
  Ref<SliceAnim> _dataSliceAnim;
  Ref<Template> tiles_;      // that brings the tile set
  std::string sliceAnimId_;  // of the last that was asked for
};
