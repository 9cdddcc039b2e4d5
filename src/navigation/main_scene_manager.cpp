/*
 * Opens the first screen once the stack's own scene has loaded, and reaches a developers' panel
 * without including its class. For that, CallPanel searches the panel's components by type name
 * and calls a described method by its name.
 */
#include "navigation/main_scene_manager.h"

#include "engine/data/describe.h"
#include "navigation/scene_manager.h"

using Cantrels::DururIviroduzoSceneManager;

DESCRIBE(DururIviroduzoSceneManager) {
  base<SSSceneManager>();
  field("GMtool", &DururIviroduzoSceneManager::GMtool);
  field("GMApprovalProcess", &DururIviroduzoSceneManager::GMApprovalProcess);
  method("ShowGMApprovalProcess", &DururIviroduzoSceneManager::ShowGMApprovalProcess);
}

namespace {

// Calls a method of the panel's component of that type, if there is one.
Component* CallPanel(const Ref<SceneObject>& panel, std::string_view type, std::string_view method,
                     bool show) {
  if (!panel) return nullptr;
  const Any argument = show;
  for (const auto& component : panel->components()) {
    const TypeInfo* const its = component->Type();
    // Only the end of the name is compared, so "GMTool" would also find "Cantrels::GMTool". A
    // component without type information is passed over, and the first match ends the search.
    if (!its || !its->name().ends_with(type)) continue;
    CallMethod(*component, method, &argument);
    return component.get();
  }
  return nullptr;
}

}  // namespace

void DururIviroduzoSceneManager::OnFirstSceneLoad() {
  SSSceneManager::OnFirstSceneLoad();
  Cantrels::SceneManager::Instance()->OpenScene(Scenes::SplashScreen);
}

Component* DururIviroduzoSceneManager::ShowGM(bool show) {
  // The panel is switched on even if show is false; that value goes only to the tool's own method.
  if (GMtool) GMtool->SetActive(true);
  return CallPanel(GMtool, "GMTool", "ShowGM", show);
}

void DururIviroduzoSceneManager::ShowGMApprovalProcess() {
  if (GMApprovalProcess) GMApprovalProcess->SetActive(true);
  CallPanel(GMtool, "GMApprovalProcess", "Show", true);
}
