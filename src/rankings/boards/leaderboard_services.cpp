/*
 * Sends the player's totals to the boards server and fetches boards from it. StartLeaderboardSync
 * gathers the totals and a routine posts them; a saved flag records whether they arrived, and
 * RetryFailedLeaderboardSync goes by that flag. Boards are read through one repository for each
 * metric, region and kind, which asks a fetcher for the rows. A successful submission marks these
 * repositories out of date.
 */
#include "rankings/boards/leaderboard_services.h"

#include "config/framework/game_config_manager.h"
#include "config/framework/game_info.h"
#include "engine/data/describe.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "rankings/boards/boards_server.h"
#include "rankings/profile/user_profile_services.h"

DESCRIBE(LeaderboardServices) {}

namespace {

constexpr const char* kBoardsPath = "spin-off/leaderboards";

const std::string& BundleId() {
  return Norq::GameConfig::GameConfigManager::Shared().GameInfo->ProfileLeaderboardId;
}

[[maybe_unused]] const bool betterRecordsAreSent = AddStartStep(StartStage::TypesDescribed, [] {
  // The service is looked up when the profile calls this, not during the start step.
  AskedByProfile().startLeaderboardSync = [] { LeaderboardServices::Instance()->StartLeaderboardSync(); };
});

}  // namespace

std::string LeaderboardServices::GenerateLeaderboardKey(std::string_view bundleId, std::string_view scope,
                                                        std::string_view metric) {
  // Bundle "game", scope "fr" and metric "star" give "leaderboard:game:fr:highest:star". Totals
  // are sent and boards are fetched under the same key, so both must build it here.
  return "leaderboard:" + std::string(bundleId) + ":" + std::string(scope) +
         ":highest:" + std::string(metric);
}

// ---- What the player has reached

std::optional<Json> LeaderboardServices::TotalsOfPlayer() {
  const auto lacks = [](const char* what) {
    LogError(what);
    return std::nullopt;
  };
  const std::string& id = UserProfileServices::Instance()->FirebaseId();
  if (id.empty()) return lacks("FirebaseId is null or empty.");
  const PlayerDataModel& player = Profile();
  const int stars = player.GetTotalStar(), crowns = player.GetTotalCrown();
  const float score = player.GetTotalScore();
  // Test songs and a player with nothing yet are normal cases, so they end without a logged error.
  // That is why this stands before the checks of bundle and country.
  if (PlayerDataService::IsUseTestSongList() || (stars == 0 && crowns == 0 && score == 0))
    return std::nullopt;
  if (BundleId().empty()) return lacks("Bundle ID is null or empty.");
  if (player.country.empty()) return lacks("Region is null or empty.");

  const int songs = player.GetTotalUniqueSongPlayed();
  Json data = Json::Array();
  // Every metric goes to two boards, the world's and the country's. The primary score puts `first`
  // ahead and lets `second` settle ties: 12 stars with 5 crowns give 120005, against 120004 with 4
  // crowns. This needs `second` to stay below 10000.
  const auto add = [&](const char* metric, const char* name, const Json& value, float first, float second) {
    data.Add(Json::Object(
        {{"keys", Json::Array({GenerateLeaderboardKey(BundleId(), kWorld, metric),
                               GenerateLeaderboardKey(BundleId(), player.country, metric)})},
         {"metrics",
          Json::Object(
              {{"level", player.levelNew}, {"primaryScore", first * 10000.0f + second}, {name, value}})}}));
  };
  add(MetricStar, "star", stars, float(stars), float(crowns));
  add(MetricCrown, "crown", crowns, float(crowns), float(stars));
  add(MetricScore, "score", score, score, float(stars));
  add(MetricUniqueSong, "uniqueSongPlayed", songs, float(songs), float(stars));
  // Here the level leads and the experience follows, though the value sent under the metric's name
  // is the experience.
  add(MetricUserLevel, "xp", player.xp, float(player.levelNew), float(player.xp));
  return Json::Object({{"bundleId", BundleId()}, {"firebaseId", id}, {"data", std::move(data)}});
}

void LeaderboardServices::StartLeaderboardSync() {
  if (!BoardsServer::IsKnown()) return;
  // The flag is cleared before the totals are gathered, so if they are lacking or the game quits
  // midway, a later retry still sees work to do. If it is clear already, a needless save is
  // spared.
  if (!HasLeaderboardSubmissionFailed()) MarkLeaderboardSubmitted(false);  // until they have arrived
  if (std::optional<Json> totals = TotalsOfPlayer()) StartRoutine(SubmitLeaderboardAsync(std::move(*totals)));
}

