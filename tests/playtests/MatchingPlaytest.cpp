// Tests the way from "Play" to a match with others: the search, its confirmation and the choice of roles. Servers differ
// in what they send, so some of these tests play their part.
#include <gtest/gtest.h>

#include <algorithm>

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "schema/msg/Leagues.h"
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
using msg::ErrorID;
using standin::Code;

// The role defaults to 1005, which is also in the role lists that the tests offer. So "Ready"
// without a prior choice sends 1005, and a test that wants another role has to tap it first.
msg::RoomMemberInfo MemberOf(const std::string& account, const std::string& name, uint32_t role = 1005) {
    return {.role_id = role, .user_info = msg::UserInfo{.acc_id = account, .name = name}};
}

// Moves on by one character after each find, so overlapping occurrences count: "aa" is in "aaa"
// twice. The part must not be empty, since an empty one is found at each position, its end
// included.
size_t CountIn(std::string_view text, std::string_view part) {
    size_t count = 0;
    for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
    return count;
}

// Every test starts in the hall with a player of level 3 who is logged in, while Ann isn't yet.
// The helpers lead from there to a search: Search for the player alone, FollowAnnIntoRankedMatch
// with him as Ann's guest, and SearchWithAnn with him as her host. Tests then break the line, play
// the server, or let Ann act, and look at the screen and at the requests that the servers have
// heard.
class matching : public testing::Test {
protected:
    matching() {
        EnterHall(client);
        // The level rises while the player is in the hall, so the level-up has to be closed before
        // a test can tap anything else.
        client.servers().Change([](standin::Account& account) { account.info.level = 3; });
        CloseLevelUp(client);
    }

    TestServers& servers() { return client.servers(); }
    static std::string self() { return MainPlayer::Instance().AccountID(); }
    // Counts the requests of all players, Ann's included, and also those that a test has replaced,
    // swallowed or met with a cut line. A request that is lost and then repeated therefore counts
    // as 2.
    size_t CountOf(msg::MsgID request) { return servers().Heard(request).size(); }

    void Search() {
        OpenFromHall(client, "Ranked", "UIQualifyingNewer");
        client.Tap(In("UIQualifyingNewer", "Play"));
        client.RunUntilDelivered();
    }
    // Ann opens a room, and the player joins it.
    void FollowAnn() {
        // Ann logs in here for the first time. She must have an open room before she can invite
        // anybody to it.
        ann.LogIn();
        OpenAnnsRoom(LT_ROOM);
        const msg::UserInfo guest{.acc_id = self()};
        ann.platform->Send(RoomActionReqID,
                           msg::RoomActionReq{.type = msg::RoomActionType::RAT_INVITE, .user_info = guest});
        client.Tap("PopupMessage3/Window/OK");
        client.RunUntilShown(In("UIRoom"));
        client.RunUntilDelivered();
    }
    // Waits for the response, so the room exists when the next request of Ann follows.
    void OpenAnnsRoom(msg::LeagueType league) {
        const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_NORMAL, .league_type = league};
        ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
    }
    // Ann's friendly room becomes a ranked one, and she taps "Play" at once.
    void FollowAnnIntoRankedMatch() {
        // On return, the search is on the screen, but messages may still be on their way. Tests
        // that need a settled state call RunUntilDelivered next.
        FollowAnn();
        const msg::RoomActionReq change{.type = msg::RoomActionType::RAT_CHANGE_ROOM,
                                        .match_type = msg::MatchType::MT_NORMAL,
                                        .league_type = LT_QUALIFYING};
        // The response is awaited before the start is sent, so the search begins in a room that is
        // already ranked.
        ann.platform->Ask<msg::RoomActionResp>(RoomActionReqID, change, RoomActionRespID);
        ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
        client.RunUntilShown(In("UIRoom", "Search"));
    }
    // The player opens a ranked room, which Ann joins, and taps "Play".
    void SearchWithAnn() {
        // Ann enters but doesn't log in here, so she must have done so before, through FollowAnn
        // or LogIn.
        ann.Enter();
        // The constructor has raised the level before Ann had logged in, so it is done once more
        // now that she is there.
        servers().Change([](standin::Account& account) { account.info.level = 3; });
        OpenFromHall(client, "Ranked", "UIQualifyingNewer");
        client.Tap(In("UIQualifyingNewer", "Party"));
        client.RunUntilDelivered();
        // The platform gives the room its id, so the id is read from the scripts of the running
        // client.
        const msg::JoinRoomReq join{.room_id = RunScript("return TopPanelManager:Current().id"),
                                    .invite_source = msg::RoomInviteSource::RIS_WORLD};
        // Ann must be in the room before "Start" is tapped, or the player would search alone.
        ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
        client.RunUntilDelivered();
        client.Tap(In("UIRoom", "Start"));
        client.RunUntilDelivered();
    }
    // The player's connection is lost for some seconds. Ann's isn't, and she does something meanwhile.
    void LoseLineWhile(const std::function<void()>& act) {
        // A meddler that returns true has dealt with the request, and false lets it through. The
        // player's attempts to enter are hung up, while Ann's pass. This replaces any meddler that
        // a test has set, and leaves none behind.
        servers().meddler = [this](standin::Line& line, const Pack& request) {
            const bool isRefused = request.MessageID == EnterPlatID && line.player != ann.id();
            if (isRefused) line.HangUp();
            return isRefused;
        };
        // The cut hits the whole port, Ann's line too. She enters again at once, so that what she
        // does in act reaches the platform while the player is still away.
        servers().network().Cut(standin::kPlatformPort);
        ann.Enter();
        act();
        client.Run(0.5);
        servers().meddler = nullptr;
        // Refused attempts have been counted as well. So the number is taken after the refusals
        // end, and one entry more means that the player himself is back.
        const size_t entries = CountOf(EnterPlatID);
        client.RunUntil([&] { return CountOf(EnterPlatID) > entries; }, 8, "the next entry");
        // Gives the client time to learn the state of its room and to react before the test looks
        // at the screen.
        client.Run(1);
    }

    TestClient client;
    // Ann is declared after the client because her function runs its frames. So she is created
    // after it and destroyed before it, and the function doesn't outlive what it uses.
    BarePlayer ann{"ann", [this] { client.Frame(); }};
};

