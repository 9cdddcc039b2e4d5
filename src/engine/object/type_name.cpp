/*
 * Demangles a type's name and cuts off its namespaces.
 */
#include "engine/object/type_name.h"

#include <cxxabi.h>

#include <cstdlib>

namespace engine {

std::string TypeName(const char* mangled) {
  int status = 0;
  char* readable = abi::__cxa_demangle(mangled, nullptr, nullptr, &status);
  std::string name = readable ? readable : mangled;
  std::free(readable);
  // The search starts at the '<', so "a::B<c::D>" gives "B<c::D>".
  const size_t colon = name.rfind(':', name.find('<'));
  return colon == name.npos ? name : name.substr(colon + 1);
}

}  // namespace engine
