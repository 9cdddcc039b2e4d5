#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/bus/singletons.h"
#include "base/net/www.h"

// Downloads that are tried again when they stand still:
//
//   DownloadFileUtil::Instance()->OnDownloadFile({.url = song.urlNoteData}, [](std::optional<WWW> file) {
//     if (file && file->error().empty()) Read(file->bytes());
//   });
class DownloadFileUtil : public SingletonMonoDontDestroy<DownloadFileUtil> {
 public:
  using WWW = quillet::WebRequest::WWW;
  using WWWType = quillet::WebRequest::WWWType;

  struct Download {
    std::string url;
    WWWType type = WWWType::Bytes;
    float secondTimeout = 5;  // without progress; below 0 it is 1
    int maxRetry = 2;         // after the first attempt
    float wait = 0;           // seconds before it begins
    std::function<void(float)> processCallback = {};
    // Hears of the first attempt's failure.
    std::function<void(int attempt, const std::string& error)> onDownloadError = {};
  };

  // Gets the finished download, which may carry a server's error, or none when no attempt came to an end.
  // What came without an error is kept by ResourceLoaderManager and answers the next call too.
  void OnDownloadFile(Download download, std::function<void(std::optional<WWW>)> resultCallback);
  // Keeps nothing, waits before it tries again, and tells the attempt that ended it, from 0.
  void OnDownloadFile2(Download download,
                       std::function<void(std::optional<WWW>, int attempt)> resultCallback);

 private:
  using Result = std::function<void(std::optional<WWW>, int)>;
  void Begin(Download download, bool isKept, Result result);
  Routine Attempt(Download download, bool isKept, Result result, int attempt);
};
