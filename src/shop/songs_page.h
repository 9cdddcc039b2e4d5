#pragma once

#include "base/bus/message_bus.h"
#include "cards/song_offer.h"
#include "cards/song_tag_script.h"
#include "shop/tab_scroll.h"
#include "ui/visual_state/visual_state.h"

// The songs that are for sale. A song that is sold leaves the list.
class SongControllerInShop : public TabScrollBase {
 public:
  Ref<SceneObject> emptyState;
  std::vector<std::shared_ptr<ConfigSongDataItem>> datasong;

  static std::vector<std::shared_ptr<ConfigSongDataItem>> SongsForSale();
  void InitNewData();
  void GoToSongs();

  void OnEnabled() override;
  void ShowSample();

 private:
  void OnSongsCame(Message&);
  SceneObject* InitItem(int index);
};

// A song of that list, with its preview.
class SongItemShop : public SongOffer {
 public:
  Ref<Orvane::SongTagScript> leftBanner;  // "NEW" or "HOT"
  Ref<VisualState> uiSpritePreview;       // at rest, and while it plays
  Ref<Image> uiSpriteProgress;

  void ResetUI(const Song& song, int displayIndex);
  int Index() const { return index; }
  void PlayPreview();
  void BuySongInShop();
  static std::string getCategoryImgName2(const ConfigSongDataItem& song);

  void OnEnabled() override;

 private:
  void ShowHidePreview();
  void RefreshView();
  void OnPreviewNews(Message& news);

  int index = -1;
};
