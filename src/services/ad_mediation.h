#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/time/event.h"

// The service that gets ads from many networks and shows the best one. Every call is answered by an event in
// a later frame, never inside the call.

// Where an ad came from.
struct AdInfo {
  std::string adNetwork, adUnit, auctionId, instanceName, instanceId;
};
struct AdError {
  int code = 0;
  std::string description;
};
// What an ad earned that a player has seen.
struct AdImpression {
  std::string adNetwork, instanceName, adUnit;
  std::optional<double> revenue;  // in US dollars
};

// Fills the screen between two things that the player does.
class InterstitialAd {
 public:
  virtual ~InterstitialAd() = default;
  virtual void Load() = 0;
  virtual bool IsReady() const = 0;
  virtual void Show(const std::string& placement) = 0;

  engine::Event<AdInfo> loaded, displayed, informationChanged, clicked, closed;
  engine::Event<std::optional<AdError>> loadFailed, displayFailed;
};

// Is watched for a reward.
class RewardedAd {
 public:
  virtual ~RewardedAd() = default;
  virtual void Load() = 0;
  virtual bool IsAvailable() const = 0;
  virtual void Show(const std::string& placement) = 0;  // "" for none

  engine::Event<AdInfo> available, opened, clicked, rewarded, closed;
  engine::Event<std::optional<AdError>> loadFailed;
  engine::Event<std::optional<AdError>, AdInfo> showFailed;
};

// A strip at the upper end of the screen.
class BannerAd {
 public:
  virtual ~BannerAd() = default;
  virtual void Load() = 0;
  virtual void Display() = 0;
  virtual void Hide() = 0;

  engine::Event<> loaded, clicked;
  engine::Event<std::optional<AdError>> loadFailed;
};

// What the service may know of the player.
struct AdSegment {
  std::optional<int> age;
  std::string gender;
  std::optional<int64_t> userCreationDate;  // Unix seconds
};

class AdMediation {
 public:
  struct Setup {
    std::string appKey;
    bool hasConsent = false;
    bool hasBanners = false;  // beside the other two
  };
  virtual ~AdMediation() = default;
  virtual void Init(const Setup& setup) = 0;
  virtual InterstitialAd& Interstitial(const std::string& adUnit) = 0;
  virtual RewardedAd& Rewarded() = 0;
  virtual BannerAd& Banner() = 0;
  virtual void SetUserId(const std::string& /*id*/) {}
  virtual void SetSegment(const AdSegment& /*segment*/) {}
  virtual void SetPaused(bool /*paused*/) {}

  // ---- For testers: the first three before Init

  virtual void SetMetaData(const std::string& /*key*/, const std::string& /*value*/) {}
  virtual void SetAdaptersDebug(bool /*isOn*/) {}
  virtual void ValidateIntegration() {}  // tells in the log what is set up wrongly
  virtual void LaunchTestSuite() {}      // shows each kind of ad, and what its networks say

  engine::Event<> initialised;
  engine::Event<AdError> initFailed;
  engine::Event<AdImpression> impression;
};

// That of this run, or none: then there is never an ad.
AdMediation* adMediation();
void SetAdMediation(AdMediation& service);
