// What the services hold of a player goes when another plays, and comes back with them. Whoever adds a
// service that remembers something of the player adds its line to kServices.

#include <gtest/gtest.h>

#include "config/config_manager.h"
#include "config/files/game_version_model.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "gameplay/scene/played_run.h"
#include "liveops/weekly/weekly_challenge_controller.h"
#include "missions/daily/daily_quest_service.h"
#include "missions/quest_manager.h"
#include "playerdata/balances.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_songs.h"
#include "playerdata/who_plays.h"
#include "playlists/model/playlist_manager.h"
#include "rankings/boards_peer.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/songs/level_ranking_service.h"
#include "rankings/tournaments/tournament.h"
#include "rewards/level/level_up_vfx_popup.h"
#include "session/song_of_the_day.h"

namespace {

using Orvane::WeeklyChallengeController;
using Orvane::Playlist::PlaylistManager;

// One line of the table: give leaves a mark on whoever plays now, and tells reads it back as text.
// The text must change through give and must come out the same after a restart, since the tests
// compare nothing else. The name is the key in AllTell, so two lines of one name would hide each
// other.
struct OneService {
  const char* what;
  std::function<void()> give;          // to who plays
  std::function<std::string()> tells;  // about who plays
};

// A week around 15 January 2026, the day that AllTellAnew sets. The player's 700 points lie
// between Leo's 900 and Amy's 10, so the place differs from that of a player at the top or the
// bottom.
Orvane::WeeklyChallengeInfo WeekWithPoints() {
  Orvane::WeeklyChallengeInfo week;
  week.CurrentChallengeConfig = {"hers", 42, "2026-01-12T00:00:00", "2026-01-19T00:00:00", {1, 2, 3}};
  week.PlayerInfo.PlayerSongData.Set("1", std::make_shared<PlayerSongModel>(1, 0, 3, 700, 700, false, ""));
  week.WeeklyChallengeLeaderBoardItems = {{.Name = "Leo", .Scores = 900}, {.Name = "Amy", .Scores = 10}};
  return week;
}

// The lambdas fetch their services when they are called, not when the table is built, so they
// reach those of the app that runs at that moment, also after a restart. The tests call give in
// this order.
const std::vector<OneService> kServices = {
    {"diamonds", [] { Service().AddRuby(7); },
     [] { return std::to_string(PlayerBalances().diamonds.Get()); }},
    {"the songs of an artist",
     [] {
       Profile().UpdateSongDataScore(1, 0, 3, 700, false, "");
       Service().BuildCacheCategoryPosition();
     },
     [] { return std::to_string(Service().GetSortedArtistPlayed().size()); }},
    {"the week",
     [] {
       Profile().weeklyChallenge->season = WeekWithPoints();
       Profile().weeklyChallenge->wins = {{"earlier", {1}, 2, 30}};
     },
     [] {
       const auto& week = *WeeklyChallengeController::Instance();
       // Joins place, song and wins: a place of 2 with song 1 played and one win reads "2 played
       // 1".
       return std::to_string(week.GetPlayerRank().first) + (week.IsSongPlayed(1) ? " played " : " ") +
              std::to_string(Profile().weeklyChallenge->wins.size());
     }},
    {"the day's quests",
     [] {
       // The 500 stays below the 900 in the quest line that Begin writes.
       DailyQuestService::Instance()->ReportDailyQuest({{DAILYQUEST_PARAM::SCORE, 500}}, true);
     },
     [] {
       const QuestElementModel* const quest = DailyQuestService::Instance()->GetCurrentQuest();
       return quest ? std::to_string(quest->value) : "none";
     }},
    {"who they are to others",
     [] { UserProfileServices::Instance()->UpdateUser("Clara", "avatar_3", [](const auto&) {}); },
     [] {
       // Any name but Clara adds nothing, so the text then is the id alone.
       return (Profile().username == "Clara" ? "Clara " : "") + UserProfileServices::Instance()->FirebaseId();
     }},
    {"the frame and its medal", [] { APIRankingController::Instance()->SetFrame("F1,M2"); },
     [] { return APIRankingController::Instance()->Frame() + APIRankingController::Instance()->SubFrame(); }},
    {"the playlists",
     [] {
       const auto rain = PlaylistManager::Instance()->AddPlaylist({.name = "Rain"});
       PlaylistManager::Instance()->SetIsPlayingPlaylistMode(true, rain.id);
     },
     [] {
       std::string names;
       // The dot closes each name, so no lists at all give an empty text.
       for (const auto& list : PlaylistManager::Instance()->Playlists()) names += list->name + ".";
       return names;
     }},
    {"a season's untold prize",
     [] {
       BattleMode::ResultDataUserSeason won;
       won.season = 7;
       Profile().untoldSeason = WriteJson(won);
     },
     [] { return Profile().untoldSeason["season"].Dump(); }},
    {"the song of the day",
     [] {
       Profile().sotdList.Set(0, "5|");
       SongOfTheDay::Instance()->RefreshSOTD();
     },
     [] {
       const auto& song = SongOfTheDay::Instance()->songOfTheDayID;
       return song ? std::to_string(song->first) : "none";
     }},
    {"the place among friends",
     [] {
       // The peer set up in the constructor answers for friends with Leo's 900 in song 1, against
       // the 700 that the artist line above gives the player in the same song.
       Profile().facebook_id = "clara";
       MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
     },
     [] { return std::to_string(LevelRankingService::Instance()->GetRankMeBySong("1")); }},
    {"the tournament",
     [] {
       Tournament::Untold() = {{{QuestRewardType::SHIELD, 2}}, 3, "Winter"};
     },
     [] { return Tournament::Untold().name + std::to_string(tournament().tournamentRank); }},
};

// Only reads, so it can be called again at any moment. Maps of the same keys can be compared as a
// whole with one EXPECT_EQ, or line by line through at().
std::map<std::string, std::string> AllTell() {
  std::map<std::string, std::string> all;
  for (const OneService& one : kServices) all[one.what] = one.tells();
  return all;
}

// Begins a game with all the services of the table and a local peer in place of the cloud. The
// tests take what AllTell says before and after a change of player, and again from a game started
// anew out of what was saved.
struct AnotherPlaysTest : testing::Test {
  AnotherPlaysTest() : app(PlayedRun::Begin({})) {
    // Set before Begin, so the services find the peer's address when they start; the destructor
    // takes it away again for the tests that follow.
    setenv("BRASSWICK_cloudBaseUrl", peer.Url("").c_str(), 1);
    peer.Answers("/functions/QueryLevelRankFriendsInParse",
                 {.body = R"({"code":0,"result":{"result_code":1,"data":
                             {"leo":{"id":"leo","name":"Leo","new_rank":{"1":{"score":900}}}}}})"});
    Begin();
  }
  ~AnotherPlaysTest() override { unsetenv("BRASSWICK_cloudBaseUrl"); }
  // Does the start by hand, in the constructor and again after each kill. The song list has to be
  // in before the services that count songs, and the categories are built last, after half a
  // second for what is still under way.
  void Begin() {
    MessageBus::Instance()->Initialize();
    Orvane::SongManager::SongManager::LoadMainSongList();
    app.runUntil([] { return ConfigManager::Instance()->configSongData() != nullptr; });
    const auto quests = std::make_shared<ConfigDailyQuest>();
    // 15 January 2026 is a Thursday, so this line is the quest of the day that AllTellAnew sets.
    quests->AppendConfigFromData("a header\nTHURSDAY\t1\tx\tSCORE\t900\tADD\tNUMBER\t2\t10\t0\n");
    ConfigManager::Instance()->configDailyQuest = quests;
    DailyQuestService::Instance()->Init();
    UserProfileServices::Instance()->Initialize();
    ConfigManager::Instance()->versionsData = std::make_shared<GameVersionModel>();
    PlaylistManager::LoadAll();
    WeeklyChallengeController::Instance();
    SongOfTheDay::Instance()->RefreshSOTD();
    LevelRankingService::Instance()->Begin();
    app.run(0.5);
    Service().BuildCacheCategoryPosition();
  }
  // The same player, as a game tells of them that has known nobody else.
  std::map<std::string, std::string> AllTellAnew() {
    // Save first, then give the writing time, then kill: what only lived in memory is gone when
    // Begin runs again. An answer equal to the one before shows that the services held neither
    // more nor less than the saved data bears out.
    Service().ForceSave(true);
    app.run(0.5);
    app.kill();
    app.setDate(UtcTime::Of(2026, 1, 15, 12));
    Begin();
    return AllTell();
  }
  // As an account does it.
  void LetPlay(PlayerDataModel next) {
    // The data changes before the message goes out, so whoever hears it already reads the new
    // player.
    Service().LetAnotherPlay(std::move(next));
    MessageBus::Announce(Message(MessageBusType::PlayerDataSyncFinished));
    app.run(0.5);
  }
  TestApp app;
  HttpPeer peer;
};

