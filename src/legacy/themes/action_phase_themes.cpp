/*
 * Builds the room behind the notes and lets it react to play. SetUpTheme loads the room the
 * session names, stores it as currentThemes and announces it. From then on messages about the
 * phase reach OnActionPhase, which the kinds of room override with shows of their own, while
 * touches and the camera's speed go to the optional effects. At the end of a trial
 * EffectShowBlurBG covers the room with a blurred picture and reports back.
 */
#include "legacy/themes/action_phase_themes.h"

#include "engine/data/describe.h"
#include "engine/draw/screen.h"
#include "engine/scene/scenes.h"
#include "session/global_service.h"

DESCRIBE(ActionPhaseBGMainGameController) {
  using Theme = ActionPhaseBGMainGameController;
  field("perfectImg", &Theme::perfectImg);
  field("notes", &Theme::notes);
  field("noteStart", &Theme::noteStart);
  field("bgMain", &Theme::bgMain);
  field("bgBlur", &Theme::bgBlur);
  field("firstStar", &Theme::firstStar);
  field("secondStar", &Theme::secondStar);
  field("thirdStar", &Theme::thirdStar);
  field("heights", &Theme::heights);
  field("effectTouch", &Theme::effectTouch);
  field("spectrum", &Theme::spectrum);
  field("fadeOutDuration", &Theme::fadeOutDuration);
}
DESCRIBE(BlueSkyActionPhaseThemes) {
  base<ActionPhaseBGMainGameController>();
}
DESCRIBE(PianoActionPhaseThemes) {
  base<ActionPhaseBGMainGameController>();
}
DESCRIBE(IndipendentEffectActionThemes) {
  base<ActionPhaseBGMainGameController>();
}
DESCRIBE(BlueSkyReskinThemesActionThemes) {
  base<IndipendentEffectActionThemes>();
}
DESCRIBE(ValleyReskinThemesActionThemes) {
  base<IndipendentEffectActionThemes>();
}
DESCRIBE(RockThemesActionThemes) {
  base<ActionPhaseBGMainGameController>();
}
DESCRIBE(RockReskinThemesActionThemes) {
  base<IndipendentEffectActionThemes>();
}
DESCRIBE(NormalActionPhaseThemes) {
  using Theme = NormalActionPhaseThemes;
  base<ActionPhaseBGMainGameController>();
  field("bgAnimator", &Theme::bgAnimator).Required();
  // The particles live in air_, but are described as fields of the room itself, so the data need
  // not know of that part. The same is done with sky_ in other rooms.
  field("particleBubble", &Theme::air_, &AirOfStars::particleBubble).Required();
  field("particleSnow", &Theme::air_, &AirOfStars::particleSnow).Required();
  field("particleStarFly", &Theme::air_, &AirOfStars::particleStarFly).Required();
  // Not marked as required, unlike the three above, so a room may leave it out.
  field("particleWinter", &Theme::air_, &AirOfStars::particleWinter);
}
DESCRIBE(PopularActionPhaseThemes) {
  base<ActionPhaseBGMainGameController>();
  field("layers", &PopularActionPhaseThemes::layers).Required();
}
DESCRIBE(PopularFadedActionPhaseThemes) {
  base<PopularActionPhaseThemes>();
}
DESCRIBE(SummerActionPhaseThemes) {
  using Theme = SummerActionPhaseThemes;
  base<ActionPhaseBGMainGameController>();
  field("clouds", &Theme::sky_, &SummerSky::clouds);
  field("ballAnm", &Theme::sky_, &SummerSky::ballAnm);
  field("speed_1_star_clouds", &Theme::sky_, &SummerSky::speed_1_star_clouds);
  field("colorClouds", &Theme::sky_, &SummerSky::colorClouds);
}
DESCRIBE(SummerReskinThemesActionThemes) {
  base<SummerActionPhaseThemes>();
}
DESCRIBE(WorldCupThemesActionThemes) {
  base<ActionPhaseBGMainGameController>();
  field("goal", &WorldCupThemesActionThemes::goal).Required();
}
DESCRIBE(WorldCupReskinThemesActionThemes) {
  base<WorldCupThemesActionThemes>();
}
DESCRIBE(IndependenceDayAPThemes) {
  using Theme = IndependenceDayAPThemes;
  base<ActionPhaseBGMainGameController>();
  field("fireworks", &Theme::sky_, &FestiveSky::fireworks);
  field("planes", &Theme::sky_, &FestiveSky::planes).Required();
  field("minRandomFirework", &Theme::sky_, &FestiveSky::minRandomFirework);
  field("maxRandomFirework", &Theme::sky_, &FestiveSky::maxRandomFirework);
  method("OnTest", &Theme::OnTest);
}
DESCRIBE(AutoScaleEffectWithScreenSize) {
  field("scaleX", &AutoScaleEffectWithScreenSize::scaleX);
}

