// arena [--home] [--WORDS]...: what the game finds online, on this machine: battles with bots, and all other
// services of kit/arena/. --home opens it to the home network. Any other option is a command that is done at
// the start.
//
// arena do WORDS: tells the running one what to do, as in "do bot 1001".

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/stat.h>

#include <cstdio>
#include <random>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/arena/door.h"
#include "kit/arena/house.h"
#include "kit/content/content.h"

using arena::House, arena::Words;

namespace {

// All three ports must be free, or Run gives up before it builds anything.
constexpr int kHttp = 8092, kBattles = 6969, kDeveloperBattles = 6968;

// This machine's address in its network, or "".
std::string HomeAddress() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all)) return "";
  std::string found;
  // Stops at the first address that fits, so a machine in several networks gets the one that is
  // listed first.
  for (const ifaddrs* one = all; one && found.empty(); one = one->ifa_next) {
    // An entry may have no address at all, so that is checked before its family is read. Only IPv4
    // on an interface that is up and isn't the loopback will do.
    const bool isMeant = one->ifa_addr && one->ifa_addr->sa_family == AF_INET && (one->ifa_flags & IFF_UP) &&
                         !(one->ifa_flags & IFF_LOOPBACK);
    char text[INET_ADDRSTRLEN];
    if (isMeant &&
        inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text))
      found = text;
  }
  freeifaddrs(all);
  return found;
}

// Replaces control characters, line ends included, so a text of several lines has to be split
// before it comes here. The cast keeps the bytes of UTF-8 letters, which may be negative as char,
// from being replaced too.
void Print(std::string line) {
  std::ranges::replace_if(
      line, [](char c) { return uint8_t(c) < ' '; }, '?');  // players choose their names
  std::printf("%s\n", line.c_str());
  std::fflush(stdout);
}
// Gives the exit code, so that a caller can print and leave in one statement; a caller that
// ignores it merely prints.
int Fail(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  return 1;
}

// What follows "--" begins a command.
std::vector<Words> ReadCommands(const Words& words) {
  // For example, "--bot 1001 --home" becomes {"bot", "1001"} and {"home"}. A word before the first
  // "--" belongs to no command and is refused.
  std::vector<Words> commands;
  for (const std::string& word : words) {
    if (word.starts_with("--")) commands.push_back({word.substr(2)});
    else if (!commands.empty()) commands.back().push_back(word);
    else throw std::runtime_error("arena [--home] [--WORDS]..., or arena do WORDS");
  }
  return commands;
}

void PrintHowToPlay(const House& house, const std::string& folder) {
  Print(house.Url(""));
  Print("./play --data " + folder + "/one");
  Print("./play --data " + folder + "/two    for a friend on this machine");
  if (!house.IsOpenToHome()) return;
  Print("On another machine of this home:");
  Print("  mkdir -p guest; for f in settings remote; do curl -o guest/$f.json " + house.Url("/guest/") +
        "$f.json; done");
  Print("  ./play --data guest --remote guest/remote.json");
}

int Run(const Words& words) {
  // The project is the folder that holds the source assets: the path up to its last slash.
  const std::string project = engine::SourceAssetsFolder().substr(0, engine::SourceAssetsFolder().rfind('/'));
  const std::string folder = project + "/build/arena";
  // Only talks to the arena that is running, through the same folder, and so must come before the
  // ports are opened.
  if (!words.empty() && words[0] == "do") {
    const auto answer = arena::Door::Ask(folder, {words.begin() + 1, words.end()});
    if (!answer) return Fail("The arena isn't open.");
    for (const std::string& line : engine::Split(*answer, '\n')) Print(line);
    return 0;
  }
  std::vector<Words> commands = ReadCommands(words);
  // Takes "home" out, so that the house doesn't get it as a command. It must stand alone: "--home
  // now" stays among the commands.
  const bool isHome = std::erase(commands, Words{"home"}) > 0;
  const std::string host = isHome ? HomeAddress() : House::kThisMachine;
  if (host.empty()) return Fail("This machine is in no network.");

  engine::HttpPeer http;
  engine::WebSocketPeer battles(kBattles), developerBattles(kDeveloperBattles);
  if (const std::string fault = http.Listen(kHttp, isHome); !fault.empty()) return Fail(fault);
  for (engine::WebSocketPeer* const peer : {&battles, &developerBattles}) {
    if (!peer->Listen(isHome)) return Fail("Port " + std::to_string(peer->port()) + " is taken.");
  }
  const kit::BuildReport built =
      kit::BuildContent({project, project + arena::Songs::kLent, "library/names.txt"});
  // Faults in the content are printed but don't stop the arena.
  for (const std::string& fault : built.faults) Fail(fault);

  // Declared after the peers it is given, so it is destroyed before them.
  House house({http, battles, developerBattles}, {.folder = folder,
                                                  .project = project,
                                                  .host = host,
                                                  .say = Print,
                                                  .commands = commands,
                                                  .seed = std::random_device()()});
  const arena::Door door(folder);
  PrintHowToPlay(house, "build/arena");
  // Has no way out but an exception or a signal. The peers and the door take turns, so a command
  // from outside is done between two rounds of service.
  while (true) {
    constexpr double kStep = 0.01;
    http.Serve(kStep);
    battles.Move();
    developerBattles.Move();
    door.Open([&house](const Words& asked) { return house.Do(asked); });
  }
}

}  // namespace

// The mask is set before Run, as it counts only for files made afterwards: 0666 becomes 0600. What
// Run throws, a wrong option included, ends here as a message and exit code 1.
int main(int count, char** arguments) {
  umask(077);  // accounts and keys lie in its folder
  try {
    return Run({arguments + 1, arguments + count});
  } catch (const std::exception& fault) {
    return Fail(fault.what());
  }
}
