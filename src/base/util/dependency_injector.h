#pragma once

#include "engine/data/describe.h"
#include "engine/data/ordered_map.h"

// Marks a described reference that a DependencyInjector fills: with what stands under the key, or without one
// with the first that fits.
//
//   DESCRIBE(Sparks) { Injectable(field("stage", &Sparks::stage), "stage"); }
engine::Field& Injectable(engine::Field& field, std::string_view key = "");

// Gives the parts of a template the objects of the scene that they stand in, which the template can't know.
class DependencyInjector {
 public:
  using Table = engine::OrderedMap<std::string, engine::Ref<engine::Tracked>>;

  static void InjectInto(engine::SceneObject& object, const Table& table);  // its own components only
  static void InjectInto(engine::Component& component, const Table& table);
  // The dependency itself, or the component of that type which it has; or none.
  static engine::Tracked* FindMatchingDependency(const engine::ValueType::Reference& fieldType,
                                                 engine::Tracked* dependency);
};
