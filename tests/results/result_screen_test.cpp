// The screen after a song: what it tells, when the player may go on, and where to.

#include "ads/ads_helper_v2.h"
#include "audio/play_song_preview_manager.h"
#include "cards/song_card_ugui.h"
#include "config/framework/feature_config.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/remote/tutorial_flow_config.h"
#include "discovery/packs/sotd_banner.h"
#include "discovery/packs/sotd_offer.h"
#include "discovery/tab/discovery_samples.h"
#include "engine/data/describe.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "gameplay/scene/game_play_scene_controller.h"
#include "gameplay/scene/played_run.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/play_rules.h"
#include "playerdata/player_data_service.h"
#include "results/presentation/new_result_screen_controller.h"
#include "results/screen/result_scene_controller.h"
#include "results/suggestions/result_suggest_song.h"
#include "rewards/level/level_bar_ugui.h"
#include "rewards/reward_tables.h"
#include "services/local_sink.h"
#include "session/discovery_state.h"
#include "session/run_result.h"
#include "session/song_lock.h"
#include "session/song_of_the_day.h"

// What a contest could show below a result.
class ContestBoard : public ResultEnding {
 public:
  // Notes each call in the order it comes, so that a test can compare the whole course of events
  // as one string.
  std::string told;
  SongRow nextSong;
  void ShowRun(const RunResult& run, float, bool) override { told += std::to_string(run.score); }
  void StartInit() override { told += " begins"; }
  void Present() override { told += " moves in"; }
  // The texts are ids that the test reads back as Yes and No. The true beside the first one puts
  // the advert's sign on Replay.
  ResultButtons Buttons() const override { return {{"264", true}, {"265"}, false}; }
  void OnReplay() override { told += " again"; }
  // Starts nothing itself but hands the next play over through plays, and the test then finds its
  // song and mode in GlobalService.
  void OnNext() override {
    plays({.song = nextSong, .mode = GAME_PLAY_MODE::WEEKLY_CHALLENGE, .from = "contest"});
  }
};
DESCRIBE(ContestBoard) {}

namespace {

// A player who knows the game ends a run, or a new one their first.
struct ResultAfterRun : PlayedRun {
  // What the next Open will show. Open books a copy, so a later change reaches the screen only
  // after it is booked again; the song behind it is shared and not copied.
  RunResult reached;
  explicit ResultAfterRun(bool isTutorialDone = true) {
    PlayerDataService::Instance()->SetIsTutorialDone(isTutorialDone);
    reached.song = Song(0);
    reached.score = 1240;
    reached.isFirst = !isTutorialDone;
  }
  // Song and run are set before the scene opens, so that the screen finds them when it comes up.
  void Open() {
    GlobalService::Instance()->SetCurrentSongPlay(reached.song);
    BookLastRun(std::make_shared<const RunResult>(reached));
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
    ASSERT_TRUE(app.runUntil([] { return IsShown("ResultUI"); }));
  }
  static SceneObject& Hall() {
    return *SSSceneManager::Instance()->GetController("ResultUI")->object().Find("Hall");
  }
  static std::string Text(const char* path) { return Hall().Find(path)->Get<Label>()->Text(); }
  // A hidden parent hides its children here, too, so a button in a panel that is switched off
  // doesn't count as seen.
  static bool IsSeen(const char* path) { return Hall().Find(path)->IsActiveInHierarchy(); }
  // Seconds until that button, touched all the time, leads away.
  double TimeUntil(const char* button) {
    // CurrentSongPlayType stays empty until a way on is taken, which ends the loop. A touch that
    // finds no button lets a frame pass instead. After 5 seconds of game time the result is -1, so
    // a check for at least 0 asks whether the button works at all.
    const double begin = Time().GameTime();
    while (GlobalService::Instance()->CurrentSongPlayType.empty()) {
      if (!app.tap(button)) app.step();
      if (Time().GameTime() > begin + 5) return -1;
    }
    return Time().GameTime() - begin;
  }
};

}  // namespace

