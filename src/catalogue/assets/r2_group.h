#pragma once

#include "catalogue/assets/r2_asset.h"

// Requests that are awaited together. Those made between its begin and its end join it; a group in between
// does too, but may fail.
class R2_Group {
 public:
  using Results = std::map<std::string, std::shared_ptr<const R2_Data>>;  // by the requests' ids

  static std::shared_ptr<R2_Group> BeginGroup(std::string name);
  static void EndGroup(std::string_view name);

  Event<float> onProgress;
  Event<std::string> onError;  // when one of its requests fails
  Event<Results> onComplete;
  bool IsDone() const { return isDone_; }
  float progress() const;

  // For Resources2.
  static void Add(const std::shared_ptr<R2_Asset>& asset);
  static void StepAll();

 private:
  void Step();

  std::string name_;
  std::vector<std::shared_ptr<R2_Asset>> assets_;
  std::vector<std::shared_ptr<R2_Group>> groups_;
  bool isDone_ = false;
  double lastProgress_ = 0;
};
