/*
 * Feeds turns to one client's controller and checks what is played in each frame. Received turns
 * go to the turn manager, which accepts them in sequence; a frame then takes some of them,
 * depending on speed and mode, and the match's turn number shows the result. Most tests run more
 * frames than there are turns, so that everything waiting gets played. Others look at the record
 * of turns, its memory, exceptions, check frames and a reset.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include "base/Errors.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnManager.h"
#include "matchcore/config/CoreConst.h"
#include "tests/base/LogRecorder.h"
#include "tests/session/Peer.h"

namespace hc {

namespace {

using PlayMode = TurnController::PlayMode;

core::MatchDetailData MatchData(bool isPvP = false) {
    core::MatchDetailData data = OneOnOne().MatchData();
    data.isPvP = isPvP ? 1 : 0;
    return data;
}

class TurnPlayback : public testing::Test {};

}  // namespace

// A turn lasts 50 ms. The first one is played in the frame that follows its arrival.
TEST_F(TurnPlayback, SpeedDependsOnNumberOfWaitingTurns) {
    struct Case {
        const char* what;
        uint32_t waiting;
        float frame;  // milliseconds
        float speed;
        int32_t played;
        PlayMode mode = PlayMode::Normal;
        bool forceNormalSpeed = false;
    };
    // The frame's length alone doesn't decide: 400 ms have room for eight turns, but only the one
    // that has arrived is played. Catching up, on the other hand, plays 60 turns in a single frame
    // of 16 ms.
    const Case cases[] = {
        {"up to date", 1, 16, 1, 1},
        {"twenty behind", 21, 16, 2, 2},
        {"frames shorter than turns", 1, 40, 1, 1},
        {"frames longer than turns", 3, 100, 1.3f, 2},
        {"never more than there are", 1, 400, 1.4f, 1},
        {"a replay keeps its pace", 100, 16, 1, 1, PlayMode::Replay},
        {"catching up", 100, 16, 60, 60, PlayMode::FastReplay},
        {"held at the usual speed", 100, 16, 1, 1, PlayMode::FastReplay, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Peer peer(MatchData(), "101");
        peer.Begin({});
        peer.controller.set_playMode(c.mode);
        peer.controller.forceNormalSpeed = c.forceNormalSpeed;
        peer.Receive(1, c.waiting);
        peer.Frame(c.frame);
        EXPECT_FLOAT_EQ(peer.controller.speed(), c.speed);
        EXPECT_EQ(peer.turn(), c.played);
    }
}

TEST_F(TurnPlayback, TurnsOutOfOrderAreDroppedUntilTheMissingOneComes) {
    Peer peer(MatchData(), "101");
    const TurnManager& turns = *peer.controller.turnManager();
    peer.Receive(1, 3);
    peer.Receive(2, 3);  // receives 2 and 3 a second time
    EXPECT_EQ(turns.curServerTurnID(), 4);
    peer.Receive(6, 2);
    EXPECT_EQ(turns.curServerTurnID(), 4);
    // Turns 6 and 7 left a gap after 4, so the last accepted number stayed at 4. Now 5 closes the
    // gap, and 6 and 7 follow it in the same message.
    peer.Receive(5, 3);
    EXPECT_EQ(turns.curServerTurnID(), 7);

    peer.Begin({});
    for (int i = 0; i < 20; ++i) peer.Frame(50);
    EXPECT_EQ(turns.curExecTurnID(), 7);
    EXPECT_EQ(peer.turn(), 7);
}

TEST_F(TurnPlayback, ATurnWhoseNumberIsOutOfRangeIsDropped) {
    Peer peer(MatchData(), "101");
    // The client counts turns in signed 32-bit numbers. The first value is the largest of them,
    // and the other two would turn negative.
    for (const uint32_t number : {0x7FFFFFFFu, 0x80000000u, 0xFFFFFFFFu}) peer.Receive(number);
    EXPECT_FALSE(peer.controller.turnManager()->NextTurn());
    // The dropped numbers must not have moved the count, or turn 1 would now be refused.
    peer.Receive(1);
    EXPECT_EQ(peer.controller.turnManager()->curServerTurnID(), 1);
}

TEST_F(TurnPlayback, ExceptionInTurnDoesntChangePlaybackSpeed) {
    Peer peer(MatchData(), "101");
    peer.Begin({});
    peer.match->RunAfter(IM::Number::zero, [isFirst = true]() mutable {
        // The closure remembers that it has thrown, so it does no harm if it is called again.
        if (std::exchange(isFirst, false)) throw Error("A bad turn.");
    });
    peer.Receive(1, 10);
    int failures = 0;
    for (int i = 0; i < 20; ++i) {
        try {
            peer.Frame(50);
        } catch (const Error&) {
            ++failures;
        }
    }
    EXPECT_EQ(failures, 1);
    // The turn that threw still counts as played, and the other nine follow.
    EXPECT_EQ(peer.turn(), 10);
    peer.Receive(11);
    peer.Frame(16);
    EXPECT_EQ(peer.controller.speed(), 1);
}

TEST_F(TurnPlayback, SinglePlayerMatchRecordsTurnsWithoutSyncCheck) {
    Peer alone(MatchData(), "101");
    Peer versus(MatchData(true), "101");
    int digests = 0;
    for (Peer* peer : {&alone, &versus}) {
        peer->onCheckSum = [&](uint32_t, uint16_t) { ++digests; };
        // Each match lacks one of two conditions for digests: the first has an interval but isn't
        // PvP, the second is PvP but has an interval of zero.
        peer->Begin({.sync_check_interval = peer == &alone ? 1u : 0u});
        peer->Receive(1, 10);
        for (int i = 0; i < 20; ++i) peer->Frame(50);
        EXPECT_EQ(peer->turn(), 10);
    }
    EXPECT_EQ(digests, 0);
    EXPECT_EQ(alone.controller.turns().size(), 10u);
    EXPECT_TRUE(versus.controller.turns().empty());
}

// A player may put his phone down in the middle of a drill. Thousands of turns without input must not fill the memory.
TEST_F(TurnPlayback, HoursWithoutAnInputTakeNoMemory) {
    constexpr uint32_t kTurns = 20'000;
    const auto heap = [] { return mallinfo2().uordblks; };
    Peer peer(MatchData(), "101");
    TurnController& controller = peer.controller;
    const uint32_t pressed = TurnInput{InputDirection::None, Command::Shoot}.Pack();
    peer.Receive(1, 3);
    peer.Receive({.frames = {{.frame_num = 4, .inputs = {pressed, pressed}}}});
    // Measured after some turns and one input, so that memory taken once at the start doesn't
    // count.
    const size_t before = heap();
    for (uint32_t turn = 5; turn <= kTurns; ++turn) {
        peer.Receive(turn);
        // Takes the turn off the queue. Otherwise the waiting turns would fill the memory, and the
        // test would measure them instead of the record.
        controller.turnManager()->NextTurn();  // as if it were played
    }
    // 100,000 bytes for 19,996 turns are about five bytes a turn, too little to store each one
    // with its inputs.
    EXPECT_LT(heap(), before + 100'000);

    const std::vector<msg::FrameInfo> turns = controller.turns();
    ASSERT_EQ(turns.size(), kTurns);
    for (uint32_t i = 0; i < kTurns; ++i) {
        ASSERT_EQ(turns[i].frame_num, i + 1);
        // The record still has to return every turn. Only the one at index 3, turn 4, has an
        // input.
        ASSERT_EQ(turns[i].inputs.front() == pressed, i == 3) << i;
    }
}

TEST_F(TurnPlayback, TheServerMayAskForWholeCheckFrames) {
    Peer peer(MatchData(true), "101");
    peer.Begin({.enable_sync_check = 1});
    peer.Receive(1, 3);
    for (int i = 0; i < 5; ++i) peer.Frame(50);
    EXPECT_EQ(peer.checkFrames, (std::vector<uint32_t>{1, 2, 3}));
    const msg::CheckFrame* frame = peer.controller.syncCheck()->GetTurnCheckData(2);
    ASSERT_TRUE(frame);
    EXPECT_EQ(frame->roleDatas.size(), 2u);
    // Turn 4 was never played, so there is no frame for it and the pointer is null.
    EXPECT_FALSE(peer.controller.syncCheck()->GetTurnCheckData(4));
}

// A replay empties the record. So until the record is loaded again, the next replay has no turns.
TEST_F(TurnPlayback, TheEndOfARecordIsLoggedUnlessTheMatchIsOver) {
    using Texts = std::vector<std::string>;
    const Texts warning = {"warning: The record ends here. If the match goes on, it now stands still."};
    Peer peer(MatchData(), "101");
    const auto play = [&](PlayMode mode, uint32_t turns, bool isOver) {
        // A new match starts again at turn 0, so the calls don't depend on each other.
        peer.CreateMatch(MatchData());
        peer.controller.set_playMode(mode);
        if (turns > 0) peer.Receive(1, turns);
        peer.Begin({});
        if (isOver) peer.match->GameOver();
        LogRecorder log;
        // 40 frames of 50 ms are twice the time that 20 turns take, so the match stands still for
        // many frames. The warning is expected once all the same.
        for (int frame = 0; frame < 40; ++frame) peer.Frame(50);
        EXPECT_EQ(peer.turn(), static_cast<int32_t>(turns));
        Texts warnings = log.Take();
        std::erase_if(warnings, [](const std::string& line) { return !line.starts_with("warning"); });
        return warnings;
    };
    for (const uint32_t turns : {0, 10, 20}) {
        EXPECT_EQ(play(PlayMode::Replay, turns, false), warning) << turns;
        EXPECT_EQ(play(PlayMode::Replay, turns, true), Texts{}) << turns;
        EXPECT_EQ(play(PlayMode::Normal, turns, false), Texts{}) << turns;
    }
}

TEST_F(TurnPlayback, AResetForgetsTheMatch) {
    Peer peer(MatchData(), "101");
    peer.Begin({});
    peer.controller.set_playMode(PlayMode::FastReplay);
    peer.Receive(1, 100);
    peer.Frame(50);
    peer.controller.Reset();
    // 40 of the 100 turns were still waiting at the reset. This frame must not play them, so the
    // match, which the peer still owns, stays at turn 60.
    peer.Frame(50);
    EXPECT_EQ(peer.turn(), 60);
    EXPECT_EQ(peer.controller.speed(), 1);
    EXPECT_EQ(peer.controller.playMode(), PlayMode::Normal);
    EXPECT_FALSE(peer.controller.turnManager());
}

}  // namespace hc
