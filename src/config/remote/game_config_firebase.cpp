/*
 * Turns a remote document into the game's configuration record and answers questions that take
 * more than reading one key. Read begins with a record of built-in defaults, lays the document's
 * values over them through the field table, then tidies the experiment lists. The getters choose
 * between the document, a preference and an A/B test, or parse a text that holds JSON. Some keep
 * their result, so the keys they use must be in place before the first call; the play
 * configuration is also built anew when the experiments have run again. Fetching stands apart: it
 * reports success and leaves the record untouched.
 */
#include "config/remote/game_config_firebase.h"

#include "base/logging/log_v2.h"
#include "config/abtest/ab_test_manager.h"
#include "config/abtest/abtest_controller.h"
#include "config/remote/built_in_texts.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "engine/files/settings.h"
#include "services/remote_source.h"

// Ties each key of the document to its member. Read also walks this table to find the members that
// are plain text, so a text member without a line here would miss that conversion. The string is
// the key as the document spells it: renaming it cuts the link to documents that hold the old
// name, while the member can be renamed freely. The private members that keep worked-out results
// have no line, as they are no part of a document.
DESCRIBE(GameConfigFirebase) {
  field("decadeTutorial", &GameConfigFirebase::decadeTutorial);
  field("artistLimit", &GameConfigFirebase::artistLimit);
  field("songLabelConfig", &GameConfigFirebase::songLabelConfig);
  field("qrd_playlist_map", &GameConfigFirebase::qrd_playlist_map);
  field("genre_kvb", &GameConfigFirebase::genre_kvb);
  field("demographic_data", &GameConfigFirebase::demographic_data);
  field("KvbConfig", &GameConfigFirebase::KvbConfig);
  field("sotd_config", &GameConfigFirebase::sotd_config);
  field("ObserveConfig", &GameConfigFirebase::ObserveConfig);
  field("eventBlacklist2", &GameConfigFirebase::eventBlacklist2);
  field("sqliteDBCleanConfig", &GameConfigFirebase::sqliteDBCleanConfig);
  field("INGAME_POPUP", &GameConfigFirebase::INGAME_POPUP);
  field("INGAME_POPUP_Test", &GameConfigFirebase::INGAME_POPUP_Test);
  field("LOCAL_NOTI", &GameConfigFirebase::LOCAL_NOTI);
  field("LOCAL_NOTI_Test", &GameConfigFirebase::LOCAL_NOTI_Test);
  field("showXmasSnow2", &GameConfigFirebase::showXmasSnow2);
  field("showXmasHat2", &GameConfigFirebase::showXmasHat2);
  field("showXmasIntro", &GameConfigFirebase::showXmasIntro);
  field("surveyConditions", &GameConfigFirebase::surveyConditions);
  field("remoteLogviewerWhiteList", &GameConfigFirebase::remoteLogviewerWhiteList);
  field("missionTemplate1", &GameConfigFirebase::missionTemplate1);
  field("missionTemplate2", &GameConfigFirebase::missionTemplate2);
  field("rewardTemplate", &GameConfigFirebase::rewardTemplate);
  field("IconPlayAdsWithoutAdsLabel", &GameConfigFirebase::IconPlayAdsWithoutAdsLabel);
  field("TutorialFlow", &GameConfigFirebase::TutorialFlow);
  field("tutorialSongList", &GameConfigFirebase::tutorialSongList);
  field("isStartSongCard", &GameConfigFirebase::isStartSongCard);
  field("useEventGateway", &GameConfigFirebase::useEventGateway);
  field("showSongRewardInBattleResult", &GameConfigFirebase::showSongRewardInBattleResult);
  field("introSongIds", &GameConfigFirebase::introSongIds);
  field("tournamentUrl", &GameConfigFirebase::tournamentUrl);
  field("maxMultiplier", &GameConfigFirebase::maxMultiplier);
  // Used for players outside the AB_MUSICALIZATION2 test. It stays text here and is parsed in
  // MusicalizationConfig, because which text counts is known only when that is called.
  field("newGameplayConfig", &GameConfigFirebase::newGameplayConfig);
  field("kidmode_survey", &GameConfigFirebase::kidmode_survey);
  field("longNoteHaptic", &GameConfigFirebase::longNoteHaptic);
  field("volumeSfx", &GameConfigFirebase::volumeSfx);
  field("analyticOption", &GameConfigFirebase::analyticOption);
  field("ignoreQRDSongList", &GameConfigFirebase::ignoreQRDSongList);
  field("checkversion_config", &GameConfigFirebase::checkversion_config);
  field("onlineChallenge", &GameConfigFirebase::onlineChallenge);
  field("adsVideoQueue", &GameConfigFirebase::adsVideoQueue);
  field("coins_exchange_prices", &GameConfigFirebase::coins_exchange_prices);
  field("lives_exchange_prices_coin", &GameConfigFirebase::lives_exchange_prices_coin);
  field("TotalWaitingAds", &GameConfigFirebase::TotalWaitingAds);
  field("newParseUrl", &GameConfigFirebase::newParseUrl);
  // An empty text here makes IsBattleThere() false, so a document can take battles away by sending
  // one.
  field("newBattleUrl", &GameConfigFirebase::newBattleUrl);
  field("newShareUrl", &GameConfigFirebase::newShareUrl);
  field("newRankingUrl", &GameConfigFirebase::newRankingUrl);
  field("AmazonDropStop", &GameConfigFirebase::AmazonDropStop);
  field("AmazonSongTag", &GameConfigFirebase::AmazonSongTag);
  field("isActiveCpro", &GameConfigFirebase::isActiveCpro);
  field("ENABLE_APPFLYER", &GameConfigFirebase::ENABLE_APPFLYER);
  field("ENABLE_CLEVERTAP", &GameConfigFirebase::ENABLE_CLEVERTAP);
  field("CLEVERTAP_ID", &GameConfigFirebase::CLEVERTAP_ID);
  field("CLEVERTAP_TOKEN", &GameConfigFirebase::CLEVERTAP_TOKEN);
  field("CLEVERTAP_REGION", &GameConfigFirebase::CLEVERTAP_REGION);
  field("CLEVERTAP_DEBUG_LEVEL", &GameConfigFirebase::CLEVERTAP_DEBUG_LEVEL);
  field("linkUpdateGame", &GameConfigFirebase::linkUpdateGame);
  field("secondsPerLife", &GameConfigFirebase::secondsPerLife);
  field("adsFullQueue", &GameConfigFirebase::adsFullQueue);
  field("numNotesStartAnalytic", &GameConfigFirebase::numNotesStartAnalytic);
  field("noteBadPercent", &GameConfigFirebase::noteBadPercent);
  field("idxLeaderBoard", &GameConfigFirebase::idxLeaderBoard);
  field("IS_SHOW_ADS", &GameConfigFirebase::IS_SHOW_ADS);
  field("ENABLE_LOG_ANALYTICS", &GameConfigFirebase::ENABLE_LOG_ANALYTICS);
  field("isShowGMSetting", &GameConfigFirebase::isShowGMSetting);
  field("expOverMax", &GameConfigFirebase::expOverMax);
  field("versionCodeForceUpdate", &GameConfigFirebase::versionCodeForceUpdate);
  field("rubyForOnline", &GameConfigFirebase::rubyForOnline);
  field("crossPromotionStore", &GameConfigFirebase::crossPromotionStore);
  field("videoAdsRewardRuby", &GameConfigFirebase::videoAdsRewardRuby);
  field("videoAdsSpecialGiftRuby", &GameConfigFirebase::videoAdsSpecialGiftRuby);
  field("FAN_PAGE_URL", &GameConfigFirebase::FAN_PAGE_URL);
  field("coinPerTile", &GameConfigFirebase::coinPerTile);
  field("IS_HEAT_MAP", &GameConfigFirebase::IS_HEAT_MAP);
  field("adsInterval", &GameConfigFirebase::adsInterval);
  field("listRegionOgury", &GameConfigFirebase::listRegionOgury);
  field("rubyForLikePage", &GameConfigFirebase::rubyForLikePage);
  field("PARSE_DOT_NET_KEY", &GameConfigFirebase::PARSE_DOT_NET_KEY);
  field("scoreToDropDiamond", &GameConfigFirebase::scoreToDropDiamond);
  field("rubyOpenGame", &GameConfigFirebase::rubyOpenGame);
  field("OPEN_GM", &GameConfigFirebase::OPEN_GM);
  field("valueExpPerScore", &GameConfigFirebase::valueExpPerScore);
  field("startingPriceToContinue", &GameConfigFirebase::startingPriceToContinue);
  field("maxDiamondPerGame", &GameConfigFirebase::maxDiamondPerGame);
  field("maxContinuePerGame", &GameConfigFirebase::maxContinuePerGame);
  field("coinForOnlie", &GameConfigFirebase::coinForOnlie);
  field("pointForRankBattle", &GameConfigFirebase::pointForRankBattle);
  field("onesignal_app_id", &GameConfigFirebase::onesignal_app_id);
  field("offerWallPlacement", &GameConfigFirebase::offerWallPlacement);
  field("useOfferWall", &GameConfigFirebase::useOfferWall);
  field("limitWatchVideoReward", &GameConfigFirebase::limitWatchVideoReward);
  field("enableDoubleExpMar1", &GameConfigFirebase::enableDoubleExpMar1);
  field("levelShowDoubleExpMar1", &GameConfigFirebase::levelShowDoubleExpMar1);
  field("timeForDoubleEXPMar1", &GameConfigFirebase::timeForDoubleEXPMar1);
  field("improveContinue", &GameConfigFirebase::improveContinue);
  field("valueContinue", &GameConfigFirebase::valueContinue);
  field("isActiveBoxEvent", &GameConfigFirebase::isActiveBoxEvent);
  field("isActivePopupEvent", &GameConfigFirebase::isActivePopupEvent);
  field("timeStartEvent", &GameConfigFirebase::timeStartEvent);
  field("timeEndEvent", &GameConfigFirebase::timeEndEvent);
  field("DailyAdOfferReward", &GameConfigFirebase::DailyAdOfferReward);
  field("ironSourceAppKey", &GameConfigFirebase::ironSourceAppKey);
  field("ironSourceAppKeyIOS", &GameConfigFirebase::ironSourceAppKeyIOS);
  field("adsFullQueueIOS", &GameConfigFirebase::adsFullQueueIOS);
  field("adsVideoQueueIOS", &GameConfigFirebase::adsVideoQueueIOS);
  field("listRegionOguryIOS", &GameConfigFirebase::listRegionOguryIOS);
  field("abtestexpValueok", &GameConfigFirebase::abtestexpValueok);
  field("abtestexp", &GameConfigFirebase::abtestexp);
  field("abtestexpValue", &GameConfigFirebase::abtestexpValue);
  field("firebaseName", &GameConfigFirebase::firebaseName);
  field("APPSFLYER_DEV_KEY", &GameConfigFirebase::APPSFLYER_DEV_KEY);
  field("APPSFLYER_DEV_KEY_IOS", &GameConfigFirebase::APPSFLYER_DEV_KEY_IOS);
  field("APPSFLYER_APP_ID", &GameConfigFirebase::APPSFLYER_APP_ID);
  field("countdownTimeContinue", &GameConfigFirebase::countdownTimeContinue);
  field("reduceTimeContinue", &GameConfigFirebase::reduceTimeContinue);
  field("TIME_WAIT_LOAD_MENU", &GameConfigFirebase::TIME_WAIT_LOAD_MENU);
  field("isContinueByContinueItem", &GameConfigFirebase::isContinueByContinueItem);
  field("cacheItemClaimedRewardLevel", &GameConfigFirebase::cacheItemClaimedRewardLevel);
  field("cacheLevelItemRewardShow", &GameConfigFirebase::cacheLevelItemRewardShow);
  field("coinRewardWhenOffContinueItemInDailyBonus",
        &GameConfigFirebase::coinRewardWhenOffContinueItemInDailyBonus);
  field("isActiveDailyBonus", &GameConfigFirebase::isActiveDailyBonus);
  field("activeBestScore", &GameConfigFirebase::activeBestScore);
  field("numRewardAdsForCheckPoint", &GameConfigFirebase::numRewardAdsForCheckPoint);
  field("adsConfigP1", &GameConfigFirebase::adsConfigP1);
  // Both layouts are read whichever is in force, since DiscoveryLayout chooses between them anew
  // at each call.
  field("layout2020", &GameConfigFirebase::layout2020);
  field("layout_kvb", &GameConfigFirebase::layout_kvb);
  // GetListAllAbtest joins this list and the next one; the third, listAllAbtest_Jun2_hotUpdate,
  // takes no part in that.
  field("listAllAbtest", &GameConfigFirebase::listAllAbtest);
  field("listAllAbtest_2019Jan2", &GameConfigFirebase::listAllAbtest_2019Jan2);
  field("listAllAbtest_Jun2_hotUpdate", &GameConfigFirebase::listAllAbtest_Jun2_hotUpdate);
  field("loadingScreenConfig", &GameConfigFirebase::loadingScreenConfig);
  field("isStaticPerfectLine", &GameConfigFirebase::isStaticPerfectLine);
  field("appleMusicLink", &GameConfigFirebase::appleMusicLink);
  field("showAppleMusicButton", &GameConfigFirebase::showAppleMusicButton);
  field("oguryApiKey", &GameConfigFirebase::oguryApiKey);
  field("configPopUpSurvay", &GameConfigFirebase::configPopUpSurvay);
  field("saleSongInChart", &GameConfigFirebase::saleSongInChart);
  field("listSaleInChart", &GameConfigFirebase::listSaleInChart);
  field("OffPopularSongs3", &GameConfigFirebase::OffPopularSongs3);
  field("levelShowOnboardingAlbum", &GameConfigFirebase::levelShowOnboardingAlbum);
  field("activeRollbackData", &GameConfigFirebase::activeRollbackData);
  field("adsConfig", &GameConfigFirebase::adsConfig);
  field("forceUpdateConfig", &GameConfigFirebase::forceUpdateConfig);
  field("assetBundleConfig", &GameConfigFirebase::assetBundleConfig);
  field("globalConfig", &GameConfigFirebase::globalConfig);
  field("logV2Config", &GameConfigFirebase::logV2Config);
  field("timeNextSongPopular", &GameConfigFirebase::timeNextSongPopular);
  field("onCrossInFirstSession", &GameConfigFirebase::onCrossInFirstSession);
  field("maxTileHit", &GameConfigFirebase::maxTileHit);
  field("isActiveConditionIOS", &GameConfigFirebase::isActiveConditionIOS);
  field("termsOfUserLinkIOS", &GameConfigFirebase::termsOfUserLinkIOS);
  field("privatePolicesIOS", &GameConfigFirebase::privatePolicesIOS);
  field("enableStarCrownBar", &GameConfigFirebase::enableStarCrownBar);
  field("enable_chorus_moodchange", &GameConfigFirebase::enable_chorus_moodchange);
  field("promotionConfig", &GameConfigFirebase::promotionConfig);
  field("highValueUserContinueConfig", &GameConfigFirebase::highValueUserContinueConfig);
  field("surveySuggestionConfig", &GameConfigFirebase::surveySuggestionConfig);
  field("promotePopularSong", &GameConfigFirebase::promotePopularSong);
  field("AmazonDropVersion", &GameConfigFirebase::AmazonDropVersion);
  field("configDataABTest", &GameConfigFirebase::configDataABTest);
  field("retentionLogDay", &GameConfigFirebase::retentionLogDay);
  field("defaultConfig", &GameConfigFirebase::defaultConfig);
  field("genreConfig", &GameConfigFirebase::genreConfig);
  field("genreConfigStaging", &GameConfigFirebase::genreConfigStaging);
  field("serverParseConfig", &GameConfigFirebase::serverParseConfig);
  // The key has no trailing underscore, the member has one.
  field("sr_config", &GameConfigFirebase::sr_config_);
  field("signInWithAppleConfig", &GameConfigFirebase::signInWithAppleConfig);
  field("requireUpdateConfig", &GameConfigFirebase::requireUpdateConfig);
  field("spinoffConfig", &GameConfigFirebase::spinoffConfig);
  field("songlist_main", &GameConfigFirebase::songlist_main);
  field("songlist_ota_url", &GameConfigFirebase::songlist_ota_url);
  field("album_ota_url", &GameConfigFirebase::album_ota_url);
  field("songlist_tutorial", &GameConfigFirebase::songlist_tutorial);
  field("Countrycode", &GameConfigFirebase::Countrycode);
  field("safe_mode", &GameConfigFirebase::safe_mode);
  field("show_banner", &GameConfigFirebase::show_banner);
  field("themeShopConfig", &GameConfigFirebase::themeShopConfig);
  field("songBannerConfig", &GameConfigFirebase::songBannerConfig);
  field("showCMPPopup", &GameConfigFirebase::showCMPPopup);
  field("levelShowBottomBar", &GameConfigFirebase::levelShowBottomBar);
  // Absence has a meaning of its own: RevivePackageVariant() is then 0, ForReviveUser() is false,
  // and FreeReviveCount() and SongFailCount() both give 2.
  field("revive_package", &GameConfigFirebase::revive_package);
  field("revive_tutorial", &GameConfigFirebase::revive_tutorial);
  field("revive_ui", &GameConfigFirebase::revive_ui);
  field("open_app_ad", &GameConfigFirebase::open_app_ad);
  field("ad_song_fail", &GameConfigFirebase::ad_song_fail);
  field("fs_commercial_break_new_ui", &GameConfigFirebase::fs_commercial_break_new_ui);
  field("fs_progression", &GameConfigFirebase::fs_progression);
  field("restart_revive", &GameConfigFirebase::restart_revive);
  field("rating_pop_up", &GameConfigFirebase::rating_pop_up);
  // A number of its own. RevivePackageVariant() does not look at it but works from the type inside
  // revive_package.
  field("revive_package_variant", &GameConfigFirebase::revive_package_variant);
  field("first_free_revive_count", &GameConfigFirebase::first_free_revive_count);
  field("first_reward_revive_count", &GameConfigFirebase::first_reward_revive_count);
  field("revive_package_reward_revive_count", &GameConfigFirebase::revive_package_reward_revive_count);
  field("enableIAP", &GameConfigFirebase::enableIAP);
  field("EventPack", &GameConfigFirebase::EventPack);
  field("EventPack_Christmas", &GameConfigFirebase::EventPack_Christmas);
}

