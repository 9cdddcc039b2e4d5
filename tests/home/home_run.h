/*
 * Builds on PlayedRun to bring a test straight into MergeSceneUI_3 on its HOME tab, with the
 * profile's level set before that scene opens. The static helpers ask SSSceneManager for the
 * controller anew at each call, so they need that scene to be loaded. TapSong scrolls the feed's
 * list to the song's row and then taps the point of the screen where the card is drawn.
 */
#pragma once

#include "cards/song_card_ugui.h"
#include "engine/ui/recycling_list.h"
#include "gameplay/scene/played_run.h"
#include "home/feed/ugui_home.h"
#include "home/shell/merge_scene_ui_3.h"
#include "playerdata/player_data_service.h"

using Orvane::Cantrels::SongCardUGUI;

// Home as a player uses it: with a finger and the back key.
struct HomeRun : PlayedRun {
  explicit HomeRun(
      int level = 1, const std::function<void()>& prepare = [] {})
      : PlayedRun({}, prepare) {
    Profile().levelNew = level;
    Cantrels::SceneManager::Instance()->OpenScene(Scenes::MergeSceneUI_3, MergeSceneType::HOME);
    app.run(1);
  }
  static MergeSceneUI_3& Home() {
    return dynamic_cast<MergeSceneUI_3&>(*SSSceneManager::Instance()->GetController("MergeSceneUI_3"));
  }
  static MergeSceneType OpenTab() { return Home().controlContentScene->CurrentSceneType(); }
  // Presses that song's PLAY, wherever its card stands.
  bool TapSong(int number) {
    const UGUI_Home& feed = *Home().object().GetInChildren<UGUI_Home>();
    const auto row = std::ranges::find(feed.rows(), Song(size_t(number)));
    feed.mLoopListView->MoveTo(int(row - feed.rows().begin()));
    app.step(2);
    const SceneObject* const view = feed.mLoopListView->ShownItem(int(row - feed.rows().begin()));
    // A row that the list doesn't show even after the scroll gives false, and nothing is tapped.
    if (!view) return false;
    const SceneObject& card = view->GetInChildren<SongCardUGUI>()->object();
    app.tap(card.GetInParents<Canvas>()->ShownBy()->ToScreen(card.Find("Controls/Level")->Position()).XY());
    return true;
  }
};
