// Tests that nobody can spoil a room for the others. Ann has no client, and acts faster than a person could.
#include <gtest/gtest.h>

#include <set>

#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Popups.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Friends.h"
#include "schema/msg/MatchTurns.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/World.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using CommonFunction::GetConstString;
using enum msg::MsgID;
using enum msg::LeagueType;
using enum msg::RoomActionType;
using enum msg::RoomUserState;

// The player uses the real client, while Ann sends bare messages over her own connection. Tests
// call Enter first, which logs both in. Ask waits for the answer of the platform, and Send
// doesn't, so after Send a test has to wait for the effect. The client is declared before Ann,
// because her callback runs its frames.
class rooms : public testing::Test {
protected:
    // The level is set before Ann logs in, while the player's account is the one that was used
    // last. Ranked rooms need level 3, so tests choose 1 or 3 by what they want to allow.
    void Enter(uint32_t level) {
        EnterHall(client);
        client.servers().Change([level](standin::Account& account) { account.info.level = level; });
        CloseLevelUp(client);
        ann.LogIn();
    }
    // Returns after the answer, so the room exists when the host goes on to invite somebody.
    static void OpenRoomOf(BarePlayer& host, msg::LeagueType league) {
        const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_NORMAL, .league_type = league};
        host.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
    }
    void OpenAnnsRoom(msg::LeagueType league) { OpenRoomOf(ann, league); }
    // The mode stays the same. What makes the room ranked is the kind of league, LT_QUALIFYING
    // instead of LT_ROOM.
    void MakeAnnsRoomRanked() {
        const msg::RoomActionReq change{
            .type = RAT_CHANGE_ROOM, .match_type = msg::MatchType::MT_NORMAL, .league_type = LT_QUALIFYING};
        ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, change, RoomActionRespID);
    }
    // Doesn't wait for the answer, so that a test can await it itself and look at its result.
    static void LetInvite(BarePlayer& host) {
        const msg::UserInfo guest{.acc_id = MainPlayer::Instance().AccountID()};
        host.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = RAT_INVITE, .user_info = guest});
    }
    void LetAnnInvite() { LetInvite(ann); }
    // Ann opens a room and the player accepts her invitation on his screen. The last step lets the
    // messages arrive that follow on joining, such as the description of the room and his report
    // that he is ready.
    void FollowAnn(msg::LeagueType league) {
        OpenAnnsRoom(league);
        LetAnnInvite();
        client.Tap("PopupMessage3/Window/OK");
        client.RunUntilShown(In("UIRoom"));
        client.RunUntilDelivered();
    }

    // Opens a room for one on one, in which Ann takes the other seat.
    void MeetOneOnOne() {
        Enter(1);
        OpenFromHall(client, "Room", "UIRoom");
        client.Tap("Modes/MT_BULLFIGHT");
        // One on one has a single seat on each side, so the second seat disappears when the mode
        // has changed. Many tests use this as the sign.
        client.RunUntilGone("Away/Seat2", 1);
        // Ann joins by the id that the client shows, so the change must be complete on both sides
        // before she reads it.
        client.RunUntilDelivered();
        JoinClient(ann);
    }
    // Somebody joins the room that is shown.
    void JoinClient(BarePlayer& guest) {
        // The id comes from the panel on top, so the room must be open on the screen. No
        // invitation is needed.
        const msg::JoinRoomReq join{.room_id = RunScript("return TopPanelManager:Current().id"),
                                    .invite_source = msg::RoomInviteSource::RIS_WORLD};
        guest.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
        client.RunUntilDelivered();
    }
    // Lets time pass. Ann stays online.
    void LetAnnWait(double seconds) {
        // Each round sends one heartbeat and runs for 10 s, so times are rounded up: 31 takes 40
        // s, and 6 takes 10 s.
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end; client.Run(10))
            ann.platform->Send(HeartbeatID, msg::Heartbeat{});
    }
    // Invites somebody to the room that is shown. Its host taps an empty seat.
    void Invite(const BarePlayer& guest, const char* seat = "Away/Seat1") {
        // Goes the way of a real host: he taps the seat, types the name and confirms with the
        // return key. The window closes when the name has been found, so the invitation is on its
        // way after this.
        client.Tap(seat);
        client.Type(In("RoomInvite", "Window/Name"), guest.entry.info->name);
        client.Press(Key::Return);
        client.RunUntilGone(In("RoomInvite"), 2);
    }
    void InviteAnn() { Invite(ann); }
    // Returns the question that the host must answer before the room does what he has tapped; empty if there is none.
    std::string QuestionAfterTapOn(const char* button) {
        // The tap is real. If no question comes up, the room has already done what the button
        // says, such as starting the match or leaving. Half a second gives the question time to
        // appear.
        client.Tap(In("UIRoom", button));
        client.Run(0.5);
        return client.IsShown("HostQuestion") ? client.TextOf("HostQuestion/Window/Message") : "";
    }
    // Returns how many requests of this type the servers have received.
    size_t CountOf(msg::MsgID request) { return client.servers().Heard(request).size(); }
    int64_t CountOf(msg::RoomActionType action) {
        // Room actions share one message, so the body must be decoded to tell an invitation from a
        // report that somebody is ready.
        return std::ranges::count_if(client.servers().Heard(RoomActionReqID), [=](const std::string& body) {
            return Decode<msg::RoomActionReq>(body).type == action;
        });
    }
    // The platform lets the player choose his role. He must have entered last.
    void OfferRoles() {
        // Names no line, so it goes to whoever entered last. If Ann had entered after him, she
        // would get the offer.
        client.servers().Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.match_type = msg::MatchType::MT_BULLFIGHT,
                                                                      .league_type = LT_ROOM,
                                                                      .time = 20,
                                                                      .role_list = {1001, 1005}});
        client.RunUntilShown(In("UISelectRole"), 1);
    }
    // Side 0 is home and side 1 is away. The platform picks the seat there.
    static void ChangeSides(BarePlayer& guest, uint32_t side) {
        const msg::RoomActionReq request{.type = RAT_CHANGE_POS,
                                         .pos_action = msg::RoomPostionAction{.dest_side = side}};
        guest.platform->Ask<msg::RoomActionResp>(RoomActionReqID, request, RoomActionRespID);
    }
    // This is the same action as a change of sides, but it names the person in the seat instead of
    // a side. So the platform has to ask him first.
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
    // The delay begins after the login, so it slows down nothing but the request for the room.
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    client.Tap(In("UIHall", "Ways/Room"));
    client.RunUntilShown(In("UIRoom"));
    for (int frame = 0; frame < 60; ++frame) {
        // Checked in each of 60 frames, because a name that is missing for a single frame, before
        // or when the answer arrives, would be seen as a flicker.
        ASSERT_EQ(client.TextOf("Home/Seat1/Name"), MainPlayer::Instance().Name()) << frame;
        client.Frame();
    }
}

TEST_F(rooms, OnlyEmptySeatsAreSaidToGoToComputers) {
    MeetOneOnOne();
    // With one seat on each side and Ann in hers, no seat is left for a computer. When she leaves,
    // the hint must come back.
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Hint")));
    ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
    client.RunUntilShown(In("UIRoom", "Hint"), 1);
}

// Otherwise players could only read them for a moment, while the match loads.
TEST_F(rooms, HostAndGuestReadRulesOfSpecialModes) {
    using enum msg::MatchType;
    Enter(1);
    // Joins the texts of both parts that are visible. So "VS" passes only if no rules are shown
    // beside it, and rules pass only without "VS".
    const auto expect = [this](const std::string& text) {
        client.RunUntilDelivered();
        std::string shown;
        for (const char* const part : {"Versus", "Rules"}) {
            if (client.IsShown(In("UIRoom", part))) shown += client.TextOf(In("UIRoom", part));
        }
        EXPECT_EQ(shown, text);
    };
    // The name of the mode is part of the key, as in MATCH_RULE_MT_BULLFIGHT.
    const auto expectRules = [&](msg::MatchType mode) { expect(GetConstString("MATCH_RULE_" + EnumText(mode))); };

    OpenFromHall(client, "Room", "UIRoom");
    expect("VS");
    // The client goes straight from one special mode to the next, so the rules of the last one
    // must be replaced each time.
    for (const msg::MatchType mode : {MT_BULLFIGHT, MT_MASSBALL, MT_GRABZONE, MT_GRABPOINT}) {
        client.Tap("Modes/" + EnumText(mode));
        expectRules(mode);
        client.Picture("rules-" + EnumText(mode));
    }
    // After the special modes, the ordinary one must take the rules away again.
    client.Tap("Modes/MT_NORMAL");
    expect("VS");
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("UIHall"));

    // Now Ann is the host, so the player hears of the mode from the platform instead of choosing
    // it himself.
    const auto changeAnnsRoom = [this](msg::MatchType mode) {
        const msg::RoomActionReq change{.type = RAT_CHANGE_ROOM, .match_type = mode, .league_type = LT_ROOM};
        ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, change, RoomActionRespID);
    };
    FollowAnn(LT_ROOM);
    expect("VS");
    changeAnnsRoom(MT_GRABPOINT);
    expectRules(MT_GRABPOINT);
    client.Picture("rules-guest");

    // Other servers may have a mode without such a text.
    const msg::RoomInfo room{.id = RunScript("return TopPanelManager:Current().id")};
    // Ann changes to one on one, but the answer to the client's question names a mode that has no
    // rules. It has the id of the shown room, so the client takes it for a description of that
    // room.
    client.servers().Replace(GetRoomInfoID, [&](standin::Line& line, const Pack&) {
        line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{MT_ULTIMATE21, LT_ROOM, room});
    });
    changeAnnsRoom(MT_BULLFIGHT);
    expect("VS");
}

TEST_F(rooms, RankedHasLockUntilItsLevel) {
    EnterHall(client);
    // The levels on both sides of the limit: the lock is there at 2 and gone at 3.
    for (const uint32_t level : {2, 3}) {
        client.servers().Change([level](standin::Account& account) { account.info.level = level; });
        CloseLevelUp(client);
        OpenFromHall(client, "Room", "UIRoom");
        client.RunUntilDelivered();
        client.Picture(Format("ranked-at-level-{0}", level));
        EXPECT_EQ(client.IsShown(In("UIRoom", "Ranked/Lock")), level < 3);
        client.Tap(In("UIRoom", "Back"));
        client.RunUntilShown(In("UIHall"));
    }
}

TEST_F(rooms, GuestCanLeaveDuringSearch) {
    // At a lower level he couldn't be in a ranked room at all.
    Enter(3);
    FollowAnn(LT_QUALIFYING);
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UIRoom", "Search"));
    client.Run(0.2);
    client.Picture("search");
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("UIHall"), 1);
    // The panel alone doesn't prove it. The state of the game must also have left the search, or
    // the client would still act as if it were in a room.
    EXPECT_EQ(RunScript("return LuaHelper.GameState == GameSystemSate.GAME_STATE_HOME"), "true");
    // Gives the match that Ann is looking for time to start, which must not take him along.
    client.Run(5);
    EXPECT_TRUE(client.IsShown(In("UIHall"))) << "Ann plays without him.";
}

TEST_F(rooms, GuestBelowLevelLeavesRoomThatBecomesRanked) {
    // Level 1 is enough for an ordinary room, but not for what Ann turns it into.
    Enter(1);
    FollowAnn(LT_ROOM);
    // Empties the record, so that the text found below was shown after the change.
    client.Tell();
    MakeAnnsRoomRanked();
    client.RunUntilShown(In("UIHall"), 1);
    client.Run(0.5);
    client.Picture("room-is-ranked");
    EXPECT_NE(client.Tell().find(GetConstString("INVITEE_LEVEL_NOT_ENOUGH")), std::string::npos);
}

TEST_F(rooms, ChoiceOfRolesSaysThatMatchIsRanked) {
    // Level 3, or he would be sent home when the room becomes ranked.
    Enter(3);
    FollowAnn(LT_ROOM);
    MakeAnnsRoomRanked();
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    // A ranked match must be confirmed by both. The player does so in the window, and Ann by
    // message.
    client.Tap(In("MatchConfirm", "Window/OK"));
    ann.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed());
    client.RunUntilShown(In("UISelectRole"));
    client.Run(0.5);
    client.Picture("ranked-roles");
    EXPECT_EQ(client.TextOf(In("UISelectRole", "Title")), "Ranked · Choose your player");
}

TEST_F(rooms, RivalReadsApologyInOneOnOne) {
    MeetOneOnOne();
    client.Tap(In("UIRoom", "Start"));
    client.Tap(In("UISelectRole", "Ready"));
    const auto offer = ann.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
    // Ann takes the first role that she is offered. She needs no particular one, but the match
    // waits for her choice.
    ann.platform->Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
    client.RunUntil([&] { return CountOf(GameBeginReqID) > 0; }, 30, "the request to begin");
    // Ann has no client that could load the match, so she repeats the request with which the
    // player's client has reported that it can begin.
    ann.platform->Send(GameBeginReqID, Decode<msg::GameBeginReq>(client.servers().Heard(GameBeginReqID).back()));
    RunUntilPlaying(client);
    client.Tap("ButtonTalk");
    client.RunUntilShown("Grid/Message1");
    // The place of the entry in the list isn't fixed here, so the test looks for its text.
    int entry = 1;
    while (client.TextOf(Format("Grid/Message{0}", entry)) != "Sorry") ++entry;
    client.Tap(Format("Grid/Message{0}", entry));
    // Ann gets a number instead of a text. Both clients must mean the same by it, so it is
    // compared too.
    EXPECT_EQ(ann.platform->Await<msg::InstructionBroadcast>(InstructionBroadcastID).id, 8u);
}

