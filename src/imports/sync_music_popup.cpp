/*
 * Measures the delay of the sound with a looping beat and a point that crosses a bar once in each
 * loop. A tap, the slider and the step buttons all end in SetValue, which keeps the value in range
 * and refreshes the display. OnSet loads the kept delays, OnAfterShow starts the beat after a
 * pause, and StopBeat ends it when the popup hides or the game goes to the background. The new
 * delay is written to the preferences only by ButtonDone_OnClick.
 */
#include "imports/sync_music_popup.h"

#include <algorithm>

#include "audio/output_delay.h"
#include "audio/play_song_preview_manager.h"
#include "base/game_const.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"

DESCRIBE(SyncMusicPopup) {
  using Popup = SyncMusicPopup;
  base<SVView>();
  field("audioSource", &Popup::audioSource).Required();
  field("scrollbar", &Popup::scrollbar).Required();
  field("minValue", &Popup::minValue);
  field("maxValue", &Popup::maxValue);
  field("stepValue", &Popup::stepValue);
  field("syncTimeTxt", &Popup::syncTimeTxt).Required();
  field("leftPos", &Popup::leftPos).Required();
  field("rightPos", &Popup::rightPos).Required();
  field("startPos", &Popup::startPos).Required();
  field("runningPoint", &Popup::runningPoint).Required();
  field("runningImg", &Popup::runningImg).Required();
  field("yellowLine", &Popup::yellowLine).Required();
  field("yellowLineImg", &Popup::yellowLineImg).Required();
  field("confirmPopup", &Popup::confirmPopup).Required();
  field("hideToggle", &Popup::hideToggle).Required();
  method("OnClickPinkGround", &Popup::OnClickPinkGround);
  method("OnScrollbarChange", &Popup::OnScrollbarChange);
  method("OnChangeHideToggle", &Popup::OnChangeHideToggle);
  method("OnDcrDown", &Popup::OnDcrDown);
  method("OnDcrUp", &Popup::OnDcrUp);
  method("OnIcrDown", &Popup::OnIcrDown);
  method("OnIcrUp", &Popup::OnIcrUp);
  method("ButtonReset_OnClick", &Popup::ButtonReset_OnClick);
  method("ButtonDone_OnClick", &Popup::ButtonDone_OnClick);
  method("ClosePopup", &Popup::ClosePopup);
  method("YesChange", &Popup::YesChange);
  method("NoChange", &Popup::NoChange);
  method("ShowSample", &Popup::ShowSample);
}

namespace {

constexpr int kHintsShown = 3;  // so often the home screen speaks of headsets

// To another opacity, where it stands.
Tween Fade(Image& image, float alpha, float seconds) {
  return TweenValue(
      image, [&image] { return Vec4{image.colour.a}; }, [&image](Vec4 value) { image.colour.a = value.x; },
      Vec4{alpha}, seconds);
}

}  // namespace

float& SyncMusicPopup::DefaultValue() {
  // Asked anew at each call, so the answer changes when a headset is plugged in. It is a reference
  // because the reset writes through it.
  return GetOutputDelay().isHeadset ? defaultValueHeadset : defaultValueNormal;
}

// ---- The beat

void SyncMusicPopup::OnSet(const Any&) {
  confirmPopup->SetActive(false);
  yellowLineImg->colour.a = 0;
  dcrPress = icrPress = false;
  Preferences& kept = preferences();
  // Whoever has opened this popup needs no more hints, so the count is raised to its limit; a
  // higher count stays.
  if (kept.GetInt(GameConst::HEADSET_LIMIT) < kHintsShown) kept.SetInt(GameConst::HEADSET_LIMIT, kHintsShown);
  // Both are loaded, so that there is a value to compare with if the output changes while the
  // popup is open.
  defaultValueNormal = OutputDelay::Of(false).seconds;
  defaultValueHeadset = OutputDelay::Of(true).seconds;
  OnChangeHideToggle(hideToggle->IsOn());
  currentValue = DefaultValue();
  runningPoint->SetLocalPosition(startPos->LocalPosition());
  UpdateSyncLine();
}

void SyncMusicPopup::OnAfterShow() {
  SVView::OnAfterShow();
  PlaySongPreviewManager::Instance()->BeSilent();
  StartAudioIn(1);
}

void SyncMusicPopup::OnBeforeHide() {
  SVView::OnBeforeHide();
  StopBeat();
}

void SyncMusicPopup::StartAudioIn(float seconds) {
  // A start still waiting is dropped, so two quick calls give one beat.
  StopRoutine(start_);
  start_ = StartRoutine(StartAudio(seconds));
}

Routine SyncMusicPopup::StartAudio(float delay) {
  co_await Seconds(delay);
  // The point needs one clip length from left to right: a bar 800 wide and a clip of 2 s give 400
  // a second.
  speed = (rightPos->LocalPosition().x - leftPos->LocalPosition().x) / audioSource->clip()->length();
  // Set back in the same go as the sound starts, since the tap is measured by where the point
  // stands.
  runningPoint->SetLocalPosition(startPos->LocalPosition());
  audioSource->Play();
  startMoving = true;
}

