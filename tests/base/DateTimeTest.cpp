/*
 * Checks ParseDateTime against a table of texts, where nullopt marks those it must reject.
 */
#include "base/DateTime.h"

#include <gtest/gtest.h>

namespace hc {
namespace {

TEST(DateTimeTest, ParsesCommonDateFormatsAndRejectsInvalidDates) {
    struct Case {
        const char* text;
        std::optional<int64_t> seconds;
    };
    for (const Case& c : {
             // Texts are read as UTC: one day after the start of 1970 is 86400 seconds. Seconds
             // may be left out, but 24:00:00 is rejected.
             Case{"1970-01-02 00:00:00", 86400},
             {"2024-02-29 12:30:15", 1709209815},
             {"2024/2/29 12:30", 1709209800},
             {" 1970-01-01 ", 0},
             {"2023-02-29 00:00:00", std::nullopt},
             {"2023-02-28 24:00:00", std::nullopt},
             {"2023-02-28 1:2:3:4", std::nullopt},
             {"tomorrow", std::nullopt},
             {"", std::nullopt},
         }) {
        EXPECT_EQ(ParseDateTime(c.text), c.seconds) << c.text;
    }
}

}  // namespace
}  // namespace hc