TEST_F(rooms, TapOnModeCountsWhileGuestChangesSides) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    JoinClient(ann);
    // The tap is split into its parts, so that the room can change while the finger is down. The
    // tap must count although the seats are drawn anew under it.
    client.FingerDown(0, client.PlaceOf(client.RunUntilShown("Modes/MT_BULLFIGHT")));
    client.Frame();
    ann.platform->Send(RoomActionReqID, msg::RoomActionReq{.type = RAT_CHANGE_POS,
                                                           .pos_action = msg::RoomPostionAction{.dest_side = 0}});
    // Waits until her move is visible, since the test would prove nothing if the finger went up
    // before.
    client.RunUntil([&] { return client.TextOf("Home/Seat2/Name") == ann.entry.info->name; }, 1, "her new seat");
    client.FingerUp(0);
    // One on one has no second seat, even though Ann was sitting in this one.
    client.RunUntilGone("Home/Seat2", 1);
}

TEST_F(rooms, TapOnSeatCountsWhileFriendTakesAnother) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    // He presses a seat that stays free. Ann then takes one on the other side, which also updates
    // the whole room.
    client.FingerDown(0, client.PlaceOf(client.RunUntilShown("Home/Seat3")));
    client.Frame();
    JoinClient(ann);
    client.RunUntilDelivered();
    EXPECT_EQ(client.TextOf("Away/Seat1/Name"), ann.entry.info->name);
    client.FingerUp(0);
    // The window opens although the person next to him has changed between press and release.
    client.RunUntilShown(In("RoomInvite"), 1);
}

// ---- invitations

// While the player is away from his screen, Ann opens one room after the other, and invites him to each. Carl's
// invitation waits behind hers.
TEST_F(rooms, LastInvitationOfAHostReplacesHerEarlierOnes) {
    // Carl gives the queue a second host, so that a new invitation of Ann must replace hers
    // without touching or falling behind his.
    BarePlayer carl("carl", [this] { client.Frame(); });
    Enter(1);
    // Each new room of Ann makes her earlier ones useless. If the client kept the first
    // invitation, accepting it would lead nowhere.
    for (int times = 0; times < 4; ++times) {
        OpenAnnsRoom(LT_ROOM);
        LetAnnInvite();
        LetAnnWait(31);  // before that, the stand-ins refuse to invite him again
        // Carl invites him once, in the first round. His invitation is therefore older than the
        // last three of Ann.
        if (times == 0) {
            carl.LogIn();
            OpenRoomOf(carl, LT_ROOM);
            LetInvite(carl);
        }
    }
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntilShown(In("UIRoom"), 5);
    client.RunUntilDelivered();
    // Ann at home shows two things: her invitation was still in front of Carl's, and it led to a
    // room that exists.
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
}

// Ann and Carl invite the player while a guide of the hall is running.
TEST_F(rooms, InvitationsWaitForEndOfGuide) {
    constexpr uint32_t kPractice = 1003;
    BarePlayer carl("carl", [this] { client.Frame(); });
    Enter(1);
    carl.LogIn();
    // A completed guide might not begin, so it is marked as open first.
    MainPlayer::Instance().SetGuideUnCompleted(kPractice);
    GuideSystem::Instance().ReqBeginGuide(kPractice, true);
    client.RunUntilShown(In("GuideTip"), 1);
    // Ann is first, so hers is the invitation that must appear when the guide is over.
    for (BarePlayer* const host : {&ann, &carl}) {
        OpenRoomOf(*host, LT_ROOM);
        LetInvite(*host);
    }
    client.Run(3);
    // Both invitations have long arrived after 3 s, so it is the guide that holds them back.
    EXPECT_FALSE(client.IsShown("PopupMessage3"));
    client.Drag({20, 360}, {20, 360}, 0.1);  // a tap anywhere ends the guide
    client.RunUntilShown("PopupMessage3", 1);
    client.Run(0.5);
    client.Picture("invitation-after-guide");
    // The invitation must not have cut the guide short, or he would see it again.
    EXPECT_TRUE(MainPlayer::Instance().IsGuideCompleted(kPractice));

    client.Tap("PopupMessage3/Window/OK");
    client.RunUntilShown(In("UIRoom"), 1);
    // The order of arrival has survived the waiting.
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
}

// The guide leads to the first match of the career, and the platform takes a while to announce it.
TEST_F(rooms, InvitationDuringGuideWaitsForEndOfItsMatch) {
    Enter(1);
    MainPlayer::Instance().SetGuideUnCompleted(1001);
    // This guide goes on beyond the hall into a match, so its end is not the moment when the
    // invitation may appear.
    GuideSystem::Instance().ReqBeginGuide(1001, true);
    client.RunUntilShown(In("GuideTip"), 1);
    OpenAnnsRoom(LT_ROOM);
    LetAnnInvite();
    client.RunUntilDelivered();
    client.Tap("Ways/Solo/Career");
    client.Tap("Section101");
    // Slows the platform after the tap on the section. This widens the gap between the end of the
    // guide in the hall and the start of the match, where an invitation could slip in.
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(400)});
    client.Tell();
    client.Tap(In("UICareerSection", "Window/Start"));
    client.RunUntilShown("UIChallengeLoading_1(Clone)", 5);
    // The record covers the whole time since the tap, so even a window that was open for a moment
    // would be found.
    EXPECT_EQ(client.Tell().find("PopupMessage3"), std::string::npos);

    RunUntilPlaying(client);
    client.Tap(In("ButtonPause"));
    client.Tap(In("UIPause", "Window/Out"));
    client.RunUntilScene("Hall");
    // The invitation has been kept through the match, and can still be accepted.
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntilShown(In("UIRoom"), 2);
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
}

// Invitations appear just when he taps the place where their buttons are.
TEST_F(rooms, TapForSomethingElseDoesntAnswerInvitation) {
    Enter(1);
    OpenAnnsRoom(LT_ROOM);
    // A tap on either button would do harm: one would take him into the room, the other would turn
    // Ann down.
    for (const char* const button : {"PopupMessage3/Window/OK", "PopupMessage3/Window/Cancel"}) {
        LetAnnInvite();
        // The place is taken as soon as the button is there. The tap follows 0.1 s later, too soon
        // for someone who has read the question.
        const Vector2 place = client.PlaceOf(client.RunUntilShown(button, 1));
        client.Run(0.1);
        client.Drag(place, place, 0.1);
        client.Run(0.5);
        // The window has ignored the early tap. The later one on Cancel counts, which shows that
        // the buttons do work.
        EXPECT_TRUE(client.IsShown(button));
        client.Tap("PopupMessage3/Window/Cancel");
        LetAnnWait(31);
    }
    // No request to join was sent, not even after the early tap on OK.
    EXPECT_EQ(CountOf(JoinRoomReqID), 0u);
}

TEST_F(rooms, InvitationAppearsAlthoughHallHasSpinnerOfItsOwn) {
    Enter(1);
    // Has the name of the client's own spinner. If the client looked for the name alone, it would
    // believe that it is waiting and hold the invitation back.
    SceneObject::Create("UIWait");  // as other teams' scripts may do
    OpenAnnsRoom(LT_ROOM);
    LetAnnInvite();
    client.RunUntilShown("PopupMessage3", 1);
}

// His client would ignore the invitation.
TEST_F(rooms, PlayerInMatchAgainstComputerCantBeInvitedUntilHeLeavesIt) {
    Enter(1);
    OpenAnnsRoom(LT_ROOM);
    // Returns the platform's answer to Ann, which is 0 if the invitation was passed on.
    const auto invite = [&] {
        LetAnnInvite();
        return ann.platform->Await<msg::RoomActionResp>(RoomActionRespID).result;
    };
    // A section of the career and a drill of the tour are started in different ways, and the
    // platform must learn of both.
    const std::function<void()> matches[] = {
        [&] { StartSection(client, 101); },
        [&] {
            OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
            client.Tap("Drills/Drill10001/Widget");
        },
    };
    for (const auto& start : matches) {
        start();
        // Without this wait, the invitation might arrive while the match is still loading.
        client.RunUntil([] { return CurrentMatch() && CurrentMatch()->curState() == MatchStateType::ePlaying; }, 60,
                        "the match");
        EXPECT_EQ(invite(), standin::Code(msg::ErrorID::FRIEND_IN_MATCH));
        // Leaves through the match itself, as the platform must hear that he is free again.
        MatchMsgCenter::Instance().OptionExitMatch();
        client.RunUntilScene("Hall", 30);
        LetAnnWait(10);
        EXPECT_EQ(invite(), 0u);
        client.Tap("PopupMessage3/Window/Cancel");
        // The next way to start a match begins in the hall.
        RunScript("jumpToUI('UIHall')");
        LetAnnWait(31);
    }
}

// The platform finds the player although his name is written differently.
TEST_F(rooms, FriendIsInvitedByNameInOtherCase) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    // The platform's answer is given by the test, so it can return any account under the name
    // Émile for what the player has typed. The names differ in a letter beyond ASCII, where a
    // simple comparison of lower case fails.
    const auto search = [&](const std::string& account) {
        client.servers().Replace(SearchFriendID, [account](standin::Line& line, const Pack&) {
            line.Send(SearchFriendRespID, msg::SearchFriendResp{.type = msg::SearchFriendType::SFT_PRECISE,
                                                                .info = {{.acc_id = account, .name = "Émile"}}});
        });
        client.Type(In("RoomInvite", "Window/Name"), "émile");
        client.Press(Key::Return);
        client.RunUntilDelivered();
    };
    // First the platform finds the player himself. The client must notice this by the account,
    // since the name that he typed is not his.
    search(MainPlayer::Instance().AccountID());
    EXPECT_EQ(client.TextOf(In("RoomInvite", "Window/Message")), GetConstString("ROOM_INVITE_SELF"));
    // The same name now belongs to Ann. The earlier refusal must not stick to it.
    search(std::to_string(ann.id()));
    client.RunUntilGone(In("RoomInvite"), 1);
    EXPECT_EQ(ann.platform->Await<msg::RoomActionResp>(RoomActionRespID).type, RAT_NOTIFY_INVITE);
}

// A friend had the name that the player has now.
TEST_F(rooms, OwnNameDoesntStopInvitationsToFriends) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    // The same account is noted twice. Its first name is what the player himself is called now,
    // and the second is Ann's.
    for (const std::string& name : {std::string("PLAYER 1"), ann.entry.info->name}) {
        RunScript(Format("Rooms.AddGuest{{acc_id = '7', name = '{0}'}}", name));
    }
    client.Tap("Away/Seat1");
    // Nothing has been typed, so the window must have proposed the name of the last guest. That it
    // reaches Ann shows that it was her name.
    client.Tap(In("RoomInvite", "Window/OK"));
    EXPECT_EQ(ann.platform->Await<msg::RoomActionResp>(RoomActionRespID).type, RAT_NOTIFY_INVITE);
}

TEST_F(rooms, InvitationIsntSentWithoutName) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    // The field is fetched once and checked after both attempts.
    const Input& field = *client.RunUntilShown(In("RoomInvite", "Window/Name")).GetComponentBelow<Input>();
    client.Tap(In("RoomInvite", "Window/OK"));
    client.Run(0.2);
    client.Picture("invite-without-name");
    EXPECT_EQ(CountOf(SearchFriendID), 0u);
    // The field has the focus again, so he can type the name without tapping first. A second
    // attempt with the return key must leave it so.
    EXPECT_TRUE(field.isSelected());
    client.Press(Key::Return);
    client.RunUntilDelivered();
    EXPECT_EQ(CountOf(SearchFriendID), 0u);
    EXPECT_TRUE(field.isSelected());
}

TEST_F(rooms, InvitationStaysValidIfModeChangesMuchLater) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    InviteAnn();
    LetAnnWait(40);
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2", 1);
    const auto invitation = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    // Ann joins with the id that she was told before the mode changed. The result 0 means that it
    // still leads to the room.
    const msg::JoinRoomReq join{.room_id = invitation.room_id, .invite_source = invitation.invite_source};
    EXPECT_EQ(ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID).result, 0u);
}

