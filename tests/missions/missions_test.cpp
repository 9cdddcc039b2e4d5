// Missions: where they come from, what counts, and the box at their end.

#include "actions/home_questions.h"
#include "allocations.h"
#include "analytics/sent_events.h"
#include "cards/song_card_ugui.h"
#include "catalogue/small_songs.h"
#include "catalogue/songs/song_manager.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/config_artist_discovery.h"
#include "engine/data/text.h"
#include "home/home_run.h"
#include "missions/open_mission_gift_box.h"
#include "missions/quest_manager.h"
#include "missions/quest_texts.h"
#include "missions/result_quest_ui.h"
#include "missions/ugui_quest.h"
#include "navigation/view_stack/sv_manager.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/cloud/cloud_sync.h"
#include "playerdata/profile_file.h"
#include "playerdata/profile_songs.h"
#include "playerdata/reward_items.h"

namespace {

// "PlaySong 2, CollectStar 3 | Login 1"
std::string Summary(const std::vector<QuestPack>& packs) {
  std::string text;
  for (const QuestPack& pack : packs) {
    // The separator is decided by address and not by value, so two equal packs or missions still
    // get one between them. An empty list never reaches front(), and gives an empty text.
    if (&pack != &packs.front()) text += " | ";
    for (const Quest& quest : pack.quests) {
      if (&quest != &pack.quests.front()) text += ", ";
      text += std::string(EnumName(quest.questType)) + " " + engine::ToText(quest.requirement);
    }
  }
  return text;
}

QuestPack PackWith(QuestType type, float requirement = 1) {
  return {{{.questType = type, .requirement = requirement}}};
}

// The profile with missions in force, before anything of the game is shown.
struct CountedMissions {
  // Declared before the listener, which is a scene object: members are built in this order and
  // destroyed in the reverse one, so the app is there for the listener's whole life.
  TestApp app;
  struct Listener : Component {
    int updates = 0;
    void OnUpdate(Message&) { ++updates; }
  };
  Ref<Listener> listener = SceneObject::Make("Listener").Add<Listener>();

  explicit CountedMissions(
      bool isUsed = true, const std::function<void()>& prepare = [] {}) {
    MakeGameContent();
    // Runs after the game's content is made and before the missions begin, so a test can change
    // the configuration or the profile that Begin() starts from.
    prepare();
    preferences().SetInt("GM_isUsingMission", isUsed);
    MessageBus::Instance()->Initialize();
    // The subscription needs the bus that was initialised just before it.
    MessageBus::Subscribe(MessageBusType::UpdateQuest, listener.Get(), &Listener::OnUpdate);
    Service().SetIsTutorialDone(true);
    QuestManager::Instance()->Begin();
    CloudSync::SessionStarted();
    app.step(2);
    // Whatever the start itself has announced is forgotten here, so that a test counts only the
    // messages it causes.
    listener->updates = 0;
  }
  // Replaces the whole pack, counts included. A reference taken from First() before this call
  // points into the old list and must not be used after it.
  static void Set(QuestPack pack) { Profile().currentQuests = std::move(pack); }
  static const Quest& First() { return Profile().currentQuests->quests.at(0); }
  // As a kill would leave it.
  static std::unique_ptr<PlayerDataModel> Stored() {
    // Background work is finished first, since a save may still be under way there. The profile is
    // then read from its file and not from memory, so a test sees only what has really been
    // stored; without a file, value() throws.
    engine::detail::StepBackgroundWork();
    return PlayerDataModel::FromJson(ProfileFile::Load().value());
  }
};

// Home of somebody who has missions.
struct MissionHome : HomeRun {
  // The preference is set by the callback given to HomeRun, while the missions are begun only
  // after home has been built.
  MissionHome() : HomeRun(1, [] { preferences().SetInt("GM_isUsingMission", 1); }) {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    QuestManager::Instance()->Begin();
    CloudSync::SessionStarted();
    app.run(1);
  }
};

}  // namespace

