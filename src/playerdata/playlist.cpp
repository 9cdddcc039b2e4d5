/*
 * Describes how a playlist is stored as JSON and edits its list of songs. One table of names
 * serves both reading and writing, and kPlaylistValue offers that pair to code that handles
 * playlists as values. IsPersistent is not in the table, so it isn't written.
 */
#include "playerdata/playlist.h"

#include "engine/data/describe.h"
#include "engine/time/clock.h"
#include "playerdata/merge/join_kind.h"

using namespace engine;
using Orvane::Playlist::Playlist;

DESCRIBE(Playlist) {
  Joined(field("Id", &Playlist::id), JoinKind::Own);
  Joined(field("Name", &Playlist::name), JoinKind::Own);
  Joined(field("IconIndex", &Playlist::iconIndex), JoinKind::Own);
  Joined(field("IconUrl", &Playlist::iconUrl), JoinKind::Own);
  Joined(field("WidecardUrl", &Playlist::widecardUrl), JoinKind::Own);
  Joined(field("SongIds", &Playlist::songIds), JoinKind::Chosen);
  Joined(field("IsFavorite", &Playlist::isFavorite), JoinKind::Own);
  Joined(property("TimeCreated", &Playlist::WrittenTime, &Playlist::SetWrittenTime), JoinKind::Own);
  Joined(field("OriginalId", &Playlist::originalId), JoinKind::Own);
}

namespace Orvane::Playlist {

bool Playlist::IsSongInPlaylist(std::string_view songId) const {
  return std::find(songIds.begin(), songIds.end(), songId) != songIds.end();
}
bool Playlist::AddSong(std::string_view songId) {
  // Keeps each id in the list once.
  if (IsSongInPlaylist(songId)) return false;
  songIds.emplace_back(songId);
  return true;
}
bool Playlist::RemoveSong(std::string_view songId) {
  return std::erase(songIds, songId) > 0;
}

WrittenDate Playlist::WrittenTime() const {
  // The offset is local time minus UTC, so two hours ahead gives plus two hours in ticks.
  return {timeCreated.ticks, WrittenDate::Zone::Offset, timeCreated.ticks - Time().ToUtc(timeCreated).ticks};
}
void Playlist::SetWrittenTime(WrittenDate time) {
  // A date without a zone is taken as local as it stands. Otherwise 12:00 at +2 becomes 10:00 UTC,
  // which a device at -5 shows as 05:00.
  timeCreated = time.zone == WrittenDate::Zone::None ? LocalTime{time.ticks}
                                                     : Time().ToLocal(UtcTime{time.ticks - time.offsetTicks});
}

// Other versions wrote the names in another letter case.
const ValueType::Other kPlaylistValue{
    [](const Json& json, void* value) {
      return ReadJson(json, *TypeInfo::Of<Playlist>(), value, {.ignoreCase = true});
    },
    [](const void* value) { return WriteJson(*TypeInfo::Of<Playlist>(), value); }};

}  // namespace Orvane::Playlist
