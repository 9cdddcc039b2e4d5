/*
 * Scrolls lists in a window of 500 by 900 and checks which cells exist, where they stand and
 * whether their objects are used again. The fixture builds window, content, cell and scroll view,
 * and ScrollTo moves the content and runs a frame so that the list can follow. The last two tests
 * watch an arrow and a moving shine on the test's clock.
 */
#include "allocations.h"
#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "ui/lists/loop_list_grid_layout.h"
#include "ui/lists/scroll_decorations.h"
#include "ui/lists/simple_loop_list_view.h"

namespace {

using SItem = SimpleLoopListView::SItem;

class Lists : public testing::Test {
 protected:
  Lists() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas.Add<Canvas>();
    RectOf(window).sizeDelta = {500, 900};
    RectOf(content).SetAnchor("stretch-top");
    view.content = content;
  }
  static SceneObject& Make(std::string_view name, SceneObject& parent, Vec2 size = {100, 100}) {
    SceneObject& object = SceneObject::Make(name, &parent);
    object.Add<UiRect>().sizeDelta = size;
    return object;
  }
  void ScrollTo(float y) {
    view.SetOffset({0, y});
    app.step();
  }

  // The order of these members matters: each is built from ones above it.
  TestApp app;
  SceneObject& canvas = SceneObject::Make("Canvas");
  SceneObject& window = Make("List", canvas);
  SceneObject& content = Make("Content", window);
  SceneObject& cell = Make("Cell", canvas);
  ScrollView& view = window.Add<ScrollView>();
};

}  // namespace

TEST_F(Lists, AGridPlacesAsManyCellsAsFit) {
  LoopListGridLayout& grid = window.Add<LoopListGridLayout>();
  ScrollTo(50);  // nothing is there yet
  grid.OriginObj = cell;
  std::vector<int> filled;
  const auto fill = [&](auto&&, auto&&, int index) { filled.push_back(index); };
  grid.InitScrollView(10, fill);
  // Cells are 100 wide with gaps of 1, and five of them with six gaps would need 506 of the 500.
  // Four with five gaps make the content 405 wide, and ten cells take three rows of 101, which is
  // 303.
  EXPECT_EQ(grid.CountItemFit, 4);
  EXPECT_EQ(grid.ContentSize(), Vec2(405, 303));
  EXPECT_EQ(RectOf(grid.ShowedItem(5)->object()).position, Vec2(102, -102));
  EXPECT_EQ(filled.size(), 10u);

  // Index 11 is the last column of the third row: x is 1 + 3 * 101 = 304 and y is -(1 + 2 * 101) =
  // -203.
  LoopListGridItem& extra = *grid.AddNewItem({11}).front();
  EXPECT_EQ(RectOf(extra.object()).position, Vec2(304, -203));
  const Ref<LoopListGridItem> before(extra);

  // Scrolled to its end, it begins anew with fewer.
  grid.InitScrollView(400, fill);
  ScrollTo(view.Range().y);
  EXPECT_TRUE(grid.ShowedItem(399));
  grid.InitScrollView(3, fill);
  app.step();
  // The item added earlier is gone after the new start, which its Ref shows by turning false.
  EXPECT_FALSE(before);
  EXPECT_EQ(view.Offset(), Vec2());
  EXPECT_TRUE(grid.ShowedItem(0) && grid.ShowedItem(2));
  EXPECT_FALSE(grid.ShowedItem(3));

  // The window is now narrower than a cell, and one column is still laid out.
  RectOf(window).SetWidth(60);
  grid.InitScrollView(3, fill);
  EXPECT_EQ(grid.CountItemFit, 1);
  EXPECT_EQ(RectOf(grid.ShowedItem(1)->object()).position, Vec2(1, -102));
}

TEST_F(Lists, AFixedNumberOfColumnsSharesTheWidth) {
  LoopListGridLayout& grid = window.Add<LoopListGridLayout>();
  grid.OriginObj = cell;
  grid.CountItemFit = 3;
  grid.Padding = {10, 10};
  // A second start must give the same width; it would not if the gaps were taken off the already
  // narrowed cell again. Three cells and four gaps of 10 share 500, so a cell is (500 - 10) / 3 -
  // 10, about 153.3 wide.
  for (int i = 0; i < 2; ++i) grid.InitScrollView(9, {});
  EXPECT_FLOAT_EQ(RectOf(grid.ShowedItem(1)->object()).Width(), 490.0f / 3 - 10);
  EXPECT_FLOAT_EQ(RectOf(grid.ShowedItem(1)->object()).position.x, 20 + 490.0f / 3 - 10);
}

