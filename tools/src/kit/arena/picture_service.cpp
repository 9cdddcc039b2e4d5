/*
 * Answers requests for pictures with PNG files, from two sources: art drawn from the project's
 * assets and files of the built content. The settings written in OnFurnish send the game here, and
 * the beginning of the path decides which kind is meant. A player's picture takes one step more,
 * from the id to the name of a face, by way of the made players or the accounts table.
 */
#include <algorithm>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/arena/house.h"
#include "kit/content/content.h"

namespace arena {
namespace {

constexpr std::string_view kPlayers = "/players", kRankedArt = "/ranked/", kLevelFrames = "/frames";
constexpr int kAvatars = 20, kFrames = 30;

// Pictures of players, ranked avatars and frames: what seasons bring is drawn for the arena, others are the
// game's own ones, always the same for an id.
class PictureService : public Service {
 public:
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("playerPictureUrl", house().Url(kPlayers));
    player.settings.Set("rankedArtUrl", house().Url(kRankedArt));
    player.settings.Set("levelFrameUrl", house().Url(kLevelFrames));
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    const std::string& path = request.path;
    const std::string name = path.substr(path.rfind('/') + 1);
    if (path.starts_with(kLevelFrames)) return Picture("Sprites/avatar_frame/" + name);
    if (path.starts_with(kRankedArt)) {
      if (const auto drawn = Drawn().find(name); drawn != Drawn().end()) return Png(drawn->second);
      // For a name that isn't drawn, its hash picks a stand-by: 45 gives avatar 45 % 20 + 1 = 6,
      // or frame 45 % 30 + 1 = 16. The + 1 is there because the files count from 1.
      const int number = int(std::hash<std::string>()(name) % 1000);
      if (path.find("/Avatars/") != path.npos) return Picture(Avatar(number % kAvatars + 1));
      return Picture("Sprites/avatar_frame/lv" + std::to_string(number % kFrames + 1) + ".png");
    }
    constexpr std::string_view kPicture = "/picture";
    if (!path.starts_with(kPlayers) || !path.ends_with(kPicture)) return std::nullopt;
    const std::vector<std::string> parts = engine::Split(path, '/');
    // "/players/ID/picture" splits into "", "players", "ID" and "picture", so the id is the last
    // but one. The ending checked above guarantees at least two parts.
    const std::string face = FaceOf(parts[parts.size() - 2]);
    return Picture(face.empty() ? "" : "avatar/" + face + ".png");
  }

 private:
  // As the made players have it, or an account's profile.
  std::string FaceOf(const std::string& id) {
    const auto& players = house().players();
    const auto found = std::ranges::find(players, id, [](const auto& one) { return one->id; });
    if (found != players.end()) return (*found)->picture;
    const auto account = house().Sql("SELECT data FROM accounts WHERE id = ?", {id});
    const std::string face =
        account.empty() ? "" : engine::Json::Parse(account[0][0]).value["avatarId"].AsText();
    // The face becomes part of a file's path, so one that isn't a plain file name counts as none.
    return engine::IsSafeFileName(face) ? face : "";
  }
  static std::string Avatar(int number) { return "avatar/avatar_" + std::to_string(number) + ".png"; }
  Answer Picture(const std::string& name) const {
    // Read anew for each request, so content built in the meantime shows without a restart.
    auto file = engine::ReadFileIn(house().options().project + "/build/content", name);
    if (!file) return {.status = 404};
    return Png(std::move(*file));
  }
  static Answer Png(std::string picture) {
    return {.body = std::move(picture), .headers = {{"Content-Type", "image/png"}}};
  }
  // By their files' names.
  const std::map<std::string, std::string>& Drawn() {
    // Drawn when the first ranked picture is asked for, then kept for as long as the service
    // lives; changed art needs a new start.
    if (drawn_.empty()) {
      for (const kit::Picture& one : kit::DrawPictures(house().options().project + "/assets", "arena/art", 2))
        drawn_[one.name + ".png"] = ToPng(one.pixels);
    }
    return drawn_;
  }

  std::map<std::string, std::string> drawn_;
};
ARENA_SERVICE(PictureService);

}  // namespace
}  // namespace arena
