// The texts of those results of a server whose key is fixed. They are taken once, when the first is asked for.
#pragma once

#include <map>
#include <string>

#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/ids/ErrorID.h"

namespace hc {

class ErrorMessage : public Singleton<ErrorMessage> {
public:
    ErrorMessage();

    // Empty for any other code, and for one whose text is missing.
    std::string GetMessage(msg::ErrorID ID) const;

private:
    void Add(msg::ErrorID code, const std::string& key);

    std::map<msg::ErrorID, std::string> _messages;
};

}  // namespace hc
