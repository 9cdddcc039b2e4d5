/*
 * Keeps scenery moving in three ways: routines and tweens that wait, act and start over, calls
 * with a phase number that bring in new parts, and updates on each frame. The skies are plain
 * structs, so they borrow the calling theme to run their routines. In the spectrum the controller
 * works out one wave value for each column, and the column turns it into lit bars. In AudioReact,
 * UpdatePower sets the wanted alpha and OnFrame glides towards it, so the two may run at different
 * rates.
 */
#include "presentation/themes/decor.h"

#include <numbers>

#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "ui/fitting/orv_helpers.h"

DESCRIBE(FireworkShow) {
  field("topRight", &FireworkShow::topRight).Required();
  field("bottomLeft", &FireworkShow::bottomLeft).Required();
  field("tfMain", &FireworkShow::tfMain).Required();
  field("pars", &FireworkShow::pars);
  field("minScale", &FireworkShow::minScale);
  field("maxScale", &FireworkShow::maxScale);
}
DESCRIBE(Audience) {
  field("effects", &Audience::effects);
}
DESCRIBE(Goal) {
  field("goal", &Goal::goal).Required();
  field("goalRend", &Goal::goalRend).Required();
}
DESCRIBE(MeltingLayers) {
  field("bgVS", &MeltingLayers::bgVS).Required();
  field("effectsPhase", &MeltingLayers::effectsPhase);
  field("blurEffect", &MeltingLayers::blurEffect);
}
DESCRIBE(CloudsMove) {
  field("randomDelay", &CloudsMove::randomDelay);
  field("speed", &CloudsMove::speed);
  field("startPos", &CloudsMove::startPos);
  field("endPos", &CloudsMove::endPos);
  field("tfMove", &CloudsMove::tfMove).Required();
  field("rend", &CloudsMove::rend).Required();
  field("clounds", &CloudsMove::clounds);
}
DESCRIBE(RandomPosMove) {
  field("bottomLeft", &RandomPosMove::bottomLeft).Required();
  field("topRight", &RandomPosMove::topRight).Required();
  field("limmitTimeWait", &RandomPosMove::limmitTimeWait);
  field("normalSpeed", &RandomPosMove::normalSpeed);
  field("rendererImg", &RandomPosMove::rendererImg);
}
DESCRIBE(RandomRotateObj) {
  field("limmitRotate", &RandomRotateObj::limmitRotate);
  field("limmitTimeWait", &RandomRotateObj::limmitTimeWait);
  field("anm", &RandomRotateObj::anm).Required();
}
DESCRIBE(LightFade) {
  field("speedFade", &LightFade::speedFade);
  field("delayFade", &LightFade::delayFade);
  field("fadeEndValue", &LightFade::fadeEndValue);
  field("rend", &LightFade::rend);
}
DESCRIBE(SmokeEffect) {
  field("anm", &SmokeEffect::anm).Required();
  field("time", &SmokeEffect::time);
}
DESCRIBE(TreeAnimation) {}
DESCRIBE(SpectrumContent) {
  field("listTop", &SpectrumContent::listTop);
  field("listBot", &SpectrumContent::listBot);
  field("numContent", &SpectrumContent::numContent);
}
DESCRIBE(SpectrumController) {
  using Spectrum = SpectrumController;
  field("listContent", &Spectrum::listContent);
  field("size", &Spectrum::size);
  field("hitDuration", &Spectrum::hitDuration);
  field("angle", &Spectrum::angle);
  field("speed", &Spectrum::speed);
  field("step", &Spectrum::step);
  field("mode", &Spectrum::mode);
  field("mode2_delay", &Spectrum::mode2_delay);
  field("changeModeDuration", &Spectrum::changeModeDuration);
  field("shouldRandomMode", &Spectrum::shouldRandomMode);
}
DESCRIBE(AudioReact) {
  field("AlphaReact", &AudioReact::AlphaReact);
  field("SpeedReact", &AudioReact::SpeedReact);
  field("ScaleReact", &AudioReact::ScaleReact);
  field("AlphaBoost", &AudioReact::AlphaBoost);
  field("SpeedBoost", &AudioReact::SpeedBoost);
  field("ScaleBoost", &AudioReact::ScaleBoost);
  field("pMinScale", &AudioReact::pMinScale);
  field("pMaxScale", &AudioReact::pMaxScale);
}

