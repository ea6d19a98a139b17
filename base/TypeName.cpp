#include "base/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <string_view>

namespace hc {

std::string BareTypeName(std::type_index type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           &std::free);
    const std::string_view name = status == 0 ? full.get() : type.name();
    return std::string(name.substr(name.rfind(':') + 1));
}

}  // namespace hc
