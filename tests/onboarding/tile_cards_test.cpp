// The cards that explain tiles, before a song and after a miss.

#include "config/remote/game_config_firebase.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "gameplay/tiles/start/tile_start_check_point.h"
#include "onboarding/cards/musicalization_tut.h"
#include "onboarding/cards/tutorial_improv.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"

namespace {

// The body runs after PlayedRun is built, so both settings come on top of what that base prepared.
// The tutorial counts as done unless a test passes false, as the second one does.
struct Learner : PlayedRun {
  explicit Learner(bool isTutorialDone = true) {
    PlayerDataService::Instance()->SetIsTutorialDone(isTutorialDone);
    // The stored number starts at 0, as for a player who has seen no card; the first test compares
    // it again around a repeated ShowTut.
    preferences().SetInt("music_tut", 0);
  }
  static SongRow SongWithSlides() {
    const auto& songs = ConfigManager::Instance()->configSongData()->records;
    return *std::ranges::find_if(songs, [](const SongRow& song) { return song->songName == "Lanterns"; });
  }
  void ChooseWithSlides() {
    Choose(SongWithSlides());
    // A throw ends the whole test, while an ASSERT in a helper would only leave the helper and let
    // the test run on without its tile.
    if (!app.runUntil([] { return Scene() && Scene()->StartTile(); }, 15))
      throw std::runtime_error("there is no start tile");
  }
  static GamePlayCore& Field() { return *GamePlayCore::Instance(); }
  // Touches beside all buttons and tiles.
  void TouchBeside() { app.tap({20, 1000}); }
  // Autoplay hits everything until the lowest tile is of the wanted type. Then it is switched off,
  // so nobody touches that tile and the field ends by itself.
  void MissFirst(Cantrel::NoteDataType type) {
    Field().SetAutoplay(true);
    const auto comes = [type] {
      const TileBase* const next = GamePlayLoseLogic::Instance()->GetLowestTile();
      // There may be no lowest tile at some moment; null just means to go on waiting.
      return next && next->noteData->type == type;
    };
    if (!app.runUntil(comes, 60)) throw std::runtime_error("there is no such tile");
    Field().SetAutoplay(false);
    if (!app.runUntil([] { return Field().isEnded; }, 10)) throw std::runtime_error("nothing was missed");
  }
};

}  // namespace

TEST(TileCards, TellOnceOfNewTilesAndForgiveOneMiss) {
  Learner run;
  run.ChooseWithSlides();
  const MusicalizationTut& cards = *FindOfType<MusicalizationTut>();
  ASSERT_TRUE(cards.allTut[0]->IsActiveInHierarchy());
  // The card can't be closed at first: after 2.5 seconds neither a touch nor GotIt works, after
  // 2.5 + 0.6 = 3.1 GotIt does.
  run.app.run(2.5);
  run.TouchBeside();  // too early
  EXPECT_TRUE(cards.allTut[0]->IsActive());
  EXPECT_FALSE(run.app.tap("GotIt"));
  run.app.run(0.6);
  EXPECT_TRUE(run.app.tap("GotIt"));
  EXPECT_FALSE(cards.allTut[0]->IsActive());

  ASSERT_TRUE(run.Start());
  run.MissFirst(Cantrel::NoteDataType::Slide);
  ASSERT_TRUE(run.app.runUntil([&] { return cards.textObj->IsActiveInHierarchy(); }, 3));
  SceneObject& hand = *cards.tutActions[0];
  ASSERT_TRUE(run.app.runUntil([&] { return hand.IsActive(); }, 1));
  // This is a copy, so it keeps the place the hand had before it moved for 1.5 seconds.
  const Vec3 from = hand.Position();
  run.app.run(1.5);
  EXPECT_GT(hand.Position().y, from.y + 1);  // along the arrows
  run.TouchBeside();
  EXPECT_FALSE(hand.IsActive());
  EXPECT_FALSE(run.Field().isEnded);
  EXPECT_FALSE(run.IsShown("ContinuePopupABApr1"));

  const int seen = preferences().GetInt("music_tut");
  FindOfType<MusicalizationTut>()->ShowTut(1, {});
  EXPECT_EQ(preferences().GetInt("music_tut"), seen);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  run.ChooseWithSlides();
  // The cards are looked up anew because the song was opened a second time; now the first one has
  // to stay hidden.
  EXPECT_FALSE(FindOfType<MusicalizationTut>()->allTut[0]->IsActiveInHierarchy());
}

TEST(TileCards, OfAnExperimentTakeThePlaceOfTheStartTile) {
  Learner run(false);
  run.Enter("AB_TUT_IMPROVEMENT");
  run.ChooseWithSlides();
  // Exactly one record is demanded, so an event sent twice fails just like one that is missing.
  const auto isTold = [](const char* event) { return localSink().records({.name = event}).size() == 1; };
  EXPECT_TRUE(isTold("main_gameplay_tutorial_popup_shown"));
  EXPECT_FALSE(run.Scene()->StartTile()->object().IsActive());
  run.TouchBeside();
  EXPECT_FALSE(isTold("main_gameplay_tutorial_popup_close"));
  run.app.run(1.5);
  run.TouchBeside();
  EXPECT_TRUE(isTold("main_gameplay_tutorial_popup_close"));
  ASSERT_TRUE(run.Start());

  run.MissFirst(Cantrel::NoteDataType::Single);
  const TutorialImprov& tutorial = *FindOfType<TutorialImprov>();
  ASSERT_TRUE(run.app.runUntil([&] { return tutorial._tutRevive->object().IsActiveInHierarchy(); }, 3));
  // Unequal flags mean that exactly one hand is shown, whichever it is.
  EXPECT_NE(tutorial._leftHand->IsActive(), tutorial._rightHand->IsActive());
  // No touch is made before this: the field has to come back from its end by itself.
  ASSERT_TRUE(run.app.runUntil([&] { return !run.Field().isEnded; }, 2));
  // The point lies 2 above the missed tile in the world; the camera turns it into the screen
  // position that tap takes.
  const Vec3 missed = GamePlayLoseLogic::Instance()->GetLowestTile()->object().Position() + Vec3(0, 2);
  run.app.tap(run.Field().cam->ToScreen(missed).XY());
  EXPECT_TRUE(run.Field().isPlaying);
  EXPECT_FALSE(tutorial._tutRevive->object().IsActiveInHierarchy());
}

TEST(TileCards, TakeThePlaceOfACheckpointToo) {
  Learner run;
  run.Enter("AB_TUT_IMPROVEMENT");
  run.Enter("AB_CHECKPOINT");
  ConfigManager::Instance()->configsFrb->enableIAP = true;
  const SongRow song = run.SongWithSlides();
  PlayerDataModel& profile = Profile();
  // The song gets both a score and a saved checkpoint, with the same 1000 and 3, so that there is
  // a checkpoint to offer.
  profile.UpdateSongDataScore(song->id, 0, 3, 1000, false, song->qrdID);
  profile.SaveSongCheckpoint(song->GetCorrectSongId(), 1000, 3, false);
  run.ChooseWithSlides();
  run.app.run(1.5);
  const auto isSeen = [] { return FindOfType<TileStartCheckPoint>() != nullptr; };
  // Both must be absent here, 1.5 seconds in. After 2 more seconds and a touch the last line
  // demands both at once.
  EXPECT_FALSE(run.Scene()->StartTile()->object().IsActive() || isSeen());
  run.app.run(2);
  run.TouchBeside();
  EXPECT_TRUE(run.Scene()->StartTile()->object().IsActive() && isSeen());
}
