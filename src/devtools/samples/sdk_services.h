#pragma once

#include "base/sdk/orv_sdk.h"

// The game's services as modules. Only the samples make them: the game reaches its services directly.
namespace Orvane::OrvSDK {

struct SongImpression {
  std::string songId, songName, mode;
  int order = 0;
  std::string unlockType, playType, connection, location;
  int count = 0;
};
// Here the game has no client of the event gateway, so nobody is one.
class IEventGateway : public IOrvSDKService {
 public:
  virtual void LogSongImpression(const SongImpression& impression) = 0;
};

class IFirebaseAnalytics : public IOrvSDKService {
 public:
  virtual void LogEvent(const std::string& name) = 0;
};

class IFirebaseRemoteConfig : public IOrvSDKService {
 public:
  virtual void FetchRemoteData() = 0;
  virtual std::string GetString(const std::string& key) = 0;
  virtual double GetDouble(const std::string& key) = 0;
  virtual bool GetBool(const std::string& key) = 0;
  Event<> OnFetchComplete, OnFetchFail;
  Event<std::string, std::string> OnGetValueError;  // the key, and what is wrong
};

class IAppsFlyer : public IOrvSDKService {
 public:
  virtual std::string InstallSource() const = 0;
  virtual std::string GetAppsFlyerId() const = 0;
  Event<std::string> OnConversionData;
};

class IAds : public IOrvSDKService {
 public:
  virtual void ShowFullAds() = 0;
  virtual void ShowVideoAds() = 0;
  virtual void ShowBanner() = 0;
  Event<std::string> OnAd;  // what happened, like "full_ads_close"
};

// Makes them on that object, with which they go.
void MakeServiceModules(SceneObject& object);

}  // namespace Orvane::OrvSDK
