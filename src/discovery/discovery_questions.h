#pragma once

#include <memory>
#include <vector>

#include "base/bus/question.h"

class ConfigSongDataItem;
namespace Orvane::Playlist {
struct Playlist;
}

// What the discovery screens ask of the features beside them. They fill in their answers when the game starts; until
// then there is nothing of theirs.
struct DiscoveryQuestions {
  // The player's own playlists.
  Question<std::vector<std::shared_ptr<Orvane::Playlist::Playlist>>()> playlists = [] {
    return std::vector<std::shared_ptr<Orvane::Playlist::Playlist>>();
  };
  // The player wants a song in one of them.
  Question<void(const ConfigSongDataItem&)> addToPlaylist = [](const auto&) {};
};

// Those of this run.
DiscoveryQuestions& AskedByDiscovery();
