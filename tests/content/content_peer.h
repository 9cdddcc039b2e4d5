/*
 * Joins a game to a content service behind an HTTP peer. The constructor points the shared SDK at
 * the peer, which notes the last part of each path and lets either special or the library answer.
 * SignIn brings the SDK to its successful state and then clears the noted paths, so that a test
 * sees its own requests alone.
 */
#pragma once

#include "content/qrd_sdk.h"
#include "engine/app/test_app.h"
#include "engine/time/clock.h"
#include "kit/library/library.h"

// A game with a content service at the other end of the wire, on the test's clock.
inline const Library::Keys kTestKeys{"contentkey12", "approvalkey1", "backendkey123"};

struct ContentPeer {
  using InitState = Music::QRD::InitState;
  using QRDSDK = Music::QRD::QRDSDK;

  explicit ContentPeer(TestApp::Options options = {}, double tokenSeconds = 3600, Shelf shelf = {})
      : app(std::move(options)) {
    // The library is made in the body because it needs the peer's address. It reads the app's
    // clock, so its tokens grow old with the test's time and not with real time.
    library.emplace(Library::Options{.keys = kTestKeys,
                                     .address = peer.Url(""),
                                     .tokenSeconds = tokenSeconds,
                                     .now = [] { return UnixMilliseconds(Time().UtcNow()); },
                                     .shelf = std::move(shelf)});
    peer.Answers([this](const HttpPeer::Asked& asked) {
      paths.push_back(asked.path.substr(asked.path.rfind('/')));
      // An empty special means the real library. A test may set or clear it at any moment, as it
      // is looked up for each request.
      return special ? special(asked) : library->Answer(asked);
    });
    Music::QRD::QRDSetting::Shared() = {.accessKey = kTestKeys.content, .debuggable = false};
    QRDSDK::Instance()->GetGameService().SetEndpoint(peer.Url("/v4"));
  }
  QRDSDK& sdk() { return *QRDSDK::Instance(); }
  Music::QRD::GameService& session() { return sdk().GetGameService(); }
  void SignIn() {
    sdk().Initialize();
    // A failed ASSERT leaves SignIn but not the test that called it, and the paths then stay
    // uncleared.
    ASSERT_TRUE(app.runUntil([&] { return sdk().CurrentInitState == InitState::Successful; }));
    paths.clear();
  }
  std::shared_ptr<Music::QRD::HttpResponse> Ask() {
    return session().ExecuteApi(peer.Url("/v4/search"), Music::QRD::RestType::GET, {});
  }

  TestApp app;
  HttpPeer peer;
  std::optional<Library> library;
  std::vector<std::string> paths;
  std::function<HttpPeer::Answer(const HttpPeer::Asked&)> special;
};
