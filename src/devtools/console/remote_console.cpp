/*
 * Takes short text commands over HTTP on a local port and answers with what they printed. Begin
 * reads the port and token from the settings and starts listening; Answer checks a request by
 * host, then token, then path, and hands the body to Run. Run finds the command in kCommands, the
 * same table from which Page writes its list, so a new entry there is both runnable and shown.
 */
#include "devtools/console/remote_console.h"

#include "ads/ad_helper.h"
#include "devtools/console/console_log.h"
#include "devtools/panel/displays.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "legacy/notes/durur_iviroduzo_game_play.h"

using Framework::PrintToConsole;
using Orvane::Cantrels::DururIviroduzoGamePlay;

namespace {

using Words = std::vector<std::string>;

// Numbers outside 32 bits are refused, not cut: 4294967296 would become 0 as int32_t, which
// differs from the parsed number, so nothing is returned.
std::optional<int32_t> ReadInt(const std::string& word) {
  const std::optional<int64_t> number = ParseInt(word);
  return number && *number == int32_t(*number) ? std::optional(int32_t(*number)) : std::nullopt;
}

void SetGameSpeed(const Words& words) {
  if (words.size() != 1)
    return PrintToConsole("Wrong command format, ONE float argument is expected in this command");
  const std::optional<double> speed = ParseNumber(words[0]);
  if (!speed) return PrintToConsole("Wrong float format, some example: 0.01, 0.005, 1.5, 2.8");
  PrintToConsole("Setting game speed to " + words[0]);
  DururIviroduzoGamePlay::GMSetGameSpeed(float(*speed));
}

void SetGameAutoPlay(const Words& words) {
  if (words.size() != 1)
    return PrintToConsole("Wrong command format, ONE integer argument is expected in this command");
  const std::optional<int32_t> value = ReadInt(words[0]);
  if (!value) return PrintToConsole("Wrong argument format, use 0 for false, any other value for true");
  DururIviroduzoGamePlay::GMSetAutoPlay(*value != 0);
  PrintToConsole(*value != 0 ? "Songs play themselves" : "Songs are played by hand");
}

void ShowAnAd(const char* told) {
  AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "");
  PrintToConsole(told);
}
void ShowFrames(bool areShown) {
  FPS::SetVisible(areShown);
  PrintToConsole(areShown ? "FPS is shown" : "FPS is hidden");
}

void IncreaseAchievementProperty(const Words& words) {
  const std::optional<int32_t> value = words.size() == 2 ? ReadInt(words[1]) : std::nullopt;
  if (words.size() != 2) return PrintToConsole("Wrong command format, need 1 id and 1 value as integer");
  if (value) PrintToConsole("Increasing achievement property by " + std::to_string(*value));
}

// The name must be two lower-case words with one space between, since Run builds its search text
// in that form. run gets only the words after the name.
struct RemoteCommand {
  std::string_view name;
  const char* description;
  void (*run)(const Words& words);
};
constexpr RemoteCommand kCommands[] = {
    {"set gamespeed", "Set tiles running speed, received only 1 float argument ", SetGameSpeed},
    {"set gameautoplay", "Whether songs play themselves: 0 or 1", SetGameAutoPlay},
    {"load ads", "Preload ads", [](const Words&) { ShowAnAd("Load ads called"); }},
    {"show ads", "Show loaded ads", [](const Words&) { ShowAnAd("Show ads called"); }},
    {"show fps", "Display current FPS", [](const Words&) { ShowFrames(true); }},
    {"hide fps", "Hide current FPS", [](const Words&) { ShowFrames(false); }},
    {"increase achievementproperty", "Increase achievement property", IncreaseAchievementProperty},
};

// Browsers say by which name they came: a page from elsewhere can't make them say this machine's own.
bool IsThisMachine(std::string_view host) {
  // Drops the port: "localhost:8080" becomes "localhost". Without a colon rfind gives npos, and
  // substr then keeps the whole name.
  host = host.substr(0, host.rfind(':'));
  return host == "localhost" || host == "127.0.0.1";
}

HttpPeer::Answer Page() {
  const Ref<TextAsset> page = LoadResource<TextAsset>("config/console_page");
  std::string commands;
  for (const RemoteCommand& command : kCommands)
    commands += "<li><code>" + std::string(command.name) + "</code> " + command.description + "</li>";
  std::string text = page ? page->text : "";
  // 10 is the length of "{commands}" and must change with it. Only the first such mark is
  // replaced; without the page resource the body is empty.
  if (const size_t at = text.find("{commands}"); at != text.npos) text.replace(at, 10, commands);
  return {.body = text,
          .headers = {{"Content-Type", "text/html; charset=utf-8"}, {"X-Frame-Options", "DENY"}}};
}

}  // namespace

std::string RemoteConsole::Run(const std::string& line) {
  // "  Set  GameSpeed 1.5" becomes "Set", "GameSpeed", "1.5" once the empty words from double
  // spaces are erased. The first two give the name "set gamespeed", and "1.5" is passed on;
  // arguments keep their case. Fewer than two words give an empty name, which matches no command.
  Words words = Split(Trim(line), ' ');
  std::erase(words, "");
  const std::string name = words.size() < 2 ? "" : ToLower(words[0] + " " + words[1]);
  for (const RemoteCommand& command : kCommands) {
    if (command.name != name) continue;
    // This result is dropped on purpose: it clears what was printed earlier, so that the reply
    // holds the output of this command.
    Framework::TakePrinted();
    command.run({words.begin() + 2, words.end()});
    return Framework::TakePrinted();
  }
  return "There is no such command";
}

HttpPeer::Answer RemoteConsole::Answer(const HttpPeer::Asked& asked, const std::string& token) {
  if (!IsThisMachine(FindHeader(asked.headers, "Host"))) return {.status = 403, .body = "not by that name"};
  // It knows nothing, and does nothing by itself.
  if (asked.method == "GET" && asked.path == "/") return Page();
  // The empty token is tested by itself, because a bare "Bearer " header would otherwise equal the
  // expected text. This stands before the path check, so a request without the token gets 401 even
  // for an unknown path.
  if (token.empty() || FindHeader(asked.headers, "Authorization") != "Bearer " + token)
    return {
        .status = 401, .body = "the token is missing or wrong", .headers = {{"WWW-Authenticate", "Bearer"}}};
  if (asked.method != "POST" || asked.path != "/command") return {.status = 404, .body = "nothing there"};
  return {.body = Run(asked.body) + "\n", .headers = {{"Content-Type", "text/plain; charset=utf-8"}}};
}

void RemoteConsole::Begin() {
  const std::string token = Setting("consoleToken");
  // A missing or unreadable port becomes 0, which the range check below turns down.
  const int port = int(ParseInt(Setting("consolePort")).value_or(0));
  if (port < 1 || port > 65534 || token.empty())
    return LogInfo("No commands from a browser: the settings need a consolePort and a consoleToken");
  const Ref<RemoteConsole> console = Instance();
  // The handler is in place before Listen, so no request can come in without one. It holds its own
  // copy of the token, as the local one ends with Begin; a token changed in the settings later has
  // no effect on it.
  console->peer_.Answers([token](const HttpPeer::Asked& asked) { return Answer(asked, token); });
  // An empty text means success. Otherwise the console made above is destroyed again, so that none
  // stays behind without a port.
  const std::string problem = console->peer_.Listen(port);
  if (!problem.empty()) {
    LogWarning("No commands from a browser: " + problem);
    return Destroy(*console);
  }
  LogInfo("Commands from a browser: http://localhost:" + std::to_string(port));
}
