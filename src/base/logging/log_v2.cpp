/*
 * Writes tagged lines to the engine's log and lets through only the enabled tags once the filter
 * is on. Write is the centre: it checks the filter, has GetLog format the line, and then raises
 * the callback on the main thread. The tags, the filter flag and the gathered text share one lock,
 * as lines come from any thread. LogAppend and LogEnd collect several pieces and send them through
 * Write as one line. LogV2Helper starts the filter on the first frame and can pass lines on to the
 * category log.
 */
#include "base/logging/log_v2.h"

#include "base/logging/logger.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "engine/time/scheduler.h"

DESCRIBE(LogV2Helper) {
  field("NGTLog", &LogV2Helper::NGTLog);
}

namespace {

constexpr const char* DEBUG2_PREFS = "debug2";
constexpr size_t kTagLength = 20;
constexpr const char* kColours[] = {"#0000ffff", "#a52a2aff", "#ff00ffff",
                                    "#008000ff", "#800000ff", "#008080ff"};

using Tags = std::vector<std::string>;

struct LogV2State {
  bool isDebug = true;
  Event<LogType, std::string, std::string> onLog;

  std::mutex lock;                   // for what follows: any thread writes lines
  std::shared_ptr<const Tags> tags;  // replaced whole
  bool isInit = false;               // the filter is on
  std::optional<std::string> gathered;
};
LogV2State& state() {
  return PerRun<LogV2State>();
}
// Made before there is a second thread.
[[maybe_unused]] const bool logV2Registered = AddStartStep(StartStage::ProgramEntered, [] { state(); });

// Hands out shared ownership of a list that is never altered, so callers can search it without the
// lock, even while Enable puts another in its place.
std::shared_ptr<const Tags> EnabledTags() {
  const std::lock_guard guard(state().lock);
  return state().tags;
}

void Enable(Tags tags, bool startsFilter = false) {
  auto enabled = std::make_shared<const Tags>(std::move(tags));
  const std::lock_guard guard(state().lock);
  // After the swap `enabled` holds the old list. The guard is destroyed before it, so the old list
  // is let go outside the lock.
  state().tags.swap(enabled);
  // The flag is only ever switched on: SetTagHash leaves it as it is, and tags set before Init
  // don't filter anything yet.
  state().isInit |= startsFilter;
}

bool IsFiltering() {
  const std::lock_guard guard(state().lock);
  return state().isInit;
}

bool Has(const Tags& tags, std::string_view tag) {
  return std::find(tags.begin(), tags.end(), tag) != tags.end();
}

}  // namespace

std::vector<std::string> LogV2Type::GetAllValueFields() {
  return {LOADING_TIME,
          EVENT_ANALYTICS,
          ADS,
          DEV,
          DEVICEINFO,
          NOTE_GENERIATOR_META,
          SCENE_TRANSITION,
          AB_TEST,
          PUSH_NOTIFICATION,
          VRAX,
          LOG_CONFIG,
          LOAD_SONG_DATA,
          LOG_AUTO_BUILD,
          HTTP_REQUEST};
}

void LogV2::Init(std::optional<Tags> tagHash, bool showAllDefault) {
  // Stored tags win over the given ones. Without either, the enabled list is empty and only
  // verbose lines pass.
  if (preferences().Has(DEBUG2_PREFS)) return Enable(LoadTagHashFromPlayerPrefs(), true);
  if (showAllDefault && tagHash) SaveTagHashToPlayerPrefs(*tagHash);
  Enable(std::move(tagHash).value_or(Tags()), true);
}

void LogV2::SetTagHash(Tags tags) {
  SaveTagHashToPlayerPrefs(tags);
  Enable(std::move(tags));
}

std::vector<std::string> LogV2::GetListTagHash() {
  const auto tags = EnabledTags();
  return tags ? *tags : Tags();
}

void LogV2::SaveTagHashToPlayerPrefs(const Tags& tags) {
  std::string joined;
  // The tags "ads" and "dev" are stored as "ads:dev". A tag must not contain a colon, because
  // loading splits there.
  for (const std::string& tag : tags) joined += (joined.empty() ? "" : ":") + tag;
  preferences().SetText(DEBUG2_PREFS, joined);
  preferences().Save();
}

std::vector<std::string> LogV2::LoadTagHashFromPlayerPrefs() {
  return Split(preferences().GetText(DEBUG2_PREFS), ':');
}