// The promotions that hold until a document brings its own. The constructor parses this text for
// every new record, so it must stay valid JSON; the line breaks inside it fall between tokens and
// do no harm.
static constexpr const char* kPromotions =
    R"({"isActive": false, "data": [{"id": "starter_pack", "count": 1}, {"id": "event_pack", "count": 3},
        {"id": "christmas_sale", "count": 1}, {"id": "special_gift", "count": 1}, {"id": "first_ads", "count": 1},
        {"id": "log_in_facebook", "count": 1}]})";

// Sets the defaults that are too long for the header. Read builds the record this way before it
// applies the document, so a document without rewardTemplate, for example, leaves kMissionRewards
// in force.
GameConfigFirebase::GameConfigFirebase()
    : demographic_data(DemographicSurvey()),
      missionTemplate1(kFirstMissions),
      missionTemplate2(kSecondMissions),
      rewardTemplate(kMissionRewards) {
  // Wrapped in a FeatureRecord, the type the member has when a document fills it, so users read
  // the default and a remote value in the same way.
  promotionConfig = FeatureRecord(Json::Parse(kPromotions).value);
}

// Takes the document by value because the first loop rewrites some of its entries; the caller's
// own copy stays as it was. The steps depend on their order: convert the texts, fill the record,
// then tidy what was filled.
std::shared_ptr<GameConfigFirebase> GameConfigFirebase::Read(Json document) {
  // Texts that hold JSON come as JSON from the remote source.
  for (const Field* field : TypeInfo::Of<GameConfigFirebase>()->fields()) {
    // The other kinds of member, such as lists, numbers and feature records, take their JSON as it
    // comes; dumping an object meant for them would hand them a text instead.
    if (field->type != &kValueType<std::string>) continue;
    Json* value = document.Find(field->name);
    // For example, longNoteHaptic sent as an object with an intensity of 0.5 becomes the text of
    // that object, which GetLongNoteHapticSetting parses again later. A value that is already text
    // is neither object nor array and passes unchanged, and a key the document lacks is skipped.
    if (value && (value->IsObject() || value->IsArray())) *value = value->Dump();
  }
  auto record = std::make_shared<GameConfigFirebase>();
  ReadJson(document, *record, {.textIsValue = true});
  // Has to follow ReadJson, so that it works on what the document put into defaultConfig and not
  // on the defaults alone.
  record->defaultConfig.ReadHapticType();
  // These are the two lists GetListAllAbtest reads. After this loop their entries have a list,
  // perhaps an empty one, and no null tests in it, so users of a record made by Read can follow
  // the pointers without asking.
  for (auto* lists : {&record->listAllAbtest, &record->listAllAbtest_2019Jan2}) {
    for (AbtestVersionModel& list : *lists) {
      if (!list.data) list.data = std::make_shared<AbTestList>();
      // Must come after the line that creates a missing list, as it dereferences the pointer.
      std::erase(*list.data, nullptr);
    }
  }
  return record;
}

