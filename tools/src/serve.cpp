// serve FOLDER [PORT]: a web server on this machine for playing by hand with files of one's own. It takes
// forms at any path, and shows what stands in them. A file that is PUT stays in the folder.
#include <algorithm>
#include <cstdio>

#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/net/http_peer.h"

using namespace engine;

namespace {

void PrintForm(const std::string& body) {
  for (const std::string& field : Split(body, '&')) {
    const size_t end = field.find('=');
    std::string value = end == field.npos ? "" : field.substr(end + 1);
    std::replace(value.begin(), value.end(), '+', ' ');
    std::printf("  %s: %s\n", UnescapeUrl(field.substr(0, end)).c_str(), UnescapeUrl(value).c_str());
  }
}

}  // namespace

int main(int count, char** arguments) {
  const int port = int(ParseInt(count > 2 ? arguments[2] : "8080").value_or(0));
  if (count < 2 || count > 3 || port <= 0 || port > 65534) {
    std::fprintf(stderr, "serve FOLDER [PORT]\n");
    return 2;
  }
  const std::string folder = arguments[1];
  HttpPeer peer;
  if (const std::string fault = peer.Listen(port); !fault.empty()) {
    std::fprintf(stderr, "%s\n", fault.c_str());
    return 1;
  }
  peer.Answers([&folder](const HttpPeer::Asked& asked) -> HttpPeer::Answer {
    const std::string path = UnescapeUrl(asked.path.substr(0, asked.path.find('?')));
    std::optional<std::string> file;
    if (asked.method != "PUT") file = ReadFileIn(folder, path);
    else if (!LeadsOut(path) && WriteFile(folder + path, asked.body)) file = "";
    const bool isForm = FindHeader(asked.headers, "Content-Type") == "application/x-www-form-urlencoded";
    if (isForm && !file) file = "";
    std::printf("%s %s %s\n", file ? "200" : "404", asked.method.c_str(), asked.path.c_str());
    if (isForm) PrintForm(asked.body);
    std::fflush(stdout);
    return {.status = file ? 200 : 404, .body = file.value_or("")};
  });
  std::printf("%s\n", peer.Url("/").c_str());
  std::fflush(stdout);
  while (true) peer.Serve(3600);
}
