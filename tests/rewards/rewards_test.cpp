// What days, levels and adverts bring, and the dots that lead there.

#include "ads/ad_helper.h"
#include "ads/ads_helper_v2.h"
#include "cards/song_card_ugui.h"
#include "catalogue/lazy_config_loader.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "engine/files/preferences.h"
#include "engine/scene/scenes.h"
#include "gameplay/scene/played_run.h"
#include "liveops/visit/popup_session_controller.h"
#include "navigation/view_stack/sv_root.h"
#include "onboarding/pointers/onboarding_manager.h"
#include "playerdata/double_experience.h"
#include "playerdata/player_data_service.h"
#include "rewards/box_collect_controller.h"
#include "rewards/level_reward_card.h"
#include "rewards/notifications_manager.h"
#include "rewards/song_pack_reward.h"
#include "services/ad_mediation.h"
#include "services/local_sink.h"

namespace {

// Hands out the gifts of days, levels, boxes, song packs and adverts, and checks that each is
// given once, to the one it was meant for. Tests share a fixture that loads the shipped reward
// tables and ends the tutorial, then work through the real popups, cards and scenes by taps and a
// clock set by hand. Results are read back from the player's data service, the profile and the
// notification counts. Many of them disturb a gift halfway, with a second tap, another popup, a
// reused card, midnight or a kill, because that is where a gift could be lost or given twice.
PlayerDataService& GiftedPlayer() {
  return *PlayerDataService::Instance();
}

// A player at home, with the tables that the game ships with.
struct GiftsAtHome : PlayedRun {
  GiftsAtHome() {
    LazyConfigLoader::TakeKeptRewards();
    PlayerDataService::Instance()->SetIsTutorialDone(true);
  }
  static ConfigDailyReward& Days() { return *ConfigManager::Instance()->config_daily_reward; }
  static ConfigLevelReward& Levels() { return *ConfigManager::Instance()->config_level_reward; }
  // Builds a card from its template as a list would and binds it to a level. Another template can
  // be named, since the list's own cards are bound to new levels as it scrolls.
  static LevelRewardItemUGUI& Card(int level, const char* pattern = "templates/rewards/LevelReward") {
    LevelRewardItemUGUI& card = *Instantiate(*LoadResource<Template>(pattern)).Get<LevelRewardItemUGUI>();
    card.InitUIWithLevel(level);
    return card;
  }
  // As each song does it: the next homecoming is a visit of its own.
  static void MakeHomeAnew() {
    auto* const visit = FindOfType<PopupSessionController>(true);
    if (!visit) return;
    // The object has to be fetched before its component is destroyed, because afterwards there is
    // nothing left to ask for it.
    SceneObject& home = visit->object();
    // Destroyed at once and not at the end of the frame, so that the old and the new controller do
    // not stand side by side.
    DestroyNow(*visit);
    home.Add<PopupSessionController>();
  }
  // A run of the first song.
  void HasPlayed() {
    const SongRow song = Song(0);
    PlayerDataModel& profile = Profile();
    profile.UpdateSongDataScore(song->id, 0, 1, 100, false, song->qrdID);
    profile.MarkSongPlayed(song->id);
  }
  int Badge(NotificationType type) {
    // The count is only as fresh as the last check, so the check comes first.
    NotificationsManager::Instance().CheckNotifi(type);
    return NotificationsManager::Instance().CountNotifi(type);
  }
};

}  // namespace

TEST(Gifts, ADotCountsForItsGroup) {
  TestApp app;
  NotificationsManager& news = NotificationsManager::Instance();
  SceneObject& place = SceneObject::Make("Songs");
  SceneObject& dot = SceneObject::Make("Dot", &place);
  // Switched off while the control is added and filled in, so that it first wakes with its type
  // and its dot already set.
  place.SetActive(false);
  NotifiControll& control = place.Add<NotifiControll>();
  control.type = NotificationType::SONG_LIST;
  control.notiObj = dot;
  place.SetActive(true);
  EXPECT_FALSE(dot.IsActive());
  news.SetNotifi(NotificationType::G1_levelUpReward, 2);
  news.SetNotifi(NotificationType::G1_playSong, 3);
  // The group's count is the sum of its members, here 2 + 3.
  EXPECT_EQ(news.CountNotifi(NotificationType::SONG_LIST), 5);
  EXPECT_TRUE(dot.IsActive());
  news.SetNotifi(NotificationType::G1_levelUpReward, 0);
  EXPECT_TRUE(dot.IsActive()) << "the other news is still there";
  news.SetNotifi(NotificationType::G1_playSong, 0);
  EXPECT_FALSE(dot.IsActive());
}

