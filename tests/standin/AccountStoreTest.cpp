// Tests the file of the accounts: it outlives the servers, and only one program at a time can use it. `playtest disk`
// tests a full disk and damaged files.
#include "standin/accounts/AccountStore.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

#include "base/Errors.h"
#include "base/Files.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/OtherUser.h"
#include "tests/base/TemporaryFolder.h"

namespace {

// While this is 0, the real check applies. Any other value is the error with which every call of
// eaccess() below fails, so a test that sets it must set it back to 0.
int s_accessError = 0;

}  // namespace

// Replaces the system's function, so that a test can simulate files that may not be read or changed.
extern "C" int eaccess(const char* path, int mode) noexcept {
    // In glibc both names stand for the same check, so this call doesn't come back to the
    // replacement.
    if (s_accessError == 0) return euidaccess(path, mode);
    errno = s_accessError;
    return -1;
}

namespace hc::standin {
namespace {

// The inner block closes the first store before the file is opened again. Without it the second
// opening would throw, as the attempt inside the block does.
TEST(AccountStore, SavesAccountsAndLetsOnlyOneProgramOpenFile) {
    const TemporaryFolder home;
    const PlayerId ann = PlayerOf(1, 1);
    {
        AccountStore store(home / "accounts.sqlite");
        EXPECT_EQ(store.AddLogin("ann", {0, "salt", 10, "x"}), 1u);
        EXPECT_EQ(store.AddLogin("bob", {0, "salt", 10, "y"}), 2u);
        store.SaveCredited({.acc_id = ann, .name = "Ann", .gold = 5}, "receipt");
        // A receipt counts once. The second call must throw and leave the gold at 5 rather than
        // 10, which is checked after the file has been reopened.
        EXPECT_THROW(store.SaveCredited({.acc_id = ann, .name = "Ann", .gold = 10}, "receipt"), Error);
        EXPECT_THROW(AccountStore(home / "accounts.sqlite"), Error);
        store.NoteGuideStep(ann, 7);
        // The loop runs while the store is open, so it also covers files that exist only then. The
        // octal mask 077 keeps the rights of the group and of others: mode 0600 gives 0 and
        // passes, 0640 gives 040 and fails.
        for (const auto& file : std::filesystem::directory_iterator(home.path()))
            EXPECT_EQ(file.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none);
    }
    AccountStore store(home / "accounts.sqlite");
    EXPECT_EQ(store.FindLogin("bob")->account, 2u);
    EXPECT_EQ(store.FindByName("ANN"), ann);
    EXPECT_EQ(store.Load(ann)->gold, 5u);
    EXPECT_TRUE(store.IsCredited("receipt"));
    EXPECT_EQ(store.LastGuideStep(ann), 7u);
    // The same player gets a new name. The old one must then find nobody, which FindByName()
    // reports as 0.
    store.Save({.acc_id = ann, .name = "Anna"});
    EXPECT_EQ(store.FindByName("ann"), 0u);
}

// Somebody may have repaired a damaged file, and some logins may be missing in it.
TEST(AccountStore, NewLoginNeverGetsClubWhoseLoginIsLost) {
    AccountStore store("");
    EXPECT_EQ(store.AddLogin("ann", {}), 1u);
    // A new login takes the number after the highest account in use, whether that comes from a
    // login or from a saved player. Only login 1 exists here, but players of accounts 5 and 3 do,
    // so Dora gets 6, not 2 or 4. Eve then gets 7, although no player of Dora's was saved.
    store.Save({.acc_id = PlayerOf(5, 1), .name = "Bob"});
    store.Save({.acc_id = PlayerOf(3, 2), .name = "Cem"});
    EXPECT_EQ(store.AddLogin("dora", {}), 6u);
    EXPECT_EQ(store.AddLogin("eve", {}), 7u);
}

TEST(AccountStore, FindsNamesIgnoringCaseInAnyAlphabet) {
    AccountStore store("");
    // Each row holds the name as saved and as typed in the search. The last one mixes a character
    // that has no case with a letter that has.
    const char* const names[][2] = {
        {"Übels Elf", "übels elf"}, {"Жар-птица", "ЖАР-ПТИЦА"}, {"Νίκος", "ΝΊΚΟΣ"}, {"中a", "中A"}};
    PlayerId player = 0;
    for (const auto& [name, typed] : names) {
        store.Save({.acc_id = ++player, .name = name});
        EXPECT_EQ(store.FindByName(typed), player) << typed;
    }
    // Only case is ignored. A missing accent or a longer name must not match.
    EXPECT_EQ(store.FindByName("Ubels Elf"), 0u);
    EXPECT_EQ(store.FindByName("Übels Elfen"), 0u);
    // This is the first byte of a two-byte UTF-8 character without its second. Such broken input
    // must find nobody and raise no error.
    EXPECT_EQ(store.FindByName("\xC3"), 0u);
    // Older files may contain two names that differ only in case.
    store.Save({.acc_id = ++player, .name = "übels elf"});
    // An exact match goes before one that ignores case, so players 1 and 5 are each found by their
    // own spelling.
    EXPECT_EQ(store.FindByName("Übels Elf"), 1u);
    EXPECT_EQ(store.FindByName("übels elf"), player);
}

// ---- the host's folder

class AccountFileTest : public testing::Test {
protected:
    // Saves a hundred accounts, with which the file grows by several pages.
    static void SaveAccounts(AccountStore& store, PlayerId first, uint32_t gold) {
        // The players get the numbers from `first` to `first` + 99. Calls with 1, 101 and 201
        // therefore add accounts, while a second call with 1 changes the gold of the same hundred.
        for (PlayerId player = first; player < first + 100; ++player)
            store.Save({.acc_id = player, .name = std::string(300, 'a'), .gold = gold});
    }
    // Opens the file as the servers do when they start, and returns the gold of the first account.
    static uint32_t GoldIn(const std::filesystem::path& file) {
        // The store closes on return, so the caller can open or replace the file afterwards. A
        // missing account gives 0 just like an empty purse, which is why the tests save gold above
        // 0.
        AccountStore store(file);
        const std::optional<msg::PlayerInfo> info = store.Load(1);
        return info ? info->gold : 0;
    }
    size_t CountErrors(std::string_view text) {
        return static_cast<size_t>(std::ranges::count_if(log.Take(), [&](const std::string& line) {
            return line.starts_with("error") && line.find(text) != std::string::npos;
        }));
    }

