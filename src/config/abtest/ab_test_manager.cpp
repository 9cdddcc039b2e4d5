/*
 * Gives the rest of the game typed answers about the player's experiments. AbtestController holds
 * each drawn option as a number and a text; the text is parsed here into a record, and Keep holds
 * the larger records under the number of the drawing. A few answers come from preferences or from
 * shares in the game's configuration instead. An answer lasts only if it is asked for after
 * RunAbSystem.
 */
#include "config/abtest/ab_test_manager.h"

#include <cstdio>

#include "base/logging/log_v2.h"
#include "base/preference_keys.h"
#include "config/abtest/abtest_controller.h"
#include "config/config_analytics.h"
#include "config/config_manager.h"
#include "config/files/game_config_model.h"
#include "config/remote/game_config_firebase.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"

namespace {

// The text of the player's option; a broken one leaves the defaults.
template <class T>
T ReadOption(ABName name) {
  T record;
  const std::string text = AbtestController::Instance()->GetDataOptionAb(name);
  if (!text.empty()) ReadJsonText(text, record, {.textIsValue = true});
  return record;
}

}  // namespace

int ABTestManager::Option(ABName name) {
  // Option 0 is a real option and counts as on; IsOn is false only below 0, as for a player
  // outside the test.
  return AbtestController::Instance()->GetOptionAb(name);
}

bool ABTestManager::IsForcedOn(std::string_view key) {
  return preferences().GetInt(key) == 1;
}

// An answer given before the tests are drawn isn't kept: it would hold the player out of a test for the run.
template <class T, class Find>
const T& ABTestManager::Keep(Answer<T>& answer, Find find) {
  const int run = AbtestController::Instance()->runs();
  // runs() is 0 until the first drawing is done, so until then each call asks find again. When a
  // second drawing raises it from 1 to 2, the value is replaced in place, and holders of the
  // returned reference see the new one.
  if (run == 0 || answer.run != run) {
    answer.value = find();
    answer.run = run;
  }
  return answer.value;
}

bool ABTestManager::IsInKidMode() const {
  return IsABTestKidMode() && preferences().GetInt(PreferenceKey::kIsKidMode) > 0;
}

bool ABTestManager::IsPlaylistEnabled() const {
  return IsForcedOn("GM_IsPlaylistEnabled");
}
bool ABTestManager::IsUsingDailyQuest() const {
  return IsForcedOn("GM_isUsingDailyQuest");
}

const KVBConfig& ABTestManager::ABTestKVB() {
  return Keep(kvb_, [] {
    // This refers to the shared pointer inside configsFrb, so clearing it below removes the remote
    // settings there, not just here.
    std::shared_ptr<KVBConfig>& remote = ConfigManager::Instance()->configsFrb->KvbConfig;
    KVBConfig config;
    if (IsOn(ABName::AB_KVB) || IsOn(ABName::AB_KVB2)) {
      // AB_KVB goes before AB_KVB2 for a player in both. Being in the test doesn't set enable; the
      // option's text has to.
      config = ReadOption<KVBConfig>(IsOn(ABName::AB_KVB) ? ABName::AB_KVB : ABName::AB_KVB2);
      remote = nullptr;
    } else if (remote) {
      config = *remote;
    }
    // Before the drawing this runs at each call, and the check holds the property back; afterwards
    // Keep lets it go out once for each drawing.
    if (AbtestController::Instance()->init) {
      configAnalytics().SetUserProperty("kvb", config.enable ? "True" : "False");
    }
    return config;
  });
}
const KVBConfig& KVBConfig::GetCurrentConfig() {
  return ABTestManager::Instance()->ABTestKVB();
}

ABPerfectLineOptimization ABTestManager::abPerfectLineOptimization() const {
  return ReadOption<ABPerfectLineOptimization>(ABName::AB_PERFECT_LINE_OPTIMIZATION2);
}

int ABTestManager::ABTestNoISNumMeStart() const {
  const std::string text = AbtestController::Instance()->GetDataOptionAb(ABName::AB_NO_AD_NUM_ME_START);
  return int(ParseInt(text).value_or(0));
}

std::optional<bool> ABTestManager::IsFeverBehindTiles() const {
  const std::vector<std::string> parts =
      Split(AbtestController::Instance()->GetDataOptionAb(ABName::AB_FEVER_MODE5), '|');
  // "2|on" gives true and "2|off" gives false; an empty text doesn't have two parts and gives
  // none.
  return parts.size() == 2 ? std::optional(parts[1] == "on") : std::nullopt;
}

