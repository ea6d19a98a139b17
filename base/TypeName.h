// Names of classes, for logs and for objects that are named after their class.
#pragma once

#include <string>
#include <typeindex>

namespace hc {

// Returns the name without its namespaces.
std::string BareTypeName(std::type_index type);

}  // namespace hc
