/*
 * Counts the shares in a Life, which outlasts its target while Refs remain, so that they can still
 * see it is gone.
 */
#include "engine/object/ref.h"

#include <string>

#include "engine/object/type_name.h"

namespace engine {

DeadReference::DeadReference(const char* type)
    : std::logic_error("used a reference to a " + TypeName(type) + " that is gone or was never there") {}

// The target holds one share itself, so that the Life outlasts every use.
Life* Tracked::ShareLife() {
  // Keeps new Refs to a dying target empty.
  if (gone_) return nullptr;
  if (!life_) life_ = new Life{this, 1};
  life_->refs.fetch_add(1, std::memory_order_relaxed);
  return life_;
}

void Tracked::Release(Life* life) {
  if (life->refs.fetch_sub(1, std::memory_order_acq_rel) == 1) delete life;
}

void Tracked::EmptyRefs() {
  gone_ = true;
  if (!life_) return;
  life_->target = nullptr;
  // Gives up the target's own share, which RefCount leaves out.
  Release(std::exchange(life_, nullptr));
}

uint32_t Tracked::RefCount() const {
  return life_ ? life_->refs.load(std::memory_order_relaxed) - 1 : 0;
}

}  // namespace engine
