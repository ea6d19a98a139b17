#include <gtest/gtest.h>

#include <mutex>
#include <thread>

#include "base/Format.h"
#include "client/common/ClientStatus.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchTurns.h"
#include "tests/session/LocalServer.h"

namespace hc {

namespace {

constexpr auto kNoStick = InputDirection::None;
constexpr auto kNoButton = Command::None;

// Milliseconds between two updates of the server. A turn is due every 50 ms, and in these short tests never exactly at
// an update. So rounding can't change in which update a turn is sent.
constexpr int kPass = 11;

// Returns the first person's input in each turn among the packets: "7:Right,Shoot " is turn 7.
std::string TurnTexts(const std::vector<LocalServer::Packet>& packets) {
    std::string text;
    for (const auto& [id, body] : packets) {
        if (id != msg::MsgID::PlayFrameID) continue;
        for (const msg::FrameInfo& frame : Decode<msg::PlayFrame>(body).frames) {
            const TurnInput input = TurnInput::Unpack(frame.inputs.at(0));
            text += Format("{0}:{1},{2} ", frame.frame_num, input.dir, input.cmd);
        }
    }
    return text;
}

class InProcessServer : public testing::Test {
protected:
    // Begins the match. The first turn is due 50 ms later.
    void Begin() {
        local.Send(msg::MsgID::GameBeginReqID, msg::GameBeginReq{});
        local.Step(0);
    }
    std::string Play(int passes) {
        std::string text;
        for (; passes > 0; --passes) text += TurnTexts(local.Step(kPass));
        return text;
    }

    LocalServer local;
};

// A client that begins a match immediately, and records the numbers of its turns.
struct TurnLog : ILoopbackLink {
    std::vector<Message> ServerReceive() override { return {{msg::MsgID::GameBeginReqID, ""}}; }
    void ServerSendPack(Message message) override {
        if (message.id != msg::MsgID::PlayFrameID) return;
        const std::lock_guard guard(lock);
        turns.push_back(Decode<msg::PlayFrame>(message.body).frames.at(0).frame_num);
    }
    size_t CountWaiting() override { return 0; }
    size_t Count() {
        const std::lock_guard guard(lock);
        return turns.size();
    }