// Also the player's own name, so that he sees what the others see. Everything else works with the real names.
TEST_F(rooms, RudeNamesAreMaskedWhereverOthersReadThem) {
    const std::string he = "SHITTY Sam", she = "Bitchy Ann";
    const auto rename = [this](const std::string& name) {
        client.servers().Change([&name](standin::Account& account) { account.info.name = name; });
    };
    // Returns all texts on the screen that contain one of these names, even if it is masked.
    const auto shownNames = [] {
        std::set<std::string> names;
        for (const Label* label : World::Instance().FindComponents<Label>()) {
            const std::string& text = label->text();
            const bool hasName = text.find(" Sam") != text.npos || text.find(" Ann") != text.npos;
            // Labels of hidden panels keep their texts, but nobody reads them.
            if (hasName && label->object().activeInHierarchy()) names.insert(text);
        }
        return names;
    };
    // The mask has one star for each letter of the rude word and leaves the rest: six for the
    // first name, and five before the y of the second.
    const std::set<std::string> both = {"****** Sam", "*****y Ann"};

    client.servers().options.matchSeconds = 12;
    // The length of a match is an option of the servers, so it is set before they start anew and
    // before anybody logs in.
    client.servers().Restart();
    EnterHall(client);
    // Both names contain a rude word in their middle. A filter that looked for the bare letters
    // would mask them.
    for (const char* polite : {"Yamashita", "Kinoshita"})
        EXPECT_EQ(CommonFunction::FilterDirtyWordFilter(polite, false), polite);
    // Change names no account, so the order matters: the player is renamed before Ann logs in, and
    // Ann afterwards.
    rename(he);
    // The client has read its name at the login, so it must be told separately.
    MainPlayer::Instance().set_Name(he);
    ann.LogIn();
    rename(ann.entry.info->name = she);

    OpenAnnsRoom(LT_ROOM);
    LetAnnInvite();
    client.RunUntilShown("PopupMessage3");
    client.Run(0.5);
    client.Picture("invitation");
    // The invitation is checked more loosely than the other screens, for the rude word alone,
    // because her name stands within a sentence here.
    for (const std::string& text : shownNames()) EXPECT_EQ(text.find("Bitch"), text.npos) << text;
    client.Tap("PopupMessage3/Window/Cancel");
    ann.platform->Ask<msg::ExitRoomResp>(ExitRoomReqID, msg::ExitRoomReq{}, ExitRoomRespID);
    // Drops what she has received so far, so that the search for her invitation below starts with
    // new messages.
    ann.platform->Forget();

    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2", 1);
    InviteAnn();
    msg::RoomActionResp news;
    while (news.type != RAT_NOTIFY_INVITE) news = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    // The mask is for the eyes only. On its way to the platform and to her, his name is the real
    // one.
    EXPECT_EQ(news.user_info->name, he);
    JoinClient(ann);
    // The whole set is compared, so one unmasked copy anywhere on the screen is enough to fail.
    client.RunUntil([&] { return shownNames() == both; }, 5, "both masked names");
    client.Picture("room");

    client.Tap(In("UIRoom", "Start"));
    client.Tap("Ready");
    const auto offer = ann.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
    ann.platform->Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
    client.RunUntilShown("UIChallengeLoading_1(Clone)");
    client.Run(0.5);
    client.Picture("loading");
    // While loading, his own name is coloured by codes in the text. They must surround the mask
    // without disturbing the filter.
    EXPECT_EQ(shownNames(), (std::set<std::string>{"[E6BB64]****** Sam[-]", "*****y Ann"}));
    ScriptedPerson person(client);
    // The start of play needs taps, which this person makes.
    person.PlayUntil([] { return CurrentMatch()->curState() == MatchStateType::ePlaying; }, 120, "play");
    client.Run(0.5);
    client.Picture("match");
    EXPECT_EQ(shownNames(), both);
    person.PlayToEnd();
    client.RunUntilShown(In("UIChallengeResult"), 20);
    client.Run(0.5);
    client.Picture("result");
    EXPECT_EQ(shownNames(), both);
}

// ---- platforms that promise less than the stand-ins

bool IsFromClient(const standin::Line& line) {
    // The servers handle Ann's requests in the same place, so tests use this to leave hers alone.
    return std::to_string(line.player) == MainPlayer::Instance().AccountID();
}

// Fails the test if the player requests a room while he has one, or leaves one that he hasn't.
class OneRoomCheck {
public:
    explicit OneRoomCheck(TestServers& servers) {
        // Takes the one handler that the servers have. A test that wants to refuse requests as
        // well sets refuses instead of replacing it.
        servers.meddler = [this](standin::Line& line, const Pack& request) {
            if (!IsFromClient(line)) return false;
            const bool enters = request.MessageID == CreateRoomReqID, leaves = request.MessageID == ExitRoomReqID;
            if (enters || leaves) {
                // The exchange returns whether he had a room before this request. For a new room
                // that must be false, and for leaving it must be true, which is just the value of
                // leaves. Joining isn't followed, so this fits tests in which the player is the
                // host.
                EXPECT_EQ(std::exchange(m_hasRoom, enters), leaves);
            }
            return refuses && refuses(line, request);
        };
    }
    std::function<bool(standin::Line& line, const Pack& request)> refuses;

private:
    bool m_hasRoom = false;
};

// RAT_INVALID stands for all other requests, so callers can compare without checking the message
// first.
msg::RoomActionType ActionOf(const Pack& request) {
    return request.MessageID == RoomActionReqID ? request.Deserialize<msg::RoomActionReq>().type : RAT_INVALID;
}

// The result is fixed so that a handler can return this call directly, as the request needs no
// further treatment.
bool RefuseAction(standin::Line& line, msg::RoomActionType action, msg::ErrorID reason) {
    line.Send(RoomActionRespID, msg::RoomActionResp{.result = standin::Code(reason), .type = action});
    return true;
}

TEST_F(rooms, OnlyHisOwnRoomHasButtonsOfHostIfPlatformNamesNone) {
    Enter(1);
    const msg::RoomMemberInfo he{.user_info = msg::UserInfo{.acc_id = MainPlayer::Instance().AccountID()}};
    // No master_acc_id is set, so the client must conclude from its own request who the host is.
    const msg::RoomInfo room{.id = "12", .home_info = {he}};
    standin::Line* his = nullptr;
    client.servers().Swallow(GetRoomInfoID, 100);
    client.servers().Replace(CreateRoomReqID, [&](standin::Line& line, const Pack&) {
        // The line is kept because the test later sends a message that nobody has asked for.
        his = &line;
        line.Send(CreateRoomRespID, msg::CreateRoomResp{.acc_id = he.user_info->acc_id,
                                                        .match_type = msg::MatchType::MT_NORMAL,
                                                        .league_type = LT_ROOM,
                                                        .room_info = room});
    });
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    EXPECT_TRUE(client.IsShown(In("UIRoom", "Start")));
    // It is the very same room, but now as the answer to joining. Since he would then be in
    // somebody else's room, the buttons must go.
    his->Send(JoinRoomRespID, msg::JoinRoomResp{msg::MatchType::MT_NORMAL, LT_ROOM, 0, room});
    client.RunUntilGone(In("UIRoom", "Start"), 1);
    EXPECT_TRUE(client.IsShown(In("UIRoom")));
}

// The platform doesn't answer people without a room.
TEST_F(rooms, PlayDoesntDelayHostWhoHasLostHisRoom) {
    Enter(1);
    standin::Line* his = nullptr;
    // Set to false by the test, and back to true by the next request for a room, as on a real
    // platform.
    bool hasRoom = true;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        if (!IsFromClient(line)) return false;
        his = &line;
        hasRoom = hasRoom || request.MessageID == CreateRoomReqID;
        // Swallows these requests without an answer while he has no room. Play therefore gets no
        // refusal that could tell the client what is wrong.
        return !hasRoom && (request.MessageID == GetRoomInfoID || request.MessageID == StartMatchReqID ||
                            request.MessageID == ExitRoomReqID);
    };
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    // Twice, so that a state left over from the first recovery would show in the second.
    for (size_t losses = 1; losses <= 2; ++losses) {
        SCOPED_TRACE(losses);
        const size_t entries = CountOf(EnterPlatID), starts = CountOf(StartMatchReqID);
        hasRoom = false;
        client.servers().network().Cut(standin::kPlatformPort);
        client.RunUntil([&] { return CountOf(EnterPlatID) > entries; }, 15, "the next entry");
        client.Run(0.5);
        client.Tap(In("UIRoom", "Start"));
        // The first room was one request and each loss adds one, so after the first loss there
        // must be two.
        client.RunUntil([&] { return CountOf(CreateRoomReqID) > losses; }, 8, "the request for a new room");
        client.RunUntilDelivered();
        // The start was requested once, by his tap. It is not repeated for the new room, and the
        // client hasn't reconnected because of the silence.
        EXPECT_EQ(CountOf(StartMatchReqID), starts + 1);
        EXPECT_EQ(CountOf(EnterPlatID), entries + 1);
    }

    client.Run(5);
    const size_t entries = CountOf(EnterPlatID);
    hasRoom = false;
    // This time the connection holds and the platform says that the room is closed. Then he must
    // go home instead of getting a new room, again without a reconnection.
    his->Send(DestroyRoomID, msg::DestroyRoom{});
    client.Run(0.5);
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilShown(In("UIHall"), 8);
    EXPECT_EQ(CountOf(EnterPlatID), entries);
}

// While the player may have no room, no spinner prevents the second tap.
TEST_F(rooms, SecondTapOnPlayDoesntDisturbChoiceOfRoles) {
    Enter(1);
    standin::Line* his = nullptr;
    client.servers().meddler = [&](standin::Line& line, const Pack&) {
        if (IsFromClient(line)) his = &line;
        return false;
    };
    // Long enough for a second tap before the answer to the first.
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    OpenFromHall(client, "Room", "UIRoom");
    client.Run(3);
    his->Send(DestroyRoomID, msg::DestroyRoom{});  // about an earlier room
    // The message arrives after 0.3 s, so the client has just heard that the room may be gone and
    // has not yet learnt the truth.
    client.Run(0.35);
    for (int taps = 0; taps < 2; ++taps) client.Tap(In("UIRoom", "Start"));
    client.RunUntilShown(In("UISelectRole"), 2);
    client.Run(1);
    // Both taps were sent. The answer to the second must neither close the choice of roles nor
    // show an error.
    EXPECT_EQ(CountOf(StartMatchReqID), 2u);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

// The platform can't change a room. It may also take some seconds to remove a guest from one.
TEST_F(rooms, ModeCanChangeOnPlatformThatCantChangeRooms) {
    Enter(1);
    // Since the room can't be changed, the client must leave it and open another. The check makes
    // sure that it does so in this order.
    OneRoomCheck check(client.servers());
    int refusals = 0;  // of invitations
    check.refuses = [&](standin::Line& line, const Pack& request) {
        if (ActionOf(request) == RAT_CHANGE_ROOM)
            return RefuseAction(line, RAT_CHANGE_ROOM, msg::ErrorID::INVALID_OPERATION);
        return ActionOf(request) == RAT_INVITE && refusals-- > 0 &&
               RefuseAction(line, RAT_INVITE, msg::ErrorID::FRIEND_IN_ROOM);
    };
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_MASSBALL");
    client.RunUntilGone("Away/Seat2", 1);
    const std::pair<const char*, msg::MatchType> modes[] = {
        {"Modes/MT_BULLFIGHT", msg::MatchType::MT_BULLFIGHT},
        {"Modes/MT_MASSBALL", msg::MatchType::MT_MASSBALL},
        {"Modes/MT_BULLFIGHT", msg::MatchType::MT_BULLFIGHT},
    };
    // Each round makes the client open a new room and invite Ann into it, with one more refusal
    // than the round before.
    for (int times = 0; const auto& [tab, mode] : modes) {
        SCOPED_TRACE(times);
        client.RunUntilDelivered();
        JoinClient(ann);
        client.RunUntil([&] { return client.TextOf("Away/Seat1/Name") == ann.entry.info->name; }, 1, "her seat");
        ann.platform->Forget();
        // Sets 0, 1 and 2 refusals in the three rounds. The client tries a second time, so Ann
        // gets her invitation in the first two. In the third, where times has become 3, both tries
        // fail and the host reads why.
        refusals = times++;
        client.Tap(tab);
        if (times == 3) {
            client.RunUntilShown("PopupMessage", 5);
            EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), GetConstString("FRIEND_IN_ROOM"));
            break;
        }
        const auto invitation = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID, 15);
        EXPECT_EQ(invitation.type, RAT_NOTIFY_INVITE);
        // The invitation must be for the new room, not a repetition of the old one.
        EXPECT_EQ(invitation.match_type, mode);
        client.Run(0.3);
        // A refusal that was overcome by the second try is none of the host's business.
        EXPECT_FALSE(client.IsShown("PopupMessage"));
        LetAnnWait(31);  // before that, the stand-ins refuse to invite her again
    }
}

