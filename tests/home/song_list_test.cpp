// Home as a player uses it: with a finger and the back key.

#include "actions/home_shell.h"
#include "engine/ui/recycling_list.h"
#include "gameplay/scene/played_run.h"
#include "home/merge_scene_ui_3.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"

namespace {

struct HomeOfSongs : PlayedRun {
  HomeOfSongs() {
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    app.run(1);
  }
  static MergeSceneUI_3& Home() {
    return dynamic_cast<MergeSceneUI_3&>(*SSSceneManager::Instance()->GetController("MergeSceneUI_3"));
  }
  bool TapSong(int index) {
    Home().feed->mLoopListView->MoveTo(index);
    app.step(2);
    const SceneObject* const card = Home().feed->mLoopListView->ShownItem(index);
    if (!card) return false;
    const Camera& camera = *card->GetInParents<Canvas>()->ShownBy();
    app.tap(camera.ToScreen(card->Find("Controls/Level")->Position()).XY());
    return true;
  }
};

}  // namespace

TEST(HomeList, LeadsIntoEverySongAndIsThereAfterIt) {
  HomeOfSongs run;
  PlayerDataService::Instance()->GetPlayerData().levelNew = 5;  // all are open
  const int songs = ConfigManager::Instance()->configSongData()->count();
  ASSERT_GT(songs, 5);
  PlayerDataService::Instance()->SetIsTutorialDone(true);  // a first result leads to a song only
  for (int i = 0; i < songs; ++i) {
    ASSERT_TRUE(run.TapSong(i)) << i;
    ASSERT_TRUE(run.Start()) << run.Song(size_t(i))->songName;
    EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(size_t(i)));
    // Nobody touches a tile: the song is lost, and the player wants home.
    ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }, 60));
    run.app.run(3);
    ASSERT_TRUE(run.app.tap("Home"));
    ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
    run.app.run(1);
  }
}

TEST(HomeList, AsksBeforeItLeavesTheGameAndTakesActionsThatLeadHome) {
  HomeOfSongs run;
  KeyDown("Escape");
  run.app.run(1);
  EXPECT_FALSE(SV_Root::Instance()->CurrentPopup().empty());
  std::string went;
  for (const MergeSceneType tab : {MergeSceneType::HOME, MergeSceneType::ONLINE}) {
    run.Home().Navigate(
        {.mergeScene = tab, .onSuccess = [&] { went += "yes "; }, .onFail = [&] { went += "no "; }});
  }
  EXPECT_EQ(went, "yes no ");
}
