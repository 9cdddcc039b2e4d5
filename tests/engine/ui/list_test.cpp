/*
 * Drives a RecyclingList of rows of unequal height by wheel, by finger and by new contents, and
 * checks where the rows stand and how far the view has scrolled. The fixture builds the camera,
 * the canvas, the list and its patterns; a test then hands the list a callback that takes an
 * object for an index, and steps the app to let input work. Top measures in canvas units, while
 * fingers and the wheel get screen points through the camera. Where rows change places, idOf tells
 * which is which.
 */
#include "engine/ui/recycling_list.h"

#include <numeric>

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"

using namespace engine;

namespace {

constexpr int kRows = 10'000;
const std::string kKinds[] = {"small", "middle", "large"};

class ListTest : public testing::Test {
 protected:
  ListTest() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas = &SceneObject::Make("Canvas");
    canvas->Add<Canvas>();
    list = &MakeList(*canvas, true, 600);
    for (int i = 0; i < 3; ++i) {
      // The kinds are 40, 100 and 160 units high, so three neighbours take 300 and six fill the
      // window of 600.
      SceneObject& pattern = Add(kKinds[i], *canvas, {400, 40 + 60.0f * float(i)});
      pattern.SetActive(false);
      list->patterns.emplace_back(pattern);
    }
  }

  static SceneObject& Add(std::string_view name, SceneObject& parent, Vec2 size) {
    SceneObject& object = SceneObject::Make(name, &parent);
    object.Add<UiRect>().sizeDelta = size;
    return object;
  }

  static RecyclingList& MakeList(SceneObject& parent, bool vertical, float length) {
    SceneObject& window = Add("List", parent, vertical ? Vec2{400, length} : Vec2{length, 100});
    SceneObject& content = Add("Content", window, {400, 100});
    content.Get<UiRect>()->SetAnchor(vertical ? "stretch-top" : "stretch-left");
    // The patterns have no Image unless a test adds one, so this is what the finger and the wheel
    // find.
    window.Add<Image>().takesTouches = true;
    ScrollView& view = window.Add<ScrollView>();
    view.content = content;
    view.vertical = vertical;
    view.horizontal = !vertical;
    return window.Add<RecyclingList>();
  }

  void ShowRows(bool keep = false) {
    list->Show(
        kRows,
        [this](int index) {
          ++asked;
          return &list->Take(kKinds[index % 3]);
        },
        keep);
  }

  // Where a row's upper edge is, from the upper edge of the window.
  float Top(int index) {
    const SceneObject* row = list->ShownItem(index);
    // A place this far off fails a comparison with a real one, so a row that isn't shown can't
    // pass for a right one.
    if (!row) return -1e9f;
    const Vec3 corner = RectOf(*row).WorldCorners()[1], window = RectOf(list->object()).WorldCorners()[1];
    // World y points up, so a row below the window's edge gives a positive result; the canvas
    // scale turns it into units.
    return (window.y - corner.y) / canvas->Scale().y;
  }

  TestApp app;
  SceneObject* canvas;
  RecyclingList* list;
  int asked = 0;
};

}  // namespace

TEST_F(ListTest, ScrollsToTheEndWithNoMoreObjectsThanFit) {
  ShowRows();
  ScrollView& view = list->View();
  while (view.Offset().y < view.Range().y) {
    // Steps of 500 are shorter than the window, so no row is jumped over. The last step ends
    // exactly on the range, which ends the loop.
    view.SetOffset({0, std::min(view.Offset().y + 500, view.Range().y)});
    app.step();
  }
  EXPECT_NE(list->ShownItem(kRows - 1), nullptr);
  // Row 9999 is a small one, as 9999 % 3 is 0, so its upper edge is 40 above the window's lower
  // one.
  EXPECT_NEAR(Top(kRows - 1), 600 - 40, 0.5f);
  // Six rows of 40 to 160 fill 600 units; each kind keeps its own objects.
  EXPECT_LE(view.content->children().size(), 3u * 4u);
}

TEST_F(ListTest, APlaceSurvivesARebuildAndARowThatGrows) {
  ShowRows();
  list->MoveTo(5000, 40);
  app.step();
  EXPECT_NEAR(Top(5000), 40, 0.01f);
  ShowRows(true);
  app.step();
  EXPECT_NEAR(Top(5000), 40, 0.01f);

  const float below = Top(5001);
  RectOf(*list->ShownItem(5000)).SetHeight(300);
  app.step();
  // Row 5000 is a large one, as 5000 % 3 is 2. It grows from 160 to 300, so the next row goes down
  // by 140.
  EXPECT_NEAR(Top(5001), below + 300 - RectOf(*list->patterns[5000 % 3]).Height(), 0.01f);
}

