// What players had when each day and week got a page of its own.

#include "base/time/time_manager.h"
#include "engine/files/files.h"
#include "gameplay/scene/played_run.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "liveops/wordhunt/word_hunt_manager.h"
#include "playerdata/player_data_service.h"

namespace {

// The week begins on that day of January 2026; the player is second in it.
std::string ProfileOfBefore(int firstDay) {
  const auto date = [](int day) { return ToText(WrittenDate{LocalTime::Of(2026, 1, day).ticks}); };
  // With 500 points the player stands between Clara's 900 and Leo's 100. The win called "untold"
  // is there from the start, so a prize added later can be told from it.
  return R"({"levelNew": 6, "ruby": 5, "huntingWord": "LOOP", "huntedLetters": ["O", "P"], "countCycleWordHunt": 4,
             "claimedWordHunts": [0, 3], "wordHuntLastCycleTime": ")" +
         date(15) + R"(", "weeklyChallenge": {"season": {
    "CurrentChallengeConfig": {"Id": "kept", "SeasonNumber": 42, "StartDate": ")" +
         date(firstDay) + R"(",
                               "EndDate": ")" +
         date(firstDay + 7) + R"(", "SongIDs": [1, 2, 3]},
    "PlayerInfo": {"PlayerSongData": {"1": {"id": 1, "star": 3, "crown": 0, "score": 500, "scoreMult": 500}}},
    "WeeklyChallengeLeaderBoardItems": [{"Name": "Clara", "CountryCode": "", "Level": 3, "Scores": 900, "AvatarId": ""},
                                        {"Name": "Leo", "CountryCode": "", "Level": 2, "Scores": 100, "AvatarId": ""}]},
    "wins": [{"Season": "untold", "SongIDs": [7], "PlayerRank": 2, "Diamonds": 30}]}})";
}

}  // namespace

// Runs once with the week of 12 to 19 January, which is still going on the 15th, and once with
// that of 5 to 12, which is over and has to be paid out.
TEST(OlderProfile, KeepsItsWeekItsPrizeAndItsWord) {
  for (const bool isWeekOver : {false, true}) {
    SCOPED_TRACE(isWeekOver);
    TestApp app{PlayedRun::Begin({})};
    WriteFile(app.dataFolder() + "/ProfileService", ProfileOfBefore(isWeekOver ? 5 : 12));
    MessageBus::Instance()->Initialize();
    PlayedRun::Enter("AB_WORD_HUNT2", R"({"enabled": true, "words": ["loop", "Piano"]})");
    Orvane::SongManager::SongManager::LoadMainSongList();
    // The song list isn't there as soon as loading was asked for, so the loop runs until it is.
    app.runUntil([] { return ConfigManager::Instance()->configSongData() != nullptr; });
    auto& week = *Orvane::WeeklyChallengeController::Instance();
    week.Init();
    app.run(0.5);
    PlayerDataModel& player = Profile();
    EXPECT_EQ(week.GetCurrentWeeklyChallengeData()->Id == "kept", !isWeekOver);
    EXPECT_EQ(week.IsSongPlayed(1), !isWeekOver);
    std::string wins;
    for (const auto& win : player.weeklyChallenge->wins) wins += win.Season + " ";
    // The finished week is added behind the win that was already waiting, and neither is lost.
    EXPECT_EQ(wins, isWeekOver ? "untold kept " : "untold ");
    // The prize may come as songs or as rubies, two rubies standing for one song: 15 songs, or 12
    // songs and 6 rubies above the first 5, both make 15.
    EXPECT_EQ(int(player.song_buy.size()) + (player.Ruby() - 5) / 2, isWeekOver ? 15 : 0);

    WordHuntManager::Instance()->Init(player.huntingWord, player.huntedLetters);
    // LOOP needs two O's and only one was found, so an O is still missing beside the L.
    EXPECT_EQ(WordHuntManager::Instance()->GetLettersToCollect().second,
              (std::vector<std::string>{"L", "O"}));
    EXPECT_EQ(player.countCycleWordHunt, 4);
  }
}
