// What the service of tournaments is asked.

#include "config/country/geo_location_manager.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "playerdata/player_data_service.h"
#include "playerdata/who_plays.h"
#include "rankings/seasons/api_ranking_controller.h"
#include "rankings/seasons/ranking_requests.h"
#include "rankings/tournaments/tournament.h"
#include "session/multiplier_system.h"

using BattleMode::ResultData;

namespace {

// Only an unknown user is logged by id. For the other faults the log shows the request's body, as
// ProcessDataTour passes in what it sent and not what came back. Codes that have no wording of
// their own fall to the last one.
void LogTournamentError(const ResultData& reply, const std::string& body) {
  const int code = reply.result_code;
  if (code == ResultData::kUserNotFound)
    return LogError("Tournament user not found: " + Profile().appsflyer_id);
  LogError((code == ResultData::kCannotConnect ? "Tournament cannot connect: "
            : code == ResultData::kDataError   ? "Tournament Api data error: "
                                               : "Ranking Api Unexpected error: ") +
           body);
}

// The player's id goes in first and the further members are set after it. SendName counts on this
// order, as it gives an appsflyer_id of its own that has to stand over the profile's.
Json OfContestant(std::initializer_list<Json::Member> more) {
  Json body = Json::Object({{"appsflyer_id", Profile().appsflyer_id}});
  for (const auto& [name, value] : more) body.Set(name, value);
  return body;
}

// Both the tournament and the entrant are part of the key, so points kept for one pair are not
// sent for another: "t7" and "a1" give "tournament_points_t7_a1".
std::string WaitingPoints(const std::string& tournament, const std::string& entrant) {
  return "tournament_points_" + tournament + "_" + entrant;
}
// Taking also removes, so two calls in a row cannot send the same points. Whoever takes them has
// to send them or put them back.
int TakeWaitingPoints(const std::string& tournament, const std::string& entrant) {
  const std::string key = WaitingPoints(tournament, entrant);
  const int points = preferences().GetInt(key);
  preferences().Delete(key);
  return points;
}

}  // namespace

// All requests here pass through this one. `always` stands outside the ForThisPlayer wrapper and
// is called for each reply, while `success` and `error` go through the wrapper. Each of the three
// may be empty.
void APIRankingController::ProcessDataTour(const char* path, const Json& body, TextCallback success,
                                           FaultCallback error, FaultCallback always) {
  const auto answer = ForThisPlayer([body, success, error](const ResultData& reply) {
    if (reply.result_code == ResultData::kDone) return success ? success(reply.rawdata) : void();
    using APITournamentResponse::BaseJSON, APITournamentResponse::TourNotFoundData;
    // That there is no tournament now is not logged as an error. The reply can tell when the next
    // one comes, and this is stored before `error` is called, so that its handler can already read
    // the date.
    if (reply.result_code == ResultData::kNoTournament) {
      if (const auto next = BaseJSON<TourNotFoundData>::CreateFronJson(reply.rawdata))
        preferences().SetText(Tournament::NEXT_TOUR_DATE, next->next_tournament_date);
    } else {
      LogTournamentError(reply, body.Dump());
    }
    if (error) error(reply);
  });
  // `always` comes before the answer, so that what it stores is in place when the caller's own
  // callbacks run.
  client_->SendRequest<ResultData>(TournamentAddress(path), body, [always, answer](const ResultData& reply) {
    if (always) always(reply);
    answer(reply);
  });
}

void APIRankingController::CheckTournament(const std::string& name, const std::string& id,
                                           TextCallback success, FaultCallback error) {
  const PlayerDataModel& player = Profile();
  ProcessDataTour("api/checkTournament",
                  OfContestant({{"tournament_id", id},
                                {"facebook_id", player.facebook_id},
                                {"name", name},
                                {"country", GeoLocationManager::GetCountryCode()},
                                {"multiplier", MultiplierSystem::CurrentMultiplier()},
                                {"first_score", player.first_score}}),
                  std::move(success), std::move(error));
}

// Asks for the rank, but not again within three seconds of the last request. After a request at
// 100.0, a call at 103.0 still gets an empty text through `success`, and one at 103.1 goes out.
// Callers must therefore read an empty text as "nothing new".
void APIRankingController::CheckCurRank(const std::string& id, TextCallback success, FaultCallback error) {
  constexpr double kBetween = 3;  // seconds
  const double now = Time().RealTime();
  if (now <= timeCheckCurTour + kBetween) return success ? success("") : void();
  // Noted when the request leaves and not when it is answered, so a check that fails also holds
  // back the next one.
  timeCheckCurTour = now;
  // Nothing is what this says itself, to who asks too soon.
  const auto take = [success = std::move(success), error](const std::string& text) {
    // An empty text from the service would look like the early return above, so it goes to
    // `error`, with a default ResultData.
    if (text.empty()) return error ? error({}) : void();
    if (success) success(text);
  };
  ProcessDataTour("api/checkRank", OfContestant({{"tournament_id", id}}), take, error);
}

