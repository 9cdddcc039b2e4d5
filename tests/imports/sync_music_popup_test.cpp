/*
 * Opens the popup for the sound delay in a running test app and works it with fingers, buttons and
 * direct calls, then compares the shown value with what is stored. The fixture's Open() has to
 * come first, since the other helpers reach through the popup it finds. Time moves only by the
 * frames the tests ask for, so a touch can be placed to a fraction of a frame. Plain output and
 * headset are stored under keys of their own.
 */
#include <gtest/gtest.h>

#include "engine/app/test_app.h"
#include "engine/draw/camera.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "imports/sync_music_popup.h"
#include "navigation/view_stack/sv_root.h"
#include "services/sound_devices.h"

namespace {

class Calibration : public testing::Test {
 protected:
  void Open() {
    SV_Root::Instance()->LoadPopup("SyncMusicPopup");
    app_.run(0.5);
    popup_ = dynamic_cast<SyncMusicPopup*>(SV_Root::Instance()->top());
    ASSERT_TRUE(popup_);
  }
  SceneObject& Part(const std::string& name) { return *popup_->object().FindBelow(name); }
  std::string Shown() { return Part("Value").Get<Label>()->Text(); }
  AudioSource& Beat() { return *popup_->object().Get<AudioSource>(); }
  bool IsOpen() { return SV_Root::Instance()->HavePopup(); }
  bool Asks() { return Part("Confirm").IsActive(); }
  void Press(const std::string& name) {
    Part(name).Get<Button>()->Click();
    app_.run(0.5);
  }
  // Only lays the finger down; the caller has to lift it.
  void FingerOn(const std::string& name) {
    const Vec3 place = SV_Root::Instance()->camera->ToScreen(Part(name).Position());
    FingerDown(1, {place.x, place.y});
  }
  // One frame of so many a second.
  void Frame(int rate) {
    // A step alone lasts 1/60 s, so the difference is added first: 1/60 s more at 30 frames a
    // second, and about 0.01 s less at 144.
    app_.hitch(1.0 / rate - 1.0 / 60);
    app_.step();
  }

  TestApp app_;
  Ref<SyncMusicPopup> popup_;
};

}  // namespace

TEST_F(Calibration, ATapOnWhatIsHeardMarksTheDelay) {
  for (const int rate : {30, 60, 144}) {
    SCOPED_TRACE(rate);
    Open();
    while (!Beat().IsPlaying()) Frame(rate);
    // The loop stops so that the next frame, which brings the touch, is at most half a frame from
    // 2.12 s. At 30 frames a second that is 0.017 s, within the 0.02 allowed. The two whole
    // seconds fall on a beat, which leaves 0.12.
    const double began = Time().RealTime();
    while (Time().RealTime() + 1.5 / rate < began + 2.12) Frame(rate);  // the touch comes with the next one
    FingerOn("Beat");
    Frame(rate);
    FingerUp(1);
    EXPECT_NEAR(std::stof(Shown()), 0.12, 0.02);
    Press("Done");
    EXPECT_FALSE(IsOpen());
    EXPECT_NEAR(preferences().GetFloat("NORMAL_SYNC"), 0.12, 0.02);
    // The next rate has to start without a stored delay.
    preferences().Delete("NORMAL_SYNC");
  }
}

TEST_F(Calibration, EachOutputKeepsItsOwnDelay) {
  Open();
  EXPECT_EQ(Shown(), "0.030");
  Press("Close");
  EXPECT_FALSE(IsOpen());

  soundDevices().Add("Buds;TYPE_BLUETOOTH_A2DP");
  Open();
  EXPECT_EQ(Shown(), "0.500");
  // A changed value makes "Close" ask first, while the unchanged one above closed at once.
  popup_->OnScrollbarChange(0.25f);
  Press("Close");
  EXPECT_TRUE(Asks());
  Press("Yes");
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(preferences().GetFloat("HEADSET_SYNC"), 0.25f);
  EXPECT_FALSE(preferences().Has("NORMAL_SYNC"));

  // A reset shows the default but isn't stored by "Close", which doesn't ask either: 0.25 stays.
  Open();
  Press("Reset");
  EXPECT_EQ(Shown(), "0.500");
  Press("Close");
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(preferences().GetFloat("HEADSET_SYNC"), 0.25f);
}

TEST_F(Calibration, AHeldButtonGoesOnByItself) {
  Open();
  FingerOn("Plus");
  app_.step();
  // One press adds 0.010 at once. Nothing more follows for 0.45 s, then it repeats until it stops
  // at 1.000.
  EXPECT_EQ(Shown(), "0.040");
  app_.run(0.45);
  EXPECT_EQ(Shown(), "0.040");
  app_.run(3);
  EXPECT_EQ(Shown(), "1.000");
  FingerUp(1);
  app_.step();
  // Down and up without a frame between them still count as one step, and the second that follows
  // shows that no repeat was left running.
  popup_->OnDcrDown();
  popup_->OnDcrUp();
  app_.run(1);
  EXPECT_EQ(Shown(), "0.990");
}

TEST_F(Calibration, TheBeatRestsWhileNobodyListens) {
  Open();
  // The popup is closed before its beat has begun, and the beat mustn't start later by itself.
  popup_->OnClose();  // before the first beat
  app_.run(2);
  EXPECT_FALSE(Beat().IsPlaying());

  Open();
  app_.run(1);
  EXPECT_TRUE(Beat().IsPlaying());
  // Losing the focus and being paused come together, and are undone in the opposite order.
  popup_->OnFocused(false);
  popup_->OnPaused(true);
  app_.run(1);
  EXPECT_FALSE(Beat().IsPlaying());
  popup_->OnPaused(false);
  popup_->OnFocused(true);
  app_.run(0.3);
  EXPECT_TRUE(Beat().IsPlaying());
}
