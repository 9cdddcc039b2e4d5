/*
 * Sends three song events to analytics, two for failed files and one for a chosen song. They all
 * pass through TellOfSong, which drops them unless the session's mode is NORMAL.
 */
#include "session/qrd_analytics_helper.h"

#include "analytics/analytics_helper.h"
#include "session/global_service.h"

namespace {

// The mode is read when the event is sent, so an event that comes after a change of mode is judged
// by the new one.
void TellOfSong(const char* event, const Orvane::Utils::Params& params) {
  if (GlobalService::Instance()->playmode == GAME_PLAY_MODE::NORMAL)
    Orvane::Utils::AnalyticsHelper::Instance().LogNormalAnalyticMultipleKeyValue(event, params);
}

}  // namespace

void QRDAnalyticsHelper::GetMp3Fail(const std::string& songName, const std::string& reason) {
  TellOfSong("get_mp3_fail", {{"song_name", songName}, {"reason", reason}});
}
void QRDAnalyticsHelper::GetMIDIFail(const std::string& songName, const std::string& reason) {
  TellOfSong("get_midi_fail", {{"song_name", songName}, {"reason", reason}});
}
void QRDAnalyticsHelper::SongClick(const std::string& songName, const std::string& unlockType,
                                   const std::string& location) {
  TellOfSong("song_click", {{"song_name", songName}, {"unlock_type", unlockType}, {location, location}});
}
