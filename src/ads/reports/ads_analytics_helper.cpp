/*
 * Turns the ad events of AdsV2 into analytics, mostly twice over: as a named event with
 * parameters, and as a category with a status for attribution. While the component is enabled,
 * HandleTrackingEvent receives the events and passes them by type to the reports for
 * interstitials, rewarded videos or banners. INTER_SHOW_CALLED has to come before the other events
 * of a showing, since it renews the id and the set that holds back repeats. Running totals lie in
 * preferences, and the song of a video is read from AdHelper and cleared there when the video
 * fails or closes.
 */
#include "ads/reports/ads_analytics_helper.h"

#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "analytics/analytics_helper.h"
#include "analytics/event_pairs.h"
#include "analytics/log_action_service.h"
#include "analytics/playback_session.h"
#include "base/game_const.h"
#include "catalogue/config_cosmetics_shop.h"
#include "catalogue/songs/config_song_data_item.h"
#include "config/country/geo_location_manager.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "playerdata/player_data_service.h"
#include "session/discovery_state.h"
#include "session/global_service.h"

using orv::AdsEvent;
using orv::AdsEventType;
using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::Connection;
using Orvane::Utils::IfAny;
using Orvane::Utils::Param;
using Orvane::Utils::ParamValue;

DESCRIBE(AdsAnalyticsHelper) {}

