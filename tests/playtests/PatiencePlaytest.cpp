// Tests the client against servers that refuse requests, fall silent or lose messages. Such a fault may cost a player
// seconds, but he can always leave.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/app/MatchPresenter.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Connection.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rankings.h"
#include "schema/msg/Rooms.h"
#include "schema/msg/Tasks.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/UICamera.h"
#include "standin/accounts/Account.h"
#include "standin/platform/Platform.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using msg::ErrorID;
using standin::Code;
using standin::Line;
using Reach = MemoryNetwork::Reach;

// Limits a match to 20 seconds, so that tests which play to the end with RunUntilOver() get there
// soon. The value belongs to the setup and has to be there before a TestClient is constructed from
// it.
TestSetup ShortMatches() {
    TestSetup setup;
    setup.servers.matchSeconds = 20;
    return setup;
}

// Stays in force until a test sets the port to Reach::open again, so a loop over several cases has
// to reopen the relay itself. The signature fits the "spoil" pointers in the tables below, which
// name this function directly.
void CloseRelay(TestServers& servers) {
    servers.network().set_reach(standin::kRelayPort, Reach::silent);
}

// Lets the platform handle a request only after this time.
Routine ServeLater(standin::Platform& platform, Line& line, PackTCP request, float seconds) {
    // The request is a parameter by value, so the coroutine keeps its own copy while it waits. The
    // platform and the line are only references: both must outlive the wait, and a restart of the
    // servers in between would break that.
    co_await WaitRealSeconds(seconds);
    platform.OnPack(line, request);
}

// The fixture for tests that need no real screens: the player is logged in, and the presenter is
// headless. Tests that look at the loading screen, the court or the hall's windows construct their
// own TestClient, under "patienceSeen".
class patience : public testing::Test {
protected:
    patience() { Arrive(); }

    // Separate from the constructor, because a test that restarts the client loses the login and
    // the headless presenter, and has to call this again.
    void Arrive() {
        LogIn(client);
        UseHeadlessPresenter();
        ShortenWayToHall(client);
    }

    TestServers& servers() { return client.servers(); }
    static MatchMsgCenter& center() { return MatchMsgCenter::Instance(); }
    // Needs a current match, because the pointer is dereferenced unchecked, and that match must
    // last through the wait. The comparison is strict: from turn 35, it waits until turn 56.
    // Progress alone isn't enough: the client must also have found no turn at which it differs
    // from the server.
    void PlayOn(double seconds) {
        const GameMatch& match = *Client::Current()->mCurMatch();
        const int32_t turn = match.curTurnID;
        client.RunUntil([&] { return match.curTurnID > turn + 20; }, seconds, "more turns");
        EXPECT_FALSE(TurnController::Instance().syncCheck()->outsyncFrame());
    }

    // As a member with an initializer, the client exists before the constructor's body runs, so
    // Arrive() can already use it.
    TestClient client{ShortMatches()};
};

// ---- lost messages are requested again

TEST_F(patience, MatchStartsWithinSecondsDespiteLostMessage) {
    struct Case {
        const char* what;
        void (*spoil)(TestServers& servers);
        double seconds;  // limit for each of two steps: until the match is created, and then for 20 turns
    };
    // A call of Swallow() or Refuse() without a count spoils one request, so the client's next try
    // gets through. That is why these cases end in a match, while the same faults with a count of
    // 100, further below, end in a message.
    const Case cases[] = {
        {"nothing", [](TestServers&) {}, 3},
        {"the entry", [](TestServers& s) { s.Swallow(EnterGameSrvID); }, 9},
        {"the begin", [](TestServers& s) { s.Swallow(GameBeginReqID); }, 13},
        {"the first turns", [](TestServers& s) { s.Swallow(NextPlayFrameID); }, 7},
        {"the relay, for a while", CloseRelay, 9},
        {"the relay's old line",
         [](TestServers& s) {
             s.Refuse<msg::EnterGameSrvResp>(EnterGameSrvID, EnterGameSrvRespID, ErrorID::LOGIN_SERVER_REPEAT);
         },
         9},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The fault must be in place before the search, or the first request could slip through
        // unspoiled.
        c.spoil(servers());
        SearchRankedMatch(client);
        client.Run(1);
        // Matters only after CloseRelay(), which would otherwise last for the whole case; for the
        // other cases the port is open already. The relay is thus out of reach for the first
        // second after the search.
        servers().network().set_reach(standin::kRelayPort, Reach::open);
        client.RunUntil([] { return Client::Current()->mCurMatch(); }, c.seconds, "the match");
        PlayOn(c.seconds);
        // The recovery has to be silent: a message that the player must dismiss would count as a
        // failure, even if the match runs. After that he leaves, so that the next case starts
        // without a match.
        EXPECT_FALSE(client.IsShown("PopupMessage"));
        center().OptionExitMatch();
        client.Run(1);
    }
}

