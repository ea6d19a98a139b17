// Logs only its first error. For a failed look-up that a screen may repeat in every frame.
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
