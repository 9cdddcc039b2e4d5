/*
 * Sends requests to the content service and turns what comes back into an HttpResponse that the
 * caller already holds. AsyncCallApi returns that shared object and hands the request to SendHttp,
 * whose callback copies status and headers into it. Evaluate then unpacks the body and settles the
 * codes, on the spot for a small body and in the background for a large one. The flag isDone is
 * set last, so whoever waits for it finds the other fields filled. ReadAnswer works on a finished
 * response and can still turn a success into a failure.
 */
#include "content/rest_api.h"

#include "content/sdk_utils.h"
#include "engine/data/compress.h"
#include "engine/data/text.h"
#include "engine/time/scheduler.h"

using Music::QRD::RestType;

// These names are also sent as the HTTP method, through EnumName in AsyncCallApi, so changing one
// changes the request.
DESCRIBE_ENUM(RestType) {
  value("GET", RestType::GET);
  value("POST", RestType::POST);
  value("PUT", RestType::PUT);
  value("DELETE", RestType::DELETE);
}

namespace Music::QRD {
namespace {

constexpr int kOkStatus = 200, kTimeOutCode = 408;
constexpr size_t kDigitsOfNow = 13;  // of the milliseconds since 1970

// The body as text; none when it is damaged or too long.
std::optional<std::string> Unpacked(std::string body, const std::string& encoding) {
  // Without a body there is nothing to unpack, whatever the header says, so this isn't a failure.
  if (body.empty()) return body;
  if (encoding.find("gzip") != encoding.npos) return Unpack(body, Packing::Gzip);
  if (encoding.find("deflate") == encoding.npos) return body;
  // Some servers send "deflate" as a bare stream, others wrap it as zlib. The body isn't moved
  // into the first try, so the second still has it whole.
  std::optional<std::string> bare = Unpack(body, Packing::Deflate);
  return bare ? bare : Unpack(body, Packing::Zlib);
}

// Leaves both codes as they are: a ResponseCode still at 0 tells finish that there was no usable
// answer.
void Fail(HttpResponse& response, std::string message) {
  response.HasError = true;
  response.ErrorMessage = std::move(message);
}

// Joins repeated headers as HTTP allows: "gzip" and "br" in two headers become "gzip, br".
std::string AllOf(const HttpHeaders& headers, std::string_view name) {
  std::string values;
  for (const auto& [each, value] : headers) {
    if (EqualsIgnoreCase(each, name)) values += (values.empty() ? "" : ", ") + value;
  }
  return values;
}

// Any thread.
void Evaluate(HttpResponse& response, std::string body) {
  // ContentEncoding must be filled in before this. Unpacked looks for words in small letters,
  // hence ToLower.
  std::optional<std::string> text = Unpacked(std::move(body), ToLower(response.ContentEncoding));
  if (!text) return Fail(response, "The answer can't be unpacked");
  // Just 200 is a success. Any other status is read as the service's error report, whose own code
  // replaces the HTTP one.
  if (response.StatusCode == kOkStatus) {
    response.ResponseCode = int(ResultCode::Success);
  } else {
    response.HasError = true;
    const Json::Parsed json = Json::Parse(*text);
    if (!json) return Fail(response, "The answer is no JSON");
    ErrorResponse said;
    ReadJson(json.value, said);
    // A code below 1 counts as none and becomes ServerUnknownError, so that ResponseCode isn't
    // left at 0 for a readable report.
    const bool isKnown = said.error.code >= 1;
    response.ResponseCode = isKnown ? said.error.code : int(ResultCode::ServerUnknownError);
    response.ErrorMessage = isKnown ? said.error.message : "Server Unknown Error";
    if (isKnown) response.ErrorDetail = said.error.detail;
  }
  // Moved last, since the parsing above reads the text. A readable error report is kept here as
  // well.
  response.Data = std::move(*text);
}

}  // namespace

// Of several headers of one name the first counts.
Observability Observability::Of(const HttpHeaders& received) {
  // Turned round, so that the first of several equal headers is the last one in the list that is
  // searched.
  const HttpHeaders headers(received.rbegin(), received.rend());
  Observability found;
  found.current_timestamp = FindHeader(headers, "current-timestamp");
  found.x_honeycomb_sampling_status =
      QRDExtensionMethods::Get_BoolValue(headers, "x-honeycomb-sampling-status");
  found.x_honeycomb_sampling_value = QRDExtensionMethods::Get_IntValue(headers, "x-honeycomb-sampling-value");
  found.client_sent_time = FindHeader(headers, APIHeader::CLIENT_SENT);
  found.server_receive_time = FindHeader(headers, APIHeader::SERVER_RECEIVE);
  found.server_sent_time = FindHeader(headers, APIHeader::SERVER_SENT);
  const std::string& processed = FindHeader(headers, APIHeader::TIMESTAMP);
  // More than 15 characters are cut to 13: the nanoseconds 1700000000123456789 become the
  // milliseconds 1700000000123. Up to 15 stay whole.
  found.x_honeycomb_process_timestamp =
      processed.size() > kDigitsOfNow + 2 ? processed.substr(0, kDigitsOfNow) : processed;
  return found;
}

RestAPIHandlerAsync& RestAPIHandlerAsync::AddHeader(std::string_view name, std::string_view value) {
  const bool isThere =
      std::ranges::any_of(headers_, [name](const auto& header) { return header.first == name; });
  if (isThere) {
    QRDDebug::Log("header : " + std::string(name) + " is already existed in HttpClient request");
  } else {
    headers_.emplace_back(name, value);
  }
  return *this;
}
// Whatever had the name goes first, so one header of it remains, now at the end of the list.
RestAPIHandlerAsync& RestAPIHandlerAsync::SetHeader(std::string_view name, std::string_view value) {
  RemoveHeader(name);
  headers_.emplace_back(name, value);
  return *this;
}
void RestAPIHandlerAsync::RemoveHeader(std::string_view name) {
  std::erase_if(headers_, [name](const auto& header) { return header.first == name; });
}

std::string RestAPIHandlerAsync::DumpHeader() const {
  std::string listing = "Header(" + std::to_string(headers_.size()) + ")\n";
  for (const auto& [name, value] : headers_)
    listing += "    " + name + " = { " + (name == APIHeader::AUTHORIZATION ? "..." : value) + " }\n";
  return listing;
}

Routine ReadAnswer(std::shared_ptr<HttpResponse> response, std::function<std::string()> read) {
  std::string broken;
  // An answer above 65536 bytes is read in the background. The verdict comes back as text, and the
  // response is changed only after the reading has ended.
  if (response->Data.size() > HttpResponse::kLarge) broken = co_await InBackground(read);
  else broken = read();
  if (broken.empty()) co_return;
  response->HasError = true;
  // Takes back the success code from Evaluate; StatusCode and Data stay as they were.
  response->ResponseCode = 0;
  response->ErrorMessage = broken;
}

std::shared_ptr<HttpResponse> RestAPIHandlerAsync::AsyncCallApi(const std::string& url, RestType type,
                                                                const std::string& json) {
  const auto response = std::make_shared<HttpResponse>();
  const std::string tag = "[" + Utils::RandomCode(2) + "] ";
  const auto finish = [response, tag, url] {
    // Both codes are needed: a 200 whose body can't be unpacked has ResponseCode 0 and is logged
    // as a failure. A timeout has its own log line already.
    const bool isAnswered = response->StatusCode != 0 && response->ResponseCode != 0;
    const bool isTold = response->ResponseCode == kTimeOutCode;
    if (response->HasError && !isAnswered && !isTold)
      QRDDebug::ErrorOnce("Sending error, api: " + url + "\nException: " + response->ErrorMessage, tag);
    response->isDone = true;
  };
  if (!Utils::IsInternetReachable(url)) {
    Fail(*response, "No internet connection to call api");
    finish();
    return response;
  }
  QRDDebug::Log(tag + "Call Api " + std::string(EnumName(type)) + " " + url);
  HttpCall call{.url = url, .method = std::string(EnumName(type)), .headers = headers_, .redirects = false};
  call.limits.whole = seconds_;
  // POST has a body even when the text is empty, PUT only with text, and for GET and DELETE the
  // text is dropped. The content type goes into this call's copy, not into the shared headers.
  if (type == RestType::POST || (type == RestType::PUT && !json.empty())) {
    call.body = json;
    call.headers.emplace_back("Content-Type", "application/json");
  }
  // The callback holds the response and copies of the texts but not the handler, so the handler
  // may be gone by then.
  SendHttp(std::move(call), [response, finish, tag, url](HttpRequest& request) {
    if (request.error() == HttpError::TimedOut) {
      QRDDebug::Error(tag + "Request timeout, api: " + url);
      response->ResponseCode = kTimeOutCode;
      Fail(*response, "Request timeout");
      return finish();
    }
    response->StatusCode = request.status();
    // HttpError::Status goes on to Evaluate, because the body of such an answer can hold the
    // service's own error.
    if (request.error() != HttpError::None && request.error() != HttpError::Status) {
      Fail(*response, request.errorText());
      return finish();
    }
    response->Size = ParseInt(FindHeader(request.headers(), "Content-Length")).value_or(0);
    response->ContentEncoding = AllOf(request.headers(), "Content-Encoding");
    response->observability = Observability::Of(request.headers());
    if (request.body().size() <= HttpResponse::kLarge) {
      Evaluate(*response, request.TakeBody());
      return finish();
    }
    const auto body = std::make_shared<std::string>(request.TakeBody());
    RunInBackground([response, body] { Evaluate(*response, std::move(*body)); }, finish);
  });
  return response;
}

}  // namespace Music::QRD
