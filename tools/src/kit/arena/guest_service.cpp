#include "engine/files/files.h"
#include "kit/arena/house.h"

namespace arena {
namespace {

// With the arena open to the home network: what another machine's player needs.
class GuestService : public Service {
 public:
  void OnOpen() override {
    if (house().IsOpenToHome()) house().playerFolders.push_back("guest");
  }
  std::optional<Answer> OnRequest(const Request& request) override {
    if (!house().IsOpenToHome() || !request.path.starts_with("/guest/")) return std::nullopt;
    for (const char* const name : {"settings.json", "remote.json"}) {
      if (!request.path.ends_with(name)) continue;
      return Answer{.body = engine::ReadFile(house().options().folder + "/guest/" + name).value_or("")};
    }
    return std::nullopt;
  }
};
ARENA_SERVICE(GuestService);

}  // namespace
}  // namespace arena