// ---- What all rooms do

void ActionPhaseBGMainGameController::OnCreated() {
  // The camera is looked for among the parents, so a room has to be created beneath one.
  // SetUpTheme sees to this by passing themesParent as the parent when it makes the room.
  Camera* const view = object().GetInParents<Camera>();
  for (ScaleToFill* const room : object().GetAllInChildren<ScaleToFill>(true)) room->mainCam = view;
}

void ActionPhaseBGMainGameController::OnEnabled() {
  if (bgBlur) bgBlur->SetEnabled(false);
  MessageBus::Hear(MessageBusType::ActionPhaseBG, this,
                   &ActionPhaseBGMainGameController::OnChangeActionPhase);
}

void ActionPhaseBGMainGameController::OnChangeActionPhase(Message& message) {
  // A message that carries no int is dropped.
  if (const int* const phase = message.data.As<int>()) OnActionPhase(*phase);
}

void ActionPhaseBGMainGameController::OnActionPhase(int phase) {
  const auto* const shown = phase == 1   ? &firstStar
                            : phase == 2 ? &secondStar
                            : phase == 3 ? &thirdStar
                                         : nullptr;
  // Phases other than 1 to 3 have no parts here. Parts are switched on and not off again, so what
  // the first star brought stays when the second comes.
  if (!shown) return;
  for (const Ref<SceneObject>& part : *shown) part->SetActive(true);
}

void ActionPhaseBGMainGameController::OnChangeCameraSpeed(float speed) {
  if (heights.empty() || !effectTouch) return;
  // In each entry x is the highest speed it serves and y the offset, so the entries have to rise
  // in x. With (5, 0.2) and (8, 0.6) a speed of 3 gives 0.2 and 6 gives 0.6; 9 is past the end and
  // keeps the last, 0.6.
  const auto band = std::ranges::find_if(heights, [speed](Vec2 each) { return speed <= each.x; });
  effectTouch->AddYNoMulti = band == heights.end() ? heights.back().y : band->y;
}

void ActionPhaseBGMainGameController::NoteTouched(bool touchOn, bool endRoundMidi) {
  if (spectrum) spectrum->NoteTouch(touchOn, endRoundMidi);
}
void ActionPhaseBGMainGameController::NoteTouched(Vec3 wPos, int tileIndex, bool isLongNote) {
  if (effectTouch) effectTouch->ShowEffectTouch(wPos, tileIndex, isLongNote);
}
void ActionPhaseBGMainGameController::NoteEnded(int tileIndex) {
  // The index has to be the one given to ShowEffectTouch, since it is all that tells which long
  // effect ends.
  if (effectTouch) effectTouch->EndedEffectLong(tileIndex);
}

// ---- The end of a trial

// The room as it is now; of several pictures the one in front.
Tween ActionPhaseBGMainGameController::Blur(SpriteRenderer& layer) const {
  if (bgMain) {
    for (const SpriteRenderer* const picture : bgMain->GetAllInChildren<SpriteRenderer>()) {
      // No break here: each visible picture replaces the one before, so the last one wins. Those
      // at half opacity or less, such as one that is fading out, are passed over.
      if (picture->colour.a > 0.5f) layer.sprite = picture->sprite;
    }
  }
  // The material is made once for a layer and kept for later calls.
  if (!layer.material) {
    layer.material = Material::Make(Shader::Blur);
    layer.material->SetFloat("_BlurSize", 0.03f);
  }
  layer.SetEnabled(true);
  return TweenAlpha(layer, 1, fadeOutDuration);
}

void ActionPhaseBGMainGameController::EndBlur(const std::function<void()>& completed) const {
  // Hidden when the fade is over and not before, or the room would vanish behind a layer that is
  // still half clear.
  if (bgMain) bgMain->SetActive(false);
  if (completed) completed();
}

void ActionPhaseBGMainGameController::EffectShowBlurBG(const std::function<void()>& completed) {
  if (!bgBlur) {
    // Without a layer there is nothing to fade, but the caller still has to hear that it is over.
    if (completed) completed();
    return;
  }
  // Placed directly under the room, it does not disappear with bgMain when EndBlur hides that.
  if (perfectImg) perfectImg->SetParent(&object());
  // completed is captured by value, because the fade ends long after this call has returned.
  Blur(*bgBlur).OnComplete([this, completed] { EndBlur(completed); });
}

void PopularActionPhaseThemes::EffectShowBlurBG(const std::function<void()>& completed) {
  if (perfectImg) perfectImg->SetParent(&object());
  if (layers->blurEffect.empty()) {
    if (completed) completed();
    return;
  }
  for (const Ref<SpriteRenderer>& layer : layers->blurEffect) {
    // This has to come before Blur, or it would stop the new fade as well.
    KillTweens(*layer);  // it may be melting away
    Tween fade = Blur(*layer);
    // All layers fade for the same time, so the last one speaks for them all and completed is
    // called once.
    if (layer == layers->blurEffect.back()) fade.OnComplete([this, completed] { EndBlur(completed); });
  }
}

