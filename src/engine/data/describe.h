#pragma once

#include <cstring>
#include <functional>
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

#include "engine/data/described.h"
#include "engine/data/json.h"
#include "engine/data/value_type.h"
#include "engine/object/any.h"
#include "engine/object/object.h"
#include "engine/time/event.h"

// Scene files, JSON records, tables, visual states and consoles reach members by name. Each type
// describes itself once, in its .cpp, outside of every namespace:
//
//   DESCRIBE(SongPack) {
//     field("id", &SongPack::id).Required();
//     field("priceType", &SongPack::priceType).Alias("price_type");
//     property("text", &SongPack::GetText, &SongPack::SetText);
//     method("Buy", &SongPack::Buy);
//     event("bought", &SongPack::onBought);
//   }
//
// A type that derives from another described one says base<Parent>(); a component needn't name Component. A
// class whose described members are private says DESCRIBED; inside. An enum lists its names:
//
//   DESCRIBE_ENUM(PriceType) { value("FREE", PriceType::Free); }

namespace engine {

class TypeInfo;

// One described member.
struct Field {
  // Marks, to be set where the field is described.
  Field& Alias(std::string_view name) { return otherNames.emplace_back(name), *this; }
  Field& Required() { return required = true, *this; }        // a file or text without it is reported
  Field& NotStored() { return stored = false, *this; }        // no part of JSON, of tables and of copies
  Field& NoColumn() { return column = false, *this; }         // takes no column in a table
  Field& MayEnd() { return mayEnd = true, *this; }            // a row may end before it
  Field& Number(int value) { return number = value, *this; }  // in a message of numbered fields
  Field& IfEmpty(std::string_view text) { return ifEmpty = text, *this; }  // what an empty column stands for

  // The member's address; none for a property or a constant.
  void* In(void* record) const { return get || constant ? nullptr : static_cast<char*>(record) + offset; }
  const void* In(const void* record) const { return In(const_cast<void*>(record)); }

  std::string name;
  std::vector<std::string> otherNames;
  const ValueType* type;
  ptrdiff_t offset;  // of the member, or of the class that has the property
  bool required = false, stored = true, column = true, mayEnd = false;
  int number = 0;
  std::optional<std::string> ifEmpty;
  std::shared_ptr<const void> constant;
  detail::MemberBytes getter, setter;
  void (*get)(const detail::MemberBytes& getter, const void* owner, void* value) = nullptr;
  void (*set)(const detail::MemberBytes& setter, void* owner, const void* value) = nullptr;
};

// A method without arguments or with one, whatever it returns.
struct Method {
  std::string name;
  const ValueType* parameter;  // or none
  ptrdiff_t offset;
  detail::MemberBytes method;
  void (*call)(const detail::MemberBytes& method, void* owner, const void* argument);
  bool (*take)(const Any& any, void* argument);  // false when it is of another type
};

// What copied objects became in the copy.
using Copies = std::unordered_map<const Tracked*, Tracked*>;

// A method of a component that a described event calls, as bound in a scene file.
struct BoundCall {
  Ref<Component> target;
  const Method* method;
  std::shared_ptr<const void> argument;  // or none: what the event carries is passed on

  void operator()(const Any& news) const;
};

struct EventField {
  std::string name;
  ptrdiff_t offset;
  void (*bind)(void* event, BoundCall call);
  void (*eachBound)(const void* event, const std::function<void(const BoundCall&)>& visit);
};

// What is known of one described type.
class TypeInfo {
 public:
  const std::string& name() const { return name_; }  // "quillet.vs.VisualState"; the engine's own: "Button"
  const std::type_info& id() const { return id_; }
  const TypeInfo* base() const { return base_; }
  bool Is(const TypeInfo& type) const;                           // that type, or derived from it
  const ComponentType* component() const { return component_; }  // none for a plain record

  // In declared order, those of the base first. Constants are left out.
  std::span<const Field* const> fields() const { return fields_; }
  const Field* FindField(std::string_view name,
                         bool ignoreCase = false) const;  // second names, constants too
  const Method* FindMethod(std::string_view name) const;
  const EventField* FindEvent(std::string_view name) const;
  std::span<const EventField> events() const { return events_; }
  // Where the members of a component of this type are counted from.
  void* Members(Component& component) const { return members_(component); }
  // The record of this type that `any` holds, or none.
  const void* In(const Any& any) const { return in_ ? in_(any) : nullptr; }
  // A new record with what the JSON says; none where the type can't be held.
  Any ReadAny(const Json& json) const { return readAny_ ? readAny_(json) : Any(); }

  // By full name, or by the last part where only one type has it.
  static const TypeInfo* Find(std::string_view name);
  static const TypeInfo* Find(const std::type_info& id);
  static std::vector<const TypeInfo*> All();  // by name
  template <class T>
  static const TypeInfo* Of() {
    return Find(typeid(T));
  }

