// Tests AutosavedFile. While the disk refuses a change, the change waits in memory, and is saved later.
#include "base/AutosavedFile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <optional>

#include "base/Errors.h"
#include "base/Files.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/OtherUser.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

namespace fs = std::filesystem;

class AutosavedFileTest : public testing::Test {
protected:
    // The body runs before the members are destroyed, so the singletons go while the folder, the
    // clock and the log still exist.
    ~AutosavedFileTest() override { DestroySingletons(); }

    // Simulates a full disk: nothing can be written to the temporary file, because a folder has its name.
    void Fill() { fs::create_directories(home / "settings.new/full"); }
    void MakeRoom() { fs::remove_all(home / "settings.new"); }
    size_t ErrorsIn(const std::vector<std::string>& lines) {
        return static_cast<size_t>(std::ranges::count_if(lines, [](auto& line) { return line.starts_with("error"); }));
    }

    // The order of the members matters. They are destroyed from last to first, so file can still
    // save in its destructor: the folder and the text in held outlive it.
    TemporaryFolder home;
    ManualClock clock;
    LogRecorder log;
    std::string held = "old";
    // The function is called when the file is saved, and returns what held contains then. Changing
    // held isn't noticed by itself; a test has to call MarkChanged.
    std::optional<AutosavedFile> file{std::in_place, home / "settings", "The settings", [this] { return held; }};
};

TEST_F(AutosavedFileTest, FailedSaveIsLoggedOnceAndRetriedUntilItSucceeds) {
    file->MarkChanged();
    AutosavedFiles& all = AutosavedFiles::Instance();
    // The first save needs no advance of the clock.
    all.Update();
    EXPECT_EQ(ReadFile(home / "settings"), "old");
    EXPECT_EQ(fs::status(home / "settings").permissions(), fs::perms::owner_read | fs::perms::owner_write);

    Fill();
    held = "new";
    file->MarkChanged();
    // Time moves on between the updates, so that saving is tried again. These failures and the
    // direct Save below must leave a single error in the log.
    for (int second = 0; second < 5; ++second) {
        clock.Advance(1.0);
        all.Update();
    }
    EXPECT_TRUE(all.hasSaveError());
    EXPECT_FALSE(file->Save());
    EXPECT_EQ(ErrorsIn(log.Take()), 1u);
    EXPECT_EQ(ReadFile(home / "settings"), "old");

    MakeRoom();
    // The change to "new" is still waiting, so this Update saves it without another MarkChanged.
    clock.Advance(1.0);
    all.Update();
    EXPECT_FALSE(all.hasSaveError());
    EXPECT_EQ(ReadFile(home / "settings"), "new");
}

TEST_F(AutosavedFileTest, DestructorSavesOnlyIfChanged) {
    // Nothing was marked as changed, so no file appears.
    file.reset();
    EXPECT_FALSE(fs::exists(home / "settings"));
    file.emplace(home / "settings", "The settings", [this] { return held; });
    file->MarkChanged();
    file.reset();
    EXPECT_EQ(ReadFile(home / "settings"), "old");
}

TEST_F(AutosavedFileTest, FolderBlockingFileNameIsMovedAside) {
    fs::create_directories(home / "settings/inner");
    EXPECT_EQ(file->Read(), std::nullopt);
    file->MarkChanged();
    EXPECT_TRUE(file->Save());
    // The folder is renamed with everything in it, not deleted.
    EXPECT_TRUE(fs::exists(home / "settings.damaged/inner"));
    EXPECT_EQ(file->Read(), "old");
}

TEST_F(AutosavedFileTest, FileOfAnotherUserIsKeptAndNotCalledDamaged) {
    WriteFile(home / "settings", "root's");
    fs::permissions(home / "settings", fs::perms::none);
    // Everyone may change the folder, so the other user can rename a file in it that he can't
    // read.
    fs::permissions(home.path(), fs::perms::all);
    {
        // The test acts as the other user until the end of this block.
        const OtherUser user;
        EXPECT_EQ(file->Read(), std::nullopt);
    }
    const std::vector<std::string> lines = log.Take();
    EXPECT_EQ(ErrorsIn(lines), 1u);
    EXPECT_NE(lines.front().find("this user may not read the file"), std::string::npos) << lines.front();
    // The file was renamed with its permissions, which allow nothing. Its owner needs the right to
    // read before the content can be checked.
    fs::permissions(home / "settings.unreadable", fs::perms::owner_read);
    EXPECT_EQ(ReadFile(home / "settings.unreadable"), "root's");
}

TEST_F(AutosavedFileTest, DamagedFilesAreNeverDeleted) {
    for (const char* content : {"first", "second", "third"}) {
        WriteFile(home / "settings", content);
        file->PutAside();
    }
    // The latest file gets the plain name, and the one that had it moves to the next free number:
    // "second" pushes "first" to .1, and "third" pushes "second" to .2.
    EXPECT_EQ(ReadFile(home / "settings.damaged"), "third");
    EXPECT_EQ(ReadFile(home / "settings.damaged.1"), "first");
    EXPECT_EQ(ReadFile(home / "settings.damaged.2"), "second");
}

// The name may be the id with which a guest logs in.
TEST_F(AutosavedFileTest, LogDoesntContainFileName) {
    fs::create_directories(home / "settings");
    file->Read();
    Fill();
    file->MarkChanged();
    file->Save();
    const std::vector<std::string> lines = log.Take();
    // One error is for the folder found by Read, the other for the save that fails.
    EXPECT_EQ(ErrorsIn(lines), 2u);
    for (const std::string& line : lines) EXPECT_EQ(line.find("/settings"), std::string::npos) << line;
    // The change is still unsaved, and with room on the disk the destructor of file can write it.
    MakeRoom();
}

// No folder can be created under /sys. The message has to give that reason, and not the later one
// that a file in a missing folder can't be opened.
TEST_F(AutosavedFileTest, ErrorSaysWhyFolderCantBeCreated) {
    try {
        ReplaceFile("/sys/halfcourt/settings", "new");
        FAIL();
    } catch (const Error& error) {
        EXPECT_EQ(std::string_view(error.what()).find("No such file"), std::string_view::npos) << error.what();
    }
}

TEST_F(AutosavedFileTest, UnfinishedWriteKeepsOldFileAndLeavesNoTemporaryFile) {
    WriteFile(home / "settings", "old");
    // The writer is a temporary object, destroyed at the end of this statement without having been
    // told to finish.
    AtomicFileWriter(home / "settings").Write("half of");
    EXPECT_EQ(ReadFile(home / "settings"), "old");
    // The old file is the single entry left in the folder.
    EXPECT_EQ(std::distance(fs::directory_iterator(home.path()), {}), 1);
}

}  // namespace
}  // namespace hc
