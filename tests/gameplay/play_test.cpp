/*
 * Plays short songs with simulated fingers or by autoplay and checks how presses are judged, what
 * ends or pauses a run, and what it pays. A press is only queued by the fixture; it is judged when
 * the app makes its next step, so presses before one step fall into the same frame. Results are
 * read from the field, from its events and from the counter that the whole session shares. The
 * last tests leave the fingers aside and look at the end of a song and at rounds that follow each
 * other.
 */
#include "gameplay/played_field.h"
#include "gameplay/scoring/increase_score_in_game.h"
#include "gameplay/scoring/note_hit_precision_logic.h"
#include "gameplay/tiles/start/tile_start.h"
#include "playerdata/player_data_service.h"
#include "playerdata/profile_neighbours.h"
#include "session/counter.h"
#include "session/global_service.h"

// What the player's fingers do on the field.

TEST(Play, EachTapIsJudgedByItsDistance) {
  // Each pair of values encloses a limit: PERFECT ends between 1.43 and 1.45 from the line, GREAT
  // between 2.39 and 2.41, GOOD between 3.59 and 3.61. What is further away is BAD.
  const struct {
    float above;
    HitPrecision grade;
  } touches[] = {{1.43f, HitPrecision::PERFECT}, {-1.43f, HitPrecision::PERFECT},
                 {1.45f, HitPrecision::GREAT},   {2.39f, HitPrecision::GREAT},
                 {2.41f, HitPrecision::GOOD},    {3.59f, HitPrecision::GOOD},
                 {3.61f, HitPrecision::BAD}};
  PlayedField play;
  play.AddTaps(1, 5, 1);
  play.Start();
  play.app.step();
  TileBase& tile = play.Tile(0);
  for (const auto& touch : touches) {
    const Vec3 place = tile.object().Position();
    const float line = play.field->perfectLine->Position().y;
    // A tile's position is its lower edge, so half its height is taken off to put its middle at
    // the wanted distance. Judge is asked without a press, which lets one tile serve for every
    // row.
    tile.object().SetPosition({place.x, line - tile.tileSizeY / 2 + touch.above, place.z});
    EXPECT_EQ(play.field->Judge(tile), touch.grade) << touch.above;
  }
}

// The picture is up to a frame old when a finger comes down.
TEST(Play, APressCountsAtItsOwnMoment) {
  // Tiles fall 19.2 units a second, so 5 ms are 0.096 units.
  constexpr float kFurther = 0.1f;  // the way of 5 ms
  // The tile starts 0.1 above a limit of PERFECT. At once, that is too far at the upper limit and
  // still inside at the lower one. After 8 ms it has fallen 0.15, which brings it inside the upper
  // limit and out of the lower one, so the grades change places.
  const struct {
    double after;  // the frame, in seconds
    HitPrecision early, late;
  } presses[] = {{0, HitPrecision::GREAT, HitPrecision::PERFECT},
                 {0.008, HitPrecision::PERFECT, HitPrecision::GREAT},
                 {0.016, HitPrecision::PERFECT, HitPrecision::GREAT}};
  for (const auto& press : presses) {
    for (const bool isEarly : {true, false}) {
      SCOPED_TRACE(testing::Message() << press.after << (isEarly ? " early" : " late"));
      PlayedField play;
      play.AddTaps(1, 3, 1);
      play.Start();
      TileBase& tile = play.RunUntil(0.5f);
      const float edge = (isEarly ? 1 : -1) * play.field->getDistantPerfect() + kFurther;
      const Vec3 place = tile.object().Position();
      // Takes off where the tile stands now, as RunUntil stops at some place within a frame's way
      // of the one asked for.
      tile.object().SetPosition({place.x, place.y + edge - play.Above(tile), place.z});
      HitPrecision grade = HitPrecision::NONE;
      NoteHitPrecisionLogic::OnTileHit_PointerDown().Add([&](const OnTileHit_PointerDownArgs& touch) {
        grade = touch.Hit;
        EXPECT_EQ(touch.IsTooEarly, isEarly);
      });
      // Lets time go by without a new frame, so the finger meets the old picture at a later
      // moment.
      play.app.hitch(press.after);
      play.Press(1, tile);
      play.app.step();
      EXPECT_EQ(grade, isEarly ? press.early : press.late);
    }
  }
}

