/*
 * Drives the game's own ScenesManager scene through screen changes, popups, keys and sound, with
 * recording sample scenes among the screens. The fixture writes their files, loads the manager and
 * drops the words of the start; a test then asks for a scene, lets time run and checks what is
 * shown, said or heard. Several checks fall in the middle of a change, so the seconds given to
 * run() are part of what is tested.
 */
#include "navigation/scene_manager.h"

#include "audio/audio_effect_manager.h"
#include "base/bus/message_bus.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/describe.h"
#include "engine/input/touch.h"
#include "engine/scene/scenes.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "engine/time/clock.h"
#include "navigation/sample_scenes.h"
#include "navigation/smooth_swich_scene.h"
#include "navigation/view_stack/sv_root.h"

using testing::ElementsAre;

// Popup data of a described type, which a waiting popup must get back as this type after a
// restart.
struct SampleGift {
  std::string song;
  int coins = 0;
};
DESCRIBE(SampleGift) {
  field("song", &SampleGift::song);
  field("coins", &SampleGift::coins);
}

namespace {

// The game's main scene, with screens that say what happens to them.
class Navigation : public SampleScenes {
 protected:
  // The files must be there before Begin() loads the manager. The frames after it let the start
  // finish, and its words are dropped so that a test sees just its own.
  Navigation() {
    for (const char* name : {"MergeSceneUI_3", "GamePlay", "ResultUI", "ThanksPopUp", "PopularPopup"})
      Write(name);
    Begin();
    app_.step(30);
    SampleScene::TakeWords();
  }

  // Also called after a restart, which is why it fetches scenes_ again. The first test knows the
  // menu music by the 300 hertz of this clip.
  void Begin() {
    Norq::GameConfig::GameConfigManager::Shared().GameInfo->IdleBGM = &MakeClip("house", Tone(300, 1));
    LoadScene("ScenesManager");
    app_.step(30);
    scenes_ = Cantrels::SceneManager::Instance();
    scenes_->Initialize();
  }
  void Open(Scenes scene) {
    scenes_->OpenScene(scene);
    app_.run(2);
  }
  // 0 for silence.
  double HeardHertz() {
    // Old sound is thrown away first, so the pitch is that of the next 0.1 seconds alone. Silence
    // is caught by its peak, as it has no pitch to measure.
    RecordedSound().clear();
    app_.run(0.1);
    return Peak(RecordedSound()) > 0 ? MeasureHertz(RecordedSound()) : 0;
  }
  static bool IsShown(const char* name) { return SSSceneManager::Instance()->IsSceneActive(name); }