// Builds the play configuration at the first call and again when the experiments have run since. A
// rebuild puts a new object in place of the old one: changes made through the returned reference
// are lost with it, so ask again instead of holding on to the reference.
NewGameplayConfig& GameConfigFirebase::MusicalizationConfig() {
  AbtestController& tests = *AbtestController::Instance();
  // Both conditions are needed: musicalizationRun_ starts at 0, so if runs() is still 0 at the
  // first call, only the null pointer shows that nothing is built yet.
  if (!musicalization_ || musicalizationRun_ != tests.runs()) {  // the player may have come into the test
    musicalization_ = std::make_shared<NewGameplayConfig>();
    musicalizationRun_ = tests.runs();
    // Option 0 is a real option and counts as being in the test; a negative number means the
    // player is not in it.
    const bool isInTest = tests.GetOptionAb(ABName::AB_MUSICALIZATION2) >= 0;
    const std::string text = isInTest ? tests.GetDataOptionAb(ABName::AB_MUSICALIZATION2) : newGameplayConfig;
    // With no text the defaults of NewGameplayConfig stand. A player in the test whose option has
    // no data therefore gets those defaults, not the document's newGameplayConfig.
    if (!text.empty()) ReadJsonText(text, *musicalization_, {.textIsValue = true});
  }
  return *musicalization_;
}

