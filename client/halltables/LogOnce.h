// For a question that has no answer, and that a screen may ask in every frame: the log hears of it once.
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
