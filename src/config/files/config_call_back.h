#pragma once

#include <string>
#include <utility>

// What came of loading one configuration file.
struct ConfigCallBack {
  ConfigCallBack() = default;
  ConfigCallBack(bool result, std::string data, bool isLocal)
      : result(result), data(std::move(data)), isLocal(isLocal) {}

  bool result = false;
  std::string data;
  bool isLocal = false;  // the kept copy, not the server's
};
