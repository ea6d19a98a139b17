// Tests that nobody can spoil a room for the others. Ann has no client, and acts faster than a person could.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using CommonFunction::GetConstString;
using enum msg::MsgID;
using enum msg::LeagueType;

class rooms : public testing::Test {
protected:
    void Enter(uint32_t level) {
        EnterHall(client);
        client.servers().Change([level](standin::Account& account) { account.info.level = level; });
        CloseLevelUp(client);
        ann.LogIn();
    }
    void OpenAnnsRoom(msg::LeagueType league) {
        const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_NORMAL, .league_type = league};
        ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
    }
    void FollowAnn(msg::LeagueType league) {
        OpenAnnsRoom(league);
        const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
        ann.platform->Send(RoomActionReqID,
                           msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
        client.Tap("PopupMessage3/Window/OK");
        client.RunUntilShown(In("UIRoom"));
        client.RunUntilDelivered();
    }

    TestClient client;
    BarePlayer ann{"ann", [this] { client.Frame(); }};
};

TEST_F(rooms, GuestCanLeaveDuringSearch) {
    Enter(3);
    FollowAnn(LT_QUALIFYING);
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UIRoom", "Search"));
    client.Run(0.2);
    client.Picture("search");
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("UIHall"), 1);
    EXPECT_EQ(RunScript("return LuaHelper.GameState == GameSystemSate.GAME_STATE_HOME"), "true");
    client.Run(5);
    EXPECT_TRUE(client.IsShown(In("UIHall"))) << "Ann plays without him.";
}

TEST_F(rooms, GuestBelowLevelLeavesRoomThatBecomesRanked) {
    Enter(1);
    FollowAnn(LT_ROOM);
    client.Tell();
    OpenAnnsRoom(LT_QUALIFYING);
    client.RunUntilShown(In("UIHall"), 1);
    client.Run(0.5);
    client.Picture("room-is-ranked");
    EXPECT_NE(client.Tell().find(GetConstString("INVITEE_LEVEL_NOT_ENOUGH")), std::string::npos);
}

TEST_F(rooms, ChoiceOfRolesSaysThatMatchIsRanked) {
    Enter(3);
    FollowAnn(LT_ROOM);
    OpenAnnsRoom(LT_QUALIFYING);
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UISelectRole"));
    client.Run(0.5);
    client.Picture("ranked-roles");
    EXPECT_EQ(client.TextOf(In("UISelectRole", "Title")), "Ranked · Choose your player");
}

TEST_F(rooms, TapOnModeCountsWhileGuestChangesSides) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    const msg::JoinRoomReq join{.room_id = RunScript("return TopPanelManager:Current().id"),
                                .invite_source = msg::RoomInviteSource::RIS_WORLD};
    ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
    client.RunUntilDelivered();
    client.FingerDown(0, client.PlaceOf(client.RunUntilShown("Modes/MT_BULLFIGHT")));
    client.Frame();
    ann.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = msg::RoomActionType::RAT_CHANGE_POS});
    client.RunUntil([&] { return client.TextOf("Home/Seat2/Name") == ann.entry.info->name; }, 1, "her new seat");
    client.FingerUp(0);
    client.RunUntilGone("Home/Seat2", 1);
}

}  // namespace
}  // namespace hc
