// What the ads start with, and what the player is asked before.

#include "ads/ads_helper_v2.h"
#include "ads/consent/cmp_wrapper.h"
#include "ads/house/house_consent.h"
#include "ads/played_ads.h"
#include "config/abtest/abtest_controller.h"
#include "engine/files/preferences.h"
#include "navigation/view_stack/sv_root.h"

namespace {

struct AdRules : PlayedAds {};

// Each row runs the whole check anew with its own plan. Passing and consent are judged apart:
// "refused" and "gone back" let the game go on but give no consent, and only "nobody knows" holds
// the game up.
TEST_F(AdRules, AskForConsentAndGoOn) {
  using enum ConsentStatus;
  const struct {
    const char* name;
    ConsentStatus status;
    int error;
    const char* answer;  // the button, "back", or none
    bool goesOn, isGiven;
  } rows[] = {{"nobody has to be asked", NotRequired, 0, nullptr, true, true},
              {"accepted", Required, 0, "Accept", true, true},
              {"refused", Required, 0, "Refuse", true, false},
              {"gone back", Required, 0, "back", true, false},
              {"has answered before", Obtained, 0, nullptr, true, false},
              {"can't be asked", Required, 2, nullptr, true, false},
              {"the form doesn't come", Required, 1, nullptr, true, false},
              {"nobody knows", Unknown, 0, nullptr, false, false}};
  for (const auto& row : rows) {
    SCOPED_TRACE(row.name);
    // An answer kept from the row before would count as this player's own. Because it is deleted,
    // "has answered before" passes the check and still expects no consent.
    preferences().Delete(StoredConsent::kKey);
    consentPlan().status = row.status;
    consentPlan().error = row.error;
    const Ref<CMPWrapper> check = SceneObject::Make("Consent").Add<CMPWrapper>();
    app.run(0.2);
    // The form is asked for only when the first 0.2 seconds did not settle the matter.
    if (!check->ConsentCheckPassed()) check->TryLoadConsentForm();
    app.run(1);
    // A popup has to be there exactly when the row has an answer, so the two rows with an error
    // must show none.
    EXPECT_EQ(SV_Root::Instance()->HavePopup(), row.answer != nullptr);
    if (row.answer) {
      EXPECT_FALSE(check->ConsentCheckPassed());
      // No button is called "back", so the tap fails for that row and the back key is pressed in
      // its place.
      if (!app.tap(row.answer)) SV_Root::Instance()->OnKeyBack();
      app.run(1);
      // Refusing and going back count as an answer too, just as accepting does.
      EXPECT_EQ(consentService()->Status(), Obtained);
    }
    EXPECT_EQ(check->ConsentCheckPassed(), row.goesOn);
    EXPECT_EQ(CMPWrapper::IsConsentGiven(), row.isGiven);
    // The object goes, and one step passes, before the next row makes its own "Consent".
    Destroy(check->object());
    app.step();
  }
}

TEST(AdStart, FollowsTheExperimentsOfThePlayer) {
  TestApp app;
  // Puts the player in an experiment with a single option, which stands both in the list and as
  // the JSON text.
  const auto join = [](const char* test, const char* option) {
    auto model = std::make_shared<AbTestModel>();
    model->abName = test;
    model->listData = {option};
    model->dataJsonStr = option;
    AbtestController::Instance()->listAllAbtestModel.push_back(std::move(model));
  };
  orv::OrvAdsV2Config& remote = ConfigManager::Instance()->configsFrb->adsConfig;
  remote.bannerQueue = {{.android = {"Banners"}}};
  remote.adNetworks = {{.id = "Other", .serviceKeyAndroid = "own"}, {.id = "IronSource"}};
  // The tested interQueue replaces the remote one, but the empty bannerQueue does not: "Banners"
  // is still expected below.
  join("AB_ADS_CONFIG", R"({"interQueue": [{"android": ["Tested"]}], "bannerQueue": [], "maxCache": 9})");
  // The key arrives without its "#1" and goes to IronSource alone, while "Other" keeps "own".
  join("AB_TEST_IRONSR_ID", R"(["tested-key#1"])");
  AdsHelperV2& helper = *AdsHelperV2::Instance();
  std::vector<bool> told;
  // Added before Init, so that it hears both calls: told must end as exactly two times true.
  helper.OnEnableBannerChanged.Add([&](bool isEnabled) { told.push_back(isEnabled); });
  ConfigManager::Instance()->configsFrb->show_banner = true;
  helper.Init();
  helper.Init();
  const orv::AdsV2Config& config = orv::AdsV2::Api()->GetAdsV2Config();
  EXPECT_THAT(config.interQueue, testing::ElementsAre("Tested"));
  EXPECT_THAT(config.bannerQueue, testing::ElementsAre("Banners"));
  EXPECT_EQ(config.adNetworkConfigs[0].serviceKeyAndroid, "own");
  EXPECT_EQ(config.adNetworkConfigs[1].serviceKeyAndroid, "tested-key");
  EXPECT_THAT(told, testing::ElementsAre(true, true));
  // The experiment is laid over a copy. Were it written into the remote configuration, "Tested"
  // would stand here.
  EXPECT_EQ(remote.interQueue[0].android[0], "IronSource") << "the remote configuration stays as it came";
}

}  // namespace
