/*
 * Sends the playlist events to AnalyticsHelper. The calls put their values into Params and pass
 * through Log, where the helper also updates the event's accumulated count.
 * LogCreatePlaylistSuccess goes round Log: it reads, sends and stores its count itself, because
 * its location has to follow the count.
 */
#include "playlists/model/playlist_event_tracking.h"

#include "analytics/analytics_helper.h"

using Orvane::Utils::AnalyticsHelper;

namespace Orvane::Playlist {
namespace {

const char* NameOfChoice(PlaylistEventTracking::PopupChoice answer) {
  return answer == PlaylistEventTracking::PopupChoice::yes ? "yes" : "no";
}

}  // namespace

std::string PlaylistEventTracking::Name(Location location) {
  // The enum's value is the place in this array, so both must keep the same order: my_playlist is
  // 3 and gives kNames[3]. A location added to the enum alone would read past the end.
  constexpr const char* kNames[] = {
      "song_card",         "result",        "playlist_menu",     "my_playlist", "discovery",
      "playlist_category", "result_online", "discovery_tutorial"};
  return kNames[size_t(location)];
}

void PlaylistEventTracking::Log(const char* event, Params params) {
  AnalyticsHelper::Instance().LogEventWithAccummulatedUpdate(event, std::move(params));
}

void PlaylistEventTracking::LogAddSongPlaylistClick(Location location, const Text& song) {
  Log("add_song_playlist_click", {{"location", Name(location)}, {"song_name", song}});
}
void PlaylistEventTracking::LogAddSongPlaylistChose(Location location, const Text& song,
                                                    const Text& playlist) {
  Log("add_song_playlist_chose",
      {{"location", Name(location)}, {"song_name", song}, {"playlist_name", playlist}});
}
void PlaylistEventTracking::LogRemoveSongPlaylist(Location location, const Text& song, const Text& playlist) {
  Log("remove_song_playlist",
      {{"location", Name(location)}, {"song_name", song}, {"playlist_name", playlist}});
}
void PlaylistEventTracking::LogAddSongPlaylistExist(PopupChoice answer) {
  // Params is spelled out because Log also takes a Text: a bare pair of two C strings could be
  // read as a string built from two pointers.
  Log("add_song_playlist_exist", Params{{"result", NameOfChoice(answer)}});
}

// The location is plain text here, so the caller answers for its spelling; Name gives the wording
// used for a Location.
void PlaylistEventTracking::LogCreatePlaylistClick(const Text& location, const Text& song) {
  Log("create_playlist_click", {{"location", location}, {"song_name", song}});
}
// The one event with something behind its count.
void PlaylistEventTracking::LogCreatePlaylistSuccess(const Text& song, const Text& playlist, int icon,
                                                     const Text& location) {
  constexpr const char* kEvent = "create_playlist_success";
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  // The number read is the number sent, and one more is stored after it: a read of 3 sends 3 and
  // leaves 4 for the next success.
  const int count = analytics.GetAccumulatedCount(kEvent, 1);
  analytics.LogNormalAnalyticMultipleKeyValue(kEvent, {{"song_name", song},
                                                       {"playlist_name", playlist},
                                                       {"icon", icon},
                                                       {"accumulated_count", count},
                                                       {"location", location}});
  // This call does by hand what Log leaves to the helper; it must come after the event, with the
  // count that was sent.
  analytics.SetAccummulatedCount(kEvent, count + 1);
}
void PlaylistEventTracking::LogCreatePlaylistInvalid(const Text& song, const Text& playlist, int icon) {
  Log("create_playlist_invalid", {{"song_name", song}, {"playlist_name", playlist}, {"icon", icon}});
}
// Both names are sent, and RenamePlaylist overwrites the old one in place, so the caller has to
// copy it before renaming.
void PlaylistEventTracking::LogRenamePlaylistSuccess(const Text& before, const Text& now) {
  Log("rename_playlist_success", {{"current_playlist_name", before}, {"new_playlist_name", now}});
}
void PlaylistEventTracking::LogRenamePlaylistInvalid(const Text& before, const Text& now) {
  Log("rename_playlist_invalid", {{"current_playlist_name", before}, {"new_playlist_name", now}});
}
// A "no" can be told as well, so the event by itself does not mean that the playlist is gone.
void PlaylistEventTracking::LogDeletePlaylistClick(const Text& playlist, PopupChoice answer) {
  Log("delete_playlist_click", {{"playlist_name", playlist}, {"result", NameOfChoice(answer)}});
}

void PlaylistEventTracking::LogNonstopClick(int songs, const Text& playlist) {
  // The value is the number of songs, not a flag for having none.
  Log("nonstop_click", {{"no_songs_playlist", songs}, {"playlist_name", playlist}});
}

void PlaylistEventTracking::LogSharedPlaylistPopupShown(const Text& playlist, int songs) {
  Log("shared_playlist_popup_shown", {{"playlist_name", playlist}, {"no_songs_playlist", songs}});
}
void PlaylistEventTracking::LogSharedPlaylistPopupSaved(const Text& playlist, int songs) {
  Log("shared_playlist_popup_saved", {{"playlist_name", playlist}, {"no_songs_playlist", songs}});
}
void PlaylistEventTracking::LogOpenSharedPlaylist(const Text& id, const Text& playlist) {
  Log("open_shared_playlist", {{"playlist_id", id}, {"playlist_name", playlist}});
}

}  // namespace Orvane::Playlist