// ---- the search

TEST_F(matching, PlayShowsTheSearchAtOnce) {
    // With this delay, no answer can have arrived in the first frames. The search must show
    // because of the tap itself, and must not flicker when the answer comes.
    servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    client.Tap(In("UIQualifyingNewer", "Play"));
    for (int frame = 0; frame < 60; ++frame) {
        ASSERT_TRUE(client.IsShown(In("UIRoom", "Search"))) << frame;
        client.Frame();
    }
}

TEST_F(matching, RefusedSearchIsNotShown) {
    servers().Refuse<msg::StartMatchResp>(StartMatchReqID, StartMatchRespID, ErrorID::QUALIFYING_COOL);
    Search();
    // The refusal has to be reported, since this tap needs its message. The second that follows
    // would reveal a search that comes back.
    client.Tap("PopupMessage/Window/OK");
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
}

TEST_F(matching, SearchGoesOnAfterReconnection) {
    Search();
    servers().network().Cut(standin::kPlatformPort);
    // The player does nothing after the cut. The choice of roles can open only if the search has
    // survived the reconnection or has been taken up again.
    client.RunUntilShown(In("UISelectRole"), 8);
}

TEST_F(matching, CancelledSearchDoesntBeginAgainAfterReconnection) {
    Search();
    // The request is consumed and the line cut in its place, so the platform doesn't learn of the
    // cancellation. After the return, the client must neither show the search nor ask for one: the
    // single start is that of Search.
    servers().Replace(CancelMatchReqID,
                      [&](standin::Line&, const Pack&) { servers().network().Cut(standin::kPlatformPort); });
    client.Tap(In("UIRoom", "Search/Cancel"));
    client.Run(8);
    EXPECT_TRUE(client.IsInReach(client.RunUntilShown(In("UIRoom", "Start"))));
    EXPECT_EQ(CountOf(StartMatchReqID), 1u);
}

// The platform keeps the player's room while he reconnects, and searches on, since "Cancel" was lost. The connection is
// lost once more before it has described the room.
TEST_F(matching, LostCancelIsRepeatedIfPlatformKeepsRoom) {
    Search();
    // The handler below describes the same kind of room that the client has asked for, so its
    // types are taken from the client's own request.
    const auto room = Decode<msg::CreateRoomReq>(servers().Heard(CreateRoomReqID).at(0));
    EXPECT_TRUE(room.qualifying);
    servers().Replace(CancelMatchReqID,
                      [&](standin::Line&, const Pack&) { servers().network().Cut(standin::kPlatformPort); });
    bool isFirst = true;
    servers().Replace(
        GetRoomInfoID,
        [&](standin::Line& line, const Pack&) {
            // The first question about the room costs the connection, and later ones are answered.
            // The client must therefore remember the lost "Cancel" over two reconnections, and may
            // send it once it knows that the room is kept.
            if (std::exchange(isFirst, false)) return servers().network().Cut(standin::kPlatformPort);
            const msg::RoomInfo kept{.id = "7", .master_acc_id = self(), .home_info = {MemberOf(self(), "He")}};
            line.Send(NotifyRoomInfoID, msg::NotifyRoomInfo{room.match_type, room.league_type, kept});
        },
        10);
    client.Tap(In("UIRoom", "Search/Cancel"));
    // The first request is the lost one, the second its repetition. A second start would mean that
    // the client had begun a search anew instead.
    client.RunUntil([&] { return CountOf(CancelMatchReqID) == 2; }, 8, "the second request");
    EXPECT_EQ(CountOf(StartMatchReqID), 1u);
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
}

TEST_F(matching, GuestWhoseLineBreaksDuringSearchIsMatchedWithHisFriend) {
    FollowAnnIntoRankedMatch();
    client.RunUntilDelivered();
    // Nothing happens while he is away, so the search must be on the screen again when he returns,
    // and the question must still reach him.
    LoseLineWhile([] {});
    EXPECT_TRUE(client.IsShown(In("UIRoom", "Search")));
    client.Tap(In("MatchConfirm", "Window/Cancel"));
    client.RunUntilDelivered();

    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UIRoom", "Search"));
    // The second round is harder: the client starts anew and remembers nothing of the search, so
    // it has to learn of it from the platform.
    client.Restart();
    client.RunUntilShown(In("MatchConfirm"), 20);
}

