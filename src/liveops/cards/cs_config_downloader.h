#pragma once

#include <functional>
#include <string>
#include <vector>

// Small documents by their addresses. One that could be read is fetched once: new content comes under a new
// address.
struct CSConfigDownloader {
  using Callback = std::function<bool(const std::string& text)>;  // answers whether it could read it

  // Calls back for each that can be had: at once for those that are kept.
  static void DownloadConfig(const std::vector<std::string>& configUrls, Callback callback);
};
