// A child's own game, as a child and its parents use it.

#include "actions/actions.h"
#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "analytics/sent_events.h"
#include "config/abtest/ab_test_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "discovery/tab/layout_discovery.h"
#include "discovery/tab/song_list_discovery.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/net/http_peer.h"
#include "gameplay/extras/shield_activation.h"
#include "home/heard_and_lit.h"
#include "home/home_run.h"
#include "home/kids/kid_mode_controller.h"
#include "home/kids/kid_mode_event_tracking.h"
#include "home/kids/kid_rows.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/who_plays.h"
#include "presentation/hud/ui_boost.h"
#include "services/device_passcode.h"
#include "session/song_of_the_day.h"
#include "shop/themes/theme_shop.h"

namespace {

struct KidRun : HomeRun {
  // Level 4 gives home its bottom bar, and AB_KID_MODE is entered with these rows in the prepare
  // step, before home opens.
  explicit KidRun(const char* rows = "[]") : HomeRun(4, [rows] { Enter("AB_KID_MODE", rows); }) {
    app.run(1);
  }
  // As if it had been loaded before: the first six songs.
  void KeepKidSongs() {
    const std::vector<std::string> lines = Split(LoadResource<TextAsset>("main_song_list/songs")->text, '\n');
    std::string table;
    for (size_t i = 0; i <= 6; ++i) table += lines[i] + "\n";
    WriteFile(app.dataFolder() + "/kid_songdata_1", table);
  }
  static KidModeController& Bar() { return *Home().object().GetInChildren<KidModeController>(); }
  static size_t Songs() { return ConfigManager::Instance()->configSongData()->records.size(); }
  static bool IsInKidMode() { return ABTestManager::Instance()->IsInKidMode(); }
  static std::string Screen() { return SV_Root::Instance()->CurrentScreen(); }
  static std::string Popup() { return SV_Root::Instance()->CurrentPopup(); }
  // Presses the toggle, and waits until the view that covers the switch has gone.
  bool Switch() {
    // Calls the handler directly, so a popup lying over the toggle doesn't stop it. True means
    // that the switch has come to its end, not that the mode has changed: a lock that was
    // cancelled gives true as well.
    Bar().toggle->OnClicked({});
    return app.runUntil([] { return Bar().toggle->interactable; }, 40);
  }
  // With a finger: what lies over the toggle takes the touch.
  void TapToggle() { app.tap(Bar().toggle->object(), 0.02); }
  // Clicks the first button of that name that can be seen, whatever lies over it. If there is none
  // it says nothing, so the check after it has to notice. The wait gives popups time to change.
  void Press(std::string_view name) {
    for (const Button* button : FindAllOfType<Button>()) {
      if (button->object().name() != name || !button->object().IsActiveInHierarchy()) continue;
      Ref(const_cast<Button&>(*button))->Click();
      break;
    }
    app.run(1.2);
  }
};

struct KidsReward : Tracked {
  // Listens from here on, so it has to exist before the reward is asked for.
  KidsReward() { MessageBus::Subscribe(MessageBusType::RewardForContinueGame, this, &KidsReward::Take); }
  void Take(Message&) { hasCome = true; }
  bool hasCome = false;
};

}  // namespace