TEST_F(AnotherPlaysTest, NobodyMeetsWhatTheFormerPlayerLeft) {
  const auto nothing = AllTell();
  for (const OneService& one : kServices) one.give();
  app.run(0.5);
  const auto hers = AllTell();
  // Proves that each give has left its mark. Without this a line that does nothing would make the
  // later comparisons empty.
  for (const auto& [what, told] : hers) EXPECT_NE(told, nothing.at(what)) << what;
  // Taken before the change, as Profile() is Ben's from then on.
  const Json her = Profile().ToJson();

  PlayerDataModel another;
  another.username = "Ben";
  LetPlay(std::move(another));
  const auto his = AllTell();
  // Two checks on him: no line still tells what she left, and all lines agree with a game that
  // starts from his data alone.
  for (const auto& [what, told] : his) EXPECT_NE(told, hers.at(what)) << what;
  EXPECT_EQ(his, AllTellAnew());

  // Coming back has to restore all of it, at once in the running game and also after a restart.
  LetPlay(std::move(*PlayerDataModel::FromJson(her)));
  EXPECT_EQ(AllTell(), hers);
  EXPECT_EQ(AllTellAnew(), hers);
}

TEST_F(AnotherPlaysTest, NobodyIsToldOfALevelThatAnotherHasReached) {
  Orvane::LevelUpVFXPopup::CacheLevelUpData({.OldLevel = 3, .NewLevel = 4});
  LetPlay({});
  EXPECT_FALSE(Orvane::LevelUpVFXPopup::IsInQueue());
}

