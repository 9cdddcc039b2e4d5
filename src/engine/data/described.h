#pragma once

namespace engine {
template <class T>
class Describer;
}  // namespace engine

// Inside a class: lets its description, see describe.h, reach its private members.
#define DESCRIBED      \
  template <class T__> \
  friend class ::engine::Describer
