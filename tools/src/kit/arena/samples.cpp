/*
 * Plays the online services that the samples talk to: a token endpoint, one sheet of values and a
 * chat. OnOpen makes the token, /token hands it out, and the sheet is given only to a request that
 * carries it as Bearer. OnFurnish points each player's settings at these addresses. Chat messages
 * aren't stored, only passed to Say.
 */
#include "kit/arena/house.h"

namespace arena {
namespace {

// What the samples write to: a sheet behind a token, and the team's chat.
class SamplesService : public Service {
 public:
  void OnOpen() override {
    token_ = std::to_string(house().dice().Next()) + std::to_string(house().dice().Next());
  }
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("sheetServiceUrl", house().Url(""));
    player.settings.Set("sheetTokenUrl", house().Url(""));
    player.settings.Set("sheetId", "networks");
    // Starts from the secrets already there, because a fresh object would lose what others have
    // put in.
    engine::Json secrets =
        player.settings["secrets"].IsObject() ? player.settings["secrets"] : engine::Json::Object();
    secrets.Set("teamChatUrl", house().Url(kChat));
    player.settings.Set("secrets", std::move(secrets));
  }
  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.Is("POST", "/token")) {
      house().Say("somebody asks for a token with " +
                  std::string(request.ReadForm()["assertion"].empty() ? "an empty" : "a signed") +
                  " assertion");
      return Answer{.body = engine::Json::Object({{"id_token", ""}, {"access_token", token_}}).Dump()};
    }
    if (request.method == "GET" && request.path.starts_with("/v4/spreadsheets/networks/values/")) {
      // The token lives in memory alone, so one kept from an earlier opening no longer fits.
      if (request.Header("Authorization") != "Bearer " + token_) return Answer{.status = 401};
      house().Say("somebody reads the sheet of ad networks");
      return Answer{
          .body = R"({"values": [["lamp.skadnetwork"], [" moth.skadnetwork "], ["wick.skadnetwork"]]})"};
    }
    if (request.Is("POST", kChat)) {
      const engine::Json message = request.ReadJson();
      house().Say("the team's chat: " + message.Dump());
      return Answer{.body = "ok"};
    }
    return std::nullopt;
  }

 private:
  static constexpr const char* kChat = "/services/arena/team/chat";
  std::string token_;
};
ARENA_SERVICE(SamplesService);

}  // namespace
}  // namespace arena
