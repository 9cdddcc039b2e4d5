// What stands on the screen before the first tap, and while a song loads.

#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "engine/net/http.h"
#include "gameplay/scene/played_run.h"
#include "navigation/service_holder.h"
#include "playerdata/player_data_service.h"
#include "presentation/hud/ui_boost.h"
#include "presentation/loading/change_loading_song.h"
#include "presentation/loading/loading_scene_vfx_handler.h"
#include "session/counter.h"

namespace {

TEST(SmallCovers, AreAllDifferentWhileThereAreEnough) {
  TestApp app;
  const Ref<Template> overlay = LoadResource<Template>("templates/start/SongLoading");
  SceneObject& object = Instantiate(*overlay->root().Find("View/Covers"));
  ParticleSystem& system = *object.Get<ParticleSystem>();
  // Makes room for more particles than there are covers.
  system.maxParticles = 40;
  for (const size_t count : {14, 30, 40}) {
    // Emits only what is missing, so the rounds add 14, 16 and 10 to those already there.
    system.Emit(int(count - system.particles().size()));
    object.Get<UniqueSmallSurroundCovers>()->RandomUniqueCovers();
    std::set<std::pair<float, float>> shown;
    // The pair in a particle's custom data picks its cover, so different pairs are different
    // covers.
    for (const Particle& cover : system.particles()) shown.emplace(cover.custom.x, cover.custom.y);
    // There are 30 covers. Up to that number each particle has its own; with 40 particles all 30
    // are shown and ten repeat.
    EXPECT_EQ(shown.size(), std::min<size_t>(count, 30));
  }
}

// A song that can't come: the cover stays and offers the ways on.
TEST(SongLoading, LeavesForHomeAfterAnError) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // The changes below go to a copy, so the song in the table stays playable.
  const SongRow song = run.Song(0)->Clone();
  song->id = 901;
  song->versionNoteData = song->versionAudioFile = 0;
  // Nothing answers at this local port, and the device is offline as well, so the notes can't
  // come.
  song->urlNoteData = "http://127.0.0.1:1/song.mid";
  SetReachability(Reachability::None);
  run.Choose(song);
  // Asked again and again while the scene is still to come, hence the look for null first.
  const auto hasFailed = [] {
    return PlayedRun::Scene() && PlayedRun::Scene()->loading->songLdState == PlayLoading::LoadingState::Error;
  };
  ASSERT_TRUE(run.app.runUntil(hasFailed));
  // Three seconds on, the cover must still be there: it waits for the player's choice and doesn't
  // leave by itself.
  run.app.run(3);
  EXPECT_TRUE(LoadingSceneVFXHandler::IsRunning());
  ASSERT_TRUE(run.app.tap("Home"));
  EXPECT_FALSE(LoadingSceneVFXHandler::IsRunning());
  EXPECT_FALSE(FindObject("SongLoading")->Find("View")->IsActive());
}

TEST(SongLoading, HoldsNoSongUpWhenItIsCutShort) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  run.Choose(run.Song(0));
  // The start tile is there while the cover is still leaving, which is the moment to cut it short.
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::Scene() && PlayedRun::Scene()->StartTile(); }));
  ASSERT_TRUE(LoadingSceneVFXHandler::IsRunning());
  // The first brackets fetch the event, the second raise it, as a press on the home button would.
  LoadingInfoPanel::OnButtonHomeClicked()();
  EXPECT_FALSE(LoadingSceneVFXHandler::IsRunning());
  // With the cover gone early, the song must still take its first tap.
  EXPECT_TRUE(run.Start());
}

