#pragma once

#include <optional>
#include <string>
#include <string_view>

// What came from the web and is used again by later runs. It lies in a folder for such files, under a name
// made of its whole address: no address reaches a file of the game, or another download.
//
// A page to sign in comes as a success, too: whoever fetches something keeps it once its reader could use it,
// and drops it when it can no longer be read. From any thread.
struct KeptDownloads {
  // Its file, by a path inside the player's folder.
  static std::string NameOf(std::string_view url);
  static bool IsName(std::string_view path);  // of such a file

  // `before` is the file of the player's folder in which earlier versions kept it. That one is only read.
  static std::optional<std::string> Find(std::string_view url, std::string_view before = {});
  static bool Keep(std::string_view url, std::string_view bytes);
  static void Drop(std::string_view url);

  // A web page, which is nothing that the game ever asks for.
  static bool IsPage(std::string_view bytes);
};
