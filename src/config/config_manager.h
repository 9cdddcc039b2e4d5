#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/bus/singletons.h"
#include "config/holder/home_tab.h"
#include "config/holder/small_records.h"

class ConfigArtistAndGenreData;
class ConfigArtistDiscovery;
class ConfigCosmeticsShop;
class ConfigDailyQuest;
class ConfigDailyReward;
class ConfigKidModeAvatar;
class ConfigLevelReward;
class ConfigPlaylistIcon;
class ConfigSongData;
class ConfigSongDataItem;
class ConfigSongDataSummary;
class ConfigSongPack;
class ConfigSpecialSong;
struct ConfigSurveyPayment;
class ConfigUserLevel;
class ConfigWordHuntReward;
struct GameConfigFirebase;
struct GameConfigModel;
struct GameVersionModel;

// Where every loaded piece of configuration is found: ConfigManager::Instance()->configs->SCORE_PERFECT.
// Records are replaced as a whole when newer ones come, so nobody keeps a reference into one across frames.
// Tables are none until their loader has run.
class ConfigManager : public SingletonMonoDontDestroy<ConfigManager> {
 public:
  ConfigManager();
  ~ConfigManager() override;

  // ---- Records; there is always one

  std::shared_ptr<GameConfigModel> configs;        // shipped with the game
  std::shared_ptr<GameConfigFirebase> configsFrb;  // changed from afar
  std::shared_ptr<GameVersionModel> versionsData;  // none until it is loaded
  std::shared_ptr<GameSpinoffConfig> spinoffConfig;

  // ---- Tables

  const std::shared_ptr<ConfigSongData>& configSongData() const { return configSongData_; }
  // The catalogue goes over a new main table before anybody sees it; see SongTableWork.
  void SetConfigSongData(std::shared_ptr<ConfigSongData> table);
  std::shared_ptr<ConfigSongData> configPromoteSongData, configTutorialSongData;
  const std::shared_ptr<ConfigSongData>& configGenreSong() const { return configGenreSong_; }
  const std::shared_ptr<ConfigSongData>& configOnlineSong() const { return configOnlineSong_; }
  const std::shared_ptr<ConfigSongData>& configSongShard() const { return configSongShard_; }
  const std::shared_ptr<ConfigSpecialSong>& configSpecialSong() const { return configSpecialSong_; }
  const std::shared_ptr<ConfigArtistAndGenreData>& artistAndgenreConfigData() const {
    return artistAndGenre_;
  }
  void SetConfigGenreSong(std::shared_ptr<ConfigSongData> table);
  void SetConfigOnlineSong(std::shared_ptr<ConfigSongData> table);
  void SetConfigSongShard(std::shared_ptr<ConfigSongData> table);
  void SetConfigSpecialSong(std::shared_ptr<ConfigSpecialSong> table);
  void SetArtistAndGenreConfigData(std::shared_ptr<ConfigArtistAndGenreData> table);

  std::shared_ptr<::ConfigSongDataSummary> ConfigSongDataSummary;  // a light index over all song tables
  std::vector<std::shared_ptr<ConfigSongDataItem>> listSongsofOtherCountry;
  std::shared_ptr<ConfigPlaylistIcon> configPlaylistIcons;
  std::shared_ptr<ConfigUserLevel> configUserLevel;
  std::shared_ptr<ConfigSongPack> configSongPack;
  std::shared_ptr<ConfigDailyQuest> configDailyQuest;
  std::shared_ptr<ConfigSurveyPayment> configSurveyPopup;
  std::shared_ptr<ConfigArtistDiscovery> configArtistDiscovery;
  std::shared_ptr<ConfigWordHuntReward> configWordHunt;
  std::shared_ptr<ConfigKidModeAvatar> configKidModeAvatar;
  std::shared_ptr<ConfigCosmeticsShop> CosmeticsShop;
  std::shared_ptr<ConfigLevelReward> config_level_reward;
  std::shared_ptr<ConfigDailyReward> config_daily_reward;
  // Forgets the song tables before the game changes between its normal and its kid mode.
  void ClearSongData();

  // ---- Where the player is

  MergeSceneType CurrentSceneType() const { return currentSceneType_; }
  void SetCurrentSceneType(MergeSceneType tab);
  // Told within that call: "battle_mode", "discovery", "mission", "shop" or "home". Songs are played from
  // there, and events come from there.
  Event<std::string> onPlaceChanged;
  std::string CurrentSearchTxt;
  int CurrentSearchIndex = 0;
  bool IsOpenUserProfile = false;
  int cacheAlbumID = -1;  // the album opened last

  // ---- Found out once a run

  const ABTestSongOfTheDay& configSOTD();
  const ::SongSuggestionOption& SongSuggestionOption();
  // Whether the pitch changes with the play for this player.
  bool GetEffectAudio();
  bool UseLongNoteHaptic();
  bool isLongNoteHapticSupport = false;
  const std::string& LongNoteDefaultAHAP() const { return longNoteDefaultAHAP_; }

  void OnFirstFrame() override;

 private:
  std::shared_ptr<ConfigSongData> configSongData_, configGenreSong_, configOnlineSong_, configSongShard_;
  std::shared_ptr<ConfigSpecialSong> configSpecialSong_;
  std::shared_ptr<ConfigArtistAndGenreData> artistAndGenre_;
  MergeSceneType currentSceneType_ = MergeSceneType::NONE;
  std::string longNoteDefaultAHAP_;
  std::optional<ABTestSongOfTheDay> songOfTheDay_;
  ::SongSuggestionOption songSuggestion_;
  bool isSongSuggestionDrawn_ = false;
};
