/*
 * Ties the names used in configuration data to the fields of the three tutorial structs; there is
 * no logic here. The quoted names are separate from the C++ members: renaming a member must leave
 * its quoted name alone, or existing data no longer matches. A new field needs its own line to be
 * part of the description.
 */
#include "config/remote/tutorial_flow_config.h"

#include "engine/data/describe.h"

DESCRIBE(TutorialFlowConfig) {
  field("genreSelect", &TutorialFlowConfig::genreSelect);
  field("newSong1m", &TutorialFlowConfig::newSong1m);
  field("phases", &TutorialFlowConfig::phases);
  field("freeRecmd", &TutorialFlowConfig::freeRecmd);
  field("skipTutorial", &TutorialFlowConfig::skipTutorial);
  field("freeRevive", &TutorialFlowConfig::freeRevive);
  field("resultScreen", &TutorialFlowConfig::resultScreen);
}
DESCRIBE(TutorialSongList) {
  field("id", &TutorialSongList::id);
  field("name", &TutorialSongList::name);
  // The one list among these fields; it holds whole numbers, not texts.
  field("song_ids", &TutorialSongList::song_ids);
}
DESCRIBE(sr_config) {
  field("minArtistSelect", &sr_config::minArtistSelect);
  field("maxArtistSelect", &sr_config::maxArtistSelect);
  field("minGenreSelect", &sr_config::minGenreSelect);
  field("maxGenreSelect", &sr_config::maxGenreSelect);
  field("isBlockLevelUp", &sr_config::isBlockLevelUp);
  field("NumberArtistDefault", &sr_config::NumberArtistDefault);
  field("MaxArtistExpand", &sr_config::MaxArtistExpand);
  field("TutResult", &sr_config::TutResult);
  // A float, unlike its whole-number neighbours, so fractions of a second are possible.
  field("TutResultTimer", &sr_config::TutResultTimer);
  field("NumberDaysFreeDailyMix", &sr_config::NumberDaysFreeDailyMix);
  field("NotiDay", &sr_config::NotiDay);
  field("totalUnlockSongs", &sr_config::totalUnlockSongs);
  field("totalLockSongs", &sr_config::totalLockSongs);
}
