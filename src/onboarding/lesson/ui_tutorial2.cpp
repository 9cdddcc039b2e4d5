/*
 * Shows the words, the dimness and the flashing line over the field, driven by the field's events
 * and by calls such as ShowPhase and ShowCount. An active mask means the step phase, in which the
 * words stand in text; afterwards a miss is answered in textSafetyNet. Both share the strip bgTxt,
 * so its running tweens are killed before it is set anew. ShowPhase begins the step phase and
 * starts listening for tile hits, and the end of the round or the skip button stops that
 * listening.
 */
#include "onboarding/lesson/ui_tutorial2.h"

#include "analytics/analytics_helper.h"
#include "base/preference_keys.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/scene/scenes.h"
#include "onboarding/lesson/first_lesson.h"
#include "presentation/cosmetics/theme_controller.h"
#include "ui/fitting/orv_helpers.h"
#include "ui/text/fill_text.h"

using Orvane::Utils::AnalyticsHelper;

DESCRIBE(UITutorial2) {
  field("mask", &UITutorial2::mask).Required();
  field("image", &UITutorial2::image).Required();
  field("buttonSkip", &UITutorial2::buttonSkip).Required();
  field("uiSongTitle", &UITutorial2::uiSongTitle);
  field("text", &UITutorial2::text).Required();
  field("textSafetyNet", &UITutorial2::textSafetyNet).Required();
  field("bgTxt", &UITutorial2::bgTxt).Required();
  field("sayings", &UITutorial2::sayings).Required();
  field("score", &UITutorial2::score);
  method("SkipButton_OnClick", &UITutorial2::SkipButton_OnClick);
  method("ShowSample", &UITutorial2::ShowSample);
  method("ShowSampleLong", &UITutorial2::ShowSampleLong);
}

namespace {

constexpr float kWordsCome = 0.175f, kDimnessLifts = 0.35f, kStripAlpha = 0.65f, kDimness = 0.6f;
constexpr float kRowMargin = 1.2f;  // of the tile's height

// By the tile that was missed.
const char* SafetyNetFor(const TileBase* missed) {
  // No missed tile, a tile without note data and the remaining note types all end at the general
  // words.
  if (missed && missed->noteData) {
    switch (missed->noteData->type) {
      case Cantrel::NoteDataType::Multi: return "TapHold";
      case Cantrel::NoteDataType::Dual_Multi: return "TapHoldBoth";
      case Cantrel::NoteDataType::Dual_Single: return "TapBoth";
      default: break;
    }
  }
  return "TapToContinue";
}

}  // namespace

void UITutorial2::OnCreated() {
  GamePlayCore* const field = GamePlayCore::Instance().Get();
  // Without a field, as a sample may be shown, there is nothing to listen to.
  if (!field) return;
  field->OnGameFirstStart.Add(this, &UITutorial2::DisableSkipButton);
  field->OnContinueGame.Add(this, &UITutorial2::TapWhenDie);
  field->OnGameEndRound.Add(this, &UITutorial2::OnGameEndRound);
  field->OnAudioResume.Add(this, &UITutorial2::OnResume);
}

void UITutorial2::OnDisabled() {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  if (!field) return;
  field->OnGameFirstStart.Remove(this, &UITutorial2::DisableSkipButton);
  field->OnContinueGame.Remove(this, &UITutorial2::TapWhenDie);
  field->OnGameEndRound.Remove(this, &UITutorial2::OnGameEndRound);
  field->OnAudioResume.Remove(this, &UITutorial2::OnResume);
}

// The note that the field shows after a break says the same.
void UITutorial2::OnPaused(bool isPaused) {
  const Ref<GamePlayCore> field = GamePlayCore::GetInstance(false);
  // Only the way back counts. OnFocused hands over the opposite of its flag, so regaining focus
  // arrives here as the end of a pause.
  if (!isPaused && field && field->noteResume && field->noteResume->object().IsActiveInHierarchy())
    OnResume();
}

