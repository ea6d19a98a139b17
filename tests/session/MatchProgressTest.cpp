#include <gtest/gtest.h>

#include "client/session/match/MatchPhase.h"

namespace hc {
namespace {

TEST(MatchProgress, RestartKeepsExtensionOfTimeout) {
    MatchProgress progress;
    progress.set_phase(MatchPhase::preparing);  // its time-out is 15 s
    progress.Postpone(20);
    progress.RestartTimeout(NetworkConnType::ePlatformServer);
    EXPECT_FALSE(progress.AdvanceTimeout(34, false));
    progress.RestartTimeout(NetworkConnType::ePlatformServer);
    EXPECT_FALSE(progress.AdvanceTimeout(14, false));
    progress.RestartTimeout(NetworkConnType::eGameServer);
    EXPECT_TRUE(progress.AdvanceTimeout(1, false));
}

// The platform may send news all the time, also while a match can't be loaded.
TEST(MatchProgress, DataDoesntRestartTimeoutOfLoading) {
    MatchProgress progress;
    progress.set_phase(MatchPhase::loading);  // its time-out is 120 s
    EXPECT_FALSE(progress.AdvanceTimeout(119, false));
    for (const NetworkConnType server : {NetworkConnType::ePlatformServer, NetworkConnType::eGameServer})
        progress.RestartTimeout(server);
    EXPECT_TRUE(progress.AdvanceTimeout(1, false));
}

}  // namespace
}  // namespace hc
