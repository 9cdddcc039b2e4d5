#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/bus/question.h"
#include "bridge/song_page.h"
#include "playerdata/profile_neighbours.h"

namespace Orvane::Playlist {

using ::SongPage;

// What playlists ask of the content service, which fills in its answers when the game starts. Until it is set
// up, songs come from the tables alone.
struct PlaylistQuestions {
  using Answer = std::function<void(const SongPage&)>;
  Question<bool()> isContentSetUp = [] { return false; };
  Question<void(const std::vector<std::string>& ids, Answer)> getSongsByIds = [](auto&&...) {};
  Question<void(const std::string& keyword, const std::string& page, Answer)> searchSong = [](auto&&...) {};
};

// Those of this run.
PlaylistQuestions& AskedByPlaylists();
// It is set up, and there is a network.
bool IsContentOnline();

}  // namespace Orvane::Playlist
