#include "kit/arena/house.h"

namespace arena {
namespace {

// What time it is, as the time service of the web and as the game's own back end, and a page that shows who
// asks for it that there is an internet.
class TimeService : public Service {
 public:
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("timeServiceUrl", house().Url("/time"));
    player.settings.Set("cloudBaseUrl", house().Url("/cloud"));
    for (const char* const page : {"internetCheckUrl", "internetPageUrl"})
      player.settings.Set(page, house().Url("/"));
  }
  std::optional<Answer> OnRequest(const Request& request) override {
    const engine::UtcTime now = house().Now();
    if (request.Is("GET", "/")) return Answer{.body = "The arena is open.\n"};
    if (request.Is("GET", "/time")) {
      const std::string written = ToText(engine::WrittenDate{now.ticks, engine::WrittenDate::Zone::Utc, 0});
      return Answer{.body = engine::Json::Object({{"datetime", written}}).Dump()};
    }
    if (!request.Is("POST", "/cloud/functions/GetTimeServer")) return std::nullopt;
    const engine::Json result =
        engine::Json::Object({{"result_code", 1}, {"server_time", UnixMilliseconds(now)}});
    return Answer{.body = engine::Json::Object({{"code", 0}, {"result", result}}).Dump()};
  }
};
ARENA_SERVICE(TimeService);

}  // namespace
}  // namespace arena
