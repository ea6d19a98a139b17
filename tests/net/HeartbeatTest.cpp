/*
 * Checks how heartbeats measure latency, set the server's time and detect a dead connection. The
 * CustomPing tests pass in times in milliseconds by hand. The others connect a NetworkConn to a
 * StreamServer over a MemoryNetwork, give it to the NetworkProfiler, and move a ManualClock
 * forward to make heartbeats due.
 */
#include <gtest/gtest.h>

#include <limits>

#include "client/common/ServerTime.h"
#include "client/net/MsgHandler.h"
#include "client/net/NetworkConn.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "schema/msg/Connection.h"
#include "tests/net/FakeClient.h"
#include "tests/net/ToyServer.h"

namespace hc {
namespace {

TEST(CustomPing, AveragesTheLastFiveAnswers) {
    CustomPing ping;
    ping.Refresh(5);  // no heartbeat was sent
    EXPECT_EQ(ping.m_avgLatency(), 0);
    // The sixth answer pushes out the first, which was capped at 999. The zeros take up places
    // among the five but don't count in the average: (30 + 41) / 2 = 35.5.
    for (const int latency : {1500, 30, 0, 0, 0, 41}) {
        ping.BeginSend(10000);
        ping.Refresh(10000 + latency);
        if (latency == 1500) {
            EXPECT_EQ(ping.m_avgLatency(), 999);
        }
    }
    EXPECT_EQ(ping.m_avgLatency(), 36);  // of 30 and 41, rounded up

    ping.BeginSend(20000);
    // The limit is in seconds and runs from the last answer at 10041, not from the heartbeat at
    // 20000. 26041 is exactly 16000 ms later, which is still allowed.
    EXPECT_FALSE(ping.CheckTimeOut(26041, 16));
    EXPECT_TRUE(ping.CheckTimeOut(26042, 16));
    ping.Stop();
    EXPECT_FALSE(ping.CheckTimeOut(90000, 16));
    ping.BeginSend(90000);  // the time-out begins with the first heartbeat
    EXPECT_FALSE(ping.CheckTimeOut(106000, 16));
}

TEST(CustomPing, SingleSlowResponseDoesntDistortMedianLatency) {
    CustomPing ping;
    EXPECT_EQ(ping.medianLatency(), 0);
    std::string usual;
    // The median is of the last five answers, and of an even number it takes the lower middle one:
    // 40 and 900 give 40. The sixth answer pushes out 40, so 45 50 55 60 900 give 55.
    for (const int latency : {40, 900, 50, 45, 60, 55, 48}) {
        ping.BeginSend(10000);
        ping.Refresh(10000 + latency);
        usual += Format("{0} ", ping.medianLatency());
    }
    EXPECT_EQ(usual, "40 40 50 45 50 55 50 ");
}

class HeartbeatTest : public testing::Test {
protected:
    void Connect(NetworkConnType type) {
        conn = std::make_shared<NetworkConn>(handler, "Test", type);
        conn->cipher.setSecretKey(StreamServer::kKey);
        conn->Connect("127.0.0.1", server.port);
        clock.Advance(0.1);
        profiler.Start(conn);
    }
    static int64_t serverTime() { return ServerTime::Instance().mTime(); }

