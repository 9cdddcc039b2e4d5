/*
 * Describes C++ types at run time through constant tables of function pointers, so that code
 * holding only a void* and a ValueType can look into, change, copy or create a value.
 * MakeValueType chooses the kind of T: an entry in kOther comes first, then the built-in types,
 * then the Specialise overload that matches a pointer to T; what nothing matches stays a Record.
 * Lists, maps and boxes point through `item` to the description of what they hold, so nested types
 * are walked level by level. The functions cast without a check, so a value must be passed with
 * the description of its own type.
 */
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/data/math.h"
#include "engine/object/ref.h"

namespace engine {

class Asset;
class Component;
class Json;
class SceneObject;
struct Curve;
struct Gradient;
struct WrittenDate;
template <class Zone>
struct Moment;
template <class K, class V>
class OrderedMap;

// What is known of one C++ type as the value of a member: how to make and copy one, and how to get at what
// is inside. There is one for each type, made by the compiler; reading and writing need no templates.
struct ValueType {
  enum class Kind : uint8_t {
    Record,  // a described type of its own, found by id
    Bool,
    Int,
    Float,
    Enum,
    Text,
    Numbers,  // a fixed group of floats, each with a name: Vec3, Colour
    List,
    Map,
    Box,  // may hold a value: optional, shared_ptr
    Reference,
    Other,  // reads and writes itself
  };
  // `at` checks no bounds and hands out an address inside the container, which a later resize can
  // make invalid.
  struct List {
    size_t (*size)(const void* list);
    void* (*at)(void* list, size_t index);
    void (*resize)(void* list, size_t size);  // to nothing also resets the items of a std::array
  };
  struct Map {
    void (*clear)(void* map);
    // The value under a key, or none; a new one where asked for. Also none when the text is no such key.
    void* (*find)(void* map, std::string_view key, bool make);
    // A plain function pointer can't capture anything, so `context` carries the caller's state
    // through to `visit` unchanged.
    void (*each)(const void* map, void* context,
                 void (*visit)(void* context, std::string key, const void* value));
  };
  struct Box {
    // Takes a const box yet gives a pointer that may be written through; what is inside counts as
    // separate from the box.
    void* (*get)(const void* box);  // or none
    void* (*fill)(void* box);
    void (*empty)(void* box);
    bool shares;  // a copy holds the same value
  };
  struct Reference {
    enum class To : uint8_t { Object, Component, Asset, Else } to;
    const std::type_info& type;
    Tracked* (*get)(const void* ref);
    bool (*fits)(const Tracked& target);
    // A null target is accepted and clears the reference.
    bool (*set)(void* ref, Tracked* target);  // false when the target doesn't fit
  };
  struct Other {
    bool (*read)(const Json& json, void* value);  // false, with nothing changed, when it doesn't fit
    Json (*write)(const void* value);
  };

  const std::type_info& id;
  size_t size;
  Kind kind = Kind::Record;
  bool isSigned = false;                         // Int, Enum
  // Only views the names; they must live as long as the description, as the constant arrays below
  // do.
  std::span<const std::string_view> names = {};  // Numbers
  const ValueType* item = nullptr;               // List, Map, Box
  const List* list = nullptr;
  const Map* map = nullptr;
  const Box* box = nullptr;
  const Reference* reference = nullptr;
  const Other* other = nullptr;

