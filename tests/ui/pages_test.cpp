/*
 * Moves a finger over a row of pages, frame by frame, and checks where the pages come to rest. The
 * fixture builds the canvas and a view with three pages; its helpers set a starting page and play
 * a swipe. Time passes only when a test steps or runs the app, so the checks follow enough of it
 * for a turn to settle. Other tests put a list inside the pages, or try a light under tabs and
 * states that follow the language and the search.
 */
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "ui/effects/scale_anim_bar.h"
#include "ui/lists/snap_scroll_view.h"
#include "ui/text/localized.h"
#include "ui/text/search_field.h"

namespace {

// Members are built in the order of their declaration and before the constructor's body: the app
// comes first, and told must exist before the view, whose callback writes to it.
class Pages : public testing::Test {
 protected:
  Pages() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas.Add<Canvas>();
  }
  // A swipe in even steps over some frames.
  void Swipe(Vec2 way, int frames = 1, Vec2 from = {360, 640}) {
    // The press gets a frame of its own, so that the first move is seen as a move. Ten frames of
    // {-300, 0} are steps of 30.
    FingerDown(1, from);
    app.step();
    for (int i = 1; i <= frames; ++i) {
      FingerMove(1, from + way * (float(i) / float(frames)));
      app.step();
    }
    FingerUp(1);
    app.run(0.5);
  }
  // Clears told after the page is set, so that a notice of this jump isn't mistaken for one of the
  // swipe.
  void Start(int page) {
    view.SetPage(page, 0);
    told.clear();
  }

  TestApp app;
  SceneObject& canvas = SceneObject::Make("Canvas");
  std::vector<int> told;
  SnapScrollView& view = canvas.Add<SnapScrollView>([this](SnapScrollView& own) {
    for (const char* name : {"Songs", "Albums", "Battles", "Shop"}) {
      VisualState& page = SceneObject::Make(name, &canvas).Add<VisualState>();
      page.stateNames = {"Left", "Middle", "Right"};
      own.AddChild(&page);
    }
    own.snap = true;
    own.OnPageChanged.Add([this](int page) { told.push_back(page); });
    // "Nobody" has no child and "Shop" isn't listed, so three pages are left: Songs 0, Albums 1,
    // Battles 2.
    own.Init({"Songs", "Nobody", "Albums", "Battles"});
  });
};

}  // namespace

TEST_F(Pages, ASwipeTurnsThem) {
  app.run(0.2);
  EXPECT_EQ(told, std::vector{0});
  EXPECT_EQ(view.PageCount(), 3);
  EXPECT_EQ(view.GetCurrentPageName(), "Songs");
  const struct {
    Vec2 way;
    // All begin on page 1. Five to the left are enough to go on, but going back takes more than 20
    // to the right; a swipe that is mostly upright turns nothing.
    int page;
  } cases[] = {{{-5, 0}, 2}, {{30, 0}, 0}, {{10, 0}, 1}, {{20, 0}, 1}, {{1, -40}, 1}};
  for (const auto& c : cases) {
    Start(1);
    Swipe(c.way);
    EXPECT_EQ(view.progress(), float(c.page)) << c.way.x;
    // Albums is page 1, and its state is its place seen from the current page, plus 1: 0 (Left)
    // when page 2 shows, 2 (Right) when page 0 does.
    EXPECT_EQ(view.children[1]->state2, float(1 - c.page) + 1);
  }
  Start(1);
  view.allowNext = false;
  Swipe({-300, 0}, 10);
  EXPECT_EQ(view.progress(), 1);
}

TEST_F(Pages, TheyStayWithTheFingerAtAnyFrameRate) {
  app.run(0.2);
  for (const double frame : {1 / 30.0, 1 / 60.0, 1 / 240.0}) {
    Start(0);
    FingerDown(1, {600, 640});
    app.step();
    for (int i = 1; i <= 20; ++i) {
      FingerMove(1, {600 - 18 * float(i), 640});
      // Only the difference to a frame of 1/60 is given: none at 60 frames a second, a negative
      // one at 240.
      app.hitch(frame - 1 / 60.0);
      app.step();
    }
    // Twenty moves of 18 make 360, which is half a page at each of the frame rates.
    EXPECT_NEAR(view.progress(), 0.5f, 1e-4f);
    FingerUp(1);
    app.run(0.5);
  }
}

TEST_F(Pages, AListInsideScrollsUpwardsOnly) {
  SceneObject &window = SceneObject::Make("List", &canvas), &content = SceneObject::Make("Content", &window);
  window.Add<UiRect>().sizeDelta = {500, 500};
  content.Add<UiRect>().sizeDelta = {500, 2000};
  window.Add<Image>().takesTouches = true;
  ScrollView& list = window.Add<ScrollView>();
  list.content = content;
  list.SetOffset({});
  view.scrollableContent = list;
  app.run(0.2);
  Start(1);
  Swipe({2, 200}, 10);
  EXPECT_EQ(view.progress(), 1);
  EXPECT_GT(list.Offset().y, 50);
  const float before = list.Offset().y;
  // Lets the list glide to its end, so that the next swipe meets it at rest.
  app.run(2);
  list.Stop();
  Swipe({-300, 2}, 10);
  EXPECT_EQ(view.progress(), 2);
  EXPECT_TRUE(list.IsEnabled());
  EXPECT_GE(list.Offset().y, before);
}

