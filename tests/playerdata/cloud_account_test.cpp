/*
 * Checks that a player's profile survives being shared between devices, accounts and a server that
 * fails. CopyServer holds one account's copy with a revision, and the tests sign in, change the
 * local profile, upload, and compare both sides. An upload made from an old revision is turned
 * down with the newer copy, which the client must join with its own and send again. Tests change
 * the server's fields directly to act as another device, a lost answer or another account. Begin
 * has to run after each start of the app, before signing in.
 */
#include <gmock/gmock.h>

#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "base/bus/message_bus.h"
#include "engine/app/test_app.h"
#include "engine/data/random.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"
#include "playerdata/cloud/cloud_account.h"
#include "playerdata/player_data_service.h"

namespace {

// One account on a server. What it answers can be lost, or be something else.
struct CopyServer : HttpPeer {
  // Goes up by one with each upload that is stored. A test that edits the data by hand raises it
  // too, so that the client notices the change.
  int64_t revision = 0;
  std::string data;
  std::map<std::string, int64_t> stored;  // revisions by uploads
  std::string id = "mia";
  // Just the latest login's session is accepted, so signing in on one device ends the session of
  // the other.
  int sessions = 0, session = -1;
  bool isGone = false;
  std::vector<Answer> next;  // what it answers instead, the first first

  // The code under test finds this server and its account through the environment. Earlier values
  // are overwritten, and the destructor removes all three so that a later test doesn't inherit
  // them.
  CopyServer() {
    setenv("BRASSWICK_cloudBaseUrl", Url("").c_str(), 1);
    setenv("BRASSWICK_accountId", "mia", 1);
    setenv("BRASSWICK_accountToken", "token of mia", 1);
    Answers([this](const Asked& asked) { return Find(asked); });
  }
  ~CopyServer() override {
    for (const char* name : {"cloudBaseUrl", "accountId", "accountToken"})
      unsetenv(("BRASSWICK_" + std::string(name)).c_str());
  }

