#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// What is counted in the play in progress.
class Counter {
 public:
  static constexpr std::string_view KeyScore = "Score", KeyHeart = "Heart", KeyBonus = "Bonus",
                                    KeyStar = "Star", KeyCrown = "Crown";

  int touches = 0;  // each touch adds the fingers that were on the screen
  int perfect = 0, great = 0, good = 0, bad = 0, tile_hit = 0;
  int perfect_streak = 0, current_perfect_streak = 0;  // of PERFECT and GREAT: the longest, and the present
  float time_played = 0;                               // seconds
  int continue_count = 0, cache_ads_continue = 0;
  int coin_collected = 0, diamond_collected = 0;
  bool user_not_play_endless = false;
  int score = 0;
  int star = 0;            // 1 to 3 are stars, 4 to 6 crowns
  int bonusTileHit = 0;    // outlasts Clear
  int boxEventInGame = 0;  // event boxes that were collected
  std::function<int()> getSagaPointFunc;

  // Adds to the entry of that key and answers its total.
  int Count(std::string_view key, int value);
  int GetQuantity(std::string_view key) const;  // of KeyScore: the score
  int GetHideScore() const { return score; }
  void AddScore(int value) { score = value; }
  void Remove(std::string_view key);
  void Clear();
  int sagaCurrentPoint();
  // Which comment the end of the song gets: 0 to 10.
  int GetTextStateWhenFinishSong() const;

  const std::vector<int>& listScore() const { return listScore_; }

 private:
  std::unordered_map<std::string, int> countData_;
  std::vector<int> listScore_;
  int _sagaCurrentPoint = 0;
};

// That of this run.
Counter& counter();
