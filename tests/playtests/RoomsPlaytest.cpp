// Tests that nobody can spoil a room for the others. Ann has no client, and acts faster than a person could.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using CommonFunction::GetConstString;
using enum msg::MsgID;
using enum msg::LeagueType;
using enum msg::RoomActionType;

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
    void MakeAnnsRoomRanked() {
        const msg::RoomActionReq change{
            .type = RAT_CHANGE_ROOM, .match_type = msg::MatchType::MT_NORMAL, .league_type = LT_QUALIFYING};
        ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, change, RoomActionRespID);
    }
    void FollowAnn(msg::LeagueType league) {
        OpenAnnsRoom(league);
        const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
        ann.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = RAT_INVITE, .user_info = guest});
        client.Tap("PopupMessage3/Window/OK");
        client.RunUntilShown(In("UIRoom"));
        client.RunUntilDelivered();
    }

    // Opens a room for one on one, in which Ann takes the other seat.
    void MeetOneOnOne() {
        Enter(1);
        OpenFromHall(client, "Room", "UIRoom");
        client.Tap("Modes/MT_BULLFIGHT");
        client.RunUntilGone("Away/Seat2", 1);
        client.RunUntilDelivered();
        JoinClient(ann);
    }
    // Somebody joins the room that is shown.
    void JoinClient(BarePlayer& guest) {
        const msg::JoinRoomReq join{.room_id = RunScript("return TopPanelManager:Current().id"),
                                    .invite_source = msg::RoomInviteSource::RIS_WORLD};
        guest.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
        client.RunUntilDelivered();
    }
    static void ChangeSides(BarePlayer& guest, uint32_t side) {
        const msg::RoomActionReq request{.type = RAT_CHANGE_POS,
                                         .pos_action = msg::RoomPostionAction{.dest_side = side}};
        guest.platform->Ask<msg::RoomActionResp>(RoomActionReqID, request, RoomActionRespID);
    }
    static void AskForClientsSeat(BarePlayer& rival) {
        const msg::RoomPostionAction seats{.dest_acc_id = MainPlayer::Instance().AccountID()};
        rival.platform->Ask<msg::RoomActionResp>(
            RoomActionReqID, msg::RoomActionReq{.type = RAT_CHANGE_POS, .pos_action = seats}, RoomActionRespID);
    }

    TestClient client;
    BarePlayer ann{"ann", [this] { client.Frame(); }};
};

TEST_F(rooms, HostHasHisSeatBeforeThePlatformAnswers) {
    Enter(1);
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    client.Tap(In("UIHall", "Ways/Room"));
    client.RunUntilShown(In("UIRoom"));
    for (int frame = 0; frame < 60; ++frame) {
        ASSERT_EQ(client.TextOf("Home/Seat1/Name"), MainPlayer::Instance().Name()) << frame;
        client.Frame();
    }
}

TEST_F(rooms, OnlyEmptySeatsAreSaidToGoToComputers) {
    MeetOneOnOne();
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Hint")));
    ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
    client.RunUntilShown(In("UIRoom", "Hint"), 1);
}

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
    MakeAnnsRoomRanked();
    client.RunUntilShown(In("UIHall"), 1);
    client.Run(0.5);
    client.Picture("room-is-ranked");
    EXPECT_NE(client.Tell().find(GetConstString("INVITEE_LEVEL_NOT_ENOUGH")), std::string::npos);
}

TEST_F(rooms, ChoiceOfRolesSaysThatMatchIsRanked) {
    Enter(3);
    FollowAnn(LT_ROOM);
    MakeAnnsRoomRanked();
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.Tap(In("MatchConfirm", "Window/OK"));
    ann.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed());
    client.RunUntilShown(In("UISelectRole"));
    client.Run(0.5);
    client.Picture("ranked-roles");
    EXPECT_EQ(client.TextOf(In("UISelectRole", "Title")), "Ranked · Choose your player");
}

