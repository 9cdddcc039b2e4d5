// The earlier tutorials, each as a screen of the game.

#include "engine/files/files.h"
#include "engine/input/touch.h"
#include "gameplay/scene/played_run.h"
#include "legacy/home/welcome/force_tutorial_ui.h"
#include "legacy/home/welcome/menu_welcome.h"
#include "legacy/home/welcome/on_boarding.h"
#include "legacy/home/welcome/tap_tutorial.h"
#include "navigation/main_menu.h"
#include "services/local_sink.h"

namespace {

struct EarlierRun : PlayedRun {
  // Opens a screen and returns once it is shown and has run for a moment. It throws when the
  // screen doesn't come, because a failed ASSERT would leave this helper alone and the test would
  // go on without its screen.
  void Open(const char* screen, Any data = {}) {
    SSSceneManager::Instance()->Screen(screen, std::move(data));
    if (!app.runUntil([screen] { return IsShown(screen); }))
      throw std::runtime_error("there is no such screen");
    app.run(0.1);
  }
};

}  // namespace

TEST(EarlierWelcome, PlaysTheFirstSongAtOnceForEverybody) {
  EarlierRun run;
  preferences().SetInt("IS_NEW_USER", 1);  // no longer new
  run.Open("OnBoardingLegacy");
  ASSERT_TRUE(run.app.tap("Play"));
  // The second tap comes before the song has opened and must change nothing: each event below is
  // still recorded once. Its result isn't checked, as the button may be gone by then.
  run.app.tap("Play");
  EXPECT_TRUE(run.app.runUntil(run.CanStart));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(0));
  for (const char* event : {"FN Tutorial Play Click", "FN Permission End", "FN Tutorial Call Move GP"})
    EXPECT_EQ(localSink().records({.name = event}).size(), 1u) << event;
}

TEST(EarlierPractice, StartsTheSongAfterAPerfectTouch) {
  EarlierRun run;
  GlobalService::Instance()->SetCurrentSongPlay(run.Song(1));
  run.Open("TutorialJun2");
  TutorialJun2& practice = *FindOfType<TutorialJun2>();
  const SceneObject& tile = practice.noteTutorial->object();
  // Distances are measured from this line in heights of the tile as drawn, so its scale has to be
  // counted in.
  const float line = practice.lineCenter->Position().y;
  const float height = RectOf(tile).Height() * tile.Scale().y;
  // In the next fall, that far above the line in heights of the tile.
  const auto touchAt = [&](float distance) {
    const Vec3 place{0, line + distance * height};
    // The tile falls past a fixed place. The touch waits until the tile can be clicked and covers
    // that place, which also makes it wait for the next fall after an earlier touch.
    const auto isThere = [&] {
      return practice.noteTutorial->isTutorialClickAble && RectOf(tile).Contains(place);
    };
    EXPECT_TRUE(run.app.runUntil(isThere, 10));
    run.app.tap(Camera::Main()->ToScreen(place).XY());
  };
  // The same tile is touched ever closer to the line: 0.9 heights away counts as bad, 0.6 as good,
  // and 0.1 is near enough to end the practice.
  touchAt(0.9f);
  EXPECT_EQ(practice.bad, 1);
  run.app.tap(tile);  // once in a fall
  // The tile was already used in this fall, so the second tap raises neither count and the sum
  // stays at 1.
  EXPECT_EQ(practice.bad + practice.good, 1);
  touchAt(0.6f);
  EXPECT_EQ(practice.good, 1);
  touchAt(0.1f);
  // The frame is still there after 1.4 seconds and gone after 1.55, which holds its duration
  // between the two.
  run.app.run(1.4);
  EXPECT_TRUE(practice.khungnote->IsActive());
  run.app.run(0.15);
  EXPECT_FALSE(practice.khungnote->IsActive());
  EXPECT_TRUE(run.app.runUntil(run.CanStart));
  EXPECT_EQ(GlobalService::Instance()->CurrentSongPlay(), run.Song(1));
}

TEST(EarlierPractice, BeginsWithoutAChartAfterAWhile) {
  EarlierRun run;
  // The practice asks this function whether the chart is parsed. With a constant false, time alone
  // can bring the intro.
  AskedByPractice().isChartParsed = [] { return false; };
  run.Open("TutorialJun2");
  const SceneObject& intro = *FindOfType<TutorialJun2>()->anim2->object().Find("Intro");
  // Nothing after 8.5 seconds, the intro after 10.5: the practice waits for the chart for a while,
  // but not for ever.
  run.app.run(8.5);
  EXPECT_FALSE(intro.IsActive());
  run.app.run(2);
  EXPECT_TRUE(intro.IsActive());
}

