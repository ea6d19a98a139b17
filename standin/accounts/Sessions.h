// The sessions of accounts, one for each. The login server creates them, and the platform checks them. A session ends
// 30 days after the player was last online, so that he can return to a match after his laptop has slept. When the
// stand-ins stop, all sessions end. May be used from any thread.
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

    // Extends the session of a player who is online.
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
