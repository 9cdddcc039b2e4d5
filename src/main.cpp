/*
 * Reads pairs of a flag and its value, turns them into app options and environment variables, and
 * runs the game's app. The environment and the file mask are set before the app is built, so its
 * constructor already works under them. A bad command line or a bad list of remote files ends with
 * 2, one of the caught errors with 1, and a normal run with 0.
 */
#include <cstdio>
#include <cstdlib>

#include <sys/stat.h>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/text.h"
#include "engine/draw/screen.h"
#include "engine/files/files.h"
#include "engine/sound/output.h"
#include "services/remote_files.h"
#include "startup/game_is_open.h"

int main(int argc, char** argv) {
  engine::AppOptions options;
  options.firstScene = "IntroScene";
  std::string remoteSource, shortcut, deeplink, recording, songEngine, homeScreen;
  for (int i = 1; i < argc; i += 2) {
    const std::string_view name = argv[i];
    // An unknown name gives null, which leads to the usage text. A flag given twice keeps its last
    // value, except --remote.
    std::string* const value = name == "--data"       ? &options.dataFolder
                               : name == "--scene"    ? &options.firstScene
                               : name == "--network"  ? &options.network
                               : name == "--remote"   ? &remoteSource
                               : name == "--shortcut" ? &shortcut
                               : name == "--deeplink" ? &deeplink
                               : name == "--record"   ? &recording
                               : name == "--engine"   ? &songEngine
                               : name == "--home"     ? &homeScreen
                                                      : nullptr;
    // With argc 4, i is 1 and then 3; 3 + 1 == 4 means the last flag has no value.
    if (!value || i + 1 == argc) {
      std::fprintf(stderr,
                   "usage: %s [--data DIR] [--scene NAME] [--network none|carrier|local] [--remote FILE]... "
                   "[--shortcut NAME] [--deeplink ADDRESS] [--record WAV] [--engine older|oldest] "
                   "[--home older|oldest]\n",
                   argv[0]);
      return 2;
    }
    // "--remote a --remote b" is kept as "a\nb", which Split takes apart again below.
    const bool isOneMore = value == &remoteSource && !remoteSource.empty();
    *value = isOneMore ? remoteSource + "\n" + argv[i + 1] : argv[i + 1];
  }
  // As settings.
  if (!remoteSource.empty()) {
    // Joined here only to report a bad list before the game starts; the setting carries the names,
    // not the joined result.
    const engine::Json::Parsed joined = JoinRemoteFiles(engine::Split(remoteSource, '\n'));
    if (!joined) {
      std::fprintf(stderr, "--remote: %s\n", joined.error.c_str());
      return 2;
    }
    setenv("BRASSWICK_remoteSource", remoteSource.c_str(), 1);
  }
  // The 1 replaces a value the environment already has. Without the flag, that value stays in
  // force.
  if (!shortcut.empty()) setenv("BRASSWICK_shortcut", shortcut.c_str(), 1);
  if (!deeplink.empty()) setenv("BRASSWICK_deeplink", deeplink.c_str(), 1);
  if (!songEngine.empty()) setenv("BRASSWICK_songEngine", songEngine.c_str(), 1);
  if (!homeScreen.empty()) setenv("BRASSWICK_homeScreen", homeScreen.c_str(), 1);
  // A file created with mode 0666 ends up as 0600. The mask doesn't touch files that exist
  // already, so it has to come before the app writes anything.
  umask(077);  // what the game writes is the player's own
  engine::SetWindowTitle("Brasswick");
  try {
    engine::App app(std::move(options));
    if (!recording.empty()) engine::RecordSound(recording);
    app.Run();
  } catch (const engine::FolderInUse& error) {
    engine::LogError(error.what());
    TellGameIsOpen();
    return 1;
  } catch (const engine::NoDisplay& error) {
    std::fprintf(stderr, "Brasswick needs a display: %s\n", error.what());
    return 1;
  } catch (const std::runtime_error& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