TEST_F(rooms, TapOnModeCountsWhileGuestChangesSides) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    JoinClient(ann);
    client.FingerDown(0, client.PlaceOf(client.RunUntilShown("Modes/MT_BULLFIGHT")));
    client.Frame();
    ann.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = RAT_CHANGE_POS,
                                                           .pos_action = msg::RoomPostionAction{.dest_side = 0}});
    client.RunUntil([&] { return client.TextOf("Home/Seat2/Name") == ann.entry.info->name; }, 1, "her new seat");
    client.FingerUp(0);
    client.RunUntilGone("Home/Seat2", 1);
}

// ---- platforms that promise less than the stand-ins

bool IsFromClient(const standin::Line& line) {
    return std::to_string(line.player) == MainPlayer::Instance().AccountID();
}

// Fails the test if the player requests a room while he has one, or leaves one that he hasn't.
class OneRoomCheck {
public:
    explicit OneRoomCheck(TestServers& servers) {
        servers.meddler = [this](standin::Line& line, const Pack& request) {
            if (!IsFromClient(line)) return false;
            const bool enters = request.MessageID == CreateRoomReqID, leaves = request.MessageID == ExitRoomReqID;
            if (enters || leaves) {
                EXPECT_EQ(std::exchange(m_hasRoom, enters), leaves);
            }
            return refuses && refuses(line, request);
        };
    }
    std::function<bool(standin::Line& line, const Pack& request)> refuses;

private:
    bool m_hasRoom = false;
};

msg::RoomActionType ActionOf(const Pack& request) {
    return request.MessageID == RoomActionReqID ? request.Deserialize<msg::RoomActionReq>().type : RAT_INVALID;
}

TEST_F(rooms, ModeCanChangeOnPlatformThatCantChangeRooms) {
    Enter(1);
    OneRoomCheck check(client.servers());
    check.refuses = [](standin::Line& line, const Pack& request) {
        if (ActionOf(request) != RAT_CHANGE_ROOM) return false;
        line.Send(RoomActionRespID, msg::RoomActionResp{.result = standin::Code(msg::ErrorID::INVALID_OPERATION),
                                                        .type = RAT_CHANGE_ROOM});
        return true;
    };
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_MASSBALL");
    client.RunUntilGone("Away/Seat2", 1);
    client.RunUntilDelivered();
    JoinClient(ann);
    client.Tap("Modes/MT_BULLFIGHT");
    const auto invitation = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    EXPECT_EQ(invitation.type, RAT_NOTIFY_INVITE);
    EXPECT_EQ(invitation.match_type, msg::MatchType::MT_BULLFIGHT);
    client.Run(0.3);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

TEST_F(rooms, PlayerLeavesRoomAfterItsMatchWithoutNoticingMore) {
    client.servers().options.matchSeconds = 12;
    client.servers().Restart();
    Enter(1);
    OneRoomCheck check(client.servers());
    check.refuses = [](standin::Line& line, const Pack& request) {
        if (request.MessageID != ExitRoomReqID) return false;
        line.Send(ExitRoomRespID, msg::ExitRoomResp{.result = standin::Code(msg::ErrorID::INVALID_OPERATION)});
        return true;
    };
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap(In("UIRoom", "Start"));
    client.Tap("Ready");
    client.RunUntilShown(In("UIChallengeResult"), 300);
    EXPECT_TRUE(client.servers().Heard(ExitRoomReqID).empty());
    LeaveResults(client);
    client.RunUntilShown(In("UIHall"));
    EXPECT_EQ(client.servers().Heard(ExitRoomReqID).size(), 1u);
    OpenFromHall(client, "Squad", "UISquad");
    client.Tell();
    client.servers().Push(DestroyRoomID, msg::DestroyRoom{});
    client.Run(0.5);
    EXPECT_TRUE(client.IsShown(In("UISquad")));
    EXPECT_EQ(client.Tell().find("TipWithTween"), std::string::npos);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

TEST_F(rooms, OthersActionsDontAnswerAnInvitation) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.servers().Replace(RoomActionReqID, [](standin::Line& line, const Pack&) {
        line.Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_NOTIFY_SET_SCENE});
        line.Send(RoomActionRespID,
                  msg::RoomActionResp{.result = standin::Code(msg::ErrorID::FRIEND_IN_MATCH), .type = RAT_INVITE});
    });
    client.Tap("Away/Seat1");
    client.Type(In("RoomInvite", "Window/Name"), ann.entry.info->name);
    client.Press(Key::Return);
    client.RunUntilShown("PopupMessage", 2);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), GetConstString("FRIEND_IN_MATCH"));
    const auto request = Decode<msg::RoomActionReq>(client.servers().Heard(RoomActionReqID).back());
    EXPECT_EQ(request.user_info->acc_id, std::to_string(ann.id()));
}