TEST(KidMode, SwapsTheSongsAndGivesThemBack) {
  KidRun run;
  run.KeepKidSongs();
  const size_t all = run.Songs();
  ASSERT_TRUE(run.Switch());
  EXPECT_TRUE(run.IsInKidMode());
  EXPECT_EQ(run.Songs(), 6);
  EXPECT_EQ(run.Home().object().GetInChildren<UGUI_Home>()->rows().size(), 6);  // and nothing between them

  run.app.run(1);
  EXPECT_EQ(run.Popup(), "MessagePopup");  // shall the way back ask for the lock?
  run.Press("Yes");
  EXPECT_EQ(run.Popup(), "MessagePopup");  // there is none
  run.Press("Ok");
  EXPECT_EQ(run.Screen(), "KidModeProfilePopup");
  InputField& name = *SV_Root::Instance()->currentScreenView()->object().GetInChildren<InputField>();
  // Refused are one letter between spaces, spaces alone and 13 letters. The last is taken and kept
  // exactly as typed, with its "<b>".
  for (const auto& [typed, isTaken] :
       {std::pair(" A ", false), {"   ", false}, {"Abcdefghijklm", false}, {"<b>Al", true}}) {
    SCOPED_TRACE(typed);
    name.SetText(typed);
    run.Press("Done");
    EXPECT_EQ(run.Popup(), isTaken ? "" : "MessagePopup");
    if (!isTaken) run.Press("Ok");
  }
  run.Press("Done");  // with the first picture
  EXPECT_EQ(run.Screen(), "");
  EXPECT_EQ(Profile().kidProfileName, "<b>Al");

  ASSERT_TRUE(run.Switch());
  EXPECT_FALSE(run.IsInKidMode());
  EXPECT_EQ(run.Songs(), all);

  ASSERT_TRUE(run.Switch());
  const auto entries = localSink().records({.name = "kid_mode_activate", .sink = "analytics"});
  // The child's game was entered twice with a way back in between. The way back adds no record, so
  // the counts are 1 and 2.
  ASSERT_EQ(entries.size(), 2);
  EXPECT_EQ(entries[0].params[0], (Orvane::Utils::Param{"accumulated_count", 1}));
  EXPECT_EQ(entries[1].params[0], (Orvane::Utils::Param{"accumulated_count", 2}));
}

TEST(KidMode, BeginsWithItsFirstSongUnlessTheMusicIsOff) {
  KidRun run;
  run.KeepKidSongs();
  for (const bool isMusicOn : {true, false}) {
    AudioEffectManager::Instance()->SetMusicOn(isMusicOn);
    // Lies beyond the six songs that KeepKidSongs writes, so the child's list doesn't have it, and
    // it may not stay the current song on either way.
    const SongRow grownUps = run.Song(10);
    GlobalService::Instance()->SetCurrentSongPlay(grownUps);
    // Way 0 leads to the child's songs and way 1 back again, so the next turn of the outer loop
    // starts with the grown-up's list, which Song(10) needs.
    for (int way = 0; way < 2; ++way) {
      ASSERT_TRUE(run.Switch());
      run.app.run(3);
      EXPECT_EQ(HeardAndLit(), isMusicOn ? "1" : "-");
      EXPECT_NE(GlobalService::Instance()->CurrentSongPlay(), grownUps);
      while (SV_Root::Instance()->HavePopup()) SV_Root::Instance()->Close(), run.app.run(0.5);
    }
  }
}

TEST(KidMode, CanBeLeftThoughNoListAnswers) {
  KidRun run;
  run.KeepKidSongs();
  const size_t all = run.Songs();
  HttpPeer silent;
  // An answer after 1000 seconds is none as far as this test goes, so the way back must stop
  // waiting and make do with the lists that the game has.
  silent.Answers([](const auto&) { return HttpPeer::Answer{.delay = 1000}; });
  ConfigManager::Instance()->configsFrb->songlist_ota_url = silent.Url("/songs.txt");
  ConfigManager::Instance()->configsFrb->album_ota_url = silent.Url("/albums.txt");
  ASSERT_TRUE(run.Switch());
  ASSERT_TRUE(run.IsInKidMode());
  // Kept for the comparison at the end: the way back has to put another song pack in place and not
  // leave the child's.
  const auto childs = ConfigManager::Instance()->configSongPack;
  const double begun = Time().RealTime();
  ASSERT_TRUE(run.Switch());
  EXPECT_FALSE(run.IsInKidMode());
  // Well below the 40 seconds that Switch would allow, so a way back that hangs for long fails
  // here even if it ends.
  EXPECT_LT(Time().RealTime() - begun, 8);
  EXPECT_EQ(run.Songs(), all);
  EXPECT_NE(ConfigManager::Instance()->configSongPack, childs);
}

