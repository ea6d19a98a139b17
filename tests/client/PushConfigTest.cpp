/*
 * Checks which reminders of a table reach the phone, and in which frame. ScheduleReminders parses
 * the table and steps its routine, while the subscription to onSetPush writes each reminder into
 * the shared string.
 */
#include "client/platform/PushConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"
#include "tests/halltables/Sheet.h"

namespace hc {
namespace {

class PushConfigTest : public testing::Test {
protected:
    ~PushConfigTest() override { DestroySingletons(); }

    // Returns the reminders that the phone has received, with a "|" before each frame.
    std::string ScheduleReminders() {
        table.loader = &loader;
        table.Parse();
        loader.routines.Start(table.SetConfigForPhoneSys(), "reminders");
        // The limit of ten frames keeps a routine that doesn't finish from hanging the test.
        for (int frame = 0; frame < 10 && !table.ProcessOver(); ++frame) {
            given += "|";
            loader.routines.Step(FrameMoment::Update, {});
        }
        return std::exchange(given, {});
    }

    // Id 1 occurs twice and its first row counts, so 19:00 is scheduled and 20:00 isn't.
    FakeLoader loader = {{"Push", Sheet({"id;type;date;time", "1;1;0;19:00", "1;1;0;20:00", "2;5;0;0", "3;1;0;8:00"})}};
    PushConfig table;
    std::string given;
    Subscription phone =
        table.onSetPush.Add([this](const PushItem& item) { given += Format("{0} at {1}", item.id, item.time); });
};

TEST_F(PushConfigTest, DelayedNotificationIsScheduledOnceDelayIsSet) {
    EXPECT_EQ(ScheduleReminders(), "1 at 19:00|3 at 8:00|");
    // No row has the id 9. The delay goes to row 2, which was held back until now.
    table.SetPushInfo(9, PushItem::kDelayed, 0, 0, 600, "rested");
    EXPECT_EQ(given, "2 at 600");
}

TEST_F(PushConfigTest, DelaySetBeforeTableIsReadIsUsedOnlyOnce) {
    table.SetPushInfo(9, PushItem::kDelayed, 0, 0, 600, "rested");
    EXPECT_EQ(ScheduleReminders(), "1 at 19:00|2 at 600|3 at 8:00|");
    table.SetPushInfo(9, PushItem::kDelayed, 0, 0, 300, "rested");
    EXPECT_EQ(given, "");
}

}  // namespace
}  // namespace hc
