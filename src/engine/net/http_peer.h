#pragma once

#include <memory>

#include "engine/net/http.h"

namespace engine {

// A web server on this machine: for tests, and for playing by hand with files of one's own.
//
// In a TestApp its delays run on the test's clock, and each step of the app waits for what is due.
class HttpPeer : public detail::HttpWire {
 public:
  struct Asked {
    std::string method, path, body;  // the path with its query
    HttpHeaders headers;
  };
  struct Answer {
    int status = 200;
    std::string body = {};
    HttpHeaders headers = {};
    double delay = 0;         // seconds until it answers
    int64_t stallAfter = -1;  // sends so many bytes of the body and then nothing more
    int64_t closeAfter = -1;  // the same, then hangs up
    double byteEvery = 0;     // seconds for each byte of the body; 0: all at once
  };

  HttpPeer();
  ~HttpPeer() override;

  std::string Url(std::string_view path) const;
  // The same by https, with a certificate that nobody signed.
  std::string UnsignedUrl(std::string_view path) const;

  // What it answers: by path without the query, or whatever a function says. All else is 404.
  void Answers(std::string_view path, Answer answer);
  void Answers(std::function<Answer(const Asked&)> answer);
  // What came in a test; one that listens may run for days, and remembers nothing.
  const std::vector<Asked>& asked() const;

  // Takes real connections from now on, http on that port and https on the next; 0 takes any that are free.
  // They come from this machine alone, or from its whole network. Answers what is wrong, or "".
  std::string Listen(int port, bool toNetwork = false);
  // Handles them until `seconds` have gone; 0 takes what is there.
  void Serve(double seconds);

  static constexpr size_t kLargestBody = 16'000'000;  // a larger one is answered with 413

  bool Accept(int port, int listener) override;
  bool Move() override;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace engine
