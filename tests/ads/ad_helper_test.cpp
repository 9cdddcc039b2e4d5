#include "ads/ad_helper.h"

#include <gmock/gmock.h>

#include "ads/ads_v2.h"
#include "engine/app/test_app.h"
#include "engine/ui/controls.h"

using orv::AdsEventType;
using testing::ElementsAre;
using enum AdsEventType;

namespace {

class Ads : public testing::Test {
 protected:
  struct Listener : Component {
    std::vector<int> messages;
    void Hear(Message& message) { messages.push_back(int(message.messageType)); }
  };
  Ads() {
    MessageBus::Instance()->Initialize();
    Listener& listener = SceneObject::Make("Listener").Add<Listener>();
    listener_ = listener;
    for (const int type : {2012, 2024, 2025, 2026, 2027, 2159})
      MessageBus::Subscribe(MessageBusType(type), &listener, &Listener::Hear);
    orv::AdsV2::eventHook().Add([this](const orv::AdsEvent& event) { events_.push_back(event.type); });
  }
  std::vector<AdsEventType> Events() { return std::exchange(events_, {}); }
  std::vector<int> Messages() { return std::exchange(listener_->messages, {}); }

  TestApp app_;
  std::vector<AdsEventType> events_;
  Ref<Listener> listener_;
};

TEST_F(Ads, EveryRequestIsAnswered) {
  struct Case {
    AdAnswer answer;
    std::vector<AdsEventType> interstitial, rewarded;
    std::vector<int> messages;
  };
  const Case cases[] = {{AdAnswer::Grant,
                         {INTER_SHOW_SUCCESS, INTER_CLOSE},
                         {REWARD_ADS_SHOW_SUCCESS, REWARD_ADS_REWARD_RECEIVED, REWARD_ADS_CLOSE},
                         {2012, 2024, 2027}},
                        {AdAnswer::Refuse, {INTER_SHOW_NOTREADY}, {REWARD_ADS_SHOW_NOTREADY}, {2026}},
                        {AdAnswer::Fail, {INTER_SHOW_FAILED}, {REWARD_ADS_SHOW_FAILED}, {2026}},
                        {AdAnswer::TimeOut, {INTER_SHOW_FAILED}, {}, {2025}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(int(c.answer));
    adNetwork().interstitial = c.answer;
    adNetwork().rewarded = c.answer;
    int closed = 0;
    AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "gameplay", [&] { ++closed; });
    EXPECT_EQ(closed, 0);  // later, always
    app_.run(6.9);
    EXPECT_EQ(closed, c.answer != AdAnswer::TimeOut);
    app_.run(0.2);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Events(), c.interstitial);

    AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ContinueGame, "", "reborn");
    AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ContinueGame, "", "pressed twice");
    app_.run(7.1);
    EXPECT_EQ(Events(), c.rewarded);
    EXPECT_EQ(Messages(), c.messages);
  }
}

TEST_F(Ads, ACardIsWatchedForThreeSeconds) {
  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ExtraRevivePackage, "", "death_screen");
  app_.run(2.9);
  EXPECT_THAT(Messages(), ElementsAre());
  app_.run(0.3);
  EXPECT_THAT(Messages(), ElementsAre(2159, 2024, 2027));

  AdHelper::Instance()->ShowRewardedVideoAds(TypeReward::ContinueGame, "", "reborn");
  app_.run(1);
  FindOfType<Button>()->Click();
  app_.run(4);
  EXPECT_THAT(Messages(), ElementsAre(2027));
  EXPECT_THAT(Events(), ElementsAre(REWARD_ADS_SHOW_SUCCESS, REWARD_ADS_REWARD_RECEIVED, REWARD_ADS_CLOSE,
                                    REWARD_ADS_SHOW_SUCCESS, REWARD_ADS_CLOSE));
}

}  // namespace
