#pragma once

#include "engine/ui/recycling_list.h"
#include "gameplay/scene/played_run.h"
#include "home/feed/ugui_home.h"
#include "home/shell/merge_scene_ui_3.h"
#include "playerdata/player_data_service.h"

// Home as a player uses it: with a finger and the back key.
struct HomeRun : PlayedRun {
  explicit HomeRun(int level = 1, const std::function<void()>& prepare = [] {}) : PlayedRun({}, prepare) {
    PlayerDataService::Instance()->GetPlayerData().levelNew = level;
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    app.run(1);
  }
  static MergeSceneUI_3& Home() {
    return dynamic_cast<MergeSceneUI_3&>(*SSSceneManager::Instance()->GetController("MergeSceneUI_3"));
  }
  static MergeSceneType OpenTab() { return Home().controlContentScene->CurrentSceneType(); }
  static RecyclingList& Songs() { return *Home().object().GetInChildren<UGUI_Home>()->mLoopListView; }
  bool TapSong(int index) {
    Songs().MoveTo(index);
    app.step(2);
    const SceneObject* const card = Songs().ShownItem(index);
    if (!card) return false;
    const Camera& camera = *card->GetInParents<Canvas>()->ShownBy();
    app.tap(camera.ToScreen(card->Find("Controls/Level")->Position()).XY());
    return true;
  }
};
