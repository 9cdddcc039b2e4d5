/*
 * Checks how stars and crowns are earned over three loops of a song and how the bar, its flags,
 * the row and the flying pictures show them. Setup turns a song's markers into tile numbers;
 * touches with a running global index then raise the current star, and the bar follows over the
 * next frames. Many tests skip the touches and call UpdateStar directly. The clip has to be set on
 * the row before OnGameSetUp, which works from both.
 */
#include "base/bus/message_bus.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/abtest/abtest_controller.h"
#include "presentation/hud/reach_point_effect.h"
#include "presentation/hud/star_crown_bar.h"
#include "presentation/played_stage.h"
#include "presentation/presentation_questions.h"
#include "session/global_service.h"
#include "session/run_news.h"

namespace {

// Each note is a new object. Markers get the events 2, 4, 6 in the order given, so {50, 120, 199}
// puts 4 on note 120. A marker must be smaller than count.
Cantrel::NoteList Notes(int count, const std::vector<int>& markers = {}) {
  Cantrel::NoteList notes;
  for (int i = 0; i < count; ++i) notes.push_back(std::make_shared<Cantrel::NoteData>());
  for (size_t i = 0; i < markers.size(); ++i) notes[size_t(markers[i])]->noteEvent = 2 * int(i + 1);
  return notes;
}

// The fill is a scaled picture: 0 is empty and each of the six points adds a sixth.
float Fill(const PlayedStage& play) {
  return play.Part("StarCrownBar/Fill").LocalScale().x;
}

// A stage that stands still, with one tile playing the part of all notes. The song given to the
// star manager is also the source of the tile's note data, so both work on the same note objects.
struct StarPlay : PlayedStage {
  explicit StarPlay(Cantrel::NoteList notes, void (*prepare)() = KnowsTheGame)
      : PlayedStage(prepare), song(std::move(notes)) {
    AddTaps(1, 5, 1);
    Start();
    app.step();
    field->isPlaying = false;  // the tile stays
    row->UpdateSongTrackClip("0;30;60");
    stars().OnGameSetUp(song, *row, 100);
  }
  // The note of that number, counted over all loops.
  void Touch(int index) {
    // In a song of 200 notes, index 250 is note 50 again with 250 as its global index, which is
    // how a later loop is told from the first.
    TileBase& tile = Tile(0);
    tile.noteData = song[size_t(index) % song.size()];
    tile.globalIndex = index;
    field->OnTileHit_PointerDown(tile, {});
  }
  int Lit() const {
    int lit = 0;
    for (int point = 1; point <= 6; ++point) {
      // Pictures are compared by reference. The first three points light up as stars and the last
      // three as crowns, so a point with the wrong kind does not count.
      const Ref<Sprite> shown = Part("Point" + std::to_string(point)).Get<SpriteRenderer>()->sprite;
      lit += shown == LoadResource<Sprite>(point <= 3 ? "progress/star" : "progress/crown");
    }
    return lit;
  }
  Cantrel::NoteList song;
};

}  // namespace

TEST(Stars, AreEarnedAtMarkedNotes) {
  PlayedStage play;
  StarCrownManager& stars = play.stars();
  play.row->UpdateSongTrackClip("0;30;60");
  stars.OnGameSetUp(Notes(200, {50, 120, 199}), *play.row, 100);
  // With 200 notes the fourth point is the first marker one loop on, 200 + 50. The last two are
  // the final notes of the second and third loop, 399 and 599.
  EXPECT_EQ(stars.pointToNextStar, (std::array{0, 50, 120, 199, 250, 399, 599}));

  // Charts without sections, and those whose first marker is the very first note, get their stars by shares.
  play.row->UpdateSongTrackClip("0;0;0");
  stars.OnGameSetUp(Notes(100), *play.row, 100);
  // Shares of 100 notes: 30, 60 and the last note, 99, then 130, 199 and 299 by the same rule as
  // above. The clip is filled in as well.
  EXPECT_EQ(stars.pointToNextStar, (std::array{0, 30, 60, 99, 130, 199, 299}));
  EXPECT_FLOAT_EQ(play.row->SongTrackClip().at(2), 60);
  const Cantrel::NoteList notes = Notes(100, {0, 40, 80});
  stars.OnGameSetUp(notes, *play.row, 100);
  EXPECT_EQ(stars.pointToNextStar[1], 30);
  // The unused markers are wiped from the notes themselves, so they cannot give a star on top of
  // the shares.
  EXPECT_EQ(notes[40]->noteEvent, -1);
}

