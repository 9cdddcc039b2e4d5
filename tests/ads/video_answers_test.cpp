// Who asks for a video hears how it went, and nobody else does.

#include "ads/played_ads.h"
#include "ads/policy/daily_videos.h"
#include "base/preference_keys.h"
#include "config/files/game_config_model.h"
#include "engine/files/preferences.h"
#include "playerdata/player_data_service.h"
#include "services/ad_mediation.h"

namespace {

// Two askers on two objects share one network, so that an answer given to the wrong one lands in
// the other's list, where each row looks for it.
struct VideoAnswers : PlayedAds {
  using Results = std::vector<RewardVideoResult>;
  struct Asker : Component {
    Results heard;
    void Hear(RewardVideoResult result) { heard.push_back(result); }
  };

  Asker& first = SceneObject::Make("First").Add<Asker>();
  Asker& second = SceneObject::Make("Second").Add<Asker>();
  RewardedAd& network = adMediation()->Rewarded();

  // The step keeps a copy of what the asker has heard and compares it right after Ask returns.
  // Even an ask that is refused at once, such as a capped one, must leave its answer for a later
  // moment.
  std::function<void()> Asks(Asker& asker) {
    return [&asker] {
      const Results before = asker.heard;
      AdHelper::Instance()->Ask(
          {.type = TypeReward::Ruby, .placementId = "here", .answer = {&asker, &Asker::Hear}});
      EXPECT_EQ(asker.heard, before) << "later, always";
    };
  }
};

TEST_F(VideoAnswers, ReachWhoAskedAlone) {
  using enum RewardVideoResult;
  GameConfigFirebase& config = *ConfigManager::Instance()->configsFrb;
  const std::function<void()> asks = Asks(first), otherAsks = Asks(second);
  const std::function<void()> seconds = [this] { app.run(2); };
  // The house takes a show and says nothing: the test speaks for it.
  const std::function<void()> opens = [this] { network.opened({}); }, pays = [this] { network.rewarded({}); },
                              closes = [this] { network.closed({}); };
  const auto fails = [this] { network.showFailed({}, {}); };
  // This takes the loaded video past AdHelper, so that the next ask finds none. The house is
  // silent, so no event follows from it.
  const auto noneIsLeft = [] { orv::AdsV2::Api()->RewardAds_Show(""); };
  const auto isInPopup = [] { Join("AB_WAITING_ADS_POPUP"); };
  const auto givesUp = [] { MessageBus::Announce(Message(MessageBusType::WaitingAdsCancel)); };
  // One video allowed and one spent puts the next ask over the limit. The spent one stays spent in
  // later rows; they get their videos because each row sets the limit back to 0.
  const auto isCapped = [&] { config.limitWatchVideoReward = 1, DailyVideos::Spend(); };
  // A child is paid without a show: the row expects a reward and no BEGIN_SHOW. The preference
  // stays set afterwards, so it is the clearing of the experiments that ends this for the next
  // row.
  const auto isChild = [] { Join("AB_KID_MODE"), preferences().SetInt(PreferenceKey::kIsKidMode, 1); };
  // The last two fields have defaults, so a row that doesn't mention the other asker still demands
  // that it heard nothing.
  struct Row {
    const char* name;
    std::vector<std::function<void()>> steps;
    Results heard;
    int rewards = 0;
    Results heardByOther = {};
  };
  // An opening is told by two events.
  const Row rows[] = {
      {"seen", {asks, opens, pays, closes}, {BEGIN_SHOW, BEGIN_SHOW, FINISH_REWARD_ADS}, 1},
      {"closed early", {asks, opens, closes}, {BEGIN_SHOW, BEGIN_SHOW, JUST_CLOSE}},
      {"pays after its close",
       {asks, opens, closes, pays},
       {BEGIN_SHOW, BEGIN_SHOW, JUST_CLOSE, FINISH_REWARD_ADS},
       1},
      {"pays twice", {asks, opens, pays, pays, closes}, {BEGIN_SHOW, BEGIN_SHOW, FINISH_REWARD_ADS}, 1},
      {"fails", {asks, fails}, {FAILED}},
      {"none is there", {noneIsLeft, asks}, {FAILED}},
      {"capped", {isCapped, asks}, {FAILED}},
      {"a child", {isChild, asks}, {FINISH_REWARD_ADS}, 1},
      {"another is under way",
       {asks, otherAsks, opens, otherAsks, pays, closes},
       {BEGIN_SHOW, BEGIN_SHOW, FINISH_REWARD_ADS},
       1,
       {CANCEL, CANCEL}},
      {"comes late, after another was asked for",
       {asks, seconds, otherAsks, opens, pays, closes},
       {TIME_OUT, BEGIN_SHOW, BEGIN_SHOW, FINISH_REWARD_ADS},
       1,
       {FAILED}},
      {"pays late, after another was taken",
       {asks, opens, closes, seconds, otherAsks, pays, opens, closes},
       {BEGIN_SHOW, BEGIN_SHOW, JUST_CLOSE, FINISH_REWARD_ADS},
       1,
       {BEGIN_SHOW, BEGIN_SHOW, JUST_CLOSE}},
      {"pays late, while another waits in the popup",
       {isInPopup, asks, opens, closes, otherAsks, pays, seconds, opens, pays, closes},
       {BEGIN_SHOW, BEGIN_SHOW, JUST_CLOSE, FINISH_REWARD_ADS},
       2,
       {BEGIN_SHOW, BEGIN_SHOW, FINISH_REWARD_ADS}},
      {"none comes to the popup", {isInPopup, noneIsLeft, asks, seconds, seconds}, {TIME_OUT}},
      {"the player leaves the popup", {isInPopup, noneIsLeft, asks, givesUp, seconds, seconds}, {CANCEL}},
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(row.name);
    AbtestController::Instance()->listAllAbtestModel.clear();
    config.limitWatchVideoReward = 0;
    config.TotalWaitingAds = 3;
    // Shorter than the 2 seconds of the step `seconds`, so that one such step lets a show that
    // never opened run out.
    ConfigManager::Instance()->configs->timeOutLoading = 1.5f;
    housePlan() = {.loadSeconds = 0.5f, .silent = true};
    network.closed({});  // so that it loads one
    app.run(1);
    // Emptied after the run above, since leftovers of the row before may still be answered during
    // it.
    first.heard = second.heard = {};
    const int before = PlayerDataService::Instance()->GetRuby();
    for (const auto& step : row.steps) {
      step();
      // Answers come later than the call that causes them, so each step gets a moment before the
      // next one.
      app.run(0.1);
    }
    EXPECT_EQ(first.heard, row.heard);
    EXPECT_EQ(second.heard, row.heardByOther);
    // Rubies add up over the rows, hence the difference. A reward is worth 5: paying twice for one
    // show must still give 5, while the row with two paid shows gives 10.
    EXPECT_EQ(PlayerDataService::Instance()->GetRuby() - before, 5 * row.rewards);
  }
}

}  // namespace