// The platform keeps the guest's seat while he reconnects, and while he logs in again.
TEST_F(rooms, GuestReturnsToKeptSeatAndIsReadyAgain) {
    Enter(1);
    FollowAnn(LT_ROOM);
    const auto readyCount = [&] {
        return std::ranges::count_if(client.servers().Heard(RoomActionReqID), [](const std::string& body) {
            return Decode<msg::RoomActionReq>(body).type == RAT_READY;
        });
    };
    EXPECT_EQ(readyCount(), 1);
    const auto room = ann.platform->Ask<msg::NotifyRoomInfo>(GetRoomInfoID, msg::GetRoomInfo{}, NotifyRoomInfoID);
    client.servers().Replace(
        GetRoomInfoID, [room](standin::Line& line, const Pack&) { line.Send(NotifyRoomInfoID, room); }, 100);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([&] { return readyCount() == 2; }, 15, "the second time");
    EXPECT_TRUE(client.IsShown(In("UIRoom")));

    client.Restart();
    client.RunUntil([&] { return client.IsShown("FBLogin") || client.IsShown(In("UIRoom")); }, 30, "the login");
    if (!client.IsShown(In("UIRoom"))) LogIn(client);
    client.RunUntilShown(In("UIRoom"), 30);
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
    client.RunUntil([&] { return readyCount() == 3; }, 1, "the third time");
}

TEST_F(rooms, RemovedGuestGoesHome) {
    Enter(1);
    standin::Line* his = nullptr;
    bool isOut = false;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        if (!IsFromClient(line)) return false;
        his = &line;
        if (!isOut || request.MessageID != GetRoomInfoID) return false;
        line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{});
        return true;
    };
    FollowAnn(LT_ROOM);
    client.Tell();
    isOut = true;
    his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_NOTIFY_KICK});
    client.RunUntilShown(In("UIHall"), 1);
    client.RunUntilDelivered();
    EXPECT_NE(client.Tell().find(GetConstString("ROOM_LEFT")), std::string::npos);
}

// ---- changing places

TEST_F(rooms, RivalsChangePlacesIfBothAgree) {
    MeetOneOnOne();
    const std::string me = MainPlayer::Instance().Name();
    client.Tell();
    client.Tap(In("UIRoom", "Swap"));
    client.Run(0.3);
    client.Picture("swap-full");
    EXPECT_NE(client.Tell().find(GetConstString("ROOM_SWAP_FULL")), std::string::npos);

    // She declines.
    client.Tap("Away/Seat1");
    const auto question = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    EXPECT_EQ(question.type, RAT_NOTIFY_CHANGE_POS);
    const auto answer = [&](msg::RoomActionType type) {
        const msg::RoomPostionAction seats{.dest_acc_id = question.user_info->acc_id};
        ann.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = type, .pos_action = seats});
    };
    answer(RAT_CANCEL_CHANGE_POS);
    client.RunUntilDelivered();
    EXPECT_NE(client.Tell().find(Format(GetConstString("ROOM_SWAP_REFUSED"), ann.entry.info->name)), std::string::npos);
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), me);

    // She asks, and he agrees.
    answer(RAT_CHANGE_POS);
    client.RunUntilShown("PopupMessage1", 1);
    client.Run(0.3);
    client.Picture("swap-question");
    client.Tap("PopupMessage1/Window/OK");
    client.RunUntil([&] { return client.TextOf("Away/Seat1/Name") == me; }, 1, "his new side");
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
}