// Points that nobody took wait for the next call, which may bring none of its own. They are their player's,
// whoever plays by then, and a guest's are those of the account that they have joined.
void APIRankingController::UpdateScore(const std::string& id, int gain) {
  // With 7 points waiting and a gain of 5, one request carries 12. If nobody hears it, all 12 wait
  // again under the account's key, even those that were a guest's before.
  const std::string& entrant = Profile().appsflyer_id;
  const GuestEntrant& guest = Profile().guestEntrant;
  int score = gain + TakeWaitingPoints(id, entrant);
  if (guest.isJoined && guest.tournament_id == id) score += TakeWaitingPoints(id, guest.id);
  if (score == 0) return;
  // The removal of the waiting points is saved before the request leaves, so that a restart does
  // not find points that are already on their way.
  preferences().Save();
  // The key is made now and captured, since the profile may be another player's by the time of the
  // reply. For the same reason this is handed over as `always`.
  const auto keep = [waiting = WaitingPoints(id, entrant), score](const ResultData& reply) {
    if (!reply.isUnheard && reply.result_code != ResultData::kUserNotFound) return;
    // Added to what is there and not written over it, since another call may have failed
    // meanwhile: 12 and then 4 leave 16.
    preferences().SetInt(waiting, preferences().GetInt(waiting) + score);
    preferences().Save();
  };
  ProcessDataTour("api/updateScore", OfContestant({{"tournament_id", id}, {"score", score}}), {}, {}, keep);
}
void APIRankingController::ClaimReward(const std::string& id, TextCallback success, FaultCallback error) {
  ProcessDataTour("api/claimReward", OfContestant({{"tournament_id", id}}), std::move(success),
                  std::move(error));
}
void APIRankingController::UpdateName(const std::string& name, TextCallback success, FaultCallback error) {
  SendName(name, Profile().appsflyer_id, std::move(success), std::move(error));
}

// Serves for the account and for a guest alike: `entrant` replaces the id that OfContestant has
// put in, and the rest comes from the current profile.
void APIRankingController::SendName(const std::string& name, const std::string& entrant, TextCallback success,
                                    FaultCallback error) {
  ProcessDataTour("api/updateName",
                  OfContestant({{"appsflyer_id", entrant},
                                {"facebook_id", Profile().facebook_id},
                                {"name", name},
                                {"country", GeoLocationManager::GetCountryCode()},
                                {"multiplier", MultiplierSystem::CurrentMultiplier()}}),
                  std::move(success), std::move(error));
}

// The service hears first which place is the account's own, then that of the guest. Without an answer both
// are told again with the next check.
void APIRankingController::TakeGuestsPlace(std::function<void()> then) {
  // `guest` is a copy, but `name` refers into the profile. The lambdas below capture both by
  // value, because they run after the replies. `then` is called unchecked on every way out, so it
  // must not be empty.
  const std::string guest = Profile().guestEntrant.id, &name = Profile().facebook_name;
  if (guest.empty() || name.empty() || Profile().guestEntrant.isJoined) return then();
  // isJoined has to be set before UpdateScore, which takes the guest's waiting points only when it
  // is. The gain of 0 means that nothing is sent unless points were waiting.
  const auto end = [this, then](const std::string&) {
    Profile().guestEntrant.isJoined = true;
    Profile().NeedSaveOnly();
    UpdateScore(Profile().guestEntrant.tournament_id, 0);
    then();
  };
  // A guest that the service does not know has no place to join, so this counts as finished. After
  // other faults isJoined stays false, and the next call starts over.
  const auto fail = [end, then](const ResultData& fault) {
    fault.result_code == ResultData::kUserNotFound ? end("") : then();
  };
  const auto tellGuest = [this, guest, name, end, fail] { SendName(name, guest, end, fail); };
  // An account unknown to the service does not stop the guest's turn, but any other fault ends the
  // attempt here.
  SendName(
      name, Profile().appsflyer_id, [tellGuest](const std::string&) { tellGuest(); },
      [tellGuest, then](const ResultData& fault) {
        fault.result_code == ResultData::kUserNotFound ? tellGuest() : then();
      });
}

// The one request here without a contestant: its body is an empty object.
void APIRankingController::GetRewardConfig(TextCallback success, FaultCallback error) {
  ProcessDataTour("api/getRewards", Json::Object(), std::move(success), std::move(error));
}
