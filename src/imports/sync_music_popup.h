#pragma once

#include "engine/sound/source.h"
#include "engine/ui/controls.h"
#include "navigation/view_stack/sv_view.h"
#include "ui/text/text_orv.h"

// Lets the player find out how late the sound is heard: a beat plays, a point runs along a bar in time with
// it, and a tap on the beat marks the delay. Headsets have a delay of their own.
class SyncMusicPopup : public SVView {
  DESCRIBED;

 public:
  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnBeforeHide() override;
  void OnFixedFrame() override;
  void OnPaused(bool isPaused) override { OnAway(isPaused); }
  void OnFocused(bool isFocused) override { OnAway(!isFocused); }
  void OnKeyBack() override { ClosePopup(); }

  void OnClickPinkGround();  // a tap on the beat
  void OnScrollbarChange(float value);
  void OnChangeHideToggle(bool isHidden);
  void ButtonDecrease_OnClick() { Change(-stepValue); }
  void ButtonIncrease_OnClick() { Change(stepValue); }
  void OnDcrDown();
  void OnDcrUp();
  void OnIcrDown();
  void OnIcrUp();
  void ButtonReset_OnClick();

  void ButtonDone_OnClick();
  void ClosePopup();  // asks first when there is a change to lose
  void YesChange() { ButtonDone_OnClick(); }
  void NoChange() { OnClose(); }

  void ShowSample();

 private:
  static constexpr float TOLERANCE = 0.0001f;  // less is no change
  static constexpr float HOLD_TIME = 0.5f;     // until a held button repeats

  float& DefaultValue();  // of what plays now
  void Change(float step) { SetValue(currentValue + step); }
  void SetValue(float value);
  void UpdateSyncLine();
  float MapToScrollValue() const { return (currentValue - minValue) / (maxValue - minValue); }
  float MapToCurValue(float share) const { return minValue + (maxValue - minValue) * share; }

  void StartAudioIn(float seconds);
  Routine StartAudio(float delay);
  void StopBeat();
  void OnAway(bool isAway);

  Ref<AudioSource> audioSource;  // of the beat, which loops
  Ref<Slider> scrollbar;
  float minValue = 0, maxValue = 1, stepValue = 0.01f;  // seconds
  Ref<TextOrv> syncTimeTxt;
  Ref<SceneObject> leftPos, rightPos, startPos;  // on the point's way
  Ref<SceneObject> runningPoint, yellowLine;     // the latter marks the last tap
  Ref<Image> runningImg, yellowLineImg;
  Ref<SceneObject> confirmPopup;
  Ref<Toggle> hideToggle;

  float defaultValueNormal = 0, defaultValueHeadset = 0;  // as they are kept
  float currentValue = 0;
  float speed = 0;  // of the point, for a second
  bool startMoving = false;
  bool dcrPress = false, icrPress = false;
  float counter = 0;  // seconds for which a button has been held
  Sequence seq;       // of the mark
  RoutineHandle start_;
};
