// The login server. It checks an account's credential, and returns the session and the key with which the client then
// enters the platform. An unknown account is registered with the credential of its first login.
#pragma once

#include "schema/msg/Login.h"
#include "standin/Options.h"
#include "standin/accounts/AccountStore.h"
#include "standin/accounts/Sessions.h"

namespace hc::standin {

class LoginServer : public Service {
public:
    LoginServer(const Options& options, AccountStore& store, Sessions& sessions)
        : m_options(options), m_store(store), m_sessions(sessions) {}

    void OnPack(Line& line, const Pack& pack) override;

    uint16_t platformPort = 0;
    bool isOpen = true;

private:
    msg::ErrorID Verify(const msg::VerifyCDKey& request, uint64_t& account);
    uint64_t Register(const msg::VerifyCDKey& request);
    msg::VerifyCDKeyResp Welcome(uint64_t account, const std::string& openId);

    const Options& m_options;
    AccountStore& m_store;
    Sessions& m_sessions;
};

}  // namespace hc::standin
