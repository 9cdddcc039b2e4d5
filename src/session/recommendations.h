#pragma once

#include <memory>
#include <string>
#include <vector>

class ConfigSongDataItem;

// Songs that go with the one that is played, and with those played before.
class Recommendations {
 public:
  using Song = std::shared_ptr<ConfigSongDataItem>;
  static constexpr float limitQRDRequestTimeout = 3;  // seconds

  // Asks for both, as far as the player's experiments want them.
  void AskFor(const Song& song);
  void GetRecommendPlaylist(const Song& song);
  void FetchTollenRecommend(const std::string& tollenApi, int limit);
  std::vector<Song> tollenRecommends;

 private:
  void FetchRecommended(const Song& song);
  double until_ = 0;  // game time
};

// Those of this run.
Recommendations& recommendations();