// Joins the version 2 entries of two lists and keeps the result for the life of the record, so
// lists changed after the first call have no effect. The pointer returned is not null, even when
// there are no experiments.
const std::shared_ptr<AbTestList>& GameConfigFirebase::GetListAllAbtest() {
  if (abTests_) return abTests_;
  constexpr int kVersion = 2;
  // Gives the tests of the first entry with the wanted version; further entries of that version
  // are passed over. The result is null if there is no such entry.
  const auto current = [](std::vector<AbtestVersionModel>& lists) {
    const auto found = std::find_if(lists.begin(), lists.end(), [](const AbtestVersionModel& list) {
      return list.dataVersion == kVersion;
    });
    return found == lists.end() ? nullptr : found->data;
  };
  // This shares the list with the document's entry and does not copy it, so what is appended below
  // also shows up in listAllAbtest_2019Jan2. The check at the top keeps a second call from
  // appending the same tests again.
  abTests_ = current(listAllAbtest_2019Jan2);
  if (!abTests_) abTests_ = std::make_shared<AbTestList>();
  // The older list counts only beside a newer one that has entries, of whatever version. If
  // listAllAbtest_2019Jan2 holds just a version 1 entry and listAllAbtest a version 2 entry with
  // three tests, the result is those three; if the former is empty, the result is empty too.
  if (listAllAbtest_2019Jan2.empty()) return abTests_;
  if (const std::shared_ptr<AbTestList> more = current(listAllAbtest)) {
    abTests_->insert(abTests_->end(), more->begin(), more->end());
  }
  return abTests_;
}

