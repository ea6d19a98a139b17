// What a class is called, for logs and for objects that are named after theirs.
#pragma once

#include <string>
#include <typeindex>

namespace hc {

// Without its namespaces.
std::string BareTypeName(std::type_index type);

}  // namespace hc
