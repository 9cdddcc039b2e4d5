/*
 * Runs loading steps over many frames. StartRoutine puts a routine in a shared list, and StepAll
 * retries its start until canStartRoutine allows it, then calls Update until EndRoutine takes it
 * out. The file reader spreads one file over several such updates.
 */
#include "catalogue/assets/r2_routines.h"

#include "catalogue/assets/resources2.h"
#include "engine/files/files.h"

namespace R2_Routines {
namespace {

constexpr size_t kPiece = 2 << 20;  // bytes

struct Running {
  std::vector<std::shared_ptr<R2_Routine>> routines;
};

}  // namespace

void R2_Routine::StartRoutine() {
  Resources2::Api();  // lets it take its steps
  if (started_) return LogWarning("Something wrong! Routine has already started!");
  if (ended_) return LogWarning("Something wrong! Routine has been ended!");
  // StepAll comes here again while there is no room; willStart_ keeps the routine from being
  // listed twice.
  if (!std::exchange(willStart_, true)) PerRun<Running>().routines.push_back(shared_from_this());
  if (!canStartRoutine()) return;
  started_ = true;
  Start();
}

void R2_Routine::EndRoutine() {
  if (!started_) return LogWarning("Something wrong! Routine not yet started!");
  if (ended_) return LogWarning("Something wrong! Routine has been ended!");
  ended_ = true;
  const std::shared_ptr<R2_Routine> self = shared_from_this();
  // self keeps the routine alive through End, even if the list held the last reference.
  std::erase(PerRun<Running>().routines, self);
  End();
}

void R2_Routine::StepAll() {
  // A copy, since steps may add or remove routines. One added now gets its first step in the next
  // frame.
  const std::vector<std::shared_ptr<R2_Routine>> all = PerRun<Running>().routines;
  for (const std::shared_ptr<R2_Routine>& routine : all) {
    if (routine->ended_) continue;
    if (routine->started_) {
      routine->Update();
    } else {
      routine->StartRoutine();
    }
  }
}

void R2_ReadAllBytesAsync::Start() {
  R2_Loader::Start();
  const std::optional<int64_t> size = FileSize(path);
  if (size) stream_.open(path, std::ios::binary);
  if (stream_.is_open()) {
    dataT.resize(size_t(*size));
  } else {
    error = "File not exist: " + path;
  }
}

void R2_ReadAllBytesAsync::Update() {
  // A file that couldn't be opened ends here too, with its error set, so End calls onError; an
  // empty file completes. 5 MiB take pieces of 2, 2 and 1, then a fourth update to end.
  if (offset_ == dataT.size()) return EndRoutine();
  const size_t piece = std::min(kPiece, dataT.size() - offset_);
  if (!stream_.read(dataT.data() + offset_, std::streamsize(piece))) {
    error = "File can't be read: " + path;
    return EndRoutine();
  }
  offset_ += piece;
  onProgress(float(offset_) / float(dataT.size()));
}

}  // namespace R2_Routines