namespace {

constexpr float kStillPlace = 0.00001f;  // from there no direction can be told
constexpr int kSpectrumCopies = 15;
constexpr float kRadians = std::numbers::pi_v<float> / 180;

float DrawFrom(Vec2 range) {
  return Dice().Range(range.x, range.y);
}
// A place between two corners.
Vec3 PlaceWithin(const SceneObject& one, const SceneObject& other) {
  // The corners may be given in either order, as each axis is sorted on its own.
  const Vec3 a = one.LocalPosition(), b = other.LocalPosition();
  return {Dice().Range(std::min(a.x, b.x), std::max(a.x, b.x)),
          Dice().Range(std::min(a.y, b.y), std::max(a.y, b.y))};
}

}  // namespace

// ---- Fireworks

void FireworkShow::ActiveEffect(float min, float max) {
  if (pars) StartRoutine(Burst(min, max));
}

Routine FireworkShow::Burst(float min, float max) {
  while (pars) {
    co_await RealSeconds(Dice().Range(min, max));
    RandomShowEffect();
  }
}

void FireworkShow::RandomShowEffect() const {
  // Place and size are settled before Play, so that a burst doesn't jump once it is seen.
  tfMain->SetLocalPosition(PlaceWithin(*bottomLeft, *topRight));
  const float scale = Dice().Range(minScale, maxScale);
  tfMain->SetLocalScale({scale, scale});
  pars->Play();
}

// ---- Whoever comes to see the play

Routine ComesBy(Ref<Animator> visitor, Vec2 seconds) {
  while (visitor) {
    co_await RealSeconds(DrawFrom(seconds));
    // Asked again, since the visitor may have gone during the wait.
    if (visitor) visitor->Play();
  }
}

// Fades one picture in and only then the one before it out, so that the audience never vanishes
// between two turns. With three pictures, index 0 brings in 0 and takes out 2, then index 1 brings
// in 1 and takes out 0. Each turn lasts twice kStep, four seconds, and its end starts the next.
void Audience::PlayEffectAudience(int index) {
  constexpr float kStep = 2;
  tween.Kill();
  if (effects.empty()) return;
  const size_t next = size_t(index) % effects.size();
  Sequence turn(*this);
  turn.Append(TweenAlpha(*effects[next], 1, kStep));
  turn.Append(TweenAlpha(*effects[(next + effects.size() - 1) % effects.size()], 0, kStep));
  // Passes on the wrapped index, so that the number stays small however long this runs.
  turn.OnComplete([this, next] { PlayEffectAudience(int(next) + 1); });
  tween = turn;
}

void Goal::FadeGoal() const {
  TweenAlpha(*goalRend, 0.1f, 0.1f);
}

void Goal::Score() {
  constexpr float kGoalTime = 5;
  goal->Play();
  const auto end = [this] {
    goal->Stop();
    FadeGoal();
  };
  CallLater(kGoalTime, end, {.owner = this, .id = "goal"});
}

// ---- What changes with the stars

void MeltingLayers::OnEnabled() {
  for (const Ref<SpriteRenderer>& layer : blurEffect) layer->SetEnabled(false);
}

void MeltingLayers::Melt(int phase) {
  // The room changes at once, hidden by the layers that melt above it.
  bgVS->SetState(phase);
  // With nothing to melt there is no fade to wait for.
  if (blurEffect.empty()) return OnActiveEffect(phase);
  for (const Ref<SpriteRenderer>& layer : blurEffect) {
    layer->SetEnabled(true);
    Tween fade = TweenAlpha(*layer, 0, FADE_DURATION);
    // The fades are equally long, so the end of the last one stands for all and the effects are
    // switched once, not once for each layer.
    if (layer == blurEffect.back()) fade.OnComplete([this, phase] { OnActiveEffect(phase); });
  }
}

void MeltingLayers::OnActiveEffect(int phase) const {
  // A phase beyond the list leaves no effect active.
  for (size_t i = 0; i < effectsPhase.size(); ++i) effectsPhase[i]->SetActive(int(i) == phase);
}

