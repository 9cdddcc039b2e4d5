/*
 * Plugs sound devices in and out and follows the news through AudioDeviceDetector to its
 * listeners, the sink and the log, and then into the delay chosen for the output. A device is
 * described by its name and its type with a semicolon between them. The detector is fetched before
 * devices change, since it tells of changes and not of what was there already.
 */
#include "audio/audio_device_detector.h"

#include "audio/output_delay.h"
#include "engine/app/test_app.h"
#include "engine/files/preferences.h"
#include "services/device.h"
#include "services/local_sink.h"

using namespace engine;

TEST(AudioDeviceDetector, TellsOfExternalDevicesOnly) {
  TestApp app;
  device().model = "Pocket 3";
  std::vector<std::string> news;
  AudioDeviceDetector& detector = *AudioDeviceDetector::Instance();
  detector.OnAudioDeviceAdded.Add(
      [&](const AudioDeviceInfo& info) { news.push_back("+" + info.ToString()); });
  detector.OnAudioDeviceRemoved.Add(
      [&](const AudioDeviceInfo& info) { news.push_back("-" + info.ToString()); });
  // With nothing plugged in, the name is the model of the device itself.
  EXPECT_EQ(detector.GetInfo()->deviceName, "Pocket 3");

  // The symbol in the name lies outside plain ASCII and arrives as a single "?", in the news as
  // well as in the events.
  soundDevices().Add("Buds \U0001F3A7;TYPE_BLUETOOTH_A2DP");
  soundDevices().Remove("Buds \U0001F3A7;TYPE_BLUETOOTH_A2DP");
  // A built-in speaker is not external, so it makes no news. The next one has three parts instead
  // of two: it is logged as unreadable and makes none either.
  soundDevices().Add("Loud;TYPE_BUILTIN_SPEAKER");
  soundDevices().Add("a;b;c");
  EXPECT_EQ(news, (std::vector<std::string>{"+type: bluetooth rawType:TYPE_BLUETOOTH_A2DP name:Buds ?",
                                            "-type: bluetooth rawType:TYPE_BLUETOOTH_A2DP name:Buds ?"}));
  const std::vector<SinkRecord> events = localSink().records({.kind = "event"});
  ASSERT_EQ(events.size(), 2u);
  EXPECT_EQ(events[0].name, "extaudio_connect");
  EXPECT_EQ(events[0].params[1], (Orvane::Utils::Param{"name", "Buds ?"}));
  EXPECT_EQ(events[1].name, "extaudio_disconnect");
  EXPECT_EQ(app.logged("[AudioDeviceInfo] cant parse param: a;b;c"), 1);
}

TEST(AudioDeviceDetector, LooksOnceMoreWhenTheDevicesHaveSettled) {
  TestApp app;
  AudioDeviceDetector::Instance();
  soundDevices().Add("Buds;TYPE_BLUETOOTH_A2DP");
  app.run(0.5);
  soundDevices().Add("Cable;TYPE_WIRED_HEADSET");
  // Counted after both devices were added, so that the looks caused directly by adding them don't
  // matter.
  const int asked = app.logged("[AudioDeviceInfo] Current device");
  // Now 1.4 seconds after the first device but 0.9 after the second. No look yet means that the
  // second device started the wait of a second anew.
  app.run(0.9);
  EXPECT_EQ(app.logged("[AudioDeviceInfo] Current device"), asked);
  app.run(0.2);
  EXPECT_EQ(app.logged("[AudioDeviceInfo] Current device"), asked + 1);
  // Two devices lead to one late look, not to one each.
  app.run(2);
  EXPECT_EQ(app.logged("[AudioDeviceInfo] Current device"), asked + 1);
}

TEST(SoundDevices, TellOnlyWhatChangesOnceTheyAreAsked) {
  TestApp app;
  // The second name contains the separator of the descriptions. It has to go, or the text would
  // split into three parts; the news below shows the name without it.
  soundDevices().SetSystemDevices({"Built-in Audio", "My; Bluetooth"});
  std::vector<std::string> news;
  AudioDeviceDetector& detector = *AudioDeviceDetector::Instance();
  detector.OnAudioDeviceAdded.Add(
      [&](const AudioDeviceInfo& info) { news.push_back("+" + info.deviceName); });
  detector.OnAudioDeviceRemoved.Add(
      [&](const AudioDeviceInfo& info) { news.push_back("-" + info.deviceName); });
  // The new list is compared with the old: what stays makes no news, what is gone is told before
  // what has come.
  soundDevices().SetSystemDevices({"Built-in Audio", "HDMI 1", "USB Headset"});
  EXPECT_EQ(news, (std::vector<std::string>{"-My Bluetooth", "+HDMI 1", "+USB Headset"}));
  EXPECT_EQ(detector.GetInfo()->deviceRawType, "TYPE_WIRED_HEADSET");
}

TEST(OutputDelay, OnlyHeadsetsWithoutACableHaveTheirOwn) {
  struct Case {
    const char* device;
    // Empty when nobody has said whether it is a headset.
    std::optional<bool> headset;
    const char* preference;
    float seconds;
  };
  // The type decides first: a cable keeps the short delay even when a headset is reported. For an
  // unknown type the report decides, and a headset then counts as one without a cable.
  for (const Case& c : {Case{"Loud;TYPE_BUILTIN_SPEAKER", {}, "NORMAL_SYNC", 0.03f},
                        Case{"Buds;TYPE_BLUETOOTH_A2DP", {}, "HEADSET_SYNC", 0.5f},
                        Case{"Cable;TYPE_WIRED_HEADSET", true, "NORMAL_SYNC", 0.03f},
                        Case{"?;TYPE_UNKNOWN", true, "HEADSET_SYNC", 0.5f}}) {
    TestApp app;
    soundDevices().Add(c.device);
    soundDevices().SetHeadset(c.headset);
    EXPECT_EQ(GetOutputDelay().preference, c.preference) << c.device;
    EXPECT_EQ(GetOutputDelay().seconds, c.seconds) << c.device;
    // A delay saved under the name that was chosen takes the place of the default.
    preferences().SetFloat(c.preference, 0.2f);
    EXPECT_EQ(GetOutputDelay().seconds, 0.2f);
  }
}
