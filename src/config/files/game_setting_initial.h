#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/bus/singletons.h"
#include "config/files/game_version_model.h"
#include "config/files/link_config.h"
#include "engine/draw/font.h"

struct GameConfigModel;

// Brings the configuration files that ship with the game into the ConfigManager, and knows what the build
// says of itself: whether it is a developer's, where its files may be fetched anew.
class GameSettingInitial : public Cantrel::SingletonMono<GameSettingInitial> {
 public:
  static constexpr const char* GAME_CONFIG_FILE = "34658328956";
  static constexpr const char* GAME_VERSION_DATA_FILE = "54320958";
  static constexpr const char* GAME_LOCALIZATION = "localization";
  static std::string ENCRYPTION_KEY();  // of the first two
  static constexpr const char* FONT_RESOURCE_DEFAULT = "Fonts/FontFutura";
  static constexpr const char* FONT_RESOURCE_ARIAL = "Fonts/fontArial";
  static constexpr const char* FONT_RESOURCE_NOTOSANS = "Fonts/NOTOSANS";
  // Free megabytes: below the first the start warns, below the second it doesn't go on.
  static constexpr int softLimitMB = 40, hardLimitMB = 20;

  // Preferences that say which steps of the start were done.
  static constexpr const char* isCheckFreeSpace = "Pre_isCheckFreeSpace";
  static constexpr const char* isLoadLocalFirst = "Pre_isLoadLocalFirst";
  static constexpr const char* isGeoLocationInit = "Pre_isGeoLocationInit";
  static constexpr const char* isLoadLocalGameVersions = "Pre_isLoadLocalGameVersions";
  static constexpr const char* isLoadDefaultFirebaseConfig = "Pre_isLoadDefaultFirebaseConfig";
  static constexpr const char* isRefreshGameVersionsData = "Pre_isRefreshGameVersionsData";
  static constexpr const char* isRefreshGameConfigData = "Pre_isRefreshGameConfigData";
  static constexpr const char* isCheckAndFixDependencies = "Pre_isCheckAndFixDependencies";
  static constexpr const char* isRemoteConfigFetched = "Pre_isRemoteConfigFetched";
  static constexpr const char* isRemoteConfigActivated = "Pre_isRemoteConfigActivated";
  static constexpr const char* isAdInit = "Pre_isAdInit";

  // Whether the splash screen still has the display.
  static bool& isRunAsyncLoadingScreen();

  bool bDevMode = false;
  bool bIsUseTestSongList = false;
  std::string configPIURL, gameVersionPIURL;

  void OnCreated() override;
  void Initialize();

  // ---- At every start

  // A file that doesn't read leaves a record of defaults, and an error in the log.
  void LoadLocalGameVersions();
  // Reads the table of texts, and keeps a copy of it.
  void RefreshLocalizationData(const std::function<void()>& completed);
  std::string LocalizationData;
  // The font for a language's script becomes that of the interface.
  void SetupGameFont(std::string_view language);
  // Tells it to whoever draws texts.
  static Event<Ref<Font>>& OnFontChosen();
  Ref<Font> referenceFontAtlas, defaultFont, defaultBoldFont, ArialFont;
  Ref<Font> alphabetFont, chineseFont, japanFont, koreanFont;

  // ---- The copies in the player's folder

  void SaveGameConfigData();
  bool LoadGameConfigDataFromLocal();  // false for a copy that is missing or damaged
  void SaveGameVersionsData();
  // Copies the built-in files where they are newer or missing.
  void LoadLocalFirst();
  void GetOldVersionGame();
  const GameVersionModel& VersionFromResource();
  const GameVersionModel& VersionOldLocal();
  // Takes the addresses of the song and level tables out, and puts them back.
  static void ClearConfigBeforeOverWrite(GameConfigModel& configs, std::vector<LinkConfig::Data>& songs,
                                         std::vector<LinkConfig::Data>& levels);
  static void CheckImportDataConfigs(GameConfigModel* configs, const std::vector<LinkConfig::Data>& songs,
                                     const std::vector<LinkConfig::Data>& levels);

  // ---- Newer files from the server

  using Completed = std::function<void()>;
  using Failed = std::function<void(const std::string& error)>;
  void RefreshGameVersionsData(Completed completed, Failed failed);
  // The same from a file that ships with the game.
  void LoadLocalGameVersionsData(const Completed& completed, const Failed& failed);
  // Answers whether the newest configuration is in force.
  void RefreshGameConfigData(std::function<void(bool)> completed, Failed failed);

  // Asks the player to make room. Popups stand higher up and fill in how it is shown.
  void ShowPopUpStorage(Failed failed);
  struct StoragePrompt {
    std::string title, message, yes, no;
    std::function<void()> onYes, onNo;  // the back key does nothing
  };
  static std::function<void(const StoragePrompt&)>& ShowPrompt();
  void GoAndroidSetting();

 private:
  void TakeConfig(const std::string& text, const std::function<void(bool)>& completed, const Failed& failed);
  void TakeVersions(const std::string& text, bool needed, const Completed& completed, const Failed& failed);

  std::unique_ptr<GameVersionModel> versionFromResource_, versionOldLocal_;
};
