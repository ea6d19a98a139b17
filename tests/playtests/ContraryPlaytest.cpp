// Servers that answer in another order than ours. Any playtest runs over some with `--contrary SEED`; here are the orders
// that have cost somebody something, each as its own case.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/practice/guide/GuideSystem.h"
#include "schema/msg/Equipment.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

// These come after whatever else the platform says.
TestSetup Late(std::initializer_list<msg::MsgID> messages, bool isNewcomer = false) {
    TestSetup setup;
    // Only a newcomer goes through the introduction, in which he names his club.
    setup.servers.skipsIntroduction = !isNewcomer;
    for (const msg::MsgID id : messages) setup.servers.contrary.late[id] = 2s;
    return setup;
}

// Both messages lag by two seconds, so the hall may open before the squad is known. The wait for
// the third player's name lasts five seconds and so covers the delay.
TEST(contrary, ANewcomersSquadMayBeToldInTheHall) {
    TestClient client(Late({UpdateFightRoleID, InviteRoleRespID}, true));
    SkipToWelcome(client);
    client.Type("Form/Name", "Gulls");
    client.Tap("Form/Start");
    client.RunUntilShown(In("UIHall"));
    OpenFromHall(client, "Squad", "UISquad");
    client.RunUntilShown(In("UISquad", "Content/Places/3AI/Name"), 5);
    StartOfflineMatch(client, {.roles = {}});
}

// The name is read before the drag, because afterwards that place may show somebody else. The swap
// must be visible within three seconds, one more than the update's delay, and the first role in
// the squad must then be the captain.
TEST(contrary, ASquadMayBeToldAfterItsAnswer) {
    TestClient client(Late({UpdateFightRoleID}));
    EnterHall(client);
    OpenFromHall(client, "Squad", "UISquad");
    const std::string second = client.TextOf("Places/2AI/Name");
    client.Drag(client.PlaceOf(client.RunUntilShown("Places/2AI")),
                client.PlaceOf(client.RunUntilShown("Places/1Player")));
    client.RunUntil([&] { return client.TextOf("Places/1Player/Name") == second; }, 3, "the new squad");
    EXPECT_EQ(MainPlayer::Instance().CaptainID(), MainPlayer::Instance().SquadInfo.front().role_id);
}

constexpr uint32_t kStripedShirt = 5022, kCap = 5011;

// Each round has a client of its own and delays one of the two messages: first the goods come
// after the response, then the response after the goods. The shirt must end up worn in both.
TEST(contrary, ClothesMayComeAfterTheyArePaid) {
    for (const msg::MsgID late : {UpdateGoodsID, BuyStoreGoodsRespID}) {
        TestClient client(Late({late}));
        EnterHall(client);
        OpenFromHall(client, "Fashion", "UIFashion");
        client.Tap(Format("Offer{0}", kStripedShirt));
        client.Tap(In("UIFashion", "Act"));
        client.Tap(In("FashionBuy_selectTime", "buyBtn"));
        client.RunUntilShown(Format("Offer{0}/Worn", kStripedShirt), 5);
        const msg::RoleInfo* const role = client.servers().account().FindRole(MainPlayer::Instance().CaptainID());
        // The badge shows only what the client believes. This checks that the servers' account
        // wears the shirt as well.
        EXPECT_EQ(role->fashion_slot_info.at(0).goods_id, kStripedShirt);
    }
}

}  // namespace
}  // namespace hc
