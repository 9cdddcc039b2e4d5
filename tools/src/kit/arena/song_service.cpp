/*
 * Points the players' settings at the song table, and serves that table and the files of lent
 * songs by the beginning of the path; other paths get no answer here.
 */
#include "engine/files/files.h"
#include "kit/arena/house.h"

namespace arena {
namespace {

// The table of all songs, and the files of those that only the arena has.
class SongService : public Service {
 public:
  void OnFurnish(PlayerFolder& player) override {
    const std::string table = house().Url(kTable + house().songs().shelf.SongListName());
    for (const char* setting : {"mainSongListUrl", "developerSongListUrl"})
      player.settings.Set(setting, table);
  }
  std::optional<Answer> OnRequest(const Request& request) override {
    // What follows the prefix isn't looked at, so each name below it gets the same table.
    if (request.path.starts_with(kTable)) return Answer{.body = house().songs().TableForPlayers()};
    if (!request.path.starts_with(Songs::kPlace)) return std::nullopt;
    const std::string name = request.path.substr(std::string_view(Songs::kPlace).size());
    auto file = engine::ReadFileIn(house().options().project + Songs::kLent, name);
    return file ? Answer{.body = std::move(*file)} : Answer{.status = 404};
  }

 private:
  static constexpr const char* kTable = "/songs/";
};
ARENA_SERVICE(SongService);

}  // namespace
}  // namespace arena
