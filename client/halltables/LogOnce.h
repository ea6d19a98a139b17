// Logs the first error that it is given, and ignores all others. Use it if a screen may repeat a failing look-up in
// every frame.
#pragma once

#include <string_view>
#include <utility>

#include "base/Debug.h"

namespace hc {

class LogOnce {
public:
    void Complain(std::string_view message) const {
        if (!std::exchange(m_wasSaid, true)) Debug::LogError(message);
    }

private:
    mutable bool m_wasSaid = false;
};

}  // namespace hc
