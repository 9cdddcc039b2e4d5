/*
 * Shows a web picture, or a drawn title in its absence, and runs a list of actions when clicked.
 * OnCreated puts the jump to a home tab into that list as the default, replacing what was there,
 * so an owner has to set its own action after that.
 */
#include "discovery/packs/song_banner.h"

#include "analytics/scene_popup_tracking.h"
#include "base/bus/message_bus.h"
#include "engine/data/describe.h"

using Orvane::SongBanner;

DESCRIBE(Orvane::SongBanner) {
  field("_image", &SongBanner::_image).Required();
  field("title", &SongBanner::title).Required();
  field("_botNavigation", &SongBanner::_botNavigation);
  method("OnBannerClicked", &SongBanner::OnBannerClicked);
}

void SongBanner::OnCreated() {
  _image->loaded.Add(this, [this](bool) { ShowTitle(); });
  _songBannerClick = {[this] {
    ScenePopupTracking::StoreCurrentScene(std::string(EnumName(_botNavigation)));
    MessageBus::Announce(Message(MessageBusType::SetSceneType, _botNavigation));
  }};
}

void SongBanner::SetUrl(std::string_view url) {
  title->SetActive(url.empty());
  _image->object().SetActive(!url.empty());
  // The title stays hidden while the picture loads and returns only if no sprite has come.
  if (!url.empty()) _image->UpdateImageURL(url, [this] { ShowTitle(); });
}

void SongBanner::ShowTitle() {
  title->SetActive(!_image->sprite);
}

void SongBanner::SetBannerClickAction(std::function<void()> action, SongBannerSetUpType type) {
  if (type == SongBannerSetUpType::OVERRIDE) _songBannerClick.clear();
  _songBannerClick.push_back(std::move(action));
}

void SongBanner::OnBannerClicked() {
  // Actions run in the order they were added, and none of them may change the list meanwhile.
  for (const std::function<void()>& action : _songBannerClick) action();
  if (!_clickEventParam.empty())
    Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue("banner_click", _clickEventParam);
}
