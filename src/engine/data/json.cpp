/*
 * Holds a JSON value as a kind and one shared storage slot, reads it from text and writes it back.
 * Parse lets RapidJSON's reader send its events to Builder, which puts every value straight into
 * its final place in the tree; Dump walks the tree through Write. Text, lists and objects live on
 * the heap and belong to one value alone, so copies are deep and moves hand over the pointer.
 * Const getters answer a fallback or a shared empty value when the kind is wrong, while the
 * changing items() and members() turn null into a container and throw for other kinds.
 */
#include "engine/data/json.h"

#include <rapidjson/encodedstream.h>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <charconv>

namespace engine {
namespace {

constexpr size_t kDeepestText = 200;  // levels of a text; beyond them it is broken or hostile
// Getters that answer by reference give these when there is nothing to refer to.
const Json kNull;
const std::string kNoText;
const std::vector<Json> kNoItems;
const std::vector<Json::Member> kNoMembers;

template <class Number>
void Append(std::string& out, Number value) {
  // Enough for the longest results: 20 characters for a 64-bit integer, 24 for a double. A double
  // is written in the shortest form that reads back the same, so 1.0 becomes "1" and returns as an
  // Int.
  char buffer[32];
  out.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

void AppendText(std::string& out, std::string_view text) {
  out += '"';
  // Everything before `done` is written already. Plain runs are copied in one go when a character
  // to escape ends them.
  size_t done = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    // Unsigned, so that the bytes of UTF-8 sequences, 0x80 and up, pass as they are instead of
    // counting as negative.
    const unsigned char c = text[i];
    if (c >= 0x20 && c != '"' && c != '\\') continue;
    out.append(text, done, i - done);
    done = i + 1;
    switch (c) {
      case '"': out += "\\\""; break;
      case '\\': out += "\\\\"; break;
      case '\n': out += "\\n"; break;
      case '\r': out += "\\r"; break;
      case '\t': out += "\\t"; break;
      default:
        out += "\\u00";
        out += "0123456789abcdef"[c >> 4];
        out += "0123456789abcdef"[c & 15];
    }
  }
  out.append(text, done);
  out += '"';
}

// Builds the value while the text is read. Open containers are held by pointer: a list doesn't grow while
// one of its items is open.
class Builder {
 public:
  explicit Builder(Json& root) : root_(root) {}