TEST(ResultScreen, CelebratesAndThenLeadsToTheNextSongOnce) {
  ResultAfterRun run;
  run.reached.stars = run.reached.crowns = 3;
  run.reached.isNewBest = true;
  run.Open();
  // At this moment the figures are still counting up, so they must lie between 0 and the full
  // score.
  run.app.run(0.6);
  EXPECT_GT(std::stoi(run.Text("Safe/NewResult/Score/Figures")), 0);
  EXPECT_LT(std::stoi(run.Text("Safe/NewResult/Score/Figures")), 1240);
  // The button is touched all along, so this is the first touch that is accepted: about 0.6 + 2.4
  // = 3 seconds after the screen has opened.
  EXPECT_NEAR(run.TimeUntil("Next"), 2.4, 0.3);
  EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "1240");
  EXPECT_EQ(run.Text("Safe/NewResult/Badge/Word"), "All perfect ");
  EXPECT_TRUE(run.IsSeen("Safe/NewResult/Score/Ribbon"));
  // The way on was chosen within TimeUntil. Neither of these touches may change it or start a
  // second one, so song 1 follows and not song 0 again.
  run.app.tap("Next");
  run.app.tap("Replay");
  ASSERT_TRUE(run.Start());
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(1)) << "the next in order";
}

TEST(ResultScreen, GetsWarmerWithEachStar) {
  for (const bool isNew : {true, false}) {
    ResultAfterRun run(isNew);
    run.reached.stars = 2;
    run.Open();
    // How strongly the picture of a room shows: its alpha, or 0 while it is switched off.
    const auto warmth = [&run](const char* room) {
      const SceneObject& picture = *run.Hall().Find("Room")->Find(room);
      return picture.IsActive() ? picture.Get<Image>()->colour.a : 0;
    };
    // The rooms come one after the other: when the first begins to show, the second is still dark.
    // Two stars end with the second in full and the third dark.
    ASSERT_TRUE(run.app.runUntil([&] { return warmth("1") > 0; }, 3));
    EXPECT_EQ(warmth("2"), 0);
    run.app.run(2);
    EXPECT_EQ(warmth("2"), 1);
    EXPECT_EQ(warmth("3"), 0);
    // A second result on the same screen, without opening the scene again. OnEnableFS is called by
    // hand and has to clear the rooms that the first result left lit.
    run.reached.stars = 0;
    BookLastRun(std::make_shared<const RunResult>(run.reached));
    FindOfType<Orvane::Cantrels::ResultSceneController>()->OnEnableFS();
    EXPECT_EQ(warmth("2"), 0) << "the next one begins calm";
  }
}

TEST(ResultScreen, OffersAnotherTryAtOnceAfterABadRun) {
  ResultAfterRun run;
  // 1240 points against a best of 2000, and no stars set: there is nothing to celebrate, so Replay
  // is lit instead of Next and answers within 1 to 2 seconds, sooner than after a good run.
  run.reached.bestBefore = 2000;
  run.Open();
  const auto isLit = [&run](const char* button) {
    return run.Hall().Find("Safe/Buttons")->Find(button)->Get<Image>()->sprite ==
           LoadResource<Sprite>("kit/button");
  };
  run.app.run(0.1);
  EXPECT_TRUE(isLit("Replay") && !isLit("Next"));
  const double waited = run.TimeUntil("Replay");
  EXPECT_GT(waited, 1);
  EXPECT_LT(waited, 2);
  ASSERT_TRUE(run.Start());
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(0));
}

TEST(ResultScreen, EndsAsTheRulesOfAPlaySay) {
  ResultAfterRun run;
  const std::string folder = run.app.dataFolder() + "/contest";
  AddResourceFolder(folder, [](auto...) { return std::string(); });
  ASSERT_TRUE(
      WriteFile(folder + "/Board.xml", R"(<Object name="Board" anchor="stretch"><ContestBoard/></Object>)"));
  // The ending takes a plain pointer to the path, so the string needs a name and must live as long
  // as the screen may use it.
  const std::string board = folder + "/Board";
  run.Open();
  auto& screen = *FindOfType<Orvane::Cantrels::ResultSceneController>();
  screen.BringEnding({.ending = "there is no such board"});
  run.app.run(0.1);
  EXPECT_TRUE(run.IsSeen("Safe/Songs") && run.IsSeen("Safe/Buttons")) << "there is always a way on";
  screen.BringEnding({.ending = board.c_str()});
  EXPECT_FALSE(run.IsSeen("Safe/Buttons")) << "they don't say yet what they do";
  run.app.run(3);
  // One call each of ShowRun, StartInit and Present, in this order. A call too many would show up
  // in the text.
  ContestBoard& shown = *run.Hall().Find("Safe/Board")->Get<ContestBoard>();
  EXPECT_EQ(shown.told, "1240 begins moves in");
  EXPECT_FALSE(run.IsSeen("Safe/Songs"));
  EXPECT_EQ(run.Text("Safe/Buttons/Replay/Label") + run.Text("Safe/Buttons/Next/Label"), "Yes No ");
  EXPECT_TRUE(run.IsSeen("Safe/Buttons/Replay/Advert"));
  EXPECT_FALSE(run.IsSeen("Safe/Buttons/Next/Advert"));

  // While the board is there the screen's own buttons speak for it. Its OnReplay just notes the
  // call and leads nowhere, so the screen stays and Next can be touched after it.
  ASSERT_TRUE(run.app.tap("Replay"));
  EXPECT_EQ(shown.told, "1240 begins moves in again");
  shown.nextSong = run.Song(2);
  ASSERT_TRUE(run.app.tap("Next"));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(2));
  EXPECT_EQ(GlobalService::Instance()->PlayMode(), GAME_PLAY_MODE::WEEKLY_CHALLENGE);
}

