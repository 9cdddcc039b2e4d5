/*
 * Stores what a player shares as JSON under a number, and serves it as a page and as a picture.
 * Keep answers a POST with both links; a GET of the number gives the page, and the same path with
 * .png gives the card that the page shows. Only the JSON is kept: Page and Card build their output
 * at each request, so a change to either also alters shares made earlier. Players' texts go
 * through Escape, as they end up in markup.
 */
#include <algorithm>

#include "engine/data/text.h"
#include "kit/arena/house.h"
#include "kit/content/drawing.h"

namespace arena {
namespace {

using engine::Json;

constexpr const char* kShares = "/shares";
constexpr size_t kLongestName = 26;

// Serves for text and for quoted attributes alike. The cast matters where char is signed: the
// bytes of letters outside ASCII would be negative there and would be dropped with the control
// characters.
std::string Escape(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    switch (c) {
      case '&': escaped += "&amp;"; break;
      case '<': escaped += "&lt;"; break;
      case '>': escaped += "&gt;"; break;
      case '"': escaped += "&quot;"; break;
      case '\'': escaped += "&#39;"; break;
      default:
        if (static_cast<unsigned char>(c) >= ' ') escaped += c;  // others stand in no document
    }
  }
  return escaped;
}
// Counts code points and not bytes, so no letter is cut apart: a name of 30 becomes 26 and the
// ellipsis. It has to run before Escape, or the cut could fall inside an escaped sign.
std::string Shorten(const std::string& name) {
  const std::u32string letters = engine::ToUtf32(name);
  return letters.size() > kLongestName ? engine::ToUtf8(letters.substr(0, kLongestName)) + "…" : name;
}

std::string Title(const Json& shared) {
  const std::string& song = shared["songName"].AsText();
  const std::string& scene = shared["typeScene"].AsText();
  return !song.empty() ? song : scene == "rankUp" ? "Passed a friend" : "Most crowns";
}

// The card: the song, the rows in the order of their places, the player's own lit.
std::string Card(const Json& shared) {
  std::string svg =
      R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 540 640" font-family="Quicksand, Noto Sans, Noto Sans CJK JP">
<radialGradient id="light"><stop stop-color="#9B6BFF" stop-opacity="0.3"/><stop offset="1" stop-color="#9B6BFF" stop-opacity="0"/></radialGradient>
<rect width="540" height="640" rx="28" fill="#1B1638"/><circle cx="270" cy="110" r="260" fill="url(#light)"/>
<text x="270" y="116" text-anchor="middle" font-size="32" font-weight="bold" fill="#F6F1E7">)svg" +
      Escape(Shorten(Title(shared))) + "</text>\n";
  std::vector<Json> rows = shared["rawDataUser"].items();
  std::ranges::stable_sort(rows, {}, [](const Json& row) { return row["rank"].AsInt(); });
  // A single row sits lower. Otherwise each step of 108 is the row's height of 92 and a gap of 16,
  // so three rows stand at 190, 298 and 406.
  int y = rows.size() == 1 ? 300 : 190;
  for (const Json& row : rows) {
    const bool isMe = row["me"].AsBool();
    const int64_t rank = row["rank"].AsInt(), score = row["score"].AsInt(),
                  crowns = row["totalCrown"].AsInt();
    const auto text = [&](int x, const char* anchor, const char* colour, const std::string& its) {
      svg += "<text x=\"" + std::to_string(x) + "\" y=\"" + std::to_string(y + 55) + "\" text-anchor=\"" +
             anchor + "\" font-size=\"25\" font-weight=\"bold\" fill=\"" + colour + "\">" + Escape(its) +
             "</text>";
    };
    // The player's own variant ends the fill and opens two more attributes. Both variants stop
    // short of their last quote, which the string after them brings.
    svg += "<rect x=\"24\" y=\"" + std::to_string(y) + "\" width=\"492\" height=\"92\" rx=\"18\" fill=\"" +
           (isMe ? "#1F3358\" stroke=\"#3DE0D0\" stroke-width=\"3" : "#2C2459") + "\"/>";
    if (rank > 0) text(62, "middle", "#A79FC9", std::to_string(rank));
    text(100, "start", "#F6F1E7", Shorten(row["name"].AsText()));
    // A row shows one figure: the score if there is one, else the crowns in another colour, and
    // nothing if both are 0.
    if (score > 0 || crowns > 0)
      text(492, "end", score > 0 ? "#FFC857" : "#C3A6FF", std::to_string(score > 0 ? score : crowns));
    svg += "\n";
    y += 108;
  }
  return svg +
         R"(<text x="270" y="590" text-anchor="middle" font-size="20" letter-spacing="5" fill="#A79FC9">BRASSWICK</text></svg>)";
}

// Draws what players share, and keeps it with a page of its own.
class ShareService : public Service {
 public:
  void OnOpen() override {
    house().Sql("CREATE TABLE IF NOT EXISTS shares(number INTEGER PRIMARY KEY, shared)");
  }
  void OnFurnish(PlayerFolder& player) override { player.settings.Set("newShareUrl", house().Url(kShares)); }

  std::optional<Answer> OnRequest(const Request& request) override {
    if (request.Is("POST", kShares)) return Keep(request.ReadJson());
    constexpr std::string_view kPicture = ".png";
    const std::string folder = std::string(kShares) + "/";
    if (request.method != "GET" || !request.path.starts_with(folder)) return std::nullopt;
    std::string number = request.path.substr(folder.size());
    const bool isPicture = number.ends_with(kPicture);
    if (isPicture) number.resize(number.size() - kPicture.size());
    // Both /shares/12 and /shares/12.png look up 12. Text that is no number becomes 0, which finds
    // nothing, as the numbers SQLite assigns here start at 1.
    const auto found =
        house().Sql("SELECT shared FROM shares WHERE number = ?", {engine::ParseInt(number).value_or(0)});
    if (found.empty()) return Answer{.status = 404};
    const Json shared = Json::Parse(found[0][0]).value;
    if (isPicture)
      return Answer{.body = ToPng(kit::Rasterise({"share", "share.svg", Card(shared)}, 2).pixels),
                    .headers = {{"Content-Type", "image/png"}}};
    return Answer{.body = Page(shared, request.path + std::string(kPicture)),
                  .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
  }

 private:
  Answer Keep(const Json& shared) {
    if (shared["rawDataUser"].empty()) throw Unreadable("there is nobody to share");
    // SQLite picks the number and RETURNING hands it back for the links, so number 12 gives
    // /shares/12 and /shares/12.png.
    const auto made = house().Sql("INSERT INTO shares(shared) VALUES(?) RETURNING number", {shared.Dump()});
    const std::string link = house().Url(std::string(kShares) + "/" + made[0][0]);
    return {.body = Json::Object({{"image", link + ".png"}, {"link", link}}).Dump()};
  }

  static std::string Page(const Json& shared, const std::string& picture) {
    std::string names;
    for (const Json& row : shared["rawDataUser"].items())
      names += "<li>" + Escape(row["name"].AsText()) + "</li>";
    return "<!DOCTYPE html><meta name=\"viewport\" content=\"width=device-width\"><title>" +
           Escape(Title(shared)) +
           "</title><body "
           "style=\"background:#0E0B1F;color:#F6F1E7;font-family:sans-serif;text-align:center\"><img src=\"" +
           Escape(picture) + "\" alt=\"\" style=\"max-width:100%\"><ol hidden>" + names + "</ol></body>";
  }
};
ARENA_SERVICE(ShareService);

}  // namespace
}  // namespace arena
