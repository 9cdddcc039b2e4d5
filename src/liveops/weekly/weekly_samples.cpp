/*
 * Builds a made-up week for pictures and puts it in the player's profile in place of the real one,
 * along with a level and a name. The songs are loaded first because the week picks from them;
 * after that the controller is started on the new week, and the caller's callback runs last.
 */
#include "liveops/weekly/weekly_samples.h"

#include "base/time/time_manager.h"
#include "catalogue/songs/config_song_data.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "navigation/messages/sample_texts.h"
#include "playerdata/player_data_service.h"

namespace Orvane {
namespace {

WeeklyChallengeInfo SampleSeason(int played, bool isLong) {
  constexpr const char* kLevels[] = {"easy", "normal", "hard", "expert", "hell"};
  constexpr const char* kNames[] = {"Louise",  "Haneul", "eighty8", "lowkeykeys",
                                    "Antonin", "Nadia",  "Felix",   "Amy"};
  constexpr const char* kCountries[] = {"be", "kr", "cn", "us", "de", "fr", "it", "gb"};
  const LocalTime now = TimeManager::Instance()->GameTime();
  const auto write = [](LocalTime time) { return ToText(WrittenDate{.ticks = time.ticks}); };
  WeeklyChallengeInfo season;
  season.CurrentChallengeConfig = {.Id = "sample",
                                   .SeasonNumber = 42,
                                   .StartDate = write(now.AddDays(-3)),
                                   .EndDate = write(now.AddDays(3.17)),
                                   .SongIDs = {}};
  for (const char* const level : kLevels) {
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    const auto song = std::ranges::find_if(
        songs, [level](const auto& one) { return EqualsIgnoreCase(one->typeSong, level); });
    // A level without a song is left out and uses up none of the played count.
    if (song == songs.end()) continue;
    // Written into the catalogue's own rows, so the long titles stay there after the sample.
    if (isLong) (*song)->songName = SampleTexts::kLongTitle, (*song)->singerName = SampleTexts::kLongTitle;
    season.CurrentChallengeConfig.SongIDs.push_back((*song)->id);
    if (played-- <= 0) continue;
    // played has already been lowered by one: 3 played songs score 1714, 1677 and 1640.
    const int score = 1640 + 37 * played;
    season.PlayerInfo.PlayerSongData.Set(
        (*song)->IdToString(), std::make_shared<PlayerSongModel>((*song)->id, 0, 3, score, score, false, ""));
  }
  // Must fall from row to row, because ranks are read from the order. The first 17 go from 19340
  // down to 1260, the other seven from 157 to 43. Steps of 7 within 20 give the first twenty rows
  // different faces.
  for (int i = 0; i < 24; ++i)
    season.WeeklyChallengeLeaderBoardItems.push_back(
        {.Name = isLong ? SampleTexts::kLongTitle : kNames[i % 8],
         .CountryCode = kCountries[i % 8],
         .Level = 40 - i,
         .Scores = i < 17 ? 19340 - 1130 * i : 480 - 19 * i,
         .AvatarId = "avatar_" + std::to_string(i * 7 % 20 + 1)});
  return season;
}

}  // namespace

void MakeWeekForSample(int played, bool isLong, std::function<void()> then) {
  PlayerDataModel& player = Profile();
  player.levelNew = 12;
  player.username = isLong ? SampleTexts::kLongTitle : "Clara";
  SongManager::SongManager::LoadMainSongList([=] {
    Profile().weeklyChallenge = WeeklyChallenges{SampleSeason(played, isLong), {}};
    preferences().SetInt(WeeklyChallengeController::FirstTimeOpenCheck, 1);
    WeeklyChallengeController::Instance()->Init([then](const WeeklyChallengeInfo&) { then(); });
  });
}

}  // namespace Orvane
