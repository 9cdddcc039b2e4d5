/*
 * Turns one earned ad into an impression event for the mobile analytics and a revenue record plus
 * event for the attribution service. Both entry points build the same facts twice, as typed params
 * for the first and as texts for the second, then hand them to SendImpression and SendRevenue.
 * They write to the sinks directly and not through the analytics dispatch, so the ids sent are the
 * ones put in here. Song details join only the ads of the mediation, the local event table only
 * some ads of the second service.
 */
#include "ads/reports/impression_reports.h"

#include "ads/ad_helper.h"
#include "ads/reports/ads_analytics_helper.h"
#include "analytics/analytics_helper.h"
#include "analytics/event_pairs.h"
#include "base/preference_keys.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "playerdata/database/sqlite_tables.h"
#include "playerdata/player_data_service.h"

using Orvane::Utils::ParamValue;

namespace {

constexpr const char* kImpression = "ad_impression";

std::string StoredDeviceId() {
  return preferences().GetText(PreferenceKey::kDeviceId);
}

// What song the ad belongs to.
TextMap GetSongAddingParams(const std::string& adUnit) {
  const bool isRewarded = adUnit == "rewarded_video";
  // A banner or any other format belongs to no song and adds nothing to either list.
  if (!isRewarded && adUnit != "interstitial") return {};
  // An interstitial may carry the id of the last play; a rewarded video passes false and gets only
  // that of a current one.
  TextMap values{{"song_session_id", GetSongSessionId(!isRewarded)}};
  const AdHelper& ads = *AdHelper::Instance();
  // A pack's names and reward come from what the player data noted for the unlock, so this case
  // returns before SongOfVideo is asked and no name appears twice.
  if (isRewarded && ads.GetTypeReward() == TypeReward::SongPackReward) {
    PlayerDataService& player = *PlayerDataService::Instance();
    values.push_back({"song_name", player.songNameUnlockTracking});
    values.push_back({"song_id", player.songIdUnlockTracking});
    values.push_back({"reward", player.NumSongUnlockTracking()});
    return values;
  }
  // Without a song the session id still goes out, and a rewarded video still names its reward.
  if (const SongRow song = SongOfVideo()) {
    values.push_back({"song_name", song->NameForEvents()});
    values.push_back({"song_id", song->IdToString()});
  }
  if (isRewarded) values.push_back({"reward", ads.CurrentVideoAdReward()});
  return values;
}

// One impression leaves as two events with the same params; a change to the params reaches both.
void SendImpression(const Params& params) {
  for (const char* const name : {kImpression, "ad_impression_orv"})
    analyticsSinks().mobile.logEvent(name, params);
}

// The revenue record and the plain event are separate calls, and both get the same values.
void SendRevenue(const std::string& network, const char* mediation, double revenue,
                 const std::string& currency, const TextMap& values) {
  analyticsSinks().attribution.logAdRevenue(network, mediation, revenue, currency, values);
  analyticsSinks().attribution.logEvent(kImpression, values);
}

}  // namespace

void ImpressionDataReadyEvent(const AdImpression& impression) {
  constexpr const char* kMediation = "IronSource";
  constexpr const char* kDollars = "USD";
  if (!impression.revenue) return;
  const std::string install = analyticsSinks().attribution.deviceId();
  const TextMap song = GetSongAddingParams(impression.adUnit);
  Params params{{"ad_platform", "ironSource"},
                {"ad_source", impression.adNetwork},
                {"ad_unit_name", impression.instanceName},
                {"ad_format", impression.adUnit},
                {"currency", kDollars},
                {"value", *impression.revenue},
                {"appsflyerid", install},
                {"orv_device_id", StoredDeviceId()},
                {"ad_placement", impression.adUnit}};
  TextMap values{{"ad_unit_name", impression.instanceName},
                 {"appsflyerid", install},
                 {"orv_device_id", StoredDeviceId()},
                 {"monetizationNetwork", impression.adNetwork},
                 {"mediationNetwork", kMediation},
                 {"eventRevenue", ToText(*impression.revenue)},
                 {"revenueCurrency", kDollars},
                 {"ad_placement", impression.adUnit}};
  // The song's pairs are added to both lists, so the two services can tell the same song from the
  // same ad.
  for (const auto& [name, value] : song) params.push_back({name, value});
  values.insert(values.end(), song.begin(), song.end());
  SendImpression(params);
  SendRevenue(impression.adNetwork, kMediation, *impression.revenue, kDollars, values);
}

void ReportPaidAd(const PaidAd& ad, int64_t micros, const std::string& currency) {
  constexpr const char* kPlatform = "googleAdMob";
  constexpr const char* kMediation = "GoogleAdMob";
  // From millionths to whole units: 2500 micros become 0.0025.
  const double revenue = double(micros) * 0.000001;
  const std::string install = analyticsSinks().attribution.deviceId();
  Params params{{"appsflyerid", install},   {"ad_unit_name", ad.format}, {"ad_platform", kPlatform},
                {"ad_format", ad.format},   {"currency", currency},      {"value", revenue},
                {"ad_placement", ad.format}};
  // Here the unit name and placement come from ad.placement, while the params above use ad.format
  // for both.
  TextMap values{{"appsflyerid", install},           {"orv_device_id", StoredDeviceId()},
                 {"monetizationNetwork", kPlatform}, {"mediationNetwork", kMediation},
                 {"eventRevenue", ToText(revenue)},  {"revenueCurrency", currency},
                 {"ad_placement", ad.placement},     {"ad_unit_name", ad.placement}};
  if (!ad.location.empty()) {
    params.push_back({"location", ad.location});
    values.push_back({"location", ad.location});
  }
  SendImpression(params);
  SendRevenue(kPlatform, kMediation, revenue, currency, values);
  // The impression is stored first and the count of ten is checked after it, so this ad is already
  // in the table by then. The values are copied into shared params because that is the form the
  // table takes.
  if (!ad.countsForTenAds) return;
  const auto kept = std::make_shared<Params>();
  for (const auto& [name, value] : values) kept->push_back({name, value});
  SQLiteTableEvent::Insert(kImpression, kept);
  Orvane::Utils::AnalyticsHelper::Instance().Check10AdsCondition();
}