TEST(Missions, AreReadFromTheirTable) {
  struct Case {
    const char *text, *packs;
    int warnings = 0;
  };
  // The first column groups rows into packs, the second is the type and the third the requirement:
  // "1 3 2 4 1" gives PlaySong 2. A new pack begins when the first column changes, not once for
  // each number, so 1, 2, 1 makes three packs. Windows line ends and a missing last line break do
  // no harm. In the last case the type "x", the unknown type 99 and the row that is too short are
  // dropped with one warning each, and the good row after them still counts.
  const Case cases[] = {
      {"", ""},
      {"1\t3\t2\t4\t1\n1\t2\t3\t0\t0\n2\t16\t1\t0\t0\n", "PlaySong 2, CollectStar 3 | Login 1"},
      {"1\t3\t2\t4\t1\n2\t2\t3\t0\t0\n1\t16\t1\t0\t0\n", "PlaySong 2 | CollectStar 3 | Login 1"},
      {"1\t3\t2\t4\t1\r\n1\t2\t3\t0\t0", "PlaySong 2"},
      {"1\t3\t2\t4\t1\n1\tx\t3\t0\t0\n1\t99\t3\t0\t0\n1\t2\t3\n1\t2\t5\t0\t0\n", "PlaySong 2, CollectStar 5",
       3},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.text);
    // A fresh app for each case, so that the warnings of one aren't counted in the next.
    TestApp app;
    EXPECT_EQ(Summary(QuestPackSource::ReadTable(each.text)), each.packs);
    EXPECT_EQ(app.problems().size(), size_t(each.warnings));
  }
}

TEST(Missions, FitWhatThePlayerHasDone) {
  TestApp app;
  ConfigManager::Instance()->SetConfigSongData(Songs({{{0, "1"}}, {{0, "2"}}}));
  // Gives type, requirement and value in one text. FitToPlayer changes the pack in place, so all
  // three may differ from what went in; a blank at the end means that no song was named.
  const auto fitted = [](QuestType type, float requirement = 1) {
    QuestPack pack = PackWith(type, requirement);
    FitToPlayer(pack);
    return Summary({pack}) + " " + pack.quests[0].valueForQuest;
  };
  // Gives both songs the same result. Mind the order: stars come first here, but PlayerSongModel
  // takes the crowns before the stars.
  const auto reached = [](int stars, int crowns) {
    for (int id = 1; id <= 2; ++id)
      Profile().SetSongData(std::to_string(id),
                            std::make_shared<PlayerSongModel>(id, crowns, stars, 9, 9, false, ""));
  };
  // Neither of the two songs has been played, so two new ones can be asked for. Three can't, and
  // the mission turns into another type that keeps its requirement of 3.
  EXPECT_EQ(fitted(QuestType::PlayNewSong, 2), "PlayNewSong 2 ");
  EXPECT_EQ(fitted(QuestType::PlayNewSong, 3), "ReachAny3Stars 3 ");
  // The song named is the first one that still lacks three stars, here "1". Once song 1 has them,
  // further down, it is "2".
  EXPECT_EQ(fitted(QuestType::Reach3Stars), "Reach3Stars 1 1");
  reached(2, 0);
  // Both songs have a result now, so not even one new song is left to ask for.
  EXPECT_EQ(fitted(QuestType::PlayNewSong), "ReachAny3Stars 1 ");
  Profile().SetSongData("1", std::make_shared<PlayerSongModel>(1, 0, 3, 9, 9, false, ""));
  EXPECT_EQ(fitted(QuestType::Reach3Stars), "Reach3Stars 1 2");
  reached(3, 2);
  // With three stars on both songs the mission moves up to crowns, and starts again at song 1.
  // When these are complete too, it names no song at all.
  EXPECT_EQ(fitted(QuestType::Reach3Stars), "Reach3Crowns 1 1");
  reached(3, 3);
  EXPECT_EQ(fitted(QuestType::Reach3Stars), "ReachAny3Crowns 1 ");
}