// Ann and Bob, on the other side, ask the player to change places with them.
class twoRivals : public rooms {
protected:
    twoRivals() {
        Enter(1);
        bob.LogIn();
        OpenFromHall(client, "Room", "UIRoom");
        client.RunUntilDelivered();
        for (BarePlayer* const rival : {&ann, &bob}) {
            JoinClient(*rival);
            ChangeSides(*rival, 1);
        }
        client.RunUntilDelivered();
        for (BarePlayer* const rival : {&ann, &bob}) {
            rival->platform->Forget();
            AskForClientsSeat(*rival);
            client.RunUntilDelivered();
        }
    }
    void AwaitQuestion(const BarePlayer& rival) {
        const std::string question = Format(GetConstString("ROOM_SWAP_QUESTION"), rival.entry.info->name);
        client.RunUntil(
            [&] {
                return client.IsShown("PopupMessage1") && client.TextOf("PopupMessage1/Window/Message") == question;
            },
            1, question);
        client.Run(0.5);
    }
    static msg::RoomActionType AnswerTo(BarePlayer& rival) {
        return rival.platform->Await<msg::RoomActionResp>(RoomActionRespID).type;
    }

    BarePlayer bob{"bob", [this] { client.Frame(); }};
};

TEST_F(twoRivals, GetAnAnswerOneAfterTheOther) {
    AwaitQuestion(ann);
    client.Tap("PopupMessage1/Window/Cancel");
    EXPECT_EQ(AnswerTo(ann), RAT_NOTIFY_CANCEL_CHANGE_POS);
    AwaitQuestion(bob);
    client.Tap("PopupMessage1/Window/OK");
    EXPECT_EQ(AnswerTo(bob), RAT_NOTIFY_CONFIRM_CHANGE_POS);
}

TEST_F(twoRivals, SecondIsDeclinedIfFirstGetsTheSeat) {
    AwaitQuestion(ann);
    client.Tap("PopupMessage1/Window/OK");
    EXPECT_EQ(AnswerTo(ann), RAT_NOTIFY_CONFIRM_CHANGE_POS);
    EXPECT_EQ(AnswerTo(bob), RAT_NOTIFY_CANCEL_CHANGE_POS);
    client.Run(0.5);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

TEST_F(twoRivals, QuestionOfRivalWhoChangesSidesGoesAway) {
    AwaitQuestion(ann);
    ChangeSides(ann, 0);
    AwaitQuestion(bob);
    ChangeSides(bob, 0);
    client.RunUntilGone("PopupMessage1", 1);
}

TEST_F(rooms, QuestionClosesWithRoom) {
    Enter(1);
    FollowAnn(LT_ROOM);
    AskForClientsSeat(ann);
    client.RunUntilShown("PopupMessage1", 1);
    ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
    client.RunUntilShown(In("UIHall"));
    client.Run(0.3);
    client.Picture("hall-after-question");
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

TEST_F(rooms, UnansweredQuestionDoesntCoverTheChoiceOfRoles) {
    MeetOneOnOne();
    AskForClientsSeat(ann);
    client.RunUntilShown("PopupMessage1", 1);
    RunScript("TopPanelManager:Current().search:Start()");
    client.RunUntilShown(In("UISelectRole"), 5);
    client.Run(0.3);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

TEST_F(rooms, QuestionHasButtonsEvenIfNameBeginsWithBracket) {
    MeetOneOnOne();
    RunScript(R"(Net.Message(MsgID.RoomActionRespID):Raise{
        type = RoomActionType.RAT_NOTIFY_CHANGE_POS,
        user_info = {acc_id = "7", name = "[Pier] Bob"},
        pos_action = {dest_acc_id = MainPlayer.Instance.AccountID, source_side = 2, source_pos = 1}})");
    client.RunUntilShown("PopupMessage1/Window/OK", 1);
}

TEST_F(rooms, EndOfQuestionLeavesOtherMessagesOpen) {
    MeetOneOnOne();
    AskForClientsSeat(ann);
    client.RunUntilShown("PopupMessage1", 1);
    client.Run(0.5);
    RunScript("CommonFunction.ShowPopupMsg('Other question', nil, function() end, function() end)");
    ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
    client.RunUntilDelivered();
    client.Run(0.5);
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"), "Other question");
}

}  // namespace
}  // namespace hc
