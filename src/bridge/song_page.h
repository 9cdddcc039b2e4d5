#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

class ConfigSongDataItem;

// Songs that the content service answers.
struct SongPage {
  std::vector<std::shared_ptr<ConfigSongDataItem>> songs;
  int total = 0;        // that there are for the request
  int unread = 0;       // of this page, left out because they couldn't be read
  std::string next;     // asks for the page after this one, "" after the last
  std::string keyword;  // that was looked for
  std::string error;    // "" for none

  // Whether what isn't here is nowhere.
  bool IsWhole() const { return error.empty() && next.empty() && unread == 0 && int(songs.size()) >= total; }
};
