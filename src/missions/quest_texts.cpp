/*
 * Puts missions into words, using localization keys made from the name of the mission's kind. A
 * mission about an artist or a song has that name looked up by the id in valueForQuest, other
 * kinds show the required number. The kind INVALID gets an empty name and description.
 */
#include "missions/quest_texts.h"

#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/ab_test_manager.h"
#include "config/config_manager.h"
#include "discovery/config_artist_discovery.h"
#include "engine/data/text.h"
#include "playerdata/profile_neighbours.h"
#include "ui/text/fill_text.h"

std::string QuestName(const Quest& quest, bool colorNumber) {
  if (quest.questType == QuestType::INVALID) return "";
  const std::string key = "Quest." + std::string(EnumName(quest.questType));
  if (quest.questType == QuestType::HaveSongsInArtistAlbum) {
    const auto& artists = ConfigManager::Instance()->configArtistDiscovery;
    // An id without an artist, or a table that isn't loaded, leaves the name blank instead of
    // failing.
    const auto artist = artists ? artists->FindRecordByIndex("id", quest.valueForQuest) : nullptr;
    return FillText(key, "{0}", artist ? artist->name : "");
  }
  if (quest.questType == QuestType::Reach3Stars || quest.questType == QuestType::Reach3Crowns) {
    const SongRow song = AskedByProfile().findSong(quest.valueForQuest);
    return FillText(key, "{0}", song ? song->songName : "");
  }
  const std::string number = ToText(quest.requirement);
  return FillCount(key, int64_t(quest.requirement),
                   colorNumber ? "<color=#FFC857>" + number + "</color>" : number);
}

std::string QuestDescription(const Quest& quest) {
  if (quest.questType == QuestType::INVALID) return "";
  // Wishlist alone has a second wording: with playlists on, its key ends in 2, as in
  // Quest.Desc.Wishlist2.
  const bool hasPlaylists =
      quest.questType == QuestType::Wishlist && ABTestManager::Instance()->IsPlaylistEnabled();
  return Localization::Get("Quest.Desc." + std::string(EnumName(quest.questType)) +
                           (hasPlaylists ? "2" : ""));
}

std::string QuestProgressText(const Quest& quest) {
  return ToText(quest.count) + "/" + ToText(quest.requirement);
}
