/*
 * Puts the albums of a running party into the game's song packs and takes them out again. Add
 * starts a routine that waits for the config, loads the known playlists, drops the party's old
 * albums and appends the new ones; Remove stops that routine and drops them. Ids begin at
 * kFirstId, which tells these albums from the game's own, and known_ is saved so that a playlist
 * has the same id in later runs.
 */
#include "liveops/party/party_albums.h"

#include <algorithm>

#include "base/bus/message_bus.h"
#include "base/files/file_utilities.h"
#include "bridge/qrd_helper.h"
#include "config/config_manager.h"
#include "engine/data/describe.h"
#include "liveops/party/party_constants.h"

using namespace LiveOp::PartySystem;

namespace {

// A cell of a table's line.
std::string Cell(std::string text) {
  // A tab or line break inside a text would shift the cells after it or begin a new line.
  for (char& c : text) {
    if (c == '\t' || c == '\n' || c == '\r') c = ' ';
  }
  return text;
}

void TellPartyChange(const PartyPtr& party) {
  MessageBus::Announce(Message(MessageBusType::OnPartyStatusChange, party));
}

}  // namespace

void PartyAlbums::Load() {
  if (nextId_ > 0) return;
  // Set even if no file is found, as above 0 it marks the list as loaded. Ids go on after the
  // highest kept: with 200000 and 200003 known, the next is 200004.
  nextId_ = kFirstId;
  if (const auto kept = FileUtilities::LoadFile(PartyConstants::AlbumCachePath)) ReadJsonText(*kept, known_);
  for (const auto& [playlist, album] : known_) nextId_ = std::max(nextId_, album.id + 1);
}

void PartyAlbums::Add(Component& host, const PartyPtr& party) {
  if (!QRDHelper::IsSetUp()) return;
  // A party that is added again while it waits has one routine, not two.
  host.StopRoutine(waiting_[party->id]);
  waiting_[party->id] = host.StartRoutine(AddLater(party));
}

// The party is taken by value, so the routine holds it for as long as it waits.
Routine PartyAlbums::AddLater(PartyPtr party) {
  const auto areThere = [] { return ConfigManager::Instance()->configSongPack != nullptr; };
  co_await Until(areThere);
  Load();
  // Makes a second Add harmless to the list: the party's albums are replaced, not doubled.
  Forget(party->id);
  for (const FeaturePtr& feature : party->features) {
    if (const auto album = std::dynamic_pointer_cast<AlbumFeature>(feature)) AddOne(*party, *album);
  }
  TellPartyChange(party);
}

void PartyAlbums::Remove(Component& host, const PartyPtr& party) {
  // Otherwise a party that ends before the config is there would still get its albums later.
  host.StopRoutine(waiting_[party->id]);
  waiting_.erase(party->id);
  if (!ConfigManager::Instance()->configSongPack) return;
  Forget(party->id);
  TellPartyChange(party);
}

void PartyAlbums::Forget(const std::string& partyId) {
  std::erase_if(ConfigManager::Instance()->configSongPack->GetAllPacks(), [&partyId](const auto& album) {
    return album->id >= kFirstId && album->party_id == partyId;
  });
}

// Builds a one-line table for the song packs' own reader. The cells go by position, so their order
// and the empty ones must stay.
void PartyAlbums::AddOne(const Party& party, const AlbumFeature& album) {
  const auto known = known_.find(album.playlistId);
  const int id = known == known_.end() ? nextId_++ : known->second.id;
  // Names are keys: each is shown in the player's language.
  const std::string cells[] = {std::to_string(id),
                               std::to_string(album.position),
                               album.displayNameLocId,
                               album.displayDescriptionLocId,
                               "",
                               "",
                               "0",
                               party.id,
                               "",
                               "FREE",
                               "0",
                               "POPULAR",
                               "0",
                               "0",
                               album.coverSquareUrl,
                               album.coverSlantUrl,
                               album.backgroundSpecialUrl,
                               "",
                               "",
                               album.playlistId};
  std::string table = "id\n";  // the columns' names aren't read
  for (const std::string& cell : cells) table += Cell(cell) + '\t';
  // Drops the tab after the last cell, so that the line ends with the playlist.
  table.pop_back();
  ConfigSongPack& albums = *ConfigManager::Instance()->configSongPack;
  if (!albums.AppendConfigFromData(table)) return;
  ConfigSongPackItem& added = *albums.GetAllPacks().back();
  added.party_id = party.id;
  // Only a playlist not known before is kept and saved; a known one keeps its first entry and id.
  if (known_.try_emplace(added.QrdPlaylistId(), added).second)
    FileUtilities::SaveFile(WriteJson(known_).Dump(), PartyConstants::AlbumCachePath);
  added.RefreshSongDataItems();
}
