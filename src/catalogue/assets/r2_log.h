#pragma once

#include <string>

enum class R2_LogStatus : uint8_t { QUEUE, START, COMPLETE, ERROR };
enum class R2_LogLocation : uint8_t { None, Resources, StreamingAssets, Local, Web, AssetBundle };

// What became of one request, for who looks into a picture that doesn't come.
struct R2_Log {
  std::string id, url, typeT, globalId;
  R2_LogStatus status = R2_LogStatus::QUEUE;
  R2_LogLocation location = R2_LogLocation::None;  // of the source that was asked last
  double createTime = 0, startTime = 0, finishTime = 0;
  int priority = 0;
  std::string errorMessage;

  std::string ToString() const;
};