TEST_F(matching, SearchThatFriendHasCancelledDoesntGoOnAfterReconnection) {
    const auto cancel = [this] { ann.platform->Send(CancelMatchReqID, msg::CancelMatchReq()); };
    FollowAnnIntoRankedMatch();
    LoseLineWhile(cancel);
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
    // He leaves Ann's room, since SearchWithAnn starts from the hall. The second part repeats the
    // loss with him as the host, whose client might otherwise ask for the search again.
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilShown(In("UIHall"), 1);

    SearchWithAnn();
    LoseLineWhile(cancel);
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
    EXPECT_EQ(CountOf(StartMatchReqID), 2u) << "Ann's and his own.";
}

TEST_F(matching, CancelAndNextSearchOfFriendAreSeenHoweverTheLineBreaks) {
    FollowAnnIntoRankedMatch();
    client.RunUntilDelivered();
    servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    ann.platform->Send(CancelMatchReqID, msg::CancelMatchReq());
    // Her request arrives after 0.3 s, and the news would reach him after 0.6 s. At 0.45 s, the
    // platform has ended the search and the news is still under way, so the cut loses it.
    client.Run(0.45);
    // In the second round, there is no news to lose. The return itself must not bring the ended
    // search back either.
    for (int times = 0; times < 2; ++times) {  // first, the news of her cancellation is lost
        servers().network().Cut(standin::kPlatformPort);
        ann.Enter();
        client.Run(2);
        EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
    }
    // Having missed a cancellation must not make the client deaf to the next search.
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UIRoom", "Search"), 2);
}

// The platform refuses his "Cancel", because Ann has ended the question before.
TEST_F(matching, NextSearchOfFriendIsSeenIfBothHaveDeclined) {
    FollowAnnIntoRankedMatch();
    client.RunUntilShown(In("MatchConfirm"), 5);
    // The delay makes both cancellations cross: Ann's is sent first, and he taps before any news
    // of it can reach him.
    servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    ann.platform->Send(CancelMatchReqID, msg::CancelMatchReq());
    client.Tap(In("MatchConfirm", "Window/Cancel"));
    // A request and its answer take 0.6 s, so within this second he has got both the news and the
    // refusal.
    client.Run(1);
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    client.RunUntilShown(In("UIRoom", "Search"), 1);
}

// The question ends while he has no connection. If it is still open on his screen, he reads why, as the others do.
TEST_F(matching, QuestionClosesIfFriendHasDeclinedDuringLostConnection) {
    const auto tap = [this](const char* button) { client.Tap(In("MatchConfirm", button)); };
    const auto accept = [&] {
        tap("Window/OK");
        client.RunUntilDelivered();
    };
    const auto cancel = [this] { ann.platform->Send(CancelMatchReqID, msg::CancelMatchReq()); };
    const auto search = [this] { ann.platform->Send(StartMatchReqID, msg::StartMatchReq()); };
    // Each case says what he does before the line breaks, what happens while he is away, and how
    // often he must then read that the room wasn't ready. He reads it once if Ann has declined,
    // and not at all if he has declined himself or the match begins.
    struct Case {
        const char* what;
        std::function<void()> before, meanwhile;
        size_t messages;
    };
    const Case cases[] = {
        {"She declines.", [] {}, cancel, 1},
        {"He has accepted, and she declines.", accept, cancel, 1},
        {"He has accepted. She declines, and searches again.", accept,
         [&] {
             cancel();
             search();
         },
         1},
        {"He declines.",
         [&] {
             tap("Window/Cancel");
             client.RunUntilDelivered();
         },
         [] {}, 0},
        {"Both decline, and his request is lost.", [&] { tap("Window/Cancel"); }, cancel, 0},
        {"He declines, and his request is lost twice.",
         [&] {
             tap("Window/Cancel");
             // The cut loses the first request, and the repetition is swallowed after his return.
             // The loop then breaks the line once more, so the client has to send its "Cancel" a
             // third time.
             LoseLineWhile([this] { servers().Swallow(CancelMatchReqID); });
         },
         cancel, 0},
        {"Both accept.", accept, [this] { ann.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed()); }, 0},
    };
    FollowAnnIntoRankedMatch();
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        client.RunUntilShown(In("MatchConfirm"), 5);
        // Tell returns what has happened since its last call. This call discards the past, so that
        // the count below concerns this case alone.
        client.Tell();
        each.before();
        LoseLineWhile(each.meanwhile);
        EXPECT_FALSE(client.IsShown(In("MatchConfirm")));
        EXPECT_EQ(CountIn(client.Tell(), GetConstString("ROOM_NOT_READY")), each.messages);
        if (client.IsShown(In("UISelectRole"))) return;
        // Ends whatever search the case has left, such as the one that Ann has begun again, so
        // that each case starts with a fresh one.
        cancel();
        client.Run(10);  // or his client would ask whether to reconnect, after so many losses
        search();
    }
    // Reached if no case has led to the choice of roles, so the test can't pass without a match.
    ADD_FAILURE() << "The match hasn't begun.";
}

