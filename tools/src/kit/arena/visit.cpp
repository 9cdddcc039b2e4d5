/*
 * Gives a player a list of news cards and then serves the cards, their pictures and a store page.
 * OnFurnish turns the paths in a template into addresses of this house, and OnRequest answers
 * below the same prefix: names in .png go to Picture, others are read as card files. The pictures
 * are kept in memory once drawn.
 */
#include <filesystem>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/arena/house.h"
#include "kit/content/drawing.h"

using engine::Json;

namespace arena {
namespace {

constexpr std::string_view kNews = "/visit/", kStore = "/store";

// What waits for a player at home: cards of news with their pictures, and a page to rate the game on.
class VisitService : public Service {
 public:
  void OnFurnish(PlayerFolder& player) override {
    player.settings.Set("appStoreUrl", house().Url(kStore));
    Json remote = Json::Parse(Read("tools/remote/visit.json")).value;
    Json cards = Json::Array();
    for (const Json& card : remote["INGAME_POPUP"].items()) cards.Add(house().Url(card.AsText()));
    remote.Set("INGAME_POPUP", std::move(cards));
    // Absolute, so that the path holds whatever folder its reader works in.
    const std::string file = std::filesystem::absolute(house().options().folder).string() + "/visit.json";
    if (!engine::WriteFile(file, remote.Dump(2))) throw std::runtime_error("can't write " + file);
    player.remote.push_back(file);
  }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.Is("GET", kStore))
      return Answer{
          .body = "<!doctype html><title>Brasswick</title><h1>Brasswick</h1><p>Five stars, or fewer?</p>",
          .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
    if (!request.path.starts_with(kNews)) return std::nullopt;
    const std::string name = request.path.substr(kNews.size());
    // Takes off the 4 characters of ".png": "/visit/spring.png" asks for the drawing "spring".
    if (name.ends_with(".png")) return Picture(name.substr(0, name.size() - 4));
    const auto file = engine::ReadFileIn(house().options().project + "/assets/arena/visit", name);
    if (!file) return Answer{.status = 404};
    Json card = Json::Parse(*file).value;
    // The card's file holds only a path, as the template does; the house's address is put before
    // it on each request.
    card.Set("backgroundImageUrl", house().Url(card["backgroundImageUrl"].AsText()));
    return Answer{.body = card.Dump()};
  }

 private:
  std::string Read(const std::string& name) const {
    return engine::ReadFile(house().options().project + "/" + name).value_or("");
  }
  Answer Picture(const std::string& name) {
    // An empty map means that nothing is drawn yet. The first request draws the whole family, so
    // later changes to the drawings show only after a restart.
    if (pictures_.empty()) {
      constexpr const char *kColours = "assets/art/colours.txt", *kShared = "assets/art/shared.svg",
                           *kCards = "assets/arena/visit/cards.family";
      const auto kit = kit::DrawingKit::Read(kColours, Read(kColours), kShared, Read(kShared));
      for (const kit::Drawing& drawing : kit::ReadDrawings(kit, kCards, Read(kCards)))
        pictures_[drawing.name] = kit::ToPng(kit::Rasterise(drawing, 1));
    }
    const auto found = pictures_.find(name);
    if (found == pictures_.end()) return {.status = 404};
    return {.body = found->second, .headers = {{"Content-Type", "image/png"}}};
  }

  std::map<std::string, std::string> pictures_;  // made when the first is asked for
};
ARENA_SERVICE(VisitService);

}  // namespace
}  // namespace arena
