/*
 * Tries sources in the order they were added until one gives bytes that aren't empty. Load copies
 * the configured loader into a Run, whose two methods call each other: Try reads the next source,
 * and Take passes the bytes to the callbacks or returns to Try with the error. Files and resources
 * are read within the call, while an address goes on when its reply comes.
 */
#include "base/files/file_loader.h"

#include "base/files/file_utilities.h"
#include "engine/files/resources.h"
#include "engine/net/http.h"
#include "engine/object/component.h"
#include "engine/time/scheduler.h"

using namespace engine;

namespace Norq::Gdk::Loader {

// One load under way. The closures that wait for it own it, first the scheduled start and then a
// pending request, and its own copy of the loader leaves the caller free to change or drop the
// original.
struct FileLoader::Run : std::enable_shared_from_this<Run> {
  FileLoader loader;
  Ref<Tracked> runner;
  size_t next = 0;

  // `next` moves on before the source is read, so none is tried twice. With two sources that both
  // fail it goes 0, 1, 2, and at 2 the second one's error is reported.
  void Try(const std::string& lastError) {
    if (next == loader.sources_.size()) {
      if (loader.failed_) loader.failed_(lastError);
      return;
    }
    const Source& source = loader.sources_[next++];
    switch (source.kind) {
      case Source::Kind::File:
        return Take(source, FileUtilities::LoadFile(source.path), "File not found: " + source.path);
      case Source::Kind::Resource: {
        const Ref<TextAsset> text = LoadResource<TextAsset>(source.path);
        return Take(source, text ? std::optional(text->text) : std::nullopt,
                    "Resource not found: " + source.path);
      }
      case Source::Kind::Url: break;
    }
    if (source.path.empty()) return Try("URL is null or empty");
    // `self` keeps the run alive until the reply, and with it the vector that `source` points
    // into; nothing is added to that vector once the run has begun.
    SendHttp(
        {.url = source.path},
        [self = shared_from_this(), &source](HttpRequest& request) {
          if (request.error() != HttpError::None) return self->Try(request.errorText());
          std::string bytes = request.TakeBody();
          // Saved before the bytes are moved into Take. A failed save only warns, as the bytes can
          // still be delivered.
          if (!bytes.empty() && !source.cachePath.empty() &&
              !FileUtilities::SaveFile(bytes, source.cachePath)) {
            LogWarning("can't keep what came from " + source.path);
          }
          self->Take(source, std::move(bytes), "the answer was empty: " + source.path);
        },
        runner);
  }

  void Take(const Source& source, const std::optional<std::string>& bytes, const std::string& error) {
    // Empty counts as missing, so an empty file falls through to the next source.
    if (!bytes || bytes->empty()) return Try(error);
    if (loader.succeeded_) loader.succeeded_(*bytes);
    if (source.callback) source.callback(*bytes);
  }
};

FileLoader& FileLoader::AddFileSource(std::string path, BytesCallback callback) {
  sources_.push_back({Source::Kind::File, std::move(path), {}, std::move(callback)});
  return *this;
}

FileLoader& FileLoader::AddUrlSource(std::string url, std::string cachePath, BytesCallback callback) {
  sources_.push_back({Source::Kind::Url, std::move(url), std::move(cachePath), std::move(callback)});
  return *this;
}

FileLoader& FileLoader::AddResourceSource(std::string path, BytesCallback callback) {
  sources_.push_back({Source::Kind::Resource, std::move(path), {}, std::move(callback)});
  return *this;
}

FileLoader& FileLoader::WithSuccessCallback(BytesCallback callback) {
  succeeded_ = std::move(callback);
  return *this;
}

FileLoader& FileLoader::WithErrorCallback(ErrorCallback callback) {
  failed_ = std::move(callback);
  return *this;
}

void FileLoader::Load(Component* runner) {
  auto run = std::make_shared<Run>();
  run->loader = *this;
  run->runner = runner;
  // This text reaches the error callback only if no source was added; otherwise a source's own
  // error takes its place.
  CallLater(0, [run] { run->Try("No loader source specified."); }, {.owner = runner});
}

}  // namespace Norq::Gdk::Loader
