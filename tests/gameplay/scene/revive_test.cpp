// After a loss: what is forgiven, what is offered, and the end.

#include "config/remote/game_config_firebase.h"
#include "config/remote/tutorial_flow_config.h"
#include "engine/files/preferences.h"
#include "gameplay/scene/continue_popup.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/scoring/game_play_lose_logic.h"
#include "playerdata/player_data_service.h"
#include "services/local_sink.h"
#include "session/counter.h"

namespace {

struct LostRun : PlayedRun {
  explicit LostRun(
      const std::function<void()>& prepare = [] {}, bool isNew = false) {
    PlayerDataService::Instance()->SetIsTutorialDone(!isNew);
    prepare();
    Choose(Song(0));
    if (!Start()) throw std::runtime_error("the run doesn't start");
  }
  static GamePlayCore& Field() { return *GamePlayCore::Instance(); }
  static ContinuePopUpAB_Apr1* Popup() { return FindOfType<ContinuePopUpAB_Apr1>(); }
  static bool IsOffered() { return Popup() && IsShown("ContinuePopupABApr1"); }

  // Lets tiles pass until one is missed and lies on the line again.
  void Miss() {
    const auto isLost = [] { return Field().isEnded; };
    if (!app.runUntil(isLost, 20)) throw std::runtime_error("nothing is missed");
    app.run(0.55);
  }
  // Misses, and waits for the offer.
  bool Lose() {
    Miss();
    if (!app.runUntil(IsOffered, 1)) return false;
    app.run(0.3);
    return true;
  }
  // Whether the next touch on the missed tile lets the song go on.
  bool PlaysOn() {
    if (!app.runUntil([] { return !IsOffered() && !Field().isEnded; }, 2)) return false;
    const TileBase& missed = *GamePlayLoseLogic::Instance()->GetLowestTile();
    app.tap(Field().cam->ToScreen(missed.object().Position() + Vec3(0, 2)).XY());
    return Field().isPlaying;
  }
  std::string Text(const char* label) const {
    return Popup()->object().FindBelow(label)->Get<Label>()->Text();
  }
  static bool IsButtonShown(const char* name) {
    return Popup()->object().FindBelow(name)->IsActiveInHierarchy();
  }
  int Diamonds() const { return PlayerDataService::Instance()->GetRuby(); }

  // Why the run ended.
  static std::string End() {
    const auto params = localSink().last("content_playback_session_end").params;
    return params.empty() ? "" : std::get<std::string>(params[5].value);
  }
};

}  // namespace

TEST(ContinueOffer, EndsTheRunWhenItsTimeIsOver) {
  LostRun run;
  ASSERT_TRUE(run.Lose());
  EXPECT_EQ(run.Text("Seconds"), "5");
  // A touch beside it takes a second, the next one two.
  run.app.tap({20, 20});
  run.app.tap({20, 20});
  EXPECT_EQ(run.Text("Seconds"), "2");
  run.app.run(1.8);
  EXPECT_EQ(run.End(), "");
  run.app.run(0.3);
  EXPECT_EQ(run.End(), "user_failed");
  EXPECT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
  EXPECT_FALSE(run.IsOffered());
  for (const LogLine& line : run.app.log()) EXPECT_NE(line.level, LogLevel::Error) << line.text;
}

// Also when it comes after they have gone.
TEST(ContinueOffer, WaitsWhileAnotherWindowHasTheKeys) {
  for (const bool wasOffered : {true, false}) {
    LostRun run;
    wasOffered ? void(run.Lose()) : run.Miss();
    SetFocused(false);
    run.app.run(8);
    EXPECT_TRUE(run.IsOffered()) << wasOffered;
    SetFocused(true);
    run.app.run(3);
    EXPECT_EQ(run.End(), "") << wasOffered;
    run.app.run(3);
    EXPECT_EQ(run.End(), "user_failed") << wasOffered;
  }
}

TEST(ContinueOffer, ComesSixTimesAndCostsMoreEachTime) {
  LostRun run;
  PlayerDataService::Instance()->AddRuby(1000 - run.Diamonds());
  int left = 1000;
  for (int offer = 1; offer <= 6; ++offer) {
    SCOPED_TRACE(offer);
    ASSERT_TRUE(run.Lose());
    EXPECT_EQ(run.IsButtonShown("Ad"), offer <= 2);
    ASSERT_TRUE(run.app.tap("Diamonds"));
    EXPECT_EQ(run.Diamonds(), left -= 5 * offer);
    ASSERT_TRUE(run.PlaysOn());
  }
  EXPECT_FALSE(run.Lose());
  EXPECT_EQ(run.End(), "saga_failed");
}