    ManualClock clock;
    LogRecorder log;
    const TemporaryFolder home;
    // Members are initialized in the order of their declaration, so `home` must stay above these
    // paths.
    const std::filesystem::path file = home / "accounts.sqlite", copy = home / "copy.sqlite";
};

TEST_F(AccountFileTest, CopyOfFileAloneIsCompleteSecondsAfterLastChange) {
    AccountStore store(file);
    for (const uint32_t gold : {1, 2}) {
        SaveAccounts(store, 1, gold);
        // The changes may still be in the journal beside the file. Once the clock has moved on,
        // Flush() must bring them into the file itself, because only that is copied. The second
        // round shows that this also works for later changes to the same accounts.
        clock.Advance(6.0);
        store.Flush();
        std::filesystem::copy_file(file, copy, std::filesystem::copy_options::overwrite_existing);
        EXPECT_EQ(GoldIn(copy), gold);
    }
}

TEST_F(AccountFileTest, RestoredFileIsUsedDespiteJournalOfLostOne) {
    {
        AccountStore store(file);
        SaveAccounts(store, 1, 1);
    }
    // This backup holds only the first hundred accounts. All that follows happens to the original.
    std::filesystem::copy_file(file, copy);
    {
        AccountStore store(file);
        SaveAccounts(store, 101, 2);
        // This moves the second hundred into the original file, so the journal that is copied
        // below continues a file that the backup doesn't match.
        clock.Advance(6.0);
        store.Flush();
        SaveAccounts(store, 201, 3);
        // The copy has to be made while the store is open, since SQLite normally deletes the
        // journal when the last connection closes.
        std::filesystem::copy_file(home / "accounts.sqlite-wal", home / "copy.sqlite-wal");  // as after a crash
    }
    EXPECT_EQ(GoldIn(copy), 1u);
    EXPECT_TRUE(std::filesystem::exists(home / "copy.sqlite-wal.damaged"));
}

TEST_F(AccountFileTest, DamagedFilesAreNeverDeleted) {
    const std::string first(5000, '1'), second(5000, '2');
    // Each round puts a file that is no database in place of the current one. The store sets it
    // aside and starts empty, hence gold 0. The newest damaged file is called ".damaged", and the
    // second round moves the earlier one on to ".damaged.1".
    for (const std::string& content : {first, second}) {
        WriteFile(file, content);
        EXPECT_EQ(GoldIn(file), 0u);
    }
    EXPECT_EQ(ReadFile(home / "accounts.sqlite.damaged"), second);
    EXPECT_EQ(ReadFile(home / "accounts.sqlite.damaged.1"), first);
}

TEST_F(AccountFileTest, ErrorSaysWhyFileCantBeOpened) {
    // Tries to open the file once more and returns the message of the error. If it opens, the
    // result is empty, so the searches below fail.
    const auto reason = [&] {
        try {
            AccountStore store(file);
        } catch (const Error& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    AccountStore store(file);
    store.Save({.acc_id = 1, .name = "Ann"});
    EXPECT_NE(reason().find("another program uses it"), std::string::npos) << reason();
    std::filesystem::permissions(file, std::filesystem::perms::none);
    std::filesystem::permissions(home.path(), std::filesystem::perms::all);
    const OtherUser user;
    if (getuid() != 0) s_accessError = EACCES;  // this is the user's own file, so the store makes it readable again
    EXPECT_NE(reason().find("this user may not read and change it"), std::string::npos) << reason();
    // The same refusal with another error number must lead to another message.
    s_accessError = EROFS;
    EXPECT_NE(reason().find("its storage can only be read"), std::string::npos) << reason();
    // The variable outlives this test, and later tests in the same process would be refused too.
    s_accessError = 0;
}

TEST_F(AccountFileTest, LogSaysWhatIsDamagedOrLost) {
    const msg::PlayerInfo ann{.acc_id = 1, .name = "Ann", .gold = 5};
    // The temporary store closes at the end of this statement, so the record is in the file when
    // it is read next.
    AccountStore(file).Save(ann);
    std::string content = *ReadFile(file);
    // Overwrites four bytes of the record with four others. The length stays the same, so SQLite
    // can still read the file and only the record is damaged.
    content.replace(content.find(Encode(ann)), 4, 4, '\xFF');
    WriteFile(file, content);
    EXPECT_THROW(GoldIn(file), FormatError);
    EXPECT_EQ(CountErrors("The record of player 1 is damaged"), 1u);

    // A plain file stands where a folder is needed, so the accounts can't be stored. The store
    // must keep working without throwing, and log once that they are lost.
    WriteFile(home / "no folder", "");
    AccountStore(home / "no folder" / "accounts.sqlite").Save(ann);
    EXPECT_EQ(CountErrors("are lost"), 1u);
}

}  // namespace
}  // namespace hc::standin
