// The scene "Ads": every kind of ad, to be tried without the screens that will ask for them.

#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "catalogue/songs/song_manager.h"
#include "config/remote/fire_base_config_manager.h"
#include "config/text/localization.h"
#include "playerdata/balances.h"
#include "services/ad_mediation.h"

class AdsTrial : public Component {
 public:
  Ref<Label> diamonds;

  void OnCreated() override;
  void OnFirstFrame() override;
  void ShowInterstitial() { orv::AdsV2::Api()->Inter_Show({}); }
  void ShowRewarded() { AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::SongPlayCheckPoint, "", ""); }
  void WatchForDiamonds() {
    AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::Ruby, "", "diamond_shop");
  }
  void ToggleBanner();

 private:
  // What the last press asked for, not whether a banner has really loaded.
  bool isBannerShown_ = false;
};

DESCRIBE(AdsTrial) {
  field("diamonds", &AdsTrial::diamonds).Required();
  method("ShowInterstitial", &AdsTrial::ShowInterstitial);
  method("ShowRewarded", &AdsTrial::ShowRewarded);
  method("WatchForDiamonds", &AdsTrial::WatchForDiamonds);
  method("ToggleBanner", &AdsTrial::ToggleBanner);
}

// What the start of the game would have done.
void AdsTrial::OnCreated() {
  // These run on creation, so that texts, songs and default settings are there before the first
  // frame starts the ads.
  MessageBus::Instance()->Initialize();
  FireBaseConfigManager::Instance()->InitDefaultData();
  Localization::Load(LoadResource<TextAsset>("localization")->text);
  Orvane::SongManager::SongManager::LoadMainSongList();
}

void AdsTrial::OnFirstFrame() {
  AdHelper::Instance();  // starts them
  // Keeps the label in step with the balance, so a reward paid in diamonds is seen on the page.
  PlayerBalances().diamonds.Watch(this, [this](int count) { diamonds->SetText(std::to_string(count)); });
  // Loading alone doesn't show a banner: it is displayed from here once it has loaded.
  adMediation()->Banner().loaded.Add(this, [] { adMediation()->Banner().Display(); });
}

// Switching on only asks for a banner, which appears later through the listener set in
// OnFirstFrame. Switching off hides it directly.
void AdsTrial::ToggleBanner() {
  isBannerShown_ = !isBannerShown_;
  isBannerShown_ ? adMediation()->Banner().Load() : adMediation()->Banner().Hide();
}
