// Translates the text keys in the match tables into texts to show. The client sets the translating function,
// `handlerConstString`. Without a function, a key is shown as it is.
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
