/*
 * Adapts objects to screens of other shapes than the 9:16 they were laid out for. Most components
 * compare the screen's width to height with fixed ratios and set a scale, height or position from
 * that. DetectScreenSize sorts the screen into one of three kinds by inches and shape, and
 * ScaleForIPad takes its factor from that answer. ScaleRectByRatio goes by the size of a canvas
 * instead, and ScaleWidthBox by its sprite.
 */
#include "ui/fitting/screen_classes.h"

#include "engine/data/describe.h"
#include "engine/draw/screen.h"

DESCRIBE_ENUM(ScaleScreenType) {
  value("FullHD", ScaleScreenType::FullHD);
  value("Ipad", ScaleScreenType::Ipad);
  value("Promax", ScaleScreenType::Promax);
}
DESCRIBE(DetectScreenSize) {
  field("scaleScreenType", &DetectScreenSize::scaleScreenType);
}
DESCRIBE(ScaleForIPad) {
  field("listScaleObjects", &ScaleForIPad::listScaleObjects);
}
DESCRIBE(ResizeTablet) {
  field("scaleSize", &ResizeTablet::scaleSize);
}
DESCRIBE(ScaleObjectRatio) {
  field("scale3_4", &ScaleObjectRatio::scale3_4);
  field("scale9_19", &ScaleObjectRatio::scale9_19);
}
DESCRIBE(ScaleObjectByScreen) {
  field("vec_9_16", &ScaleObjectByScreen::vec_9_16);
  field("vec_9_18", &ScaleObjectByScreen::vec_9_18);
  field("vec_3_4", &ScaleObjectByScreen::vec_3_4);
  field("vec_2_3", &ScaleObjectByScreen::vec_2_3);
  field("vec_9_19", &ScaleObjectByScreen::vec_9_19);
  field("useFullScale", &ScaleObjectByScreen::useFullScale);
}
DESCRIBE(MoveYByScreenRatio) {}
DESCRIBE(ScaleBGByScreenRatio) {
  field("width", &ScaleBGByScreenRatio::width);
  field("origin", &ScaleBGByScreenRatio::origin);
}
DESCRIBE(AutoScaleNUIPanel) {
  field("panel", &AutoScaleNUIPanel::panel);
}
DESCRIBE(EffectButton) {}
DESCRIBE_ENUM(ScaleRectByRatio::ScaleType) {
  value("Width", ScaleRectByRatio::ScaleType::Width);
  value("Height", ScaleRectByRatio::ScaleType::Height);
}
DESCRIBE(ScaleRectByRatio) {
  field("_scaleType", &ScaleRectByRatio::_scaleType);
  field("_rectTransform", &ScaleRectByRatio::_rectTransform);
  field("_heighScaleFactor", &ScaleRectByRatio::_heighScaleFactor);
}
DESCRIBE(ScaleWidthBox) {
  field("x", &ScaleWidthBox::x);
  field("y", &ScaleWidthBox::y);
  field("img", &ScaleWidthBox::img);
}

namespace {

constexpr float kPhone = 9 / 16.0f;  // width to height of the screen that all is drawn for

float ScreenRatio() {
  return ScreenSize().x / ScreenSize().y;
}
// Below 1 on wider screens, above on longer ones.
float Length() {
  // A screen of 9:18 gives 0.5625 / 0.5 = 1.125, one of 3:4 gives 0.75.
  return kPhone / ScreenRatio();
}

}  // namespace

float DetectScreenSize::DeviceDiagonalSizeInInches() {
  return ScreenSize().Length() / DotsPerInch();
}

void DetectScreenSize::OnCreated() {
  if (!object().parent()) KeepAcrossScenes(object());
  const Vec2 screen = ScreenSize();
  // Longer side by shorter one, so turning the device doesn't change its kind.
  const float ratio = std::max(screen.x, screen.y) / std::min(screen.x, screen.y);
  const float inches = DeviceDiagonalSizeInInches();
  // The later rule wins.
  if (inches > 6.5f && ratio < 2) scaleScreenType = ScaleScreenType::Ipad;
  if (inches >= 6 && ratio >= 2) scaleScreenType = ScaleScreenType::Promax;
  // A screen of 1920 by 1080 at ten inches has a ratio of 1.78: the first rule makes it Ipad, this
  // one FullHD. Where no rule applies, the value set beforehand stays.
  if (ratio >= 1.7f && ratio <= 1.8f) scaleScreenType = ScaleScreenType::FullHD;
}

void ScaleForIPad::OnEnabled() {
  // In the order of ScaleScreenType, whose value is the index; a new kind needs a factor here.
  constexpr float kFactors[] = {1.27f, 1.7f, 1.05f};
  const float factor = kFactors[size_t(DetectScreenSize::Instance()->GetScreenType())];
  for (const Ref<SceneObject>& scaled : listScaleObjects) {
    if (scaled) scaled->SetLocalScale(factor);
  }
}

