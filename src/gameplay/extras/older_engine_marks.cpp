/*
 * Shows two marks of a song: the tile of a wrong touch, and the boxes that fly to their counter.
 * NoteDie::Setup picks one of two looks and stretches it to the height of the note, and FadeOut
 * later fades whichever look that left active. EventBoxInGameController hands each collected box
 * to a free BoxAnimation, which is busy from PlayAnm until EndAnim.
 */
#include "gameplay/extras/older_engine_marks.h"

#include "engine/data/describe.h"
#include "engine/time/scheduler.h"
#include "session/counter.h"
#include "session/global_service.h"

DESCRIBE(NoteDie) {
  field("sprite", &NoteDie::sprite).Required();
  field("layoutTiles", &NoteDie::layoutTiles);
  field("UIcurrent", &NoteDie::UIcurrent).Required();
  field("UIthemes", &NoteDie::UIthemes).Required();
}
DESCRIBE(BoxAnimation) {
  field("target", &BoxAnimation::target).Required();
  field("time", &BoxAnimation::time);
}
DESCRIBE(EventBoxInGameController) {
  using Boxes = EventBoxInGameController;
  field("listAnm", &Boxes::listAnm).Required();
  field("showBoxCollected", &Boxes::showBoxCollected).Required();
  field("text", &Boxes::text).Required();
  field("sps", &Boxes::sps).Required();
}

namespace {

// Per cent of a stretched part's own height; the parts overlap by a hundredth.
float Stretch(float height, float own) {
  // The result is cut to a whole number: 480 of 480 gives 99.01 and so 99, 960 gives 198.
  return std::trunc(height / own * 100 / 1.01f);
}

}  // namespace

void NoteDie::Setup(float height) {
  const GlobalService& session = *GlobalService::Instance();
  const std::string& theme = session.actionPhaseThemes;
  const bool isClassic = theme == "POPULAR" || theme == "DEFAULT" || session.GetStylesTiles() == 0;
  UIcurrent->SetActive(isClassic);
  UIthemes->SetActive(!isClassic);
  if (!isClassic) return setUpForThemes(height);
  sprite->object().SetLocalScale({sprite->object().LocalScale().x, Stretch(height, 480)});
}

void NoteDie::setUpForThemes(float height) {
  constexpr float kEnds = 182, kMiddle = 298, kLowerEnd = 91;
  // The ends keep their size and only the middle takes up the rest: a height of 480 leaves 298,
  // which gives a stretch of 99.
  const float stretch = Stretch(height - kEnds, kMiddle);
  layoutTiles[1]->object().SetLocalScale({sprite->object().LocalScale().x, stretch});
  SceneObject& upper = layoutTiles[2]->object();
  // The upper end sits on top of the stretched middle: a stretch of 99 puts it at 99 * 298 / 100 +
  // 91, about 386.
  upper.SetLocalPosition({upper.LocalPosition().x, stretch * kMiddle / 100 + kLowerEnd});
}

// Whichever look is shown.
void NoteDie::FadeOut(float wait, float duration) {
  std::vector<Ref<SpriteRenderer>> shown{sprite};
  if (UIthemes->IsActive()) shown = layoutTiles;
  for (const Ref<SpriteRenderer>& part : shown) TweenAlpha(*part, 0, duration).SetDelay(wait).SetRealTime();
}

void BoxAnimation::PlayAnm() {
  canPlay = false;
  // PlayAnimation may pick a box that is still flying. Its old flight would go on pulling at it
  // and call EndAnim too early.
  flight_.Kill();
  size_.Kill();
  // EndAnim leaves the scale at 0, so each flight has to begin by making the box visible again.
  object().SetLocalScale(1);
  // Box and counter have one parent, which climbs with the view.
  flight_ = TweenLocalPosition(object(), target->LocalPosition(), time).SetEase(Ease::InOutQuad);
  size_ = TweenScale(object(), 0.3f, time);
  flight_.OnComplete([this] { EndAnim(); });
}
void BoxAnimation::EndAnim() {
  canPlay = true;
  object().SetLocalScale(0);
}

void EventBoxInGameController::PlayAnimation(Vec3 startPos) {
  const auto free = std::ranges::find_if(listAnm, [](const auto& box) { return box->IsFree(); });
  // When all boxes are in flight, the first one is cut short and used again, so the list must not
  // be empty.
  BoxAnimation& box = free == listAnm.end() ? *listAnm.front() : **free;
  box.object().SetPosition(startPos);
  box.PlayAnm();
  showBoxCollected->Play();
  // A negative count is taken as 0, since as a size_t it would turn into a huge index.
  const size_t boxes = size_t(std::max(0, counter().boxEventInGame));
  text->sprite = sps[boxes < sps.size() ? boxes : 1];
}
