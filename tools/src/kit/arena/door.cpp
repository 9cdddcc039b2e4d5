/*
 * Lets a command in one process reach the arena running in another, through a Unix socket named
 * "door" in the arena's folder. The asking side sends its words, each ended by a line break, and
 * closes its writing half; the arena reads to that end, calls the given function and sends one
 * text back. Both sides find the socket with the same helper.
 */
#include "kit/arena/door.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/un.h>
#include <unistd.h>

#include "engine/data/text.h"

namespace arena {
namespace {

constexpr char kEnd = '\n';  // of a word

// A socket's path must be short, and a folder's may be long.
template <class Call>
int CallAt(const std::string& folder, const Call& call) {
  const int opened = open(folder.c_str(), O_PATH | O_CLOEXEC);
  if (opened < 0) return -1;
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  const std::string path = "/proc/self/fd/" + std::to_string(opened) + "/door";
  path.copy(address.sun_path, sizeof address.sun_path - 1);
  const int result = call(reinterpret_cast<const sockaddr*>(&address), address.sun_path);
  // Only now, for the path leads through this descriptor while bind or connect looks it up.
  close(opened);
  return result;
}

std::string ReadAll(int socket) {
  std::string all;
  char bytes[4096];
  for (ssize_t count; (count = read(socket, bytes, sizeof bytes)) > 0;) all.append(bytes, size_t(count));
  return all;
}
void WriteAll(int socket, const std::string& text) {
  for (size_t sent = 0; sent < text.size();) {
    const ssize_t count = send(socket, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
    if (count <= 0) return;
    sent += size_t(count);
  }
  // The other side's ReadAll ends at this; without it both would wait for more.
  shutdown(socket, SHUT_WR);
}

}  // namespace

Door::Door(const std::string& folder)
    : socket_(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
  CallAt(folder, [this](const sockaddr* address, const char* path) {
    // A socket file left by an earlier run would make bind fail.
    unlink(path);
    return bind(socket_, address, sizeof(sockaddr_un));
  });
  listen(socket_, 4);
}
Door::~Door() {
  close(socket_);
}

void Door::Open(const std::function<std::string(const Words&)>& answer) const {
  const int caller = accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC);
  if (caller < 0) return;
  const timeval patience{.tv_sec = 1, .tv_usec = 0};
  // The caller's socket does block, so a silent one holds up a read for a second at most.
  setsockopt(caller, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  Words words = engine::Split(ReadAll(caller), kEnd);
  // The text ends with kEnd, which leaves an empty piece behind the last word.
  words.pop_back();
  WriteAll(caller, answer(words));
  close(caller);
}

std::optional<std::string> Door::Ask(const std::string& folder, const Words& words) {
  const int caller = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const int result = CallAt(folder, [caller](const sockaddr* address, const char*) {
    return connect(caller, address, sizeof(sockaddr_un));
  });
  std::optional<std::string> answer;
  if (result == 0) {
    std::string all;
    for (const std::string& word : words) all += word + kEnd;
    WriteAll(caller, all);
    answer = ReadAll(caller);
  }
  close(caller);
  return answer;
}

}  // namespace arena
