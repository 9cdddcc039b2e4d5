/*
 * Sends HTTP requests to a peer that lives in the test and looks at both ends: what the request
 * reports and what the peer was asked. In most tests a TestApp moves everything on, frame by frame
 * and on its own clock, so limits of a minute pass quickly. The last test instead runs a real App
 * against a peer that listens, and has to serve the peer and step the app in turn.
 */
#include "engine/net/http.h"

#include "engine/app/test_app.h"
#include "engine/data/compress.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"

using namespace engine;

namespace {

class HttpTest : public testing::Test {
 protected:
  TestApp app;
  HttpPeer peer;

  // Sends and runs until it is done.
  std::shared_ptr<HttpRequest> Get(HttpCall call) {
    auto request = SendHttp(std::move(call));
    // Three frames are enough for an answer without delay; the bound turns a request that hangs
    // into a failed expectation instead of an endless loop.
    for (int frame = 0; frame < 3 && !request->IsDone(); ++frame) app.step();
    EXPECT_TRUE(request->IsDone());
    return request;
  }
};

TEST_F(HttpTest, SendsExactlyWhatItIsGiven) {
  peer.Answers("/score", {.status = 201, .body = "thanks", .headers = {{"X-Rank", "7"}}});
  // The length is given because of the zero byte: without it the string would stop after "a=1&b",
  // and the test couldn't show that all 7 bytes arrive.
  const std::string body("a=1&b\0c", 7);
  int told = 0;
  auto request = SendHttp({.url = peer.Url("/score?song=Für Elise"),
                           .method = "POST",
                           .body = body,
                           .headers = {{"Cookie", "id=5; x"}, {"X-Empty", ""}}},
                          [&](HttpRequest& answer) { told = answer.status(); });
  // Nothing is finished inside SendHttp itself; the answer and the callback come with a frame.
  EXPECT_FALSE(request->IsDone());
  app.step();
  EXPECT_EQ(told, 201);
  EXPECT_EQ(request->errorText(), "");
  EXPECT_EQ(request->body(), "thanks");
  // Set as "X-Rank" and found as "x-rank": the case of a header's name doesn't matter.
  EXPECT_EQ(FindHeader(request->headers(), "x-rank"), "7");
  ASSERT_EQ(peer.asked().size(), 1u);
  const HttpPeer::Asked& asked = peer.asked()[0];
  EXPECT_EQ(asked.method, "POST");
  EXPECT_EQ(asked.path, "/score?song=F%C3%BCr%20Elise");
  EXPECT_EQ(asked.body, body);
  HttpHeaders headers = asked.headers;
  // Apart from these two the headers must match completely, with their order, the empty X-Empty
  // and a Content-Length of 7.
  std::erase_if(headers, [](const auto& h) { return h.first == "Host" || h.first == "Accept"; });
  EXPECT_EQ(headers, (HttpHeaders{{"Cookie", "id=5; x"}, {"X-Empty", ""}, {"Content-Length", "7"}}));

  Get(PostForm(peer.Url("/score"), {{"name", "A & B"}, {"n", "1"}}));
  EXPECT_EQ(peer.asked()[1].body, "name=A%20%26%20B&n=1");
  Get({.url = peer.Url("/score"), .method = "PUT", .body = "x"});
  EXPECT_EQ(peer.asked()[2].method, "PUT");
}

TEST_F(HttpTest, TellsFailuresApartAndGoesOn) {
  peer.Answers("/moved", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
  peer.Answers("/half", {.body = "0123456789", .closeAfter = 4});
  peer.Answers("/big", {.body = std::string(1000, 'x')});
  peer.Answers("/fine", {.body = "fine"});
  struct Case {
    HttpCall call;
    HttpError error;
    // What can still be read after the failure.
    std::string body;
  };
  const std::string file = app.dataFolder() + "/song.mid";
  // Makes "in the way" a folder, so the last case can't write its file under that name.
  WriteFile(app.dataFolder() + "/in the way/x", "");
  // The first four never leave for the peer, the fourth for a line break in a header. A redirect
  // to a file isn't followed. An answer cut after 4 of its 10 bytes keeps "0123" in memory, but
  // nothing when it was meant for a file. The text of a 404 stays readable as the body even then.
  // With 1000 bytes against a limit of 999, a single byte too many ends the request.
  const Case cases[] = {
      {{.url = ""}, HttpError::BadAddress, ""},
      {{.url = "example.test/x"}, HttpError::BadAddress, ""},
      {{.url = "ftp://example.test/x"}, HttpError::BadAddress, ""},
      {{.url = peer.Url("/fine"), .headers = {{"X", "1\r\nY: 2"}}}, HttpError::BadAddress, ""},
      {{.url = "http://127.0.0.1:1/"}, HttpError::Connection, ""},
      {{.url = peer.UnsignedUrl("/fine")}, HttpError::Connection, ""},
      {{.url = peer.Url("/moved")}, HttpError::Connection, ""},
      {{.url = peer.Url("/half")}, HttpError::Connection, "0123"},
      {{.url = peer.Url("/none")}, HttpError::Status, "nothing there"},
      {{.url = peer.Url("/none"), .toFile = file}, HttpError::Status, "nothing there"},
      {{.url = peer.Url("/half"), .toFile = file}, HttpError::Connection, ""},
      {{.url = peer.Url("/big"), .maxBytes = 999}, HttpError::TooLarge, ""},
      {{.url = peer.Url("/big"), .toFile = file, .maxBytes = 999}, HttpError::TooLarge, ""},
      {{.url = peer.Url("/big"), .toFile = app.dataFolder() + "/in the way"}, HttpError::NotWritten, ""},
  };
  for (const Case& one : cases) {
    const auto request = Get(one.call);
    EXPECT_EQ(request->error(), one.error) << one.call.url << " " << request->errorText();
    EXPECT_NE(request->errorText(), "");
    EXPECT_EQ(request->body(), one.body) << one.call.url;
    // After each failure an ordinary request has to succeed, so no case may leave something behind
    // that disturbs the next.
    EXPECT_EQ(Get({.url = peer.Url("/fine")})->body(), "fine");
  }
  // Four of the cases name a file under the data folder, and none of the three that share this one
  // may leave it there.
  EXPECT_FALSE(FileExists(file));
  Get({.url = ""});
  // The empty address was sent twice by now, in the table and just above, but the message is
  // expected once.
  EXPECT_EQ(app.logged("Malformed address \"\""), 1);
}

TEST_F(HttpTest, KeepsItsLimitsOnTheClockOfTheGame) {
  peer.Answers("/late", {.body = "late", .delay = 70});
  peer.Answers("/stalls", {.body = std::string(100, 'x'), .stallAfter = 40});
  struct Case {
    const char* path;
    HttpLimits limits;
    double endsAt;
    HttpError error;
  };
  // The whole request has 60 seconds unless told otherwise. Raised to 90, it lets the answer that
  // comes at 70 through. A limit for the first byte ends "/late" at 45 but no longer counts for
  // "/stalls", whose first 40 bytes have come; the connect limit is over in the same way once the
  // connection stands.
  const Case cases[] = {
      {"/late", {}, 60, HttpError::TimedOut},
      {"/late", {.firstByte = 45}, 45, HttpError::TimedOut},
      {"/late", {.whole = 90}, 70, HttpError::None},
      {"/stalls", {.firstByte = 45}, 60, HttpError::TimedOut},
      {"/stalls", {.silence = 5}, 5, HttpError::TimedOut},
      {"/stalls", {.connect = 5, .whole = 90}, 90, HttpError::TimedOut},
  };
  for (const Case& one : cases) {
    const auto request = SendHttp({.url = peer.Url(one.path), .limits = one.limits});
    // The request must still run 0.1 seconds before its end and be done 0.1 seconds after it.
    app.run(one.endsAt - 0.1);
    EXPECT_FALSE(request->IsDone()) << one.path << one.endsAt;
    app.run(0.2);
    ASSERT_TRUE(request->IsDone()) << one.path << one.endsAt;
    EXPECT_EQ(request->error(), one.error) << request->errorText();
  }
  // A limit can move while the request runs.
  const auto request = SendHttp({.url = peer.Url("/stalls"), .limits = {.silence = 5}});
  app.run(4);
  // 40 of 100 bytes.
  EXPECT_FLOAT_EQ(request->Progress(), 0.4f);
  // Silent for 4 seconds so far. At 14 the old limit of 5 would have ended it, the new one of 20
  // hasn't.
  request->SetLimits({.silence = 20});
  app.run(10);
  EXPECT_FALSE(request->IsDone());
  // The abort shows after the next frame, and the bytes that had come are still counted.
  request->Abort();
  app.step();
  EXPECT_EQ(request->error(), HttpError::Aborted);
  EXPECT_EQ(request->BytesReceived(), 40);
  // Under way when the app closes.
  for (int i = 0; i < 10; ++i) SendHttp({.url = peer.Url("/stalls")});
  // Starts the ten requests; then the fixture is taken down, the peer before the app, while all of
  // them stall.
  app.step();
}

TEST_F(HttpTest, FetchesToAFileAndFromFiles) {
  const std::string file = app.dataFolder() + "/songs/a b#%41.bin";
  const std::string body(3'000'000, 'm');
  peer.Answers("/song", {.body = body});
  peer.Answers("/same", {.status = 304});
  EXPECT_EQ(Get({.url = peer.Url("/song"), .toFile = file})->errorText(), "");
  // A 304 brings no body and is no error; the file of the request before has to stay whole.
  EXPECT_EQ(Get({.url = peer.Url("/same"), .toFile = file})->errorText(), "");
  EXPECT_TRUE(ReadFile(file) == body);
  EXPECT_EQ(Get({.url = "file://" + file})->body().size(), body.size());
  EXPECT_EQ(Get({.url = "file://" + file + "x"})->error(), HttpError::Connection);
  // A path that climbs out of the assets ends like a file that isn't there.
  EXPECT_EQ(Get({.url = "jar:file:///base.apk!/assets/../../CMakeLists.txt"})->error(),
            HttpError::Connection);
}

TEST_F(HttpTest, UnpacksOnlyOnRequest) {
  const std::string packed = Pack("many notes", Packing::Gzip);
  peer.Answers("/packed", {.body = packed, .headers = {{"Content-Encoding", "gzip"}}});
  // The header alone changes nothing: without unpack the bytes come as they were packed.
  EXPECT_EQ(Get({.url = peer.Url("/packed")})->body(), packed);
  EXPECT_EQ(Get({.url = peer.Url("/packed"), .unpack = true})->body(), "many notes");
}

TEST_F(HttpTest, AsksNobodyInAirplaneMode) {
  EXPECT_EQ(NetworkReachability(), Reachability::LocalNetwork);
  SetReachability(Reachability::None);
  EXPECT_EQ(Get({.url = peer.Url("/fine")})->error(), HttpError::Connection);
  EXPECT_TRUE(peer.asked().empty());
}

TEST(HttpPeer, TakesNoBodyWithoutEnd) {
  TestApp app;
  HttpPeer peer;
  peer.Answers("/", {.body = "well"});
  // Gives the body of the answer, or an empty one if the peer gave none.
  const auto post = [&](size_t size) {
    const auto request = SendHttp({.url = peer.Url("/"), .method = "POST", .body = std::string(size, 'x')});
    app.runUntil([&] { return request->IsDone(); }, 30);
    return request->body();
  };
  EXPECT_EQ(post(HttpPeer::kLargestBody), "well");
  // The limit itself is still taken. Beyond it no answer comes, and the small post afterwards
  // shows that the peer goes on serving.
  EXPECT_EQ(post(HttpPeer::kLargestBody + 100'000), "");
  EXPECT_EQ(post(1), "well");
}

// The real thing: a thread of its own, real connections and the system's clock.
TEST(HttpThread, CarriesRequestsBesideTheFrames) {
  // An array and not a pointer to the literal, since mkdtemp writes the name it picked over the
  // X's.
  char folder[] = "/tmp/http-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder));
  HttpPeer peer;
  ASSERT_EQ(peer.Listen(0), "");
  peer.Answers("/fine", {.body = std::string(5'000'000, 'x')});
  peer.Answers("/stalls", {.body = "half", .stallAfter = 2});
  {
    App app({.dataFolder = folder, .headless = true});
    std::vector<std::shared_ptr<HttpRequest>> requests;
    for (int i = 0; i < 8; ++i) requests.push_back(SendHttp({.url = peer.Url("/fine")}));
    const auto stalled = SendHttp({.url = peer.Url("/stalls")});
    const auto isDone = [](const auto& request) { return request->IsDone(); };
    // Peer and app share this thread, so neither may wait for the other; the bound on the frames
    // ends the test if the bodies never arrive.
    for (int frame = 0; frame < 5000 && !std::all_of(requests.begin(), requests.end(), isDone); ++frame) {
      peer.Serve(0.002);
      app.Step();
    }
    for (const auto& request : requests)
      EXPECT_EQ(request->body().size(), 5'000'000u) << request->errorText();
    // Still open when the block ends, so the app has to close with a request under way.
    EXPECT_FALSE(stalled->IsDone());
    EXPECT_TRUE(peer.asked().empty());
  }
  DeleteFolder(folder);
}

}  // namespace
