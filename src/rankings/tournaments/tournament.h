#pragma once

#include <functional>

#include "engine/time/date.h"
#include "engine/time/scheduler.h"
#include "playerdata/player_data_model.h"
#include "rankings/seasons/ranking_records.h"

// The player in the tournament, as home, results and the field know it. This lasts for the run; the times are
// in the preferences, and what the player has reached is in the profile.
class Tournament {
 public:
  using Data = APITournamentResponse::TournamentResponseData;

  // Whether there are any: they are switched on, have a service, and aren't for children. All else asks this.
  static bool IsOpen();

  // ---- What is known

  std::vector<APITournamentResponse::TournamentPlayerRank> ranks;                // the best first
  std::vector<APITournamentResponse::TournamentReward> rewards;                  // for bands of places
  std::vector<APITournamentResponse::TournamentPersonalReward> personalRewards;  // for stars, at most three
  static constexpr int kRunning = 2;                                             // beyond that it is over
  int tournamentStatus = 0;
  int tournamentRank = 0;           // from 1; 0: none
  bool isClaimed = false;           // what the place has won at the end
  bool hasChest = false;            // it is over, and something waits there
  bool callUpdateScore = false;     // a gain was sent, and nobody has told the player of the new place
  bool isOutOfReach = false;        // the last question had no answer
  bool needCheckTournament = true;  // there may be news that the clock doesn't tell
  bool showTourPopup = false;       // the player hasn't said under which name to enter

  bool IsJoiningPutOff() const;  // "Not now" holds for the day
  void PutOffJoining(bool isPutOff);

  int OwnPlace() const;                                      // in `ranks`, from 0; -1: none
  const std::vector<QuestReward>* PrizeOf(int place) const;  // from 0; or none
  // From 1, of the next one above who is within reach of that score; 0: nobody.
  int PlaceToPass(int score) const;
  // 0 to 2 for the first three places, 3 up to the tenth, 4 for all others.
  static int ClassOf(int rank);

  // ---- Time

  // Two of them have a next change; the third counts from the last one.
  enum class Phase { Ahead, Running, Over };
  struct Moment {
    Phase phase = Phase::Over;
    double seconds = 0;
  };
  static Moment Now();
  static bool IsRunning() { return IsOpen() && Now().phase == Phase::Running; }

  // ---- Gifts for stars

  bool HasGift() const;    // one that can be claimed
  float Progress() const;  // along a way on which the gifts stand at equal distances
  // Gives that gift and those before it, and answers what was in them: nothing without the stars.
  std::vector<QuestReward> ClaimGifts(int index);
  // Gives those of the last tournament that were never claimed, and shows them; false: there are none.
  bool CheckOldPersonalReward();

  // ---- The service

  enum class Told { News, Nothing, OpenedBefore, NoAnswer };
  using Answer = std::function<void(Told)>;
  void Check(Answer answer);  // how the player's tournament stands
  // Enters the next one, once the chest of the last is claimed.
  void CheckNextTournament(Answer answer);
  // What the chest holds is the player's before the answer comes, and waits in Untold().
  void ClaimChest(Answer answer);
  // To be called every second while the player is at home: looks for news whenever some may be there.
  void LookAfter();
  bool ShowReward();  // from a chest, or that of the last tournament's stars; false: there is nothing
  static TournamentWin& Untold();  // in the player's profile; empty: there is nothing to tell
  void Forget();                   // another plays now

  void UpdateTourData(const Data& data);
  void FilterRewardTournament(Data data);

  static constexpr const char *TOUR_START_TIME = "tournament_starttime",
                              *TOUR_END_TIME = "tournament_endtime", *NEXT_TOUR_ID = "next_tournament_id",
                              *NEXT_TOUR_DATE = "next_tournament_date", *TOUR_NAME = "tournament_name",
                              *OLD_TOUR_ID = "old_tournament_id", *OLD_TOUR_NAME = "old_tournament_name",
                              // That the player has entered with a name.
                                                                      *CHECK_TOUR_POPUP = "popup_tournament";

 private:
  void AskRank(std::string id);
  void AskForChest(const std::string& id, const Answer& answer);
  void EndCheck(Told told);
  void Enter(const std::string& id, const Answer& answer);
  void Take(const Data& data);
  void Begin(const std::string& id);
  std::vector<QuestReward> PayOldGifts();
  bool IsNewsDue() const;
  void Rest(Told told);
  void AskAgain(const std::string& id);

  std::vector<Answer> waiting_;  // for the check that is under way
  bool isKnown_ = false;         // since the profile's tournament is the present one
  bool isLooking_ = false;
  double pause_ = 0, looksAgainAt_ = 0;  // seconds
  DelayedCall again_;
};

Tournament& tournament();  // that of this run
