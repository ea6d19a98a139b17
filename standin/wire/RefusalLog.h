// Logs that a connection was refused, so that whoever runs the servers can tell why somebody can't play. Logs at most
// one refusal a minute, because an attacker could otherwise fill the disk.
#pragma once

#include <optional>
#include <string_view>

#include "base/Clock.h"
#include "base/Debug.h"

namespace hc::standin {

class RefusalLog {
public:
    void Log(std::string_view address, std::string_view reason) {
        if (m_last && Clock::Now() - *m_last < std::chrono::minutes(1)) return;
        m_last = Clock::Now();
        Debug::LogErrorFormat("Stand-in: A connection from {0} was refused, because {1}.", address, reason);
    }

private:
    std::optional<Clock::Duration> m_last;
};

}  // namespace hc::standin