TEST_F(ListTest, TheWheelMovesWhatLiesUnderItAndPressesNothing) {
  for (const Ref<SceneObject>& pattern : list->patterns) {
    pattern->Add<Image>().takesTouches = true;
    pattern->Add<Button>();
  }
  ShowRows();
  app.step();
  const Vec2 middle = Camera::Main()->ToScreen(list->object().Position()).XY();
  int clicks = 0;
  for (const auto& row : list->View().content->children()) row->Get<Button>()->clicked.Add([&] { ++clicks; });
  WheelTurned(middle, -2);
  app.run(1);
  const float down = list->View().Offset().y;
  EXPECT_GT(down, 150);
  WheelTurned(middle, 1);
  app.run(1);
  // Two steps down and one up leave one, so half the way.
  EXPECT_NEAR(list->View().Offset().y, down / 2, down / 10);
  EXPECT_EQ(clicks, 0);

  WheelTurned(middle, 50);  // beyond the end it comes back
  app.run(2);
  EXPECT_NEAR(list->View().Offset().y, 0, 1);
}

TEST_F(ListTest, TheWheelLeavesItToAFingerAndToWhatComesOverIt) {
  ShowRows();
  app.step();
  const Vec2 middle = Camera::Main()->ToScreen(list->object().Position()).XY();
  WheelTurned(middle, -2);
  app.step(2);
  FingerDown(1, middle);
  app.step(2);
  const float before = list->View().Offset().y;
  // The short first move starts the drag, and the 100 pixels of the second do the pulling.
  for (const float way : {20.0f, 120.0f}) FingerMove(1, middle + Vec2(0, way));
  app.step(2);
  EXPECT_GT(list->View().Offset().y, before + 50);
  FingerUp(1);
  app.run(3);

  WheelTurned(middle, -1);
  app.step(2);
  // The popup is larger than the window and covers it. Two steps of the wheel make more than 150
  // units, so twenty would go far beyond 300; the single step before may still glide out.
  Add("Popup", *canvas, {500, 700}).Add<Image>().takesTouches = true;
  WheelTurned(middle, -20);
  const float covered = list->View().Offset().y;
  app.run(2);
  EXPECT_LT(list->View().Offset().y, covered + 300);
}

TEST_F(ListTest, AListInsideAnotherTakesOnlySidewaysDrags) {
  RecyclingList& inner = MakeList(*list->View().content, false, 300);
  RectOf(inner.object()).SetAnchor("top");
  RectOf(inner.object()).SetPivot({0.5f, 0.5f});
  inner.patterns = list->patterns;
  inner.Show(50, [&](int) { return &inner.Take("small"); });
  ShowRows();
  app.step();
  const Vec2 start = Camera::Main()->ToScreen(inner.object().Position()).XY();
  // Moves the finger in ten steps, a frame each, and answers whether the inner and the outer list
  // moved. Both are put back and stopped afterwards, or the glide of one drag would count in the
  // next.
  const auto drag = [&](Vec2 way) {
    FingerDown(1, start);
    app.step();
    for (int i = 1; i <= 10; ++i) {
      FingerMove(1, start + way * (float(i) / 10));
      app.step();
    }
    const std::pair moved(inner.View().Offset().x > 1, list->View().Offset().y > 1);
    FingerUp(1);
    app.step();
    inner.View().SetOffset({});
    list->View().SetOffset({});
    inner.View().Stop();
    list->View().Stop();
    return moved;
  };
  EXPECT_EQ(drag({-60, 5}), std::pair(true, false));
  EXPECT_EQ(drag({-5, 60}), std::pair(false, true));

  // A finger on it holds the outer one, which glides on.
  FingerDown(1, start);
  // Ten frames of 3 pixels leave the outer list with some speed, so that there is a glide for the
  // next touch to stop.
  for (int i = 1; i <= 10; ++i, app.step()) FingerMove(1, start + Vec2(0, 3.0f * float(i)));
  FingerUp(1);
  app.step();
  const float released = list->View().Offset().y;
  app.step();
  EXPECT_GT(list->View().Offset().y, released);
  FingerDown(1, start);
  app.step();
  const float held = list->View().Offset().y;
  app.run(0.2);
  EXPECT_EQ(list->View().Offset().y, held);
  FingerUp(1);
  app.step();
  list->View().SetOffset({});

  // The inner list may now scroll upwards too, but its one row of 40 units fits into the window of
  // 100, so the drag has to pass to the outer list.
  inner.View().vertical = true;
  inner.View().elasticity = 0;
  inner.Show(1, [&](int) { return &inner.Take("small"); });
  app.step();
  EXPECT_EQ(drag({-5, 60}), std::pair(false, true)) << "all of it is seen: there is nothing to drag in it";
}

