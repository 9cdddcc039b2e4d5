#pragma once

#include <functional>
#include <string>
#include <vector>

// Small documents by their addresses. One is fetched once and kept under the last part of its address: new content
// comes under a new name.
struct CSConfigDownloader {
  using Callback = std::function<void(const std::string& text)>;

  // Calls back once for each that can be had: at once for those that are kept.
  static void DownloadConfig(const std::vector<std::string>& configUrls, Callback callback);

  static bool IsCached(const std::string& fileName);
  static std::string LoadFileFromCache(const std::string& fileName);
  static void SaveFileToCache(const std::string& fileName, const std::string& data);
};
