// The values that read and write themselves.
#include "engine/data/colour.h"
#include "engine/data/curve.h"
#include "engine/data/describe.h"
#include "engine/data/text.h"
#include "engine/time/date.h"

// Lets colours over time, curves, dates, raw JSON and lists of bools pass to and from JSON. Key
// structs are described field by field, so whole lists of them can go through ReadJson and
// WriteJson. The other values are pairs of functions: one fills a value behind a void pointer and
// reports whether the JSON fitted, the other builds JSON from it. Curves and gradients can also be
// read from a short text, but they are written back as lists of keys. The text readers fill a
// local value and hand it over at the end, so a refused text leaves the old value alone.
DESCRIBE(engine::Curve::Key) {
  field("time", &engine::Curve::Key::time);
  field("value", &engine::Curve::Key::value);
  field("inTangent", &engine::Curve::Key::inTangent);
  field("outTangent", &engine::Curve::Key::outTangent);
}
DESCRIBE(engine::Gradient::ColourKey) {
  field("place", &engine::Gradient::ColourKey::place);
  field("colour", &engine::Gradient::ColourKey::colour);
}
DESCRIBE(engine::Gradient::AlphaKey) {
  field("place", &engine::Gradient::AlphaKey::place);
  field("alpha", &engine::Gradient::AlphaKey::alpha);
}

