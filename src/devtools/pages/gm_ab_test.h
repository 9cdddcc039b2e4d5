#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "config/abtest/ab_test_model.h"

// Edits the experiments of the loaded configuration, so that the next start goes by them.
class GM_ABTest {
 public:
  static constexpr std::array Ab_State = {"FOCUS", "STOP", "RUN"};
  enum class List { Data, Events, Percents, Json };

  static bool IsManualSetConfigFB();  // nothing from afar counts
  static AbTestList Tests();          // by name
  static std::string WhomFor(const AbTestModel& test);

  // Each counts from the next start on; whoever calls it quits the game.
  static void Apply();
  static void ApplyAndClear();  // for a player who begins anew, in the same country
  static void ReloadRemoteConfig();

  std::shared_ptr<AbTestModel> model;  // the chosen one; edited in place
  int chosenOption = -1;               // that holds now, or was forced here
  List list = List::Data;

  void Select(const std::shared_ptr<AbTestModel>& test);
  void Focus(int option);
  std::vector<std::string> Rows() const;
  void Edit(size_t row, const std::string& text);
};