  // The outer code 0 says that the call itself worked; whether the login or upload did is told by
  // result_code inside.
  static Answer Result(Json result) {
    return {.body = Json::Object({{"code", 0}, {"result", std::move(result)}}).Dump()};
  }
  // The order of the checks matters. A server that is gone answers nothing else, and queued
  // answers come after the login branch, so they spoil uploads but not logins.
  Answer Find(const Asked& asked) {
    if (isGone) return {.status = 503};
    const Json body = Json::Parse(asked.body).value;
    if (asked.path == "/functions/Login") {
      session = ++sessions;
      return Result(Json::Object({{"result_code", body["token"].AsText() == "token of " + id ? 1 : 0},
                                  {"session", std::to_string(session)},
                                  {"is_new", sessions == 1 && data.empty()},
                                  {"user_id", id},
                                  {"user_name", "Mia"},
                                  {"revision", revision},
                                  {"data", data}}));
    }
    if (asked.path != "/functions/UpdateUserData") return {.status = 404};
    // Returned before anything is stored, so to the client this is an upload that failed and has
    // to be sent again.
    if (!next.empty()) {
      const Answer answer = next.front();
      next.erase(next.begin());
      return answer;
    }
    if (body["session"].AsText() != std::to_string(session))
      return Result(Json::Object({{"result_code", 3}}));
    // The upload's name makes repeats harmless. If upload "a" was made from revision 4 and stored
    // as 5, sending it again skips the revision check and answers 5, instead of reporting a
    // conflict with itself.
    const std::string upload = body["upload"].AsText();
    if (!stored.contains(upload)) {
      // The refusal carries the current revision and data, so the client can join them with its
      // own without asking again.
      if (body["revision"].AsInt() != revision)
        return Result(Json::Object({{"result_code", 2}, {"revision", revision}, {"data", data}}));
      data = body["data"].AsText();
      stored[upload] = ++revision;
    }
    return Result(Json::Object({{"result_code", 1}, {"revision", stored[upload]}}));
  }
  Json Copy() const { return Json::Parse(data).value; }
};

void Begin() {
  MessageBus::Instance()->Initialize();
  PlayerDataService::Instance()->Init();
  CloudAccount::Instance()->Begin();
}
// Waits for the callback up to 40. If none comes the expectation fails, and Dropped is returned so
// that the caller still has a value to compare.
CloudAccount::SignInEnd SignInHere(TestApp& app) {
  std::optional<CloudAccount::SignInEnd> end;
  CloudAccount::Instance()->SignIn([&](CloudAccount::SignInEnd its) { end = its; });
  EXPECT_TRUE(app.runUntil([&] { return end.has_value(); }, 40));
  return end.value_or(CloudAccount::SignInEnd::Dropped);
}
// Collects the codes in a list and runs three more frames after the first, so that a callback that
// comes twice is noticed. 1 means stored, -1 that it failed, and 0 that no callback came.
int UploadHere(TestApp& app) {
  std::vector<int> codes;
  CloudSync::SyncNewDataToServer(
      [&](const CloudLoginResult& result) { codes.push_back(result.result_code); });
  app.runUntil([&] { return !codes.empty(); }, 100);
  app.step(3);
  EXPECT_EQ(codes.size(), 1u);
  return codes.empty() ? 0 : codes[0];
}
void PlaySomething(int song, int star, int score) {
  Profile().UpdateSongDataScore(song, 0, star, score, false, "");
  Profile().NeedSave();
}

// Plays on one of two devices, each with its own folder.
struct Devices {
  // Thousands of saves needn't wait for a disk.
  static std::filesystem::path Memory() {
    return access("/dev/shm", W_OK) == 0 ? "/dev/shm" : std::filesystem::temp_directory_path();
  }
  // The process id keeps tests that run at the same time out of each other's folders.
  std::filesystem::path folder = Memory() / ("two-devices-" + std::to_string(getpid()));
  std::optional<TestApp> app;
  // The app has to end before its folder is removed, as it may still write there.
  ~Devices() {
    app.reset();
    std::filesystem::remove_all(folder);
  }
  // Ends the device that was open and starts the other. The same number gets the same folder
  // again, so its saves carry on. The seed should differ between starts: uploads are named by
  // chance, and a name drawn twice would look to the server like a repeat.
  void Open(int device, uint64_t seed = 1) {
    app.reset();
    app.emplace(TestApp::Options{.dataFolder = (folder / std::to_string(device)).string(), .seed = seed});
    Begin();
  }
};

using End = CloudAccount::SignInEnd;

}  // namespace

// The parameter splits the courses into four tests that can run apart from each other.
class CloudCourses : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(OfTwoDevices, CloudCourses, testing::Range(0, 4));

