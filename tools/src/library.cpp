// library [PORT] [--token-seconds N]: a content service on this machine, and a player's folder that knows it.

#include <chrono>
#include <cstdio>

#include <sys/stat.h>

#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "kit/library/library.h"

using namespace engine;

int main(int count, char** arguments) {
  umask(077);  // it writes keys
  int port = 8090;
  double tokenSeconds = 3600;
  for (int i = 1; i < count; ++i) {
    const bool isTime = std::string_view(arguments[i]) == "--token-seconds" && i + 1 < count;
    const auto number = ParseNumber(arguments[isTime ? ++i : i]);
    if (!number || *number <= 0 || (!isTime && *number > 65534)) {
      std::fprintf(stderr, "library [PORT] [--token-seconds N]\n");
      return 2;
    }
    if (isTime) tokenSeconds = *number;
    else port = int(*number);
  }
  HttpPeer peer;
  if (!peer.Listen(port)) {
    std::fprintf(stderr, "Port %d or the one after it is taken.\n", port);
    return 1;
  }
  const std::string folder = SourceAssetsFolder() + "/../build/library", address = peer.Url("");
  const Library::Keys keys = Library::Keys::In(folder);
  Library library({.keys = keys, .address = address, .tokenSeconds = tokenSeconds, .now = [] {
                     const auto now = std::chrono::system_clock::now().time_since_epoch();
                     return int64_t(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
                   }});
  const Json secrets = Json::Object(
      {{"contentKey", keys.content}, {"contentApprovalKey", keys.approval}, {"contentBackEndKey", keys.backEnd}});
  WriteFile(folder + "/player/settings.json",
            Json::Object({{"contentUrl", address + "/v4"}, {"secrets", secrets}}).Dump(2));

  peer.Answers([&library](const HttpPeer::Asked& asked) {
    HttpPeer::Answer answer = library.Answer(asked);
    std::printf("%s %s %d\n", asked.method.c_str(), asked.path.substr(0, asked.path.find('?')).c_str(), answer.status);
    std::fflush(stdout);
    return answer;
  });
  std::printf("%s\n./play --data build/library/player\n", address.c_str());
  std::fflush(stdout);
  while (true) peer.Serve(3600);
}
