// Replaces the rest of the client, as far as connections need it: the account, the ids of two servers, and the owner of
// the NetworkProfiler.
#pragma once

#include <atomic>

#include "client/common/ClientStatus.h"
#include "client/net/NetworkProfiler.h"

namespace hc {

class FakeClient : public NetworkProfiler::IOwner {
public:
    FakeClient() {
        ClientStatus& status = ClientStatus::Instance();
        status.accountId.set("72623859790382856");  // 0x0102030405060708
        status.platformAccountId.set("player");
        status.platformServerId = 0x11;
        status.gameServerId = 0x22;
        NetworkProfiler::Instance().owner = this;
    }
    ~FakeClient() override { DestroySingletons(); }

    void RequestAccountCheck() override { ++accountChecks; }
    bool CanReconn() const override { return true; }

    std::atomic<int> accountChecks = 0;
};

}  // namespace hc
