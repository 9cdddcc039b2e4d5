/*
 * Sets up pretended screens of given size, safe area and density, and checks how components place,
 * scale and cut what they belong to. The fixture supplies a camera, a canvas and a ready message
 * bus, and its helpers make sized pieces and plain white sprites. Expected numbers follow from
 * ratios of screen, frame and picture. The fake screen is set before the components are added, so
 * that they find it when they start.
 */
#include "engine/app/test_app.h"
#include "engine/draw/screen.h"
#include "picture.h"
#include "ui/fitting/orv_helpers.h"
#include "ui/fitting/picture_fitting.h"
#include "ui/fitting/safe_area.h"
#include "ui/fitting/screen_classes.h"

namespace {

class Fitting : public testing::Test {
 protected:
  Fitting() {
    SceneObject::Make("Camera").Add<Camera>();
    canvas.Add<Canvas>();
    MessageBus::Instance()->Initialize();
  }
  static SceneObject& Make(SceneObject& parent, Vec2 size) {
    SceneObject& object = SceneObject::Make("Piece", &parent);
    object.Add<UiRect>().sizeDelta = size;
    return object;
  }
  // The texture takes four bytes a pixel, and all of them are 0xff, which makes it white and
  // opaque.
  static Sprite& MakeSprite(int width, int height) {
    return Sprite::Make(Texture::Make(width, height, std::string(size_t(width * height) * 4, '\xff')));
  }

  // Members are built in the order they are declared, so the app exists before the canvas is made
  // in it and is destroyed after the canvas reference.
  TestApp app;
  SceneObject& canvas = SceneObject::Make("Canvas");
};

}  // namespace

TEST_F(Fitting, AScreenKeepsClearOfTheNotchUnlessAnAdvertCoversIt) {
  // The safe area begins 90 pixels up and ends at 90 + 2222 = 2312 of 2400, which gives the
  // anchors 90 / 2400 = 0.0375 and 2312 / 2400 = 0.9633.
  SetFakeScreen({1080, 2400}, {0, 90, 1080, 2222});
  SceneObject& screen = Make(canvas, {});
  DetectNotchScreen& notch = screen.Add<DetectNotchScreen>();
  const UiRect& rect = RectOf(screen);
  EXPECT_TRUE(NotchScreenUtils::IsNotchScreen());
  EXPECT_EQ(rect.anchorMin, Vec2(0, 0.0375f));
  EXPECT_NEAR(rect.anchorMax.y, 0.963333, 1e-6);

  // A size that differs from zero makes the reset visible: with skipReset the message leaves it
  // alone, without it the size goes back to zero.
  RectOf(screen).sizeDelta = {-20, -20};
  const auto tell = [](bool shown) {
    MessageBus::AnnouceHighPriorityMessage(Message(MessageBusType::TopBannerStatus, shown));
  };
  notch.skipReset = true;
  tell(true);
  EXPECT_EQ(rect.sizeDelta, Vec2(-20, -20));
  notch.skipReset = false;
  tell(true);
  EXPECT_EQ(rect.sizeDelta, Vec2());
}

TEST_F(Fitting, ANotchMovesWhatStandsBelowItDown) {
  Camera& camera = SceneObject::Make("Field").Add<Camera>();
  const struct {
    Rect safe;
    float y;
  } cases[] = {{{}, 8}, {{0, 90, 1080, 2310}, 8}, {{0, 90, 1080, 2190}, 7.04f}};
  // The second safe area leaves out the bottom 90 pixels but reaches the top, 90 + 2310 = 2400, so
  // nothing moves. The third ends at 2280: the missing 120 pixels are 0.05 of the height, and the
  // expected drop of 0.96 is that share of 19.2 units.
  for (const auto& c : cases) {
    SetFakeScreen({1080, 2400}, c.safe);
    SceneObject& score = SceneObject::Make("Score", &camera.object());
    score.SetLocalPosition({1, 8});
    score.Add<BelowNotch>();
    app.step(2);
    EXPECT_NEAR(score.LocalPosition().y, c.y, 1e-4);
  }
}

