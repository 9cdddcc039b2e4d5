#pragma once

#include <functional>
#include <memory>

#include "content/records.h"
#include "engine/data/describe.h"
#include "engine/net/http.h"
#include "engine/time/routine.h"

// The words of the content service's protocol, and the one place through which requests go.

namespace Music::QRD {

struct API {
  static constexpr const char *INIT = "/init", *REFRESH = "/refresh", *SEARCH = "/search",
                              *GET_SONG = "/song/", *GET_ARTISTS = "/artists", *LICENSE = "/license";
};
struct APIHeader {
  static constexpr const char *AUTHORIZATION = "x-access-token", *VERSION = "version", *COOKIE = "Cookie",
                              *CDN_PROVIDER = "cdn-provider", *ACCEPT_ENCODING = "Accept-Encoding",
                              *CLIENT_SENT = "x-honeycomb-timestamp-client-sent",
                              *SERVER_RECEIVE = "x-honeycomb-timestamp-server-received",
                              *SERVER_SENT = "x-honeycomb-timestamp-server-sent",
                              *TRACE_PARENT = "traceparent", *TRACE_STATE = "tracestate",
                              *TRACE = "x-honeycomb-trace", *TIMESTAMP = "x-honeycomb-timestamp";
};
struct APIQueryKey {
  static constexpr const char *KEYWORD = "keyword", *PLAYLIST = "playlist", *TYPE = "type",
                              *KEY_VALUE = "keyvalue", *PAGE_TOKEN = "page_token", *SORT_BY = "sort_by",
                              *SORT_TYPE = "sort_type", *ONLY_PLAYLIST = "only_playlist", *LIMIT = "limit",
                              *WHERE = "where", *ORDER_BY = "order_by", *LANGUAGE = "language",
                              *ID_LIST = "id_list", *SONG_PARAMS_KEY = "song_params_key",
                              *SONG_PARAMS_VALUE = "song_params_value",
                              *INCLUDE_CONTENTS = "include_contents", *POPULARITY = "popularity",
                              *EXTRA_FIELDS = "extra_fields", *SONG_IDS = "song_ids";
};

enum class RestType : int32_t { GET, POST, PUT, DELETE };

// What the headers of an answer say about its time and about the trace.
struct Observability {
  std::string current_timestamp, x_honeycomb_process_timestamp;
  bool x_honeycomb_sampling_status = false;
  int x_honeycomb_sampling_value = 0;
  std::string client_sent_time, server_receive_time, server_sent_time;

  static Observability Of(const HttpHeaders& headers);
};

// What became of one request. It is filled in a later frame; whoever waits for it says Until(response).
struct HttpResponse {
  std::string Data;
  int64_t Size = 0;
  std::string ContentEncoding;
  int StatusCode = 0;
  int ResponseCode = 0;  // 1000, the service's own code, 408 after its time, else 0
  bool HasError = false;
  std::string ErrorMessage, ErrorDetail;
  Observability observability;

  bool IsDone() const { return isDone; }
  bool isDone = false;

  static constexpr size_t kLarge = 64 << 10;  // reading such an answer would be felt in the frame
};

// `read` answers what is wrong with the text, or "".
Routine ReadAnswer(std::shared_ptr<HttpResponse> response, std::function<std::string()> read);

// Reads a successful answer into a record. One that can't be read is a failure from then on.
template <class T>
Routine ReadAnswer(const std::shared_ptr<HttpResponse>& response, std::shared_ptr<T> record) {
  const auto read = [response, record = std::move(record)]() -> std::string {
    const Json::Parsed json = Json::Parse(response->Data);
    if (!json) return json.error;
    return ReadJson(json.value, *record) ? "" : "Invalid answer";
  };
  return ReadAnswer(response, std::function<std::string()>(read));
}

// Sends requests with the headers that all of them share. Whatever happens is an answer.
class RestAPIHandlerAsync {
 public:
  static constexpr double kSeconds = 60;
  explicit RestAPIHandlerAsync(double seconds = kSeconds) : seconds_(seconds) {}

  // Leaves a header that is there.
  RestAPIHandlerAsync& AddHeader(std::string_view name, std::string_view value);
  RestAPIHandlerAsync& SetHeader(std::string_view name, std::string_view value);
  void RemoveHeader(std::string_view name);
  void ClearHeader() { headers_.clear(); }
  std::string DumpHeader() const;  // without the token

  std::shared_ptr<HttpResponse> AsyncCallApi(const std::string& url, RestType type,
                                             const std::string& json = {});

 private:
  double seconds_;
  HttpHeaders headers_;
};

}  // namespace Music::QRD
