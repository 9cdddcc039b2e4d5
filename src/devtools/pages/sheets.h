#pragma once

#include <functional>
#include <string>

// Tables that somebody edits in a spreadsheet.
struct Sheets {
  static constexpr int64_t kLargest = 8'000'000;  // bytes
  struct Answer {
    std::string text, error;  // one of the two
  };

  // The link with which a sheet is shared leads to a page; this is its table.
  static std::string TableOf(std::string link);
  // Answers in a later frame. The address may be a secret: neither the log nor the answer names it.
  static void Fetch(const std::string& url, std::function<void(Answer)> done);

  // Puts a table of songs into the running game, if it has a song: home comes anew. Tells whether it did.
  static void InstallSongs(std::string text, std::function<void(bool)> done);
  static void ShowAnew();  // home
};