TEST(Missions, NameDifferentArtistsAndLeaveTheirTableAsItIs) {
  TestApp app;
  const auto artists = std::make_shared<ConfigArtistDiscovery>();
  ASSERT_TRUE(artists->AppendConfigFromData("id\n1\tBach\t0\t\t\t\n2\tGrieg\t0\t\t\t\n3\tJoplin\t0\t\t\t\n"));
  ConfigManager::Instance()->configArtistDiscovery = artists;
  // Repeated because the artists may fall differently from one time to the next. Only the first
  // mission is barred from artist 3; the second merely has to differ from the first.
  for (int i = 0; i < 20; ++i) {
    QuestPack pack{
        {{.questType = QuestType::HaveSongsInArtistAlbum}, {.questType = QuestType::HaveSongsInArtistAlbum}}};
    FitToPlayer(pack);
    EXPECT_NE(pack.quests[0].valueForQuest, "3");
    EXPECT_NE(pack.quests[0].valueForQuest, pack.quests[1].valueForQuest);
    EXPECT_EQ(pack.quests[1].requirement, 1);
  }
  // The configuration is shared, so choosing artists must neither reorder nor shorten it. Twenty
  // fittings later the ids still read 1, 2, 3.
  std::string order;
  for (const auto& artist : *artists) order += artist->id;
  EXPECT_EQ(order, "123");
  EXPECT_EQ(QuestName({.questType = QuestType::HaveSongsInArtistAlbum, .valueForQuest = "2"}, true).find('<'),
            std::string::npos);
}

TEST(Missions, AreDrawnAnewAfterTheTable) {
  MakeGameContent();
  TestApp app;
  QuestPackSource source;
  // The table has five packs, so cycle 4 takes the last of them and cycle 5 is the first that has
  // to be drawn.
  QuestPack old = source.PackOf(4, nullptr);
  EXPECT_EQ(source.questPacks.size(), 5u);
  bool hadSong = false;
  // Each pack is drawn with the one before it as second argument, because several rules hold
  // between neighbours: the same choice never comes twice running, and neither does a song as
  // reward. Nearly two thousand draws make a rare breach likely to show.
  for (int cycle = 5; cycle < 2000; ++cycle) {
    const QuestPack pack = source.PackOf(cycle, &old);
    ASSERT_EQ(pack.quests.size(), 3u);
    EXPECT_NE(pack.quests[1].questType, pack.quests[2].questType);
    EXPECT_NE(pack.previousPack, old.previousPack);
    EXPECT_FALSE(pack.Rewards().empty());
    const auto isSong = [](const QuestReward& reward) { return reward.type == QuestRewardType::SONGS; };
    const bool hasSong = std::ranges::any_of(pack.Rewards(), isSong);
    EXPECT_FALSE(hasSong && std::ranges::any_of(old.Rewards(), isSong));
    // Remembers that a song came up at least once; otherwise the check above could pass without
    // ever having met one.
    hadSong |= hasSong;
    for (const Quest& quest : pack.quests) EXPECT_NE(quest.questType, QuestType::HaveSongsInArtistAlbum);
    old = pack;
  }
  EXPECT_TRUE(hadSong);
  EXPECT_EQ(app.problems(), std::vector<std::string>());

  // What can't be drawn from is left out; without anything the table begins again.
  old.previousPack = 99;
  source.rewardsTemplate.resize(1);
  source.template2.resize(1);
  EXPECT_EQ(source.PackOf(7, &old).previousPack, 0);
  // Neither entry can be used: 77 is no known mission, and mission 2 has no values to choose from.
  // With nothing to draw, cycle 6 wraps around the five packs of the table, and 6 mod 5 is pack 1.
  // Only one problem is reported for all of this.
  ConfigManager::Instance()->configsFrb->missionTemplate1 =
      R"([{"mission":77,"values":[1]},{"mission":2,"values":[]}])";
  source.ReadTemplates();
  EXPECT_EQ(Summary({source.PackOf(6, &old)}), Summary({source.questPacks[1]}));
  EXPECT_EQ(app.problems().size(), 1u);
}

