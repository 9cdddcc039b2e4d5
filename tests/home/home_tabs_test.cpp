// Home's tabs, bars and counters, as a player uses them.

#include "actions/home_questions.h"
#include "ads/ad_helper.h"
#include "ads/house/house_card.h"
#include "analytics/sent_events.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "engine/sound/output.h"
#include "home/home_run.h"
#include "home/shell/currency_counters.h"
#include "home/shell/top_bar_controller.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/profile_songs.h"

namespace {

LayoutSceneType& TabLayout(MergeSceneType tab) {
  return *HomeRun::Home().controlContentScene->Layout(tab);
}
// isInit is asked first, so animScrollview is read only of a tab that has been built.
bool IsTabInTheMiddle(MergeSceneType tab) {
  const LayoutSceneType& layout = TabLayout(tab);
  return layout.isInit && layout.animScrollview->activeInScene;
}
// Goes by the bar's height and not by whether it is active, so a slide has to have run its course
// before this is asked. A y of -0.5 still counts as seen, -1 no longer does.
bool IsBottomBarSeen() {
  const SceneObject& bar = HomeRun::Home().controlLayout->animBot->object();
  return RectOf(bar).position.y > -1;
}
// The buttons of the bottom bar, from the left; or the lit ones.
std::string Tabs(bool onlyLit = false) {
  std::string names;
  for (const SceneObject* const one : HomeRun::Home().layoutBotItem->children()) {
    const BotBtnItem* const button = one->Get<BotBtnItem>();
    // Children without a BotBtnItem and hidden ones are passed over. The rest are joined in child
    // order with one space between them, as in "Songs Me"; if nothing fits, the result is empty.
    if (!button || !one->IsActive() || (onlyLit && button->btnState->state() != 1)) continue;
    names += (names.empty() ? "" : " ") + one->name();
  }
  return names;
}
std::string LitTabs() {
  return Tabs(true);
}
// Goes to HomeRun as its prepare step, so that the answer is in place before home first asks which
// tabs to show.
void KnowBoards() {
  AskedByHome().hasBoards.Anew() = [] { return true; };
}

}  // namespace

TEST(HomeTabs, AreThereWhileSomethingIsInThem) {
  // The answers below hold these two by reference, so the test can change them while home runs.
  // They are declared before the run and so outlive it.
  bool hasBoards = false, hasCard = false;
  HomeRun run(4, [&] {
    AskedByHome().hasBoards.Anew() = [&] { return hasBoards; };
    AskedByHome().hasChallengeCard.Anew() = [&] { return hasCard; };
  });
  EXPECT_EQ(Tabs(), "Songs Me");
  hasCard = true;
  run.Home().OnSet({});  // as after a song
  run.app.run(0.5);
  EXPECT_EQ(Tabs(), "Songs Battle Me");
  hasBoards = true;
  // ONLINE has no button of its own in the bar: home has to end up in BATTLE_MODE, with Battle
  // lit.
  run.Home().OnSet(MergeSceneType::ONLINE);
  run.app.run(1);
  EXPECT_EQ(Tabs(), "Songs Rankings Battle Me");
  EXPECT_EQ(LitTabs(), "Battle");
  EXPECT_EQ(run.OpenTab(), MergeSceneType::BATTLE_MODE);
  // Both go while Battle is the open tab, so home must not only drop two buttons but also lead the
  // player back to the songs.
  hasBoards = hasCard = false;
  run.Home().OnSet({});
  run.app.run(1);
  EXPECT_EQ(Tabs(), "Songs Me");
  EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);
}

