// What greets a player who comes home, and what they opened outside the game.

#include <gmock/gmock.h>

#include "actions/home_visit.h"
#include "base/files/file_utilities.h"
#include "catalogue/lazy_config_loader.h"
#include "config/framework/game_config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/draw/screen.h"
#include "engine/net/http_peer.h"
#include "home/home_run.h"
#include "liveops/cards/carousel_view_controller.h"
#include "liveops/cards/cs_config_downloader.h"
#include "liveops/cards/ingame_popup_system.h"
#include "liveops/notifications/local_push_manager.h"
#include "liveops/notifications/notification_deep_link.h"
#include "liveops/notifications/notifications_setting.h"
#include "liveops/notifications/reminder_schedule.h"
#include "liveops/visit/popup_session_controller.h"
#include "liveops/visit/promote_album_helper.h"
#include "liveops/visit/rating.h"
#include "liveops/visit/require_update_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/profile_songs.h"
#include "services/device.h"
#include "services/local_sink.h"
#include "session/run_result.h"

namespace {

using Updates = RequireUpdatePopupHandler;

// Somebody who knows the game, at home. Each visit is a new one.
struct VisitRun : HomeRun {
  // The last step is Leave(), so a test begins at an empty home and decides for itself when a
  // visit comes.
  VisitRun() : HomeRun(1, [] { preferences().SetInt("IS_NEW_USER", 2); }) {
    LazyConfigLoader::TakeKeptRewards();
    Norq::GameConfig::GameConfigManager::Shared().GameInfo->AppStoreUrl = "https://store.example/app";
    ConfigManager::Instance()->configsFrb->levelShowBottomBar = 0;
    Cantrels::SceneManager::Instance()->checkedShowGift = true;  // not in this run
    // Addresses are noted down instead of opened, and true tells the caller that it worked. The
    // function holds this run, so it must not be called once the run is gone.
    device().openAddress = [this](const std::string& address) {
      opened.push_back(address);
      return true;
    };
    Leave();
  }
  // The news are not among the popups, so they are hidden by themselves. The waiting cards and the
  // mark of this session go too, or they would decide what the next visit brings. The second at
  // the end lets everything finish closing.
  void Leave() {
    SV_Root::Instance()->CloseAllPopup();
    if (CarouselViewController* const news = FindOfType<CarouselViewController>())
      news->object().SetActive(false);
    IngamePopupSystem::Instance()->ingamePopups.clear();
    IngamePopupSystem::HasShownThisSession() = false;
    Skip(1);
  }
  // In a few long frames.
  void Skip(double seconds) {
    // A step adds a sixtieth itself, so that much is taken off each hitch. Skip(1) is four frames
    // of a quarter of a second, far fewer than running the same time would take.
    for (int frame = 0; frame < 4; ++frame) {
      app.hitch(seconds / 4 - 1.0 / 60);
      app.step();
    }
  }
  // A new controller starts a new visit. The step between lets the old one go first, so that there
  // are never two at work.
  void Come() {
    Destroy(*Home().object().Get<PopupSessionController>());
    app.step();
    Home().object().Add<PopupSessionController>();
  }
  // What it has brought.
  static std::string Greeting() {
    // The news have to be asked for apart, since the view stack does not name them.
    return IngamePopupSystem::IsShowing() ? "news" : SV_Root::Instance()->CurrentPopup();
  }
  // The picture counts as loaded already, so a card need not wait for it.
  static std::shared_ptr<IngamePopup> Card(const std::string& id = "card", int priority = 0) {
    IngamePopup card;
    card.popupId = id;
    card.priority = priority;
    card.backgroundImageUrl = "jar:covers/ode-to-joy.png";
    card.isBackgroundLoaded = card.showConfirmButton = true;
    return std::make_shared<IngamePopup>(card);
  }
  // The number of started songs is set, not added to, so a second call does not sum up. The songs
  // are those from index 0 on.
  void PlaySongs(int count) {
    PlayerDataModel& player = Profile();
    for (int i = 0; i < count; ++i) {
      const SongRow song = Song(size_t(i));
      player.UpdateSongDataScore(song->id, 0, 1, 100, false, song->qrdID);
      player.MarkSongPlayed(song->id);
    }
    preferences().SetInt("CountSongStart", count);
  }