// Each course plays by chance on two devices that share an account, with lost answers and kills
// between. Beside them the test keeps its own account of diamonds, best scores, albums and gifts,
// and at the end both devices must agree with it.
TEST_P(CloudCourses, BringBothTheSame) {
  // Twenty-five in each; more with BRASSWICK_courses.
  const char* const more = std::getenv("BRASSWICK_courses");
  const int courses = more ? std::atoi(more) : 25;
  constexpr int kSteps = 8;
  // With 25 in each, parameter 2 runs courses 50 to 74. The course also seeds the dice, so a
  // failing one plays the same way again.
  for (int course = GetParam() * courses; course < (GetParam() + 1) * courses; ++course) {
    SCOPED_TRACE(course);
    Random dice{uint64_t(course) + 1};
    CopyServer server;
    Devices devices;
    int diamonds = 10;  // the welcome
    std::map<int, int> best;
    std::set<std::string> owned, given;
    for (int step = 0; step < kSteps + 3; ++step) {
      // Steps 0 to 7 pick a device by chance. Steps 8, 9 and 10 take 0, 1 and 0: the first sends
      // what it still holds, the second joins that with its own, and the first then fetches the
      // result.
      const int device = step < kSteps ? dice.Range(0, 2) : step % 2;
      // Differs for each step, since a course has far fewer than 100: course 3 at step 2 gets 303.
      devices.Open(device, uint64_t(course * 100 + step + 1));
      TestApp& app = *devices.app;
      // The sign-in is kept in the device's folder, so it is needed just at the first start of
      // each.
      if (!CloudAccount::IsSignedIn()) ASSERT_EQ(SignInHere(app), End::SignedIn);
      if (step >= kSteps) {
        ASSERT_EQ(UploadHere(app), 1);
        continue;
      }
      for (int i = dice.Range(1, 4); i > 0; --i) {
        const int song = dice.Range(1, 6), score = dice.Range(1, 1000), change = dice.Range(-5, 30);
        PlaySomething(song, 1, score);
        best[song] = std::max(best[song], score);
        // A device can't spend more than it has at the moment. With 3 diamonds a change of -5
        // becomes -3, and the expected sum counts the same -3.
        const int real = std::max(change, -Profile().Ruby());
        PlayerDataService::Instance()->AddRuby(real);
        diamonds += real;
        const std::string album = std::to_string(dice.Range(1, 100));
        Profile().songpack_buy.Set(album, 1);
        owned.insert(album);
        Profile().NeedSave();
        const std::string season = "season " + std::to_string(dice.Range(1, 9));
        // Both devices may give the same season's 20 before they hear of each other. After joining
        // it must count once, so the expected sum grows just when the season is new to the course.
        PlayerDataService::Instance()->GiveOnce(season, [] { PlayerDataService::Instance()->AddRuby(20); });
        if (given.insert(season).second) diamonds += 20;
      }
      PlayerDataService::Instance()->ForceSave(true);
      app.step(2);  // it is on the disk: a kill takes back nothing that was counted here
      // Up to three uploads fail before one can get through.
      for (int lost = dice.Range(0, 3); lost > 0; --lost) server.next.push_back({.status = 503});
      CloudSync::SyncLocalData();
      // Stops the sync after a few frames or none, so that the kill or the next start can fall in
      // the middle of it.
      app.step(dice.Range(0, 12));
      // In the other half of the cases the app ends in the ordinary way, when the next device is
      // opened.
      if (dice.Chance(0.5)) {
        server.isGone = true;  // what a killed game would still say
        app.kill();
        server.isGone = false;
      }
      // Failures that weren't used up would otherwise hit the uploads of a later step, even the
      // closing ones that must succeed.
      server.next.clear();
    }
    const Json last = ProfileJoin::SharedPart(Profile().ToJson());
    // The last step, 10, ran on device 0, so this opens device 1 for the comparison.
    devices.Open(1 - (kSteps + 2) % 2);
    ASSERT_EQ(UploadHere(*devices.app), 1);
    EXPECT_TRUE(ProfileJoin::IsSame(last, ProfileJoin::SharedPart(Profile().ToJson())));
    EXPECT_EQ(Profile().Ruby(), diamonds);
    for (const auto& [song, score] : best) EXPECT_EQ(Profile().GetPlayerSongData(song, "")->score, score);
    EXPECT_EQ(Profile().songpack_buy.size(), owned.size());
    // Stops at the first course that fails, as the trace then names it and the rest would just add
    // noise.
    if (testing::Test::HasFailure()) return;
  }
}

