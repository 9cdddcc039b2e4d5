/*
 * Builds trees of timed spans and fills the record that each carries. Begin makes a root with a
 * fresh trace id, and the CreateChild calls go through AddChild, which copies identity, clock
 * shift and sampling from the parent. A parent owns its children through shared pointers, while a
 * child knows its parent by a plain pointer. Setters write to one span, to the chain above it or
 * to a whole subtree through EachBelow. FinishSpan ends a subtree from its leaves upward, and
 * isFinished_ makes the first end final.
 */
#include "content/trace.h"

#include "base/game_const.h"
#include "content/qrd_sdk.h"
#include "content/sdk_utils.h"
#include "engine/data/crypto.h"
#include "engine/data/describe.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/time/clock.h"
#include "services/device.h"

using Music::QRD::TraceData;

// Binds the outward keys to the members of the record. A key often differs from its member, so
// renaming a member leaves the key as it is. The start and end times, device_ts, samplingStatus,
// song_id, slot_id, the dynamic attributes and the pointers to device and app have no entry.
DESCRIBE(TraceData) {
  field("honeycomb.lib_name", &TraceData::lib_honeycomb_name);
  field("honeycomb.lib_version", &TraceData::lib_honeycomb_version);
  field("event_name", &TraceData::event_name);
  field("endpoint", &TraceData::endpoint);
  field("trace.span_id", &TraceData::span_id);
  field("trace.parent_id", &TraceData::parent_id);
  field("trace.trace_id", &TraceData::trace_id);
  field("name", &TraceData::name);
  field("service.name", &TraceData::service_name);
  field("duration_ms", &TraceData::duration_ms);
  field("deltaTimestamp", &TraceData::deltaTimestamp);
  field("content_length", &TraceData::content_length);
  field("content_encoding", &TraceData::content_encoding);
  field("firebase_config_fetched", &TraceData::firebase_config_fetched);
  field("region_code", &TraceData::region_code);
  field("search.limit", &TraceData::limit);
  field("search.keyword", &TraceData::keyword);
  field("search.playlist", &TraceData::playlist);
  field("search.sortBy", &TraceData::sortBy);
  field("search.sortType", &TraceData::sortType);
  field("search.type", &TraceData::type);
  field("search.where", &TraceData::where);
  field("search.orderBy", &TraceData::orderBy);
  field("search.endpoint_path", &TraceData::endPointPath);
  field("search.endpoint_hostname", &TraceData::endPointHostName);
  field("search.endpoint_ip", &TraceData::endPointIp);
  field("search.search_page_index", &TraceData::searchPageIndex);
  field("search.search_token", &TraceData::searchToken);
  field("search.result.count", &TraceData::resultCount);
  field("search.result.song_per_page", &TraceData::resultPerPage);
  field("search.result.cache_succeeded", &TraceData::resultCacheSucceeded);
  field("search.result.from_cache", &TraceData::searchResultFromCache);
  field("search.result.overrided_count", &TraceData::searchResultOverridedCount);
  field("error", &TraceData::error);
  field("error.message ", &TraceData::errorMessage);
  field("error.stacktrace", &TraceData::errorStackTrace);
  field("download.file_type", &TraceData::download_file_type);
  field("download.song_id", &TraceData::download_song_id);
  field("download.song_name", &TraceData::download_song_name);
  field("download.cdn", &TraceData::download_cdn);
  field("download.cdn_name", &TraceData::download_cdn_name);
  field("download.retry_time", &TraceData::download_retry_time);
  field("download.ttfb_ms", &TraceData::download_ttfb);
  field("download.download_link", &TraceData::download_link);
  field("download.complete_time_ms", &TraceData::download_complete_time);
  field("download.file_size_bytes", &TraceData::download_file_size);
  field("download.download_speed_bps", &TraceData::download_speed);
  field("download.reason", &TraceData::download_reason);
  field("download.condition", &TraceData::download_condition);
  field("download.result", &TraceData::download_result);
  field("download.method", &TraceData::download_method);
  field("override.data_hash", &TraceData::override_data_hash);
  field("override.data_size_byte", &TraceData::override_data_size);
  field("override.song_count", &TraceData::override_song_count);
  field("override.data_header", &TraceData::override_data_header);
  field("sampling_value", &TraceData::samplingValue);
  field("app.pause_system_time_ms", &TraceData::app_pause_system_time_ms);
  field("app.resume_system_time_ms", &TraceData::app_resume_system_time_ms);
  field("app.pause_unity_time_ms", &TraceData::app_pause_unity_time_ms);
  field("app.resume_unity_time_ms", &TraceData::app_resume_unity_time_ms);
  field("app.pause_duration_ms", &TraceData::app_pause_duration_ms);
  field("app.user_minimized", &TraceData::app_user_minimized);
  field("result.code", &TraceData::result_code);
  field("result.message", &TraceData::result_message);
  field("request.base_url", &TraceData::request_base_url);
  field("request.method", &TraceData::request_method);
  field("request.path", &TraceData::request_path);
  field("response.code", &TraceData::response_code);
  field("response.message", &TraceData::response_message);
  field("response.detail", &TraceData::response_detail);
  field("response.status_code", &TraceData::status_code);
  field("app.qrd_initialized_time", &TraceData::qrd_initialized_time);
  field("app.qrd_first_initialized_time", &TraceData::qrd_first_initialized_time);
  field("app.qrd_session_time", &TraceData::qrd_session_time);
  field("app.qrd_id", &TraceData::app_qrd_id);
  field("app.product_code", &TraceData::app_product_code);
  field("app.product_full_code", &TraceData::app_product_code_full);
  field("app.qrd_version", &TraceData::qrd_version);
  field("app.qrd_version_meta", &TraceData::qrd_version_meta);
}

