// What is reported of each ad event: names, parameters and their order.

#include "ads/ad_helper.h"
#include "ads/ads_v2.h"
#include "ads/played_ads.h"
#include "ads/reports/ads_analytics_helper.h"
#include "ads/reports/impression_reports.h"
#include "analytics/playback_session.h"
#include "catalogue/songs/config_song_data_item.h"
#include "engine/data/text.h"
#include "engine/files/preferences.h"
#include "navigation/scene_manager.h"
#include "services/local_sink.h"
#include "session/global_service.h"

using namespace orv;
using enum AdsEventType;
using testing::Contains;
using testing::ElementsAre;

namespace {

using Lines = std::vector<std::string>;

// Sends single ad events through the hook and turns what the local sink received into lines of
// text. A test can then compare names, parameters and their order in one go.
struct AdReports : PlayedAds {
  AdReports() {
    // Lets the app start and load its ads. That already counts requests, so the two counters are
    // deleted below and the first reported event carries accumulated_count=1 again.
    app.run(3);
    song->id = 7;
    song->songName = "Winter";
    GlobalService::Instance()->SetCurrentSongPlay(song);
    for (const char* event : {"fullads_request", "fullads_request_success"})
      preferences().Delete(std::string("accumulated_count_") + event);
    // Throws away what the start reported.
    Told();
  }
  // "event name=value ...", without the ids that every event carries.
  static Lines Told() {
    // One line for each event, user property or revenue since the last call; the sink is emptied
    // at the end, so nothing is told twice.
    Lines lines;
    for (const SinkRecord& record : localSink().records()) {
      if (record.kind != "event" && record.kind != "user_property" && record.kind != "revenue") continue;
      std::string line = (record.sink == "attribution" ? "to attribution: " : "") + record.name;
      for (const Orvane::Utils::Param& param : record.params) {
        // Besides the ids left out here, the value of ads_session_id is replaced by "*", since a
        // test can't know it beforehand but should see that it is there.
        if (!param.name.starts_with("orv_") && param.name != "appsflyerid")
          line += " " + param.name + "=" + (param.name == "ads_session_id" ? "*" : param.value.ToText());
      }
      lines.push_back(line);
    }
    localSink().clear();
    return lines;
  }
  static Lines Report(AdsEventType type) {
    // INTER_SHOW_READY lies within this range of the enumeration although it belongs to the full
    // ads, so it is taken out by name. The placement "reborn" is thus given to video events alone.
    const bool isVideo =
        type >= REWARD_ADS_REQUEST && type <= REWARD_ADS_SHOW_NOTREADY && type != INTER_SHOW_READY;
    AdsV2::eventHook()({.type = type,
                        .adsNetworkId = "IronSource",
                        .responseTime = 0.5f,
                        .retryCount = 2,
                        .adSource = "House",
                        .placementId = isVideo ? "reborn" : "",
                        .errorCode = 5});
    return Told();
  }
  const std::shared_ptr<ConfigSongDataItem> song = std::make_shared<ConfigSongDataItem>();
};

// The pairs that most events begin with.
const std::string kPlace = " connection=online location=home accumulated_count=1";
const std::string kSong = " song_qrd_id= song_name=Winter song_unlock_type=default";
// Like kSong, but with the session id between name and unlock type. Since order is compared, the
// two can't be merged.
const std::string kVideoSong = " song_qrd_id= song_name=Winter song_session_id= song_unlock_type=default";

std::string Attributed(const char* category, const char* status,
                       const char* network = " af_content=ironsrc") {
  // `network` is a whole pair with its leading space, so an empty text leaves the pair out, as for
  // a video that wasn't ready. The requests of full ads put af_content first and are therefore
  // written out in the table.
  return std::string("to attribution: ") + category + " af_country=us" + network + " af_status=" + status;
}
std::string Full(const char* status) {
  return Attributed("af_interstitial_ads", status);
}
std::string Video(const char* status) {
  return Attributed("af_video_reward_ads", status);
}

TEST_F(AdReports, HaveTheirNamesAndPairsInOrder) {
  const std::string to = "to attribution: ", inter = " ad_source=House From=IronSource";
  // Mind the capitals: in the lines of full ads "From" is the network, while in those of videos
  // "from" is the placement and "adsid" the network.
  const std::string video = " ad_source=House from=reborn adsid=IronSource",
                    session = " song_session_id= ads_session_id=*";
  const std::string load = " From=IronSource Response_Time=0.5 Retry_Count=2 ad_source=House";
  const std::string banner = " retry_count=2 status=online";
  // The rows run in this order within one app and build on each other. Counted lines such as
  // "imp_is quantity=1" hold for the first event of their type, and the second BANNERADS_SHOW is
  // silent because it follows the first at once.
  const struct {
    AdsEventType type;
    Lines told;
  } rows[] = {
      {INIT_END, {}},
      {INTER_REQUEST,
       {to + "af_interstitial_ads af_content=ironsrc af_country=us af_status=ads_request",
        "fullads_request" + kPlace + " From=IronSource Retry_Count=2 ad_source=House"}},
      {INTER_LOAD_SUCCESS,
       {"fullads_request_success" + kPlace + load,
        to + "af_interstitial_ads af_content=ironsrc af_country=us af_status=ads_request_success"}},
      {INTER_LOAD_FAILED, {"fullads_request_failed" + kPlace + load}},
      {INTER_SHOW_CALLED, {}},
      {INTER_SHOW_READY, {"fullads_show_ready" + kPlace + kSong + " ad_source=House"}},
      {INTER_SHOW_NOTREADY,
       {"fullads_show_notready" + kPlace + kSong + session + inter, Full("ads_show_notready")}},
      {INTER_OPEN,
       {"fullads_show" + kPlace + kSong + session + inter, Full("ads_show"),
        "FullAds_Show_total placement=result", "imp_is quantity=1"}},
      {INTER_SHOW_SUCCESS,
       {"FAd value=1", to + "af_interstitial_ads_seen af_quantity=1 af_country=us",
        "fullads_finish" + kPlace + kSong + inter, Full("ads_finish")}},
      {INTER_SHOW_FAILED,
       {"FullAds_Expired status=online From=IronSource", Full("ads_expired"),
        "fullads_show_failed" + kPlace + kSong +
            " song_session_id= error_code=5 ads_session_id=* From=IronSource",
        Full("ads_show_fail")}},
      {INTER_SHOW_EXPIRED, {"FullAds_Show_Expired From=IronSource", Full("ads_show_expired")}},
      {INTER_SCHEDULE_CHECK_EXPIRED,
       {"FullAds_Schedule_Check_Expired From=IronSource", Full("ads_schedule_check_expired")}},
      {INTER_CLICK,
       {"fullads_click" + kPlace + kSong + " From=IronSource", Full("ads_click"),
        "fullads_click_1 From=IronSource"}},
      {INTER_CLOSE, {}},
      {REWARD_ADS_REQUEST, {"VideoAds_Request ad_source=House adsid=IronSource", Video("ads_request_start")}},
      {REWARD_ADS_LOAD_SUCCESS,
       {"VideoAds_Request_Success duration=0.5" + video, Video("ads_request_finish")}},
      {REWARD_ADS_LOAD_FAILED,
       {"VideoAds_Request_Failed duration=0.5 ad_source=House adsid=IronSource",
        Video("ads_request_failed")}},
      {REWARD_ADS_SHOW_READY, {"videoads_show_ready" + video, Video("ads_show_ready")}},
      {REWARD_ADS_SHOW_NOTREADY,
       {"videoads_show_notready" + kPlace + kVideoSong + " reward=currency ad_source=House from=reborn",
        Attributed("af_video_reward_ads", "ads_show_notready", "")}},
      {REWARD_ADS_OPEN,
       {"videoads_show ad_source=House" + kPlace + kVideoSong +
            " reward=currency from=reborn adsid=IronSource",
        Video("ads_show"), "videoads_show_1" + video, Video("ads_show"), "RAd value=1",
        to + "af_video_reward_ads_seen af_quantity=1 af_country=us", "VideoAds_Show_total placement=reborn",
        "imp_rw quantity=1"}},
      {REWARD_ADS_SHOW_FAILED,
       {"videoads_show_failed" + kPlace + kVideoSong + " reward=currency" + video, Video("ads_error")}},
      {REWARD_ADS_CLICK,
       {"videoads_click" + kPlace + kSong + " reward=currency" + video,
        Attributed("af_video_reward_inads_click", "ads_inads_click")}},
      {REWARD_ADS_REWARD_RECEIVED,
       {"videoads_finish" + kPlace + kSong + " reward=currency" + video, Video("ads_finish"),
        "diamond_owned value=5", "diamond_earned value=5"}},
      {REWARD_ADS_CLOSE, {"VideoAds_Cancel" + video, Video("ads_closed")}},
      {BANNERADS_REQUEST, {"bannerads_request adsid=IronSource" + banner}},
      {BANNERADS_REQUEST_FAILED,
       {"bannerads_request_failed adsid=IronSource retry_count=2 response_time=0.5 status=online"}},
      {BANNERADS_REQUEST_SUCCESS,
       {"bannerads_request_success From=IronSource Retry_Count=2 Response_Time=0.5 status=online"}},
      {BANNERADS_READY, {"bannerads_ready adsid=IronSource"}},
      {BANNERADS_NOT_READY, {"bannerads_not_ready adsid=IronSource"}},
      {BANNERADS_SHOW, {"bannerads_show adsid=IronSource"}},
      {BANNERADS_SHOW, {}},  // within a second
      {BANNERADS_CLICK, {"bannerads_click adsid=IronSource"}}};
  // Appears as the placement in FullAds_Show_total; the test below leaves it unset and gets an
  // empty one.
  AdHelper::Instance()->fullads_call_from_scene = "result";
  for (const auto& [type, told] : rows) {
    EXPECT_EQ(Report(type), told) << EnumName(type);
    // Set again after each event, so no row depends on whether an earlier one has used the song
    // up. INIT_END, the first row, reports nothing and needs none.
    AdHelper::Instance()->rewardedSongData = song;
  }
}

TEST_F(AdReports, CountOverAllRuns) {
  Report(INTER_SHOW_CALLED);
  // The first open follows an INTER_SHOW_CALLED and brings its four lines. The second has had no
  // such call of its own and brings the two totals alone.
  EXPECT_EQ(Report(INTER_OPEN).size(), 4u);
  EXPECT_THAT(Report(INTER_OPEN), ElementsAre("FullAds_Show_total placement=", "imp_is quantity=2"));
  // The first show is reported as number 1, so after two opens the stored number is 3, the one for
  // the next show.
  EXPECT_EQ(preferences().GetInt("accumulated_count_fullads_show"), 3);
  EXPECT_THAT(Report(INTER_OPEN), Contains("to attribution: full_ads_show_min_2"));
  // Three opens have gone before and these are the fourth to the ninth, which makes the one below
  // the tenth.
  for (int ad = 4; ad < 10; ++ad) Report(INTER_OPEN);
  EXPECT_THAT(Report(INTER_OPEN), Contains("to attribution: Interstitial_Ads_10"));

  Cantrels::SceneManager::Instance()->SetSceneLocation(SceneLocationForAnalytics::revive);
  for (int ad = 1; ad <= 6; ++ad) {
    SCOPED_TRACE(ad);
    const Lines told = Report(REWARD_ADS_OPEN);
    // The same location has two names: video events call it death_screen, full ads call it revive,
    // as the last line of this test shows.
    EXPECT_THAT(told[0], testing::HasSubstr(" location=death_screen "));
    // A comparison counts as 1 or 0, so the line must come exactly once at the third video and not
    // at all at the others.
    EXPECT_EQ(std::ranges::count(told, "to attribution: videoads_show_revive_min2"), ad == 3);
    EXPECT_EQ(std::ranges::count(told, "to attribution: Video_Ads_5 af_quantity=5"), ad == 5);
    // The numbered event exists for the first five videos; the sixth must not bring one.
    EXPECT_EQ(std::ranges::count(told, "videoads_show_" + std::to_string(ad) +
                                           " ad_source=House from=reborn adsid=IronSource"),
              ad <= 5);
  }
  EXPECT_THAT(Report(INTER_SHOW_READY)[0], testing::HasSubstr(" location=revive "));
}

TEST_F(AdReports, TellWhatAnAdEarned) {
  ImpressionDataReadyEvent({.adNetwork = "House", .instanceName = "1", .adUnit = "interstitial"});
  EXPECT_THAT(Told(), ElementsAre()) << "nothing without a revenue";
  // The same kind of record as above, now with a revenue as its fourth value.
  ImpressionDataReadyEvent({"House", "one", "interstitial", 1.5});
  const std::string song = " song_session_id= song_name=Winter song_id=7";
  const std::string event =
      " ad_platform=ironSource ad_source=House ad_unit_name=one ad_format=interstitial currency=USD value=1.5"
      " ad_placement=interstitial" +
      song;
  // The last two reports carry the same facts under other names: the ad source is
  // monetizationNetwork here, the value eventRevenue, and the format is left out.
  const std::string values =
      " ad_unit_name=one monetizationNetwork=House mediationNetwork=IronSource eventRevenue=1.5 "
      "revenueCurrency=USD"
      " ad_placement=interstitial" +
      song;
  const Lines told = Told();
  // Stops the test if a line is missing, since the checks below reach into the list by index.
  ASSERT_EQ(told.size(), 4u);
  EXPECT_EQ(told[0], "ad_impression" + event);
  EXPECT_EQ(told[1], "ad_impression_orv" + event);
  // Only the parameters are compared here; the whole line is printed if they differ.
  EXPECT_TRUE(told[2].ends_with(values)) << told[2];
  EXPECT_EQ(told[3], "to attribution: ad_impression" + values);
}

}  // namespace
