/*
 * Sends categorised messages to a single listener, and keeps such messages in LoggerData for
 * display. There, Log stores a message, File gives a new category its bit and colour, and Show
 * adds it to the masked list and the counts if the mask allows. The full list is the source: a new
 * mask or a reload rebuilds the masked list and the counts from it. GdkLogger stands apart and
 * writes directly to the engine's log.
 */
#include "base/logging/logger.h"

#include "engine/time/clock.h"

namespace Util {
namespace {

constexpr Colour kPalette[] = {
    {0.196f, 0.804f, 0.196f}, {0, 1, 1},           {1, 0, 1},    {1, 0.75f, 0.8f}, {0, 1, 0},
    {1, 0.41f, 0.71f},        {1, 0.922f, 0.016f}, {1, 0.4f, 0}, {1, 0.647f, 0},   {1, 0.08f, 0.71f}};

struct LoggerState {
  Ref<Logger> instance;
  std::function<void(const LogMessage&)> onLog;
};

}  // namespace

Ref<Logger> Logger::Instance() {
  return PerRun<LoggerState>().instance;
}

std::function<void(const LogMessage&)>& Logger::onLog() {
  return PerRun<LoggerState>().onLog;
}

void Logger::OnCreated() {
  // Later instances leave the first one in place.
  if (!Instance()) PerRun<LoggerState>().instance = this;
}

void Logger::Log(std::string_view message, std::string_view categoryName, LogType type,
                 const std::exception* error, CodePlace place) {
  // Without a listener the message is dropped before any text is built.
  if (!onLog()) return;
  std::string text(message);
  if (error) text += std::string("\n") + error->what();
  onLog()({Time().LocalNow().ticks, std::string(categoryName), std::move(text), type,
           ToText(place) + " " + place.function_name()});
}

void Logger::Info(std::string_view message, std::string_view categoryName, CodePlace place) {
  Log(message, categoryName, LogType::Log, nullptr, place);
}

void Logger::Warning(std::string_view message, std::string_view categoryName, CodePlace place) {
  Log(message, categoryName, LogType::Warning, nullptr, place);
}

void LoggerData::Log(const LogMessage& message) {
  LogMessages.push_back(message);
  File(message);
}

void LoggerData::File(const LogMessage& message) {
  const std::string& name = message.CategoryName;
  // The bit comes from the number of categories known before this one is inserted: the first gets
  // 1, the second 2, the third 4.
  if (!CategoryMask.contains(name)) {
    // The 33rd category shares the bit of the first.
    CategoryMask[name] = int(1u << (CategoryMask.size() % 32));
    // A colour that was set or loaded earlier is kept. Otherwise the ten palette colours are given
    // out in turn, starting over after the last; the console category takes none of them.
    if (!CategoryColors.contains(name)) {
      const bool isConsole = name == Logger::CategoryNameEngineConsole;
      CategoryColors[name] = isConsole ? Colour() : kPalette[ColorIndex];
      if (!isConsole) ColorIndex = (ColorIndex + 1) % int(std::size(kPalette));
    }
  }
  Show(message);
}

void LoggerData::Show(const LogMessage& message) {
  // The masked list and the counts change together here, so the counts match the list.
  if (!IsMasked(message)) return;
  LogMessagesMasked.push_back(message);
  LogCounter.Increase(message.LogType);
}

bool LoggerData::IsMasked(const LogMessage& message) const {
  const auto mask = CategoryMask.find(message.CategoryName);
  if (mask == CategoryMask.end()) return false;
  // A mask of 5 shows the categories with bits 1 and 4, but not the one with bit 2. A category
  // that File hasn't seen is hidden even at -1.
  return currentMask_ == -1 || (currentMask_ & mask->second) == mask->second;
}

void LoggerData::Clear() {
  LogMessages.clear();
  LogMessagesMasked.clear();
  LogCounter.Clear();
  // Known categories keep their bits and colours; only the next new one starts at the first
  // palette colour again.
  ColorIndex = 0;
}

void LoggerData::SetCurrentCategoryMask(int mask) {
  currentMask_ = mask;
  LogMessagesMasked.clear();
  LogCounter.Clear();
  // Show is enough here, since the categories' bits don't depend on the chosen mask.
  for (const LogMessage& message : LogMessages) Show(message);
}

std::vector<std::string> LoggerData::GetCategoryNames() const {
  std::vector<std::string> names;
  for (const auto& [name, mask] : CategoryMask) names.push_back(name);
  return names;
}

Colour LoggerData::GetCategoryColor(const std::string& name) const {
  const auto colour = CategoryColors.find(name);
  // Looks the name up without inserting it; an unknown category is black.
  return colour == CategoryColors.end() ? Colour{0, 0, 0} : colour->second;
}

void LoggerData::Copy(const LoggerData& other) {
  const std::vector<LogMessage> theirs = other.LogMessages;  // it may be this one
  LogMessages.insert(LogMessages.end(), theirs.begin(), theirs.end());
}

void LoggerData::OnBeforeSerialize() {
  LogCategorys.clear();
  for (const auto& [name, colour] : CategoryColors) LogCategorys.push_back({name, colour});
}

void LoggerData::OnAfterDeserialize() {
  CategoryColors.clear();
  // The colours must be back before File runs, or it would give the categories new ones from the
  // palette.
  for (const LogCategory& category : LogCategorys) CategoryColors[category.Name] = category.Color;
  CategoryMask.clear();
  LogMessagesMasked.clear();
  LogCounter.Clear();
  // Bits are given out anew in the order in which categories first appear in the messages, so a
  // category's bit may differ from the one it had before.
  for (const LogMessage& message : LogMessages) File(message);
}

}  // namespace Util

namespace {

void WriteTagged(LogLevel level, std::string_view tag, std::string_view message, const Component* context) {
  // The component's path takes the place field, which is empty without a component.
  Log({level, "[" + std::string(tag) + "] " + std::string(message), false, context ? context->Path() : ""});
}

}  // namespace

void GdkLogger::Log(std::string_view tag, std::string_view message, const Component* context) {
  WriteTagged(LogLevel::Info, tag, message, context);
}
void GdkLogger::LogWarning(std::string_view tag, std::string_view message, const Component* context) {
  WriteTagged(LogLevel::Warning, tag, message, context);
}
void GdkLogger::LogError(std::string_view tag, std::string_view message, const Component* context) {
  WriteTagged(LogLevel::Error, tag, message, context);
}