void UITutorial2::OnFirstFrame() {
  if (!GamePlayCore::Instance()) return;
  // With no lesson to teach, the words' canvas is turned off as well as this object.
  if (!FirstLesson::IsTaught()) {
    sayings->object().SetActive(false);
    return object().SetActive(false);
  }
  const bool canSkip = ConfigManager::Instance()->configsFrb->tutorialFlow().skipTutorial;
  buttonSkip->SetActive(canSkip);
  if (canSkip && uiSongTitle) uiSongTitle->SetActive(false);
}

// ---- Words

void UITutorial2::FadeWords(TextOrv& words, float to, float seconds) {
  // Two fades on the same words would both write the alpha. The new one starts from the present
  // value, so words caught at 0.4 go on from 0.4 without a jump.
  KillTweens(words);
  TweenNumber(words, words.colour.a, to, seconds,
              [&words](float alpha) { OrvHelpers::SetAlpha(words, alpha); });
}

// Tiles that fall pass in front of the words.
void UITutorial2::PlaceSayings() {
  constexpr int kBehindTiles = -20, kAbove = 16;
  const GamePlayCore* const field = GamePlayCore::Instance().Get();
  // Asked anew whenever words come, because isPlaying changes between them; without a field the
  // words stand above.
  sayings->sortingOrder = field && field->isPlaying ? kBehindTiles : kAbove;
}

void UITutorial2::Say(const char* words) {
  // A count may repeat the same words many times over. Without this test each call would set the
  // alpha back to 0 and the words would never finish coming.
  if (text->Text() == words) return;
  PlaceSayings();
  text->SetText(words);
  OrvHelpers::SetAlpha(*text, 0);
  FadeWords(*text, 1, kWordsCome);
  KillTweens(*bgTxt);
  OrvHelpers::SetAlpha(*bgTxt, kStripAlpha);
}

void UITutorial2::SayNothing() {
  // Emptied and not just faded: Say compares with this text, so the same words can be said again
  // afterwards.
  text->SetText("");
  KillTweens(*bgTxt);
  OrvHelpers::SetAlpha(*bgTxt, 0);
}

void UITutorial2::ShowTapNow() {
  Say(Localization::Get("TapNow").c_str());
}

void UITutorial2::ShowCount(float seconds) {
  constexpr float kAhead = 2, kNow = 0.2f;
  // From 2 s ahead to 0.2 s past the moment there is something to say: 1.3 gives "2", 0.9 gives
  // "1", 0.1 gives the call to tap, and kNoCount gives silence.
  if (seconds > kAhead || seconds < -kNow) return SayNothing();
  if (seconds <= kNow) return ShowTapNow();
  Say(FillText("TapIn", "{0}", std::to_string(int(std::ceil(seconds)))).c_str());
}

void UITutorial2::TextReady() {
  constexpr float kBig = 1.5f, kShown = 1.2f;
  SayNothing();
  const auto show = [this] {
    text->object().SetLocalScale(kBig);
    text->SetText(Localization::Get("GetReady"));
  };
  const auto fade = [words = text.Get()](float alpha) { OrvHelpers::SetAlpha(*words, alpha); };
  // The text is empty during the first fade, which leaves a pause of 0.2 s and brings the alpha to
  // 0 before show changes words and size. Then the words come in 0.1 s, shrink from 1.5 to 1 in
  // 0.35 s, stay for 1.2 s and go in 0.2 s, about 2 s in all.
  Sequence(*this)
      .Append(TweenNumber(*text, 1, 0, 0.2f, fade))
      .AppendCall(show)
      .Append(TweenNumber(*text, 0, 1, 0.1f, fade))
      .Append(TweenScale(text->object(), 1, 0.35f))
      .AppendInterval(kShown)
      .Append(TweenNumber(*text, 1, 0, 0.2f, fade));
}

