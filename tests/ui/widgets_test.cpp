/*
 * Tries the small parts that screens are made of: panels that fade, layouts, a loader of parts,
 * the lock on touches, buttons, copies of objects and the filter for words. The fixture gives the
 * app a content folder of its own with a single prefab in it, and removes it at the end. Much of
 * what is checked depends on the frame, since loaded parts, notices and freed locks arrive only
 * after a step.
 */
#include "base/util/bad_word_filter_service.h"
#include "base/util/extended_game_object.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/files/files.h"
#include "ui/buttons.h"
#include "ui/input_lock.h"
#include "ui/panels.h"
#include "ui/prefab_loader.h"

namespace {

class Widgets : public testing::Test {
 protected:
  Widgets() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas.Add<Canvas>();
  }
  // The body runs before the members are destroyed, so the folder goes while the app still exists.
  ~Widgets() override { DeleteFolder(folder); }
  // Static, because it runs for the first member, before the rest of the fixture exists. The
  // process id keeps test processes that run side by side out of each other's folder. The prefab
  // is inactive, so that a test can see it being switched on.
  static std::string MakeContent() {
    const std::string made = testing::TempDir() + "brasswick-widgets-" + std::to_string(getpid());
    EXPECT_TRUE(WriteFile(made + "/templates/Prefabs/Social.xml", "<Object name='Social' active='false'/>"));
    return made;
  }
  static SceneObject& Make(SceneObject& parent, Vec2 size = {100, 100}) {
    SceneObject& object = SceneObject::Make("Piece", &parent);
    object.Add<UiRect>().sizeDelta = size;
    return object;
  }

  // Must stay above app, which is built with this path.
  const std::string folder = MakeContent();
  TestApp app{{.contentFolder = folder}};
  SceneObject& canvas = SceneObject::Make("Canvas");
};

}  // namespace

TEST_F(Widgets, APanelFadesAndMayThinkBetterOfIt) {
  SceneObject& object = Make(canvas);
  CanvasGroupController& panel = object.Add<CanvasGroupController>();
  panel.ToggleFadeOnOff(false, 0.3f, true);
  EXPECT_FALSE(panel.isON());
  app.run(0.15);
  // isON tells the aim and changes at once; isVisible stays true while the panel fades.
  EXPECT_TRUE(panel.isVisible());
  panel.ToggleFadeOnOff(true, 0.3f, true);
  // Long enough for the first fade to have ended as well: it must not switch the object off after
  // the change of mind.
  app.run(0.5);
  EXPECT_TRUE(object.IsActive());
  EXPECT_EQ(object.Get<CanvasGroup>()->alpha, 1);
  panel.ToggleFadeOnOff(false, 0.3f, true);
  app.run(0.35);
  EXPECT_FALSE(object.IsActive());
  panel.ToggleOnOff(true, true);
  EXPECT_TRUE(object.IsActive() && panel.isON() && panel.isVisible());
}

TEST_F(Widgets, PartsTakeTheSizesOfTheirPanels) {
  SceneObject& box = Make(canvas, {690, 500});
  GridLayout& grid = box.Add<GridLayout>();
  box.Add<ResizeItemWithGroup>();
  SceneObject& content = Make(canvas, {400, 0});
  LayoutElementWithPercent& half = Make(content).Add<LayoutElementWithPercent>();
  half.minWidth = 0.5f;
  // Half of the parent's width of 400.
  EXPECT_EQ(half.MinWidth(), 200);
  // Destroyed at once, or it would be stacked with the three pieces below.
  DestroyNow(half.object());

  std::vector<float> places;
  for (const float height : {100, 50, 100}) Make(content, {100, height});
  MyContent& stack = content.Add<MyContent>();
  stack.rectContent = RectOf(content);
  // With the pivot at the top, places count downwards from 0.
  RectOf(content).pivot.y = 1;
  stack.RefreshUI();
  for (const SceneObject* child : content.children()) places.push_back(child->LocalPosition().y);
  // These are the middles of pieces 100, 50 and 100 high with gaps of 10: 50, then 100 + 10 + 25 =
  // 135, then 160 + 10 + 50 = 220.
  EXPECT_EQ(places, (std::vector<float>{-50, -135, -220}));
  // The last piece ends at 270, and another 10 follow below it.
  EXPECT_EQ(RectOf(content).Height(), 280);

  app.step();
  EXPECT_EQ(grid.cell, Vec2(300, 300));
}

