#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/value_type.h"
#include "engine/object/any.h"

// Scene files, JSON records, tables, visual states and consoles reach members by name. Each type
// describes itself once, in its .cpp, outside of every namespace:
//
//   DESCRIBE(SongPack) {
//     field("id", &SongPack::id).Required();
//     field("priceType", &SongPack::priceType).Alias("price_type");
//     property("text", &SongPack::GetText, &SongPack::SetText);
//     method("Buy", &SongPack::Buy);
//   }
//
// A class whose described members are private says DESCRIBED; inside. An enum lists its names:
//
//   DESCRIBE_ENUM(PriceType) { value("FREE", PriceType::Free); }

namespace engine {

class Component;
struct ComponentType;
struct Field;
struct Method;

// What is known of one described type.
class TypeInfo {
 public:
  const std::string& name() const;  // "SongPack", with its namespaces: "quillet.vs.VisualState"
  const std::type_info& id() const;
  const TypeInfo* base() const;
  const ComponentType* component() const;  // none for a plain record

  // In declared order, those of the base first. Constants are left out.
  std::span<const Field* const> fields() const;
  const Field* FindField(std::string_view name, bool ignoreCase = false) const;  // second names count
  const Method* FindMethod(std::string_view name) const;

  // By full name, or by the last part where only one type has it.
  static const TypeInfo* Find(std::string_view name);
  static const TypeInfo* Find(const std::type_info& id);
  template <class T>
  static const TypeInfo* Of() {
    return Find(typeid(T));
  }
};

struct JsonReadOptions {
  bool ignoreCase = false;    // of member names
  bool textIsValue = false;   // numbers and booleans may come as text
};

// Reads the members that the object has; all else keeps its value. What doesn't fit is logged with its
// path. Answers false, and changes nothing, when `json` is no object.
bool ReadJson(const Json& json, const TypeInfo& type, void* record, JsonReadOptions options = {});
Json WriteJson(const TypeInfo& type, const void* record);

template <class T>
bool ReadJson(const Json& json, T& record, JsonReadOptions options = {});
// False, with nothing changed, when the text is broken; that is logged.
template <class T>
bool ReadJsonText(std::string_view text, T& record, JsonReadOptions options = {});
template <class T>
Json WriteJson(const T& record);

// A member by path, "a.b.list[2]"; maps take their key as a name. Answers false, and logs nothing, when
// the path leads nowhere or the value doesn't fit.
bool SetMember(const TypeInfo& type, void* record, std::string_view path, const Json& value);
bool SetMember(Component& component, std::string_view path, const Json& value);
std::optional<Json> GetMember(const TypeInfo& type, const void* record, std::string_view path);
std::optional<Json> GetMember(const Component& component, std::string_view path);

// Calls a described method. The argument is converted where it can be; false when there is no such
// method or the argument doesn't fit.
bool CallMethod(Component& component, std::string_view method, const Any* argument = nullptr);

// Rows of a tab-separated table into records, by the declared order of the fields. Missing cells keep
// the default.
bool ReadRow(std::span<const std::string_view> cells, const TypeInfo& type, void* record);

}  // namespace engine