TEST(ResultScreen, PlaysASongThatIsStillLockedAgainForAnAdvert) {
  ResultAfterRun run;
  // The adverts are set up by hand and get three seconds to load before one is needed.
  AdsHelperV2::Instance()->Init();
  run.app.run(3);
  // A level far above the player's keeps the song locked, although it has just been played. The
  // row is shared, so the screen sees the change as well.
  run.reached.song->levelUnlock = 50;
  PlayerDataModel& player = Profile();
  player.SetSongData(run.reached.song->IdToString(),
                     std::make_shared<PlayerSongModel>(run.reached.song->id, 0, 0, 100, 100, false, ""));
  run.Open();
  run.app.run(3);
  run.app.tap("Replay");
  run.app.run(1);
  EXPECT_TRUE(PlayedRun::IsShown("ResultUI")) << "the advert comes first";
  // The scene changes when the advert is over. The song is then marked as won by an advert, and
  // the replay is logged once.
  ASSERT_TRUE(run.app.runUntil([] { return !PlayedRun::IsShown("ResultUI"); }, 20));
  ASSERT_TRUE(run.Start());
  EXPECT_TRUE(PlayerDataService::Instance()->GetSongData(run.reached.song.get())->IsAdReward());
  EXPECT_EQ(localSink().records({.name = "Song_replay_result_normal"}).size(), 1u);
}

TEST(ResultScreen, OffersTodaysSongForAnAdvert) {
  ResultAfterRun run;
  AdsHelperV2::Instance()->Init();
  run.app.run(3);
  // An album's.
  const SongRow song = run.reached.song = ConfigManager::Instance()->configSongData()->GetSongDataItemById(7);
  // The song just played is made today's song itself, so the offer has to appear although the
  // player already has a record of it.
  SongOfTheDay::Instance()->songOfTheDayID = {song->id, song->qrdID};
  Profile().SetSongData(song->IdToString(),
                        std::make_shared<PlayerSongModel>(song->id, 0, 3, 100, 100, false, ""));
  run.reached.stars = 3;
  run.Open();
  run.app.run(6);
  const auto isOffered = [&run] { return run.Hall().GetInChildren<Orvane::SOTDBanner>() != nullptr; };
  ASSERT_TRUE(isOffered());
  const RecyclingList& list = *run.Hall().GetInChildren<ResultSuggestSong>()->object().Get<RecyclingList>();
  // Counted while the offer is still in the list: when it goes, one row less must be left and the
  // others stay.
  const int rows = list.Count();
  ASSERT_TRUE(run.app.tap("Unlock"));
  run.app.run(1);
  ASSERT_TRUE(run.app.tap("Close"));  // too early
  run.app.run(1);
  // The video was closed too early, so playing the song again must not turn the broken attempt
  // into a won one. The offer has to be there for a second try.
  GamePlaySceneController::KeepUnlocked(*song);  // it is played again
  EXPECT_TRUE(Orvane::SOTDOffer::IsThere()) << "nothing was won";
  ASSERT_TRUE(run.app.tap("Unlock"));
  // Today's song is forgotten before the video ends. The reward must still go to the song that the
  // player asked for, so it can't be looked up at the end.
  SongOfTheDay::Instance()->songOfTheDayID.reset();  // midnight passes while the video runs
  const auto isKept = [&song] {
    return PlayerDataService::Instance()->GetSongData(song.get())->IsAdReward();
  };
  ASSERT_TRUE(run.app.runUntil(isKept, 20));
  ASSERT_TRUE(run.app.runUntil([&] { return !isOffered(); }));
  EXPECT_EQ(list.Count(), rows - 1) << "diamonds are still offered below";
  EXPECT_TRUE(PlayedRun::IsShown("ResultUI"));
  EXPECT_TRUE(checkSongUnlock(*song)) << "it stays open";
}

