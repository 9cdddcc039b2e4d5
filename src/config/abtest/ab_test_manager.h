#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/bus/singletons.h"
#include "config/abtest/ab_name.h"
#include "config/abtest/ab_options.h"
#include "config/abtest/kvb_config.h"

enum class ABSceneThemesAug2 : int32_t { None = -1, Current = 0, Op1 = 1, Op2 = 2, Op3 = 3, Op4 = 4 };

// What the experiments change, each answer by its own type: ABTestManager::Instance()->IsInKidMode(). Who is
// in no test gets the defaults. From the moment the tests are drawn an answer stays for the run.
class ABTestManager : public Cantrel::Singleton<ABTestManager> {
 public:
  // ---- On or off

  bool ABPlaylistForYou2() const { return IsOn(ABName::AB_PLAYLIST_FOR_YOU2); }
  bool ABRecommendPlaylist() const { return IsOn(ABName::AB_RECOMMENDATION_PLAYLIST_FEATURE); }
  bool IsOnboardingEnabled() const { return IsOn(ABName::AB_ONBOARDING); }
  bool IsABTestKidMode() const { return IsOn(ABName::AB_KID_MODE); }
  bool IsABISAdsRewardSong4Enabled() const { return IsOn(ABName::AB_INTERSTITIAL_ADS_REWARD_SONG4); }
  bool IsABPerfectLineOptimization() const { return IsOn(ABName::AB_PERFECT_LINE_OPTIMIZATION2); }
  bool IsInCustomMatchChat() const { return IsOn(ABName::AB_CUSTOM_MATCH_CHAT); }
  bool IsInKidMode() const;        // kid mode is offered, and the player has it on
  bool IsPlaylistEnabled() const;  // off for everybody
  bool IsUsingDailyQuest() const;  // the same
  bool EnableCosmeticShop() { return CosmeticShop().enable; }

  // ---- The number of an option; -1 for who isn't in the test

  int ABPerfectLineOptimization3() const { return Option(ABName::AB_PERFECT_LINE_OPTIMIZATION3); }
  int ABATTConsentPopupOption() const { return Option(ABName::AB_ATT_CONSENT_POPUP); }
  int AbQRDRecommend() const { return Option(ABName::AB_QRD_RECOMMEND); }

  // ---- Settings

  const KVBConfig& ABTestKVB();
  ABPerfectLineOptimization abPerfectLineOptimization() const;
  int ABTestNoISNumMeStart() const;
  // Whether a fever shows behind the tiles, instead of on them; none for who isn't in the test.
  std::optional<bool> IsFeverBehindTiles() const;
  const ::ABTestPlaylist& ABTestPlaylist();
  const ::ABTestWordHunt& ABTestWordHunt();
  const ABCosmeticShop& CosmeticShop();
  // Three tests in one record.
  AbTestNextEvolution& ABTestNextEvolution();
  std::string ABTutorialSongConfigUrl() const;

  // ---- Older ones

  int GetABGamePlaySmooth();  // which timing lists the older game plays by
  template <class Scene>
  static Scene ABScene(Scene scene) {
    return scene;
  }
  static bool CheckOffTutorial() { return false; }
  int OptionABShop() const { return shopOption_; }
  static int ABTestLife_July3() { return 15; }
  int ABTestingOnboardingVideo() const;  // which of the welcome's films, drawn anew each time
  ABSceneThemesAug2 currThemes = ABSceneThemesAug2::None;
  // These draw an option by shares in the game's own configuration, and keep it.
  void ABThemes();
  void ABtestmultibtnHome();
  int ABShop_Sep_1();
  void CheckABtestConfigSep1();
  void CheckABtestOnBoardingSonglist();
  // Like the draw of the experiments, but any weight above 100 forces its place. Such weights are kept under
  // the key, and the answer tells whether they are new.
  struct KeyedDraw {
    int index;
    bool changed;
  };
  static KeyedDraw GetIndexRandom(const std::vector<int>& weights, std::string_view key);
  // For the developer panel.
  void GMSetShop(int option);
  void GMsetThemes(int option);

  // An answer that is off by rule; an int preference, "GM_" and its name, turns it on for tests.
  static bool IsForcedOn(std::string_view key);

 private:
  template <class T>
  struct Answer {
    T value{};
    int run = 0;  // of the drawing that it counts for
  };
  template <class T, class Find>
  const T& Keep(Answer<T>& answer, Find find);

  static bool IsOn(ABName name) { return Option(name) >= 0; }
  static int Option(ABName name);

  Answer<KVBConfig> kvb_;
  Answer<::ABTestPlaylist> playlist_;
  Answer<::ABTestWordHunt> wordHunt_;
  Answer<ABCosmeticShop> cosmeticShop_;
  Answer<int> smooth_;
  int shopOption_ = 0;
  struct Evolution {
    ::AbTestNextEvolution first, second, shards;
    ::AbTestNextEvolution combined;
    bool hasFirst = false, hasSecond = false, hasShards = false;
    int run = 0;
  } evolution_;
};
