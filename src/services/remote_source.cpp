#include "services/remote_source.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/app/log.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/time/scheduler.h"
#include "services/remote_files.h"

namespace {

// Whatever the text doesn't name stays as it is in `others`.
std::shared_ptr<const RemoteSource::Values> ReadValues(const engine::Json::Parsed& parsed,
                                                       const RemoteSource::Values* others = nullptr) {
  if (!parsed.value.IsObject()) {
    engine::LogWarning("the remote source sends no object: " + parsed.error);
    return nullptr;
  }
  auto values =
      others ? std::make_shared<RemoteSource::Values>(*others) : std::make_shared<RemoteSource::Values>();
  // A file written by hand needn't put JSON into quotes.
  for (const auto& [key, value] : parsed.value.members()) {
    values->Set(key, value.IsText() ? value.AsText() : value.Dump());
  }
  return values;
}

// Blocks and lists of the files join those that are there. Where both say something, the file holds.
std::shared_ptr<const RemoteSource::Values> JoinOver(const RemoteSource::Values& before,
                                                     const std::vector<std::string>& files) {
  auto values = std::make_shared<RemoteSource::Values>(before);
  for (const std::string& file : files) {
    const engine::Json::Parsed parsed = JoinRemoteFiles({file});
    if (!parsed) {
      engine::LogWarning(parsed.error);
      continue;
    }
    for (const auto& [key, value] : parsed.value.members()) {
      engine::Json joined = value;
      if (const engine::Json::Parsed known = engine::Json::Parse(values->Or(key, "")))
        AddMissing(joined, known.value);
      values->Set(key, joined.IsText() ? joined.AsText() : joined.Dump());
    }
  }
  return values;
}

}  // namespace

std::shared_ptr<const RemoteSource::Values> RemoteSource::BuiltIn() {
  const std::string file = engine::ResourceFile("remoteconfig");
  return file.empty() ? nullptr : ReadValues(engine::Json::Parse(engine::ReadFile(file).value_or("")));
}

void RemoteSource::Fetch(std::function<void()> done) {
  const bool answers =
      !play.fails && play.seconds < timeout_ && engine::NetworkReachability() != engine::Reachability::None;
  const auto end = [this, answers, done = std::move(done)] {
    const std::string named = engine::Setting("remoteSource");
    const std::string shipped = engine::ResourceFile("remoteconfig");
    const auto read = std::make_shared<std::shared_ptr<const Values>>();
    engine::RunInBackground(
        [read, answers, shipped, named, more = moreFiles(), text = play.text] {
          if (!answers) return;
          *read = ReadValues(engine::Json::Parse(text ? *text : engine::ReadFile(shipped).value_or("")));
          if (*read && !named.empty())
            *read = ReadValues(JoinRemoteFiles(engine::Split(named, '\n')), read->get());
          if (*read && !more.empty()) *read = JoinOver(**read, more);
        },
        [this, read, done] {
          lastFetchSucceeded_ = *read != nullptr;
          if (*read) fetched_ = *read;
          done();
        });
  };
  engine::CallLater(std::min(play.seconds, timeout_), end);
}

RemoteSource& remoteSource() {
  return engine::PerRun<RemoteSource>();
}
