#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "base/bus/singletons.h"
#include "engine/time/scheduler.h"

struct SOTDFeature;

// Today's song: that of a live event, else one for each day of the player.
class SongOfTheDay : public MonoSingleton<SongOfTheDay> {
 public:
  using SongId = std::pair<int, std::string>;  // number and content id
  std::optional<SongId> songOfTheDayID;
  LocalTime endOfSOTD;
  int sotdPosition = 2;                           // of its card on the home screen
  Event<const std::optional<SongId>&> OnSetSOTD;  // after each refresh; its place and its end may be new, too

  bool IsSongOfTheDay(std::string_view qrdId, int id) const;
  Routine CheckSongOfTheDay();
  Routine WaitForSOTDBeforeFireEvent();
  void RefreshSOTD();

  void OnFirstFrame() override;
  void OnPaused(bool paused) override;

 private:
  // Looks for a new one if the present one's time is over; the second does so when it is.
  void RenewSOTD();
  void RenewSOTDAtItsEnd();
  void TakeSongOfEvent(const SOTDFeature& event);
  void TakeSongOfPlayersDay();
  bool SetSOTD(int daydiff);  // draws one

  bool isSOTDChecked_ = false;
  DelayedCall refreshSOTD_;
  RoutineHandle refreshing_;
};
