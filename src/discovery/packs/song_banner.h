#pragma once

#include "analytics/analytics_helper.h"
#include "catalogue/assets/load_web_image.h"
#include "config/holder/home_tab.h"

namespace Orvane {

enum class SongBannerSetUpType : int32_t { OVERRIDE = 0, ADDTIONAL = 1 };

// A picture in a song list that leads somewhere: to a tab of home, unless its owner says otherwise.
class SongBanner : public Component {
 public:
  Ref<LoadWebImage> _image;
  Ref<SceneObject> title;  // of the drawing that is seen without a picture
  MergeSceneType _botNavigation = MergeSceneType::DISCOVERY;

  void SetUrl(std::string_view url);
  void SetBannerClickAction(std::function<void()> action, SongBannerSetUpType type);
  void SetClickEventPram(Utils::Params params) { _clickEventParam = std::move(params); }
  void OnBannerClicked();

  void OnCreated() override;

 private:
  void ShowTitle();  // unless there is a picture

  std::vector<std::function<void()>> _songBannerClick;
  Utils::Params _clickEventParam;  // of "banner_click"; without any it isn't sent
};

}  // namespace Orvane