// A song's day gives a song, and in the second round what the day before it gave.
TEST(Gifts, EveryDayBringsSomething) {
  GiftsAtHome player;
  for (const int round : {1, 2}) {
    for (int day = 1; day <= 28; ++day) {
      SCOPED_TRACE(round * 100 + day);
      // Rounds follow each other without a gap: round 1 begins on 29 January, and day 4 of round 2
      // is 1 March.
      player.app.setDate(UtcTime::Of(2026, 1, day, 12).AddDays(28 * round));
      // Yesterday's claim has to be cleared before today's, or the new day would count as already
      // taken.
      GiftedPlayer().ResetDailyRewardState();
      const bool isSongDay = day == 4 || day == 6 || day == 7;
      const DailyRewardFacts gift = GiftedPlayer().UpdateDayClaimDailyReward(day);
      // In round 2 the songs of days 4, 6 and 7 are already owned, so coins or diamonds come in
      // their place.
      EXPECT_EQ(bool(gift.song), isSongDay && round == 1);
      // A gift is either a song or money, not both and not nothing.
      EXPECT_EQ(gift.coin + gift.diamond == 0, bool(gift.song));
      if (gift.song) EXPECT_TRUE(GiftedPlayer().IsSongPurchased(gift.song.get()));
      EXPECT_EQ(player.Badge(NotificationType::G2_dailyReward), 0);
      EXPECT_EQ(GiftedPlayer().UpdateDayClaimDailyReward(day).coin, 0) << "once a day";
    }
  }
}

TEST(Gifts, ReachedLevelsWaitForThePlayer) {
  GiftsAtHome player;
  Profile().levelNew = 5;
  ASSERT_EQ(player.Badge(NotificationType::G1_levelUpReward), 3);  // 2, 3 and 5
  const int diamonds = GiftedPlayer().GetRuby();
  LevelRewardItemUGUI& card = player.Card(2);
  card.ClaimBtnTap();
  // The second tap falls while the first is still being paid. Level 2 is worth 5 diamonds, and the
  // check below would see 10 if both counted.
  card.ClaimBtnTap();
  player.app.run(0.5);
  EXPECT_EQ(GiftedPlayer().GetRuby(), diamonds + 5);
  EXPECT_EQ(NotificationsManager::Instance().CountNotifi(NotificationType::G1_levelUpReward), 2);
  // With level 2 claimed, the next gift for a player at level 5 is the oldest one open, not the
  // one just reached.
  EXPECT_EQ(player.Levels().NextFor(5)->level, 3);
  // Level 8 is out of reach at level 5, so a tap must leave it locked.
  player.Card(8).ClaimBtnTap();
  player.app.run(0.5);
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(8), RewardLevelState::Lock);

  // A list scrolls on while the gift opens, and uses its card for another level.
  LevelRewardItemUGUI& older = player.Card(3, "templates/rewards/LevelRewardItem");
  older.ClaimBtnTap();
  // The claim has to remember level 3 by itself. If it read the card's level when the gift opens,
  // level 8 would be paid instead.
  older.InitUIWithLevel(8);
  player.app.run(1);
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(3), RewardLevelState::Claimed);
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(8), RewardLevelState::Lock);

  // An empty table leaves no gift to count, even for a player who has reached levels.
  ConfigManager::Instance()->config_level_reward = std::make_shared<ConfigLevelReward>();
  EXPECT_EQ(player.Badge(NotificationType::G1_levelUpReward), 0);
}

