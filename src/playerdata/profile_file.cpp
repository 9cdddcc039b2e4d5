/*
 * Reads and writes the encoded profile, at once or in the background, without letting an older
 * state replace a newer one. Each save of the main file takes its number on the calling thread,
 * and Write, under the lock, passes over a number below the last one written. TellSaved then
 * releases the callbacks whose state has reached the disk. Profiles set aside for an owner share
 * the format but have no numbers.
 */
#include "playerdata/profile_file.h"

#include "base/files/file_utilities.h"
#include "engine/app/app.h"
#include "engine/files/files.h"
#include "engine/files/kept_file.h"
#include "engine/time/scheduler.h"

using namespace engine;

namespace {
std::string ProfilePath() {
  return FileUtilities::GetWritablePath("ProfileService");
}

// The file on the disk, one save at a time. States are numbered, so that an older one never replaces a newer.
struct ProfileDisk {
  std::mutex lock;
  // newest is the last number handed out, settled the highest one tried, and written the highest
  // one that reached the disk.
  std::atomic<int64_t> newest = 0, settled = 0, written = 0;
  std::vector<std::pair<int64_t, std::function<void()>>> waiting;  // for a state; of the main thread

  bool Write(int64_t number, const std::string& path, const std::string& bytes) {
    const std::scoped_lock hold(lock);
    // A newer state is already there, so this counts as saved: if 5 was written while 4 waited for
    // the lock, 4 needs no retry.
    if (number < written) return true;
    const bool isSaved = SaveKept(path, bytes);
    if (isSaved) {
      written = number;
    } else {
      LogUnwritten(path);
    }
    // Moves after a failure too; otherwise IsSaving would stay true until another save.
    settled = std::max(settled.load(), number);
    return isSaved;
  }
  bool WriteForGood(int64_t number, const std::string& path, const std::string& bytes) {
    if (!Write(number, path, bytes)) return false;
    // Write has released the lock by now. It can't be held around that call, as a std::mutex must
    // not be locked twice by one thread.
    const std::scoped_lock hold(lock);
    FileWriter before(path + ".bak");
    return before.Write(bytes) && before.Flush() && before.Commit();
  }
  // After each of them, on the main thread.
  void TellSaved() {
    std::erase_if(waiting, [this](auto& one) {
      // A callback waiting for 7 is released by 7 or anything later.
      if (one.first > written) return false;
      // Called later, not inside this loop, because a callback may use WhenSaved, which adds to
      // the list being walked.
      CallLater(0, std::move(one.second));
      return true;
    });
  }
};

const std::shared_ptr<ProfileDisk>& TheDisk() {
  struct Kept {
    std::shared_ptr<ProfileDisk> disk = std::make_shared<ProfileDisk>();
  };
  return PerRun<Kept>().disk;
}

std::string AsidePath(const std::string& owner) {
  return FileUtilities::GetWritablePath("profiles/" + owner);
}

std::optional<Json> LoadProfile(const std::string& path) {
  std::optional<Json> profile;
  LoadKept(path, [&profile](const std::string& bytes) {
    Json::Parsed parsed = Json::Parse(FileUtilities::DecodeData(bytes));
    // Text that parses but isn't an object is refused like broken text, and LoadKept is told so by
    // the false.
    if (parsed && parsed.value.IsObject()) profile = std::move(parsed.value);
    return profile.has_value();
  });
  return profile;
}
}  // namespace

std::optional<Json> ProfileFile::Load() {
  return LoadProfile(ProfilePath());
}

bool ProfileFile::Save(const Json& profile) {
  ProfileDisk& disk = *TheDisk();
  // Taking the number first makes background saves that haven't started yet drop out.
  const bool isSaved = disk.Write(++disk.newest, ProfilePath(), FileUtilities::EncodeData(profile.Dump()));
  disk.TellSaved();
  return isSaved;
}

void ProfileFile::SaveInBackground(const Json& profile, std::function<void()> failed) {
  const auto disk = TheDisk();
  const auto isWritten = std::make_shared<bool>(false);
  // The number and the bytes are fixed here, on the calling thread, so later changes to the
  // profile don't reach the job. If a newer save was asked for before it runs, it writes nothing
  // and doesn't report a failure; the newer one answers for itself.
  const auto write = [=, number = ++disk->newest, path = ProfilePath(),
                      bytes = FileUtilities::EncodeData(profile.Dump())] {
    *isWritten = number < disk->newest || disk->Write(number, path, bytes);
  };
  RunInBackground(write, [disk, isWritten, failed = std::move(failed)] {
    disk->TellSaved();
    if (!*isWritten) failed();
  });
}

bool ProfileFile::IsSaving() {
  return TheDisk()->settled < TheDisk()->newest;
}

void ProfileFile::WhenSaved(std::function<void()> saved) {
  ProfileDisk& disk = *TheDisk();
  // Waits for the latest save asked for so far, so a change must be handed to a save before this
  // call. If that state is already on the disk, TellSaved releases the callback right away.
  disk.waiting.emplace_back(disk.newest, std::move(saved));
  disk.TellSaved();
}

bool ProfileFile::SaveForGood(const Json& profile) {
  ProfileDisk& disk = *TheDisk();
  const bool isSaved =
      disk.WriteForGood(++disk.newest, ProfilePath(), FileUtilities::EncodeData(profile.Dump()));
  disk.TellSaved();
  return isSaved;
}

void ProfileFile::SaveForGoodInBackground(Json profile, std::function<void(bool)> done) {
  const auto disk = TheDisk();
  const auto isSaved = std::make_shared<bool>(false);
  // The job owns the moved profile, so the costly dump and encoding can run in the background too;
  // only the number is taken now.
  const auto write = [=, number = ++disk->newest, path = ProfilePath(),
                      kept = std::make_shared<const Json>(std::move(profile))] {
    *isSaved = disk->WriteForGood(number, path, FileUtilities::EncodeData(kept->Dump()));
  };
  RunInBackground(write, [disk, isSaved, done = std::move(done)] {
    disk->TellSaved();
    done(*isSaved);
  });
}

std::optional<Json> ProfileFile::LoadAside(const std::string& owner) {
  return LoadProfile(AsidePath(owner));
}
bool ProfileFile::SaveAside(const std::string& owner, const Json& profile) {
  return SaveKept(AsidePath(owner), FileUtilities::EncodeData(profile.Dump()));
}