  // Assigns, so `to` must already hold a constructed value, not raw memory.
  void (*copy)(void* to, const void* from) = nullptr;  // none where values can't be copied
  // Set together with `free`, which deletes what this has allocated.
  void* (*make)() = nullptr;                           // none without a plain constructor
  void (*free)(void* value) = nullptr;
};

// A value of its own.
inline std::shared_ptr<void> MakeValue(const ValueType& type) {
  // A void pointer can't be deleted by itself, so `free` goes along as the deleter. The type must
  // have a `make`.
  return {type.make(), type.free};
}

// The one of each type, fixed at compile time.
template <class T>
struct ValueTypeOf {
  // Only declared here, which is enough for other descriptions to store its address in `item`.
  static const ValueType type;
};
// A reference, not a copy, so `&kValueType<T>` is the same address wherever it is taken.
template <class T>
inline constexpr const ValueType& kValueType = ValueTypeOf<T>::type;

// How a type of its own kind is read and written. A class outside of the engine can be given one too.
template <class T>
inline constexpr auto kOther = nullptr;

namespace detail {

extern const ValueType::Other kJsonValue, kCurveValue, kGradientValue, kWrittenDateValue, kUtcTimeValue,
    kLocalTimeValue, kBoolListValue;

bool ReadKey(std::string_view text, int64_t& key);

// Whole numbers and enums go through int64_t and the overload above, which as a non-template wins
// for that type; without it the inner call would come back here.
template <class K>
bool ReadKey(std::string_view text, K& key) {
  if constexpr (std::is_same_v<K, std::string>) {
    key = text;
    return true;
  } else {
    int64_t number;
    if (!ReadKey(text, number)) return false;
    key = K(number);
    // Going there and back catches numbers that K can't hold: "300" for a uint8_t becomes 44, and
    // 44 is not 300. `key` has been changed by then, so it means nothing after false.
    return int64_t(key) == number;
  }
}
// Enum keys are written as their numbers, not their names, which is the form ReadKey takes.
template <class K>
std::string WriteKey(const K& key) {
  if constexpr (std::is_same_v<K, std::string>) {
    return key;
  } else {
    return std::to_string(int64_t(key));
  }
}

template <class L>
inline constexpr ValueType::List kList{
    [](const void* list) { return static_cast<const L*>(list)->size(); },
    [](void* list, size_t index) -> void* { return &(*static_cast<L*>(list))[index]; },
    [](void* list, size_t size) {
      // A std::array has no resize, so any size but 0 leaves it as it is: one of three items asked
      // for two still has three. Callers have to look at `size` afterwards.
      if constexpr (requires(L & l) { l.resize(size); }) {
        static_cast<L*>(list)->resize(size);
      } else if (size == 0) {
        *static_cast<L*>(list) = {};
      }
    }};

template <class M, class K>
inline constexpr ValueType::Map kMap{
    [](void* map) { static_cast<M*>(map)->clear(); },
    [](void* map, std::string_view text, bool make) -> void* {
      M& m = *static_cast<M*>(map);
      K key{};
      // Comes before `make` is looked at, so a key that doesn't fit never adds an entry.
      if (!ReadKey(text, key)) return nullptr;
      // In the standard maps this adds a default value only when the key is new; a repeated key
      // leads to the value already there.
      if (make) return &m[key];
      // Chosen by what the map offers: a `Find` that gives a pointer directly, or the standard
      // `find` with its iterator.
      if constexpr (requires { m.Find(key); }) {
        return m.Find(key);
      } else {
        const auto found = m.find(key);
        return found == m.end() ? nullptr : &found->second;
      }
    },
    [](const void* map, void* context, void (*visit)(void*, std::string, const void*)) {
      for (const auto& [key, value] : *static_cast<const M*>(map)) visit(context, WriteKey<K>(key), &value);
    }};

template <class B>
inline constexpr ValueType::Box kBox{[](const void* box) -> void* {
                                       const B& b = *static_cast<const B*>(box);
                                       // For a shared_ptr this is the address of the shared value,
                                       // so a change through it is seen by all who hold it.
                                       return b ? const_cast<void*>(static_cast<const void*>(&*b)) : nullptr;
                                     },
                                     [](void* box) -> void* {
                                       B& b = *static_cast<B*>(box);
                                       // An optional builds its new value in place. A shared_ptr
                                       // has no `emplace` and gets a newly allocated value, so
                                       // others who share the old one keep it unchanged. Either
                                       // way the former content of this box is gone.
                                       if constexpr (requires { b.emplace(); }) {
                                         b.emplace();
                                       } else {
                                         b = std::make_shared<typename B::element_type>();
                                       }
                                       return &*b;
                                     },
                                     [](void* box) { static_cast<B*>(box)->reset(); },
                                     requires(B b){b.use_count();
}  // namespace detail
};  // namespace engine

template <class T>
constexpr ValueType::Reference::To Target() {
  using To = ValueType::Reference::To;
  // Matches SceneObject itself only; a class derived from it goes on to the tests below. These
  // need T to be a complete type, while Component and Asset may be merely declared.
  if constexpr (std::is_same_v<T, SceneObject>) {
    return To::Object;
  } else if constexpr (std::is_base_of_v<Component, T>) {
    return To::Component;
  } else if constexpr (std::is_base_of_v<Asset, T>) {
    return To::Asset;
  } else {
    return To::Else;
  }
}
template <class T>
inline constexpr ValueType::Reference kReference{
    Target<T>(), typeid(T),
    [](const void* ref) -> Tracked* { return static_cast<const Ref<T>*>(ref)->Get(); },
    [](const Tracked& target) {
      if constexpr (std::is_same_v<T, Tracked>) {
        return true;
      } else {
        return dynamic_cast<const T*>(&target) != nullptr;
      }
    },
    [](void* ref, Tracked* target) {
      // The cast gives null both for a null target and for one of another type. The next line
      // tells them apart: only the second is refused, before the reference has been touched.
      T* fitting = dynamic_cast<T*>(target);
      if (target && !fitting) return false;
      *static_cast<Ref<T>*>(ref) = fitting;
      return true;
    }};

template <class L, class T>
constexpr void AsList(ValueType& type) {
  type.kind = ValueType::Kind::List;
  type.list = &kList<L>;
  type.item = &kValueType<T>;
}
template <class M, class K, class V>
constexpr void AsMap(ValueType& type) {
  type.kind = ValueType::Kind::Map;
  type.map = &kMap<M, K>;
  type.item = &kValueType<V>;
}
template <class B, class T>
constexpr void AsBox(ValueType& type) {
  type.kind = ValueType::Kind::Box;
  type.box = &kBox<B>;
  type.item = &kValueType<T>;
}

// Fills in what is special to the type that the pointer names.
constexpr void Specialise(ValueType&, const void*) {}
// A pointer to a vector matches this better than the `const void*` above, which takes the types
// without an overload of their own.
template <class T>
constexpr void Specialise(ValueType& type, const std::vector<T>*) {
  AsList<std::vector<T>, T>(type);
}
// A vector<bool> packs its items into bits, which have no address for `at` to return, so it can't
// be a List. Not being a template, this overload wins over the one for vectors.
constexpr void Specialise(ValueType& type, const std::vector<bool>*) {
  type.kind = ValueType::Kind::Other;
  type.other = &kBoolListValue;
}
template <class T, size_t N>
constexpr void Specialise(ValueType& type, const std::array<T, N>*) {
  AsList<std::array<T, N>, T>(type);
}
template <class K, class V>
constexpr void Specialise(ValueType& type, const OrderedMap<K, V>*) {
  AsMap<OrderedMap<K, V>, K, V>(type);
}
template <class K, class V>
constexpr void Specialise(ValueType& type, const std::map<K, V>*) {
  AsMap<std::map<K, V>, K, V>(type);
}
// `each` follows the map's own iteration, so the entries come in no particular order here, unlike
// with std::map, which goes by key.
template <class K, class V>
constexpr void Specialise(ValueType& type, const std::unordered_map<K, V>*) {
  AsMap<std::unordered_map<K, V>, K, V>(type);
}
template <class T>
constexpr void Specialise(ValueType& type, const std::optional<T>*) {
  AsBox<std::optional<T>, T>(type);
}
// Copying such a member copies the pointer, so both then lead to one value.
template <class T>
constexpr void Specialise(ValueType& type, const std::shared_ptr<T>*) {
  AsBox<std::shared_ptr<T>, T>(type);
}
template <class T>
constexpr void Specialise(ValueType& type, const Ref<T>*) {
  type.kind = ValueType::Kind::Reference;
  type.reference = &kReference<T>;
}
inline constexpr std::string_view kPlaceNames[] = {"x", "y", "z", "w"};
inline constexpr std::string_view kRectNames[] = {"x", "y", "width", "height"};
inline constexpr std::string_view kColourNames[] = {"r", "g", "b", "a"};
// The length of `names` is also the number of floats: a Vec3 takes the first three of kPlaceNames
// and so has x, y and z.
constexpr void AsNumbers(ValueType& type, std::span<const std::string_view> names) {
  type.kind = ValueType::Kind::Numbers;
  type.names = names;
}
constexpr void Specialise(ValueType& type, const Vec2*) {
  AsNumbers(type, std::span(kPlaceNames, 2));
}
constexpr void Specialise(ValueType& type, const Vec3*) {
  AsNumbers(type, std::span(kPlaceNames, 3));
}
constexpr void Specialise(ValueType& type, const Vec4*) {
  AsNumbers(type, kPlaceNames);
}
constexpr void Specialise(ValueType& type, const Rect*) {
  AsNumbers(type, kRectNames);
}
constexpr void Specialise(ValueType& type, const Colour*) {
  AsNumbers(type, kColourNames);
}

template <class T>
constexpr ValueType MakeValueType() {
  using Kind = ValueType::Kind;
  ValueType type{typeid(T), sizeof(T)};
  // Asked first, so that an entry in kOther overrules whatever the type would otherwise be.
  // Without an entry kOther is a nullptr, and its type is what is tested here.
  if constexpr (!std::is_null_pointer_v<decltype(kOther<T>)>) {
    type.kind = Kind::Other;
    // The tests are ordered: bool also counts as an integral type, so it has to be caught before
    // the test for Int.
    type.other = kOther<T>;
  } else if constexpr (std::is_same_v<T, bool>) {
    type.kind = Kind::Bool;
  } else if constexpr (std::is_integral_v<T>) {
    type.kind = Kind::Int;
    // Needed with `size` to interpret the raw bytes: one byte with all bits set is -1 when signed
    // and 255 when not.
    type.isSigned = std::is_signed_v<T>;
  } else if constexpr (std::is_floating_point_v<T>) {
    type.kind = Kind::Float;
  } else if constexpr (std::is_enum_v<T>) {
    type.kind = Kind::Enum;
    type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
  } else if constexpr (std::is_same_v<T, std::string>) {
    type.kind = Kind::Text;
  } else {
    // The null pointer is never followed; only its type matters, to pick the overload. New
    // overloads in `detail` belong above this function: one declared later would not be found, and
    // its type would silently stay a Record.
    Specialise(type, static_cast<const T*>(nullptr));
  }
  if constexpr (std::is_copy_assignable_v<T>) {
    type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  }
  if constexpr (std::is_default_constructible_v<T>) {
    // The parentheses matter: they make a plain number start at zero instead of being left
    // uninitialised.
    type.make = []() -> void* { return new T(); };
    type.free = [](void* value) { delete static_cast<T*>(value); };
  }
  return type;
}

}  // namespace detail

// These entries must be seen before the description of their type is first used, or the general
// nullptr would already have been chosen.
template <>
inline constexpr auto kOther<Json> = &detail::kJsonValue;
template <>
inline constexpr auto kOther<Curve> = &detail::kCurveValue;
template <>
inline constexpr auto kOther<Gradient> = &detail::kGradientValue;
template <>
inline constexpr auto kOther<WrittenDate> = &detail::kWrittenDateValue;
template <>
inline constexpr auto kOther<Moment<struct Utc>> = &detail::kUtcTimeValue;
template <>
inline constexpr auto kOther<Moment<struct Local>> = &detail::kLocalTimeValue;

// constinit makes the build fail if a description can't be computed at compile time. They are
// therefore ready before any code runs, static initialisers in other files included.
template <class T>
constinit const ValueType ValueTypeOf<T>::type = detail::MakeValueType<T>();

}  // namespace engine
