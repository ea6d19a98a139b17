#include "matchcore/ai/AutoDefenseTakeOver.h"

#include "tests/ai/AITest.h"

namespace hc {
namespace {

constexpr IM::Number UPDATE = IM::Number::Raw(51);  // an update of 50 ms

TEST_F(AITest, AutomaticDefencePausesWhilePersonUsesStick) {
    AutoDefenseTakeOver defending(match);
    defending.Update(UPDATE);
    EXPECT_FALSE(defending.InTakeOver());
    defending.set_Enabled(true);
    EXPECT_TRUE(defending.InTakeOver());

    defending.SetControlled();
    defending.Update(UPDATE);
    EXPECT_FALSE(defending.InTakeOver());
    // The setting for the delay is 1.5 seconds.
    for (int update = 0; update < 30; ++update) defending.Update(UPDATE);
    EXPECT_FALSE(defending.InTakeOver());
    defending.Update(UPDATE);
    EXPECT_TRUE(defending.InTakeOver());

    // When play stops, the automatic defence is inactive, but remains enabled.
    match.m_stateMachine->SetState(MatchStateType::eBegin);
    defending.Update(UPDATE);
    EXPECT_FALSE(defending.InTakeOver());
    EXPECT_TRUE(defending.Enabled());
}

}  // namespace
}  // namespace hc
