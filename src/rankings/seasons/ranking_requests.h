#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Where the services of seasons and tournaments are; without a known one the path alone, which leads nowhere.
std::string RankingAddress(std::string_view path);
std::string TournamentAddress(std::string_view path);

// How many ranked avatars of each rarity there are, in the order in which they come.
std::vector<std::pair<std::string, int>> CountByRarity(const std::vector<std::string>& avatars);
std::string RarityName(const std::string& rarity);  // in the player's language
