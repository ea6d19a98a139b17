/*
 * Checks how a client compares the digests of all players, what it saves when they differ, and how
 * it computes them. The tests hand digests straight to the check of a single Peer, so no turn has
 * to be played.
 */
#include <gtest/gtest.h>

#include "client/session/match/SyncCheck.h"
#include "matchcore/engine/MatchTracer.h"
#include "tests/session/Peer.h"

namespace hc {

namespace {

core::MatchDetailData PvpMatchData(bool trace) {
    MatchSetup setup = OneOnOne();
    setup.trace = trace;
    core::MatchDetailData data = setup.MatchData();
    data.isPvP = 1;
    return data;
}

}  // namespace

TEST(SyncCheck, ReportsDesyncWhenDigestsOfPlayersDiffer) {
    // Zero can stand for "no difference" because no case uses turn 0.
    constexpr uint32_t kNone = 0;
    struct Case {
        const char* what;
        std::vector<msg::BroadcastFrameSync> digests;
        uint32_t outsync;
    };
    // Each digest is a seat, a turn and a value. Two of them conflict only if the turn is the
    // same, the values differ and both seats take part.
    const Case cases[] = {
        {"all agree", {{0, 10, 7}, {1, 10, 7}}, kNone},
        {"one is not in yet", {{0, 10, 7}}, kNone},
        {"they differ", {{0, 10, 7}, {1, 10, 8}}, 10},
        {"on different turns", {{0, 10, 7}, {1, 20, 8}}, kNone},
        {"the first difference counts", {{0, 20, 7}, {1, 20, 8}, {0, 10, 7}, {1, 10, 8}}, 20},
        {"nobody has that seat", {{0, 10, 7}, {5, 10, 8}}, kNone},
        {"there is no such seat", {{0, 10, 7}, {6, 10, 8}, {~0u, 10, 8}}, kNone},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Each case needs a new Peer, since the first difference found is kept.
        Peer peer(PvpMatchData(false), "101");
        SyncCheck& check = *peer.controller.syncCheck();
        for (const msg::BroadcastFrameSync& digest : c.digests) check.HandleFrameSync(digest);
        EXPECT_EQ(check.outsyncFrame().value_or(kNone), c.outsync);
        EXPECT_FALSE(std::filesystem::exists(peer.folder / "MatchTrace")) << "Nobody asked for a trace.";
    }
}

TEST(SyncCheck, AMatchLeavesOneTraceAtMost) {
    Peer peer(PvpMatchData(true), "101");
    SyncCheck& check = *peer.controller.syncCheck();
    check.SaveTraceData();
    EXPECT_TRUE(std::filesystem::exists(peer.folder / "MatchTrace"));
    EXPECT_FALSE(peer.match->tracer->enabled);
    // With the first trace deleted, a second one would show up as a new folder.
    std::filesystem::remove_all(peer.folder / "MatchTrace");
    check.HandleFrameSync({0, 10, 7});
    check.HandleFrameSync({1, 10, 8});
    // The difference is still noticed after the trace was saved; just no further file is written.
    EXPECT_EQ(check.outsyncFrame(), 10u);
    EXPECT_FALSE(std::filesystem::exists(peer.folder / "MatchTrace"));
}

// Other client programs compute these digests, too, so the numbers must not change.
TEST(SyncCheck, DigestsEqualThoseOfOtherClientPrograms) {
    msg::CheckFrame frame{.frameNum = 300, .matchState = 4, .randomState = 12345};
    frame.roleDatas.push_back({.index = 1, .position = msg::SVector3{1, -2, 0.5}, .hori_angle = -1, .state = 3});
    EXPECT_EQ(SyncCheck::GenerateCheckSum(frame), 0x1554);  // the frame is padded to 256 bytes
    for (int i = 0; i < 5; ++i) frame.roleDatas.push_back(frame.roleDatas.front());
    EXPECT_EQ(SyncCheck::GenerateCheckSum(frame), 0x38d7);
}

}  // namespace hc