void UITutorial2::TapWhenDie() {
  // In the step phase the tile to tap is already lit, so the short call is enough and the safety
  // net stays unused.
  if (IsInStepPhase()) return ShowTapNow();
  PlaceSayings();
  textSafetyNet->SetText(Localization::Get(SafetyNetFor(GamePlayCore::Instance()->lastDieTile.Get())));
  OrvHelpers::SetAlpha(*textSafetyNet, 0);
  FadeWords(*textSafetyNet, 1, kWordsCome);
  KillTweens(*bgTxt);
  TweenNumber(*bgTxt, 0, kStripAlpha, kWordsCome,
              [strip = bgTxt.Get()](float alpha) { OrvHelpers::SetAlpha(*strip, alpha); });
}

// The touch that goes on takes the words away.
void UITutorial2::OnResume() {
  if (IsInStepPhase()) return SayNothing();
  // Nothing to take away, and the strip may belong to other words. An alpha of 0 isn't proof
  // enough, since a fade that has just begun also stands at 0.
  if (textSafetyNet->colour.a == 0 && !IsTweening(*textSafetyNet)) return;
  PlaceSayings();
  FadeWords(*textSafetyNet, 0, kWordsCome);
  KillTweens(*bgTxt);
  TweenNumber(*bgTxt, bgTxt->colour.a, 0, kWordsCome,
              [strip = bgTxt.Get()](float alpha) { OrvHelpers::SetAlpha(*strip, alpha); });
}

// ---- The step phase

void UITutorial2::ShowPhase(Vec3 tileCentre, float tileHeight) {
  if (std::exchange(phase1Shown, true)) return;
  // By the camera: the interface follows it only at the end of the frame.
  GamePlayCore* const field = GamePlayCore::Instance().Get();
  const Camera& view = field ? *field->cam : *Camera::Main();
  // The camera's size is half the height it sees. With an interface 1920 high and a size of 8, a
  // unit is 120: a tile centre 3 below the camera puts the row at -360, and a tile 4 high makes it
  // 4 * 120 * 1.2 = 576 high.
  const float perUnit = RectOf(object()).Height() / (2 * view.size);
  UiRect& row = RectOf(*mask);
  row.position = {0, (tileCentre.y - view.object().Position().y) * perUnit};
  row.SetSize({RectOf(object()).Width(), tileHeight * perUnit * kRowMargin});
  // From here IsInStepPhase holds, which changes what TapWhenDie, OnResume and OnGameEndRound do.
  mask->SetActive(true);
  TweenNumber(*image, 0, kDimness, kDimnessLifts, [dim = image.Get()](float alpha) { dim->alpha = alpha; });
  if (field) field->OnTileHit_PointerDown.Add(this, &UITutorial2::OnTileHit);
  ShowTapNow();
}

void UITutorial2::LiftDimness() {
  if (image->alpha == 0 && !IsTweening(*image)) return;  // a quick finger comes before it does
  // The dimming may still be under way; it is stopped and lifted from where it stands. The mask
  // stays active, so the step phase goes on.
  KillTweens(*image);
  TweenNumber(*image, image->alpha, 0, kDimnessLifts,
              [dim = image.Get()](float alpha) { dim->alpha = alpha; });
}

void UITutorial2::HidePhase() {
  FadeWords(*text, 0, kLeaves);
  KillTweens(*bgTxt);
  TweenNumber(*bgTxt, bgTxt->colour.a, 0, kLeaves,
              [strip = bgTxt.Get()](float alpha) { OrvHelpers::SetAlpha(*strip, alpha); });
  TweenNumber(*image, image->alpha, 0, kLeaves, [dim = image.Get()](float alpha) { dim->alpha = alpha; });
  // Set by the first hit that finds the line; without one the line was never coloured.
  if (!themeSprite) return;
  KillTweens(*themeSprite);
  // The flash ends in white, not in the theme's colour, so that has to be put back, and after the
  // kill, or a running flash would paint over it.
  themeSprite->colour = lineColour_;
}

