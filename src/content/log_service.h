/*
 * Gives the content client one typed method for each kind of event, so that callers pass values
 * and leave event and parameter names to the implementation. All events meet in Log, which
 * completes and filters them. The methods are const, and the only setting is the switch for
 * analytics, read anew at each call.
 */
#pragma once

#include "game.h"
#include "services/event_params.h"

// What the content client counts. Each event also says on which device and with which game.

namespace Music::QRD {

namespace Playback {
// Declaring the class is enough here because it is used only by reference; the implementation
// includes its definition.
class Session;
}

// Filled by the caller and sent field by field. A number left at 0 is still sent as 0, whereas a
// text left empty is dropped on the way.
struct DataRequest_Download {
  std::string data_type;
  int64_t start_time = 0, end_time = 0, duration = 0, ttfb = 0, size = 0;
  int speed = 0;
  std::string link, hostname, host_ip, cdn_name, qrd_song_id, failure_reason;
};

class LogService {
 public:
  using Params = Orvane::Utils::Params;

  // Events logged while this is off are discarded, not stored for later.
  void SetEnable_FirebaseAnalytics(bool flag) { _enableFirebaseAnalytics = flag; }
  void SetFireBaseProperty_UserOrvId(const std::string& id) const;

  // Named fields keep the many neighbouring texts from being swapped by mistake, which a row of
  // string arguments would let through.
  struct InitEvent {
    std::string honeycomb_version, endpoint_path, endpoint_hostname, game_id, game_name, product_code,
        media_base_url, cdn_provider;
    bool use_unity_downloader = false;
    std::string failure_reason;
  };
  void SendEvent_Init(const InitEvent& event) const;
  void SendEvent_Search(const std::string& path, const std::string& host, const std::string& token,
                        int resultCount, int resultPerPage, bool isCached) const;
  void SendEvent_Download(const DataRequest_Download& download) const;
  void SendEvent_DownloadContent_Start(const std::string& fileType, const std::string& songId,
                                       const std::string& songName, const std::string& cdn) const;
  void SendEvent_DownloadContent_Success(const std::string& fileType, const std::string& songId,
                                         const std::string& songName, const std::string& cdn,
                                         int64_t milliseconds, int retries, int64_t bytes) const;
  void SendEvent_DownloadContent_Fail(const std::string& fileType, const std::string& songId,
                                      const std::string& songName, const std::string& cdn,
                                      const std::string& reason) const;
  void SendEvent_GetSongContent_Condition(const std::string& fileType, const std::string& songId,
                                          const std::string& cdn, const std::string& condition) const;
  void SendEvent_GetSongContent_Result(const std::string& fileType, const std::string& songId,
                                       const std::string& cdn, const std::string& result) const;
  void SendEventSongRequest(const std::string& songId) const;
  void SendEventSongStart(const std::string& songId, int level, const std::string& unlock) const;
  void SendEventSongEnd(const std::string& songId, int level, const std::string& unlock) const;
  void SendEventSongFail(const std::string& songId, int level, const std::string& unlock) const;
  void SendEventSongResult(const std::string& songId, int level, const std::string& unlock,
                           int playtime) const;
  // Of a session of listening: "start", "end", "pause", "resume" or "threshold_hit", and why.
  void SendEvent_Session(const Playback::Session& session, std::string_view what,
                         Params::value_type why) const;

  // Takes events that have no method of their own as well. The name should have at most 40 bytes,
  // and the parameters should avoid "device_ts" and the names of the common facts, which are added
  // here.
  void Log(const std::string& name, Params params) const;
  // The result is in units of 1024 bytes per second, and 0 for less than a millisecond.
  static std::string SpeedText(int64_t bytes, int64_t milliseconds);

 private:
  // Without a playtime the parameter is left out altogether, not sent as 0.
  void LogSong(const char* name, const std::string& songId, int level, const std::string& unlock,
               std::optional<int> playtime = {}) const;
  // On from the start, so events go out until the setter turns it off.
  bool _enableFirebaseAnalytics = true;
};

}  // namespace Music::QRD
