#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

// Texts in nodes that a server keeps, at the address "realtimeDatabaseUrl" of the settings. Whoever hears a
// node is told at once what changes in it. When the line breaks it calls again, and tells what has changed
// meanwhile.
class RealtimeDatabase {
 public:
  using Done = std::function<void(const std::string& error)>;  // "" after success; comes in a later frame
  using Changed = std::function<void(const std::string& child, const std::string& value)>;

  static bool IsThere();  // an address is set
  // Without a name: the account is this installation's own. After a failure nothing goes on; another call
  // tries again.
  void SignInAndHear(const std::string& node, Changed changed, Done done);
  void Write(const std::string& child, const std::string& value);  // in the node that is heard
  void Step();                                                     // brings what has come

 private:
  enum class State { Resting, Joining, Joined };
  void Call();
  void Say(const std::string& json);
  void SayWrite(const std::string& child, const std::string& value);
  void Read(const std::string& text);
  void Fail(const std::string& error);

  State state_ = State::Resting;
  std::string node_;
  Changed changed_;
  Done done_;                                           // of the first joining alone
  std::map<std::string, std::string> known_, unheard_;  // what the server said; what it has yet to take
  bool isKnown_ = false;  // the first values are there: what differs from now on is news
  std::shared_ptr<class SocketInbox> line_;
  double due_ = 0;  // of real time: when a silent server is given up, or called again
};

// That of this run.
RealtimeDatabase& realtimeDatabase();