TEST(Play, ASongOfTapsPaysForEach) {
  PlayedField play;
  play.AddTaps(40, 1, 0.25f);
  std::vector<std::string> news;
  NoteHitPrecisionLogic::OnTileHit_PointerDown().Add([&](const OnTileHit_PointerDownArgs& touch) {
    news.push_back("judged " + std::to_string(touch.Tile->globalIndex));
    EXPECT_EQ(touch.Hit, HitPrecision::PERFECT);
  });
  play.field->OnTileHit_PointerDown.Add(
      [&](TileBase& tile, Vec3) { news.push_back("hit " + std::to_string(tile.globalIndex)); });
  play.field->OnTileHit_Completed.Add(
      [&](TileBase& tile) { news.push_back("completed " + std::to_string(tile.globalIndex)); });
  play.field->SetAutoplay(true);
  play.Start();
  while (!play.field->isEndLastTile) play.app.step();
  // Each of the 40 tiles is judged, hit and completed once: 3 * 40 = 120.
  ASSERT_EQ(news.size(), 120u);
  std::sort(news.begin(), news.begin() + 2);  // judged by one of the listeners, whichever came first
  // A tile may be completed only after it was hit and judged, whatever the order of those two.
  EXPECT_EQ(news[2], "completed 0");
  EXPECT_EQ(counter().perfect, 40);
  // A perfect tap pays 5 points: 40 * 5 = 200. The streak stands one below the number of perfect
  // taps.
  EXPECT_EQ(counter().score, 200);
  EXPECT_EQ(counter().current_perfect_streak, 39);
}

// No gap between two lanes swallows a press that was meant for a tile.
TEST(Play, ATileTakesItsWholeLaneOnAnyScreen) {
  for (const Vec2 screen : {Vec2{720, 1280}, Vec2{1536, 2048}, Vec2{1080, 2400}}) {
    // Just inside either edge of the lane, which ends half a width from its middle.
    for (const float side : {-0.49f, 0.49f}) {
      PlayedField play({.screen = screen});
      play.Add(1, 1);
      play.Start();
      const TileBase& tile = play.RunUntil(1);
      const Vec3 middle = tile.object().Position() + Vec3(0, tile.tileSizeY / 2);
      play.Press(1, middle + Vec3(side * play.field->tileSizeX, 0));
      play.app.step();
      EXPECT_TRUE(tile.isHit) << screen.x << " " << side;
      EXPECT_FALSE(play.field->isEnded);
    }
  }
}

TEST(Play, AMistakeEndsTheRun) {
  // The three taps lie on lanes 0, 1 and 2, so lane 3 is empty throughout. A press there ends the
  // run only when it is level with a tile.
  const struct {
    const char* what;
    std::function<void(PlayedField&)> act;
    const char* reason;  // none: the run goes on
  } cases[] = {
      {"untouched", [](PlayedField& play) { play.app.run(1); }, "tile_go_out_of_screen"},
      {"beside it",
       [](PlayedField& play) {
         const TileBase& tile = play.RunUntil(2);
         play.Press(1, {play.field->LaneCentre(3), tile.Bottom() + 1});
         play.app.step();
       },
       "wrong_note"},
      {"where no tile is",
       [](PlayedField& play) {
         const TileBase& tile = play.RunUntil(2);
         // One press is above the tile and one below it, so neither is level with it and neither
         // counts as a wrong note.
         play.Press(1, {play.field->LaneCentre(3), tile.GetYTop() + 3});
         play.Press(2, {play.field->LaneCentre(3), tile.Bottom() - 1});
         play.app.step();
       },
       nullptr},
      {"above one that is still to be played",
       [](PlayedField& play) {
         play.RunUntil(1);
         // The upper tile can't be taken before the lower one: the press is passed over, without a
         // hit and without a loss. In the right order both count.
         play.Tap(play.Tile(1));
         EXPECT_FALSE(play.Tile(1).isHit);
         play.Tap(play.Tile(0));
         play.Tap(play.Tile(1));
         EXPECT_TRUE(play.Tile(0).isHit && play.Tile(1).isHit);
       },
       nullptr},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.what);
    PlayedField play;
    play.AddTaps(3, 1, 0.6f);
    play.Start();
    play.app.run(2.1);
    each.act(play);
    EXPECT_EQ(play.field->isEnded, each.reason != nullptr);
    EXPECT_EQ(play.field->reasonGameLose, each.reason ? each.reason : "");
  }
}

TEST(Play, TwoFingersPlayAPairInOneFrame) {
  PlayedField play;
  play.Add(1, 0, Cantrel::NoteDataType::Dual_Single);
  play.Add(1, 2, Cantrel::NoteDataType::Dual_Single);
  play.Add(2, 1);
  play.Start();
  play.RunUntil(1);
  ASSERT_EQ(play.Tile(0).dual_tile, &play.Tile(1));
  // The second of the pair is pressed first, and no frame lies between the presses, so neither
  // their order nor the lack of a pause may cost a hit.
  play.Press(1, play.Tile(1));
  play.Press(2, play.Tile(0));
  play.app.step();
  EXPECT_EQ(counter().tile_hit, 2);
  EXPECT_EQ(counter().perfect, 2);
  EXPECT_FALSE(play.field->isEnded);
}