// A child plays with the same profile, but has songs and lists of their own.
TEST_F(AnotherPlaysTest, AChildMeetsNothingOfTheGrownUps) {
  for (const OneService& one : kServices) one.give();
  app.run(0.5);
  const auto hers = AllTell();
  // The mode changes before Tell, so those who listen find the child's songs and not the former
  // ones.
  const auto change = [this](bool isToKidMode) {
    SetKidMode(isToKidMode);
    Service().BuildCacheCategoryPosition();
    whoPlays().Tell(AnotherPlays::KidMode);
    app.run(0.5);
  };
  change(true);
  const auto childs = AllTell();
  // Only this line has to differ, since the profile is shared and other lines may rightly read the
  // same.
  EXPECT_NE(childs.at("the songs of an artist"), hers.at("the songs of an artist"));
  Service().ForceSave(true);
  app.run(0.5);
  app.kill();
  app.setDate(UtcTime::Of(2026, 1, 15, 12));
  SetKidMode(true);
  whoPlays().areChildsSongsIn = false;  // a start loads the usual ones first
  Begin();
  whoPlays().areChildsSongsIn = true;
  // Begin has built the categories from the usual songs, so they are built again now that the
  // child's are marked as in.
  Service().BuildCacheCategoryPosition();
  EXPECT_EQ(AllTell(), childs);
  change(false);
  EXPECT_EQ(AllTell(), hers);
}

}  // namespace
