#pragma once

#include <optional>
#include <set>

#include "ads/mediation/ads_event.h"
#include "base/bus/question.h"
#include "game.h"
#include "services/event_params.h"

class ConfigSongDataItem;

// Reports every ad event under the names and parameters that the analytics know. It decides nothing.
class AdsAnalyticsHelper : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  using Params = Orvane::Utils::Params;
  using Text = std::string;
  struct Attribution {
    const char* category;
    const char* status;
  };

  void HandleTrackingEvent(const orv::AdsEvent& event);

  void NewInterstitialSession();
  void ReportRequest(const orv::AdsEvent& event);
  void ReportInterstitial(const orv::AdsEvent& event);
  void InterOnce(const orv::AdsEvent& event, const Text& name, const char* status, Params params);
  void CountInterstitial() const;

  void ReportRewarded(const orv::AdsEvent& event);
  void ReportRewardedOpen(const orv::AdsEvent& event);
  void ReportBanner(const orv::AdsEvent& event);

  std::string interSessionId_;           // of the last interstitial that was asked for
  std::set<std::string> sentInSession_;  // its events
  LocalTime lastBannerShow_ = Time().LocalNow(), lastBannerReady_ = lastBannerShow_;
};

// The id of the song's play, "" without one; of the last play, if that will do.
std::string GetSongSessionId(bool canGetPrevious);
// That a video is watched for, else the one that is played.
std::shared_ptr<ConfigSongDataItem> SongOfVideo();