void ResizeTablet::OnFirstFrame() {
  // The tolerance takes in ratios between 0.65 and 0.85, so 2:3 counts as a tablet and 10:16
  // doesn't.
  if (Approximation(ScreenRatio(), TABLET_RATIO, 0.1f)) object().SetLocalScale(scaleSize);
}

void ScaleObjectRatio::OnCreated() {
  // Within one percent of 9:16 neither line applies and the object keeps its scale.
  if (Length() < 0.99f) object().SetLocalScale(scale3_4);
  if (Length() > 1.01f) object().SetLocalScale(scale9_19);
}

void ScaleObjectByScreen::OnFirstFrame() {
  const float ratio = ScreenRatio();
  if (!useFullScale) {
    // A screen of exactly 9:16 is included; wider ones leave the scale alone.
    if (ratio <= kPhone) object().SetLocalScale(vec_9_18);
    return;
  }
  const std::pair<float, Vec2> scales[] = {{9 / 16.0f, vec_9_16},
                                           {9 / 18.0f, vec_9_18},
                                           {3 / 4.0f, vec_3_4},
                                           {2 / 3.0f, vec_2_3},
                                           {9 / 19.0f, vec_9_19}};
  for (const auto& [known, scale] : scales) {
    // One percent is narrow enough that no two entries overlap: 9:18 and 9:19 lie over five
    // percent apart. A screen of 1080 by 2340 is 2.6 percent off 9:19, matches nothing and gets
    // vec_9_16.
    if (known / ratio >= 0.99f && known / ratio <= 1.01f) return object().SetLocalScale(scale);
  }
  object().SetLocalScale(vec_9_16);
}

void MoveYByScreenRatio::OnCreated() {
  // The wider the screen, the further down: at 3:4 it is 100 / 0.75, about 133.
  if (Length() < 0.99f) object().SetLocalPosition(object().LocalPosition() - Vec3(0, 100 / Length()));
}

void ScaleBGByScreenRatio::OnEnabled() {
  const Vec2 screen = ScreenSize();
  const int64_t seen = int64_t(width) * int64_t(screen.y) / int64_t(screen.x);
  // Half the difference between the height that width has at 9:16 and the one it has here. On 1536
  // by 2048 that is (19425.8 - 14569) / 2, so it goes up by about 2428; on longer screens it goes
  // down. It starts from origin, so enabling it again adds nothing.
  object().SetLocalPosition(origin + Vec3(0, (float(width) * 16 / 9 - float(seen)) * 0.5f));
}

void AutoScaleNUIPanel::OnCreated() {
  if (!panel) panel = object().Get<ClipArea>();
  if (!panel) return;
  UiRect& rect = RectOf(panel->object());
  // Multiplies the height it finds, so a second run would stretch the panel again.
  rect.SetHeight(rect.Height() * Length());
}

void EffectButton::OnEnabled() {
  const Vec2 screen = FullScreenSize();
  const float ratio = screen.x / screen.y;
  const bool isTablet = ratio > 0.74f || (screen.x > 1500 && screen.y > 2000);
  const bool isLong = screen.x > 827 && ratio <= 0.55f && screen.y > 1791;
  // The tablet test comes first and wins; a screen that is neither gets the last pair.
  object().SetLocalScale(isTablet ? Vec2{0.51f, 0.48f} : isLong ? Vec2{0.33f, 0.4f} : Vec2{0.39f, 0.43f});
}

void ScaleRectByRatio::OnCreated() {
  // All canvases that fill the view are of one size.
  const Canvas* canvas = object().Root().Get<Canvas>();
  if (!canvas) canvas = FindOfType<Canvas>(true);
  const UiRect* root = canvas ? canvas->object().Get<UiRect>() : nullptr;
  // Without a canvas of known width, scale_ stays 1, 1.
  if (!root || root->Width() <= 0) return;
  if (_scaleType == ScaleType::Height) {
    if (_rectTransform) _rectTransform->SetHeight(root->Height() * _heighScaleFactor);
    return;
  }
  const float width = root->Width();
  // Never above 1: a canvas twice as wide as NORMAL_WIDTH and one half as wide both give 0.5.
  const float scale = width > NORMAL_WIDTH ? NORMAL_WIDTH / width : width / NORMAL_WIDTH;
  scale_ = {scale, scale};
}

void ScaleWidthBox::OnFrame() {
  if (!img) img = object().Get<Image>();
  // Done on every frame, so a new sprite or changed factors show without a call.
  if (img && img->sprite) RectOf(img->object()).SetSize(img->PreferredSize() * Vec2{x, y});
}
