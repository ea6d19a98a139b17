// The texts of those results of a server whose key is fixed.
#pragma once

#include <string>

#include "schema/Namespaces.h"
#include "schema/ids/ErrorID.h"

namespace hc {

struct ErrorMessage {
    // Empty for any other code.
    static std::string GetMessage(msg::ErrorID ID);
};

}  // namespace hc