namespace engine {
namespace {

// The keys of a text like "0 0, 0.5 1, 1 0": words, by blanks, between commas.
std::vector<std::vector<std::string>> KeysOf(std::string_view text) {
  std::vector<std::vector<std::string>> keys;
  for (const std::string& part : Split(text, ',')) {
    std::vector<std::string> words = Split(Trim(part), ' ');
    // The readers want exactly two words per key, so an empty word from doubled blanks would make
    // them refuse "0  1".
    std::erase(words, "");
    // A part without words is kept as an empty key, so two commas in a row make the readers refuse
    // the text.
    keys.push_back(std::move(words));
  }
  return keys;
}

// "0 0, 1 1": times and values, joined by straight lines.
bool ReadCurveText(std::string_view text, Curve& curve) {
  Curve read;
  for (const std::vector<std::string>& words : KeysOf(text)) {
    const auto time = words.size() == 2 ? ParseNumber(words[0]) : std::nullopt;
    const auto value = words.size() == 2 ? ParseNumber(words[1]) : std::nullopt;
    if (!time || !value) return false;
    Curve::Key key{float(*time), float(*value)};
    if (!read.keys.empty()) {
      Curve::Key& last = read.keys.back();
      // Times must rise strictly. Two equal ones would make the slope below divide by zero.
      if (key.time <= last.time) return false;
      // The slope is shared by the end of one key and the start of the next. For "0 0, 0.5 1, 1 0"
      // the first line has slope 1 / 0.5 = 2 and the second -1 / 0.5 = -2, so the middle key
      // arrives with 2 and leaves with -2.
      last.outTangent = key.inTangent = (key.value - last.value) / (key.time - last.time);
    }
    read.keys.push_back(key);
  }
  curve = std::move(read);
  return true;
}

// "0 coral, 1 #FFFFFF00": places and colours with their opacity.
bool ReadGradientText(std::string_view text, Gradient& gradient) {
  Gradient read;
  for (const std::vector<std::string>& words : KeysOf(text)) {
    const auto place = words.size() == 2 ? ParseNumber(words[0]) : std::nullopt;
    const auto colour = words.size() == 2 ? ParseColour(words[1]) : std::nullopt;
    if (!place || !colour) return false;
    read.colours.push_back({float(*place), *colour});
    // One word feeds both lists, so each place in the text gets a colour key and an alpha key.
    read.alphas.push_back({float(*place), colour->a});
  }
  gradient = std::move(read);
  return true;
}

// A moment in one zone. A text in another doesn't fit, except that an offset leads to universal time.
template <class Time, WrittenDate::Zone zone>
constexpr ValueType::Other kTime{
    [](const Json& json, void* value) {
      const std::optional<WrittenDate> date = ParseDate(json.AsText());
      // A local time takes just texts without a zone. Universal time takes whatever parses and
      // subtracts the offset: 12:00 written two hours ahead becomes 10:00.
      if (!date || (zone == WrittenDate::Zone::None && date->zone != zone)) return false;
      *static_cast<Time*>(value) = {date->ticks - date->offsetTicks};
      return true;
    },
    [](const void* value) {
      // Only the ticks come from the value; the zone in the text is that of the template.
      return Json(ToText(WrittenDate{static_cast<const Time*>(value)->ticks, zone}));
    }};

}  // namespace

namespace detail {

bool ReadKey(std::string_view text, int64_t& key) {
  const std::optional<int64_t> number = ParseInt(text);
  // On failure the caller's key keeps what it held.
  if (number) key = *number;
  return number.has_value();
}

const ValueType::Other kJsonValue{[](const Json& json, void* value) {
                                    *static_cast<Json*>(value) = json;
                                    return true;
                                  },
                                  [](const void* value) { return *static_cast<const Json*>(value); }};

// A vector<bool> packs its items into bits and has no bool in memory to point at, so the items are
// read and written by value here.
const ValueType::Other kBoolListValue{[](const Json& json, void* value) {
                                        // Null is let through like a list. Other kinds are refused
                                        // before the old list is touched.
                                        if (!json.IsArray() && !json.IsNull()) return false;
                                        std::vector<bool> read;
                                        for (const Json& item : json.items()) read.push_back(item.AsBool());
                                        *static_cast<std::vector<bool>*>(value) = std::move(read);
                                        return true;
                                      },
                                      [](const void* value) {
                                        Json json = Json::Array();
                                        for (const bool item : *static_cast<const std::vector<bool>*>(value))
                                          json.Add(item);
                                        return json;
                                      }};

const ValueType::Other kCurveValue{
    [](const Json& json, void* value) {
      Curve& curve = *static_cast<Curve*>(value);
      // A text brings times and values and gets its tangents computed. A list of keys brings its
      // own tangents and is read straight into the curve.
      if (json.IsText()) return ReadCurveText(json.AsText(), curve);
      return json.IsArray() && ReadJson(json, curve.keys);
    },
    [](const void* value) { return WriteJson(static_cast<const Curve*>(value)->keys); }};

const ValueType::Other kGradientValue{
    [](const Json& json, void* value) {
      Gradient& gradient = *static_cast<Gradient*>(value);
      if (json.IsText()) return ReadGradientText(json.AsText(), gradient);
      // The colours have to be there as a list, or the alphas aren't looked at.
      return json["colours"].IsArray() && ReadJson(json["colours"], gradient.colours) &&
             ReadJson(json["alphas"], gradient.alphas);
    },
    [](const void* value) {
      const Gradient& gradient = *static_cast<const Gradient*>(value);
      return Json::Object({{"colours", WriteJson(gradient.colours)}, {"alphas", WriteJson(gradient.alphas)}});
    }};

// Keeps the date as it was parsed, zone and offset included, where the two times below reduce it
// to ticks.
const ValueType::Other kWrittenDateValue{
    [](const Json& json, void* value) {
      const std::optional<WrittenDate> date = ParseDate(json.AsText());
      if (date) *static_cast<WrittenDate*>(value) = *date;
      return date.has_value();
    },
    [](const void* value) { return Json(ToText(*static_cast<const WrittenDate*>(value))); }};

const ValueType::Other kUtcTimeValue = kTime<UtcTime, WrittenDate::Zone::Utc>;
const ValueType::Other kLocalTimeValue = kTime<LocalTime, WrittenDate::Zone::None>;

}  // namespace detail
}  // namespace engine
