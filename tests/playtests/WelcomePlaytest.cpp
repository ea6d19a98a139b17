// A new player names his club and chooses his captain, on platforms that confirm this in different ways, or not at all.
#include <gtest/gtest.h>

#include <functional>

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/session/login/PlatNetwork.h"
#include "schema/msg/AccountValues.h"
#include "schema/msg/Login.h"
#include "schema/msg/Roles.h"
#include "standin/accounts/Account.h"
#include "standin/platform/Platform.h"
#include "standin/platform/RequestHandlers.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using standin::Line;

// A new player who has to choose.
struct NamelessPlayer {
    NamelessPlayer() {
        SkipToWelcome(client);
        client.servers().standIns().WithPlatform([this](standin::Platform& each) { platform = &each; });
    }

    // The list holds the requests heard so far, also those from before a test's first step, so
    // tests take this count early and compare later ones with it.
    size_t CountEntries() { return client.servers().Heard(EnterPlatID).size(); }
    // Stores a captain in the account without a message to the client. Returns him.
    msg::RoleInfo GiveCaptain(standin::PlayerId player) const {
        // SkipIntroduction works on this local account through the context, so its result reaches
        // the store only with the Save after it.
        standin::Account account = platform->Look(player);
        standin::RequestContext context{*platform, platform->tables, account};
        standin::SkipIntroduction(context);
        platform->store.Save(account.info);
        // There is no check for null: this relies on SkipIntroduction having left main_role_id at
        // a role that the account has. The role is copied, as the account ends with this method.
        return *account.FindRole(account.info.main_role_id);
    }

    TestClient client{{.servers = {.hashRounds = 10, .seed = 1}}};
    standin::Platform* platform = nullptr;
};

// Friends must type this name, and it can't be changed.
TEST(welcome, PlayerLearnsThatHisNameIsForGood) {
    NamelessPlayer player;
    EXPECT_NE(player.client.TextOf("Form/Second").find("you keep this name"), std::string::npos);
}

// Other login servers may have longer numbers, or none.
TEST(welcome, AccountNumberOfAnySizeSelectsACaptain) {
    NamelessPlayer player;
    // The third number is 2^64 - 3. It fits into 64 bits only without a sign, so reading it as a
    // signed number would fail here.
    for (const auto& [number, captain] : std::initializer_list<std::pair<const char*, const char*>>{
             {"5", "Beacon"}, {"6", "Needle"}, {"18446744073709551613", "Juniper"}, {"", "Beacon"}}) {
        // The number has to be saved before the screen is closed and shown again, since the screen
        // that is already open was set up with the previous one.
        PlatNetwork::Instance().SaveCDKeyRespResult({.account_id = number});
        RunScript("TopPanelManager:CloseAll() TopPanelManager:ShowPanel('UIWelcome')");
        player.client.Frame();
        EXPECT_TRUE(player.client.TextOf("Form/Role").starts_with(captain)) << number;
    }
}

// The platform refuses a second name, as it may.
TEST(welcome, NameWhoseConfirmationIsLostIsntSentAgain) {
    NamelessPlayer player;
    TestClient& client = player.client;
    const size_t entries = player.CountEntries();
    // The name is stored before the line is cut, so the platform knows it while the client gets no
    // answer. Refuse is set up only now: the first request has to succeed on the platform, and
    // later ones have to fail.
    client.servers().Replace(CreateTeamID, [&](Line& line, const Pack& request) {
        player.platform->Change(line.player, [&](standin::RequestContext& context) {
            context.account.info.name = request.Deserialize<msg::CreateTeam>().name;
        });
        line.HangUp();
        client.servers().Refuse<msg::CreateTeamResp>(CreateTeamID, CreateTeamRespID, msg::ErrorID::FAILED, 100);
    });
    client.Type("Form/Name", "Sea Gulls");
    client.Tap("Form/Start");
    // The client enters again by itself after the lost line. Typing has to wait until this is over
    // and the loading sign is gone.
    client.RunUntil([&] { return player.CountEntries() == entries + 1; }, 10, "a new entry");
    client.RunUntilGone("NetLoading");

    // A different name shows which one wins: after the refusal the field must return to the stored
    // name, not keep the one just typed.
    client.Type("Form/Name", "Terns");
    client.Tap("Form/Start");
    client.RunUntilShown("PopupMessage");
    client.Tap("PopupMessage/Window/OK");
    EXPECT_EQ(client.TextOf("Form/Name"), "Sea Gulls");
    client.Restart();
    client.RunUntilShown(In("UIWelcome"), 30);
    EXPECT_EQ(client.TextOf("Form/Name"), "Sea Gulls");
    client.Tap("Form/Start");
    client.RunUntilShown(In("UIHall"), 20);
    // These are the lost request for Sea Gulls and the refused one for Terns. Start after the
    // restart must lead to the hall without a third.
    EXPECT_EQ(client.servers().Heard(CreateTeamID).size(), 2u);
}

