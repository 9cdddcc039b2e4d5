/*
 * Gets the parties and runs each by the clock. Init with a clock requests the addresses kept from
 * the last list, then asks the remote config for a new one; OnRemoteList ends what runs and
 * requests the new addresses. Request finds a file in the game, the cache or the net, Process
 * makes a party of it, and Schedule preloads, begins and ends it. list_ numbers the lists so that
 * late answers can be told apart, and awaited_ counts the parties still to come before
 * isInitialized_ is set. In developer mode, preferences can shift the time, choose another list or
 * replace a party.
 */
#include "liveops/party/party_manager.h"

#include <cstdio>

#include "analytics/analytics_helper.h"
#include "base/util/extended_game_object.h"
#include "config/files/game_setting_initial.h"
#include "config/remote/remote_config_manager.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/files/resources.h"
#include "engine/net/http.h"
#include "engine/scene/scene_news.h"
#include "engine/time/clock.h"
#include "liveops/party/party_constants.h"

using namespace LiveOp::PartySystem;
using Norq::Gdk::FeatureFlag::RemoteConfigManager;
using Orvane::Utils::AnalyticsHelper;

DESCRIBE(PartyManager) {
  field("enableLog", &PartyManager::enableLog);
}

namespace {

constexpr double kLook = 2;  // seconds between two looks at a party's clock
// 256 << 10 is 262144 bytes, the limit for a party's file from the net.
constexpr int64_t kLargestFile = 256 << 10;
constexpr std::string_view kOfTheGame = "jar:";

// "[-][d.]hh:mm:ss[.fffffff]" in seconds.
std::optional<double> ReadTimeSpan(std::string_view text) {
  text = Trim(text);
  const bool isBack = text.starts_with('-');
  if (isBack) text.remove_prefix(1);
  const size_t colon = text.find(':'), point = text.find('.');
  int64_t days = 0;
  // A point before the first colon ends the days; one after it belongs to the fraction of the
  // seconds. "1.02:30:00" gives 1 day and 02:30:00, so (26 * 60 + 30) * 60 = 95400 seconds. "1.5"
  // has no colon, leaves one part and is refused below.
  if (point < colon) {
    const auto read = ParseInt(text.substr(0, point));
    // The upper limit keeps the sum below far from overflowing. A negative number here would be a
    // second minus sign.
    if (!read || *read < 0 || *read > 3'650'000) return std::nullopt;
    days = *read;
    text.remove_prefix(point + 1);
  }
  const std::vector<std::string> parts = Split(text, ':');
  if (parts.size() != 3) return std::nullopt;
  const auto hours = ParseInt(parts[0]), minutes = ParseInt(parts[1]);
  const auto seconds = ParseNumber(parts[2]);
  // Written as !(x >= 0), so that a NaN is refused along with negative seconds.
  if (!hours || !minutes || !seconds || *hours < 0 || *hours > 23 || *minutes < 0 || *minutes > 59 ||
      !(*seconds >= 0) || *seconds >= 60)
    return std::nullopt;
  const double span = double((days * 24 + *hours) * 60 + *minutes) * 60 + *seconds;
  return isBack ? -span : span;
}

void CountIfNew(const char* event, const Party::PartyEventArgs& args) {
  if (!args.isNew) return;
  AnalyticsHelper& analytics = AnalyticsHelper::Instance();
  analytics.SetAccummulatedCount(event, analytics.GetAccumulatedCount(event, 1) + 1);
}

}  // namespace

// ---- Testers

bool PartyDebug::IsOn() {
  // Both are needed: a preference left over from testing does nothing outside developer mode.
  return preferences().GetInt(PartyConstants::PrefPartyCheat) == 1 &&
         GameSettingInitial::Instance()->bDevMode;
}
void PartyDebug::SetOn(bool isOn) {
  // Cleared on switching either way, so that testing begins at the real time. SetFakeTime doesn't
  // save by itself; the Save below writes both.
  SetFakeTime("");
  preferences().SetInt(PartyConstants::PrefPartyCheat, isOn ? 1 : 0);
  preferences().Save();
}
double PartyDebug::FakeOffset() {
  struct Read {
    std::string text;
    double seconds = 0;
  };
  Read& last = PerRun<Read>();
  const std::string text = preferences().GetText(PartyConstants::PrefPartyCheatTime);
  // CurrentTime comes here at each look of each party while cheats are on, so the text is parsed
  // only when it has changed. An unreadable text is remembered with offset 0 and thus logged once,
  // not at each look.
  if (text == last.text) return last.seconds;
  const auto span = ReadTimeSpan(text);
  if (!span && !text.empty()) LogError("parse time error: " + text);
  last = {text, span.value_or(0)};
  return last.seconds;
}
void PartyDebug::SetFakeTime(const std::string& span) {
  preferences().SetText(PartyConstants::PrefPartyCheatTime, span);
}
int PartyDebug::TestConfig() {
  // 0 stands for the ordinary list; RemoteList turns 1 and 2 into the test and dev keys.
  return GameSettingInitial::Instance()->bDevMode ? preferences().GetInt(PartyConstants::PrefPartyTestConfig)
                                                  : 0;
}
PartyPtr PartyDebug::Edited(const Party& party) {
  const std::string json = IsOn() ? preferences().GetText(PartyConstants::LocalPartyPrefix + party.id) : "";
  // None if there is no edited text or it can't be parsed; Process then keeps the party as it
  // came.
  return json.empty() ? nullptr : Party::ParseFromJSON(json);
}

