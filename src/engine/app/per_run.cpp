#include "engine/app/app.h"

namespace engine::detail {
namespace {

struct Kept {
  void** slot;
  void (*destroy)(void*);
};
std::vector<Kept>& all() {
  static std::vector<Kept>* const all = new std::vector<Kept>;
  return *all;
}

}  // namespace

void KeepPerRun(void*& slot, void* value, void (*destroy)(void*)) {
  slot = value;
  all().push_back({&slot, destroy});
}

// What a destructor asks for once it is gone is made anew, and destroyed in its turn.
void EndPerRun() {
  while (!all().empty()) {
    const Kept last = all().back();
    all().pop_back();
    last.destroy(*last.slot);
    *last.slot = nullptr;
  }
}

}  // namespace engine::detail
