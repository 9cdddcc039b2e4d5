// What a run leaves behind.

#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"
#include "session/counter.h"
#include "session/run_result.h"

namespace {

// Starts the chosen song under autoplay and lets it run for 8 seconds, so a test's body begins in
// the middle of a run that already has a score. The listener is a member and so exists before the
// constructor's body subscribes it.
struct BookedRun : PlayedRun {
  struct Listener : Component {
    std::vector<std::shared_ptr<const RunResult>> heard;
    void OnBooked(Message& message) { heard.push_back(message.data.Or(std::shared_ptr<const RunResult>())); }
  };
  Ref<Listener> listener = SceneObject::Make("Listener").Add<Listener>();

  BookedRun() {
    // The listener is made before the play scene is loaded and is read after the result screen has
    // opened, so it has to survive the scene changes between.
    KeepAcrossScenes(listener->object());
    MessageBus::Subscribe(MessageBusType::RunBooked, listener.Get(), &Listener::OnBooked);
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Choose(Song(0));
    // ASSERT macros can't be used in a constructor; the exception fails the test instead of
    // letting it go on without a field.
    if (!Start()) throw std::runtime_error("the run doesn't start");
    GamePlayCore::Instance()->SetAutoplay(true);
    app.run(8);
  }
  PlayerSongModel Record() const { return *PlayerDataService::Instance()->GetSongData(Song(0).get()); }
};

}  // namespace

TEST(RunBooking, NeedsNoResultScreenAndHappensOnce) {
  BookedRun run;
  const int score = counter().score;
  ASSERT_GT(score, 0);
  run.Scene()->EndGame("user_failed");
  // A second ending right after the first must neither book again nor replace the first one's
  // reason.
  run.Scene()->EndGame("user_quit");
  ASSERT_EQ(run.listener->heard.size(), 1u);  // before any screen could open
  const RunResult& told = *run.listener->heard[0];
  // Compares addresses: the listener and LastRun() share one result, not two equal ones.
  EXPECT_EQ(LastRun().get(), &told);
  EXPECT_EQ(told.song, run.Song(0));
  EXPECT_EQ(told.end, RunEnding::Lost);
  EXPECT_EQ(told.score, score);
  EXPECT_TRUE(told.isNewBest);
  EXPECT_EQ(run.Record().score, score);
  EXPECT_EQ(run.Record().playedCount, 1);

  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  run.app.run(0.5);
  EXPECT_EQ(run.Record().playedCount, 1);
  EXPECT_EQ(run.listener->heard.size(), 1u);
  // Who asks for the field now neither gets one nor loses the score.
  EXPECT_FALSE(GamePlayCore::Instance());
  EXPECT_EQ(counter().score, score);
}

TEST(RunBooking, OutlivesAKillWithWhatWasCollected) {
  BookedRun run;
  counter().coin_collected = 12;
  counter().boxEventInGame = 2;
  run.Scene()->EndGame("user_failed");
  run.app.step();
  run.app.kill();
  EXPECT_EQ(PlayerDataService::Instance()->GetCoin(), 12);
  EXPECT_EQ(Profile().boxes, 2);
}

TEST(RunBooking, EndsTheLessonWithTheFirstRun) {
  PlayedRun run;
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  EXPECT_FALSE(PlayerDataService::Instance()->isTutorialDone());
  run.Scene()->EndGame("end_tutorial");
  run.app.step();
  run.app.kill();  // before its result is seen
  FireBaseConfigManager::Instance()->InitDefaultData();
  EXPECT_TRUE(PlayerDataService::Instance()->isTutorialDone());
}

TEST(RunBooking, LeavesOutARunThatIsStartedAnew) {
  BookedRun run;
  run.Scene()->HandleRestartGame();
  // Start() must not find the old scene, so wait until it is gone.
  ASSERT_TRUE(run.app.runUntil([] { return !PlayedRun::Scene(); }));
  ASSERT_TRUE(run.Start());
  EXPECT_EQ(counter().score, 0);
  EXPECT_TRUE(run.listener->heard.empty());
  EXPECT_EQ(LastRun()->end, RunEnding::Restarted);
  EXPECT_EQ(run.Record().playedCount, 0);
  // Zero and a negative number both pass as the score of a song that has none yet.
  EXPECT_LE(run.Record().score, 0);
}
