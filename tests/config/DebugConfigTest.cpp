/*
 * Parses Debug files and checks which settings arrive in the installed debugger. DebugConfig hands
 * its values to that debugger instead of keeping them for the test to read, so a NotingDebugger
 * must exist before the table is read.
 */
#include "matchcore/config/DebugConfig.h"

#include <gtest/gtest.h>

#include "matchcore/terms/Debugger.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// A debugger that shows nothing, but records whether defenders may act.
class NotingDebugger : public Debugger {
public:
    // Installs itself for its own lifetime, so a test needs no more than a local variable, and no
    // pointer to it is left installed afterwards.
    NotingDebugger() { Install(this); }
    ~NotingDebugger() override { Install(nullptr); }
    ISteamer& Steamer() override { throw std::logic_error("no message is expected"); }
    void Reset() override {}
    void DrawSphere(std::string_view, const IM::Vector3&, int, float) override {}
    void DrawVector(std::string_view, const IM::Vector3&, const IM::Vector3&, int, float) override {}
    void SetEnableDefenderAction(bool enable) override { defenders = enable; }

    // Starts as true, so that a False from the file can be noticed.
    bool defenders = true;
};

TEST(DebugConfig, SetsOnlyWhatTheFileNames) {
    NotingDebugger debugger;
    FakeLoader files = {
        {"Debug", R"(<Debug><EnableAI>FALSE</EnableAI><!-- note --><EnableDefenders>False</EnableDefenders>
        <Score enabled="true" home="10"/><ShootRate enabled="true" home="0.5" away="1.x"/></Debug>)"}};
    files.Read<DebugConfig>();
    EXPECT_FALSE(debugger.EnableAI);
    EXPECT_FALSE(debugger.defenders);
    EXPECT_TRUE(debugger.EnableTimming);
    EXPECT_TRUE(debugger.EnableScore);
    EXPECT_EQ(debugger.HomeScore, 10);
    EXPECT_EQ(debugger.AwayScore, 0);
    EXPECT_TRUE(debugger.EnableShootRate);
    EXPECT_EQ(debugger.HomeRate, IM::Number::half);
    EXPECT_EQ(debugger.AwayRate, IM::Number::zero);
    EXPECT_TRUE(files.errors().empty());
}

// MatchTime can't be read from "long", so an error is logged and parsing ends there.
// EnableDebugMsg stands before it and is applied, while EnableAI stands after it and stays true.
TEST(DebugConfig, StopsAtABadValueAndKeepsWhatWasSet) {
    NotingDebugger debugger;
    FakeLoader files = {{"Debug",
                         "<Debug><EnableDebugMsg>True</EnableDebugMsg><MatchTime>long</MatchTime>"
                         "<EnableAI>False</EnableAI></Debug>"}};
    files.Read<DebugConfig>();
    EXPECT_TRUE(debugger.EnableDebugMsg);
    EXPECT_TRUE(debugger.EnableAI);
    EXPECT_FALSE(files.errors().empty());
}

// Position matters: a comment before the root element disables the whole file.
TEST(DebugConfig, ACommentInFrontSwitchesTheFileOff) {
    NotingDebugger debugger;
    FakeLoader files = {{"Debug", "<!-- not today --><Debug><EnableAI>False</EnableAI></Debug>"}};
    files.Read<DebugConfig>();
    EXPECT_TRUE(debugger.EnableAI);
}

}  // namespace
}  // namespace hc
