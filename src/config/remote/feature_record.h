#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/data/json.h"
#include "engine/data/value_type.h"

// Settings of one feature inside a larger document. They are kept as they came until the feature asks for
// them by its own type: configsFrb->TutorialFlow.As<TutorialFlowConfig>().phases. From then on they are one
// record, which may be changed. What the document doesn't say is as the type's constructor has it.
class FeatureRecord {
 public:
  FeatureRecord() = default;
  explicit FeatureRecord(engine::Json json) : json_(std::move(json)) {}

  // Whether the document has it.
  explicit operator bool() const { return !json_.IsNull(); }

  template <class T>
  T& As() const {
    return *static_cast<T*>(Read(engine::kValueType<T>));
  }
  // As it came, with what was changed since.
  engine::Json ToJson() const;

 private:
  void* Read(const engine::ValueType& type) const;

  engine::Json json_;
  mutable std::vector<std::pair<const engine::ValueType*, std::shared_ptr<void>>> read_;
};

extern const engine::ValueType::Other kFeatureRecordValue;
template <>
inline constexpr auto engine::kOther<FeatureRecord> = &kFeatureRecordValue;
