// The offer after the first round, and the ways out of a run.

#include "config/remote/game_config_firebase.h"
#include "gameplay/extras/bonus_boxes.h"
#include "gameplay/extras/shield_activation.h"
#include "gameplay/scene/played_run.h"
#include "gameplay/scoring/star_crown_manager.h"
#include "navigation/service_holder.h"
#include "navigation/view_stack/sv_root.h"
#include "playerdata/player_data_service.h"
#include "presentation/hud/ui_boost.h"
#include "presentation/loading/loading_scene_vfx_handler.h"
#include "session/counter.h"
#include "session/run_result.h"

namespace {

// A run that has been started.
struct StartedRun : PlayedRun {
  explicit StartedRun(const std::function<void()>& prepare = [] {}) {
    prepare();
    PlayerDataService::Instance()->SetIsTutorialDone(true);  // a new player's song has one round
    Choose(Song(0));
    if (!Start()) throw std::runtime_error("the run doesn't start");
  }
};

TEST(EndlessOffer, ComesWhateverBecomesOfTheAd) {
  StartedRun run([] {
    ConfigManager::Instance()->configsFrb->adsConfig.allowInGameAdsRequest = true;
    *ConfigManager::Instance()->spinoffConfig = {.ISAdsInterval = 0, .me_start15_ads = false};
  });
  GamePlayCore::Instance()->Stop();
  for (const HousePlan& plan : {HousePlan(), {.failedShows = 1}, {.silent = true}, {.failedLoads = -1}}) {
    SCOPED_TRACE(WriteJson(plan).Dump());
    run.app.run(4);
    housePlan() = plan;
    std::string heard;
    GamePlayCore::Instance()->OnEndlessOffered({[&] { heard += "ad over, "; }, [&] { heard += "yes"; },
                                                [&] { heard += "no"; }, [&] { heard += "time out"; }});
    const auto isShown = [&] { return run.Scene()->IsEndLessPopupShowing(); };
    ASSERT_TRUE(run.app.runUntil(isShown, 7.5));
    std::string counted;
    for (int second = 0; second < 5; ++second) {
      run.app.step(2);
      counted += run.Scene()->object().FindBelow("EndlessOffer")->Find("Left")->Get<Label>()->Text();
      run.app.step(58);
    }
    EXPECT_EQ(counted, "43210");
    run.app.step(5);
    EXPECT_EQ(heard, "ad over, time out");
    EXPECT_FALSE(isShown());
  }
}

// On the way the player meets a fever, gifts and coins, and brings them home.
TEST(EndlessOffer, LeadsThroughTwoFasterRounds) {
  StartedRun run([] { PlayedRun::Enter("AB_FEVER_MODE5", "30|off"); });
  const int purse = PlayerDataService::Instance()->GetCoin();
  bool hadFever = false;
  const auto takeGifts = [&] {
    const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
    if (!field) return;
    hadFever |= field->IsInFeverMode();
    for (const Ref<TileBonus>& gift : FindAllOfType<TileBonus>()) {
      if (gift->IsInUse() && gift->GiftPlace().y < field->syncLine->Position().y)
        run.app.tap(field->cam->ToScreen(gift->GiftPlace()).XY());
    }
  };
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SetAutoplay(true);
  std::vector<float> speeds;
  field.OnGameStart.Add([&](int) { speeds.push_back(field.CurrentScale()); });
  const auto isOffered = [&] {
    takeGifts();
    return run.Scene()->IsEndLessPopupShowing();
  };
  ASSERT_TRUE(run.app.runUntil(isOffered, 120));
  EXPECT_TRUE(hadFever);
  EXPECT_EQ(counter().coin_collected, 12);
  run.app.run(0.5);
  ASSERT_TRUE(run.app.tap("Play"));
  const auto isOver = [&] {
    takeGifts();
    return PlayedRun::IsShown("ResultUI");
  };
  ASSERT_TRUE(run.app.runUntil(isOver, 200));
  const ConfigSongDataItem& song = *run.Song(0);
  const float begin = song.gameSpeedBegin, more = song.gameSpeedIncrease;
  EXPECT_EQ(speeds, (std::vector{begin + more, begin + 2 * more}));
  EXPECT_EQ(counter().star, 6);
  EXPECT_EQ(LastRun()->boxes, 3);
  EXPECT_EQ(PlayerDataService::Instance()->GetCoin(), purse + 12);
  run.app.restart();
  EXPECT_EQ(PlayerDataService::Instance()->GetCoin(), purse + 12);
}

// However the player comes, whatever they know, and whatever is shown before.
TEST(Run, StartsByATapFromEverywhere) {
  const auto set = [](auto& feature, bool isOn) {
    feature.Read(Json::Object({{"_defaultIsEnabledValue", isOn}}));
  };
  for (const bool isLoadingShown : {false, true}) {
    for (const bool isSongPresented : {false, true}) {
      PlayedRun run({}, [&] {
        set(Orvane::Singleton::FeatureConfig()->LoadingScreenVFX, isLoadingShown);
        set(Orvane::Singleton::FeatureConfig()->ActionPhaseVFX, isSongPresented);
      });
      for (const bool isTutorialDone : {false, true}) {
        for (const std::string way : {"card", "result", "restart"}) {
          SCOPED_TRACE(way + (isTutorialDone ? ", knows the game" : ", is new") +
                       (isLoadingShown ? ", sees the song load" : "") +
                       (isSongPresented ? ", sees the song presented" : ""));
          PlayerDataService::Instance()->SetIsTutorialDone(isTutorialDone);
          if (way == "card") run.Choose(run.Song(0));
          ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::Scene(); }));
          EXPECT_EQ(LoadingSceneVFXHandler::IsRunning(),
                    isLoadingShown && way != "restart" && PlayerDataService::Instance()->isTutorialDone());
          ASSERT_TRUE(run.Start());
          if (way == "card") {
            run.Scene()->EndGame("user_failed");
            run.Scene()->EndGame("no_reason", true);  // it is over
            ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
            run.app.run(3);
            ASSERT_TRUE(run.app.tap(isTutorialDone ? "Replay" : "Next"));  // a first result leads on only
          } else if (way == "result") {
            run.Scene()->HandleRestartGame();
            ASSERT_TRUE(run.app.runUntil([] { return !PlayedRun::Scene(); }));
          }
        }
        run.Scene()->EndGame("user_failed");
        ASSERT_TRUE(run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); }));
      }
    }
  }
}

