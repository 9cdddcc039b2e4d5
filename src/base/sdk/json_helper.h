/*
 * Turns described records into JSON and back. JsonHelper works on texts, which all pass through
 * Parse, where a parse error becomes an exception; ObjectExtensions works on JSON values that are
 * already parsed. Reading starts from a fresh T or an empty list, which is then filled by the
 * engine's ReadJson.
 */
#pragma once

#include <stdexcept>

#include "engine/data/describe.h"
#include "engine/data/ordered_map.h"

// Records as JSON texts. A broken text throws.
struct JsonHelper {
  // A list, bare or as {"items": [...]}.
  template <class T>
  static std::vector<T> FromJsonToArray(std::string_view text) {
    const engine::Json json = Parse(text);
    std::vector<T> items;
    engine::ReadJson(json.IsObject() ? json["items"] : json, items);
    return items;
  }
  template <class T>
  static T FromJsonToObject(std::string_view text) {
    T object{};
    engine::ReadJson(Parse(text), object);
    return object;
  }
  template <class T>
  static std::string ToJson(const T& value) {
    return engine::WriteJson(value).Dump();
  }
  // Chosen over the overload above for vectors. The numbers 1 and 2 become {"items": [1, 2]}, a
  // form that FromJsonToArray reads back.
  template <class T>
  static std::string ToJson(const std::vector<T>& values) {
    return engine::Json::Object({{"items", engine::WriteJson(values)}}).Dump();
  }

 private:
  static engine::Json Parse(std::string_view text) {
    engine::Json::Parsed parsed = engine::Json::Parse(text);
    if (!parsed) throw std::runtime_error(parsed.error);
    return std::move(parsed.value);
  }
};

// A record's members by name.
struct ObjectExtensions {
  template <class T>
  static engine::Json AsDictionary(const T& source) {
    return engine::WriteJson(source);
  }
  // A name that the record doesn't have throws.
  template <class T>
  static T ToObject(const engine::Json& members) {
    // The names are checked before the object is made, and the error tells the first that T lacks.
    // T has to be a described type, since its TypeInfo is used without a test for null.
    for (const auto& [name, value] : members.members()) {
      if (!engine::TypeInfo::Of<T>()->FindField(name)) throw std::runtime_error("there is no member " + name);
    }
    T object{};
    engine::ReadJson(members, object);
    return object;
  }
};
