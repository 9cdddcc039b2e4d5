#pragma once

#include <string>
#include <string_view>
#include <vector>

// How much a player does of what, each thing a number under its name.
class VRAXModel {
 public:
  VRAXModel() : values_(Names().size()) {}
  static const std::vector<std::string_view>& Names();

  int* Find(std::string_view name);  // or none
  std::string ToText() const;        // one line of JSON
  static VRAXModel FromText(std::string_view text);

 private:
  std::vector<int> values_;
};