// The song hadn't begun when the run was lost.
TEST(Play, GoesOnWithTheTouchedTileAndItsSong) {
  PlayedField play;
  play.AddTaps(5, 3, 0.5f);
  play.Start();
  play.app.run(2);
  play.Press(1, {play.field->LaneCentre(2), play.Tile(0).Bottom() + 1});
  play.app.step();
  ASSERT_TRUE(play.field->isEnded);
  // Tap uses finger 1 again, so it has to be lifted first.
  FingerUp(1);
  play.field->Continue();
  play.app.run(1);
  // Time alone doesn't start the run again; it waits for the touch on the tile.
  EXPECT_FALSE(play.field->isPlaying);
  play.Tap(play.Tile(0));
  EXPECT_TRUE(play.field->isPlaying && play.Tile(0).isHit);
  const TileBase& next = play.RunUntil(0);
  EXPECT_NEAR(play.song->Position(), next.noteData->timeAppearScaleApplied + 0.03, 0.02);
  EXPECT_TRUE(play.song->IsSounding());
  EXPECT_EQ(play.song->volume, 1);
}

TEST(Play, AHiddenWindowPausesUntilTheNextTouch) {
  // Hidden well before the first note at 3 s, around it, and late in a song whose last note is at
  // 4.2 s.
  for (const double hiddenAt : {0.5, 2.8, 5.0}) {
    SCOPED_TRACE(hiddenAt);
    PlayedField play;
    play.AddTaps(4, 3, 0.4f);
    play.field->SetAutoplay(true);
    play.Start();
    play.app.run(hiddenAt);
    SetPaused(true);
    // The 20 seconds would carry every tile past the line if they counted for the run.
    play.app.hitch(20);
    SetPaused(false);
    play.app.run(1);
    const bool isOver = play.field->isEndLastTile;
    EXPECT_EQ(play.field->isPlaying, isOver);
    if (!isOver) {
      // This touch only wakes the run: it is on a bare spot of lane 3 near the lower edge and must
      // not be judged as a mistake. After the last tile no touch is needed.
      play.Press(1, {play.field->LaneCentre(3), play.field->bottom->Position().y + 0.1f});
      play.app.step();
    }
    EXPECT_TRUE(play.field->isPlaying);
    EXPECT_FALSE(play.field->isEnded);
    while (!play.field->isEndLastTile) play.app.step();
    EXPECT_EQ(counter().perfect, 4);
  }
}

TEST(Play, PointsGrowInAFeverAndWithAMultiplier) {
  PlayedField play;
  AskedByProfile().totalMultiplier.Anew() = [] { return 3; };
  IncreaseScoreInGame& score = *play.field->object().Get<IncreaseScoreInGame>();
  score.InCreaseScore(HitPrecision::GREAT);
  // A GREAT is worth 3 points here, times the multiplier of 3.
  EXPECT_EQ(counter().score, 9);
  MessageBus::Announce(Message(MessageBusType::FeverModeColor, Colour{1, 0.5f, 0}));
  play.app.step(2);
  score.InCreaseScore(HitPrecision::GREAT);
  // The fever doubles the 9 points to 18: 9 + 18 = 27.
  EXPECT_EQ(counter().score, 27);
  // An empty colour ends the fever. The two steps give the message time to arrive before the score
  // is used again.
  MessageBus::Announce(Message(MessageBusType::FeverModeColor, Colour()));
  play.app.step(2);
  AskedByProfile().totalMultiplier.Anew() = [] { return 1; };
  // A start from a checkpoint sets the score to the given points and doesn't add them to the 27.
  TileStart::onStartInCheckPoint()(3, 1200);
  EXPECT_EQ(counter().score, 1200);
  // Counts from 100 to 200 within half a second, so it is near 150 at half that time, and it stops
  // at 200 however long it goes on.
  score.UpdateScore(100, 200, 0.5f);
  play.app.run(0.25);
  EXPECT_NEAR(counter().score, 150, 5);
  play.app.run(0.5);
  EXPECT_EQ(counter().score, 200);
}

