// The older homes, used as a player would.

#include "base/preference_keys.h"
#include "config/files/game_config_model.h"
#include "engine/data/random.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/scoring/run_booking.h"
#include "home/entries/challenge_list_view.h"
#include "legacy/home/home_scene_controller.h"
#include "legacy/home/main_menu_controller.h"
#include "legacy/home/merge_scene_ugui.h"
#include "legacy/home/songs/song_list_view_fillter.h"
#include "legacy/home/splash_screen_controller.h"
#include "navigation/navigation_questions.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"
#include "startup/started_game.h"

using enum MergeSceneType;
using Orvane::Cantrels::ChallengeItemView_UI, Orvane::Cantrels::ChallengeListView;
using Orvane::Cantrels::SongCardUGUI, Orvane::Cantrels::SongListView;

namespace {

struct OlderHomeRun {
  // The comma sets the variable before run is built, because the game picks its home as it starts.
  // Setting it in the body would be too late.
  explicit OlderHomeRun(const char* which, TestApp::Options options = {})
      : run((setenv("BRASSWICK_homeScreen", which, 1), std::move(options))) {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Cantrels::SceneManager::Instance()->LoadMenuFirst({});
    // Today's home is asked for, and the older one chosen by the variable comes in its place. Both
    // the home and the main menu have to be there before a test may use them.
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, HOME);
    run.app.runUntil([] { return OlderHome::Instance() && Cantrels::SceneManager::Instance()->mainMenu; });
    run.app.run(1);
  }
  // The variable belongs to the whole process, so left set it would change the home of the tests
  // that follow.
  ~OlderHomeRun() { unsetenv("BRASSWICK_homeScreen"); }

  OlderHome& Home() const { return *OlderHome::Instance(); }
  // The two steps let a call that was just made turn the home busy. Without them the wait could
  // end before the change had begun.
  void Rest() {
    run.app.step(2);
    EXPECT_TRUE(run.app.runUntil([this] { return !Home().IsBusy(); }, 5));
  }
  void OpenTab(MergeSceneType tab) {
    Home().OpenTab(tab);
    Rest();
  }
  void Back() {
    KeyDown("Escape");
    run.app.run(0.6);
    Rest();
  }
  static MergeSceneType Open() { return StateSwichAnimControl::currentSceneSwitchActive(); }
  static bool AsksToQuit() { return SV_Root::Instance()->CurrentPopup() == "MessageBoxPopupNew"; }
  // Closes the question without answering it, so the game goes on.
  void Stay() {
    SV_Root::Instance()->CloseAllPopup();
    run.app.run(0.5);
  }

  // Whole cards on the screen.
  int SongsInView() {
    return int(std::ranges::count_if(FindAllOfType<ItemInSongList>(), [](const ItemInSongList* card) {
      const Vec2 place =
          card->object().GetInParents<Canvas>()->ShownBy()->ToScreen(card->object().Position()).XY();
      // It is the card's own position that is compared, in screen units. The bounds keep well away
      // from the edges, so that a card cut off at the top or the foot isn't counted.
      return place.x > 300 && place.x < 420 && place.y > 200 && place.y < 1100;
    }));
  }

  PlayedRun run;
};

}  // namespace

