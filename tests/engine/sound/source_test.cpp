/*
 * Plays clips through an AudioSource on a scene object and checks both what it reports and what
 * was recorded. Stage gives a test an app, an object with a source and a tone of 4 seconds at 0.5.
 * The source's state depends on its object, its clip, its group and the app's pause, and the tests
 * change these one after another while it plays.
 */
#include "engine/sound/source.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/object/object.h"
#include "engine/sound/listening.h"
#include "engine/sound/output.h"
#include "engine/time/clock.h"
#include "kit/sound_file.h"

using namespace engine;

namespace {

struct Stage {
  // The app stands first because the object and the source are made in it; the two references
  // below are bound in this order.
  TestApp app;
  SceneObject& object = SceneObject::Make("speaker");
  AudioSource& source = object.Add<AudioSource>();
  Stage() { source.SetClip(&MakeClip("tone", Tone(440, 4))); }

  // The step comes before the clearing, so that a change just made has taken effect and its last
  // sound isn't counted. The span looks into the recording itself, so use it before the app runs
  // again.
  std::span<const float> Hear(double seconds) {
    app.step();
    RecordedSound().clear();
    app.run(seconds);
    return RecordedSound();
  }
};

}  // namespace

TEST(AudioSource, FadesAsTheWindowIsHiddenAndAsItComesBack) {
  Stage stage;
  stage.source.Play();
  stage.Hear(0.3);
  SetPaused(true);
  // No time is run after SetPaused, so the fade has to be in the recording by the time that call
  // returns.
  EXPECT_LT(Peak(std::span<const float>(RecordedSound()).last(20)), 0.03);
  SetPaused(false);
  stage.app.run(0.3);
  EXPECT_NEAR(Peak(std::span<const float>(RecordedSound()).last(2000)), 0.5, 0.01);
  EXPECT_LT(SteepestStep(RecordedSound()), 0.06);
}

TEST(AudioSource, StandsInSceneFiles) {
  const std::string folder = testing::TempDir() + "brasswick-source-" + std::to_string(getpid());
  std::vector<float> samples(48000);
  Tone(440, 1, 48000, 1)->Read(0, samples);
  WriteFile(folder + "/sounds/tone.wav", EncodeSound(samples, 1, 48000, SoundFormat::Wav));
  WriteFile(folder + "/scenes/Room.xml", R"(<Scene>
  <Object name="Radio"><AudioSource clip="sounds/tone" volume="0.5" pitch="1.5" loop="true" group="room"/></Object>
  <Object name="Bell"><AudioSource clip="sounds/tone" playOnAwake="false"/></Object>
</Scene>)");
  {
    TestApp app({.firstScene = "Room", .contentFolder = folder});
    const AudioSource& radio = *FindObject("Radio")->Get<AudioSource>();
    EXPECT_TRUE(radio.IsPlaying());
    EXPECT_EQ(radio.group(), &GetAudioGroup("room"));
    EXPECT_FALSE(FindObject("Bell")->Get<AudioSource>()->IsPlaying());
    RecordedSound().clear();
    app.run(2);
    // The pitch of 1.5 turns 440 Hz into 660 and plays the clip of one second in 0.67, so two
    // seconds of sound need the loop. The volume halves the peak of 0.5.
    EXPECT_NEAR(MeasureHertz(RecordedSound()), 660, 2);
    EXPECT_NEAR(Peak(RecordedSound()), 0.25, 0.01);
    EXPECT_THAT(app.problems(), testing::IsEmpty());
  }
  // The app ended with the block above, so nothing reads from the folder any more.
  DeleteFolder(folder);
}

