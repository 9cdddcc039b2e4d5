#pragma once

#include <functional>
#include <memory>
#include <string>

class ConfigSongData;
class ConfigSongPack;
namespace engine {
class Component;
}

// Loads the lists of songs and albums. Newer ones may be published under an address of the remote
// configuration; each is kept when it has come, and the game always has the one that it shipped with. What is
// no list (a page where one has to sign in, half a file) never takes the place of one.
//
// The callback always comes, in a later frame. The work ends without it only when the runner goes; without
// one it goes on whatever happens.
namespace Orvane::SongManager {

// While the child's lists are in, none is installed that comes here. The last ones are for the way back.
struct WaitingLists {
  std::shared_ptr<ConfigSongData> songs;
  std::shared_ptr<ConfigSongPack> albums;
};
WaitingLists& waitingLists();

struct SongListManager {
  static void LoadMainSongList(std::function<void()> onComplete = {}, engine::Component* runner = nullptr);
  static void LoadFromResources(std::function<void()> onComplete = {}, engine::Component* runner = nullptr);
  static bool HasCached();  // a list is installed
  static std::string GetMainSongListUrl();
  static bool CreateLocalCache();  // not for the lists of developers and testers

  // ---- For a list that came another way

  using Table = std::shared_ptr<ConfigSongData>;
  // None for one without a song. Lines that are no songs are left out.
  static void Read(std::string text, std::function<void(const Table&)> done);
  static void Install(const Table& table);  // and tells everybody
  // In place of the one that is kept, until the address of the list changes. False where none is.
  static bool Keep(const std::string& text);
};

struct AlbumManager {
  // Tells whether a new list was installed.
  static void LoadAlbum(std::function<void(bool)> onComplete = {}, engine::Component* runner = nullptr);
  static void LoadFromResources(std::function<void(bool)> onComplete = {},
                                engine::Component* runner = nullptr);
  static bool HasCached();
  static std::string GetAlbumUrl();
  static void Install(const std::shared_ptr<ConfigSongPack>& table);
};

struct SongManager {
  static void LoadMainSongList(std::function<void()> onComplete = {}, engine::Component* runner = nullptr) {
    SongListManager::LoadMainSongList(std::move(onComplete), runner);
  }
  static void LoadAlbum(std::function<void(bool)> onComplete = {}, engine::Component* runner = nullptr) {
    AlbumManager::LoadAlbum(std::move(onComplete), runner);
  }
};

}  // namespace Orvane::SongManager