TEST_F(matching, HostReadsThatGuestHasDeclinedDuringLostConnection) {
    ann.LogIn();
    SearchWithAnn();
    client.RunUntilShown(In("MatchConfirm"), 5);
    client.Tell();
    // Here the player owns the room and Ann is the guest. Her refusal must end his search and give
    // him the same message, once.
    LoseLineWhile([this] { ann.platform->Send(CancelMatchReqID, msg::CancelMatchReq()); });
    EXPECT_EQ(CountIn(client.Tell(), GetConstString("ROOM_NOT_READY")), 1u);
    EXPECT_FALSE(client.IsShown(In("MatchConfirm")));
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
}

// Other platforms say nothing about the question when he returns. If he has accepted, they may still prepare the match.
TEST_F(matching, GuestWhoMissesQuestionReadsWhyItClosesOnAnyPlatform) {
    FollowAnn();
    LoseLineWhile([] {});
    for (const bool hasAccepted : {false, true}) {
        SCOPED_TRACE(hasAccepted);
        // The test pushes the question itself, in a friendly room without a search. The platform
        // therefore knows nothing of it and can't mention it when he returns.
        const msg::NotifyMatchingConfirm question{.home_member_info = {MemberOf(self(), "He")}, .confirm_time = 9};
        servers().Push(NotifyMatchingConfirmID, question);
        client.RunUntilShown(In("MatchConfirm"));
        if (hasAccepted) client.Tap(In("MatchConfirm", "Window/OK"));
        client.Tell();
        LoseLineWhile([] {});
        // No end of the question will be sent, so the client has to close it by its own countdown
        // of 9 s, which continues while he is away.
        client.RunUntilGone(In("MatchConfirm"), 20);
        client.Run(0.1);
        // Without an answer he reads the reason. After "OK" he reads nothing, since the match may
        // still come.
        EXPECT_EQ(CountIn(client.Tell(), GetConstString("ROOM_NOT_READY")), hasAccepted ? 0u : 1u);
    }
}

// Without the search, a host could change the room to a friendly one, and would close it for all.
TEST_F(matching, WhoeverLogsInAgainSeesAtOnceThatHisRoomSearches) {
    // Run for a guest and then for a host. A restarted client has no memory of the search, so it
    // must be visible as soon as the messages about the room have arrived.
    const auto restart = [this] {
        client.Restart();
        client.RunUntilShown(In("UIRoom"), 20);
        client.RunUntilDelivered();
        EXPECT_TRUE(client.IsShown(In("UIRoom", "Search")));
    };
    FollowAnnIntoRankedMatch();
    restart();
    client.Tap(In("UIRoom", "Back"));
    SearchWithAnn();
    restart();
    // The search shown after the restart must be a working one: its "Cancel" has to end it for
    // good.
    client.Tap(In("UIRoom", "Search/Cancel"));
    client.Run(5);
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
}

// His "Cancel" was lost with the connection, and the platform reports that his room still searches.
TEST_F(matching, CancelledSearchIsntShownAgainBeforeCancelIsRepeated) {
    Search();
    // The "Cancel" costs the connection, and each attempt to enter is hung up until the meddler is
    // removed. This keeps him away for about 4.5 s, while the platform goes on searching.
    servers().meddler = [this](standin::Line& line, const Pack& request) {
        if (request.MessageID == CancelMatchReqID) servers().network().Cut(standin::kPlatformPort);
        if (request.MessageID == EnterPlatID) line.HangUp();
        return request.MessageID == CancelMatchReqID || request.MessageID == EnterPlatID;
    };
    client.Tap(In("UIRoom", "Search/Cancel"));
    client.Run(4.5);
    servers().meddler = nullptr;
    // Looks at every frame for 5 s, because a search that flashes up just until the repeated
    // "Cancel" is answered would escape a single look at the end.
    for (const double end = Clock::Seconds() + 5; Clock::Seconds() < end; client.Frame())
        ASSERT_FALSE(client.IsShown(In("UIRoom", "Search")));
    EXPECT_EQ(CountOf(CancelMatchReqID), 2u);
}

// The player taps "Play" repeatedly, because no spinner shows him that the first tap counts. He cancels the search
// before all responses have arrived. Later, he searches again.
TEST_F(matching, RepeatedTapsOnPlayDontUndoCancel) {
    standin::Line* his = nullptr;
    // Remembers the line of the latest request and lets all requests pass. Ann isn't logged in
    // here, so it is the player's. Opening the room must have sent something before the pointer is
    // used.
    servers().meddler = [&](standin::Line& line, const Pack&) {
        his = &line;
        return false;
    };
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap(In("UIRoom", "Ranked"));
    client.Run(5);
    servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    for (int times = 0; times < 2; ++times) {
        SCOPED_TRACE(times);
        // The message takes 0.3 s, so it has arrived when the taps begin after 0.35 s. What it
        // says about another room must not disturb the search that follows.
        his->Send(DestroyRoomID, msg::DestroyRoom{});  // about an earlier room
        client.Run(0.35);
        // The taps are 0.1 s apart, and an answer takes 0.6 s. None has come by the last tap, so
        // answers may still arrive after the "Cancel" and must not show the search again.
        for (int taps = 0; taps < 3; ++taps) {
            client.Tap(In("UIRoom", "Start"));
            client.Run(0.1);
        }
        client.RunUntilShown(In("UIRoom", "Search/Cancel"), 1);
        client.Tap(In("UIRoom", "Search/Cancel"));
        client.Run(1.5);
        EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
        client.Run(10);
    }
    // Ignoring late answers must not last: a new tap has to show a search that stays.
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilShown(In("UIRoom", "Search"), 1);
}