bool LogV2::CheckTag(std::string_view tag) {
  const auto tags = EnabledTags();
  return tags && Has(*tags, tag);
}

std::string LogV2::GetLog(std::string_view tag, std::string_view message) {
  const auto tags = EnabledTags();
  size_t place = 0;
  // The colour follows the tag's place in the enabled list: place 7 gives 7 % 6 = 1, the second
  // colour. A tag that isn't enabled is treated as place 0.
  if (tags) place = std::find(tags->begin(), tags->end(), tag) - tags->begin();
  if (!tags || place == tags->size()) place = 0;
  std::string shown = "[" + std::string(tag) + "]";
  // Pads short tags so that messages line up: "[ads]" has 5 characters and gets 15 spaces. The
  // larger of the two lengths is used, so a long tag isn't cut.
  shown.resize(std::max(shown.size(), kTagLength), ' ');
  return "<b><color=" + std::string(kColours[place % std::size(kColours)]) + ">" + shown + "</color></b>" +
         std::string(message);
}

void LogV2::Write(LogType type, std::string_view tag, std::string_view message, bool verbose, Place place) {
  if (!verbose && IsFiltering() && !CheckTag(tag)) return;
  // Assert and Exception both become errors here; the separate flag in the line marks the
  // exception.
  const LogLevel level = type == LogType::Log       ? LogLevel::Info
                         : type == LogType::Warning ? LogLevel::Warning
                                                    : LogLevel::Error;
  engine::Log(
      {level, GetLog(tag, message), type == LogType::Exception, ToText(place) + " " + place.function_name()});
  if (IsMainThread()) {
    OnLogCallback().Raise(type, std::string(tag), std::string(message));
  } else {
    // The views may point to text that is gone when the posted task runs, so the task owns copies.
    PostToMain([type, tag = std::string(tag), message = std::string(message)] {
      OnLogCallback().Raise(type, tag, message);
    });
  }
}

void LogV2::LogAppend(std::string_view text, bool endLine) {
  // There is one gathered text for all threads, so pieces appended by several of them end up in
  // the same block.
  const std::lock_guard guard(state().lock);
  if (!state().isInit) return;
  if (!state().gathered) state().gathered.emplace();
  state().gathered->append(text).append(endLine ? "\n\n" : "\n");
}

void LogV2::LogEnd(LogType type, std::string_view tag, bool verbose, Place place) {
  std::string text;
  {
    const std::lock_guard guard(state().lock);
    if (!state().gathered) return;
    // The text is taken out under the lock but written after it. Write locks the same mutex again,
    // which would deadlock inside this block.
    text.swap(*state().gathered);
  }
  text += "\n\n\n";
  if (type == LogType::Log || type == LogType::Warning || type == LogType::Error) {
    Write(type, tag, text, verbose, place);
  }
}

std::string LogV2::SaveLog() {
  std::string text;
  for (const LogLine& line : LatestLogLines()) {
    // The exception flag is tested first, because Write gives such lines the level Error as well.
    text += line.exception                    ? "[EXCEPTION]"
            : line.level == LogLevel::Error   ? "[ERROR]"
            : line.level == LogLevel::Warning ? "[WARN]"
                                              : "[LOG]";
    text += line.text + "\n" + line.place + "\n";
  }
  const DateParts now = Time().LocalNow().Parts();
  // The name needs 6 + 14 + 4 = 24 characters and the closing zero, so 40 is enough. It is exact
  // to the second: two saves within one second share a name.
  char name[40];
  std::snprintf(name, sizeof name, "LogV2_%04d%02d%02d%02d%02d%02d.txt", now.year, now.month, now.day,
                now.hour, now.minute, now.second);
  const std::string path = CacheFolder() + "/LogV2 /" + name;
  return WriteFile(path, text) ? path : "";
}

Event<LogType, std::string, std::string>& LogV2::OnLogCallback() {
  return state().onLog;
}

bool& LogV2::IsDebug() {
  return state().isDebug;
}

void LogV2Helper::OnFirstFrame() {
  if (!App::Current()->options().headless) LogV2::Init();
  // Both switches are read just once, here. Changing them later neither adds nor removes this
  // listener.
  if (NGTLog && LogV2::IsDebug()) LogV2::OnLogCallback().Add(this, &LogV2Helper::PassOn);
}

void LogV2Helper::PassOn(LogType type, std::string tag, std::string message) {
  Util::Logger::Log(message, tag, type);
}
