/*
 * Knows the themes by id, tells which are open to the player, and sorts them for display. An open
 * theme is a preference of its own, written when it is unlocked or, for a free one, when somebody
 * first asks. The theme that belongs to the current song counts as open without being saved. Ids
 * are upper case throughout, and only HasTheme tidies what it is given.
 */
#include "session/theme_list.h"

#include "base/bus/message_bus.h"
#include "catalogue/assets/bundles/r2_asset_bundle_manifest.h"
#include "config/framework/game_config_manager.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "session/global_service.h"

// Which themes there are, and which of them are open.

namespace {

// HasTheme accepts these, but they are not in themesToUnlock, so UnlockAllThemesLocally passes
// them by.
constexpr const char* kWithoutListing[] = {"TREMOLIX", "MEME_CAT2", "PLOMMERIK"};
constexpr const char* kFree = "DEFAULT";

// The spaces at both ends let IsCountry look for whole words: " INDIA " is found, while " IND " is
// not.
constexpr std::string_view kCountries =
    " USA MEXICO INDIA BRAZIL TURKEY INDONESIA FRANCE GERMANY ITALY THAILAND RUSSIA ";

// A type of its own, so that PerRun keeps this string apart from others.
struct WornTheme {
  std::string id;
};

bool IsCountry(const std::string& themeId) {
  return kCountries.find(" " + themeId + " ") != kCountries.npos;
}

// "CAT" gives "CAT_Unlocked". The keys are stored on the device, so another ending would lock what
// players have unlocked.
std::string KeyOf(const std::string& themeId) {
  return themeId + "_Unlocked";
}

// The game's default theme comes from the config and may be another than "DEFAULT"; both are free.
bool IsFree(const std::string& themeId) {
  return themeId == kFree ||
         themeId == Norq::GameConfig::GameConfigManager::Shared().GameInfo->DefaultTheme();
}

}  // namespace

const std::vector<std::string>& ThemeList::themesToUnlock() {
  // Built at the first call and kept until the program ends, so callers may hold on to the
  // reference.
  static const std::vector<std::string> kThemes = {"DEFAULT",       "CAPYBARA",
                                                   "CIRCULAR",      "JAPAN_01",
                                                   "BOY",           "TARRENOVA",
                                                   "GIRL",          "QUIVELLO",
                                                   "STAGENEW",      "PANDA",
                                                   "KPOPSTAGE",     "POPULAR_GLENTIC",
                                                   "XMAS2024",      "POLARBEAR",
                                                   "THEME_ANIME",   "JAPAN_04",
                                                   "CAT",           "SUMMER",
                                                   "THEME_01",      "THEME_02",
                                                   "THEME_03",      "THEME_04",
                                                   "THEME_05",      "THEME_06",
                                                   "THEME_07",      "THEME_08",
                                                   "JAPAN_05",      "JAPAN_06",
                                                   "NORQ01",        "CLASSIC3_DEFAULT",
                                                   "EFFIEL_TOWER",  "LEAVES",
                                                   "JAPAN_07",      "JAPAN_08",
                                                   "POPULAR",       "CHINA_01",
                                                   "OCEAN",         "DEFAULT2",
                                                   "CONCERT",       "INDEPENDENCEDAY",
                                                   "SELVANTRY",     "NEW_COUNTRY_1",
                                                   "NEW_COUNTRY_2", "BLUESKY",
                                                   "ZENDRA",        "MOURAVEL",
                                                   "VALLEY",        "WORLDCUP",
                                                   "USA",           "MEXICO",
                                                   "INDIA",         "BRAZIL",
                                                   "TURKEY",        "INDONESIA",
                                                   "FRANCE",        "GERMANY",
                                                   "ITALY",         "THAILAND",
                                                   "RUSSIA",        "RAMADAN",
                                                   "XMAS",          "AMERICAN_COUNTRY1",
                                                   "ROCKCONCERT",   "FIZORA"};
  return kThemes;
}

// Says whether the id is known, not whether it is open. Blanks and case do not matter: " cat " is
// found as "CAT".
bool ThemeList::HasTheme(std::string_view themeId) {
  const std::string id = ToUpper(Trim(themeId));
  const auto& listed = themesToUnlock();
  return std::find(listed.begin(), listed.end(), id) != listed.end() ||
         std::find(std::begin(kWithoutListing), std::end(kWithoutListing), id) != std::end(kWithoutListing);
}

// Whether the theme's files are in the game's resources or known to the bundle manifest. The id
// goes into the path as it is, so it must already have the right case.
bool ThemeList::CanBeHad(std::string_view themeId) {
  const std::string bundle = "themes/" + std::string(themeId);
  return HasResource(bundle) || R2_AssetBundleManifest::IsKnown(bundle);
}

std::vector<std::string> ThemeList::InOrder(std::vector<std::string> themeIds) {
  // Each pass keeps the order within both groups, so the last pass weighs most. Take CAT, USA,
  // SUMMER, INDIA, with SUMMER and INDIA unlocked, INDIA worn and USA the song's own theme. The
  // first pass gives USA, SUMMER, INDIA, CAT; the second USA, INDIA, SUMMER, CAT; the third INDIA,
  // USA, SUMMER, CAT.
  const auto putFirst = [&](auto is) { std::stable_partition(themeIds.begin(), themeIds.end(), is); };
  putFirst(IsThemeUnlocked);
  // Countries move up only while the song's own theme is one of them.
  if (IsCountry(GlobalService::Instance()->songsOwnTheme)) putFirst(IsCountry);
  putFirst([](const std::string& themeId) { return themeId == themeSelected(); });
  return themeIds;
}

bool ThemeList::IsNotLoadMoodChangeDefault(std::string_view themeId) {
  return themeId == "XMAS2024";
}

std::string& ThemeList::themeSelected() {
  return PerRun<WornTheme>().id;
}

bool ThemeList::IsThemeUnlocked(const std::string& themeId) {
  // Asking writes: a free theme is saved as unlocked, so it stays open even if the config later
  // names another default.
  if (IsFree(themeId) && preferences().GetInt(KeyOf(themeId)) != 1) SaveThemeLocally(themeId);
  // The song's own theme is open only as long as songsOwnTheme names it, since nothing is stored
  // for it.
  return preferences().GetInt(KeyOf(themeId)) == 1 || themeId == GlobalService::Instance()->songsOwnTheme;
}

void ThemeList::SaveThemeLocally(const std::string& themeId) {
  // An empty id would leave a stray key "_Unlocked".
  if (themeId.empty()) return;
  preferences().SetInt(KeyOf(themeId), 1);
  preferences().Save();
}

void ThemeList::UnlockAllThemesLocally() {
  // Sets the keys directly and saves once at the end, where SaveThemeLocally would save for each
  // theme.
  for (const std::string& themeId : themesToUnlock()) preferences().SetInt(KeyOf(themeId), 1);
  preferences().Save();
}
