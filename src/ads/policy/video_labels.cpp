/*
 * Sets the captions and icons of buttons that play a video. The caption with the daily count is
 * rebuilt on enabling and on two bus messages, while the sign looks at HasAds() only when it is
 * enabled. The choice between the old and the new icon is made once, on creation, from the remote
 * config.
 */
#include "ads/policy/video_labels.h"

#include "ads/ads_helper_v2.h"
#include "ads/policy/daily_videos.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "config/text/localization.h"
#include "engine/draw/sprite_renderer.h"
#include "ui/text/text_orv.h"

DESCRIBE(LableLimitVideo) {
  field("lblLimitVideo", &LableLimitVideo::lblLimitVideo);
  field("localizeID", &LableLimitVideo::localizeID);
}
DESCRIBE(LableLimitVideo_UI) {
  base<LableLimitVideo>();
}
DESCRIBE(VideoSign) {
  field("caption", &VideoSign::caption);
}
DESCRIBE(switchAdIcon) {
  field("_lbTexts", &switchAdIcon::_lbTexts);
  field("_lbTextsTMP", &switchAdIcon::_lbTextsTMP);
  field("oldAd", &switchAdIcon::oldAd);
  field("newAd", &switchAdIcon::newAd);
  field("isEnabled", &switchAdIcon::isEnabled);
}

// ---- How many are left

void LableLimitVideo::OnEnabled() {
  MessageBus::Hear(MessageBusType::RewardRubyCount, this, &LableLimitVideo::OnRewardRubyCount);
  MessageBus::Hear(MessageBusType::LanguageChanged, this, &LableLimitVideo::OnRewardRubyCount);
  RefeshUI();
}

void LableLimitVideo::RefeshUI() {
  if (!lblLimitVideo) return;
  std::string text = Localization::Get(localizeID, IsLoud(), IsLoud());
  const int limit = DailyVideos::Limit();
  // A limit of zero or less leaves the caption without a count.
  if (limit > 0) text += " (" + std::to_string(DailyVideos::Left()) + "/" + std::to_string(limit) + ")";
  lblLimitVideo->SetText(text);
}

// ---- Its sign

void VideoSign::OnEnabled() {
  const bool isSeen = AdsHelperV2::HasAds();
  if (Graphic* const icon = object().Get<Graphic>()) icon->SetEnabled(isSeen);
  if (Renderer* const icon = object().Get<Renderer>()) icon->SetEnabled(isSeen);
  if (!caption) return;
  float& x = RectOf(*caption).position.x;
  // Kept once, before x is first changed: while the sign is hidden x is 0, and reading it again
  // then would lose the place beside the sign.
  if (!captionBeside_) captionBeside_ = x;
  x = isSeen ? *captionBeside_ : 0;
}

void switchAdIcon::OnCreated() {
  // Unless isEnabled is set both icons stay as they are; if it is, both must be assigned.
  if (!isEnabled) return;
  const bool isNew = ConfigManager::Instance()->configsFrb->IconPlayAdsWithoutAdsLabel;
  oldAd->SetActive(!isNew);
  newAd->SetActive(isNew);
}

void switchAdIcon::ChangeButtonText(const std::string& text) {
  for (const Ref<Label>& label : _lbTexts) label->SetText(text);
  for (const Ref<TextOrv>& label : _lbTextsTMP) label->SetText(text);
}