// What counts is when a play began.
TEST(Gifts, SongsBringTwiceTheExperienceForAWhile) {
  TestApp app;
  // Sets the clock and begins a play at that minute, then tells whether that play counts double.
  // The clock stays there for the lines that follow.
  const auto isDoubled = [&](int hour, int minute) {
    app.setDate(UtcTime::Of(2026, 1, 15, hour, minute));
    DoubleExperience::Instance().BeginPlay();
    return DoubleExperience::Instance().IsForPlay();
  };
  EXPECT_FALSE(isDoubled(10, 0));
  // Starts at 10:00, where the check above left the clock. The bonus still holds at 10:29 and is
  // over at 10:31.
  GiftedPlayer().UpdateStateDailyRewardAds(true);
  EXPECT_TRUE(isDoubled(10, 29));
  const int before = Profile().xp;
  app.setDate(UtcTime::Of(2026, 1, 15, 10, 33));
  Profile().AddSongXP("1", 1, 0);
  // By 10:33 the bonus has run out, but this play began at 10:29 and is still paid double.
  EXPECT_EQ(Profile().xp, before + 20);
  EXPECT_FALSE(isDoubled(10, 31));

  // The stored time is a start, not an end: from 11:00 it holds at 12:59 and is gone at 13:01, two
  // hours later.
  preferences().SetText("CACHE_DOUBLE_EXP_MAR1", std::to_string(UtcTime::Of(2026, 1, 15, 11).ticks));
  EXPECT_TRUE(isDoubled(12, 59));
  EXPECT_FALSE(isDoubled(13, 1));
  // Finding the bonus over also clears the stored time.
  EXPECT_EQ(preferences().GetText("CACHE_DOUBLE_EXP_MAR1"), "");
}

TEST(Gifts, BoxesHoldADiamondTwiceInThreeAndNeverTwoSongs) {
  TestApp app;
  const BoxReward without = OpenBoxes(3000, {});
  EXPECT_EQ(without.songReward, nullptr);
  // Two thirds of 3000 is 2000. If each box is drawn by itself the spread is about 26, so a margin
  // of 150 will hardly ever fail by chance.
  EXPECT_NEAR(without.diamondReward, 2000, 150);
  const auto song = std::make_shared<ConfigSongDataItem>();
  EXPECT_EQ(OpenBoxes(3000, {song}).songReward, song);
}

TEST(Gifts, CaughtBoxesAreTakenOnce) {
  GiftsAtHome player;
  Profile().boxes = 3;
  SV_Root::Instance()->LoadPopup("BoxEventCollecting", BoxCollectController::BoxCollectData{3, {}});
  player.app.run(2);
  EXPECT_TRUE(player.app.tap("Box"));
  player.app.run(3);
  const int before = GiftedPlayer().GetRuby();
  EXPECT_TRUE(player.app.tap("Take"));
  // Not expected to succeed, since the button may be gone by now; what matters is that it pays
  // nothing more.
  player.app.tap("Take");
  player.app.run(2);
  const int after = GiftedPlayer().GetRuby();
  // The boxes are drawn at random, so three of them may bring anything from no diamond to 3.
  EXPECT_LE(after, before + 3);
  EXPECT_FALSE(SV_Root::Instance()->HavePopup());
  // A kill and not a restart, to show that the emptied boxes and the diamonds were saved together.
  // Otherwise the boxes could be taken again.
  player.app.kill();
  EXPECT_EQ(Profile().boxes, 0);
  EXPECT_EQ(GiftedPlayer().GetRuby(), after);
}

// Songs that an advert brought rise out of their chest, also when the popup has never been open before.
TEST(Gifts, WonSongsComeOutOfAChest) {
  GiftsAtHome player;
  const SongRow song = SongsToWin().at(0);
  // The second pass opens a popup that has been open before, and it must start from the chest
  // again.
  for (const char* opening : {"first", "second"}) {
    SCOPED_TRACE(opening);
    SV_Root::Instance()->LoadPopup("RewardSongPackPopup",
                                   RewardSongPackPopupData{SongPackOffer::Pack{.gift = {{song}}}, "result"});
    player.app.run(1);
    const SceneObject& popup = SV_Root::Instance()->top()->object();
    // After one second the songs are still in the chest; four seconds later the chest has made
    // room for the card.
    EXPECT_TRUE(popup.GetInChildren<GiftChest>());
    player.app.run(4);
    EXPECT_FALSE(popup.GetInChildren<GiftChest>());
    const auto* const card = popup.GetInChildren<Orvane::Cantrels::SongCardUGUI>();
    ASSERT_TRUE(card);
    EXPECT_EQ(card->Model(), song);
    SV_Root::Instance()->Close();
    player.app.run(1);
  }
}