  std::vector<std::string> opened;
};

}  // namespace

TEST(Visit, LeavesItsNewsToTheNextOneAfterTheTournamentHasAsked) {
  VisitRun run;
  JoinTournament& join = *run.Home().joinTour;
  // The first round has the tournament's popup open as the visit begins. The second is the same
  // without it, and shows that the card alone would have come.
  for (const bool hasAsked : {true, false}) {
    run.Leave();
    IngamePopupSystem::Instance()->ingamePopups = {run.Card()};
    join.joinTourPopup->object().SetActive(hasAsked);
    run.Come();
    run.Skip(1.5);
    // The popup is gone before the check, so news that had merely waited for it would show by now.
    // They must have been left to a later visit.
    join.joinTourPopup->object().SetActive(false);
    run.Skip(1);
    EXPECT_EQ(run.Greeting(), hasAsked ? "" : "news");
  }
}

TEST(Visit, BringsOneThingTheFirstThatWaits) {
  VisitRun run;
  run.PlaySongs(3);
  for (const bool isAfterSong : {false, true}) {
    // The second half needs a visit that follows a song, so a result is booked and the way home
    // leads through the result screen.
    if (isAfterSong) {
      const auto result = std::make_shared<RunResult>();
      result->song = run.Song(0);
      BookLastRun(result);
      Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
      ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("ResultUI"); }));
      Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
      ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("MergeSceneUI_3"); }));
      run.app.run(1);
    }
    // Each bit of the number is one thing that waits, which covers all 32 mixtures. For example 13
    // is 1 + 4 + 8: a first opening with a gift and news, where the gift has to win.
    for (int waiting = 0; waiting < 32; ++waiting) {
      const bool isFirst = waiting & 1, hasSong = waiting & 2, hasGift = waiting & 4, hasNews = waiting & 8,
                 isRatingDue = waiting & 16;
      run.Leave();
      PopupSessionController::firstOpenSongList() = !isFirst;
      Profile().owedForAds.songsToChoose = hasSong;
      // Day 0 is long past, so the gift is due. Today's number says that it was shown.
      preferences().SetInt("GIFT_SHOWN_DailyRewardPopUp",
                           hasGift ? 0 : int(Time().LocalNow().ticks / kTicksPerDay));
      if (hasNews) IngamePopupSystem::Instance()->ingamePopups = {run.Card()};
      preferences().SetText("rating", isRatingDue ? "" : "CLOSED");
      // Whatever an earlier round registered and did not show is removed, so that exactly one
      // popup is registered in each round.
      Cantrels::SceneManager::Instance()->listPopUpStack.clear();
      Cantrels::SceneManager::Instance()->RegisterPopupFlowShow(Scenes::SpecialThankPopup,
                                                                StackPopUpShowFlow::Test);

      run.Come();
      run.Skip(0.9);
      EXPECT_EQ(run.Greeting(), "") << "in the first second";
      // A rating that is due holds the news back even where it can't be shown itself. With 24,
      // news and a rating, a visit that follows no song therefore gets SpecialThankPopup, and with
      // 25, on a first opening, nothing.
      const std::string expected = hasSong                      ? "RewardSongPopup2"
                                   : hasGift                    ? "DailyRewardPopUp"
                                   : hasNews && !isRatingDue    ? "news"
                                   : isAfterSong && isRatingDue ? "RateMessagePopup"
                                   : !isFirst                   ? "SpecialThankPopup"
                                                                : "";
      run.Skip(0.3);
      // Loading may take some frames, so this waits until something shows or nothing is loading,
      // at most a second.
      run.app.runUntil([] { return !VisitRun::Greeting().empty() || !SV_Root::Instance()->IsLoading(); }, 1);
      EXPECT_EQ(run.Greeting(), expected) << isAfterSong << " " << waiting;
      SV_Root::Instance()->CloseAllPopup();
      run.Skip(0.6);
      // CloseAllPopup does not close the news, so they would be mistaken for a second thing here.
      if (expected != "news") EXPECT_EQ(run.Greeting(), "") << "a second thing after " << expected;
      // The turn can still be taken only where the visit brought nothing.
      EXPECT_EQ(TakesTurn(), expected.empty());
    }
  }
}