TEST_F(Fitting, KnowsWhatKindOfScreenThisIs) {
  const struct {
    Vec2 screen;
    float dots;
    ScaleScreenType type;
  } cases[] = {{{1440, 3200}, 515, ScaleScreenType::Promax},
               {{1536, 2048}, 264, ScaleScreenType::Ipad},
               {{1080, 1920}, 480, ScaleScreenType::FullHD},
               {{1200, 1920}, 200, ScaleScreenType::Ipad},
               {{1920, 1080}, 250, ScaleScreenType::FullHD}};
  for (const auto& c : cases) {
    SetFakeScreen(c.screen, {}, c.dots);
    for (const bool lowered : {false, true}) {
      // Drawing at a lower resolution must not change the answer. 1440 by 3200 is drawn at 640 by
      // 1422, and the type still has to be that of the screen itself.
      if (lowered) SetRenderSize(640, int(640 * c.screen.y / c.screen.x));
      EXPECT_EQ(SceneObject::Make("Screen").Add<DetectScreenSize>().GetScreenType(), c.type) << c.screen.x;
    }
  }
}

TEST_F(Fitting, ObjectsAdaptToTheScreen) {
  const struct {
    Vec2 screen;
    Vec2 button;
    float moved, background;
    Vec2 scale;
  } cases[] = {{{1080, 1920}, {0.39f, 0.43f}, 0, 2527.39f, {1, 1}},
               {{1080, 2400}, {0.33f, 0.4f}, 0, 98.89f, {3, 3}},
               {{1536, 2048}, {0.51f, 0.48f}, -133.33f, 4955.39f, {2, 2}}};
  for (const auto& c : cases) {
    SetFakeScreen(c.screen);
    // Halving the render size keeps the ratio, so the expected values are those of the whole
    // screen.
    SetRenderSize(int(c.screen.x) / 2, int(c.screen.y) / 2);
    EXPECT_EQ(SceneObject::Make("Button").Add<EffectButton>().object().LocalScale(), c.button);
    EXPECT_NEAR(SceneObject::Make("Moved").Add<MoveYByScreenRatio>().object().LocalPosition().y, c.moved,
                0.01f);
    EXPECT_NEAR(SceneObject::Make("Room").Add<ScaleBGByScreenRatio>().object().LocalPosition().y,
                c.background, 0.5f);
    SceneObject& scaled = SceneObject::Make("Scaled");
    // 1536 / 2048 is 3:4 and takes scale3_4. 1080 / 2400 is 0.45, narrower still than 9:19, and
    // takes scale9_19. 1080 / 1920 takes neither and keeps the scale of 1.
    scaled.Add<ScaleObjectRatio>([](ScaleObjectRatio& own) {
      own.scale3_4 = {2, 2}, own.scale9_19 = {3, 3};
    });
    EXPECT_EQ(scaled.LocalScale(), c.scale);
  }
}

// The picture is square and the frame twice as wide as high. Fit makes it 100 by 100, in the
// middle at first and at the left edge with alignX 0. Fill covers the frame: at 200 wide the
// picture would be 200 high, so its middle half is shown, from 0.25 to 0.75 in uv.
TEST_F(Fitting, ACoverFitsItsFrame) {
  SceneObject& frame = Make(canvas, {200, 100});
  Image& image = frame.Add<Image>();
  image.sprite = MakeSprite(50, 50);
  VImage& fit = frame.Add<VImage>();
  fit.fillType = VImage::FillType::Fit;
  EXPECT_EQ(image.Shape().Bounds(), Rect(-50, -50, 100, 100));
  fit.alignX = 0;
  // The shape has been read already, so Redraw is called after a field is changed and before the
  // next reading.
  fit.Redraw();
  EXPECT_EQ(image.Shape().Bounds(), Rect(-100, -50, 100, 100));
  fit.fillType = VImage::FillType::Fill;
  fit.Redraw();
  EXPECT_EQ(image.Shape().Bounds(), Rect(-100, -50, 200, 100));
  EXPECT_EQ(image.Shape().vertices[0].uv, Vec2(0, 0.75f));
  EXPECT_EQ(image.Shape().vertices[2].uv, Vec2(1, 0.25f));
}