namespace {

constexpr const char* kInterstitials = "af_interstitial_ads";
constexpr const char* kVideos = "af_video_reward_ads";

AnalyticsHelper& AdFacade() {
  return AnalyticsHelper::Instance();
}

void SendAdEvent(const std::string& name, Params params) {
  AdFacade().LogNormalAnalyticMultipleKeyValue(name, std::move(params));
}

// Whatever the facade's switch says.
void TellAttribution(const std::string& name, const TextMap& values = {}) {
  analyticsSinks().attribution.logEvent(name, values);
}

// ---- What the events carry

Param Location() {
  return {"location", std::string(EnumName(Cantrels::SceneManager::Instance()->SceneLocation()))};
}

// Counts the event, also when it isn't sent in the end.
Param Accumulated(const std::string& event) {
  // The event carries the count from before it was raised: a stored 3 is sent as 3 and becomes 4.
  // Each call raises it, so call this once for each event that is built.
  const int count = AdFacade().GetAccumulatedCount(event, 1);
  AdFacade().SetAccummulatedCount(event, count + 1);
  return {"accumulated_count", count};
}

Params SongOf(const SongRow& song) {
  // Without a song the name and unlock type are left out altogether, not sent empty. VideoPairs
  // has to allow for that when it looks for the unlock type.
  if (!song) return {{"song_qrd_id", ""}};
  return {{"song_qrd_id", ""},
          {"song_name", song->NameForEvents()},
          {"song_unlock_type", AnalyticsHelper::ConvertSongUnlockType(song)}};
}

Params PlayedSong() {
  return SongOf(GlobalService::Instance()->CurrentSongPlay());
}

Param SourceOf(const AdsEvent& event) {
  return {"ad_source", event.adSource};
}

// Returns the count with this one included: a stored 4 becomes 5, and 5 comes back. It doesn't
// save the preferences itself.
int RaiseCount(const char* preference) {
  const int count = preferences().GetInt(preference) + 1;
  preferences().SetInt(preference, count);
  return count;
}

// ---- The two ways of an event

TextMap AttributionOf(const std::string& network, const char* status) {
  // Yields country, content and status in that order. An empty network drops af_content; otherwise
  // it goes in lower case, but for the one network that has a short name of its own.
  TextMap values{{"af_country", GeoLocationManager::GetCountryCode()}};
  if (!network.empty())
    values.push_back({"af_content", network == "IronSource" ? "ironsrc" : ToLower(network)});
  values.push_back({"af_status", status});
  return values;
}

void SendBoth(const std::string& name, const char* category, const char* status, const char* idName,
              const std::string& network, const std::string& placement, Params params) {
  // "from" holds the placement, and the network goes under idName, which is "From" for
  // interstitials and "adsid" for videos. An interstitial thus has two keys that differ only in
  // case and must stay apart.
  params.push_back({"from", IfAny(placement)});
  params.push_back({idName, IfAny(network)});
  SendAdEvent(name, std::move(params));
  AdFacade().LogAFAnalyticDic(category, AttributionOf(network, status));
}

// Videos have names of their own for two places.
void SendVideo(const AdsEvent& event, const std::string& name, const char* status, Params params,
               bool hasPlacement = true, const char* category = kVideos) {
  const std::string placement = hasPlacement ? event.placementId : "";
  const bool isMultiRevive = std::ranges::count(params, Param{"reward", "multi_revive"});
  for (Param& param : params) {
    if (param.name != "location") continue;
    // This has to come before the next test: a multi_revive takes its placement as the location,
    // and if that placement is "revive" it too ends up as "death_screen".
    if (isMultiRevive) param.value = placement;
    if (param.value == ParamValue("revive")) param.value = "death_screen";
  }
  SendBoth(name, category, status, "adsid", event.adsNetworkId, placement, std::move(params));
}

// What a video is watched for. `unlocked` counts the one that was just seen.
Params VideoPairs(const AdsEvent& event, const std::string& name, bool hasSession, int unlocked = 0) {
  PlayerDataService& player = *PlayerDataService::Instance();
  // Raised ahead of the branches, so a videoads_show_notready from the shop raises its count as
  // well, although that event doesn't carry it.
  const Param count = Accumulated(name);
  const Params place{Connection(), Location()};
  const Param reward{"reward", AdHelper::Instance()->CurrentVideoAdReward()};
  if (event.placementId == "shop") {
    Params cosmetic;
    // Only a request that names a cosmetic brings these pairs; for others in the shop they are
    // missing.
    if (const auto& chosen = AdHelper::Instance()->Asked().cosmetic) {
      // With a stored progress of 2, videoads_finish passes 1 as `unlocked` and reports 3, while a
      // click on the same video reports 2.
      const int watched = Profile().ShopData().GetItemProgress(chosen->id);
      cosmetic = {{"unlock_cost", chosen->amount},
                  {"unlock_progress", float(watched + unlocked)},
                  {"cosmetic_id", chosen->id}};
    }
    // The order of the pairs depends on the event: count, cosmetic, reward for the opening, but
    // reward, count, cosmetic for the rest.
    if (event.type == AdsEventType::REWARD_ADS_OPEN) return place + Params{count} + cosmetic + Params{reward};
    const bool isCounted = event.type != AdsEventType::REWARD_ADS_SHOW_NOTREADY;
    return place + (isCounted ? Params{reward, count} : Params{reward}) + cosmetic;
  }
  if (event.placementId == "songpack_reward")
    return place + Params{{"reward", player.NumSongUnlockTracking()},
                          count,
                          {"song_name", player.songNameUnlockTracking},
                          {"song_id", player.songIdUnlockTracking}};
  Params pairs = place + Params{count} + SongOf(SongOfVideo());
  if (hasSession) {
    // The session id goes in just before the unlock type. Without a song there is no such pair,
    // the search gives the end, and the insertion becomes an append, which is still valid.
    const auto type = std::ranges::find(pairs, "song_unlock_type", &Param::name);
    pairs.insert(type, {"song_session_id", GetSongSessionId(false)});
  }
  pairs.push_back(reward);
  return pairs;
}

}  // namespace

// The song set for the rewarded ad goes before the one being played. A song left over from an
// earlier video would therefore be named for the next one, which is why ReportRewarded clears it.
SongRow SongOfVideo() {
  const SongRow& rewarded = AdHelper::Instance()->rewardedSongData;
  return rewarded ? rewarded : GlobalService::Instance()->CurrentSongPlay();
}