// The relay can't be reached for four seconds, which is longer than a connection attempt may take. The match must begin
// all the same.
TEST_F(patience, MatchStartsAfterRelayWasBrieflyUnreachable) {
    // The option is set before the servers restart, and the client restarts after them. Its login
    // is gone by then, so Arrive() has to run a second time before a match can be asked for.
    servers().options.relaysByDatagrams = false;
    servers().Restart();
    client.Restart();
    Arrive();
    // Both kinds of outage are tried, since an attempt that gets no reply and one that is turned
    // down reach the client in different ways. The outage takes 4 of the seconds after the search,
    // and the match must exist at most 5 seconds later.
    for (const Reach reach : {Reach::silent, Reach::refusing}) {
        servers().network().set_reach(standin::kRelayPort, reach);
        SearchRankedMatch(client);
        client.Run(4);
        servers().network().set_reach(standin::kRelayPort, Reach::open);
        client.RunUntil([] { return Client::Current()->mCurMatch(); }, 5, "the match");
        PlayOn(5);
        EXPECT_FALSE(client.IsShown("PopupMessage"));
        center().OptionExitMatch();
        client.Run(1);
    }
}

TEST_F(patience, InvalidResponseDoesntBreakConnection) {
    client.log().ExpectError("");
    // PacketBytes() wraps the bad body in a proper packet, so the client can still tell where the
    // next packet begins. Only the first draw gets this answer; the second tap reaches the real
    // platform and must open the popup.
    servers().Replace(BuyLotteryReqID, [](Line& line, const Pack&) {
        line.SendBytes(line.PacketBytes(BuyLotteryRespID, "\x22\x09xy"));
    });
    OpenFromHall(client, "Lottery", "UILottery");
    client.Tap("Draw1/Go");
    client.Run(10);
    // Each login to the platform sends one EnterPlatID. The fixture's login accounts for the one
    // that is expected, so a second would show that the client had dropped the connection because
    // of a single bad body.
    EXPECT_EQ(servers().Heard(EnterPlatID).size(), 1u) << "The line was whole.";
    client.Tap("Draw1/Go");
    client.RunUntilShown(In("GoodsLotteryPopup"), 2);
}

// Heard() also counts requests that were swallowed. The ranking is therefore heard twice, once
// before and once after the reconnection, and the client must then let it go. The logins add up to
// 2: the fixture's and the one reconnection. A third would mean that the unanswered request keeps
// breaking the line.
TEST_F(patience, ARequestThatIsNeverAnsweredCostsOneReconnection) {
    client.log().ExpectError("Unhandled pack");
    servers().Swallow(RankListReqID, 100);
    Links::Instance().SendToPlatform(RankListReqID, msg::RankListReq());
    client.RunUntil([&] { return servers().Heard(RankListReqID).size() == 2; }, 10, "the second try");
    client.Run(1);
    // As a constexpr value, this can be used in the lambda below, although that captures nothing.
    constexpr auto kType = msg::SignType::ST_NORMAL;
    servers().Replace(SignReqID, [](Line& line, const Pack&) { line.Send(SignRespID, msg::SignResp{.type = kType}); });
    Links::Instance().SendToPlatform(SignReqID, msg::SignReq{.type = kType});
    client.Run(10);
    EXPECT_EQ(servers().Heard(EnterPlatID).size(), 2u);
}

