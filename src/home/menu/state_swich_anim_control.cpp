/*
 * Keeps the control that woke last, the current tab and the one before it in a single record per
 * run, which the static methods share.
 */
#include "home/menu/state_swich_anim_control.h"

#include "engine/data/describe.h"

DESCRIBE(StateSwichAnimControl) {
  field("activeInScene", &StateSwichAnimControl::activeInScene);
}

namespace {

struct OlderTabs {
  Ref<StateSwichAnimControl> control;
  MergeSceneType curent = MergeSceneType::NONE, before = MergeSceneType::NONE;
};

}  // namespace

Ref<StateSwichAnimControl>& StateSwichAnimControl::Instance() {
  return PerRun<OlderTabs>().control;
}
MergeSceneType StateSwichAnimControl::currentSceneSwitchActive() {
  return PerRun<OlderTabs>().curent;
}
MergeSceneType StateSwichAnimControl::beforeSceneSwichAvtive() {
  return PerRun<OlderTabs>().before;
}
void StateSwichAnimControl::SetCurrentSceneSwitchActive(MergeSceneType tab) {
  OlderTabs& tabs = PerRun<OlderTabs>();
  // Choosing the same tab again must not touch the earlier one. After SONGLIST and then SOCIAL,
  // the earlier tab is SONGLIST, and a second SOCIAL leaves it so.
  if (tab != tabs.curent) tabs.before = std::exchange(tabs.curent, tab);
}
