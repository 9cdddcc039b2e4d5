/*
 * Gives the members of GameVersionModel their names in data, one version number for each
 * configuration file. There is no logic here: code that reads or writes described types goes by
 * these pairs, so a member without a line here is unknown to it.
 */
#include "config/files/game_version_model.h"

#include "engine/data/describe.h"

DESCRIBE(GameVersionModel) {
  // The text is the key in the data and the pointer says which member belongs to it, so a member
  // can be renamed without touching stored data as long as the text stays.
  field("config", &GameVersionModel::config);
  field("localization", &GameVersionModel::localization);
  field("ConfigSongData_Version", &GameVersionModel::ConfigSongData_Version);
  field("ConfigSongDataKid_Version", &GameVersionModel::ConfigSongDataKid_Version);
  field("ConfigUserLevel_Version", &GameVersionModel::ConfigUserLevel_Version);
  // Some keys end in "_version" and others in "_Version". The spelling is part of the key, so keep
  // it as it stands.
  field("ConfigCosmeticShop_version", &GameVersionModel::ConfigCosmeticShop_version);
  field("ConfigGacha_version", &GameVersionModel::ConfigGacha_version);
  field("ConfigLevelReward_version", &GameVersionModel::ConfigLevelReward_version);
  field("ConfigDailyReward_version", &GameVersionModel::ConfigDailyReward_version);
  field("ConfigUserSongPack_Version", &GameVersionModel::ConfigUserSongPack_Version);
  field("ConfigKidSongPack_Version", &GameVersionModel::ConfigKidSongPack_Version);
  field("ConfigSpecialSong_Version", &GameVersionModel::ConfigSpecialSong_Version);
  field("ConfigGenreSong_Version", &GameVersionModel::ConfigGenreSong_Version);
  field("ConfigOnlineSong_Version", &GameVersionModel::ConfigOnlineSong_Version);
  field("ConfigArtistDiscovery_Version", &GameVersionModel::ConfigArtistDiscovery_Version);
  field("ConfigSongShard_Version", &GameVersionModel::ConfigSongShard_Version);
  field("ConfigWordHunt_Version", &GameVersionModel::ConfigWordHunt_Version);
  field("ConfigKidModeAvatar_Version", &GameVersionModel::ConfigKidModeAvatar_Version);
  field("ConfigPersistentPlaylist_Version", &GameVersionModel::ConfigPersistentPlaylist_Version);
  field("ConfigTutorialSongList_Version", &GameVersionModel::ConfigTutorialSongList_Version);
  field("ConfigPlaylistIcon_Version", &GameVersionModel::ConfigPlaylistIcon_Version);
}
