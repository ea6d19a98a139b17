// Tests logging in to the stand-in servers, and what strangers can and can't do.
#include <nlohmann/json.hpp>
#include <random>
#include <thread>

#include "base/Files.h"
#include "base/ParseNumber.h"
#include "headless/DataFolder.h"
#include "schema/Bodies.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchTurns.h"
#include "standin/platform/Platform.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/net/Eventually.h"
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

class EntryTest : public StandInTest {
protected:
    // Restarts the servers with a table from which these rows are missing.
    void RestartWithDamaged(const std::string& table, const std::vector<std::string>& rows) {
        const TemporaryFolder data;
        std::filesystem::copy(DataFolder::DefaultFolder(), data.path());  // the tables
        // Each row is sought with the tab after its key, so 1010 doesn't match 10101, and erasing
        // one character removes just the CR before the row. If the row isn't there, find returns
        // npos and erase throws.
        std::string text = ReadFile(data / table).value();
        // The game doesn't read a row if the line before it ends with LF only.
        for (const std::string& row : rows) text.erase(text.find("\r\n" + row + "\t"), 1);
        WriteFile(data / table, text);
        // The variable is set just around Restart, so nothing that reads it later is sent to this
        // temporary copy.
        setenv("HC_DATA", data.path().c_str(), 1);
        servers.Restart();
        unsetenv("HC_DATA");
    }
};

TEST_F(EntryTest, ACredentialIsRegisteredOnceAndThenChecked) {
    // The quote and the SQL in the name must be treated as plain text: if they cut a statement
    // short, the second Verify couldn't find the same account.
    BarePlayer& ann = Person("ann'; DROP TABLE logins; --");
    const std::string account = ann.Verify().account_id;
    EXPECT_EQ(ann.session.result, 0u);
    EXPECT_EQ(ann.Verify().account_id, account);
    EXPECT_NE(Person("bob").Verify().account_id, account);
    // A trailing space, other case and an empty credential must all be refused, and each refusal
    // must also leave the session empty.
    for (const char* wrong : {"sesame ", "Sesame", ""}) {
        ann.credential = wrong;
        EXPECT_EQ(ann.Verify().result, Code(LOGIN_WRONG_PASSWORD)) << wrong;
        EXPECT_EQ(ann.session.session, "");
    }
    BarePlayer& careless = Person("carl");
    // Carl isn't registered yet, so this checks that a first login can't register an empty
    // credential.
    careless.credential = "";
    EXPECT_NE(careless.Verify().result, 0u);
    EXPECT_NE(Person("").Verify().result, 0u);

    // Bob has verified above, so the closed state alone is the reason for this refusal.
    servers.standIns().set_state({.isOpen = false});
    EXPECT_EQ(Person("bob").Verify().result, Code(LOGIN_SERVER_CLOSED));
}

TEST_F(EntryTest, LogSaysWhoHasLoggedInButNotWithWhichId) {
    LogRecorder log;
    // The id is long and unusual, so finding it in a line couldn't be a coincidence.
    const std::string id = "0123456789abcdef";
    BarePlayer& ann = Player(id);
    ann.credential = "wrong";
    ann.Verify();
    const std::vector<std::string> lines = log.Take();
    EXPECT_EQ(std::ranges::count(lines, Format("log: {0} has logged in.", ann.entry.info->name)), 1);
    EXPECT_EQ(std::ranges::count(lines, "log: A login was refused: LOGIN_WRONG_PASSWORD"), 1);
    for (const std::string& line : lines) EXPECT_EQ(line.find(id), std::string::npos) << line;
}

TEST_F(EntryTest, LogSaysWhyATableKeepsAPlayerOut) {
    for (const auto& [table, row] : {std::pair("RoleBase.txt", "1010"), std::pair("Goods.txt", "4011")}) {
        RestartWithDamaged(table, {row});
        BarePlayer& ann = Person("ann");
        ann.Verify();
        // The recorder starts after the restart and Verify, so the single line expected below
        // comes from Enter and not from the servers' start.
        LogRecorder log(false);
        EXPECT_THROW(ann.Enter(), Error);
        const std::vector<std::string> lines = log.Take();
        ASSERT_EQ(lines.size(), 1u) << table;
        EXPECT_NE(lines[0].find("ERROR_CONFIGURATION"), std::string::npos) << lines[0];
    }
}

