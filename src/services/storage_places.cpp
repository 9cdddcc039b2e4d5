/*
 * Finds the folders in which the player's files can lie, from the environment, the system's list
 * of mounts and the user's folder settings. The lists are read anew at each call, so a drive that
 * was plugged in meanwhile is found. A file that can't be read counts as empty.
 */
#include "services/storage_places.h"

#include <cstdlib>

#include "engine/app/app.h"
#include "engine/data/text.h"
#include "engine/files/files.h"

namespace {

std::string HomeFolder() {
  const char* const home = std::getenv("HOME");
  // A missing or relative HOME gives "", and Drives then leaves it out.
  return home && *home == '/' ? home : "";
}

// In the system's list a blank in a path is written as "\040".
std::string Unescaped(const std::string& text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    // A backslash without three characters after it stays as it is. Otherwise these are read as an
    // octal number: "My\040Disk" has 040, which is 32, the blank.
    if (text[i] != '\\' || i + 3 >= text.size()) {
      plain += text[i];
    } else {
      plain += char(std::strtol(text.substr(i + 1, 3).c_str(), nullptr, 8));
      i += 3;
    }
  }
  return plain;
}

std::vector<std::string> Drives() {
  std::vector<std::string> drives;
  if (const std::string home = HomeFolder(); !home.empty()) drives.push_back(home);
  for (const std::string& line : engine::Split(engine::ReadFile("/proc/self/mounts").value_or(""), '\n')) {
    const std::vector<std::string> parts = engine::Split(line, ' ');
    // The second part of a line is the place where the drive is mounted.
    if (parts.size() < 2) continue;
    const std::string place = Unescaped(parts[1]);
    for (const char* const plugged : {"/media/", "/run/media/", "/mnt/"}) {
      if (place.starts_with(plugged)) drives.push_back(place);
    }
  }
  return drives;
}

// Lines like XDG_MUSIC_DIR="$HOME/Musik".
std::vector<std::string> MusicFolders() {
  const char* const set = std::getenv("XDG_CONFIG_HOME");
  const std::string config = set && *set == '/' ? set : HomeFolder() + "/.config";
  std::vector<std::string> folders;
  for (const std::string& line :
       engine::Split(engine::ReadFile(config + "/user-dirs.dirs").value_or(""), '\n')) {
    if (!line.starts_with("XDG_MUSIC_DIR=") && !line.starts_with("XDG_DOWNLOAD_DIR=")) continue;
    constexpr std::string_view kHome = "\"$HOME/";
    const size_t begin = line.find(kHome), end = line.rfind('"');
    // Only folders below the home folder count. From "$HOME/Musik" in quotes "Musik" is left;
    // "$HOME/" alone has nothing between and is passed over.
    if (begin != line.npos && end > begin + kHome.size())
      folders.push_back(line.substr(begin + kHome.size(), end - begin - kHome.size()));
  }
  return folders;
}

struct PlacesOfThisComputer : StoragePlaces {
  PlacesOfThisComputer() {
    drives = Drives;
    musicFolders = MusicFolders;
  }
};

}  // namespace

StoragePlaces& storagePlaces() {
  return engine::PerRun<PlacesOfThisComputer>();
}