TEST(ResultScreen, CanBeTheClassicOneWithOneWayOnForANewPlayer) {
  ResultAfterRun run(false);
  // This feature brings the classic layout for a player who is still in the tutorial. Home and
  // Replay are hidden there, so Next has to work or the player would be stuck.
  Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->FreeSongTutorial.Read(
      Json::Object({{"_defaultIsEnabledValue", true}}));
  run.reached.stars = 2;
  run.Open();
  run.app.run(3);
  EXPECT_EQ(run.Text("Safe/ClassicResult/Score"), "1240");
  EXPECT_FALSE(run.IsSeen("Safe/NewResult"));
  EXPECT_FALSE(run.IsSeen("Safe/Home"));
  EXPECT_FALSE(run.IsSeen("Safe/Buttons/Replay"));
  EXPECT_GE(run.TimeUntil("Next"), 0);
}

TEST(ResultScreen, LooksTheSameForANewPlayer) {
  ResultAfterRun run(false);
  run.reached.stars = 2;
  run.Open();
  // The same new player without that feature gets the new layout with all its buttons.
  run.app.run(3);
  EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "1240");
  for (const char* button : {"Safe/Home", "Safe/Buttons/Replay", "Safe/Buttons/Next"})
    EXPECT_TRUE(run.IsSeen(button));
  EXPECT_FALSE(run.IsSeen("Safe/AddToPlaylist")) << "home doesn't show playlists yet";
}

// Popups that come first hold the stars up; nothing else does, and they come once.
TEST(ResultScreen, WaitsForPopups) {
  ResultAfterRun run;
  SV_Root& views = *SV_Root::Instance();
  run.Open();
  // The first popup can't be shown and must be passed over, not waited for. The second holds the
  // count at 0 until it is closed; two seconds later the score is complete.
  views.LoadPopup("ThereIsNoSuchPopup", {}, true);
  views.LoadPopup("ShopPopup", {}, true);
  run.app.run(3);
  EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "0");
  views.Close();
  run.app.run(2);
  EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "1240");
}

TEST(ResultScreen, HonoursWhatWasPlayed) {
  using Orvane::BadgeFor;
  using Orvane::ResultBadge;
  const struct {
    int stars, continues, great, good;
    ResultBadge badge;
  } runs[] = {{3, 0, 0, 0, ResultBadge::Perfect},
              {3, 0, 5, 0, ResultBadge::Streak},
              {3, 0, 5, 1, ResultBadge::Fine},
              {3, 1, 0, 0, ResultBadge::Fine},
              {2, 0, 0, 0, ResultBadge::None}};
  for (const auto& [stars, continues, great, good, badge] : runs) {
    RunResult run;
    run.stars = stars, run.continues = continues, run.great = great, run.good = good;
    EXPECT_EQ(BadgeFor(run), badge) << stars << " " << continues << " " << great << " " << good;
  }
}

