/*
 * Plays through the home screen as a player does: into songs and back, out of the game, and
 * between tabs and languages. Each test builds a run of its own, whose app moves time on frame by
 * frame, so the conditions given to runUntil and the waits decide what each check sees. Screens
 * are told apart by their scene names, and popups are asked for from SV_Root.
 */
#include "home/home_run.h"
#include "navigation/view_stack/sv_root.h"

TEST(HomeList, LeadsIntoSongsFromAllOverItAndIsThereAfterThem) {
  HomeRun run(5);
  const int songs = ConfigManager::Instance()->configSongData()->count();
  ASSERT_GT(songs, 5);
  PlayerDataService::Instance()->SetIsTutorialDone(true);  // a first result leads to a song only
  preferences().SetInt("CHALLENGE_PROMOTE_SHOW_KEY", 1);   // nobody is invited twice
  // Steps of five reach rows all over the list without playing each song. Songs that cost
  // something, need a higher level or belong to a pack are passed over.
  for (int i = 0; i < songs; i += 5) {
    const ConfigSongDataItem& song = *run.Song(size_t(i));
    if (song.priceRuby + song.priceCoin > 0 || song.levelUnlock > 5 || song.Types_S() == SongTypes::PACK)
      continue;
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
  HomeRun run;
  KeyDown("Escape");
  run.app.run(1);
  EXPECT_FALSE(SV_Root::Instance()->CurrentPopup().empty());
  std::string went;
  for (const MergeSceneType tab : {MergeSceneType::HOME, MergeSceneType::ONLINE}) {
    run.Home().Navigate(
        {.mergeScene = tab, .onSuccess = [&] { went += "yes "; }, .onFail = [&] { went += "no "; }});
  }
  // No frame runs after the calls, so each answer must come at once, and exactly one of the two
  // for each tab.
  EXPECT_EQ(went, "yes no ");
}

TEST(HomeList, NamesItsFiltersInTheLanguageChosenElsewhere) {
  HomeRun run(5);
  const ScrollViewTabHome& filters = *run.Home().object().GetInChildren<ScrollViewTabHome>(true);
  const auto open = [&](MergeSceneType tab) {
    run.Home().controlContentScene->SetCurrentSceneType(tab);
    run.app.run(1);
  };
  // The language first changes while the filters are out of sight, and later while they are in
  // view, where the new word is expected without another frame.
  open(MergeSceneType::PROFILE);
  Localization::SetLanguage("Vietnamese");
  open(MergeSceneType::HOME);
  const auto first = [&] { return filters.tabItemButton().front()->Get<Orvane::FilterTab>()->_text->Text(); };
  EXPECT_EQ(first(), "Tất cả");
  EXPECT_EQ(filters.selectItemIndex(), 0);
  Localization::SetLanguage("Japanese");
  EXPECT_EQ(first(), "すべて");
}

TEST(HomeList, HasItsTabsFromTheFirstFrameOn) {
  PlayedRun run;
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
  std::set<int> counts;
  for (int i = 0; i < 120; ++i) {
    run.app.step();
    if (!SSSceneManager::Instance()->IsSceneActive("MergeSceneUI_3")) continue;
    const auto buttons = HomeRun::Home().layoutBotItem->GetAllInChildren<BotBtnItem>();
    counts.insert(int(buttons.size()));
  }
  // One distinct count means the number of tabs never changed. It also fails if the scene never
  // became active, since the set is then empty.
  EXPECT_EQ(counts.size(), 1u);
}