// The id of the play that is going on. Interstitials allow the previous play too, so an ad shown
// after a song has ended can still be tied to it; videos pass false and get an empty id in that
// case.
std::string GetSongSessionId(bool canGetPrevious) {
  const GlobalService& session = *GlobalService::Instance();
  if (session.CurrentSessionSongPlay()) return session.CurrentSessionSongPlay()->GUID();
  if (canGetPrevious && session.PreviousSessionSongPlay()) return session.PreviousSessionSongPlay()->GUID();
  return "";
}

void AdsAnalyticsHelper::OnEnabled() {
  // Removing first keeps a second enabling from adding the handler twice, which would report each
  // event twice.
  OnDisabled();
  orv::AdsV2::eventHook().Add(this, &AdsAnalyticsHelper::HandleTrackingEvent);
}

void AdsAnalyticsHelper::OnDisabled() {
  orv::AdsV2::eventHook().Remove(this, &AdsAnalyticsHelper::HandleTrackingEvent);
}

// The tests rely on the order of the values in AdsEventType and on their own order: the narrow
// cases stand before the wide ranges that might take them in. Whatever no test catches goes to the
// rewarded ads, so a new value must be placed in the range of its own kind.
void AdsAnalyticsHelper::HandleTrackingEvent(const AdsEvent& event) {
  using enum AdsEventType;
  if (event.type == INTER_SHOW_CALLED) return NewInterstitialSession();
  if (event.type >= INTER_REQUEST && event.type <= INTER_LOAD_FAILED) return ReportRequest(event);
  if (event.type <= INTER_CLICK || event.type == INTER_SHOW_READY || event.type == INTER_SHOW_NOTREADY)
    return ReportInterstitial(event);
  if (event.type >= BANNERADS_REQUEST) return ReportBanner(event);
  ReportRewarded(event);
}

// ---- Ads that fill the screen

void AdsAnalyticsHelper::NewInterstitialSession() {
  // Id and set change together, so that the events with one ads_session_id are those of one
  // showing. If the set weren't emptied, names sent for an earlier ad would be held back for the
  // next.
  interSessionId_ = NewGuid();
  sentInSession_.clear();
}

void AdsAnalyticsHelper::ReportRequest(const AdsEvent& event) {
  const bool isRequest = event.type == AdsEventType::INTER_REQUEST;
  const bool isSuccess = event.type == AdsEventType::INTER_LOAD_SUCCESS;
  // Anything in the request range that is neither the request nor its success is named as a
  // failure.
  const char* const name = isRequest   ? "fullads_request"
                           : isSuccess ? "fullads_request_success"
                                       : "fullads_request_failed";
  const auto tellAttribution = [&](const char* status) {
    TextMap values = AttributionOf(event.adsNetworkId, status);
    std::ranges::sort(values);  // the content first
    AdFacade().LogAFAnalyticDic(kInterstitials, std::move(values));
  };
  // Attribution hears of a request before the event goes out and of a success after it; a failure
  // isn't told to attribution at all.
  if (isRequest) tellAttribution("ads_request");
  SendAdEvent(name, {Connection(),
                     Location(),
                     Accumulated(name),
                     {"From", IfAny(event.adsNetworkId)},
                     {"Response_Time", isRequest ? ParamValue() : event.responseTime},
                     {"Retry_Count", event.retryCount},
                     SourceOf(event)});
  if (isSuccess) tellAttribution("ads_request_success");
}

// An event goes out once for each ad that was asked for.
void AdsAnalyticsHelper::InterOnce(const AdsEvent& event, const Text& name, const char* status,
                                   Params params) {
  // insert() gives true only for a name not yet in the set. The caller has built the params by
  // then, so a repeat that is held back has still raised its accumulated count.
  if (sentInSession_.insert(name).second)
    SendBoth(name, kInterstitials, status, "From", event.adsNetworkId, "", std::move(params));
}