TEST_F(rooms, NextPlayerOnDeviceDoesntInviteFriendsOfLast) {
    Enter(1);
    // With this refusal, a new mode means a new room, into which the client invites the friends
    // from the old one. So a list that outlived the logout would show.
    client.servers().meddler = [](standin::Line& line, const Pack& request) {
        return ActionOf(request) == RAT_CHANGE_ROOM &&
               RefuseAction(line, RAT_CHANGE_ROOM, msg::ErrorID::INVALID_OPERATION);
    };
    OpenFromHall(client, "Room", "UIRoom");
    InviteAnn();
    RunScript("GameSystem.Instance.mNetworkManager:ReturnToRegister()");
    client.RunUntilShown("FBLogin", 10);
    // Another account on the same device, in the same run of the client, so whatever the client
    // has in memory is still there.
    ChooseOtherAccount(client, "FBLogin/googleBtn");
    client.RunUntilShown(In("UIHall"), 30);
    // The new account would otherwise be led through the guides of a beginner.
    GlobalConst::Instance().IS_GUIDE = false;
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2", 1);
    client.RunUntilDelivered();
    // This one is the invitation by the first player.
    EXPECT_EQ(CountOf(RAT_INVITE), 1);
}

TEST_F(rooms, FriendWhoHasFoundAnotherRoomIsInvitedOnceMoreAtMost) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    // She is invited but never joins. The platform refuses from now on, so this first invitation
    // still gets through.
    InviteAnn();
    client.servers().meddler = [](standin::Line& line, const Pack& request) {
        const msg::RoomActionType action = ActionOf(request);
        return (action == RAT_CHANGE_ROOM && RefuseAction(line, action, msg::ErrorID::INVALID_OPERATION)) ||
               (action == RAT_INVITE && RefuseAction(line, action, msg::ErrorID::FRIEND_IN_ROOM));
    };
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntil([&] { return CountOf(RAT_INVITE) == 2; }, 15, "the new invitation");
    // Leaves time for a third try, which must not come. The host sees no message either, because
    // she wasn't in his room.
    client.Run(7);
    EXPECT_EQ(CountOf(RAT_INVITE), 2);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

// Ann has the new invitation. Another friend is refused, because he has found another room.
TEST_F(rooms, OnlyRefusedGuestsAreInvitedAgain) {
    BarePlayer carl("carl", [this] { client.Frame(); });
    // The test changes the room to ranked, which needs level 3.
    Enter(3);
    carl.LogIn();
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    JoinClient(ann);
    JoinClient(carl);
    // The accounts in the order of the requests. A second try appears as a second entry.
    std::vector<std::string> invited;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        const msg::RoomActionType action = ActionOf(request);
        if (action == RAT_CHANGE_ROOM) return RefuseAction(line, action, msg::ErrorID::INVALID_OPERATION);
        if (action != RAT_INVITE) return false;
        invited.push_back(request.Deserialize<msg::RoomActionReq>().user_info->acc_id);
        return invited.back() == std::to_string(carl.id()) && RefuseAction(line, action, msg::ErrorID::FRIEND_IN_ROOM);
    };
    // Ranked is a change of the room just like a new mode, so both friends must be invited again.
    client.Tap(In("UIRoom", "Ranked"));
    client.RunUntilShown("PopupMessage", 10);
    EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), GetConstString("FRIEND_IN_ROOM"));
    // The second try for Carl must not include her, or she would be asked twice.
    EXPECT_EQ(std::ranges::count(invited, std::to_string(ann.id())), 1);
}

// The connection is lost, but the platform keeps the player's seat.
class keptSeat : public rooms {
protected:
    // After this, EnterPlatID has been heard twice: from the player and from Ann. Each
    // reconnection of his adds one.
    keptSeat() { Enter(1); }

    // The request is heard but gets no answer, since the connection breaks instead. The cut hits
    // all lines to the platform, so Ann is offline too and must enter again if a test still needs
    // her.
    void CutInsteadOf(msg::MsgID request, int times = 1) {
        client.servers().Replace(
            request, [&](standin::Line&, const Pack&) { client.servers().network().Cut(standin::kPlatformPort); },
            times);
    }
    void AcceptAnnsInvitation() {
        OpenAnnsRoom(LT_ROOM);
        LetAnnInvite();
        client.Tap("PopupMessage3/Window/OK");
    }
    // All requests for the player's room are answered with this one.
    void Keep(const std::string& id, msg::LeagueType league) {
        const msg::RoomMemberInfo he{
            .role_id = 1005, .user_info = msg::UserInfo{.acc_id = MainPlayer::Instance().AccountID(), .name = "He"}};
        const msg::RoomMemberInfo host{.role_id = 1001, .user_info = msg::UserInfo{.acc_id = "7", .name = "Eve"}};
        // The room is copied into the handler, which outlives this call. Eve is the host and sits
        // first, so her name tells this room from Ann's. The league decides whether the client
        // shows it as a room or treats it as a seat in a match.
        client.servers().Replace(
            GetRoomInfoID,
            [=](standin::Line& line, const Pack&) {
                const msg::RoomInfo room{.id = id, .master_acc_id = "7", .home_info = {host, he}};
                line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{msg::MatchType::MT_NORMAL, league, room});
            },
            100);
    }
    void ReadThatInvitationHasExpired() {
        client.RunUntilShown("PopupMessage", 15);
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), GetConstString("STR_INVITE_OUT_DUE_CANNOT_JOIN_ROOM"));
        client.Tap("PopupMessage/Window/OK");
    }
};

TEST_F(keptSeat, IsFoundIfAnswerToJoiningIsLost) {
    Keep("12", LT_ROOM);
    CutInsteadOf(JoinRoomReqID);
    AcceptAnnsInvitation();
    client.RunUntilShown(In("UIRoom"), 15);
    // Eve instead of Ann proves that the client went by the description after the reconnection,
    // not by the invitation.
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), "Eve");
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

// After the login, the connection is lost again before the platform's answer.
TEST_F(keptSeat, IsSoughtAgainIfAnswerIsLost) {
    client.servers().Replace(GetRoomInfoID, [&](standin::Line&, const Pack&) {
        // The first question after the login arranges the answer for the next one, and then breaks
        // the connection. Without a second question, he would never see his room.
        Keep("12", LT_ROOM);
        client.servers().network().Cut(standin::kPlatformPort);
    });
    client.Restart();
    EnterHall(client);
    client.RunUntilShown(In("UIRoom"), 15);
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), "Eve");
}

TEST_F(keptSeat, OfAnotherKindIsGivenUpBeforeNextMatch) {
    // A seat in a career match is nothing that the room panel is meant for, so he stays in the
    // hall, and the client must remember the seat in silence.
    Keep("12", LT_CAREER);
    // The client learns of the seat in two ways: after a lost answer, and after a fresh start.
    for (const bool isFirst : {true, false}) {
        SCOPED_TRACE(isFirst);
        if (isFirst) {
            CutInsteadOf(JoinRoomReqID);
            AcceptAnnsInvitation();
            ReadThatInvitationHasExpired();
        } else {
            client.Restart();
            EnterHall(client);
        }
        client.Run(1);
        EXPECT_TRUE(client.IsShown(In("UIHall")));
        StartSection(client, 101);
        client.RunUntilDelivered();
        // The requests add up over the rounds. Each start of a match must give up the old seat
        // exactly once.
        ASSERT_EQ(CountOf(ExitRoomReqID), isFirst ? 1u : 2u);
        // The request names the kept room, so the platform can't take it for the next one.
        EXPECT_EQ(Decode<msg::ExitRoomReq>(client.servers().Heard(ExitRoomReqID).back()).room_id, "12");
    }
}

// The platform refuses to take back the seat, and describes the next match as a room before that match begins.
TEST_F(keptSeat, OfAnotherKindDoesNotCostHimNextMatch) {
    Keep("12", LT_CAREER);
    client.Restart();
    EnterHall(client);
    client.servers().Refuse<msg::ExitRoomResp>(ExitRoomReqID, ExitRoomRespID, msg::ErrorID::ALREADY_GAMING);
    // The answer brings no room, but a description follows with a new id. The client still
    // remembers a seat that it couldn't give up, and must not take this for it.
    client.servers().Replace(CreateRoomReqID, [](standin::Line& line, const Pack&) {
        line.Send(CreateRoomRespID, msg::CreateRoomResp{.league_type = LT_CAREER});
        line.Send(NotifyRoomInfoID,
                  msg::NotifyRoomInfo{msg::MatchType::MT_NORMAL, LT_CAREER, msg::RoomInfo{.id = "13"}});
    });
    StartSection(client, 101);
    client.Run(1);
    // A second request to leave would cost him the match that has just been prepared.
    EXPECT_EQ(CountOf(ExitRoomReqID), 1u);
}

// The platform refuses him a room, because it has kept his seat in a match of the career.
TEST_F(keptSeat, OfAnotherKindIsShownIfItPreventsRoom) {
    Keep("12", LT_CAREER);
    // The client hears that he is in a room already, without hearing in which. It has to ask.
    client.servers().Refuse<msg::CreateRoomResp>(CreateRoomReqID, CreateRoomRespID, msg::ErrorID::FRIEND_IN_ROOM);
    client.Tap(In("UIHall", "Ways/Room"));
    client.RunUntilShown("PopupMessage", 2);
    client.Tap("PopupMessage/Window/OK");
    // Usually such a seat isn't shown. Here he needs to see it, because he can't get a room until
    // he leaves it.
    client.RunUntil([] { return RunScript("return TopPanelManager:Current().id") == "12"; }, 5, "the kept room");
    client.Tap(In("UIRoom", "Back"));
    client.RunUntil([this] { return CountOf(ExitRoomReqID) > 0; }, 5, "the request to leave");
    EXPECT_EQ(Decode<msg::ExitRoomReq>(client.servers().Heard(ExitRoomReqID).back()).room_id, "12");
}

TEST_F(keptSeat, IsNotAwaitedForEver) {
    // The question after the reconnection stays unanswered, so the client must give up by itself.
    client.servers().Swallow(GetRoomInfoID, 100);
    CutInsteadOf(JoinRoomReqID);
    AcceptAnnsInvitation();
    ReadThatInvitationHasExpired();
    // There was one reconnection after the cut, and none because of the missing description.
    EXPECT_EQ(CountOf(EnterPlatID), 3u) << "Ann's, and two of the client";
    // Opens only if nothing covers the hall any more.
    OpenFromHall(client, "Squad", "UISquad");
}

