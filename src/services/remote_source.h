#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/ordered_map.h"
#include "engine/time/event.h"

// The server that holds what can be changed from afar. Here a file plays it: a JSON object of key to text,
// the game's own "remoteconfig", and over it those that the setting "remoteSource" names, a line for each.
class RemoteSource {
 public:
  using Values = engine::OrderedMap<std::string, std::string>;

  // Those that the game ships with, for who gets no others.
  static std::shared_ptr<const Values> BuiltIn();

  void SetFetchTimeout(double seconds) { timeout_ = seconds; }
  // Asks for the newest values. `done` runs in a later frame, whatever comes of it.
  void Fetch(std::function<void()> done);
  bool LastFetchSucceeded() const { return lastFetchSucceeded_; }
  // Brings into force what was fetched.
  void Activate() {
    active_ = fetched_;
    onActivated();
  }
  engine::Event<> onActivated;
  // Files that a developer has chosen; they hold over all others.
  std::function<std::vector<std::string>()> moreFiles = [] { return std::vector<std::string>(); };
  // What is in force, in the server's order; none before the first were activated.
  const std::shared_ptr<const Values>& ActiveValues() const { return active_; }

  // What a test plays.
  struct Play {
    bool fails = false;
    double seconds = 0;               // until it answers
    std::optional<std::string> text;  // in place of the file's
  };
  Play play;

 private:
  std::shared_ptr<const Values> fetched_, active_;
  double timeout_ = 10;
  bool lastFetchSucceeded_ = false;
};

// That of this run.
RemoteSource& remoteSource();
