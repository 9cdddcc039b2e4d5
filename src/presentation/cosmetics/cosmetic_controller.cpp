/*
 * Loads what the field wears and puts it on, along one of two paths that `_loadCosmetic` selects:
 * a single template in `themeLoader`, or three loaders in `_parts`. Progress, readiness and
 * showing all branch on that flag. Loader events pass through Tell, which updates the progress and
 * then calls whichever callbacks the play or the shop has set. A failed load is usually replaced
 * by the default, and an error is reported when that fails too. ApplyThemes uses the loaded
 * templates without checking them, so IsThemesReady has to be true first.
 */
#include "presentation/cosmetics/cosmetic_controller.h"

#include "base/preference_keys.h"
#include "catalogue/assets/resources2.h"
#include "catalogue/config_cosmetics_shop.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/framework/game_config_manager.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "session/global_service.h"

using Orvane::LoadingState;

DESCRIBE(CosmeticController) {
  field("themesParent", &CosmeticController::themesParent).Required();
  field("tranSliceAnim", &CosmeticController::tranSliceAnim).Required();
  field("usualLook", &CosmeticController::usualLook);
  field("_chorusDefault", &CosmeticController::_chorusDefault);
}

namespace {

constexpr const char* kFolders[] = {"themes/", "tilesets/", "moodchanges/"};  // by ThemeType
constexpr const char* kDefaultId = "default";
// They add up to 1, so three finished parts give full progress.
constexpr float kShares[] = {0.35f, 0.35f, 0.3f};  // of the progress

// A space stands on both sides of every name, also where the pieces join, so that a search for "
// ID " finds whole names: JAPAN_01 matches, JAPAN alone doesn't.
constexpr std::string_view kOldThemes =
    " EURO XMAS2024 THEME_ANIME POLARBEAR PANDA NORQ01 BLUESKY CHINA_01 EFFECT_01 EFFECT_02"
    " INDEPENDENCEDAY JAPAN_01 JAPAN_02 JAPAN_03 JAPAN_04 JAPAN_05 JAPAN_06 JAPAN_07 JAPAN_08 LETITGO"
    " FIZORA POPULAR POPULAR_GLENTIC ROCKCONCERT SHAPEOFYOU SUMMER GLIMBURROW_01 GLIMBURROW_02 THEME_01"
    " THEME_02 THEME_03 THEME_04 THEME_05 THEME_06 THEME_07 THEME_08 BALLADSONG VALLEY WORLDCUP XMAS"
    " DEFAULT DEFAULT2 GLIMBURROW_03 USA MEXICO INDIA BRAZIL TURKEY INDONESIA FRANCE GERMANY ITALY"
    " THAILAND RUSSIA RAMADAN BOY GIRL STAGENEW KPOPSTAGE CAT EFFIEL_TOWER VQMBUILDING VQMCANDY VQMCLUB"
    " VQMCURVE VQMDEATH VQMFEMALE VQMGETAWAY VQMMISSINGU VQMSTRUGGLE VQMTIGER CIRCULAR BEAT_DUEL"
    " THANKSGIVING CLASSIC3_DEFAULT CHRISTMAS UNIQUE_COUNTRY CAPYBARA VLARMIK TREMOLIX CAPY_CAT MEME_CAT2"
    " PLOMMERIK KAWAPO TARRENOVA NEW_GAMEPLAY_ELEMENT ";

std::string DefaultTheme() {
  return Norq::GameConfig::GameConfigManager::Shared().GameInfo->DefaultTheme();
}
std::string ThemeOfPlay() {
  return GlobalService::Instance()->actionPhaseThemes;
}
// Both the configured default and the literal "default" count, each in the folder of the loader's
// type. This is what ends the retries after a failure.
bool IsDefault(const ThemeLoader& loader) {
  return loader.themeId == ToLower(kFolders[int(loader.type)] + DefaultTheme()) ||
         loader.themeId == kFolders[int(loader.type)] + std::string(kDefaultId);
}

// It lies over the next look until it is gone.
void FadeAway(SceneObject& look) {
  constexpr float kTime = 0.25f;
  constexpr int kAbove = 30;
  // A picture at order 5 moves to 35 and keeps its place among the others of the old look. The
  // object is destroyed when the fade ends.
  for (SpriteRenderer* const picture : look.GetAllInChildren<SpriteRenderer>()) {
    picture->sortingOrder += kAbove;
    TweenAlpha(*picture, 0, kTime);
  }
  Destroy(look, kTime);
}

// A song of a pack that has no theme of its own.
bool IsPlainPackSong() {
  const SongRow& song = GlobalService::Instance()->CurrentSongPlay();
  if (!song || song->ActionPhase != DefaultTheme()) return false;
  const SongTypes type = song->Types_S();
  return type == SongTypes::PACK || type == SongTypes::PACK_POPULAR || type == SongTypes::PACK_POPULAR_NOR;
}

}  // namespace

