// The tickets that the login server hands out and the platform asks for. An account has one at a time. It lasts for 30
// days after he was there last, so that a match outlives a laptop's sleep, and none outlives the stand-ins. May be used
// from any thread.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "base/Clock.h"
#include "standin/accounts/Secrets.h"

namespace hc::standin {

struct Session {
    static constexpr std::chrono::seconds kLife = std::chrono::days(30);

    std::string openId;
    std::string token = Secrets::Token();
    uint32_t key = Secrets::Key();
    Clock::Duration end = Clock::Now() + kLife;
};

class Sessions {
public:
    Session Begin(uint64_t account, std::string openId) {
        const std::lock_guard lock(m_lock);
        return m_byAccount[account] = Session{std::move(openId)};
    }

    std::optional<Session> Find(uint64_t account) const {
        const std::lock_guard lock(m_lock);
        const auto at = m_byAccount.find(account);
        if (at == m_byAccount.end() || at->second.end < Clock::Now()) return std::nullopt;
        return at->second;
    }

    // He is there.
    void Renew(uint64_t account) {
        const std::lock_guard lock(m_lock);
        const auto at = m_byAccount.find(account);
        if (at != m_byAccount.end()) at->second.end = Clock::Now() + Session::kLife;
    }

private:
    mutable std::mutex m_lock;
    std::map<uint64_t, Session> m_byAccount;
};

}  // namespace hc::standin