TEST_F(patience, ATurnThatIsMissingIsAskedForAtOnce) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // Turns are also requested when a match begins, so the count is taken once play is under way,
    // and the test looks at the difference.
    const size_t asked = servers().Heard(NextPlayFrameID).size();
    // One check of the turns is answered with turn 100000, far ahead of the current one. The
    // client must notice the gap and ask for the turns before it, exactly once: a second request,
    // or a second entry in the log, would mean that it asks again while the answer is on its way.
    servers().Replace(CheckFrameSyncID, [](Line& line, const Pack&) {
        line.Send(PlayFrameID, msg::PlayFrame{.frames = {{.frame_num = 100'000, .inputs = {0}}}});
    });
    client.RunUntil([&] { return servers().Heard(NextPlayFrameID).size() > asked; }, 2, "the request");
    PlayOn(2);
    EXPECT_EQ(servers().Heard(NextPlayFrameID).size(), asked + 1);
    EXPECT_EQ(client.log().Count("Turn 100000 has arrived, but turn"), 1u);
}

// In each of two matches the first report fails and the second succeeds, which makes 4 reports.
// The account must still count 2 matches, so neither the lost nor the refused report may leave a
// trace there.
TEST_F(patience, MatchResultIsSentAgainIfLostOrRefused) {
    for (const bool isRefused : {false, true}) {
        if (isRefused) {
            servers().Refuse<msg::ExitGameResp>(ExitGameReqID, ExitGameRespID, ErrorID::MATCH_SERVER_ERROR);
        } else {
            servers().Swallow(ExitGameReqID);
        }
        AskForRankedMatch(client);
        RunUntilOver(client);
        // The client repeats an unanswered report after five seconds, so 6 seconds leave room for
        // one repetition and no more.
        client.RunUntil([] { return center().exitGameResp(); }, 6, "the result");
        center().BackToHallByMatch(center().match());
        client.Run(1);
    }
    const auto& reports = servers().Heard(ExitGameReqID);
    // An assertion that ends the test, because the next line reads the first two elements. These
    // must be equal byte for byte: the repetition is the same report, not a new one.
    ASSERT_EQ(reports.size(), 4u);
    EXPECT_EQ(reports[0], reports[1]);
    EXPECT_EQ(servers().account().info.qualifying_newer->race_times, 2u);
}

// Servers may send codes of their own. The client takes an unknown one for a success, and gives up only if no turn
// follows.
TEST_F(patience, UnknownResultCodeOfRelayCountsAsSuccess) {
    servers().Refuse<msg::EnterGameSrvResp>(EnterGameSrvID, EnterGameSrvRespID, ErrorID{4711});
    SearchRankedMatch(client);
    client.RunUntil([&] { return !servers().Heard(EnterGameSrvID).empty(); }, 5, "his wish");
    // The limit runs from the moment at which the relay hears the request. With a longer one, a
    // client that takes the code for a failure and simply asks again could pass as well.
    client.RunUntil([] { return Client::Current()->mCurMatch(); }, 1, "the match");
    PlayOn(9);
}

// ---- timeouts, after which the player gets a message and can leave

TEST_F(patience, ServerFailureShowsMessageAndEndsMatch) {
    struct Case {
        const char* what;
        bool isPlaying;  // true: the fault occurs during play; false: before the search
        void (*spoil)(TestServers& servers);
        const char* words;
        double seconds;
        // Where the message's button leads. A player who is sent away lands in "Startup" instead
        // of the hall. The loop doesn't log him in again, so such a case has to be the last one.
        const char* scene = "Hall";
    };
    const Case cases[] = {
        {"an entry that is refused", false,
         [](TestServers& s) {
             s.Refuse<msg::EnterGameSrvResp>(EnterGameSrvID, EnterGameSrvRespID, ErrorID::LOGIN_SERVER_CLOSED);
         },
         "STR_PVP_DISCONNECT", 3},
        {"a code that means no, again and again", false,
         [](TestServers& s) {
             // A single such answer would be forgiven, as the test above shows, so each new try
             // has to get the code too. Since the client takes it for a success, only the lack of
             // turns ends the wait. Hence the limit of 20 seconds, against 3 for the plain refusal
             // above.
             s.Refuse<msg::EnterGameSrvResp>(EnterGameSrvID, EnterGameSrvRespID, ErrorID{4711}, 100);
         },
         "MATCH_SERVER_SILENT", 20},
        {"an entry without an answer", false, [](TestServers& s) { s.Swallow(EnterGameSrvID, 100); },
         "MATCH_OUT_OF_REACH", 14},
        {"a relay behind a wall", false, CloseRelay, "MATCH_OUT_OF_REACH", 14},
        {"a begin that never comes", false, [](TestServers& s) { s.Swallow(GameBeginReqID, 100); }, "MATCH_NOT_BEGUN",
         52},
        {"turns that never come", false, [](TestServers& s) { s.Swallow(NextPlayFrameID, 100); }, "MATCH_SERVER_SILENT",
         16},
        {"a relay that falls silent", true, CloseRelay, "MATCH_SERVER_SILENT", 20},
        {"a platform that calls the match off", true,
         [](TestServers& s) { s.Push(ExitGameRespID, msg::ExitGameResp{.result = Code(ErrorID::MATCH_SERVER_ERROR)}); },
         "STR_PVP_DISCONNECT", 3},
        {"a relay that sends him away", true,
         [](TestServers& s) {
             s.Replace(CheckFrameSyncID, [](Line& line, const Pack&) {
                 line.Send(LogoutRespID, msg::LogoutResp{.type = static_cast<uint32_t>(msg::LogoutType::LOGOUT_KICK)});
             });
         },
         "STR_PVP_DISCONNECT", 7, "Startup"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // A fault during play is set only after the match runs, because it would otherwise spoil
        // the entry. The other faults concern the entry or the first turns, and must be in place
        // before the search.
        if (c.isPlaying) {
            AskForRankedMatch(client);
            RunUntilPlaying(client);
            c.spoil(servers());
        } else {
            c.spoil(servers());
            SearchRankedMatch(client);
        }
        client.RunUntilShown("PopupMessage", c.seconds + 2);  // a match is announced 2 s after the choice of roles
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), Format(CommonFunction::GetConstString(c.words), ""));
        client.Picture(c.words);
        // Takes back what is left of a count of 100, whichever case has run. Otherwise the next
        // case would stumble over the previous fault and show the wrong message.
        for (const msg::MsgID id : {EnterGameSrvID, GameBeginReqID, NextPlayFrameID}) servers().Swallow(id, 0);
        servers().network().set_reach(standin::kRelayPort, Reach::open);
        client.Tap("PopupMessage/Window/OK");
        client.RunUntilScene(c.scene);
        // Leaving must clear both the match and the connection to the relay. A remainder of either
        // could disturb the next match, even though the hall is already on the screen.
        EXPECT_FALSE(Client::Current()->mCurMatch());
        EXPECT_FALSE(NetworkManager::Current()->m_gameConn());
        client.Run(1);
    }
}

// The message isn't final while the relay is silent: it stays for as long as the silence lasts,
// without the loading sign beside it, and goes away without a tap once turns arrive again. The
// match then continues from where it stood, although the silence may have lasted longer than its
// 20 seconds.
TEST_F(patience, MatchContinuesWhenSilentRelayRespondsAgain) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    CloseRelay(servers());
    client.RunUntilShown("PopupMessage", 40);
    client.Run(10);
    EXPECT_TRUE(client.IsShown("PopupMessage"));
    EXPECT_FALSE(client.IsShown("NetLoading"));
    servers().network().set_reach(standin::kRelayPort, Reach::open);
    client.RunUntilGone("PopupMessage");
    PlayOn(5);
    EXPECT_FALSE(center().isMatchOver());
}

TEST_F(patience, MissingMatchAnnouncementShowsMessage) {
    struct Case {
        const char* promise;
        // A std::function, unlike the plain pointers in the other tables, because these lambdas
        // capture the fixture.
        std::function<void()> make;
        double countdown;  // countdown in the platform's message, in seconds
    };
    const Case cases[] = {
        {"a choice of roles", [&] { servers().Push(NotifyMatchInfoID, msg::NotifyMatchInfo{.remain_time = 20}); }, 20},
        {"roles that are chosen",
         [&] { servers().Push(NotifyEntryPrePareID, msg::NotifyEntryPrePare{.prepare_time = 2}); }, 2},
        {"a section that is open",
         [&] {
             // The room is confirmed, but the request never reaches the platform's own handler, so
             // no match is announced after it.
             servers().Replace(CreateRoomReqID, [](Line& line, const Pack&) {
                 line.Send(CreateRoomRespID, msg::CreateRoomResp{.league_type = msg::LeagueType::LT_CAREER});
             });
             Links::Instance().SendToPlatform(CreateRoomReqID, msg::CreateRoomReq{.acc_id = ""});
         },
         0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.promise);
        c.make();
        // The client waits for the countdown and then some more. With a countdown of 20, there
        // must be no message after 33 seconds, and one by 37; with 2, the limits are 15 and 19. A
        // message before that would frighten a player whose match is merely a little late.
        client.Run(c.countdown + 13);
        EXPECT_FALSE(client.IsShown("PopupMessage"));
        client.RunUntilShown("PopupMessage", 4);
        client.Tap("PopupMessage/Window/OK");
        client.Run(1);
    }
    // After three promises that came to nothing, a real match must still start: no timeout from
    // before may end it.
    AskForRankedMatch(client);
    PlayOn(5);
}

// While a match loads, the client keeps new messages in a queue. Such a message must not stop the loading's timeout.
TEST_F(patience, MatchLoadingTimeoutShowsMessage) {
    // The cast isn't checked, so the presenter from Arrive() must be a TestPresenter. The loading
    // time lies far beyond the test's own, so only the timeout can end the loading.
    static_cast<TestPresenter&>(Client::Current()->presenter()).loadingSeconds = 10'000;
    AskForCareerMatch(client);
    servers().Push(NotifyMatchInfoID, msg::NotifyMatchInfo());
    // The message must come between 110 and 125 seconds after this point. The lower limit keeps a
    // slow but working device from being thrown out of its match too early.
    client.Run(110);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    client.RunUntilShown("PopupMessage", 15);
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilScene("Hall");
    EXPECT_FALSE(Client::Current()->mCurMatch());
}

// ---- messages about another match

TEST_F(patience, AnotherMatchTakesThePlaceOfTheOneThatRuns) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // A copy of the running match's announcement that differs only in the room's ID. The ID is
    // therefore the one thing by which isNew can tell the matches apart, and it allows for a
    // moment without any match during the change.
    msg::NotifyGameStart next = *center().notifyGameStart();
    next.match_data->room_id = "next";
    servers().Push(NotifyGameStartID, next);
    const auto isNew = [] {
        const GameMatch* const match = Client::Current()->mCurMatch();
        return match && match->config().room_id() == "next";
    };
    client.RunUntil(isNew, 10, "the next match");
    PlayOn(5);
}

