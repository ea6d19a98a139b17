// The rest of the client, as connections see it: an account, two servers, a clock.
#pragma once

#include <atomic>
#include <string>

#include "client/net/INetworkHost.h"
#include "client/net/NetworkProfiler.h"

namespace hc {

// The constructor hands this object to the NetworkProfiler, and the destructor destroys that
// profiler, so that none is left with a pointer to a dead host.
class FakeHost : public INetworkHost {
public:
    FakeHost() { NetworkProfiler::Instance().host = this; }
    ~FakeHost() override { NetworkProfiler::Destroy(); }

    // All eight bytes differ, so a wrong byte order shows: little-endian, the id is 08 07 06 05 04
    // 03 02 01.
    std::string accountId() const override { return "72623859790382856"; }  // 0x0102030405060708
    std::string platformAccountId() const override { return "player"; }
    uint32_t platformServerId() const override { return 0x11; }
    uint32_t gameServerId() const override { return 0x22; }
    void SetServerTime(int64_t seconds) override { serverTime = seconds; }
    void RequestAccountCheck() override { ++accountChecks; }
    int64_t SecondsInBackground() const override { return secondsInBackground; }
    bool CanReconn() const override { return true; }
    void ClosePlatConn() override { actions += "close "; }
    void ConnectToPS() override { actions += "connect "; }

    std::atomic<int64_t> serverTime = 0;
    std::atomic<int> accountChecks = 0;
    std::atomic<int64_t> secondsInBackground = 0;
    // Keeps the order of the calls: a close followed by a connect gives "close connect ".
    std::string actions;
};

}  // namespace hc