TEST(OlderHomes, StandInForTodaysAndTheOtherWayRound) {
  // What is asked for under a setting, and the file and tab that have to come of it. NONE as the
  // tab means that none is asked for.
  struct Case {
    const char* setting;
    Scenes asked;
    MergeSceneType tab;
    const char* file;
    MergeSceneType opened;
  };
  using enum Scenes;
  TestApp app;
  // The tabs are translated along with the scene, and not always there and back: today SETTING
  // becomes PROFILE, while in the older home PROFILE becomes SOCIAL and SETTING stays as it is. A
  // tab that the home asked for already has, such as QUEST today, is kept.
  for (const Case& c :
       std::initializer_list<Case>{{"", MergeSceneUI_1, SONGLIST, "MergeSceneUI_3", HOME},
                                   {"", MergeSceneUI_1, NONE, "MergeSceneUI_3", HOME},
                                   {"", MergeSceneUI_1, SETTING, "MergeSceneUI_3", PROFILE},
                                   {"", MergeSceneUI_1, CHALLENGE, "MergeSceneUI_3", BATTLE_MODE},
                                   {"", MergeSceneUI_1, LVRANKING, "MergeSceneUI_3", LEADERBOARD},
                                   {"", MergeSceneUI_1, SEARCH, "MergeSceneUI_3", DISCOVERY},
                                   {"", MergeSceneUI_3, QUEST, "MergeSceneUI_3", QUEST},
                                   {"older", MergeSceneUI_1, SETTING, "MergeSceneUI_1", SETTING},
                                   {"older", MergeSceneUI_3, PROFILE, "MergeSceneUI_1", SOCIAL},
                                   {"older", MergeSceneUI_3, BATTLE_MODE, "MergeSceneUI_1", ONLINE},
                                   {"older", MergeSceneUI_3, DISCOVERY, "MergeSceneUI_1", SEARCH},
                                   {"older", MergeSceneUI_3, QUEST, "MergeSceneUI_1", SONGLIST},
                                   {"older", MergeSceneUI_3, NONE, "MergeSceneUI_1", SONGLIST},
                                   {"oldest", MergeSceneUI_3, HOME, "MergeSceneUI", SONGLIST}}) {
    // Set before the restart, as the setting has to be in place when the app starts.
    setenv("BRASSWICK_homeScreen", c.setting, 1);
    app.restart();
    // Left empty for NONE, which isn't the same as handing over a tab called NONE. The call below
    // fills in HOME or SONGLIST in that case.
    Any data;
    if (c.tab != NONE) data = c.tab;
    EXPECT_EQ(Cantrels::SceneManager::FileOf(c.asked), c.file);
    // Changes data in place, so the tab is read from it afterwards.
    AskedByNavigation().screenInPlaceOf(c.asked, data);
    EXPECT_EQ(data.Or(NONE), c.opened) << c.setting << " " << EnumName(c.tab);
  }
  unsetenv("BRASSWICK_homeScreen");
}

TEST(OlderHomes, LeadBackFromEachTabAndOverlay) {
  OlderHomeRun game("older");
  // For each tab, the overlays opened over it here. ONLINE is a tab as well as an overlay, so it
  // isn't laid over itself.
  const std::pair<MergeSceneType, std::vector<MergeSceneType>> tabs[] = {
      {SONGLIST, {LEADERBOARD, LVRANKING, ONLINE}},
      {SOCIAL, {SETTING, LEADERBOARD, LVRANKING, CHALLENGE, ONLINE}},
      {ONLINE, {LVRANKING}},
      {SEARCH, {LVRANKING}}};
  for (const auto& [tab, overlays] : tabs) {
    game.OpenTab(tab);
    for (const MergeSceneType overlay : overlays) {
      // Only the ranking takes the song; the other calls leave the message unused.
      const auto open = [&] {
        Message song(MessageBusType::LevelRankingClick, game.run.Song(0));
        overlay == LVRANKING     ? game.Home().OpenLlRanking(song)
        : overlay == SETTING     ? game.Home().OpenSettingTab()
        : overlay == LEADERBOARD ? game.Home().OpenLeaderBoard()
        : overlay == CHALLENGE   ? game.Home().OpenChallenge()
                                 : game.Home().OpenOnlineMenu();
      };
      open();
      open();  // dropped
      game.Rest();
      ASSERT_TRUE(game.Home().objTmp) << EnumName(overlay) << " over " << EnumName(tab);
      EXPECT_EQ(game.Open(), overlay);
      // One child shows that the second call put nothing on top of the first, and the single press
      // of the back key below then clears it.
      EXPECT_EQ(game.Home().root->children().size(), 1u);
      game.Back();
      EXPECT_FALSE(game.Home().objTmp);
      EXPECT_EQ(game.Open(), tab);
    }
    // With no overlay left, the back key leads from the other tabs to the songs, and from the
    // songs to the question about quitting. That question is closed again, or it would lie over
    // the next tab.
    game.Back();
    EXPECT_EQ(game.AsksToQuit(), tab == SONGLIST);
    if (tab == SONGLIST) game.Stay();
    EXPECT_EQ(game.Home().currentTab, SONGLIST);
  }
  game.Home().OpenChallenge();  // the songs have none
  game.Rest();
  EXPECT_FALSE(game.Home().objTmp);
  game.Back();
  EXPECT_TRUE(game.AsksToQuit());
}

