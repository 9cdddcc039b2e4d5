#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/bus/question.h"
#include "base/bus/singletons.h"
#include "config/abtest/ab_name.h"
#include "config/files/link_config.h"

class ConfigSongData;
class ConfigSongPack;
struct GameVersionModel;

// Loads song lists and other tables anew while the game runs: when the player changes between the normal and
// the kid mode. Texts come at once, from the device, the game or the network; they are read at a calm moment
// that others choose, one table at a time. A change of modes keeps the old tables until the new songs are
// there.
//
//   loader->NextLazyParseConfig.Add([] { ShowTheNewSongs(); });
//   loader->SwitchToKidMode();
//   ...
//   loader->SetIsStartLazyLoading(true);
class LazyConfigLoader : public SingletonMonoDontDestroy<LazyConfigLoader> {
 public:
  struct StepConfig {
    std::string configURL, localName;  // where the table lies, and the name of the kept copy
    int versionID = 0;
    bool isDownloaded = false;  // the text is there, or can't be had
    bool isLocal = false;       // it came from the device
    bool isParsed = false;      // the step is over, also when that failed
  };

  void SwitchToNormalMode();
  void SwitchToKidMode();
  void AbandonSwitch();                              // the old tables stay
  bool HasSwitched() const { return hasSwitched_; }  // the last change of modes brought its songs
  void LazyDownloadAndParseConfigData();             // the other tables of the home screen

  // Single steps.
  void OnStep5_1_ConfigSong_real();
  void OnStep5_1_ConfigSong_kid();
  void OnStep5_2_DownloadConfigCosmeticShop();
  void OnStep5_4_DownloadConfigLevelReward();
  void OnStep5_5_DownloadConfigDailyReward();
  void OnStep5_6_DownloadConfigSongPack();
  void OnStep5_6_DownloadConfigSongPackKid();
  void OnStep5_9_DownloadConfigGenreSong();
  void OnStep5_10_DownloadConfigOnlineSongs();
  void OnStep5_13_ArtistDiscoveryConfig();
  void OnStep5_14_KidModeAvatarConfig();
  void OnStep5_15_WordHuntConfig();
  // What is on the device of both kinds of rewards, else what the game ships with: for its start.
  static void TakeKeptRewards();

  bool IsUsingLazyConfigLoader = false;  // a load is under way
  bool IsStartLazyLoading() const { return isStartLazy_; }
  void SetIsStartLazyLoading(bool isCalm) { isStartLazy_ = isCalm; }
  // As a player goes home: what is on its way is read then.
  static void TellCalmMoment();
  bool IsBusyParse() const { return !parsing_.expired(); }
  // Called when every table has been read. They stay for the next load.
  Event<> NextLazyParseConfig;
  std::map<std::string, StepConfig> listConfig;  // of the present load

  // The address by the player's test, else by country, else the default.
  static std::string GetLinkConfigByCountry(std::string_view country, ABName test, const LinkConfig& links,
                                            const std::string& defaultURL);
  // Under which a table lies in the game, and in the player's folder once it was taken from there. Earlier
  // versions kept what they fetched under it, too.
  static std::string GetLocalFileName(std::string_view url, int version);
  // By which `KeptDownloads` has a fetched table.
  static std::string KeptAddress(const std::string& url, const std::string& version);
  // The text kept under that name, else the one that the game ships with, else "". The developer panel's
  // preference is told of the latter.
  static std::string GetLocalData(const std::string& fileName, const std::string& developerKey);

  void OnFrame() override;

 private:
  struct Step {
    std::string name;
    std::string about;  // for the log
    std::string url;
    int version = 0;
    // Tables note in a preference which version lies under their name; song lists have it in that name only.
    std::string versionPreference;
    int GameVersionModel::*shipped = nullptr;  // where that of the built-in copy stands
    std::string developerKey;
    std::string localName;  // if it doesn't follow from the address
    std::function<Routine(std::string text, std::shared_ptr<bool> taken)> take;

    std::string KeptAddress() const { return LazyConfigLoader::KeptAddress(url, std::to_string(version)); }
  };

  // What a change of modes has read. It takes the place of the old tables as a whole.
  struct Switch {
    bool isToNormalMode = false;
    std::shared_ptr<ConfigSongData> songs, onlineSongs;
    std::shared_ptr<ConfigSongPack> albums;
  };

  static Step LevelRewards();
  static Step DailyRewards();
  void BeginSwitch(bool isToNormalMode);
  Routine EndSwitch(Switch read);
  void TakeSongs(std::shared_ptr<ConfigSongData> table);
  bool TakeAlbums(const std::string& text);
  void BeginSongs(Step step, std::function<void(std::shared_ptr<ConfigSongData>)> install);
  void BeginTable(Step step, Question<bool(const std::string& text)> install);
  void Begin(Step step);
  Routine Load(Step step);
  Routine Finish(Routine load, std::string name);
  static std::string KeptText(const Step& step);  // as it is stored

  std::optional<Switch> switch_;
  bool hasSwitched_ = false;
  bool wereKidsListsIn_ = false;  // before it
  bool isStartLazy_ = false;
  std::weak_ptr<void> parsing_;  // held by the step that reads its table
};

// What the loader asks of the features above it, which fill it in when the game starts.
struct LazyConfigQuestions {
  // Reads a text, and puts the table into the ConfigManager if it has rows. (A page where one has to sign in
  // reads as a header without any.) A table that nobody reads isn't loaded.
  using Install = Question<bool(const std::string& text)>;
  Install artists, kidModeAvatars, wordHunt, cosmeticShop, levelRewards, dailyRewards;

  // The address of the albums' table while the promotion of that album runs, else "".
  Question<std::string(int album)> promotedAlbums = [](int) { return ""; };
  Question<std::string()> genreSongUrl = [] { return ""; };
  Question<void()> clearContentState = [] {};  // of the content service
};

// Those of this run.
LazyConfigQuestions& AskedByLazyConfig();
