/*
 * Tries the developers' sample pages and the helpers behind them: a second audio player, a
 * metronome, network ids, a fill rate, a message colour and encrypted song files. The first test
 * walks through all the listed pages in one app, while the others build just the component they
 * need and drive it directly. What happened is read from the app's log, the recorded sound, files
 * in the data folder or a label. An HttpPeer answers in place of the network services, and its
 * address has to be in the settings before the reader asks.
 */
#include <gmock/gmock.h>

#include "devtools/samples/codecs.h"
#include "devtools/samples/fill_rate.h"
#include "devtools/samples/metronome.h"
#include "devtools/samples/native_audio.h"
#include "devtools/samples/network_ids.h"
#include "devtools/samples/slack_webhook.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"
#include "engine/sound/mixer.h"
#include "engine/sound/output.h"
#include "game_content.h"
#include "kit/sound_file.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Samples, OpenOneAfterTheOther) {
  MakeGameContent();
  TestApp app({.firstScene = "Samples"});
  app.run(0.5);
  // "Services" comes twice, and last, because the taps that follow need its buttons on the screen.
  for (const char* const name :
       {"Metronome", "Player2", "Services", "AdsThere", "Battle", "Codecs", "Message", "Ids", "Touches",
        "Text", "Albums", "Cost", "Log", "Picture", "Typing", "Services"}) {
    // The name is broadcast as a message, and the answer 1 means that exactly one receiver took
    // it.
    EXPECT_EQ(FindObject("Samples")->Broadcast(name), 1) << name;
    app.run(0.2);
  }
  EXPECT_TRUE(app.tap("Ads?"));
  EXPECT_EQ(app.logged("[IS] initialized: True"), 1);
  EXPECT_EQ(app.logged("[Firebase Remote Config] initialized: True"), 2) << "each time the page was opened";
  EXPECT_TRUE(app.tap("Get its value"));
  EXPECT_EQ(app.logged("Please input key"), 1);
  FindObject("Samples")->Broadcast("Player2");
  app.step();
  EXPECT_TRUE(app.tap("Game song to 2"));
  app.run(1);
  EXPECT_EQ(app.logged("Loaded"), 1);
  EXPECT_TRUE(FileExists(app.dataFolder() + "/Orv_Native_Firstsnow.mp3"));
  // Checked at the end for the whole walk, so an exception on any page fails the test and shows
  // its text.
  for (const LogLine& line : app.log()) EXPECT_FALSE(line.exception) << line.text;
}

TEST(SecondPlayer, LoadsAFileOnceAndAgainAfterAMissingOne) {
  TestApp app;
  const std::string path = app.dataFolder() + "/tone.wav";
  // 48000 samples of one channel at a rate of 48000 are one second of silence.
  WriteFile(path, EncodeSound(std::vector<float>(48000), 1, 48000, SoundFormat::Wav));
  OrvNativeAudio& player = *OrvNativeAudio::Instance();
  player.Init();
  // Nothing is loaded yet, so these are the resting answers and not those of the file, though its
  // length happens to be 1 as well.
  EXPECT_EQ(player.GetClipLength(), 1);
  EXPECT_EQ(player.GetCurrentTimeInClip(), 0);
  EXPECT_EQ(player.GetCurrentVolume(), 1);
  EXPECT_FALSE(player.IsPlay());
  EXPECT_EQ(app.logged("IsPlay() Not load audio file by Native"), 1);

  EXPECT_TRUE(player.LoadMusicPlayer(path));
  // The position is in milliseconds: started at 500, the clip stands beyond 0.5 seconds after a
  // further 0.1.
  player.PlayAtPostion(500, 1, 1);
  app.run(0.1);
  EXPECT_TRUE(player.IsPlay());
  EXPECT_GT(player.GetCurrentTimeInClip(), 0.5f);
  EXPECT_TRUE(player.LoadMusicPlayer(path));
  EXPECT_TRUE(player.IsPlay()) << "it isn't loaded anew";
  // A missing file stops the player and makes it forget the former path. Otherwise the next load
  // of that path would be taken for a repeated one and skipped.
  EXPECT_FALSE(player.LoadMusicPlayer(path + ".not"));
  EXPECT_FALSE(player.IsPlay());
  EXPECT_TRUE(player.LoadMusicPlayer(path));
  player.SetPlayOrPause(true);
  app.run(0.1);
  EXPECT_TRUE(player.IsPlay());
}

TEST(Metronome, StrikesEachFourthBeatTwiceAsLoud) {
  TestApp app;
  ExampleClass& metronome = SceneObject::Make("Metronome").Add<ExampleClass>();
  metronome.Play();
  RecordedSound().clear();
  app.run(1);
  // Play alone makes no sound; the beats begin after GetMetrics.
  EXPECT_THAT(RecordedSound(), testing::Each(0.f)) << "it doesn't know its rate yet";

  RecordedSound().clear();
  metronome.GetMetrics();
  app.run(4);
  const std::vector<float>& sound = RecordedSound();
  struct Click {
    double at;
    float loud;
  };
  std::vector<Click> clicks;
  // The samples of two channels alternate, so every second one is read and i / 2 is the frame.
  for (size_t i = 0; i < sound.size(); i += 2) {
    const double now = double(i / 2) / mixer().rate();
    const float level = std::abs(sound[i]);
    // Beats are 60 / 140 = 0.43 seconds apart. The pause of 0.2 keeps the swings of one click from
    // counting as several and still lets the next beat through.
    if (level > 0.05f && (clicks.empty() || now > clicks.back().at + 0.2)) clicks.push_back({now, 0});
    if (!clicks.empty()) clicks.back().loud = std::max(clicks.back().loud, level);
  }
  // Beats fall at 0, 0.43 and so on up to 9 * 0.43 = 3.86, which makes ten within the four
  // seconds.
  ASSERT_EQ(clicks.size(), 10u);
  for (size_t i = 1; i < clicks.size(); ++i) {
    EXPECT_NEAR(clicks[i].at - clicks[i - 1].at, 60.0 / 140, 0.001);
    // Click 1 is a plain beat and serves as the measure; 4 and 8 open a bar and are twice as loud.
    EXPECT_NEAR(clicks[i].loud / clicks[1].loud, i % 4 == 0 ? 2 : 1, 0.15) << i;
  }
  EXPECT_EQ(app.logged("Tick: 1/4"), 3);
}