namespace Music::QRD {
namespace {

constexpr int kIdWords = 2;  // of 8 bytes each

// Draws 8 random bytes per word and writes them as hex, two digits a byte. Two words give the 32
// digits of a trace id, one word the 16 of a span id.
std::string NewId(int words) {
  std::string bytes;
  for (int i = 0; i < words; ++i) {
    const uint64_t word = Dice().Next();
    bytes.append(reinterpret_cast<const char*>(&word), sizeof word);
  }
  return ToHex(bytes);
}

}  // namespace

// The constructor of the local type fills the record, so the facts are gathered when PerRun makes
// it, not at each call. Spans keep the address of the result, not a copy.
const DeviceFacts& DeviceFacts::Get() {
  struct Made {
    DeviceFacts facts;
    Made() {
      const Device& self = device();
      facts.device_model = facts.device_name = self.model;
      facts.device_type = "Desktop";
      facts.device_unique_identifier = facts.device_advertising_id = self.uniqueId;
      facts.operating_system = facts.operating_system_family = "Linux";
      facts.battery_status = "Unknown";
      facts.processor_count = self.processors;
      facts.processor_frequency = self.megahertz;
      facts.system_memory_size = self.memoryMegabytes;
    }
  };
  return PerRun<Made>().facts;
}

const AppFacts& AppFacts::Get() {
  struct Made {
    AppFacts facts;
    Made() {
      facts.platform = "Linux";
      facts.identifier = QRDSDK::kPackage;
      facts.product_name = "Brasswick";
      facts.system_language = device().language;
      facts.locale = device().locale;
      facts.app_version = GameConst::VERSION();
      // Read once with the rest of the record: a connection lost or found later doesn't change it.
      facts.internet_reachability = NetworkReachability() == Reachability::None ? "None" : "LocalNetwork";
      facts.persistent_data_path = PersistentFolder();
      facts.streaming_assets_path = ContentFolder();
      facts.temporary_cache_path = CacheFolder();
    }
  };
  return PerRun<Made>().facts;
}

// ---- Making spans

Activity::Activity(std::string_view name, UtcTime start) {
  data_.name = name;
  data_.service_name = "qrd-sdk";
  // Every span draws a trace id of its own first. AddChild then replaces it with the parent's, so
  // just a root keeps this one.
  data_.trace_id = NewId(kIdWords);
  data_.span_id = NewId(1);
  data_.startTime = start;
  // The device's own clock without any shift, whereas startTime may already lie on the service's
  // clock.
  data_.device_ts = UnixMilliseconds(Time().UtcNow());
  data_.request_base_url = QRDConstant::KVB_VERSION;
  data_.qrd_version = QRDVersion::VERSION;
  data_.device = &DeviceFacts::Get();
  data_.app = &AppFacts::Get();
  // A span begun before the client is initialised goes without what this call would give it.
  if (QRDSDK::IsInitialized()) QRDSDK::Instance()->Describe(data_);
}

// Somebody may still hold a child when its parent goes. Clearing the plain pointer ends the
// child's walks upward there, instead of letting them step into freed memory.
Activity::~Activity() {
  for (const Span& child : children_) child->parent_ = nullptr;
}

// The start is the device's time moved by delta milliseconds: with 250 it lies a quarter of a
// second ahead. The same delta is stored, so that Finish moves the end equally and the duration
// stays true. The constructor is private, hence new rather than make_shared.
Span Activity::Begin(std::string_view name, int64_t delta) {
  const Span span(new Activity(name, {Time().UtcNow().ticks + delta * kTicksPerMillisecond}));
  span->data_.deltaTimestamp = delta;
  return span;
}

// Copies what must agree along a trace. Service name, status code and errors are not handed down.
Span Activity::AddChild(std::string_view name, UtcTime start) {
  const Span child(new Activity(name, start));
  TraceData& data = child->data_;
  data.trace_id = data_.trace_id;
  data.parent_id = data_.span_id;
  data.deltaTimestamp = data_.deltaTimestamp;
  data.samplingStatus = data_.samplingStatus;
  data.samplingValue = data_.samplingValue;
  data.download_method = data_.download_method;
  data.download_cdn_name = data_.download_cdn_name;
  child->parent_ = this;
  // A child made under a finished or killed span is born finished, so Finish will never give it an
  // end or a duration.
  child->isFinished_ = isFinished_;
  children_.push_back(child);
  return child;
}
// Takes the clock now and moves it by the parent's shift, so parent and child lie on one time
// scale.
Span Activity::CreateChild(std::string_view name) {
  return AddChild(name, {Time().UtcNow().ticks + data_.deltaTimestamp * kTicksPerMillisecond});
}
// The given start is used as it is, without adding the shift: the caller must pass a time on the
// trace's scale.
Span Activity::CreateChild(std::string_view name, int64_t startMilliseconds) {
  return AddChild(name, FromUnixMilliseconds(startMilliseconds));
}
// The other name holds for this child alone. Children made below it start with the default from
// the constructor again.
Span Activity::CreateChildWithServiceName(std::string_view name, std::string_view service) {
  const Span child = CreateChild(name);
  child->data_.service_name = service;
  return child;
}

// Visits the span itself first, then its subtree in the order in which the children were made.
template <class Visit>
void Activity::EachBelow(const Visit& visit) {
  visit(*this);
  for (const Span& child : children_) child->EachBelow(visit);
}

// ---- What concerns others

Activity& Activity::SetCDNName(const std::string& provider) {
  // Climbs to the root first, so the name also reaches siblings and spans above. Later children
  // get it by copy in AddChild.
  Activity* root = this;
  while (root->parent_) root = root->parent_;
  root->EachBelow([&provider](Activity& span) { span.data_.download_cdn_name = provider; });
  return *this;
}
Activity& Activity::SetStatusCode(int status) {
  // A response concerns the call that made it and the operations around that call, so the walk
  // goes straight up and leaves siblings and children alone.
  for (Activity* span = this; span; span = span->parent_) span->data_.status_code = std::to_string(status);
  return *this;
}
Activity& Activity::SetResultCode(ResultCode code) {
  data_.result_code = int(code);
  data_.result_message = EnumName(code);
  return *this;
}
Activity& Activity::SetResponseCode(int code, std::string message, std::string detail) {
  data_.response_code = code;
  data_.response_message = std::move(message);
  data_.response_detail = std::move(detail);
  return *this;
}
Activity& Activity::SetRequestData(RestType type, std::string path) {
  data_.request_method = EnumName(type);
  data_.request_path = std::move(path);
  return *this;
}
Activity& Activity::SetContentData(int64_t length, const std::string& encoding) {
  // Without an encoding the length isn't stored either, and earlier values stay.
  if (encoding.empty()) return *this;
  data_.content_length = length;
  data_.content_encoding = Trim(encoding);
  return *this;
}
Activity& Activity::SetAttribute(std::string key, std::string value) {
  // Appends without looking for the key: setting it twice keeps both pairs, in order.
  data_.dynamicAttributes.emplace_back(std::move(key), std::move(value));
  return *this;
}

// ---- Sampling and time

void Activity::Sample(bool status, int rate) {
  EachBelow([status, rate](Activity& span) {
    span.data_.samplingStatus = status;
    span.data_.samplingValue = rate;
  });
}

// Derives the choice from the trace id instead of a new random number, so spans of one trace agree
// whenever they are asked with the same rate.
Activity& Activity::PresamplingWithValue(int rate) {
  uint32_t hash = 2166136261;  // of the identity's digits
  // The steps of 32-bit FNV-1a. The product wraps at 32 bits by the rules of unsigned numbers,
  // which the hash relies on.
  for (const char digit : data_.trace_id) hash = (hash ^ uint8_t(digit)) * 16777619;
  // The share of hashes up to the bound is about one in rate: for 4 the bound is 1073741823, a
  // quarter of the range. The test for a positive rate comes first, as it also keeps zero from the
  // division.
  Sample(rate > 0 && hash <= 4294967294u / uint32_t(rate), rate);
  return *this;
}
// Writes to the root and to this span with all below it. Spans between the two, and other
// branches, keep their values. It returns the root, so chained calls go on there and not on this
// span.
Activity& Activity::SetRootSampling(bool status, int rate) {
  Activity* root = this;
  while (root->parent_) root = root->parent_;
  root->data_.samplingStatus = status;
  root->data_.samplingValue = rate;
  Sample(status, rate);
  return *root;
}
// For a span begun without a shift: begun at 1000 ms and given 200, it starts at 1200. Finished
// when the device shows 1500, it ends at 1700, and the duration is still 500.
void Activity::SetDeltaTime(int64_t delta) {
  EachBelow([delta](Activity& span) {
    span.data_.deltaTimestamp = delta;
    span.data_.startTime.ticks += delta * kTicksPerMillisecond;
  });
}

// ---- Ends

void Activity::FinishSpan(std::string_view error, int64_t endMilliseconds, CodePlace place) {
  // Notes the place of an error unless this span or its direct parent has one already, so a child
  // ended by its parent doesn't repeat it.
  if (!error.empty() && !(parent_ && parent_->hasLocation_) && !hasLocation_) {
    data_.errorStackTrace = ToText(place);
    hasLocation_ = true;
  }
  // Children end before their parent. They get 0 as their end, so they take the clock even when
  // the parent was given an explicit time.
  for (const Span& child : children_) child->FinishSpan(error, 0, place);
  Finish(error, endMilliseconds);
}

void Activity::Finish(std::string_view error, int64_t endMilliseconds) {
  // Sets the flag and tests its old value in one step. A second call changes neither error nor
  // end, so a parent may safely finish children that ended earlier.
  if (std::exchange(isFinished_, true)) return;
  data_.error = !error.empty();
  // A message that the operation wrote into the record beforehand wins over the one passed here.
  if (data_.errorMessage.empty()) data_.errorMessage = error;
  // An end of 0 means now, moved by the stored shift. Any other value is taken as it is and must
  // be on the same scale as the start, or the duration comes out wrong, even negative.
  data_.endTime = endMilliseconds
                      ? FromUnixMilliseconds(endMilliseconds)
                      : UtcTime{Time().UtcNow().ticks + data_.deltaTimestamp * kTicksPerMillisecond};
  data_.duration_ms = float((data_.endTime.ticks - data_.startTime.ticks) / kTicksPerMillisecond);
  // 0 is also the initial value, so a rate deliberately set to 0 brings the same warning.
  QRDDebug::WarningIf(data_.samplingValue == 0, data_.name + " not set sampling value");
}

// Marks the subtree finished without writing end, duration or error. A later FinishSpan then finds
// the flag in Finish and leaves those fields alone.
void Activity::KillEvent() {
  EachBelow([](Activity& span) { span.isFinished_ = true; });
}

}  // namespace Music::QRD