void SyncMusicPopup::StopBeat() {
  // Without this a beat that is still waiting would begin after the popup has gone.
  StopRoutine(start_);
  seq.Kill();
  audioSource->Stop();
  startMoving = false;
}

// A window that is minimised tells so twice, and so does one that returns.
void SyncMusicPopup::OnAway(bool isAway) {
  if (!IsShown()) return;
  if (isAway) {
    StopBeat();
  } else if (!startMoving) {
    StartAudioIn(0.2f);
  }
}

void SyncMusicPopup::OnFixedFrame() {
  if (startMoving) {
    float x = runningPoint->LocalPosition().x + Clock::kFixedStep * speed;
    const float left = leftPos->LocalPosition().x, right = rightPos->LocalPosition().x;
    // The width is taken off, not the point set to the left end, so it keeps what it ran too far
    // and stays with the loop: on a bar from -400 to 400, 403 becomes -397.
    if (x >= right) x -= right - left;
    runningPoint->SetLocalPosition({x, 0, 0});
  }
  if (!dcrPress && !icrPress) return;
  // The press itself has already made one step. After half a second of holding, each fixed frame
  // makes another.
  if (counter < HOLD_TIME) {
    counter += Clock::kFixedStep;
  } else {
    Change(icrPress ? stepValue : -stepValue);
  }
}

void SyncMusicPopup::OnChangeHideToggle(bool isHidden) {
  runningImg->SetEnabled(!isHidden);
}

// ---- The value

void SyncMusicPopup::SetValue(float value) {
  currentValue = std::clamp(value, minValue, maxValue);
  UpdateSyncLine();
}

void SyncMusicPopup::UpdateSyncLine() {
  // Set silently, so that the slider doesn't report its new place back through OnScrollbarChange.
  scrollbar->SetSilently(std::clamp(MapToScrollValue(), 0.f, 1.f));
  syncTimeTxt->SetText(ToText(currentValue, 3));
}

void SyncMusicPopup::OnClickPinkGround() {
  // Without a running beat the place of the point says nothing about the delay.
  if (!startMoving) return;
  const Vec3 tapped = runningPoint->LocalPosition();
  // A mark still fading from the tap before would otherwise work on the same opacity.
  seq.Kill();
  yellowLine->SetLocalPosition(tapped);
  seq = Sequence(*this);
  seq.Append(Fade(*yellowLineImg, 1, 0.035f)).AppendInterval(1).Append(Fade(*yellowLineImg, 0, 1.25f));
  const float left = leftPos->LocalPosition().x;
  // On a bar from -400 to 400 a tap at -304 is a share of 96 / 800 = 0.12; with a range from 0 to
  // 1 that is a delay of 0.12 s.
  SetValue(MapToCurValue((tapped.x - left) / (rightPos->LocalPosition().x - left)));
}

void SyncMusicPopup::OnScrollbarChange(float value) {
  SetValue(MapToCurValue(value));
}

void SyncMusicPopup::OnDcrDown() {
  // While one button is held the other is ignored, so the repeat in OnFixedFrame has a single
  // direction.
  if (icrPress) return;
  ButtonDecrease_OnClick();
  dcrPress = true;
}
void SyncMusicPopup::OnIcrDown() {
  if (dcrPress) return;
  ButtonIncrease_OnClick();
  icrPress = true;
}
void SyncMusicPopup::OnDcrUp() {
  dcrPress = false;
  counter = 0;
}
void SyncMusicPopup::OnIcrUp() {
  icrPress = false;
  counter = 0;
}

void SyncMusicPopup::ButtonReset_OnClick() {
  DefaultValue() = GetOutputDelay().usual;
  SetValue(DefaultValue());
}

// ---- Leaving

void SyncMusicPopup::ButtonDone_OnClick() {
  // Kept under the preference of the output in use at this moment, so headset and speaker don't
  // overwrite each other.
  preferences().SetFloat(GetOutputDelay().preference, currentValue);
  preferences().Save();
  OnClose();
}

void SyncMusicPopup::ClosePopup() {
  // Compared with a tolerance, since the value may have gone through the slider's share and back
  // and differ by rounding.
  if (std::abs(currentValue - DefaultValue()) <= TOLERANCE) return OnClose();
  // Pressing back again while the question is open neither closes the popup nor restarts the
  // animation.
  if (confirmPopup->IsActive()) return;
  confirmPopup->SetActive(true);
  confirmPopup->SetLocalScale(0);
  TweenScale(*confirmPopup, 1, 0.25f).SetEase(Ease::OutBack).SetRealTime();
}

// A tap 0.12 s after the beat, just now.
void SyncMusicPopup::ShowSample() {
  OnSet({});
  runningPoint->SetLocalPosition({rightPos->LocalPosition().x * 0.12f, 0, 0});
  // OnClickPinkGround ignores taps while nothing moves, so movement is switched on for the call.
  // Switched off again, the point stays still for the picture.
  startMoving = true;
  OnClickPinkGround();
  startMoving = false;
}