TEST_F(matching, HostWhoLeavesEndsSearchFirst) {
    // A host who leaves has to send both requests, one to end the search and one to leave. Compare
    // the guest below, who must not end the search of the others.
    Search();
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilDelivered();
    EXPECT_EQ(CountOf(CancelMatchReqID), 1u);
    EXPECT_EQ(CountOf(ExitRoomReqID), 1u);
}

TEST_F(matching, GuestWhoLeavesDoesntEndSearch) {
    FollowAnnIntoRankedMatch();
    client.Tap(In("UIRoom", "Back"));
    client.RunUntilDelivered();
    EXPECT_EQ(CountOf(CancelMatchReqID), 0u);
    EXPECT_EQ(CountOf(ExitRoomReqID), 1u);
}

// ---- the confirmation

TEST_F(matching, GuestConfirmsRankedMatch) {
    FollowAnnIntoRankedMatch();
    client.RunUntilShown(In("MatchConfirm"));
    EXPECT_EQ(client.TextOf(In("MatchConfirm", "Window/Message")), "Ranked · Time left 10");
    client.Run(0.5);
    client.Picture("confirm");
    client.Tap(In("MatchConfirm", "Window/OK"));
    client.Run(0.5);
    client.Picture("confirmed");
    // After "OK", the button goes but the question stays, since Ann's answer is still missing. It
    // closes when the match is ready.
    EXPECT_FALSE(client.IsShown(In("MatchConfirm", "Window/OK")));
    ann.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed());
    client.RunUntilShown(In("UISelectRole"), 1);
    EXPECT_FALSE(client.IsShown(In("MatchConfirm")));
}

TEST_F(matching, GuestRefusesRankedMatchAndStaysInRoom) {
    FollowAnnIntoRankedMatch();
    client.RunUntilShown(In("MatchConfirm"));
    ann.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed());
    client.Tap(In("MatchConfirm", "Window/Cancel"));
    // Longer than the 10 s of the countdown, so the question has expired for everybody by the time
    // the room is examined.
    client.Run(15);
    EXPECT_TRUE(client.IsInReach(client.RunUntilShown(In("UIRoom", "Back"))));
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
}

// Ann has confirmed the match, but has no connection when the time is up.
TEST_F(matching, SearchEndsIfMateWhoHasConfirmedHasGone) {
    FollowAnnIntoRankedMatch();
    client.RunUntilShown(In("MatchConfirm"));
    ann.platform->Send(MatchingConfirmedID, msg::MatchingConfirmed());
    client.Run(7);
    // Ann's connection ends here, and nothing may use ann.platform after this. Of the 10 s, 7 have
    // passed, so the question must close within the 4 s allowed below although he accepts.
    ann.platform.reset();
    client.Tap(In("MatchConfirm", "Window/OK"));
    client.RunUntilGone(In("MatchConfirm"), 4);
    client.Run(0.5);
    EXPECT_TRUE(client.IsShown(In("UIRoom")));
    EXPECT_FALSE(client.IsShown(In("UIRoom", "Search")));
}

// The test plays a server that asks the player and Eve for a confirmation.
class confirmation : public matching {
protected:
    // Starts are answered by the test, and confirmations are swallowed, so the platform behind it
    // neither finds a match nor ends a question by itself. The large numbers keep both in force
    // for a whole test. Search then sends the first start, so counts of StartMatchReqID begin at
    // 1.
    confirmation() {
        servers().Replace(
            StartMatchReqID,
            [this](standin::Line& line, const Pack&) {
                // Reads the answer at each request, so a test can change it after the first search
                // has succeeded.
                line.Send(StartMatchRespID, msg::StartMatchResp{.league_type = LT_QUALIFYING, .result = Code(answer)});
            },
            100);
        servers().Swallow(MatchingConfirmedID, 100);
        Search();
    }
    void Ask() {
        servers().Push(NotifyMatchingConfirmID, msg::NotifyMatchingConfirm{.home_member_info = {MemberOf(self(), "He")},
                                                                           .away_member_info = {MemberOf("7", "Eve")},
                                                                           .confirm_time = 9,
                                                                           .league_type = LT_QUALIFYING});
        client.RunUntilShown(In("MatchConfirm"));
    }
    void Confirm() {
        client.Tap(In("MatchConfirm", "Window/OK"));
        // The platform would announce his confirmation to the players. As his request is
        // swallowed, the test has to send that news.
        servers().Push(NotifyMatchingConfirmedID, msg::NotifyMatchingConfirmed{.acc_id = self()});
        client.RunUntilDelivered();
    }
    // Takes the accounts that the server reports as not having confirmed. An empty list means that
    // all have.
    void End(std::vector<std::string> missing) {
        servers().Push(MatchingConfirmOverID, msg::MatchingConfirmOver{.acc_id = std::move(missing)});
        client.RunUntilDelivered();
        EXPECT_FALSE(client.IsShown(In("MatchConfirm")));
    }
    bool isSearching() { return client.IsShown(In("UIRoom", "Search")); }

