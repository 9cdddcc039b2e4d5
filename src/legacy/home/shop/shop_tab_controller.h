#pragma once

#include "base/bus/message_bus.h"
#include "engine/ui/controls.h"
#include "legacy/home/objec_scene_type.h"

// The older menu's shop: a page with songs, and one with everything else.
class ShopTabController : public ObjecSceneType {
 public:
  Ref<SceneObject> tabSongsObj, tabItemsObj;
  Ref<Toggle> songsTab;

  void OnSet(const Any& page) override;  // a number, or none for the songs
  void SwitchTab(int page);
  void TabSong() { SwitchTab(0); }
  void TabItems() { SwitchTab(1); }
  void OnFirstFrame() override { OnSet({}); }

 private:
  int currTab = -1;
};

// Players in an experiment see another group.
class HandleShopShowHideController : public Component {
 public:
  Ref<SceneObject> groupCurrent, groupShop;
  void OnFirstFrame() override;
};
