/*
 * Serves as the push service of the players' games: it hands them its address and key, keeps the
 * token each device registers, and sends messages to whoever has its WebSocket open. The address
 * comes from the settings written in OnFurnish; a GET on the messages' path is then redirected to
 * the socket's port, where the house's Push reaches the listener.
 */
#include "kit/arena/house.h"

using engine::Json;

namespace arena {
namespace {

constexpr const char *kPush = "/push", *kMessages = "/push/messages";

// Pushes messages to who plays: `tools/arena do push TITLE TEXT ACTION`, the last two at will.
class MessageService : public Service {
 public:
  void OnOpen() override {
    house().Sql("CREATE TABLE IF NOT EXISTS pushTokens(id PRIMARY KEY, token)");
    house().OpenSocket(kMessages);
  }
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("pushUrl", house().Url(kPush));
    // Starts from the secrets already there, as Set replaces the whole object.
    Json secrets = player.settings["secrets"].IsObject() ? player.settings["secrets"] : Json::Object();
    secrets.Set("pushKey", kKey);
    player.settings.Set("secrets", std::move(secrets));
  }
  std::optional<Answer> OnRequest(const Request& request) override {
    // Sockets have a port of their own.
    if (request.Is("GET", kMessages))
      return Answer{.status = 307, .headers = {{"Location", house().SocketUrl(kMessages)}}};
    if (!request.Is("POST", "/push/user")) return std::nullopt;
    const Json body = request.ReadJson();
    if (body["key"].AsText() != kKey) return Answer{.status = 403};
    // The id is the primary key, so a device that registers again replaces its token.
    house().Sql("INSERT OR REPLACE INTO pushTokens VALUES(?, ?)",
                {body["id"].AsText(), body["token"].AsText()});
    return Answer{.body = "{}"};
  }
  std::vector<Command> Commands() override {
    return {{"push TITLE TEXT ACTION", "sends a message to all devices; text and action may be left out"}};
  }
  std::optional<std::string> OnCommand(const Words& words) override {
    if (words.size() < 2) return std::nullopt;
    const std::string text = words.size() > 2 ? words[2] : "", action = words.size() > 3 ? words[3] : "";
    const Json message =
        Json::Object({{"id", std::to_string(++last_)},
                      {"topic", "ALL_MESSAGE_TYPE"},
                      {"title", words[1]},
                      {"body", text},
                      {"data", Json::Object({{"action_data", action}, {"noti_ID", "push"}})}});
    // The number is of open sockets, not of stored tokens; 0 means nobody was listening.
    return "pushed to " + std::to_string(house().Push(kMessages, message.Dump()));
  }

 private:
  static constexpr const char* kKey = "arena-messages";
  int last_ = 0;
};
ARENA_SERVICE(MessageService);

}  // namespace
}  // namespace arena
