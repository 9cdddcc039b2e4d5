#pragma once

#include <functional>
#include <span>
#include <string>

#include "services/event_params.h"

// One time of listening to a song.
class Session {
 public:
  // `position` tells the second that is heard, while something plays the song.
  Session(std::string contentId, std::string contentUrl, std::string songName,
          std::function<double()> position, float start, float length);

  const std::string& GUID() const { return guid_; }
  void Refresh();  // raises the highest position that was heard
  void Pause(const std::string& reason);
  void Resume(const std::string& reason);
  void Stop(const std::string& reason);
  // Tells once of each of these seconds, when so much was heard since the start.
  void CountThresholds(std::span<const int> seconds);

  int ThresholdIndex = 0;  // how many were told of
  const std::string songName;
  const float length;  // seconds

 private:
  friend struct AnalyticsTrackingPlayback;
  void Send(const std::string& what, const std::string& key, const Orvane::Utils::ParamValue& value);

  std::string guid_, contentId_, contentUrl_;
  std::function<double()> position_;
  float start_, highest_;
  bool isOpen_ = false, isEnded_ = false;
};

struct AnalyticsTrackingPlayback {
  static void Log_Session_Start(Session& session, const std::string& startType);
  static void Log_Session_End(Session& session, const std::string& reason);
  static void Log_ThresholdHit(Session& session, int ms);
};
