/*
 * Celebrates a new star or crown in one of two ways, chosen by the experiment that IsInTest asks
 * about. Outside it, Show lays out a centred row and reveals the icons one by one. Inside it,
 * StarCrown3DController hears of star changes, and Run lets one picture grow, spin and jump to its
 * point of the bar. Both a landing and a lost game raise OnRunEffectComplete.
 */
#include "presentation/hud/reach_point_effect.h"

#include "config/abtest/abtest_controller.h"
#include "engine/data/describe.h"
#include "gameplay/field/game_play_core.h"
#include "gameplay/scoring/star_crown_manager.h"

DESCRIBE(ReachPointEffect) {
  field("_range", &ReachPointEffect::_range);
  field("_delayPhase", &ReachPointEffect::_delayPhase);
  field("_stars", &ReachPointEffect::_stars);
  field("_crowns", &ReachPointEffect::_crowns);
}
DESCRIBE(StarCrown3DController) {
  using Controller = StarCrown3DController;
  field("star", &Controller::star).Required();
  field("crown", &Controller::crown).Required();
  field("listTargetSprite", &Controller::listTargetSprite);
  field("effect", &Controller::effect);
  field("vecStart", &Controller::vecStart);
  field("vecPosStart", &Controller::vecPosStart);
  field("vecRotateStart", &Controller::vecRotateStart);
  field("TIME_ANIM", &Controller::TIME_ANIM);
  field("TIME_DELAY_JUMP1", &Controller::TIME_DELAY_JUMP1);
  field("power", &Controller::power);
  field("num", &Controller::num);
  field("rotate", &Controller::rotate);
  field("jump", &Controller::jump);
}

namespace {

constexpr int kStarsOfReach = 3;
constexpr int kTurns = 4;

bool IsInTest() {
  return AbtestController::Instance()->GetOptionAb(ABName::AB_ANIM_STAR_CROWN_3D) != -1;
}

struct StarNews {
  Event<> complete;
};

}  // namespace

void ReachPointEffect::SetActiveForAll(const std::vector<Ref<SceneObject>>& objects, bool isActive) {
  for (const Ref<SceneObject>& object : objects) {
    if (object && object->IsActive() != isActive) object->SetActive(isActive);
  }
}

void ReachPointEffect::HideAll() {
  // The tweens go first: a reveal still waiting would switch its icon on again after the row was
  // hidden.
  for (Tween& tween : _showEffectTweens) tween.Kill();
  _showEffectTweens.clear();
  SetActiveForAll(_stars, false);
  SetActiveForAll(_crowns, false);
}

void ReachPointEffect::Show(int point) {
  if (IsInTest()) return;
  HideAll();
  const bool isCrown = point > kStarsOfReach;
  // Point 5 is above 3, so it shows 5 - 3 = 2 crowns; point 3 still shows three stars.
  ShowRow(isCrown ? point - kStarsOfReach : point, isCrown ? _crowns : _stars);
}

void ReachPointEffect::ShowRow(int point, const std::vector<Ref<SceneObject>>& icons) {
  for (int i = 0; i < std::min(point, int(icons.size())); ++i) {
    const Ref<SceneObject> icon = icons[size_t(i)];
    if (!icon) continue;
    // Centres the row on zero: with a range of 1, three icons stand at -1, 0 and 1, two at -0.5
    // and 0.5.
    icon->SetLocalPosition({(float(i) - float(point - 1) / 2) * _range, 0});
    const auto show = [icon] {
      if (icon) icon->SetActive(true);
    };
    // This tween moves nothing and serves as a timer: with a phase of 0.3 the third icon appears
    // after 0.6 seconds.
    Tween reveal = TweenNumber(*this, 0, 1, _delayPhase * float(i), [](float) {});
    _showEffectTweens.push_back(reveal.SetRealTime().OnComplete(show));
  }
}

bool StarCrown3DController::IsAnimStarCrown3D() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  return IsInTest() && !(field && field->IsSkipping);
}

