// The hook through which rows of the match tables turn a text key into the text to show. Without a function, a key
// is shown as it is.
#pragma once

#include <functional>
#include <string>

#include "base/Singleton.h"

namespace hc {

class ActionEventHandler : public Singleton<ActionEventHandler> {
public:
    static std::string GetConstString(const std::string& key) {
        const auto& handler = Instance().handlerConstString;
        return handler ? handler(key) : key;
    }

    std::function<std::string(const std::string& key)> handlerConstString;
};

}  // namespace hc
