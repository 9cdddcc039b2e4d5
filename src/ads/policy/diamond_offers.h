#pragma once

#include "base/bus/message_bus.h"
#include "base/bus/watched.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "ui/lists/item_in_song_list.h"
#include "ui/visual_state/visual_state.h"

// Helps a player who runs short of diamonds to more.
class MyOfferWall : public MonoSingleton<MyOfferWall> {
 public:
  void ShowOfferwallButtonClicked(const std::string& nameEventFrom,
                                  const std::string& placement = "diamond_songlist");
  void ShowOfferwallButtonClickedOnceTime(const std::string& nameEventFrom);
  // After each song that was bought with diamonds. Every third time, if few are left, the shop's free ones
  // light up.
  void CheckShowOfferWall();
  Watched<bool> isLit;  // until a video for diamonds is asked for
};

// A row of song lists: diamonds for a video.
class OfferItemSonglist : public ItemInSongList {
 public:
  explicit OfferItemSonglist(ItemSongType kind = ItemSongType::TAPJOY) {
    type = kind;
    _size = 144;
  }
  std::string from = "Songlist", placement = "diamond_songlist";  // where it stands
  Ref<SceneObject> lblOfferWall, lblVideoRw;                      // one of them is shown
  Ref<VisualState> touchZoneVS, collectVS;
  Ref<Label> txtDiamond;

  virtual void ShowOfferwallButtonClicked();
  void UpdateTouchZone();
  void RefreshCollectBtn();

  void OnFirstFrame() override { UpdateTouchZone(); }
  void OnEnabled() override { RefreshCollectBtn(); }

 protected:
  void ShowKind();
  virtual int Diamonds() const;
};

// The same for many diamonds, once.
class OfferItemSonglistOncetime : public OfferItemSonglist {
 public:
  OfferItemSonglistOncetime() : OfferItemSonglist(ItemSongType::TAPJOYLIMITED) {}
  Ref<CanvasGroup> fadeCanvas;

  void ShowOfferwallButtonClicked() override;
  void OnGotRewardAds(Message& msg);
  void OnEnabled() override;

 protected:
  int Diamonds() const override;
};
