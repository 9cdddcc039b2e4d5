/*
 * Names the fields of the experiments' option structs for the engine's describe layer, and those
 * of KVBConfig from its own header. Beyond these tables it has one piece of logic, which puts the
 * red tile entries in order. That order is made on request from the list as it was filled in, so
 * the described field and the sorted result can differ.
 */
#include "config/abtest/ab_options.h"

#include <algorithm>

#include "config/abtest/kvb_config.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"

// Each line ties a written name to a member. The compiler doesn't compare the two, so renaming a
// member leaves the written name as it was, and swapped names of like types go unnoticed.
DESCRIBE(AbTestNextEvolution) {
  field("isUsingMultiplier", &AbTestNextEvolution::isUsingMultiplier);
  field("isUsingMission", &AbTestNextEvolution::isUsingMission);
  field("isUsingLeaderboard", &AbTestNextEvolution::isUsingLeaderboard);
  field("isUsingResultScreen", &AbTestNextEvolution::isUsingResultScreen);
  field("isUsingReviveScreen", &AbTestNextEvolution::isUsingReviveScreen);
  field("isUsingBooster", &AbTestNextEvolution::isUsingBooster);
  field("isUsingTournament", &AbTestNextEvolution::isUsingTournament);
  field("isUsingEmoticon", &AbTestNextEvolution::isUsingEmoticon);
  field("isUsingSpectator", &AbTestNextEvolution::isUsingSpectator);
  field("isUsingCustomMatch", &AbTestNextEvolution::isUsingCustomMatch);
  field("isUsingSongShard", &AbTestNextEvolution::isUsingSongShard);
  // A list, whereas shardClaim below is a single number.
  field("shardClaimPerRank", &AbTestNextEvolution::shardClaimPerRank);
  field("shardClaim", &AbTestNextEvolution::shardClaim);
  field("unlockShard", &AbTestNextEvolution::unlockShard);
  field("dailyShard", &AbTestNextEvolution::dailyShard);
  field("maxSongResult", &AbTestNextEvolution::maxSongResult);
}
DESCRIBE(ABTestPlaylist) {
  field("giftedSongIds", &ABTestPlaylist::giftedSongIds);
}
DESCRIBE(ABTestWordHunt) {
  field("enabled", &ABTestWordHunt::enabled);
  field("linkUrl", &ABTestWordHunt::linkUrl);
  field("numSongs", &ABTestWordHunt::numSongs);
  field("hourPush", &ABTestWordHunt::hourPush);
  field("words", &ABTestWordHunt::words);
}
DESCRIBE(ABPerfectLineOptimization) {
  field("numSongsToOnboardingAP", &ABPerfectLineOptimization::numSongsToOnboardingAP);
  field("alwaysShowOnboardingSetting", &ABPerfectLineOptimization::alwaysShowOnboardingSetting);
}
DESCRIBE(ABCosmeticShop) {
  field("enable", &ABCosmeticShop::enable);
  field("idRewardTile", &ABCosmeticShop::idRewardTile);
  field("idRewardTheme", &ABCosmeticShop::idRewardTheme);
  field("requiredME", &ABCosmeticShop::requiredME);
  field("version", &ABCosmeticShop::version);
  field("url", &ABCosmeticShop::url);
}
DESCRIBE(AbConfigUrlModel) {
  field("songDataUrl", &AbConfigUrlModel::songDataUrl);
  field("levelDataUrl", &AbConfigUrlModel::levelDataUrl);
  field("questDataUrl", &AbConfigUrlModel::questDataUrl);
  field("gachaDataUrl", &AbConfigUrlModel::gachaDataUrl);
  field("levelRewardDataUrl", &AbConfigUrlModel::levelRewardDataUrl);
  field("dailyBonusDataUrl", &AbConfigUrlModel::dailyBonusDataUrl);
}
DESCRIBE(AbTestCheckPointModel) {
  field("DiamondForStartCheckPoint", &AbTestCheckPointModel::DiamondForStartCheckPoint);
  field("CheckPointQueuePerDay", &AbTestCheckPointModel::CheckPointQueuePerDay);
}
// Describes `config` itself, in the order it was given; sorting is left to Config().
DESCRIBE(AbTestRedTileData) {
  field("songDataUrl", &AbTestRedTileData::songDataUrl);
  field("config", &AbTestRedTileData::config);
}
// The struct is declared in kvb_config.h, so a field added there needs its line here.
DESCRIBE(KVBConfig) {
  field("recommendAPI", &KVBConfig::recommendAPI);
  field("urlTutorial", &KVBConfig::urlTutorial);
  field("urlMainSong", &KVBConfig::urlMainSong);
  field("urlSongpack", &KVBConfig::urlSongpack);
  field("urlArtist", &KVBConfig::urlArtist);
  field("botPos", &KVBConfig::botPos);
  field("localizeIntro", &KVBConfig::localizeIntro);
  field("versionMain", &KVBConfig::versionMain);
  field("versionTutorial", &KVBConfig::versionTutorial);
  field("versionPack", &KVBConfig::versionPack);
  field("versionArtist", &KVBConfig::versionArtist);
  field("limitRecentID", &KVBConfig::limitRecentID);
  field("minSongStartForRecommend", &KVBConfig::minSongStartForRecommend);
  field("useLongRecommendList", &KVBConfig::useLongRecommendList);
  field("songLengthToDisplay", &KVBConfig::songLengthToDisplay);
  field("forceMotif", &KVBConfig::forceMotif);
  field("removeTile", &KVBConfig::removeTile);
  field("enable", &KVBConfig::enable);
}

// Sorts a copy and leaves the member alone, at the cost of a new sort on each call. {"3:a",
// "10:b", "3:c"} becomes {"10:b", "3:a", "3:c"}; compared as text, "3" would have come before
// "10".
std::vector<std::string> AbTestRedTileData::Config() const {
  const auto number = [](const std::string& entry) {
    // Takes what stands before the first colon, "10" of "10:b". Without a colon find gives npos
    // and substr takes the whole entry. Text that ParseInt can't read, such as an empty entry,
    // counts as 0 and isn't dropped.
    return engine::ParseInt(std::string_view(entry).substr(0, entry.find(':'))).value_or(0);
  };
  std::vector<std::string> sorted = config;
  // A stable sort keeps entries of the same number in their given order. The comparison must stay
  // a strict >, since >= would break the ordering rule that the sort relies on.
  std::stable_sort(sorted.begin(), sorted.end(),
                   [&number](const std::string& a, const std::string& b) { return number(a) > number(b); });
  return sorted;
}
