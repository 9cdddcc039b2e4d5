/*
 * Tests Socket.IO at two levels. A bare SocketIoCaller is handed wire texts and times directly,
 * and what it would send and what it reports are turned into short strings to compare.
 * SocketIoLineTest joins a whole SocketIo to a server through a WebSocketPeer, where messages only
 * travel as the app steps.
 */
#include "engine/net/socket_io.h"

#include "engine/app/test_app.h"
#include "engine/net/socket_io_server.h"

using namespace engine;

namespace {

// Two numbers here matter below: the ping times add up to 45 seconds of silence that the caller
// bears, and no text it sends may be longer than 60 bytes.
constexpr const char* kShake =
    R"(0{"sid":"Lc3","upgrades":[],"pingInterval":25000,"pingTimeout":20000,"maxPayload":60})";

// Gives for example "event17 message [5]": the kind, then the id, name and arguments if there are
// any. The kind serves as the index, so the words must stand in the order of the enum.
std::string ToText(const SocketIoNews& news) {
  constexpr const char* kKinds[] = {"open", "event", "answer", "error", "close"};
  std::string text = kKinds[int(news.kind)];
  if (news.id != SocketIoNews::kNone) text += std::to_string(news.id);
  if (!news.name.empty()) text += " " + news.name;
  if (!news.arguments.IsNull()) text += " " + news.arguments.Dump();
  return text;
}

// What an end said since the last time, and whether it hung up.
std::string Said(SocketTalk& talk) {
  std::string all, text;
  while (talk.TakeSaid(text)) all += text + "|";
  // So "40|end" means one text was sent and the connection is to be closed.
  return all + (talk.HangsUp() ? "end" : "");
}

TEST(SocketTalk, HangsUpOnWhoTakesNothing) {
  TestApp app;
  // Both are given the same ten million bytes; only quick has its text taken after each one, so
  // only slow piles them up.
  struct : SocketTalk {
    void OnText(std::string_view, double) override {}
    void OnGone(std::string_view) override {}
  } slow, quick;
  std::string taken;
  for (int i = 0; i < 10; ++i) {
    for (SocketTalk* const talk : {static_cast<SocketTalk*>(&slow), static_cast<SocketTalk*>(&quick)})
      talk->Say(std::string(1'000'000, 'x'));
    quick.TakeSaid(taken);
  }
  EXPECT_TRUE(slow.HangsUp());
  EXPECT_FALSE(quick.HangsUp());
}

TEST(SocketIo, CallerKeepsToTheWire) {
  TestApp app;
  struct Case {
    std::vector<std::string> comes;
    std::string said, heard;
  };
  const std::string open = "40{\"sid\":\"u2p\"}";
  // After the leading 4 comes the kind of message and then perhaps an id: "4217[" is an event with
  // id 17, "43120[" the answer to 120. An id too large for 64 bits becomes the largest one instead
  // of wrapping round. Messages for another namespace, "/x", are passed over. Binary messages,
  // broken JSON and unknown kinds end the connection, and once it has ended, a later open changes
  // nothing.
  const Case cases[] = {
      {{kShake}, "40|", ""},
      {{kShake, open}, "40|", "open|"},
      {{kShake, open, "2", "2probe"}, "40|3|3probe|", "open|"},
      {{kShake, open, R"(42["message",{"type":1}])"}, "40|", R"(open|event message [{"type":1}]|)"},
      {{kShake, open, R"(4217["message",5])"}, "40|", "open|event17 message [5]|"},
      {{kShake, open, R"(43120[{"a":1}])"}, "40|", R"(open|answer120 [{"a":1}]|)"},
      {{kShake, open, "43999999999999999999999[1]"}, "40|", "open|answer9223372036854775807 [1]|"},
      {{kShake, open, "6", R"(42/x,["message",1])", "41/x,", "44/x,{}"}, "40|", "open|"},
      {{kShake, open, "41"}, "40|end", "open|close|"},
      {{kShake, open, "1", open}, "40|end", "open|close|"},
      {{kShake, R"(44{"message":"full"})"}, "40|end", "error the server refuses it: full|close|"},
      {{kShake, R"(42["message",1])"},
       "40|end",
       "error a message came before the connection was open|close|"},
      {{kShake, open, R"(451-["message",{"_placeholder":true,"num":0}])"}, "40|end", "open|close|"},
      {{kShake, open, R"(42["message",{"ty)"}, "40|end", "open|close|"},
      {{kShake, open, "42{}"}, "40|end", "open|close|"},
      {{kShake, open, "9"}, "40|end", "open|close|"},
      {{"0nonsense"}, "end", "error it can't be read|close|"},
      {{""}, "end", "error it can't be read|close|"},
  };
  for (const Case& one : cases) {
    std::string heard;
    SocketIoCaller caller([&](const SocketIoNews& news) { heard += ToText(news) + "|"; }, 85);
    caller.OnOpen(0);
    for (const std::string& text : one.comes) caller.Hear(text, 1);
    caller.OnGone("");
    // The close must be the very last thing heard, whatever came before.
    if (!heard.ends_with("close|")) heard += "no close";
    // What the lost connection should add: nothing if the caller had already closed, as a close is
    // told only once; an error and a close if it never got as far as open; otherwise just the
    // close.
    const std::string end = one.heard.ends_with("close|") ? ""
                            : one.heard.empty()           ? "error|close|"
                                                          : "close|";
    EXPECT_EQ(Said(caller), one.said) << one.comes.back();
    EXPECT_EQ(heard, one.heard + end) << one.comes.back();
  }
}

TEST(SocketIo, CallerSaysNothingEarlyOrTooLongAndEndsASilence) {
  TestApp app;
  std::string heard;
  SocketIoCaller caller([&](const SocketIoNews& news) { heard += ToText(news) + "|"; }, 85);
  caller.OnOpen(0);
  EXPECT_FALSE(caller.Emit("request", 1));
  caller.Hear(kShake, 1);
  // The handshake alone isn't enough; sending is allowed once the server has answered the "40".
  EXPECT_FALSE(caller.Emit("request", 1));
  caller.Hear("40{\"sid\":\"u2p\"}", 1);
  // Zero is a real id and must be written, hence "420[" below.
  EXPECT_TRUE(caller.Emit("request", Json::Object({{"type", 1}}), 0));
  // With the name and brackets around them, 60 letters pass the limit of the handshake. The text
  // is refused whole and doesn't show up in what was said.
  EXPECT_FALSE(caller.Emit("request", std::string(60, 'x')));
  EXPECT_EQ(Said(caller), R"(40|420["request",{"type":1}]|)");
  // Move returns the time at which it has something to do: last heard at 1, plus 25 and 20
  // seconds, is 46.
  EXPECT_DOUBLE_EQ(caller.Move(45.9), 46);
  EXPECT_EQ(heard, "open|");
  caller.Move(46);
  EXPECT_EQ(heard, "open|close|");
}

// A game and a server that answers each request with twice its number.
class SocketIoLineTest : public testing::Test {
 protected:
  TestApp app;
  WebSocketPeer peer;
  // Optional so that a test can take the server away and bring it back. It has to stand before
  // game, which asks it for its address.
  std::optional<SocketIoServer> server{std::in_place, peer};
  SocketIo game{{.url = server->Url()}};
  std::string heard, served;

  SocketIoLineTest() {
    game.onOpen.Add([this] { heard += "open|"; });
    game.onClose.Add([this] { heard += "close|"; });
    game.onError.Add([this](const std::string& why) { heard += "error " + why + "|"; });
    game.onEvent.Add(
        [this](const std::string& name, const Json& data) { heard += name + data.Dump() + "|"; });
    server->onCome = [this](int64_t client) { served += "came " + std::to_string(client) + "|"; };
    server->onGone = [this](int64_t client) { served += "gone " + std::to_string(client) + "|"; };
    server->onEvent = [this](int64_t client, const std::string& name, const Json& data, const auto& answer) {
      served += name + data.Dump() + "|";
      // Empty when the game sent the event without a callback, as with "push" and "bye".
      if (answer) answer(data.AsInt() * 2);
      if (data == Json("push")) server->Push(client, "message", "pushed");
      if (data == Json("bye")) server->Close(client);
    };
  }
  // Empties the record, so each expectation sees only what came since the last.
  std::string TakeHeard() { return std::exchange(heard, {}); }
};

TEST_F(SocketIoLineTest, AsksAnswersPushesAndEnds) {
  // Dropped and not kept for later: the list of what was served starts with request21.
  game.Emit("request", 1);  // nobody there yet
  game.Connect();
  // A second call while connecting does nothing; only one "came 1" and one "open" follow.
  game.Connect();
  EXPECT_FALSE(game.IsOpen());
  app.step(2);
  ASSERT_TRUE(game.IsOpen());
  int answer = 0;
  game.Emit("request", 21, [&](const Json& arguments) { answer = int(arguments[0].AsInt()); });
  game.Emit("request", "push");
  app.step(2);
  EXPECT_EQ(answer, 42);
  EXPECT_EQ(TakeHeard(), "open|message\"pushed\"|");

  // A game without frames answers the server's pings all the same: it is still there after two minutes.
  SetPaused(true);
  app.run(120);
  SetPaused(false);
  app.step();
  EXPECT_TRUE(game.IsOpen());

  game.Emit("request", "bye");
  app.step(2);
  EXPECT_EQ(TakeHeard(), "close|");
  game.Connect();
  app.step(2);
  // Closing on the game's own wish isn't reported by onClose, so only "open|" is heard, while the
  // server does see client 2 go.
  game.Close();
  app.step(2);
  EXPECT_EQ(TakeHeard(), "open|");
  EXPECT_EQ(served, "came 1|request21|request\"push\"|request\"bye\"|gone 1|came 2|gone 2|");
  EXPECT_TRUE(app.problems().empty());
}

TEST_F(SocketIoLineTest, TellsWhenTheServerGoesAndTriesAsOftenAsItMay) {
  game.Connect();
  app.step(2);
  server.reset();
  app.step(2);
  EXPECT_EQ(TakeHeard(), "open|close|");
  // The peer is still there but no longer has a server on that path, so the try ends with a 404.
  game.Connect();
  app.step(2);
  EXPECT_EQ(TakeHeard(), "error HTTP 404|close|");

  // With attempts to spare, failed tries are kept quiet: 9 seconds without a server tell nothing,
  // and the connection opens by itself once there is one.
  SocketIo patient({.url = peer.Url("/socket.io/?EIO=4&transport=websocket"), .reconnectionAttempts = 2});
  std::string told;
  patient.onOpen.Add([&] { told += "open"; });
  patient.onClose.Add([&] { told += "close"; });
  patient.Connect();
  app.run(9);
  EXPECT_EQ(told, "");
  server.emplace(peer);
  app.run(2);
  EXPECT_EQ(told, "open");
  // Losing an open connection is told at once, but when no try succeeds, close comes only after
  // the last of them.
  server.reset();
  app.run(2);
  EXPECT_EQ(told, "openclose");
  patient.Connect();
  app.run(11);
  EXPECT_EQ(told, "opencloseclose");
}

}  // namespace
