#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/abtest/ab_name.h"
#include "engine/data/value_type.h"

enum class AbTestState : int32_t { NONE = 0, STOP = 1, RUN = 2, FOCUS = 3 };

// One experiment: who takes part, and what each option changes.
struct AbTestModel {
  std::string abName = "AB_CONTINUE_APR1";
  std::vector<std::string> eventName;  // sent when a player is given that option
  int percentUserAb = 5;               // of new players; 101 takes them all
  std::string state = "FOCUS";
  std::vector<int> percentOps = {50, 25, 25};  // the weight of each option; 101 forces it
  int focusOp = 0;                             // the chosen option; below 0 the player is not in the test
  std::string applyFor = "newuser";   // whom a test in focus is for: new players, or with any other word all
  std::string dataJsonStr;            // a JSON list with one entry for each option
  std::vector<std::string> listData;  // a text for each option, usually JSON

  // Worked out once; a name or a state that is unknown reads as UNDEFINED and STOP.
  ABName GetAbName() const;
  AbTestState GetState() const;

  // The option's text by its own type, kept after the first success; none where there is no such option or
  // its text doesn't parse, which is logged.
  template <class T>
  std::shared_ptr<T> GetDataAbTest(int op) {
    return std::static_pointer_cast<T>(ReadData(op, engine::kValueType<T>));
  }

 private:
  std::shared_ptr<void> ReadData(int op, const engine::ValueType& type);

  mutable std::optional<ABName> name_;
  mutable std::optional<AbTestState> state_;
  std::shared_ptr<void> data_;
  const engine::ValueType* dataType_ = nullptr;
};

using AbTestList = std::vector<std::shared_ptr<AbTestModel>>;

struct AbtestVersionModel {
  int dataVersion = 0;
  std::shared_ptr<AbTestList> data = std::make_shared<AbTestList>();
};
