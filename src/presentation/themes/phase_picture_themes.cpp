/*
 * Changes the room's picture with the phase, in two ways. PhasePictureTheme has a renderer for
 * each phase and fades the next one in while a copy of the last picture stands behind the change,
 * then leaves one renderer active. ThemeFaded hands the work to a MeltingLayers component that it
 * adds on creation. Either way a trial's end fades in layers of its own before EndTrial is called.
 */
#include "presentation/themes/phase_picture_themes.h"

#include "engine/data/describe.h"
#include "session/global_service.h"

DESCRIBE(PhasePictureTheme) {
  base<ThemeController>();
  field("effectsPhase", &PhasePictureTheme::effectsPhase);
  field("blurEffect", &PhasePictureTheme::blurEffect).Required();
  field("bgTrial", &PhasePictureTheme::bgTrial).Required();
}
DESCRIBE(ShapeOfYouTheme) {
  base<PhasePictureTheme>();
}
DESCRIBE(VisualTheme) {
  base<PhasePictureTheme>();
  field("auReacts", &VisualTheme::music_, &MusicPower::auReacts);
  field("frame2Visual", &VisualTheme::music_, &MusicPower::frame2Visual);
  field("powerFFT", &VisualTheme::music_, &MusicPower::powerFFT);
}
DESCRIBE(ThemeFaded) {
  base<ThemeController>();
  field("bgVS", &ThemeFaded::bgVS).Required();
  field("effectsPhase", &ThemeFaded::effectsPhase);
  field("blurEffect", &ThemeFaded::blurEffect);
  field("blurTrialThemes", &ThemeFaded::blurTrialThemes);
}

void PhasePictureTheme::OnEnabled() {
  blurEffect->object().SetActive(false);
  bgTrial->object().SetActive(false);
  ThemeController::OnEnabled();
}

void PhasePictureTheme::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (GlobalService::IsMoodChangeAvailable()) return;  // then the room is the moods'
  if (phase && *phase >= 1 && *phase <= lastPhase_) OnChangeBGPhase(*phase);
}

// Phases outside the list take the nearest picture: with three pictures, phase 5 gives the last
// and -1 the first. An empty list gives null.
SpriteRenderer* PhasePictureTheme::PictureOf(int phase) const {
  return effectsPhase.empty()
             ? nullptr
             : effectsPhase[size_t(std::clamp(phase, 0, int(effectsPhase.size()) - 1))].Get();
}

void PhasePictureTheme::OnChangeBGPhase(int phase) {
  // A fade still running is finished first. Its onFadeComplete, coming later with the old phase,
  // would switch off the picture that is fading in now.
  changeTween.Complete();
  curPhase = phase;
  SpriteRenderer* const next = PictureOf(phase);
  if (!next) return;
  blurEffect->sprite = PictureOf(phase - 1)->sprite;
  blurEffect->SetEnabled(true);
  // The object was made inactive on enabling and after each fade, so enabling the renderer alone
  // would show nothing.
  blurEffect->object().SetActive(true);
  changeTween = FadeIn(*next, phaseFade_);
  changeTween.OnComplete([this, phase] { onFadeComplete(phase); });
}

void PhasePictureTheme::onFadeComplete(int phase) const {
  blurEffect->object().SetActive(false);
  const SpriteRenderer* const shown = PictureOf(phase);
  // Compares pictures, not indices, because a phase past the end still shows the last one.
  for (const Ref<SpriteRenderer>& picture : effectsPhase) picture->object().SetActive(picture.Get() == shown);
}

void PhasePictureTheme::ShowBlurBG(const std::function<void()>& completed) {
  if (const SpriteRenderer* const shown = PictureOf(curPhase)) bgTrial->sprite = shown->sprite;
  FadeIn(*bgTrial, trialFade_).OnComplete([this, completed] { EndTrial(completed); });
}

void VisualTheme::OnEnabled() {
  PhasePictureTheme::OnEnabled();
  music_.Begin();
}

// ---- Layers that melt away

void ThemeFaded::OnCreated() {
  ThemeController::OnCreated();
  // MeltingLayers hides its layers when enabled, so it needs the list before that.
  layers_ = object().Add<MeltingLayers>([this](MeltingLayers& made) {
    made.bgVS = bgVS;
    made.effectsPhase = effectsPhase;
    made.blurEffect = blurEffect;
  });
}

void ThemeFaded::OnChangeActionPhase(Message& message) {
  const int* const phase = message.data.As<int>();
  if (phase && (*phase == 1 || *phase == 2)) layers_->Melt(*phase);
}

void ThemeFaded::ShowBlurBG(const std::function<void()>& completed) {
  // Without layers no tween would ever report its end, so the trial ends here.
  if (blurTrialThemes.empty()) return EndTrial(completed);
  for (const Ref<SpriteRenderer>& layer : blurTrialThemes) {
    layer->SetEnabled(true);
    TweenAlpha(*layer, 1, fadeOutDuration).OnComplete([this, completed] { EndTrial(completed); });
  }
}