    // The order matters, because members are destroyed in reverse: the connection goes before its
    // handler, then the client destroys the singletons, and the server, network and clock outlast
    // them all.
    ManualClock clock;
    MemoryNetwork network;
    int heartbeats = 0;
    StreamServer server{[this](standin::Line&, const Pack&) { ++heartbeats; }};
    FakeClient client;
    NetworkProfiler& profiler = NetworkProfiler::Instance();
    MsgHandler handler{"test"};
    std::shared_ptr<NetworkConn> conn;
};

TEST_F(HeartbeatTest, ResponsesSetServerTimeAndMissingOnesDisconnect) {
    Connect(NetworkConnType::ePlatformServer);
    profiler.LowerTimeout(NetworkConnType::ePlatformServer, 10);
    profiler.LowerTimeout(NetworkConnType::ePlatformServer, 20);
    // Neither a longer time-out nor 0 replaces the 10 seconds.
    profiler.LowerTimeout(NetworkConnType::ePlatformServer, 0);
    EXPECT_EQ(profiler.m_platTimeout(), 10);
    // One second would be shorter than the interval between heartbeats, so the game server's
    // time-out stays above 6.2 seconds.
    profiler.LowerTimeout(NetworkConnType::eGameServer, 1);
    EXPECT_GT(profiler.m_gameTimeout(), 2 * 3.1f) << "Two heartbeats.";

    clock.Advance(9.5);
    EXPECT_EQ(client.accountChecks, 3);
    EXPECT_EQ(serverTime(), Clock::UnixSeconds() + 1);
    EXPECT_GT(profiler.m_platAvgLatency(), 0);

    network.set_reach(server.port, MemoryNetwork::Reach::silent);
    // Together with the time since the last answer, this is still less than the 10 seconds
    // allowed. One more second exceeds them.
    clock.Advance(9.0);
    profiler.Update();
    EXPECT_EQ(conn->networkEventState(), NetworkEvent::none);
    clock.Advance(1.0);
    profiler.Update();
    EXPECT_EQ(conn->networkEventState(), NetworkEvent::disconnected);

    profiler.Stop(NetworkConnType::ePlatformServer);
    network.set_reach(server.port, MemoryNetwork::Reach::open);
    clock.Advance(0.1);
    const int before = heartbeats;
    clock.Advance(10.0);
    EXPECT_EQ(heartbeats, before);
}

TEST_F(HeartbeatTest, GameServerGetsHeartbeatAboutEveryThreeSeconds) {
    Connect(NetworkConnType::eGameServer);
    std::string beats;
    // Counted from Start(), the checks are at 2.95, 3.05, 6.05 and 6.15 seconds. The digits are
    // running totals.
    for (const double seconds : {2.95, 0.1, 3.0, 0.1}) {
        clock.Advance(seconds);
        beats += std::to_string(heartbeats);
    }
    EXPECT_EQ(beats, "0112");
    EXPECT_EQ(client.accountChecks, 0);
}

// When the program quits, NetworkProfiler::Destroy() is called before the connections are closed. So a heartbeat may
// still be answered after this call.
TEST_F(HeartbeatTest, HandlesResponseAfterProfilerWasDestroyed) {
    Connect(NetworkConnType::ePlatformServer);
    profiler.Destroy();
    conn->SendHeartbeat();
    clock.Advance(10.0);
    // A running profiler would have sent about three heartbeats by now. The only one is that sent
    // by hand, and its answer still requests an account check.
    EXPECT_EQ(heartbeats, 1);
    EXPECT_EQ(client.accountChecks, 1);
}

TEST_F(HeartbeatTest, DisconnectsAfterFiveMinutesInBackground) {
    Connect(NetworkConnType::ePlatformServer);
    clock.Advance(10.0);
    ClientStatus::Instance().appPaused = true;
    // The pause is noted in server time, so the heartbeats before it must have been answered. The
    // checks at 295 and 310 seconds enclose the limit of 300.
    ClientStatus::Instance().AppPauseTime = serverTime();
    clock.Advance(295.0);
    EXPECT_TRUE(conn->CanSend());
    clock.Advance(15.0);
    EXPECT_FALSE(conn->CanSend());
    const int before = heartbeats;
    clock.Advance(3600.0);
    EXPECT_EQ(heartbeats, before);
    EXPECT_EQ(conn->networkEventState(), NetworkEvent::disconnected);  // reported when the player returns

    // The profiler has also called HangUp() for the game server, to which there was no connection. This call mustn't
    // close a later connection.
    ClientStatus::Instance().appPaused = false;
    Connect(NetworkConnType::eGameServer);
    clock.Advance(1.0);
    EXPECT_TRUE(conn->CanSend());
}

TEST_F(HeartbeatTest, AStrangeTimeOfTheServerIsIgnored) {
    profiler.UpdateTime(NetworkConnType::eGameServer, {.server_time = 1300.9});
    // NaN must be caught before it is converted, as converting it to an integer is undefined
    // behavior. The time from the call before stays.
    profiler.UpdateTime(NetworkConnType::eGameServer, {.server_time = std::numeric_limits<double>::quiet_NaN()});
    EXPECT_EQ(serverTime(), 1301);
}

}  // namespace
}  // namespace hc