TEST(Missions, AreNotAboutMatchesWhereThereAreNone) {
  const auto isAboutMatches = [](const Quest& quest) { return IsAboutMatches(quest.questType); };
  for (const bool hasBattles : {true, false}) {
    SCOPED_TRACE(hasBattles);
    CountedMissions run(true, [=] {
      // The answer is replaced before the missions begin, and captured by value because it is
      // asked for long after this callback has returned.
      AskedByHome().hasBattleMenu.Anew() = [=] { return hasBattles; };
      Profile().currentQuests =
          QuestPack{{{.questType = QuestType::WinQuickMatch, .requirement = 3, .count = 1},
                     {.questType = QuestType::PlaySong, .requirement = 2},
                     {.questType = QuestType::PlayQuickMatch, .requirement = 5}}};
    });
    // Without battles the missions about matches in a stored pack are swapped for others, each in
    // its place and with its requirement: 3 wins become 3 stars to collect. PlaySong isn't about
    // matches and stays.
    EXPECT_EQ(Summary({*Profile().currentQuests}), hasBattles
                                                       ? "WinQuickMatch 3, PlaySong 2, PlayQuickMatch 5"
                                                       : "CollectStar 3, PlaySong 2, ReachAny3Stars 5");
    int drawn = 0;
    QuestPackSource source;
    for (int cycle = 5; cycle < 60; ++cycle)
      drawn += int(std::ranges::count_if(source.PackOf(cycle, nullptr).quests, isAboutMatches));
    // Holds both ways: with battles at least one such mission turns up in the 55 packs, without
    // them not a single one.
    EXPECT_EQ(drawn > 0, hasBattles);
  }
}

TEST(Missions, CountUpToTheirEnd) {
  CountedMissions run;
  QuestManager& missions = *QuestManager::Instance();
  EXPECT_EQ(Summary({*Profile().currentQuests}), "PlaySong 2, CollectStar 3, Wishlist 1");
  run.Set(PackWith(QuestType::CollectStar, 10));
  localSink().clear();
  // Two more than needed. The count stops at 10 and completion is reported once, yet each of the
  // 12 calls sends its update.
  for (int star = 0; star < 12; ++star) missions.CountQuest(QuestType::CollectStar, 1, true);
  EXPECT_EQ(QuestProgressText(run.First()), "10/10");
  EXPECT_TRUE(missions.isChanged);
  EXPECT_EQ(SentEvents(), std::vector<std::string>{"quest_completed"});
  run.app.step(2);
  EXPECT_EQ(run.listener->updates, 12);

  run.Set(PackWith(QuestType::AchieveScore, 1000));
  // With false as last argument the value isn't added but kept as the best so far: 600 after 700
  // leaves 700, and there is nothing new to show. With true, as above, it is added.
  missions.CountQuest(QuestType::AchieveScore, 700, false);
  missions.isChanged = false;
  missions.CountQuest(QuestType::AchieveScore, 600, false);
  run.app.step(2);
  EXPECT_EQ(run.First().count, 700);
  EXPECT_FALSE(missions.isChanged);
  // 12 from the stars and one for each of the two scores.
  EXPECT_EQ(run.listener->updates, 14) << "also of what changes nothing";

  // One about an artist without a name fits nobody.
  run.Set(PackWith(QuestType::HaveSongsInArtistAlbum, 2));
  missions.CheckQuestForArtist("12");
  EXPECT_EQ(run.First().count, 0);
  Profile().currentQuests->quests[0].valueForQuest = "1";
  missions.CheckQuestForArtist("12");
  EXPECT_EQ(run.First().count, 1);
}

TEST(Missions, CountInTheProfileThatIsThere) {
  CountedMissions run;
  QuestManager& missions = *QuestManager::Instance();
  run.Set(PackWith(QuestType::CollectStar, 10));
  missions.BeginRun(ConfigSongDataItem());
  missions.CountInRun("CollectStar", 1);
  EXPECT_TRUE(Profile().IsChanged());
  // Counting happens while a song is played, so it must not allocate. The first count is made
  // outside the measurement.
  EXPECT_EQ(CountAllocations([&] { missions.CountInRun("CollectStar", 1); }), 0);

  PlayerDataModel fromCloud;
  fromCloud.currentQuests = PackWith(QuestType::CollectStar, 5);
  // The whole profile is exchanged in the middle of a run. The mission had reached 2 of 10; the
  // next count must go to the new one and give 1 of 5, so nothing found in the old profile may be
  // held on to.
  Profile() = fromCloud;
  missions.CountInRun("CollectStar", 1);
  EXPECT_EQ(QuestProgressText(run.First()), "1/5");
}

