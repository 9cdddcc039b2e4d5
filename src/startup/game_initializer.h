#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "config/files/config_call_back.h"
#include "game.h"

class GameInitializer;
class StartScreen;

// Ends the start with a sentence of its own for the player.
struct StartFailed : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One step of the start.
struct StartupStep {
  std::string event;  // tells the statistics that it begins; "" for none
  // An exception says that it failed, and why.
  std::function<Routine(GameInitializer&)> work;
  float fillsTo = 0;  // while it lasts the progress goes on by itself, up to this share
};
// All of them in their order (game_initializer.cpp).
std::vector<StartupStep>& StartupSteps();

// Leads the game from the splash to its first screen, one step after the other. One that fails, or isn't done
// in time, ends with a message and Retry.
class GameInitializer : public Component {
 public:
  static constexpr const char* config_file = "piano_br3_config1015";
  static constexpr const char* kFailedToLoad = "Failed to load game. Please tap 'Retry' to try again.";
  static constexpr const char* kNoConnection =
      "No internet connection. Please check your internet connection and try again.";

  Ref<StartScreen> splashScreen;
  std::string loadingState;      // the present step
  std::string lang = "DEFAULT";  // the option of the song tables' experiment, once it was applied

  // ---- Progress, shared by the run

  static constexpr float totalSteps = 70;
  static int& dataStep();
  static float dataProgress() { return float(dataStep()) / totalSteps; }  // may pass 1
  static void UpdateStepProgress();
  static bool& accessGame();  // the game has been entered

  // ---- Life

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnPaused(bool paused) override;

  void CheckFreeSpace();
  void ShowOutOfSpacePopup(int freeMegabytes, bool canSkip);
  void ShowPopUpStorage();  // the device is full: out of the game, or to its settings
  void OnStorageFailed(const std::string& text);
  void BeginInit();       // all steps
  void InitializeGame();  // from the configuration on
  void RetryLastInitialization();
  // Without a sentence the player reads the usual one.
  void OnInitFailed(const std::string& error, std::string message = {});

  // ---- Events

  void CheckAndLogFN(const std::string& eventName, bool isFinalStep = false);
  static void LogGameOpenError(const std::string& loadingStep, const std::string& error);
  void FireEventStuckLoadingGame();

  // ---- The steps

  Routine Init();
  Routine FetchFeatureFlags();
  Routine WaitingGeoLocationAndFirebaseRemoteConfig();
  Routine StepPlaylistIcons();
  Routine Step_InitializeLocalization();
  Routine LoadCSV_Localize();
  Routine InitAdsV2();
  Routine LoadConfigTutorialSong();
  Routine OnStepDownloadSongConfig();
  Routine StepLoadConfigUserLevel();
  Routine StepLoadConfigSongPack();
  Routine StepDownloadConfigOnlineSongs();
  Routine StepArtistDiscoveryConfig();
  Routine OnStep6Routine();
  Routine FinalStep();
  Routine AccessGame();

 private:
  void BeginAt(size_t step);
  Routine GoThroughSteps(size_t first);
  void Fail(const std::string& error, const std::string& message = {});
  void ChooseLanguage();

  void SetConfigAbTest();
  Routine LoadDefaultTutorialConfig();
  // A table's text: that of the device, else the newest.
  Routine DownloadGameConfig(bool isSameVersion, std::string localName, std::string remoteLink,
                             ConfigCallBack& answer);
  void InitializeAnalyticService();
  void PlacePersistentPlaylists();

  double startTime_ = 0;  // real time of its first frame
  double start_ = 0;      // and when the picture had its size
  std::string lastStep_ = "Splash_screen";
  double lastTime_ = 0;  // game time of that event
  double waited_ = 0;    // game time since the present step began
  float fillsTo_ = 0;
  int framesSinceProgress_ = 0;
  bool isStepping_ = false;  // a step is under way
  bool needFillProgress_ = false, progressFullFilled_ = false;
};