TEST(Stars, ComeInTheFirstLoopAndCrownsInTheNextTwo) {
  StarPlay play(Notes(200, {50, 120, 199}));
  std::vector<std::string> quests;
  runNews().countQuest = [&](std::string_view quest, float) { quests.emplace_back(quest); };
  std::vector<std::pair<int, int>> earned;  // at which tile which star
  // Declared outside the loop because the listener captures it by reference to note the tile being
  // touched.
  int now = 0;
  StarCrownManager::onStarChange().Add([&](int star, bool) { earned.emplace_back(now, star); });
  for (now = 0; now < 600; ++now) play.Touch(now);
  EXPECT_EQ(earned,
            (std::vector<std::pair<int, int>>{{50, 1}, {120, 2}, {199, 3}, {250, 4}, {399, 5}, {599, 6}}));
  EXPECT_EQ(std::ranges::count(quests, "CollectStar"), 3);
  EXPECT_EQ(std::ranges::count(quests, "CollectCrown"), 3);
  EXPECT_EQ(std::ranges::count(quests, "ReachAny3Crowns"), 1);
}

TEST(Stars, AMarkerCountsOnceAndIsNeverLost) {
  StarPlay play(Notes(200, {40, 44, 50}));
  play.Touch(40);
  // The marker four notes after the first gives no star, while the one at 50 gives the second.
  play.Touch(44);
  EXPECT_EQ(play.stars().currentStar, 1);
  play.Touch(50);
  EXPECT_EQ(play.stars().currentStar, 2);
  // Taken off the field, it counts with the next touch of any tile.
  TileBase& tile = play.Tile(0);
  tile.noteData = play.song[40];
  // Note 40 in the second loop, 200 + 40. Its removal adds the third star only once tile 241 is
  // touched, though 241 has no marker.
  tile.globalIndex = 240;
  play.field->OnRemoveTileForSync(tile);
  play.Touch(241);
  EXPECT_EQ(play.stars().currentStar, 3);
}

// Nobody touches a red tile, so one that carries a star gives it as it leaves.
TEST(Stars, ARedTileIsNoObstacle) {
  PlayedStage play;
  play.AddTaps(10, 1, 0.3f);
  play.Add(4.2f, 1, Cantrel::NoteDataType::Red_Tile_Single).noteEvent = 2;
  play.AddTaps(10, 4.6f, 0.3f);
  play.Start();
  while (play.field->elapsedTime() < 7) {
    // A copy, since a hit may change the field's own list while it is being walked. The references
    // keep the tiles alive meanwhile.
    const std::vector<Ref<TileBase>> tiles = play.field->activeTiles;
    for (const Ref<TileBase>& tile : tiles) {
      if (!tile->isHit && !tile->IsRed() && play.Above(*tile) <= 0) tile->Hit({});
    }
    play.app.step();
  }
  EXPECT_FALSE(play.field->isEnded);
  EXPECT_EQ(play.stars().currentStar, 1);
}

// From three stars on the way to each crown is the same as for who has played all the way.
TEST(Stars, AStartAtACheckpointLeadsToTheCrowns) {
  StarPlay play(Notes(200, {50, 120, 199}));
  play.stars().UpdateStar(3, false);
  // Touches begin with the second loop, so the crowns at 250, 399 and 599 must be reached without
  // the first loop ever having been played.
  for (int tile = 200; tile < 600; ++tile) play.Touch(tile);
  EXPECT_EQ(play.stars().currentStar, 6);
}