TEST(HomeTabs, ComeWithTheLevelAndAreBuiltOnTheirFirstVisit) {
  // The boards are known from the start, so the bar that is out of sight here is down to the level
  // and not to a lack of tabs.
  HomeRun run(1, KnowBoards);
  EXPECT_FALSE(IsBottomBarSeen());
  Profile().levelNew = 3;
  run.Home().OnSet({});  // as after a song
  run.app.run(0.5);
  EXPECT_TRUE(IsBottomBarSeen());
  EXPECT_EQ(LitTabs(), "Songs");
  EXPECT_FALSE(run.app.tap("Battle"));  // there are no battles

  for (const auto& [button, tab] : {std::pair("Rankings", MergeSceneType::LEADERBOARD),
                                    {"Me", MergeSceneType::PROFILE},
                                    {"Rankings", MergeSceneType::LEADERBOARD},
                                    {"Songs", MergeSceneType::HOME}}) {
    // Rankings comes twice in the list. On its first turn the tab isn't built yet and content
    // stays null; on its second the same object has to be shown again, not one built anew.
    const bool wasBuilt = TabLayout(tab).isInit;
    const SceneObject* const content = wasBuilt ? &TabLayout(tab).animScrollview->object() : nullptr;
    ASSERT_TRUE(run.app.tap(button)) << button;
    run.app.run(0.7);
    EXPECT_EQ(run.OpenTab(), tab);
    EXPECT_EQ(LitTabs(), button);
    EXPECT_TRUE(IsTabInTheMiddle(tab)) << button;
    if (wasBuilt) EXPECT_EQ(&TabLayout(tab).animScrollview->object(), content) << button;
  }
  // The last turn went to the songs, so the profile visited on the way has to have left the
  // middle.
  EXPECT_FALSE(IsTabInTheMiddle(MergeSceneType::PROFILE));
  // Walking through the tabs adds no further launch record: there is one for the whole run.
  EXPECT_EQ(localSink().records({.name = "app_launch_time"}).size(), 1u);
}

TEST(HomeTabs, ShowTheLastOfTwoTappedInAHurry) {
  HomeRun run(4, KnowBoards);
  ASSERT_TRUE(run.app.tap("Rankings"));
  // Just a few frames, so that the second tap falls into the change to the first tab.
  run.app.step(4);
  ASSERT_TRUE(run.app.tap("Me"));
  run.app.run(1);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::PROFILE);
  EXPECT_TRUE(IsTabInTheMiddle(MergeSceneType::PROFILE));
  // It isn't enough that the overtaken tab stands aside; its content has to be switched off too.
  EXPECT_FALSE(TabLayout(MergeSceneType::LEADERBOARD).animScrollview->objActive->IsActive());
}

TEST(HomeTabs, LeaveTheControlOfEachCardToAFinger) {
  HomeRun run(4);
  UGUI_Home& feed = *run.Home().object().GetInChildren<UGUI_Home>();
  // The round buttons are all switched on, so that the cards are tried with everything of the
  // aside lying over the feed.
  for (SceneObject* const round : feed.aside->children()) round->SetActive(true);
  run.app.step(2);
  // Corners 0 and 2 lie opposite each other, so half their sum is the middle of the button. The
  // first thing hit at that point of the screen has to be the button itself; something else in
  // front of it makes this false.
  const auto reaches = [](const SceneObject& button) {
    const std::array<Vec3, 4> corners = RectOf(button).WorldCorners();
    const Camera& camera = *button.GetInParents<Canvas>()->ShownBy();
    const std::vector<TouchHit> hits = HitsAt(camera.ToScreen((corners[0] + corners[2]) * 0.5f).XY());
    return !hits.empty() && hits[0].object == &button;
  };
  ASSERT_EQ(feed.aside->children().size(), 3u);
  for (const SceneObject* const round : feed.aside->children()) EXPECT_TRUE(reaches(*round)) << round->name();

  int cards = 0;
  ScrollView& view = feed.mLoopListView->View();
  // Offsets 0 to 1450 in steps of 50 make 30 stops, so the controls are met at many heights. The
  // cards are collected anew at each stop, since the recycling list may show others by then.
  for (float way = 0; way < 1500; way += 50) {
    view.SetOffset({0, way});
    run.app.step(2);
    const std::array<Vec3, 4> window = RectOf(view.object()).WorldCorners();
    for (const SongCardUGUI* const card : feed.object().GetAllInChildren<SongCardUGUI>()) {
      const auto buttons = card->object().Find("Controls")->GetAllInChildren<Button>();
      if (buttons.empty()) continue;
      const std::array<Vec3, 4> control = RectOf(buttons[0]->object()).WorldCorners();
      if (control[0].y < window[0].y || control[2].y > window[2].y) continue;  // not all of it is in view
      EXPECT_TRUE(reaches(buttons[0]->object())) << way;
      ++cards;
    }
  }
  // Keeps the loop from passing without having looked at anything: over 30 stops it asks for more
  // than two controls a stop on average. A card counts again at each stop where its control is in
  // full view.
  EXPECT_GT(cards, 60);
}

