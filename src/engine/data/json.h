#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A JSON value. Members keep the order in which they came; whole numbers of 64 bits stay exact.
class Json {
 public:
  enum class Kind : uint8_t { Null, Bool, Int, Float, Text, Array, Object };
  using Member = std::pair<std::string, Json>;

  Json();
  Json(std::nullptr_t);
  Json(bool value);
  Json(int value);
  Json(unsigned value);
  Json(int64_t value);
  Json(uint64_t value);
  Json(float value);  // written as short as a float needs: 0.1f is 0.1
  Json(double value);
  Json(const char* value);
  Json(std::string_view value);
  Json(std::string value);
  Json(const Json&);
  Json(Json&&) noexcept;
  Json& operator=(const Json&);
  Json& operator=(Json&&) noexcept;
  ~Json();

  static Json Array(std::initializer_list<Json> items = {});
  static Json Object(std::initializer_list<Member> members = {});

  // Reads a text of up to 200 levels. A failure says what is wrong and where.
  struct Parsed;
  static Parsed Parse(std::string_view text);
  // One line without an indent, else several with that many blanks a level.
  std::string Dump(int indent = -1) const;

  Kind kind() const { return kind_; }
  bool IsNull() const { return kind_ == Kind::Null; }
  bool IsNumber() const { return kind_ == Kind::Int || kind_ == Kind::Float; }
  bool IsText() const { return kind_ == Kind::Text; }
  bool IsArray() const { return kind_ == Kind::Array; }
  bool IsObject() const { return kind_ == Kind::Object; }

  // The value where it is of that kind, else the fallback. Numbers convert; fractions are dropped.
  bool AsBool(bool fallback = false) const;
  int64_t AsInt(int64_t fallback = 0) const;  // beyond 64 bits: the fallback
  uint64_t AsUnsigned(uint64_t fallback = 0) const;
  double AsNumber(double fallback = 0) const;
  const std::string& AsText() const;  // "" when it is none
  std::string AsText(std::string_view fallback) const;

  // Arrays and objects. A place or member that doesn't exist reads as null.
  size_t size() const;
  bool empty() const { return size() == 0; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[size_t(index)]; }
  const Json& operator[](std::string_view key) const;
  const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Json* Find(std::string_view key) const;
  Json* Find(std::string_view key);
  const std::vector<Json>& items() const;      // of an array, else none
  const std::vector<Member>& members() const;  // of an object, else none
  std::vector<Json>& items();                  // makes a null value an array
  std::vector<Member>& members();              // makes a null value an object

  // Replaces the member or adds it at the end; makes a null value an object.
  Json& Set(std::string_view key, Json value);
  Json& Add(Json value);
  bool Remove(std::string_view key);

  // Numbers are compared by value, members in their order.
  friend bool operator==(const Json& a, const Json& b);

 private:
  void Clear();
  void Write(std::string& out, int indent, int level) const;

  Kind kind_ = Kind::Null;
  bool unsigned_ = false;  // an Int above the signed range: read int_ as unsigned
  union {
    bool bool_;
    int64_t int_;
    double float_;
    std::string* text_;
    std::vector<Json>* items_;
    std::vector<Member>* members_;
  };
};

struct Json::Parsed {
  bool ok = false;
  Json value;
  std::string error;  // "line 3, column 14: ..."
  explicit operator bool() const { return ok; }
};

}  // namespace engine