TEST(StarBar, FillsToEachPointAndLightsIt) {
  StarPlay play(Notes(100, {10, 30, 60}));
  EXPECT_EQ(Fill(play), 0);
  for (int tile = 1; tile <= 4; ++tile) play.Touch(tile);
  play.app.run(0.2);
  // The first point lies at a sixth of the bar and needs 10 tiles. Four of them fill 4/10 of that
  // sixth, which is 4/60.
  EXPECT_FLOAT_EQ(Fill(play), 4 / 60.0f);
  for (int tile = 5; tile <= 10; ++tile) play.Touch(tile);
  play.app.run(1);
  EXPECT_EQ(play.Lit(), 1);
  // Two stars at once light both.
  play.stars().UpdateStar(2, false);
  play.stars().UpdateStar(3, false);
  play.app.run(1);
  EXPECT_EQ(play.Lit(), 3);
  // A jump from 3 to 6 has to light the points in between as well.
  play.stars().UpdateStar(6, false);
  play.app.run(1);
  EXPECT_EQ(play.Lit(), 6);
}

TEST(StarBar, SweepsToTheCrownsThatARunGoesOnFrom) {
  StarPlay play(Notes(100, {10, 30, 60}));
  auto& bar = play.The<StarCrownBar>();
  // No star is reported here: the sweep itself raises the current star as it passes the points, up
  // to 5 at 5/6 of the bar.
  bar.UpdateProgress(0, bar.GetPercentByStar(5), 1);
  play.app.run(2);
  EXPECT_EQ(play.stars().currentStar, 5);
  EXPECT_EQ(play.Lit(), 5);
  EXPECT_FLOAT_EQ(Fill(play), 5 / 6.0f);
}

TEST(StarBar, FlagsStandWhereASongCanBeStartedAgain) {
  StarPlay play(Notes(100, {10, 30, 60}));
  auto& bar = play.The<StarCrownBar>();
  // With five points reached the second flag is lit, at the fifth point, and the first one is
  // hidden.
  bar.CheckAndInitCheckpoints(5, false);
  const SceneObject& flags = play.Part("Checkpoints");
  const auto isLit = [&](const char* flag) { return flags.Find(flag)->Find("Flag/Lit")->IsActive(); };
  EXPECT_TRUE(flags.IsActive());
  EXPECT_FALSE(flags.Find("Flag1")->IsActive());
  EXPECT_TRUE(isLit("Flag2"));
  EXPECT_FALSE(isLit("Flag3"));
  EXPECT_FLOAT_EQ(flags.Find("Flag2")->Position().x, play.Part("Point5").Position().x);
  play.app.step(2);

  // Who is new to them is shown them, and may cut that short.
  MessageBus::Instance()->Initialize();
  // With this set, the next call hides the flags and moves the bar down first. The message sent
  // later ends that and must leave the bar at home and the flags at full size.
  GlobalService::Instance()->isSkipCheckPointOnboarding = true;
  const float home = bar.object().LocalPosition().y;
  bar.CheckAndInitCheckpoints(3, false);
  EXPECT_FALSE(flags.IsActive());
  play.app.run(2);
  EXPECT_LT(bar.object().LocalPosition().y, home - 5);
  MessageBus::Announce(Message(MessageBusType::SkipCheckPointOnboardingDone, true));
  play.app.step(2);
  EXPECT_TRUE(flags.IsActive());
  EXPECT_FLOAT_EQ(bar.object().LocalPosition().y, home);
  EXPECT_FLOAT_EQ(flags.Find("Flag1/Flag")->LocalScale().x, 1);
}