TEST(HomeTabs, LightTheSearchWhileDiscoveryIsOpen) {
  HomeRun run(4);
  // The top bar stays while the tabs change below it, so this one reference serves for the whole
  // test.
  const VisualState& search = *run.Home().object().GetInChildren<TopBarController>()->searchState;
  EXPECT_EQ(search.state(), 0);
  for (const auto& [button, state] : {std::pair("Search", 1), {"Songs", 0}}) {
    ASSERT_TRUE(run.app.tap(button));
    run.app.run(0.7);
    EXPECT_EQ(search.state(), state);
  }
}

TEST(HomeTabs, LeadBackToTheSongsAndAskBeforeTheGameEnds) {
  HomeRun run;  // without a bottom bar
  ASSERT_TRUE(run.app.tap("Player"));
  run.app.run(0.7);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::PROFILE);
  ASSERT_TRUE(run.app.tap("Close"));
  run.app.run(0.7);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);
  // On the songs there is nothing to lead home from, so the tap finds no button. In discovery,
  // opened next, it has to find one.
  EXPECT_FALSE(run.app.tap("WayHome"));
  run.Home().Navigate({.mergeScene = MergeSceneType::DISCOVERY});
  run.app.run(0.7);
  ASSERT_TRUE(run.app.tap("WayHome"));
  run.app.run(0.7);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);

  ASSERT_TRUE(run.app.tap("Player"));
  run.app.run(0.7);
  localSink().clear();
  // The first Escape is used up by the way back from the profile and opens no popup. The second,
  // pressed on the songs, asks whether to leave, and the question is reported once.
  KeyDown("Escape");
  run.app.run(0.7);
  EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);
  EXPECT_TRUE(SV_Root::Instance()->CurrentPopup().empty());
  KeyDown("Escape");
  run.app.run(0.5);
  EXPECT_FALSE(SV_Root::Instance()->CurrentPopup().empty());
  EXPECT_EQ(std::ranges::count(SentEvents(), "ExitGame_Popup_Show"), 1);
}

TEST(HomeTabs, LeaveThePlayersPagesWhenAChildTakesOver) {
  HomeRun run(4, [] { PlayedRun::Enter("AB_COSMETIC_SHOP", "{}"); });
  using Turn = std::pair<MergeSceneType, bool>;  // a child has neither
  // The turns follow each other in one run, so the player changes at each of them. In the second,
  // the profile is asked for while the child still plays, and the grown-up too has to come out at
  // the songs.
  for (const auto& [tab, isChild] :
       {Turn(MergeSceneType::PROFILE, true), Turn(MergeSceneType::PROFILE, false),
        Turn(MergeSceneType::COSMETIC_SHOP, true), Turn(MergeSceneType::HOME, false)}) {
    MessageBus::Announce(Message(MessageBusType::SetSceneType, tab));
    run.app.run(0.7);
    SetKidMode(isChild);
    // The flag is set before the news is told, so that whoever hears it already finds the new
    // player.
    whoPlays().Tell(AnotherPlays::KidMode);
    run.app.run(0.7);
    EXPECT_EQ(IsBottomBarSeen(), !isChild);
    EXPECT_EQ(run.OpenTab(), MergeSceneType::HOME);
    EXPECT_EQ(LitTabs(), "Songs");
  }
}