// The next pack stands there by the time that they are told of.
TEST(Gifts, ReportTheSongsThatWereWon) {
  GiftsAtHome player;
  SceneObject& canvas = SceneObject::Make("Home").Add<Canvas>().object();
  auto& banner = *Instantiate(*LoadResource<Template>("templates/rewards/SongPackRewardBanner"), &canvas)
                      .Get<SongPackRewardItem>();
  banner.object().SetActive(true);
  // Kept before the claim, because the offer moves on to the next pack while the gift is being
  // shown.
  const std::string offered = SongPackOffer::Present().songIds;
  banner.OnClaimButton();
  SV_Root::Instance()->CloseAllPopup();  // there are no videos here; it ends as if one had been watched
  PlayerDataService::Instance()->OnClaimSongPackReward();
  MessageBus::Announce(Message(MessageBusType::UnlockSongPackReward));
  player.app.run(8);
  // Both events are sent once the next pack is on offer, and must still name the songs that were
  // won.
  for (const char* event : {"reward_unlock", "reward_view"}) {
    const auto told = localSink().last(event).params;
    const auto songs = std::ranges::find(told, "song_id", &Orvane::Utils::Param::name);
    ASSERT_NE(songs, told.end()) << event;
    EXPECT_EQ(songs->value.ToText(), offered) << event;
  }
  EXPECT_NE(SongPackOffer::Present().songIds, offered);
}

TEST(Gifts, OfLevelsFollowEachOther) {
  GiftsAtHome player;
  Profile().levelNew = 5;
  SV_Root::Instance()->LoadPopup("DailyRewardPopUp");
  for (const int level : {2, 3, 5}) {
    player.app.run(2);
    // No card is picked here: as one gift is claimed, the button has to move on to the next, 2
    // then 3 then 5. After that no button is left.
    EXPECT_TRUE(player.app.tap("Open")) << level;
  }
  player.app.run(2);
  EXPECT_FALSE(player.app.tap("Open"));
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(5), RewardLevelState::Claimed);
}

// What an advert is watched for is given to the gift that asked, whatever came of an earlier one.
TEST(Gifts, AnAdvertPaysForItsOwnGift) {
  GiftsAtHome player;
  AdsHelperV2::Instance()->Init();
  // Gives the first advert time to load before one is asked for.
  player.app.run(3);
  player.Enter("AB_TEST_GET_LEVELREAWRD_WITH_ADS_AUG2");
  Profile().levelNew = 5;
  const auto watchFor = [&](int level) {
    player.Card(level).ClaimBtnTap();
    player.app.run(20);
    return GiftedPlayer().GetStateLevelReward(level);
  };
  // Only the first show fails. Level 2 stays open, and the advert watched next must pay for level
  // 3 alone and not settle the older request, too.
  housePlan().failedShows = 1;
  EXPECT_EQ(watchFor(2), RewardLevelState::Unlock);
  EXPECT_EQ(watchFor(3), RewardLevelState::Claimed);
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(2), RewardLevelState::Unlock);

  // The reward comes late, when its list has scrolled on and uses the card for another level.
  housePlan().silent = true;
  LevelRewardItemUGUI& card = player.Card(5);
  card.ClaimBtnTap();
  RewardedAd& network = adMediation()->Rewarded();
  // With the network silent, the test sends its events by hand. The advert closes before it
  // rewards, so closing alone must not end the request.
  network.opened({}), network.closed({});
  player.app.run(1);
  // The card now shows level 2, which is also open, so a reward given to the card and not to the
  // request would be seen there.
  card.InitUIWithLevel(2);
  network.rewarded({});
  player.app.run(1);
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(5), RewardLevelState::Claimed);
  EXPECT_EQ(GiftedPlayer().GetStateLevelReward(2), RewardLevelState::Unlock);
}

TEST(Gifts, ABoxIsDoubledForAnAdvertAndTakenOnceWithItsSong) {
  GiftsAtHome player;
  AdsHelperV2::Instance()->Init();
  player.app.run(3);
  player.Enter("AB_WATCH_RW_TO_X2_GIFT", R"({"diamondReward": 5, "idSongReward": 4})");
  SV_Root::Instance()->LoadPopup("BoxEventCollecting", BoxCollectController::BoxCollectData{3, {}});
  player.app.run(2);
  // The experiment fixes the content at 5 diamonds and song 4, and the advert makes that 10.
  EXPECT_TRUE(player.app.tap("Double"));
  player.app.run(20);
  EXPECT_TRUE(player.app.tap("Play"));
  // "Play" has already taken the gift, so this tap must not add a second 10.
  player.app.tap("Take");
  player.app.run(1);
  EXPECT_EQ(GiftedPlayer().GetRuby(), 10);
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay()->id, 4);
}

