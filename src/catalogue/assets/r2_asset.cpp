/*
 * Carries one request from its start through progress to a result or an error, and tells its
 * listeners. The start and both endings update status and log before they call out, so a callback
 * sees the new state. TriggerOnComplete checks what was loaded and turns missing or mistyped data
 * into TriggerOnError.
 */
#include "catalogue/assets/r2_asset.h"

#include "engine/object/type_name.h"
#include "engine/time/clock.h"

namespace {

constexpr double kProgressPause = 0.02;   // seconds between two calls
constexpr uint64_t kUnknownSize = 10240;  // bytes, until the source tells

}  // namespace

R2_Asset::R2_Asset(std::string id, R2_AssetLocation location, const std::type_info& type)
    : assetId(std::move(id)), location(location), typeT(type) {}

std::string R2_Asset::ToString() const {
  return "[" + TypeName(typeT) + " id=" + assetId + " errorMessage=" + error_ + "]";
}

bool R2_Asset::IsOpen() const {
  if (validated) LogWarning("Loader already started, can not change configuration!");
  return !validated;
}

void R2_Asset::TriggerOnStart() {
  total_ = kUnknownSize;
  status_ = R2_ProcessStatus::Download;
  if (log) {
    log->status = R2_LogStatus::START;
    log->startTime = Time().RealTime();
  }
  _onProgress(0);
}

void R2_Asset::TriggerProgress(uint64_t loaded, uint64_t total) {
  const double now = Time().RealTime();
  // A report within 0.02 seconds of the last accepted one is dropped whole: after 1.000, 1.010 is
  // ignored and 1.025 counts.
  if (lastProgress_ && now - *lastProgress_ < kProgressPause) return;
  lastProgress_ = now;
  loaded_ = loaded;
  total_ = total;
  _onProgress(progress());
}

void R2_Asset::TriggerOnComplete(std::shared_ptr<const R2_Data> data) {
  if (!data || !data->IsThere())
    return TriggerOnError("Loaded is null (might because type mismatched)! " + TypeName(typeT));
  if (*data->type != typeT)
    return TriggerOnError("Type missmatch! " + TypeName(*data->type) + " is not of type " + TypeName(typeT));
  // Makes progress() read 1 even if the last report was dropped or none came.
  loaded_ = total_;
  loadedData_ = std::move(data);
  status_ = R2_ProcessStatus::Complete;
  if (log) {
    log->status = R2_LogStatus::COMPLETE;
    log->finishTime = Time().RealTime();
  }
  _onProgress(1);
  Deliver(*loadedData_);
}

void R2_Asset::TriggerOnError(const std::string& message) {
  // A miss among the game's own resources raises no warning, but still reaches status, log and
  // listeners.
  if (location != R2_AssetLocation::Resources)
    LogWarning("Error loading " + (url.empty() ? assetId : url) + "\n" + message);
  error_ = message;
  status_ = R2_ProcessStatus::Error;
  if (log) {
    log->status = R2_LogStatus::ERROR;
    log->finishTime = Time().RealTime();
    log->errorMessage = message;
  }
  _onError(message);
}
