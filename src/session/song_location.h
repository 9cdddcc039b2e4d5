#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The way on which the player comes to a song, for analytics: "discovery.(2)top_hits.3".
class SongLocation {
 public:
  struct DiscoveryRow {
    int pos = 0;
    std::string name;
  };
  void SetDiscoverySubLoc(std::optional<DiscoveryRow> row, std::string sub, int pos);
  void ResetDiscoveryCache();
  void AddSuggestionItem(std::string_view name, int pos);
  void RemoveSuggestionItem();
  // To the song at that place of a list.
  std::string GetDetailSongLoc(int tempPos, const std::string& location) const;

  bool discoverySeeAllClicked = false;
  std::string selectedSongTab = "All";  // which songs home shows
  std::string detailedSongLocation;     // of the last start
  std::string createPlaylistLocation;   // where that was begun

 private:
  std::string DiscoveryLocation(const std::string& place) const;

  std::optional<DiscoveryRow> disModel_;
  std::string subCatName_;
  int subPos_ = 0;
  std::vector<std::string> suggestStack_;
};

// That of this run.
SongLocation& songLocation();