// A preference on the device can overrule the document: 1 forces the reward on and 0 forces it
// off. The default of -1, like any other number, leaves the decision to
// showSongRewardInBattleResult.
bool GameConfigFirebase::ShowSongRewardInBattleResult() const {
  const int forced = preferences().GetInt("GM_ShowSongRewardInBattleResult", -1);
  return forced == 0 || forced == 1 ? forced == 1 : showSongRewardInBattleResult;
}

const FeatureRecord& GameConfigFirebase::DiscoveryLayout() const {
  return ABTestManager::Instance()->ABTestKVB().enable ? layout_kvb : layout2020;
}

// Derives the variant from the package's type, which must match exactly: "song_fail" gives 1,
// "song_ap" gives 2, and a missing package or another spelling gives 0.
int GameConfigFirebase::RevivePackageVariant() const {
  if (!revive_package) return 0;
  return revive_package->type == "song_fail" ? 1 : revive_package->type == "song_ap" ? 2 : 0;
}

// The four values are filled in by position, so their order here must follow the order of
// ReviveUI's members. The colour becomes a truth value regardless of case: "Green" gives true,
// "red" gives false.
ReviveUI GameConfigFirebase::abReviveUI() const {
  if (!revive_ui) return {};
  return {EqualsIgnoreCase(revive_ui->color, "green"), revive_ui->overlay, revive_ui->tap_hint,
          revive_ui->new_ui};
}

