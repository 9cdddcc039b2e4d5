/*
 * Plays tournaments through against an arena server that runs inside the test, with the app's
 * clock driving both sides so that days can pass in one step. The first fixture points the game at
 * that server and can restart the app while the server keeps its tables. Tests drive the game with
 * LookAfter, Check and ClaimGifts and then compare the profile with what the server holds. Many
 * cases cut the app or the network between two steps of a payment and expect the prize exactly
 * once. A second fixture adds a cloud account whose stored copy stands for another device.
 */
#include <unistd.h>

#include <filesystem>

#include "actions/home_questions.h"
#include "base/time/time_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/net/http.h"
#include "engine/scene/scenes.h"
#include "kit/arena/house.h"
#include "playerdata/cloud/cloud_account.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/who_plays.h"
#include "rankings/boards_peer.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/tournaments/next_rank_result_view.h"
#include "rankings/tournaments/tournament.h"
#include "rankings/tournaments/tournament_rows.h"

namespace {

constexpr const char* kAccessKey = "the arena's own";

// A player and the arena's tournaments, both by the clock of the app.
struct TournamentNight : testing::Test {
  TournamentNight()
      : house({http, sockets, developerSockets},
              {.folder = folder,
               .project = SourceAssetsFolder() + "/..",
               .clock = {[] { return Time().RealTime(); }, [] { return Time().UtcNow(); },
                         [](UtcTime) { return 0; }}}) {
    // With this at 0 a tournament is neither open nor running, as the first test checks at its
    // end. It is saved at once, like the profile below, so that a restart finds the same player.
    preferences().SetInt("GM_isUsingTournament", 1);
    preferences().SaveNow();
    Begin();
    Profile().appsflyer_id = "me";
    Profile().first_score = 1000;
    Profile().tournamentUsername = "Clara";
    PlayerDataService::Instance()->ForceSave(true);
  }
  // The arena's folder lies beside the app's data folder and not in it, so it is removed by hand.
  ~TournamentNight() override { std::filesystem::remove_all(folder); }
  // Called by the constructor and again by Kill: address and key are set straight into the
  // configuration in memory, so a restarted app has to be given them anew.
  void Begin() {
    MessageBus::Instance()->Initialize();
    GameConfigFirebase& settings = *ConfigManager::Instance()->configsFrb;
    settings.tournamentUrl = house.Url("/tournament/");
    settings.defaultConfig.access_key_ranking = kAccessKey;
  }
  // Restarts the app at the date it had, which is read before the kill and set again after it.
  // Kill(0) leaves out the frames, so a change that still waits to be written is lost; that is how
  // a test loses an answer on its way.
  void Kill(int afterFrames = 2) {  // the profile is written behind the frame
    if (afterFrames > 0) app.step(afterFrames);
    const UtcTime now = Time().UtcNow();
    app.kill();
    app.setDate(now);
    Begin();
  }
  // At home, where the card is seen.
  void StayHome(int seconds) {
    // Each round looks first and then lets a second pass, so in StayHome(2) the second look can
    // already work with the answer to the first.
    for (int i = 0; i < seconds; ++i) {
      tournament().LookAfter();
      app.run(1);
    }
  }
  void Wait(double hours) { app.hitch(hours * 3600); }
  static int Shields() { return Profile().Inventory().boostShield; }
  // The order of these members matters: folder is made from the app's data folder, and house is
  // given the three peers, so all of them must be built before it and outlive it.
  TestApp app;
  const std::string folder = app.dataFolder() + "-arena";  // it outlives the game
  HttpPeer http;
  WebSocketPeer sockets, developerSockets;
  arena::House house;
};

TEST_F(TournamentNight, LetsANewPlayerInWithTheScoreOfTheFirstDay) {
  EXPECT_FALSE(Tournament::IsRunning());
  StayHome(2);
  EXPECT_TRUE(Tournament::IsRunning());
  Tournament& its = tournament();
  ASSERT_EQ(its.ranks.size(), 20u);
  ASSERT_GE(its.OwnPlace(), 0);
  EXPECT_EQ(its.ranks[size_t(its.OwnPlace())].score, 1000);
  EXPECT_TRUE(its.showTourPopup);
  // Four seconds let the points reach the server, then Check and one more second bring the new
  // table. 1000 + 50000 points put the player first, which is index 0 of ranks.
  AskedByProfile().addTournamentScore(Profile().tournament_id, 50000);
  app.run(4);
  its.Check([](Tournament::Told) {});
  app.run(1);
  EXPECT_EQ(its.OwnPlace(), 0);

  preferences().SetInt("GM_isUsingTournament", 0);
  EXPECT_FALSE(Tournament::IsOpen() || Tournament::IsRunning());
}

TEST_F(TournamentNight, CountsPointsOnceThatNobodyHeardOf) {
  StayHome(2);
  // With a status the command makes this path answer so from now on; the same command without one,
  // after the restart, lifts it again. The two gains must therefore survive the kill unsent.
  house.Do({"fail", "/tournament/api/updateScore", "503"});
  for (const int gain : {30000, 20000}) {
    AskedByProfile().addTournamentScore(Profile().tournament_id, gain);
    app.run(1);
  }
  Kill();
  house.Do({"fail", "/tournament/api/updateScore"});
  // Several rounds of waiting and checking, so that points sent twice would show: 1000 + 30000 +
  // 20000 is 51000, and a repeated gain would make it more.
  for (int times = 0; times < 2; ++times) {
    app.run(4);
    tournament().Check([](Tournament::Told) {});
    app.run(4);
  }
  tournament().Check([](Tournament::Told) {});
  app.run(1);
  ASSERT_EQ(tournament().OwnPlace(), 0);
  EXPECT_EQ(tournament().ranks[0].score, 51000);
}

// A network that lets nothing out: no connection is ever made. The child's game begins meanwhile.
TEST_F(TournamentNight, KeepsPointsThatNobodyTookForTheirPlayer) {
  struct : engine::detail::HttpWire {
    // Takes the connections to port 443 alone and keeps their listener in taken, so the assignment
    // inside the condition is meant. Move reports that nothing went through. The test closes the
    // descriptor itself once the wire is removed.
    bool Accept(int port, int listener) override { return port == 443 && (taken = listener); }
    bool Move() override { return false; }
    int taken = 0;
  } silent;
  engine::detail::AddHttpWire(silent);
  StayHome(2);
  std::string& url = ConfigManager::Instance()->configsFrb->tournamentUrl;
  // An https address leads to port 443, which the silent wire holds. The arena's own address is
  // kept to be put back later.
  const std::string good = std::exchange(url, "https://127.0.0.1/");
  AskedByProfile().addTournamentScore(Profile().tournament_id, 500);
  whoPlays().Tell(AnotherPlays::KidMode);
  app.run(25);
  engine::detail::RemoveHttpWire(silent);
  close(silent.taken);
  url = good;
  StayHome(5);
  // 1000 to begin with and 500 gained: the points end with the player who earned them, although
  // another began to play before they were delivered.
  EXPECT_EQ(house.Sql("SELECT score FROM entrants")[0][0], "1500");
}

TEST_F(TournamentNight, OpensGiftsForTheirStarsOnce) {
  StayHome(2);
  Tournament& its = tournament();
  Profile().crownsTournament = 20;
  EXPECT_FLOAT_EQ(its.Progress(), 0.505f);
  // The argument is an index, so 2 means the third gift. With 20 crowns it is out of reach, and a
  // refused claim must leave no mark in the profile.
  EXPECT_TRUE(its.ClaimGifts(2).empty());
  EXPECT_EQ(Profile().claimedPersonalReward, 0);
  Profile().crownsTournament = 60;
  EXPECT_FLOAT_EQ(its.Progress(), 1);
  // Claiming the last gift takes those before it along, and rewards of one kind are added up: 1 +
  // 3 + 3 makes a single entry of 7 shields, beside one entry of another kind.
  const std::vector<QuestReward> won = its.ClaimGifts(2);
  ASSERT_EQ(won.size(), 2u);
  EXPECT_EQ(won[0].quantity, 1 + 3 + 3) << "shields of all three";
  Kill();
  StayHome(2);
  EXPECT_EQ(Shields(), 7);
  EXPECT_TRUE(tournament().ClaimGifts(2).empty());
  EXPECT_FALSE(tournament().HasGift());
}

// Whoever isn't there at the end gets all the same, after whichever save the game is killed.
TEST_F(TournamentNight, PaysWhatWasWonOnceBeforeTheNextBegins) {
  std::string last;
  // The moments at which the app is killed: at once, when a reward waits to be told, when the
  // profile has the next tournament's id, and the same once more with the old gifts checked at
  // every poll.
  const std::function<bool()> moments[] = {[] { return true; },
                                           [] { return !Tournament::Untold().reward.empty(); },
                                           [&last] { return Profile().tournament_id != last; },
                                           [&last] {
                                             tournament().CheckOldPersonalReward();
                                             return Profile().tournament_id != last;
                                           }};
  for (const auto& isThen : moments) {
    // The difference of the pointers is the index of the moment, so a failure tells which of the
    // kills it belongs to.
    SCOPED_TRACE(&isThen - moments);
    const int before = Shields();
    StayHome(5);
    last = Profile().tournament_id;
    ASSERT_TRUE(Tournament::IsRunning());
    // 35 crowns earn two gifts. Just the first, index 0, is claimed now; the second, of 3 shields,
    // is left to be paid after the end.
    Profile().crownsTournament = 35;
    ASSERT_FALSE(tournament().ClaimGifts(0).empty());
    Wait(4 * 24);
    Kill();
    // One look sets the payment going, and frames run no further than the chosen moment, so the
    // next kill falls in the middle of it.
    tournament().LookAfter();
    ASSERT_TRUE(app.runUntil(isThen));
    Kill();
    StayHome(5);
    EXPECT_NE(Profile().tournament_id, last);
    EXPECT_EQ(preferences().GetText(Tournament::OLD_TOUR_ID), last);
    // May have run already in the last of the moments, so its result is ignored here. Afterwards
    // crowns and claims are both used up, and another call must find nothing to pay.
    tournament().CheckOldPersonalReward();
    EXPECT_EQ(Profile().crownsTournament + Profile().claimedPersonalReward, 0);
    EXPECT_FALSE(tournament().CheckOldPersonalReward());
    EXPECT_EQ(Shields() - before, 1 + 3 + 2) << "a gift, one of the last time, the chest";
  }
}

TEST_F(TournamentNight, AsksAgainForAChestThatNeverArrived) {
  StayHome(5);
  const int before = Shields();
  Wait(4 * 24);
  tournament().LookAfter();
  // The server's table shows the chest as claimed a moment before the player hears of it. Killing
  // without a frame then loses the answer, and the game has to ask again for a chest that the
  // server has already given.
  ASSERT_TRUE(app.runUntil([this] { return house.Sql("SELECT claimed FROM entrants")[0][0] == "1"; }));
  ASSERT_EQ(Shields(), before) << "the answer is on its way";
  Kill(0);
  StayHome(5);
  EXPECT_EQ(Shields() - before, 2);
  Kill();
  StayHome(5);
  EXPECT_EQ(Shields() - before, 2);
}

// Ben wins a chest here before Clara comes back for hers.
TEST_F(TournamentNight, AsksAgainForTheChestOfEachPlayer) {
  StayHome(5);
  const int before = Shields();
  Wait(4 * 24);
  tournament().LookAfter();
  ASSERT_TRUE(app.runUntil([this] { return house.Sql("SELECT claimed FROM entrants")[0][0] == "1"; }));
  // Clara as she is between asking and receiving. askedChest travels with her profile, so it isn't
  // overwritten when Ben asks for a chest of his own.
  PlayerDataModel clara = Profile(), ben;
  ASSERT_EQ(clara.askedChest, clara.tournament_id);
  ben.appsflyer_id = "ben";
  ben.tournamentUsername = "Benjamin";
  PlayerDataService::Instance()->LetAnotherPlay(std::move(ben));
  StayHome(5);
  Wait(4 * 24);
  StayHome(5);
  EXPECT_FALSE(Tournament::Untold().reward.empty());
  // Both rounds start from the same copy of Clara. The second moves the id from askedChest to the
  // preference where an older version kept it, and must bring the same two shields.
  for (const bool isOfOlderVersion : {false, true}) {
    PlayerDataModel back = clara;
    if (isOfOlderVersion) preferences().SetText("claimed_tournament_id", std::exchange(back.askedChest, ""));
    PlayerDataService::Instance()->LetAnotherPlay(std::move(back));
    StayHome(5);
    EXPECT_EQ(Shields() - before, 2) << isOfOlderVersion;
  }
}

// The same night with an account, whose copy says what another device has done.
struct TournamentOfAccount : TournamentNight {
  TournamentOfAccount() {
    setenv("BRASSWICK_cloudBaseUrl", house.Url("/cloud").c_str(), 1);
    setenv("BRASSWICK_accountId", "arena-one", 1);
    setenv("BRASSWICK_accountName", "Mia", 1);
    // The token is read from the arena's own table, so it fits an account that exists there. All
    // four variables are set before Begin.
    const auto token = house.Sql("SELECT token FROM accounts WHERE id = 'arena-one'");
    setenv("BRASSWICK_accountToken", token.at(0).at(0).c_str(), 1);
    CloudAccount::Instance()->Begin();
  }
  // The environment belongs to the whole process, so without this a later test would find the
  // account, too.
  ~TournamentOfAccount() override {
    for (const char* name : {"cloudBaseUrl", "accountId", "accountName", "accountToken"})
      unsetenv(("BRASSWICK_" + std::string(name)).c_str());
  }
  void SignIn() {
    std::optional<CloudAccount::SignInEnd> end;
    CloudAccount::Instance()->SignIn([&](CloudAccount::SignInEnd its) { end = its; });
    ASSERT_TRUE(app.runUntil([&] { return end.has_value(); }, 40));
    ASSERT_EQ(*end, CloudAccount::SignInEnd::SignedIn);
  }
  // Writes past the game straight into the server's table, as if another device had saved. The
  // revision goes up with the data, so the copy counts as a newer one.
  void KeepCopy(const PlayerDataModel& profile) {
    house.Sql("UPDATE accounts SET data = ?, revision = revision + 1", {profile.ToJson().Dump()});
  }
};

TEST_F(TournamentOfAccount, OpensOneChestOnTwoDevices) {
  SignIn();
  StayHome(5);
  CloudSync::SyncLocalData();
  app.run(3);
  for (const bool isAccountThere : {true, false}) {
    SCOPED_TRACE(isAccountThere);
    const int before = Shields();
    const std::string id = Profile().tournament_id;
    // The way through JSON gives a copy that shares nothing with the live profile, so opening the
    // chest there changes nothing here.
    PlayerDataModel elsewhere = *PlayerDataModel::FromJson(Profile().ToJson());
    // This mark is what makes two openings one: it names the tournament and the player, "me" from
    // the fixture, and must read as the game itself writes it.
    elsewhere.givenOnce.Add("chest of tournament " + id + " for me");
    elsewhere.Inventory().boostShield += 2;
    KeepCopy(elsewhere);
    Wait(4 * 24);
    if (!isAccountThere) house.Do({"fail", "/cloud/functions/Login", "503"});
    if (!isAccountThere) house.Do({"fail", "/cloud/functions/UpdateUserData", "503"});
    StayHome(12);
    EXPECT_NE(Profile().tournament_id, id);
    EXPECT_EQ(Shields() - before, 2);
    // With the account in reach the mark arrives first, and there is nothing left to tell. Without
    // it the chest is opened here as well and waits to be told; once the copies meet, 2 shields
    // must not become 4.
    EXPECT_EQ(Tournament::Untold().reward.empty(), isAccountThere);
    house.Do({"fail", "/cloud/functions/Login"});
    house.Do({"fail", "/cloud/functions/UpdateUserData"});
    CloudSync::SyncLocalData();
    app.run(60);
    EXPECT_EQ(Shields() - before, 2) << "both devices have it, and it is one";
  }
}

// The pair says whether the account already takes part in the tournament, and whether the first
// attempt to rename the guest is answered. Of the four combinations, the one with both false isn't
// run.
struct GuestInTournament : TournamentOfAccount, testing::WithParamInterface<std::pair<bool, bool>> {};
INSTANTIATE_TEST_SUITE_P(, GuestInTournament,
                         testing::Values(std::pair(true, true), std::pair(true, false),
                                         std::pair(false, true)));

TEST_P(GuestInTournament, TakesPointsAndStarsAlongToTheAccount) {
  const auto [isAccountInIt, isAnswered] = GetParam();
  StayHome(5);
  const std::string id = Profile().tournament_id;
  APIRankingController::Instance()->UpdateName("Clara", {});
  AskedByProfile().addTournamentScore(id, 300);
  Profile().crownsTournament = 7;
  app.run(1);
  // What it misses comes along, too, also where that is known only after the guest has gone.
  house.Do({"fail", "/tournament/api/updateScore", "503"});
  // Both gains are refused, the first at once and the second after a delay, so that its failure is
  // known when the guest has already gone.
  for (const char* const delay : {"0", "9"}) {
    house.Do({"delay", delay});
    AskedByProfile().addTournamentScore(id, 100);
    app.run(1);
  }
  house.Do({"delay", "0"});
  house.Do({"fail", "/tournament/api/updateScore"});
  PlayerDataModel account;
  account.appsflyer_id = "hers";
  if (isAccountInIt) {
    account.tournament_id = id;
    account.crownsTournament = 5;
    house.Sql("INSERT INTO entrants(tournament, id, name, score) VALUES(1, 'hers', 'Mia', 700)");
  }
  KeepCopy(account);
  if (!isAnswered) house.Do({"fail", "/tournament/api/updateName", "503"});
  SignIn();
  StayHome(10);
  if (!isAnswered) {
    EXPECT_EQ(house.Sql("SELECT id FROM entrants").size(), 2u);
    house.Do({"fail", "/tournament/api/updateName"});
  }
  // Makes the game look at the tournament again, with time enough to repeat a renaming that was
  // refused.
  tournament().needCheckTournament = true;
  StayHome(70);
  const auto entrants = house.Sql("SELECT id, score FROM entrants");
  ASSERT_EQ(entrants.size(), 1u) << "nobody's place";
  EXPECT_EQ(entrants[0][0], "hers");
  // The guest brings 1000 + 300 + 100 + 100 = 1500. An account that had 700 of its own ends with
  // 2200, and its 5 crowns become 12 with the guest's 7.
  EXPECT_EQ(entrants[0][1], isAccountInIt ? "2200" : "1500");
  EXPECT_EQ(Profile().crownsTournament, isAccountInIt ? 12 : 7);
}

TEST_F(TournamentNight, LeavesAServiceThatSaysNothingAlone) {
  HttpPeer mute;
  mute.Answers(
      [](const HttpPeer::Asked&) { return HttpPeer::Answer{.body = R"({"result_code":1,"rawdata":""})"}; });
  ConfigManager::Instance()->configsFrb->tournamentUrl = mute.Url("/");
  // Fifty seconds at home are fifty calls of LookAfter, so three requests at most mean that the
  // game pauses after an answer it can't use.
  StayHome(50);
  EXPECT_LE(mute.asked().size(), 3u);
}

TEST_F(TournamentNight, StaysWithTheOldOneUntilItsChestIsAnswered) {
  StayHome(2);
  const std::string last = Profile().tournament_id;
  Wait(4 * 24);
  house.Do({"fail", "/tournament/api/claimReward", "503"});
  // While the claim is refused the profile must keep the old id, since the chest is asked for
  // under it.
  StayHome(30);
  EXPECT_EQ(Profile().tournament_id, last);
  house.Do({"fail", "/tournament/api/claimReward"});
  StayHome(90);
  EXPECT_NE(Profile().tournament_id, last);
  EXPECT_FALSE(Tournament::Untold().reward.empty());
}

TEST_F(TournamentNight, AsksAgainTheDayAfterNotNow) {
  const auto asks = [] { return AskedByHome().isTournamentAnnounced(); };
  tournament().showTourPopup = true;
  ASSERT_TRUE(asks());
  tournament().PutOffJoining(true);
  // Day 0 is the same day after a restart, day 1 is 24 hours later. The kill shows that the
  // refusal was saved; the popup's flag is raised again so that the refusal alone decides.
  for (const auto& [day, isAsking] : {std::pair(0, false), {1, true}}) {
    Wait(day * 24);
    Kill();
    tournament().showTourPopup = true;
    EXPECT_EQ(asks(), isAsking) << day;
  }
}

TEST_F(TournamentNight, CountsStarsByPointsInTime) {
  preferences().SetText(Tournament::TOUR_START_TIME, "2026-12-24T10:00:00Z");
  preferences().SetText(Tournament::TOUR_END_TIME, "2026-12-27T10:00:00Z");
  // In minutes: 540. Start and end are kept in UTC, so 9:59 there is one minute too early although
  // the player's clock already shows 18:59.
  constexpr int kNineHoursEast = 9 * 60;
  app.setDate(UtcTime::Of(2026, 12, 24, 9, 59), kNineHoursEast);
  TimeManager::Instance()->SetUtcGameTime(Time().UtcNow());
  EXPECT_FALSE(Tournament::IsRunning()) << "18:59 there";
  app.hitch(60);
  EXPECT_TRUE(Tournament::IsRunning()) << "19:00 there";
}

TEST(TournamentPlaces, HaveBadgesPrizesAndPraise) {
  TestApp app;
  MakeGameContent();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  // Places 4, 7 and 10 share a class, and 11 falls into the last one. So does 0, which is no place
  // at all.
  const std::pair<int, int> classes[] = {{1, 0}, {3, 2}, {4, 3}, {7, 3}, {10, 3}, {11, 4}, {0, 4}};
  for (const auto& [rank, its] : classes) EXPECT_EQ(Tournament::ClassOf(rank), its) << rank;
  Tournament& its = tournament();
  // PrizeOf counts places from 0, and the number of an entry is the bound they stay below: 10
  // belongs to the second entry and gives 2 shields, 20 lies past the last and gives nullptr.
  its.rewards = {{10, {{QuestRewardType::SHIELD, 1}}}, {20, {{QuestRewardType::SHIELD, 2}}}};
  EXPECT_EQ(its.PrizeOf(10)->front().quantity, 2);
  EXPECT_EQ(its.PrizeOf(20), nullptr);
  // Without a table there is no own place, and -1 must be ruled out before the result is used as
  // an index.
  EXPECT_EQ(its.OwnPlace(), -1);

  // Further down, a share of the players replaces the place. For 2500 badge and sentence add up to
  // 100; for 1001 the badge says 0% and the sentence still 99%.
  const std::tuple<int, const char*, const char*> praise[] = {{150, "150", "You made it to top 150"},
                                                              {500, "500", "You made it to top 500"},
                                                              {1001, "0%", "You beat 99% of players"},
                                                              {2500, "32%", "You beat 68% of players"}};
  for (const auto& [place, badge, sentence] : praise)
    EXPECT_EQ(NextRankResultView::PraiseFor(place), std::pair(std::string(badge), std::string(sentence)));
}

}  // namespace