// ---- Shows

void NormalActionPhaseThemes::OnActionPhase(int phase) {
  ActionPhaseBGMainGameController::OnActionPhase(phase);
  if (phase == 1) bgAnimator->SetTrigger("FirstStar");
  if (phase == 4) bgAnimator->SetTrigger("FirstCrown");
  if (phase == 5) bgAnimator->SetTrigger("SecondCrown");
  // Phase 2 leaves the bubbles at 10; they rise to 100 with the third star.
  if (phase == 1) air_.particleBubble->maxParticles = 10;
  if (phase == 3) air_.particleBubble->maxParticles = 100;
  air_.Reach(phase);
}

void PopularActionPhaseThemes::OnActionPhase(int phase) {
  // The base is not called, so the star parts of this room are not switched on; its layers change
  // instead.
  if (phase == 1 || phase == 2) layers->Melt(phase);
}

void SummerActionPhaseThemes::OnActionPhase(int phase) {
  ActionPhaseBGMainGameController::OnActionPhase(phase);
  sky_.Reach(phase, *this);
}

void WorldCupThemesActionThemes::OnActionPhase(int phase) {
  // The goal is scored at each phase announced, also at those for which the base shows nothing.
  goal->Score();
  ActionPhaseBGMainGameController::OnActionPhase(phase);
}

void IndependenceDayAPThemes::OnActionPhase(int phase) {
  ActionPhaseBGMainGameController::OnActionPhase(phase);
  sky_.Reach(phase, *this);
}
void IndependenceDayAPThemes::OnTest() {
  // Runs the sky alone through the first two stars, without the parts that the base would switch
  // on.
  for (const int star : {1, 2}) sky_.Reach(star, *this);
}

void AutoScaleEffectWithScreenSize::OnCreated() {
  constexpr float kUsual = 1.7777778f;  // height to width
  const Vec2 screen = ScreenSize(), scale = object().LocalScale();
  // On a screen of 1080 by 1920 the factor is 1 and the width stays. On 1080 by 2400 it is
  // 1.7777778 * 0.45, so the effect becomes 0.8 times as wide; the height is not touched.
  if (scaleX) object().SetLocalScale({scale.x * kUsual * screen.x / screen.y, scale.y});
}

// ---- Setting one up

namespace Orvane::Cantrels {

Ref<ActionPhaseBGMainGameController> ThemeOfPlay() {
  // Null when no room is set up yet or when the current one is of another kind, so callers have to
  // check.
  return dynamic_cast<ActionPhaseBGMainGameController*>(CantrelGameplayData::Instance()->currentThemes.Get());
}

void SetUpTheme(SceneObject& themesParent) {
  constexpr float kUsualHeight = 19.2f;  // of the view, for which rooms are made
  // Emptied first, so that whoever waits for a room, as SongScreen does, does not take the
  // previous one for the new.
  CantrelGameplayData::Instance()->currentThemes = nullptr;
  if (const Camera* const view = themesParent.GetInParents<Camera>())
    themesParent.SetLocalScale(view->WorldRect().height / kUsualHeight);
  const auto pathOf = [](const std::string& theme) { return "ThemesActionPhase/" + theme; };
  const std::string chosen = pathOf(GlobalService::Instance()->actionPhaseThemes);
  const auto setUp = [parent = Ref(&themesParent)](Ref<Template> room) {
    // Loading ends later, and by then the screen may have been closed or the room may not have
    // been found.
    if (!room || !parent) return;
    // Most rooms are drawn ten times as large.
    SceneObject& theme = Instantiate(*room, parent.Get());
    const auto isNamed = [&](const char* name) { return theme.name().find(name) != std::string::npos; };
    // Part of the name is enough, so a longer name that contains one of these two also keeps full
    // size.
    theme.SetLocalScale(isNamed("DEFAULT") || isNamed("INDEPENDENCEDAY") ? 1 : 0.1f);
    CantrelGameplayData::Instance()->currentThemes = theme.Get<PlayTheme>();
    LogInfo(theme.name());
    // Announced after currentThemes is set, because listeners such as the start note read the
    // theme at once.
    MessageBus::Announce(Message(MessageBusType::finishInitThemes));
  };
  // A theme without a resource of its own gets the DEFAULT room.
  LoadResourceLater<Template>(HasResource(chosen) ? chosen : pathOf("DEFAULT"), setUp,
                              Ref<Tracked>(&themesParent));
}

}  // namespace Orvane::Cantrels
