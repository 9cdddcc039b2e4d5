/*
 * Fills the popups that offer a reward for watching an advert, and runs the clock of double
 * experience. Each popup takes its amounts from the remote configuration when it is set, and
 * closes itself before it asks for the video. The clock asks for the running period once a second
 * and hides when there is none.
 */
#include "rewards/ad_offers.h"

#include "ads/ad_helper.h"
#include "analytics/analytics_helper.h"
#include "config/config_manager.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "playerdata/double_experience.h"
#include "ui/text/fill_text.h"

DESCRIBE(DoubleExpPopUp) {
  base<SVView>();
  field("lbTitle", &DoubleExpPopUp::lbTitle).Required();
  field("lbContent", &DoubleExpPopUp::lbContent).Required();
  field("lbTime1", &DoubleExpPopUp::lbTime1).Required();
  field("lbCoin", &DoubleExpPopUp::lbCoin).Required();
  field("lbRuby", &DoubleExpPopUp::lbRuby).Required();
  field("ctOff", &DoubleExpPopUp::ctOff);
  method("WatchAds", &DoubleExpPopUp::WatchAds);
  method("ShowSample", &DoubleExpPopUp::ShowSample);
  method("ShowSampleLong", &DoubleExpPopUp::ShowSampleLong);
}
DESCRIBE(SpecialGiftPopUp) {
  base<SVView>();
  field("diamondText", &SpecialGiftPopUp::diamondText).Required();
  method("GetitTap", &SpecialGiftPopUp::GetitTap);
  method("ShowSample", &SpecialGiftPopUp::ShowSample);
}
DESCRIBE(CountDownDoubleExp) {
  field("time", &CountDownDoubleExp::time).Required();
  field("shown", &CountDownDoubleExp::shown).Required();
  method("ShowSample", &CountDownDoubleExp::ShowSample);
}

using Orvane::Utils::AnalyticsHelper;

namespace {

const GameConfigFirebase& OfferConfig() {
  return *ConfigManager::Instance()->configsFrb;
}

}  // namespace

// ---- Twice the experience

void DoubleExpPopUp::OnSet(const Any& data) {
  // Only data holding true makes this the daily offer. Empty data means the first offer, and only
  // that showing is logged here.
  isDailyReward = data.Or(false);
  if (data.IsEmpty()) AnalyticsHelper::Instance().LogNormalAnalytic("1st_VideoAdspopup_ShowPopUp");
  Draw();
}

void DoubleExpPopUp::Draw() {
  for (const Ref<SceneObject>& part : ctOff) part->SetActive(isDailyReward);
  // A copy, so that resizing leaves the configuration untouched. Missing values become 0: a list
  // of 5 and 100 shows "+5" rubies, "+100" coins and, for the daily offer, "0m".
  std::vector<int> offer = OfferConfig().DailyAdOfferReward;
  offer.resize(3);
  lbRuby->SetText("+" + std::to_string(offer[0]));
  lbCoin->SetText("+" + std::to_string(offer[1]));
  // The daily offer counts in minutes and takes the third value; the other counts in hours and has
  // its own setting.
  lbTime1->SetText(isDailyReward ? std::to_string(offer[2]) + "m"
                                 : std::to_string(OfferConfig().timeForDoubleEXPMar1) + "h");
  lbTitle->SetText(Localization::Get(isDailyReward ? "536" : "527"));
  lbContent->SetText(Localization::Get("537"));
}

void DoubleExpPopUp::WatchAds() {
  // The popup closes first, yet isDailyReward is read afterwards, so closing must leave it
  // unchanged.
  OnClose();
  AnalyticsHelper::Instance().LogNormalAnalytic(isDailyReward ? "DailyAdsPopUp_Click"
                                                              : "1st_VideoAdspopup_click");
  AdHelper::Instance()->ShowRewardedVideoAds(isDailyReward ? TypeReward::DailyReward : TypeReward::DoubleExp,
                                             "DoubleExpPopUp",
                                             isDailyReward ? "Daily Ads pop up" : "First reward ads pop up");
}

// ---- Diamonds

void SpecialGiftPopUp::OnSet(const Any&) {
  diamondText->SetText("+" + std::to_string(OfferConfig().videoAdsSpecialGiftRuby));
}

void SpecialGiftPopUp::GetitTap() {
  OnClose();
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::SpecialGiftRuby, "Popup gift", "diamond_giftpopup");
}

// ---- The time that is left

Routine CountDownDoubleExp::Count() {
  // The period is read anew on each pass, so a changed end shows within a second. Nothing is
  // counted down here.
  while (const auto period = DoubleExperience::Running()) {
    Show(period->secondsLeft);
    co_await RealSeconds(1);
  }
  shown->SetActive(false);
}

void CountDownDoubleExp::Show(double seconds) {
  char clock[32];
  const auto whole = int(seconds);
  // Fractions of a second are cut off. 6725 seconds give 1 hour, 52 minutes and 5 seconds, shown
  // as "1:52:05".
  std::snprintf(clock, sizeof clock, "%d:%d:%02d", whole / 3600, whole / 60 % 60, whole % 60);
  shown->SetActive(true);
  time->SetText(clock);
}

void CountDownDoubleExp::ShowSample() {
  // A running Count would overwrite the sample or hide it within a second.
  StopAllRoutines();
  Show(6725);
}
