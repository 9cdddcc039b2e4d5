/*
 * Holds one version number for each configuration file, as plain integers that are reached by name
 * through the type's description.
 */
#pragma once

// The version of each configuration file.
struct GameVersionModel {
  // The numbers start at 1, so an entry that the data leaves out reads as version 1, not 0.
  int config = 1;
  int localization = 1;
  int ConfigSongData_Version = 1;
  int ConfigSongDataKid_Version = 1;
  int ConfigUserLevel_Version = 1;
  int ConfigCosmeticShop_version = 1;
  int ConfigGacha_version = 1;
  int ConfigLevelReward_version = 1;
  int ConfigDailyReward_version = 1;
  int ConfigUserSongPack_Version = 1;
  int ConfigKidSongPack_Version = 1;
  int ConfigSpecialSong_Version = 1;
  int ConfigGenreSong_Version = 1;
  int ConfigOnlineSong_Version = 1;
  int ConfigArtistDiscovery_Version = 1;
  int ConfigSongShard_Version = 1;
  int ConfigWordHunt_Version = 1;
  int ConfigKidModeAvatar_Version = 1;
  int ConfigPersistentPlaylist_Version = 1;
  int ConfigTutorialSongList_Version = 1;
  int ConfigPlaylistIcon_Version = 1;
};
