/*
 * Checks when FramePace says the next frame is due, with times picked by hand and a frame length
 * of 30.
 */
#include "stage/render/FramePace.h"

#include <gtest/gtest.h>

namespace hc {
namespace {

TEST(FramePace, InputCausesExtraFrameAndLateFrameIsntCaughtUp) {
    constexpr uint64_t kLength = 30;
    FramePace pace;
    EXPECT_EQ(pace.NextFrame(5, kLength), 30u);
    pace.BeginEarly();
    EXPECT_EQ(pace.NextFrame(15, kLength), 30u);
    EXPECT_EQ(pace.NextFrame(35, kLength), 60u);
    pace.BeginEarly();
    EXPECT_EQ(pace.NextFrame(65, kLength), 60u) << "It is due.";
    // The frame due at 90 is late, so it is due at once, and the next follows at 130 + 30 = 160,
    // not at 150.
    EXPECT_EQ(pace.NextFrame(130, kLength), 130u);
    EXPECT_EQ(pace.NextFrame(135, kLength), 160u);
}

}  // namespace
}  // namespace hc
