/*
 * Fetches one file over HTTP in repeated tries, from the main address and then from the backup if
 * that brought no success. DownloadFile runs TryAddress for each address; a try sends its own
 * request, watches it frame by frame and writes its outcome into the shared FileDownload. The code
 * in that record decides whether the backup is needed.
 */
#include "content/download_file.h"

#include "content/qrd_sdk.h"
#include "engine/time/clock.h"

namespace Music::QRD {
namespace {

constexpr HttpLimits kTryLimits{.connect = 10, .whole = 45};
constexpr int64_t kMostBytes = int64_t(64) << 20;  // more than any song has
constexpr double kFirstByte = 15, kLongerAt = 43;  // seconds

// Of one address, all tries.
Routine TryAddress(const DownloadEngine& engine, std::shared_ptr<FileDownload> download, std::string url,
                   bool isBackup, std::shared_ptr<float> progress) {
  // The backup takes the last numbers of the range: with 3 tries and 2 of them for the backup, i
  // is 1, then 2.
  const int first = isBackup ? engine.tries - engine.backupTries : 0;
  for (int i = first; i < engine.tries; ++i) {
    const Span span = download->parent->CreateChild(isBackup ? engine.backupSpan : engine.span);
    span->Trace().download_cdn = Utils::GetCDNInformation(url);
    span->Trace().download_retry_time = i;
    const double begin = Time().RealTime();
    HttpCall call{.url = url, .toFile = download->path, .maxBytes = kMostBytes, .limits = kTryLimits};
    call.headers = {{APIHeader::COOKIE, "bundleID=" + std::string(QRDSDK::kPackage)}};
    const std::shared_ptr<HttpRequest> request = SendHttp(std::move(call));
    bool isSilent = false;
    while (!request->IsDone()) {
      const double elapsed = Time().RealTime() - begin;
      const float share = request->Progress();
      // The flag makes this ending a DownloadTimeOut below, whatever error the aborted request
      // reports.
      if (!isSilent && elapsed >= kFirstByte && request->BytesReceived() == 0) {
        isSilent = true;
        request->Abort();
      }
      // At 43 seconds the 45 of kTryLimits have not run out yet. With a longerWhole of 67.5, a
      // file at 0.6 goes on, while one at 0.4 keeps the 45.
      if (engine.longerWhole > 0 && elapsed >= kLongerAt && share > 0.5f)
        request->SetLimits({.connect = kTryLimits.connect, .whole = engine.longerWhole});
      if (share > 0 && span->Trace().download_ttfb == 0) span->Trace().download_ttfb = int(elapsed * 1000);
      // An error's page can be complete, too: only success is a full bar.
      if (share > *progress && share < 1) {
        *progress = share;
        Utils::InvokeCallback(download->onProgress, share);
      }
      co_await NextFrame();
    }
    if (request->error() == HttpError::None) {
      span->FinishSpan();
      download->code = ResultCode::Success;
      download->source = url;
      download->tries = i + engine.firstTry;
      Utils::InvokeCallback(download->onProgress, 1.0f);
      co_return;
    }
    const bool isTimeOut = isSilent || request->error() == HttpError::TimedOut;
    download->code = isTimeOut                                 ? ResultCode::DownloadTimeOut
                     : request->error() == HttpError::DiskFull ? ResultCode::DownloadFullDisk
                                                               : ResultCode::DownloadFailure;
    download->error = isTimeOut ? "Download request is timeout" : request->errorText();
    if (!engine.tellsKind) {
      const char* const kind = request->error() == HttpError::Status ? "Http error: " : "Network error: ";
      download->error = kind + download->error + ", url: " + url;
    }
    span->FinishSpan(download->error);
    QRDDebug::Warning("Download at " + url + " has encountered an error : " + download->error);
    const bool isFull = download->code == ResultCode::DownloadFullDisk;
    QRDDebug::LogIf(isFull, "Device full disk");
    // A full disk ends only the backup's tries. A file that is too large ends those of either
    // address.
    if ((isFull && isBackup) || request->error() == HttpError::TooLarge) co_return;
  }
}

}  // namespace

Routine DownloadFile(const DownloadEngine& engine, std::shared_ptr<FileDownload> download) {
  // Both addresses share one bar: if the main one broke off at 0.6, the backup reports nothing
  // until it is past 0.6.
  const auto progress = std::make_shared<float>(0.0f);
  std::string main = download->url, backup = download->backupLink;
  download->parent = download->parent->CreateChild(engine.wholeSpan);
  co_await TryAddress(engine, download, std::move(main), false, progress);
  if (download->code != ResultCode::Success && !backup.empty())
    co_await TryAddress(engine, download, std::move(backup), true, progress);
  // The code is made coarse only here, because TryAddress needs DownloadFullDisk to know when to
  // stop.
  if (download->code != ResultCode::Success && !engine.tellsKind)
    download->code = ResultCode::DownloadFailure;
  download->parent->FinishSpan(download->code == ResultCode::Success ? "" : download->error);
}

}  // namespace Music::QRD