TEST_F(EntryTest, ServersLogDamagedRoleBaseOnceAtStart) {
    const struct {
        const char* table;
        std::vector<std::string> rows;
        // This counts log lines, not missing rows: two rows missing from RoleBase still make one
        // line.
        size_t errors;
    } cases[] = {
        {"RoleBase.txt", {"1010"}, 1},
        {"RoleBase.txt", {"1003", "1010"}, 1},
        {"RoleShop.txt", {"1003", "1010"}, 0},  // a shop needn't offer every player
    };
    for (const auto& [table, rows, errors] : cases) {
        SCOPED_TRACE(Format("{0} {1}", table, rows.size()));
        // Here the recorder must exist before the restart, because the errors are logged while the
        // servers start.
        LogRecorder log(false);
        RestartWithDamaged(table, rows);
        const std::vector<std::string> lines = log.Take();
        ASSERT_EQ(lines.size(), errors);
        for (const std::string& line : lines) EXPECT_TRUE(line.starts_with("error: The table RoleBase in ")) << line;
    }
}

TEST_F(EntryTest, AccountsOutliveTheServersButSessionsDontAndNoCredentialIsKept) {
    const TemporaryFolder home;
    servers.options.home = home.path();
    servers.Restart();
    BarePlayer& ann = Player("ann");
    servers.Change([](standin::Account& account) { account.Give(kGold, 7); });
    servers.Restart();

    // This is the amount from before the gift, as Ann's entry dates from her login. It is read
    // before she enters again, and the new login must then show 7 more.
    const uint32_t gold = ann.entry.info->gold;
    EXPECT_EQ(ann.Enter().result, Code(INVALID_SESSION));
    ann.LogIn();
    EXPECT_EQ(ann.entry.info->gold, gold + 7);
    EXPECT_EQ(ann.session.zone_role_list.at(0).name, ann.entry.info->name);
    for (const auto& file : std::filesystem::directory_iterator(home.path())) {
        EXPECT_EQ(ReadFile(file.path())->find(ann.credential), std::string::npos) << file;
    }
    // The folder is local and goes before the fixture's servers do, so they must stop using it
    // first.
    servers.Stop();
}

TEST_F(EntryTest, EmailAddressesIgnoreCaseButOtherNamesDont) {
    EXPECT_EQ(Player("Mia@Example.org").id(), Player("mia@example.org").id());
    EXPECT_NE(Player("Mia").id(), Player("mia").id()) << "A service's names may differ in nothing else.";
}

TEST_F(EntryTest, SessionExpiresOneMonthAfterLastUse) {
    BarePlayer& ann = Player("ann");
    // Two sleeps of 29 days make 58, so the second Enter succeeds only if the first one renewed
    // the session. The 31 days after the loop have no use in between.
    for (int sleeps = 0; sleeps < 2; ++sleeps) {
        clock.Skip(std::chrono::days(29));
        EXPECT_EQ(ann.Enter().result, 0u);
        Wait(1);
    }
    clock.Skip(std::chrono::days(31));
    EXPECT_EQ(ann.Enter().result, Code(INVALID_SESSION));
}

TEST_F(EntryTest, ASessionServesOnlyItsOwnAccountInAnAreaThatExists) {
    BarePlayer& ann = Player("ann");
    BarePlayer& eve = Person("eve");
    // Eve's own session is kept, so that it can be put back after the two forgeries.
    const msg::VerifyCDKeyResp own = eve.Verify();
    eve.session.account_id = ann.session.account_id;
    EXPECT_EQ(eve.Enter().result, Code(INVALID_SESSION));
    // Now both the account and the key are Ann's, but the session string is still Eve's, and that
    // must be enough for a refusal.
    eve.session.secret_key = ann.session.secret_key;
    EXPECT_EQ(eve.Enter().result, Code(INVALID_SESSION));
    // After the refusal, the platform answers no other request either.
    eve.platform->Send(CreateStepInID, msg::CreateStepIn{});
    Wait(1);
    EXPECT_FALSE(eve.platform->Has(CreateStepInRespID));
    // Eve's failed attempts mustn't log Ann out, as a real second login would.
    EXPECT_FALSE(ann.platform->Has(LogoutRespID));

    eve.session = own;
    eve.area = 2;
    EXPECT_EQ(eve.Enter().result, Code(INVALID_SESSION));
    eve.area = 1;
    EXPECT_EQ(eve.Enter().result, 0u);
    // Eve has entered properly by now, so this checks that the sender named in each packet is
    // compared with the player who entered on that connection.
    eve.platform->player = ann.id();  // Eve's packets now name Ann as their sender
    eve.platform->Send(CreateStepInID, msg::CreateStepIn{});
    Wait(1);
    EXPECT_FALSE(eve.platform->Has(CreateStepInRespID));

    BareLine lost(standin::kPlatformPort, passTime);
    EXPECT_NE(lost.ShakeHands(ann.id(), 99, 0), 0u);
}

