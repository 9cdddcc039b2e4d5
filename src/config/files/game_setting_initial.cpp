#include "config/files/game_setting_initial.h"

#include "base/files/file_utilities.h"
#include "base/game_const.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/files/build_setting.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/draw/camera.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"

DESCRIBE(GameSettingInitial) {
  field("referenceFontAtlas", &GameSettingInitial::referenceFontAtlas);
  field("defaultFont", &GameSettingInitial::defaultFont);
  field("defaultBoldFont", &GameSettingInitial::defaultBoldFont);
  field("ArialFont", &GameSettingInitial::ArialFont);
  field("alphabetFont", &GameSettingInitial::alphabetFont);
  field("chineseFont", &GameSettingInitial::chineseFont);
  field("japanFont", &GameSettingInitial::japanFont);
  field("koreanFont", &GameSettingInitial::koreanFont);
}

namespace {

struct Told {
  bool isRunAsyncLoadingScreen = true;
  Event<Ref<Font>> fontChosen;
};

// The record of a built-in file. Why one doesn't read is in the log.
template <class T>
std::unique_ptr<T> ReadBuiltIn(const char* name) {
  if (!HasResource(name)) LogError("the game ships without its file " + std::string(name));
  auto record = FileUtilities::DeserializeObjectFromResourceWithoutDictionary<T>(
      name, GameSettingInitial::ENCRYPTION_KEY());
  return record ? std::move(record) : std::make_unique<T>();
}

void HideSecrets(const GameConfigModel& configs) {
  HideInLog(configs.tapStreamSDKSecret);
}

}  // namespace

std::string GameSettingInitial::ENCRYPTION_KEY() {
  return GameConst::GetOldEncryptionKey();
}
bool& GameSettingInitial::isRunAsyncLoadingScreen() {
  return PerRun<Told>().isRunAsyncLoadingScreen;
}
Event<Ref<Font>>& GameSettingInitial::OnFontChosen() {
  return PerRun<Told>().fontChosen;
}

void GameSettingInitial::OnCreated() {
  BuildSetting build;
  if (const Ref<TextAsset> text = LoadResource<TextAsset>("buildsetting"))
    ReadJsonText(FillSettings(text->text), build);
  configPIURL = build.configUrl;
  gameVersionPIURL = build.gameVersionUrl;
  bDevMode = build.isDevMode || preferences().GetInt(PreferenceKey::kIsDeveloper) == 1;
  bIsUseTestSongList = preferences().GetInt(PreferenceKey::kUsesTestSongs) == 1;
}

void GameSettingInitial::Initialize() {
  SceneObject* solid = FindObject("SolidCamera");
  if (Camera* camera = solid ? solid->Get<Camera>() : nullptr) camera->clears = false;
}

void GameSettingInitial::LoadLocalGameVersions() {
  const Ref<ConfigManager> config = ConfigManager::Instance();
  config->versionsData = ReadBuiltIn<GameVersionModel>(GAME_VERSION_DATA_FILE);
  config->configs = ReadBuiltIn<GameConfigModel>(GAME_CONFIG_FILE);
  config->configs->SCORE_PERFECT = 5;
  HideSecrets(*config->configs);
}

void GameSettingInitial::RefreshLocalizationData(const std::function<void()>& completed) {
  constexpr const char* kVersion = GameConst::PREF_CONFIG_LOCALIZATION_MODEL;
  if (VersionOldLocal().localization < VersionFromResource().localization ||
      !FileUtilities::IsFileExist(GAME_LOCALIZATION) || preferences().GetInt(kVersion, -100) < -99) {
    FileUtilities::SaveFileFromResources(GAME_LOCALIZATION);
    preferences().SetInt(kVersion, VersionFromResource().localization);
  }
  const Ref<TextAsset> table = LoadResource<TextAsset>(GAME_LOCALIZATION);
  LocalizationData = table ? table->text : "";
  if (completed) completed();
}

void GameSettingInitial::SetupGameFont(std::string_view language) {
  const std::string name = ToLower(language);
  const auto has = [&](const char* script) { return name.find(script) != std::string::npos; };
  Ref<Font> font = has("japanese")  ? japanFont
                   : has("korean")  ? koreanFont
                   : has("chinese") ? chineseFont
                                    : alphabetFont;
  if (!font) font = LoadResource<Font>(FONT_RESOURCE_DEFAULT);
  OnFontChosen()(font);
  const Any told(font);
  TellInterface("OnChangeFont", &told);
}

void GameSettingInitial::SaveGameConfigData() {
  FileUtilities::SerializeObjectToFile(ConfigManager::Instance()->configs.get(), GAME_CONFIG_FILE,
                                       ENCRYPTION_KEY());
}

bool GameSettingInitial::LoadGameConfigDataFromLocal() {
  std::shared_ptr<GameConfigModel> kept =
      FileUtilities::DeserializeObjectFromFile<GameConfigModel>(GAME_CONFIG_FILE, ENCRYPTION_KEY());
  if (!kept) return false;
  HideSecrets(*kept);
  ConfigManager::Instance()->configs = std::move(kept);
  return true;
}

void GameSettingInitial::SaveGameVersionsData() {
  FileUtilities::SerializeObjectToFile(ConfigManager::Instance()->versionsData.get(), GAME_VERSION_DATA_FILE,
                                       ENCRYPTION_KEY());
}

void GameSettingInitial::LoadLocalFirst() {
  constexpr const char* kVersion = GameConst::PREF_CONFIG_GAME_MODEL;
  versionFromResource_ = nullptr;
  GetOldVersionGame();
  if (VersionOldLocal().config < VersionFromResource().config ||
      !FileUtilities::IsFileExist(GAME_CONFIG_FILE) || !preferences().Has(kVersion)) {
    FileUtilities::SaveFileFromResources(GAME_CONFIG_FILE);
    FileUtilities::SaveFileFromResources(GAME_VERSION_DATA_FILE);
    preferences().SetInt(kVersion, VersionFromResource().config);
    preferences().SetText(PreferenceKey::kGameConfigAddress, "RESOURCE");
  }
  preferences().Save();
}

void GameSettingInitial::GetOldVersionGame() {
  versionOldLocal_ =
      FileUtilities::DeserializeObjectFromFile<GameVersionModel>(GAME_VERSION_DATA_FILE, ENCRYPTION_KEY());
  if (!versionOldLocal_) versionOldLocal_ = std::make_unique<GameVersionModel>();
}

const GameVersionModel& GameSettingInitial::VersionFromResource() {
  if (!versionFromResource_) versionFromResource_ = ReadBuiltIn<GameVersionModel>(GAME_VERSION_DATA_FILE);
  return *versionFromResource_;
}

const GameVersionModel& GameSettingInitial::VersionOldLocal() {
  if (!versionOldLocal_) GetOldVersionGame();
  return *versionOldLocal_;
}

void GameSettingInitial::ClearConfigBeforeOverWrite(GameConfigModel& configs,
                                                    std::vector<LinkConfig::Data>& songs,
                                                    std::vector<LinkConfig::Data>& levels) {
  songs = std::exchange(configs.songDataConfigs.listData, {});
  levels = std::exchange(configs.levelDataConfigs.listData, {});
}

void GameSettingInitial::CheckImportDataConfigs(GameConfigModel* configs,
                                                const std::vector<LinkConfig::Data>& songs,
                                                const std::vector<LinkConfig::Data>& levels) {
  if (!configs) return;
  configs->songDataConfigs.listData = songs;
  configs->levelDataConfigs.listData = levels;
}