TEST(Run, LeavesNothingBehind) {
  PlayedRun run;
  PlayerDataService::Instance()->SetIsTutorialDone(true);  // all plays show and sound the same
  const auto play = [&](int times) {
    for (int i = 0; i < times; ++i) {
      run.Choose(run.Song(0));
      if (!run.Start()) return size_t(0);
      run.Scene()->EndGame("user_failed");
      if (!run.app.runUntil([] { return PlayedRun::IsShown("ResultUI"); })) return size_t(0);
      run.app.run(0.5);
    }
    ReleaseUnused();
    return FindAllOfType<Component>(true).size() + StarCrownManager::onStarChange().Count() +
           LoadingSceneVFXHandler::OnLoadingVFXCompleted().Count() +
           PlayLoading::OnLoadingInfoUpdated().Count();
  };
  const size_t afterTwo = play(2);
  EXPECT_GT(afterTwo, 0u);
  EXPECT_EQ(play(18), afterTwo);
}

}  // namespace

// Two mistakes within its seconds cost one.
TEST(EndlessShield, LetsASongGoOn) {
  PlayedRun run({}, [] {
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Profile().Inventory().infShield = 3600;
  });
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.Start());
  GamePlayCore& field = *GamePlayCore::Instance();
  const auto& shield = static_cast<ShieldActivation&>(*field.shield);
  const int shields = shield.RemainingShields();
  EXPECT_GT(shields, 0);
  ASSERT_TRUE(run.app.runUntil([&] { return counter().bad == 2; }));
  EXPECT_TRUE(field.isPlaying);
  EXPECT_FALSE(FindOfType<UIBoost>());  // it would lie on a lane
  EXPECT_EQ(shield.RemainingShields(), shields - 1);
}

TEST(ShieldExit, AsksBeforeItLeavesTheSong) {
  PlayedRun run({}, [] { PlayedRun::Enter("AB_GAMEPLAY_SHIELD_V2", R"({"isShowQuitBtn": true})"); });
  run.Choose(run.Song(0));
  ASSERT_TRUE(run.app.runUntil(run.CanStart));
  const GamePlayCore& field = *GamePlayCore::Instance();
  const SceneObject& cross = *field.shield->object().Find("Exit/Cross");
  const auto tapCross = [&] {
    EXPECT_TRUE(cross.IsActiveInHierarchy());
    run.app.tap(field.cam->ToScreen(cross.Position()).XY());
    run.app.run(0.5);
    return SV_Root::Instance()->CurrentPopup();
  };
  EXPECT_EQ(tapCross(), "MessageBoxPopupNew");
  ASSERT_TRUE(run.app.tap("Yes"));
  run.app.run(0.5);
  EXPECT_TRUE(run.CanStart());
  EXPECT_EQ(tapCross(), "MessageBoxPopupNew");
  ASSERT_TRUE(run.app.tap("No"));
  EXPECT_TRUE(run.app.runUntil([] { return !PlayedRun::Scene(); }));
}