TEST_F(EntryTest, ReconnectingKeepsSessionButSecondLoginEndsIt) {
    BarePlayer& first = Player("ann");
    // Moving the old connection out keeps it alive while Enter makes a new one, so the test can
    // see that the server closes it, and that it does so without a logout message.
    const std::unique_ptr<BareLine> stale = std::move(first.platform);
    EXPECT_EQ(first.Enter().result, 0u);
    Wait(0.1);
    EXPECT_TRUE(stale->hasEnded());
    EXPECT_FALSE(stale->Has(LogoutRespID));

    // This is a full login under the same name, not a reconnection, so it replaces the first
    // player's session.
    Player("ann");
    EXPECT_EQ(first.platform->Await<msg::LogoutResp>(LogoutRespID).type,
              uint32_t(msg::LogoutType::LOGOUT_REPEATED_LOGIN));
    first.platform->Send(CreateStepInID, msg::CreateStepIn{});
    Wait(1);
    EXPECT_FALSE(first.platform->Has(CreateStepInRespID));
    EXPECT_EQ(first.Enter().result, Code(INVALID_SESSION));
}

TEST_F(EntryTest, HeartbeatsKeepConnectionOpenAndSilenceClosesIt) {
    BarePlayer& ann = Player("ann");
    Wait(60);
    // Await takes the oldest heartbeat waiting, which was sent about when the minute began, hence
    // the 60 seconds subtracted.
    EXPECT_NEAR(ann.platform->Await<msg::Heartbeat>(HeartbeatID).server_time, Clock::UnixSeconds() - 60, 1);
    servers.standIns().Announce("Hello");
    EXPECT_EQ(ann.platform->Await<msg::NoticeToClient>(NoticeToClientID).content, "Hello");
    // Unlike the minute of Wait above, this moves the clock while Ann sends nothing, and 31
    // seconds of that are enough to close her connection.
    clock.Advance(31.0);
    EXPECT_TRUE(ann.platform->hasEnded());
}

TEST_F(EntryTest, FaultInjectingServerAnswersInvalidHeartbeat) {
    servers.options.faults.seed = 1;
    servers.Restart();
    BarePlayer& ann = Player("ann");
    ann.platform->SendBytes(ann.platform->PacketBytes(HeartbeatID, "\x0F"));
    EXPECT_NO_THROW(ann.platform->Await<msg::Heartbeat>(HeartbeatID));
}

TEST_F(EntryTest, SilentConnectionsAreLimitedAndSoonClosed) {
    std::list<BareLine> silent;
    // A list builds each line in place and never moves it. Of these 100 lines, 32 may stay open at
    // first and 68 must be closed within a second; the rest must have made room for Ann after five
    // more.
    for (int i = 0; i < 100; ++i) silent.emplace_back(standin::kLoginPort, passTime);
    clock.Advance(1.0);
    EXPECT_EQ(std::ranges::count_if(silent, &BareLine::hasEnded), 100 - 32);
    clock.Advance(5.0);
    EXPECT_NO_THROW(Player("ann"));
}

TEST_F(EntryTest, ServersSurviveRandomBytesAndMessages) {
    servers.wantsAllTexts = false;
    // The fixed seed gives the same bytes in each run, so a failure can be repeated.
    std::minstd_rand random(7);
    const auto rubbish = [&](size_t length, uint32_t below) {
        std::string bytes(length, '\0');
        for (char& byte : bytes) byte = static_cast<char>(random() % below);
        return bytes;
    };
    for (const uint16_t port : {standin::kLoginPort, standin::kPlatformPort, standin::kRelayPort}) {
        for (int round = 0; round < 50; ++round) {
            // Even rounds send only the bytes 0 and 1, odd rounds any byte, with 0 to 299 bytes
            // each. The line is a temporary, so it closes right after sending.
            BareLine(port, passTime).SendBytes(rubbish(random() % 300, round % 2 ? 256 : 2));
            Wait(0.02);
        }
    }
    // A logged-in player sends every message that exists: with an empty body, and with a few fields that have small
    // numbers, which are often valid.
    BarePlayer& eve = Player("eve");
    CreateRoom(eve);
    for (int32_t id = 0; id < 40'000; ++id) {
        if (!BodyOf(msg::MsgID(id))) continue;
        for (size_t length = 0; length <= 8; length += 2) {
            std::string body = rubbish(length, 8);
            // Each pair is a field's key and its value from 0 to 7. The key is 8 times the field's
            // number: a random 2 becomes 8 * 3 = 24, for field 3.
            for (size_t at = 0; at < length; at += 2) body[at] = static_cast<char>(8 * (1 + body[at]));
            eve.platform->SendBytes(eve.platform->PacketBytes(msg::MsgID(id), body));
        }
        Wait(0.05);
    }
    EXPECT_FALSE(eve.platform->hasEnded());
    EXPECT_EQ(CreateRoom(Player("ann")).result, 0u);

    // Bad bodies have left the connection open so far, but this header with 1 << 30 must end it.
    eve.platform->SendBytes(PackTCP(0, HeartbeatID, 1 << 30, eve.id()).Assembly());
    Wait(0.1);
    EXPECT_TRUE(eve.platform->hasEnded());
}

