/*
 * Takes the player's profile through loading, saving, play and purchases in a small running game.
 * Profile() gives the state in memory, loaded from the file "ProfileService" when first asked for;
 * Service() changes it and saves it, with the writing finished in the background as app.step() or
 * app.run() go on. app.restart() saves what is pending and drops the state, so the next Profile()
 * reads from the disk. Questions to the rest of the game go through AskedByProfile(), whose
 * answers the tests replace.
 */
#include <filesystem>

#include "base/files/file_utilities.h"
#include "charts/note_data.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "killed.h"
#include "playerdata/balances.h"
#include "playerdata/profile_file.h"
#include "playerdata/profile_songs.h"

namespace {

class ProfileTest : public testing::Test {
 protected:
  // The app is a member and so is made before this body runs: the bus is set up in a game that
  // already exists.
  ProfileTest() { MessageBus::Instance()->Initialize(); }

  template <class Payload>
  struct Listener : Component {
    std::vector<Payload> heard;
    // A message without this payload is still counted, as a default one, so the number heard stays
    // right.
    void OnNews(Message& message) { heard.push_back(message.data.Or(Payload())); }
  };
  template <class Payload>
  Listener<Payload>& Listen(MessageBusType type) {
    auto& listener = SceneObject::Make("listener").Add<Listener<Payload>>();
    MessageBus::Subscribe(type, &listener, &Listener<Payload>::OnNews);
    return listener;
  }
  std::string PathOf(const char* file) { return app.dataFolder() + "/" + file; }

  TestApp app;
};

// Star and crown change places here: UpdateSongDataScore takes the crown first.
bool Play(int star, int crown, int score) {
  return Profile().UpdateSongDataScore(7, crown, star, score, false, "c7");
}

}  // namespace

TEST_F(ProfileTest, ComesBackAsItWas) {
  // Larger than 2^53, so a number that passed through a double on its way to the disk and back
  // would lose the final 1.
  constexpr int64_t kTicks = 638'400'000'000'000'001;
  // An old file in plain JSON with damage at several depths. A level that is text falls back to 1;
  // songs 5 and 6 are dropped, being no objects; song 7 loses only its unreadable star and keeps
  // its score. That leaves songs 7 and 8, hence the count of 2.
  Json old = Json::Object({{"x", Json::Array({1, "two"})},
                           {"last_song_played_id", 12},
                           {"levelNew", "seven"},
                           {"playlists", Json::Array({Json::Object({{"name", "Rain"}}), nullptr})},
                           {"new_song_data", Json::Object({{"5", nullptr},
                                                           {"6", "broken"},
                                                           {"7", Json::Object({{"star", "?"}, {"score", 7}})},
                                                           {"8", Json::Object({{"score", 8}})}})},
                           {"sync_local_data", Json::Object({{"someday", "kept"}})}});
  WriteFile(PathOf("ProfileService"), old.Dump());

  PlayerDataModel& profile = Profile();
  EXPECT_EQ(profile.levelNew, 1);
  EXPECT_EQ(profile.PlayerSongCount(), 2);  // a broken record takes no other along
  EXPECT_EQ(profile.GetPlayerSongData(7, "")->score, 7);
  EXPECT_EQ(profile.LastSongPlayNewID()->first, 12);
  for (int id = 1; id <= 1000; ++id)
    profile.SetSongData(std::to_string(id),
                        std::make_shared<PlayerSongModel>(id, 1, 3, 900, 1800, true, "é"));
  profile.song_buy.Set("12", kTicks);
  profile.playlists[0]->timeCreated = LocalTime::Of(2024, 3, 5, 14, 7, 9);
  // Taken before the restart, with no save called in between: the restart itself has to bring
  // everything to the disk.
  const Json saved = profile.ToJson();
  app.restart();

  EXPECT_EQ(Profile().ToJson(), saved);
  EXPECT_EQ(*Profile().song_buy.Find("12"), kTicks);
  // Members the model doesn't know are carried along, at the top and inside sync_local_data. The
  // old last_song_played_id is different: it is read into its successor and not written again.
  EXPECT_EQ(saved["x"], old["x"]);
  EXPECT_EQ(saved["sync_local_data"]["someday"], "kept");
  EXPECT_FALSE(saved.Find("last_song_played_id"));
  EXPECT_EQ(saved["playlists"][0]["TimeCreated"].AsText(), "2024-03-05T14:07:09.0000000+00:00");
  // The file went in as JSON and is now stored in another form, so loading has to understand both.
  EXPECT_FALSE(Json::Parse(*ReadFile(PathOf("ProfileService"))));
}

