#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/ref.h"

namespace engine {
class Component;
}

namespace Norq::Gdk::Loader {

// Gets bytes from the first of several places that has them: a file, the network (kept in a file for the next
// time), the game's own files.
//
//   FileLoader::Create().AddUrlSource(url,
//   cachePath).AddResourceSource("songs").WithSuccessCallback(Read).Load();
class FileLoader {
 public:
  using BytesCallback = std::function<void(const std::string& bytes)>;
  using ErrorCallback = std::function<void(const std::string& error)>;

  static FileLoader Create() { return {}; }
  // A source's own callback runs after the success callback when the bytes came from it.
  FileLoader& AddFileSource(std::string path, BytesCallback callback = {});
  FileLoader& AddUrlSource(std::string url, std::string cachePath, BytesCallback callback = {});
  FileLoader& AddResourceSource(std::string path, BytesCallback callback = {});
  FileLoader& WithSuccessCallback(BytesCallback callback);
  // Gets the failure of the last source.
  FileLoader& WithErrorCallback(ErrorCallback callback);

  // Answers in a later frame. The load ends without a word when its runner goes; without one it always ends.
  void Load(engine::Component* runner = nullptr);

 private:
  struct Source {
    enum class Kind : uint8_t { File, Url, Resource } kind;
    std::string path, cachePath;
    BytesCallback callback;
  };
  struct Run;
  std::vector<Source> sources_;
  BytesCallback succeeded_;
  ErrorCallback failed_;
};

}  // namespace Norq::Gdk::Loader