 private:
  friend class TypeRegistry;
  friend class TypeBuilder;
  explicit TypeInfo(const std::type_info& id) : id_(id) {}

  const std::type_info& id_;
  std::string name_;
  const TypeInfo* base_ = nullptr;
  const ComponentType* component_ = nullptr;
  void* (*members_)(Component&) = nullptr;
  const void* (*in_)(const Any&) = nullptr;
  Any (*readAny_)(const Json&) = nullptr;
  std::vector<const Field*> fields_;
  std::vector<std::unique_ptr<Field>> allFields_;  // with constants
  std::unordered_map<std::string_view, const Field*> fieldsByName_;
  std::unordered_map<std::string, const Field*> fieldsByLowerName_;
  std::vector<Method> methods_;
  std::vector<EventField> events_;
};

// The names of a described enum; "" and none for what has none.
std::string_view EnumName(const std::type_info& type, int64_t value);
std::optional<int64_t> EnumValue(const std::type_info& type, std::string_view name);
template <class E>
std::string_view EnumName(E value) {
  return EnumName(typeid(E), int64_t(value));
}
template <class E>
std::optional<E> EnumValue(std::string_view name) {
  const std::optional<int64_t> value = EnumValue(typeid(E), name);
  return value ? std::optional(E(*value)) : std::nullopt;
}

struct JsonReadOptions {
  bool ignoreCase = false;   // of member names
  bool textIsValue = false;  // numbers and booleans may come as text
};

// Reads the members that the object has; all else keeps its value. What doesn't fit is logged with its
// path. Answers false, and changes nothing, when `json` is no object.
bool ReadJson(const Json& json, const TypeInfo& type, void* record, JsonReadOptions options = {});
// False, with nothing changed, when the text is broken; that is logged.
bool ReadJsonText(std::string_view text, const TypeInfo& type, void* record, JsonReadOptions options = {});
Json WriteJson(const TypeInfo& type, const void* record);

// The same for any value: a record, a list or map of them, a number.
bool ReadJson(const Json& json, const ValueType& type, void* value, JsonReadOptions options = {});
bool ReadJsonText(std::string_view text, const ValueType& type, void* value, JsonReadOptions options = {});
Json WriteJson(const ValueType& type, const void* value);
template <class T>
bool ReadJson(const Json& json, T& value, JsonReadOptions options = {}) {
  return ReadJson(json, kValueType<T>, &value, options);
}
template <class T>
bool ReadJsonText(std::string_view text, T& value, JsonReadOptions options = {}) {
  return ReadJsonText(text, kValueType<T>, &value, options);
}
template <class T>
Json WriteJson(const T& value) {
  return WriteJson(kValueType<T>, &value);
}

// A member by path, "a.b.list[2]"; maps take their key as a name. The value may be written as in a scene
// file ("#FF6B6B", "10 20"). Answers false, and logs nothing, when the path leads nowhere or the value
// doesn't fit.
bool SetMember(const TypeInfo& type, void* record, std::string_view path, const Json& value);
bool SetMember(Component& component, std::string_view path, const Json& value);
std::optional<Json> GetMember(const TypeInfo& type, const void* record, std::string_view path);
std::optional<Json> GetMember(const Component& component, std::string_view path);

// Copies the stored members, bound events included. A reference to something in `copies` leads to its copy.
void CopyMembers(const TypeInfo& type, const void* from, void* to, const Copies& copies = {});
void CopyMembers(const Component& from, Component& to, const Copies& copies = {});

// Calls a described method. The argument is converted where it can be; false when there is no such
// method or the argument doesn't fit.
bool CallMethod(Component& component, std::string_view method, const Any* argument = nullptr);

// A row of a table into a record, by the declared order of its fields. Answers what is wrong, or "".
std::string ReadRow(std::span<const std::string_view> cells, const TypeInfo& type, void* record);

// ---- How descriptions are made

class TypeBuilder {
 public:
  using Describe = void (*)(TypeBuilder&);
  static bool Register(const std::type_info& id, Describe describe);

 protected:
  friend class TypeRegistry;
  explicit TypeBuilder(TypeInfo& type) : type_(type) {}

  Field& AddField(std::string_view name, const ValueType& type, ptrdiff_t offset);
  void AddMethod(Method method) { type_.methods_.push_back(std::move(method)); }
  void AddEvent(EventField event) { type_.events_.push_back(std::move(event)); }
  void SetBase(const std::type_info& base, ptrdiff_t offset);
  void Finish();
  void SetComponent(const ComponentType* component, void* (*members)(Component&)) {
    type_.component_ = component;
    type_.members_ = members;
  }
  void SetAny(const void* (*in)(const Any&), Any (*read)(const Json&)) {
    type_.in_ = in;
    type_.readAny_ = read;
  }

