#pragma once

#include <optional>
#include <string>

#include "engine/net/http_peer.h"

// What a library has beside its songs: the bundles of assets/library/bundles, packed when it opens.
class BundleShelf {
 public:
  BundleShelf(const std::string& project, const std::string& tree);
  bool IsOpen() const { return isOpen_; }

  static constexpr const char* kPlace = "/bundles/";  // below the library's address
  // None for what isn't asked of it.
  std::optional<engine::HttpPeer::Answer> Answer(const engine::HttpPeer::Asked& asked) const;

 private:
  std::string tree_;
  bool isOpen_ = false;
};
