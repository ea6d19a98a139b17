// Tests a full disk and damaged files: the game goes on, and the player keeps everything that a server has given him.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/platform/store/Receipts.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "standin/accounts/Account.h"
#include "tests/playtests/FullDisk.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

namespace fs = std::filesystem;

constexpr uint32_t kDiamondsBought = 330;  // diamonds that Pay(2) brings
constexpr const char* kBox = "PopupMessage/Window/Message";

// The division rounds down, so a file of 5 bytes keeps 2, and a file of one byte becomes empty.
void Cut(const fs::path& file) {
    fs::resize_file(file, fs::file_size(file) / 2);
}
void Empty(const fs::path& file) {
    fs::resize_file(file, 0);
}
// The new folder isn't empty, so neither reading it as a file nor a plain `fs::remove` gets rid of
// it.
void ReplaceByFolder(const fs::path& file) {
    fs::remove(file);
    fs::create_directories(file / "a folder");
}

// The steps of a player's evening, shared by the tests below. Each test gets a fixture of its own,
// and so a fresh client and a count of zero. Tests put a `FullDisk` over the client's home for as
// long as there shall be no room.
class disk : public testing::Test {
protected:
    static MainPlayer& me() { return MainPlayer::Instance(); }

    // Closes the message that the disk is full, if it is shown, and counts it.
    void CloseDiskMessage() {
        // The message may come a moment after the step that caused it, so the check waits first.
        client.Run(1.1);
        if (!client.IsShown(kBox)) return;
        // Another text in the same box fails the test, but the box is closed and counted all the
        // same, so that it doesn't block later taps.
        EXPECT_TRUE(client.TextOf(kBox).starts_with("The game can't save: your disk is full"));
        client.Picture("full_disk");
        client.Tap("PopupMessage/Window/OK");
        ++m_messagesClosed;
    }

    // Waits for the balance to grow from what it was, because an account may already hold diamonds
    // from an earlier round. The script's callback is empty, so only the balance tells that the
    // purchase has arrived.
    void Buy() {
        const uint32_t before = me().DiamondBuy();
        ASSERT_EQ(RunScript("return SDKStaticManager.Pay(2, function() end)"), "true");
        client.RunUntil([&] { return me().DiamondBuy() == before + kDiamondsBought; }, 20, "the diamonds");
    }
    void Play() {
        UseHeadlessPresenter();
        ShortenWayToHall(client);
        AskForCareerMatch(client);
        RunUntilOver(client);
        // Trace and replay are saved explicitly, so that this step writes files too.
        TurnController::Instance().syncCheck()->SaveTraceData();
        MatchReplayer::Instance().SaveMatchReplayData({});
        client.RunUntilScene("Hall", 30);
        client.Run(1);
    }
    void ComeBack() {
        RunScript("GameSystem.Instance.mNetworkManager:ReturnToLogin()");
        client.RunUntilScene("Startup");
        // The message must be closed before the login, which needs to tap the screen behind it.
        CloseDiskMessage();
        LogIn(client);
    }

    int m_messagesClosed = 0;
    TestClient client;
};

