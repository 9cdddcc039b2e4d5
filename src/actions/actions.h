#pragma once

#include <vector>

#include "actions/action_system.h"
#include "config/holder/home_tab.h"
#include "playerdata/profile_neighbours.h"

namespace Orvane::ActionSystem {

struct ANavigateData {
  std::string path;
};
struct APlaySongData {
  std::string songID;
};
struct APlaySongPreviewData {
  std::string songId;
};
struct AOpenUrlData {
  std::string url;
};
struct AOpenStoreData {};

// Links and messages come from outside: the system is only handed what a browser shows, or the store. Each
// answers whether it was.
bool OpenPage(const std::string& address);
bool OpenPageOrStore(const std::string& address);
// Where players rate the game; "" for one that has no page in a store.
std::string StorePage();

// The screens, popups and overlays that are templates make way for what comes.
void CloseTemplates();

// Opens the home at a tab, which then follows the rest of the path: "DISCOVERY/ALBUM/46".
class ANavigate : public BaseAction<ANavigateData> {
 public:
  bool CheckParam() const;  // whether the path names a tab

  // From the start of a navigation until two seconds after its end, when popups may come again.
  static bool& isNavigating();

 protected:
  void Execute(const Reaction& success, const Reaction& fail) override;
  std::string Description() const override;

 private:
  struct Way {
    MergeSceneType startScene = MergeSceneType::NONE;
    std::vector<std::string> paths;
  };
  Way Parse() const;
};

class APlaySong : public BaseAction<APlaySongData> {
 public:
  bool IsParamValid() const;

 protected:
  void Execute(const Reaction& success, const Reaction& fail) override;
  std::string Description() const override { return "ap"; }
};

class APlaySongAndUnlock : public APlaySong {
 protected:
  void Execute(const Reaction& success, const Reaction& fail) override;
};

class APlaySongPreview : public BaseAction<APlaySongPreviewData> {
 public:
  bool IsParamValid() const;

 protected:
  void Execute(const Reaction& success, const Reaction& fail) override;
  std::string Description() const override { return "ap"; }
};

class AOpenStore : public BaseAction<AOpenStoreData> {
 public:
  static std::string STORE_URL();  // "" for a game that is in no store

 protected:
  void Execute(const Reaction& success, const Reaction& fail) override;
  std::string Description() const override { return "store"; }
};

class AOpenURL : public BaseAction<AOpenUrlData> {
 protected:
  void Execute(const Reaction& success, const Reaction& fail) override;
  std::string Description() const override { return "web"; }
};

}  // namespace Orvane::ActionSystem