// The match begins before the platform has described the room.
TEST_F(keptSeat, IsNotAwaitedDuringChoiceOfRoles) {
    client.servers().Swallow(GetRoomInfoID, 100);
    CutInsteadOf(JoinRoomReqID);
    AcceptAnnsInvitation();
    // The player's reconnection is the third entry. He is then the last who has entered, as
    // OfferRoles requires.
    client.RunUntil([&] { return CountOf(EnterPlatID) == 3; }, 15, "the next entry");
    client.RunUntilDelivered();
    OfferRoles();
    client.Run(0.3);
    // The button must also be in reach. If the client still waited for the room, its spinner would
    // lie over it.
    EXPECT_TRUE(client.IsInReach(client.RunUntilShown(In("UISelectRole", "Ready"))));
    client.Run(5);
    // The wait has ended with the offer, so no message about the invitation may follow later.
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

TEST_F(keptSeat, IsNotSoughtAgainAfterItsMatch) {
    client.servers().Swallow(GetRoomInfoID, 100);
    CutInsteadOf(JoinRoomReqID);
    AcceptAnnsInvitation();
    client.RunUntil([&] { return CountOf(EnterPlatID) == 3; }, 15, "the next entry");
    client.RunUntilDelivered();
    // Closes the room's traces as the end of a match does, while the client is still waiting for
    // the description.
    RunScript("TopPanelManager:CloseAll() TopPanelManager:ShowPanel('UIHall')");  // as a match would
    client.Run(1);
    client.servers().network().Cut(standin::kPlatformPort);
    // The second reconnection is the moment when a leftover search for the seat would start again.
    client.RunUntil([&] { return CountOf(EnterPlatID) == 4; }, 15, "another entry");
    client.Run(5);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

// He was in a room of his own, which the platform has kept instead of the seat in Ann's.
TEST_F(keptSeat, OfOwnRoomIsNotTheNewOne) {
    OpenFromHall(client, "Room", "UIRoom");
    // After the reconnection, the platform describes the room that he had before. The client could
    // take it for the success of his request to join, so it must compare the ids.
    Keep(RunScript("return TopPanelManager:Current().id"), LT_ROOM);
    CutInsteadOf(JoinRoomReqID);
    AcceptAnnsInvitation();
    ReadThatInvitationHasExpired();
}

// The platform hasn't answered the question after the login, because he had no room. Its description of his next room
// arrives after he has left it.
TEST_F(keptSeat, OfRoomThatHeHasLeftIsNotShown) {
    client.servers().Swallow(GetRoomInfoID, 100);
    client.Restart();
    EnterHall(client);
    OpenFromHall(client, "Room", "UIRoom");
    const std::string id = RunScript("return TopPanelManager:Current().id");
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilDelivered();
    // The description fits a room that the client knows, but he has left that one by his own wish.
    // It must not pull him back.
    client.servers().Push(NotifyRoomInfoID,
                          msg::NotifyRoomInfo{msg::MatchType::MT_NORMAL, LT_ROOM, msg::RoomInfo{.id = id}});
    client.Run(1);
    EXPECT_TRUE(client.IsShown(In("UIHall")));
}

// The friend's seat looks empty, so the host seems to be alone.
TEST_F(keptSeat, OfInvitedFriendOutlastsChangeOfMode) {
    const auto isHere = [this] { return client.TextOf("Away/Seat1/Name") == ann.entry.info->name; };
    OpenFromHall(client, "Room", "UIRoom");
    InviteAnn();
    JoinClient(ann);
    client.RunUntil(isHere, 2, "the friend");
    // Her line is closed without a request to leave, so the platform keeps her seat but shows it
    // empty.
    ann.platform.reset();
    client.RunUntil([&] { return !isHere(); }, 2, "the empty seat");
    // If the client thought it was alone, it might leave and open a new room, and her kept seat
    // would be lost.
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilDelivered();
    ann.Enter();
    // She comes back by entering alone, without joining again. So it must still be the room that
    // holds her seat.
    client.RunUntil(isHere, 2, "the friend's return");
}

TEST_F(keptSeat, IsGivenUpAgainIfRequestToLeaveIsLost) {
    OpenFromHall(client, "Room", "UIRoom");
    CutInsteadOf(ExitRoomReqID, 2);
    client.Tap(In("UIRoom", "Back"));
    client.RunUntil([&] { return CountOf(ExitRoomReqID) == 3; }, 15, "the third request");
    // The repeated request is the same down to the id, so the platform can't take it for a request
    // to leave something else.
    EXPECT_EQ(client.servers().Heard(ExitRoomReqID)[0], client.servers().Heard(ExitRoomReqID)[2]);
    client.RunUntilDelivered();
    client.servers().network().Cut(standin::kPlatformPort);
    // Ann's entry, his first and two reconnections make four. At the fifth, the exit has been
    // answered and must not be repeated.
    client.RunUntil([&] { return CountOf(EnterPlatID) == 5; }, 15, "the next entry");
    client.Run(1);
    EXPECT_EQ(CountOf(ExitRoomReqID), 3u);
}

// The platform doesn't say whether he still has it.
TEST_F(keptSeat, IsGivenUpBeforeNextTryIfRequestForMatchIsLost) {
    Keep("12", LT_CAREER);
    client.Restart();
    EnterHall(client);
    // The exit gets no answer, so the client can't know whether the seat is free.
    client.servers().Swallow(ExitRoomReqID);
    client.servers().Swallow(GetRoomInfoID, 100);
    CutInsteadOf(CreateRoomReqID);
    const size_t entries = CountOf(EnterPlatID);
    StartSection(client, 101);
    client.RunUntil([&] { return CountOf(EnterPlatID) > entries; }, 15, "the next entry");
    client.Run(1);
    // After the reconnection it doesn't leave again at once, because that might hit the match that
    // he has asked for in the meantime.
    EXPECT_EQ(CountOf(ExitRoomReqID), 1u);
    client.Tap(In("UICareerSection", "Window/Start"));
    client.RunUntilDelivered();
    // The next try for a match settles the matter first, with a second request to leave.
    EXPECT_EQ(CountOf(ExitRoomReqID), 2u);
}

// The platform may have carried out both requests. If he left again, he would lose the new seat. So he only does so if
// the platform describes the old one.
TEST_F(keptSeat, IsGivenUpAgainAfterPlayerAskedForAnotherOnlyIfHeStillHasIt) {
    const std::string_view kLogout = "a logout";
    // Each way asks for something new while the exit from the old room is unconfirmed, and then
    // loses the connection. The logout is the exception, as nothing new is asked for.
    const std::pair<std::string_view, std::function<void()>> ways[] = {
        {"a career match",
         [&] {
             CutInsteadOf(CreateRoomReqID);
             StartSection(client, 101);
         }},
        {"another room",
         [&] {
             CutInsteadOf(CreateRoomReqID);
             client.Tap(In("UIHall", "Ways/Room"));
         }},
        {"an invitation",
         [&] {
             CutInsteadOf(JoinRoomReqID);
             AcceptAnnsInvitation();
             ReadThatInvitationHasExpired();
         }},
        {kLogout,
         [&] {
             RunScript("GameSystem.Instance.mNetworkManager:ReturnToLogin()");
             client.Tap("FBLogin/normal");
         }},
    };
    for (const bool hasLeft : {false, true}) {
        for (const auto& [what, ask] : ways) {
            SCOPED_TRACE(Format("{0} {1}", what, hasLeft));
            ann.Enter();  // her connection was lost, too
            OpenFromHall(client, "Room", "UIRoom");
            client.servers().Swallow(ExitRoomReqID);
            client.Tap(In("UIRoom", "Back"));
            client.RunUntilDelivered();
            // The spinner of the unanswered exit would keep him from tapping on.
            CommonFunction::StopWaitUI();  // as another response would
            const size_t exits = CountOf(ExitRoomReqID), entries = CountOf(EnterPlatID);
            if (hasLeft) {
                // Stands for a platform that has carried out the exit, although its answer was
                // lost.
                client.servers().Replace(GetRoomInfoID, [](standin::Line& line, const Pack&) {
                    line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{});
                });
            }
            ask();
            client.RunUntil([&] { return CountOf(EnterPlatID) > entries; }, 15, "the next entry");
            client.Run(1);
            // One more exit is expected only if the old room is still described and he is about to
            // get something else. After a logout, or with no room left, the number stays the same.
            EXPECT_EQ(CountOf(ExitRoomReqID), hasLeft || what == kLogout ? exits : exits + 1);
            RunScript("jumpToUI('UIHall')");
            client.RunUntilShown(In("UIHall"), 10);
            client.Run(20);  // after many short connections, the client would ask him before the next one
        }
    }
}

// He leaves Ann's room, but the platform doesn't answer. Then he accepts an invitation. If it leads back to her room, he
// must keep his seat there. If it leads elsewhere, but is lost, he must give up that seat.
TEST_F(keptSeat, IsHisAgainIfHeIsInvitedToTheRoomThatHeHasLeft) {
    struct Case {
        std::string_view situation;
        bool hasAskedForMatch, isAnswerLost, isBackToAnn;
    };
    // The cases differ in what was lost and where the invitation leads. Only the last one, with a
    // lost answer and another room, must make him give up the old seat.
    constexpr Case kCases[] = {
        {"The answer to his request to join is lost.", false, true, true},
        {"His request for a match was lost before. The room is described before the answer.", true, false, true},
        {"Both are lost.", true, true, true},
        {"Both are lost, and the invitation was to another room.", true, true, false},
    };
    standin::Line* his = nullptr;
    std::string id;  // of the room
    bool describesFirst = false;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        if (!IsFromClient(line)) return false;
        his = &line;
        if (request.MessageID == JoinRoomReqID && describesFirst)
            line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{.room_info = msg::RoomInfo{.id = id}});
        return false;
    };
    for (const auto& [situation, hasAskedForMatch, isAnswerLost, isBackToAnn] : kCases) {
        SCOPED_TRACE(situation);
        describesFirst = false;
        FollowAnn(LT_ROOM);
        id = RunScript("return TopPanelManager:Current().id");
        // He believes that he has left, while the platform still has him in Ann's room.
        client.servers().Swallow(ExitRoomReqID);
        client.Tap(In("UIRoom", "Back"));
        client.RunUntilDelivered();
        if (hasAskedForMatch) {
            client.servers().Swallow(GetRoomInfoID);
            // This cut also costs Ann her connection. The unanswered question before it keeps the
            // client from learning that his seat is still there.
            CutInsteadOf(CreateRoomReqID);
            StartSection(client, 101);
            client.Run(2);
            ann.Enter();  // her connection was lost, too
        }
        if (isAnswerLost) CutInsteadOf(JoinRoomReqID);
        // Either the answer is lost or the description comes first, never both in one case.
        describesFirst = !isAnswerLost;
        const size_t exits = CountOf(ExitRoomReqID);
        his->Send(RoomActionRespID, msg::RoomActionResp{.user_info = msg::UserInfo{.acc_id = std::to_string(ann.id())},
                                                        .type = RAT_NOTIFY_INVITE,
                                                        .room_id = isBackToAnn ? id : "another",
                                                        .league_type = LT_ROOM});
        client.Tap("PopupMessage3/Window/OK");
        client.Run(2);
        ann.Enter();
        client.Run(5);
        // With an invitation back to her, leaving would throw him out of the room he wants.
        // Otherwise one more request must free the old seat.
        EXPECT_EQ(CountOf(ExitRoomReqID), isBackToAnn ? exits : exits + 1);
        EXPECT_EQ(client.IsShown(In("UIRoom")), isBackToAnn);
        if (!isBackToAnn) ReadThatInvitationHasExpired();
        RunScript("jumpToUI('UIHall')");
        LetAnnWait(31);  // before that, the stand-ins refuse to invite him again
    }
}

// He leaves Ann's room for one of his own, but the connection is lost with both requests. The platform only describes
// her room after her match has begun.
TEST_F(keptSeat, MayBeDescribedDuringChoiceOfRoles) {
    FollowAnn(LT_ROOM);
    const std::string id = RunScript("return TopPanelManager:Current().id");
    client.servers().Swallow(ExitRoomReqID);
    // The client gets no description by asking. The one below comes unasked, at a moment that the
    // test chooses.
    client.servers().Swallow(GetRoomInfoID, 100);
    CutInsteadOf(CreateRoomReqID);
    client.Tap(In("UIRoom", "Back"));
    client.Tap(In("UIHall", "Ways/Room"));
    client.RunUntil([&] { return CountOf(EnterPlatID) == 3; }, 15, "the next entry");
    client.RunUntilDelivered();
    OfferRoles();
    client.Run(8);  // until he no longer waits for the description
    client.servers().Push(NotifyRoomInfoID,
                          msg::NotifyRoomInfo{msg::MatchType::MT_NORMAL, LT_ROOM, msg::RoomInfo{.id = id}});
    // The description names a room that he wanted to leave. But her match has begun with him in
    // it, so the choice of roles must stay.
    client.Run(1);
    EXPECT_TRUE(client.IsShown(In("UISelectRole")));
}

// The test plays a platform that describes the room to him when he asks.
class guest : public rooms {
protected:
    guest() {
        Enter(1);
        client.servers().meddler = [this](standin::Line& line, const Pack& request) {
            if (!IsFromClient(line)) return false;
            // Noted with each request, so after a reconnection it is the new line.
            his = &line;
            if (ActionOf(request) == RAT_READY) {
                ++reports;
                // A platform that shows the report changes the state in the next description. The
                // news below makes the client ask for it.
                if (showsReady) state = RUS_NORMAL;
                line.Send(NotifyRoomUserID, msg::NotifyRoomUser());
            }
            if (request.MessageID != GetRoomInfoID || id.empty()) return false;
            line.Send(NotifyRoomInfoID, Room());
            return true;
        };
        FollowAnn(LT_ROOM);
        id = RunScript("return TopPanelManager:Current().id");
        // Starts with a state in which he isn't ready, so the client has reported at least once
        // when a test begins.
        DescribeAgain(RUS_IDLE);
    }
    // The player's state has changed.
    void DescribeAgain(msg::RoomUserState newState) {
        state = newState;
        // The news has no details. The client asks for the room, and the handler answers with the
        // new state.
        his->Send(NotifyRoomUserID, msg::NotifyRoomUser());
        Settle();
    }
    // Waits until the player has asked for the room, reported that he is ready, and asked again.
    void Settle() {
        ann.platform->Send(HeartbeatID, msg::Heartbeat{});  // or she would lose her connection
        // One change leads to a question, a report, its news and another question, so a single
        // wait would end in the middle.
        for (int answers = 0; answers < 4; ++answers) client.RunUntilDelivered();
    }
    // Built anew for each question from the fields below. Tests change the room by setting them,
    // and nothing is sent until the client asks or a test sends it.
    msg::NotifyRoomInfo Room() const {
        const msg::RoomMemberInfo he{
            .pos = 1,
            .state = state,
            .role_id = 1005,
            .user_info = msg::UserInfo{.acc_id = MainPlayer::Instance().AccountID(), .name = "He"}};
        const std::string annsId = std::to_string(ann.id());
        const msg::RoomMemberInfo she{.role_id = 1001, .user_info = msg::UserInfo{.acc_id = annsId, .name = "Ann"}};
        const msg::RoomInfo room{
            .id = id, .master_acc_id = host.value_or(annsId), .home_info = {she}, .away_info = {he}};
        return {msg::MatchType::MT_BULLFIGHT, LT_ROOM, room};
    }

    standin::Line* his = nullptr;
    std::string id;                   // of the room
    // Empty means that Ann is the host, so most tests leave it alone.
    std::optional<std::string> host;  // the account of its host, if that isn't Ann
    msg::RoomUserState state = RUS_IDLE;
    // If false, the platform goes on describing him as not ready, however often he reports.
    bool showsReady = true;
    int reports = 0;  // that he is ready
};

