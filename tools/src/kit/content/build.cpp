/*
 * Brings a folder up to date by comparing a key of each job's rule and sources with the key stored
 * by an earlier build. The constructor takes the lock and loads the old memory. Run checks all
 * jobs of a round first and then makes the stale ones, both through ForAll. Finish sweeps the
 * folder and saves the new memory, so it has to come after the last Run: files that no round
 * listed are removed. Workers share the new memory and the report and change them under one mutex.
 */
#include "kit/content/build.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "engine/data/crypto.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "kit/content/fault.h"

namespace kit {
namespace {

namespace fs = std::filesystem;
using engine::Json;

// A file adds the last part of its path and its hash, so renaming it changes the key, while moving
// the whole source tree elsewhere doesn't.
void AddToKey(std::string& key, const std::string& source) {
  std::error_code error;
  if (fs::is_directory(source, error)) {
    for (const std::string& name : engine::ListFolder(source)) AddToKey(key, source + "/" + name);
    return;
  }
  const auto bytes = engine::ReadFile(source);
  if (!bytes) throw Fault(source, "there is no such file");
  key += source.substr(source.rfind('/') + 1) + '\n' + engine::Sha256(*bytes);
}

// Several names of one content share its place on the disk. Answers whether anything is new.
bool WriteProduct(const std::string& folder, const Product& product) {
  // A product needs at least one name: the first gets the bytes, the others are linked to it.
  const std::string first = folder + "/" + product.names.front();
  if (std::all_of(product.names.begin(), product.names.end(), [&](const std::string& name) {
        return engine::ReadFile(folder + "/" + name) == product.bytes;
      }))
    return false;
  if (!engine::WriteFile(first, product.bytes)) throw Fault(first, "it can't be written");
  for (size_t i = 1; i < product.names.size(); ++i) {
    const fs::path path = folder + "/" + product.names[i];
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    // A hard link can't be made over an existing file, so the old one goes first. Where linking
    // fails, the name gets a copy of its own.
    fs::remove(path, error);
    fs::create_hard_link(first, path, error);
    if (error && !engine::WriteFile(path, product.bytes)) throw Fault(path, "it can't be written");
  }
  return true;
}

}  // namespace

// Threads draw the next index from one counter, so a slow item holds up nobody else. A throwing
// item doesn't stop the rest; the first exception caught is kept for the caller.
void ForAll(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next{0};
  std::mutex mutex;
  std::exception_ptr fault;
  const auto run = [&] {
    for (size_t i; (i = next++) < count;) {
      try {
        work(i);
      } catch (...) {
        const std::lock_guard lock(mutex);
        if (!fault) fault = std::current_exception();
      }
    }
  };
  std::vector<std::jthread> threads;
  // Starts at 1 because the calling thread works too. If the number of cores is unknown (0), it
  // does everything alone.
  for (size_t i = 1; i < std::min<size_t>(count, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back(run);
  run();
  // Destroying the threads joins them, which has to happen before `fault` is read without the
  // mutex.
  threads.clear();
  if (fault) std::rethrow_exception(fault);
}

struct ProductFolder::Memory {
  std::string file;
  int lock = -1;
  Json before, now = Json::Object();
  BuildReport report;
  std::unordered_set<std::string> failed;
  std::mutex mutex;

  // The products of a job that needn't run again: same key, and every file still there.
  const Json* Kept(const std::string& folder, const std::string& title, const std::string& key) const {
    // `before` doesn't change after the constructor, so many threads may read it without a lock
    // and the pointer returned stays good.
    const Json& job = before[title];
    if (job["key"].AsText() != key) return nullptr;
    for (const auto& [name, size] : job["products"].members())
      if (engine::FileSize(folder + "/" + name) != size.AsInt(-1)) return nullptr;
    return &job;
  }
};

ProductFolder::ProductFolder(std::string folder)
    : path_(std::move(folder)), memory_(std::make_unique<Memory>()) {
  std::error_code error;
  fs::create_directories(path_, error);
  memory_->file = path_ + ".json";
  // The lock comes before the memory is read, or two builds could start from the same old state.
  // O_CLOEXEC keeps programs started meanwhile from holding it on.
  memory_->lock = open((path_ + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
  if (memory_->lock < 0 || flock(memory_->lock, LOCK_EX) != 0) throw Fault(path_, "it can't be locked");
  if (const auto text = engine::ReadFile(memory_->file)) memory_->before = Json::Parse(*text).value;
}

ProductFolder::~ProductFolder() {
  // Closing the file gives up the lock, so another build waits until this object is gone, not just
  // until Finish.
  if (memory_->lock >= 0) close(memory_->lock);
}

bool ProductFolder::Run(const std::vector<Job>& jobs) {
  // Each worker writes only its own place, so no lock is needed. An empty key means that the job
  // was kept or has failed.
  std::vector<std::string> keys(jobs.size());  // of those that have to be made
  const auto attempt = [&](size_t i, const std::function<void()>& work) {
    try {
      work();
    } catch (const std::exception& error) {
      const std::lock_guard lock(memory_->mutex);
      memory_->report.faults.push_back(error.what());
      memory_->failed.insert(jobs[i].title);
      keys[i].clear();
    }
  };
  ForAll(jobs.size(), [&](size_t i) {
    attempt(i, [&] {
      const Job& job = jobs[i];
      std::string key = job.rule;
      for (const std::string& source : job.sources) AddToKey(key, source);
      key = engine::ToHex(engine::Sha256(key)).substr(0, 32);
      const Json* kept = memory_->Kept(path_, job.title, key);
      if (!kept) {
        keys[i] = key;
        return;
      }
      const std::lock_guard lock(memory_->mutex);
      memory_->now.Set(job.title, *kept);
      ++memory_->report.kept;
    });
  });
  std::vector<size_t> stale;
  std::vector<std::string> titles;
  for (size_t i = 0; i < jobs.size(); ++i) {
    if (keys[i].empty()) continue;
    stale.push_back(i);
    titles.push_back(jobs[i].title);
  }
  if (onBegin && !titles.empty()) onBegin(titles);
  // Starts when every key is known, so onBegin has heard the full list of titles before the first
  // job is made.
  ForAll(stale.size(), [&](size_t place) {
    const size_t i = stale[place];
    attempt(i, [&] {
      const Job& job = jobs[i];
      Json products = Json::Object();
      bool isNew = false;
      for (const Product& product : job.make()) {
        isNew |= WriteProduct(path_, product);
        for (const std::string& name : product.names) products.Set(name, int64_t(product.bytes.size()));
      }
      // Taken only after the files are written, so that jobs can make and write their products
      // side by side.
      const std::lock_guard lock(memory_->mutex);
      Json made = Json::Object();
      made.Set("key", keys[i]);
      made.Set("products", std::move(products));
      memory_->now.Set(job.title, std::move(made));
      if (!isNew) {
        ++memory_->report.kept;
        return;
      }
      memory_->report.titles.push_back(job.title);
      ++memory_->report.made;
    });
  });
  // Faults pile up over the rounds: after a failed one, later rounds answer false as well.
  return memory_->report.faults.empty();
}

BuildReport ProductFolder::Finish() {
  BuildReport& report = memory_->report;
  std::sort(report.titles.begin(), report.titles.end());
  std::sort(report.faults.begin(), report.faults.end());
  report.faults.erase(std::unique(report.faults.begin(), report.faults.end()), report.faults.end());
  if (report.faults.empty()) {
    std::unordered_set<std::string> known;
    for (const auto& [title, job] : memory_->now.members())
      for (const auto& [name, size] : job["products"].members()) known.insert(path_ + "/" + name);
    std::vector<fs::path> old;
    // Collects first and removes afterwards, as the folder shouldn't change under its iterator.
    for (const auto& entry : fs::recursive_directory_iterator(path_))
      if (!entry.is_directory() && !known.count(entry.path())) old.push_back(entry.path());
    for (const fs::path& path : old) {
      fs::remove(path);
      std::error_code isInUse;
      // Removes the parent only if it has become empty; otherwise the error is ignored.
      fs::remove(path.parent_path(), isInUse);
    }
  } else {
    // What failed is made again next time; what was made before and wasn't reached is still good.
    for (const auto& [title, job] : memory_->before.members())
      if (!memory_->now.Find(title) && !memory_->failed.count(title)) memory_->now.Set(title, job);
  }
  // Jobs end in any order, so sorting by title gives equal builds equal memories, and an unchanged
  // one isn't written again.
  auto& jobs = memory_->now.members();
  std::sort(jobs.begin(), jobs.end(),
            [](const Json::Member& a, const Json::Member& b) { return a.first < b.first; });
  if (memory_->now != memory_->before && !engine::WriteFile(memory_->file, memory_->now.Dump(1)))
    report.faults.push_back(memory_->file + ": it can't be written");
  return report;
}

}  // namespace kit
