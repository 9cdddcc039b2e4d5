/*
 * Reads dates as people write them by rewriting them for ParseDate. ReadDate asks ParseDate first,
 * and only if that fails do DayToIso and HourToIso build a text such as "2030-12-24T18:00" for a
 * second try. TakeWord shortens the view it is given, so DayToIso has to run first and leaves the
 * hour behind in it.
 */
#include "engine/time/read_date.h"

#include "engine/app/log.h"
#include "engine/data/text.h"

namespace engine {
namespace {

constexpr std::string_view kMonths[] = {"january",   "february", "march",    "april",
                                        "may",       "june",     "july",     "august",
                                        "september", "october",  "november", "december"};
constexpr std::string_view kDigits = "0123456789";

std::string TwoDigits(std::string_view number) {
  return (number.size() < 2 ? "0" : "") + std::string(number);
}

// A number or a name, and what parts it from the next.
std::string TakeWord(std::string_view& text) {
  const bool isNumber = !text.empty() && kDigits.find(text[0]) != kDigits.npos;
  const size_t end = std::min(
      isNumber ? text.find_first_not_of(kDigits) : text.find_first_of("0123456789/-., "), text.size());
  const std::string word(text.substr(0, end));
  // Drops the separators too, so that the next call starts at a word. With nothing left, the word
  // is empty.
  text.remove_prefix(std::min(text.find_first_not_of("/-., ", end), text.size()));
  return word;
}

// "Dec" is "12"; other words stay.
std::string MonthNumber(const std::string& word) {
  const std::string name = ToLower(word);
  const auto* const month =
      std::ranges::find_if(kMonths, [&](std::string_view one) { return one.starts_with(name); });
  // Fewer than three letters name no month; "Sept" gives "9".
  return name.size() < 3 || month == std::end(kMonths) ? word : std::to_string(month - kMonths + 1);
}

std::string DayToIso(std::string_view& text) {
  std::string first = MonthNumber(TakeWord(text)), second = TakeWord(text), third = TakeWord(text);
  if (first.size() == 4) return first + "-" + TwoDigits(MonthNumber(second)) + "-" + TwoDigits(third);
  // "24 Dec 2030" comes as day and month: the name turns into "12", so the two change places and
  // give "2030-12-24". With two plain numbers nothing is swapped.
  if (const std::string month = MonthNumber(second); month != second) second = std::exchange(first, month);
  return (third.size() == 2 ? "20" : "") + third + "-" + TwoDigits(first) + "-" + TwoDigits(second);
}

std::string HourToIso(std::string_view text) {
  if (text.starts_with('T')) text.remove_prefix(1);
  const size_t end = std::min(text.find_first_not_of("0123456789:."), text.size());
  std::vector<std::string> clock = Split(text.substr(0, end), ':');
  std::string_view zone = Trim(text.substr(end));
  if (const std::string half = ToUpper(zone.substr(0, 2)); half == "AM" || half == "PM") {
    const int64_t hour = ParseInt(clock[0]).value_or(0);
    if (hour < 1 || hour > 12) return "?";
    // 12 AM becomes 0 and 12 PM stays 12, as 12 % 12 is 0; 6 PM becomes 18.
    clock[0] = std::to_string(hour % 12 + (half == "PM" ? 12 : 0));
    if (clock.size() < 2) clock.push_back("00");
    zone = Trim(zone.substr(2));
  }
  std::string iso = "T";
  for (const std::string& number : clock) iso += (iso == "T" ? "" : ":") + TwoDigits(number);
  return iso + std::string(zone);
}

}  // namespace

std::optional<WrittenDate> ReadDate(std::string_view text) {
  text = Trim(text);
  if (text.empty()) return std::nullopt;
  if (const auto date = ParseDate(text)) return date;
  std::string_view rest = text;
  const std::string day = DayToIso(rest);
  const auto date = ParseDate(rest.empty() ? day : day + HourToIso(rest));
  if (!date) LogWarning("\"" + std::string(text) + "\" is no date");
  return date;
}

}  // namespace engine
