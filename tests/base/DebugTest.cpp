// Tests the logging functions of Debug, and Singleton.
#include "base/Debug.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Singleton.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

using Lines = std::vector<std::string>;

// The letters show which call wrote a line. The assertion that holds writes none, and the one
// without a message gets a default text.
void LogEverything() {
    Debug::Log("a");
    Debug::LogFormat("{0}", "b");
    Debug::LogWarning("c");
    Debug::LogWarningFormat("{0}", "d");
    Debug::LogException(Error("e"));
    Debug::LogError("f");
    Debug::LogErrorFormat("{0}", "g");
    Debug::Assert(true, "not logged");
    Debug::Assert(false);
    Debug::Assert(false, "h");
    Debug::AssertFormat(false, "{0}", "i");
}

TEST(Debug, OnlyErrorsPassALoggerThatIsNotEnabled) {
    LogEverything();  // without a logger, these calls do nothing
    {
        LogRecorder log;
        LogEverything();
        EXPECT_EQ(log.Take(), (Lines{"log: a", "log: b", "warning: c", "warning: d", "error: e", "error: f", "error: g",
                                     "error: Assertion failed.", "error: h", "error: i"}));
    }
    // Created after the block above has ended, because the destructor of the first recorder resets
    // the logger and would disconnect this one.
    LogRecorder log(false);
    LogEverything();
    // Failed assertions are missing here, unlike exceptions and errors.
    EXPECT_EQ(log.Take(), (Lines{"error: e", "error: f", "error: g"}));
}

// Throws when it is formatted, so an exception reveals that formatting took place.
struct Unformattable {
    std::string ToString() const { throw Error("formatted"); }
};

TEST(Debug, FormatsNothingThatIsNotLogged) {
    LogRecorder log(false);
    EXPECT_NO_THROW(Debug::LogFormat("{0}", Unformattable()));
    EXPECT_NO_THROW(Debug::AssertFormat(false, "{0}", Unformattable()));
    // Errors are formatted even when the logger isn't enabled, so the exception gets out.
    EXPECT_THROW(Debug::LogErrorFormat("{0}", Unformattable()), Error);
}

struct Counter : Singleton<Counter> {
    int count = 0;
};

TEST(Singleton, StartsAfreshAfterDestroy) {
    Counter::Instance().count = 5;
    EXPECT_EQ(Counter::Instance().count, 5);
    Counter::Destroy();
    EXPECT_EQ(Counter::Instance().count, 0);
    // Keeps the counter from outliving this test.
    Counter::Destroy();
}

}  // namespace
}  // namespace hc