void PartyManager::SetCheatEnabled(bool isOn) {
  // Does nothing until Init has been called with a clock, as hasBegun_ is set there.
  if (hasBegun_) PartyDebug::SetOn(isOn);
}
void PartyManager::SetTestPartyEnabled(int list) {
  preferences().SetInt(PartyConstants::PrefPartyTestConfig, list);
  preferences().Save();
}
void PartyManager::SetFakeTime(const std::string& span) {
  if (hasBegun_) PartyDebug::SetFakeTime(span);
}
void PartyManager::SaveEditedParty(const std::string& id, const std::string& json) {
  preferences().SetText(PartyConstants::LocalPartyPrefix + id, json);
  preferences().Save();
}

// ---- Life

void PartyManager::Init() {
  // Scenes and objects that appear after a party has begun need their replacements too, so both
  // events lead to ReplaceObjects.
  OnSceneLoaded().Add(this, &PartyManager::ReplaceObjects);
  dovik::ExtendedGameObject::Behaviour() = this;
  dovik::ExtendedGameObject::OnObjectInstantiated().Add(this, &PartyManager::ReplaceObjects);
}

void PartyManager::Init(Clock getCurrentTimeFunc) {
  clock_ = std::move(getCurrentTimeFunc);
  if (!std::exchange(hasBegun_, true)) {  // a start that failed is tried again
    // The kept parties start without waiting for the remote list, and only at the first call. A
    // later call just sets the clock and fetches the list again.
    for (const std::string& url : Cache().GetCachedPartyUrls()) Request(url);
  }
  RemoteConfigManager& remote = *RemoteConfigManager::Instance();
  remote.OnFetchComplete({this, &PartyManager::OnRemoteList});
  remote.FetchConfig();
}

LocalTime PartyManager::CurrentTime() const {
  // Until a clock is given, the device's local time serves.
  const LocalTime time = clock_ ? clock_() : Time().LocalNow();
  return CheatEnabled() ? time.AddSeconds(PartyDebug::FakeOffset()) : time;
}
LocalTime PartyManager::Now() {
  const Ref<PartyManager> manager = Instance();
  return manager ? manager->CurrentTime() : Time().LocalNow();
}

void PartyManager::AddPreloadUrl(const std::string& url) {
  if (hasBegun_) Cache().AddCachedAssetUrl(url);
}

// ---- The list

void PartyManager::OnRemoteList(bool isThere) {
  if (!isThere) {
    // Without a new list the parties requested from the kept addresses go on.
    isInitialized_ = true;
    return;
  }
  // From here on, answers to requests of the former list are dropped in Request.
  ++list_;
  // The routines stop first, so that none can activate a party again while the old ones are ended.
  for (const RoutineHandle& schedule : std::exchange(schedules_, {})) StopRoutine(schedule);
  for (const PartyPtr& party : std::exchange(parties, {})) {
    if (party->IsActivated()) party->Deactivate();
  }
  OnListReceive();
  const std::optional<std::vector<std::string>> list = RemoteList();
  if (!list) return;  // the next start has the parties that are kept
  const std::vector<std::string>& urls = *list;
  // Saved even when empty, so that parties taken off the list don't come back at the next start.
  Cache().SaveCachedPartyUrls(urls);
  // Has to be set before the requests: a kept file is processed within Request and counts down at
  // once.
  awaited_ = urls.size();
  isInitialized_ = urls.empty();
  for (const std::string& url : urls) Request(url);
}

