/*
 * Turns a season into JSON text and back, and works out its dates and the player's total. The
 * descriptions below give the names under which values are written and read, so a renamed string
 * no longer matches text that was kept before. FromText gives a season fit for use or null, and
 * the other methods lean on its checks.
 */
#include "liveops/weekly/weekly_challenge_info.h"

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
// A win is described apart from WeeklyChallengeInfo, which has no field for it, so ToText of a
// season doesn't contain it.
DESCRIBE(WeeklyChallengeWin) {
  field("Season", &WeeklyChallengeWin::Season);
  field("SongIDs", &WeeklyChallengeWin::SongIDs);
  field("PlayerRank", &WeeklyChallengeWin::PlayerRank);
  field("Diamonds", &WeeklyChallengeWin::Diamonds);
}

namespace Orvane {
namespace {

// An unreadable date becomes 0 ticks. If the end is unreadable, or both dates are, Start() < End()
// fails and FromText refuses the season.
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
  // Added up in 64 bits, since two scores of 2,000,000,000 already exceed an int. Entries are
  // followed without a null check, which is why FromText removes the empty ones.
  for (const auto& [id, best] : PlayerSongData) total += best->score;
  return Saturated(total);
}

std::string WeeklyChallengeInfo::ToText() const {
  return engine::WriteJson(*this).Dump();
}

std::unique_ptr<WeeklyChallengeInfo> WeeklyChallengeInfo::FromText(std::string_view text) {
  auto season = std::make_unique<WeeklyChallengeInfo>();
  if (text.empty() || !engine::ReadJsonText(text, *season)) return nullptr;
  auto& bests = season->PlayerInfo.PlayerSongData;
  const auto isBroken = [](const auto& one) { return !one.second; };
  // The search starts anew after a removal, because the old iterator may no longer hold. The key
  // is copied, as the original goes with its entry.
  for (auto broken = std::ranges::find_if(bests, isBroken); broken != bests.end();
       broken = std::ranges::find_if(bests, isBroken))
    bests.Remove(std::string(broken->first));
  const WeeklyChallengeData& week = season->CurrentChallengeConfig;
  // A season needs an id, at least one song and an end later than its start; equal dates are
  // refused too.
  const bool isWhole = !week.Id.empty() && !week.SongIDs.empty() && week.Start() < week.End();
  return isWhole ? std::move(season) : nullptr;
}

}  // namespace Orvane
