// Tests CustomPlayerPrefs, the preferences that the device stores for each account. Covers the format of their file,
// damaged files, a crash while saving, and unusual account ids.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "base/Errors.h"
#include "base/Files.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/PlayerPrefData.h"
#include "client/account/PrefFile.h"
#include "client/account/ServerManager.h"
#include "stage/device/Device.h"
#include "stage/play/Preferences.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

using namespace std::string_literals;
namespace Prefs = CustomPlayerPrefs;

// The content of kFile in the same order, with one cell for each type of value: integer, text and
// float.
const std::vector<PrefCell> kCells = {{"Hard", 3}, {"Name", "Ada"s}, {"Pace", 1.5f}};

// A preferences file in the format MS-NRBF, record by record. Numbers are little-endian. Each string is preceded by its
// length.
// clang-format off
const std::string kFile =
    // SerializedStreamHeader: root 1, header -1, version 1.0
    "\x00" "\x01\0\0\0" "\xFF\xFF\xFF\xFF" "\x01\0\0\0" "\0\0\0\0"
    // BinaryLibrary 2
    "\x0C" "\x02\0\0\0" "\x09" "Halfcourt"
    // SystemClassWithMembersAndTypes 1: three members, of which the first is a class and the others are Int32
    "\x04" "\x01\0\0\0" "\x47" "System.Collections.Generic.List`1[[PlayerPrefData+PrefCell, Halfcourt]]"
    "\x03\0\0\0" "\x06" "_items" "\x05" "_size" "\x08" "_version"
    "\x04\x00\x00" "\x19" "PlayerPrefData+PrefCell[]" "\x02\0\0\0" "\x08\x08"
    // The values of these members: a MemberReference to 3, size 3, version 3
    "\x09" "\x03\0\0\0" "\x03\0\0\0" "\x03\0\0\0"
    // BinaryArray 3: single, of rank 1 and length 4, of a class; three references and an ObjectNull
    "\x07" "\x03\0\0\0" "\x00" "\x01\0\0\0" "\x04\0\0\0" "\x04" "\x17" "PlayerPrefData+PrefCell" "\x02\0\0\0"
    "\x09\x04\0\0\0" "\x09\x05\0\0\0" "\x09\x06\0\0\0" "\x0A"
    // ClassWithMembersAndTypes 4: a string and an object; BinaryObjectString 7, MemberPrimitiveTyped Int32
    "\x05" "\x04\0\0\0" "\x17" "PlayerPrefData+PrefCell" "\x02\0\0\0" "\x03" "key" "\x05" "value" "\x01\x02" "\x02\0\0\0"
    "\x06" "\x07\0\0\0" "\x04" "Hard" "\x08\x08" "\x03\0\0\0"
    // ClassWithId 5, with the members of 4: the strings 8 and 9
    "\x01" "\x05\0\0\0" "\x04\0\0\0" "\x06" "\x08\0\0\0" "\x04" "Name" "\x06" "\x09\0\0\0" "\x03" "Ada"
    // ClassWithId 6: the string 10, and a Single
    "\x01" "\x06\0\0\0" "\x04\0\0\0" "\x06" "\x0A\0\0\0" "\x04" "Pace" "\x08\x0B" "\0\0\xC0\x3F"
    // MessageEnd
    "\x0B"s;
// clang-format on

class PreferencesTest : public testing::Test {
protected:
    PreferencesTest() { Device::Instance().set_folder(home.path()); }
    // Runs before `home` is destroyed, so the singletons are gone while their folder still exists.
    ~PreferencesTest() override { DestroySingletons(); }

    // Replaces ada's file and returns what is then loaded for "Hard". The reset comes first, so
    // that the value comes from the new file and not from a store in memory. -1 means that the
    // store has no such integer.
    static int32_t LoadValue(const std::string& bytes) {
        Prefs::Reset();
        WriteFile(PlayerPrefData::PathOf("ada"), bytes);
        return Prefs::GetInt("ada", "Hard", -1);
    }

    TemporaryFolder home;
};

TEST_F(PreferencesTest, SavedFileMatchesFormatByteForByte) {
    Prefs::SetFloat("ada", "Hard", 2);
    Prefs::SetString("ada", "Name", "Ada");
    Prefs::SetFloat("ada", "Pace", 1.5f);
    EXPECT_EQ(Prefs::GetInt("ada", "Hard", -1), -1);  // the stored value is a float
    EXPECT_EQ(Prefs::GetFloat("ada", "Hard"), 2);
    // Replaces the float without moving the cell: "Hard" stays first, and the file has version 3
    // although four values were set.
    Prefs::SetInt("ada", "Hard", 3);
    Prefs::Save("ada");
    EXPECT_EQ(ReadFile(PlayerPrefData::PathOf("ada")), kFile);
    EXPECT_EQ(DecodePrefFile(kFile), kCells);
}