// A finger that slips on the arrow begins a swipe, which the turning page cuts short.
TEST_F(Pages, AListInsideScrollsOnAfterAPressThatSlipped) {
  ScrollView& list = SceneObject::Make("List", &canvas).Add<ScrollView>();
  view.scrollableContent = list;
  FingerDown(1, {360, 640});
  app.step();
  // Two to the side are enough for the view to take the finger and switch the list off.
  FingerMove(1, {362, 640});
  app.step();
  EXPECT_FALSE(list.IsEnabled());
  // The page turns while the finger is still down; the list must be switched on again all the
  // same.
  view.SetPage(1, 0.2f);
  FingerUp(1);
  app.run(1);
  EXPECT_EQ(view.CurrentPage(), 1);
  EXPECT_TRUE(list.IsEnabled());
}

TEST_F(Pages, AListThatIsHiddenUnderTheFingerComesBackToItsEnd) {
  SceneObject &window = SceneObject::Make("List", &canvas), &content = SceneObject::Make("Content", &window);
  window.Add<UiRect>().sizeDelta = {500, 500};
  content.Add<UiRect>().sizeDelta = {500, 1500};
  window.Add<Image>().takesTouches = true;
  ScrollView& list = window.Add<ScrollView>([&](ScrollView& own) { own.content = content; });
  list.SetOffset({});
  app.run(0.2);
  FingerDown(1, {360, 640});
  app.step();
  for (int i = 1; i <= 5; ++i) {
    // Down by 200 in all, which pulls the list beyond its start, to a negative offset.
    FingerMove(1, {360, 640 - 40 * float(i)});
    app.step();
  }
  ASSERT_LT(list.Offset().y, -20);
  // Hidden before the finger lifts, so the release comes while the list is inactive.
  window.SetActive(false);
  FingerUp(1);
  app.step();
  window.SetActive(true);
  app.run(2);
  EXPECT_EQ(list.Offset().y, 0);

  // Nor does it glide on when it is shown again.
  FingerDown(1, {360, 640});
  app.step();
  for (int i = 1; i <= 5; ++i) {
    FingerMove(1, {360, 640 + 40 * float(i)});
    app.step();
  }
  FingerUp(1);
  app.step();
  const float left = list.Offset().y;
  ASSERT_GT(left, 0);
  window.SetActive(false);
  app.step();
  window.SetActive(true);
  app.run(1);
  EXPECT_EQ(list.Offset().y, left);
}

TEST_F(Pages, TheyTurnByThemselvesToTheLast) {
  view.autoScroll = true;
  app.run(3.6);
  EXPECT_EQ(view.CurrentPage(), 1);
  app.run(3);
  EXPECT_EQ(view.CurrentPage(), 2);
  // Long enough for several more turns, so the last page neither wraps round nor runs over.
  app.run(10);
  EXPECT_EQ(view.CurrentPage(), 2);
  view.Init({});
  Swipe({-100, 0});
  EXPECT_EQ(view.GetCurrentPageName(), "");
}

TEST_F(Pages, TheLightGoesToTheTabThatWasTapped) {
  SceneObject& object = SceneObject::Make("Light", &canvas);
  UiRect& rect = object.Add<UiRect>();
  rect.sizeDelta = {100, 10};
  ScaleAnimBar& bar = object.Add<ScaleAnimBar>();
  bar.PlayAnim(300, 0);
  float longest = 0;
  for (int frame = 0; frame < 25; ++frame) {
    app.step();
    // The bar is back at 100 in the end, so its greatest width has to be caught on the way.
    longest = std::max(longest, rect.Width());
  }
  EXPECT_NEAR(longest, 300, 1);
  EXPECT_FLOAT_EQ(rect.Width(), 100);
  EXPECT_FLOAT_EQ(rect.position.x, 300);
  // Tapped in a hurry, it comes back as it was.
  bar.PlayAnim(0, 0);
  app.run(0.1);
  bar.PlayAnim(-200, 0);
  app.run(0.4);
  EXPECT_FLOAT_EQ(rect.Width(), 100);
  EXPECT_FLOAT_EQ(rect.position.x, -200);
}

TEST_F(Pages, StatesFollowTheLanguageAndTheSearch) {
  MessageBus::Instance()->Initialize();
  Localization::Load("KEY\tEnglish\tJapanese\tKorean\n");
  VisualState& state = SceneObject::Make("Flag").Add<VisualState>();
  state.stateNames = {"DEFAULT", "Japanese"};
  state.object().Add<UpdateStateForLanguage>([&](UpdateStateForLanguage& own) { own.state = state; });
  Localization::SetLanguage("Japanese");
  EXPECT_EQ(state.stateName(), "Japanese");
  // No state is named Korean, so the first one, DEFAULT, stands in.
  Localization::SetLanguage("Korean");
  EXPECT_EQ(state.stateName(), "DEFAULT");

  SceneObject &object = SceneObject::Make("Search", &canvas), &clear = SceneObject::Make("Clear", &object);
  SearchField& search = object.Add<SearchField>();
  search.inputField = object.Add<InputField>();
  search.buttonClear = clear.Add<Button>();
  // The state stands at 0 here, so the 1 read below is the search's doing.
  search.state = state;
  search.OnValueChanged("");
  EXPECT_FALSE(clear.IsActive());
  search.OnValueChanged("Für");
  EXPECT_TRUE(clear.IsActive());
  search.OnSelect();
  app.run(0.2);
  EXPECT_EQ(state.state2, 1);
  EXPECT_TRUE(search.inputField->IsFocused());
}