TEST(AudioSource, PlaysPausesAndStops) {
  Stage stage;
  AudioSource& source = stage.source;
  EXPECT_FALSE(source.IsPlaying());
  // UnPause goes on with what was paused; before the first Play there is nothing to go on with.
  source.UnPause();
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  stage.app.run(1);
  EXPECT_NEAR(source.time(), 1, 0.001);
  source.Pause();
  EXPECT_FALSE(source.IsPlaying());
  source.SetTime(3);
  source.UnPause();
  stage.app.run(0.5);
  EXPECT_NEAR(source.time(), 3.5, 0.001);
  // Play starts again from the beginning, even while the source is playing.
  source.Play();
  EXPECT_EQ(source.time(), 0);
  source.SetTime(90);
  // A time past the end becomes the length of the clip, 4, and the source stops there.
  EXPECT_EQ(source.time(), 4);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  stage.app.run(0.5);
  EXPECT_NEAR(source.time(), 0.5, 0.001);
  source.Stop();
  EXPECT_EQ(source.time(), 0);
  EXPECT_EQ(Peak(stage.Hear(0.2)), 0);
}

TEST(AudioSource, FallsSilentWithItsObjectAndWithItsClip) {
  Stage stage;
  stage.source.Play();
  EXPECT_GT(Peak(stage.Hear(0.1)), 0.4);
  stage.object.SetActive(false);
  EXPECT_EQ(Peak(stage.Hear(0.1)), 0);
  // Play does nothing while the object is inactive. The sound after SetActive comes from the
  // waking, not from this call.
  stage.source.Play();
  EXPECT_FALSE(stage.source.IsPlaying());
  stage.object.SetActive(true);  // it plays when it wakes
  EXPECT_GT(Peak(stage.Hear(0.1)), 0.4);
  DestroyAsset(*stage.source.clip());
  stage.app.step();
  EXPECT_EQ(Peak(stage.Hear(0.1)), 0);
}

TEST(AudioSource, FollowsRealTimeAndWaitsAsLongAsAsked) {
  Stage stage;
  Time().SetScale(0.2f);
  SetTestBuffers(256);
  RecordedSound().clear();
  stage.source.PlayDelayed(0.5);
  EXPECT_TRUE(stage.source.IsPlaying());
  stage.app.run(1.5);
  // Half a second of delay and one of playing make up the 1.5. If the source followed the scaled
  // time, just 0.3 seconds would have passed.
  EXPECT_NEAR(stage.source.time(), 1, 0.02);
  const auto& heard = RecordedSound();
  const auto first = std::find_if(heard.begin(), heard.end(), [](float sample) { return sample != 0; });
  // Two samples make a frame, hence the division by 2 before that by the rate.
  EXPECT_NEAR(double(first - heard.begin()) / 2 / 48000, 0.5, 0.01);
}

TEST(AudioSource, AGroupTurnsThePitchAndNotTheTime) {
  Stage stage;
  AudioGroup& group = GetAudioGroup("song");
  stage.source.SetPitch(1.25f);
  stage.source.SetGroup(&group);
  stage.source.Play();
  EXPECT_NEAR(MeasureHertz(stage.Hear(0.5)), 550, 2);
  EXPECT_TRUE(group.SetParameter("pitch", 0.8f));
  EXPECT_FALSE(group.SetParameter("echo", 1));
  const float before = stage.source.time();
  EXPECT_NEAR(MeasureHertz(stage.Hear(1)), 440, 2);
  // The group's 0.8 brings the tone from 550 back to 440 Hz, but the source still covers 1.25
  // seconds of the clip in one.
  EXPECT_NEAR(stage.source.time() - before, 1.25, 0.03);
}

TEST(AudioSource, OneShotsHaveTheirOwnLoudness) {
  Stage stage;
  const Ref<AudioClip> quiet = MakeClip("quiet", Tone(440, 1, 48000, 2, 0.2f));
  stage.source.SetVolume(0.5f);
  stage.source.PlayOneShot(quiet, 4);
  EXPECT_TRUE(stage.source.IsPlaying());
  // The tone's 0.2 times the 4 of the shot times the source's volume of 0.5 gives 0.4.
  EXPECT_NEAR(Peak(stage.Hear(0.5)), 0.4, 0.01);
  TweenVolume(stage.source, 0, 0.1f);
  stage.app.run(0.2);
  // The source's volume also reaches a shot that is already sounding. It goes on unheard until its
  // second is over, and then the source no longer counts as playing.
  EXPECT_EQ(Peak(stage.Hear(0.1)), 0);
  stage.app.run(1);
  EXPECT_FALSE(stage.source.IsPlaying());
}