void SummerSky::Reach(int phase, Component& theme) const {
  constexpr Vec2 kBallRests{8, 20};
  constexpr float kLatestCloud = 5;  // seconds before the one ahead has crossed
  if (phase == 1) theme.StartRoutine(ComesBy(ballAnm, kBallRests));
  for (const Ref<CloudsMove>& cloud : clouds) {
    if (phase == 1) {
      cloud->speed = speed_1_star_clouds;
      // The default of 15 gives crossings of 15 seconds with up to 10 seconds of rest before them.
      // CloudsMove reads both values as its loop goes round, so a cloud already on its way keeps
      // its pace.
      cloud->randomDelay = speed_1_star_clouds - kLatestCloud;
    }
    if (phase == 3) cloud->rend->colour = colorClouds;
  }
}

void FestiveSky::Reach(int phase, Component& theme) const {
  constexpr Vec2 kPlanesRest{5, 14};
  if (phase == 1) theme.StartRoutine(ComesBy(planes, kPlanesRest));
  if (phase != 2) return;
  for (const Ref<FireworkShow>& show : fireworks) show->ActiveEffect(minRandomFirework, maxRandomFirework);
}

// Phase 4 trades the snow for flying stars. Phase 5 brings the snow back through Begin, which also
// makes its object active again, and the stars go on beside it. Other phases change nothing.
void AirOfStars::Reach(int phase) {
  switch (phase) {
    case 1:
      Begin(particleBubble);
      if (ConfigManager::Instance()->configs->usesnowingame) Begin(particleWinter);
      break;
    case 2:
    case 5: Begin(particleSnow); break;
    case 4:
      particleSnow->Stop();
      particleSnow->object().SetActive(false);
      Begin(particleStarFly);
      break;
  }
}

void AirOfStars::Begin(const Ref<ParticleSystem>& air) const {
  if (!air) return;
  // Made active even while held back: that is how HoldBack later knows that this air has been
  // brought in and should play.
  air->object().SetActive(true);
  if (isHeld_) {
    air->Stop();
  } else {
    air->Play();
  }
}

void AirOfStars::HoldBack(bool isHeld) {
  isHeld_ = isHeld;
  for (const auto& air : {particleBubble, particleStarDust, particleStarFly, particleSnow, particleWinter}) {
    // Air that no phase has brought yet is inactive and stays out, so letting go doesn't start it
    // early.
    if (air && air->object().IsActive()) Begin(air);
  }
}

// ---- What drifts and flies

void CloudsMove::OnEnabled() {
  StartRoutine(Cross());
}

Routine CloudsMove::Cross() {
  // A tween left from an earlier run would pull against the new crossing.
  KillTweens(*tfMove);
  while (true) {
    tfMove->SetLocalPosition({startPos.x, startPos.y});
    // The upper end of the draw is left out, so the size itself is never an index. Without
    // pictures the sprite stays as it is.
    if (!clounds.empty()) rend->sprite = clounds[size_t(Dice().Range(0, int(clounds.size())))];
    co_await RealSeconds(Dice().Range(0.0f, randomDelay));
    // A crossing of no length, together with a delay of 0, would let the loop spin without a
    // pause.
    const float seconds = std::max(speed, 0.01f);
    // Only x moves, so the cloud keeps the height of startPos all the way.
    TweenLocalX(*tfMove, endPos.x, seconds);
    co_await Seconds(seconds);
  }
}

void RandomPosMove::OnEnabled() {
  StartRoutine(Fly());
}

Routine RandomPosMove::Fly() {
  KillTweens(object());
  while (true) {
    const Vec3 from = PlaceWithin(*bottomLeft, *topRight);
    Vec3 to = PlaceWithin(*bottomLeft, *topRight);
    const auto [low, high] = std::minmax({from.y, topRight->LocalPosition().y});
    // The goal's height is drawn again between the start and the top corner: from 3 with the
    // corner at 10 it lies between 3 and 10, so that the flight doesn't sink.
    to.y = Dice().Range(low, high);
    object().SetLocalPosition(from);
    const Vec2 way = (to - from).XY();
    // The angle counts from the right, but the picture points up when unturned. A way straight up
    // gives 90 - 90 = 0, one to the right -90.
    if (way.Length() > kStillPlace) object().SetRotation(std::atan2(way.y, way.x) / kRadians - 90);
    // Distance over speed: 200 units at a speed of 20 take 10 seconds.
    const float seconds = way.Length() / std::max(DrawFrom(normalSpeed), 0.01f);
    co_await RealSeconds(DrawFrom(limmitTimeWait));
    TweenLocalPosition(object(), to, seconds);
    // The flight before shrank it to nothing, which also hid it during the wait. It gets its full
    // size back only now that it sets off.
    object().SetLocalScale({1, 1});
    TweenScale(object(), 0, seconds);
    // Start and goal may coincide, and the loop still has to pause.
    co_await Seconds(std::max(seconds, 0.01f));
  }
}

