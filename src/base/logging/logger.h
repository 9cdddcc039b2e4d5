#pragma once

#include "base/logging/log_v2.h"
#include "engine/app/code_place.h"
#include "engine/data/math.h"

// A log by categories, for a viewer inside the game.
namespace Util {

enum class LogCat : int32_t { ALL = 0, EngineConsole = 1, Network = 2, Logic = 3, Tracking = 4 };

struct LogMessage {
  int64_t TimeStamp = 0;  // ticks of the device's time
  std::string CategoryName;
  std::string Text;
  ::LogType LogType = ::LogType::Log;
  std::string StackTrace;  // the caller's place in the code
};

struct LogCategory {
  std::string Name;
  Colour Color;
};

// How many messages there are of each type.
struct LogCounter {
  static constexpr int LOG_TYPE_COUNT = 5;
  std::array<int, LOG_TYPE_COUNT> LogCount{};

  void Set(const LogCounter& other) { *this = other; }
  void Clear() { LogCount.fill(0); }
  void Increase(LogType type) { ++(*this)[type]; }
  void Decrease(LogType type) { --(*this)[type]; }
  int& operator[](LogType type) { return LogCount.at(size_t(type)); }
};

class Logger : public Component {
 public:
  static constexpr const char* CategoryNameDefault = "EngineConsole";
  static constexpr const char* CategoryNameEngineConsole = "EngineConsole";

  static Ref<Logger> Instance();  // the first that wakes
  static std::function<void(const LogMessage&)>& onLog();

  static void Log(std::string_view message, std::string_view categoryName, LogType type,
                  const std::exception* error = nullptr, CodePlace place = CodePlace::current());
  static void Info(std::string_view message, std::string_view categoryName = "",
                   CodePlace place = CodePlace::current());
  static void Warning(std::string_view message, std::string_view categoryName,
                      CodePlace place = CodePlace::current());

  void OnCreated() override;
};

// All messages, and those of the categories that are switched on.
class LoggerData {
 public:
  std::vector<LogMessage> LogMessages, LogMessagesMasked;
  std::map<std::string, int> CategoryMask;  // each category's bit
  std::map<std::string, Colour> CategoryColors;
  std::vector<LogCategory> LogCategorys;  // the colours as they are stored
  int ColorIndex = 0;
  ::Util::LogCounter LogCounter;  // of the masked messages

  void Log(const LogMessage& message);
  void Clear();
  int CurrentCategoryMask() const { return currentMask_; }
  void SetCurrentCategoryMask(int mask);  // -1: every category
  const std::vector<LogMessage>& GetLogMessages() const { return LogMessages; }
  const std::vector<LogMessage>& GetMaskedLogMessages() const { return LogMessagesMasked; }
  bool IsMasked(const LogMessage& message) const;  // whether it is shown
  std::vector<std::string> GetCategoryNames() const;
  Colour GetCategoryColor(const std::string& name) const;
  void SetCategoryColor(const std::string& name, Colour colour) { CategoryColors[name] = colour; }
  void Copy(const LoggerData& other);

  void OnBeforeSerialize();
  void OnAfterDeserialize();

 private:
  void File(const LogMessage& message);
  void Show(const LogMessage& message);

  int currentMask_ = -1;
};

}  // namespace Util

// Which levels are written.
struct LogTypeConfig {
  bool debugEnabled = true, infoEnabled = true, warnEnabled = true, errorEnabled = true, fatalEnabled = true;
  bool Equals(const LogTypeConfig& other) const { return *this == other; }
  friend bool operator==(const LogTypeConfig&, const LogTypeConfig&) = default;
};

// Writes to the engine's log with a tag in front, and tells whom a line is about.
struct GdkLogger {
  static void Log(std::string_view tag, std::string_view message, const Component* context = nullptr);
  static void LogWarning(std::string_view tag, std::string_view message, const Component* context = nullptr);
  static void LogError(std::string_view tag, std::string_view message, const Component* context = nullptr);

  template <const char* kTag>
  struct Tagged {
    static void Log(std::string_view message, const Component* context = nullptr) {
      GdkLogger::Log(kTag, message, context);
    }
    static void LogWarning(std::string_view message, const Component* context = nullptr) {
      GdkLogger::LogWarning(kTag, message, context);
    }
    static void LogError(std::string_view message, const Component* context = nullptr) {
      GdkLogger::LogError(kTag, message, context);
    }
  };
  static constexpr char kAdDebugging[] = "AdDebugging", kDebugging[] = "Debugging";
  using AdDebugging = Tagged<kAdDebugging>;
  using Debugging = Tagged<kDebugging>;
};