TEST(OlderHomes, LeadFromChallengesToBattlesAndBack) {
  for (const char* which : {"older", "oldest"}) {
    OlderHomeRun game(which);
    game.OpenTab(SOCIAL);
    game.Home().OpenChallenge();
    game.Rest();
    // The battles are opened while the challenges are already laid over the tab. They take their
    // place, so the list is gone, but the way back is remembered: first to the challenges, then to
    // SOCIAL.
    game.Home().OpenOnlineMenu();
    game.Rest();
    EXPECT_EQ(game.Open(), ONLINE);
    EXPECT_FALSE(FindOfType<ChallengeListView>());
    game.Back();
    EXPECT_EQ(game.Open(), CHALLENGE);
    EXPECT_TRUE(FindOfType<ChallengeListView>());
    game.Back();
    EXPECT_FALSE(game.Home().objTmp);
    EXPECT_EQ(game.Open(), SOCIAL);
  }
}

// Presses whatever button can be seen, and the back key, without waiting for anything. Songs are left alone.
TEST(OlderHomes, AnswerAFingerThatWaitsForNothing) {
  // Without the variable one seed runs for 10 seconds of game time in each home.
  const char* const seeds = std::getenv("FINGER_SEEDS");  // more of them, for a minute each
  for (int seed = 1; seed <= (seeds ? std::atoi(seeds) : 1); ++seed) {
    for (const char* which : {"older", "oldest"}) {
      // The same seed drives the game and the finger, and the trace names it, so a failing run can
      // be repeated.
      OlderHomeRun game(which, {.seed = uint64_t(seed)});
      SCOPED_TRACE(std::string(which) + " " + std::to_string(seed));
      Random finger{uint64_t(seed)};
      const double end = Time().GameTime() + (seeds ? 60 : 10);
      while (Time().GameTime() < end) {
        // Collected anew in each round, because the last press may have removed buttons or brought
        // others.
        std::vector<const SceneObject*> buttons;
        for (const Control* const button : FindAllOfType<Control>()) {
          const SceneObject& object = button->object();
          const bool isSongs = object.GetInParents<SongCardUGUI>() || object.GetInParents<LastPlayItem>();
          // The buttons of the box that asks about quitting are left out, since one of them could
          // end the game in the middle of the run.
          const bool isLast = button->Path().find("MessageBoxPopupNew") != std::string::npos;
          const bool isChallenge = object.GetInParents<ChallengeItemView_UI>();
          if (!isSongs && !isLast && !isChallenge) buttons.push_back(&object);
        }
        // The upper bound isn't reached, as its use as an index below shows, so this is one round
        // in eight. It is also the way on when nothing can be pressed.
        if (buttons.empty() || finger.Range(0, 8) == 0) {
          KeyDown("Escape");
        } else {
          game.run.app.tap(*buttons[size_t(finger.Range(0, int(buttons.size())))]);
        }
        const auto scenes = Cantrels::SceneManager::Instance();
        // A press may have led to another scene. The home is asked for again, without waiting
        // until it is there.
        if (scenes->CurrentScene() != Scenes::MergeSceneUI_1) scenes->OpenScene(Scenes::MergeSceneUI_3);
        // One time in three a whole second passes, otherwise 0 to 0.35 s, so presses also fall
        // into movements that haven't ended, or come with no time between them.
        game.run.app.run(finger.Range(0, 3) == 0 ? 1.0 : 0.05 * finger.Range(0, 8));
      }
      game.run.app.run(2);
      // However many views the presses left open, the back key has to lead out of them within 12
      // tries. Each gets two seconds here, unlike above.
      for (int press = 0; press < 12 && !game.AsksToQuit(); ++press) {
        KeyDown("Escape");
        game.run.app.run(2);
      }
      EXPECT_TRUE(game.AsksToQuit());
      EXPECT_EQ(game.Home().currentTab, SONGLIST);
      game.Stay();
      // The presses may have changed the tab or the category. Both are set back, so that too few
      // cards can't come from a narrow choice and would mean a broken list.
      SongListViewFillter& list = *FindOfType<SongListViewFillter>();
      list.SetType(SongListTabType::SONGS);
      list.SetCategory(ConfigSongData::kEveryCategory);
      game.run.app.run(0.5);
      EXPECT_GE(game.SongsInView(), 3);
    }
  }
}

