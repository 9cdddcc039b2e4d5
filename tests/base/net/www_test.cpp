/*
 * Checks web requests against a small local server: the results by type, disposal at awkward
 * moments, cached bundles, and the test for being online. A request starts as its WWW is made and
 * moves on with the app's steps, so a test first sets the peer's answers, then makes requests,
 * then steps. What the peer was asked shows whether the network was used at all.
 */
#include "base/net/www.h"

#include "base/net/web_utils.h"
#include "engine/app/test_app.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"

using namespace engine;
using quillet::WebRequest::WWW;
using quillet::WebRequest::WWWType;

namespace {

class WwwTest : public testing::Test {
 protected:
  TestApp app;
  HttpPeer peer;
};

// A tenth of a second of silence.
std::string Wave() {
  // The header contains zero bytes, so its length of 44 is given; otherwise the string would end
  // at the first of them.
  std::string wave(
      "RIFF\xe4\x06\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x80\x3e\0\0\2\0\x10\0data\x40\x06\0\0", 44);
  return wave + std::string(1600, '\0');
}

TEST_F(WwwTest, GivesEachKindOfResult) {
  peer.Answers("/text", {.body = "[1]"});
  peer.Answers("/picture", {.body = EncodePng(2, 1, "\xff\0\0\xff\0\xff\0\xff")});
  peer.Answers("/sound", {.body = Wave()});
  const WWW text(peer.Url("/text"), WWWType::Bytes), picture(peer.Url("/picture"), WWWType::Texture),
      sound(peer.Url("/sound"), WWWType::AudioClip), none(peer.Url("/none"), WWWType::Normal);
  EXPECT_TRUE(text.keepWaiting());
  app.step(3);
  EXPECT_FALSE(text.keepWaiting() || picture.keepWaiting() || sound.keepWaiting() || none.keepWaiting());
  EXPECT_EQ(text.text(), "[1]");
  EXPECT_EQ(text.size(), 3u);
  EXPECT_EQ(text.error(), "");
  EXPECT_EQ(picture.texture()->width(), 2);
  // 1600 bytes of silence at two bytes a sample.
  EXPECT_EQ(sound.GetAudioClip()->samples(), 800);
  EXPECT_EQ(none.error(), "HTTP 404");
  // A failed request still lets its body be read.
  EXPECT_EQ(none.text(), "nothing there");

  // A request made for a texture has no text to give: the result is empty and the mismatch is
  // logged.
  EXPECT_EQ(picture.text(), "");
  EXPECT_EQ(app.logged("Error: Request type: Texture not match with getting value: text"), 1);
}

TEST_F(WwwTest, CanBeDisposedOfAtAnyMoment) {
  peer.Answers("/picture", {.body = EncodePng(1, 1, "\xff\0\0\xff")});
  // The answer stops partway, so this request is still running when it is disposed of.
  peer.Answers("/stalls", {.body = "half", .stallAfter = 2});
  WWW running(peer.Url("/stalls"), WWWType::Normal), decoding(peer.Url("/picture"), WWWType::Texture);
  app.step();
  // One step is not enough for the picture, so Dispose meets it unfinished.
  EXPECT_FALSE(decoding.isDone());
  running.Dispose();
  decoding.Dispose();
  app.step(3);
  // After Dispose the error reads as empty, and asking for it is logged.
  EXPECT_EQ(running.error(), "");
  EXPECT_EQ(app.logged("WebRequest null while get error"), 1);

  // Inside its own completion.
  const auto own = std::make_shared<WWW>(peer.Url("/picture"), WWWType::Texture);
  // The callback holds a share of own, so the object lives on through the call in which it
  // disposes of its request.
  own->webRequest()->OnDone([own](HttpRequest&) { own->Dispose(); });
  app.step(3);
  EXPECT_FALSE(own->webRequest());
}

TEST_F(WwwTest, FetchesABundleOnceAVersion) {
  peer.Answers("/bundle", {.body = "packed"});
  for (const int version : {1, 1, 2}) {
    const WWW bundle = WWW::LoadFromCacheOrDownload(peer.Url("/bundle"), version);
    app.step(3);
    EXPECT_EQ(bundle.error(), "");
    EXPECT_EQ(ReadFile(bundle.webRequest()->call().toFile), "packed");
  }
  // The second request for version 1 is served from the cache; only a new version is fetched.
  EXPECT_EQ(peer.asked().size(), 2u);
}

TEST_F(WwwTest, KnowsWhetherTheDeviceIsOnline) {
  WriteFile(app.dataFolder() + "/settings.json", R"({"internetCheckUrl": ")" + peer.Url("/check") + "\"}");
  Component& host = SceneObject::Make("Host").Add<PingInternetConnected>();
  const auto check = [&] {
    // Stays empty until the answer comes. It is shared because the routine goes on after this
    // lambda has returned.
    const auto online = std::make_shared<std::optional<bool>>();
    host.StartRoutine(WebUtils::CheckInternet([online](bool is) { *online = is; }));
    return online;
  };
  // A 429 counts as online, since a server did answer, but a 503 does not.
  for (const auto& [status, isOnline] : {std::pair{204, true}, {429, true}, {200, true}, {503, false}}) {
    peer.Answers("/check", {.status = status});
    const auto online = check();
    app.step(3);
    EXPECT_EQ(*online, isOnline) << status;
  }
  // This answer comes far too late. The check gives up by itself between 9.9 and 10.1 seconds.
  peer.Answers("/check", {.delay = 1000});
  const auto silent = check();
  app.run(9.9);
  EXPECT_EQ(*silent, std::nullopt);
  app.run(0.2);
  EXPECT_EQ(*silent, false);

  SetReachability(Reachability::None);
  // Known at once, without a step or a request, so the peer was asked just five times: four
  // statuses and the silent one.
  EXPECT_EQ(*check(), false);
  EXPECT_EQ(peer.asked().size(), 5u);
}

}  // namespace