TEST(KidMode, FindsNoAlbumOfTheGrownUps) {
  KidRun run;
  run.KeepKidSongs();
  // The layout is looked up at each call, because home is loaded again between the two and a
  // reference from before would point to the old scene.
  const auto openDiscovery = [&]() -> LayoutDiscovery& {
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::DISCOVERY));
    run.app.run(1);
    return *FindOfType<LayoutDiscovery>(true);
  };
  openDiscovery().ShowSongList({.title = "Nocturnes", .data = {run.Song(8), run.Song(9)}});
  run.app.run(0.5);
  MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
  run.app.run(1);
  // Going to a song and back loads home anew. The open list then lives on in BackupSong, outside
  // the scene, and that is what the switch has to clear; the assertion further down makes sure
  // that there is something to clear.
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("GamePlay"); }));
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
  run.app.run(1);
  ASSERT_TRUE(discoveryState().BackupSong);
  ASSERT_TRUE(run.Switch());
  EXPECT_FALSE(openDiscovery().HasOpenList());
}

TEST(KidMode, AsksForTheLockOnTheWayBack) {
  KidRun run;
  run.KeepKidSongs();
  preferences().SetInt("PREF_IS_KID_MODE_ONBOARDING", 1);
  preferences().SetInt("PREF_IS_KID_MODE_USE_PASSCODE", 1);
  ASSERT_TRUE(run.Switch());
  std::string answer;
  // Answers within the call and reads the text by reference, so setting answer before a switch
  // decides what the lock will say.
  devicePasscode().EvaluatePolicy = [&answer] { devicePasscode().onEvaluatePolicyFinished(answer); };
  // Someone who cancels has not shown that they may leave: the child's game goes on and the toggle
  // stays on.
  answer = "Canceled by user";
  ASSERT_TRUE(run.Switch());
  EXPECT_TRUE(run.IsInKidMode());
  EXPECT_TRUE(run.Bar().toggle->IsOn());
  // Without a passcode on the device nobody could ever unlock the way back, so it is let through
  // and the wish for a lock is dropped.
  answer = "Passcode not set";
  ASSERT_TRUE(run.Switch());
  EXPECT_FALSE(run.IsInKidMode());
  EXPECT_EQ(preferences().GetInt("PREF_IS_KID_MODE_USE_PASSCODE"), 0);
}

TEST(KidMode, StaysAwayWithoutItsSongs) {
  KidRun run;
  const auto before = ConfigManager::Instance()->configSongData();
  HttpPeer silent;
  silent.Answers("/songs.txt", {.delay = 1000});
  // KeepKidSongs isn't called here, so the songs have to come from this link, which gives no
  // answer while Switch waits.
  ConfigManager::Instance()->configs->songKidDataConfigs = LinkConfig(silent.Url("/songs.txt"));
  ASSERT_TRUE(run.Switch());
  EXPECT_FALSE(run.IsInKidMode());
  EXPECT_FALSE(run.Bar().toggle->IsOn());
  // A switch that fails must leave the grown-up's songs in place, not an empty or half-changed
  // list.
  EXPECT_EQ(ConfigManager::Instance()->configSongData(), before);
  run.app.run(0.7);
  EXPECT_EQ(run.Popup(), "MessagePopup");
}

TEST(KidMode, HasItsOwnSongsWhateverComesLateOrIsDamaged) {
  KidRun run;
  const std::string grownUps = LoadResource<TextAsset>("main_song_list/songs")->text;
  const std::string damaged = run.app.dataFolder() + "/kid_songdata_1";
  WriteFile(damaged, "a page where one has to sign in");  // the game has its own
  HttpPeer slow;
  slow.Answers("/grown-ups.txt", {.body = grownUps, .delay = 3});
  ConfigManager::Instance()->configsFrb->songlist_ota_url = slow.Url("/grown-ups.txt");
  // Starts a load of the grown-up's list that takes 3 seconds to be answered, just before the
  // child takes over. The 10 seconds further down give it time to come in, and it may not replace
  // the child's songs.
  Orvane::SongManager::SongManager::LoadMainSongList();
  ASSERT_TRUE(run.Switch());
  EXPECT_TRUE(run.IsInKidMode());
  const auto songs = ConfigManager::Instance()->configSongData();
  run.app.run(10);
  // Shows that the late list was really asked for, without which the next check would prove
  // nothing, and that it was asked for once.
  EXPECT_EQ(slow.asked().size(), 1u);
  EXPECT_EQ(ConfigManager::Instance()->configSongData(), songs);
}

