#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/time/event.h"

// The second service of ads, for when the game opens or comes back. It answers in a later frame.

// One that has been loaded, and can be shown once.
class FullScreenAd {
 public:
  virtual ~FullScreenAd() = default;
  virtual bool CanShow() const = 0;
  virtual void Show() = 0;

  engine::Event<int64_t, std::string> paid;  // in millionths of a currency
  engine::Event<> clicked, opened, closed, failed;
};

class SecondAds {
 public:
  enum class Format { AppOpen, Interstitial };
  // The ad, or what went wrong.
  using Loaded = std::function<void(std::shared_ptr<FullScreenAd> ad, const std::string& error)>;

  virtual ~SecondAds() = default;
  virtual void Init(std::function<void(const std::string& status)> done) = 0;
  virtual void Load(Format format, const std::string& unitId, Loaded done) = 0;
};

// That of this run, or none: then there is never an ad.
SecondAds* secondAds();
void SetSecondAds(SecondAds& service);
