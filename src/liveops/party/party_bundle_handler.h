#pragma once

#include <vector>

#include "engine/object/component.h"
#include "liveops/party/party_features.h"

namespace LiveOp::PartySystem {

// Replaces objects of the loaded scenes by templates, for the parties that are on. It is for the eye alone:
// what was replaced is gone for whoever referred to it, and comes back with its scene.
class PartyBundleHandler {
 public:
  void Register(const BundlePtr& bundle);
  void Unregister(const BundlePtr& bundle);
  const std::vector<BundlePtr>& PartyBundles() const { return partyBundles_; }

  // Looks once for what is to be replaced. Until it has begun, further calls are the same one.
  void FindAndReplaceOnce(engine::Component& host);
  // Looks again and again, until the host goes; throws while it does so already.
  void DoTask(engine::Component& host);

 private:
  engine::Routine ReplaceOnce(engine::Component& host);
  engine::Routine ReplaceForGood(engine::Component& host);
  void Replace(const BundlePtr& bundle, engine::Component& host);

  std::vector<BundlePtr> partyBundles_;
  std::vector<engine::Ref<engine::SceneObject>>
      settled_;  // whose templates are on their way, and what came of others
  engine::RoutineHandle task_;
  bool isAsked_ = false;
};

}  // namespace LiveOp::PartySystem
