/*
 * Passes a component's own switch on to the world and names it for logs.
 */
#include "engine/object/component.h"

#include "engine/object/object.h"
#include "engine/object/type_name.h"
#include "engine/scene/world.h"

namespace engine {

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  // Before OnCreated only the flag is kept.
  if (created_) World::Current().UpdateActing(*this);
}

std::string Component::Path() const {
  return (object_ ? object_->Path() : "") + ":" + TypeName(typeid(*this));
}

}  // namespace engine
