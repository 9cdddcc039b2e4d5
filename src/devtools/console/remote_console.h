#pragma once

#include <memory>

#include "base/bus/singletons.h"
#include "engine/net/http_peer.h"

// A page on this machine from which a browser gives commands. Whoever does needs the token of the settings in
// each request, and no page from elsewhere can send one: those don't come under this machine's own name.
class RemoteConsole : public MonoSingleton<RemoteConsole> {
 public:
  static void Begin();  // where the settings have a port and a token

  static HttpPeer::Answer Answer(const HttpPeer::Asked& asked, const std::string& token);
  // The words of one of its own commands; answers what that prints.
  static std::string Run(const std::string& line);

  void OnFrame() override { peer_.Serve(0); }

 private:
  HttpPeer peer_;
};