TEST(HomeTabs, SayWhatDidntOpenAndTryAgain) {
  HomeRun run(4, KnowBoards);
  PrefabLoader& loader = *TabLayout(MergeSceneType::LEADERBOARD).object().Get<PrefabLoader>();
  const std::string path = std::exchange(loader.PrefabPathName, "SOCIAL_TAB_PREFAB");  // there is none
  ASSERT_TRUE(run.app.tap("Rankings"));
  run.app.run(0.7);
  // This try meets the false path again, so the button has to come back after it. The next one
  // runs with the path restored, and then no Retry may be left to tap.
  ASSERT_TRUE(run.app.tap("Retry"));
  run.app.run(0.5);
  loader.PrefabPathName = path;
  ASSERT_TRUE(run.app.tap("Retry"));
  run.app.run(0.5);
  EXPECT_FALSE(run.app.tap("Retry"));
}

TEST(HomeTabs, TakeEveryWayInAndAnswerItOnce) {
  HomeRun run(4, KnowBoards);
  std::string went;
  // The answers are gathered as text, so one given twice would show as "yesyes" and a mixed one as
  // "yesno". Each call starts with an empty text.
  const auto go = [&](MergeSceneType tab, std::vector<std::string> paths = {}) {
    went.clear();
    run.Home().Navigate({.mergeScene = tab,
                         .paths = std::move(paths),
                         .onSuccess = [&] { went += "yes"; },
                         .onFail = [&] { went += "no"; }});
  };
  // The songs are open already, so the answer comes within the call, before a frame has run.
  go(MergeSceneType::HOME);
  EXPECT_EQ(went, "yes");
  go(MergeSceneType::PROFILE);
  // Nothing is said after 0.2 seconds, but it is by 0.4: success is told towards the end of the
  // change and not at its start.
  run.app.run(0.2);
  EXPECT_EQ(went, "");
  run.app.run(0.2);
  EXPECT_EQ(went, "yes");
  go(MergeSceneType::LEADERBOARD, {"SONG", "5"});  // nothing there knows songs
  run.app.run(1);
  EXPECT_EQ(went, "no");
}

TEST(HomeCounters, CountToTheNewBalance) {
  HomeRun run;
  Profile().SetCoin(100);
  run.app.run(2);
  const CoinTopbar& coins = *run.Home().object().GetInChildren<CoinTopbar>();
  const auto shown = [&] { return coins.lbCoin->Text(); };
  ASSERT_EQ(shown(), "100");

  // The balance falls to 80. After 0.15 seconds the counter still waits at 100, and 0.4 seconds
  // later it has to stand strictly between the two.
  Service().AddCoin(-20);
  run.app.run(0.15);
  EXPECT_EQ(shown(), "100");
  run.app.run(0.4);
  const int onTheWay = std::stoi(shown());
  EXPECT_LT(onTheWay, 100);
  EXPECT_GT(onTheWay, 80);
  Service().AddCoin(-50);  // the newer count goes on from there
  // The balance is now 80 - 50 = 30. From frame to frame the number may stay or fall, so a count
  // that began again at 100 would be noticed.
  for (int frame = 0, last = onTheWay; frame < 90; ++frame) {
    run.app.step();
    const int now = std::stoi(shown());
    EXPECT_LE(now, last);
    last = now;
  }
  EXPECT_EQ(shown(), "30");
}

TEST(HomeMusic, IsHeardOfflineAndWithoutASongOfTheDay) {
  HomeRun run;
  run.app.run(5);
  // What was recorded in the first five seconds is thrown away, so a sound of the start can't pass
  // for music that lasts.
  RecordedSound().clear();
  run.app.run(1);
  const std::vector<float>& heard = RecordedSound();
  EXPECT_TRUE(std::ranges::any_of(heard, [](float level) { return level > 0.001f; }));
}

