#pragma once

#include "game.h"
#include "session/play_request.h"
#include "session/run_result.h"

struct ResultButton {
  std::string text;         // its key
  bool isForVideo = false;  // one comes first
};
struct ResultButtons {
  ResultButton replay, next;
  bool isNextLit = true;  // which of them is the thing to press
};

// What stands below a result, and what the two buttons there say and do. The songs to play next are one. The
// rules of a kind of play can name the template of another, which takes their place: from the screen's bar to
// the buttons.
class ResultEnding : public Component {
 public:
  // ---- What the screen tells, in this order, and anew when it comes back

  // The result's top takes so much of the place. A new player's first result has no button but "next".
  virtual void ShowRun(const RunResult& run, float header, bool isFirst) = 0;
  virtual void StartInit() = 0;  // no popup lies over the screen any more
  virtual void Present() = 0;    // the result has been told, and the player looks for the way on

  // ---- The buttons. Once one has led away they aren't pressed any more.

  virtual ResultButtons Buttons() const = 0;  // asked again after each ResultSongSuggestion
  virtual void OnReplay() = 0;
  virtual void OnNext() = 0;

  // ---- What it tells the screen

  Event<const PlayRequest&> plays;  // leads away, unless something else has
  Event<float> scrolled;            // by so much, in layout units: the result's top makes room
};
