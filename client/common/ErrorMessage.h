// Texts for those error codes of a server that always have the same key.
#pragma once

#include <string>

#include "schema/Namespaces.h"
#include "schema/ids/ErrorID.h"

namespace hc {

struct ErrorMessage {
    // Returns an empty text for any other code.
    static std::string GetMessage(msg::ErrorID ID);
};

}  // namespace hc