    // Initialized before the constructor's body runs, so the search that it begins is accepted.
    ErrorID answer = ErrorID::SUCCESS;  // to requests for a search
};

// On a phone, the player was reading a message in another app when these countdowns began.
TEST_F(confirmation, CountdownsIncludeTheTimeInTheBackground) {
    servers().Push(NotifyMatchingConfirmID, msg::NotifyMatchingConfirm{.home_member_info = {MemberOf(self(), "He")},
                                                                       .away_member_info = {MemberOf("7", "Eve")},
                                                                       .confirm_time = 9,
                                                                       .league_type = LT_QUALIFYING});
    // Time goes on while no frame runs: 9 s less 5 s leaves 4, and below, 20 s less 15 s leaves 5.
    // A countdown that added up frames would show the full time.
    client.GoToBackground(5);
    client.RunUntilShown(In("MatchConfirm"));
    EXPECT_EQ(client.TextOf(In("MatchConfirm", "Window/Message")), "Ranked · Time left 4");

    servers().Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.league_type = LT_QUALIFYING,
                                                           .home_info = {MemberOf(self(), "He")},
                                                           .away_info = {MemberOf("7", "Eve")},
                                                           .time = 20,
                                                           .role_list = {1001, 1005}});
    client.GoToBackground(15);
    client.RunUntilShown(In("UISelectRole"));
    EXPECT_EQ(client.TextOf(In("UISelectRole", "Clock")), "5");
}

// If somebody else doesn't confirm, one server searches on, and says so. Another has ended the search, and begins it
// again. A third one lists the players who have confirmed, too, or sends no end of the confirmation at all.
TEST_F(confirmation, SearchGoesOnIfSomebodyElseDoesntConfirm) {
    struct Case {
        ErrorID answer;
        std::vector<std::string> missing;
        bool hasEnd = true;
    };
    // The first server refuses the new request because it searches already, which must look like
    // success to the player. The third names him although he has confirmed, so the client has to
    // trust its own knowledge of that.
    for (const Case& each : {Case{ErrorID::ALREADY_START_MATCHING, {"7"}}, Case{ErrorID::SUCCESS, {"7"}},
                             Case{ErrorID::SUCCESS, {self(), "7"}}, Case{ErrorID::SUCCESS, {}, false}}) {
        SCOPED_TRACE(each.missing.size());
        const size_t before = CountOf(StartMatchReqID);
        answer = each.answer;
        Ask();
        Confirm();
        if (each.hasEnd) End(each.missing);
        // Longer than the 9 s of the question, so that it also closes by itself in the case
        // without an end.
        client.Run(20);
        EXPECT_FALSE(client.IsShown(In("MatchConfirm")));
        // Exactly one new request per case, whatever the server has said: from 1 to 2 in the first
        // case, from 2 to 3 in the next.
        EXPECT_EQ(CountOf(StartMatchReqID), before + 1);
        EXPECT_TRUE(isSearching());
        EXPECT_FALSE(client.IsShown("PopupMessage"));
    }
}

TEST_F(confirmation, EachFoundMatchChimesOnce) {
    // Tell clears what it returns, so each call hears just the sounds since the one before. A
    // second call repeats the question while the first is still open.
    const auto chimes = [this] {
        Ask();
        client.Run(1.5);
        return client.Tell().find("sound screamProtect") != std::string::npos;
    };
    for (int twice = 0; twice < 2; ++twice) {
        EXPECT_TRUE(chimes());
        EXPECT_FALSE(chimes()) << "The platform has repeated its question.";
        Confirm();
        End({"7"});
    }
    // A question that he declines must not silence the next one, which belongs to a new search.
    EXPECT_TRUE(chimes());
    client.Tap(In("MatchConfirm", "Window/Cancel"));
    client.RunUntilDelivered();
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilDelivered();
    EXPECT_TRUE(chimes());
}

TEST_F(confirmation, SearchEndsForPlayerWhoDoesntConfirm) {
    Ask();
    // Lets the whole 9 s pass without an answer. The list then names him rightly, unlike in the
    // test above, and his search must end without a new request.
    client.Run(9);
    End({self(), "7"});
    EXPECT_FALSE(isSearching());
    client.Run(15);
    EXPECT_EQ(CountOf(StartMatchReqID), 1u);

    client.Tap(In("UIRoom", "Start"));
    client.RunUntilDelivered();
    EXPECT_TRUE(isSearching());
}

// The platform announces the match long after the confirmation, and refuses the next search meanwhile.
TEST_F(confirmation, SearchStaysWhilePlatformPreparesMatch) {
    // Set after the constructor's search has succeeded, so it concerns the later requests, which
    // the client sends by itself.
    answer = ErrorID::ALREADY_GAMING;
    Ask();
    Confirm();
    End({});
    client.Run(25);
    EXPECT_TRUE(isSearching());
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    // The first start and two repetitions. Both are refused, but he sees neither a message nor an
    // end of the search.
    EXPECT_EQ(CountOf(StartMatchReqID), 3u);
    client.Tap(In("UIRoom", "Search/Cancel"));
    // The same refusal must be shown now, because he has asked for this search himself.
    client.Tap(In("UIRoom", "Start"));
    client.RunUntilShown("PopupMessage", 1);
    EXPECT_FALSE(isSearching());
}

