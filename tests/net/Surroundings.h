// The rest of the client, as connections see it: an account, two servers, and somebody who opens and closes them.
#pragma once

#include <atomic>

#include "client/common/ClientStatus.h"
#include "client/net/NetworkProfiler.h"

namespace hc {

class Surroundings : public NetworkProfiler::IOwner {
public:
    Surroundings() {
        ClientStatus& status = ClientStatus::Instance();
        status.accountId.set("72623859790382856");  // 0x0102030405060708
        status.platformAccountId.set("player");
        status.platformServerId = 0x11;
        status.gameServerId = 0x22;
        NetworkProfiler::Instance().owner = this;
    }
    ~Surroundings() override { DestroySingletons(); }

    void RequestAccountCheck() override { ++accountChecks; }
    bool CanReconn() const override { return true; }

    std::atomic<int> accountChecks = 0;
};

}  // namespace hc
