#include "engine/files/files.h"
#include "kit/arena/house.h"

namespace arena {
namespace {

// The files of the songs that only the arena has.
class SongService : public Service {
 public:
  std::optional<Answer> OnRequest(const Request& request) override {
    if (!request.path.starts_with(Songs::kPlace)) return std::nullopt;
    const std::string name = request.path.substr(std::string_view(Songs::kPlace).size());
    auto file = engine::ReadFileIn(house().options().project + Songs::kLent, name);
    return file ? Answer{.body = std::move(*file)} : Answer{.status = 404};
  }
};
ARENA_SERVICE(SongService);

}  // namespace
}  // namespace arena