TEST(KidMode, LeadsToAChildsSongsInItsOwnTab) {
  KidRun run(R"([{"id": 19, "localized": "KidParty", "pos": 4, "packid": 7}, {"id": 13, "pos": 3},
                 {"id": 15, "localized": "KidNursery", "pos": 2, "packid": 101},
                 {"id": 12, "name": "recent", "localized": "KidRecent", "pos": 1}])");
  run.KeepKidSongs();
  Profile().kidProfileName = "Mia";
  ASSERT_TRUE(run.Switch());
  run.app.run(1);
  SV_Root::Instance()->CloseAllPopup();
  EXPECT_TRUE(run.app.tap("KidProfile"));
  run.app.run(1);
  EXPECT_EQ(run.Screen(), "KidModeProfilePopup");
  // The lock answers though no way back was begun. Such an answer belongs to the profile and must
  // not end kid mode.
  devicePasscode().onEvaluatePolicyFinished("success");  // an answer for the profile
  run.app.run(1);
  EXPECT_TRUE(run.IsInKidMode());
  KeyDown("Escape");
  run.app.run(1);
  EXPECT_EQ(run.Screen(), "");

  // Gives the row of recent songs its one entry, which is counted below.
  PlayerDataService::Instance()->AddSongPlayed(2, "");
  run.Home().Navigate({.mergeScene = MergeSceneType::DISCOVERY});
  run.app.run(2);
  const auto greeting = [] { return FindOfType<HelloKidDiscovery>()->kidName->Text(); };
  EXPECT_EQ(greeting(), "Hi Mia");
  Profile().kidProfileName = "<b>Al";
  // No frame runs between the message and the check, so the greeting has to change while the
  // message is being announced.
  MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::OnSetKidModeName));
  EXPECT_EQ(greeting(), "Hi <b>Al");

  const auto rows = FindAllOfType<KidDiscoveryScrollview>();
  // The rows were entered out of order and stand by their pos: first the recent songs, then pack
  // 101, then pack 7.
  ASSERT_EQ(rows.size(), 3);  // the favourites come with the first one
  const SongListDiscovery& list = *FindOfType<SongListDiscovery>(true);
  rows[0]->OnPlaylistClicked();
  EXPECT_EQ(list.GetBackupSongList().data.size(), 1);
  rows[1]->OnPlaylistClicked();
  EXPECT_EQ(list.titleTxt->Text(), "Lullabies");
  rows[2]->OnPlaylistClicked();
  // Pack 7 has no playlist, which is logged instead of opening a list. The click is reported all
  // the same, so there are three.
  EXPECT_EQ(run.app.logged("xxx not exist playlist: KID_PARTY"), 1);
  EXPECT_EQ(std::ranges::count(SentEvents(), "discover_playlist_click"), 3);
  EXPECT_EQ(KidModeEventTracking::GetDiscoverPlaylistName(E_DISCOVERY::PLAYLIST_FOR_YOU), "");
}

TEST(KidMode, KeepsAdsAndTheGrownUpsTabAway) {
  KidRun run;
  run.KeepKidSongs();
  EXPECT_TRUE(AdsHelperV2::HasAds());
  SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
  // Makes a new button at each call, so that the sign is the one for whoever plays now and not
  // left from before the switch.
  const auto hasSign = [&canvas] {
    SceneObject& button = Instantiate(*LoadResource<Template>("kit/VideoButton"), &canvas);
    return button.Find("Icon")->Get<Image>()->IsEnabled();
  };
  EXPECT_TRUE(hasSign());
  ASSERT_TRUE(run.Switch());
  run.app.run(1);
  SV_Root::Instance()->CloseAllPopup();
  run.app.run(1);
  EXPECT_FALSE(run.app.tap("Me"));
  EXPECT_FALSE(hasSign());
  KidsReward reward;
  // A child sees no video, yet whoever asked for one waits for its reward. It has to come within a
  // tenth of a second, with no ad on show.
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ContinueGame, "ContinuePopup", "reborn");
  run.app.run(0.1);
  EXPECT_TRUE(reward.hasCome);
  EXPECT_FALSE(orv::AdsV2::Api()->showingAds);
}