void RandomRotateObj::OnEnabled() {
  StartRoutine(Turn());
}

Routine RandomRotateObj::Turn() {
  co_await EndOfFrame();
  while (true) {
    // Looks once a frame until the last play is over, so that the angle doesn't change in the
    // middle of it.
    if (anm->IsPlaying()) {
      co_await NextFrame();
      continue;
    }
    co_await Seconds(DrawFrom(limmitTimeWait));
    object().SetLocalRotation(DrawFrom(limmitRotate));
    anm->Play();
    co_await NextFrame();
  }
}

// ---- What only waits for its moment

void LightFade::OnEnabled() {
  if (!rend) rend = object().Get<SpriteRenderer>();
  if (!rend) return;
  // Each time it is enabled an endless tween begins, and without this they would pile up on one
  // lamp.
  KillTweens(*rend);
  TweenAlpha(*rend, fadeEndValue, speedFade)
      .SetDelay(delayFade)
      .SetRealTime()
      .SetLoops(-1, Loop::BackAndForth);
}

void SmokeEffect::OnEnabled() {
  CallLater(time, [this] { anm->Play(); }, {.owner = this});
}

void TreeAnimation::OnFirstFrame() {
  mainAnimator = object().Get<Animator>();
  if (mainAnimator)
    CallLater(Dice().Range(0.0f, 2.0f), [this] { doPlayAnim(); }, {.owner = this, .gameTime = true});
}
void TreeAnimation::doPlayAnim() {
  if (mainAnimator) mainAnimator->SetBool("isAnim", true);
}

// ---- The spectrum

void SpectrumContent::Show(float value, int maxTile, int mode, float mode2_delay) {
  // Rounded down, so that only a full swing reaches maxTile: a value of 0.5 lights 2 of 5 bars, or
  // 1 of 3.
  const int bars = int(std::min(std::abs(value), 1.0f) * float(maxTile));
  if (mode == Mirrored) {
    showTop = showBot = bars;
  } else if (mode == Split) {
    // The sign chooses the half, and a value of 0 leaves both dark.
    showTop = value > 0 ? bars : 0;
    // Any other mode ignores the value and draws both halves anew, but only once mode2_delay
    // seconds have passed. Until then the last counts stay.
    showBot = value < 0 ? bars : 0;
  } else if (const float now = float(Time().RealTime()); now > lastTime + mode2_delay) {
    showTop = Dice().Range(0, maxTile);
    showBot = Dice().Range(0, maxTile);
    lastTime = now;
  }
  PlayEffect();
}

void SpectrumContent::PlayEffect() const {
  const auto light = [this](const std::vector<Ref<SpriteRenderer>>& bars, int shown) {
    // Bars from numContent on are not touched at all. A touched spectrum may ask for 5, but the
    // default of 4 caps what is lit.
    for (size_t i = 0; i < bars.size() && int(i) < numContent; ++i) {
      if (bars[i]) bars[i]->SetEnabled(int(i) < shown);
    }
  };
  light(listTop, showTop);
  light(listBot, showBot);
}

void SpectrumController::OnFrame() {
  constexpr int kIdleBars = 3, kTouchedBars = 5;
  maxTile = isHit ? kTouchedBars : kIdleBars;
  for (size_t i = 0; i < listContent.size(); ++i) {
    // In degrees until here. With the default step of 40 the wave repeats after nine columns, and
    // at 20 degrees a second it takes 18 seconds to pass. Where the phase is 40 the sine is about
    // 0.64, which lights 1 bar of 3 or, when touched, 3 of 5.
    const float phase = (angle + step * float(i)) * kRadians;
    if (listContent[i]) listContent[i]->Show(std::sin(phase), maxTile, mode, mode2_delay);
  }
  angle += speed * Time().DeltaTime();
  changeModeElaspedTime += Time().DeltaTime();
  if (changeModeElaspedTime < changeModeDuration) return;
  changeModeElaspedTime = 0;
  ChangeMode();
}

