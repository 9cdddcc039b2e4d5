#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "base/bus/singletons.h"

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
  void OnFrame() override;

 private:
  void TakeSongOfEvent(const SOTDFeature& event);
  void TakeSongOfPlayersDay();
  bool SetSOTD(int daydiff);  // draws one

  bool isSOTDChecked_ = false;
  bool endsByItself_ = false;  // else with the player's day
  RoutineHandle refreshing_;
};