TEST(ResultScreen, LeadsAChildToASongThatIsNew) {
  ResultAfterRun run;
  PlayAsChildForSample();
  std::vector<SongRow> open;
  for (const SongRow& song : ConfigManager::Instance()->configSongData()->records)
    if (checkSongUnlock(*song)) open.push_back(song);
  // The songs are used up to index 3, so at least four must be open.
  ASSERT_GT(open.size(), 3u);
  const auto play = [](const SongRow& song) {
    Profile().SetSongData(song->GetCorrectSongId(),
                          std::make_shared<PlayerSongModel>(song->id, 0, 1, 100, 100, false, song->qrdID));
  };
  run.reached.song = open[0];
  play(open[0]);
  play(open[1]);
  run.Open();
  run.app.run(1);
  ResultSuggestSong& songs = *run.Hall().GetInChildren<ResultSuggestSong>();
  // Song 0 was just played and song 1 before it, so the first new one in order is song 2.
  EXPECT_EQ(songs.NextSong(), open[2]);
  // In the album that it came from.
  discoveryState().BackupSong = std::make_unique<BackupSongListDiscovery>();
  discoveryState().BackupSong->typePlayed = BackupSongListDiscovery::kAlbum;
  const auto grownUps = std::make_shared<ConfigSongDataItem>();
  grownUps->id = 9999, grownUps->levelUnlock = unlock_code::kOpen;
  // In an album the search goes on behind the song just played, here the second row. The
  // grown-ups' row is passed over although it is open, song 1 has been played, and so song 3
  // follows; song 2 stands before the played one and isn't taken.
  discoveryState().BackupSong->data = {open[2], open[0], grownUps, open[1], open[3]};
  songs.InitList();
  EXPECT_EQ(songs.NextSong(), open[3]);
  // With each open song played there is nothing new, and NextSong gives nullptr, for which a
  // caller must be ready.
  for (const SongRow& song : open) play(song);
  songs.InitList();
  EXPECT_EQ(songs.NextSong(), nullptr);
}

// A chest for adverts, boxes and the question for a rating wait for the grown-up.
TEST(ResultScreen, OpensNothingOfTheGrownUpsForAChild) {
  for (const bool isChild : {true, false}) {
    SCOPED_TRACE(isChild);
    ResultAfterRun run;
    GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
    remote.fs_commercial_break_new_ui = true;
    remote.fs_progression = {{3}, {1}};
    preferences().SetInt("OFF_ADS_TUTORIAL", 1);
    if (isChild) PlayAsChildForSample();
    PlayerDataModel& player = Profile();
    // A chest that waits for no more adverts is due. For the grown-up it is opened, which leaves
    // -1 and one more song; for the child it stays at 0 until later.
    player.owedForAds.chest = 0;
    player.boxes = 2;
    const size_t songs = player.song_buy.size();
    run.Open();
    std::string seen;
    // Popups come and go, so the names are gathered every half second for 7 seconds. One look at
    // the end could miss some.
    for (int i = 0; i < 14; ++i) {
      run.app.run(0.5);
      seen += SV_Root::Instance()->CurrentPopup();
    }
    EXPECT_EQ(seen.empty(), isChild) << seen;
    EXPECT_EQ(player.owedForAds.chest, isChild ? 0 : -1);
    EXPECT_EQ(player.song_buy.size(), songs + !isChild);
    EXPECT_EQ(player.boxes, 2);
  }
}

TEST(ResultScreen, OffersDiamondsBelowTheSongs) {
  ResultAfterRun run;
  AdsHelperV2::Instance()->Init();
  run.Open();
  run.app.run(2);
  RecyclingList& list = *run.Hall().GetInChildren<ResultSuggestSong>()->object().Get<RecyclingList>();
  // The offer is the last row, and the list has to be moved there and given two frames before its
  // button can be touched.
  list.MoveTo(list.Count() - 1);
  run.app.step(2);
  const int before = PlayerDataService::Instance()->GetRuby();
  ASSERT_TRUE(run.app.tap("Watch"));
  run.app.run(6);
  EXPECT_GT(PlayerDataService::Instance()->GetRuby(), before);
}

