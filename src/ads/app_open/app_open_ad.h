#pragma once

#include <optional>

#include "game.h"
#include "services/second_ads.h"

// An ad for when the game opens, or comes back to the front.
class IAppOpenAd {
 public:
  virtual ~IAppOpenAd() = default;
  virtual void Init() = 0;
  virtual void Show() = 0;  // if there is one
  virtual bool IsAdAvailable() const = 0;
  virtual bool IsAdShowing() const = 0;
  virtual double TimeDiffFromLastShow() const = 0;  // seconds
  virtual void Release() = 0;
};

// One of the second service.
class SecondServiceAd : public Component, public IAppOpenAd {
 public:
  void Init() override;
  void Show() override;
  bool IsAdAvailable() const override { return held_ != nullptr; }
  bool IsAdShowing() const override { return isAdsShowing_; }
  double TimeDiffFromLastShow() const override { return Time().RealTime() - lastTimeShow_; }
  void Release() override { held_ = nullptr; }

 protected:
  struct Kind {
    SecondAds::Format format;
    std::string event;                // its events begin with that
    std::string reported, placement;  // of what it earns
    bool isOpenFormat;
  };
  virtual const Kind& kind() const = 0;
  virtual std::string UnitId() const = 0;

 private:
  void Load(const std::string& status = {});
  void Listen();
  void OnGone(const char* event);
  void LogEvent(const char* step) const;

  std::shared_ptr<FullScreenAd> held_;
  bool isAdsShowing_ = false;
  double lastTimeShow_ = -1e9;  // real time
};

// Of the format that is made for it.
class AdMobAppOpenAd : public SecondServiceAd {
  const Kind& kind() const override;
  std::string UnitId() const override;
};
// An ordinary one that fills the screen.
class InterstitialImageAppOpenAd : public SecondServiceAd {
  const Kind& kind() const override;
  std::string UnitId() const override;
};

// The first that has an ad shows it.
class AppOpenAdComposition : public IAppOpenAd {
 public:
  AppOpenAdComposition(IAppOpenAd& primary, IAppOpenAd& fallback) : primary_(primary), fallback_(fallback) {}
  void Init() override { primary_.Init(), fallback_.Init(); }
  void Show() override;
  bool IsAdAvailable() const override;
  bool IsAdShowing() const override;
  double TimeDiffFromLastShow() const override { return Time().RealTime() - lastTimeShow_; }
  void Release() override { primary_.Release(), fallback_.Release(); }

 private:
  IAppOpenAd &primary_, &fallback_;
  double lastTimeShow_ = -1e9;               // real time
  mutable std::string available_, showing_;  // the last answers in the log
};

// Has the ad for this run, and shows it when the player comes back.
class AppOpenAdController : public Component {
 public:
  void Init();
  void ShowAppOpenAd();
  bool IsAdAvailable() const { return appOpenAd_ && appOpenAd_->IsAdAvailable(); }
  bool IsAdShowing() const { return appOpenAd_ && appOpenAd_->IsAdShowing(); }
  bool IsBackgroundWhenShowingAds() const { return isBackgroundWhenShowingAds_; }
  double TimeDiffFromLastShow() const;  // seconds

  void OnPaused(bool paused) override;
  void OnDestroyed() override;

 private:
  IAppOpenAd* appOpenAd_ = nullptr;
  std::optional<AppOpenAdComposition> composition_;
  bool isBackgroundWhenShowingAds_ = false;  // it left while another ad filled the screen
};
