/*
 * Works out a player's place from the order of the list, and the rating change which that place
 * brings. PlaceOf counts from 0, and its -1 for an unknown sid can go straight into RatingChange,
 * which gives 0.
 */
#include "online/result/battle_rating.h"

#include <algorithm>
#include <cmath>

namespace Mutiplayer {

int PlaceOf(const BattlePlayers& players, std::string_view sid, bool isOver) {
  const auto own = std::ranges::find(players, sid, [](const auto& player) { return player->sid; });
  if (own == players.end()) return -1;
  // Without a point the place is last: 3 among 4 players.
  if ((*own)->score < 1) return int(players.size()) - 1;
  const auto passes = [](const auto& player) { return player->status == int(PLAYER_VIEW_STATUS::RUNNING); };
  // Those behind who still play may yet pass: index 1 with two of them running gives 3, or 1 once
  // it is over.
  return int(own - players.begin()) + (isOver ? 0 : int(std::count_if(own + 1, players.end(), passes)));
}

int RatingChange(const BattlePlayers& players, int place) {
  constexpr float kStake = 10;
  if (place < 0 || place >= int(players.size())) return 0;
  const auto rating = [&players](int i) { return float(players[size_t(i)]->elo); };
  // A rating of 0 as divisor counts as no change.
  const auto share = [](float won, float of) { return of == 0 ? 0 : kStake * won / of; };
  float change = 0;
  for (int i = 0; i < int(players.size()); ++i) {
    if (i > place) change += share(rating(i), rating(place));
    if (i < place) change -= share(rating(place), rating(i));
  }
  // Rounds away from zero. Ratings 1200, 1000, 800 and place 1 give 8 - 8.33 = -0.33, so -1.
  return int(std::copysign(std::ceil(std::abs(change)), change));
}

}  // namespace Mutiplayer
