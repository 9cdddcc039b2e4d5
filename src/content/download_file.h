#pragma once

#include "content/trace.h"
#include "engine/net/http.h"
#include "engine/time/routine.h"

namespace Music::QRD {

// One file from the media's address, or from the second one, into a path.
struct FileDownload {
  std::string url, backupLink, path;
  Span parent;
  std::function<void(float)> onProgress;  // never goes back

  // What came of it.
  ResultCode code = ResultCode::DownloadFailure;
  std::string error;
  std::string source;  // the address it came from
  int tries = 0;
};

// How often it is tried, and how long.
struct DownloadEngine {
  const char *name, *wholeSpan, *span, *backupSpan;
  int tries, backupTries;
  int firstTry;        // with which it counts them
  double longerWhole;  // seconds for a file of which more than half is there by then; 0: no longer
  bool tellsKind;      // of a failure
};
inline constexpr DownloadEngine DownloaderAsync{"async",
                                                "qrd_downloader_webclient",
                                                "qrd_webclient_download",
                                                "qrd_webclient_download_backup",
                                                3,
                                                2,
                                                0,
                                                0,
                                                true},
    UnityDownloader{"frames",
                    "qrd_downloader_unitywebrequest",
                    "qrd_unitywebrequest_download",
                    "qrd_unitywebrequest_download_backup",
                    3,
                    3,
                    1,
                    67.5,
                    false};

// Its code is 1000 exactly when the whole file is there.
Routine DownloadFile(const DownloadEngine& engine, std::shared_ptr<FileDownload> download);

}  // namespace Music::QRD