TEST(OlderHomes, TeachToBuyASongOnceAPlayerCan) {
  for (const char* which : {"older", "oldest"}) {
    OlderHomeRun game(which);
    PlayerDataService& player = *PlayerDataService::Instance();
    // The level and the rubies are what let this player buy, and the lost run below gives them a
    // song behind them. The lesson has to reach its second step by itself once the home is back.
    Profile().levelNew = 5;
    player.AddRuby(100);
    StartPlay({.song = game.run.Song(0), .from = "songlist"});
    ASSERT_TRUE(game.run.app.runUntil(PlayedRun::CanStart, 20));
    BookRun({.song = game.run.Song(0), .end = RunEnding::Lost});
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
    // Asked again and again while the scene loads, so the list may not be there yet.
    const auto isAtPrice = [] {
      const auto list = FindOfType<SongListViewFillter>();
      return list && list->currentStep == 2;
    };
    EXPECT_TRUE(game.run.app.runUntil(isAtPrice, 10)) << which;
  }
}

TEST(OldestHome, PlaysAndSellsTheSongsOfItsPage) {
  OlderHomeRun game("oldest");
  const auto table = ConfigManager::Instance()->configSongData();
  const SongRow forSale = table->GetSongDataItemById(30);
  // Songs 3 and 4 are new, and those below 3 are hot together with song 30, which is for sale.
  // That makes the three hot and two new cards counted below.
  for (const SongRow& song : table->records)
    song->typeSong = song->id < 3 ? "HOT" : song->id < 5 ? "NEW" : "Easy";
  forSale->typeSong = "HOT";
  // The types were changed in the loaded records, so the table has to work them out again before
  // the page reads it.
  table->OnDataLoaded();
  MainMenuController& menu = *FindOfType<MainMenuController>();
  menu.btnHome->SetOn(true);
  ASSERT_TRUE(game.run.app.runUntil([] { return PlayedRun::IsShown("HomeScene"); }));
  HomeSceneController& page = *FindOfType<HomeSceneController>();
  // The page is hidden and shown again after two of its three hot cards are made. It has to finish
  // the list, neither stopping short nor making cards twice.
  game.run.app.runUntil([&] { return page.listHotSongItems.size() == 2; });
  for (const bool isShown : {false, true}) page.object().SetActive(isShown);  // a glance elsewhere
  game.run.app.run(1);
  EXPECT_EQ(page.listHotSongItems.size(), 3u);
  ASSERT_EQ(page.listNewSongItems.size(), 2u);
  // The numbers run on from one list to the next: three hot and two new, so the last new card has
  // 5.
  EXPECT_EQ(page.listNewSongItems.back()->card->TxtIndex(), 5);
  EXPECT_EQ(page.emptyPref->SiblingIndex(), page.listNewSongItems.back()->object().SiblingIndex() + 1);

  PlayerDataService& player = *PlayerDataService::Instance();
  // Adds the difference, which may be negative, so the player has exactly 45 whatever was there
  // before.
  player.AddRuby(45 - player.GetRuby());
  const auto sold =
      std::ranges::find(page.listHotSongItems, forSale, [](const auto& item) { return item->Model(); });
  ASSERT_NE(sold, page.listHotSongItems.end());
  // The first round pays 20 and leaves 25. The second asks to buy the same song again and mustn't
  // take anything, so 25 is right both times.
  for (int time = 0; time < 2; ++time) {
    page.OnTryToBuySong(*(*sold)->card);
    // A second tap in the same frame as the purchase. It mustn't start the song, so the page still
    // has to accept clicks afterwards.
    if (time == 0) (*sold)->card->OnSongPlay();
    EXPECT_TRUE(page.ShouldProcessSongItemClick) << "the second tap was for the price";
    game.run.app.run(1);
    EXPECT_EQ(player.GetRuby(), 25);
  }

  EXPECT_FALSE(menu.btnSonglistConl->objActiveBar->object().IsActive()) << "the page is none of its tabs";
  menu.SetMenuState(MainMenuState::ShowTopBar);
  EXPECT_FALSE(menu.Homes->IsActive()) << "a result leads on by itself";
  menu.SetMenuState(MainMenuState::ShowAll);
  // The shop opens as a popup over the page, so HomeScene stays shown below it.
  menu.OpenShop();
  game.run.app.run(1);
  EXPECT_TRUE(PlayedRun::IsShown("HomeScene"));
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "ShopPopup");
  game.Stay();

  menu.btnSongList->SetOn(true);
  game.run.app.run(1);
  EXPECT_TRUE(PlayedRun::IsShown("MergeSceneUI"));
  menu.btnHome->SetOn(true);
  game.run.app.run(1);
  // Two songs are clicked without a frame between them, and the first one counts.
  page.OnSongItemClicked({.song = game.run.Song(0)});
  page.OnSongItemClicked({.song = game.run.Song(1)});
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), game.run.Song(0));
  EXPECT_TRUE(game.run.app.runUntil(PlayedRun::CanStart));
}

