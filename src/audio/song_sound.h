#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/sound/clip.h"
#include "game.h"

class ConfigSongDataItem;

// Where the whole sound of a song lies. The play and all that sounds in the menus share the file.
struct SongSound {
  static SongSound Of(const ConfigSongDataItem& song);
  static SongSound OfFile(std::string name, std::string path) { return {std::move(name), "", path, true}; }

  std::string name;  // of the song
  std::string url, path;
  bool isOnDevice = false;
  std::string contentId = {};  // where it has no address: the content service has a piece of it
  std::function<std::shared_ptr<const SoundData>()> own = {};  // of a song of the player's own: brings it

  struct Patience {
    float stallTime;  // seconds without progress, after which an attempt ends
    int retries;
  };
  using Done = std::function<void(const Ref<AudioClip>&)>;
  // `done` gets the clip, or none, in a later frame. What was fetched is kept on the device; a file that is
  // no sound isn't.
  void Load(Patience patience, Done done, std::function<void(float)> onProgress = {}) const;
};

// Frees the clip if this is the last to hold it: the sound of a whole song is large.
void FreeClip(const Ref<AudioClip>& clip);