TEST(StarBar, ALossMarksWhatIsMissing) {
  StarPlay play(Notes(100, {10, 30, 60}));
  play.stars().UpdateStar(2, false);
  play.field->OnLoseGame();
  // Two stars are held, so points 3 to 6 are marked, and continuing takes the marks away.
  for (int point = 1; point <= 6; ++point)
    EXPECT_EQ(play.Part("Missing" + std::to_string(point)).IsActive(), point > 2) << point;
  play.field->Continue();
  EXPECT_FALSE(play.Part("Missing3").IsActive());
}

TEST(StarBar, IsShorterForWhoIsStillLearning) {
  // The player function runs while the stage is being built, so each measurement needs a stage of
  // its own. ShowBar alone leaves the tutorial undone, which hides the crowns and makes the bar 3
  // units shorter.
  const auto measure = [](void (*player)(), bool hasCrowns) {
    StarPlay play(Notes(100, {10, 30, 60}), player);
    EXPECT_EQ(play.Part("Point4").IsActive(), hasCrowns);
    return play.Part("bar_0").Get<SpriteRenderer>()->size.x;
  };
  const float whole = measure(PlayedStage::KnowsTheGame, true);
  EXPECT_NEAR(whole - measure(PlayedStage::ShowBar, false), 3, 1e-4);
}

TEST(Stars, AllThatAreHeldAppearInARow) {
  StarPlay play(Notes(100, {10, 30, 60}));
  MessageBus::Instance()->Initialize();
  const SceneObject& row = play.Part("ReachRow");
  const auto shown = [&] { return std::ranges::count_if(row.children(), &SceneObject::IsActive); };
  play.stars().UpdateStar(2, false);
  // Five means three stars and two crowns, and the row then shows just the crowns, one after the
  // other, at -1 and 1 around its middle.
  play.stars().UpdateStar(5, false);  // takes the place of the one before
  play.app.run(0.1);
  EXPECT_EQ(shown(), 1);
  play.app.run(0.3);
  EXPECT_EQ(shown(), 2);
  EXPECT_FLOAT_EQ(row.Find("Crown1")->LocalPosition().x, -1);
  EXPECT_FLOAT_EQ(row.Find("Crown2")->LocalPosition().x, 1);
  // The same count again is no news.
  row.Find("Crown1")->SetActive(false);
  play.stars().UpdateStar(5, false);
  play.app.run(0.5);
  EXPECT_EQ(shown(), 1);
}

TEST(Stars, FlyToTheBarInAnExperiment) {
  // Has to run during construction, so that the experiment is known before the bar is set up. It
  // captures nothing and can therefore be passed as a plain function pointer.
  const auto prepare = [] {
    PlayedStage::KnowsTheGame();
    auto test = std::make_shared<AbTestModel>();
    test->abName = "AB_ANIM_STAR_CROWN_3D";
    AbtestController::Instance()->listAllAbtestModel = {test};
  };
  StarPlay play(Notes(100, {10, 30, 60}), prepare);
  const SceneObject &star = play.Part("FlyingStar/Star"), &crown = play.Part("FlyingStar/Crown");
  play.stars().UpdateStar(3, true);
  play.app.run(1);
  EXPECT_TRUE(star.IsActive());
  // Points are lit on arrival, not when the star is earned. A new flight ends the one before at
  // once, and the crown's landing lights all four.
  EXPECT_EQ(play.Lit(), 0);
  play.stars().UpdateStar(4, true);
  EXPECT_FALSE(star.IsActive());
  play.app.run(2.7);
  EXPECT_TRUE(crown.IsActive());
  EXPECT_NEAR(crown.Position().y, play.Part("Point4").Position().y, 1);
  play.app.run(0.3);
  EXPECT_FALSE(crown.IsActive());
  EXPECT_EQ(play.Lit(), 4);
  // A loss ends the flight, and the point is lit all the same.
  play.stars().UpdateStar(5, true);
  play.app.run(0.5);
  play.field->OnLoseGame();
  EXPECT_FALSE(crown.IsActive());
  EXPECT_EQ(play.Lit(), 5);
}
