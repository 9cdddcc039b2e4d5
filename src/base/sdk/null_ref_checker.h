/*
 * Checks an object's required members by its type's description. Components take the overload that
 * asks the object for its type at run time; for other objects the type is T as the compiler sees
 * it.
 */
#pragma once

#include "engine/data/describe.h"
#include "engine/files/resources.h"
#include "game.h"

// Reports every member that is described as required and refers to nothing.
struct NullRefChecker {
  static void Validate(const Component& component);
  template <class T>
  requires(!std::is_base_of_v<Component, T>) static void Validate(const T& object) {
    const TypeInfo* type = TypeInfo::Of<T>();
    // A type without a description is passed over, with nothing logged.
    if (!type) return;
    if constexpr (std::is_base_of_v<engine::Asset, T>) {
      Report(*type, &object, " on ScriptableObject:  " + object.name + " (" + type->name() + ")");
    } else {
      Report(*type, &object, " in object: " + type->name());
    }
  }

 private:
  static void Report(const TypeInfo& type, const void* members, const std::string& where);
};
