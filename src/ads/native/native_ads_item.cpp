/*
 * Fills one row of a song list with a promoted game. OnInit picks the view: house when the shared
 * config has a current game with a name, else crossObj with the other promotions. A tap opens the
 * game's page, draws another game and fills the row again. The chosen game lives in the config,
 * not in the row, so rows share it.
 */
#include "ads/native/native_ads_item.h"

#include "actions/actions.h"
#include "ads/ads_helper_v2.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/text/localization.h"
#include "engine/data/describe.h"
#include "engine/files/settings.h"

DESCRIBE(NativeAdsItem) {
  field("house", &NativeAdsItem::house).Required();
  field("iconImage", &NativeAdsItem::iconImage).Required();
  field("txtTitle", &NativeAdsItem::txtTitle).Required();
  field("txtSubTitle", &NativeAdsItem::txtSubTitle).Required();
  field("txtSocialContext", &NativeAdsItem::txtSocialContext).Required();
  field("txtCall2Action", &NativeAdsItem::txtCall2Action).Required();
  field("crossObj", &NativeAdsItem::crossObj).Required();
  method("OnInhouseNativeAdClicked", &NativeAdsItem::OnInhouseNativeAdClicked);
  method("ShowSample", &NativeAdsItem::ShowSample);
  method("ShowSampleEmpty", &NativeAdsItem::ShowSampleEmpty);
  method("ShowSampleLong", &NativeAdsItem::ShowSampleLong);
}

namespace {

NativeAdConfig& HouseGames() {
  NativeAdConfig& games = ConfigManager::Instance()->configs->crosspromotion;
  // Draws a game if none is chosen yet. The name can still be empty afterwards, so callers check
  // it again.
  if (games.currentcross.crossname.empty()) games.ResetAndRandomNewCross();
  return games;
}

bool HasOtherGames() {
  return !HouseGames().currentcross.crossname.empty() || !crossPM().GetAllData().empty();
}

}  // namespace

bool NativeAdsItem::HasAny() {
  return AdsHelperV2::CanShowNativeAds() && HasOtherGames();
}

void NativeAdsItem::OnInit() {
  const bool isHouse = !HouseGames().currentcross.crossname.empty();
  house->SetActive(isHouse);
  crossObj->object().SetActive(!isHouse);
  if (isHouse) ShowHouseEntry();
  else crossObj->RanAllCross();
}

void NativeAdsItem::ShowHouseEntry() {
  const CrossPromotionModel& game = HouseGames().currentcross;
  // Kept for the tap, because currentcross is shared and may be another game by then.
  link_ = game.googleplayURL;
  iconImage->UpdateImageURL(game.iconURL);
  txtTitle->SetText(game.title);
  txtSubTitle->SetText(Localization::Get(game.subtitle));
  txtSocialContext->SetText(Localization::Get(game.socialcontext));
  txtCall2Action->SetText(Localization::Get(game.textbtn));
}

void NativeAdsItem::OnInhouseNativeAdClicked() {
  if (wait_.IsSecondTap()) return;
  // Opened before the draw, since OnInit puts the next game's address into link_. A game without
  // an address leads to the page in the settings.
  Orvane::ActionSystem::OpenPage(link_.empty() ? Setting("appStoreUrl") : link_);
  HouseGames().ResetAndRandomNewCross();
  if (HasOtherGames()) OnInit();  // after the last one that one stays
}

void NativeAdsItem::ShowSample() {
  // Written into the shared config itself, so the sample stays chosen until the next draw.
  HouseGames().currentcross = {.crossname = "winter",
                               .title = "Winter",
                               .textbtn = "Play",
                               .subtitle = "The coldest of the four seasons",
                               .socialcontext = "From the same piano",
                               .iconURL = "jar:covers/winter.png"};
  OnInit();
}
void NativeAdsItem::ShowSampleEmpty() {
  ConfigManager::Instance()->configs->crosspromotion = {};
  PromoteForSample();
  OnInit();
}
void NativeAdsItem::ShowSampleLong() {
  // Comes first, as it fills the same texts that are made long below.
  ShowSample();
  txtTitle->SetText("The collected nocturnes, waltzes and mazurkas of a long winter");
  txtSubTitle->SetText(
      "Fifty-two pieces for one, two, three and four hands, a new one for each week of the year");
  txtSocialContext->SetText("Played by everybody who has ever owned a candle and a piano");
  txtCall2Action->SetText("Have a look at it");
}