TEST(CloudAccount, CountsGiftsOnceThatWereTakenOnTwoDevices) {
  CopyServer server;
  Devices devices;
  uint64_t starts = 0;  // uploads have names by chance
  for (const int device : {0, 1}) {
    devices.Open(device, ++starts);
    ASSERT_EQ(SignInHere(*devices.app), End::SignedIn);
    // Set on the first device before its upload, so the second gets level 2 through the account
    // and both can claim the same reward.
    if (device == 0) Profile().levelNew = 2, Profile().NeedSave();
    ASSERT_EQ(UploadHere(*devices.app), 1);
  }
  struct Medal {
    void Reward(const char*) { PlayerDataService::Instance()->AddRuby(3); }
  } medal;
  // On the first round both claim without a server, and device 0 goes on without uploading. Device
  // 1 then uploads its claims, device 0 joins its own with them, and device 1 fetches the outcome.
  for (const int device : {0, 1, 0, 1}) {  // each first takes them without a server
    devices.Open(device, ++starts);
    AskedByProfile().dailyReward.Anew() = [](int) { return DailyRewardFacts{.coin = 50}; };
    PlayerDataService& player = *PlayerDataService::Instance();
    if (player.GetStateLevelReward(2) == RewardLevelState::Unlock) {
      server.isGone = true;
      EXPECT_TRUE(player.AddLevelRewardForUser({.level = 2, .diamonds = 5, .coins = 100}));
      EXPECT_EQ(player.UpdateDayClaimDailyReward(1).coin, 50);
      Profile().wordHuntLastCycleTime = "2026-01-15T00:00:00";
      Profile().huntingWord = "AH";
      const std::vector<Medal*> medals = {&medal};
      EXPECT_TRUE(player.ClaimWordHuntReward(0, &medals));
      devices.app->step(2);
      server.isGone = false;
      if (device == 0) continue;
    }
    ASSERT_EQ(UploadHere(*devices.app), 1);
    // The daily 50 and the level's 100 make 150 coins. The diamonds are the welcome's 10, the
    // level's 5 and the medal's 3; counting gifts twice would give more.
    EXPECT_EQ(Profile().Coin(), 150);
    EXPECT_EQ(Profile().Ruby(), 10 + 5 + 3);
  }
}

TEST(CloudAccount, TellsOnceWhatCameOfAnUpload) {
  TestApp app;
  CopyServer server;
  Begin();
  EXPECT_EQ(UploadHere(app), -1);  // nobody has signed in
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  EXPECT_EQ(Profile().Ruby(), 10);
  EXPECT_EQ(UploadHere(app), 1);
  EXPECT_EQ(server.Copy()["ruby"].AsInt(), 10);

  // Another device was there.
  Json copy = server.Copy();
  // The client last saw 10 and has 15 by the time it uploads, while the server says 40. Joining
  // adds the difference made here, 40 + 5 = 45, rather than choosing one of the two.
  copy.Set("ruby", 40);
  copy.Set("moons", "of a version to come");
  server.data = copy.Dump();
  ++server.revision;
  PlayerDataService::Instance()->AddRuby(5);
  EXPECT_EQ(UploadHere(app), 1);
  EXPECT_EQ(server.Copy()["ruby"].AsInt(), 45);
  // A key that this version doesn't know must come back to the server unchanged.
  EXPECT_EQ(server.Copy()["moons"].AsText(), "of a version to come");
  EXPECT_EQ(server.Copy().Find("cloud_owner"), nullptr);

  // An error and an answer that comes too late both end in -1. Neither stores anything, and the
  // diamonds wait here for the next upload: 45 + 1 + 1 = 47.
  for (const HttpPeer::Answer& answer : {HttpPeer::Answer{.status = 500}, HttpPeer::Answer{.delay = 40}}) {
    PlayerDataService::Instance()->AddRuby(1);
    server.next = {answer};
    EXPECT_EQ(UploadHere(app), -1);
  }
  const int64_t revision = server.revision;
  EXPECT_EQ(UploadHere(app), 1);
  EXPECT_EQ(server.Copy()["ruby"].AsInt(), 47);
  app.run(100);
  // The revision was noted before the last upload, which takes one of the two; a long idle time
  // may add one more at most.
  EXPECT_LE(server.revision, revision + 2) << "what the server has isn't sent again";
}