Routine LeaderboardServices::SubmitLeaderboardAsync(Json totals) {
  const int number = ++submissions_;
  // The sender has to be read before `totals` is moved into the lambda below.
  const std::string sender = totals["firebaseId"].AsText();
  const auto write = [totals = std::move(totals)] { return totals.Dump(); };
  // The JSON is written out in the background, to keep that work off the game's thread.
  const std::string text = co_await InBackground(write);
  const std::shared_ptr<HttpRequest> request =
      SendHttp(BoardsServer::CreateRequest(kBoardsPath, "POST", text));
  co_await Until(request);
  // Another player may have signed in during the wait. The answer then says nothing about the
  // present one, so neither the flag nor the boards are touched.
  if (sender != UserProfileServices::Instance()->FirebaseId()) co_return;
  const bool isDone = request->error() == HttpError::None;
  if (isDone) {
    // The new totals may have moved players about, so boards fetched earlier are no longer
    // current.
    for (auto& [name, boards] : _repositories) boards.SetCacheDirty();
  } else {
    LogError("Error submitting leaderboard: " + request->errorText());
  }
  // If submission 2 starts while 1 is on its way, 1 comes back to find submissions_ at 2 and
  // leaves the flag to the later one.
  if (number == submissions_) MarkLeaderboardSubmitted(isDone);  // else newer totals are on their way
}

void LeaderboardServices::RetryFailedLeaderboardSync() {
  if (HasLeaderboardSubmissionFailed()) StartLeaderboardSync();
}
bool LeaderboardServices::HasLeaderboardSubmissionFailed() {
  // Whatever isn't 1 counts as not sent, so a submission still on its way looks the same as a
  // failed one.
  return preferences().GetInt(LeaderboardSubmittedKey) != 1;
}
void LeaderboardServices::MarkLeaderboardSubmitted(bool isDone) {
  preferences().SetInt(LeaderboardSubmittedKey, isDone ? 1 : 0);
  preferences().Save();
}

void LeaderboardServices::Forget() {
  for (auto& [name, boards] : _repositories) boards.Forget();
  // The totals count as unsent again, so the next retry sends them.
  MarkLeaderboardSubmitted(false);
}

// ---- The boards

void LeaderboardServices::GetLeaderboard(const std::string& metric, const std::string& region,
                                         bool isCurrentUser, OnItems onSuccess, Orvane::FetchFailed onError) {
  // The name keeps the player's own board apart from the full one for the same metric and region.
  // The repository is made at the first request, and later requests with that name find it again.
  const std::string name =
      (isCurrentUser ? "user-leaderboard:" : "full-leaderboard:") + metric + ":" + region;
  BoardRepository& boards =
      _repositories.try_emplace(name, isCurrentUser ? _userLeaderboardFetcher : _leaderboardFetcher)
          .first->second;
  boards.Get({metric, region}, std::move(onSuccess), std::move(onError));
}

// Gives nothing if the answer has no `body` array, whereas an empty array is a valid board without
// rows. It works on its text alone, which lets the fetcher run it in the background. Saturated
// brings the numbers into the range of an int.
std::optional<LeaderboardServices::Items> LeaderboardServices::ReadBoard(const std::string& text) {
  const Json::Parsed parsed = Json::Parse(text);
  const Json& body = parsed.value["body"];
  if (!body.IsArray()) return std::nullopt;
  Items items;
  for (const Json& json : body.items()) {
    const Json& info = json["customInfo"];
    const auto number = [&info](const char* name) { return Saturated(info[name].AsInt()); };
    items.push_back({.firebaseId = json["firebaseId"].AsText(),
                     .name = json["name"].AsText(),
                     .avatar = json["avatar"].AsText(),
                     .region = json["region"].AsText(),
                     .customInfo = {.level = number("level"),
                                    .star = number("star"),
                                    .crown = number("crown"),
                                    .score = number("score"),
                                    .uniqueSongPlayed = number("uniqueSongPlayed")},
                     .rank = Saturated(json["rank"].AsInt()),
                     .rankPercentage = float(json["rankPercentage"].AsNumber())});
  }
  return items;
}

void LeaderboardServices::LeaderboardFetcher::Fetch(const Board& board, std::function<void(Items)> onSuccess,
                                                    Orvane::FetchFailed onError) {
  const auto& [metric, region] = board;
  const std::string& id = UserProfileServices::Instance()->FirebaseId();
  // The id is required for the full board too, although it is sent for the player's own board
  // alone.
  if (id.empty()) return onError("FirebaseId is null or empty.");
  // Asks for the first 100 places. The key contains colons, so it is escaped like the other
  // values.
  const std::string path = std::string(kBoardsPath) + "?bundleId=" + EscapeUrl(BundleId()) +
                           "&key=" + EscapeUrl(GenerateLeaderboardKey(BundleId(), region, metric)) +
                           "&offset=0&limit=100" + (isCurrentUser ? "&firebaseId=" + EscapeUrl(id) : "");
  const Ref<LeaderboardServices> service = LeaderboardServices::Instance();
  SendHttp(
      BoardsServer::CreateRequest(path),
      [service, onSuccess = std::move(onSuccess), onError = std::move(onError)](HttpRequest& request) {
        if (request.error() != HttpError::None) return onError(request.errorText());
        // The background step writes its result here and the step after it reads it, so both share
        // ownership. The text is taken out of the request beforehand, and the parsing doesn't need
        // the request any more.
        const auto read = std::make_shared<std::optional<Items>>();
        RunInBackground([read, text = request.TakeBody()] { *read = ReadBoard(text); },
                        [read, onSuccess, onError] {
                          *read ? onSuccess(std::move(**read)) : onError("The board can't be read.");
                        },
                        service);
      },
      service);
}
