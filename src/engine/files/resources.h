#pragma once

#include <any>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/object/ref.h"
#include "engine/time/event.h"

namespace engine {

// Something loaded or made that objects share: a picture, a clip, a font, a text. It lives until it is
// destroyed, or until ReleaseUnused finds no Ref to it.
class Asset : public Tracked {
 public:
  std::string name;
  std::string path;  // as a resource; empty for one made by code
};

class TextAsset : public Asset {
 public:
  std::string text;  // or any bytes
};

// The game's own files by path without extension, in any letter case. One path gives one shared
// object; missing is a normal answer. Main thread only.
template <class T>
Ref<T> LoadResource(std::string_view path);
// The same without holding up the frame: `done` gets the asset, or none, in a later frame.
template <class T>
void LoadResourceLater(std::string_view path, std::function<void(Ref<T>)> done, Ref<Tracked> owner = {});
// Whether a file of that name exists, of any kind.
bool HasResource(std::string_view path);
// The file behind a name, or ""; `extensions` as ".png", in order of preference; none takes any.
std::string ResourceFile(std::string_view path, std::span<const std::string_view> extensions = {});
// The names of all assets of that type in a folder and those below it, sorted. Sprites in atlases aren't
// listed.
template <class T>
std::vector<std::string> ListResources(std::string_view folder);

// Beside the game's own files there may be folders that came later. A path that begins with such a folder's
// own names what lies there. Its files see what `find` answers: the path of what a name stands for, or "" for
// what the game has under it. It is asked from any thread. The folder stays for the run.
using ResourceFinder =
    std::function<std::string(std::string_view path, std::span<const std::string_view> extensions)>;
void AddResourceFolder(const std::string& folder, ResourceFinder find);
// The path of what a name stands for in that file.
std::string ResourceSeenFrom(const std::string& file, std::string_view path,
                             std::span<const std::string_view> extensions = {});

// Hands an asset made by code to the app, which keeps it like a loaded one.
template <class T>
T& KeepAsset(std::unique_ptr<T> asset);
void DestroyAsset(Asset& asset);
// Lets go of every asset that no Ref holds; answers how many.
int ReleaseUnused();

// Raised when the system is running out of memory.
Event<>& LowMemory();

// How files become assets of one type. `decode` may run on a worker thread and answers what `finish`
// makes the asset from, on the main thread.
struct AssetLoader {
  std::vector<std::string_view> extensions;
  std::function<std::shared_ptr<void>(const std::string& file)> decode;
  std::function<std::unique_ptr<Asset>(std::shared_ptr<void> decoded)> finish;
  // Asked before any file: for those that lie inside another one, like a sprite in its atlas.
  std::function<std::unique_ptr<Asset>(std::string_view path)> find = {};
  // Gets what `finish` will ask for without holding up a frame; `done` takes what keeps it until then.
  std::function<void(const std::string& file, std::function<void(std::any kept)> done)> foresee = {};
};
// For the whole program; call it from a static initialiser beside the asset's class.
bool RegisterAssetLoader(std::type_index type, AssetLoader loader);

namespace detail {
// `from` is the file that names it, or "".
Ref<Asset> Load(std::type_index type, std::string_view path, const std::string& from = {});
std::vector<std::string> List(std::type_index type, std::string_view folder);
void LoadLater(std::type_index type, std::string_view path, std::function<void(Ref<Asset>)> done,
               Ref<Tracked> owner);
void Keep(std::unique_ptr<Asset> asset);
template <class T>
Ref<T> As(const Ref<Asset>& asset) {
  return asset ? Ref<T>(static_cast<T*>(asset.Get())) : Ref<T>();
}
}  // namespace detail

template <class T>
Ref<T> LoadResource(std::string_view path) {
  return detail::As<T>(detail::Load(typeid(T), path));
}
template <class T>
std::vector<std::string> ListResources(std::string_view folder) {
  return detail::List(typeid(T), folder);
}
template <class T>
void LoadResourceLater(std::string_view path, std::function<void(Ref<T>)> done, Ref<Tracked> owner) {
  detail::LoadLater(
      typeid(T), path, [done = std::move(done)](Ref<Asset> asset) { done(detail::As<T>(asset)); },
      std::move(owner));
}
template <class T>
T& KeepAsset(std::unique_ptr<T> asset) {
  T& kept = *asset;
  detail::Keep(std::move(asset));
  return kept;
}

}  // namespace engine
