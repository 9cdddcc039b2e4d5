/*
 * Fills in what OlderHome leaves open: where overlays come from, how things slide and where tabs
 * stand.
 */
#pragma once

#include "legacy/home/older_home.h"
#include "legacy/home/songs/song_list_view_fillter.h"

// An older home still: songs, friends and the shop. Everything in it slides piece by piece.
class MergeSceneUI : public OlderHome {
 public:
  // Gets the back key first while the song list is the present tab.
  Ref<SongListViewFillter> slview;

  void OnFirstFrame() override;
  void OnSet(const Any& data) override;
  void OpenTab(MergeSceneType type, const Any& data = {}) override;

  void ShowSampleFriends() { HandCodeForceDisplay(MergeSceneType::SOCIAL); }
  void ShowSampleShop() { OpenTab(MergeSceneType::SHOP); }

 protected:
  const char* PathOf(MergeSceneType overlay) const override;
  SceneObject& Make(const Template& content, MergeSceneType type) override;
  void SlideTab(bool up) override;
  void Slide(SceneObject& overlay, bool up) override;
  bool IsSliding() const override;
  void PlaceTabs() override;
  void LeaveTab() override;

 private:
  // Changes tab without a slide, and drops an overlay that is open.
  void HandCodeForceDisplay(MergeSceneType tab);
  Routine HideOthers();
};
