/*
 * Builds requests to the boards server, whose address is a setting, and finds the words for a
 * failed one.
 */
#include "rankings/boards/boards_server.h"

#include "actions/home_questions.h"
#include "config/text/localization.h"
#include "engine/app/app.h"
#include "engine/data/json.h"
#include "engine/files/settings.h"

namespace {

constexpr const char* kBoardsUrl = "leaderboardUrl";
constexpr HttpLimits kBoardsLimits{.connect = 10, .whole = 20};

// The function is handed over, not its answer, so the setting is read whenever it is asked.
[[maybe_unused]] const bool boardsAreTold =
    AddStartStep(StartStage::TypesDescribed, [] { AskedByHome().hasBoards = BoardsServer::IsKnown; });

}  // namespace

bool BoardsServer::IsKnown() {
  return !Setting(kBoardsUrl).empty();
}

HttpCall BoardsServer::CreateRequest(const std::string& path, std::string method, std::string json) {
  std::string address = Setting(kBoardsUrl);
  // The slash is added where it lacks, so `path` must not begin with one.
  if (!address.ends_with('/')) address += '/';
  HttpCall call{.url = address + path, .method = std::move(method), .body = std::move(json)};
  call.limits = kBoardsLimits;
  if (!call.body.empty()) call.headers = {{"Content-Type", "application/json"}};
  return call;
}

std::string BoardsServer::Fault(const HttpRequest& request) {
  // The server's own message comes first; otherwise the text depends on whether there is a network
  // at all.
  const std::string said = Json::Parse(request.body()).value["message"].AsText();
  if (!said.empty()) return said;
  return Localization::Get(NetworkReachability() == Reachability::None ? "140" : "122");
}
