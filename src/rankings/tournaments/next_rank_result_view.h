#pragma once

#include <optional>

#include "base/bus/message_bus.h"
#include "rankings/tournaments/tournament_rows.h"
#include "ui/visual_state/visual_state.h"

// A line below a result: a gift of the tournament that waits, the new place there, or the place in the song.
// Without any of them it asks to be taken away.
class NextRankResultView : public Component {
 public:
  // Whether the line of the present result has something to say; none: nobody knows yet.
  static std::optional<bool>& FinishRankProcess();

  Ref<TournamentBadge> badge;
  Ref<TextOrv> text;
  Ref<VisualState> look;  // 0 waits, 1 has a place, 2 a gift

  void OnEnabled() override;
  void Init();
  void ButtonViewRank();

  // What a place in a song's board says: the badge's text, and the sentence.
  static std::pair<std::string, std::string> PraiseFor(int place);

  void ShowSample();
  void ShowSampleLong();
  void ShowSampleGift();

 private:
  Routine WaitForFetchLeaderboard();
  void ProcessAfterCheckTournament();
  void Tell(int rank, const std::string& place, const std::string& sentence);
  int PlaceInSong() const;
  bool showTournament = false;
};
