/*
 * Names the local file of the shipped playlists and parses its tab-separated text into records.
 * PlaylistManager::LoadAll joins the two: it fetches the text under FileName, hands it to
 * ManualParse and makes a playlist of each row.
 */
#include "playlists/model/config_persistent_playlist.h"

#include "catalogue/lazy_config_loader.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_version_model.h"
#include "engine/data/text.h"

namespace Orvane::Playlist {

std::string ConfigPersistentPlaylist::FileName() {
  return LazyConfigLoader::GetLocalFileName(
      CdnFile("ConfigGenenal/Playlist_songdata.txt"),
      ConfigManager::Instance()->versionsData->ConfigPersistentPlaylist_Version);
}

void ConfigPersistentPlaylist::ManualParse(std::string_view text) {
  std::u32string letters = ToUtf32(text);
  // Works on code points, not bytes: an é is two bytes in UTF-8 but becomes one question mark.
  std::replace_if(
      letters.begin(), letters.end(), [](char32_t c) { return c > 127; }, U'?');
  const std::vector<std::string> lines = Split(ToUtf8(letters), '\n');
  for (size_t i = 1; i < lines.size() && !Trim(lines[i]).empty(); ++i) {
    std::vector<std::string> columns = Split(lines[i].substr(0, lines[i].find('\r')), '\t');
    // Counted before the padding, so a row without a third column gets no songs.
    const size_t count = columns.size();
    columns.resize(std::max<size_t>(count, 6));
    records.push_back({.position = int(ParseInt(columns[0]).value_or(0)),
                       .name = columns[1],
                       .songIds = count > 2 ? Split(columns[2], ';') : std::vector<std::string>(),
                       .avatarId = int(ParseInt(columns[3]).value_or(0)),
                       .avatarUrl = columns[4],
                       .widecardUrl = columns[5]});
  }
}

}  // namespace Orvane::Playlist
