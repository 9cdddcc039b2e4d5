#pragma once

#include <string>
#include <typeinfo>

namespace engine {

// A class as its developers write it, without its namespaces: "Clock".
std::string TypeName(const char* mangled);
inline std::string TypeName(const std::type_info& type) {
  return TypeName(type.name());
}

}  // namespace engine
