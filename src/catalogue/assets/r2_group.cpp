/*
 * Gathers the requests made between BeginGroup and EndGroup and reports on them as one. Open
 * groups form a stack: a new request joins the innermost, and a new group becomes a part of the
 * one around it. EndGroup moves a group to the running ones, which StepAll then polls until they
 * complete or fail.
 */
#include "catalogue/assets/r2_group.h"

#include "engine/time/clock.h"

namespace {

constexpr double GROUP_PROGRESS_DELAY = 0.1;  // seconds

struct Groups {
  std::vector<std::shared_ptr<R2_Group>> open, running;
};

}  // namespace

std::shared_ptr<R2_Group> R2_Group::BeginGroup(std::string name) {
  Groups& groups = PerRun<Groups>();
  const auto group = std::make_shared<R2_Group>();
  group->name_ = std::move(name);
  if (!groups.open.empty()) groups.open.back()->groups_.push_back(group);
  groups.open.push_back(group);
  return group;
}

void R2_Group::EndGroup(std::string_view name) {
  Groups& groups = PerRun<Groups>();
  if (groups.open.empty())
    return LogWarning("EndGroup failed, no group being openned + \n" + std::string(name));
  const std::shared_ptr<R2_Group> group = groups.open.back();
  if (group->name_ != name) {
    LogWarning("Begin/End Group not matched !\n Expecting to End group with name <" + std::string(name) +
               "> but the last opened group was <" + group->name_ + ">");
  }
  // The innermost group is closed even if the name doesn't match, so a misspelt name doesn't leave
  // it collecting requests.
  groups.open.pop_back();
  groups.running.push_back(group);
}

void R2_Group::Add(const std::shared_ptr<R2_Asset>& asset) {
  Groups& groups = PerRun<Groups>();
  if (!groups.open.empty()) groups.open.back()->assets_.push_back(asset);
}

void R2_Group::StepAll() {
  std::vector<std::shared_ptr<R2_Group>>& running = PerRun<Groups>().running;
  if (running.empty()) return;
  // Steps over a copy, because a callback may end another group, which adds to running. Inner
  // groups end first, so they are stepped before the one around them.
  for (const auto& group : std::vector(running)) group->Step();
  std::erase_if(running, [](const auto& group) { return group->isDone_; });
}

float R2_Group::progress() const {
  float sum = 0;
  for (const auto& asset : assets_) sum += asset->IsDone() ? 1 : asset->progress();
  for (const auto& group : groups_) sum += group->isDone_ ? 1 : group->progress();
  const size_t parts = assets_.size() + groups_.size();
  // One finished request, one at 0.5 and an inner group at 0.3 give 1.8 / 3 = 0.6. A failed part
  // counts as 1.
  return parts ? sum / float(parts) : 1;
}

void R2_Group::Step() {
  Results results;
  bool isComplete =
      std::all_of(groups_.begin(), groups_.end(), [](const auto& group) { return group->isDone_; });
  for (const auto& asset : assets_) {
    if (asset->isComplete()) {
      // Of two requests with the same id, the later one's data stays.
      results[asset->localId.empty() ? asset->assetId : asset->localId] = asset->loadedData();
    } else if (asset->IsDone()) {
      isDone_ = true;
      return onError("OnDependencyStatus() - Failed to load important asset \n" + asset->ToString() +
                     "\n in group \n" + name_);
    } else {
      isComplete = false;
    }
  }
  if (isComplete) {
    isDone_ = true;
    onProgress(1);
    onComplete(results);
  } else if (HasCome(lastProgress_ + GROUP_PROGRESS_DELAY, Time().FrameRealTime())) {
    lastProgress_ = Time().FrameRealTime();
    onProgress(progress());
  }
}
