/*
 * Writes turn tables and check-frame tables as tab-separated text and compares the exact
 * characters, then turns the text or the table back into records. The fixture makes a temporary
 * folder the cache path, so a table's name is also its file name there. `Save` writes a table and
 * reads the file directly, while `LoadArchiveTxt` later finds such files by name alone.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "client/resources/paths/CGamePath.h"
#include "client/resources/tables/CCheckFrameTable.h"
#include "client/resources/tables/CTurnTable.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {

using namespace ClientGame;

namespace {

class DebugTables : public testing::Test {
protected:
    // The empty last part makes the path end with a separator, so a file name appended as text
    // lands inside the folder.
    DebugTables() { GameCore::CGamePath::Instance().CachePath = folder.path() / ""; }
    // This body runs before `folder` is destroyed, so the singletons are gone before the folder
    // that they point to.
    ~DebugTables() override { DestroySingletons(); }

    // Saves a table, and returns its text without the byte order mark.
    std::string Save(const GameCore::CTable& table) {
        EXPECT_TRUE(GameCore::CTable::SaveArchiveTxt(&table));
        const std::string text = ReadFile(folder / table.Name()).value_or("");
        EXPECT_EQ(text.substr(0, 3), "\xEF\xBB\xBF");
        return text.substr(3);
    }

    TemporaryFolder folder;
};

}  // namespace

TEST_F(DebugTables, TurnsAreWrittenAndReadBack) {
    CTurnTable table("matchTurn.txt");
    auto record = std::make_unique<CTurnRecord>();
    record->time = 1.5;
    record->frameNum = 7;
    record->OperationList = {{1, 2, "a"}, {3, 4, "b"}};
    table.AddRecord(std::move(record));
    table.AddRecord(table.NewRecord());
    // The text starts with an empty line and the number of records. A row holds the time, the
    // frame number and the number of operations, then three fields for each operation.
    EXPECT_EQ(Save(table), "\n2\n1.5\t7\t2\t1\t2\ta\t3\t4\tb\n0\t0\t0\n");

    const auto read = CTurnTable::LoadArchiveTxt<CTurnTable>("matchTurn.txt");
    ASSERT_TRUE(read);
    ASSERT_EQ(read->Count(), 2u);
    const auto& turn = static_cast<const CTurnRecord&>((*read)[0]);
    EXPECT_EQ(turn.time, 1.5);
    EXPECT_EQ(turn.frameNum, 7u);
    EXPECT_EQ(turn.OperationList, (std::vector<COperation>{{1, 2, "a"}, {3, 4, "b"}}));

    // The counts in these lines, 2000000000 and -1, don't match the operations that follow.
    WriteFile(folder / "broken.txt", "\n1\n0\t1\t2000000000\t5\t6\tc\n0\t2\t-1\t5\n");
    // The first row has fields for one operation, 5, 6 and c, so one is read whatever the count
    // says. A negative count gives an empty list. Neither makes the load fail.
    const auto broken = CTurnTable::LoadArchiveTxt<CTurnTable>("broken.txt");
    ASSERT_TRUE(broken);
    EXPECT_EQ(static_cast<const CTurnRecord&>((*broken)[0]).OperationList.size(), 1u);
    EXPECT_TRUE(static_cast<const CTurnRecord&>((*broken)[1]).OperationList.empty());
}

TEST_F(DebugTables, EachReceivedTurnBecomesEmptyRow) {
    const auto table = CTurnTable::CreateTurnTable("turns.txt", std::vector<msg::FrameInfo>(2));
    EXPECT_EQ(Save(*table), "\n2\n0\t0\t0\n0\t0\t0\n");
    EXPECT_EQ(CTurnTable::ExportTurns(*table).size(), 2u);
}

TEST_F(DebugTables, CheckFramesShowPlayersAndBalls) {
    msg::CheckFrame frame{.frameNum = 20, .matchState = 4, .randomState = 9};
    frame.roleDatas = {{.index = 1, .position = msg::SVector3{1024, 0, -5}, .hori_angle = -90, .state = 3}};
    frame.ballDatas = {{.index = 0, .position = msg::SVector3{1, 2, 3}, .state = 6}};
    const auto table = CCheckFrameTable::CreateCheckFrameTable("check.txt", std::span(&frame, 1));
    // After frame number 20 come the player's index 1, position, angle and state, then the ball's
    // index 0, position and state.
    EXPECT_EQ(Save(*table), "\n1\n20\t1\t1024\t0\t-5\t-90\t3\t0\t1\t2\t3\t6\n");

    const std::deque<msg::CheckFrame> frames = CCheckFrameTable::ExportTurns(*table);
    ASSERT_EQ(frames.size(), 1u);
    EXPECT_EQ(frames[0].roleDatas[0].position->x, 1024);
    EXPECT_EQ(frames[0].ballDatas[0].state, 6);
    // The row has no field for `randomState`, so the 9 is lost and the exported frame has 0.
    EXPECT_EQ(frames[0].randomState, 0);
}

}  // namespace hc