// The changed look comes after so many plays, with one screen of the list after the other.
TEST(LoadingHint, ChangesForPlayersInTheExperiment) {
  // The number before the bar is how many plays keep the old look, and the list behind it names
  // the screens. "2" gives 0011 and no screens of its own. "0|4,8,5" changes at once and begins
  // again after the third screen: 4, 8, 5, 4. "1|7,x" can't be read as a whole, so nothing
  // changes, not even after the first play.
  struct Case {
    const char* data;
    std::string looks, screens;  // of four plays
  };
  for (const Case& c :
       {Case{"2", "0011", "0000"}, Case{"0|4,8,5", "1111", "4854"}, Case{"1|7,x", "0000", "0000"}}) {
    SCOPED_TRACE(c.data);
    // One app for all four plays, since the count of plays has to grow, and a new one for each
    // case, so that it begins at none.
    TestApp app;
    Orvane::Singleton::FeatureConfig()->LoadingScreenVFX.Read(
        Json::Object({{"_defaultIsEnabledValue", false}}));
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    const auto test = std::make_shared<AbTestModel>();
    test->abName = "AB_CHANGE_LOADING_SONG";
    test->listData = {c.data};
    AbtestController::Instance()->listAllAbtestModel.push_back(test);
    std::string looks, screens;
    for (int play = 0; play < 4; ++play) {
      SceneObject& view = Instantiate(*LoadResource<Template>("templates/start/LoadingHint"));
      // Look and screen are read before any step, so the view has to settle both as it is made.
      looks += std::to_string(view.Get<VisualState>()->state());
      screens += std::to_string(view.Get<ChangeLoadingSong>()->GetIndexLoading());
      app.step();
      Destroy(view);
      app.step();
    }
    EXPECT_EQ(looks, c.looks);
    EXPECT_EQ(screens, c.screens);
  }
}

// A touch chooses one, the next lets go, and the first tap on the field uses it up.
TEST(Boosters, AreChosenBeforeTheSongAndHelpInIt) {
  PlayedRun run;
  PlayerDataService& player = *PlayerDataService::Instance();
  player.SetIsTutorialDone(true);
  const auto shields = [&] { return Profile().Inventory().boostShield; };
  Profile().Inventory() = {.boostShield = 2, .boostCheckpoint = 1};
  // Picks the song and waits until the field would take the first tap, which is the time for
  // choosing boosters.
  const auto open = [&] {
    run.Choose(run.Song(0));
    return run.app.runUntil(run.CanStart);
  };
  // Taps the place where the button is drawn, worked out through the camera that shows its canvas.
  const auto touch = [&](const char* booster) {
    const SceneObject& button = *FindOfType<UIBoost>()->object().Find(booster);
    run.app.tap(button.GetInParents<Canvas>()->ShownBy()->ToScreen(button.Position()).XY());
  };
  ASSERT_TRUE(open());
  touch("Checkpoint");
  run.app.run(0.3);
  const SceneObject& toolTip = *FindOfType<UIBoost>()->object().Find("Checkpoint/ToolTip");
  EXPECT_EQ(toolTip.GetInChildren<TextOrv>()->Text(), Localization::Get("1225"));
  touch("Shield");
  // Leaves with the shield chosen but the song not begun. The shield is paid for at the start, so
  // both are still there.
  run.Scene()->OnKeyBack();
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(1);
  EXPECT_EQ(shields(), 2) << "going back costs nothing";

  // The single touch comes last because it is the one that spends a shield; the rounds before it
  // can both expect 2. Two touches choose the shield and let it go again.
  for (const int touches : {0, 2, 1}) {
    SCOPED_TRACE(touches);
    ASSERT_TRUE(open());
    for (int i = 0; i < touches; ++i) touch("Shield");
    ASSERT_TRUE(run.Start());
    EXPECT_EQ(shields(), touches == 1 ? 1 : 2);
    EXPECT_EQ(GlobalService::Instance()->boosterUsed, touches == 1 ? "shield" : "");
    // Nobody plays on, so tiles are missed. Without a shield the first miss ends the song; with
    // one it goes on to a second. The end is asked for once more after the wait, as the wait stops
    // for either reason.
    const bool goesOn = run.app.runUntil([] {
      return counter().bad == 2 || GamePlayCore::Instance()->isEnded;
    }) && !GamePlayCore::Instance()->isEnded;
    EXPECT_EQ(goesOn, touches == 1);
    // Closes the song in each case, so that the next round starts from the result screen.
    run.Scene()->EndGame("user_failed");
    ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
    run.app.run(1);
  }
}

}  // namespace
