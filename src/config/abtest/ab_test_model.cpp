/*
 * Ties the experiment records to their JSON form and turns their texts into typed values on first
 * use. AbtestController writes a drawn test with the same description that reads it back at later
 * starts, so a renamed key no longer finds what is already stored.
 */
#include "config/abtest/ab_test_model.h"

#include "base/logging/log_v2.h"
#include "engine/data/describe.h"

DESCRIBE_ENUM(AbTestState) {
  value("NONE", AbTestState::NONE);
  value("STOP", AbTestState::STOP);
  value("RUN", AbTestState::RUN);
  value("FOCUS", AbTestState::FOCUS);
}

DESCRIBE(AbTestModel) {
  field("abName", &AbTestModel::abName);
  field("eventName", &AbTestModel::eventName);
  field("percentUserAb", &AbTestModel::percentUserAb);
  field("state", &AbTestModel::state);
  field("percentOps", &AbTestModel::percentOps);
  field("focusOp", &AbTestModel::focusOp);
  field("applyFor", &AbTestModel::applyFor);
  field("dataJsonStr", &AbTestModel::dataJsonStr);
  field("listData", &AbTestModel::listData);
}

DESCRIBE(AbtestVersionModel) {
  field("dataVersion", &AbtestVersionModel::dataVersion);
  field("data", &AbtestVersionModel::data);
}

ABName AbTestModel::GetAbName() const {
  // Worked out at the first call, so a later change of abName isn't noticed.
  if (!name_) name_ = EnumValue<ABName>(abName).value_or(ABName::UNDEFINED);
  return *name_;
}

AbTestState AbTestModel::GetState() const {
  if (!state_) state_ = EnumValue<AbTestState>(state).value_or(AbTestState::STOP);
  return *state_;
}

std::shared_ptr<void> AbTestModel::ReadData(int op, const ValueType& type) {
  if (data_ && dataType_ == &type) return data_;
  if (op < 0 || size_t(op) >= listData.size()) return nullptr;
  std::shared_ptr<void> read = MakeValue(type);
  const Json::Parsed parsed = Json::Parse(listData[size_t(op)]);
  // The text is read into a fresh record and kept only on success, so a failure leaves an earlier
  // record untouched and the next call tries again.
  if (!parsed || !ReadJson(parsed.value, type, read.get(), {.textIsValue = true})) {
    LogV2::Log(LogV2Type::AB_TEST, "Can't Parse JsonDataABtest");
    return nullptr;
  }
  data_ = read;
  dataType_ = &type;
  return data_;
}
