/*
 * Reports one listening of a song as a series of events that share a GUID. Refresh raises the
 * highest position from the callback, and Send uses that stored peak, not a fresh reading.
 * Log_Session_Start opens the session, Pause and Resume report only while it is open, and Stop
 * ends it once. CountThresholds sends an event for each listed time as the heard stretch grows.
 */
#include "analytics/playback_session.h"

#include "analytics/analytics_helper.h"
#include "engine/data/random.h"
#include "engine/net/uri_extensions.h"
#include "game.h"

using Orvane::Utils::AnalyticsHelper;
using Orvane::Utils::ParamValue;

Session::Session(std::string contentId, std::string contentUrl, std::string songName,
                 std::function<double()> position, float start, float length)
    : songName(std::move(songName)),
      length(length),
      guid_(NewGuid()),
      contentId_(std::move(contentId)),
      contentUrl_(std::move(contentUrl)),
      position_(std::move(position)),
      start_(start),
      highest_(start) {}

void Session::Refresh() {
  // Without a callback the peak stays, and going back in the song doesn't lower it.
  if (position_) highest_ = std::max(highest_, float(position_()));
}

void Session::Send(const std::string& what, const std::string& key, const ParamValue& value) {
  // Positions go out as whole milliseconds: 12.5 seconds become 12500.
  constexpr float kMs = 1000;
  AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue("content_playback_session_" + what,
                                                                {{"playback_session_GUID", guid_},
                                                                 {"qrd_song_id", contentId_},
                                                                 {"content_URL", contentUrl_},
                                                                 {"playback_position", int(highest_ * kMs)},
                                                                 {"playback_start_offset", int(start_ * kMs)},
                                                                 {key, value}});
}

void Session::Pause(const std::string& reason) {
  if (isOpen_) Send("pause", "pause_reason", reason);
}
void Session::Resume(const std::string& reason) {
  if (isOpen_) Send("resume", "resume_reason", reason);
}
void Session::Stop(const std::string& reason) {
  // Log_Session_End itself doesn't check isEnded_, so calling it directly can report a second end.
  if (!isEnded_) AnalyticsTrackingPlayback::Log_Session_End(*this, reason);
}

void Session::CountThresholds(std::span<const int> seconds) {
  Refresh();
  // The times have to rise, as the loop stops at the first one not reached. From a start of 10 and
  // a peak of 42, 32 seconds were heard: of 15, 30 and 60 the first two are sent, and the index
  // stops at 2.
  while (ThresholdIndex < int(seconds.size()) && highest_ - start_ >= float(seconds[ThresholdIndex]))
    AnalyticsTrackingPlayback::Log_ThresholdHit(*this, seconds[ThresholdIndex++] * 1000);
}

void AnalyticsTrackingPlayback::Log_Session_Start(Session& session, const std::string& startType) {
  // Refreshed first, so that the start event has the present position. The peak and ThresholdIndex
  // aren't reset, so thresholds already told aren't repeated.
  session.Refresh();
  session.isOpen_ = true;
  session.isEnded_ = false;
  session.Send("start", "start_type", startType);
}
void AnalyticsTrackingPlayback::Log_Session_End(Session& session, const std::string& reason) {
  session.isOpen_ = false;
  session.isEnded_ = true;
  session.Send("end", "end_reason", reason);
}
void AnalyticsTrackingPlayback::Log_ThresholdHit(Session& session, int ms) {
  session.Send("threshold_hit", "threshold_level", ms);
}