TEST_F(Fitting, ACoverWaitsForTheSizeOfItsFrame) {
  SceneObject &frame = Make(canvas, {}), &cover = Make(canvas, {10, 100});
  CanvasGroup& group = cover.Add<CanvasGroup>();
  cover.Add<FitWidthAspect>([&](FitWidthAspect& own) {
    own.target = RectOf(frame);
    own.me = RectOf(cover);
    own.meGroup = group;
    own.nativeSizeTarget = {300, 200};
  });
  // The frame has no size yet, as before a layout has run, and the cover stays unseen instead of
  // showing at a wrong width.
  app.run(0.25);
  EXPECT_EQ(group.alpha, 0);
  RectOf(frame).sizeDelta = {400, 100};
  app.run(0.11);
  EXPECT_EQ(group.alpha, 1);
  // The width follows from the cover's own height and the native size: 100 * 300 / 200 = 150.
  EXPECT_EQ(RectOf(cover).Width(), 150);
}

// The mask reaches 100 from the middle and the red image 200. The middle therefore lies in the
// hole and shows the black behind, while 180 to the right is outside the mask and stays red.
TEST_F(Fitting, AHoleIsWhereTheMaskHasNoPicture) {
  SceneObject& mask = Make(canvas, {200, 200});
  mask.Add<Image>();
  mask.Add<PictureMask>().showsPicture = false;
  Make(mask, {400, 400}).Add<CutoffMaskImage>().colour = {1, 0, 0};
  app.step();
  const Picture picture = Picture::Take(app);
  const Vec2 middle = ScreenSize() * 0.5f;
  EXPECT_EQ(picture.At(middle), Colour32(0, 0, 0, 255));
  EXPECT_EQ(picture.At(middle + Vec2{180, 0}), Colour32(255, 0, 0, 255));
}

TEST_F(Fitting, SpritesTakeASizeInTheWorld) {
  SpriteRenderer& sprite = SceneObject::Make("Sprite").Add<SpriteRenderer>();
  sprite.sprite = MakeSprite(200, 100);
  OrvHelpers::SetSize(&sprite, {3, 2});
  // The sprite of 200 by 100 pixels is 2 by 1 units, so a size of 3 by 2 needs the scale 1.5 by 2.
  EXPECT_EQ(sprite.object().LocalScale(), Vec2(1.5f, 2));
  sprite.mode = SpriteMode::Sliced;
  // A sliced sprite takes its size without being scaled, so the scale from before has to stay as
  // it was.
  OrvHelpers::SetSizeY(&sprite, 4);
  EXPECT_EQ(sprite.object().LocalScale(), Vec2(1.5f, 2));
  EXPECT_EQ(OrvHelpers::GetSizeY(sprite), 4);
  // A missing renderer is logged and otherwise ignored.
  OrvHelpers::SetSizeX(nullptr, 1);
  EXPECT_EQ(app.logged("OrvHelpers => SetSizeX: SpriteRenderer is null."), 1);
  EXPECT_EQ(OrvHelpers::FromJsonToList<int>(R"({"items":[1,2,3]})"), (std::vector{1, 2, 3}));

  const UiRect& rect = RectOf(Make(canvas, {100, 100}));
  EXPECT_TRUE(RectTransformExtension::IsVisible(rect));
  RectOf(rect.object()).position.x = 320;  // only its corner is seen
  EXPECT_FALSE(RectTransformExtension::IsVisible(rect));
}

// The parent's 4 by 4 units appear as 8 by 4 under its scale. The child's shape is 2:1 and fills
// that exactly, which takes a local scale of 2 by 4 to make up for the parent's uneven one.
TEST_F(Fitting, ASpriteKeepsItsShapeUnderAnyScale) {
  SceneObject &parent = SceneObject::Make("Parent"), &child = SceneObject::Make("Child", &parent);
  parent.SetLocalScale(Vec2{2, 1});
  parent.Add<SpriteRenderer>().sprite = MakeSprite(400, 400);
  child.Add<SpriteRenderer>().sprite = MakeSprite(200, 100);
  child.Add<Orvane::SpriteAspect>()._aspectType = Orvane::SpriteAspectType::FitParent;
  app.run(0.15);
  const Rect bounds = child.Get<SpriteRenderer>()->Bounds();
  EXPECT_FLOAT_EQ(bounds.width, 8);
  EXPECT_FLOAT_EQ(bounds.height, 4);
}