// Plays the same five steps five times, and each time the disk becomes full just before another
// step. If it starts at "match", then login, hall and purchase still have room, while match and
// logout have none.
TEST_F(disk, NothingIsLostWhenDiskBecomesFull) {
    client.log().AllowError("can't be saved");
    client.log().AllowError("Can't write the file");
    client.log().AllowError("zip file");
    const std::pair<const char*, std::function<void()>> kEvening[] = {
        {"login", [&] { LogIn(client); }}, {"hall", [&] { me().set_BullFightHard(me().BullFightHard() + 1); }},
        {"purchase", [&] { Buy(); }},      {"match", [&] { Play(); }},
        {"logout", [&] { ComeBack(); }},
    };
    for (const auto& [start, ignored] : kEvening) {
        SCOPED_TRACE(start);
        client.Note(Format("From now on it is full: {0}", start));
        client.log().Clear();
        m_messagesClosed = 0;
        // Empty until the chosen step, and reset after the evening, so that the disk can fill up
        // and be freed in the middle of a round.
        std::optional<FullDisk> full;
        for (const auto& [moment, step] : kEvening) {
            if (moment == start) full.emplace(client.home());
            step();
            CloseDiskMessage();
        }
        // Without a refused write the round would have tested nothing.
        EXPECT_GT(full->refusals(), 0);
        EXPECT_EQ(m_messagesClosed, 1);
        const size_t byServers = client.log().Count("The accounts can't be saved");
        EXPECT_LE(byServers, 1u);
        // The servers' line contains the shorter text as well, so it is counted here too. With one
        // line by the servers the total must be 2, with none it must be 1: the client complains
        // once in either case.
        EXPECT_EQ(client.log().Count("can't be saved"), byServers + 1);
        const int32_t hard = me().BullFightHard();
        const standin::Account account = client.servers().account();

        // There is room again before anything restarts, and three seconds to save what was held
        // back. The values compared below were noted before this, and must come back from the
        // files.
        full.reset();
        client.Run(3);
        client.servers().Restart();
        client.Restart();
        LogIn(client);
        EXPECT_EQ(me().BullFightHard(), hard);
        EXPECT_EQ(me().DiamondBuy(), account.info.coupons);
        EXPECT_EQ(me().Exp(), account.info.exp);
        EXPECT_TRUE(Receipts::Instance().Of(me().AccountID()).empty());
    }
}

TEST_F(disk, FullDiskMessageAppearsWhenOnlyServersSave) {
    client.log().AllowError("can't be saved");
    LogIn(client);
    // Lets the client finish its own saves, so that afterwards only the servers have something to
    // write.
    client.Run(2);
    const FullDisk full(client.home());
    client.servers().Change([](standin::Account& account) { account.info.gold += 60; });
    CloseDiskMessage();
    EXPECT_EQ(client.log().Count("can't be saved"), 1u);
    EXPECT_EQ(m_messagesClosed, 1);
}

TEST_F(disk, GameRestartsWithFullDisk) {
    client.log().AllowError("can't be saved");
    client.log().AllowError("Can't write the file");
    LogIn(client);
    Buy();
    client.Run(2);
    const std::string account = me().AccountID();
    {
        // The disk stays full while both sides stop, start and log in, and has room again at the
        // end of this block.
        const FullDisk full(client.home());
        client.Quit();
        client.servers().Restart();
        client.Start();
        LogIn(client);
        EXPECT_EQ(me().AccountID(), account);
        EXPECT_EQ(me().DiamondBuy(), kDiamondsBought);
    }
    client.Run(2);
    // With room again, the client must have stored its device id of 32 characters.
    EXPECT_EQ(ReadFile(client.home() / "device-id")->size(), 32u);
}

// Damages each file that the client and the stand-ins have saved, one at a time and in three ways: cuts it in half,
// empties it, and replaces it by a folder.
TEST_F(disk, GameStartsDespiteAnyDamagedFile) {
    LogIn(client);
    me().set_BullFightHard(3);
    Buy();
    const std::string club = me().AccountID();
    // Both sides must stand still while their files are copied. The copy lies beside the home
    // folder, because that is emptied in each round.
    client.Quit();
    client.servers().Stop();
    const fs::path whole = client.home().string() + "-whole";
    fs::copy(client.home(), whole, fs::copy_options::recursive);

    client.log().AllowError("is damaged, so it is renamed to");
    client.log().AllowError("version.txt Config is error");
    client.log().AllowError("Can't write the file");
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(whole)) {
        if (!entry.is_regular_file()) continue;
        const fs::path name = entry.path().lexically_relative(whole);
        for (void (*const damage)(const fs::path&) : {Cut, Empty, ReplaceByFolder}) {
            SCOPED_TRACE(name);
            client.Quit();
            client.servers().Stop();
            // Also removes what the last round left behind, such as damaged files under new names,
            // so that only one file is damaged at a time.
            for (const fs::path& old : fs::directory_iterator(client.home())) fs::remove_all(old);
            fs::copy(whole, client.home(), fs::copy_options::recursive);
            damage(client.home() / name);
            client.servers().Restart();
            client.Start();
            LogIn(client);
            const bool isServers = name.parent_path() == "standin";
            EXPECT_TRUE(isServers || me().AccountID() == club) << "He has lost his club.";
        }
    }
    fs::remove_all(whole);
}

}  // namespace
}  // namespace hc
