#pragma once

#include "engine/ui/recycling_list.h"
#include "navigation/view_stack/sv_view.h"

class ConfigSongDataItem;

// Songs of which a new player may play one as the second, for nothing.
class RewardTutorialSong : public SVView {
 public:
  void OnSet(const Any& data) override;
  void OnAfterShow() override;
  void OnDisabled() override;

  void ShowSample();

  Ref<RecyclingList> mLoopListView;
  Ref<SceneObject> none;

 private:
  Routine Begin();
  void ShowSongs();
  SceneObject* OnGetItemByIndex(int index);

  std::vector<std::shared_ptr<ConfigSongDataItem>> songData;
  bool afterShown = false;
};
