// The player's connection is slow, and the servers have much to send or take their time. He must neither be locked out
// nor lose his match.
#include <gtest/gtest.h>

#include "client/common/Texts.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Connection.h"
#include "schema/msg/MatchTurns.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using standin::kPlatformPort;
using standin::kRelayPort;
using std::chrono::milliseconds;

class slowline : public testing::Test {
protected:
    slowline() { LogIn(client); }

    TestServers& servers() { return client.servers(); }
    size_t entries() { return servers().Heard(EnterPlatID).size(); }
    void Narrow(uint16_t port, size_t bytesPerSecond) {
        servers().network().set_quality(port, {.bytesPerSecond = bytesPerSecond});
    }
    // Makes the platform's response to an entry this much longer.
    void SetAccountSize(size_t bytes) {
        servers().Change([bytes](standin::Account& account) {
            account.info.gift_code.emplace().gift_id = {std::string(bytes, 'x')};
        });
    }
    // Makes the platform send a message about the player's friends, which the client ignores.
    void SendNews(size_t bytes) { servers().PushBody(NotifyFriendInfoID, std::string(bytes, 'x')); }
    // Sends news ten times a second. The client must notice all the same that the platform doesn't answer.
    void ExpectReconnectionDespiteNews(size_t bytes, int seconds = 22) {
        for (int i = 0; i < 10 * seconds && !client.IsShown("NetLoading"); ++i) {
            SendNews(bytes);
            client.Run(0.1);
        }
        EXPECT_TRUE(client.IsShown("NetLoading"));
        client.RunUntilGone("NetLoading", 5);
    }

    TestClient client;
};

TEST_F(slowline, LargeAccountArrivesAtFirstLogin) {
    struct Case {
        size_t bytes, bytesPerSecond;
    };
    for (const Case& each : {Case{240'000, 40'000}, Case{64'000, 12'000}, Case{240'000, 12'000}}) {
        SCOPED_TRACE(each.bytes / each.bytesPerSecond);
        Narrow(kPlatformPort, 0);
        SetAccountSize(each.bytes);
        const size_t before = entries();
        client.Quit();
        Narrow(kPlatformPort, each.bytesPerSecond);
        client.Start();
        LogIn(client);
        EXPECT_EQ(entries(), before + 1);
    }
}