TEST(Visit, HasANoteOfAMissedReminderWhenNothingElseWaits) {
  VisitRun run;
  run.PlaySongs(3);
  NotificationsSettingHandler::Instance()->SetNotificationOn(true);
  // A hundredth of a day is a little over 14 minutes, so the reminder falls within the hour that
  // is spent paused below.
  LocalPushManager::Instance()->AddToPushList(1, "title", "Noon", Time().LocalNow().AddDays(0.01), "", "");
  SetPaused(true);
  run.app.hitch(3600);
  run.app.step();
  SetPaused(false);
  const auto hasNote = [] { return ReminderSchedule::Instance().Missed().has_value(); };
  ASSERT_TRUE(hasNote());
  using Visit = std::pair<const char*, bool>;  // what else it brings, and whether a child comes
  // The order matters. The child's visit uses up neither gift nor note, the next one brings the
  // gift and leaves the note, and only the third, with nothing else waiting, takes the note.
  for (const auto& [brings, isChild] :
       {Visit("", true), Visit("DailyRewardPopUp", false), Visit("", false)}) {
    SetKidMode(isChild);
    run.Come();
    run.app.run(3);
    EXPECT_EQ(run.Greeting(), brings);
    // The first character tells whether the text is empty, so the note must remain for a child or
    // when something else was brought.
    EXPECT_EQ(hasNote(), isChild || *brings != 0);
    run.Leave();
  }
}

TEST(Visit, WaitsForTheSettingsToCloseAndForNoSong) {
  VisitRun run;
  run.PlaySongs(3);
  run.Come();
  run.app.run(0.5);
  // This opens half a second into the visit, before anything could have greeted the player.
  Cantrels::SceneManager::Instance()->OpenPopup(Scenes::UserProfilerPopup, true);
  run.app.run(5);
  EXPECT_EQ(run.Greeting(), "UserProfilerPopup");
  SV_Root::Instance()->Close();
  run.app.run(1);
  // The visit was held up and not given up: the gift comes within a second of the closing.
  EXPECT_EQ(run.Greeting(), "DailyRewardPopUp");

  run.Leave();
  // The gift was shown above, so it has to be made due again. Otherwise an empty greeting would
  // prove nothing.
  preferences().Delete("GIFT_SHOWN_DailyRewardPopUp");
  run.Come();
  // The song is chosen just before the first second is over, when the gift is about to come.
  run.app.run(0.9);
  run.Choose(run.SongWithoutMoods());
  // Looking every tenth of a second for four seconds also catches a popup that would come and go.
  for (int step = 0; step < 40; ++step) {
    run.app.run(0.1);
    ASSERT_EQ(run.Greeting(), "") << step;
  }
}

TEST(Visit, FollowsWhatWasOpenedBeforeTheGameHadStarted) {
  VisitRun run;
  // The address is put into the text as it is, so it must not hold a quote or a backslash.
  const auto link = [](const std::string& address) {
    NotificationDeepLink::ProcessDeeplinkAction(R"({"type": "OpenUrl", "param": {"url": ")" + address +
                                                "\"}}");
  };
  // Only the first of two links is kept for later, and the second one is dropped.
  link("https://news.example/1");
  link("https://news.example/too-much");
  EXPECT_FALSE(NotificationDeepLink::CheckPlaySong() || NotificationDeepLink::CheckStartupScene());
  NotificationDeepLink::Activate();
  // Activating alone opens nothing. The kept link waits for a visit.
  EXPECT_THAT(run.opened, testing::IsEmpty());
  // The second visit shows that the link is used up by the first.
  for (int visit = 0; visit < 2; ++visit) {
    run.Come();
    run.app.run(1.5);
  }
  EXPECT_THAT(run.opened, testing::ElementsAre("https://news.example/1"));
  // From now on a link is followed at once, without another visit.
  link("https://news.example/2");
  EXPECT_EQ(run.opened.back(), "https://news.example/2");
}