// In each round the platform stores the captain in the same way, and only its answer differs. An
// answer without the role's data forces the client to enter once more to fetch it. With 3 entries
// before, there must be 4 after the first two confirmations, and still 3 after the last.
TEST(welcome, PlayerGoesOnHoweverHisCaptainIsConfirmed) {
    struct Confirmation {
        const char* name;
        std::function<void(Line&, const msg::RoleInfo& captain)> send;
        size_t entries;  // entries that the client needs to receive the captain
    };
    const Confirmation confirmations[] = {
        {"none", [](Line&, const msg::RoleInfo&) {}, 1},
        {"without the role",
         [](Line& line, const msg::RoleInfo& captain) {
             // This names the captain by his id only, so the client still lacks his data.
             line.Send(SetMainRoleDataRespID, msg::SetMainRoleDataResp{.main_role_id = captain.id});
         },
         1},
        {"with the role",
         [](Line& line, const msg::RoleInfo& captain) {
             // The whole role is in this message, which is why no further entry is expected.
             line.Send(InviteRoleRespID, msg::InviteRoleResp{.role = captain, .main_role_id = captain.id});
         },
         0},
    };
    for (const Confirmation& confirmation : confirmations) {
        SCOPED_TRACE(confirmation.name);
        // Each round needs an account that has neither a name nor a captain yet.
        NamelessPlayer player;
        TestClient& client = player.client;
        const size_t entries = player.CountEntries();
        // The handler fills this in when the request arrives, and the checks at the end of the
        // round compare the client with it.
        msg::RoleInfo captain;
        client.servers().Replace(CreateCaptainID, [&](Line& line, const Pack&) {
            captain = player.GiveCaptain(line.player);
            confirmation.send(line, captain);
        });
        client.Type("Form/Name", "Sea Gulls");
        client.Tell();
        client.Tap("Form/Start");
        client.RunUntilShown(In("UIHall"), 20);
        // Reaching the hall isn't enough: the player mustn't be told of a timeout on the way, even
        // if no answer came.
        EXPECT_EQ(client.Tell().find(CommonFunction::GetConstString("WT_RSP_TIMEOUT")), std::string::npos);
        EXPECT_EQ(player.CountEntries(), entries + confirmation.entries);
        const MainPlayer& account = MainPlayer::Instance();
        // The client keeps the captain in several places. All must agree, whichever message or
        // entry brought him.
        EXPECT_EQ(account.MasterID(), captain.id);
        EXPECT_EQ(account.CaptainID(), captain.id);
        EXPECT_EQ(account.GetFightRole(msg::FightStatus::FS_MAIN), captain.id);
    }
}

// A slow platform creates the captain only after the client has entered again, and then refuses a second one.
TEST(welcome, PlayerGoesOnAfterHisCaptainWasCreatedLate) {
    NamelessPlayer player;
    TestClient& client = player.client;
    const size_t entries = player.CountEntries();
    // The request is heard but neither answered nor carried out, so the account has no captain yet
    // when the client enters again.
    client.servers().Swallow(CreateCaptainID);
    client.Type("Form/Name", "Sea Gulls");
    client.Tap("Form/Start");
    client.RunUntil([&] { return player.CountEntries() == entries + 1; }, 10, "a new entry");
    client.RunUntilGone("NetLoading");
    // This must come after the new entry. Otherwise that entry would already bring the captain,
    // and the client would have no reason to ask for a second one.
    player.GiveCaptain(client.servers().player());
    client.Tap("Form/Start");
    client.RunUntilShown(In("UIHall"), 20);
    // One is the swallowed request, the other comes from the second tap on Start.
    EXPECT_EQ(client.servers().Heard(CreateCaptainID).size(), 2u);
}

}  // namespace
}  // namespace hc
