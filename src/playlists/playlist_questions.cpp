/*
 * Keeps the questions that playlists ask once per run, and needs both setup and a network for
 * online content.
 */
#include "playlists/playlist_questions.h"

#include "engine/net/http.h"
#include "game.h"

namespace Orvane::Playlist {

PlaylistQuestions& AskedByPlaylists() {
  return PerRun<PlaylistQuestions>();
}

bool IsContentOnline() {
  return AskedByPlaylists().isContentSetUp() && NetworkReachability() != Reachability::None;
}

}  // namespace Orvane::Playlist