  TypeInfo& type_;
};

namespace detail {

// What a value is kept as when a method takes or gives it as T.
template <class T>
struct StoredAs {
  using Plain = std::remove_cvref_t<T>;
  using Target = std::remove_cv_t<std::remove_pointer_t<Plain>>;
  static constexpr bool kTarget = std::is_base_of_v<Tracked, Target>;
  using Type =
      std::conditional_t<kTarget, Ref<Target>,
                         std::conditional_t<std::is_same_v<Plain, std::string_view>, std::string, Plain>>;
};
template <class T>
using Stored = typename StoredAs<T>::Type;

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {};

template <class P>
decltype(auto) Pass(const Stored<P>& value) {
  if constexpr (!StoredAs<P>::kTarget) {
    return (value);
  } else if constexpr (std::is_pointer_v<std::remove_cvref_t<P>>) {
    return value.Get();
  } else {
    return *value;  // a reference: none throws
  }
}

template <class M>
struct MethodOf;
template <class R, class C>
struct MethodOf<R (C::*)()> {
  using Result = R;
  using Parameter = void;
};
template <class R, class C>
struct MethodOf<R (C::*)() const> : MethodOf<R (C::*)()> {};
template <class R, class C>
struct MethodOf<R (C::*)() noexcept> : MethodOf<R (C::*)()> {};
template <class R, class C>
struct MethodOf<R (C::*)() const noexcept> : MethodOf<R (C::*)()> {};
template <class R, class C, class P>
struct MethodOf<R (C::*)(P)> {
  using Result = R;
  using Parameter = P;
};
template <class R, class C, class P>
struct MethodOf<R (C::*)(P) const> : MethodOf<R (C::*)(P)> {};

template <class T>
bool TakeAny(const Any& any, void* value) {
  T& to = *static_cast<T*>(value);
  if constexpr (std::is_same_v<T, Any>) {
    to = any;
    return true;
  } else {
    if (const T* same = any.As<T>()) return to = *same, true;
    if constexpr (IsRef<T>::value) {
      using Target = std::remove_reference_t<decltype(*to)>;
      if (Target* const* pointer = any.As<Target*>()) return to = *pointer, true;
    }
    return false;
  }
}

template <class... Args>
struct BoundHandler {
  BoundCall call;
  void operator()(Args... args) const { call(News(args...)); }

 private:
  static Any News() { return {}; }
  template <class First, class... Rest>
  static Any News(const First& first, const Rest&...) {
    if constexpr (std::is_copy_constructible_v<First>) {
      return Any(First(first));
    } else {
      return {};
    }
  }
};

}  // namespace detail

template <class T>
class Describer final : public TypeBuilder {
 public:
  static void Run(TypeBuilder& builder) {
    auto& self = static_cast<Describer&>(builder);
    if constexpr (std::is_base_of_v<Component, T>) {
      const ComponentType* component = nullptr;
      if constexpr (std::is_default_constructible_v<T>) component = &ComponentTypeOf<T>();
      self.SetComponent(component, [](Component& c) -> void* { return static_cast<T*>(&c); });
    } else if constexpr (std::is_copy_constructible_v<T> && std::is_default_constructible_v<T>) {
      self.SetAny([](const Any& any) -> const void* { return any.As<T>(); },
                  [](const Json& json) {
                    T record;
                    ReadJson(json, record);
                    return Any(std::move(record));
                  });
    }
    self.Describe();
    if constexpr (std::is_base_of_v<Component, T> && !std::is_same_v<Component, T>) {
      if (!self.type_.base()) self.template base<Component>();
    }
  }

 private:
  void Describe();  // its body follows DESCRIBE(T)

  // The class's described parent; comes first.
  template <class B>
  void base() {
    static_assert(std::is_base_of_v<B, T>);
    SetBase(typeid(B), OffsetOf<B>());
  }

  template <class U, class C>
  requires(!std::is_function_v<U>) Field& field(const char* name, U C::*member) {
    return AddField(name, kValueType<U>, Offset(member));
  }
  // A member of a record that the class holds, under a name of its own.
  template <class R, class C, class U, class D>
  Field& field(const char* name, R C::*record, U D::*member) {
    U R::*own = member;
    ptrdiff_t inside;
    std::memcpy(&inside, &own, sizeof(inside));
    return AddField(name, kValueType<U>, Offset(record) + inside);
  }

  template <class U>
  Field& constant(const char* name, const U& value) {
    using V = std::decay_t<U>;
    using Kept = std::conditional_t<std::is_same_v<V, const char*>, std::string, V>;
    Field& field = AddField(name, kValueType<Kept>, 0).NotStored();
    field.constant = std::make_shared<Kept>(value);
    return field;
  }