// The last case takes longer than the 15 seconds of all attempts.
TEST_F(slowline, LargeAccountArrivesAtFirstReconnection) {
    SetAccountSize(240'000);
    for (const size_t bytesPerSecond : {25'000, 12'000}) {
        SCOPED_TRACE(bytesPerSecond);
        const size_t before = entries();
        Narrow(kPlatformPort, bytesPerSecond);
        servers().network().Cut(kPlatformPort);
        client.RunUntilShown("NetLoading", 1);
        const auto hasEntered = [&] {
            if (!client.IsShown("NetLoading")) return true;
            EXPECT_EQ(client.TextOf("NetLoading").find("(0)"), std::string::npos);
            return false;
        };
        client.RunUntil(hasEntered, 25, "the account");
        EXPECT_EQ(NetworkManager::Current()->line().state(), LineState::connected);
        EXPECT_EQ(entries(), before + 1);
    }
}

// In the hall, the heartbeats come back after the news, and so does the response to a request.
TEST_F(slowline, LongNewsDoesntLookLikeSilence) {
    OpenFromHall(client, "Lottery", "UILottery");
    Narrow(kPlatformPort, 10'000);
    SendNews(200'000);
    client.Run(1);
    client.Tap("Draw1/Go");
    client.RunUntilShown(In("GoodsLotteryPopup"), 22);
    EXPECT_EQ(entries(), 1u);
}

// All later packets look like the body of the packet with the wrong length.
TEST_F(slowline, WrongLengthInHeaderStillEndsInReconnection) {
    bool isSent = false;
    servers().Replace(HeartbeatID, [&](standin::Line& line, const Pack&) {
        line.SendBytes(PackTCP(0, NotifyFriendInfoID, 1u << 30, 0).Assembly());
        isSent = true;
    });
    client.RunUntil([&] { return isSent; }, 5, "a heartbeat");
    ExpectReconnectionDespiteNews(400);
}

TEST_F(slowline, UnansweredHeartbeatsEndInReconnectionAlthoughPeopleChat) {
    servers().Swallow(HeartbeatID, 7);
    ExpectReconnectionDespiteNews(50);
}

// A broken platform might still send what it sends to everybody.
TEST_F(slowline, UnansweredHeartbeatsEndInReconnectionAlthoughMuchDataArrives) {
    servers().Swallow(HeartbeatID, 100);
    ExpectReconnectionDespiteNews(1500, 90);
}

TEST_F(slowline, MatchGoesOnAfterLossOfConnection) {
    servers().options.faults.late[NotifyGameStartID] = milliseconds(300);
    servers().Restart();
    client.Restart();
    LogIn(client);
    UseHeadlessPresenter();
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    const size_t before = entries();
    Narrow(kPlatformPort, 30'000);
    servers().network().Cut(kPlatformPort);
    client.RunUntil([&] { return entries() > before; }, 5, "the entry");
    SendNews(240'000);  // before the match is announced again
    const int32_t turn = match.curTurnID;
    client.RunUntil([&] { return match.curTurnID > turn + 20; }, 12, "the next turns");
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    EXPECT_EQ(entries(), before + 1);
}

// The missed turns take longer than the time-out for the next turn.
TEST_F(slowline, MissedTurnsAreRequestedOnce) {
    servers().options.relaysByDatagrams = false;
    servers().Restart();
    client.Restart();
    LogIn(client);
    UseHeadlessPresenter();
    Narrow(kRelayPort, 5'000);
    servers().meddler = [](standin::Line& line, const Pack& pack) {
        if (pack.MessageID == NextPlayFrameID) line.SendBody(NotifyFriendInfoID, std::string(30'000, 'x'));
        return false;
    };
    const GameMatch& match = AskForRankedMatch(client);
    client.RunUntil([&] { return match.curTurnID > 100; }, 12, "the turns");
    EXPECT_EQ(servers().Heard(NextPlayFrameID).size(), 1u);
}

// The relay sends live turns all the time, but they can't be played before the missing ones.
TEST_F(slowline, LostTurnsAreRequestedAgainWhileLaterOnesArrive) {
    UseHeadlessPresenter();
    standin::Line* relay = nullptr;
    servers().Replace(NextPlayFrameID, [&](standin::Line& line, const Pack&) { relay = &line; });
    const GameMatch& match = AskForRankedMatch(client);
    client.RunUntil([&] { return relay; }, 60, "the request for the first turns");
    msg::FrameInfo later{.frame_num = 1000, .inputs = std::vector<uint32_t>(200)};
    for (int i = 0; i < 60 && match.curTurnID == 0; ++i, ++later.frame_num) {
        relay->Send(PlayFrameID, msg::PlayFrame{.frames = {later}});
        client.Run(0.1);
    }
    EXPECT_GT(match.curTurnID, 0);
}

// After maintenance, for example, when all players come back at once.
TEST_F(slowline, SlowEntryIsAwaitedAtLogin) {
    struct Case {
        const char* timeoutInTable;
        milliseconds delay;
    };
    for (const Case& each :
         {Case{"10", milliseconds(8000)}, Case{"1", milliseconds(4700)}, Case{"", milliseconds(4700)}}) {
        SCOPED_TRACE(each.timeoutInTable);
        servers().options.faults.late[EnterPlatRespID] = each.delay;
        servers().Restart();
        client.Restart();
        client.RunUntilScene("Startup");
        ConfigManager::GetConfig<CommonConfig>()->configs.InsertOrAssign("gConnTimeout", each.timeoutInTable);
        const size_t before = entries();
        LogIn(client);
        EXPECT_EQ(entries(), before + 1);
    }
}

TEST_F(slowline, AbsurdTimeoutInTableDoesntLockPlayerOut) {
    client.Restart();
    client.RunUntilScene("Startup");
    ConfigManager::GetConfig<CommonConfig>()->configs.InsertOrAssign("gConnTimeout", "10000");
    servers().Swallow(EnterPlatID);
    const size_t before = entries();
    client.RunUntil([&] { return entries() > before; }, 10, "the entry");
    client.Run(31);
    client.Tap("Middle/ButtonOK");
    client.RunUntilScene("Hall");
}

// After a restart, the servers no longer know the session.
TEST_F(slowline, GatewayThatRefusesSessionWithoutHangingUpEndsIt) {
    servers().Refuse<msg::GatewayHandshakeResp>(GatewayHandshakeReqID, GatewayHandshakeRespID,
                                                msg::ErrorID::INVALID_SESSION, 100);
    servers().Swallow(EnterPlatID, 100);
    servers().network().Cut(kPlatformPort);
    client.RunUntilShown("PopupMessage", 10);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("OUT_OF_SESSION"));
}

}  // namespace
}  // namespace hc