// A copy cut short, a list, an empty object and 17 MiB of spaces are all no profile. Signing in
// must end without touching the guest's 7 diamonds or overwriting what the server has.
TEST(CloudAccount, LeavesACopyThatItCantReadAsItIs) {
  for (const std::string& data :
       {std::string("{\"ruby"), std::string("[1]"), std::string("{}"), std::string(17 << 20, ' ')}) {
    TestApp app;
    CopyServer server;
    server.data = data;
    Begin();
    PlayerDataService::Instance()->AddRuby(7);
    EXPECT_EQ(SignInHere(app), End::Unreadable);
    EXPECT_FALSE(CloudAccount::IsSignedIn());
    EXPECT_EQ(Profile().Ruby(), 7);
    // Compared by hand so that a failure doesn't print 17 MiB.
    EXPECT_TRUE(server.data == data);
  }
  TestApp app;
  CopyServer server;
  // The server accepts this id and its token, so the refusal comes from the client: an id that
  // reads as a path must not become an account here.
  server.id = "../x";
  setenv("BRASSWICK_accountToken", "token of ../x", 1);
  setenv("BRASSWICK_accountId", "../x", 1);
  Begin();
  EXPECT_EQ(SignInHere(app), End::NoServer);
}

TEST(CloudAccount, WaitsForTheEndOfASong) {
  TestApp app;
  CopyServer server;
  Begin();
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  ASSERT_EQ(UploadHere(app), 1);
  Json copy = server.Copy();
  copy.Set("coin", 3);
  server.data = copy.Dump();
  ++server.revision;
  bool isPlaying = false;
  // Reads the variable itself, so changing isPlaying is enough to begin and end a song.
  AskedByProfile().isSongUnderWay.Anew() = [&] { return isPlaying; };
  PlayerDataService::Instance()->AddRuby(1);
  CloudSync::SyncLocalData();
  // Gives the sync one frame to start before the song does, so that the other copy arrives while
  // playing.
  app.step();
  isPlaying = true;
  app.run(60);
  // The server's 3 coins are held back for the whole song. Once it ends, they and the new score
  // must both be there, with neither copy replacing the other.
  EXPECT_EQ(Profile().Coin(), 0);
  PlaySomething(7, 3, 900);
  isPlaying = false;
  app.run(1);
  EXPECT_EQ(Profile().Coin(), 3);
  EXPECT_EQ(Profile().GetPlayerSongData(7, "")->score, 900);
  EXPECT_EQ(server.Copy()["new_song_data"]["7"]["score"].AsInt(), 900);
}

TEST(CloudAccount, GivesEachPlayerTheirOwn) {
  TestApp app;
  CopyServer server;
  Begin();
  // Mia has ten and three songs; a guest comes with three of their own.
  for (int song = 1; song <= 3; ++song) PlaySomething(song, 3, 100);
  PlayerDataService::Instance()->AddRuby(50);
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  ASSERT_EQ(UploadHere(app), 1);
  // The guest's 50 and the welcome's 10.
  EXPECT_EQ(Profile().Ruby(), 60);

  const auto signOut = [&] {
    bool isOut = false;
    CloudAccount::Instance()->SignOut([&] { isOut = true; });
    // A failed ASSERT leaves just this lambda, not the whole test.
    ASSERT_TRUE(app.runUntil([&] { return isOut; }));
    EXPECT_FALSE(CloudAccount::IsSignedIn());
  };
  signOut();
  EXPECT_EQ(Profile().Ruby(), 60) << "nobody loses their stars by that button";

  // Ben takes the device, and gives it back.
  const auto become = [&](const char* id) {
    server.id = id;
    setenv("BRASSWICK_accountId", id, 1);
    setenv("BRASSWICK_accountToken", ("token of " + std::string(id)).c_str(), 1);
    app.restart();
    Begin();
  };
  const std::string miasData = server.data;
  const int64_t miasRevision = server.revision;
  server.data.clear();
  server.revision = 0;
  become("ben");
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  // Nothing of Mia's may pass to Ben, though her stars were still shown after she signed out.
  // There is no welcome either, as the server has seen logins before.
  EXPECT_EQ(Profile().Ruby(), 0);
  EXPECT_EQ(Profile().PlayerSongCount(), 0);
  ASSERT_EQ(UploadHere(app), 1);
  server.data = miasData;
  server.revision = miasRevision;
  become("mia");
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  EXPECT_EQ(Profile().Ruby(), 60);
  EXPECT_EQ(Profile().PlayerSongCount(), 3);
}