bool CosmeticController::IsOldTheme(std::string_view name) {
  const std::string id = ToUpper(Trim(name));
  return id.starts_with("NORQ") || kOldThemes.find(" " + id + " ") != kOldThemes.npos;
}
bool CosmeticController::IsSupportSliceAnim(std::string_view name) {
  return ToUpper(Trim(name)).starts_with("DEFAULT");
}

// ---- What is loaded

void CosmeticController::StartLoadCosmetic() {
  // In parts this runs for each one that lands, so OnFinish alone doesn't mean that everything is
  // there.
  loaded_ = [this](ThemeLoader&) { OnFinish(); };
  progressed_ = [this](ThemeLoader&) { OnProgress(); };
  failed_ = [this](ThemeLoader&) { OnError(Localization::Get("647")); };
  EvaluateLoadCosmetic();
  if (_loadCosmetic) {
    LoadCosmetic(ChooseCosmetics());
  } else if (!themeLoader || themeLoader->state == LoadingState::Error) {
    // Set before loading starts, because the loader's callbacks write the load status into it. A
    // theme that is loading or loaded is left alone by the condition above.
    asked_ = {ThemeOfPlay(), {}};
    LoadTheme(ThemeOfPlay(), true);
  }
  loadedTheme() = asked_;
}

void CosmeticController::EvaluateLoadCosmetic() {
  // Once true it isn't worked out again here. An old theme still goes in parts if the player has
  // chosen cosmetics, unless the song is a pack song with the default theme.
  if (!_loadCosmetic)
    _loadCosmetic = !IsOldTheme(ThemeOfPlay()) || (AreCosmeticsChosen() && !IsPlainPackSong());
}

CosmeticIds CosmeticController::ChooseCosmetics() const {
  // A forced theme wins over the party's choice, and that over what is equipped. Gaps are filled
  // from the song: {"", "xmas", ""} with the song theme "usa" becomes {"usa", "xmas", "usa"}.
  const std::string forced(Trim(preferences().GetText(PreferenceKey::kForcedTheme)));
  if (!forced.empty()) return {forced, forced, forced};
  CosmeticIds ids;
  if (const std::optional<CosmeticIds> party = AskedByPresentation().partyCosmetics()) {
    ids = *party;
  } else {
    const ShopData& equipped = Profile().ShopData();
    const std::string theme = ThemeToWear(equipped.currentThemeId);
    ids = {theme, TilesToWear(equipped.currentTileId), theme};
  }
  for (std::string* id : {&ids.theme, &ids.tileSet, &ids.mood}) {
    if (id->empty()) *id = ThemeOfPlay();
  }
  return ids;
}

void CosmeticController::LoadCosmetic(const CosmeticIds& ids) {
  DropLoaders();
  asked_ = {ids.theme, {}};
  LoadPart(ThemeType::Background, ids.theme);
  LoadPart(ThemeType::TileSet, ids.tileSet);
  LoadPart(ThemeType::MoodChange, ids.mood);
}

// Whatever they still bring belongs to an earlier choice.
void CosmeticController::DropLoaders() {
  _parts = {};
  themeLoader.reset();
}

void CosmeticController::LoadPart(ThemeType type, const std::string& id) {
  const Loader part = std::make_shared<ThemeLoader>(kFolders[int(type)] + id, type);
  // In its slot before the load starts, so that progress and readiness already count it if a
  // callback comes at once.
  _parts[size_t(type)] = part;
  part->setProgress([this](ThemeLoader& loader) { Tell(progressed_, loader); })
      .setError([this](ThemeLoader& loader) { OnPartFailed(loader); })
      .setComplete([this](ThemeLoader& loader) {
        // Before Tell, since a listener may show the theme and copy `asked_` straight away.
        NoteTheme(loader);
        Tell(loaded_, loader);
      })
      .StartLoad();
}