TEST_F(patience, ALateAnswerToLeavingDoesNotEndTheNextMatch) {
    AskForCareerMatch(client);
    RunUntilBegun(client);
    servers().Swallow(ExitGameReqID);
    center().OptionExitMatch();
    client.Run(1);
    const GameMatch& next = AskForCareerMatch(client);
    // The request to leave was swallowed, so this is its only answer, and it comes when the next
    // match is already there. It names the same league and match type as that match, so these
    // can't tell the client to ignore it. Passing turn 20 shows that the match goes on.
    servers().Push(ExitGameRespID, msg::ExitGameResp{.match_type = msg::MatchType::MT_NORMAL,
                                                     .league_type = msg::LeagueType::LT_CAREER,
                                                     .exit_type = msg::ExitMatchType::EMT_OPTION});
    client.RunUntil([&] { return next.curTurnID > 20; }, 5, "turns");
}

// The client reports the result twice to a slow platform, which then answers twice.
TEST_F(patience, DuplicateResultResponseIsIgnored) {
    // Plays a match whose first two reports go unanswered, then sends one answer and returns to
    // the hall. The client has now asked twice and been answered once. The caller gets the answer
    // back, to send it a second time at the moment that it wants to test.
    const auto playUntilAnswered = [&](GameMatch& (*ask)(TestClient&), msg::LeagueType league) {
        const size_t before = servers().Heard(ExitGameReqID).size();
        servers().Swallow(ExitGameReqID, 2);
        ask(client);
        RunUntilOver(client);
        client.RunUntil([&] { return servers().Heard(ExitGameReqID).size() == before + 2; }, 12, "the second report");
        const msg::ExitGameResp answer{
            .match_type = msg::MatchType::MT_NORMAL, .league_type = league, .exit_type = msg::ExitMatchType::EMT_END};
        servers().Push(ExitGameRespID, answer);
        client.RunUntil([] { return center().exitGameResp(); }, 2, "the result");
        center().BackToHallByMatch(center().match());
        return answer;
    };
    const auto askForSection = [](TestClient& player) -> GameMatch& { return AskForCareerMatch(player); };

    // The platform's second response to the result arrives before the next match is announced, or in its first turns.
    for (const bool hasBegun : {false, true}) {
        SCOPED_TRACE(hasBegun);
        const msg::ExitGameResp answer = playUntilAnswered(askForSection, msg::LeagueType::LT_CAREER);
        if (!hasBegun) servers().Push(ExitGameRespID, answer);
        const GameMatch& next = AskForCareerMatch(client);
        RunUntilBegun(client);
        if (hasBegun) servers().Push(ExitGameRespID, answer);
        client.RunUntil([&] { return next.curTurnID > 20; }, 5, "turns");
        // The duplicate must not be stored as the result of the match that is running, or the real
        // end of this match would find a result already there.
        EXPECT_FALSE(center().exitGameResp());
        center().OptionExitMatch();
        client.Run(1);
    }

    const msg::ExitGameResp answer = playUntilAnswered(AskForRankedMatch, msg::LeagueType::LT_QUALIFYING);
    client.Run(1);
    // The text from this first call is dropped, so that the next call shows only what happened
    // after the duplicate. By then the player is in the hall, and a second way back would close
    // whatever he has opened.
    client.Tell();
    servers().Push(ExitGameRespID, answer);
    client.Run(1);
    EXPECT_EQ(client.Tell().find("back to the hall"), std::string::npos) << "He had opened another screen.";
}