TEST(NetworkIds, AreFoundInAPage) {
  const auto read = Read_SKAdNetwork_Data::GetSKAdNetworkFromString;
  const std::string list =
      R"(PLIST_NETWORK_IDS = {"a": [{"id": "one", "n": 3}, {"id": "two"}], "b": [{"id": "one"}]})";
  // "one" stands under both keys but is given once, in the place where it was first met.
  EXPECT_THAT(read("var " + list + ";\nvar more = {};\n"), ElementsAre("one", "two"));
  EXPECT_THAT(read("a page without"), IsEmpty());
  EXPECT_THAT(read(list + ";\n"), IsEmpty()) << "it stands at the very beginning";
  // Without the semicolon and line break after it the list has no end, and that is an error rather
  // than an empty answer.
  EXPECT_THROW(read("var " + list), std::runtime_error);
}

TEST(NetworkIds, ComeFromASheet) {
  HttpPeer peer;
  std::string values = "[]";
  peer.Answers([&](const HttpPeer::Asked& asked) -> HttpPeer::Answer {
    // The POST asks for the token, and any other request must carry it. values is captured by
    // reference, so changing it below changes the next answer.
    if (asked.method == "POST") return {.body = R"({"access_token": "lantern"})"};
    EXPECT_EQ(FindHeader(asked.headers, "Authorization"), "Bearer lantern");
    return {.body = R"({"values": )" + values + "}"};
  });
  TestApp app;
  WriteFile(app.dataFolder() + "/settings.json",
            Json::Object({{"sheetTokenUrl", peer.Url("")}, {"sheetServiceUrl", peer.Url("")}}).Dump());
  Read_SKAdNetwork_Data& reader = SceneObject::Make("reader").Add<Read_SKAdNetwork_Data>();
  int read = 0;
  reader.Init([&] { ++read; });
  EXPECT_TRUE(app.runUntil([&] { return read == 1; }));
  EXPECT_EQ(app.logged("No data found."), 1);

  values = R"([[" one "], ["two", "three"]])";
  reader.Init([&] { ++read; });
  EXPECT_TRUE(app.runUntil([&] { return read == 2; }));
  // Cells are trimmed and each is followed by a tab, the last one too; a short row isn't filled
  // up.
  EXPECT_EQ(reader.raw_Data, "one\t\ntwo\tthree\t\n");
  // The token must never get into the log.
  EXPECT_EQ(app.logged("lantern"), 0);
}

TEST(FillRate, CountsAdsByNetwork) {
  TestApp app;
  Label& label = SceneObject::Make("label").Add<Label>();
  SceneObject::Make("rate").Add<AdsV2_FillRate>([&](AdsV2_FillRate& rate) { rate.fillRateUI = label; });
  const auto raise = [](orv::AdsEventType type) {
    orv::AdsV2::eventHook()({.type = type, .adsNetworkId = "Lamp"});
  };
  for (int i = 0; i < 3; ++i) raise(orv::AdsEventType::INTER_SHOW_CALLED);
  for (int i = 0; i < 2; ++i) raise(orv::AdsEventType::INTER_SHOW_SUCCESS);
  // Three calls and two successes: 2 / 3 is 66.67%, in total and for the one network.
  EXPECT_EQ(label.Text(), "FillRate: 2/3 : 66.67%\nLamp 2 : 66.67%\n");
}

TEST(TeamMessage, SaysItsColour) {
  // Half of 255 is 127.5 and is cut down to 127, hence 7F and not 80.
  EXPECT_EQ(SlackAttachment::GetHex({1, 0.5f, 0}), "#FF7F00");
}

TEST(Codecs, LeaveNoFileBehindWithAnotherKey) {
  MakeGameContent();
  TestApp app;
  testCrypto& files = SceneObject::Make("files").Add<testCrypto>();
  const std::string opened = testCrypto::Folder() + "the-entertainer_decrypt.mid";
  files.TimeIt();
  EXPECT_TRUE(ReadFile(opened).value_or("").starts_with("MThd"));
  // The file opened by TimeIt is still there. A failed attempt has to remove it, so that nobody
  // takes the old result for the new one.
  EXPECT_FALSE(files.DecryptFile("another key"));
  EXPECT_FALSE(FileExists(opened));
  EXPECT_TRUE(files.onBtnRunClick());
  EXPECT_EQ(EncodeDecode::MidiName("ode.encrypted.txt"), "ode.mid");
}