// A hundred diamonds lie with the account, twenty and three songs here.
static void BeginWithTwoCopies(CopyServer& server) {
  Begin();
  PlayerDataModel other;
  other.ruby = 100;
  // With data there the login isn't a new one, so no welcome is added: together makes 100 + 20 =
  // 120, not 130.
  server.data = other.ToJson().Dump();
  server.revision = 4;
  for (int song = 1; song <= 3; ++song) PlaySomething(song, 3, 100);
  PlayerDataService::Instance()->AddRuby(20);
}

// Together adds the guest's 20 for good. Apart shows the account's 100 and keeps the guest's copy
// aside, which returns on signing out. Neither ends the sign-in and leaves the 20 as they were.
TEST(CloudAccount, AsksAGuestOnceWhatToDoWithTwoCopies) {
  struct {
    AccountChoice::Answer answer;
    End end;
    int diamonds, afterSigningOut;
  } const cases[] = {{AccountChoice::Answer::Together, End::SignedIn, 120, 120},
                     {AccountChoice::Answer::Apart, End::SignedIn, 100, 20},
                     {AccountChoice::Answer::Neither, End::Dropped, 20, 20}};
  for (const auto& [answer, end, diamonds, afterSigningOut] : cases) {
    TestApp app;
    CopyServer server;
    BeginWithTwoCopies(server);
    AskedByProfile().chooseCopy.Anew() = [answer = answer](const AccountChoice& choice) {
      EXPECT_EQ(choice.here.diamonds, 20);
      EXPECT_EQ(choice.there.diamonds, 100);
      EXPECT_EQ(choice.together.diamonds, 120);
      choice.choose(answer);
    };
    EXPECT_EQ(SignInHere(app), end);
    EXPECT_EQ(Profile().Ruby(), diamonds);
    if (end != End::SignedIn) continue;
    EXPECT_EQ(UploadHere(app), 1);
    bool isOut = false;
    CloudAccount::Instance()->SignOut([&] { isOut = true; });
    EXPECT_TRUE(app.runUntil([&] { return isOut; }));
    EXPECT_EQ(Profile().Ruby(), afterSigningOut);
  }
}

TEST(CloudAccount, AddsAGuestToWhatTheAccountHasLeftHereUnsent) {
  TestApp app;
  CopyServer server;
  BeginWithTwoCopies(server);
  // Captured by reference below, so the second sign-in can be answered differently through the
  // same handler.
  auto answer = AccountChoice::Answer::Apart;
  AskedByProfile().chooseCopy.Anew() = [&](const AccountChoice& choice) { choice.choose(answer); };
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  ASSERT_EQ(UploadHere(app), 1);

  server.isGone = true;
  // The account now has 107 here, of which the server knows 100. Signing out without a server must
  // keep the 7 for later and bring back the guest's 20.
  PlayerDataService::Instance()->AddRuby(7);
  bool isOut = false;
  CloudAccount::Instance()->SignOut([&] { isOut = true; });
  ASSERT_TRUE(app.runUntil([&] { return isOut; }));
  ASSERT_EQ(Profile().Ruby(), 20);

  server.isGone = false;
  answer = AccountChoice::Answer::Together;
  ASSERT_EQ(SignInHere(app), End::SignedIn);
  ASSERT_EQ(UploadHere(app), 1);
  // The server's 100, the 7 left unsent and the guest's 20 make 127; losing the unsent part would
  // give 120.
  EXPECT_EQ(Profile().Ruby(), 127);
  EXPECT_EQ(server.Copy()["ruby"].AsInt(), 127);
}
