/*
 * Offers the playlist events as static calls, so callers need no object. Events with no values, or
 * with just a playlist's name, are written inline and go through the two private Log overloads;
 * the others put their values together in the source file. Location and PopupChoice hold callers
 * to fixed wordings, while the two events for creating a playlist that carry a location take it as
 * text.
 */
#pragma once

#include <string>

#include "services/event_params.h"

namespace Orvane::Playlist {

// What is told of playlists, one call for each event. Each event carries its running count.
struct PlaylistEventTracking {
  // The order counts: Name uses the value as a place in its array, so a new location goes to the
  // same place in both.
  enum class Location {
    song_card,
    result,
    playlist_menu,
    my_playlist,
    discovery,
    playlist_category,
    result_online,
    discovery_tutorial
  };
  // Sent as the text "yes" or "no" under the key result.
  enum class PopupChoice { yes, no };
  using Text = std::string;
  using Params = Utils::Params;

  static Text Name(Location location);

  // ---- Songs
  static void LogAddSongPlaylistClick(Location location, const Text& song);
  static void LogAddSongPlaylistChose(Location location, const Text& song, const Text& playlist);
  static void LogRemoveSongPlaylist(Location location, const Text& song, const Text& playlist);
  static void LogAddSongPlaylistDone() { Log("add_song_playlist_done"); }
  static void LogAddSongPlaylistExist(PopupChoice answer);
  static void LogAddSongLimitReached() { Log("add_song_limit_reached"); }
  static void LogAddPopupShown() { Log("add_popup_shown"); }

  // ---- Playlists
  static void LogCreatePlaylistClick(const Text& location, const Text& song);
  static void LogCreatePlaylistSuccess(const Text& song, const Text& playlist, int icon,
                                       const Text& location);
  static void LogCreatePlaylistInvalid(const Text& song, const Text& playlist, int icon);
  static void LogAddPlaylistLimitReached() { Log("add_playlist_limit_reached"); }
  static void LogRemovePlaylistButtonClick(const Text& playlist) {
    Log("remove_playlist_button_click", playlist);
  }
  static void LogRenamePlaylistButtonClick(const Text& playlist) {
    Log("rename_playlist_button_click", playlist);
  }
  static void LogRenamePlaylistSuccess(const Text& before, const Text& now);
  static void LogRenamePlaylistInvalid(const Text& before, const Text& now);
  static void LogDeletePlaylistClick(const Text& playlist, PopupChoice answer);

  // ---- Nonstop play
  static void LogNonstopClick(int songs, const Text& playlist);
  static void LogNonstopCancel() { Log("nonstop_cancel"); }

  // ---- Between players
  static void LogSharePlaylistClick(const Text& playlist) { Log("share_playlist_click", playlist); }
  static void LogCopyLinkSuccess(const Text& playlist) { Log("copy_link_success", playlist); }
  static void LogSharedPlaylistPopupShown(const Text& playlist, int songs);
  static void LogSharedPlaylistPopupClose() { Log("shared_playlist_popup_close"); }
  static void LogSharedPlaylistPopupSaved(const Text& playlist, int songs);
  static void LogOpenSharedPlaylist(const Text& id, const Text& playlist);

 private:
  // The default lets an event without values be sent by its name alone.
  static void Log(const char* event, Params params = {});
  // A Text as second argument picks this overload; the explicit Params then leads to the one above
  // and not back into this one.
  static void Log(const char* event, const Text& playlist) {
    Log(event, Params{{"playlist_name", playlist}});
  }
};

}  // namespace Orvane::Playlist
