// library [PORT] [WORD VALUE...]: a content service on this machine, and a player's folder that knows it.
//
//   --token-seconds N   for which a player is known
//   --withdraw ID       takes a song's rights away, by its content id
//   --dead-media        the first address of the files is dead
//   --delay SECONDS     before each answer

#include <chrono>
#include <cstdio>

#include <sys/stat.h>

#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/content/content.h"
#include "kit/library/bundle_shelf.h"
#include "kit/library/library.h"

using namespace engine;

namespace {

constexpr const char* kUse =
    "library [PORT] [--token-seconds N] [--withdraw ID] [--dead-media] [--delay SECONDS]\n";

struct Wishes {
  int port = 8090;
  double tokenSeconds = 3600, delay = 0;
  std::vector<std::string> withdrawn;
  bool isMediaDead = false;
};

// A word without dashes is the port, and each option but --dead-media takes the word after it.
// Anything that doesn't fit gives nullopt, for which main prints the usage. Repeated numbers
// replace each other, while repeated --withdraw values add up.
std::optional<Wishes> ReadWishes(const std::vector<std::string>& words) {
  Wishes wishes;
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& word = words[i];
    if (word == "--dead-media") {
      wishes.isMediaDead = true;
      continue;
    }
    const bool isPort = !word.starts_with("--");
    // For an option this steps on to its value, so words[i] is the value from here on while `word`
    // still names the option. For a port both are the same word. An option at the very end has no
    // value and is refused.
    if (!isPort && ++i == words.size()) return std::nullopt;
    // Comes before the number is parsed, because an id may be any text.
    if (word == "--withdraw") {
      wishes.withdrawn.push_back(words[i]);
      continue;
    }
    const auto number = ParseNumber(words[i]);
    if (!number || *number <= 0 || (isPort && *number > 65534)) return std::nullopt;
    if (isPort) wishes.port = int(*number);
    else if (word == "--token-seconds") wishes.tokenSeconds = *number;
    else if (word == "--delay") wishes.delay = *number;
    else return std::nullopt;
  }
  return wishes;
}

// The albums of the game and one whose songs are a playlist of this service. Answers the name of their file,
// which changes with them.
std::string WriteAlbums(const std::string& shipped, const std::string& folder) {
  constexpr const char* kCover = "jar:covers/albums/quiet-evening.png";
  // Fields are told apart by tabs alone, so the empty ones must keep their places. The shipped
  // text has to end with a line break, or this album would run into its last line. If that file is
  // missing, this album stands alone.
  const std::string albums =
      ReadFile(shipped + "/albums.txt").value_or("") + "100\t0\tReading Room\tquiet hours\t" + kCover +
      "\t\t0\t\t\tFREE\t0\tNORMAL\t\t\t" + kCover + "\t" + kCover + "\t\tGL\t\tgenre-Classical\n";
  // Twelve hex digits of the content's hash: equal albums keep their name, and changed ones get a
  // new address, so that a copy kept under the old one isn't mistaken for them.
  const std::string name = "albums-" + ToHex(Sha256(albums)).substr(0, 12) + ".txt";
  WriteFile(folder + "/" + name, albums);
  return name;
}

}  // namespace

