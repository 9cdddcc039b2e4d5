#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/json.h"
#include "engine/net/web_socket.h"
#include "engine/time/event.h"

namespace engine {

// What one end of a Socket.IO connection hears from the other.
struct SocketIoNews {
  enum class Kind : uint8_t { Open, Event, Answer, Error, Close };
  Kind kind = Kind::Open;
  std::string name = {};  // the event's; what an error says
  Json arguments = {};    // an array
  int64_t id = kNone;     // of an answer, or of an event that wants one
  static constexpr int64_t kNone = -1;
};

// Socket.IO 5 over Engine.IO 4, by WebSocket alone and without binary messages: texts in, texts and news out,
// time as told. Both ends have what stands here.
class SocketIoEnd : public SocketTalk {
 public:
  using Listener = std::function<void(SocketIoNews)>;

  // False, and nothing happens, where there is no connection or the other end takes no text of that length.
  bool Emit(std::string_view event, const Json& argument, int64_t id = SocketIoNews::kNone);
  bool Answer(int64_t id, const Json& argument);
  // Says goodbye. No news come after it.
  void Leave();
  bool IsOpen() const { return isOpen_; }  // or was, before it ended

  void OnText(std::string_view text, double now) override;
  void OnGone(std::string_view why) override;

 protected:
  struct Packet {
    char type = 0;
    std::string space = {};  // "" is the one that is used
    int64_t id = SocketIoNews::kNone;
    Json data = {};
  };
  explicit SocketIoEnd(Listener hear) : hear_(std::move(hear)) {}

  // What belongs to the line itself: a handshake, a ping, its answer. False where it makes no sense.
  virtual bool TakeSign(char type, std::string_view text, double now) = 0;
  // Whoever comes to a space, or is refused.
  virtual void TakeEntry(const Packet& packet) = 0;

  void Tell(SocketIoNews news);
  // Ends the connection from this side. `why` goes to the log; "" is nothing special.
  void End(std::string_view why);

  bool isOpen_ = false;
  double heardAt_ = 0;
  size_t mostBytes_ = 1'000'000;  // that the other end takes

 private:
  void TakePacket(std::string_view text);
  bool Send(std::string text);

  Listener hear_;
  bool isOver_ = false;
};

// The end that calls.
class SocketIoCaller : public SocketIoEnd {
 public:
  // How long it bears silence until the server has named its own limits.
  SocketIoCaller(Listener hear, double silence) : SocketIoEnd(std::move(hear)), silence_(silence) {}

  void OnOpen(double now) override { heardAt_ = now; }
  double Move(double now) override;

 private:
  bool TakeSign(char type, std::string_view text, double now) override;
  void TakeEntry(const Packet& packet) override;

  double silence_;
};

// A server's end of one connection.
class SocketIoHost : public SocketIoEnd {
 public:
  SocketIoHost(Listener hear, std::string sid);

  void OnOpen(double now) override;
  double Move(double now) override;

  static constexpr double kPingInterval = 25, kPingTimeout = 20;
  static constexpr int kMostBytes = 100'000;  // of a message

 private:
  bool TakeSign(char type, std::string_view text, double now) override;
  void TakeEntry(const Packet& packet) override;

  std::string sid_;
  double pingAt_ = 0, endsAt_ = 0;
};

// A connection of the game to a Socket.IO server. All its news come in a frame, on the main thread.
class SocketIo : public Tracked {
 public:
  struct Settings {
    std::string url;                  // with "/socket.io/?EIO=4&transport=websocket"
    double reconnectDelay = 5;        // seconds between two tries
    int reconnectionAttempts = 0;     // further tries of a connection that never opened
    double ackExpirationTime = 1800;  // for which an answer is waited for
    double pingInterval = 25, pingTimeout = 60;
  };
  using Answered = std::function<void(const Json& arguments)>;

  explicit SocketIo(Settings settings) : settings_(std::move(settings)) {}
  ~SocketIo() override;

  void Connect();  // nothing while there is a connection, or one comes about
  void Close();    // without news
  bool IsOpen() const { return isOpen_; }

  // What is said while it isn't open is lost.
  void Emit(std::string_view event, Json argument, Answered answered = {});

  Event<> onOpen, onClose;
  Event<std::string> onError;
  Event<std::string, Json> onEvent;  // its name and first argument

 private:
  struct Waiting {
    Answered answered;
    double until = 0;
  };
  void Hear(const SocketIoNews& news);
  void Call();

  Settings settings_;
  std::shared_ptr<SocketIoCaller> end_;  // the present try's; touched on its own thread only
  std::map<int64_t, Waiting> waiting_;
  int64_t lastId_ = -1;
  int try_ = 0, triesLeft_ = 0;  // news of an earlier try are none
  bool isCalling_ = false, isOpen_ = false;
  std::string error_;
};

}  // namespace engine
