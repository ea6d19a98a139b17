/*
 * Checks that a match can be played again from a record or from turns that the server sends once
 * more, and that the player sees it only when it has caught up. Client joins a Peer, which plays
 * turns, with a replayer, which calls back into Client to create, hide and show the match. The
 * comparisons rest on one function that makes the same turns for every client, so equal digests
 * mean equal matches. Routines started by the replayer advance only in Client::Frame().
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Files.h"
#include "client/session/IReplayHost.h"
#include "client/session/MatchReplayer.h"
#include "headless/Stick.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "schema/Converter.h"
#include "tests/session/Peer.h"

namespace hc {

namespace {

constexpr int kTurns = 900;

// A client with one match, and a replayer for it.
class Client : public IReplayHost {
public:
    explicit Client(const core::MatchDetailData& data) : peer(data, "101") { replayer.set_host(peer, *this); }

    // The peer owns a match from its construction on. A test that clears `hasMatch` hides it from
    // the replayer, and CreateMatch() then builds a new one in its place.
    GameMatch* currentMatch() const override { return hasMatch ? peer.match.get() : nullptr; }
    void CreateMatch(const msg::MatchDetailData& data) override {
        if (!hasMatch) peer.CreateMatch(core::conv::Converter::ToCore(data));
        hasMatch = true;
    }
    bool isLoadingMatch() const override { return true; }
    bool hasExitAnswer() const override { return false; }
    void HideMatch() override { isVisible = false; }
    void ShowMatch() override { isVisible = true; }
    void EndRejoin() override { isRejoining = false; }
    void StartRoutine(Routine routine) override { routines.Start(std::move(routine)); }

    void Frame(float milliseconds = 50) {
        // The turns are played first, so a routine that waits for the match sees the state after
        // this frame.
        peer.Frame(milliseconds);
        routines.Step(FrameMoment::Update, {});
    }

    Peer peer;
    MatchReplayer replayer{peer.controller};
    RoutineRunner routines;
    bool hasMatch = true;
    bool isVisible = true;
    bool isRejoining = true;
};

core::MatchDetailData MatchData() {
    core::MatchDetailData data = OneOnOne().MatchData();
    // As part of a path, this id would lead out of the folder. A test below looks at the file name
    // that is made from it.
    data.room_id = "../7";
    return data;
}

// Two persons who run about.
msg::PlayFrame Turns(uint32_t first, uint32_t last) {
    msg::PlayFrame turns;
    for (uint32_t id = first; id <= last; ++id) {
        // The direction changes every 30 turns and stays within 0 to 22. In turn 60 the first
        // person gets 60 / 30 = 2 and the second 22 - 2 = 20.
        const int direction = static_cast<int>(id / 30 % 23);
        turns.frames.push_back({.frame_num = id,
                                .inputs = {TurnInput{Stick(direction), Command::Rush}.Pack(),
                                           TurnInput{Stick(22 - direction), Command::None}.Pack()}});
    }
    return turns;
}

// A client that was there all the time.
void PlayLive(Client& client) {
    client.peer.Begin({});
    for (uint32_t id = 1; id <= kTurns; ++id) {
        client.peer.Receive(Turns(id, id));
        client.Frame();
    }
    ASSERT_EQ(client.peer.turn(), kTurns);
}

}  // namespace

TEST(MatchReplayer, ARecordPlaysTheSameMatchAgain) {
    Client live(MatchData());
    live.replayer.Initialize(*live.currentMatch(), true);
    PlayLive(live);
    live.replayer.Save();

    Client other(MatchData());
    other.hasMatch = false;
    other.replayer.LoadReplayData(live.peer.folder / "ReplayData.bytes");
    other.replayer.Replay();
    other.peer.Begin({});
    for (int i = 0; i < kTurns; ++i) other.Frame();
    EXPECT_EQ(other.peer.turn(), kTurns);
    EXPECT_EQ(other.peer.digest(), live.peer.digest());
    EXPECT_EQ(other.replayer.replayData.frames.size(), static_cast<size_t>(kTurns));

    EXPECT_THROW(other.replayer.Load(), MissingError);
}

TEST(MatchReplayer, ARoomsIdLeadsToNoOtherFolder) {
    Client client(MatchData());
    client.replayer.Initialize(*client.currentMatch(), false);
    client.replayer.SaveMatchReplayData(client.replayer.replayData);
    const auto file = std::filesystem::directory_iterator(client.peer.folder / "ReplayData");
    // The slash became an underscore, so the id can't name another folder. Only the first 16
    // characters are compared, which end with the closing bracket.
    EXPECT_EQ(file->path().filename().string().substr(0, 16), "ReplayData(.._7)");
}

// The match was lost when its connection broke. All of it is played again, a hundred turns to an answer.
TEST(MatchReplayer, AClientThatComesBackCatchesUpUnseen) {
    Client live(MatchData());
    PlayLive(live);

    Client back(MatchData());
    back.peer.Begin({});
    back.replayer.Initialize(*back.currentMatch(), false);
    back.replayer.OnReplayBegin();
    EXPECT_FALSE(back.isVisible);
    back.peer.request = 1;
    int frames = 0;
    // The limit on frames ends the loop if the client stops asking for turns.
    for (; back.peer.turn() < kTurns && frames < kTurns; ++frames) {
        // The exchange clears the request, so it is answered once. Only the first request is set
        // by the test. With 100 turns to an answer, the ninth covers 801 to 900, and the end of
        // the replay is announced right after it.
        if (const auto first = std::exchange(back.peer.request, std::nullopt)) {
            back.peer.Receive(Turns(*first, *first + 99));
            if (*first + 99 == kTurns) back.replayer.OnReplayEnd();
        }
        back.Frame();
    }
    // 900 turns in fewer than 90 frames are more than ten turns a frame, while a live client plays
    // one.
    EXPECT_LT(frames, kTurns / 10);
    EXPECT_EQ(back.peer.digest(), live.peer.digest());
    EXPECT_TRUE(back.isVisible);
    EXPECT_FALSE(back.isRejoining);
    EXPECT_EQ(back.peer.controller.playMode(), TurnPlayMode::Normal);
}

TEST(MatchReplayer, TheViewWaitsForTheEndOfAShow) {
    Client client(MatchData());
    client.peer.Begin({});
    client.replayer.OnReplayBegin();
    client.currentMatch()->m_stateMachine->SetState(MatchStateType::eOpening, true);
    // The replay has ended, but the match is still in its opening, so the client must stay hidden
    // in the next frame.
    client.replayer.OnReplayEnd();
    client.Frame();
    EXPECT_FALSE(client.isVisible);
    client.currentMatch()->m_stateMachine->SetState(MatchStateType::ePlaying, true);
    // The routines need another frame to notice the new state.
    client.Frame();
    EXPECT_TRUE(client.isVisible);

    // The game is over: nothing comes back.
    client.replayer.OnReplayBegin();
    client.replayer.OnReplayOver();
    client.Frame();
    EXPECT_FALSE(client.isVisible);
    EXPECT_FALSE(client.replayer.Replaying());
}

}  // namespace hc