// However a video ends, it gives the music back.
TEST(HomeMusic, ComesBackAfterAVideo) {
  HomeRun run;
  SetReachability(Reachability::LocalNetwork);
  // Runs the game until something louder than 0.001 is recorded or the seconds are over. The
  // record is emptied first, so earlier sound doesn't count, and each look takes the samples out,
  // so they are gone through once.
  const auto isHeard = [&run](double seconds) {
    RecordedSound().clear();
    float loudest = 0;
    const auto sounds = [&loudest] {
      for (const float level : std::exchange(RecordedSound(), {})) loudest = std::max(loudest, level);
      return loudest > 0.001f;
    };
    return run.app.runUntil(sounds, seconds);
  };
  const struct {
    const char* name;
    HousePlan plan;
    double seconds;  // until the player has had enough; 0: never
  } cases[] = {{"seen", {}, 0},
               {"closed early", {}, 1},
               {"refused", {.failedShows = -1}, 0},
               {"timed out", {.silent = true}, 0}};
  for (const auto& c : cases) {
    const auto isThere = [] { return AdHelper::Instance()->HasRewardedVideo(TypeReward::SpecialGiftRuby); };
    // The cases share one game, so each has to wait until a video is there again and the music is
    // back from the case before.
    ASSERT_TRUE(run.app.runUntil(isThere, 20)) << c.name;
    ASSERT_TRUE(isHeard(10)) << c.name;
    housePlan() = c.plan;
    AdHelper::Instance()->Ask({.type = TypeReward::SpecialGiftRuby, .placementId = "here"});
    // A refused video covers nothing, so there is no silence to look for. The other three, the one
    // that times out included, have to be silent once the fade is over.
    if (c.plan.failedShows == 0) {
      run.app.run(1.2);  // in which it fades
      EXPECT_FALSE(isHeard(0.5)) << c.name;
    }
    // Any value above 0 means that the card is closed here, about 1.7 seconds after the video was
    // asked for.
    if (c.seconds > 0) FindOfType<HouseCard>()->Close();
    EXPECT_TRUE(isHeard(10)) << c.name;
  }
}

TEST(HomeHints, MakeASongAFavouriteOnlyAsTheyShowIt) {
  HomeRun run;
  const auto isFavourite = [&] { return !Profile().GetListIdSongFavourite().empty(); };
  for (const size_t song : {0, 1})
    Profile().UpdateSongDataScore(run.Song(song)->id, 0, 1, 100, false, run.Song(song)->qrdID);
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
  run.app.run(2);
  EXPECT_FALSE(isFavourite()) << "the game gives no hints now";
  OnboardingManager::Instance()->CanShowOnboarding = true;
  // Makes a button of the bar stand for discovery, so that the hint about that tab has something
  // to point at.
  BotBtnItem& tab = *FindOfType<BotBtnItem>();
  tab.mySceneType = MergeSceneType::DISCOVERY;
  MessageBus::Announce(Message(MessageBusType::ClosePlaylist));
  // Two frames after the message the song isn't a favourite yet: that comes with the hint on show,
  // not with the message that calls for it.
  run.app.step(2);
  EXPECT_FALSE(isFavourite());
  run.app.run(2);
  EXPECT_TRUE(OnboardingManager::Instance()->IsShowing());
  EXPECT_TRUE(isFavourite());
  const auto toldOfTab = [] {
    return std::ranges::count(SentEvents(), "event_tutorial_discover_button_shown") == 1;
  };
  // The hints come one after the other: the one about the tab isn't reported until Escape has
  // ended the first.
  EXPECT_FALSE(toldOfTab());
  KeyDown("Escape");
  EXPECT_TRUE(run.app.runUntil(toldOfTab, 2)) << "then come the bar's tabs";
}
