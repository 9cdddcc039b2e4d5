/*
 * Offers diamonds for a video in two ways: rows in song lists, which the player taps, and a hint
 * that CheckShowOfferWall lights on some of its calls. Taps go through MyOfferWall, with
 * TypeReward telling the ordinary offer from the one-time one. The one-time row then waits for
 * VideoAdsRewarded, fades out and asks the song list to refresh.
 */
#include "ads/policy/diamond_offers.h"

#include "ads/ad_helper.h"
#include "base/game_const.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/files/preferences.h"
#include "engine/time/tween.h"
#include "navigation/messages/message_data.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "ui/text/fill_text.h"

DESCRIBE(OfferItemSonglist) {
  field("from", &OfferItemSonglist::from);
  field("placement", &OfferItemSonglist::placement);
  field("lblOfferWall", &OfferItemSonglist::lblOfferWall);
  field("lblVideoRw", &OfferItemSonglist::lblVideoRw);
  field("touchZoneVS", &OfferItemSonglist::touchZoneVS);
  field("collectVS", &OfferItemSonglist::collectVS);
  field("txtDiamond", &OfferItemSonglist::txtDiamond);
  method("ShowOfferwallButtonClicked", &OfferItemSonglist::ShowOfferwallButtonClicked);
}
DESCRIBE(OfferItemSonglistOncetime) {
  base<OfferItemSonglist>();
  field("fadeCanvas", &OfferItemSonglistOncetime::fadeCanvas);
}

// ---- The way to them

void MyOfferWall::ShowOfferwallButtonClicked(const std::string& nameEventFrom, const std::string& placement) {
  if (!ConfigManager::Instance()->configsFrb->useOfferWall)
    return AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, nameEventFrom, placement);
  LogInfo("no offer wall is available");
  std::string none = Localization::Get("253");
  // A text that ends in the full-width stop already has its end; a dot after it would be one too
  // many.
  if (!none.ends_with("。")) none += ".";
  Cantrels::SceneManager::Instance()->OpenPopup(
      Scenes::MessageBoxPopup, MessageBoxDataModel(std::move(none), Localization::Get("254"), {}));
}

void MyOfferWall::ShowOfferwallButtonClickedOnceTime(const std::string& nameEventFrom) {
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::RubyOnceTime, nameEventFrom, "diamond_songlist");
}

void MyOfferWall::CheckShowOfferWall() {
  const int before = preferences().GetInt(GameConst::COUNT_BUY_PREMIUMSONGS);
  const int few = ConfigManager::Instance()->configs->rubyLessThanToshowOffser;
  // The count before this call decides: 1, 4 and 7 are due, which makes it the second, fifth and
  // eighth call. Who has enough diamonds is passed over.
  const bool isDue = before % 3 == 1 && PlayerDataService::Instance()->GetRuby() < few;
  // Nobody has asked for it: who has nothing to offer says nothing.
  if (isDue && !ConfigManager::Instance()->configsFrb->useOfferWall &&
      AdHelper::HasRewardedVideo(TypeReward::Ruby))
    isLit.Set(true);
  // Goes up whether or not the offer was lit, so a missed turn comes back only three calls later.
  preferences().SetInt(GameConst::COUNT_BUY_PREMIUMSONGS, before + 1);
  preferences().Save();
}

// ---- Rows of song lists

void OfferItemSonglist::ShowKind() {
  const bool isWall = ConfigManager::Instance()->configsFrb->useOfferWall;
  // Either label may be absent; the two are never switched on together.
  if (lblOfferWall) lblOfferWall->SetActive(isWall);
  if (lblVideoRw) lblVideoRw->SetActive(!isWall);
}

void OfferItemSonglist::ShowOfferwallButtonClicked() {
  ShowKind();
  MyOfferWall::Instance()->ShowOfferwallButtonClicked(from, placement);
}

void OfferItemSonglist::UpdateTouchZone() {
  const auto test = AbtestController::Instance()->GetModelAb(ABName::AB_TOUCH_ZONE_BTN_PLAY);
  // State 0 means no test, so option 0 of the test becomes state 1.
  if (touchZoneVS) touchZoneVS->SetState(test ? test->focusOp + 1 : 0);
}

int OfferItemSonglist::Diamonds() const {
  return DiamondsForVideo(placement);
}

void OfferItemSonglist::RefreshCollectBtn() {
  if (txtDiamond) txtDiamond->SetText(FillCount("889", Diamonds()));
  if (collectVS) collectVS->SetState(0);
}

void OfferItemSonglistOncetime::ShowOfferwallButtonClicked() {
  ShowKind();
  MyOfferWall::Instance()->ShowOfferwallButtonClickedOnceTime(from);
}

int OfferItemSonglistOncetime::Diamonds() const {
  // One amount from the config, whereas the base row goes by its placement.
  return ConfigManager::Instance()->configs->videoAdsRewardRubyLimitTime;
}

void OfferItemSonglistOncetime::OnEnabled() {
  OfferItemSonglist::OnEnabled();
  MessageBus::Hear(MessageBusType::VideoAdsRewarded, this, &OfferItemSonglistOncetime::OnGotRewardAds);
}

void OfferItemSonglistOncetime::OnGotRewardAds(Message& msg) {
  constexpr float kFade = 1;  // seconds
  // Other rewards are announced by the same message, so other kinds and other data are passed
  // over.
  const TypeReward* const kind = msg.data.As<TypeReward>();
  if (!kind || *kind != TypeReward::RubyOnceTime) return;
  LogInfo("Finish Total Limit ruby can claim");
  // Taps are off before the fade begins, so the row cannot be tapped again during that second.
  fadeCanvas->interactable = fadeCanvas->blocksTouches = false;
  TweenNumber(*this, 1, 0, kFade, [this](float alpha) { fadeCanvas->alpha = alpha; }).OnComplete([] {
    // Sent when the fade is over, so the row is out of sight before the list refreshes.
    MessageBus::Announce(Message(MessageBusType::OnRefreshSonglist));
  });
}