TEST(Missions, CountTodaysVisitOnce) {
  CountedMissions run(true, [] {
    // Cycle 5 lies beyond the table, so the pack is drawn from this template, whose only entry is
    // mission 16, Login, with 2 visits required. The start of the session may count just one of
    // them.
    ConfigManager::Instance()->configsFrb->missionTemplate1 = R"([{"mission":16,"values":[2]}])";
    Profile().questCycle = 5;
  });
  EXPECT_EQ(QuestProgressText(run.First()), "1/2");
  // The login is kept in local time written as if it were UTC, so it is compared with local
  // midnight converted in the same way.
  EXPECT_GE(Profile().LastLogin(), UnixSeconds(UtcTime{Time().LocalNow().Date().ticks}));
}

TEST(Missions, ArePaidOnceAndAtOnce) {
  CountedMissions run;
  QuestManager& missions = *QuestManager::Instance();
  missions.ClaimReward("mission");
  EXPECT_EQ(Profile().questCycle, 0) << "it isn't complete";
  missions.CheatQuest();
  missions.ClaimReward("mission");
  // The first claim has already put the next pack in place, and that one isn't complete. So this
  // call pays nothing: the cycle stays at 1 and there is one shield.
  missions.ClaimReward("mission");
  // Nothing here asks for a save, so what the file holds was stored by the claim itself.
  const auto stored = run.Stored();
  EXPECT_EQ(stored->questCycle, 1);
  EXPECT_EQ(stored->Inventory().boostShield, 1);
  EXPECT_EQ(Summary({*stored->currentQuests}), Summary({*Profile().currentQuests}));
  EXPECT_EQ(stored->currentQuests->NumCompleted(), 0);
  // Packs are numbered from 1 and cycles from 0, so pack 5 is cycle 4.
  missions.SetQuest(5);
  EXPECT_EQ(run.Stored()->questCycle, 4);
  EXPECT_EQ(run.First().packId, 5);
}

TEST(Missions, PayASongOrDiamondsForWhoHasThemAll) {
  TestApp app;
  ProfileSongs songs;
  // Makes song 4 the only one that can be won, which the next line makes sure of.
  songs.rows[3]->levelUnlock = -4;
  ASSERT_EQ(SongsToWin().size(), 1u);
  // Two songs are promised but there is only one to win. It is given, and 10 diamonds take the
  // place of the second.
  QuestReward reward{QuestRewardType::SONGS, 2};
  reward.Reward("mission");
  EXPECT_TRUE(Profile().song_buy.Has("4"));
  EXPECT_EQ(reward.songs, "Song 4");
  EXPECT_EQ(Profile().Ruby(), 10);
  EXPECT_EQ(QuestReward({QuestRewardType::INF_SHIELD, 3}).GetRewardTypeEventData(), "inf_shield_3");
  EXPECT_EQ(QuestReward({QuestRewardType(8), 3}).GetName(), "No Name");
}

TEST(Missions, DoNothingWhileTheyAreOff) {
  CountedMissions run(false);
  // One star would complete this mission, so a single count that slips through would show at once.
  run.Set(PackWith(QuestType::CollectStar, 1));
  // Marks the profile as saved, so that a change found at the end can only come from the calls
  // below.
  Profile().SetSaved();
  localSink().clear();
  QuestManager& missions = *QuestManager::Instance();
  missions.BeginRun(ConfigSongDataItem());
  missions.CountInRun("CollectStar", 1);
  missions.CountQuest(QuestType::CollectStar, 1, true);
  missions.CheckQuestForArtist("1");
  missions.ClaimReward("mission");
  missions.ShowNews();
  run.app.run(3);
  EXPECT_EQ(run.First().count, 0);
  EXPECT_FALSE(Profile().IsChanged());
  EXPECT_EQ(run.listener->updates, 0);
  EXPECT_EQ(SentEvents(), std::vector<std::string>());
}

TEST(MissionScreens, TellOfASongOverItsResult) {
  PlayedRun run({}, [] { preferences().SetInt("GM_isUsingMission", 1); });
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  QuestManager::Instance()->Begin();
  CloudSync::SessionStarted();
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  GamePlayCore::Instance()->SetAutoplay(true);
  // Autoplay goes on until something has counted, for at most 60 seconds; only then is the song
  // broken off as failed. A failed song still counts as played.
  ASSERT_TRUE(run.app.runUntil([] { return QuestManager::Instance()->isChanged; }, 60));
  run.Scene()->EndGame("user_failed");
  const auto panel = [] { return FindOfType<ResultQuestUI>(); };
  // The panel clears isChanged when it takes over the news, so both conditions together mean that
  // it shows the current state.
  ASSERT_TRUE(run.app.runUntil([&] { return panel() && !QuestManager::Instance()->isChanged; }, 15));
  run.app.run(2.5);
  std::string bars;
  for (const Ref<MissionBar>& mission : panel()->missionProgresses)
    bars += engine::ToText(mission->bar->Value(), 2) + " ";
  // One of 2 songs, one of 3 stars and nothing on the wishlist.
  EXPECT_EQ(bars, "0.50 0.33 0.00 ");
  EXPECT_TRUE(run.app.runUntil([&] { return !panel(); }, 5)) << "it goes by itself";
}

