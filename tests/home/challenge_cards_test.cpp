/*
 * Checks the challenge cards and the store of best scores behind them. The first test writes a
 * stored best, opens the list inside the home, reads its labels and then starts a challenge from a
 * card. The second uses ChallengeBestScore alone, to pin down what counts as a new best.
 */
#include "engine/files/preferences.h"
#include "home/entries/challenge_list_view.h"
#include "home/home_run.h"
#include "playerdata/challenge_best_score.h"

using Orvane::Cantrels::ChallengeBestScore, Orvane::Cantrels::ChallengeItemView_UI,
    Orvane::Cantrels::ChallengeListView;

TEST(ChallengeCards, TellTheBestsAndPlayTheirSong) {
  // The stored best has only "skilled", and it goes in through the callback for HomeRun, ahead of
  // the list that reads it.
  HomeRun run(4, [] { preferences().SetText(ChallengeBestScore::kMine, R"({"skilled": 120})"); });
  SceneObject& list = Instantiate(*LoadResource<Template>("templates/Scene/UGUI/UGUI_Challenge"),
                                  &run.Home().object().GetInChildren<Canvas>()->object());
  // Looks the line up by its path under the list and takes the first label inside it.
  const auto says = [&](const char* line) { return list.Find(line)->GetInChildren<Label>()->Text(); };
  EXPECT_EQ(says("skilled/World"), "World's best: nobody yet");
  EXPECT_EQ(says("skilled/Mine"), "Your best: 120");
  EXPECT_EQ(says("master/Mine"), "Your best: not played yet");  // not "0"

  ChallengeItemView_UI& card = *list.Find("skilled")->Get<ChallengeItemView_UI>();
  card.OpenDailyLeaderBoard();
  // Opening the board from a card leaves that card's key in the list's shared instance.
  EXPECT_EQ(ChallengeListView::Instance()->keyChallenge, "skilled");
  // The click chooses both the play mode and the hard version of the song; after that the run must
  // reach a point where play can start.
  card.OnChallengeButtonClicked();
  EXPECT_EQ(GlobalService::Instance()->playmode, GAME_PLAY_MODE::CHALLENGE_SKILLED);
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->typeSong, "Hard");
  EXPECT_TRUE(run.app.runUntil(PlayedRun::CanStart));
}

TEST(ChallengeCards, KeepABestForEachChallenge) {
  ChallengeBestScore best;
  best.SetScoreByName("beginner", 10);
  // A name that belongs to no challenge is kept as the best of normal play.
  best.SetScoreByName("elsewhere", 30);
  EXPECT_EQ(best.GetBestScoreByType(GAME_PLAY_MODE::NORMAL), 30);
  EXPECT_EQ(best.GetScoreByName("skilled"), 0);
  // Equalling the best of 10 isn't a new best; it takes 11. A challenge with no score reads as 0.
  EXPECT_FALSE(best.IsNewBestScore(GAME_PLAY_MODE::CHALLENGE_BEGINNER, 10));
  EXPECT_TRUE(best.IsNewBestScore(GAME_PLAY_MODE::CHALLENGE_BEGINNER, 11));
}
