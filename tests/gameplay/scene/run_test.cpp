// A run, from the chosen song to the end panel.

#include "analytics/song_starts.h"
#include "engine/net/http.h"
#include "gameplay/scene/played_run.h"
#include "playerdata/player_data_service.h"
#include "presentation/effects/start_note_fx.h"
#include "presentation/loading/loading_scene_vfx_handler.h"
#include "session/counter.h"

TEST(Run, GoesFromTheChosenSongToTheNextOne) {
  PlayedRun run;
  // The whole way is played offline, and the loop at the end expects that not one error was
  // logged.
  SetReachability(Reachability::None);
  const SongRow song = run.Song(0);
  run.Choose(song);
  ASSERT_TRUE(run.Start());
  EXPECT_FALSE(LoadingSceneVFXHandler::IsRunning());
  EXPECT_EQ(run.Scene()->StartTile()->lane, 2);
  GamePlayCore::Instance()->SetAutoplay(true);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }, 200));
  EXPECT_EQ(counter().star, 3);
  run.app.run(3);
  const auto record = PlayerDataService::Instance()->GetSongData(song.get());
  ASSERT_TRUE(record);
  EXPECT_EQ(record->star, 3);
  EXPECT_EQ(record->score, counter().score);

  ASSERT_TRUE(run.app.tap("Next"));
  ASSERT_TRUE(run.Start());
  EXPECT_NE(GlobalService::Instance()->CurrentSongPlay(), song);
  for (const LogLine& line : run.app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}

// "30|off": the fever comes with a streak of 30, and leaves the room as it is.
TEST(Run, AFeverChangesTheRoomOnlyWhereItIsMeantTo) {
  for (const bool hasRoom : {false, true}) {
    PlayedRun run;
    run.Enter("AB_FEVER_MODE5", hasRoom ? "30|on" : "30|off");
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    run.Choose(run.SongWithoutMoods());
    ASSERT_TRUE(run.Start());
    // The colour is announced by hand, so the check needs no streak of a certain length.
    MessageBus::Announce(Message(MessageBusType::FeverModeColor, Colour{1, 0.5f, 0}));
    run.app.run(5);
    const auto isOfFever = [](const SpriteRenderer* picture) {
      return picture->sprite && picture->sprite->name == "fever";
    };
    EXPECT_EQ(std::ranges::any_of(FindAllOfType<SpriteRenderer>(), isOfFever), hasRoom);
  }
}

TEST(Run, BeginsWithWhatWasReachedAndABang) {
  PlayedRun run;
  const SongRow song = run.Song(0);
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // Stores no crowns, two stars and 1000 points before the song is chosen, so that the scene finds
  // them when it opens.
  Profile().UpdateSongDataScore(song->id, 0, 2, 1000, false, song->qrdID);
  run.Choose(song);
  const double chosen = Time().GameTime();
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::Scene(); }));
  SceneObject& scene = run.Scene()->object();

  std::vector<int> counted{0};
  double openAt = 0;
  // Called again and again by runUntil, this also collects: it notes each new figure on show and
  // the first moment at which the run could be started. Unchanged figures are skipped, and the
  // list begins with 0, so a leading 0 isn't counted twice.
  const auto hasCounted = [&] {
    const int shown = std::stoi(scene.FindBelow("Figures")->Get<TextOrv>()->Text());
    if (shown != counted.back()) counted.push_back(shown);
    if (!openAt && run.CanStart()) openAt = Time().GameTime();
    return counted.back() == 1000;
  };
  ASSERT_TRUE(run.app.runUntil(hasCounted));
  EXPECT_LT(openAt - chosen, 2.3);
  // The figure climbs in steps of 34: 0, 34, 68 and so on to 34 * 29 = 986. Another step would
  // give 1020, so the 31st value is the 1000 itself.
  ASSERT_EQ(counted.size(), 31u);
  for (int i = 0; i < 30; ++i) EXPECT_EQ(counted[size_t(i)], 34 * i);
  std::string points;
  for (const SceneObject* point : scene.FindBelow("Result")->Find("Points")->children())
    points += point->Find("On")->IsActive() ? '*' : '-';
  EXPECT_EQ(points, "**----");

  ASSERT_TRUE(run.Start());
  const double tapped = Time().GameTime();
  const ParticleSystem& bang = *scene.FindBelow("BuildUp")->Get<ParticleSystem>();
  // Being alive isn't enough; its own time must also have reached 0, which should be about a
  // second after the tap.
  ASSERT_TRUE(run.app.runUntil([&] { return bang.IsAlive() && bang.Time() >= 0; }));
  EXPECT_NEAR(Time().GameTime() - tapped, 1, 0.05);
  run.app.run(1.2);
  EXPECT_FALSE(bang.IsAlive()) << "nothing outshines the first hit";
  // The field's clock is still short of the first note, so the bang was over before that note was
  // due.
  EXPECT_LT(GamePlayCore::Instance()->elapsedTime(), GamePlayCore::Instance()->noteDatas.front()->timeAppear);
}

