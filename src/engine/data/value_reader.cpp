/*
 * Moves values between JSON, text and C++ memory, led by the descriptions in ValueType and
 * TypeInfo. ValueReader::Read chooses by kind and calls itself for what lies inside; a text that
 * isn't yet a value goes on to ReadText, and what doesn't fit ends in Fail, which reports its
 * path. WriteJson goes the other way, FollowPath leads to a single member, ReadRow fills a record
 * from cells and CopyMembers copies one. Where Field::In gives no address the member is a
 * property: the work is done on a Borrowed copy, which SetProperty then hands to the setter.
 */
#include "engine/data/value_reader.h"

#include "engine/app/log.h"
#include "engine/data/colour.h"
#include "engine/data/curve.h"
#include "engine/data/text.h"
#include "engine/files/resources.h"
#include "engine/time/date.h"

namespace engine {
namespace {

using Kind = ValueType::Kind;
__extension__ using Wide = __int128;  // holds every whole number of 64 bits, signed or not

constexpr int kDeepest = 200;  // beyond that a text is broken or hostile

bool IsWhole(Kind kind) {
  return kind == Kind::Int || kind == Kind::Enum;
}

// Stores a whole number if the type has room for it.
bool StoreWhole(Wide number, const ValueType& type, void* value) {
  const int bits = int(type.size) * 8;
  // One signed byte has room for -128 to 127, one unsigned byte for 0 to 255. The shifts need the
  // wide type: for 8 unsigned bytes the bound is 2^64 - 1, reached by way of 2^64.
  const Wide lowest = type.isSigned ? -(Wide(1) << (bits - 1)) : 0;
  const Wide highest = (Wide(1) << (type.isSigned ? bits - 1 : bits)) - 1;
  if (number < lowest || number > highest) return false;
  std::memcpy(value, &number, type.size);  // the low bytes come first on every system the game runs on
  return true;
}

std::optional<Wide> WholeOf(const Json& json) {
  if (json.kind() == Json::Kind::Int) {
    // -1 is both a number and the answer for one above the signed range. A second reading as
    // unsigned tells them apart: if that isn't 0, the number was a large one such as 2^63.
    const int64_t number = json.AsInt(-1);
    return number == -1 && json.AsUnsigned() != 0 ? Wide(json.AsUnsigned()) : Wide(number);
  }
  const double number = json.AsNumber(NAN);
  // Turned round so that NaN is refused too. The bound keeps the cast within 128 bits; whether the
  // number fits the type is left to StoreWhole. The cast drops fractions: 2.9 becomes 2.
  if (!(std::abs(number) < 0x1p65)) return std::nullopt;
  return Wide(number);
}

bool StoreFloat(double number, const ValueType& type, void* value) {
  if (type.size == sizeof(double)) {
    *static_cast<double*>(value) = number;
    return true;
  }
  const float single = float(number);
  // A finite number such as 1e39 must not turn into infinity on its way to a float; an infinity
  // that was given stays one.
  if (std::isfinite(number) && !std::isfinite(single)) return false;
  *static_cast<float*>(value) = single;
  return true;
}

// The numbers of "10 20", "1, 2" or "300x72"; none when something else stands there.
std::optional<std::vector<float>> NumbersOf(std::string_view text) {
  std::string blanks(text);
  for (char& c : blanks) {
    // All separators become blanks, and the empty parts between neighbouring blanks are skipped
    // below. So "1, 2" gives two numbers, and an empty text gives an empty list, not none.
    if (c == ',' || c == 'x' || c == '\t' || c == '\n') c = ' ';
  }
  std::vector<float> numbers;
  for (const std::string& part : Split(blanks, ' ')) {
    if (part.empty()) continue;
    const std::optional<double> number = ParseNumber(part);
    if (!number) return std::nullopt;
    numbers.push_back(float(*number));
  }
  return numbers;
}

std::string_view Expected(const ValueType& type) {
  switch (type.kind) {
    case Kind::Record:
    case Kind::Map: return "an object";
    case Kind::Bool: return "true or false";
    case Kind::Int: return "a whole number in range";
    case Kind::Float: return "a number";
    case Kind::Enum: return "one of its names";
    case Kind::Text: return "a text";
    case Kind::Numbers: return type.id == typeid(Colour) ? "a colour" : "numbers";
    case Kind::List: return "a list";
    case Kind::Reference: return "a name";
    default: return "another value";
  }
}

// A property's value outside of its object.
struct Borrowed {
  // Holds a value of its own, filled from the constant or by the getter. Changes to it don't reach
  // the object until SetProperty is called.
  Borrowed(const Field& field, const void* record) : value(MakeValue(*field.type)) {
    if (field.constant) {
      field.type->copy(value.get(), field.constant.get());
    } else {
      field.get(field.getter, static_cast<const char*>(record) + field.offset, value.get());
    }
  }
  std::shared_ptr<void> value;
};

void SetProperty(const Field& field, void* record, const void* value) {
  field.set(field.setter, static_cast<char*>(record) + field.offset, value);
}

}  // namespace

int64_t LoadWhole(const ValueType& type, const void* value) {
  // Zeroed first, as a smaller type fills just the low bytes.
  int64_t number = 0;
  std::memcpy(&number, value, type.size);
  const int spare = 64 - int(type.size) * 8;
  // Moves the sign bit to the top and back, which spreads it: the signed byte 0xFF becomes -1.
  // Unsigned 64 bits above the signed range come out negative, and WriteJson casts them back.
  return type.isSigned ? int64_t(uint64_t(number) << spare) >> spare : number;
}

// Always answers false, so that callers can report and give up in one statement. The places form a
// chain from the innermost outwards, so each part goes in front of the path: "x", then "[2].x",
// then "points[2].x".
bool ValueReader::Fail(const Place* place, const std::string& problem) const {
  if (!report_) return false;
  std::string path;
  for (; place; place = place->up) {
    // A name without data marks a place in a list; a map's empty key still has data and counts as
    // a name.
    if (place->name.data()) {
      path.insert(0, std::string(place->name) + (path.empty() || path[0] == '[' ? "" : "."));
    } else {
      path.insert(0, "[" + std::to_string(place->index) + "]" + (path.empty() || path[0] == '[' ? "" : "."));
    }
  }
  report_(path, problem);
  return false;
}

// Names the value only where a person wrote it: one from outside may be a secret.
bool ValueReader::Misfit(const Json& json, std::string_view expected, const Place* place) const {
  if (!report_) return false;
  // In the order of Json::Kind, as its value is the index below; Int and Float read the same to a
  // person.
  static constexpr std::string_view kKinds[] = {"null",   "a truth value", "a number", "a number",
                                                "a text", "a list",        "an object"};
  const std::string got = written ? "\"" + (json.IsText() ? json.AsText() : json.Dump()) + "\""
                                  : std::string(kKinds[size_t(json.kind())]);
  return Fail(place, "expected " + std::string(expected) + ", got " + got);
}

// Null is dealt with first, then each kind takes the JSON that suits it and returns. A break from
// the second switch means that it didn't suit: a text gets another chance in ReadText, the rest is
// a misfit.
bool ValueReader::Read(const Json& json, const ValueType& type, void* value, const Place* place) {
  if (place && place->depth > kDeepest) return Fail(place, "is nested too deeply");
  // Null empties what can be empty and leaves numbers, truth values and records as they were. It
  // counts as read in either case.
  if (json.IsNull()) {
    switch (type.kind) {
      case Kind::Text: static_cast<std::string*>(value)->clear(); break;
      case Kind::List: type.list->resize(value, 0); break;
      case Kind::Map: type.map->clear(value); break;
      case Kind::Box: type.box->empty(value); break;
      case Kind::Reference: type.reference->set(value, nullptr); break;
      case Kind::Other: type.other->read(json, value); break;
      default: break;  // as if it were absent
    }
    return true;
  }
  // A Place points to its parent and views its name, so it may live no longer than the call that
  // it is made for.
  const auto below = [place](std::string_view name, size_t index = 0) {
    return Place{place, name, index, place ? place->depth + 1 : 0};
  };

  switch (type.kind) {
    case Kind::Record: {
      const TypeInfo* record = TypeInfo::Find(type.id);
      if (!record) return Fail(place, "is of a type without a description");
      if (!json.IsObject()) break;
      // Problems with members are reported one by one, but the record itself counts as read.
      ReadRecord(json, *record, value, place);
      return true;
    }
    case Kind::Bool:
      // A number other than 0 is true.
      if (json.kind() == Json::Kind::Bool || json.IsNumber()) {
        *static_cast<bool*>(value) = json.AsBool(json.AsNumber() != 0);
        return true;
      }
      break;
    case Kind::Int:
    case Kind::Enum:
      if (json.IsNumber()) {
        const std::optional<Wide> whole = WholeOf(json);
        if (whole && StoreWhole(*whole, type, value)) return true;
      }
      break;
    case Kind::Float:
      if (json.IsNumber() && StoreFloat(json.AsNumber(), type, value)) return true;
      break;
    case Kind::Text:
      // Numbers and truth values become their JSON text: 12 gives "12", true gives "true".
      if (json.IsArray() || json.IsObject()) break;
      *static_cast<std::string*>(value) = json.IsText() ? json.AsText() : json.Dump();
      return true;
    case Kind::Numbers: {
      float* numbers = static_cast<float*>(value);
      if (json.IsArray()) {
        // Goes by position. With fewer items the remaining numbers keep their values, and surplus
        // items are ignored.
        for (size_t i = 0; i < std::min(json.size(), type.names.size()); ++i) {
          const Place at = below({}, i);
          Read(json[i], kValueType<float>, numbers + i, &at);
        }
        return true;
      }
      if (!json.IsObject()) break;
      for (size_t i = 0; i < type.names.size(); ++i) {
        const Place at = below(type.names[i]);
        // A name that is absent leaves its number alone, so {"x": 5} changes x and nothing else.
        if (const Json* number = json.Find(type.names[i])) Read(*number, kValueType<float>, numbers + i, &at);
      }
      return true;
    }
    case Kind::List:
      if (!json.IsArray()) break;
      // Emptied before it grows, so that no old item shows through where the new one leaves
      // members out.
      type.list->resize(value, 0);
      type.list->resize(value, json.size());
      // The size is asked again because a list need not take on the size that it was told.
      for (size_t i = 0; i < std::min(json.size(), type.list->size(value)); ++i) {
        const Place at = below({}, i);
        Read(json[i], *type.item, type.list->at(value, i), &at);
      }
      return true;
    case Kind::Map:
      if (!json.IsObject()) break;
      type.map->clear(value);
      for (const auto& [key, item] : json.members()) {
        const Place at = below(key);
        // The last argument asks for an entry to be made. None comes back for a key that the map
        // can't take; that one is reported and the others are still read.
        if (void* made = type.map->find(value, key, true)) {
          Read(item, *type.item, made, &at);
        } else {
          Fail(&at, "is no key of this map");
        }
      }
      return true;
    case Kind::Box: {
      // A box that was empty is filled for the reading and emptied again if that fails. One that
      // had a content is read in place, so what the JSON doesn't mention stays.
      const bool wasEmpty = !type.box->get(value);
      if (Read(json, *type.item, wasEmpty ? type.box->fill(value) : type.box->get(value), place)) return true;
      if (wasEmpty) type.box->empty(value);
      return false;
    }
    case Kind::Reference: return ReadReference(json, type, value, place);
    case Kind::Other:
      if (type.other->read(json, value)) return true;
      break;
  }
  if (json.IsText()) return ReadText(json.AsText(), type, value, place);
  return Misfit(json, Expected(type), place);
}

// What a text can stand for besides itself.
bool ValueReader::ReadText(std::string_view text, const ValueType& type, void* value, const Place* place) {
  // Numbers and truth values in the form of text are accepted only from sources that have nothing
  // but text, or where a person wrote them.
  const bool textIsValue = options_.textIsValue || written;
  if (type.kind == Kind::Enum) {
    // Names go before digits, which are tried further down.
    if (const std::optional<int64_t> named = EnumValue(type.id, text)) return StoreWhole(*named, type, value);
  }
  // Colours need no option: a text is one of their usual forms in JSON.
  if (type.kind == Kind::Numbers && type.id == typeid(Colour)) {
    if (const std::optional<Colour> colour = ParseColour(text)) {
      *static_cast<Colour*>(value) = *colour;
      return true;
    }
  }
  if (textIsValue && IsWhole(type.kind)) {
    if (const std::optional<int64_t> number = ParseInt(text); number && StoreWhole(*number, type, value))
      return true;
  }
  if (textIsValue && type.kind == Kind::Float) {
    if (const std::optional<double> number = ParseNumber(text); number && StoreFloat(*number, type, value))
      return true;
  }
  if (textIsValue && type.kind == Kind::Bool) {
    // Just 1, 0, true and false count, in any letter case and with blanks around them; "yes" is a
    // misfit.
    const std::string_view word = Trim(text);
    const bool yes = word == "1" || EqualsIgnoreCase(word, "true");
    if (yes || word == "0" || EqualsIgnoreCase(word, "false")) {
      *static_cast<bool*>(value) = yes;
      return true;
    }
  }
  if (written && type.kind == Kind::Numbers) {
    const std::optional<std::vector<float>> numbers = NumbersOf(text);
    const size_t count = type.names.size();
    const bool mayBeFewer =
        type.id == typeid(Vec3) || type.id == typeid(Colour);  // without z, without opacity
    // The count is checked before anything is copied, so a text that doesn't fit changes nothing.
    // "10 20" for a Vec3 sets x and y and leaves z as it was; three numbers for a Colour leave its
    // opacity.
    if (numbers && (numbers->size() == count || (mayBeFewer && numbers->size() == count - 1))) {
      std::copy(numbers->begin(), numbers->end(), static_cast<float*>(value));
      return true;
    }
  }
  if (written && type.kind == Kind::List) {
    // Blanks part the items only if these are numbers and there is no comma: "1 2 3" gives three.
    // For texts "red hat, blue" gives "red hat" and "blue".
    const bool blanks =
        text.find(',') == text.npos && (IsWhole(type.item->kind) || type.item->kind == Kind::Float);
    Json items = Json::Array();
    for (const std::string& part : Split(text, blanks ? ' ' : ',')) {
      if (!Trim(part).empty()) items.Add(Json(Trim(part)));
    }
    // The items are still texts. Read brings each of them back here, where it becomes a value of
    // the item's type.
    return Read(items, type, value, place);
  }
  return Misfit(Json(text), Expected(type), place);
}

bool ValueReader::ReadReference(const Json& json, const ValueType& type, void* value, const Place* place) {
  const ValueType::Reference& reference = *type.reference;
  if (!json.IsText()) return Misfit(json, Expected(type), place);
  const std::string& text = json.AsText();
  Tracked* target = nullptr;
  // An empty text skips the search and sets the reference to null.
  if (!text.empty()) {
    if (reference.to == ValueType::Reference::To::Asset) {
      target = detail::Load(reference.type, text, file).Get();
    } else if (resolve) {
      // Without a resolver, anything that isn't an asset leads nowhere.
      target = resolve(text, reference);
    }
    if (!target) return Fail(place, "leads nowhere: \"" + text + "\"");
  }
  // set refuses a target of the wrong type; that is reported apart from a name that wasn't found.
  return reference.set(value, target) || Fail(place, "leads to another type: \"" + text + "\"");
}

bool ValueReader::Read(const Json& json, const TypeInfo& type, void* record) {
  // There is no place yet, so a report from here has an empty path and those for members start
  // with the member's name.
  if (!json.IsObject()) return Misfit(json, "an object", nullptr);
  ReadRecord(json, type, record, nullptr);
  return true;
}

bool ValueReader::ReadMember(const Json& json, const Field& field, void* record, const Place* up) {
  const Place place{up, field.name, 0, up ? up->depth + 1 : 0};
  if (void* member = field.In(record)) return Read(json, *field.type, member, &place);
  if (!field.set) return Fail(&place, "can't be set");
  // Starts from the property's present value, so that JSON with some of its parts keeps the
  // others. The setter runs once, after the reading has succeeded; a failure leaves the object
  // untouched.
  const Borrowed borrowed(field, record);
  if (!Read(json, *field.type, borrowed.value.get(), &place)) return false;
  SetProperty(field, record, borrowed.value.get());
  return true;
}

bool ValueReader::ReadColumn(std::string_view cell, const Field& field, void* record) {
  void* const member = field.In(record);
  const Kind kind = field.type->kind;
  // A text takes the cell as it stands, with its blanks and without a detour through Json.
  if (member && kind == Kind::Text) {
    *static_cast<std::string*>(member) = cell;
    return true;
  }
  // Relies on the order of ValueType::Kind: the kinds from Bool to Enum are read straight from the
  // cell. Properties and the other kinds go through ReadMember.
  if (!member || kind < Kind::Bool || kind > Kind::Enum) return ReadMember(Json(cell), field, record);
  // A cell of blanks is false. A wholly empty one isn't: it goes on to ReadText and is a misfit
  // there.
  if (kind == Kind::Bool && !cell.empty() && Trim(cell).empty()) {
    *static_cast<bool*>(member) = false;
    return true;
  }
  const Place place{nullptr, field.name, 0, 0};
  return ReadText(cell, *field.type, member, &place);
}

void ValueReader::ReadRecord(const Json& json, const TypeInfo& type, void* record, const Place* place) {
  std::vector<const Field*> found;  // of those that are required
  for (const auto& [name, value] : json.members()) {
    const Field* field = type.FindField(name, options_.ignoreCase);
    // Unknown names are reported only where a person wrote the JSON; otherwise they are passed
    // over.
    if (written && !field) {
      const Place at{place, name, 0, 0};
      Fail(&at, "there is no such member");
    }
    // Members that aren't stored can still be set by hand. A property with a getter but no setter
    // is skipped without a report.
    if (!field || !(field->stored || written) || (field->get && !field->set)) continue;
    // Noted before the value is read, so that a required member with a wrong value isn't reported
    // as missing too.
    if (field->required) found.push_back(field);
    // The answer is ignored: one bad member doesn't keep the others from being read.
    ReadMember(value, *field, record, place);
  }
  for (const Field* field : type.fields()) {
    if (!field->required || std::find(found.begin(), found.end(), field) != found.end()) continue;
    const Place at{place, field->name, 0, 0};
    Fail(&at, "is missing");
  }
}

Json WriteJson(const ValueType& type, const void* value) {
  switch (type.kind) {
    case Kind::Record: {
      const TypeInfo* record = TypeInfo::Find(type.id);
      return record ? WriteJson(*record, value) : Json();
    }
    case Kind::Bool: return *static_cast<const bool*>(value);
    case Kind::Int:
    case Kind::Enum:
      // Only unsigned numbers of 8 bytes need the cast. Without it 2^64 - 1 would be written as
      // -1.
      return type.isSigned || type.size < 8 ? Json(LoadWhole(type, value))
                                            : Json(uint64_t(LoadWhole(type, value)));
    case Kind::Float:
      return type.size == 4 ? Json(*static_cast<const float*>(value))
                            : Json(*static_cast<const double*>(value));
    case Kind::Text: return *static_cast<const std::string*>(value);
    case Kind::Numbers: {
      Json json = Json::Object();
      for (size_t i = 0; i < type.names.size(); ++i)
        json.Set(type.names[i], static_cast<const float*>(value)[i]);
      return json;
    }
    case Kind::List: {
      Json json = Json::Array();
      // The list functions take a pointer that isn't const; nothing is changed through it here.
      void* list = const_cast<void*>(value);
      const size_t size = type.list->size(list);
      json.items().reserve(size);
      for (size_t i = 0; i < size; ++i) json.Add(WriteJson(*type.item, type.list->at(list, i)));
      return json;
    }
    case Kind::Map: {
      // each takes a plain function and a pointer, so the lambda can't capture anything and finds
      // what it needs in here.
      struct Context {
        Json json = Json::Object();
        const ValueType& item;
      } context{.item = *type.item};
      type.map->each(value, &context, [](void* to, std::string key, const void* item) {
        Context& context = *static_cast<Context*>(to);
        context.json.members().emplace_back(std::move(key), WriteJson(context.item, item));
      });
      // The move must be written out: a member of a local object isn't moved by return on its own.
      return std::move(context.json);
    }
    case Kind::Box: {
      const void* inside = type.box->get(value);
      return inside ? WriteJson(*type.item, inside) : Json();
    }
    case Kind::Reference: {
      Tracked* target = type.reference->get(value);
      // An asset is written as its path, an object or component as its place in the scene. A null
      // target fails all three casts and gives a null.
      if (const auto* asset = dynamic_cast<const Asset*>(target)) return asset->path;
      if (const auto* object = dynamic_cast<const SceneObject*>(target)) return object->Path();
      if (const auto* component = dynamic_cast<const Component*>(target)) return component->Path();
      return {};
    }
    case Kind::Other: return type.other->write(value);
  }
  return {};
}

Json WriteJson(const TypeInfo& type, const void* record) {
  Json json = Json::Object();
  json.members().reserve(type.fields().size());
  for (const Field* field : type.fields()) {
    if (!field->stored) continue;
    // A property has no address; its value is fetched into a Borrowed that lives until the end of
    // the statement below.
    const void* member = field->In(record);
    json.members().emplace_back(field->name,
                                member ? WriteJson(*field->type, member)
                                       : WriteJson(*field->type, Borrowed(*field, record).value.get()));
  }
  return json;
}

// ---- JSON

static ValueReader::Report LogFor(const TypeInfo* type) {
  return [name = type ? type->name() : "JSON"](const std::string& path, const std::string& problem) {
    // A problem in the value as a whole gives "Name: problem", one in a member "Name.member:
    // problem" and one in a list "Name[2]: problem".
    LogWarning(name + (path.empty() || path[0] == '[' ? "" : ".") + path + ": " + problem);
  };
}
static const TypeInfo* RecordOf(const ValueType& type) {
  return type.kind == Kind::Record ? TypeInfo::Find(type.id) : nullptr;
}

bool ReadJson(const Json& json, const TypeInfo& type, void* record, JsonReadOptions options) {
  return ValueReader(options, LogFor(&type)).Read(json, type, record);
}
bool ReadJson(const Json& json, const ValueType& type, void* value, JsonReadOptions options) {
  return ValueReader(options, LogFor(RecordOf(type))).Read(json, type, value);
}

bool ReadJsonText(std::string_view text, const ValueType& type, void* value, JsonReadOptions options) {
  const Json::Parsed parsed = Json::Parse(text);
  // A text that can't be parsed is logged without a path and leaves the value as it was.
  if (!parsed) LogFor(RecordOf(type))("", parsed.error);
  return parsed && ReadJson(parsed.value, type, value, options);
}
bool ReadJsonText(std::string_view text, const TypeInfo& type, void* record, JsonReadOptions options) {
  const Json::Parsed parsed = Json::Parse(text);
  if (!parsed) LogFor (&type)("", parsed.error);
  return parsed && ReadJson(parsed.value, type, record, options);
}

// ---- Paths

namespace {

// Takes "name" or "[key]" off a path.
std::string_view TakePart(std::string_view& path) {
  if (path.starts_with('[')) {
    // Without a closing bracket the key is all that remains. Inside the brackets a point is part
    // of the key: "[a.b].c" gives "a.b" and leaves "c".
    const size_t end = std::min(path.find(']'), path.size());
    const std::string_view key = path.substr(1, end - 1);
    path.remove_prefix(std::min(end + 1, path.size()));
    if (path.starts_with('.')) path.remove_prefix(1);
    return key;
  }
  const size_t end = std::min(path.find_first_of(".["), path.size());
  const std::string_view name = path.substr(0, end);
  // A point is taken off with the name, a bracket stays for the next call: "items[2]" gives
  // "items" and leaves "[2]".
  path.remove_prefix(path.substr(end).starts_with('.') ? end + 1 : end);
  return name;
}

}  // namespace

bool FollowPath(const TypeInfo& type, void* record, std::string_view path, bool change,
                const std::function<bool(const ValueType&, void*)>& use) {
  const Field* field = type.FindField(TakePart(path));
  if (!field) return false;
  if (void* member = field->In(record)) return FollowPath(*field->type, member, path, change, use);
  // Refused before the value is fetched, as the change could not be handed back.
  if (change && !field->set) return false;
  const Borrowed borrowed(*field, record);
  // For "position.x", where position is a property, x changes in the copy and the whole position
  // then goes to the setter. If the rest of the path or the use fails, the setter isn't called.
  if (!FollowPath(*field->type, borrowed.value.get(), path, change, use)) return false;
  if (change) SetProperty(*field, record, borrowed.value.get());
  return true;
}

bool FollowPath(const ValueType& type, void* value, std::string_view path, bool change,
                const std::function<bool(const ValueType&, void*)>& use) {
  // The path is used up, so this is the value that was meant.
  if (path.empty()) return use(type, value);
  switch (type.kind) {
    case Kind::Record: {
      const TypeInfo* record = TypeInfo::Find(type.id);
      return record && FollowPath(*record, value, path, change, use);
    }
    case Kind::Numbers: {
      // A single number of a vector or colour is reached by its name, as a float at that place in
      // the row.
      const auto name = std::find(type.names.begin(), type.names.end(), TakePart(path));
      return name != type.names.end() &&
             FollowPath(kValueType<float>, static_cast<float*>(value) + (name - type.names.begin()), path,
                        change, use);
    }
    case Kind::List: {
      // What isn't a number, is negative or lies past the end leads nowhere; a path doesn't make a
      // list grow.
      const std::optional<int64_t> index = ParseInt(TakePart(path));
      return index && *index >= 0 && size_t(*index) < type.list->size(value) &&
             FollowPath(*type.item, type.list->at(value, size_t(*index)), path, change, use);
    }
    case Kind::Map: {
      // Here false means that a missing key isn't added, not even for a change.
      void* item = type.map->find(value, TakePart(path), false);
      return item && FollowPath(*type.item, item, path, change, use);
    }
    case Kind::Box: {
      void* inside = type.box->get(value);
      return inside && FollowPath(*type.item, inside, path, change, use);
    }
    default: return false;
  }
}

static bool Set(const ValueReader::Resolve& resolve, const TypeInfo& type, void* record,
                std::string_view path, const Json& value) {
  // No report is given, so a misfit shows only in the answer false.
  ValueReader reader({}, nullptr);
  reader.written = true;
  reader.resolve = resolve;
  return FollowPath(type, record, path, true,
                    [&](const ValueType& type, void* member) { return reader.Read(value, type, member); });
}

bool SetMember(const TypeInfo& type, void* record, std::string_view path, const Json& value) {
  return Set(nullptr, type, record, path, value);
}
std::optional<Json> GetMember(const TypeInfo& type, const void* record, std::string_view path) {
  std::optional<Json> json;
  // The const can be cast away because no setter runs without change, and the function only writes
  // JSON. The result stays none if the path leads nowhere, unlike a member whose value is null.
  FollowPath(type, const_cast<void*>(record), path, false, [&json](const ValueType& type, void* member) {
    json = WriteJson(type, member);
    return true;
  });
  return json;
}

// ---- Tables

std::string ReadRow(std::span<const std::string_view> cells, const TypeInfo& type, void* record) {
  size_t column = 0;
  std::string problem;
  // Sees column and problem by reference. The column has been counted on by the time a cell is
  // read, so messages count from 1.
  ValueReader reader({.textIsValue = true}, [&](const std::string& path, const std::string& what) {
    problem = "column " + std::to_string(column) + " (" + path + "): " + what;
  });
  for (const Field* field : type.fields()) {
    if (!field->stored || !field->column) continue;
    if (column == cells.size()) {
      // A row may stop early at a field that allows it; this field and those after it keep their
      // values.
      if (field->mayEnd) break;
      return "column " + std::to_string(column + 1) + " (" + field->name + "): is missing";
    }
    std::string_view cell = cells[column++];
    if (cell.empty() && field->ifEmpty) cell = *field->ifEmpty;
    // Ends at the first cell that fails. Fields read before it keep their new values.
    if (!reader.ReadColumn(cell, *field, record)) return problem;
  }
  return {};
}

// ---- Copies

namespace {

// Leads references in a copied value to what their targets became.
void FollowCopies(const ValueType& type, void* value, const Copies& copies) {
  switch (type.kind) {
    case Kind::Reference: {
      const auto copy = copies.find(type.reference->get(value));
      // A target that isn't among the copies lies outside of what was copied, so the reference
      // still leads to the original.
      if (copy != copies.end()) type.reference->set(value, copy->second);
      break;
    }
    case Kind::Record:
      if (const TypeInfo* record = TypeInfo::Find(type.id)) {
        for (const Field* field : record->fields()) {
          // Properties have no address and are left out here.
          if (void* member = field->In(value)) FollowCopies(*field->type, member, copies);
        }
      }
      break;
    case Kind::List:
      // Plain values hold no references, so a long list of numbers isn't walked through. This
      // relies on the order of the kinds from Bool to Numbers.
      if (type.item->kind >= Kind::Bool && type.item->kind <= Kind::Numbers) break;
      for (size_t i = 0; i < type.list->size(value); ++i)
        FollowCopies(*type.item, type.list->at(value, i), copies);
      break;
    case Kind::Map: {
      using Context = std::pair<const ValueType&, const Copies&>;
      Context context(*type.item, copies);
      type.map->each(value, &context, [](void* with, std::string, const void* item) {
        const auto& [type, copies] = *static_cast<Context*>(with);
        // each hands out its items as const, but they belong to the copy, which may be changed.
        FollowCopies(type, const_cast<void*>(item), copies);
      });
      break;
    }
    case Kind::Box:
      // What is shared stays shared, and as it is.
      if (void* inside = type.box->shares ? nullptr : type.box->get(value))
        FollowCopies(*type.item, inside, copies);
      break;
    default: break;
  }
}

}  // namespace

void CopyMembers(const TypeInfo& type, const void* from, void* to, const Copies& copies) {
  for (const Field* field : type.fields()) {
    if (!field->stored) continue;
    if (void* member = field->In(to)) {
      // A type with a copy function is copied whole and its references are led on afterwards. One
      // without is copied member by member, through its description.
      if (field->type->copy) {
        field->type->copy(member, field->In(from));
        if (!copies.empty()) FollowCopies(*field->type, member, copies);
      } else if (const TypeInfo* record = TypeInfo::Find(field->type->id)) {
        CopyMembers(*record, field->In(from), member, copies);
      }
    } else if (field->set) {
      const Borrowed borrowed(*field, from);
      // Done before the setter runs, so that it never sees a reference into the original.
      if (!copies.empty()) FollowCopies(*field->type, borrowed.value.get(), copies);
      SetProperty(*field, to, borrowed.value.get());
    }
  }
  for (const EventField& event : type.events()) {
    event.eachBound(static_cast<const char*>(from) + event.offset, [&](const BoundCall& call) {
      BoundCall copy = call;
      // A call to something that was copied along goes to its copy; a call to anything else keeps
      // its target.
      if (const auto target = copies.find(call.target.Get()); target != copies.end()) {
        copy.target = static_cast<Component*>(target->second);
      }
      if (call.argument) {
        // The argument is copied too. Were it shared, leading its references on would change the
        // call of the original.
        const std::shared_ptr<void> argument = MakeValue(*call.method->parameter);
        call.method->parameter->copy(argument.get(), call.argument.get());
        FollowCopies(*call.method->parameter, argument.get(), copies);
        copy.argument = argument;
      }
      // A call without a target, such as one whose component is gone, isn't carried over.
      if (copy.target) event.bind(static_cast<char*>(to) + event.offset, std::move(copy));
    });
  }
}

}  // namespace engine
