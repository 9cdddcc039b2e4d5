/*
 * Replaces the program's heap operators with malloc and free plus one shared counter, which an
 * Allocations reads when it's made and again when it ends.
 */
#include "allocations.h"

#include <cstdlib>
#include <new>

static std::atomic<long> count = 0;

void* operator new(size_t size) {
  // Only the total matters, so relaxed order is enough.
  count.fetch_add(1, std::memory_order_relaxed);
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
  std::free(memory);
}

long Allocations::Count() {
  return count;
}
Allocations::Allocations(benchmark::State& state) : state_(state), before_(count) {}
Allocations::~Allocations() {
  state_.counters["allocations"] =
      benchmark::Counter(double(count - before_), benchmark::Counter::kAvgIterations);
}
