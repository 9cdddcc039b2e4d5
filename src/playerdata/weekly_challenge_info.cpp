#include "playerdata/weekly_challenge_info.h"

#include <algorithm>
#include <utility>

#include "engine/data/describe.h"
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
}
DESCRIBE(WeeklyChallengeWin) {
  field("Season", &WeeklyChallengeWin::Season);
  field("SongIDs", &WeeklyChallengeWin::SongIDs);
  field("PlayerRank", &WeeklyChallengeWin::PlayerRank);
  field("Diamonds", &WeeklyChallengeWin::Diamonds);
}
DESCRIBE(WeeklyChallenges) {
  field("season", &WeeklyChallenges::season);
  field("later", &WeeklyChallenges::later);
  field("wins", &WeeklyChallenges::wins);
}

namespace Orvane {
namespace {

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
  int64_t total = 0;
  for (const auto& [id, best] : PlayerSongData) total += best->score;
  return Saturated(total);
}

bool WeeklyChallengeInfo::IsWhole() const {
  const WeeklyChallengeData& week = CurrentChallengeConfig;
  return !week.Id.empty() && !week.SongIDs.empty() && week.Start() < week.End();
}

bool WeeklyChallenges::OpenFirst(engine::LocalTime latestStart) {
  const auto startOf = [](const WeeklyChallengeInfo& week) { return week.CurrentChallengeConfig.Start(); };
  if (season) later.push_back(*std::exchange(season, std::nullopt));
  std::erase_if(later, [&](const WeeklyChallengeInfo& week) {
    return !week.IsWhole() || (startOf(week) > latestStart && week.PlayerInfo.PlayerSongData.empty());
  });
  const auto first = std::ranges::min_element(later, {}, startOf);
  if (first == later.end() || startOf(*first) > latestStart) return false;
  season = std::move(*first);
  later.erase(first);
  return true;
}

void WeeklyChallenges::Add(const WeeklyChallenges& more) {
  wins.insert(wins.begin(), more.wins.begin(), more.wins.end());
  std::vector<WeeklyChallengeInfo> weeks = more.later;
  if (more.season) season ? weeks.push_back(*more.season) : void(season = more.season);
  for (const WeeklyChallengeInfo& week : weeks) {
    const auto isSame = [&](const WeeklyChallengeInfo& own) {
      return own.CurrentChallengeConfig.Start() == week.CurrentChallengeConfig.Start();
    };
    const auto waiting = std::ranges::find_if(later, isSame);
    WeeklyChallengeInfo* own = waiting == later.end() ? nullptr : &*waiting;
    if (season && isSame(*season)) own = &*season;
    if (!own) {
      later.push_back(week);
    } else if (week.PlayerInfo.PlayerTotalScore() > own->PlayerInfo.PlayerTotalScore()) {
      *own = week;
    }
  }
}

}  // namespace Orvane