// A line that moves takes the tiles with it that can't be seen yet.
TEST(Play, TilesOnTheFieldCanBeMovedAndTaken) {
  PlayedField play;
  play.AddTaps(6, 1, 0.5f);
  play.Start();
  play.app.step();
  int moved = 0, removed = 0;
  play.field->OnChangePosTileForSync.Add([&](TileBase&) { ++moved; });
  play.field->OnRemoveTileForSync.Add([&](TileBase&) { ++removed; });
  TileBase& third = play.Tile(2);
  const float height = third.Bottom();
  play.field->OnChangePosForSync(third, 1.5f);
  EXPECT_NEAR(third.Bottom(), height + 1.5f, 0.001f);
  play.field->SetNewLaneForTile(third, &play.Tile(1));
  // Tile 1 lies on an odd lane, so the third has to get an even one.
  EXPECT_NE(third.lane % 2, play.Tile(1).lane % 2);
  EXPECT_FLOAT_EQ(third.object().Position().x, play.field->LaneCentre(third.lane));
  play.field->RemoveTileForSync(play.Tile(1));
  EXPECT_EQ(&play.Tile(1), &third);
  // The shift in height and the change of lane are told as two moves; the removal is told
  // separately.
  EXPECT_EQ(moved, 2);
  EXPECT_EQ(removed, 1);
}

TEST(Play, AThemeOnTrialFadesOut) {
  PlayedField play;
  play.AddTaps(30, 1, 0.5f);
  play.field->SetAutoplay(true);
  play.Start();
  play.app.run(4);
  play.field->FadeOutMusicAndForcePause();
  play.app.run(5);
  // The run already stands while the music is still fading: a quarter of the volume is left after
  // 5 s, and none after 11.
  EXPECT_NEAR(play.song->volume, 0.25f, 0.02f);
  EXPECT_FALSE(play.field->isPlaying);
  play.app.run(6);
  EXPECT_EQ(play.song->volume, 0);
}

TEST(Play, ANewPlayersSongEndsAfterOneRound) {
  for (const bool isTutorialDone : {false, true}) {
    PlayedField play;
    struct Listener : Component {
      std::string ending;
      void OnOver(Message& message) { ending = message.data.Or(std::string()); }
    };
    Listener& listener = SceneObject::Make("Listener").Add<Listener>();
    MessageBus::Subscribe(MessageBusType::EndGame, &listener, &Listener::OnOver);
    int offers = 0;
    // Declining the offer is what ends the song of a player who has finished the tutorial. A new
    // player isn't asked at all, so the count of offers is 0 or 1, like the flag.
    const auto decline = [&](const EndlessAnswers& answers) {
      ++offers;
      answers.no();
    };
    if (isTutorialDone) play.OfferEndless(decline);
    play.AddTaps(3, 1, 1);
    play.songLength = 4;
    play.field->SetAutoplay(true);
    play.Start();
    play.app.run(12);
    EXPECT_EQ(listener.ending, isTutorialDone ? "user_quit" : "end_tutorial");
    EXPECT_EQ(offers, isTutorialDone);
    EXPECT_EQ(counter().user_not_play_endless, isTutorialDone);
  }
}

TEST(Counter, TellsHowTheSongEnded) {
  TestApp app;
  // Ten is kept for three stars without a continue, a good or a broken streak. One good gives 2 to
  // 5, a continue or a missing star gives 6 to 9, and a best streak of 30 that has dropped to 20
  // gives 1.
  const struct {
    int star, continued, good, streak, current, least, most;
  } ends[] = {{3, 0, 0, 50, 50, 10, 10},
              {3, 0, 1, 30, 30, 2, 5},
              {3, 1, 0, 50, 50, 6, 9},
              {2, 0, 0, 50, 50, 6, 9},
              {3, 0, 0, 30, 20, 1, 1}};
  for (const auto& end : ends) {
    Counter& count = counter();
    count.Clear();
    count.star = end.star;
    count.continue_count = end.continued;
    count.good = end.good;
    count.perfect_streak = end.streak;
    count.current_perfect_streak = end.current;
    // The comment may differ from one call to the next, so it is asked for ten times and each
    // answer must be in the range.
    for (int i = 0; i < 10; ++i) {
      const int comment = count.GetTextStateWhenFinishSong();
      EXPECT_TRUE(comment >= end.least && comment <= end.most) << comment;
    }
  }
}

// Also for somebody who never finished the lesson.
TEST(Match, PlaysOnFasterEachRound) {
  PlayedField play;
  PlayerDataService::Instance()->SetIsTutorialDone(false);
  // In an online match the rounds follow without an offer of endless play, so nobody answers one
  // here.
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  play.AddTaps(4, 1, 0.5f);
  play.songLength = 4;
  play.field->SetAutoplay(true);
  play.Start();
  float before = 0;
  for (int round = 0; round < 5; ++round) {
    ASSERT_TRUE(play.app.runUntil([&] { return play.field->currentLoop == round; }, 15)) << round;
    // Each round has to be faster than the one before; the first is only compared with 0.
    EXPECT_GT(play.field->CurrentScale(), before);
    before = play.field->CurrentScale();
  }
}
