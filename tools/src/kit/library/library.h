#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "engine/net/http_peer.h"
#include "kit/library/shelf.h"

// A content service on this machine: it signs players in, knows who may ask, and has songs.
class Library {
 public:
  struct Keys {
    std::string content, approval, backEnd;
    std::string password = {};  // to the switch for testers in the game
    // Those of a folder, drawn at the first time.
    static Keys In(const std::string& folder);
  };
  struct Options {
    Keys keys;
    std::string address;           // its own, without "/" at the end
    double tokenSeconds = 3600;    // for which an access token is good
    std::function<int64_t()> now;  // milliseconds since 1970
    Shelf shelf = {};
    std::vector<std::string> folders = {};  // of the files of its songs
    bool isMediaDead = false;               // the first address of the media; the second one lives
    double delay = 0;                       // seconds before each answer
  };
  explicit Library(Options options) : options_(std::move(options)) {}

  engine::HttpPeer::Answer Answer(const engine::HttpPeer::Asked& asked);

 private:
  engine::HttpPeer::Answer Choose(const engine::HttpPeer::Asked& asked, const std::string& path);
  engine::HttpPeer::Answer FindSongs(const engine::HttpPeer::Asked& asked, const std::string& path) const;
  engine::HttpPeer::Answer GetFile(std::string name) const;
  engine::HttpPeer::Answer SignIn(const std::string& body);
  engine::HttpPeer::Answer Refresh(const std::string& body);
  engine::HttpPeer::Answer Tokens();
  bool IsKnown(const std::string& token);

  Options options_;
  std::map<std::string, int64_t> tokens_;  // until when they live
  std::set<std::string> refreshTokens_;    // each is good once
};
