#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// What one end of a WebSocket hears and says, in texts. Whoever carries them calls it, one call at a time,
// with the seconds of one clock. The game's own end is carried by a thread of its own, which goes on while
// the app is paused.
class SocketTalk {
 public:
  virtual ~SocketTalk() = default;

  virtual void OnOpen(double /*now*/) {}
  virtual void OnText(std::string_view text, double now) = 0;
  // The line is gone, or never came about. Nothing comes after it.
  virtual void OnGone(std::string_view why) = 0;
  // Does what has become due; answers when to ask again.
  virtual double Move(double /*now*/) { return kNever; }

  // Ends the line instead where too much waits: the other end takes nothing more.
  void Say(std::string text);
  // Ends the line, once what was said before is on its way.
  void HangUp() { hangsUp_ = true; }
  bool HangsUp() const { return hangsUp_; }

  // For who carries it. False when there is nothing to send.
  bool TakeSaid(std::string& text);
  bool HasSaid() const { return !said_.empty(); }
  void Hear(std::string_view text, double now);
  void HearBinary();  // nobody here speaks it: the line ends

  size_t longest = 1'000'000;  // bytes of a text; one that is longer ends the line

  static constexpr double kNever = 1e300;

 private:
  std::deque<std::string> said_;
  size_t waiting_ = 0;  // bytes of them
  bool hangsUp_ = false;
};

// Calls a server, by "ws://" or "wss://", and lets the talk speak with it until one of them hangs up.
void CallSocket(std::string url, std::shared_ptr<SocketTalk> talk);
// Runs it where the game's talks are carried, in order. What it made them say is sent at once.
void OnSocketThread(std::function<void()> action);

namespace detail {
// The other end of the wire in tests.
class SocketWire {
 public:
  virtual ~SocketWire() = default;
  virtual int port() const = 0;
  virtual void Step() = 0;  // once in each step of the app
  // The server's side of a talk with who asks for that path; none, and why, where it lets nobody in.
  virtual std::shared_ptr<SocketTalk> Enter(const std::string& path, std::string& why) = 0;
};
void AddSocketWire(SocketWire& wire);
void RemoveSocketWire(SocketWire& wire);
// For a test's app, before each of its frames, as with StepHttp.
void StepSockets();
}  // namespace detail

}  // namespace engine