// ---- The tests below run the servers on real threads, and on real sockets of this machine.

std::string Get(const standin::StandIns& servers, const std::string& path, std::optional<int64_t> from = {}) {
    // The pieces are appended as they come, so the body may arrive in several calls.
    std::string body;
    Network::Current().Get(
        {.url = servers.origin() + path, .from = from, .onBody = [&](auto bytes) { body += bytes; }});
    return body;
}

uint16_t LoginPortOf(const standin::StandIns& servers) {
    // With port 0 the system chooses the ports, so the login port must be read from the list, as
    // the part after the address's first colon.
    const std::string login = nlohmann::json::parse(Get(servers, "/serverlist")).at(0)["DnsAddress"];
    return ParseStrict<uint16_t>(login.substr(login.find(':') + 1));
}

TEST(WebServer, ReturnsLoginAddressAndServerState) {
    standin::StandIns servers({.port = 0, .areas = {"Harbour", "Hill"}, .hashRounds = 10});
    const auto region = nlohmann::json::parse(Get(servers, "/serverlist?plat=1")).at(0);
    EXPECT_EQ(region["BigAreaList"].at(1)["Name"], "Hill");
    EXPECT_EQ(Get(servers, "/serverlist", 5), Get(servers, "/serverlist").substr(5));
    // A path that climbs out of the updates folder must get an error status, not the database.
    EXPECT_THROW(Get(servers, "/updates/../accounts.sqlite"), WebStatusError);

    BarePlayer ann("ann", [] { std::this_thread::yield(); });
    ann.loginPort = LoginPortOf(servers);
    ann.area = 2;
    ann.LogIn();
    EXPECT_EQ(ann.entry.create_step, 1u);

    // The quotes in the message show whether the server escapes them: otherwise the JSON below
    // wouldn't parse.
    servers.set_state({.isOpen = false, .closedMessage = "Back \"soon\""});
    const auto state = nlohmann::json::parse(Get(servers, "/serverinfo"));
    EXPECT_EQ(state["State"], 0);
    EXPECT_EQ(state["Word"], "Back \"soon\"");
}

TEST(RelayThread, MatchContinuesWhilePlatformWaitsForDisk) {
    // These helpers of the fixture aren't accessible from a plain TEST. The derived struct makes
    // them public with using declarations and is never instantiated.
    struct Steps : StandInTest {
        using StandInTest::ChooseRoles, StandInTest::CreateRoom, StandInTest::Join, StandInTest::Start;
    };
    standin::Options options = TestServers::UsualOptions();
    options.port = 0;
    options.relaysByDatagrams = false;
    standin::StandIns servers(options);
    const auto passTime = [] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); };
    BarePlayer ann("ann", passTime), bob("bob", passTime);
    for (BarePlayer* player : {&ann, &bob}) {
        player->loginPort = LoginPortOf(servers);
        player->LogIn();
    }
    Steps::Join(bob, Steps::CreateRoom(ann));
    Steps::Start(ann);
    const msg::NotifyGameStart start = Steps::ChooseRoles({&ann, &bob})[0];
    const std::unique_ptr<BareLine> relay = ann.EnterRelay(start);
    for (BarePlayer* player : {&ann, &bob})
        player->platform->Send(GameBeginReqID, msg::GameBeginReq{.client_vsersion = "7"});
    relay->Ask<msg::NextPlayFrameResp>(NextPlayFrameID, msg::NextPlayFrame{1}, NextPlayFrameRespID);

    // The platform is occupied until this callback returns, so frames that arrive meanwhile show
    // that the relay doesn't wait for it. Frames already waiting are counted first and don't help.
    servers.WithPlatform([&](auto&) {
        const auto waiting = [&] { return std::ranges::count(relay->Waiting(), PlayFrameID); };
        const auto before = waiting();
        EXPECT_TRUE(Eventually([&] { return waiting() > before + 10; })) << "Twenty turns are due in a second.";
    });
}

}  // namespace
}  // namespace hc
