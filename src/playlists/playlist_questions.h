#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/bus/question.h"
#include "playerdata/profile_neighbours.h"

namespace Orvane::Playlist {

// Songs that the content service answers.
struct SongPage {
  std::vector<SongRow> songs;
  int total = 0;        // that there are for the request
  int unread = 0;       // of this page, left out because they couldn't be read
  std::string next;     // asks for the page after this one, "" after the last
  std::string keyword;  // that was looked for
  std::string error;    // "" for none

  // Whether what isn't here is nowhere.
  bool IsWhole() const { return error.empty() && next.empty() && unread == 0 && int(songs.size()) >= total; }
};

// What playlists ask of the content service, which fills in its answers when the game starts. Until it is set up, songs
// come from the tables alone.
struct PlaylistQuestions {
  using Answer = std::function<void(const SongPage&)>;
  Question<bool()> isContentSetUp = [] { return false; };
  Question<bool()> canShowOnboarding = [] { return false; };  // of the hints for new players
  Question<void(const std::vector<std::string>& ids, Answer)> getSongsByIds = [](auto&&...) {};
  Question<void(const std::string& keyword, const std::string& page, Answer)> searchSong = [](auto&&...) {};
};

// Those of this run.
PlaylistQuestions& AskedByPlaylists();
// It is set up, and there is a network.
bool IsContentOnline();

}  // namespace Orvane::Playlist
