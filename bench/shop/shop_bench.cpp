/*
 * Measures the shop in two settings. Some benchmarks start the whole game, bring it home and
 * report the longest frames while pages, themes or cosmetics change. The others use FullShop, a
 * test app with nothing but the popup and a made list of songs, and step its frames by hand. The
 * first kind puts its results in counters, as the time of its loop includes the start of the game.
 */
#include <benchmark/benchmark.h>

#include "../allocations.h"
#include "../benched_game.h"
#include "cards/open_shop_data.h"
#include "catalogue/songs/config_song_data.h"
#include "config/config_manager.h"
#include "engine/app/test_app.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "kit/review/made_list.h"
#include "playerdata/player_data_service.h"
#include "session/play_request.h"
#include "shop/cosmetics/ugui_shop.h"
#include "shop/shop_popup.h"
#include "shop/themes/theme_shop.h"

namespace {

// A player who knows the game is at home.
struct AtHome : BenchedGame {
  // The first start gets three seconds, then the tutorial is marked as done and the game is
  // started again, so that this second start leads to the home. The last five seconds let it
  // settle before anything is measured.
  explicit AtHome(const char* network = "none") : BenchedGame(network) {
    LongestFor(3);
    PlayerDataService::Instance()->SetIsTutorialDone(true);
    Start();
    LongestUntil([] { return IsShown("MergeSceneUI_3"); });
    LongestFor(5);
  }
};

void OpensTheShop(benchmark::State& state) {
  for (auto _ : state) {
    AtHome game;
    OpenShop(ShopItemType::Diamond);
    // OpenShop() has returned when this begins, so the counter covers the frames after the call.
    state.counters["opens (ms)"] = game.LongestFor(1.5);
    ShopPopup* const shop = ShopPopup::Instance();
    if (!shop) return state.SkipWithError("the shop didn't open");
    double longest = 0;
    for (const TabShopType page : {TabShopType::Currencies, TabShopType::Items, TabShopType::Offer}) {
      shop->setShowTab(page, false);
      longest = std::max(longest, game.LongestFor(1));
    }
    state.counters["turns a page (ms)"] = longest;
  }
}
BENCHMARK(OpensTheShop)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// What a frame costs, in milliseconds: the best of some rounds, since others disturb them.
double UsualFrame(BenchedGame& game) {
  // Eight rounds of 30 frames. The mean of a round evens out single frames, and the least of the
  // eight leaves out the rounds that were disturbed.
  constexpr int kFrames = 30;
  double least = 1000;
  for (int round = 0; round < 8; ++round) {
    // The condition is asked before the first frame, which brings the count to 0. It reaches 30 at
    // the 31st call, when 30 frames have run.
    int frames = -1;  // the first call is before any
    const double begun = Milliseconds();
    game.LongestUntil([&frames] { return ++frames == kFrames; });
    least = std::min(least, (Milliseconds() - begun) / kFrames);
  }
  return least;
}

// All themes one after the other, before a song, and back to the first.
void TriesAllThemes(benchmark::State& state) {
  for (auto _ : state) {
    AtHome game;
    StartPlay(
        {.song = ConfigManager::Instance()->configSongData()->records.at(0), .right = PlayRight::Makers});
    game.LongestUntil(game.CanBegin);
    if (!game.CanBegin()) return state.SkipWithError("the song didn't come");
    game.LongestFor(3);
    // Read after the song has settled and before the first change, so the difference at the end is
    // what the themes have left behind.
    const double before = game.Megabytes();
    double longest = 0;
    std::string slowest;
    std::vector<double> frames;
    ThemeShop& themes = *FindOfType<ThemeShop>();
    std::vector<std::string> ids;
    for (const auto& item : themes.Items()) ids.push_back(item->themeId);
    // The first theme moves to the end: a, b, c becomes b, c, a. Its frames are then measured
    // after all the others, and serve as the base for "a frame more". There has to be at least one
    // theme.
    std::rotate(ids.begin(), ids.begin() + 1, ids.end());
    for (const std::string& id : ids) {
      themes.StartLoadTheme(id);
      const double frame =
          std::max(game.LongestUntil([&id] { return ThemeShop::themeSelected() == id; }), game.LongestFor(1));
      if (frame > longest) longest = frame, slowest = id;
      frames.push_back(UsualFrame(game));
    }
    game.LongestFor(2);
    state.counters["longest frame (ms)"] = longest;
    state.counters["kept (MB)"] = game.Megabytes() - before;
    // The usual theme came last.
    state.counters["a frame more (ms)"] = *std::ranges::max_element(frames) - frames.back();
    state.SetLabel("slowest: " + slowest);
  }
}
BENCHMARK(TriesAllThemes)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// The tab with tiles and backgrounds, for a player of its experiment.
void OpensTheCosmeticsShop(benchmark::State& state) {
  // Set before the game is made, which is started with the "local" network here, and removed after
  // the loop.
  setenv("BRASSWICK_remoteSource", (SourceAssetsFolder() + "/../tools/remote/cosmetics.json").c_str(), 1);
  for (auto _ : state) {
    AtHome game("local");
    // Used for the first opening and for the return from home, so that the two counters are
    // measured in the same way.
    const auto open = [&game] {
      MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::COSMETIC_SHOP));
      const double comes = game.LongestUntil([] { return FindOfType<UGUI_Shop>() != nullptr; });
      return std::max(comes, game.LongestFor(1.5));
    };
    state.counters["opens (ms)"] = open();
    const auto shop = FindOfType<UGUI_Shop>();
    if (!shop) return state.SkipWithError("the shop didn't open");
    shop->backgrounds.tab->toggle().SetOn(true);
    state.counters["turns to backgrounds (ms)"] = game.LongestFor(1);
    shop->backgrounds.items.back()->toggle->SetOn(true);
    state.counters["shows one (ms)"] = game.LongestFor(1);
    MessageBus::Announce(Message(MessageBusType::SetSceneType, MergeSceneType::HOME));
    game.LongestFor(1.5);
    state.counters["comes back (ms)"] = open();
  }
  unsetenv("BRASSWICK_remoteSource");
}
BENCHMARK(OpensTheCosmeticsShop)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