TEST_F(confirmation, SearchStaysIfConnectionIsLostAfterConfirmation) {
    answer = ErrorID::ALREADY_GAMING;
    Ask();
    Confirm();
    servers().network().Cut(standin::kPlatformPort);
    // The end of the confirmation isn't sent here. The client asks again after its return and must
    // take the refusal as a sign that the match is coming.
    client.RunUntil([&] { return CountOf(StartMatchReqID) == 2; }, 15, "the next request");
    client.Run(15);
    EXPECT_TRUE(isSearching());
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

TEST_F(confirmation, MessageNamesPlayersSeat) {
    Ask();
    Confirm();
    const auto sent = Decode<msg::MatchingConfirmed>(servers().Heard(MatchingConfirmedID).at(0));
    EXPECT_EQ(sent.acc_id, self());
    // Ask lists him among the home members, and the client has to derive his side from that list.
    EXPECT_EQ(sent.side, static_cast<uint32_t>(msg::TeamType::TT_HOME));
}

// ---- the choice of roles

class choice : public matching {
protected:
    // Describes a match as a server would and lets the test alter it first. He is at home with
    // role 1005, and the choice lasts 30 s, unless the change says otherwise.
    void Offer(const std::function<void(msg::NotifyMatchInfo&)>& change = [](auto&) {}) {
        msg::NotifyMatchInfo match{.league_type = LT_QUALIFYING,
                                   .home_info = {MemberOf(self(), "He")},
                                   .away_info = {MemberOf("7", "Eve")},
                                   .time = 30,
                                   .game_room_id = "1",
                                   .role_list = {1001, 1005}};
        change(match);
        servers().Push(NotifyMatchInfoID, match);
        client.RunUntilShown(In("UISelectRole"));
    }
    // Returns how many chimes have sounded until shortly after the choice of roles has opened.
    size_t Chimes() {
        client.RunUntilShown(In("UISelectRole"));
        client.Run(1);
        return CountIn(client.Tell(), "sound screamProtect");
    }
};

// The server's my_side is tried with both values for each seat. Even with side 0 and his name in
// away_info, he must stand on his own side, so his account decides and not the number.
TEST_F(choice, PlayerIsOnHisOwnSideHoweverServerCountsSides) {
    for (const uint32_t side : {0, 1}) {
        for (const bool isHome : {false, true}) {
            SCOPED_TRACE(Format("side {0}, home {1}", side, isHome));
            Offer([&](msg::NotifyMatchInfo& match) {
                match.my_side = side;
                if (!isHome) std::swap(match.home_info, match.away_info);
            });
            // From the second offer on, the screen is already open and Offer returns at once. The
            // new names are there only after delivery.
            client.RunUntilDelivered();
            EXPECT_EQ(client.TextOf(In("UISelectRole", "Ours/Seat(Clone)/Name")), "He");
            EXPECT_EQ(client.TextOf(In("UISelectRole", "Theirs/Seat(Clone)/Name")), "Eve");
        }
    }
}

TEST_F(choice, LastsAsLongAsServerSays) {
    Offer();  // without the time that remains
    client.RunUntilDelivered();
    // Up to a second may have gone since the offer, so 29 is accepted for 30.
    EXPECT_GE(std::stoi(client.TextOf(In("UISelectRole", "Clock"))), 29);
    // The client must wait beyond the 30 s for a late match: no message after 40 s, but one before
    // 50 s.
    client.Run(40);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    client.RunUntilShown("PopupMessage", 10);  // no match has followed
}

TEST_F(choice, ManyRolesFitOnTheScreen) {
    client.Resize({960, 720});
    servers().Swallow(SelectFightRoleID, 2);
    Offer([](msg::NotifyMatchInfo& match) {
        match.role_list.clear();
        // Makes 16 roles, 1001 to 1008 and 1101 to 1108. The first and the last are tapped below,
        // as those at the edges are the likeliest to be out of reach.
        for (const uint32_t first : {1001, 1101}) {
            for (uint32_t role = first; role < first + 8; ++role) match.role_list.push_back(role);
        }
    });
    client.Run(0.5);
    client.Picture("many-roles");
    for (const uint32_t role : {1001, 1108}) {
        client.Tap(Format("Roles/Role{0}", role));
        client.RunUntilDelivered();
        EXPECT_EQ(Decode<msg::SelectFightRole>(servers().Heard(SelectFightRoleID).back()).role_id, role);
    }
}

// The host has tapped "Play", but a guest may be looking elsewhere.
TEST_F(choice, ChimesOnceForGuestOfFriendlyRoom) {
    FollowAnn();
    client.Run(1);
    client.Tell();  // the invitation has chimed, too
    ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
    EXPECT_EQ(Chimes(), 1u);
    const size_t entries = CountOf(EnterPlatID);
    servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([&] { return CountOf(EnterPlatID) > entries; }, 8, "the next entry");
    // The call above has emptied the record, so a sound counted here would come from the repeated
    // match.
    EXPECT_EQ(Chimes(), 0u) << "The platform has sent the same match again.";
}

TEST_F(choice, DoesntChimeForHostOfFriendlyRoom) {
    OpenFromHall(client, "Room", "UIRoom");
    client.RunUntilDelivered();
    client.Tap(In("UIRoom", "Start"));
    EXPECT_EQ(Chimes(), 0u);
}

// On some servers the players choose one after the other, and the countdown is that of each.
TEST_F(choice, LastsLongerIfPlayersChooseInTurn) {
    Offer();
    // Each choice must restart the countdown of 30 s. The waits of 28 s add up to 112 s, so a
    // single countdown would have run out long before.
    for (const char* const account : {"7", "8", "9"}) {
        client.Run(28);
        servers().Push(NotifySelectFightRoleID, msg::NotifySelectFightRole{.acc_id = account, .flag = 1});
    }
    client.Run(28);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    client.RunUntilShown("PopupMessage", 20);  // no match has followed
}

TEST_F(choice, PlayerChoosesAgainIfHisRoleIsRefused) {
    // This is the role that Offer gives him, so the first "Ready" is refused without any choice of
    // his.
    constexpr uint32_t kTaken = 1005;
    const auto answer = [](standin::Line& line, const Pack& pack) {
        const auto request = pack.Deserialize<msg::SelectFightRole>();
        const ErrorID result = request.role_id == kTaken ? ErrorID::ALREADY_OWNED_ROLE : ErrorID::SUCCESS;
        line.Send(
            NotifySelectFightRoleID,
            msg::NotifySelectFightRole{
                .acc_id = request.acc_id, .flag = request.flag, .role_id = request.role_id, .result = Code(result)});
    };
    // Covers the refused "Ready", the tap on the other role and the second "Ready".
    servers().Replace(SelectFightRoleID, answer, 3);
    // The seat must come back in role_pos. A value other than 0 shows that the client copies it
    // and doesn't leave the default.
    Offer([](msg::NotifyMatchInfo& match) { match.home_info[0].pos = 2; });
    client.Tap(In("UISelectRole", "Ready"));
    client.Tap("PopupMessage/Window/OK");
    client.Tap("Roles/Role1001");
    client.Tap(In("UISelectRole", "Ready"));
    client.RunUntilDelivered();
    EXPECT_TRUE(client.IsShown(In("UISelectRole", "Waiting")));
    const auto last = Decode<msg::SelectFightRole>(servers().Heard(SelectFightRoleID).back());
    EXPECT_EQ(last.role_id, 1001u);
    // The flag tells a final choice from a mere tap on a role, so the last request has to be the
    // "Ready".
    EXPECT_EQ(last.flag, 1u);
    EXPECT_EQ(last.role_pos, 2u);
}

// His connection breaks when he taps "Ready". So his client repeats the choice as soon as it is back, and once more when
// the platform describes the match again. By then, the choice is over.
TEST_F(choice, RepetitionThatComesTooLateCausesNoMessage) {
    Search();
    client.RunUntilShown(In("UISelectRole"), 8);
    servers().network().set_address(2);
    client.Tap(In("UISelectRole", "Ready"));
    // Clears the record, so that a message at any time until the loading screen is found below,
    // even if it has closed by then.
    client.Tell();
    client.RunUntilShown("UIChallengeLoading_1(Clone)", 15);
    EXPECT_EQ(client.Tell().find("PopupMessage"), std::string::npos);
}

// His choice has arrived. The connection breaks before he learns that all roles are chosen.
TEST_F(choice, RepetitionOfAcceptedChoiceCausesNoMessage) {
    Search();
    client.RunUntilShown(In("UISelectRole"), 8);
    servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(150)});
    client.Tap(In("UISelectRole", "Ready"));
    // The choice arrives after 0.15 s, and its answer would be back after 0.3 s. The cut at 0.2 s
    // falls between them.
    client.Run(0.2);
    servers().network().Cut(standin::kPlatformPort);
    client.Tell();
    client.RunUntilShown("UIChallengeLoading_1(Clone)", 15);
    // The client can't know that its choice has arrived, so it sends it again. The platform's
    // answer to this second one must not disturb him.
    EXPECT_EQ(CountOf(SelectFightRoleID), 2u);
    EXPECT_EQ(client.Tell().find("PopupMessage"), std::string::npos);
}

TEST_F(choice, LostChoiceIsSentAgain) {
    servers().Replace(SelectFightRoleID,
                      [&](standin::Line&, const Pack&) { servers().network().Cut(standin::kPlatformPort); });
    Offer();
    client.Tap(In("UISelectRole", "Ready"));
    client.RunUntil([&] { return CountOf(SelectFightRoleID) == 2; }, 8, "the second request");
    // The repetition must equal the lost request entirely, so that neither the role nor the
    // "Ready" changes on the way.
    EXPECT_EQ(servers().Heard(SelectFightRoleID)[0], servers().Heard(SelectFightRoleID)[1]);
}

// ---- the ranked screen

TEST_F(matching, RankedScreenFollowsNewScore) {
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    const std::string before = client.TextOf("Grade/Name");
    // The score arrives while the screen is open, so the grade has to change without reopening it.
    // Leaving and coming back afterwards must still work.
    servers().Push(RefreshQualifyingNewerInfoID, msg::RefreshQualifyingNewerInfo{.qualifying_newer_score = 100});
    client.RunUntilDelivered();
    EXPECT_NE(client.TextOf("Grade/Name"), before);
    client.Tap(In("UIQualifyingNewer", "Back"));
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
}

}  // namespace
}  // namespace hc