TEST_F(Widgets, APartIsLoadedOnceForAllWhoAsk) {
  SceneObject& holder = SceneObject::Make("Tab");
  PrefabLoader& loader = holder.Add<PrefabLoader>();
  loader.PrefabPathName = "SOCIAL_TAB_PREFAB";
  loader.Parent = holder;
  std::vector<SceneObject*> told;
  const auto tell = [&](SceneObject* part) { told.push_back(part); };
  loader.Load(tell);
  loader.Load(tell);
  // Even the first to ask is told only after a frame. Both calls made before then, and the one
  // after loading, get the same object, so the holder has one child.
  EXPECT_TRUE(told.empty());
  app.step(3);
  loader.Load(tell);
  ASSERT_TRUE(loader.isLoaded());
  EXPECT_EQ(told, std::vector(3, loader.Target()));
  EXPECT_TRUE(loader.Target()->IsActiveInHierarchy());
  EXPECT_EQ(holder.children().size(), 1u);

  told.clear();
  PrefabLoader& other = holder.Add<PrefabLoader>();
  other.PrefabPathName = "NO_PREFAB";
  other.Load(tell);
  app.step(3);
  // An unknown name is logged and nobody is told, whereas a known name without its file answers
  // with nullptr.
  EXPECT_TRUE(told.empty());
  EXPECT_EQ(app.logged("Cannot find field: NO_PREFAB"), 1);
  other.PrefabPathName = "GENRE_PREFAB";  // names a file that isn't there
  other.Load(tell);
  app.step(3);
  EXPECT_EQ(told, std::vector<SceneObject*>{nullptr});
}

TEST_F(Widgets, TouchesWaitForEveryLocker) {
  SceneObject &one = SceneObject::Make("One"), &two = SceneObject::Make("Two");
  EventSystemController& lock = *EventSystemController::Instance();
  lock.AddEventSystemLocker(one);
  lock.AddEventSystemLocker(two);
  lock.RemoveEventSystemLocker(one);
  // Taking the same locker away twice must not lift the lock that the other still holds.
  lock.RemoveEventSystemLocker(one);
  EXPECT_FALSE(IsInputEnabled());
  // A locker that is destroyed without being taken away stops counting by the next frame.
  DestroyNow(two);
  app.step();
  EXPECT_TRUE(IsInputEnabled());
}

TEST_F(Widgets, AButtonSinksAndComesBackToItsSize) {
  SceneObject& object = Make(canvas);
  object.Add<Image>().takesTouches = true;
  object.SetLocalScale(2);
  SpriteButton& button = object.Add<SpriteButton>();
  int clicks = 0;
  button.OnButtonClicked.Add([&] { ++clicks; });
  VisualButtonAlbum& once = object.Add<VisualButtonAlbum>();
  // touchCallback isn't set yet, so this tap counts for the clicks but not for the answers.
  app.tap(object);
  int answers = 0;
  once.touchCallback = [&] { ++answers; };
  // Three quick taps are three clicks but a single answer.
  for (int i = 0; i < 3; ++i) app.tap(object, 0.1);
  EXPECT_LT(object.LocalScale().x, 2);
  app.run(0.3);
  // The size at rest must not be read anew from a button that is still sunk, or quick taps would
  // shrink it for good.
  EXPECT_EQ(object.LocalScale(), Vec2(2, 2));
  EXPECT_EQ(clicks, 4);
  EXPECT_EQ(answers, 1);
}

TEST_F(Widgets, NewObjectsAreToldOfWhenTheFrameIsOver) {
  using dovik::ExtendedGameObject;
  SceneObject &original = SceneObject::Make("Original"), &parent = SceneObject::Make("Parent");
  original.SetLocalPosition({1, 2});
  parent.SetLocalPosition({5, 5});
  int told = 0;
  ExtendedGameObject::OnObjectInstantiated().Add([&] { ++told; });
  // The place is kept relative to the parent: (1, 2) + (5, 5). With true, as below, the place in
  // the world is kept instead.
  EXPECT_EQ(ExtendedGameObject::Instantiate(original, &parent).Position(), Vec3(6, 7));
  app.step();
  EXPECT_EQ(told, 0);
  ExtendedGameObject::Behaviour() = canvas.Get<Canvas>();
  EXPECT_EQ(ExtendedGameObject::Instantiate(original, &parent, true).Position(), Vec3(1, 2));
  EXPECT_EQ(told, 0);
  app.step();
  // Only the second copy is told of: the first was made before Behaviour was set.
  EXPECT_EQ(told, 1);
}

TEST_F(Widgets, ListedWordsAreFoundLetterByLetter) {
  using Filter = BadWordFilterService;
  EXPECT_FALSE(Filter::IsContainsBadWords("so bad"));
  Filter::GetBadWords() = {"", "bad"};
  EXPECT_TRUE(Filter::IsContainsBadWords("so bad"));
  // Capitals count as other letters, so "Bad" isn't "bad".
  EXPECT_FALSE(Filter::IsContainsBadWords("Badminton"));
  EXPECT_EQ(Filter::CensorBadWords("bad bad", Filter::GetBadWords()), "*** ***");
  // The words are taken in the order of the list: once "ab" is starred, "abc" is no longer there
  // to be found.
  EXPECT_EQ(Filter::CensorBadWords("abc", {"ab", "abc"}), "**c");
}