TEST(ContinueOffer, StandsStillWhenThePlayerCannotPay) {
  LostRun run;
  PlayerDataService::Instance()->AddRuby(4 - run.Diamonds());
  ASSERT_TRUE(run.Lose());
  EXPECT_FALSE(run.IsButtonShown("Close"));
  const auto stands = [&] {
    run.app.run(8);
    return run.IsOffered() && run.IsButtonShown("Close") && run.End().empty();
  };
  // It fails, isn't heard of again, and isn't there at all.
  for (const HousePlan& plan : {HousePlan{.failedShows = 1}, {.failedLoads = 1, .silent = true}, {}}) {
    housePlan() = plan;
    ASSERT_TRUE(run.app.tap("Ad"));
    run.app.run(7.5);
    ASSERT_TRUE(run.app.tap("Yes")) << "a notice tells of it";
    run.app.run(0.5);
    if (!plan.silent) EXPECT_TRUE(stands());
  }
  ASSERT_TRUE(run.app.tap("Ad"));
  run.app.run(1);
  run.app.tap("Close");  // before its end
  EXPECT_TRUE(stands());

  ASSERT_TRUE(run.app.tap("Diamonds"));
  run.app.run(0.5);
  const SceneObject* const notice = FindObject("ShopPopup");
  ASSERT_TRUE(notice);
  EXPECT_EQ(notice->FindBelow("Notice")->FindBelow("Text")->Get<Label>()->Text(), "Not enough diamonds");
  EXPECT_TRUE(stands());
  ASSERT_TRUE(run.app.tap("Close"));
  run.app.run(0.5);
  EXPECT_TRUE(run.IsOffered());
  EXPECT_EQ(run.Diamonds(), 4);
  ASSERT_TRUE(run.app.tap("Close"));
  EXPECT_EQ(run.End(), "user_failed");
}

TEST(ContinueOffer, IsTakenOnceForAnAd) {
  const auto announce = [](MessageBusType type) { MessageBus::Announce(Message(type)); };
  using enum MessageBusType;
  // The networks differ in what they tell first.
  for (const auto& news :
       {std::array{RewardForContinueGame, RewardClose}, {RewardClose, RewardForContinueGame}}) {
    LostRun run;
    int continues = 0;
    run.Field().OnContinueGame.Add([&] { ++continues; });
    ASSERT_TRUE(run.Lose());
    for (const MessageBusType each : news) {
      announce(each);
      run.app.step();
    }
    ASSERT_TRUE(run.PlaysOn());
    EXPECT_EQ(continues, 1);

    ASSERT_TRUE(run.Lose());
    ASSERT_TRUE(run.app.tap("Ad"));
    run.app.run(3.2);
    ASSERT_TRUE(run.PlaysOn());
    EXPECT_EQ(continues, 2);

    ASSERT_TRUE(run.Lose());
    run.Popup()->FinishGame();
    announce(RewardForContinueGame);  // of an ad that was given up
    run.app.run(1);
    EXPECT_EQ(continues, 2);
    EXPECT_EQ(run.End(), "user_failed");
  }
}

TEST(ReviveTile, IsFreeAtFirstAndLaterForAnAdOrDiamonds) {
  LostRun run([] {
    PlayedRun::Enter("AB_CONTINUE_TILE");
    PlayedRun::Enter("AB_FREE_REVIVE_SONG_START", "8");
    PlayedRun::Enter("AB_CONTINUE_V2");
    AbtestController::Instance()->listAllAbtestModel.back()->focusOp = 3;
  });
  PlayerDataService::Instance()->AddRuby(4 - run.Diamonds());
  ASSERT_TRUE(run.Lose());
  const TileBase& missed = *GamePlayLoseLogic::Instance()->GetLowestTile();
  const ReviveTile& tile = *FindOfType<ReviveTile>();
  EXPECT_FLOAT_EQ(tile.object().Position().x, missed.object().Position().x);
  const auto tap = [&] { run.app.tap(run.Field().cam->ToScreen(tile.object().Position()).XY()); };
  run.app.tap({20, 20});
  run.app.tap({20, 20});
  EXPECT_EQ(tile.object().Find("Left")->Get<TextRenderer>()->text, "2");
  for (const char* button : {"Ad", "Diamonds", "Close"}) EXPECT_FALSE(run.IsButtonShown(button)) << button;
  tap();
  EXPECT_TRUE(run.Field().isPlaying) << "one touch, and the song goes on";

  counter().time_played = 8;
  housePlan().failedShows = 1;
  ASSERT_TRUE(run.Lose());
  EXPECT_TRUE(run.IsButtonShown("Diamonds"));
  EXPECT_FALSE(run.IsButtonShown("Ad")) << "the tile plays it";
  tap();
  run.app.run(6);
  EXPECT_TRUE(run.IsOffered());
  ASSERT_TRUE(run.app.tap("Yes"));
  run.app.run(0.5);
  tap();
  run.app.run(3.2);
  EXPECT_TRUE(run.PlaysOn());
  EXPECT_FALSE(FindOfType<ReviveTile>());
  ASSERT_TRUE(run.Lose());
  run.app.run(1);
  ASSERT_TRUE(run.app.tap("Close"));
  EXPECT_EQ(run.End(), "user_failed");
}