// A new level is told before the stars; two that nobody saw are told as one.
TEST(ResultScreen, TellsOfANewLevelFirst) {
  ResultAfterRun run;
  const auto popup = [] { return SV_Root::Instance()->CurrentPopup(); };
  // Shows a run that rises by one level, and stops early enough to see which popup came first.
  const auto playTo = [&](int level) {
    run.reached.levelBefore = level - 1, run.reached.level = level;
    run.Open();
    run.app.run(0.8);
  };
  playTo(4);
  EXPECT_EQ(popup(), "") << "the first result of all has no popups";
  // Another scene in between, so that the next Open brings up a new result screen and doesn't find
  // the old one still shown.
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(1);
  PlayerDataModel& player = Profile();
  player.levelNew = 7;
  ConfigManager::Instance()->config_level_reward = std::make_shared<ConfigLevelReward>();
  // Levels 5 and 6 have gifts, of 200 and 30 coins, and level 7 has none. The player rises from 4
  // to 7, so two gifts must follow the one popup.
  ConfigManager::Instance()->config_level_reward->LoadFromString(
      "level\tdiamonds\tcoins\tsong\tmore\n5\t10\t200\t0\t0\n6\t1\t30\t0\t0\n");
  playTo(7);
  ASSERT_EQ(popup(), "LevelUpVFXPopup");
  EXPECT_EQ(SV_Root::Instance()->top()->object().FindBelow("Title")->Get<Label>()->Text(), "Level 7");
  run.app.run(5);
  EXPECT_EQ(popup(), "LevelUpVFXPopup") << "gifts wait";
  EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "0");
  // Levels 4 to 7 were told as one: the gifts of 5 and 6 are there.
  const int coins = player.Coin();
  // The sums so far: 200 after the gift of level 5, and 200 + 30 = 230 after that of level 6. The
  // second touch in each round must not pay again.
  for (const int all : {200, 230}) {
    ASSERT_TRUE(run.app.tap("Collect"));
    run.app.tap("Collect");
    EXPECT_EQ(player.Coin(), coins + all);
    run.app.run(2);
  }
  run.app.run(3);
  EXPECT_EQ(popup(), "");
  EXPECT_EQ(PlayerDataService::Instance()->GetStateLevelReward(5), RewardLevelState::Claimed);
  EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "1240");
  EXPECT_EQ(run.Text("Safe/NewResult/Points/Level/Badge/Level"), "7");
  EXPECT_NE(run.Text("Safe/NewResult/Points/Level/Next"), "");
  EXPECT_TRUE(run.IsSeen("Safe/AddToPlaylist"));
  FindOfType<levelBarUGUI>()->HoldAt(100, 0);
  EXPECT_EQ(run.Text("Safe/NewResult/Points/Level/Next"), "") << "none comes after it";
}

TEST(ResultScreen, ShowsTheStarsWhateverTheAdvertDoes) {
  // Adverts that work, one that fails when shown, a service that gives no word and one that can't
  // load. The stars and the way on must come in each case.
  for (const HousePlan& plan : {HousePlan(), {.failedShows = 1}, {.silent = true}, {.failedLoads = -1}}) {
    SCOPED_TRACE(WriteJson(plan).Dump());
    ResultAfterRun run;
    // Count and interval are set so that an advert is due with this result, and the plan stands
    // before Init begins to load.
    preferences().SetInt("accumulated_count_me_start", 100);
    ConfigManager::Instance()->spinoffConfig->ISAdsInterval = 0;
    housePlan() = plan;
    AdsHelperV2::Instance()->Init();
    run.app.run(3);
    run.reached.seconds = 60;
    run.reached.stars = 2;
    run.reached.level = 2, run.reached.levelBefore = 1;
    run.Open();
    run.app.run(19);  // the advert, and the song that it brings nearer
    EXPECT_EQ(run.Text("Safe/NewResult/Score/Figures"), "1240");
    EXPECT_GE(run.TimeUntil("Replay"), 0);
  }
}

// A finger that is quick, or changes its mind.
TEST(ResultScreen, BeginsASongOnceWhoeverLeadsToIt) {
  ResultAfterRun run;
  run.Open();
  run.app.run(4);
  const auto& songs = *FindOfType<ResultSuggestSong>();
  auto& card = *songs.object().GetInChildren<Orvane::Cantrels::SongCardUGUI>();
  const SongRow chosen = card.Model();
  // Clicks are counted from here on. The card is touched twice, then Next, then Menu: the first
  // choice must win, with one click logged, and the game must still be there two seconds after it
  // appears.
  localSink().clear();
  card.OnSongPlay();
  card.OnSongPlay();
  auto& screen = *FindOfType<Orvane::Cantrels::ResultSceneController>();
  screen.NextSong();
  run.app.run(0.1);
  screen.Menu();
  EXPECT_EQ(localSink().records({.name = "song_click"}).size(), 1u);
  ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("GamePlay"); }));
  run.app.run(2);
  EXPECT_TRUE(PlayedRun::IsShown("GamePlay"));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), chosen);
}