void AdsAnalyticsHelper::ReportInterstitial(const AdsEvent& event) {
  using enum AdsEventType;
  // Building the pairs raises the count of `name`, so it must be the name of the event they are
  // sent with.
  const auto pairs = [](const char* name) {
    return Params{Connection(), Location(), Accumulated(name)} + PlayedSong();
  };
  const Param play{"song_session_id", GetSongSessionId(true)},
      session{"ads_session_id", IfAny(interSessionId_)};
  switch (event.type) {
    case INTER_SHOW_READY:
      // Bypasses InterOnce: it goes out each time, and attribution doesn't hear of it.
      return SendAdEvent("fullads_show_ready", pairs("fullads_show_ready") + Params{SourceOf(event)});
    case INTER_SHOW_NOTREADY:
      return InterOnce(event, "fullads_show_notready", "ads_show_notready",
                       pairs("fullads_show_notready") + Params{play, session, SourceOf(event)});
    case INTER_OPEN:
      // Stands outside InterOnce, as do the user action and FullAds_Show_total below: a second
      // INTER_OPEN in one showing raises these again, while fullads_show goes out once.
      CountInterstitial();
      LogActionService::Instance()->LogUserShowFullScreenAds();
      InterOnce(event, "fullads_show", "ads_show",
                pairs("fullads_show") + Params{play, session, SourceOf(event)});
      SendAdEvent("FullAds_Show_total", {{"placement", AdHelper::Instance()->fullads_call_from_scene}});
      return AdHelper::FireEventCountImpTotal(false);
    case INTER_SHOW_SUCCESS: {
      // Counts ads that were shown successfully, whereas COUNTADS counts opened ones, so the two
      // may drift apart.
      const std::string seen = std::to_string(RaiseCount("INC_FULL_ADS"));
      AdFacade().AddFirebaseUserProperties("FAd", seen);
      AdFacade().LogAFAnalyticDic(
          "af_interstitial_ads_seen",
          {{"af_quantity", seen}, {"af_country", GeoLocationManager::GetCountryCode()}});
      return InterOnce(event, "fullads_finish", "ads_finish",
                       pairs("fullads_finish") + Params{SourceOf(event)});
    }
    case INTER_SHOW_FAILED:
      // Two events for one failure. InterOnce goes by name, so neither holds back the other.
      InterOnce(event, "FullAds_Expired", "ads_expired", {{"status", Connection().value}});
      return InterOnce(event, "fullads_show_failed", "ads_show_fail",
                       pairs("fullads_show_failed") + Params{play, {"error_code", event.errorCode}, session});
    case INTER_SHOW_EXPIRED: return InterOnce(event, "FullAds_Show_Expired", "ads_show_expired", {});
    case INTER_SCHEDULE_CHECK_EXPIRED:
      return InterOnce(event, "FullAds_Schedule_Check_Expired", "ads_schedule_check_expired", {});
    case INTER_CLICK: {
      LogActionService::Instance()->LogUserClickAdsInstead();
      InterOnce(event, "fullads_click", "ads_click", pairs("fullads_click"));
      const auto& counted = GameConst::LOG_ADS_CLICK_LIST;
      // Reached on each click, while the fullads_click above goes out once a showing.
      return AdFacade().LogEventWithNumber("fullads_click", "pref_fullads_click_counter",
                                           std::vector<int>(counted.begin(), counted.end()),
                                           {{"From", IfAny(event.adsNetworkId)}});
    }
    default: return;
  }
}

void AdsAnalyticsHelper::CountInterstitial() const {
  constexpr int kMilestones[] = {10, 20, 30, 50, 75, 100};
  const int count = RaiseCount("COUNTADS");
  if (std::ranges::count(kMilestones, count)) TellAttribution("Interstitial_Ads_" + std::to_string(count));
  // The number in the name is one below the count: the third ad sends full_ads_show_min_2, the
  // fourth full_ads_show_min_3. Each test is for equality, so going past a number sends nothing
  // more.
  if (count == 4) TellAttribution("full_ads_show_min_3");
  if (count == 3) TellAttribution("full_ads_show_min_2");
  preferences().Save();
}

// ---- Ads for a reward