TEST_F(ProfileTest, SurvivesABrokenFile) {
  Profile().SetRuby(1);
  Service().ForceSave(true);
  Profile().SetRuby(2);
  // Saving twice puts 2 into the copy as well as the file. After one save the copy would still
  // hold 1, and falling back to it would lose a diamond.
  for (int save = 0; save < 2; ++save) {
    Service().ForceSave(true);
    app.step();
  }
  const std::string whole = *ReadFile(PathOf("ProfileService"));
  const std::string half = whole.substr(0, whole.size() / 2);

  // Twice in a row, and once with nothing but the copy: killed between the two renames.
  for (const char* const left : {half.c_str(), "", "gone"}) {
    // This restart ends the run that still holds the profile, so that it can't write over the
    // broken file placed next. Nothing asks for the profile until the second restart is through.
    app.restart();
    WriteFile(PathOf("ProfileService"), left);
    if (left == std::string("gone")) DeleteFile(PathOf("ProfileService"));
    app.restart();
    EXPECT_EQ(Profile().Ruby(), 2) << left;
    // The first broken file is set aside under this name. An empty or absent file in the later
    // rounds must not replace it, as it may be all there is to recover from.
    EXPECT_EQ(ReadFile(PathOf("ProfileService.bad")), half);
    Service().ForceSave(true);
  }
}