TEST(ReviveTile, CanStartTheSongAnew) {
  LostRun run([] {
    PlayedRun::Enter("AB_CONTINUE_TILE");
    ConfigManager::Instance()->configsFrb->restart_revive.enable = true;
  });
  ASSERT_TRUE(run.Lose());
  run.app.tap(run.Field().cam->ToScreen(FindObject("Restart")->Position()).XY());
  EXPECT_EQ(run.End(), "user_failed");
  run.app.run(1);
  ASSERT_TRUE(run.Start());
  EXPECT_FALSE(run.IsOffered());
  run.app.run(2);
  EXPECT_TRUE(run.Field().isPlaying);
}

TEST(FreeRevives, AreSpentBeforeAnythingIsOffered) {
  LostRun run([] { ConfigManager::Instance()->configsFrb->revive_package = RevivePackageConfig{"song_ap"}; });
  const auto hearts = [&] {
    int on = 0;
    for (const auto* heart : FindObject("Hearts")->GetAllInChildren<VisualState>()) on += heart->state() == 1;
    return on;
  };
  EXPECT_EQ(hearts(), 2);
  run.Miss();
  EXPECT_TRUE(run.Field().isEnded);
  EXPECT_EQ(hearts(), 1);
  run.app.run(1);
  EXPECT_FALSE(run.IsOffered());
  ASSERT_TRUE(run.PlaysOn());
  ASSERT_TRUE(run.Lose());
  EXPECT_EQ(hearts(), 0);
}

TEST(FreeRevives, ShowThePlayerOnceHowTheSongGoesOn) {
  LostRun run(
      [] { ConfigManager::Instance()->configsFrb->revive_package = RevivePackageConfig{"song_fail"}; });
  run.Miss();
  const Ref<FreeReviveTile> tile = FindOfType<FreeReviveTile>();
  ASSERT_TRUE(tile);
  EXPECT_FLOAT_EQ(tile->object().Position().x,
                  GamePlayLoseLogic::Instance()->GetLowestTile()->object().Position().x);
  const auto tap = [&] {
    run.app.tap(run.Field().cam->ToScreen(tile->object().Position() + Vec3(0, 2)).XY());
  };
  tap();  // too early
  run.app.run(1.1);
  run.app.tap({20, 20});
  EXPECT_FALSE(run.Field().isPlaying || run.Field().isEnded);
  tap();
  EXPECT_TRUE(run.Field().isPlaying);
  EXPECT_FALSE(tile->object().IsActive());
  EXPECT_TRUE(run.Lose());
}

TEST(FreeRevives, LeadANewPlayerThroughTheFirstSong) {
  LostRun run(
      [] {
        GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
        config.TutorialFlow.As<TutorialFlowConfig>().freeRevive = true;
        config.revive_tutorial = {.enable = false, .freeReviveAmount = 1};
      },
      true);
  run.Miss();
  run.app.run(1.1);
  ASSERT_TRUE(run.PlaysOn());
  ASSERT_TRUE(run.Lose());
  run.app.tap({20, 20});
  EXPECT_EQ(run.Text("Seconds"), "5");  // nobody hurries them
  ASSERT_TRUE(run.app.tap("Ad"));
  run.app.run(1);
  EXPECT_EQ(localSink().records({.name = "FN_Continue_Show"}).size(), 2u) << "once for each event";
}
