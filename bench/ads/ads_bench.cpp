// Ads as a player feels them: not at all until one is shown, and then at once.

#include "../allocations.h"
#include "../own_time.h"
#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "ads/house/house_card.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "engine/app/test_app.h"
#include "engine/net/http.h"
#include "session/global_service.h"

namespace {

struct RoomWithAds {
  RoomWithAds() {
    engine::SetReachability(engine::Reachability::LocalNetwork);
    app.run(0.2);
    *ConfigManager::Instance()->spinoffConfig = {.ISAdsInterval = 0, .me_start15_ads = false};
    app.run(5);
  }
  engine::TestApp app{{.firstScene = "Ads"}};
};

// A second in which the ads are looked after, and none is shown.
void SecondWithoutAds(benchmark::State& state) {
  RoomWithAds room;
  if (orv::AdsV2::Api()->nAdsCached() != 1) state.SkipWithError("no ad was loaded");
  engine::FindObject("Ads/Room")->SetActive(false);  // its buttons are laid out each frame,
  GlobalService::Instance()->SetEnabled(false);      // and this one counts the seconds
  const Allocations allocations(state);
  for (auto _ : state) room.app.run(1);
}
BENCHMARK(SecondWithoutAds)->Unit(benchmark::kMicrosecond);

// From the request to the frame in which the card is there with its cover.
void CardComes(benchmark::State& state) {
  RoomWithAds room;
  double longest = 0;
  int frames = 0;
  for (auto _ : state) {
    AdHelper::Instance()->StartCoroutine_ShowFullAds({}, "bench");
    const Ref<HouseCard> card = engine::FindAllOfType<HouseCard>(true).front();
    for (frames = 0; frames < 60 && !(card->object().IsActive() && !card->cover->IsLoading()); ++frames) {
      const double begun = Milliseconds();
      room.app.step();
      longest = std::max(longest, Milliseconds() - begun);
    }
    if (frames == 60) state.SkipWithError("no card came");
    state.PauseTiming();
    card->Close();
    room.app.run(3);
    state.ResumeTiming();
  }
  state.counters["frames"] = frames;
  state.counters["longest frame ms"] = longest;
}
BENCHMARK(CardComes)->Unit(benchmark::kMillisecond);

// The events of an ad that fills the screen, from the request to its end, with all that is told of them.
void SevenEventsAreReported(benchmark::State& state) {
  using enum orv::AdsEventType;
  RoomWithAds room;
  for (auto _ : state) {
    for (const orv::AdsEventType type : {INTER_REQUEST, INTER_LOAD_SUCCESS, INTER_SHOW_CALLED,
                                         INTER_SHOW_READY, INTER_OPEN, INTER_SHOW_SUCCESS, INTER_CLOSE})
      orv::AdsV2::eventHook()({.type = type, .adsNetworkId = "IronSource", .adSource = "House"});
  }
}
BENCHMARK(SevenEventsAreReported)->Unit(benchmark::kMicrosecond);

}  // namespace