// Returned by value, so what a caller assigns to the result does not reach the record.
TutorialFlowConfig GameConfigFirebase::tutorialFlow() const {
  return TutorialFlow.As<TutorialFlowConfig>();
}

// Lays the list over the defaults of DailyAdOffer by position. A short list leaves the rest alone:
// {10, 800} gives 10 diamonds, 800 coins and still 30 minutes. Numbers after the third are
// ignored.
GameConfigFirebase::DailyAdOffer GameConfigFirebase::dailyAdOffer() const {
  DailyAdOffer offer;
  int* const parts[] = {&offer.diamonds, &offer.coins, &offer.minutes};
  for (size_t i = 0; i < std::min(std::size(parts), DailyAdOfferReward.size()); ++i)
    *parts[i] = DailyAdOfferReward[i];
  return offer;
}

// Parses the text at each call and keeps no result, so a changed longNoteHaptic shows at once.
GameConfigFirebase::LongNoteHaptic GameConfigFirebase::GetLongNoteHapticSetting() {
  // The default is written into the member itself, which is why this method cannot be const. It
  // steps in for a wholly empty text, not for a single name missing from a text that is there.
  if (longNoteHaptic.empty()) longNoteHaptic = R"({"intensity":0.4,"sharpness":0,"interval":0.1})";
  const Json setting = Json::Parse(longNoteHaptic).value;
  const auto number = [&setting](const char* name) { return float(setting[name].AsNumber()); };
  return {number("intensity"), number("sharpness"), number("interval")};
}

