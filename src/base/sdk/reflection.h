#pragma once

#include "engine/data/describe.h"
#include "game.h"

// Members of components by name, as far as their types are described. Values come and go as JSON.

namespace gc {

struct Reflection {
  static bool HasMethod(const Component* object, std::string_view name);
  static bool HasField(const Component* object, std::string_view name);
  static bool HasProperty(const Component* object, std::string_view name);

  // Each logs a warning where there is no such member. An absent object or name is none.
  static bool Invoke(Component* object, std::string_view name, const Any* argument = nullptr);
  static std::optional<Json> GetField(const Component* object, std::string_view name);  // none: false
  static void SetField(Component* object, std::string_view name, const Json& value);
  static std::optional<Json> GetProperty(const Component* object, std::string_view name);
  static void SetProperty(Component* object, std::string_view name, const Json& value);

  static const TypeInfo* GetTypeByName(std::string_view name) { return TypeInfo::Find(name); }
  // Between numbers, texts and booleans.
  template <class T>
  static T ChangeType(const Json& value) {
    T changed{};
    if constexpr (std::is_same_v<T, std::string>) {
      changed = value.IsText() ? value.AsText() : value.Dump();
    } else {
      ReadJson(value, changed, {.textIsValue = true});
    }
    return changed;
  }
};

}  // namespace gc

struct ReflectionExtension {
  // A path to a member: "a.b", or "list.Array.data[2]" for an item.
  struct SplitInfo {
    Ref<Component> target;
    std::string memberPath;
    std::string first, last;  // the path up to the last member, and that
    bool isArray = false;     // it ends with an item, whose place is `index`
    int index = 0;
    bool isInvalid = false;

    static SplitInfo Split(std::string_view path);
    static SplitInfo Create(Component* target, std::string_view path);
    std::string ToString() const;
  };

  static const Field* GetMemberInfoRecursive(const TypeInfo& type, std::string_view name) {
    return type.FindField(name);
  }
  static std::optional<Json> GetDeepValue(const Component* target, std::string_view path);
  static void SetDeepValue(Component* target, std::string_view path, const Json& value);
  static void InvokeDeep(Component* target, std::string_view path);
  static bool IsMemberPathCorrect(Component* target, std::string_view path);
};

struct TypeUtilities {
  // The described types that are T or derive from it; abstract ones only on request.
  template <class T>
  static std::vector<const TypeInfo*> FindAllDerivedTypes(bool includeAbstract = false) {
    return FindAll(typeid(T), includeAbstract);
  }
  // Of those, the ones from which no other derives.
  template <class T>
  static std::vector<const TypeInfo*> FindLeafDerivedTypes(bool includeAbstract = false) {
    return FindLeaves(typeid(T), includeAbstract);
  }

 private:
  static std::vector<const TypeInfo*> FindAll(const std::type_info& base, bool includeAbstract);
  static std::vector<const TypeInfo*> FindLeaves(const std::type_info& base, bool includeAbstract);
};