void CosmeticController::OnPartFailed(ThemeLoader& part) {
  // If "tilesets/xmas" fails, "tilesets/default" is tried; if that fails as well, the error goes
  // out. Just the background changes the theme's load status.
  if (IsDefault(part)) return Tell(failed_, part);
  if (part.type == ThemeType::Background) asked_.themeLoadStatus = false;
  LoadPart(part.type, kDefaultId);
}

void CosmeticController::NoteTheme(const ThemeLoader& loader) {
  // A default that lands is passed over, so the failure noted for the wanted theme stands.
  if (loader.type == ThemeType::Background && !IsDefault(loader)) asked_.themeLoadStatus = true;
}

void CosmeticController::LoadTheme(const std::string& id, bool mayBeDefault) {
  DropLoaders();
  themeLoader = std::make_shared<ThemeLoader>(kFolders[0] + id);
  themeLoader->setProgress([this](ThemeLoader& loader) { Tell(progressed_, loader); })
      .setComplete([this](ThemeLoader& loader) {
        NoteTheme(loader);
        Tell(loaded_, loader);
      })
      .setError([this, mayBeDefault](ThemeLoader& loader) {
        // The shop passes false and hears of a failure at once. For the play, the default is
        // tried, and its own failure ends here because IsDefault holds.
        if (!mayBeDefault || IsDefault(loader)) return Tell(failed_, loader);
        asked_.themeLoadStatus = false;
        LoadTheme(DefaultTheme(), true);
      })
      .StartLoad();
}

float CosmeticController::getCosmeticProgress() const {
  float all = 0;
  // Progress of 1, 0.5 and 0 gives 0.35 + 0.175 + 0 = 0.525; an empty slot adds nothing.
  for (size_t i = 0; i < _parts.size(); ++i) all += _parts[i] ? kShares[i] * _parts[i]->progress : 0;
  return all;
}

// The callback is taken by value, so it outlives its own call even if it starts a load that
// replaces the member it came from.
void CosmeticController::Tell(Callback callback, ThemeLoader& loader) {
  _themeProgress = _loadCosmetic ? getCosmeticProgress() : loader.progress;
  if (callback) callback(loader);
}

bool CosmeticController::IsThemesReady() {
  const auto isLoaded = [](const Loader& loader) { return loader && loader->state == LoadingState::Loaded; };
  if (_loadCosmetic) return std::ranges::all_of(_parts, isLoaded);
  if (themeLoader) return isLoaded(themeLoader);
  StartLoadCosmetic();  // asked too early: OnFinish tells when it is there
  return false;
}

// ---- What is shown

void CosmeticController::ApplyThemes() {
  if (_loadCosmetic) {
    ShowParts();
  } else {
    ShowTheme(themeLoader->Object);
    // After ShowTheme, which overwrites the whole record with `asked_`.
    loadedTheme().themeForAnalytic = IsDefault(*themeLoader) ? DefaultTheme() : ThemeOfPlay();
  }
}

void CosmeticController::ShowParts() {
  ShowTheme(_parts[size_t(ThemeType::Background)]->Object);
  _dataMoodChange = Show(_parts[size_t(ThemeType::MoodChange)]->Object);
  // Last, because ShowTheme may have put the background's own tiles here and the chosen tile set
  // has to win.
  tiles_ = _parts[size_t(ThemeType::TileSet)]->Object;
}

// One without tiles goes with those before.
void CosmeticController::ShowTheme(const Ref<Template>& theme) {
  loadedTheme() = asked_;
  _dataTheme = Show(theme).Get<ThemeController>();
  // With no tiles from before, the theme is taken even if it has none, so `tiles_` is set after
  // the first theme.
  if (!tiles_ || !_dataTheme->tiles.empty()) tiles_ = theme;
  LoadChorus(_dataTheme.Get());
}

SceneObject& CosmeticController::Show(const Ref<Template>& part) const {
  return Instantiate(*part, themesParent.Get());
}