// Parses tutorialSongList at the first call and keeps the record, so that TutSongList has a
// lasting object to hand out references from. A later change of the text is not seen.
const FeatureRecord& GameConfigFirebase::TutorialSongs() {
  if (!tutorialSongs_) {
    tutorialSongs_ = std::make_shared<FeatureRecord>(Json::Parse(tutorialSongList).value);
  }
  return *tutorialSongs_;
}

// Asks a switch of ABTestManager and reads no member of the record, so a document has no influence
// on it.
bool GameConfigFirebase::useFacebookLogin() {
  return ABTestManager::IsForcedOn("GM_useFacebookLogin");
}

// The callback is moved into the one given to the source, so it outlives this call. It may be
// empty.
void GameConfigFirebase::Fetchdata(std::function<void(bool)> completed) {
  remoteSource().Fetch([completed = std::move(completed)] {
    // Asked inside the callback because the outcome is known only once the fetch has ended.
    const bool success = remoteSource().LastFetchSucceeded();
    LogInfo(success ? "Fetch completed successfully!" : "Fetch encountered an error.");
    if (completed) completed(success);
  });
}

// Gives the document's tags in their order, followed by those of the three fixed tags that are not
// among them. These three are thus shown whatever the document says.
std::vector<std::string> GameConfigFirebase::GetLogV2Config() const {
  std::vector<std::string> tags;
  // Trimming matters for the search below: in "A, B" the second tag would keep its leading blank,
  // and a fixed tag written like that would not be recognised and would be added a second time.
  for (const std::string& tag : Split(logV2Config, ',')) tags.emplace_back(Trim(tag));
  for (const char* always : {LogV2Type::DEV, LogV2Type::EVENT_ANALYTICS, LogV2Type::LOG_CONFIG}) {
    if (std::find(tags.begin(), tags.end(), always) == tags.end()) tags.emplace_back(always);
  }
  return tags;
}