Event<>& StarCrown3DController::OnRunEffectComplete() {
  return PerRun<StarNews>().complete;
}

void StarCrown3DController::OnEnabled() {
  StarCrownManager::onStarChange().Add(this, &StarCrown3DController::OnStarChange);
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnLoseGame.Add(this, &StarCrown3DController::OnLoseGame);
}

void StarCrown3DController::OnDisabled() {
  StarCrownManager::onStarChange().Remove(this, &StarCrown3DController::OnStarChange);
  if (const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false))
    field->OnLoseGame.Remove(this, &StarCrown3DController::OnLoseGame);
}

void StarCrown3DController::OnStarChange(int count, bool) {
  // A repeated count is dropped, so hearing of the same star twice doesn't restart its flight.
  if (!IsAnimStarCrown3D() || count == currentStar || count < 1) return;
  currentStar = count;
  // Must come before target changes, or a star still in flight would stay on the screen when the
  // crown takes over.
  HideTarget();
  const size_t point = size_t(count - 1);
  // A count beyond the list leaves no point to jump to, and Run then falls back to vecPosStart.
  targetJump = point < listTargetSprite.size() ? listTargetSprite[point] : Ref<SceneObject>();
  target = count > kStarsOfReach ? crown : star;
  StopRoutine(running_);
  running_ = StartRoutine(Run());
}

void StarCrown3DController::OnLoseGame() {
  if (!IsAnimStarCrown3D()) return;
  StopRoutine(running_);
  HideTarget();
  // The flight was stopped and can't land any more, so its end is announced here.
  OnRunEffectComplete()();
}

void StarCrown3DController::HideTarget() {
  if (!target) return;
  KillTweens(*target);
  target->SetActive(false);
}

// A flat picture turns about its upright axis by its width.
void StarCrown3DController::Draw() {
  constexpr float kRadians = 0.017453293f;
  // The cosine goes from -1 at 180 degrees through 0 at 90 to 1 at 0: the width starts mirrored,
  // vanishes and opens again, while the height stays size_.
  if (target) target->SetLocalScale({size_ * std::cos(turn_ * kRadians), size_});
}

void StarCrown3DController::Grow(float from, float to, const Curve& ease) {
  TweenNumber(*target, from, to, TIME_ANIM, [this](float size) {
    size_ = size;
    Draw();
  }).SetEase(ease);
}

void StarCrown3DController::Spin(const Curve& ease) {
  // One turn takes a quarter of TIME_ANIM, so the four of them last as long as Grow.
  TweenNumber(*target, vecRotateStart, 0, TIME_ANIM / kTurns,
              [this](float turn) {
                turn_ = turn;
                Draw();
              })
      .SetEase(ease)
      .SetLoops(kTurns);
}

Routine StarCrown3DController::Run() {
  if (!target) co_return;
  target->SetActive(true);
  target->SetLocalPosition(vecPosStart);
  Grow(vecStart, 1, rotate);
  Spin(rotate);
  if (effect) effect->object().SetActive(false);
  co_await EndOfFrame();
  // Three quarters of TIME_ANIM make three of the four turns, so the burst falls into the last
  // one.
  co_await Seconds(TIME_ANIM * 0.75);

  if (effect) {
    effect->object().SetActive(true);
    effect->Play();
  }
  co_await Seconds(TIME_DELAY_JUMP1);
  co_await EndOfFrame();

  Spin(jump);
  Grow(1, vecStart, jump);
  const Vec3 goal = targetJump ? object().ToLocal(targetJump->Position()) : vecPosStart;
  // The component may be gone when the jump ends; the event is raised all the same.
  const auto land = [self = Ref<StarCrown3DController>(this)] {
    if (self) self->HideTarget();
    OnRunEffectComplete()();
  };
  TweenJump(*target, goal, power, num, TIME_ANIM).SetEase(jump).OnComplete(land);
}