TEST_F(Lists, AFixedNumberOfRowsFollowsTheWindow) {
  SimpleLoopListView& list = window.Add<SimpleLoopListView>();
  list.scrollRect = view;
  list.itemPrefab = cell.Add<SItem>();
  list.poolObjectNumber = 8;
  const auto shown = [&] {
    std::vector<int> indices;
    for (const SItem* row : content.GetAllInChildren<SItem>()) indices.push_back(row->Index);
    // Rows are used again in any place, so the order of the children says nothing about the order
    // of the indices.
    std::sort(indices.begin(), indices.end());
    return indices;
  };
  list.Init(100, {});
  EXPECT_EQ(RectOf(content).Height(), 15'000);
  const size_t objects = content.children().size();
  EXPECT_EQ(objects, 8u);
  ScrollTo(1000);
  // Each row takes 15000 / 100 = 150, so at 1000 the row at the top is 6. The eight objects begin
  // one row before it.
  EXPECT_EQ(shown(), (std::vector{5, 6, 7, 8, 9, 10, 11, 12}));
  ScrollTo(-200);
  EXPECT_EQ(shown().front(), 0);

  list.Init(1000, {});
  const float end = view.Range().y;
  // Steps of two rows go through the whole list. Its range is 150000 - 900 = 149100, a multiple of
  // 300, so the last step lands exactly on the end.
  for (float y = 0; y <= end; y += 300) ScrollTo(y);
  EXPECT_EQ(shown().back(), 999);
  EXPECT_EQ(content.children().size(), objects);

  list.Init(3, {});
  EXPECT_EQ(shown(), (std::vector{0, 1, 2}));
}

TEST_F(Lists, DecorationsTellThatThereIsMore) {
  RectOf(content).SetHeight(3000);
  SceneObject& arrow = Make("Arrow", canvas);
  ScrollViewArrow& more = window.Add<ScrollViewArrow>([&](ScrollViewArrow& own) {
    own.arrow = arrow;
    own.scrollView = view;
  });
  ScrollTo(100);
  EXPECT_TRUE(arrow.IsActive());
  ScrollTo(view.Range().y);
  EXPECT_FALSE(arrow.IsActive());
  ScrollTo(100);
  // Switched off halfway, the arrow has to be back at its resting place and not wherever its
  // movement had brought it.
  more.SetEnabled(false);
  app.run(0.3);
  EXPECT_EQ(RectOf(arrow).position, Vec2());
}

TEST_F(Lists, AShineCrossesItsPictureAndRests) {
  ScrollImage& shine = Make("Shine", canvas, {200, 100}).Add<ScrollImage>([](ScrollImage& own) {
    own.sprite = Sprite::Make(Texture::Make(50, 50, std::string(50 * 50 * 4, '\xff')));
    own.speed = 1;
    own.offsetPercent = -1;
    own.delayTime = 2;
  });
  // It is as high as the picture, so 100 wide, and cut at both ends.
  for (const auto& [at, left, width] :
       {std::tuple{-0.25f, -100.0f, 50.0f}, {0.25f, -50.0f, 100.0f}, {0.75f, 50.0f, 50.0f}}) {
    // The band's left edge is -100 + 200 * offset before cutting. At -0.25 it spans -150 to -50,
    // of which -100 to -50 lies on the picture; at 0.75 it spans 50 to 150 and is cut at 100.
    shine.offsetPercent = at;
    EXPECT_EQ(shine.Band().Bounds(), Rect(left, -50, width, 100));
  }
  shine.offsetPercent = -1;
  // The first two checks, at 2.1 and 3.6 s, fall into the rest after a crossing. At 4.6 s the rest
  // of 2 s is over and the shine is moving again.
  app.run(2.1);
  EXPECT_EQ(shine.offsetPercent, -1);
  app.run(1.5);
  EXPECT_EQ(shine.offsetPercent, -1);
  app.run(1);
  EXPECT_GT(shine.offsetPercent, -1);
}