// The shop's popup alone on a canvas, with a made list of the given number of songs. The message
// bus and the table are set up before the popup is instantiated, so that it finds them when it
// wakes. The second at the end lets it finish its opening.
struct FullShop {
  explicit FullShop(int songs) {
    MessageBus::Instance()->Initialize();
    auto table = std::make_shared<ConfigSongData>();
    table->ManualParseFromString(songs::MadeSongList(songs));
    ConfigManager::Instance()->SetConfigSongData(table);
    SceneObject& canvas = SceneObject::Make("Canvas").Add<Canvas>().object();
    popup = Instantiate(*LoadResource<Template>("templates/StateView/Popups/ShopPopup"), &canvas)
                .Get<ShopPopup>();
    popup->object().SetActive(true);
    app.run(1);
  }
  // Declared before the popup: it exists when the constructor's body runs, and is destroyed after
  // the reference to the popup.
  engine::TestApp app;
  Ref<ShopPopup> popup;
};

void OpensAListOfTenThousandSongs(benchmark::State& state) {
  FullShop shop(10000);
  for (auto _ : state) {
    shop.popup->setShowTab(TabShopType::Items, true);
    shop.app.step();
    // The way back to the other page isn't timed, but it is needed, or the next round would ask
    // for the page that is already shown.
    state.PauseTiming();
    shop.popup->setShowTab(TabShopType::Packages, true);
    shop.app.step();
    state.ResumeTiming();
  }
}
BENCHMARK(OpensAListOfTenThousandSongs)->Unit(benchmark::kMillisecond);

// What the frames in the middle of a slide take from the heap.
void SlidesAPage(benchmark::State& state) {
  FullShop shop(100);
  constexpr int kBegins = 9, kMiddle = 10;  // frames
  // Both pages are shown once beforehand, so that their first making isn't counted. Packages comes
  // last, which makes the step to Items a real change.
  for (const TabShopType page : {TabShopType::Items, TabShopType::Packages}) {
    shop.popup->setShowTab(page, false);
    shop.app.run(1);
  }
  for (auto _ : state) {
    shop.popup->setShowTab(TabShopType::Items, false);
    shop.app.step(kBegins);
    // Made after the first nine frames, so that only frames 10 to 19 of the slide run while it
    // exists.
    Allocations allocations(state);
    shop.app.step(kMiddle);
  }
}
BENCHMARK(SlidesAPage)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