// Who chose the wrong song goes back, and nothing has happened.
TEST(Run, CanBeLeftBeforeItsFirstTap) {
  // Leaves at four moments, from shortly after the choice to well after loading, each in a new
  // run.
  for (const double after : {0.3, 1.0, 2.0, 8.0}) {
    SCOPED_TRACE(after);
    PlayedRun run;
    PlayerDataService& player = *PlayerDataService::Instance();
    player.SetIsTutorialDone(true);
    run.Choose(run.Song(0));
    run.app.run(after);
    const auto isHome = [] { return PlayedRun::IsShown("MergeSceneUI_3") && !PlayedRun::Scene(); };
    // One press may come too early to be answered, so Escape is repeated up to ten times, half a
    // second apart.
    for (int tries = 0; tries < 10 && !isHome(); ++tries) {
      KeyDown("Escape");
      run.app.run(0.5);
    }
    EXPECT_TRUE(isHome());
    // Gives anything still loading three seconds to turn up after all, before the checks that no
    // record and no start was left behind.
    run.app.run(3);
    EXPECT_FALSE(LoadingSceneVFXHandler::IsRunning());
    EXPECT_TRUE(Profile().SongData().empty());
    EXPECT_EQ(SongStarts::PlayedInDay(), 0);
  }
}

// Away twice, and the second time the window is hidden from there.
TEST(Run, WaitsWhileAnotherWindowHasTheKeys) {
  PlayedRun run;
  run.Choose(run.SongWithoutMoods());
  ASSERT_TRUE(run.Start());
  const GamePlayCore& field = *GamePlayCore::Instance();
  for (const bool isHidden : {false, true}) {
    // The finger goes down just before the focus is lost and is lifted while away, so neither may
    // count as a touch that resumes the song.
    FingerDown(1, {100, 900});  // in the same frame
    SetFocused(false);
    // Hiding lies inside the loss of focus: hidden after it, shown again before the focus returns.
    if (isHidden) SetPaused(true);
    run.app.run(20);
    FingerUp(1);
    if (isHidden) SetPaused(false);
    SetFocused(true);
    run.app.run(1);
    // Coming back isn't enough to go on. The tap below resumes the field, which the second round
    // needs to start from a playing one.
    EXPECT_TRUE(field.IsPausedByInterupt());
    run.app.tap({100, 900});
    EXPECT_TRUE(field.isPlaying && !field.isEnded);
  }
}

TEST(Run, IsNotLeftByMistakeNorByANewPlayer) {
  for (const bool isNew : {false, true}) {
    PlayedRun run;
    PlayerDataService::Instance()->SetIsTutorialDone(!isNew);
    run.Choose(run.Song(0));
    ASSERT_TRUE(run.app.runUntil(PlayedRun::CanStart));
    EXPECT_EQ(run.Scene()->object().FindBelow("WayBack")->IsActiveInHierarchy(), !isNew);
    // A known player presses Escape during the song, a new one while the start tile still waits.
    // In both cases the play screen stays and the way back is hidden.
    if (!isNew) ASSERT_TRUE(run.Start());
    KeyDown("Escape");
    run.app.run(1);
    EXPECT_TRUE(PlayedRun::IsShown("GamePlay"));
    EXPECT_FALSE(run.Scene()->object().FindBelow("WayBack")->IsActiveInHierarchy());
  }
}