// It comes after a song, where other popups do, too.
TEST(Gifts, ABoxGoesOnOpeningAfterAnotherPopup) {
  GiftsAtHome player;
  SV_Root& views = *SV_Root::Instance();
  views.LoadPopup("BoxEventCollecting", BoxCollectController::BoxCollectData{3, {}});
  player.app.run(2);
  // The back key sets the boxes opening here and does not leave. The other popup then arrives half
  // a second in, while the opening is still under way.
  views.top()->OnKeyBack();
  player.app.run(0.5);
  views.LoadPopup("ThanksPopUp");
  player.app.run(2);
  views.Close();
  // Opening has to go on once the popup is uncovered, or "Take" would not appear and the player
  // would be stuck.
  player.app.run(4);
  EXPECT_TRUE(player.app.tap("Take"));
}

TEST(Gifts, OfADayAreNotTheNextOnesWhenTheCalendarClosesAfterMidnight) {
  GiftsAtHome player;
  // One second before midnight: the tap comes at half past that second, and the calendar closes on
  // the 16th.
  player.app.setDate(UtcTime::Of(2026, 1, 15, 23).AddSeconds(3599));
  SV_Root::Instance()->LoadPopup("DailyRewardPopUp", true);
  player.app.run(0.5);
  player.app.tap("Collect");
  player.app.run(3);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
  player.app.setDate(UtcTime::Of(2026, 1, 16, 20));
  GiftedPlayer().ResetDailyRewardState();
  // The claim belongs to the 15th, when it was made. Booked at closing time, it would use up the
  // gift of the 16th.
  EXPECT_FALSE(GiftedPlayer().GetUserDailyReward().claimed);
}

// After a song one gift comes by itself; the calendar first, and on that day no more.
TEST(Gifts, OneComesAfterASong) {
  GiftsAtHome player;
  player.HasPlayed();
  // Goes from the result screen to a fresh home and names the popup that comes up. The new
  // controller has to be in place before home opens, or this would count as the same visit.
  const auto comesHome = [&] {
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
    player.app.run(3);
    player.MakeHomeAnew();
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    player.app.run(3);
    return SV_Root::Instance()->CurrentPopup();
  };
  OnboardingManager& hints = *OnboardingManager::Instance();
  hints.CanShowOnboarding = true;
  // The hint does nothing itself; it only has to stand in the queue to hold the gifts back.
  hints.Append([] {}, 100);
  EXPECT_EQ(comesHome(), "") << "nothing comes after the very first song";
  player.HasPlayed();
  EXPECT_EQ(comesHome(), "") << "a hint goes first";
  hints.ClearAll();
  ASSERT_EQ(comesHome(), "DailyRewardPopUp");
  const int coins = GiftedPlayer().GetCoin();
  player.app.tap("Collect");
  player.app.tap("Collect");
  player.app.run(2);
  // Two taps on "Collect", one gift of 50 coins.
  EXPECT_EQ(GiftedPlayer().GetCoin(), coins + 50);
  EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), "");
  EXPECT_EQ(comesHome(), "");
  // The level is all that changes since the last homecoming, which brought nothing, so it is what
  // lets the offer in.
  Profile().levelNew = 9;
  // The offer comes on two homecomings for two separate reasons, and then no more.
  for (const char* offer : {"once", "each day"}) {
    EXPECT_EQ(comesHome(), "DoubleExpRewardPopUp") << offer;
    SV_Root::Instance()->Close();
    player.app.run(1);
  }
  EXPECT_EQ(comesHome(), "");
}

// From the start, too.
TEST(Gifts, OfTheDayOpenAtItsFirstHomecoming) {
  GiftsAtHome player;
  player.HasPlayed();
  // Unlike the test above, home is opened first and the result screen afterwards, so the first
  // call has no result screen before it.
  const auto comesHome = [&] {
    player.MakeHomeAnew();
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    player.app.run(3);
    // Kept as a copy before the popups are closed, since the name would be empty afterwards.
    const std::string popup = SV_Root::Instance()->CurrentPopup();
    SV_Root::Instance()->CloseAllPopup();
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::ResultUI);
    player.app.run(3);
    SV_Root::Instance()->CloseAllPopup();
    return popup;
  };
  // The second homecoming of a day brings nothing, and the next date brings the calendar back.
  for (const int day : {15, 16}) {
    player.app.setDate(UtcTime::Of(2026, 1, day, 12));
    EXPECT_EQ(comesHome(), "DailyRewardPopUp") << day;
    EXPECT_EQ(comesHome(), "") << day;
    player.HasPlayed();
  }
}