TEST_F(guest, ReportsAgainIfPlatformForgetsThatHeIsReady) {
    int expected = reports;
    DescribeAgain(RUS_IDLE);
    // The state went from ready to idle, so a single new report is due.
    EXPECT_EQ(reports, ++expected) << "after a change of seats";

    // The test answers the cancellation itself, at the same point for both rounds.
    client.servers().Swallow(CancelMatchReqID);
    for (const bool cancelsHimself : {false, true}) {
        his->Send(StartMatchRespID, msg::StartMatchResp());
        client.RunUntilShown(In("UIRoom", "Search"), 1);
        // In the first round somebody else ends the search, in the second he does. Either way the
        // platform has forgotten that he was ready.
        if (cancelsHimself) client.Tap(In("UIRoom", "Search/Cancel"));
        state = RUS_IDLE;
        his->Send(CancelMatchRespID, msg::CancelMatchResp());
        Settle();
        EXPECT_EQ(reports, ++expected) << "after a cancelled search";
    }
}

// He is still ready after a change of the mode and after a reconnection, but not after a change of seats.
TEST_F(guest, ReportsAgainEvenIfHeWasReadyBeforeLastReport) {
    id = "another";
    his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_CHANGE_ROOM});
    Settle();
    // Counted after the client has settled in the new room, so the report for that room isn't
    // mixed with the one that is tested.
    int before = reports;
    DescribeAgain(RUS_IDLE);
    EXPECT_EQ(reports, before + 1) << "in the new mode";

    client.servers().network().Cut(standin::kPlatformPort);
    // One report came with the change of seats, and the reconnection must bring the second.
    client.RunUntil([&] { return reports == before + 2; }, 15, "the report after the reconnection");
    // The cut has hit Ann as well, and Settle sends over her line.
    ann.Enter();
    Settle();
    before = reports;
    DescribeAgain(RUS_IDLE);
    EXPECT_EQ(reports, before + 1) << "after the reconnection";
}

// He was the host until he lost his connection, and the platform has made Ann the host.
TEST_F(guest, ReportsAgainEvenIfHeWasTheHost) {
    msg::NotifyRoomInfo own = Room();
    own.room_info->master_acc_id = MainPlayer::Instance().AccountID();
    client.servers().Swallow(GetRoomInfoID);
    // With an empty id the handler steps aside, and the question that follows is swallowed. So
    // nothing contradicts the claim that he is the host until the test has seen the button.
    const std::string described = std::exchange(id, "");
    his->Send(JoinRoomRespID, msg::JoinRoomResp{own.match_type, own.league_type, 0, own.room_info});
    client.RunUntilShown(In("UIRoom", "Start"), 1);
    id = described;
    // This description makes him a guest again. Only the second one is counted, when being a guest
    // is nothing new.
    DescribeAgain(RUS_IDLE);
    const int before = reports;
    DescribeAgain(RUS_IDLE);
    EXPECT_EQ(reports, before + 1);
}

TEST_F(guest, ReportsOnlyOnceIfHisStateNeverChanges) {
    // Each report makes the handler send news, the client then asks, and is described as not ready
    // again. If it reported each time, the two would go on for ever.
    showsReady = false;
    const int before = reports;
    id = "another";
    his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_CHANGE_ROOM});
    for (int news = 0; news < 5; ++news) DescribeAgain(RUS_IDLE);
    // One report for the new room is right. The five pieces of news after it must bring no more.
    EXPECT_EQ(reports, before + 1);
}

// The room gets another id with each new mode. But a description of another room may also be old news.
TEST_F(guest, FollowsRoomToItsNewId) {
    const msg::NotifyRoomInfo old = Room();
    for (const char* const next : {"first", "second"}) {
        id = next;
        his->Send(NotifyRoomInfoID, Room());
        // The panel takes over the new id without closing, twice in a row.
        client.RunUntil([&] { return RunScript("return TopPanelManager:Current().id") == next; }, 1, next);
    }
    // Now the first id of all is described again. If the client followed, he would ask to leave a
    // room that no longer exists.
    his->Send(NotifyRoomInfoID, old);
    Settle();
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilDelivered();
    // The id in his request shows which room the client believes in.
    EXPECT_EQ(Decode<msg::ExitRoomReq>(client.servers().Heard(ExitRoomReqID).back()).room_id, "second");
}

// He has left a room of his own for this one, and the platform describes the old room late. Later he becomes the host
// of this one.
TEST_F(guest, IsHostOnlyOfRoomWhereHeSits) {
    const auto isHostAfter = [&](const msg::NotifyRoomInfo& news) {
        his->Send(NotifyRoomInfoID, news);
        Settle();
        return client.IsShown(In("UIRoom", "Start"));
    };
    msg::NotifyRoomInfo old = Room();
    old.room_info->id = "his old room";
    old.room_info->master_acc_id = MainPlayer::Instance().AccountID();
    // He has just been described as host of another room, but sits in this one, so he must not get
    // the host's buttons.
    EXPECT_FALSE(isHostAfter(old));
    his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_NOTIFY_KICK});  // makes the client ask for his room
    // The same old description arrives when the client is waiting for an answer about his room,
    // which makes it more tempting to believe.
    EXPECT_FALSE(isHostAfter(old));
    host = MainPlayer::Instance().AccountID();
    // The description of the right room does make him the host, so the client isn't simply deaf to
    // such news.
    EXPECT_TRUE(isHostAfter(Room()));
}

// His host changes the mode, and he leaves before he hears of the room's new id. A strict platform refuses the old one.
TEST_F(guest, LeavesRoomThatHasJustGotAnotherId) {
    const auto exits = [this] {
        std::string ids;
        for (const std::string& body : client.servers().Heard(ExitRoomReqID))
            ids += Decode<msg::ExitRoomReq>(body).room_id + " ";
        return ids;
    };
    // First the id that he knows, then the one that the platform describes after the refusal.
    const std::string both = id + " another ";
    id = "another";
    client.servers().Refuse<msg::ExitRoomResp>(ExitRoomReqID, ExitRoomRespID, msg::ErrorID::INVALID_OPERATION, 100);
    client.Tap(In("UIRoom", "Back"));
    client.Run(5);
    // Both requests were refused. After that the client gives up for now, though it still
    // remembers the seat.
    EXPECT_EQ(exits(), both) << "not for ever, if the platform refuses everything";
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    EXPECT_EQ(exits(), both + "another ") << "once more before the next room";
}

// The platform describes his next room before it answers his request to join.
TEST_F(guest, KeepsRoomThatHeJoinsAfterRefusedExit) {
    // The handler no longer describes the room, and the swallowed questions get no answer. So the
    // client can't learn after the refusal whether he still has a seat.
    id = "";
    client.servers().Swallow(GetRoomInfoID, 100);
    client.servers().Refuse<msg::ExitRoomResp>(ExitRoomReqID, ExitRoomRespID, msg::ErrorID::INVALID_OPERATION);
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilDelivered();
    client.servers().Replace(JoinRoomReqID, [this](standin::Line& line, const Pack&) {
        id = "next";
        const msg::NotifyRoomInfo room = Room();
        // The description comes first, while the refused exit is still open. The client must see
        // that this is the room he has asked for.
        line.Send(NotifyRoomInfoID, room);
        line.Send(JoinRoomRespID, msg::JoinRoomResp{room.match_type, room.league_type, 0, room.room_info});
    });
    his->Send(RoomActionRespID, msg::RoomActionResp{.user_info = msg::UserInfo{.acc_id = "7", .name = "Eve"},
                                                    .type = RAT_NOTIFY_INVITE,
                                                    .room_id = "next",
                                                    .match_type = msg::MatchType::MT_NORMAL,
                                                    .league_type = LT_ROOM});
    client.Tap("PopupMessage3/Window/OK");
    client.RunUntilShown(In("UIRoom"), 5);
    client.RunUntilDelivered();
    // This is the refused request itself. A second one would have cost him the new room.
    EXPECT_EQ(CountOf(ExitRoomReqID), 1u);
}

// His host changes the mode twice, and the platform reports the second change before it makes it.
TEST_F(guest, FollowsRoomThroughQuickChanges) {
    id = "first";
    // Two pieces of news arrive together, but the platform still describes the first room. The
    // second room exists only after the client has asked.
    for (int news = 0; news < 2; ++news) his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_CHANGE_ROOM});
    Settle();
    id = "second";
    // No more news comes, so the client must ask again by itself within this time.
    client.RunUntil([&] { return RunScript("return TopPanelManager:Current().id") == id; }, 8, "the second room");
}

// His host changes the mode, and the platform replaces the room: it tells everybody that the old one is closed.
TEST_F(guest, StaysIfOldRoomClosesAfterChangeOfMode) {
    // Makes the room old enough that the closing can't be excused as news about the time before he
    // came.
    LetAnnWait(6);
    id = "another";
    his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_CHANGE_ROOM});
    client.RunUntil([&] { return RunScript("return TopPanelManager:Current().id") == id; }, 8, "the new room");
    his->Send(DestroyRoomID, msg::DestroyRoom{});
    // The client asks after the closing and finds his new room still described, so he stays.
    Settle();
    EXPECT_TRUE(client.IsShown(In("UIRoom")));
}

// The platform says very late that his previous room is closed, or that he has left it.
TEST_F(guest, StaysHoweverLatePreviousRoomCloses) {
    LetAnnWait(6);
    client.Tell();
    his->Send(DestroyRoomID, msg::DestroyRoom{});
    Settle();
    // This one names him as the person who has left. It is still old news, because the platform
    // goes on describing his room.
    his->Send(NotifyRoomUserExitID, msg::NotifyRoomUserExit{.exit_acc_id = MainPlayer::Instance().AccountID()});
    client.Run(4);
    EXPECT_TRUE(client.IsShown(In("UIRoom")));
    // He must not read a tip about it either, as nothing has happened from his point of view.
    EXPECT_EQ(client.Tell().find("TipWithTween"), std::string::npos);
}

TEST_F(guest, GoesHomeIfPlatformRemovesHimLate) {
    his->Send(RoomActionRespID, msg::RoomActionResp{.type = RAT_NOTIFY_KICK});
    client.Run(1.5);
    // For 1.5 s the platform has still described the room, and the client trusts that more than
    // the news.
    EXPECT_TRUE(client.IsShown(In("UIRoom")));
    client.servers().meddler = [](standin::Line& line, const Pack& request) {
        if (request.MessageID == GetRoomInfoID) line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{});
        return request.MessageID == GetRoomInfoID;
    };
    // No further news comes. The client must have kept asking to notice the change.
    client.RunUntilShown(In("UIHall"), 2);
}

// The platform says that the room is closed, but still describes it for a second.
TEST_F(guest, GoesHomeIfPlatformClosesRoomLate) {
    his->Send(DestroyRoomID, msg::DestroyRoom{});
    client.Run(1);
    // The handler of the fixture must go, or it would answer the questions before the replacement
    // does.
    client.servers().meddler = nullptr;
    client.servers().Replace(
        GetRoomInfoID, [](standin::Line& line, const Pack&) { line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{}); },
        100);
    client.RunUntilShown(In("UIHall"), 8);
}

// When the host leaves, the platform closes the room. Some platforms only report that she has left, and some describe
// "no room" as a room with an empty id.
TEST_F(guest, GoesHomeHoweverPlatformReportsThatHeHasNoRoom) {
    const msg::NotifyRoomInfo room = Room();
    msg::NotifyRoomInfo answer;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        if (!IsFromClient(line) || request.MessageID != GetRoomInfoID) return false;
        line.Send(NotifyRoomInfoID, answer);
        return true;
    };
    // The first form has no room at all, and the second has one with an empty id. Both must mean
    // the same to the client.
    for (const auto& none : {msg::NotifyRoomInfo{}, msg::NotifyRoomInfo{.room_info = msg::RoomInfo{.id = ""}}}) {
        for (const bool saysThatRoomIsClosed : {true, false}) {
            SCOPED_TRACE(Format("{0} {1}", none.room_info.has_value(), saysThatRoomIsClosed));
            answer = room;
            // Brings him back into the room for the next round, since he has been sent home by the
            // last one.
            his->Send(JoinRoomRespID, msg::JoinRoomResp{room.match_type, room.league_type, 0, room.room_info});
            client.RunUntilShown(In("UIRoom"), 1);
            Settle();
            answer = none;
            if (saysThatRoomIsClosed) {
                his->Send(DestroyRoomID, msg::DestroyRoom{});
            } else {
                // Names Ann, not him. That his own room is gone can only be learnt from the answer
                // to the next question.
                his->Send(NotifyRoomUserExitID, msg::NotifyRoomUserExit{.exit_acc_id = std::to_string(ann.id())});
            }
            client.RunUntilShown(In("UIHall"), 4);
            client.Run(0.5);
        }
    }
}