TEST_F(ListTest, APressStaysWithItsRow) {
  using Rows = std::vector<int>;
  for (const Ref<SceneObject>& pattern : list->patterns) {
    pattern->Add<Image>().takesTouches = true;
    // A pressed row must keep its size here, since Top reads its corners.
    pattern->Add<Button>().pressedScale = 1;
  }
  const Rows many = [] {
    Rows numbers(100);
    std::iota(numbers.begin(), numbers.end(), 100);
    return numbers;
  }();
  // The change happens while the finger is down. isSameList goes on to Show, and isClicked tells
  // whether lifting the finger still counts as a click on the row.
  struct Case {
    const char* what;
    std::function<void(Rows&)> change;
    bool isSameList, isClicked;
    int first = 50;  // in the window
  };
  static constexpr int kPressed = 152;
  for (const Case& one : {
           Case{"nothing changes", [](Rows&) {}, true, true},
           {"others come above",
            [](Rows& rows) {
              rows.insert(rows.begin(), {1, 2, 3, 4});
            },
            true, true},
           {"others come at the start", [](Rows& rows) { rows.insert(rows.begin(), 1); }, true, true, 52},
           {"others go above", [](Rows& rows) { rows.erase(rows.begin(), rows.begin() + 7); }, true, true},
           {"what stands first in the window goes", [](Rows& rows) { std::erase(rows, 150); }, true, true},
           {"it goes", [](Rows& rows) { std::erase(rows, kPressed); }, true, false},
           {"another list comes", [](Rows&) {}, false, false},
       }) {
    SCOPED_TRACE(one.what);
    Rows rows = many;
    // Here the list begins with 152 and stands at its start. In the other cases 150 comes first in
    // the window, and 152 lies below it and 151, at 40 + 100 = 140.
    if (one.first == 52) rows.erase(rows.begin(), rows.begin() + 52);
    int clicked = 0;
    // The id is the row's number and not its index: with seven rows gone above, 152 moves from
    // index 52 to 45 and is still the same row.
    list->idOf = [&](int index) { return size_t(rows[size_t(index)]); };
    const auto show = [&](bool isSameList) {
      const auto row = [&](int index) {
        const int number = rows[size_t(index)];
        SceneObject& made = list->Take(kKinds[number % 3]);
        // Objects are used again for other rows, so the listener with the old number has to go
        // first.
        made.Get<Button>()->clicked.RemoveAll();
        made.Get<Button>()->clicked.Add([&clicked, number] { clicked = number; });
        return &made;
      };
      list->Show(int(rows.size()), row, isSameList);
    };
    const auto find = [&] { return int(std::ranges::find(rows, kPressed) - rows.begin()); };
    show(false);
    if (one.first != 52) list->MoveTo(one.first);
    app.step();
    const float top = Top(find());
    const SceneObject* const object = list->ShownItem(find());
    const auto corners = RectOf(*object).WorldCorners();
    FingerDown(1, Camera::Main()->ToScreen((corners[0] + corners[2]) * 0.5f).XY());
    app.step();
    one.change(rows);
    show(one.isSameList);
    app.step();
    // When the row is gone, find gives an index past the end, and in another list nothing has to
    // stay, so object and place are compared only where a click is due.
    if (one.isClicked) {
      EXPECT_EQ(list->ShownItem(find()), object);
      EXPECT_NEAR(Top(find()), top, 0.01f);
    }
    FingerUp(1);
    app.step();
    EXPECT_EQ(clicked, one.isClicked ? kPressed : 0);
  }
}

