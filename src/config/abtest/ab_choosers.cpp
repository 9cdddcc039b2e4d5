// Older tests, whose options are drawn by shares in the game's own configuration.

#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/abtest/ab_smoothness_manager.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/files/game_setting_initial.h"
#include "engine/data/random.h"
#include "engine/files/preferences.h"

namespace {

// One more than a full share of 100, so a weight from here up can mean "this option for sure" and
// not a share.
constexpr int kForced = 101;

// The configuration has to be there before a chooser is called, since the pointer is followed as
// it is.
const GameConfigModel& Configs() {
  return *ConfigManager::Instance()->configs;
}
void Tell(const std::string& line) {
  LogV2::Log(LogV2Type::AB_TEST, line);
}

// By shares of a hundred; -1 for what they leave.
int DrawShare(const std::vector<int>& shares) {
  // With shares 30 and 50, a draw of 29 gives 0, a draw of 30 gives 1 because the sum must exceed
  // it, and 80 or more gives -1.
  const int drawn = Dice().Range(0, 100);
  int sum = 0;
  for (size_t i = 0; i < shares.size(); ++i) {
    if ((sum += shares[i]) > drawn) return int(i);
  }
  return -1;
}

}  // namespace

// The first weight of kForced or more wins without a draw. Its weights are then written one after
// the other, {0, 101} as "0101", and kept under the key, so `changed` is true once for a new set
// of weights and false when the same set comes again. A plain draw keeps nothing and reports no
// change.
ABTestManager::KeyedDraw ABTestManager::GetIndexRandom(const std::vector<int>& weights,
                                                       std::string_view key) {
  const auto forced =
      std::find_if(weights.begin(), weights.end(), [](int weight) { return weight >= kForced; });
  if (forced == weights.end()) return {AbtestController::GetIndexRandom(weights), false};
  std::string written;
  for (const int weight : weights) written += std::to_string(weight);
  const bool changed = preferences().GetText(key) != written;
  if (changed) preferences().SetText(key, written);
  return {int(forced - weights.begin()), changed};
}

// A theme set in the configuration wins and isn't written to the preferences. Otherwise a kept 2
// or 3 stands, while another value is drawn anew; if the shares leave the draw empty, the kept
// value stays.
void ABTestManager::ABThemes() {
  int theme = Configs().defaultThemes;
  if (theme == -1) theme = preferences().GetInt(PreferenceKey::kThemesOption, -1);
  if (Configs().defaultThemes == -1 && theme != 2 && theme != 3) {
    const int drawn = DrawShare(Configs().abTestPercent_Aug2Themes);
    if (drawn >= 0) {
      theme = drawn;
      preferences().SetInt(PreferenceKey::kThemesOption, theme);
      // Theme 0 brings a second test with it, that of the play button.
      if (theme == 0) ABtestmultibtnHome();
    }
  }
  currThemes = ABSceneThemesAug2(theme);
}

// Stores the index on each call, whether or not the weights have changed.
void ABTestManager::ABtestmultibtnHome() {
  const KeyedDraw draw = GetIndexRandom(Configs().listPercenABTestBtnPlayHome, "ABtestmultibtnHome");
  preferences().SetInt(PreferenceKey::kPlayButtonOption, draw.index);
}

// A share of kForced or more gives 1 and a negative one gives 0, both over what was kept. From 0
// to 100 a kept option stands, even if the share has changed since. Without one, a new user draws,
// where a share of 30 gives 1 for a draw of 29 and 0 for 30, and an older user gets 0.
int ABTestManager::ABShop_Sep_1() {
  const int share = Configs().percentShop;
  int option = share >= kForced ? 1 : 0;
  if (share >= 0 && share < kForced) {
    if (preferences().Has(PreferenceKey::kShopOption))
      return preferences().GetInt(PreferenceKey::kShopOption);
    if (IsNewUser()) {
      option = Dice().Range(0, 100) < share ? 1 : 0;
      configAnalytics().SendEvent(option == 1 ? "ab_shop_with_shop" : "ab_shop_current", {});
    }
  }
  preferences().SetInt(PreferenceKey::kShopOption, option);
  return option;
}

// Settles the test once for each song data link: the link is stored at the end, and the next call
// with the same one returns at once. Users who aren't new take part only when a forced option has
// changed; if they leave early the link isn't stored.
void ABTestManager::CheckABtestConfigSep1() {
  constexpr const char* kLink = "CACHE_AB_TEST_CONFIG_LINKSep1";
  const GameConfigModel& configs = Configs();
  if (preferences().GetText(kLink) == configs.ConfigSongData_Link) return;
  const KeyedDraw draw = GetIndexRandom(configs.listPercenABTestConfigSong2, "CheckABtestConfigSep1");
  if (!IsNewUser() && !draw.changed) return;
  const std::vector<std::string>& songs = configs.listConfigSong2;
  // A negative index turns into a huge size_t, so the one comparison covers both ends of the list.
  const bool isSkipped =
      size_t(draw.index) < songs.size() && songs[size_t(draw.index)].find('#') != std::string::npos;
  Tell(isSkipped ? "Skip song URL abtest" : "config songdata AB test error " + std::to_string(draw.index));
  preferences().SetInt("CACHE_AB_TEST_CONFIG_SONGSep1", draw.index);
  preferences().SetText(kLink, configs.ConfigSongData_Link);
  GameSettingInitial::Instance()->SaveGameConfigData();
}

// Only index 1 has an effect beyond the log; other draws leave the lesson preference as it is.
void ABTestManager::CheckABtestOnBoardingSonglist() {
  const KeyedDraw draw =
      GetIndexRandom(Configs().listPercenABTestOnBoardingSonglist, "CheckABtestOnBoardingSonglist");
  if (!IsNewUser() && !draw.changed) return;
  Tell("CheckABtestOnBoardingSonglist index " + std::to_string(draw.index));
  if (draw.index == 1) preferences().SetInt(PreferenceKey::kPremiumSongLesson, 0);
}

// Asks the member first, then the preferences, and draws only if neither has an option. Here a
// share of exactly 100 forces its option, and a draw outside the shares is kept as 0.
ABSmoothnessManager::SmoothnessOption ABSmoothnessManager::Option() {
  constexpr const char* kKept = "AB_ABSmoothness";
  if (option_ != SmoothnessOption::NONE) return option_;
  if (!preferences().Has(kKept)) {
    const std::vector<int>& shares = Configs().listABSmooth;
    const auto forced = std::find(shares.begin(), shares.end(), 100);
    const int drawn = forced != shares.end() ? int(forced - shares.begin()) : DrawShare(shares);
    preferences().SetInt(kKept, std::max(drawn, 0));
  }
  return option_ = SmoothnessOption(preferences().GetInt(kKept));
}

// Changes only the member, so the option kept in the preferences stays as it was drawn.
void ABSmoothnessManager::GMSetSmooth(int op) {
  option_ = SmoothnessOption(op);
  Tell("Game smooth change ");
}

// Takes the volume of the last break point at or before the position, and 1 ahead of the first.
// With points at 0.2 and 0.5, position 0.5 gives a count of 2 and so volumes[1]. Where points
// outnumber volumes, the last volume goes on. The break points must be in rising order.
float ABSmoothnessManager::VolumeAt(float position) const {
  const std::vector<float>& volumes = Configs().listVolumeOP2;
  const auto next = std::upper_bound(kBreakPoints.begin(), kBreakPoints.end(), position);
  if (next == kBreakPoints.begin() || volumes.empty()) return 1;
  return volumes[std::min(size_t(next - kBreakPoints.begin()), volumes.size()) - 1];
}