    std::mutex lock;
    std::vector<uint32_t> turns;
};

}  // namespace

TEST_F(InProcessServer, AnswersEntryAndSendsTurnsOnlyAfterMatchBegins) {
    local.Send(msg::MsgID::EnterGameSrvID, msg::EnterGameSrv{});
    local.Press(InputDirection::Left, Command::Shoot);  // too early
    const auto entry = local.Step(100);
    ASSERT_EQ(entry.size(), 1u);
    EXPECT_EQ(entry[0].id, msg::MsgID::EnterGameSrvRespID);
    EXPECT_EQ(Decode<msg::EnterGameSrvResp>(entry[0].body).result, 0u);

    for (int i = 0; i < 2; ++i) local.Send(msg::MsgID::GameBeginReqID, msg::GameBeginReq{});
    local.Send(msg::MsgID::InstructionReqID, msg::InstructionReq{.id = 7, .obj = 1, .char_id = 3});
    const auto begin = local.Step(10);
    ASSERT_EQ(begin.size(), 2u);
    EXPECT_EQ(begin[0].id, msg::MsgID::GameBeginRespID);
    EXPECT_EQ(Decode<msg::GameBeginResp>(begin[0].body).enable_sync_check, 1u);
    EXPECT_EQ(begin[1].id, msg::MsgID::InstructionBroadcastID);
    EXPECT_EQ(Decode<msg::InstructionBroadcast>(begin[1].body).char_id, 3u);

    EXPECT_EQ(Play(5), "1:Forward,Null ");
}

TEST_F(InProcessServer, TurnsFollowTimeScaleAndPause) {
    Begin();
    EXPECT_EQ(Play(10), "1:Forward,Null 2:Forward,Null ");
    local.server.set_timeScale(0.5f);
    EXPECT_EQ(Play(10), "3:Forward,Null ");
    local.server.set_timeScale(0);
    EXPECT_EQ(Play(20), "");
    local.server.set_timeScale(1);
    // After the program has stood still for a second, one turn is sent, not twenty.
    EXPECT_EQ(TurnTexts(local.Step(1000)), "4:Forward,Null ");

    local.server.Pause();
    EXPECT_EQ(Play(20), "");
    // The game goes to the background and comes back. The match must stay paused, because the player has paused it.
    for (const bool isInBackground : {true, false}) {
        ClientStatus::Instance().appPaused = isInBackground;
        EXPECT_EQ(Play(20), "");
    }
    local.server.Resume();
    EXPECT_EQ(Play(1), "5:Forward,Null ");

    ClientStatus::Instance().isMinimised = true;
    EXPECT_EQ(Play(20), "");
    ClientStatus::Instance().isMinimised = false;
    EXPECT_EQ(Play(5), "6:Forward,Null ");
}

// Each input arrives in an update of its own, and about every fifth update makes a turn.
TEST(InProcessInput, InputsBetweenTwoTurnsAreCombinedInNextTurn) {
    struct Case {
        const char* what;
        std::vector<TurnInput> inputs;
        const char* turns;
    };
    const Case cases[] = {
        {"held", {{InputDirection::Right, Command::Shoot}}, "1:Right,Shoot 2:Right,Shoot 3:Right,Shoot "},
        {"let go at once",
         {{InputDirection::Right, Command::Shoot}, {kNoStick, kNoButton}},
         "1:Right,Shoot 2:None,None 3:None,None "},
        {"one changes, the other stays",
         {{InputDirection::Right, Command::Shoot}, {InputDirection::Left, Command::Null}},
         "1:Left,Shoot 2:Left,Shoot 3:Left,Shoot "},
        {"let go after a turn",
         {{InputDirection::Right, Command::Shoot}, {}, {}, {}, {}, {kNoStick, kNoButton}},
         "1:Right,Shoot 2:None,None 3:None,None "},
        // A stick that moves from right to left passes through the middle.
        {"through the middle",
         {{InputDirection::Right, kNoButton}, {kNoStick, kNoButton}, {InputDirection::Left, kNoButton}},
         "1:Left,None 2:Left,None 3:Left,None "},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        LocalServer fresh;
        fresh.Send(msg::MsgID::GameBeginReqID, msg::GameBeginReq{});
        fresh.Step(0);
        std::string text;
        for (size_t pass = 0; pass < 15; ++pass) {
            if (pass < c.inputs.size() && c.inputs[pass] != TurnInput{}) {
                fresh.Press(c.inputs[pass].dir, c.inputs[pass].cmd);
            }
            text += TurnTexts(fresh.Step(kPass));
        }
        EXPECT_EQ(text, c.turns);
    }
}

TEST_F(InProcessServer, AForcedCommandTakesThePlaceOfTheNextTurn) {
    Begin();
    EXPECT_EQ(Play(9), "1:Forward,Null ");
    local.server.ForceExecCmd(Command::Pass);
    EXPECT_EQ(Play(4), "2:Forward,Pass ");
    EXPECT_EQ(Play(1), "3:Forward,Pass ");
}

// A drill can force a command: its thread then sends a turn immediately, while the server's own thread also sends
// turns. These turns must arrive in order. Otherwise the client would drop one, and wait for it for ever.
TEST(InProcessThread, TurnsOfBothThreadsLeaveInOrder) {
    TurnLog link;
    {
        VirtualGameServer server(link, 1e-9f);
        while (link.Count() == 0) std::this_thread::yield();
        // Each update on the server's own thread adds a turn to those that were forced.
        for (size_t forced = 0; link.Count() < forced + 10; ++forced) {
            server.ForceExecCmd(Command::Pass);
            std::this_thread::yield();
        }
    }
    for (size_t i = 0; i < link.turns.size(); ++i) ASSERT_EQ(link.turns[i], i + 1);
    EXPECT_EQ(VirtualGameServer::Instance(), nullptr);
}

}  // namespace hc