// The platform reports his new room before it makes it, or has no room for him during the search.
TEST_F(guest, StaysIfPlatformHasNoRoomForAMoment) {
    const msg::NotifyRoomInfo room = Room();
    for (const bool isSearching : {false, true}) {
        SCOPED_TRACE(isSearching);
        if (isSearching) his->Send(StartMatchRespID, msg::StartMatchResp());
        client.servers().Swallow(GetRoomInfoID, 100);
        // Turns the handler off, so the questions that follow are swallowed.
        id = "";
        // Twice, so that a client which believes the second message would go home as well.
        for (int news = 0; news < 2; ++news) his->Send(NotifyRoomInfoID, msg::NotifyRoomInfo{});
        client.Run(isSearching ? 10 : 2);
        // From here on his room is described again, before the client has lost patience: after 2 s
        // in the room, or 10 s in a search.
        id = *room.room_info->id;
        client.Run(10);
        EXPECT_TRUE(client.IsShown(In("UIRoom")));
    }
}

// The platform closes the room, and then ignores him, because he has none.
TEST_F(guest, WhoIsRemovedGoesOnWithoutDelay) {
    const msg::NotifyRoomInfo room = Room();
    bool hasRoom = true;
    client.servers().meddler = [&](standin::Line& line, const Pack& request) {
        if (!IsFromClient(line)) return false;
        if (hasRoom && request.MessageID == GetRoomInfoID) line.Send(NotifyRoomInfoID, room);
        // Neither the question for the room nor the exit is answered once he is out. The exit
        // isn't answered before that either.
        return request.MessageID == GetRoomInfoID || request.MessageID == ExitRoomReqID;
    };
    const size_t entries = CountOf(EnterPlatID);
    for (int times = 0; times < 2; ++times) {
        SCOPED_TRACE(times);
        hasRoom = true;
        his->Send(JoinRoomRespID, msg::JoinRoomResp{room.match_type, room.league_type, 0, room.room_info});
        client.RunUntilShown(In("UIRoom"), 1);
        Settle();
        hasRoom = false;
        his->Send(DestroyRoomID, msg::DestroyRoom{});
        client.RunUntilShown(In("UIHall"), 8);
        client.Run(0.5);
        // The missing answers must not hold him up. He can use the hall at once.
        EXPECT_FALSE(client.IsShown("UIWait/Mask"));
        client.Run(8);
        // After 8 s of silence the client still hasn't reconnected, because it expects none of
        // these answers.
        EXPECT_EQ(CountOf(EnterPlatID), entries);
    }
}

// After a reconnection, the match begins before the platform has described the room.
TEST_F(guest, GivesUpHisSeatAfterMatch) {
    const size_t entries = CountOf(EnterPlatID);
    const msg::NotifyRoomInfo room = Room();
    id = "";
    client.servers().Swallow(GetRoomInfoID, 100);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([&] { return CountOf(EnterPlatID) > entries; }, 15, "the next entry");
    client.RunUntilDelivered();
    OfferRoles();
    // The room is described while he chooses his role. It must not interrupt him, but the client
    // has to remember it.
    his->Send(NotifyRoomInfoID, room);
    client.RunUntilDelivered();
    RunScript("jumpToUI('UIHall')");
    client.RunUntilDelivered();
    // Back in the hall he gives up the seat that he has learnt of during the match.
    EXPECT_EQ(CountOf(ExitRoomReqID), 1u);
}

TEST_F(rooms, PlayerLeavesRoomAfterItsMatchWithoutNoticingMore) {
    client.servers().options.matchSeconds = 12;
    client.servers().Restart();
    Enter(1);
    // Fails if the room after the match is left twice, even if the platform refuses.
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
    // The room belongs to the match while it lasts, so it must not be left at its start.
    EXPECT_TRUE(client.servers().Heard(ExitRoomReqID).empty());
    LeaveResults(client);
    client.RunUntilShown(In("UIHall"));
    // One try is enough. The refusal is no reason to bother him or to ask again.
    EXPECT_EQ(client.servers().Heard(ExitRoomReqID).size(), 1u);
    OpenFromHall(client, "Squad", "UISquad");
    client.Tell();
    // The closing of the room comes when he has gone elsewhere, so it must not move him or show a
    // tip.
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
        // This answer has no error, but is of another type. A client that takes the next answer
        // for its own would believe that the invitation has succeeded.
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
    // The typed name was turned into Ann's account before the request.
    EXPECT_EQ(request.user_info->acc_id, std::to_string(ann.id()));
}

// The platform keeps the guest's seat while he reconnects, and while he logs in again.
TEST_F(rooms, GuestReturnsToKeptSeatAndIsReadyAgain) {
    Enter(1);
    FollowAnn(LT_ROOM);
    EXPECT_EQ(CountOf(RAT_READY), 1);
    // The room as the platform describes it with him inside. It is repeated for all later
    // questions, as if his seat were kept.
    const auto room = ann.platform->Ask<msg::NotifyRoomInfo>(GetRoomInfoID, msg::GetRoomInfo{}, NotifyRoomInfoID);
    client.servers().Replace(
        GetRoomInfoID, [room](standin::Line& line, const Pack&) { line.Send(NotifyRoomInfoID, room); }, 100);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([&] { return CountOf(RAT_READY) == 2; }, 15, "the second time");
    EXPECT_TRUE(client.IsShown(In("UIRoom")));

    client.Restart();
    // After a restart the client may log in by itself or show the login, so both are allowed.
    client.RunUntil([&] { return client.IsShown("FBLogin") || client.IsShown(In("UIRoom")); }, 30, "the login");
    if (!client.IsShown(In("UIRoom"))) LogIn(client);
    client.RunUntilShown(In("UIRoom"), 30);
    EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
    // He has to report after each return, as the platform may have forgotten it with the
    // connection.
    client.RunUntil([&] { return CountOf(RAT_READY) == 3; }, 1, "the third time");
}

// Both lose their connections, and Ann is back first or last.
TEST_F(rooms, FriendsStayTogetherWhenTheirLinesBreak) {
    Enter(1);
    const std::string me = MainPlayer::Instance().Name(), she = ann.entry.info->name;
    // The roles are swapped between the rounds, so it is tested for both who gets the host's seat
    // back.
    for (const bool isHost : {false, true}) {
        if (isHost) {
            OpenFromHall(client, "Room", "UIRoom");
            client.RunUntilDelivered();
            JoinClient(ann);
        } else {
            FollowAnn(LT_ROOM);
        }
        // With 0 s Ann is back before the client, and with 6 s the client has already seen the
        // room without her.
        for (const double seconds : {0.0, 6.0}) {
            SCOPED_TRACE(Format("{0} {1}", isHost, seconds));
            client.Tell();
            client.servers().network().Cut(standin::kPlatformPort);
            client.Run(seconds);
            if (seconds > 0) {
                client.Picture(isHost ? "guest-is-away" : "host-is-away");
                // Proves that she was missing in between, or the wait would test nothing.
                EXPECT_NE(client.TextOf(isHost ? "Away/Seat1/Name" : "Home/Seat1/Name"), she);
            }
            ann.Enter();
            client.Run(10);
            // Both are on their old sides, and the host is the same as before the cut.
            EXPECT_EQ(client.TextOf("Home/Seat1/Name"), isHost ? me : she);
            EXPECT_EQ(client.TextOf("Away/Seat1/Name"), isHost ? she : me);
            EXPECT_EQ(client.IsShown(In("UIRoom", "Start")), isHost);
            EXPECT_EQ(client.Tell().find("TipWithTween"), std::string::npos);
        }
        client.Tap(In("UIRoom", "Back"));
        // With Ann in the room, Back asks the host first.
        if (isHost) client.Tap("HostQuestion/Window/OK");
        client.RunUntilShown(In("UIHall"));
    }
}

// He changes networks, and leaves Ann before he notices. His request to leave is lost, and so is the next one.
TEST_F(rooms, GuestWhoLeavesWithoutConnectionIsNotTakenIntoHisFriendsMatch) {
    const std::function<void()> ways[] = {
        [&] { StartSection(client, 101); },
        [&] { client.Tap(In("UIHall", "Ways/Room")); },
    };
    Enter(1);
    // Each round uses a new address, since the connection breaks only if it really changes.
    for (int address = 2; const auto& ask : ways) {
        FollowAnn(LT_ROOM);
        client.servers().network().set_address(address++);
        // Ann enters again, so that she is online and can start the match below.
        ann.Enter();
        client.Tap(In("UIRoom", "Back"));
        client.RunUntilShown(In("UIHall"));
        // He asks for something else at once, before the client has noticed that the connection is
        // dead. So this request is lost as well.
        ask();
        LetAnnWait(20);
        // If the platform still had him in her room, her match would now offer him a role.
        ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
        client.Run(2);
        EXPECT_FALSE(client.IsShown(In("UISelectRole")));
        // Gives her match time to end before the next round uses her again.
        LetAnnWait(40);
        RunScript("jumpToUI('UIHall')");
    }
}

TEST_F(rooms, RemovedGuestGoesHome) {
    Enter(1);
    standin::Line* his = nullptr;
    // Turned on later, because he must first join in the usual way.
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
    // The platform already has no room for him, so the first question confirms the news and he
    // goes home within a second.
    client.RunUntilShown(In("UIHall"), 1);
    client.RunUntilDelivered();
    EXPECT_NE(client.Tell().find(GetConstString("ROOM_LEFT")), std::string::npos);
}

// The platform tells everybody in a closed room, also its host, who has just accepted an invitation to another one. He
// has had his own room for so long that the message can't be about an even earlier one.
TEST_F(rooms, HostWhoJoinsFriendStaysThereWhenHisOwnRoomCloses) {
    // Widens the time between his acceptance and the answer, in which the news of his own room
    // arrives.
    client.servers().options.faults.late[JoinRoomRespID] = std::chrono::seconds(1);
    client.servers().Restart();
    Enter(1);
    const auto tellOfClosing = [](standin::Line& his, const Pack&) { his.Send(DestroyRoomID, msg::DestroyRoom{}); };
    // The closing is sent before the answer to joining in the first round, and after it in the
    // second.
    for (const bool isBeforeAnswer : {true, false}) {
        SCOPED_TRACE(isBeforeAnswer);
        client.servers().meddler = [&](standin::Line& line, const Pack& request) {
            if (request.MessageID != JoinRoomReqID) return false;
            // After the answer, the client asks for the room.
            isBeforeAnswer ? tellOfClosing(line, request) : client.servers().Replace(GetRoomInfoID, tellOfClosing);
            return false;
        };
        OpenFromHall(client, "Room", "UIRoom");
        // The wait also makes his own room old enough that the client could take the closing
        // seriously.
        LetAnnWait(31);  // before that, the stand-ins refuse to invite him again
        client.Tell();
        FollowAnn(LT_ROOM);
        client.Run(8);
        EXPECT_EQ(client.TextOf("Home/Seat1/Name"), ann.entry.info->name);
        // He has given up that room himself, so he needn't read that it is closed.
        EXPECT_EQ(client.Tell().find(GetConstString("ROOM_CALLED_OFF")), std::string::npos);
        RunScript("jumpToUI('UIHall')");
    }
}

// ---- slips of the host's finger

TEST_F(rooms, PlayAsksWhetherToWaitForInvitedFriends) {
    BarePlayer carl("carl", [this] { client.Frame(); });
    Enter(1);
    carl.LogIn();
    const std::string annsName = ann.entry.info->name, carlsName = carl.entry.info->name;
    OpenFromHall(client, "Room", "UIRoom");
    Invite(ann);
    Invite(carl);
    EXPECT_TRUE(client.IsShown(In("TipWithTween")));
    // The names are in the order of the invitations. No start is requested while the question is
    // open.
    EXPECT_EQ(QuestionAfterTapOn("Start"), "Not here yet: " + annsName + ", " + carlsName + ". Start anyway?");
    EXPECT_FALSE(client.IsShown(In("TipWithTween"))) << "covers the question";
    client.Picture("play-two-missing");
    JoinClient(ann);
    client.Run(0.2);
    // The open question is updated when one of them arrives.
    EXPECT_EQ(client.TextOf("HostQuestion/Window/Message"), "Not here yet: " + carlsName + ". Start anyway?");
    JoinClient(carl);
    // With nobody left to wait for, the question goes away, but it doesn't start the match by
    // itself.
    client.RunUntilGone("HostQuestion", 1);
    EXPECT_EQ(CountOf(StartMatchReqID), 0u);
    EXPECT_EQ(QuestionAfterTapOn("Start"), "");
    EXPECT_EQ(CountOf(StartMatchReqID), 1u);
}

TEST_F(rooms, PlayDoesntWaitForFriendWhoCanGetNoSeat) {
    BarePlayer carl("carl", [this] { client.Frame(); });
    Enter(1);
    carl.LogIn();
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2", 1);
    Invite(ann);
    // Two are invited for a single free seat.
    Invite(carl);
    JoinClient(ann);
    // Ann has taken the seat, so waiting for Carl would be in vain.
    EXPECT_EQ(QuestionAfterTapOn("Start"), "");
    EXPECT_EQ(CountOf(StartMatchReqID), 1u);
}