TEST(EarlierMenu, IsGreetedWordByWord) {
  EarlierRun run;
  run.Open("TutorialScreenShot");
  TutorialScreenShot& welcome = *FindOfType<TutorialScreenShot>();
  // One sign for each part, in the order logo, hello, second label, buttons: 1 is fully visible, 0
  // invisible, and a dot is still fading.
  const auto shown = [&] {
    std::string parts;
    for (const auto& part : {welcome.logoFadeInTween, welcome.lblHello, welcome.lblcotans, welcome.groupBtn})
      parts += part->alpha == 1 ? '1' : part->alpha == 0 ? '0' : '.';
    return parts;
  };
  // The seconds add up, so the parts are looked at after 0.35, 1.85, 3.85 and 5.85 seconds. Each
  // part begins to fade in after the one before it.
  for (const auto& [seconds, parts] : std::initializer_list<std::pair<double, const char*>>{
           {0.35, "1.00"}, {1.5, "11.0"}, {2, "111."}, {2, "1111"}}) {
    run.app.run(seconds);
    EXPECT_EQ(shown(), parts);
  }
  EXPECT_TRUE(FindOfType<MainMenu>());
  bool isOver = false;
  welcome.onShowMeStartGame = [&] { isOver = true; };
  // Another mode is set on purpose, so that the return to NORMAL after the tap can be seen.
  GlobalService::Instance()->playmode = GAME_PLAY_MODE::ONLINE;
  ASSERT_TRUE(run.app.tap("Cancel"));
  EXPECT_TRUE(isOver);
  EXPECT_FALSE(welcome.object().IsActive());
  EXPECT_EQ(preferences().GetInt("tutorial2"), 1);
  EXPECT_EQ(GlobalService::Instance()->playmode, GAME_PLAY_MODE::NORMAL);
}

TEST(EarlierMenu, TapsOnceItIsThere) {
  // The process number keeps test runs at the same time out of each other's folder.
  const std::string folder = testing::TempDir() + "guide-" + std::to_string(getpid());
  WriteFile(
      folder + "/guide.animator",
      R"(<Animator begin="Still"><State name="Still"/><State name="Tap"/><Way when="play" to="Tap"/></Animator>)");
  TestApp app({.contentFolder = folder});
  SceneObject& root = SceneObject::Make("Guide");
  // The root rests while its components are added and get their fields, as they start to work when
  // it becomes active.
  root.SetActive(false);
  SceneObject &first = SceneObject::Make("First", &root), &second = SceneObject::Make("Second", &root);
  auto& choice = root.Add<ABtutorialController>();
  choice.ab0 = first;
  choice.ab1 = second;
  // The second starts hidden and the first visible. Both must have changed after activation, so
  // the choice is made by the controller and not left over from the setup.
  second.SetActive(false);
  auto& guide = root.Add<OnboadingAnimation>();
  guide.alphaTween = root.Add<CanvasGroup>();
  guide.alphaTween->alpha = 0;
  guide.anm = root.Add<Animator>();
  guide.anm->states = LoadResource<AnimatorStates>("guide");
  root.SetActive(true);
  EXPECT_FALSE(first.IsActive());
  EXPECT_TRUE(second.IsActive());
  guide.PlayAnimation();
  // The group starts at alpha 0 and has to appear first. The animator is still at rest after 0.2
  // seconds and taps by 0.3.
  app.run(0.2);
  EXPECT_EQ(guide.anm->State(), "Still");
  app.run(0.1);
  EXPECT_EQ(guide.anm->State(), "Tap");
  DeleteFolder(folder);
}

TEST(EarlierSongList, HasAHandThatGoesWithIt) {
  EarlierRun run;
  SceneObject& resting = SceneObject::Make("List");
  // The list stays inactive, so it doesn't run by itself; it just carries the place and the step
  // that the pointer reads.
  resting.SetActive(false);
  auto& list = resting.Add<Orvane::Cantrels::SongListView>();
  SceneObject& canvas = SceneObject::Make("Songs");
  canvas.Add<Canvas>();
  SceneObject& song = SceneObject::Make("Song", &canvas);
  song.Add<UiRect>().position = {100, 200};
  list.posPoint = song;
  list.currentStep = 1;
  // Opening a screen replaces the scene, and the list and its song have to outlive that.
  KeepAcrossScenes(list.object());
  KeepAcrossScenes(canvas);
  run.Open("ForceTutorialUI", Ref(&list));
  const ForceTutorialUI& pointer = *FindOfType<ForceTutorialUI>();
  EXPECT_NEAR(pointer.pontForceClick->LocalPosition().x, 100, 0.1);
  EXPECT_NEAR(pointer.pontForceClick->LocalPosition().y, 200, 0.1);
  EXPECT_EQ(pointer.lblMessage->text->Text(), Localization::Get("315"));
  list.setPosPointTutorial({-50, -100}, 2);
  // Of two places set in a row the later one counts, and step 3 brings another text than step 1
  // did.
  list.setPosPointTutorial({-60, -100}, 3);
  EXPECT_EQ(pointer.pontForceClick->LocalPosition().x, -60);
  EXPECT_EQ(pointer.lblMessage->text->Text(), Localization::Get("316"));
  // When the song it points at is gone, the hand hides itself instead of pointing at an empty
  // place.
  Destroy(song);
  run.app.step(2);
  EXPECT_FALSE(pointer.main->IsActive());
}
