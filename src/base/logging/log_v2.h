#pragma once

#include <concepts>

#include "engine/app/code_place.h"
#include "game.h"

// What a line reports, with the numbers that stored settings know it by.
enum class LogType : int32_t { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

// The tags in use.
struct LogV2Type {
  static constexpr const char* LOADING_TIME = "loading_time";
  static constexpr const char* EVENT_ANALYTICS = "event_analytics";
  static constexpr const char* ADS = "ads";
  static constexpr const char* DEV = "dev";
  static constexpr const char* DEVICEINFO = "deviceinfo";
  static constexpr const char* NOTE_GENERIATOR_META = "notegenerator_meta";
  static constexpr const char* SCENE_TRANSITION = "scene_trasition";
  static constexpr const char* AB_TEST = "ab_test";
  static constexpr const char* PUSH_NOTIFICATION = "push_notification";
  static constexpr const char* VRAX = "vrax";
  static constexpr const char* LOG_CONFIG = "log_config";
  static constexpr const char* LOAD_SONG_DATA = "load_song_data";
  static constexpr const char* LOG_AUTO_BUILD = "log_auto_build";
  static constexpr const char* HTTP_REQUEST = "http_request";

  static std::vector<std::string> GetAllValueFields();
};

// One way to write a line: LogV2::Log("text"), LogV2::Log("text", true) or LogV2::Log("tag", "text", true),
// where `true` makes it verbose.
template <LogType kType>
struct LogV2Line {
  using Place = CodePlace;
  void operator()(std::string_view message, Place place = Place::current()) const;
  void operator()(std::string_view message, std::same_as<bool> auto verbose,
                  Place place = Place::current()) const;
  void operator()(std::string_view tag, std::string_view message, bool verbose = false,
                  Place place = Place::current()) const;
};

// The game's tagged log. Before Init every line passes, then those of the enabled tags and the verbose ones.
// Lines may come from any thread; everything else is for the main thread.
class LogV2 {
 public:
  using Place = CodePlace;

  // Starts the filter with the tags kept in the preferences, else with the given ones, which are kept from
  // then on if `showAllDefault` says so.
  static void Init(std::optional<std::vector<std::string>> tagHash = {}, bool showAllDefault = false);
  static void SetTagHash(std::vector<std::string> tags);  // and keeps them
  static std::vector<std::string> GetListTagHash();
  static void SaveTagHashToPlayerPrefs(const std::vector<std::string>& tags);
  static std::vector<std::string> LoadTagHashFromPlayerPrefs();
  static bool CheckTag(std::string_view tag);

  static constexpr LogV2Line<LogType::Log> Log{};
  static constexpr LogV2Line<LogType::Warning> LogWarning{};
  static constexpr LogV2Line<LogType::Error> LogError{};
  static void LogException(const std::exception& error, bool verbose = false,
                           Place place = Place::current()) {
    Write(LogType::Exception, LogV2Type::DEV, error.what(), verbose, place);
  }
  static void LogException(std::string_view tag, const std::exception& error, bool verbose = false,
                           Place place = Place::current()) {
    Write(LogType::Exception, tag, error.what(), verbose, place);
  }

  // The line as it is written: the tag in its colour, then the message.
  static std::string GetLog(std::string_view tag, std::string_view message);

  // Several lines that are written as one. Nothing is gathered before Init.
  static void LogAppend(std::string_view text, bool endLine = false);
  static void LogEnd(LogType type, std::string_view tag = LogV2Type::DEV, bool verbose = false,
                     Place place = Place::current());

  // Writes the latest lines of the run to a file in the cache folder; answers its path, or "" when it failed.
  static std::string SaveLog();

  // Whoever wants the lines that pass: their type, tag and message, on the main thread.
  static Event<LogType, std::string, std::string>& OnLogCallback();
  static bool& IsDebug();  // lines may be passed on to the category log

 private:
  template <LogType kType>
  friend struct LogV2Line;
  static void Write(LogType type, std::string_view tag, std::string_view message, bool verbose, Place place);
};

template <LogType kType>
void LogV2Line<kType>::operator()(std::string_view message, Place place) const {
  LogV2::Write(kType, LogV2Type::DEV, message, false, place);
}
template <LogType kType>
void LogV2Line<kType>::operator()(std::string_view message, std::same_as<bool> auto verbose,
                                  Place place) const {
  LogV2::Write(kType, LogV2Type::DEV, message, verbose, place);
}
template <LogType kType>
void LogV2Line<kType>::operator()(std::string_view tag, std::string_view message, bool verbose,
                                  Place place) const {
  LogV2::Write(kType, tag, message, verbose, place);
}

// Starts the tag filter. In a run without a window every tag stays visible.
class LogV2Helper : public Component {
 public:
  bool NGTLog = false;  // passes the lines on to the category log
  void OnFirstFrame() override;

 private:
  void PassOn(LogType type, std::string tag, std::string message);
};