TEST_F(ListTest, WhoStandsAtTheStartSeesWhatIsNewThere) {
  std::vector<int> rows{5, 6, 7, 8, 9, 10, 11, 12, 13, 14};
  list->idOf = [&](int index) { return size_t(rows[size_t(index)]); };
  const auto show = [&] {
    list->Show(
        int(rows.size()), [&](int index) { return &list->Take(kKinds[rows[size_t(index)] % 3]); }, true);
  };
  show();
  rows.insert(rows.begin(), 4);
  show();
  // At the very start the new row is seen and 5 moves down; further along, or under a finger, the
  // rows in sight would stay where they are.
  EXPECT_NEAR(Top(0), 0, 0.01f);
}

TEST_F(ListTest, ARowOfAnotherKindLeavesNothingBehind) {
  std::string kind = "small";
  // The callback reads kind by reference, so RefreshShown gets an object of the other kind for the
  // same index.
  list->Show(1, [&](int) { return &list->Take(kind); });
  for (const char* const next : {"middle", "small"}) {
    kind = next;
    list->RefreshShown();
  }
  const auto& rows = list->View().content->children();
  // Objects of the former kind may stay among the children for later use, but only if they are
  // inactive.
  EXPECT_EQ(std::ranges::count_if(rows, [](const auto& row) { return row->IsActive(); }), 1);
}

TEST_F(ListTest, FollowsOneFinger) {
  ShowRows();
  list->MoveTo(50);
  app.step();
  const Vec2 middle = Camera::Main()->ToScreen(list->object().Position()).XY();
  const float before = list->View().Offset().y;
  // The second finger moves as far as the first while that one is still down, and must add
  // nothing. The last move takes finger 1 from 120 to 121.
  for (const int finger : {1, 2}) {
    FingerDown(finger, middle + Vec2(0, 100.0f * float(finger)));
    app.step();
    FingerMove(finger, middle + Vec2(0, 100.0f * float(finger) + 20));
    app.step();
  }
  FingerMove(1, middle + Vec2(0, 121));
  app.step();
  EXPECT_NEAR(list->View().Offset().y, before, 3) << "a finger begins a drag where it is by then";
}

// Rows of 40, 100 and 160 units come above, where 100 were expected of each.
TEST_F(ListTest, WhatTheFingerDragsStaysUnderIt) {
  for (const Ref<SceneObject>& pattern : list->patterns) pattern->Add<Image>().takesTouches = true;
  std::vector<int> rows(200);
  std::iota(rows.begin(), rows.end(), 100);
  list->idOf = [&](int index) { return size_t(rows[size_t(index)]); };
  const auto show = [&](bool isSameList) {
    const auto row = [&](int index) { return &list->Take(kKinds[rows[size_t(index)] % 3]); };
    list->Show(int(rows.size()), row, isSameList);
  };
  const auto topOf = [&](int number) { return Top(int(std::ranges::find(rows, number) - rows.begin())); };
  const Vec2 middle = Camera::Main()->ToScreen(list->object().Position()).XY();
  for (const float pace : {-6.0f, 6.0f, -45.0f}) {
    SCOPED_TRACE(pace);
    show(false);
    list->MoveTo(100);
    app.step();
    FingerDown(1, middle);
    app.step();
    // This move starts the drag, so the loop below goes on from here and counts i + 2.
    FingerMove(1, middle + Vec2(0, pace * 2));
    app.step();
    const int held = [&] {
      for (const int number : rows) {
        const SceneObject* const row = list->ShownItem(int(std::ranges::find(rows, number) - rows.begin()));
        if (row && IsPressed(*row)) return number;
      }
      return 0;
    }();
    ASSERT_GT(held, 0);
    // Canvas units for each screen pixel, on a screen 1280 pixels high: the finger moves in
    // pixels, but Top answers in units.
    const float start = topOf(held), unit = RectOf(*canvas).Height() / 1280;
    float furthest = 0;
    for (int i = 1; i * std::abs(pace) < 250; ++i) {
      // One row of each kind comes in whatever i is, since 1000, 2000 and 3000 leave 1, 2 and 0
      // when divided by 3.
      if (i % 4 == 2) rows.insert(rows.begin(), {1000 + i, 2000 + i, 3000 + i});
      if (i % 4 == 0) rows.erase(std::ranges::find(rows, held) - 2);
      if (i % 2 == 0) show(true);
      FingerMove(1, middle + Vec2(0, pace * float(i + 2)));
      app.step();
      // A finger going up makes Top smaller. At a pace of 6 and i = 10 the row should be 60 pixels
      // higher than at the start, and the sum is 0.
      furthest = std::max(furthest, std::abs(topOf(held) - start + pace * float(i) * unit));
    }
    EXPECT_LT(furthest, 1);
    FingerUp(1);
    app.step();
  }
}

