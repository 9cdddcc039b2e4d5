/*
 * Helpers for the content client: its log, addresses and environments, tables of song parameters,
 * masking and hashing of texts, headers, and a stopwatch. The address functions rest on SplitUrl,
 * and EnvironmentOf turns a host into the index by which the data set and the trace key are
 * chosen. The log switch and the list of messages already told are kept per run, while the
 * stopwatch keeps its state in itself.
 */
#include "content/sdk_utils.h"

#include <set>

#include "engine/app/app.h"
#include "engine/data/crypto.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/time/clock.h"

namespace Music::QRD {
namespace {

struct DebugSwitch {
  bool isOn = true;
  std::set<std::string> told;  // of what is told once
};

struct UrlParts {
  std::string scheme, host;  // the host without port and user
};
std::optional<UrlParts> SplitUrl(std::string_view url) {
  const size_t end = url.find("://");
  if (end == url.npos || end == 0) return std::nullopt;
  std::string_view host = url.substr(end + 3);
  // Path, query and fragment go first, so that an "@" or ":" in them isn't taken for a user or a
  // port.
  host = host.substr(0, host.find_first_of("/?#"));
  if (const size_t user = host.rfind('@'); user != host.npos) host.remove_prefix(user + 1);
  // A colon with "]" after it belongs to an IPv6 address: "[::1]" stays whole, while "[::1]:80"
  // loses its port.
  if (const size_t port = host.rfind(':'); port != host.npos && host.find(']', port) == host.npos)
    host = host.substr(0, port);
  if (host.empty()) return std::nullopt;
  return UrlParts{std::string(url.substr(0, end)), std::string(host)};
}

// Both tables are indexed by EnvironmentOf, 0 to 3, and must keep the order of its list of
// addresses.
constexpr const char* kDataSets[] = {"ms-kvb", "ms-kvb-staging", "ms-kvb-qc", "ms-kvb-dev"};
constexpr const char* kWriteKeys[] = {"traceKey", "traceKeyStaging", "traceKeyQc", "traceKeyDevelop"};

}  // namespace

void QRDDebug::Log(std::string_view message) {
  if (IsDebuggable()) LogInfo(TAG_NORMAL + std::string(message));
}
void QRDDebug::Warning(std::string_view message) {
  if (IsDebuggable()) LogWarning(TAG_WARNING + std::string(message));
}
void QRDDebug::Error(std::string_view message) {
  if (IsDebuggable()) LogWarning(TAG_ERROR + std::string(message));
}
void QRDDebug::ErrorOnce(const std::string& message, std::string_view tag) {
  // The message is noted even while the log is switched off, so switching it on later doesn't
  // bring it back.
  if (PerRun<DebugSwitch>().told.insert(message).second) Error(std::string(tag) + message);
}
void QRDDebug::LogIf(bool condition, std::string_view message) {
  if (condition) Log(message);
}
void QRDDebug::WarningIf(bool condition, std::string_view message) {
  if (condition) Warning(message);
}
void QRDDebug::ErrorIf(bool condition, std::string_view message) {
  if (condition) Error(message);
}
void QRDDebug::SetDebuggable(bool flag) {
  PerRun<DebugSwitch>().isOn = flag;
}
bool QRDDebug::IsDebuggable() {
  return PerRun<DebugSwitch>().isOn;
}

std::string Utils::ToSavablePath(const std::string& fileName) {
  return PersistentFolder() + "/" + fileName;
}

bool Utils::IsInternetReachable(std::string_view url) {
  const std::string host = GetHost(url);
  // For the machine itself the option of the running game decides. Without an address the host is
  // empty and the device's network is asked.
  if (host == "127.0.0.1" || host == "localhost") return App::Current()->options().network != "none";
  return NetworkReachability() != Reachability::None;
}

std::string Utils::GetEmbeddedMusicFilePath(const std::string& fileName) {
  return ContentFolder() + "/" + QRDConstant::EMBEDDED_MUSIC_FOLDER_NAME +
         (fileName.empty() ? "" : "/" + fileName);
}
std::string Utils::GetEmbeddedPlaylistPath(const std::string& fileName) {
  return ContentFolder() + "/" + QRDConstant::EMBEDDED_PLAYLIST_FOLDER_NAME +
         (fileName.empty() ? "" : "/" + fileName);
}

// One pair gives a code like "K7", two "QX07", three "QX07AB"; 0 or less gives "".
std::string Utils::RandomCode(int pairs) {
  const auto letter = [] { return char('A' + Dice().Range(0, 26)); };
  const auto digit = [] { return char('0' + Dice().Range(0, 10)); };
  std::string code;
  if (pairs == 1) return {letter(), digit()};
  for (int i = 0; i < pairs; ++i) {
    for (int k = 0; k < 2; ++k) code += i % 2 ? digit() : letter();
  }
  return code;
}

std::string Utils::HasQrdIdHeader(const std::vector<std::string>& header, std::string_view name) {
  // Blanks around a cell don't matter, but capitals do. The answer is the name without those
  // blanks.
  const bool has =
      std::ranges::any_of(header, [name](const std::string& cell) { return Trim(cell) == name; });
  return has ? std::string(name) : "";
}
std::string Utils::FindQrdIdHeader(const std::vector<std::string>& header) {
  // The order is the precedence: a table with both "qrd_id" and "qrd_id_v3" is read by the latter.
  for (const char* name : {"qrd_id_v3", "qrd_v3_id", "qrd_id"}) {
    if (std::string found = HasQrdIdHeader(header, name); !found.empty()) return found;
  }
  return "";
}

// Judges by the first three lines, skipping blank ones. The first line with text sets the number
// of fields, and the others may differ by one: after 6 fields, 5 still mean commas, but 4 mean
// tabs. A line without a comma decides for tabs at once, and so do nothing but blank lines.
Delimiter Utils::GetDelimiter(const std::vector<std::string>& lines) {
  if (lines.empty()) return Delimiter::Comma;
  int64_t fields = 0;
  for (size_t i = 0; i < std::min<size_t>(lines.size(), 3); ++i) {
    if (Trim(lines[i]).empty()) continue;
    const int64_t commas = std::ranges::count(lines[i], ',');
    if (commas == 0) return Delimiter::Tab;
    if (fields == 0) fields = commas + 1;
    if (std::abs(commas + 1 - fields) >= 2) return Delimiter::Tab;
  }
  return fields > 0 ? Delimiter::Comma : Delimiter::Tab;
}

// A blank address gives "" quietly; one that can't be split gives "" too but is logged.
std::string Utils::GetHost(std::string_view url) {
  if (Trim(url).empty()) return "";
  const std::optional<UrlParts> parts = SplitUrl(url);
  if (!parts) QRDDebug::Error("Invalid address");
  return parts ? parts->host : "";
}
std::string Utils::GetCDNInformation(std::string_view url) {
  if (Trim(url).empty()) return "";
  const std::optional<UrlParts> parts = SplitUrl(url);
  if (!parts) QRDDebug::Error("Exception: Invalid address");
  return parts ? parts->scheme + "://" + parts->host : "";
}

// Compares the whole text, unlike EnvironmentOf, which goes by the host. The test for empty comes
// first because an address that isn't set would match it.
bool Utils::IsValidEndpoint(std::string_view endpoint) {
  return !endpoint.empty() &&
         (endpoint == QRDConstant::API_BASE_URL() || endpoint == QRDConstant::API_BASE_URL_STAGING() ||
          endpoint == QRDConstant::API_BASE_URL_QC() || endpoint == QRDConstant::API_BASE_URL_DEV());
}
// The position in the list is the answer. A host that is none of the three gets 3, the develop
// environment, whether it is known or not.
int Utils::EnvironmentOf(std::string_view endpoint) {
  const std::string host = GetHost(endpoint);
  const std::string known[] = {QRDConstant::API_BASE_URL(), QRDConstant::API_BASE_URL_STAGING(),
                               QRDConstant::API_BASE_URL_QC()};
  int environment = 0;
  for (const std::string& url : known) {
    if (GetHost(url) == host) return environment;
    ++environment;
  }
  return environment;
}
std::string Utils::GetDataSet(std::string_view endpoint) {
  return kDataSets[EnvironmentOf(endpoint)];
}
std::string Utils::GetHoneycombKey(std::string_view endpoint) {
  return Setting(kWriteKeys[EnvironmentOf(endpoint)]);
}

std::string Utils::MaskingString(const std::string& text, int first, int last) {
  constexpr std::string_view kMask = "****";
  constexpr size_t kShortText = 11;
  const size_t length = text.size(), head = size_t(std::max(first, 0)), tail = size_t(std::max(last, 0));
  // The ends are shown only if more than the mask's four characters lie between them: with 4 and
  // 4, 16 letters from A to P become "ABCD****MNOP", while a text of 12 falls through to the rule
  // below.
  if (head + tail > 0 && head + tail + kMask.size() < length)
    return text.substr(0, head) + std::string(kMask) + text.substr(length - tail);
  // Shows four characters of a text longer than 4, else one. Below 11 characters the length is
  // kept, so "abcdef" becomes "abcd**" and "abc" becomes "a**"; from 11 on a fixed mask follows
  // that hides the length. An empty text gives the mask alone.
  const size_t prefix = length > 4 ? 4 : length < 2 ? length : 1;
  std::string masked = text.substr(0, prefix);
  if (masked.empty() || length >= kShortText) return masked + std::string(kMask);
  masked.resize(length, '*');
  return masked;
}

std::string Utils::GetHashSHA(std::string_view text) {
  // An empty text gives "" rather than the hash of nothing; otherwise it is 64 capital hex digits.
  return text.empty() ? "" : ToUpper(ToHex(Sha256(text)));
}

std::string Utils::GetFileExtension(std::string_view path) {
  const size_t dot = path.rfind('.');
  // A name that merely starts with its dot, such as ".hidden", has no extension; "a.tar.gz" has
  // "gz".
  return dot == path.npos || dot == 0 ? "" : std::string(path.substr(dot + 1));
}

std::string Utils::ArrayToString(const std::vector<std::string>& texts, char separator, bool brackets) {
  std::string joined;
  // The first element is known by its place in memory, not its content, so equal or empty texts
  // are separated too: "a", "a" and "" give "a,a,".
  for (const std::string& text : texts)
    joined += (&text == texts.data() ? "" : std::string(1, separator)) + text;
  return brackets ? "[" + joined + "]" : joined;
}

std::string QRDExtensionMethods::AddQuery(const std::string& url, std::string_view key,
                                          std::string_view value) {
  if (key.empty() || value.empty()) return url;
  // The first query follows "?", later ones "&". The value is escaped but the key goes in as it
  // is.
  return url + (url.find('?') == url.npos ? "?" : "&") + std::string(key) + "=" + EscapeUrl(value);
}
int QRDExtensionMethods::Get_IntValue(const HttpHeaders& headers, std::string_view name) {
  const int64_t value = ParseInt(FindHeader(headers, name)).value_or(0);
  // A number that doesn't fit into 32 bits counts as 0, like a missing one: 3000000000 gives 0.
  return value == int32_t(value) ? int(value) : 0;
}
bool QRDExtensionMethods::Get_BoolValue(const HttpHeaders& headers, std::string_view name) {
  return EqualsIgnoreCase(Trim(FindHeader(headers, name)), "true");
}

std::string StringExtension::ToColor(std::string_view text, Colour colour) {
  std::string bytes;
  // Clamped before rounding, so that each part fits one byte: red 1, green 0.5, blue 0 and alpha 1
  // give "FF8000FF".
  for (const float part : {colour.r, colour.g, colour.b, colour.a})
    bytes += char(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
  return "<color=#" + ToUpper(ToHex(bytes)) + ">" + std::string(text) + "</color>";
}

void CustomizedStopWatch::Start() {
  WatchState = EnumWatchState::Running;
  // Starting a running watch keeps its old start, so the time since then isn't lost.
  if (!std::exchange(runs_, true)) since_ = Time().RealTime();
}
void CustomizedStopWatch::Halt(EnumWatchState state) {
  // Must come before runs_ is cleared, since ElapsedTime adds the current stretch only while the
  // watch runs. 5 seconds, a halt of 3 and 2 more make 7; halting twice adds nothing.
  elapsed_ = ElapsedTime();
  runs_ = false;
  WatchState = state;
}
double CustomizedStopWatch::ElapsedTime() const {
  return elapsed_ + (runs_ ? Time().RealTime() - since_ : 0);
}

}  // namespace Music::QRD