TEST(OldestHome, GreetsNewPlayersAndKnowsTheOthers) {
  // Has to come before the game is built, which starts with whatever home is set.
  setenv("BRASSWICK_homeScreen", "oldest", 1);
  StartedGame game;
  ASSERT_TRUE(game.Shows("OnBoardingLegacy"));
  EXPECT_FALSE(StartScreen::Present());
  game.app.run(1);
  ASSERT_TRUE(game.app.tap("Play"));
  EXPECT_TRUE(game.app.runUntil(game.CanBegin, 15));
  // Marks the player as no longer new, so the home opens when it is asked for, and the restart
  // below goes through the splash instead of the greeting.
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  preferences().SetInt(PreferenceKey::kIsNewUser, 2);
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  EXPECT_TRUE(game.Shows("MergeSceneUI"));

  game.app.restart();
  EXPECT_TRUE(game.Shows("OlderSplash"));
  EXPECT_TRUE(game.Shows("MergeSceneUI"));
  unsetenv("BRASSWICK_homeScreen");
}

TEST(OldestHome, CountsASessionAfterHalfAnHour) {
  // Brings CheckSession out so that the test can call it without the screen.
  struct Splash : SplashScreenController {
    using StartScreen::CheckSession;
  };
  TestApp app;
  // At 31 minutes only 21 have passed since the last check, yet a second session is counted. The
  // half hour therefore runs from the start of the session, and the check at 10 minutes doesn't
  // put it off.
  for (const auto& [minutes, sessions] : {std::pair(0, 1u), {10, 1u}, {31, 2u}}) {
    app.setDate(UtcTime::Of(2026, 1, 15, 12, minutes));
    Splash::CheckSession();
    EXPECT_EQ(localSink().records({.name = "game started"}).size(), sessions) << minutes;
  }
}

TEST(OldestHome, CountsDownWhereThereAreLives) {
  OlderHomeRun game("oldest");
  MainMenuController& menu = *FindOfType<MainMenuController>();
  // 3725 seconds are 62 minutes and 5 seconds, and the minutes stop at 59, so "59:05" is shown.
  // 125 seconds give "02:05". At 0 the countdown is hidden, which the empty text stands for, and
  // its label isn't read.
  for (const auto& [seconds, shown] : {std::pair(3725, "59:05"), {125, "02:05"}, {0, ""}}) {
    MessageBus::Announce(Message(MessageBusType::TimeLifeCountDown, seconds));
    game.run.app.step(2);
    EXPECT_EQ(menu.goLifeCountdown2->IsActive(), *shown != 0);
    if (*shown) EXPECT_EQ(menu.lbLifeCountdown2->Text(), shown);
  }
}

TEST(OldestHome, PointsAtTheBattlesOnlyFromItsTabForFriends) {
  OlderHomeRun game("oldest");
  MainMenuController& menu = *FindOfType<MainMenuController>();
  // Switched on first, since this shows where the pointer appears once it is wanted at all.
  Cantrels::SceneManager::Instance()->activeOnboardingControll = true;
  game.OpenTab(SOCIAL);
  game.run.app.run(0.5);
  EXPECT_TRUE(menu.goOnboardingOnline->IsActive());
  game.OpenTab(SONGLIST);
  game.run.app.run(1);
  EXPECT_FALSE(menu.goOnboardingOnline->IsActive());
}

TEST(OldestHome, CountsItsPlacesFromTheFoot) {
  // The range goes down from 0 into negative places. Ten entries reach to -9, but a single one
  // still gets -1 rather than 0.
  EXPECT_EQ(SongListView::ScrollRange(1).from, -1);
  EXPECT_EQ(SongListView::ScrollRange(10).from, -9);
  // Places count against the order of the entries and wrap round at the ends. With 10 entries,
  // place 3 is -3 + 10 = 7, place -3 is entry 3, and 0 stays 0.
  for (const auto& [place, entry] : {std::pair(3, 7), {-3, 3}, {0, 0}})
    EXPECT_EQ(SongListView::ConvertFromScrollIndexToDataIndex(place, 10), entry);
}