TEST(Visit, TellsWhatCameOfANotification) {
  VisitRun run;
  NotificationDeepLink::Activate();
  const auto open = [](const std::string& action) {
    // Without this, a notification that tells nothing would seem to tell what the one before it
    // did.
    localSink().clear();
    const Json notification = Json::Object({{"notification_id", "spring"}, {"action_data", action}});
    NotificationDeepLink::ProcessNotificationJsonData(notification.Dump(), "ln");
    for (const auto& [name, value] : localSink().last("ln_open").params)
      if (name == "action") return value.ToText();
    return std::string();
  };
  const std::string page = R"({"type": "OpenUrl", "param": {"url": "https://news.example/1"}})";
  EXPECT_EQ(open(""), "home");
  EXPECT_EQ(open(page), "web");
  EXPECT_EQ(open(R"({"type": "OpenUrl", "param": {"url": ""}})"), "action_fail");
  // There is no action in what this one tells, so the helper returns its empty text.
  EXPECT_EQ(open(R"({"type": "RewardNextSong"})"), "");
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil([] { return HomeRun::IsShown("GamePlay"); }));
  // During a song the same page is refused, so the list of opened addresses still has the one from
  // before.
  EXPECT_EQ(open(page), "action_fail_ap");
  EXPECT_EQ(run.opened.size(), 1u);
}

TEST(Updates, AreDemandedOrOfferedByVersion) {
  VisitRun run;
  GameConfigFirebase& remote = *ConfigManager::Instance()->configsFrb;
  // The new rules count only once they are announced, so both steps belong together.
  const auto rule = [&remote](const std::string& rules) {
    remote.requireUpdateConfig = FeatureRecord(Json::Parse(rules).value);
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::RemoteConfigFetched));
  };
  Updates& updates = *Updates::Instance();
  EXPECT_FALSE(updates.IsForceUpdate());
  setenv("BRASSWICK_linkUpdateGame", "https://store.example/app", 1);
  // The versions are compared with 7.12.9. The same one is new enough, and 7.12, which has no
  // third part, counts as older.
  for (const auto& [mine, isTooOld] :
       {std::pair("7.12.3", true), {"7.13.0", false}, {"7.12", true}, {"7.12.9", false}}) {
    setenv("BRASSWICK_VERSION", mine, 1);
    rule(R"({"forceVersion": "7.12.9"})");
    EXPECT_EQ(updates.IsForceUpdate(), isTooOld) << mine;
  }
  // The loop left the version at 7.12.9, which the minimum allowed. Being named in the list is
  // enough to demand an update.
  rule(R"({"forceSpecificVersions": ["7.12.9"]})");
  EXPECT_TRUE(updates.IsForceUpdate());

  // Three in all and two a day, until there is a newer one.
  const auto offers = [&] {
    int count = 0;
    // Setting the count of the session back stands for a new run of the game, so only the limits
    // of a day and in all can end the loop.
    for (updates.showPerSessionCount = 0; updates.IsOptionalUpdate(); updates.showPerSessionCount = 0) {
      updates.OfferUpdate();
      EXPECT_FALSE(updates.IsOptionalUpdate()) << "once a run";
      ++count;
    }
    return count;
  };
  // The handler is created again as on a new start, since the date alone would not make it look at
  // the day.
  const auto nextDay = [&] {
    run.app.setDate(Time().UtcNow().AddDays(1));
    updates.OnCreated();
  };
  // This is the end of an object, with its closing brace. Each rule below puts the opening one and
  // a version before it.
  const std::string limits = R"("maxShow": 3, "showPerSession": 1, "showPerDay": 2})";
  rule(R"({"optionalVersion": "8.0.0", )" + limits);
  // Two use up the first day, and one on the second makes three in all, which leaves none for the
  // third.
  EXPECT_EQ(offers(), 2);
  nextDay();
  EXPECT_EQ(offers(), 1);
  nextDay();
  EXPECT_EQ(offers(), 0);
  // A newer version is counted from zero, on the very day on which the older one had no offers
  // left.
  rule(R"({"optionalVersion": "8.0.1", )" + limits);
  EXPECT_EQ(offers(), 2);
  // Here the settings change without an announcement, so the handler has to find the new version
  // when it is created.
  remote.requireUpdateConfig = FeatureRecord(Json::Parse(R"({"optionalVersion": "8.0.2", )" + limits).value);
  nextDay();
  EXPECT_EQ(offers(), 2) << "it came before anybody heard of it";
  const UtcTime now = Time().UtcNow();
  // Two offers are booked in 2040. Back at the real date the third must still come, so a last day
  // that lies ahead may not block it.
  run.app.setDate(UtcTime::Of(2040, 1, 1));
  updates.OnCreated();
  rule(R"({"optionalVersion": "8.0.3", )" + limits);
  EXPECT_EQ(offers(), 2);
  run.app.setDate(now);
  updates.OnCreated();
  EXPECT_EQ(offers(), 1) << "the clock was wrong";
  unsetenv("BRASSWICK_linkUpdateGame");
  EXPECT_FALSE(updates.IsForceUpdate()) << "without a page nobody can update";
  unsetenv("BRASSWICK_VERSION");
}