TEST_F(PreferencesTest, ListsAndLongTextsSurviveEncodingAndDecoding) {
    // In kFile, three cells have a capacity of 4. So 4 cells fill such a list exactly, and 5 need
    // a larger one.
    for (const size_t count : {0, 1, 4, 5, 513}) {
        std::vector<PrefCell> cells;
        // The format stores a text's length with 7 bits in each byte. Text 3 has 120 characters
        // and needs one byte for it, text 4 has 160 and needs two, and text 410 has 16400 and
        // needs three.
        for (size_t i = 0; i < count; ++i) cells.push_back({std::to_string(i), std::string(i * 40, 'x')});
        EXPECT_EQ(DecodePrefFile(EncodePrefFile(cells)), cells) << count;
    }
}

TEST_F(PreferencesTest, ADamagedFileGivesAnEmptyStore) {
    ASSERT_EQ(LoadValue(kFile), 3);
    // Tries each possible cut, from an empty file to one that lacks just the final MessageEnd.
    for (size_t length = 0; length < kFile.size(); ++length)
        EXPECT_EQ(LoadValue(kFile.substr(0, length)), -1) << length;

    const std::string twoThousandMillion = "\x00\x94\x35\x77"s;
    // `size` is the position after the MemberReference to 3. From there, 4 bytes of size, 4 of
    // version, 1 of record type, 4 of id, 1 of array kind and 4 of rank make 18 up to the array's
    // length.
    const size_t size = kFile.find("\x09\x03\0\0\0"s) + 5, capacity = size + 18;
    std::string huge = kFile;
    EXPECT_EQ(LoadValue(huge.replace(capacity, 4, twoThousandMillion)), -1);
    // The array's length is still changed here, so now both numbers claim two thousand million
    // cells.
    EXPECT_EQ(LoadValue(huge.replace(size, 4, twoThousandMillion)), -1);
    std::string longText = kFile;
    // The byte before "Ada" is its length, 3. The five new bytes encode two thousand million, 7
    // bits each, with the lowest first.
    EXPECT_EQ(LoadValue(longText.replace(longText.find("Ada") - 1, 1, "\x80\xA8\xD6\xB9\x07")), -1);
}

