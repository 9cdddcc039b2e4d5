/*
 * Works out a player's standing in a weekly challenge and keeps the weeks in order. The total of
 * the player's best scores gives a rank on the week's board, the rank gives a number of songs, and
 * what was already paid is taken off. WeeklyChallenges holds one open season and the remaining
 * weeks in `others`; OpenFirst moves weeks between the two, and Add takes in the weeks and wins of
 * another set.
 */
#include "playerdata/weekly_challenge_info.h"

#include <algorithm>
#include <utility>

#include "engine/data/describe.h"
#include "playerdata/dated_pages.h"
#include "playerdata/player_data_service.h"

using namespace Orvane;

DESCRIBE(WeeklyChallengeData) {
  field("Id", &WeeklyChallengeData::Id);
  field("SeasonNumber", &WeeklyChallengeData::SeasonNumber);
  field("StartDate", &WeeklyChallengeData::StartDate);
  field("EndDate", &WeeklyChallengeData::EndDate);
  field("SongIDs", &WeeklyChallengeData::SongIDs);
}
DESCRIBE(WeeklyChallengeLeaderBoardItem) {
  field("Name", &WeeklyChallengeLeaderBoardItem::Name);
  field("CountryCode", &WeeklyChallengeLeaderBoardItem::CountryCode);
  field("Level", &WeeklyChallengeLeaderBoardItem::Level);
  field("Scores", &WeeklyChallengeLeaderBoardItem::Scores);
  field("AvatarId", &WeeklyChallengeLeaderBoardItem::AvatarId);
}
DESCRIBE(PlayerWeeklyChallengeInfo) {
  field("PlayerSongData", &PlayerWeeklyChallengeInfo::PlayerSongData);
}
DESCRIBE(WeeklyChallengeInfo) {
  field("CurrentChallengeConfig", &WeeklyChallengeInfo::CurrentChallengeConfig);
  field("PlayerInfo", &WeeklyChallengeInfo::PlayerInfo);
  field("WeeklyChallengeLeaderBoardItems", &WeeklyChallengeInfo::WeeklyChallengeLeaderBoardItems);
  field("SongsPaid", &WeeklyChallengeInfo::SongsPaid);
}
DESCRIBE(WeeklyChallengeWin) {
  field("Season", &WeeklyChallengeWin::Season);
  field("SongIDs", &WeeklyChallengeWin::SongIDs);
  field("PlayerRank", &WeeklyChallengeWin::PlayerRank);
  field("Diamonds", &WeeklyChallengeWin::Diamonds);
}
DESCRIBE(WeeklyChallenges) {
  field("season", &WeeklyChallenges::season);
  field("others", &WeeklyChallenges::others);
  field("wins", &WeeklyChallenges::wins);
}

namespace Orvane {
namespace {

// Text that can't be read becomes 0 ticks. If that happens to both dates of a week they are equal,
// and IsWhole refuses it.
engine::LocalTime ReadSeasonDate(const std::string& text) {
  const auto date = engine::ParseDate(text);
  return {date ? date->ticks : 0};
}

}  // namespace

engine::LocalTime WeeklyChallengeData::Start() const {
  return ReadSeasonDate(StartDate);
}
engine::LocalTime WeeklyChallengeData::End() const {
  return ReadSeasonDate(EndDate);
}

int PlayerWeeklyChallengeInfo::PlayerTotalScore() const {
  // Summed in 64 bits, so that many high scores can't overflow on the way to the int.
  int64_t total = 0;
  for (const auto& [id, best] : PlayerSongData) total += best->score;
  return Saturated(total);
}

bool WeeklyChallengeInfo::IsWhole() const {
  const WeeklyChallengeData& week = CurrentChallengeConfig;
  return !week.Id.empty() && !week.SongIDs.empty() && week.Start() < week.End();
}

// An opponent with the same score stands below the player.
int WeeklyChallengeInfo::Rank() const {
  // SongsForRank turns this -1 into no songs.
  if (WeeklyChallengeLeaderBoardItems.empty()) return -1;
  const auto isBetter = [total = PlayerInfo.PlayerTotalScore()](const auto& one) {
    return one.Scores > total;
  };
  // Relies on the board being sorted from the highest score down, because the search stops at the
  // first opponent who isn't better. Against 900, 700 and 500 a total of 700 stops at index 1,
  // which is rank 2; a total of 100 runs to the end and is rank 4.
  const auto below = std::ranges::find_if_not(WeeklyChallengeLeaderBoardItems, isBetter);
  return int(below - WeeklyChallengeLeaderBoardItems.begin()) + 1;
}

int WeeklyChallengeInfo::SongsForRank(int rank) {
  if (rank < 1 || rank > 30) return 0;
  // Ranks 4 to 10 get 5 songs and 11 to 30 get 3.
  return rank == 1 ? 30 : rank == 2 ? 15 : rank == 3 ? 10 : rank <= 10 ? 5 : 3;
}

int WeeklyChallengeInfo::SongsOwed() const {
  // A player without a result is owed nothing, whatever the board says. The lower bound of 0
  // covers a rank that sank after paying: rank 2 earns 15, but with 10 paid and rank 5 now, 5 - 10
  // would be negative.
  return PlayerInfo.PlayerSongData.empty() ? 0 : std::max(SongsForRank(Rank()) - SongsPaid, 0);
}

bool WeeklyChallenges::OpenFirst(engine::LocalTime now) {
  DatedPages pages(others);
  // The open season goes back among the others first, so that Take chooses from all the weeks. One
  // that isn't whole is dropped here, as the next line overwrites it.
  if (season && season->IsWhole()) pages.Put(std::move(*season));
  season = pages.Take(now);
  return season.has_value();
}

bool WeeklyChallenges::HasOwed(engine::LocalTime now) const {
  // A week that ends exactly now is already over. Only `others` is searched, so the open season
  // doesn't count here.
  return std::ranges::any_of(others, [now](const auto& week) { return week.End() <= now && week.IsOwed(); });
}

void WeeklyChallenges::Add(const WeeklyChallenges& more) {
  wins.insert(wins.begin(), more.wins.begin(), more.wins.end());
  // Copied because `more` is const and the weeks are moved out below.
  std::vector<WeeklyChallengeInfo> weeks = more.others;
  if (more.season) weeks.push_back(*more.season);
  for (WeeklyChallengeInfo& week : weeks) {
    const bool isOpen = season && season->Name() == week.Name();
    if (!isOpen) DatedPages(others).Put(std::move(week));
    else if (week.Progress() > season->Progress()) season = std::move(week);
  }
}

}  // namespace Orvane