// Kills a save after 0, 1, 2 and more file calls until one gets through. After each kill, loading
// must find the old number or the new one, whole. The long name makes the file big enough for a
// partial write to matter.
TEST_F(ProfileTest, AKilledGameStartsWithTheOldStateOrTheNew) {
  const auto save = [](int round) {
    return ProfileFile::Save(Json::Object({{"xp", round}, {"username", std::string(50'000, 'a')}}));
  };
  // Two saves first, so that there is both a file and its copy when the killing starts.
  ASSERT_TRUE(save(1) && save(2));
  int last = 2;
  bool isBetweenRenames = false;
  for (int calls = 0; KillAfter(calls, [&] { save(last + 1); }); ++calls) {
    isBetweenRenames |= !FileExists(PathOf("ProfileService"));
    const auto stored = ProfileFile::Load();
    ASSERT_TRUE(stored) << "killed after " << calls << " calls";
    const int found = int((*stored)["xp"].AsInt());
    EXPECT_TRUE(found == last || found == last + 1) << found;
    // The next round saves a number above the one found, so old and new can be told apart again.
    last = found;
  }
  // Shows that the loop did hit the moment when only the copy was there. The check after it shows
  // that some killed save had already taken effect.
  EXPECT_TRUE(isBetweenRenames);
  EXPECT_GT(last, 2);
  EXPECT_FALSE(FileExists(PathOf("ProfileService.bad")));
}

TEST_F(ProfileTest, AHiddenGameHasSavedAll) {
  Profile().SetRuby(5);
  Service().ForceSave(true);  // on its way as the player leaves
  // No step runs between the save and the check: pausing has to wait for the write under way,
  // because a hidden game may get no more time.
  SetPaused(true);
  EXPECT_EQ((*ProfileFile::Load())["ruby"].AsInt(), 5);
}

TEST_F(ProfileTest, AFailedSaveIsTriedAgain) {
  Profile().SetRuby(5);
  // A folder where the temporary file should go makes the write fail. The profile must then still
  // count as changed, or nothing would save it later.
  std::filesystem::create_directories(PathOf(".ProfileService.part"));
  Service().ForceSave(true);
  app.step(2);
  EXPECT_EQ(app.logged("Can't write"), 1);
  EXPECT_TRUE(Profile().IsChanged());
  EXPECT_FALSE(FileExists(PathOf("ProfileService")));

  DeleteFolder(PathOf(".ProfileService.part"));
  Service().Save();
  // Just over the two seconds that a save waits to gather further changes.
  app.run(2.1);
  EXPECT_FALSE(Profile().IsChanged());
  app.restart();
  EXPECT_EQ(Profile().Ruby(), 5);
}

TEST_F(ProfileTest, KeepsTheBestOfASong) {
  const auto& levels = Listen<LevelUpVFXData>(MessageBusType::UserLevelChanged);
  // A level takes 50. The second play brings 30, the third 35: 65 is level 2 with 15 over, and the
  // one level message. The fourth equals the best and so isn't better, but still earns 25.
  struct {
    int star, crown, score;
    bool better;
    int level, xp;
  } const plays[] = {{0, 0, 0, true, 1, 0},
                     {3, 0, 1000, true, 1, 30},
                     {3, 1, 1200, true, 2, 15},
                     {3, 1, 1200, false, 2, 40}};
  for (const auto& play : plays) {
    EXPECT_EQ(Play(play.star, play.crown, play.score), play.better) << play.score;
    EXPECT_EQ(Profile().Level(), play.level);
    EXPECT_EQ(Profile().xp, play.xp);
  }
  ASSERT_EQ(levels.heard.size(), 1u);
  EXPECT_EQ(levels.heard[0].OldLevel, 1);
  EXPECT_EQ(levels.heard[0].NewLevel, 2);

  AskedByProfile().isUsingMultiplier.Anew() = [] { return true; };
  AskedByProfile().totalMultiplier.Anew() = [] { return 2; };
  // With a multiplier on, the 1500 points go into a score of their own, and the plain best of 1200
  // stays.
  EXPECT_TRUE(Play(3, 1, 1500));
  const PlayerDataModel::SongRecord record = Profile().GetPlayerSongData(7, "");
  EXPECT_EQ(record->score, 1200);
  EXPECT_EQ(record->scoreMult, 1500);
}

TEST_F(ProfileTest, OpeningAnUnlockedSongIsNoNewBest) {
  const ProfileSongs songs;
  int newBests = 0;
  AskedByProfile().countNewHighscore.Anew() = [&] { ++newBests; };
  // Unlocking makes a record before there was any play. Neither that record nor a play with
  // nothing reached may count as a best; the first real score does.
  Profile().SetUnlockMethod(songs[7], UNLOCK_METHOD::REWARD_AD, "box");
  EXPECT_FALSE(Profile().SongPlayed("7"));
  EXPECT_TRUE(Profile().GetPlayerSongData(7, "")->IsAdReward());
  Play(0, 0, 0);
  EXPECT_EQ(newBests, 0);
  Play(1, 0, 300);
  EXPECT_EQ(newBests, 1);
  EXPECT_EQ(Profile().first_score, 300);  // on the first day
  EXPECT_EQ(Profile().UserFirstPlayDate(), LocalTime::Of(2026, 1, 15));
}

TEST_F(ProfileTest, CountsTodayAnewAfterAClockThatRanAhead) {
  const ProfileSongs songs;
  SyncLocalData& held = Profile().SyncLocalData();
  // A date one day ahead still counts as today, as travel can cause it. A year ahead must have
  // come from a wrong clock, so its 8 shards are not today's.
  for (const auto& [days, shards] : {std::pair(0, 8), {1, 8}, {-1, 0}, {365, 0}}) {
    held.LastDate = Time().LocalNow().AddDays(days);
    held.CurrentDailyShard = 8;
    EXPECT_EQ(held.ShardsOfToday(), shards) << days;
  }
  Profile().SetUserFirstPlayDate(Time().LocalNow().AddDays(365));
  Play(1, 0, 0);
  Play(1, 0, 300);
  EXPECT_EQ(Profile().first_score, 0) << "it isn't the first day for a year";
}

TEST_F(ProfileTest, ReadsDatesOfAllVersions) {
  setenv("LC_ALL", "C", 1);
  struct {
    const char* stored;
    LocalTime date;
  } const dates[] = {{"2025-12-31T00:00:00", LocalTime::Of(2025, 12, 31)},
                     {"12/31/2025 12:00:00 AM", LocalTime::Of(2025, 12, 31)},
                     {"", LocalTime::Of(2026, 1, 15)},  // reads as today
                     {"yesterday", LocalTime::Of(2026, 1, 15)}};
  for (const auto& [stored, date] : dates) {
    Profile().userFirstPlayDate = stored;
    EXPECT_EQ(Profile().UserFirstPlayDate(), date) << stored;
  }
  // Only the day is kept: the five hours are cut off before it is stored.
  Profile().SetUserFirstPlayDate(LocalTime::Of(2026, 1, 2, 5));
  EXPECT_EQ(Profile().userFirstPlayDate, "2026-01-02T00:00:00.0000000");
}

TEST_F(ProfileTest, KidsPlayForThemselves) {
  const ProfileSongs songs;
  int synced = 0;
  AskedByProfile().startLeaderboardSync.Anew() = [&] { ++synced; };
  Play(3, 2, 1000);
  SetKidMode(true);
  EXPECT_FALSE(Profile().SongPlayed("7"));
  Play(2, 0, 500);
  Profile().SetFavorite(songs[3], true, "card");
  // Only the normal play starts a leaderboard sync. The child's play goes into separate records,
  // so its 2 stars don't reach the total either.
  EXPECT_EQ(synced, 1);
  EXPECT_EQ(Profile().GetTotalStar(), 3);  // rankings show the normal records
  Profile().new_song_data.Set("99999", std::make_shared<PlayerSongModel>(99999, 3, 3, 1, 1, false, ""));
  EXPECT_EQ(Profile().GetTotalRanking(), 20'100);  // without songs that are gone
  EXPECT_EQ(Profile().favoriteKid.all(), std::vector<std::string>{"3"});
  EXPECT_EQ(Profile().favorite.size(), 0u);
}

TEST_F(ProfileTest, DiamondsComeAndGo) {
  Profile();
  // Lets the saves of the start pass, so that the count taken below grows only through the
  // diamonds.
  app.run(3);
  const auto& changes = Listen<ChangedData>(MessageBusType::DiamondChanged);
  const int written = app.logged("force save local");
  Service().AddRuby(50);
  Service().AddRuby(-20);
  // Both changes fall into one waiting time: nothing is written after 1.9 seconds, and later one
  // save covers the two.
  app.run(1.9);
  EXPECT_EQ(app.logged("force save local"), written);
  app.run(5);
  EXPECT_EQ(app.logged("force save local"), written + 1);
  ASSERT_EQ(changes.heard.size(), 2u);
  EXPECT_EQ(changes.heard[0].NewData, 50);
  EXPECT_EQ(changes.heard[1].OldData, 50);
  EXPECT_EQ(changes.heard[1].AddedData(), -20);

  // The balance is 30 here, so the sum doesn't fit an int; it has to stop at the maximum instead
  // of turning negative.
  Service().AddRuby(INT32_MAX);
  EXPECT_EQ(Service().GetRuby(), INT32_MAX);
}

TEST_F(ProfileTest, TellsItsBalancesToThoseWhoShowThem) {
  Profile().SetRuby(5);
  Service().ForceSave(true);
  app.restart();
  struct TopBar : Component {
    std::string shown;
    void ShowDiamonds(int count) { shown += std::to_string(count) + " diamonds, "; }
    void ShowLevel(const PlayerLevel& now) {
      shown += std::to_string(now.level) + ": " + std::to_string(now.experience) + " of " +
               std::to_string(now.needed) + ", ";
    }
  };
  auto& bar = SceneObject::Make("bar").Add<TopBar>();
  // Watching tells the present value at once, which is why 5 diamonds and level 1 come first.
  // Afterwards 60 experience gives level 2 with 10 over, told once.
  PlayerBalances().diamonds.Watch(&bar, &TopBar::ShowDiamonds);
  PlayerBalances().level.Watch(&bar, &TopBar::ShowLevel);
  Service().AddRuby(20);
  Service().AddCoin(7);
  Profile().AddExpLevel(60, false, false);
  EXPECT_EQ(bar.shown, "5 diamonds, 1: 0 of 50, 25 diamonds, 2: 10 of 50, ");
  EXPECT_EQ(PlayerBalances().coins.Get(), 7);
}

TEST_F(ProfileTest, APackIsBoughtOnce) {
  AskedByProfile().pack.Anew() = [](const ConfigSongPackItem&) { return PackFacts{10, 40, {"1", "c2"}}; };
  const auto& pack = reinterpret_cast<const ConfigSongPackItem&>(app);  // never looked into
  Service().AddRuby(30);
  // 30 diamonds don't pay for a pack of 40, and a refused purchase must hand out no song. With 50
  // it goes through and leaves 10; buying it again takes nothing.
  EXPECT_FALSE(Service().BuySongPack(pack));
  EXPECT_FALSE(Service().IsSongPurchased("1"));
  Service().AddRuby(20);
  EXPECT_TRUE(Service().BuySongPack(pack));
  EXPECT_TRUE(Service().IsSongPurchased("1") && Service().IsSongPurchased("c2"));
  EXPECT_FALSE(Service().BuySongPack(pack));
  EXPECT_EQ(Service().GetRuby(), 10);
}

TEST_F(ProfileTest, CountsThePointsOfAFaultlessPlay) {
  PlayerDataService::Notes notes;
  for (int i = 0; i < 200; ++i) notes.push_back(std::make_shared<Cantrel::NoteData>());
  // Holds the notes by reference, so the change to the first note below counts in the last call.
  // 200 plain notes give 1000, or 5 each; stars 5 and 6 give two and three times that.
  const auto points = [&](int star) { return Service().GetTotalScoreAtStar(star, notes, 1, 10, 4.8f); };
  EXPECT_EQ(points(3), 1000);
  EXPECT_EQ(points(5), 2000);
  EXPECT_EQ(points(6), 3000);
  notes[0]->type = Cantrel::NoteDataType::Multi;
  notes[0]->durationScaleApplied = 1;
  EXPECT_EQ(points(3), 1003);
}

// Days are counted by midnights: from the 12th at 23:00 to the 15th at 01:00 is day 3, though
// barely two full days passed. One day back keeps day 3 and adds a session. The jump back from
// 2040 is taken as a corrected clock, and the count returns to day 4.
TEST_F(ProfileTest, CountsDaysFromMidnight) {
  struct {
    UtcTime now;
    int day, session;
  } const starts[] = {
      {UtcTime::Of(2026, 1, 12, 23), 0, 1},   {UtcTime::Of(2026, 1, 12, 23, 30), 0, 2},
      {UtcTime::Of(2026, 1, 15, 1), 3, 1},    {UtcTime::Of(2026, 1, 14, 9), 3, 2},  // to the west
      {UtcTime::Of(2040, 1, 15, 9), 5116, 1}, {UtcTime::Of(2026, 1, 16, 9), 4, 1}};
  for (const auto& start : starts) {
    app.setDate(start.now);
    app.restart();
    Profile();
    EXPECT_EQ(Service().install_day_0h, start.day);
    EXPECT_EQ(Service().session_in_day_0h, start.session);
  }
}

TEST_F(ProfileTest, TheTutorialIsDoneOnceAndCanBeForced) {
  EXPECT_FALSE(Service().isTutorialDone());
  preferences().SetInt("IS_NEW_USER", 2);
  Service().SetIsTutorialDone(true);
  // Finishing the tutorial must not overwrite a value that is already there.
  EXPECT_EQ(preferences().GetInt("IS_NEW_USER"), 2);
  EXPECT_TRUE(Service().isTutorialDone());

  Service().tempTutorial2Step = 2;
  // Forcing the tutorial hides the finished state and the step without losing them: both are back
  // once it is switched off.
  Service().SetTutorialState(true);
  EXPECT_FALSE(Service().isTutorialDone());
  EXPECT_EQ(Service().Tutorial2Step(), 0);
  Service().SetTutorialState(false);
  EXPECT_TRUE(Service().isTutorialDone());
  EXPECT_EQ(Service().Tutorial2Step(), 2);
}