// Until the platform answers, the client repeats its report every five seconds, and each report gets its own answer. The
// platform handles the last ones when the player is already in his next match, and refuses them.
TEST_F(patience, SlowAnswersToRepeatedReportsDontEndLaterMatches) {
    // The pointer is used whenever a late answer falls due, so the servers must not be restarted
    // in this test.
    standin::Platform* platform = nullptr;
    servers().standIns().WithPlatform([&](standin::Platform& each) { platform = &each; });
    for (const float delay : {4, 8, 12, 20}) {
        std::vector<RoutineHandle> answers;
        const auto answerLate = [&](Line& line, const Pack& report) {
            // The routine copies the report, because the reference is good only during this call.
            // The handles are kept until all matches with this delay are over.
            answers.push_back(Scheduler::Instance().StartRoutine(
                ServeLater(*platform, line, static_cast<const PackTCP&>(report), delay)));
        };
        servers().Replace(ExitGameReqID, answerLate, 100);
        for (int played = 1; played <= 3; ++played) {
            SCOPED_TRACE(Format("match {0} with answers after {1} s", played, delay));
            GameMatch& match = AskForCareerMatch(client);
            // With a delay of 12 seconds, for example, reports after 0, 5 and 10 seconds are
            // answered after 12, 17 and 22. The first answer ends the match, and the other two
            // arrive during this wait in the next one, which must still be playing afterwards.
            client.Run(delay);
            ASSERT_EQ(center().phase(), MatchPhase::playing);
            match.GameOver();
            client.RunUntil([] { return center().exitGameResp(); }, delay + 1, "the result");
            center().BackToHallByMatch(center().match());
        }
        // Even the last report's answer falls due within this time, so none is left over for the
        // round with the next delay.
        client.Run(delay);
    }
}

