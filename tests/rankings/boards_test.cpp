// What is sent to the boards of all players, and what they show.

#include "config/text/localization.h"
#include "engine/scene/scenes.h"
#include "rankings/boards/leaderboard_item.h"
#include "rankings/boards_peer.h"

namespace {

using Row = Orvane::LeaderboardItem;
using Orvane::LeaderboardItemViewModel;

// The profile is ready and its country is set before a test begins, since the totals and the
// second board depend on it.
struct Boards : testing::Test {
  Boards() {
    MakeGameContent();
    UserProfileServices::Instance()->Initialize();
    app.run(0.5);
    Profile().country = "fr";
  }
  // The name that stands first on the board, or what went wrong.
  std::string First(const char* region = "global") {
    // Shared with both callbacks, because an answer may come after this function has returned. A
    // "?" that is left means that neither was called within half a second.
    auto first = std::make_shared<std::string>("?");
    LeaderboardServices::Instance()->GetLeaderboard(
        "star_crown", region, false, [first](const auto& rows) { *first = rows.empty() ? "" : rows[0].name; },
        [first](const std::string&) { *first = "failed"; });
    app.run(0.5);
    return *first;
  }
  TestApp app;
};

TEST_F(Boards, GetTheTotalsForTheWorldAndTheCountry) {
  EXPECT_FALSE(LeaderboardServices::TotalsOfPlayer()) << "nothing was played";
  Profile().UpdateSongDataScore(5, 0, 3, 1200, false, "");
  const Json sent = LeaderboardServices::TotalsOfPlayer().value();
  ASSERT_EQ(sent["data"].size(), 5u);
  // Each item goes to two boards at once, the one of the world and the one of the player's
  // country.
  for (const Json& item : sent["data"].items()) EXPECT_EQ(item["keys"].size(), 2u);
  EXPECT_EQ(sent["data"][0]["keys"][0].AsText(), "leaderboard:brasswick:global:highest:star_crown");
  EXPECT_EQ(sent["data"][0]["keys"][1].AsText(), "leaderboard:brasswick:fr:highest:star_crown");
  EXPECT_EQ(sent["data"][0]["metrics"]["primaryScore"].AsNumber(), 30000);
  EXPECT_EQ(sent["data"][1]["metrics"]["primaryScore"].AsNumber(), 3);
  // Without a country there are no totals at all, not even for the world.
  Profile().country = "";
  EXPECT_FALSE(LeaderboardServices::TotalsOfPlayer());
}

TEST_F(Boards, AreAskedAgainOnceTheyMayHaveChangedAndStayWhenThatFails) {
  BoardsPeer peer;
  const auto answer = [&](const char* board, int status = 200) {
    peer.Answers("/spin-off/leaderboards", {.status = status, .body = board});
  };
  // An answer that can't be read counts as a failure and isn't kept, so the next call asks the
  // server again.
  answer("no board");
  EXPECT_EQ(First(), "failed");
  answer(R"({"body":[{"name":"Amy"}]})");
  EXPECT_EQ(First(), "Amy");
  // The server already has other rows, but those of the world are served from memory. Rows are
  // kept for each region, so France, not asked for before, gets the new ones.
  answer(R"({"body":[{"name":"Leo"}]})");
  EXPECT_EQ(First(), "Amy") << "nothing has changed";
  EXPECT_EQ(First("fr"), "Leo");

  Profile().UpdateSongDataScore(5, 0, 3, 1200, false, "");  // sends the totals
  app.run(1);
  EXPECT_EQ(peer.Asks("POST"), 1);
  EXPECT_FALSE(LeaderboardServices::HasLeaderboardSubmissionFailed());
  // The sent totals have made the kept rows outdated, so the server is asked again. When it fails,
  // the old rows are shown in place of an error.
  answer("", 500);
  EXPECT_EQ(First(), "Amy") << "the old rows serve";
  // The failed attempt must not make the old rows count as fresh, or Amy would still stand here.
  answer(R"({"body":[{"name":"Leo"}]})");
  EXPECT_EQ(First(), "Leo");
}

// The first answer is about the first record; the second one never arrives.
TEST_F(Boards, GetABetterRecordAlsoWhereOnlyTheOneBeforeArrived) {
  BoardsPeer peer;
  const auto play = [&](int score, HttpPeer::Answer answer) {
    peer.Answers("/spin-off/leaderboards", std::move(answer));
    Profile().UpdateSongDataScore(5, 0, 3, score, false, "");
    app.run(0.2);
  };
  // The answer to the first record is held back for two seconds, so it is still on its way when
  // the second record is made.
  play(1200, {.body = "{}", .delay = 2});
  play(1300, {.status = 503});
  // Long enough for the late answer to come in. Its success belongs to 1200 and must not clear the
  // mark that 1300 is still to be sent.
  app.run(3);
  EXPECT_TRUE(LeaderboardServices::HasLeaderboardSubmissionFailed());
  play(1400, {.body = "{}"});
  EXPECT_FALSE(LeaderboardServices::HasLeaderboardSubmissionFailed());
  // Checked after 0.2 seconds with the answer 20 away: the mark has to be set when sending starts
  // and not when a failure is noticed.
  play(1500, {.body = "{}", .delay = 20});
  EXPECT_TRUE(LeaderboardServices::HasLeaderboardSubmissionFailed()) << "the game may end before the answer";
}

// The old rows would show the former player's place.
TEST_F(Boards, AreAskedAnewForAnotherPlayer) {
  BoardsPeer peer;
  peer.Answers("/spin-off/leaderboards", {.body = R"({"body":[{"name":"Amy"}]})"});
  EXPECT_EQ(First(), "Amy");
  // Marks the totals as sent, so that the check below shows that the change of player takes the
  // mark back.
  preferences().SetInt(LeaderboardServices::LeaderboardSubmittedKey, 1);
  PlayerDataService::Instance()->LetAnotherPlay({});
  EXPECT_TRUE(LeaderboardServices::HasLeaderboardSubmissionFailed());
  // If Amy's rows had been kept, they would serve here as they do after a failure for the same
  // player.
  peer.Answers("/spin-off/leaderboards", {.status = 500});
  EXPECT_EQ(First(), "failed");
}

TEST_F(Boards, TellAPlaceAsANumberAMedalOrAShare) {
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  // 999 is the last rank told as a number, and from 1000 on the share is shown. Rank 0 gives 99%
  // whatever its share of 0.5 says. Forcing shows the share even for rank 7, with 0.073 cut to 7%.
  const struct {
    int rank;
    float share;
    bool isForced;
    const char* text;
  } cases[] = {{999, 0.2f, false, "999"},
               {1000, 0.25f, false, "Top\n25%"},
               {0, 0.5f, false, "Top\n99%"},
               {7, 0.073f, true, "Top\n7%"}};
  for (const auto& one : cases)
    EXPECT_EQ(Row::RankText({.Rank = one.rank, .RankPercentage = one.share}, one.isForced), one.text);

  // One row is filled twice, as a row that is used again would be, so nothing of the first player
  // may remain after the second.
  SceneObject& object = Instantiate(*LoadResource<Template>("templates/rankings/BoardRow"));
  Row& row = *object.Get<Row>();
  row.SetLeaderboardItemViewModel(
      {.Rank = 1, .Username = "Amy", .AvatarId = "avatar_3", .Level = 40, .Star = 90, .CountryCode = "us"},
      false, false);
  EXPECT_EQ(row._rankBackgroundVisualState->stateName(), "Gold");
  row.SetLeaderboardItemViewModel(
      {.Rank = 8, .Username = "<b>Leo", .AvatarId = "nobody", .Level = 2, .Star = 4, .IsSelf = true}, false,
      false);
  app.run(0.5);  // all of it is the second player, also what comes late
  // The name appears as it was typed, and its tag isn't taken as formatting.
  EXPECT_EQ(row._txtUsername->text(), "<b>Leo");
  EXPECT_EQ(row._txtMetric->Text(), "4");
  EXPECT_EQ(row._txtRank->Text(), "8");
  // An unknown avatar falls back to the first picture.
  EXPECT_EQ(row._imgAvatar->sprite, LoadResource<Sprite>("avatar/avatar_1"));
  // The second player has no country, so the flag of the first has to be hidden.
  EXPECT_FALSE(row._imgFlag->object().IsActive());
  EXPECT_FALSE(row._rankState[0]->IsActive());
  // The player's own row gets its own background, where the first one had that of its rank.
  EXPECT_EQ(row._rankBackgroundVisualState->stateName(), "Selt");
}

}  // namespace