TEST(ResultScreen, MakesItsSongsAGiftToANewPlayer) {
  ResultAfterRun run(false);
  // The gift needs the tutorial feature and the free recommendations together. It is recognised by
  // an object named Text in the first row.
  Norq::GameConfig::GameConfigManager::Shared().FeatureConfig->FreeSongTutorial.Read(
      Json::Object({{"_defaultIsEnabledValue", true}}));
  ConfigManager::Instance()->configsFrb->TutorialFlow.As<TutorialFlowConfig>().freeRecmd = true;
  run.Open();
  run.app.run(4);
  EXPECT_TRUE(
      FindOfType<ResultSuggestSong>()->object().GetInChildren<RecyclingList>()->ShownItem(0)->Find("Text"));
}

TEST(ResultScreen, LetsALongListRestOverItOrUnderIt) {
  ResultAfterRun run;
  run.Enter("AB_RECOMMENDATION_PLAYLIST_FEATURE", "on");
  run.Open();
  run.app.run(4);
  const RecyclingList& list = *FindOfType<ResultSuggestSong>()->object().GetInChildren<RecyclingList>();
  const auto drag = [&](float way) {
    constexpr int kSteps = 20;
    // The finger goes down at step 0 and then moves evenly in 20 steps, one a frame.
    for (int step = 0; step <= kSteps; ++step) {
      // A way down starts at 300 and a way up at 900, so with 300 either way the finger ends at
      // 600.
      const Vec2 finger{360, (way > 0 ? 300 : 900) + way * float(step) / kSteps};
      step == 0 ? FingerDown(1, finger) : FingerMove(1, finger);
      run.app.step();
    }
    FingerUp(1);
    run.app.run(1);
    return list.View().Offset().y;
  };
  const float header = list.padding.top;
  // After the finger has left, the list rests at one of two places: exactly at its top padding
  // when pulled down, or at 0 when pushed up again.
  EXPECT_EQ(drag(300), header);
  EXPECT_EQ(RectOf(*list.ShownItem(0)).position.x, 0) << "the songs are still there";
  EXPECT_EQ(drag(-300), 0);
}

TEST(ResultScreen, PlaysTheSongThatIsLitWhateverBecomesTodaysSong) {
  ResultAfterRun run;
  run.Open();
  run.app.run(4);
  const ResultSuggestSong& songs = *FindOfType<ResultSuggestSong>();
  const auto lit = [] { return PlaySongPreviewManager::CurrentHighlightSong(); };
  ASSERT_TRUE(lit());
  EXPECT_EQ(songs.NextSong(), lit());
  // Lights another card by hand. A lost connection, a pause and a new song of the day follow, each
  // a chance to light a different one, but Next must lead to the card the player sees lit.
  PlaySongPreviewManager::Instance()->LightCard(run.Song(5));
  SetReachability(Reachability::None);
  SetPaused(true);
  SetPaused(false);
  run.app.run(1);
  EXPECT_EQ(songs.NextSong(), run.Song(5));
  SongOfTheDay::Instance()->OnSetSOTD({{run.Song(7)->id, ""}});
  EXPECT_EQ(songs.NextSong(), run.Song(5));
  EXPECT_EQ(lit(), run.Song(5));
}

// An evening of one song: what a play and its result make goes with them.
TEST(ResultScreen, LeavesNothingBehindPlayAfterPlay) {
  ResultAfterRun run;
  // Counts the objects in the scene by their path. The comma counts first and then returns false,
  // so that the visit goes on through the whole tree.
  const auto objects = [] {
    std::map<std::string, int> names;
    for (SceneObject* root : RootObjects())
      root->Visit(true, [&](const SceneObject& object) { return ++names[object.Path()], false; });
    return names;
  };
  // The second evening's play is the measure, not the first, so what is made once and kept is
  // already in it. After the tenth, each path must occur just as often.
  std::map<std::string, int> afterTwo;
  run.Choose(run.Song(0));
  for (int play = 1; play <= 10; ++play) {
    ASSERT_TRUE(run.Start()) << play;
    run.app.run(1);
    run.Scene()->EndGame("user_failed");
    ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
    run.app.run(3);
    if (play == 2) afterTwo = objects();
    // Left out after the tenth, so that both counts are taken with the result screen open.
    if (play < 10) ASSERT_GE(run.TimeUntil("Replay"), 0);
    // TimeUntil stops as soon as this is set, so it must be empty again before the next round.
    GlobalService::Instance()->CurrentSongPlayType.clear();
  }
  EXPECT_EQ(objects(), afterTwo);
}
