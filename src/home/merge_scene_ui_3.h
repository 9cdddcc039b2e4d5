#pragma once

#include "actions/home_shell.h"
#include "catalogue/assets/load_web_image.h"
#include "engine/ui/recycling_list.h"
#include "navigation/screen_stack/ss_controller.h"

class ConfigSongDataItem;

// One song of the list, with what the player has reached in it.
class PlainSongCard : public Component {
 public:
  Ref<Label> title, artist;
  Ref<LoadWebImage> cover;
  std::vector<Ref<Image>> stars;          // as they look when reached
  Ref<Sprite> starPicture, crownPicture;  // a crown takes a star's place

  void Show(const std::shared_ptr<ConfigSongDataItem>& song);
  void Play();

 private:
  std::shared_ptr<ConfigSongDataItem> song_;
};

// Home: every song of the game, one tap away.
class MergeSceneUI_3 : public SSController, public HomeShell {
 public:
  Ref<RecyclingList> songs;

  void OnEnableFS() override;
  void OnShow() override;
  void OnKeyBack() override;
  void Navigate(const NavigateData& data) override;

 private:
  void ShowSongs();
};
