#include <gtest/gtest.h>

#include <chrono>
#include <limits>
#include <thread>

#include "client/net/MsgHandler.h"
#include "client/net/NetworkConn.h"
#include "client/net/NetworkProfiler.h"
#include "schema/msg/Connection.h"
#include "standin/StreamServer.h"
#include "tests/net/FakeHost.h"

namespace hc {
namespace {

using std::chrono::milliseconds;

TEST(CustomPing, AveragesTheLastFiveAnswers) {
    CustomPing ping;
    ping.Refresh(5);  // nobody asked
    EXPECT_EQ(ping.m_avgLatency(), 0);
    for (const int latency : {1500, 30, 0, 0, 0, 41}) {
        ping.BeginSend(10000);
        ping.Refresh(10000 + latency);
        if (latency == 1500) {
            EXPECT_EQ(ping.m_avgLatency(), 999);
        }
    }
    EXPECT_EQ(ping.m_avgLatency(), 36);  // of 30 and 41, rounded up

    ping.BeginSend(20000);
    EXPECT_FALSE(ping.CheckTimeOut(26041, 16));
    EXPECT_TRUE(ping.CheckTimeOut(26042, 16));
    ping.Stop();
    EXPECT_FALSE(ping.CheckTimeOut(90000, 16));
    ping.BeginSend(90000);  // a silence counts from the first heartbeat
    EXPECT_FALSE(ping.CheckTimeOut(106000, 16));
}

class HeartbeatTest : public testing::Test {
protected:
    HeartbeatTest() {
        NetworkProfiler::m_heartInterval = milliseconds(20);
        NetworkProfiler::Destroy();
        NetworkProfiler::Instance().host = &host;
    }
    ~HeartbeatTest() override {
        conn.reset();
        NetworkProfiler::m_heartInterval = milliseconds(3000);
    }

    void Connect(StreamServer& server) {
        conn = std::make_shared<NetworkConn>(host, handler, "Plat", NetworkConnType::ePlatformServer);
        conn->Connect("127.0.0.1", server.port());
        Until([&] { return conn->CanSend(); });
        NetworkProfiler::Instance().Start(conn);
    }
    static bool Until(const std::function<bool()>& condition) {
        for (int i = 0; i < 5000 && !condition(); ++i) std::this_thread::sleep_for(milliseconds(1));
        return condition();
    }

    FakeHost host;
    MsgHandler handler{"test"};
    std::shared_ptr<NetworkConn> conn;
};

TEST_F(HeartbeatTest, AnswersSetTheClockAndSilenceEndsTheConnection) {
    std::atomic<bool> isSilent = false;
    std::atomic<int> heartbeats = 0;
    StreamServer server([&](Server& self, const Pack& pack) {
        heartbeats += pack.MessageID == msg::MsgID::HeartbeatID;
        if (!isSilent) AnswerAsGateway(self, pack);
    });
    Connect(server);
    NetworkProfiler& profiler = NetworkProfiler::Instance();
    profiler.LowerTimeout(NetworkConnType::ePlatformServer, 0.5f);
    profiler.LowerTimeout(NetworkConnType::ePlatformServer, 20);
    profiler.LowerTimeout(NetworkConnType::ePlatformServer, 0);
    EXPECT_EQ(profiler.m_platTimeout(), 0.5f);

    EXPECT_TRUE(Until([&] { return host.accountChecks >= 3; }));
    EXPECT_NEAR(static_cast<double>(host.serverTime), static_cast<double>(std::time(nullptr)), 2);
    EXPECT_GT(profiler.m_platAvgLatency(), 0);
    profiler.Update();
    EXPECT_EQ(conn->networkEventState(), NetworkEvent::none);

    isSilent = true;
    EXPECT_TRUE(Until([&] {
        profiler.Update();
        return conn->networkEventState() == NetworkEvent::disconnected;
    }));
    profiler.Stop(NetworkConnType::ePlatformServer);
    std::this_thread::sleep_for(milliseconds(50));
    const int before = heartbeats;
    std::this_thread::sleep_for(milliseconds(200));
    EXPECT_EQ(heartbeats, before);
}

TEST_F(HeartbeatTest, ALongAbsenceClosesThePlatformUntilThePlayerReturns) {
    NetworkProfiler& profiler = NetworkProfiler::Instance();
    profiler.OnApplicationPause(true);
    host.secondsInBackground = 300;
    profiler.UpdateTime(NetworkConnType::ePlatformServer, {.server_time = 77.9});
    EXPECT_EQ(host.serverTime, 78);
    profiler.Update();
    EXPECT_EQ(host.actions, "");
    host.secondsInBackground = 301;
    profiler.UpdateTime(NetworkConnType::ePlatformServer, {.server_time = 78.9});
    profiler.Update();
    EXPECT_EQ(host.actions, "close ");
    profiler.OnApplicationPause(false);
    profiler.OnApplicationPause(false);
    EXPECT_EQ(host.actions, "close connect ");

    profiler.UpdateTime(NetworkConnType::eGameServer, {.server_time = std::numeric_limits<double>::quiet_NaN()});
    EXPECT_EQ(host.serverTime, 79);
}

}  // namespace
}  // namespace hc