  TestApp app_{{.contentFolder = folder_}};
  Ref<Cantrels::SceneManager> scenes_;
};

TEST_F(Navigation, GoesFromTheSplashHomeToTheFieldAndOn) {
  EXPECT_EQ(scenes_->CurrentScene(), Scenes::SplashScreen);
  EXPECT_TRUE(IsShown("SplashScreen"));
  Open(Scenes::MergeSceneUI_3);
  app_.run(1.5);
  EXPECT_NEAR(HeardHertz(), 300, 10) << "the music of the menus";

  AudioEffectManager::Instance()->playGame = &MakeClip("on the way", Tone(440, 0.25));
  scenes_->OpenScene(Scenes::GamePlay);
  EXPECT_NEAR(HeardHertz(), 440, 15) << "the sound on the way";
  app_.run(0.1);
  // About 0.2 seconds after the first press the menu is still shown. The second press must not
  // make the field its own predecessor, which BeforeScene() checks below.
  scenes_->OpenScene(Scenes::GamePlay);  // pressed twice
  EXPECT_TRUE(IsShown("MergeSceneUI_3"));
  app_.run(0.6);
  EXPECT_TRUE(IsShown("GamePlay"));
  EXPECT_EQ(scenes_->BeforeScene(), Scenes::MergeSceneUI_3);
  EXPECT_EQ(HeardHertz(), 0);

  // Out of the field the menu comes first, anew each time, and opens the screen a second later.
  for (int round = 0; round < 2; ++round) {
    SampleScene::TakeWords();
    // The first call's data must arrive. At 0.8 seconds both the menu and the field are shown; at
    // 1.8 the result is there and the field is destroyed, not just hidden.
    scenes_->OpenScene(Scenes::ResultUI, std::string("3 stars"));
    scenes_->OpenScene(Scenes::ResultUI, std::string("pressed twice"));
    app_.run(0.8);
    EXPECT_TRUE(IsShown("MainMenu_OP3"));
    EXPECT_TRUE(IsShown("GamePlay"));
    app_.run(1);
    EXPECT_TRUE(IsShown("ResultUI"));
    EXPECT_FALSE(FindObject("GamePlay", true));
    EXPECT_THAT(SampleScene::TakeWords(), testing::Contains("ResultUI set 3 stars"));
    Open(Scenes::GamePlay);
  }
}

TEST_F(Navigation, ANoticeOfFullStorageIsClosedAtHomeToo) {
  Open(Scenes::GamePlay);
  Open(Scenes::MergeSceneUI_3);
  scenes_->OpenPopup(Scenes::OverloadHardDisk);
  app_.run(1);
  EXPECT_TRUE(IsShown("OverloadHardDisk"));
  KeyDown("Escape");
  app_.run(2);
  EXPECT_FALSE(IsShown("OverloadHardDisk"));
  EXPECT_EQ(scenes_->CurrentScene(), Scenes::MergeSceneUI_3);
}

TEST_F(Navigation, AScreenThatCantBeOpenedLeavesThePresentOne) {
  Open(Scenes::MergeSceneUI_3);
  // END can't be opened. The failed change must leave both the current and the earlier scene as
  // they were.
  Open(Scenes::END);
  EXPECT_EQ(scenes_->CurrentScene(), Scenes::MergeSceneUI_3);
  EXPECT_EQ(scenes_->BeforeScene(), Scenes::SplashScreen);
  EXPECT_TRUE(IsShown("MergeSceneUI_3"));
  scenes_->OpenPopup(Scenes::END);
  app_.step(30);
  EXPECT_FALSE(scenes_->IsPopUpShow());

  // The field can't stay.
  Open(Scenes::GamePlay);
  Open(Scenes::END);
  EXPECT_EQ(scenes_->CurrentScene(), Scenes::MergeSceneUI_3);
  EXPECT_TRUE(IsShown("MergeSceneUI_3"));
}

TEST_F(Navigation, TheBackKeyClosesPopupsUnlessSomethingIsUnderWay) {
  Open(Scenes::MergeSceneUI_3);
  scenes_->OpenPopup(Scenes::ThanksPopUp);
  app_.step(30);
  EXPECT_TRUE(scenes_->IsPopUpShow());
  scenes_->SetLoadingVisible("somebody", true);
  KeyDown("Escape");
  app_.step(30);
  EXPECT_TRUE(IsShown("ThanksPopUp"));
  scenes_->SetLoadingVisible("somebody", false);
  KeyDown("Escape");
  app_.step(30);
  EXPECT_FALSE(IsShown("ThanksPopUp"));
  EXPECT_FALSE(scenes_->IsPopUpShow());
}

TEST_F(Navigation, NothingThatWasAskedOnTheWayLiesOverTheField) {
  // The way to the field is taken to last about 0.35 seconds. A question asked at 0.32 must not
  // end up over the field, while one asked at 0.4 comes after the change and opens the message
  // box.
  for (const double pause : {0.0, 0.1, 0.29, 0.32, 0.4}) {
    Open(Scenes::MergeSceneUI_3);
    app_.run(2);
    scenes_->SetSmoothChangeToMainGame({});
    app_.run(pause);
    EXPECT_EQ(scenes_->IsWaiting(), pause < 0.35) << pause;
    scenes_->QuitGame();
    app_.run(2);
    EXPECT_TRUE(IsShown("GamePlay"));
    EXPECT_EQ(SV_Root::Instance()->CurrentPopup(), pause < 0.35 ? "" : "MessageBoxPopupNew") << pause;
    SV_Root::Instance()->CloseAllPopup();
  }
}

TEST_F(Navigation, TellsOfAChangeBeforeItComes) {
  struct Listener : Component {
    std::vector<std::pair<Scenes, Scenes>> changes;
    void OnChange(Message& message) {
      // Notes the current scene beside the announced one: at this moment the manager must still
      // name the old scene, so the pair reads from, to.
      changes.emplace_back(Cantrels::SceneManager::Instance()->CurrentScene(), message.data.Or(Scenes::END));
    }
  };
  MessageBus::Instance()->Initialize();
  SceneObject& object = SceneObject::Make("Listener");
  KeepAcrossScenes(object);
  Listener& listener = object.Add<Listener>();
  MessageBus::Subscribe(MessageBusType::OnChangeScene, &listener, &Listener::OnChange);
  Open(Scenes::MergeSceneUI_3);
  EXPECT_THAT(listener.changes, ElementsAre(std::pair(Scenes::SplashScreen, Scenes::MergeSceneUI_3)));
}

TEST_F(Navigation, PopupsThatWaitComeInTheirOrderAfterARestartToo) {
  using Flow = StackPopUpShowFlow;
  scenes_->RegisterPopupFlowShow(Scenes::ThanksPopUp, Flow::HalloweenPopup, 1);
  scenes_->RegisterPopupFlowShow(Scenes::PopularPopup, Flow::SagaPromotePopup, std::string("quest"));
  scenes_->RegisterPopupFlowShow(Scenes::GiftPopUp, Flow::HalloweenPopup, SampleGift{"Für Elise", 50});
  scenes_->RegisterPopupFlowShow(Scenes::PopularSongPopup, Flow::PopularSongPopup);
  app_.restart();
  Begin();
  // Taken after Begin(), which fetches the manager anew. Of the four registered popups two are in
  // the list, and the first entry carries the gift with its 50 coins.
  const auto& waiting = scenes_->listPopUpStack;
  ASSERT_EQ(waiting.size(), 2u);
  ASSERT_TRUE(waiting[0].data.Is<SampleGift>());
  EXPECT_EQ(waiting[0].data.As<SampleGift>()->coins, 50);
  EXPECT_TRUE(scenes_->ShowPopUpWithFlow());
  app_.step(30);
  EXPECT_THAT(SampleScene::TakeWords(), testing::Contains("PopularPopup set quest"));
  EXPECT_TRUE(scenes_->ShowPopUpWithFlow());
  app_.step(30);
  EXPECT_TRUE(IsShown("ThanksPopUp"));
  EXPECT_FALSE(scenes_->ShowPopUpWithFlow());
}

TEST_F(Navigation, TheCoverHidesTheWayThroughTheEmptyScreen) {
  Open(Scenes::MergeSceneUI_3);
  const Ref<SmoothSwichScene> cover = SmoothSwichScene::Instance();
  const Image& curtain = *cover->objBG->Get<Image>();
  cover->Show(false, 1);
  app_.step(30);
  EXPECT_FALSE(curtain.IsEnabled());
  int called = 0;
  cover->ShowFunc([&] { ++called; });
  cover->ShowFunc([&] { ++called; });
  app_.run(0.2);
  EXPECT_EQ(called, 2);
  EXPECT_EQ(curtain.colour.a, 1);
  cover->Hide(0.5f);
  app_.run(0.6);
  EXPECT_FALSE(curtain.IsEnabled());

  // Held to see that home is really destroyed on the way through the empty screen: the reference
  // turns false, so the home shown at the end is a new one.
  const Ref<SSRoot> home = SSSceneManager::Instance()->GetRoot("MergeSceneUI_3");
  cover->ResetSongList();
  app_.run(1);
  EXPECT_TRUE(IsShown("Empty"));
  EXPECT_FALSE(home);
  app_.run(1.2);
  EXPECT_TRUE(IsShown("MergeSceneUI_3"));
}

}  // namespace
