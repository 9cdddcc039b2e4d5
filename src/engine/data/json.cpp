#include "engine/data/json.h"

#include <rapidjson/encodedstream.h>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <charconv>

namespace engine {
namespace {

const Json kNull;
const std::string kNoText;
const std::vector<Json> kNoItems;
const std::vector<Json::Member> kNoMembers;

template <class Number>
void Append(std::string& out, Number value) {
  char buffer[32];
  out.append(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
}

void AppendText(std::string& out, std::string_view text) {
  out += '"';
  size_t done = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const unsigned char c = text[i];
    if (c >= 0x20 && c != '"' && c != '\\') continue;
    out.append(text, done, i - done);
    done = i + 1;
    switch (c) {
      case '"':
        out += "\\\"";
        break;
      case '\\':
        out += "\\\\";
        break;
      case '\n':
        out += "\\n";
        break;
      case '\r':
        out += "\\r";
        break;
      case '\t':
        out += "\\t";
        break;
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

 private:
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
    open_.push_back(&Place(std::move(value)));
    return true;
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
  const size_t column = offset - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
  return "line " + std::to_string(line) + ", column " + std::to_string(column) + ": ";
}

}  // namespace

Json::Json() : int_(0) {}
Json::Json(std::nullptr_t) : int_(0) {}
Json::Json(bool value) : kind_(Kind::Bool), bool_(value) {}
Json::Json(int value) : kind_(Kind::Int), int_(value) {}
Json::Json(unsigned value) : kind_(Kind::Int), int_(value) {}
Json::Json(int64_t value) : kind_(Kind::Int), int_(value) {}
Json::Json(uint64_t value) : kind_(Kind::Int), unsigned_(value > INT64_MAX), int_(int64_t(value)) {}
Json::Json(double value) : kind_(Kind::Float), float_(value) {}
Json::Json(float value) : Json(double(value)) {
  if (!std::isfinite(value)) return;
  char text[32];
  double shortest = 0;
  std::from_chars(text, std::to_chars(text, std::end(text), value).ptr, shortest);
  if (float(shortest) == value) float_ = shortest;
}
Json::Json(const char* value) : Json(std::string(value)) {}
Json::Json(std::string_view value) : Json(std::string(value)) {}
Json::Json(std::string value) : kind_(Kind::Text), text_(new std::string(std::move(value))) {}
Json::Json(const Json& other) : int_(0) {
  CopyFrom(other);
}
Json::Json(Json&& other) noexcept : kind_(other.kind_), unsigned_(other.unsigned_), int_(0) {
  std::memcpy(&int_, &other.int_, sizeof(int_));
  other.kind_ = Kind::Null;
}
Json& Json::operator=(const Json& other) {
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
  if (kind_ >= Kind::Text) Clear();
}

Json Json::Array(std::initializer_list<Json> items) {
  Json array;
  array.items() = items;
  return array;
}
Json Json::Object(std::initializer_list<Member> members) {
  Json object;
  object.members() = members;
  return object;
}

void Json::TakeContainers(std::vector<Json>& to) {
  if (kind_ == Kind::Array) {
    for (Json& item : *items_) {
      if (item.kind_ >= Kind::Array) to.push_back(std::move(item));
    }
  } else if (kind_ == Kind::Object) {
    for (auto& [key, value] : *members_) {
      if (value.kind_ >= Kind::Array) to.push_back(std::move(value));
    }
  }
}

// Takes a deep value apart level by level, so that the stack doesn't grow with its depth.
void Json::Clear() {
  std::vector<Json> rest;
  TakeContainers(rest);
  if (kind_ == Kind::Text) delete text_;
  if (kind_ == Kind::Array) delete items_;
  if (kind_ == Kind::Object) delete members_;
  kind_ = Kind::Null;
  while (!rest.empty()) {
    Json next = std::move(rest.back());
    rest.pop_back();
    next.TakeContainers(rest);
  }
}

void Json::CopyFrom(const Json& other) {
  std::vector<std::pair<const Json*, Json*>> rest;
  const auto copy = [&rest](const Json& from, Json& to) {
    if (from.kind_ >= Kind::Array) {
      rest.emplace_back(&from, &to);
    } else if (from.kind_ == Kind::Text) {
      to = Json(*from.text_);
    } else {
      std::memcpy(&to.int_, &from.int_, sizeof(int_));
      to.unsigned_ = from.unsigned_;
      to.kind_ = from.kind_;
    }
  };
  copy(other, *this);
  while (!rest.empty()) {
    const auto [from, to] = rest.back();
    rest.pop_back();
    if (from->kind_ == Kind::Array) {
      std::vector<Json>& items = to->items();
      items.resize(from->items_->size());
      for (size_t i = 0; i < items.size(); ++i) copy((*from->items_)[i], items[i]);
    } else {
      std::vector<Member>& members = to->members();
      members.resize(from->members_->size());
      for (size_t i = 0; i < members.size(); ++i) {
        members[i].first = (*from->members_)[i].first;
        copy((*from->members_)[i].second, members[i].second);
      }
    }
  }
}

Json::Parsed Json::Parse(std::string_view text) {
  using namespace rapidjson;
  Parsed result;
  Builder builder(result.value);
  MemoryStream bytes(text.data(), text.size());
  EncodedInputStream<UTF8<>, MemoryStream> stream(bytes);
  Reader reader;
  const ParseResult parsed = reader.Parse<kParseIterativeFlag | kParseNumbersAsStringsFlag>(stream, builder);
  result.ok = bool(parsed) && stream.Tell() == text.size();
  if (result.ok) return result;
  result.value = {};
  const size_t offset = parsed ? stream.Tell() : parsed.Offset();
  const char* reason = parsed                                    ? "A zero byte in the text."
                       : parsed.Code() == kParseErrorTermination ? "Number too big."
                                                                 : GetParseError_En(parsed.Code());
  result.error = PlaceIn(text, std::min(offset, text.size())) + reason;
  return result;
}

std::string Json::Dump(int indent) const {
  std::string out;
  struct Level {
    const Json* container;
    size_t next = 0;
  };
  std::vector<Level> open;
  const auto line = [&] {
    if (indent < 0) return;
    out += '\n';
    out.append(open.size() * indent, ' ');
  };
  const auto write = [&](const Json& value) {
    switch (value.kind_) {
      case Kind::Null:
        out += "null";
        break;
      case Kind::Bool:
        out += value.bool_ ? "true" : "false";
        break;
      case Kind::Int:
        if (value.unsigned_) {
          Append(out, uint64_t(value.int_));
        } else {
          Append(out, value.int_);
        }
        break;
      case Kind::Float:
        if (std::isfinite(value.float_)) {
          Append(out, value.float_);
        } else {
          out += "null";  // JSON has no word for it
        }
        break;
      case Kind::Text:
        AppendText(out, *value.text_);
        break;
      case Kind::Array:
      case Kind::Object:
        out += value.IsArray() ? '[' : '{';
        open.push_back({&value});
        break;
    }
  };
  write(*this);
  while (!open.empty()) {
    Level& level = open.back();
    const Json& container = *level.container;
    const size_t at = level.next++;
    if (at == container.size()) {
      open.pop_back();
      if (at > 0) line();
      out += container.IsArray() ? ']' : '}';
      continue;
    }
    if (at > 0) out += ',';
    line();
    if (container.IsArray()) {
      write((*container.items_)[at]);
    } else {
      const auto& [key, value] = (*container.members_)[at];
      AppendText(out, key);
      out += indent < 0 ? ":" : ": ";
      write(value);
    }
  }
  return out;
}

bool Json::AsBool(bool fallback) const {
  return kind_ == Kind::Bool ? bool_ : fallback;
}

int64_t Json::AsInt(int64_t fallback) const {
  if (kind_ == Kind::Int && !unsigned_) return int_;
  if (kind_ == Kind::Float && float_ >= -0x1p63 && float_ < 0x1p63) return int64_t(float_);
  return fallback;
}

uint64_t Json::AsUnsigned(uint64_t fallback) const {
  if (kind_ == Kind::Int && (unsigned_ || int_ >= 0)) return uint64_t(int_);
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
  std::vector<std::pair<const Json*, const Json*>> rest{{&a, &b}};
  while (!rest.empty()) {
    const auto [x, y] = rest.back();
    rest.pop_back();
    if (x->IsNumber() && y->IsNumber() && x->kind_ != y->kind_) {
      if (x->AsNumber() != y->AsNumber()) return false;
      continue;
    }
    if (x->kind_ != y->kind_ || x->size() != y->size()) return false;
    switch (x->kind_) {
      case Json::Kind::Null:
        break;
      case Json::Kind::Bool:
        if (x->bool_ != y->bool_) return false;
        break;
      case Json::Kind::Int:
        if (x->int_ != y->int_ || x->unsigned_ != y->unsigned_) return false;
        break;
      case Json::Kind::Float:
        if (x->float_ != y->float_) return false;
        break;
      case Json::Kind::Text:
        if (*x->text_ != *y->text_) return false;
        break;
      case Json::Kind::Array:
        for (size_t i = 0; i < x->size(); ++i) rest.emplace_back(&(*x->items_)[i], &(*y->items_)[i]);
        break;
      case Json::Kind::Object:
        for (size_t i = 0; i < x->size(); ++i) {
          if ((*x->members_)[i].first != (*y->members_)[i].first) return false;
          rest.emplace_back(&(*x->members_)[i].second, &(*y->members_)[i].second);
        }
        break;
    }
  }
  return true;
}

}  // namespace engine
