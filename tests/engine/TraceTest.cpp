#include <gtest/gtest.h>

#include "headless/TraceDifference.h"
#include "matchcore/engine/MatchTracer.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

core::MatchTraceData Play(std::vector<Step> steps) {
    MatchSetup setup = OneOnOne();
    setup.trace = true;
    ScriptedMatch game(setup);
    game.StartPlaying();
    game.Place(game.player(0), 0, 3);
    game.persons = {Script(std::move(steps))};
    game.Play(60);
    game.match.tracer->Assemble();
    return game.match.tracer->traceData();
}

}  // namespace

TEST(Trace, FindsFirstDifferenceBetweenTwoTraces) {
    const core::MatchTraceData trace = Play({{60, Stick(3)}});
    EXPECT_EQ(TraceDifference::Find(trace, Play({{60, Stick(3)}})), std::nullopt);

    // In the second match, the stick is held one direction further for one turn.
    const auto parted = TraceDifference::Find(trace, Play({{40, Stick(3)}, {1, Stick(4)}, {19, Stick(3)}}));
    ASSERT_TRUE(parted);
    EXPECT_EQ(parted->turn, 41);
    EXPECT_EQ(parted->entry, 0u);
    EXPECT_EQ(parted->left, "TurnInput 0 4 24");
    EXPECT_EQ(parted->right, "TurnInput 0 5 24");

    // The traces differ by one value in the middle of a turn, then by an entry at the end that one of them lacks.
    core::MatchTraceData other = trace;
    size_t first = 0;
    while (other.trace_data[first].frame_and_type >> 16 != 30) ++first;
    ++other.trace_data[first + 1].values.back();
    const auto changed = TraceDifference::Find(trace, other);
    ASSERT_TRUE(changed);
    EXPECT_EQ(changed->turn, 30);
    EXPECT_EQ(changed->entry, 1u);
    other = trace;
    other.trace_data.pop_back();
    const auto shorter = TraceDifference::Find(trace, other);
    ASSERT_TRUE(shorter);
    EXPECT_EQ(shorter->turn, 60);
    EXPECT_NE(shorter->left, "");
    EXPECT_EQ(shorter->right, "");
}

// With --developer, the errors that a player's game logs are also in his trace.
TEST(Trace, ErrorsFromTheLogAreNoDifference) {
    const core::MatchTraceData trace = Play({{60, Stick(3)}});
    core::MatchTraceData other = trace;
    const auto at = [&](int32_t turn) {
        return std::ranges::find(other.trace_data, turn,
                                 [](const core::MatchTraceEntry& entry) { return entry.frame_and_type >> 16; });
    };
    const auto insertError = [&](int32_t turn, TraceType type) {
        other.trace_data.insert(at(turn),
                                {.frame_and_type = turn << 16 | static_cast<int32_t>(type), .values = {1, 2}});
    };
    insertError(20, TraceType::LogError);
    insertError(30, TraceType::LogException);
    EXPECT_EQ(TraceDifference::Find(trace, other), std::nullopt);
    EXPECT_EQ(TraceDifference::Find(other, trace), std::nullopt);

    at(30)[2].values.back() += 1;
    const auto difference = TraceDifference::Find(trace, other);
    ASSERT_TRUE(difference);
    EXPECT_EQ(difference->turn, 30);
    EXPECT_EQ(difference->entry, 1u);
}

// The low half of `frame_and_type` is the entry's type (37: input). The high half is the number of the match's update,
// or -1 before the match.
TEST(Trace, AnEntryCarriesItsTurnAndType) {
    const core::MatchTraceData trace = Play({{60, Stick(3)}});
    EXPECT_EQ(trace.trace_data[0].frame_and_type, -65536);
    EXPECT_EQ(trace.trace_data[0].values, std::vector<int32_t>{1});
    const auto isInput = [](const core::MatchTraceEntry& entry) { return entry.frame_and_type == 327717; };
    EXPECT_EQ(std::count_if(trace.trace_data.begin(), trace.trace_data.end(), isInput), 1);
}

}  // namespace hc
