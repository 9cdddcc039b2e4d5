/*
 * Downloads a file and tries again when the transfer stalls. OnDownloadFile looks among the kept
 * answers first and adds its own to them; OnDownloadFile2 does neither, but tells the number of
 * the attempt. Both run through Attempt, which starts itself anew for each retry.
 */
#include "catalogue/files/download_file_util.h"

#include "catalogue/files/resource_loader_manager.h"

namespace {

constexpr float kTick = 0.1f;                // seconds between two looks at a download that stands still
constexpr float kWaitBeforeNextAttempt = 2;  // seconds

}  // namespace

void DownloadFileUtil::OnDownloadFile(Download download, std::function<void(std::optional<WWW>)> result) {
  Begin(std::move(download), true,
        [result = std::move(result)](std::optional<WWW> www, int) { result(std::move(www)); });
}

void DownloadFileUtil::OnDownloadFile2(Download download, Result result) {
  Begin(std::move(download), false, std::move(result));
}

void DownloadFileUtil::Begin(Download download, bool isKept, Result result) {
  if (download.url.empty()) return result(std::nullopt, 0);
  if (download.secondTimeout < 0) download.secondTimeout = 1;
  StartRoutine(Attempt(std::move(download), isKept, std::move(result), 0));
}

Routine DownloadFileUtil::Attempt(Download download, bool isKept, Result result, int attempt) {
  const auto tell = [&download](float progress) {
    if (download.processCallback) download.processCallback(progress);
  };
  if (download.wait > 0) co_await RealSeconds(download.wait);
  if (isKept) {
    std::optional<WWW> kept = ResourceLoaderManager::Instance()->GetWWW(download.url);
    // A kept answer of another type is of no use to the caller, so it is downloaded again.
    if (kept && kept->type() == download.type) {
      result(std::move(kept), attempt);
      tell(1);
      co_return;
    }
  }

  WWW www(download.url, download.type);
  // Bytes count too: of some answers nobody knows how long they are.
  std::pair<float, uint64_t> last;
  int standing = 0;
  while (!www.isDone()) {
    const std::pair now(www.progress(), www.bytesDownloaded());
    if (now != last) {
      last = now;
      standing = 0;
      tell(now.first);
    } else {
      // At a timeout of 1 second, 1 / 0.1 = 10 looks without movement are allowed and the eleventh
      // gives up. Any movement starts the count again.
      if (download.secondTimeout / kTick < float(++standing)) break;
      tell(now.first);
      co_await RealSeconds(kTick);
    }
    co_await NextFrame();
  }
  // A request that is done ends the attempts, whatever its answer. Only a stall leads to another
  // one.
  if (www.isDone()) {
    if (isKept) ResourceLoaderManager::Instance()->AddWWW(download.url, www);
    result(www, attempt);
    co_return;
  }

  www.Dispose();
  // Taken out before `download` is copied for the next attempt, so the caller hears of the first
  // stall only.
  const auto onError = std::exchange(download.onDownloadError, {});
  // The first attempt is number 0, so a maxRetry of 2 allows three in all.
  if (attempt < download.maxRetry) {
    download.wait = isKept ? 0 : kWaitBeforeNextAttempt;
    StartRoutine(Attempt(download, isKept, result, attempt + 1));
  } else {
    result(std::nullopt, attempt);
  }
  if (onError) onError(attempt, "timeout");
}