namespace {

// Over since Monday, and won.
Orvane::WeeklyChallengeInfo WonWeek(const std::string& id, int song) {
  Orvane::WeeklyChallengeInfo week;
  week.CurrentChallengeConfig = {id, 42, "2026-01-05T00:00:00", "2026-01-12T00:00:00", {song}};
  week.PlayerInfo.PlayerSongData.Set(std::to_string(song),
                                     std::make_shared<PlayerSongModel>(song, 0, 3, 950, 950, false, ""));
  // The one rival has 900 against the player's 950, which is what makes the week won.
  week.WeeklyChallengeLeaderBoardItems = {{.Name = "Leo", .Scores = 900}};
  return week;
}
// Takes for granted that the profile has a weekly challenge, so it may be called once home has
// been running.
Orvane::WeeklyChallenges& Weeks() {
  return Profile().weeklyChallenge.value();
}

}  // namespace

// It ends while the child plays. Home looks after it each second, and the switch is pressed at any moment of
// one.
TEST(KidMode, LeavesTheWeekAndItsPrizeToTheGrownUp) {
  KidRun run;
  run.KeepKidSongs();
  preferences().SetInt("PREF_IS_KID_MODE_ONBOARDING", 1);
  const int played = run.Song(10)->id, prize = run.Song(11)->id;  // a child has neither
  AskedByProfile().isToBeWon.Anew() = [prize](const ConfigSongDataItem& song) { return song.id == prize; };
  // The moments run from 1.0 to 1.9 seconds after the week is put in, a tenth apart, so that the
  // switch back meets home's look of each second at different points.
  for (int moment = 0; moment < 10; ++moment) {
    SCOPED_TRACE(moment);
    ASSERT_TRUE(run.Switch());
    whoPlays().Tell(AnotherPlays::Player);  // as if the game had begun with the child
    const std::string id = std::to_string(moment);
    Weeks().season = WonWeek(id, played);
    run.app.run(1 + moment * 0.1);
    // The season has to be there still, under this turn's id: in the child's time it is neither
    // closed nor replaced.
    EXPECT_TRUE(Weeks().season && Weeks().season->CurrentChallengeConfig.Id == id);
    EXPECT_EQ(run.Popup(), "");
    ASSERT_TRUE(run.Switch());
    ASSERT_TRUE(run.app.runUntil([&] { return run.Popup() == "WeeklyChallengeRewardPopup"; }, 5));
    run.app.run(0.5);
    // Each turn adds 2 * 29 = 58 rubies, so the balance is 58 after the first and 580 after the
    // tenth. A prize paid twice or left out in any turn would show.
    EXPECT_EQ(PlayerDataService::Instance()->GetRuby(), 2 * 29 * (moment + 1))
        << "30 songs, of which one is left";
    EXPECT_TRUE(Profile().song_buy.Has(std::to_string(prize)));
    SV_Root::Instance()->CloseAllPopup();
    run.app.run(0.5);
  }
}

