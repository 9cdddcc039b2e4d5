#pragma once

#include <cstdint>
#include <utility>

#include "engine/time/event.h"

// Another plays now: the profile has become somebody else's, or the child's mode has begun or ended.
enum class AnotherPlays : uint8_t { Player, KidMode };

// Who remembers something of the player hears of the next one and lets go of it; what is to come back with
// them lies in their profile. A sync brings no other player, nor does a guest who takes their progress along
// into an account.
struct WhoPlays {
  int number = 0;                 // grows with each
  bool areChildsSongsIn = false;  // or are coming: set by who changes the lists

  // The grown-up plays when the child's mode is off and the grown-up's own songs are in: the mode changes
  // half a second before the songs do. Whoever gives, takes or shows something of the grown-up's asks this at
  // that moment.
  bool IsGrownUp() const;
  // Comes at once, with the new profile or songs already there.
  engine::Event<AnotherPlays> onAnother;

  void Tell(AnotherPlays news) { ++number, onAnother(news); }
};

WhoPlays& whoPlays();  // in this run

// What an answer about the player is handed to: it is dropped if another plays by then.
template <class Answer>
auto ForThisPlayer(Answer answer) {
  return [asked = whoPlays().number, answer = std::move(answer)](auto&&... what) {
    if (asked == whoPlays().number) answer(std::forward<decltype(what)>(what)...);
  };
}