TEST(MissionScreens, GoWithAFlickUpwards) {
  MissionHome run;
  // Marking a song as favourite moves the Wishlist mission on, and that news brings up the panel.
  FindOfType<Orvane::Cantrels::SongCardUGUI>()->OnBtnToggleFavorite(true);
  run.app.run(1.5);
  const Ref<ResultQuestUI> panel = FindOfType<ResultQuestUI>();
  ASSERT_TRUE(panel);
  const UiRect& sheet = *panel->rectTransform;
  const Vec2 middle =
      sheet.object().GetInParents<Canvas>()->ShownBy()->ToScreen(sheet.object().Position()).XY();
  // Drags from a little below the middle of the sheet and tells whether the panel is still there.
  // A step after each event keeps touch, move and release in separate frames.
  const auto drag = [&](float way) {
    const Vec2 start = middle - Vec2{0, 30};
    FingerDown(1, start);
    run.app.step();
    FingerMove(1, start + Vec2{0, way});
    run.app.step();
    FingerUp(1);
    run.app.run(0.5);
    return panel->object().IsActive();
  };
  // Downwards has to come first, because the flick upwards ends the panel.
  EXPECT_TRUE(drag(-20));
  EXPECT_FALSE(drag(20));
}

TEST(MissionScreens, OpenTheBoxOnce) {
  MissionHome run;
  ASSERT_TRUE(run.app.tap("Missions"));
  run.app.run(1);
  EXPECT_TRUE(run.app.tap("Ok")) << "the first visit explains them";
  run.app.run(0.5);
  // One character for each lamp, a star for a lit one.
  const auto lamps = [] {
    std::string lit;
    for (const Ref<SceneObject>& light : FindOfType<UGUI_Quest>()->indicators)
      lit += light->IsActive() ? '*' : '.';
    return lit;
  };
  EXPECT_EQ(lamps(), "...");
  QuestManager::Instance()->CountQuest(QuestType::Wishlist, 1, true);
  QuestManager::Instance()->CountQuest(QuestType::CollectStar, 3, true);
  run.app.step(3);
  // The lamps fill from the left by the number of completed missions. Wishlist and CollectStar are
  // third and second in the pack, yet the first two lamps are lit.
  EXPECT_EQ(lamps(), "**.");
  EXPECT_FALSE(run.app.tap("Open"));
  QuestManager::Instance()->CountQuest(QuestType::PlaySong, 2, true);
  run.app.step(3);
  EXPECT_EQ(lamps(), "***");
  ASSERT_TRUE(run.app.tap("Open"));
  // A second tap before any time has passed must find nothing to press, or the box could be opened
  // twice.
  EXPECT_FALSE(run.app.tap("Open"));
  run.app.run(0.5);
  // The lamps already belong to the next pack, of which nothing is done.
  EXPECT_EQ(lamps(), "...");
  const auto isBoxOpen = [] { return SV_Root::Instance()->CurrentPopup() == "OpenMissionGiftBox"; };
  EXPECT_TRUE(isBoxOpen());
  // The button can't be relied on at once, so the tap is tried again until it lands, for at most 5
  // seconds.
  ASSERT_TRUE(run.app.runUntil([&run] { return run.app.tap("Ok"); }, 5));
  run.app.run(0.5);
  EXPECT_FALSE(isBoxOpen());
  EXPECT_EQ(Profile().Inventory().boostShield, 1);
  run.app.run(4);
  EXPECT_TRUE(run.app.tap("WayHome")) << "there is no bottom bar yet";
  EXPECT_EQ(run.app.problems(), std::vector<std::string>());
}