// As below a header that comes and goes.
TEST_F(ListTest, AWindowThatShrinksTakesNothingFromTheFingerAndGivesNoSpeed) {
  list->allEqual = true;
  ShowRows();
  list->MoveTo(50);
  UiRect& window = RectOf(list->object());
  // With the pivot on the lower edge, a change of height moves the upper one, from which the
  // content hangs.
  window.SetPivot({0.5f, 0});
  app.step();
  const ScrollView& view = list->View();
  const Vec2 middle = Camera::Main()->ToScreen(list->object().ToWorld({0, 300})).XY();
  const auto shrink = [&](float step) {
    window.SetHeight(window.Height() + step);
    app.step();
  };
  const auto seen = [&] { return view.content->Position().y; };

  const float start = view.Offset().y;
  WheelTurned(middle, 1);
  for (int i = 0; i < 20; ++i) shrink(-10);
  float lowest = view.Offset().y;
  EXPECT_LT(lowest, start - 80);
  // The wheel was turned towards the start, so the offset may fall or rest but never rise, even
  // once the window has stopped shrinking.
  for (int i = 0; i < 60; ++i) {
    app.step();
    EXPECT_LE(view.Offset().y, lowest);
    lowest = view.Offset().y;
  }

  FingerDown(1, middle);
  app.step();
  FingerMove(1, middle + Vec2(0, 12));
  app.step();
  // The content's place in the world is compared and not the offset, which has to change as the
  // upper edge moves away from content that is held still.
  const float held = seen();
  for (int i = 0; i < 20; ++i) shrink(10);
  EXPECT_NEAR(seen(), held, 0.001f);
  FingerUp(1);
  app.run(0.5);
  EXPECT_NEAR(seen(), held, 0.3f) << "it was held still";

  // Where the content ends it goes along.
  list->MoveTo(0);
  FingerDown(1, middle);
  app.step();
  FingerMove(1, middle + Vec2(0, 12));
  app.step();
  // The edge rises by 200 units, but the content had moved only some 12 pixels; holding it in
  // place would need an offset below 0.
  for (int i = 0; i < 20; ++i) shrink(10);
  EXPECT_GE(view.Offset().y, 0);
}

// As when the next page of songs comes while somebody pulls at the end.
TEST_F(ListTest, AListThatGrowsUnderAPulledEndDoesntJump) {
  const auto show = [&](int count) {
    list->Show(
        count, [&](int) { return &list->Take("middle"); }, true);
  };
  show(20);
  list->MoveTo(19);
  app.step();
  const Vec2 middle = Camera::Main()->ToScreen(list->object().Position()).XY();
  FingerDown(1, middle);
  app.step();
  for (const float way : {20.0f, 220.0f}) FingerMove(1, middle + Vec2(0, way));
  app.step();
  // Twenty rows of 100 units in a window of 600 end at an offset of 1400, and the pull goes beyond
  // that. With forty rows the same offset lies well inside the range, and one more pixel of the
  // finger must not move it far.
  ASSERT_GT(list->View().Offset().y, list->View().Range().y + 30);
  show(40);
  app.step();
  const float before = list->View().Offset().y;
  FingerMove(1, middle + Vec2(0, 221));
  app.step();
  EXPECT_NEAR(list->View().Offset().y, before, 3);
}

TEST_F(ListTest, WhoIsBroughtToTheStartStaysThere) {
  std::vector<int> rows(20);
  std::iota(rows.begin(), rows.end(), 100);
  list->idOf = [&](int index) { return size_t(rows[size_t(index)]); };
  const auto show = [&] {
    list->Show(
        int(rows.size()), [&](int index) { return &list->Take(kKinds[rows[size_t(index)] % 3]); }, true);
    app.step();
  };
  show();
  for (const int kind : {0, 2}) {  // smaller and larger than expected
    // Away from the start, the new rows come in above the window and out of sight.
    list->View().SetOffset({0, 100});
    app.step();
    // Both numbers are of one kind, so the pair is 80 or 320 units high where 200 were expected.
    // Correcting that must not push the view off the start.
    rows.insert(rows.begin(), {kind, kind + 3});
    show();
    list->View().SetPosition({0, 1});
    app.step();
    EXPECT_NEAR(list->View().Offset().y, 0, 0.01f) << kind;
  }
}