std::optional<std::vector<std::string>> PartyManager::RemoteList() {
  const int test = PartyDebug::TestConfig();
  const char* const key = test == 1   ? PartyConstants::RemotePartyIDs_test
                          : test == 2 ? PartyConstants::RemotePartyIDs_dev
                                      : PartyConstants::RemotePartyIDs;
  const std::string* const text = RemoteConfigManager::Instance()->Values()->Find(key);
  std::vector<std::string> urls;
  // A missing or blank value means no parties and gives an empty list. A malformed one gives
  // nullopt instead, so that the kept addresses aren't overwritten.
  if (!text || Trim(*text).empty()) return urls;
  const Json::Parsed list = Json::Parse(*text);
  bool isList = list && list.value.IsArray();
  for (const Json& url : list.value.items()) {
    // One entry that is no text spoils the whole list; the addresses gathered so far are then
    // thrown away.
    isList = isList && url.IsText();
    urls.push_back(url.AsText());
  }
  if (isList) return urls;
  LogError(std::string(key) + " is no list of addresses: " + *text);
  return std::nullopt;
}

// ---- Files

void PartyManager::Request(const std::string& url) {
  if (url.starts_with(kOfTheGame)) {
    // "jar:a/b.json" is read as "a/b.json" from the content folder. These files are already on the
    // device, so they aren't cached.
    const auto file = ReadFileIn(ContentFolder(), url.substr(kOfTheGame.size()));
    if (!file) return LogError("The game has no party " + url);
    Process(*file);
    return;
  }
  if (!url.starts_with("http://") && !url.starts_with("https://"))
    return LogError("No address of a party: " + url);
  // A kept copy that can be read is enough, and the net isn't asked. If it can't be read, the file
  // is fetched again.
  if (const auto kept = Cache().LoadPartyFile(url); kept && Process(*kept)) return;
  const auto take = [this, url, list = list_](HttpRequest& request) {
    // list is the number at the time of sending. A request sent under list 1 and answered under
    // list 2 is ignored, as its party may no longer be wanted.
    if (request.error() != HttpError::None || list != list_) return;
    // What can't be read as a party is asked for again by the next start.
    if (Process(request.body())) Cache().SavePartyFile(url, request.body());
  };
  SendHttp({.url = url, .maxBytes = kLargestFile}, take, this);
}

bool PartyManager::Process(const std::string& json) {
  if (enableLog) LogInfo("[PARTY] " + json);
  PartyPtr party = Party::ParseFromJSON(json);
  if (!party) return false;
  // Swapped before anything is hooked on, so that the handlers and the routine get the edited
  // party.
  if (const PartyPtr edited = PartyDebug::Edited(*party)) party = edited;
  parties.push_back(party);
  party->OnActivate.Add(this, [this](const Party::PartyEventArgs& args) {
    for (const FeaturePtr& feature : args.party->features) {
      for (const BundlePtr& bundle : feature->listBundles) bundles_.Register(bundle);
    }
    // The bundles have to be registered by now; this applies them to objects that already exist.
    ReplaceObjects();
    CountIfNew("party_start", args);
  });
  party->OnDeactivate.Add(this, [this](const Party::PartyEventArgs& args) {
    for (const FeaturePtr& feature : args.party->features) {
      for (const BundlePtr& bundle : feature->listBundles) bundles_.Unregister(bundle);
    }
    CountIfNew("party_end", args);
  });
  // Others hook onto the party here, before its routine starts, or they could miss the first
  // preload or activation.
  OnPartyReceive(party);
  schedules_.push_back(StartRoutine(Schedule(party)));
  // Kept parties can be processed before a list is there, when nothing is awaited; the first test
  // keeps the count from falling below 0.
  if (awaited_ > 0 && --awaited_ == 0) isInitialized_ = true;
  return true;
}

// ---- Begin and end

// A party that was on in an earlier run begins anew and ends in its time. One that begins in this run stays
// until the next.
Routine PartyManager::Schedule(PartyPtr party) {
  // Taken before the loop, since Activate would change the answer.
  const bool wasOn = party->IsActivated();
  bool isPreloaded = false, isOn = false;
  for (;;) {
    const LocalTime now = CurrentTime();
    // Happens once and at the first look before the end, even long before the start, to leave time
    // for the files.
    if (now < party->endAt && !std::exchange(isPreloaded, true)) party->Preload();
    if (now >= party->endAt) {
      if (party->IsActivated()) party->Deactivate();
      // The loop goes on after the end, so if the clock is set back, the party can begin again.
      isOn = false;
    } else if (now >= party->startAt && !isOn) {
      // Asked anew at each look until it succeeds, so a condition met late still starts the party
      // within about two seconds.
      party->CheckCondition();
      isOn = party->GetConditionStatus() == PartyConditionChecker::Status::Success;
      if (isOn) party->Activate();
      // Leaving the routine is what keeps a new party on past endAt. Begun at 10:00 with its end
      // at 12:00, it stays for this run; in the next run wasOn is true, the loop goes on and the
      // end is carried out.
      if (isOn && !wasOn) co_return;
    }
    co_await RealSeconds(kLook);
  }
}
