/*
 * Draws numbers from a state of four words: Next steps it, Unit makes a fraction of the step, both
 * forms of Range scale that, and NewGuid fills its pattern from the shared Dice.
 */
#include "engine/data/random.h"

namespace engine {

// xoshiro256**, seeded through splitmix64 so that small seeds differ at once.
void Random::Seed(uint64_t seed) {
  for (uint64_t& word : state_) {
    // The seed moves on for each word, so even seed 0 can't leave a state of zeros, in which the
    // generator would be stuck.
    uint64_t z = (seed += 0x9e3779b97f4a7c15);
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
    z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
    word = z ^ (z >> 31);
  }
}

uint64_t Random::Next() {
  const auto turn = [](uint64_t v, int by) { return (v << by) | (v >> (64 - by)); };
  const uint64_t result = turn(state_[1] * 5, 7) * 9;
  const uint64_t t = state_[1] << 17;
  state_[2] ^= state_[0];
  state_[3] ^= state_[1];
  state_[1] ^= state_[2];
  state_[0] ^= state_[3];
  state_[2] ^= t;
  state_[3] = turn(state_[3], 45);
  return result;
}

double Random::Unit() {
  return double(Next() >> 11) * 0x1p-53;
}

int Random::Range(int from, int to) {
  if (to <= from) return from;
  // The width is taken in 64 bits, as that of the full int range overflows an int. With 0 and 6, a
  // Unit of 0.99 gives 5.94, cut to 5.
  return int(from + int64_t(Unit() * (int64_t(to) - from)));
}

float Random::Range(float from, float to) {
  return float(from + Unit() * (double(to) - from));
}

std::string NewGuid() {
  std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& c : guid) {
    // The y becomes 8, 9, a or b, the last four of the string.
    if (c == 'x' || c == 'y')
      c = "0123456789abcdef89ab"[c == 'x' ? Dice().Range(0, 16) : Dice().Range(16, 20)];
  }
  return guid;
}

}  // namespace engine
