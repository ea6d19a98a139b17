// Tests the file of the accounts: it outlives the servers, and only one program at a time can use it. `playtest disk`
// tests a full disk and damaged files.
#include "standin/accounts/AccountStore.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "tests/base/TemporaryFolder.h"

namespace hc::standin {
namespace {

TEST(AccountStore, SavesAccountsAndLetsOnlyOneProgramOpenFile) {
    const TemporaryFolder home;
    const PlayerId ann = PlayerOf(1, 1);
    {
        AccountStore store(home / "accounts.sqlite");
        EXPECT_EQ(store.AddLogin("ann", {0, "salt", 10, "x"}), 1u);
        EXPECT_EQ(store.AddLogin("bob", {0, "salt", 10, "y"}), 2u);
        store.SaveCredited({.acc_id = ann, .name = "Ann", .gold = 5}, "receipt");
        EXPECT_THROW(store.SaveCredited({.acc_id = ann, .name = "Ann", .gold = 10}, "receipt"), Error);
        EXPECT_THROW(AccountStore(home / "accounts.sqlite"), Error);
        store.NoteGuideStep(ann, 7);
        for (const auto& file : std::filesystem::directory_iterator(home.path()))
            EXPECT_EQ(file.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none);
    }
    AccountStore store(home / "accounts.sqlite");
    EXPECT_EQ(store.FindLogin("bob")->account, 2u);
    EXPECT_EQ(store.FindByName("ANN"), ann);
    EXPECT_EQ(store.Load(ann)->gold, 5u);
    EXPECT_TRUE(store.IsCredited("receipt"));
    EXPECT_EQ(store.LastGuideStep(ann), 7u);
    store.Save({.acc_id = ann, .name = "Anna"});
    EXPECT_EQ(store.FindByName("ann"), 0u);
}

TEST(AccountStore, FindsNamesIgnoringCaseInAnyAlphabet) {
    AccountStore store("");
    const char* const names[][2] = {
        {"Übels Elf", "übels elf"}, {"Жар-птица", "ЖАР-ПТИЦА"}, {"Νίκος", "ΝΊΚΟΣ"}, {"中a", "中A"}};
    PlayerId player = 0;
    for (const auto& [name, typed] : names) {
        store.Save({.acc_id = ++player, .name = name});
        EXPECT_EQ(store.FindByName(typed), player) << typed;
    }
    EXPECT_EQ(store.FindByName("Ubels Elf"), 0u);
    EXPECT_EQ(store.FindByName("Übels Elfen"), 0u);
    EXPECT_EQ(store.FindByName("\xC3"), 0u);
    // Older files may contain two names that differ only in case.
    store.Save({.acc_id = ++player, .name = "übels elf"});
    EXPECT_EQ(store.FindByName("Übels Elf"), 1u);
    EXPECT_EQ(store.FindByName("übels elf"), player);
}

}  // namespace
}  // namespace hc::standin