// The grown-up comes home, where a prize waits, and hands the game over.
TEST(KidMode, HandsNoPrizeToTheChild) {
  for (const double moment : {0.9, 1.05, 1.1}) {
    SCOPED_TRACE(moment);
    // Each moment gets a run of its own, since the prize is either handed out or kept and can't be
    // waited for again.
    KidRun run;
    run.KeepKidSongs();
    preferences().SetInt("PREF_IS_KID_MODE_ONBOARDING", 1);
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Weeks().wins = {{"made", {run.Song(11)->id}, 1, 0}};
    run.Choose(run.Song(0));
    ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("GamePlay"); }));
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
    run.app.run(moment);
    run.TapToggle();
    for (int i = 0; i < 40; ++i) {
      run.app.run(0.1);
      // Looked at every tenth of a second for four seconds, so that a prize that shows for a short
      // while in the child's game is noticed too.
      ASSERT_FALSE(run.IsInKidMode() && run.Popup() == "WeeklyChallengeRewardPopup");
    }
    // Either the switch or the prize comes first, and both are fine, but one of them has to
    // happen. The win is still there if the child plays and gone if the popup gave it out, so its
    // count equals the flag: 1 or 0.
    EXPECT_TRUE(run.IsInKidMode() || run.Popup() == "WeeklyChallengeRewardPopup");
    EXPECT_EQ(Weeks().wins.size(), run.IsInKidMode());
  }
  KidRun run;
  run.KeepKidSongs();
  SV_Root::Instance()->LoadPopup("WeeklyChallengeRewardPopup");  // takes some frames
  // Pressed while the popup is still loading. The prize was first, so the switch has to give way
  // and the toggle has to go back.
  run.Bar().toggle->OnClicked({});
  run.app.run(2);
  EXPECT_EQ(run.Popup(), "WeeklyChallengeRewardPopup");
  EXPECT_FALSE(run.IsInKidMode() || run.Bar().toggle->IsOn());
}

TEST(KidMode, BooksNothingOnTheGrownUp) {
  KidRun run;
  run.KeepKidSongs();
  PlayerDataModel& profile = Profile();
  PlayerDataService::Instance()->SetIsTutorialDone(true);
  // Gives the grown-up things that a child could use up; with an empty inventory the comparison at
  // the end would prove little.
  profile.Inventory() = {.boostShield = 2, .infShield = 60, .infMultiplier = 60};
  ASSERT_TRUE(run.Switch());
  const auto keptOf = [&profile] {
    Json kept = profile.ToJson();
    std::string text;
    for (const char* const part : {"inventory", "sotdList", "last_login", "totalFreeSongPlayedContinues"})
      text += kept[part].Dump();
    return text;
  };
  // Taken after the switch, so what the switch itself writes into the profile doesn't count, but
  // whatever the child's playing writes does.
  const std::string before = keptOf();
  // Makes every song but the first a candidate for the song of the day, and a new date gives the
  // refresh a reason to choose one. The choice may not show in the profile's sotdList.
  for (size_t i = 1; i < run.Songs(); ++i) run.Song(i)->availableForSOTD = 1, run.Song(i)->levelUnlock = -4;
  run.app.setDate(UtcTime::Of(2026, 1, 16, 12));
  SongOfTheDay::Instance()->RefreshSOTD();
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  EXPECT_EQ(FindOfType<UIBoost>(), nullptr);
  const auto& shield = static_cast<ShieldActivation&>(*GamePlayCore::Instance()->shield);
  // None are offered, though the inventory holds two, and the themes are open to the child without
  // being bought.
  EXPECT_EQ(shield.RemainingShields(), 0);
  for (const auto& item : static_cast<ThemeShop&>(*run.Scene()->themeShop).Items())
    EXPECT_TRUE(ThemeShop::IsThemeUnlocked(item->themeId)) << item->themeId;
  ASSERT_TRUE(run.Start());
  run.Scene()->EndGame("user_failed");
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("ResultUI"); }));
  EXPECT_EQ(keptOf(), before);
}

// A link from outside closes whatever lies over home.
TEST(KidMode, EndsItsSwitchWhateverIsClosedMeanwhile) {
  KidRun run;
  run.KeepKidSongs();
  preferences().SetInt("PREF_IS_KID_MODE_ONBOARDING", 1);
  for (const bool isToKidMode : {true, false}) {
    run.Bar().toggle->OnClicked({});
    // After 0.3 seconds the switch is still under way, so closing everything takes its cover away
    // in the middle.
    run.app.run(0.3);
    Orvane::ActionSystem::CloseTemplates();
    EXPECT_TRUE(run.app.runUntil([&] { return run.Bar().toggle->interactable; }, 10));
    EXPECT_EQ(run.IsInKidMode(), isToKidMode);
    // The mode, the player and the list of songs have to agree in the end. A switch cut short
    // between them could leave the grown-up with the child's six songs.
    EXPECT_EQ(whoPlays().IsGrownUp(), !isToKidMode);
    EXPECT_EQ(run.Songs() == 6, isToKidMode);
  }
}
