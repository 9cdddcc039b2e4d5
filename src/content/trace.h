#pragma once

#include <memory>

#include "content/records.h"
#include "content/rest_api.h"
#include "engine/app/code_place.h"
#include "engine/time/date.h"

// Each operation of the content client is a trace: a tree of timed spans. Nobody collects them; what leaves
// the device is their identity, in the headers of requests.

namespace Music::QRD {

// What all spans of a run say about device and game: one record, made at the first span.
struct DeviceFacts {
  std::string device_model, device_name, device_type, device_unique_identifier, operating_system,
      operating_system_family, processor_type, battery_status, device_advertising_id, device_ip;
  float battery_level = -1;
  int processor_count = 0, processor_frequency = 0, system_memory_size = 0;
  bool supports_async_compute = false, supports_audio = true;
  static const DeviceFacts& Get();
};
struct AppFacts {
  std::string build_guid, identifier, installer_name, platform, product_name, system_language, locale,
      unity_version, app_version, absolute_url, cloud_project_id, company_name, install_mode,
      internet_reachability, console_log_path, persistent_data_path, streaming_assets_path,
      temporary_cache_path;
  bool genuine = false, genuine_check_available = false, is_editor = false, is_focused = true,
       is_playing = true, is_console_platform = false, is_mobile_platform = false, run_in_background = false;
  int target_frame_rate = 60;
  static const AppFacts& Get();
};

struct HoneycombEvents {
  static constexpr const char *QRD_INIT = "qrd_init", *QRD_REFRESH = "qrd_refresh",
                              *QRD_CALL_API = "qrd_call_api", *QRD_API_REQUEST = "qrd_api_request",
                              *QRD_API_RESPONSE = "qrd_api_response",
                              *QRD_RESPONSE_HANDLER = "qrd_response_handler",
                              *QRD_SET_OVERRIDE_DATA = "qrd_set_override_data";
};

// What one span tells.
struct TraceData {
  std::string lib_honeycomb_name, lib_honeycomb_version, event_name, endpoint, span_id, parent_id, trace_id,
      name, service_name;
  float duration_ms = 0;
  int64_t deltaTimestamp = 0, content_length = 0;
  std::string content_encoding;
  bool firebase_config_fetched = false;
  std::string region_code, limit, keyword, playlist, sortBy, sortType, type, where, orderBy, endPointPath,
      endPointHostName, endPointIp;
  int searchPageIndex = 0;
  std::string searchToken, resultCount;
  int resultPerPage = 0;
  std::string resultCacheSucceeded;
  bool searchResultFromCache = false;
  int searchResultOverridedCount = 0;
  bool error = false;
  std::string errorMessage, errorStackTrace, download_file_type, download_song_id, download_song_name,
      download_cdn, download_cdn_name;
  int download_retry_time = 0, download_ttfb = 0;
  std::string download_link;
  int download_complete_time = 0, download_file_size = 0, download_speed = 0;
  std::string download_reason, download_condition, download_result, download_method, override_data_hash;
  int override_data_size = 0, override_song_count = 0;
  std::string override_data_header;
  int samplingValue = 0;
  int64_t app_pause_system_time_ms = 0, app_resume_system_time_ms = 0, app_pause_unity_time_ms = 0,
          app_resume_unity_time_ms = 0, app_pause_duration_ms = 0;
  bool app_user_minimized = false;
  int result_code = 0;
  std::string result_message, request_base_url, request_method, request_path;
  int response_code = 0;
  std::string response_message, response_detail, status_code;
  int64_t qrd_initialized_time = 0, qrd_first_initialized_time = 0, qrd_session_time = 0;
  std::string app_qrd_id, app_product_code, app_product_code_full, qrd_version, qrd_version_meta;
  std::string song_id, slot_id;
  int64_t device_ts = 0;
  UtcTime startTime, endTime;  // the start is also its timestamp
  bool samplingStatus = false;
  std::vector<std::pair<std::string, std::string>> dynamicAttributes;
  const DeviceFacts* device = nullptr;
  const AppFacts* app = nullptr;
};

class Activity;
using Span = std::shared_ptr<Activity>;

class Activity : public std::enable_shared_from_this<Activity> {
 public:
  static constexpr const char *LibraryName = "brasswick-trace", *LibraryVersion = "1.1.1";

  ~Activity();

  static Span Begin(std::string_view name, int64_t delta = 0);  // of a new trace
  Span CreateChild(std::string_view name);
  Span CreateChild(std::string_view name, int64_t startMilliseconds);
  Span CreateChildWithServiceName(std::string_view name, std::string_view service);

  // What an operation writes into its span is a member of the record; these concern other spans too.
  TraceData& Trace() { return data_; }
  const std::string& TraceId() const { return data_.trace_id; }
  bool IsFinished() const { return isFinished_; }
  Activity& SetCDNName(const std::string& provider);  // all spans of the trace
  Activity& SetStatusCode(int status);                // this one and all above
  Activity& SetResultCode(ResultCode code);
  Activity& SetResponseCode(int code, std::string message, std::string detail);
  Activity& SetRequestData(RestType type, std::string path);
  Activity& SetContentData(int64_t length, const std::string& encoding);
  Activity& SetAttribute(std::string key, std::string value);

  // One trace in so many is kept; of 0 none. The same trace always gets the same answer.
  Activity& PresamplingWithValue(int rate);
  Activity& SetRootSampling(bool status, int rate);  // as the service decides
  void SetDeltaTime(int64_t delta);                  // moves it and all below onto the service's clock

  // Ends it and all below. The first error and the first end stay.
  void FinishSpan(std::string_view error = {}, int64_t endMilliseconds = 0,
                  CodePlace place = CodePlace::current());
  void KillEvent();  // as if it had never been

 private:
  Activity(std::string_view name, UtcTime start);
  Span AddChild(std::string_view name, UtcTime start);
  void Sample(bool status, int rate);
  void Finish(std::string_view error, int64_t endMilliseconds);
  template <class Visit>
  void EachBelow(const Visit& visit);

  TraceData data_;
  Activity* parent_ = nullptr;  // none once that is gone: somebody may hold its child still
  std::vector<Span> children_;
  bool isFinished_ = false;
  bool hasLocation_ = false;
};

}  // namespace Music::QRD