// The platform closes the room while the host is offline. Nobody is invited to his new one.
TEST_F(rooms, HostWhoGetsNewRoomIsntAskedToWait) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    InviteAnn();
    // Ann is invited, so there is a question that can be out of date after the new room.
    EXPECT_NE(QuestionAfterTapOn("Start"), "");
    client.servers().Replace(
        GetRoomInfoID, [](standin::Line& line, const Pack&) { line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{}); });
    client.servers().network().Cut(standin::kPlatformPort);
    // The first request was for the old room. The second shows that the client has replaced it
    // after the platform said that there is none.
    client.RunUntil([this] { return CountOf(CreateRoomReqID) == 2; }, 10, "the new room");
    client.RunUntilGone("HostQuestion", 1);
}

// The platform may keep the seat of a guest who has lost her connection, but describe it as free. She would lose it if
// the host left the room.
TEST_F(rooms, HostStaysInRoomWhenHeChangesItsModeAfterGuestIsGone) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    InviteAnn();
    JoinClient(ann);
    // She leaves properly here, but the client can't tell this from a lost connection, since the
    // seat looks free either way.
    ann.platform->Ask<msg::ExitRoomResp>(ExitRoomReqID, msg::ExitRoomReq(), ExitRoomRespID);
    client.RunUntilDelivered();
    client.Tap("Modes/MT_BULLFIGHT");
    client.RunUntilGone("Away/Seat2", 1);
    // The first request is for the room itself. A second would mean that he had left it to get the
    // new mode.
    EXPECT_EQ(CountOf(CreateRoomReqID), 1u);
}

TEST_F(rooms, HostCanPlayWithoutFriendWhoDoesntCome) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    InviteAnn();
    client.Tap("Modes/MT_BULLFIGHT");  // the invitation stays valid
    client.RunUntilDelivered();
    EXPECT_NE(QuestionAfterTapOn("Start"), "");
    // The refusal keeps him in the room, so that Play can be tried again.
    client.servers().Refuse<msg::StartMatchResp>(StartMatchReqID, StartMatchRespID, msg::ErrorID::FAILED);
    client.Tap("HostQuestion/Window/OK");
    client.Tap("PopupMessage/Window/OK");
    LetAnnWait(31);
    // Later the same tap starts the match, so an invitation without an answer can't hold him up
    // for ever.
    EXPECT_EQ(QuestionAfterTapOn("Start"), "");
    client.RunUntilShown(In("UISelectRole"), 5);
}

TEST_F(rooms, BackAsksHostBeforeHisGuestsLoseTheirSeats) {
    BarePlayer carl("carl", [this] { client.Frame(); });
    Enter(1);
    carl.LogIn();
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    JoinClient(ann);
    JoinClient(carl);
    EXPECT_EQ(QuestionAfterTapOn("Back"), GetConstString("ROOM_CLOSE"));
    client.Picture("back-two-guests");
    client.Tap("HostQuestion/Window/Cancel");
    client.Run(0.3);
    // Cancel must leave the room as it is, with both guests in it.
    EXPECT_EQ(CountOf(ExitRoomReqID), 0u);

    // The question goes away with the last guest.
    EXPECT_NE(QuestionAfterTapOn("Back"), "");
    for (BarePlayer* const guest : {&ann, &carl}) {
        // The question must still be open as long as one guest is left.
        EXPECT_TRUE(client.IsShown("HostQuestion"));
        guest->platform->Ask<msg::ExitRoomResp>(ExitRoomReqID, msg::ExitRoomReq(), ExitRoomRespID);
        client.RunUntilDelivered();
    }
    client.RunUntilGone("HostQuestion", 1);
    // Alone in the room, he leaves with a single tap.
    EXPECT_EQ(QuestionAfterTapOn("Back"), "");
    EXPECT_TRUE(client.IsShown(In("UIHall")));
}

// Some platforms give people no account id, so the room can't tell who is there.
TEST_F(rooms, HostIsAskedNothingIfPeopleHaveNoIds) {
    Enter(1);
    // Such a member has a name and a role, but no account that could be compared with those of
    // invited friends.
    const auto named = [](const std::string& name) {
        return msg::RoomMemberInfo{.role_id = 1005, .user_info = msg::UserInfo{.name = name}};
    };
    const msg::RoomInfo room{.id = "12", .home_info = {named("He")}, .away_info = {named(ann.entry.info->name)}};
    client.servers().Replace(
        GetRoomInfoID,
        [=](standin::Line& line, const Pack&) {
            line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{msg::MatchType::MT_NORMAL, LT_ROOM, room});
        },
        100);
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntil([&] { return client.TextOf("Away/Seat1/Name") == ann.entry.info->name; }, 10, "the friend");
    // Ann seems to be in the room, but the client has no id to prove it. It can't say who is
    // missing, so it must not ask.
    Invite(ann, "Away/Seat2");
    client.servers().Refuse<msg::StartMatchResp>(StartMatchReqID, StartMatchRespID, msg::ErrorID::FAILED);
    // The start is refused, so an empty text here means that the request was sent without a
    // question.
    EXPECT_EQ(QuestionAfterTapOn("Start"), "");
    client.Tap("PopupMessage/Window/OK");
    EXPECT_EQ(QuestionAfterTapOn("Back"), "");
}

// The host cancels his search, but the request is lost with the connection. Then he starts another search before the
// platform has described his room.
TEST_F(rooms, LostCancellationDoesntEndTheNextSearch) {
    Enter(1);
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    const std::string id = RunScript("return TopPanelManager:Current().id");
    // Starts a search that finds nobody, because no match follows the answer.
    client.servers().Replace(
        StartMatchReqID, [](standin::Line& line, const Pack&) { line.Send(StartMatchRespID, msg::StartMatchResp()); },
        100);
    // The cancellation is lost with the connection, so the client must keep in mind to repeat it.
    client.servers().Replace(
        CancelMatchReqID, [&](standin::Line&, const Pack&) { client.servers().network().Cut(standin::kPlatformPort); });
    client.servers().Swallow(GetRoomInfoID, 100);
    client.Tap(In("UIRoom", "Start"));
    client.Tap(In("UIRoom", "Search/Cancel"));
    // The player's second entry, after his first and Ann's.
    client.RunUntil([&] { return CountOf(EnterPlatID) == 3; }, 15, "the next entry");
    client.RunUntilDelivered();
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilDelivered();
    // With this description the client could catch up on the cancellation. But by now another
    // search is running, which must go on.
    client.servers().Push(NotifyRoomInfoID,
                          msg::NotifyRoomInfo{msg::MatchType::MT_NORMAL, LT_ROOM, msg::RoomInfo{.id = id}});
    client.Run(1);
    EXPECT_TRUE(client.IsShown(In("UIRoom", "Search")));
    // The one request is that for the first search.
    EXPECT_EQ(CountOf(CancelMatchReqID), 1u);
}

TEST_F(rooms, GuestLeavesWithoutQuestion) {
    Enter(1);
    FollowAnn(LT_ROOM);
    // Nobody else loses a seat when a guest leaves, so there is nothing to ask.
    EXPECT_EQ(QuestionAfterTapOn("Back"), "");
    EXPECT_TRUE(client.IsShown(In("UIHall")));
}

// ---- changing places

TEST_F(rooms, RivalsChangePlacesIfBothAgree) {
    MeetOneOnOne();
    const std::string me = MainPlayer::Instance().Name();
    client.Tell();
    // The button changes sides without asking anybody, which needs a free seat there.
    client.Tap(In("UIRoom", "Swap"));
    client.Run(0.3);
    client.Picture("swap-full");
    EXPECT_NE(client.Tell().find(GetConstString("ROOM_SWAP_FULL")), std::string::npos);

    // She declines.
    client.Tap("Away/Seat1");
    const auto question = ann.platform->Await<msg::RoomActionResp>(RoomActionRespID);
    EXPECT_EQ(question.type, RAT_NOTIFY_CHANGE_POS);
    // Ann's messages name him by the account in his question, both when she declines and when she
    // asks herself.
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
    client.RunUntilShown("SeatQuestion", 1);
    client.Run(0.3);
    client.Picture("swap-question");
    EXPECT_EQ(client.TextOf("SeatQuestion/Window/OK/Text"), GetConstString("STR_ACCEPT"));
    client.Tap("SeatQuestion/Window/OK");
    // The two have exchanged sides, though neither of them has left the room.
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
            // Both must be rivals. On his own side, a change of places with him would make no
            // sense.
            ChangeSides(*rival, 1);
        }
        client.RunUntilDelivered();
        for (BarePlayer* const rival : {&ann, &bob}) {
            // Drops the news of the seats, so that AnswerTo later finds the answer to the swap
            // first.
            rival->platform->Forget();
            // Ann asks first, so her question is shown and Bob's has to wait.
            AskForClientsSeat(*rival);
            client.RunUntilDelivered();
        }
    }
    void AwaitQuestion(const BarePlayer& rival) {
        // The name is part of the text, so this also tells whose question is open. The window
        // alone could still be the one of the other rival.
        const std::string question = Format(GetConstString("ROOM_SWAP_QUESTION"), rival.entry.info->name);
        client.RunUntil(
            [&] { return client.IsShown("SeatQuestion") && client.TextOf("SeatQuestion/Window/Message") == question; },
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
    client.Tap("SeatQuestion/Window/Cancel");
    EXPECT_EQ(AnswerTo(ann), RAT_NOTIFY_CANCEL_CHANGE_POS);
    // Bob's question comes up after the answer to Ann, without another request from him.
    AwaitQuestion(bob);
    client.Tap("SeatQuestion/Window/OK");
    EXPECT_EQ(AnswerTo(bob), RAT_NOTIFY_CONFIRM_CHANGE_POS);
}

TEST_F(twoRivals, SecondIsDeclinedIfFirstGetsTheSeat) {
    AwaitQuestion(ann);
    client.Tap("SeatQuestion/Window/OK");
    EXPECT_EQ(AnswerTo(ann), RAT_NOTIFY_CONFIRM_CHANGE_POS);
    // The player has changed sides, so Bob sits on the same side now and his question is void. He
    // gets a refusal instead of waiting in vain.
    EXPECT_EQ(AnswerTo(bob), RAT_NOTIFY_CANCEL_CHANGE_POS);
    client.Run(0.5);
    EXPECT_FALSE(client.IsShown("SeatQuestion"));
}

TEST_F(twoRivals, QuestionOfRivalWhoChangesSidesGoesAway) {
    AwaitQuestion(ann);
    // She moves to the player's side by herself. Her question must go, and Bob's takes its place
    // until he does the same.
    ChangeSides(ann, 0);
    AwaitQuestion(bob);
    ChangeSides(bob, 0);
    client.RunUntilGone("SeatQuestion", 1);
}

TEST_F(rooms, QuestionClosesWithRoom) {
    Enter(1);
    FollowAnn(LT_ROOM);
    AskForClientsSeat(ann);
    client.RunUntilShown("SeatQuestion", 1);
    // She is the host, so her exit closes the room while his question is still open.
    ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
    client.RunUntilShown(In("UIHall"));
    client.Run(0.3);
    client.Picture("hall-after-question");
    EXPECT_FALSE(client.IsShown("SeatQuestion"));
}

TEST_F(rooms, UnansweredQuestionDoesntCoverTheChoiceOfRoles) {
    MeetOneOnOne();
    AskForClientsSeat(ann);
    client.RunUntilShown("SeatQuestion", 1);
    // Starts the search by script, as the open question may be in the way of a tap on the button.
    RunScript("TopPanelManager:Current().search:Start()");
    client.RunUntilShown(In("UISelectRole"), 5);
    client.Run(0.3);
    EXPECT_FALSE(client.IsShown("SeatQuestion"));
}

TEST_F(rooms, QuestionHasButtonsEvenIfNameBeginsWithBracket) {
    MeetOneOnOne();
    // Raises the message within the client, because the name is part of the test. Text in square
    // brackets can be a code for colours, as on the loading screen, so such a name could be
    // mistaken for markup.
    RunScript(R"(Net.Message(MsgID.RoomActionRespID):Raise{
        type = RoomActionType.RAT_NOTIFY_CHANGE_POS,
        user_info = {acc_id = "7", name = "[Pier] Bob"},
        pos_action = {dest_acc_id = MainPlayer.Instance.AccountID, source_side = 2, source_pos = 1}})");
    client.RunUntilShown("SeatQuestion/Window/OK", 1);
}

TEST_F(rooms, QuestionAndOtherMessagesLeaveEachOtherOpen) {
    MeetOneOnOne();
    const auto showMessage = [&] {
        RunScript("CommonFunction.ShowPopupMsg('Other question', nil, function() end, function() end)");
        client.Run(0.5);
    };
    // This message is open before the question, and a second one comes while the question is open.
    // Neither may replace it.
    showMessage();
    AskForClientsSeat(ann);
    client.RunUntilShown("SeatQuestion", 1);
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"), "Other question");
    showMessage();
    EXPECT_TRUE(client.IsShown("SeatQuestion"));
    ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
    client.RunUntilGone("SeatQuestion", 1);
    // The room closes its own question when she leaves, and the other message stays.
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"), "Other question");
}

}  // namespace
}  // namespace hc