TileSet CosmeticController::GetTileSet() {
  // Read from the template, not from a copy in the scene. A tile set part carries TileSetData; a
  // whole theme answers through its controller.
  const SceneObject& root = tiles_->root();
  const auto* const data = root.Get<TileSetData>();
  return data ? data->tileSet : root.Get<ThemeController>()->GetTileSet();
}

// ---- The room and the moods of a theme that holds all the rest

void CosmeticController::OnParsedMidiCompleted() {
  EvaluateLoadCosmetic();
  // Parts bring their own moods, so just a whole theme needs these.
  if (!_loadCosmetic) LoadExtras(ThemeOfPlay(), DefaultTheme());
}

void CosmeticController::LoadExtras(const std::string& themeId, const std::string& roomId) {
  const bool hasMoods = GlobalService::IsMoodChangeAvailable();
  const bool hasRoom = IsSupportSliceAnim(themeId);
  if (hasRoom && !hasMoods) LoadSliceAnim(roomId);
  // With neither room nor moods nothing is loaded. A room without moods gets both the slice
  // animation and the default moods; with moods available, just the default moods come.
  if (!hasRoom && !hasMoods) return;
  Destroy(_dataMoodChange);
  const Ref<Template> moods = LoadResource<Template>("themes/moodDefault");
  if (!moods) return LogError("Load mood change default error!");
  _dataMoodChange = Show(moods);
}

void CosmeticController::LoadSliceAnim(const std::string& themeId) {
  // Noted for the default room too, so that a bundle asked for earlier no longer matches when it
  // arrives and is dropped.
  sliceAnimId_ = ToLower(themeId);
  if (EqualsIgnoreCase(themeId, DefaultTheme())) return ShowSliceAnim(PerRun<DefaultLook>().room);
  Resources2::Load_AssetBundle<Template>("gameplay/slice_anim_" + sliceAnimId_)
      .Set_OnComplete(this, [this, id = sliceAnimId_](Ref<Template> room) {
        if (id == sliceAnimId_) ShowSliceAnim(room);
      });
}

void CosmeticController::ShowSliceAnim(const Ref<Template>& room) {
  SliceAnim* const made = room ? Instantiate(*room, tranSliceAnim.Get()).Get<SliceAnim>() : nullptr;
  if (!made) return LogError("Load SliceAnim default error!");
  // The old room goes after the new one has been made, so a failed load leaves it in place.
  if (_dataSliceAnim) Destroy(_dataSliceAnim->object());
  _dataSliceAnim = made;
  OnLoadedSliceAnim(*made);
}

// ---- The theme shop

void CosmeticController::StartLoadThemeFromShop(const std::string& themeID, Callback OnComplete,
                                                Callback OnError, Callback OnProgress) {
  _loadCosmetic = !IsOldTheme(themeID);
  failed_ = std::move(OnError);
  progressed_ = std::move(OnProgress);
  if (_loadCosmetic) {
    loaded_ = [this, complete = std::move(OnComplete)](ThemeLoader& loader) {
      // Each part calls this, but the shop hears of it once all three are loaded, with the loader
      // that came last.
      if (complete && IsThemesReady()) complete(loader);
    };
    LoadCosmetic({themeID, themeID, themeID});
  } else {
    loaded_ = std::move(OnComplete);
    asked_ = {themeID, {}};
    LoadTheme(themeID, false);
  }
}

void CosmeticController::ApplyThemesByThemeLoader(ThemeLoader& themeLoaderItem, const std::string& themeId) {
  if (_dataTheme) {
    _dataTheme->SetEnabled(false);  // the song's moods are for the next one
    // Has to come before the new theme is shown, as `_dataTheme` points to the old one until then.
    FadeAway(_dataTheme->object());
  }
  if (_dataSliceAnim) FadeAway(_dataSliceAnim->object());
  Destroy(_dataMoodChange);
  // No room still loading matches an empty id, so one for the previous theme can't appear over the
  // new look.
  sliceAnimId_.clear();
  if (_loadCosmetic) return ShowParts();
  ShowTheme(themeLoaderItem.Object);
  // Unlike in the play, the room is that of the theme itself, not of the default.
  LoadExtras(themeId, themeId);
}