  bool Null() { return Put({}); }
  bool Bool(bool value) { return Put(value); }
  bool Int(int value) { return Put(value); }
  bool Uint(unsigned value) { return Put(value); }
  bool Int64(int64_t value) { return Put(value); }
  bool Uint64(uint64_t value) { return Put(value); }
  bool Double(double value) { return Put(value); }
  // Numbers arrive as text, so that whole ones stay exact and others are rounded once.
  bool RawNumber(const char* text, rapidjson::SizeType length, bool) {
    // 18446744073709551615 overflows the first try and fits the second. "12.5" stops both at the
    // point, before `end`, and is left to the double.
    const char* end = text + length;
    int64_t whole;
    if (auto r = std::from_chars(text, end, whole); r.ptr == end && r.ec == std::errc()) return Put(whole);
    uint64_t large;
    if (auto r = std::from_chars(text, end, large); r.ptr == end && r.ec == std::errc()) return Put(large);
    double number = 0;
    if (std::from_chars(text, end, number).ec == std::errc()) return Put(number);
    // Beyond a double: too big, or next to nothing.
    number = std::strtod(std::string(text, end).c_str(), nullptr);
    return std::isfinite(number) && Put(number);
  }
  bool String(const char* text, rapidjson::SizeType length, bool) { return Put(std::string(text, length)); }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    key_.assign(text, length);
    return true;
  }
  bool StartObject() { return Open(Json::Object()); }
  bool StartArray() { return Open(Json::Array()); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool EndArray(rapidjson::SizeType) { return Close(); }

  // Parse reads it afterwards, to tell this stop from that of a number too big.
  bool isTooDeep = false;

 private:
  // Puts the value at the root, at the end of the open list or under the last key, and answers
  // where it landed, which Open needs for its pointer. The key is used up here, before a nested
  // object can bring its own.
  Json& Place(Json value) {
    if (open_.empty()) return root_ = std::move(value);
    if (open_.back()->IsArray()) return open_.back()->items().emplace_back(std::move(value));
    return open_.back()->members().emplace_back(std::move(key_), std::move(value)).second;
  }
  bool Put(Json value) {
    Place(std::move(value));
    return true;
  }
  bool Open(Json value) {
    // With 200 containers open, the next one is refused. The limit also bounds the recursion of
    // Write, of copying, comparing and destroying.
    isTooDeep = open_.size() == kDeepestText;
    if (!isTooDeep) open_.push_back(&Place(std::move(value)));
    return !isTooDeep;
  }
  bool Close() {
    open_.pop_back();
    return true;
  }

  Json& root_;
  std::vector<Json*> open_;
  std::string key_;
};

std::string PlaceIn(std::string_view text, size_t offset) {
  const std::string_view before = text.substr(0, offset);
  const size_t line = std::count(before.begin(), before.end(), '\n') + 1;
  // Counted from 1 and in bytes. In "{\n  x" the x has offset 4 and the last line break is at 1,
  // so the column is 4 - 2 + 1 = 3.
  const size_t column = offset - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
  return "line " + std::to_string(line) + ", column " + std::to_string(column) + ": ";
}

}  // namespace

// The slot is filled even for null, because moves and copies take its bytes over.
Json::Json() : int_(0) {}
Json::Json(std::nullptr_t) : int_(0) {}
Json::Json(bool value) : kind_(Kind::Bool), bool_(value) {}
Json::Json(int value) : kind_(Kind::Int), int_(value) {}
Json::Json(unsigned value) : kind_(Kind::Int), int_(value) {}
Json::Json(int64_t value) : kind_(Kind::Int), int_(value) {}
// Above INT64_MAX the same bits are kept in int_ and marked: 2^63 is stored as -2^63 with
// unsigned_ set. Smaller values look just like signed ones, so equal numbers have equal fields.
Json::Json(uint64_t value) : kind_(Kind::Int), unsigned_(value > INT64_MAX), int_(int64_t(value)) {}
Json::Json(double value) : kind_(Kind::Float), float_(value) {}
Json::Json(float value) : Json(double(value)) {
  if (!std::isfinite(value)) return;
  char text[32];
  double shortest = 0;
  // 0.1f widened is 0.10000000149011612. Its shortest text is "0.1", and that read as a double is
  // kept instead, so it is written as 0.1.
  std::from_chars(text, std::to_chars(text, std::end(text), value).ptr, shortest);
  if (float(shortest) == value) float_ = shortest;
}
Json::Json(const char* value) : Json(std::string(value)) {}
Json::Json(std::string_view value) : Json(std::string(value)) {}
Json::Json(std::string value) : kind_(Kind::Text), text_(new std::string(std::move(value))) {}
Json::Json(const Json& other) : kind_(other.kind_), unsigned_(other.unsigned_), int_(0) {
  if (kind_ == Kind::Text) text_ = new std::string(*other.text_);
  else if (kind_ == Kind::Array) items_ = new std::vector<Json>(*other.items_);
  else if (kind_ == Kind::Object) members_ = new std::vector<Member>(*other.members_);
  else std::memcpy(&int_, &other.int_, sizeof(int_));
}
Json::Json(Json&& other) noexcept : kind_(other.kind_), unsigned_(other.unsigned_), int_(0) {
  std::memcpy(&int_, &other.int_, sizeof(int_));
  // Otherwise both destructors would delete the same memory.
  other.kind_ = Kind::Null;
}
Json& Json::operator=(const Json& other) {
  // The copy is complete before the old value goes, so `other` may be a part of this one, and a
  // failed allocation changes nothing.
  if (this != &other) *this = Json(other);
  return *this;
}
Json& Json::operator=(Json&& other) noexcept {
  if (this == &other) return *this;
  const Json old = std::move(*this);  // goes last: `other` may be a part of it
  kind_ = other.kind_;
  unsigned_ = other.unsigned_;
  std::memcpy(&int_, &other.int_, sizeof(int_));
  other.kind_ = Kind::Null;
  return *this;
}
Json::~Json() {
  // Relies on the order of Kind: those that own memory come from Text on.
  if (kind_ >= Kind::Text) Clear();
}

Json Json::Array(std::initializer_list<Json> items) {
  Json array;
  // items() turns the null into a list even when there is nothing to add, so Array() is [] and not
  // null.
  array.items() = items;
  return array;
}
Json Json::Object(std::initializer_list<Member> members) {
  Json object;
  object.members() = members;
  return object;
}

void Json::Clear() {
  if (kind_ == Kind::Text) delete text_;
  if (kind_ == Kind::Array) delete items_;
  if (kind_ == Kind::Object) delete members_;
  kind_ = Kind::Null;
}

Json::Parsed Json::Parse(std::string_view text) {
  using namespace rapidjson;
  Parsed result;
  Builder builder(result.value);
  MemoryStream bytes(text.data(), text.size());
  EncodedInputStream<UTF8<>, MemoryStream> stream(bytes);
  Reader reader;
  // The iterative mode keeps nesting off the call stack, and numbers come as text to RawNumber.
  const ParseResult parsed = reader.Parse<kParseIterativeFlag | kParseNumbersAsStringsFlag>(stream, builder);
  // The reader takes a zero byte for the end of the text, so a success that stopped early has met
  // one in the middle.
  result.ok = bool(parsed) && stream.Tell() == text.size();
  if (result.ok) return result;
  // Drops what was built before the error.
  result.value = {};
  const size_t offset = parsed ? stream.Tell() : parsed.Offset();
  const char* reason = parsed                                    ? "A zero byte in the text."
                       : builder.isTooDeep                       ? "Nested too deeply."
                       : parsed.Code() == kParseErrorTermination ? "Number too big."
                                                                 : GetParseError_En(parsed.Code());
  // PlaceIn cuts the text at the offset, and substr throws beyond the end.
  result.error = PlaceIn(text, std::min(offset, text.size())) + reason;
  return result;
}

std::string Json::Dump(int indent) const {
  std::string out;
  Write(out, indent, 0);
  return out;
}

void Json::Write(std::string& out, int indent, int level) const {
  const auto line = [&](int itsLevel) {
    // A negative indent keeps all on one line; 0 still breaks lines, without spaces.
    if (indent < 0) return;
    out += '\n';
    out.append(size_t(itsLevel) * indent, ' ');
  };
  const auto list = [&](char begin, const auto& all, const auto& write, char end) {
    out += begin;
    for (const auto& each : all) {
      if (&each != &all.front()) out += ',';
      line(level + 1);
      write(each);
    }
    // Empty containers stay closed up, as [] or {}.
    if (!all.empty()) line(level);
    out += end;
  };
  switch (kind_) {
    case Kind::Null: out += "null"; break;
    case Kind::Bool: out += bool_ ? "true" : "false"; break;
    case Kind::Int:
      if (unsigned_) {
        Append(out, uint64_t(int_));
      } else {
        Append(out, int_);
      }
      break;
    case Kind::Float:
      if (std::isfinite(float_)) {
        Append(out, float_);
      } else {
        out += "null";  // JSON has no word for it
      }
      break;
    case Kind::Text: AppendText(out, *text_); break;
    case Kind::Array:
      list(
          '[', *items_, [&](const Json& item) { item.Write(out, indent, level + 1); }, ']');
      break;
    case Kind::Object:
      list(
          '{', *members_,
          [&](const Member& member) {
            AppendText(out, member.first);
            out += indent < 0 ? ":" : ": ";
            member.second.Write(out, indent, level + 1);
          },
          '}');
      break;
  }
}

bool Json::AsBool(bool fallback) const {
  return kind_ == Kind::Bool ? bool_ : fallback;
}

int64_t Json::AsInt(int64_t fallback) const {
  if (kind_ == Kind::Int && !unsigned_) return int_;
  // The fraction is cut off: -2.7 gives -2. The range is checked first because converting a double
  // beyond it is undefined; NaN fails the comparisons and gives the fallback.
  if (kind_ == Kind::Float && float_ >= -0x1p63 && float_ < 0x1p63) return int64_t(float_);
  return fallback;
}

uint64_t Json::AsUnsigned(uint64_t fallback) const {
  if (kind_ == Kind::Int && (unsigned_ || int_ >= 0)) return uint64_t(int_);
  // Anything above -1 is cut to 0 or more, so -0.5 gives 0.
  if (kind_ == Kind::Float && float_ > -1 && float_ < 0x1p64) return uint64_t(float_);
  return fallback;
}

double Json::AsNumber(double fallback) const {
  if (kind_ == Kind::Float) return float_;
  if (kind_ == Kind::Int) return unsigned_ ? double(uint64_t(int_)) : double(int_);
  return fallback;
}

const std::string& Json::AsText() const {
  return kind_ == Kind::Text ? *text_ : kNoText;
}
std::string Json::AsText(std::string_view fallback) const {
  return kind_ == Kind::Text ? *text_ : std::string(fallback);
}

size_t Json::size() const {
  return kind_ == Kind::Array ? items_->size() : kind_ == Kind::Object ? members_->size() : 0;
}

const Json& Json::operator[](size_t index) const {
  // A missing item is a null value, not an error, so lookups can be chained through absent parts.
  return kind_ == Kind::Array && index < items_->size() ? (*items_)[index] : kNull;
}

const Json& Json::operator[](std::string_view key) const {
  const Json* found = Find(key);
  return found ? *found : kNull;
}

// From the end: where a text names a member twice, the later one holds.
const Json* Json::Find(std::string_view key) const {
  if (kind_ != Kind::Object) return nullptr;
  for (size_t i = members_->size(); i-- > 0;) {
    if ((*members_)[i].first == key) return &(*members_)[i].second;
  }
  return nullptr;
}
Json* Json::Find(std::string_view key) {
  // Without as_const this would call itself forever.
  return const_cast<Json*>(std::as_const(*this).Find(key));
}

const std::vector<Json>& Json::items() const {
  return kind_ == Kind::Array ? *items_ : kNoItems;
}
const std::vector<Json::Member>& Json::members() const {
  return kind_ == Kind::Object ? *members_ : kNoMembers;
}

std::vector<Json>& Json::items() {
  if (kind_ == Kind::Null) {
    items_ = new std::vector<Json>();
    // Set last: if the allocation throws, the value is still null.
    kind_ = Kind::Array;
  }
  if (kind_ != Kind::Array) throw std::logic_error("JSON value is no array");
  return *items_;
}
std::vector<Json::Member>& Json::members() {
  if (kind_ == Kind::Null) {
    members_ = new std::vector<Member>();
    kind_ = Kind::Object;
  }
  if (kind_ != Kind::Object) throw std::logic_error("JSON value is no object");
  return *members_;
}

Json& Json::Set(std::string_view key, Json value) {
  // Replaces the member that Find sees. On a null value the line below starts an object; the
  // reference holds until the members move.
  if (Json* found = Find(key)) return *found = std::move(value);
  return members().emplace_back(key, std::move(value)).second;
}
Json& Json::Add(Json value) {
  return items().emplace_back(std::move(value));
}
bool Json::Remove(std::string_view key) {
  return kind_ == Kind::Object &&
         std::erase_if(*members_, [key](const Member& member) { return member.first == key; }) > 0;
}

bool operator==(const Json& a, const Json& b) {
  // An Int and a Float are compared as doubles, so 1 equals 1.0, but 2^53 + 1 also equals the
  // Float 2^53. Two Ints are compared exactly below.
  if (a.IsNumber() && b.IsNumber() && a.kind_ != b.kind_) return a.AsNumber() == b.AsNumber();
  if (a.kind_ != b.kind_) return false;
  switch (a.kind_) {
    case Json::Kind::Null: return true;
    case Json::Kind::Bool: return a.bool_ == b.bool_;
    // -1 and 2^64 - 1 have the same bits; only the mark differs.
    case Json::Kind::Int: return a.int_ == b.int_ && a.unsigned_ == b.unsigned_;
    case Json::Kind::Float: return a.float_ == b.float_;
    case Json::Kind::Text: return *a.text_ == *b.text_;
    case Json::Kind::Array: return *a.items_ == *b.items_;
    // The order of members counts: the same ones in another order are not equal.
    case Json::Kind::Object: return *a.members_ == *b.members_;
  }
  return false;
}

}  // namespace engine