void AdsAnalyticsHelper::ReportRewarded(const AdsEvent& event) {
  using enum AdsEventType;
  // A reference, so setting it to null below clears the song in AdHelper itself.
  SongRow& rewardedSong = AdHelper::Instance()->rewardedSongData;
  const Param duration{"duration", event.responseTime}, source = SourceOf(event);
  switch (event.type) {
    case REWARD_ADS_REQUEST:
      return SendVideo(event, "VideoAds_Request", "ads_request_start", {source}, false);
    case REWARD_ADS_LOAD_SUCCESS:
      return SendVideo(event, "VideoAds_Request_Success", "ads_request_finish", {duration, source});
    case REWARD_ADS_LOAD_FAILED:
      return SendVideo(event, "VideoAds_Request_Failed", "ads_request_failed", {duration, source}, false);
    case REWARD_ADS_SHOW_READY: return SendVideo(event, "videoads_show_ready", "ads_show_ready", {source});
    case REWARD_ADS_SHOW_NOTREADY: {
      // Only the copy loses its network, so "adsid" and af_content name none. VideoPairs and the
      // source still work from the event as it came.
      AdsEvent ofNobody = event;
      ofNobody.adsNetworkId.clear();
      SendVideo(ofNobody, "videoads_show_notready", "ads_show_notready",
                VideoPairs(event, "videoads_show_notready", true) + Params{source});
      // Cleared after the sending, because VideoPairs reads it through SongOfVideo. The shop and
      // the song pack don't report that song, and there it is left alone.
      if (event.placementId != "shop" && event.placementId != "songpack_reward") rewardedSong = nullptr;
      return;
    }
    case REWARD_ADS_OPEN: return ReportRewardedOpen(event);
    case REWARD_ADS_SHOW_FAILED:
      SendVideo(event, "videoads_show_failed", "ads_error",
                VideoPairs(event, "videoads_show_failed", true) + Params{source});
      rewardedSong = nullptr;
      return;
    case REWARD_ADS_CLICK: {
      // Clicks on videos for a song have an attribution category of their own; those of the shop
      // and the song pack stay in the general one.
      const bool isOfSong = event.placementId != "shop" && event.placementId != "songpack_reward";
      SendVideo(event, "videoads_click", "ads_inads_click",
                VideoPairs(event, "videoads_click", false) + Params{source}, true,
                isOfSong ? "af_video_reward_inads_click" : kVideos);
      const auto& counted = GameConst::LOG_VIDEOADS_INAD_CLICK_LIST;
      return AdFacade().LogEventWithNumber(
          "videoads_click", "pref_videoads_inad_click", std::vector<int>(counted.begin(), counted.end()),
          {{"from", IfAny(event.placementId)}, {"adsid", IfAny(event.adsNetworkId)}});
    }
    case REWARD_ADS_REWARD_RECEIVED:
      // The 1 adds the video just seen to the cosmetic's progress. The song isn't cleared here but
      // at REWARD_ADS_CLOSE.
      return SendVideo(event, "videoads_finish", "ads_finish",
                       VideoPairs(event, "videoads_finish", false, 1) + Params{source});
    case REWARD_ADS_CLOSE:
      SendVideo(event, "VideoAds_Cancel", "ads_closed", {source});
      rewardedSong = nullptr;
      return;
    default: return;
  }
}