TEST_F(PreferencesTest, KillingProcessWhileSavingLeavesValidFile) {
    // Lies between "First" and "Last" and makes each save long, so that a kill is likely to hit
    // one. A file that mixes two saves would show different turns at its ends.
    const std::string ballast(200'000, 'x');
    const auto save = [&](int32_t turn) {
        Prefs::SetInt("ada", "First", turn);
        Prefs::SetString("ada", "Ballast", ballast);
        Prefs::SetInt("ada", "Last", turn);
        // This is what writes the file: the test relies on Reset() to save changes before it
        // forgets the store.
        Prefs::Reset();
    };
    save(1);
    for (int attempt = 0; attempt < 40; ++attempt) {
        int hasSaved[2];
        ASSERT_EQ(pipe(hasSaved), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            save(2);
            close(hasSaved[1]);
            // After 1000 comes 1, so the turn never overflows and is never 0, which the parent
            // takes for a missing value.
            for (int32_t turn = 3;; turn = turn % 1000 + 1) save(turn);
        }
        // The parent must close its own copy of the writing end. Otherwise the read below would
        // never see the end of the pipe, which tells that the child has saved once.
        close(hasSaved[1]);
        char nothing;
        EXPECT_EQ(read(hasSaved[0], &nothing, 1), 0);
        close(hasSaved[0]);
        // Waits from 0 to 3783 microseconds, so that the kills hit different moments of a save.
        std::this_thread::sleep_for(std::chrono::microseconds(attempt * 97));
        kill(child, SIGKILL);
        // After this the child is certainly gone, and can't change the file during the checks.
        waitpid(child, nullptr, 0);

        EXPECT_NE(Prefs::GetInt("ada", "First"), 0);
        EXPECT_EQ(Prefs::GetInt("ada", "First"), Prefs::GetInt("ada", "Last"));
        // Forgets the loaded store, so that the next attempt reads the file again.
        Prefs::Reset();
    }
}

TEST_F(PreferencesTest, SavesOnlyChangesAndBeforeLoadingAnotherAccount) {
    Prefs::GetInt("ada", "Hard");
    Prefs::Reset();
    Prefs::SetInt("ada", "Hard", 3);
    Prefs::Save("bob");
    // Neither reading a value nor saving another account has written ada's file.
    EXPECT_FALSE(ReadFile(PlayerPrefData::PathOf("ada")));
    // Asking for bob's value makes his store the current one. The pending 3 must be written before
    // that, or the next line would get the default 1.
    EXPECT_EQ(Prefs::GetInt("bob", "Hard", 1), 1);
    EXPECT_EQ(Prefs::GetInt("ada", "Hard", 1), 3);
}

TEST_F(PreferencesTest, KeysAreDeletedFromTheDevicesOwnPreferencesOnly) {
    Preferences& device = Preferences::Instance();
    Prefs::SetInt("ada", "Hard", 3);
    for (const char* key : {"ada_Hard", "bob_Hard", "Hard", "Loud"}) device.SetInt(key, 1);
    // Removes "ada_Hard" from the device's preferences, and the call with an empty id removes
    // plain "Hard". The 3 in ada's own store survives both, and DeleteAll() too.
    Prefs::DeleveKey("ada", "Hard");
    Prefs::DeleveKey("", "Hard");
    EXPECT_TRUE(!device.Has("ada_Hard") && !device.Has("Hard") && device.Has("bob_Hard"));
    Prefs::DeleteAll();
    EXPECT_FALSE(device.Has("bob_Hard") || device.Has("Loud"));
    EXPECT_EQ(Prefs::GetInt("ada", "Hard"), 3);
}

TEST_F(PreferencesTest, DeletedKeyIsRemovedFromFileOnNextChange) {
    WriteFile(PlayerPrefData::PathOf("ada"), kFile);
    PlayerPrefData store("ada");
    store.deleteKey("Hard");
    EXPECT_FALSE(store.Contains("Hard"));
    // A deletion alone doesn't count as a change, so this leaves the file as it was. The changed
    // "Pace" below causes a write, and only then does "Hard" disappear from the file.
    store.save();
    EXPECT_EQ(ReadFile(PlayerPrefData::PathOf("ada")), kFile);
    store.SaveValue("Pace", 2);
    store.save();
    EXPECT_EQ(DecodePrefFile(*ReadFile(PlayerPrefData::PathOf("ada"))),
              (std::vector<PrefCell>{{"Name", "Ada"s}, {"Pace", 2}}));
}

TEST_F(PreferencesTest, AccountIdCannotAccessOtherFiles) {
    WriteFile(home.path() / "victim.bin", "precious");
    WriteFile(PlayerPrefData::PathOf("ada"), kFile);
    // The suffix s keeps the zero byte in the last id. A plain literal would end there and give
    // the id "a".
    for (const std::string& id : {""s, ".."s, "../victim"s, (home.path() / "victim").string(), "a\\b"s, "a\0b"s}) {
        Prefs::SetInt(id, "Hard", 3);
        // Such an id stores nothing, so the default comes back.
        EXPECT_EQ(Prefs::GetInt(id, "Hard", 1), 1);
        Prefs::Reset();
        Prefs::DeletePlayer(id);
    }
    EXPECT_EQ(ReadFile(home.path() / "victim.bin"), "precious");
    Prefs::DeletePlayer("ada");
    // Shows both that ada's file is deleted and that none of the odd ids has left a file beside
    // it.
    EXPECT_TRUE(std::filesystem::is_empty(PlayerPrefData::PathOf("ada").parent_path()));
}

TEST_F(PreferencesTest, TheServerListRemembersTheLevelInEachArea) {
    const auto area = [](uint32_t id) {
        auto made = std::make_shared<AreaInfo>();
        made->AreaID = id;
        made->Name = std::to_string(id);
        return made;
    };
    ServerManager& servers = ServerManager::Instance();
    servers.SetAllBigAreaInfoList({std::make_shared<BigAreaInfo>(BigAreaInfo{1, "", {area(3), area(5)}}),
                                   std::make_shared<BigAreaInfo>(BigAreaInfo{2, "", {area(7)}})});
    servers.open_id = "open";
    servers.m_LastLoginAreaId = 7;
    int told = 0;
    const Subscription screen = servers.onAreasChanged.Add([&] { ++told; });

    servers.SetServerListRole({{.zone_id = 7, .level = 4}, {.zone_id = 3, .level = 25}});
    // An empty list notifies the screen as well, but the levels known so far are kept.
    servers.SetServerListRole({});
    EXPECT_EQ(told, 2);
    EXPECT_EQ(servers.CurrentChooseArea->AreaID, 7u);
    // The areas are stored in ascending order, although 7 was reported first.
    EXPECT_EQ(Prefs::GetString("open", "RoleStates"), "3:25|7:4");
    EXPECT_EQ(servers.GetAreaNameByID(7), "None");  // area 7 isn't in the current region

    // Only the first entry is usable: "x" isn't a number, "7" has no level, and the second entry
    // for area 3 doesn't replace the level 26.
    Prefs::SetString("open", "RoleStates", "3:26|x:4|7|3:1");
    servers.LoadRoleStates("open");
    EXPECT_EQ(servers.RoleStates.size(), 1u);
    EXPECT_EQ(servers.GetRoleState(3), 26u);
}

}  // namespace
}  // namespace hc