void UITutorial2::OnGameEndRound(int) {
  constexpr float kComes = 1;
  if (!IsInStepPhase()) return;
  // Also stops the strip's tween, so that the alpha set below stays. Say isn't used because these
  // words come more slowly and report the start of the song once they are there.
  SayNothing();
  text->SetText(Localization::Get("LessonDone"));
  OrvHelpers::SetAlpha(*bgTxt, kStripAlpha);
  KillTweens(*text);
  TweenNumber(*text, 0, 1, kComes, [words = text.Get()](float alpha) {
    OrvHelpers::SetAlpha(*words, alpha);
  }).OnComplete([this] { TellSongStart(); });
  // Hits in the song itself no longer flash the line.
  GamePlayCore::Instance()->OnTileHit_PointerDown.Remove(this, &UITutorial2::OnTileHit);
  if (score) score->ResetScore();
}

void UITutorial2::TellSongStart() const {
  if (!IsNewUser()) return;
  AnalyticsHelper::Instance().LogNormalAnalytic("FN Song Start Tutorial", "From", "Origin");
  AnalyticsHelper::Instance().LogNormalAnalytic("FN Song Start All", "From", "Tutorial");
}

void UITutorial2::SkipButton_OnClick() {
  DisableSkipButton();
  // Ends the step phase before the field is told: an end of round raised by SkipTutorial would
  // then leave OnGameEndRound at its first test, without the closing words or a second report.
  mask->SetActive(false);
  GamePlayCore& field = *GamePlayCore::Instance();
  field.SkipTutorial();
  TextReady();
  field.OnTileHit_PointerDown.Remove(this, &UITutorial2::OnTileHit);
  AnalyticsHelper::Instance().LogNormalAnalytic("skip_tutorial_click");
  TellSongStart();
}

// ---- The line

SpriteRenderer* UITutorial2::PerfectLine() {
  // Looked up at the first hit and kept, with its colour noted before a flash alters it. A search
  // that fails is tried again at the next hit.
  if (themeSprite) return themeSprite.Get();
  const Ref<ThemeController> theme = FindOfType<ThemeController>();
  if (!theme || !theme->PerfectLine()) return nullptr;
  themeSprite = theme->PerfectLine()->GetInChildren<SpriteRenderer>(true);
  if (themeSprite) lineColour_ = themeSprite->colour;
  return themeSprite.Get();
}

void UITutorial2::OnTileHit(TileBase&, Vec3) {
  constexpr Vec4 kHit{0, 1, 0, 0.8f}, kRest{1, 1, 1, 0.8f};
  SpriteRenderer* const line = PerfectLine();
  if (!line) return;
  // A quick second hit starts the flash afresh: green in 0.15 s, held for 0.5 s, white in 0.3 s.
  KillTweens(*line);
  const auto get = [line] { return Vec4{line->colour.r, line->colour.g, line->colour.b, line->colour.a}; };
  const auto set = [line](Vec4 to) { line->colour = {to.x, to.y, to.z, to.w}; };
  Sequence(*line)
      .Append(TweenValue(*line, get, set, kHit, 0.15f))
      .AppendInterval(0.5f)
      .Append(TweenValue(*line, get, set, kRest, 0.3f));
}

// ---- Samples

void UITutorial2::ShowSample() {
  // Works once, as ShowPhase does.
  ShowPhase(object().Position() + Vec3(0, -4.8f), 4.8f);
}
void UITutorial2::ShowSampleLong() {
  mask->SetActive(false);
  textSafetyNet->SetText(Localization::Get("TapHoldBoth"));
  OrvHelpers::SetAlpha(*textSafetyNet, 1);
  SayNothing();
  // Must follow SayNothing, which makes the strip invisible.
  OrvHelpers::SetAlpha(*bgTxt, kStripAlpha);
}
