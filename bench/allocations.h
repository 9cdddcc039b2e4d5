#pragma once

#include <benchmark/benchmark.h>

// Counts what the program takes from the heap while it lives, and reports it for each round.
class Allocations {
 public:
  explicit Allocations(benchmark::State& state);
  ~Allocations();
  static long Count();  // since the program began

 private:
  benchmark::State& state_;
  long before_;
};