// The opposite risk to that of a duplicate: here one of two reports was lost for good, so its
// answer never comes. A client that went on waiting for it would discard the next result as the
// late one. After a minute in the hall, an end that the platform declares by itself must count for
// the new match.
TEST_F(patience, LostResultResponseDoesntHideEndOfNextMatch) {
    servers().Swallow(ExitGameReqID);
    AskForRankedMatch(client);
    RunUntilOver(client);
    client.RunUntil([] { return center().exitGameResp(); }, 6, "the answer to the second report");
    center().BackToHallByMatch(center().match());
    client.Run(60);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    servers().Push(ExitGameRespID, msg::ExitGameResp{.match_type = msg::MatchType::MT_NORMAL,
                                                     .league_type = msg::LeagueType::LT_QUALIFYING,
                                                     .exit_type = msg::ExitMatchType::EMT_END});
    client.RunUntil([] { return center().exitGameResp(); }, 2, "the end, of which nobody had asked");
}

TEST_F(patience, ExitMessageAfterAnnouncementCancelsMatch) {
    std::optional<msg::NotifyGameStart> start;
    AskForRankedMatch(client);
    // Copied before the player leaves, since the announcement belongs to the match that he gives
    // up.
    start = *center().notifyGameStart();
    center().OptionExitMatch();
    client.Run(1);
    // Both messages are sent without a frame in between, so the cancellation arrives while the
    // client has barely begun to prepare the match. Neither the match nor a phase of it may
    // remain.
    servers().Push(NotifyGameStartID, *start);
    servers().Push(ExitGameRespID, msg::ExitGameResp{.exit_type = msg::ExitMatchType::EMT_END});
    client.Run(5);
    EXPECT_EQ(center().phase(), MatchPhase::none);
    EXPECT_FALSE(Client::Current()->mCurMatch());
}

// The player's connection works, but his client can't play the announced match. So the message must not blame the
// connection.
TEST_F(patience, UnplayableMatchIsntReportedAsDisconnect) {
    client.log().ExpectError("");
    AskForRankedMatch(client);
    const msg::NotifyGameStart playable = *center().notifyGameStart();
    center().OptionExitMatch();
    client.Run(1);
    // The lambdas are generic, and take their parameter's type from the function pointer in the
    // pair. Each fault is applied to a fresh copy of the playable announcement, so the faults
    // don't add up and each is tested alone.
    const std::pair<const char*, void (*)(msg::MatchDetailData&)> faults[] = {
        {"a role that is unknown here", [](auto& data) { data.npc_players.at(0).npc_roles.at(0).npc_role_id = 4242; }},
        {"a court that is unknown here", [](auto& data) { data.scene_id = 999; }},
        {"a mode that is unknown here", [](auto& data) { data.match_type = msg::MatchType::MT_MAX; }},
        {"attributes that contradict each other",
         [](auto& data) {
             // The same key, 1, occurs twice with different values, so no single value can be
             // right.
             data.role_players[0].roles[0].ext_attrs = {{1, 5}, {1, 6}};
         }},
    };
    for (const auto& [what, spoil] : faults) {
        SCOPED_TRACE(what);
        msg::NotifyGameStart start = playable;
        spoil(*start.match_data);
        servers().Push(NotifyGameStartID, start);
        client.RunUntilShown("PopupMessage", 5);
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("MATCH_NOT_PLAYABLE"));
        EXPECT_FALSE(NetworkManager::Current()->m_gameConn());
        client.Tap("PopupMessage/Window/OK");
        client.Run(1);
    }
}

