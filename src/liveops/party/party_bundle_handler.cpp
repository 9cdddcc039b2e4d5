/*
 * Swaps scene objects for templates from the registered bundles, one bundle a frame.
 * FindAndReplaceOnce makes a single pass and DoTask repeats passes for as long as its routine
 * runs; both go through ReplaceOnce to Replace. The list settled_ is shared by all passes and
 * keeps them from loading twice for one object.
 */
#include "liveops/party/party_bundle_handler.h"

#include <algorithm>

#include "catalogue/assets/resources2.h"
#include "game.h"

using namespace LiveOp::PartySystem;

void PartyBundleHandler::Register(const BundlePtr& bundle) {
  if (bundle && std::ranges::find(partyBundles_, bundle) == partyBundles_.end())
    partyBundles_.push_back(bundle);
}
void PartyBundleHandler::Unregister(const BundlePtr& bundle) {
  std::erase(partyBundles_, bundle);
}

void PartyBundleHandler::FindAndReplaceOnce(Component& host) {
  // The empty list is tested first, so that a call without bundles doesn't set the flag and block
  // later ones.
  if (partyBundles_.empty() || std::exchange(isAsked_, true)) return;
  host.StartRoutine(ReplaceOnce(host));
}

void PartyBundleHandler::DoTask(Component& host) {
  if (task_.IsRunning()) throw std::logic_error("Only one bundle task can run at a time");
  task_ = host.StartRoutine(ReplaceForGood(host));
}
Routine PartyBundleHandler::ReplaceForGood(Component& host) {
  // Each pass waits for a frame's end first, so this loop yields even with no bundles.
  for (;;) co_await ReplaceOnce(host);
}

// One a frame. A pass ends where the list changes; the next one has the new list.
Routine PartyBundleHandler::ReplaceOnce(Component& host) {
  co_await EndOfFrame();
  isAsked_ = false;
  // A copy, since the list may change during the waits below.
  const std::vector<BundlePtr> bundles = partyBundles_;
  for (const BundlePtr& bundle : bundles) {
    if (bundles != partyBundles_) co_return;
    Replace(bundle, host);
    co_await EndOfFrame();
  }
}

void PartyBundleHandler::Replace(const BundlePtr& bundle, Component& host) {
  if (bundle->bundleName.empty() || bundle->targetToReplace.empty()) return;
  const Ref<SceneObject> target = FindObject(bundle->targetToReplace);
  std::erase_if(settled_, [](const Ref<SceneObject>& one) { return !one; });
  if (!target || !target->IsActiveInHierarchy() || std::ranges::find(settled_, target) != settled_.end())
    return;
  // Noted before the load starts, as a later pass may come by while it runs. An error takes the
  // target off again, so it can be retried.
  settled_.push_back(target);
  Resources2::Load_AssetBundle<Template>(bundle->bundleName)
      .Set_OnError(&host, [this, target](const std::string&) { std::erase(settled_, target); })
      .Set_OnComplete(&host, [this, target](const Ref<Template>& loaded) {
        // The target may have gone while its template loaded.
        if (!target || !loaded) return;
        SceneObject& made = Instantiate(*loaded, target->parent());
        made.SetSiblingIndex(target->SiblingIndex());
        made.SetLocalPosition(target->LocalPosition());
        made.SetLocalRotation(target->LocalRotation());
        made.SetLocalScale(target->LocalScale());
        made.SetActive(true);
        // The new object may be found under the same name, and must not be replaced in its turn.
        settled_.push_back(made);
        Destroy(*target);
      });
}