int main(int count, char** arguments) {
  // Holds for the whole process and must come before the first file is written. New files can then
  // be read and written by their owner only.
  umask(077);  // it writes keys
  const std::optional<Wishes> wishes = ReadWishes({arguments + 1, arguments + count});
  // Status 2 is for wrong words, 1 for everything that fails later.
  if (!wishes) return std::fputs(kUse, stderr), 2;
  HttpPeer peer;
  // Listens before anything is built: a port that can't be had ends the run before any file is
  // touched, and the address is needed for the lists and settings.
  if (const std::string fault = peer.Listen(wishes->port); !fault.empty()) {
    std::fprintf(stderr, "%s\n", fault.c_str());
    return 1;
  }
  const std::string root = SourceAssetsFolder() + "/..", folder = root + "/build/library",
                    address = peer.Url("");
  const std::string shipped = root + "/build/content", own = folder + "/content";
  const kit::BuildReport built = kit::BuildContent({root, own, "library/names.txt"});
  // Tells all faults before giving up, so that they can be mended in one go.
  for (const std::string& fault : built.faults) std::fprintf(stderr, "%s\n", fault.c_str());
  if (!built.faults.empty()) return 1;
  Shelf shelf;
  shelf.AddShipped(ReadFile(shipped + "/main_song_list/songs.txt").value_or(""));
  shelf.AddNew(ReadFile(own + "/songs.txt").value_or(""), address + "/media/");
  shelf.AddSecondFiles();
  for (const std::string& id : wishes->withdrawn) shelf.Withdraw(id);

  const BundleShelf bundles(root, folder + "/bundles");
  if (!bundles.IsOpen()) return 1;

  // The same keys go into the player's settings and into the library, so both sides agree.
  const Library::Keys keys = Library::Keys::In(folder);
  const Json secrets = Json::Object({{"contentKey", keys.content},
                                     {"contentApprovalKey", keys.approval},
                                     {"contentBackEndKey", keys.backEnd},
                                     {"passwordApproval", keys.password}});
  // The shelf has to be asked for its name here, since it moves into the library further down.
  const std::string songs = address + "/media/" + shelf.SongListName();
  const std::string albums = address + "/media/" + WriteAlbums(shipped, own);
  // Written anew at each start, because nearly every value holds the address: another port changes
  // them all. The developer's lists are the same as the main ones.
  WriteFile(folder + "/player/settings.json",
            Json::Object({{"contentUrl", address + "/v4"},
                          {"contentBackupUrl", address + "/backup/"},
                          {"mainSongListUrl", songs},
                          {"albumUrl", albums},
                          {"developerSongListUrl", songs},
                          {"developerAlbumUrl", albums},
                          {"assetBundleUrl", address + BundleShelf::kPlace},
                          {"sampleSongUrl", address + "/media/songs/fur-elise.ogg"},
                          {"secrets", secrets}})
                .Dump(2));
  Library library({.keys = keys,
                   .address = address,
                   .tokenSeconds = wishes->tokenSeconds,
                   .now =
                       [] {
                         // Milliseconds of the wall clock since 1970. It can jump when the
                         // machine's time is set.
                         const auto now = std::chrono::system_clock::now().time_since_epoch();
                         return int64_t(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
                       },
                   .shelf = std::move(shelf),
                   .folders = {own, shipped},
                   .isMediaDead = wishes->isMediaDead,
                   .delay = wishes->delay});

  // Holds the library and the bundles by reference. Both live in main, which never leaves its last
  // loop.
  peer.Answers([&library, &bundles, delay = wishes->delay](const HttpPeer::Asked& asked) {
    const std::optional<HttpPeer::Answer> bundle = bundles.Answer(asked);
    // The bundles are asked first, and what they don't answer goes to the library. The delay is
    // set afterwards, so it holds for either.
    HttpPeer::Answer answer = bundle ? *bundle : library.Answer(asked);
    answer.delay = delay;
    // The query is cut off: "/v4/song?id=7" is printed as "/v4/song". Without a question mark the
    // whole path stays.
    std::printf("%s %s %d\n", asked.method.c_str(), asked.path.substr(0, asked.path.find('?')).c_str(),
                answer.status);
    // The program runs until it is stopped from outside, so lines left in the buffer of a pipe or
    // file could be lost.
    std::fflush(stdout);
    return answer;
  });
  std::printf("%s\n./play --data build/library/player\nPassword of the approval: %s\n", address.c_str(),
              keys.password.c_str());
  // Whoever started this through a pipe sees the address at once and not only when the buffer is
  // full.
  std::fflush(stdout);
  while (true) peer.Serve(3600);
}