void SpectrumController::ChangeMode() {
  // The draw gives 0, 1 or 2, the three values of Mode, and may give the current one again.
  if (shouldRandomMode) mode = Dice().Range(0, 3);
}

// A quick release is left out, so that the bars don't flicker.
void SpectrumController::NoteTouch(bool touchOn, bool forceEnd) {
  const double now = Time().GameTime();
  // A forced call passes this check and the one for time, but isHit still takes the value of
  // touchOn.
  if (!forceEnd && touchOn == isHit) return;
  const bool isTooQuick = !forceEnd && isHit && now - cacheTime < hitDuration;
  cacheTime = now;
  if (!isTooQuick) isHit = touchOn;
}

// Meant to run once: another call would add fifteen more copies and push the columns already
// placed further along.
void SpectrumController::InitContent() {
  if (object().children().empty()) return;
  SceneObject& first = *object().children()[0];
  for (int i = 1; i <= kSpectrumCopies; ++i) {
    SceneObject& copy = Instantiate(first, &object());
    copy.SetLocalPosition(first.LocalPosition());
    copy.SetLocalScale({1, 1});
    copy.SetName(first.name() + std::to_string(i));
  }
  listContent.clear();
  for (SceneObject* const child : object().children()) {
    SpectrumContent* const column = child->Get<SpectrumContent>();
    if (!column) continue;
    // The copies lie on their model until now. Counting the columns found so far, not the
    // children, keeps gaps from opening where a child has no SpectrumContent. With a size of 85
    // the fourth column moves by 255.
    OrvHelpers::SetLocalX(*child, child->LocalPosition().x + size * float(listContent.size()));
    listContent.emplace_back(column);
  }
  LogInfo("Columns of the spectrum: " + std::to_string(listContent.size()));
}

// ---- Particles that follow the music

void AudioReact::OnFirstFrame() {
  system_ = object().Get<ParticleSystem>();
  if (!system_) return;
  // The template's alpha and speed are kept as a base. UpdatePower adds to these, not to the
  // current values, which would otherwise climb with each call.
  cAlpha = alpha_ = alphaWanted_ = system_->startColour.a;
  cSpeed = system_->speed;
  for (float& scale : oldScaleArr) scale = Dice().Range(pMinScale, pMaxScale);
}

void AudioReact::UpdatePower(float s) {
  if (!system_) return;
  // From a base of 0.2 with a boost of 2, a power of 0.3 asks for 0.8, and a power of 1 is cut to
  // 1.
  alphaWanted_ = std::clamp(cAlpha + AlphaBoost * s, 0.0f, 1.0f);
  size_t i = 0;
  for (Particle& particle : system_->particles()) {
    if (!ScaleReact) break;
    // A particle's place in the list picks its scale, and from the 101st on the scales are used
    // again.
    const float scale = ScaleBoost * s + oldScaleArr[i++ % oldScaleArr.size()];
    particle.size = {scale, scale};
  }
  if (!SpeedReact) return;
  // Each call closes a fifth of the gap: a steady power of 1 with a boost of 100 gives 20, 36,
  // then 48.8.
  speedTemp += (SpeedBoost * s - speedTemp) / 5;
  system_->speed = cSpeed + speedTemp;
}

// What is heard changes from one look to the next; light that jumped with it would flicker.
void AudioReact::OnFrame() {
  constexpr float kGlide = 0.6f;  // seconds
  if (!system_ || !AlphaReact) return;
  // The share of the gap grows with the frame's length, a tenth for 0.06 seconds. The cap keeps a
  // long frame from overshooting.
  alpha_ += (alphaWanted_ - alpha_) * std::min(Time().DeltaTime() / kGlide, 1.0f);
  for (Particle& particle : system_->particles()) particle.colour.a = alpha_;
}