  template <class G>
  Field& property(const char* name, G getter) {
    using Value = detail::Stored<typename detail::MethodOf<G>::Result>;
    Field& field = AddField(name, kValueType<Value>, 0);
    field.getter = detail::MemberBytes::Of(getter);
    field.get = [](const detail::MemberBytes& bytes, const void* owner, void* value) {
      T& self = *static_cast<T*>(const_cast<void*>(owner));
      *static_cast<Value*>(value) = Value((self.*bytes.As<G>())());
    };
    return field;
  }
  template <class G, class S>
  Field& property(const char* name, G getter, S setter) {
    using Value = detail::Stored<typename detail::MethodOf<G>::Result>;
    using Parameter = typename detail::MethodOf<S>::Parameter;
    static_assert(std::is_same_v<Value, detail::Stored<Parameter>>,
                  "the getter and the setter differ in type");
    Field& field = property(name, getter);
    field.setter = detail::MemberBytes::Of(setter);
    field.set = [](const detail::MemberBytes& bytes, void* owner, const void* value) {
      (static_cast<T*>(owner)->*bytes.As<S>())(detail::Pass<Parameter>(*static_cast<const Value*>(value)));
    };
    return field;
  }

  template <class M>
  void method(const char* name, M member) {
    using Parameter = typename detail::MethodOf<M>::Parameter;
    Method method{name, nullptr, 0, detail::MemberBytes::Of(member), nullptr, nullptr};
    if constexpr (std::is_void_v<Parameter>) {
      method.call = [](const detail::MemberBytes& bytes, void* owner, const void*) {
        (static_cast<T*>(owner)->*bytes.As<M>())();
      };
    } else {
      using Value = detail::Stored<Parameter>;
      method.parameter = &kValueType<Value>;
      method.call = [](const detail::MemberBytes& bytes, void* owner, const void* argument) {
        (static_cast<T*>(owner)->*bytes.As<M>())(
            detail::Pass<Parameter>(*static_cast<const Value*>(argument)));
      };
      method.take = &detail::TakeAny<Value>;
    }
    AddMethod(std::move(method));
  }

  template <class C, class... Args>
  void event(const char* name, Event<Args...> C::*member) {
    using Handler = detail::BoundHandler<Args...>;
    AddEvent({name, Offset(member),
              [](void* event, BoundCall call) {
                Component* owner = call.target.Get();
                static_cast<Event<Args...>*>(event)->Add(owner, Handler{std::move(call)});
              },
              [](const void* event, const std::function<void(const BoundCall&)>& visit) {
                for (const Handler& handler :
                     static_cast<const Event<Args...>*>(event)->template All<Handler>()) {
                  visit(handler.call);
                }
              }});
  }

  // A pointer to a data member is its offset, on every system the game runs on.
  template <class U, class C>
  static ptrdiff_t Offset(U C::*member) {
    U T::*own = member;
    ptrdiff_t offset;
    static_assert(sizeof(own) == sizeof(offset));
    std::memcpy(&offset, &own, sizeof(offset));
    return offset;
  }
  template <class B>
  static ptrdiff_t OffsetOf() {
    constexpr uintptr_t kSomewhere = 4096;  // nothing is read there
    return reinterpret_cast<uintptr_t>(static_cast<B*>(reinterpret_cast<T*>(kSomewhere))) - kSomewhere;
  }
};

template <class E>
class EnumDescriber {
 public:
  using Names = std::vector<std::pair<std::string, int64_t>>;
  static void Run(Names& names) { EnumDescriber{names}.Describe(); }
  Names& names_;

 private:
  void Describe();  // its body follows DESCRIBE_ENUM(E)
  void value(const char* name, E value) { names_.emplace_back(name, int64_t(value)); }
};
bool RegisterEnum(const std::type_info& id, void (*describe)(std::vector<std::pair<std::string, int64_t>>&));

}  // namespace engine

#define ENGINE_JOIN2(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)

#define DESCRIBE(Type)                                                            \
  template <>                                                                     \
  void engine::Describer<Type>::Describe();                                       \
  [[maybe_unused]] static const bool ENGINE_JOIN(described, __COUNTER__) =        \
      engine::TypeBuilder::Register(typeid(Type), &engine::Describer<Type>::Run); \
  template <>                                                                     \
  void engine::Describer<Type>::Describe()

#define DESCRIBE_ENUM(Type)                                                  \
  template <>                                                                \
  void engine::EnumDescriber<Type>::Describe();                              \
  [[maybe_unused]] static const bool ENGINE_JOIN(described, __COUNTER__) =   \
      engine::RegisterEnum(typeid(Type), &engine::EnumDescriber<Type>::Run); \
  template <>                                                                \
  void engine::EnumDescriber<Type>::Describe()
