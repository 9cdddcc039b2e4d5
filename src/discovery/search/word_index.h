#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Knows which of many values has a word that holds a text. Words begin with "_", so that "_lud" asks for
// those that begin with "lud" and "lud" for those that hold it anywhere.
class WordIndex {
 public:
  // What is asked for may stand in a word's last letters only if at least so many are left from where it
  // begins.
  explicit WordIndex(int shortestEnd = 1) : shortestEnd_(shortestEnd) {}

  // Values are numbers from 0 on; their words come value by value.
  void Add(std::string_view word, int value);

  // The values that answer every query, each once; blank queries ask for nothing. Their order is that of a
  // tree of letters below the first query: words that end with it, then the others by their next letter, each
  // letter where it first came up.
  std::vector<int> Find(const std::vector<std::string>& queries) const;

 private:
  struct Hit;
  struct Walk;
  std::vector<Hit> Hits(std::string_view query) const;

  int shortestEnd_;
  int valueCount_ = 0;
  std::string text_;            // all different words, each with a zero behind it
  std::vector<size_t> begins_;  // of each in the text
  std::vector<std::vector<int>> values_;
  std::unordered_map<std::string, int> places_;
};
