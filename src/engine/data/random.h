#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// The one generator of a run; a test gives its seed.
class Random {
 public:
  explicit Random(uint64_t seed) { Seed(seed); }
  void Seed(uint64_t seed);
  uint64_t Next();
  int Range(int from, int to);        // `to` is left out; an empty range answers `from`
  float Range(float from, float to);  // both ends can come
  float Value() { return Range(0.0f, 1.0f); }
  bool Chance(double share) { return Unit() < share; }
  template <class T>
  void Shuffle(std::vector<T>& items) {
    for (int i = int(items.size()) - 1; i > 0; --i) std::swap(items[i], items[Range(0, i + 1)]);
  }

 private:
  double Unit();  // from 0 to below 1
  uint64_t state_[4];
};

Random& Dice();

// A new identifier of 36 characters, "0f1e...-....-4...-....-............", that no other device has.
std::string NewGuid();

}  // namespace engine