TEST(News, AreKeptOnceTheyCouldBeRead) {
  VisitRun run;
  HttpPeer peer;
  std::vector<std::string> texts;
  const auto fetch = [&] {
    texts.clear();
    // Returning false tells the downloader that the text was of no use, so that it is asked for
    // again the next time. A page that begins with "<" is such a text.
    const auto read = [&](const std::string& text) {
      if (text.starts_with('<')) return false;
      texts.push_back(text);
      return true;
    };
    // Both addresses end in the same file name, so what is kept must be told apart by more than
    // that name.
    CSConfigDownloader::DownloadConfig({peer.Url("/a/Party.json"), peer.Url("/b/Party.json")}, read);
    run.app.run(0.5);
    return texts.size();
  };
  peer.Answers("/a/Party.json", {.body = "one"});
  peer.Answers("/b/Party.json", {.body = "<html>Sign in</html>"});
  EXPECT_EQ(fetch(), 1u);
  peer.Answers("/b/Party.json", {.body = "two"});
  EXPECT_EQ(fetch(), 2u);
  EXPECT_EQ(fetch(), 2u);
  // The first time asks for both, the second only for the one that was refused, and the third for
  // none. Yet both texts are read each time.
  EXPECT_EQ(peer.asked().size(), 3u);
  EXPECT_THAT(texts, testing::ElementsAre("one", "two"));
  EXPECT_FALSE(FileExists(run.app.dataFolder() + "/Party")) << "that is a folder of the game's";
}

