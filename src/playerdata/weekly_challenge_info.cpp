#include "playerdata/weekly_challenge_info.h"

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

void WeeklyChallenges::Add(const WeeklyChallenges& more) {
  wins.insert(wins.begin(), more.wins.begin(), more.wins.end());
  const auto points = [](const auto& its) { return its ? its->PlayerInfo.PlayerTotalScore() : -1; };
  if (points(more.season) > points(season)) season = more.season;
}

}  // namespace Orvane