// ---- with the real screens

TEST(patienceSeen, HeldKeyStaysHeldAfterReconnect) {
    TestClient client;
    LogIn(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    client.SetKey(Key::D, true);
    client.Run(0.5);
    // A reference to the list that keeps growing as the servers hear more, whereas "held" below is
    // a copy, because an element could move when the list grows.
    const auto& inputs = client.servers().Heard(ClientInputID);
    const std::string held = inputs.back();
    const size_t told = inputs.size();
    client.servers().network().Cut(standin::kPlatformPort);
    // The key's state hasn't changed, so ordinary play gives no reason for another input. The one
    // that comes must be caused by the reconnection, and has to repeat the held key rather than
    // report it as released.
    client.RunUntil([&] { return inputs.size() > told; }, 10, "the pair, once more");
    EXPECT_EQ(inputs.back(), held);
    EXPECT_EQ(client.log().Count("Game server connection not ready"), 0u);
}

TEST(patienceSeen, LeavingWaitingMatchClosesLoadingScreen) {
    TestClient client;
    LogIn(client);
    client.servers().Swallow(GameBeginReqID, 100);
    AskForRankedMatch(client);
    client.RunUntil([] { return MatchMsgCenter::Instance().phase() == MatchPhase::beginning; }, 30, "the loading");
    // The port refuses connections before the line is cut. In the other order, the client might
    // reconnect at once, and the question whether to leave would never appear.
    client.servers().network().set_reach(standin::kPlatformPort, Reach::refusing);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntilShown("PopupMessage1", 20);
    client.Tap("PopupMessage1/Window/Cancel");
    client.RunUntilScene("Startup");
    EXPECT_FALSE(client.IsShown("UIChallengeLoading_1(Clone)"));
}

// The match can't begin or continue. The message that says so must be in front of the loading screen or the court, and
// its button must lead to a hall that works.
TEST(patienceSeen, PlayerReturnsToHallWhenMatchCantBeginOrContinue) {
    TestClient client;
    LogIn(client);
    for (const bool hasBegun : {false, true}) {
        SCOPED_TRACE(hasBegun);
        if (!hasBegun) client.servers().Swallow(GameBeginReqID, 6);
        AskForRankedMatch(client);
        if (hasBegun) {
            RunUntilPlaying(client);
            CloseRelay(client.servers());
        }
        // One limit for both cases, set by the slower one: a match that never begins takes far
        // longer to be given up than one whose relay falls silent.
        client.RunUntilShown("PopupMessage", 80);
        client.Run(0.5);
        client.Picture(hasBegun ? "alone-on-the-court" : "alone-behind-the-loading-screen");
        client.Tap("PopupMessage/Window/OK");
        client.RunUntilScene("Hall");
        client.RunUntilShown(In("UIQualifyingNewer"));
        client.RunUntilGone(In("UISwitchLoading"));
        client.servers().network().set_reach(standin::kRelayPort, Reach::open);
    }
    // The proof that the hall works: after both failures, the same client can still enter a match
    // and play.
    AskForRankedMatch(client);
    RunUntilPlaying(client);
}

TEST(patienceSeen, AChoiceOfRolesThatLeadsToNoMatchEndsInTheHall) {
    TestClient client;
    LogIn(client);
    const MainPlayer& me = MainPlayer::Instance();
    // The player needs a seat and a role of his own in the message, so that the screen for the
    // choice of roles really opens. The countdown is 5 seconds, and the message may come up to 17
    // seconds after it, which gives the limit of 22.
    const msg::RoomMemberInfo seat{.role_id = me.CaptainID(),
                                   .user_info = msg::UserInfo{.acc_id = me.AccountID(), .name = me.Name()}};
    client.servers().Push(
        NotifyMatchInfoID,
        msg::NotifyMatchInfo{.home_info = {seat}, .my_side = 1, .remain_time = 5, .role_list = {me.CaptainID()}});
    client.RunUntilShown(In("UISelectRole"));
    client.RunUntilShown("PopupMessage", 22);
    client.Run(0.5);
    client.Picture("no-match-after-the-choice");
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilShown(In("UIHall"));
    EXPECT_FALSE(client.IsShown(In("UISelectRole")));
}

TEST(patienceSeen, HallPopupClosesWhenMatchStarts) {
    TestClient client;
    LogIn(client);
    RunScript("TopPanelManager:Open('RoomInvite')");
    client.RunUntilShown("RoomInvite(Clone)");
    client.Frame();
    // Checked before the match as well, because the later check that nothing is selected would
    // otherwise pass even if the popup had never taken the selection. A selection that outlived
    // its popup would point to something that the player can't see.
    EXPECT_TRUE(UICamera::Current()->selected());
    AskForCareerMatch(client);
    client.Run(0.1);
    EXPECT_FALSE(client.IsShown("RoomInvite(Clone)"));
    EXPECT_FALSE(UICamera::Current()->selected());
}

TEST(patienceSeen, AnInvitationEndsWithItsRoom) {
    TestClient client;
    LogIn(client);
    OpenFromHall(client, "Room", "UIRoom");
    client.Tap("Away/Seat1");
    client.RunUntilShown("RoomInvite(Clone)");
    // The room is closed by the servers while the invitation lies over it. The popup belongs to
    // that room, so it has to go along with the room's screen, within a second and without a tap.
    client.servers().CloseRoom(ErrorID::PARTTEN_OFFLINE);
    client.RunUntilGone("RoomInvite(Clone)", 1);
    EXPECT_TRUE(client.IsShown(In("UIHall")));
}

TEST(patienceSeen, StalledMatchShowsReason) {
    TestClient client(ShortMatches());
    LogIn(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    CloseRelay(client.servers());
    // The loading sign with the reason is the first stage, long before the message with a button.
    // If the relay returns during this stage, the player has nothing to confirm, and play resumes
    // once the turns have caught up.
    client.RunUntilShown("NetLoading", 6);
    EXPECT_EQ(client.TextOf("NetLoading/Info"), CommonFunction::GetConstString("MATCH_SERVER_ASKED"));
    client.Picture("silent_relay");
    client.servers().network().set_reach(standin::kRelayPort, Reach::open);
    client.RunUntilGone("NetLoading", 4);
    client.RunUntil([] { return MatchMsgCenter::Instance().phase() == MatchPhase::playing; }, 5, "the missing turns");
}

TEST(patienceSeen, PlayerCanLeaveIfServerDisconnectsOnMatchResult) {
    TestClient client(ShortMatches());
    client.log().AllowError("OnTimeOut");
    LogIn(client);
    // The line breaks on each report, also after each reconnection, so the result can never be
    // delivered. Without a limit on the tries, the player would be stuck behind the finished
    // match.
    client.servers().Replace(
        ExitGameReqID, [](standin::Line& line, const Pack&) { line.HangUp(); }, 1000);
    AskForCareerMatch(client);
    RunUntilOver(client);
    client.servers().network().set_quality(standin::kPlatformPort, {.delay = std::chrono::milliseconds(500)});
    client.RunUntilShown("PopupMessage", 60);
    client.Run(1);
    client.Tap("PopupMessage/Window/OK");
    client.RunUntilScene("Startup");
}

// The match ends while its view is hidden, and the platform answers late. The result must be shown once.
TEST(patienceSeen, ResultOfHiddenMatchIsShownOnce) {
    TestClient client(ShortMatches());
    LogIn(client);
    client.servers().Swallow(ExitGameReqID, 2);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    Client::Current()->presenter().Hide();
    RunUntilOver(client);
    // Brings the hidden view's replay to its end while the platform still owes its answer, as two
    // reports were swallowed. The end of the replay and the late answer can both lead to the
    // result's screen, but only one of them may open it.
    MatchReplayer::Instance().OnReplayEnd();
    client.RunUntilShown(In("UIChallengeResult"), 30);
    client.Tell();
    client.Run(15);
    EXPECT_EQ(client.Tell().find("UIChallengeResult"), std::string::npos);
}

TEST(patienceSeen, AReplayOfAnyMatchEndsInTheHall) {
    TestClient client;
    const GameMatch& match =
        AnnounceOfflineMatch(client, {.league = msg::LeagueType::LT_CAREER, .seconds = 10, .isSeen = false});
    ShortenWayToHall(client);
    MatchReplayer& replayer = MatchReplayer::Instance();
    replayer.Initialize(match, true);
    RunUntilOver(client);
    replayer.SaveStartData();
    // Ends the recorded match, so the reference "match" must not be used from here on. The first
    // run was hidden; the replay gets a real presenter, because the way back to the hall is what
    // is tested.
    Client::Current()->Reset();
    Client::Current()->set_presenter(std::make_unique<MatchPresenter>());
    // Empties the data in memory, so that the replay depends on what was saved and loaded again,
    // not on what the recording left behind.
    replayer.startData().reset();
    replayer.LoadStartData(client.home() / "StartData.bytes");
    replayer.Replay();
    RunUntilOver(client);
    client.RunUntil([] { return !Client::Current()->mCurMatch(); }, 15, "the way out");
    client.RunUntilScene("Hall");
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

}  // namespace
}  // namespace hc