TEST(News, LeadFromCardToCard) {
  VisitRun run;
  run.PlaySongs(1);
  IngamePopupSystem& news = *IngamePopupSystem::Instance();
  // They are given out of order, so that only the priority can put them right.
  news.ingamePopups = {run.Card("last", 1), run.Card("first", 3), run.Card("middle", 2)};
  ASSERT_TRUE(news.Show());
  run.app.run(1);
  EXPECT_EQ(FindAllOfType<IngamePopupItem>().size(), 3u) << "all are seen";
  CarouselViewController& cards = *news.carousel;
  // A swipe must go further than a twelfth of the width in whole pixels. At a width of 1080 that
  // is 90, so 90 is none and 91 is one.
  const float threshold = float(int(ScreenSize().x) / 12);
  const auto drag = [&run](float pixels) {
    // The finger rests for two steps at each end, so that pressing, moving and lifting are seen in
    // different frames.
    const Vec2 from = ScreenSize() * 0.5f;
    FingerDown(1, from);
    run.app.step(2);
    FingerMove(1, from + Vec2{pixels, 0});
    run.app.step(2);
    FingerUp(1);
    run.app.run(0.5);
  };
  drag(-threshold);
  EXPECT_EQ(cards.CurrentIndex(), 0) << "no swipe yet";
  // Three swipes over three cards: two reach index 2, and the last one must stay there.
  drag(-threshold - 1);
  drag(-threshold - 1);
  drag(-threshold - 1);
  EXPECT_EQ(cards.CurrentIndex(), 2);

  cards.TakeBack();
  run.app.run(0.5);
  EXPECT_EQ(cards.PopupsCount(), 2);
  EXPECT_EQ(cards.CurrentIndex(), 0);
  EXPECT_THAT(preferences().GetText(IngamePopupSystem::PREF_INGAME_POPUP), testing::HasSubstr("middle"));
  // Both remaining cards are taken back without a frame between, and the second call must not be
  // lost while the first card still goes.
  cards.TakeBack();
  cards.TakeBack();
  run.app.run(1);
  EXPECT_FALSE(IngamePopupSystem::IsShowing());
  EXPECT_FALSE(cards.TakeBack());

  news.TestShow(R"({"popupId": "tried"})", {});
  run.app.run(0.5);
  cards.TakeBack();
  // A tenth of a second is too short for the card to be gone, so the next one arrives while it
  // still leaves.
  run.app.run(0.1);
  news.TestShow(R"({"popupId": "tried at once"})", {});
  run.app.run(1);
  EXPECT_EQ(cards.PopupsCount(), 1) << "it stays, though the one before it still went";
}

TEST(Rating, ComesBackTwoSongsAfterItWasPutOff) {
  for (const char* const answer : {"Later", "back"}) {
    VisitRun run;
    run.PlaySongs(10);
    EXPECT_TRUE(IsRatingDueAfterResult());
    ASSERT_TRUE(CheckShowRatePopup());
    run.app.run(0.5);
    // Made a string first, so that the words are compared and not two addresses.
    if (answer == std::string("back")) {
      SV_Root::Instance()->OnKeyBack();
    } else {
      run.app.tap(answer);
    }
    run.app.run(0.5);
    EXPECT_EQ(run.Greeting(), "");
    // It was put off at ten songs, so eleven is too early and twelve is not. The check also shows
    // the popup when it is due, so the order of the numbers matters.
    for (const auto& [starts, isDue] : {std::pair(11, false), {12, true}}) {
      preferences().SetInt("CountSongStart", starts);
      EXPECT_EQ(CheckShowRatePopup(), isDue) << answer << starts;
    }
    Norq::GameConfig::GameConfigManager::Shared().GameInfo->AppStoreUrl.clear();
    EXPECT_FALSE(CheckShowRatePopup()) << "there is no page";
  }
}

TEST(Albums, ArePromotedAtTheirNumbers) {
  PlayedRun run;
  ConfigManager::Instance()->configsFrb->defaultConfig.promoteAlbumConfigList = FeatureRecord(Json::Parse(R"([
      {"enable": true, "albumId": "46", "url": "table46", "songStart": [5, 10, 20]},
      {"enable": true, "albumId": "45", "url": "table45"}, {"enable": true, "albumId": "45", "url": "second"}])")
                                                                                                  .value);
  // Each yes is remembered, so the order counts. 12 has passed 5 and 10 and is due once, 15 has
  // passed nothing new, 25 has passed 20, and asking again at 25 gets a no.
  for (const auto& [starts, isDue] : {std::pair(3, false), {12, true}, {15, false}, {25, true}, {25, false}})
    EXPECT_EQ(PromoteAlbumHelper::CheckSongStart("46", starts), isDue) << starts;
  EXPECT_EQ(AskedByLazyConfig().promotedAlbums(46), "table46");
  // Album 45 is listed twice, and the first entry counts.
  EXPECT_EQ(AskedByLazyConfig().promotedAlbums(45), "table45");
  // The experiment's address goes before the one from the settings.
  run.Enter("AB_ALBUM_46", R"({"url": "tested"})");
  EXPECT_EQ(AskedByLazyConfig().promotedAlbums(46), "tested");
}