const ABTestPlaylist& ABTestManager::ABTestPlaylist() {
  return Keep(playlist_, [] { return ReadOption<::ABTestPlaylist>(ABName::AB_PLAYLIST3); });
}

const ABTestWordHunt& ABTestManager::ABTestWordHunt() {
  return Keep(wordHunt_, [] { return ReadOption<::ABTestWordHunt>(ABName::AB_WORD_HUNT2); });
}

const ABCosmeticShop& ABTestManager::CosmeticShop() {
  return Keep(cosmeticShop_, [] {
    ABCosmeticShop shop = ReadOption<ABCosmeticShop>(ABName::AB_COSMETIC_SHOP);
    // Being in the test decides, whatever the text says about enable.
    shop.enable = IsOn(ABName::AB_COSMETIC_SHOP);
    return shop;
  });
}

AbTestNextEvolution& ABTestManager::ABTestNextEvolution() {
  Evolution& e = evolution_;
  if (const int run = AbtestController::Instance()->runs(); run == 0 || e.run != run) {
    e.first = ReadOption<AbTestNextEvolution>(ABName::AB_NEXT_EVOLUTION);
    e.second = ReadOption<AbTestNextEvolution>(ABName::AB_NEXT_EVOLUTION_2);
    e.shards = ReadOption<AbTestNextEvolution>(ABName::AB_NEXT_EVOLUTION_SONGSHARD_REVAMP);
    // The combined record starts from the first test once for each drawing. The merge below runs
    // at every call, so a changed GM_ preference shows at once, and repeating the |= with the same
    // second record changes nothing.
    e.combined = e.first;
    e.run = run;
  }
  AbTestNextEvolution& all = e.combined;
  all.isUsingMultiplier |= e.second.isUsingMultiplier;
  all.isUsingLeaderboard |= e.second.isUsingLeaderboard;
  all.isUsingResultScreen |= e.second.isUsingResultScreen;
  all.isUsingReviveScreen |= e.second.isUsingReviveScreen;
  all.isUsingMission = IsForcedOn("GM_isUsingMission");
  all.isUsingBooster = true;
  all.isUsingTournament = IsForcedOn("GM_isUsingTournament");
  // The shard fields come from the third test alone and replace what the first test's text gave.
  all.isUsingSongShard = e.shards.isUsingSongShard;
  all.shardClaimPerRank = e.shards.shardClaimPerRank;
  all.unlockShard = e.shards.unlockShard;
  all.dailyShard = e.shards.dailyShard;
  all.maxSongResult = e.shards.maxSongResult;
  return all;
}

std::string ABTestManager::ABTutorialSongConfigUrl() const {
  return AbtestController::Instance()->GetDataOptionAb(ABName::AB_NEW_TUTORIAL_SONG);
}

int ABTestManager::GetABGamePlaySmooth() {
  return Keep(smooth_, [] { return preferences().GetInt("ABgameplayjuly7"); });
}

int ABTestManager::ABTestingOnboardingVideo() const {
  const std::vector<float>& shares = ConfigManager::Instance()->configs->listPercenABTestVideoOnboarding;
  float total = 0;
  for (size_t i = 0; i < shares.size(); ++i) {
    if (shares[i] >= 100) return int(i);
    total += shares[i];
  }
  const float drawn = Dice().Range(0.0f, total);
  LogV2::Log(LogV2Type::AB_TEST, "ran " + ToText(drawn));
  float sum = 0;
  for (size_t i = 0; i < shares.size(); ++i) {
    sum += shares[i];
    // The first place whose running sum is above the draw wins. With shares 0, 40 and 60 a draw of
    // 0 passes the empty first place and gives 1, and a draw of 40 gives 2. A draw equal to the
    // total finds none and falls through to 0, as does an empty list.
    if (sum <= drawn) continue;
    LogV2::Log(LogV2Type::AB_TEST, "i " + std::to_string(i));
    return int(i);
  }
  return 0;
}

void ABTestManager::GMSetShop(int option) {
  shopOption_ = 1;
  preferences().SetInt(PreferenceKey::kShopOption, option);
  preferences().Save();
  LogV2::Log(LogV2Type::AB_TEST, "shop changed. play song for change UI");
}

void ABTestManager::GMsetThemes(int option) {
  preferences().SetInt(PreferenceKey::kThemesOption, option);
  preferences().Save();
  LogV2::Log(LogV2Type::AB_TEST, "change themes. restart game");
}