void AdsAnalyticsHelper::ReportRewardedOpen(const AdsEvent& event) {
  // 5, 10 and 15 stand in both lists: the tenth video sends Video_Ads_10 both ways, the twentieth
  // only as a plain event.
  constexpr int kMilestones[] = {2, 3, 5, 10, 15, 20, 30}, kForAttribution[] = {5, 10, 15};
  constexpr int kNumbered = 5;  // the first ones of an install
  constexpr const char* kCounted = "accumulate_count_videoads_show";
  constexpr const char* kRevives = "videoads_show_revive";
  const Params start{{"category", IfAny(discoveryState().DiscoverySection)}, SourceOf(event)};
  const bool isOfPack = event.placementId == "songpack_reward";
  // For a song pack the category and the source are left out here, though the numbered event
  // further down has them for that placement too.
  SendVideo(event, "videoads_show", "ads_show",
            (isOfPack ? Params() : start) + VideoPairs(event, "videoads_show", true));
  if (Cantrels::SceneManager::Instance()->SceneLocation() == SceneLocationForAnalytics::revive) {
    // Starts at 1 and is raised after the test, so it holds the number of the present video: the
    // first finds 1 and stores 2, and the third finds 3 and sends the event.
    const int revives = preferences().GetInt(kRevives, 1);
    if (revives == 3) TellAttribution("videoads_show_revive_min2");
    preferences().SetInt(kRevives, revives + 1);
  }
  // With 4 stored this sends videoads_show_5 and stores 5; after that the test fails for good, so
  // the numbered names end at 5.
  if (preferences().GetInt(kCounted) < kNumbered) {
    const std::string number = std::to_string(RaiseCount(kCounted));
    SendBoth("videoads_show_" + number, kVideos, "ads_show", "adsid", event.adsNetworkId, event.placementId,
             start);
  }
  LogActionService::Instance()->LogVideoReward();
  // A total of its own, which goes on rising after the numbered events have ended. Both milestone
  // lists and the "RAd" property use it.
  const int seen = RaiseCount("INC_VIDEO_ADS");
  const std::string quantity = std::to_string(seen);
  if (std::ranges::count(kMilestones, seen)) SendAdEvent("Video_Ads_" + quantity, {});
  if (std::ranges::count(kForAttribution, seen))
    AdFacade().LogAFAnalytic("Video_Ads_" + quantity, "af_quantity", quantity);
  AdFacade().AddFirebaseUserProperties("RAd", quantity);
  AdFacade().LogAFAnalyticDic(
      "af_video_reward_ads_seen",
      {{"af_quantity", quantity}, {"af_country", GeoLocationManager::GetCountryCode()}});
  SendAdEvent("VideoAds_Show_total", {{"placement", event.placementId}});
  AdHelper::FireEventCountImpTotal(true);
}

// ---- Banners

void AdsAnalyticsHelper::ReportBanner(const AdsEvent& event) {
  using enum AdsEventType;
  const ParamValue network = IfAny(event.adsNetworkId);
  const Param online{"status", Connection().value};
  // `last` is passed by reference, so that ready and show each keep their own time and don't hold
  // each other back.
  const auto sendRarely = [&](const char* name, LocalTime& last) {
    constexpr int64_t kPause = 10'000'000;  // a second, in ticks
    const LocalTime now = Time().LocalNow();
    // A dropped event doesn't move `last`. With one every 0.4 seconds, those at 0.4 and 0.8 after
    // the last one sent are dropped and the one at 1.2 goes out; if drops counted, such a stream
    // would never get through.
    if (now.ticks - last.ticks <= kPause) return;
    last = now;
    SendAdEvent(name, {{"adsid", network}});
  };
  switch (event.type) {
    case BANNERADS_REQUEST:
      return SendAdEvent("bannerads_request",
                         {{"adsid", network}, {"retry_count", event.retryCount}, online});
    case BANNERADS_REQUEST_FAILED:
      return SendAdEvent("bannerads_request_failed", {{"adsid", network},
                                                      {"retry_count", event.retryCount},
                                                      {"response_time", event.responseTime},
                                                      online});
    case BANNERADS_REQUEST_SUCCESS:
      // The keys are spelled unlike those of the request and its failure: "From" in place of
      // "adsid", and capitals in the other two.
      return SendAdEvent("bannerads_request_success", {{"From", network},
                                                       {"Retry_Count", event.retryCount},
                                                       {"Response_Time", event.responseTime},
                                                       online});
    case BANNERADS_READY: return sendRarely("bannerads_ready", lastBannerReady_);
    case BANNERADS_NOT_READY: return SendAdEvent("bannerads_not_ready", {{"adsid", network}});
    case BANNERADS_SHOW: return sendRarely("bannerads_show", lastBannerShow_);
    case BANNERADS_CLICK: return SendAdEvent("bannerads_click", {{"adsid", network}});
    default: return;
  }
}
