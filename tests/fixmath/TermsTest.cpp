// Tests the small helpers in matchcore/terms.
#include <gtest/gtest.h>

#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/MatchUtils.h"
#include "matchcore/terms/PseudoRandom.h"
#include "matchcore/terms/TurnInfo.h"
#include "tests/fixmath/Shorthand.h"

namespace hc {
namespace {

using IM::N;
using IM::Number;

TEST(TurnInput, PacksIntoOneInteger) {
    // The lowest byte is the direction and the next one the command: 0x19 is no direction, and
    // 0x05 is Rebound. Higher bits are ignored, as 0xFFFF0503 shows.
    EXPECT_EQ(TurnInput::Unpack(0x0519), (TurnInput{InputDirection::None, Command::Rebound}));
    EXPECT_EQ(TurnInput::Unpack(0x0519).Pack(), 0x0519u);
    EXPECT_EQ(TurnInput::Unpack(0xFFFF0503), (TurnInput{InputDirection(3), Command::Rebound}));
    // Every machine must read an invalid direction or command as None.
    EXPECT_EQ(TurnInput::Unpack(0x171A), (TurnInput{InputDirection::None, Command::None}));
    EXPECT_EQ(TurnInput::Unpack(0xFFFF), (TurnInput{InputDirection::None, Command::None}));

    // The first value is in the higher byte here.
    EXPECT_EQ(TurnClientState::Unpack(0x0302), (TurnClientState{3, 2}));
    EXPECT_EQ(TurnClientState::Unpack(0x0201).Pack(), 0x0201u);
}

TEST(MatchUtils, SolvesQuadraticEquations) {
    // With a = 0 the equation is linear, and both results hold its one root: 2x - 4 = 0 gives 2
    // twice. Otherwise the smaller root comes first, even if a is negative. Without a solution,
    // both are zero afterwards.
    const struct {
        int a, b, c;
        bool isSolvable;
        int x1, x2;
    } cases[] = {{0, 2, -4, true, 2, 2},
                 {1, 0, 1, false, 0, 0},
                 {1, -3, 2, true, 1, 2},
                 {-1, 3, -2, true, 1, 2},
                 {0, 0, 1, false, 0, 0}};
    for (const auto& c : cases) {
        Number x1, x2;
        EXPECT_EQ(MatchUtils::CalcSolutionQuadraticFunc(x1, x2, N(c.a), N(c.b), N(c.c)), c.isSolvable);
        EXPECT_EQ(x1, N(c.x1));
        EXPECT_EQ(x2, N(c.x2));
    }
}

TEST(MatchUtils, FindsTheSectorOfAValue) {
    const std::vector<Number> bounds = {N(1), N(3), N(5)};
    // A value equal to a bound belongs to the sector below it, so 3 is in sector 1. Above the last
    // bound the result is the number of bounds, which is no valid index into them.
    EXPECT_EQ(MatchUtils::SectorSearchIndex(bounds, N(3)), 1);
    EXPECT_EQ(MatchUtils::SectorSearchIndex(bounds, N(6)), 3);
}

// Records debug messages. It is installed as the match's debugger while it exists.
class MessageKeeper : public Debugger {
public:
    MessageKeeper() { Install(this); }
    // Without this, the installed pointer would outlive the object, and later tests would write to
    // a destroyed panel.
    ~MessageKeeper() override { Install(nullptr); }
    ISteamer& Steamer() override { return m_panel; }
    void Reset() override {}
    void DrawSphere(std::string_view, const IM::Vector3&, int, float) override {}
    void DrawVector(std::string_view, const IM::Vector3&, const IM::Vector3&, int, float) override {}
    const std::string& messages() const { return m_panel.text; }

private:
    struct Panel : ISteamer {
        void AppendMessage(std::string_view message) override { text += message; }
        void SetMessage(std::string_view message) override { text = message; }
        std::string text;
    };
    Panel m_panel;
};

TEST(PseudoRandom, ExpectedSumIgnoresCertainOutcomes) {
    PseudoRandom sums;
    // Outcomes that are certain, and rates below zero, are refused and add nothing to the sum.
    for (Number rate : {Number::zero, Number::one, N(-1)}) EXPECT_FALSE(sums.AdjustRate(rate));
    EXPECT_EQ(sums.expectSum, Number::zero);
    Number rate = Number::half;
    MessageKeeper debugger;
    EXPECT_TRUE(sums.AdjustRate(rate));
    // Switched on only after the first call, so the messages hold the line of the second call
    // alone.
    debugger.EnableDebugMsg = true;
    EXPECT_TRUE(sums.AdjustRate(rate, N(3)));
    EXPECT_EQ(debugger.messages(), "Rate before:0.5");
    // The second argument is a weight, which is one by default: 0.5 + 0.5 * 3 = 2.
    EXPECT_EQ(sums.expectSum, N(2));
    EXPECT_EQ(rate, Number::half);
    sums.SumValue();
    EXPECT_EQ(sums.valueSum, Number::one);
    sums.Clear();
    EXPECT_EQ(sums.expectSum + sums.valueSum, Number::zero);
}

}  // namespace
}  // namespace hc
