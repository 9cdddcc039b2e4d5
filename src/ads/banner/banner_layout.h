#pragma once

#include <set>

#include "ads/mediation/ads_event.h"
#include "base/bus/message_bus.h"
#include "navigation/project_constants.h"

class HouseCard;

// Decides on which screens a banner stands, and how high its strip is. A screen without a BannerLayout has no
// room for one.
class TopBanner : public MonoSingleton<TopBanner> {
 public:
  // At the upper edge, for players who take part in that experiment.
  static bool CheckTopBannerShown();
  static float BannerHeight();  // in layout units
  static float PixelHeight();
  static bool IsReviveTileShowing();

  Event<> OnRefreshUI;  // the strip has come, gone or changed its height
  bool IsShowing() const { return isShowingBanner_; }
  void RefreshBannerZQ(const std::string& view = {});  // a view that has just come
  void ForceTurnOffBanner();
  void SetCovered(bool isCovered);  // something over the screen wants no strip

  void OnCreated() override;
  void OnFrame() override;

 private:
  friend class BannerLayout;
  bool CanShowOnField() const;
  bool MayShow(const std::string& view) const;
  void Show();
  void HandleEvent(const orv::AdsEvent& event);
  void OnStartNormal();
  void OnRefresh(Message&) { RefreshBannerZQ(); }
  void OnSplash(Message& message);

  std::set<const Component*> rooms_;  // layouts of the present screens
  std::string location_;              // at which the placeholder was last shown
  Ref<HouseCard> placeholder_;        // until the first banner has come
  bool isShowingBanner_ = false, isCovered_ = false;
  bool isTileStart_ = false;   // a song has begun in this visit of the field
  bool isSplash_ = false;      // the game is still loading, and knows its banners
  bool bannerShowed_ = false;  // an ad has been there
  Scenes scene_ = Scenes::IntroScene;
  Vec2 screen_;
};

// Moves the upper edge of its own rectangle down for the strip.
class BannerLayout : public Component {
 public:
  bool isOfMenu = false;                          // lies over other screens, which make the room
  std::vector<Ref<SceneObject>> deactiveObjects;  // have no place beside the strip

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Follow(bool hasBanners);
  void Refresh();

  bool isFollowing_ = false;
};
