/*
 * Turns a feature's raw JSON into typed values on demand and back again. Read makes one value for
 * each type asked for and keeps it, so changes made through As last and ToJson can lay them over
 * the original.
 */
#include "config/remote/feature_record.h"

#include "engine/data/describe.h"

using engine::Json;
using engine::ValueType;

void* FeatureRecord::Read(const ValueType& type) const {
  for (const auto& [known, value] : read_) {
    if (known == &type) return value.get();
  }
  const std::shared_ptr<void> value = engine::MakeValue(type);
  if (!json_.IsNull()) engine::ReadJson(json_, type, value.get(), {.textIsValue = true});
  // The value lives behind a shared_ptr, so references given out by As stay valid when the vector
  // grows.
  return read_.emplace_back(&type, value).second.get();
}

Json FeatureRecord::ToJson() const {
  Json json = json_;
  for (const auto& [type, value] : read_) {
    Json changed = engine::WriteJson(*type, value.get());
    if (!json.IsObject() || !changed.IsObject()) {
      json = std::move(changed);
      continue;
    }
    // Members that the type doesn't know survive; where two types share a name, the one first read
    // later wins.
    for (auto& [name, member] : changed.members()) json.Set(name, std::move(member));
  }
  return json;
}

const ValueType::Other kFeatureRecordValue{
    [](const Json& json, void* value) {
      *static_cast<FeatureRecord*>(value) = FeatureRecord(json);
      return true;
    },
    [](const void* value) { return static_cast<const FeatureRecord*>(value)->ToJson(); }};
