// Returns the texts of some error codes that servers send. CommonFunction::GetErrorMessage() has a text for every code.
#pragma once

#include <string>

#include "schema/Namespaces.h"
#include "schema/ids/ErrorID.h"

namespace hc {

struct ErrorMessage {
    // Returns an empty text for a code that isn't listed in ErrorMessage.cpp.
    static std::string GetMessage(msg::ErrorID ID);
};

}  // namespace hc
