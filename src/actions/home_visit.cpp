/*
 * Keeps one opener for each kind of win and, on a visit, asks them in the order of the enum until
 * one has opened something.
 */
#include "actions/home_visit.h"

#include "game.h"

namespace {

struct WaitingAtHome {
  std::map<Won, std::function<bool()>> openers;
};

}  // namespace

// A second opener for the same kind replaces the first.
void AtHome(Won what, std::function<bool()> open) {
  PerRun<WaitingAtHome>().openers[what] = std::move(open);
}

bool OpenWhatWasWon() {
  const auto& openers = PerRun<WaitingAtHome>().openers;
  // any_of stops at the first true, so the openers after it aren't called and keep their turn for
  // a later visit.
  return std::any_of(openers.begin(), openers.end(), [](const auto& entry) { return entry.second(); });
}
