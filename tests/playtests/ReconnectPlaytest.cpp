// The player's connections are lost, in the hall and in matches. He must get back in.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/net/datagram/SessionManager.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/MatchReplayer.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Login.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/MatchTurns.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rankings.h"
#include "schema/msg/Rooms.h"
#include "stage/objects/SceneObject.h"
#include "standin/accounts/Account.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using Reach = MemoryNetwork::Reach;
using standin::kPlatformPort;

// A function, because the fixture's client needs the finished setup in its member initialiser.
TestSetup MatchesOf40Seconds() {
    TestSetup setup;
    setup.servers.matchSeconds = 40;
    return setup;
}

// Starts with a player in the hall, and can cut his connection.
class reconnect : public testing::Test {
protected:
    // The members are initialised before this body runs, so the client exists already. Googletest
    // builds a new fixture for each test, so connections and entries are counted from zero each
    // time.
    reconnect() { Arrive(); }

    // Tests that restart the client call this again if they use view, because the restarted client
    // needs the headless presenter anew and the old pointer no longer belongs to it.
    void Arrive() {
        LogIn(client);
        view = &UseHeadlessPresenter();
        ShortenWayToHall(client);
    }
    MemoryNetwork& network() { return client.servers().network(); }
    // Refuses new connections before it cuts the present one. In the other order, the client could
    // be back before the way is closed. Tests that call only Cut want exactly that: a loss from
    // which the first attempt can recover.
    void CutLine() {
        network().set_reach(kPlatformPort, Reach::refusing);
        network().Cut(kPlatformPort);
    }
    void OpenLine() { network().set_reach(kPlatformPort, Reach::open); }

    // Expects the wait screen and its countdown, and restores the connection after this time. Then the player must be
    // back on the platform.
    void ReconnectAfter(int seconds) {
        // Attempts during the outage don't reach the platform, so exactly one entry more must be
        // counted at the end.
        const size_t entries = client.servers().Heard(EnterPlatID).size();
        client.RunUntilShown("NetLoading", 1);
        EXPECT_EQ(client.TextOf("NetLoading/Info"), "Reconnecting (15)");
        // The half second puts the check in the middle of a displayed second. After 7.5 seconds of
        // an outage of 7, the countdown of 15 must show 8.
        client.Run(seconds + 0.5);
        EXPECT_EQ(client.TextOf("NetLoading/Info"), Format("Reconnecting ({0})", 15 - seconds));
        client.Picture("wait-screen");
        OpenLine();
        // The attempts are up to four seconds apart, so the next one after the line is open must
        // fall into this time.
        client.RunUntilGone("NetLoading", 4.5);
        client.RunUntil([] { return PlatNetwork::Instance().plat_entered; }, 1, "the entry");
        EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), entries + 1);
    }
    // The text comes from the client's own constants. Format fills a placeholder with nothing, if
    // the text has one.
    void ExpectPopup(std::string_view key, double seconds) {
        client.RunUntilShown("PopupMessage", seconds);
        EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), Format(CommonFunction::GetConstString(key), ""));
    }
    // The countdown starts at 15 seconds, so 16 leave one second of margin. The question has a
    // second button, unlike the popup that ExpectPopup awaits.
    void ExpectQuestion() {
        client.RunUntilShown("PopupMessage1", 16);
        EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"), "The connection is lost. Try again?");
    }
    // The default is the button of a final message. After the question whether to retry, the way
    // to the login screen is its Cancel button. In both cases, neither a session nor a match may
    // be left over.
    void ExpectWayToLogin(std::string_view button = "PopupMessage/Window/OK") {
        client.Tap(button);
        client.RunUntilScene("Startup");
        EXPECT_FALSE(PlatNetwork::Instance().isValidSession());
        EXPECT_FALSE(Client::Current()->mCurMatch());
    }
    // Makes the relay send the player away instead of answering his next digest.
    void ForceLogoutByRelay(msg::LogoutType type) {
        // The digest serves as the trigger because a client in a match sends it by itself. So this
        // works only while a match is running.
        client.servers().Replace(CheckFrameSyncID, [type](standin::Line& line, const Pack&) {
            line.Send(LogoutRespID, msg::LogoutResp{.type = static_cast<uint32_t>(type)});
        });
        client.RunUntil([&] { return client.log().Count("LogoutRespHandle(Game)") > 0; }, 30, "the dismissal");
    }
    void AwaitResult() {
        client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, 400, "the result");
        client.Run(8);  // longer than the time-out for the platform's response to the result
        EXPECT_FALSE(client.IsShown("PopupMessage"));
    }
    // Expects that exactly one ranked match has been counted, on the platform and in the client,
    // however often it was reported. It therefore suits only tests in which the account has
    // finished no other ranked match. It also checks that the client computed the same match as
    // the relay and shows it again after catching up.
    void ExpectOneRankedResult() {
        AwaitResult();
        const msg::PlayerInfo theirs = client.servers().account().info;
        EXPECT_EQ(theirs.qualifying_newer->race_times, 1u);
        EXPECT_EQ(MainPlayer::Instance().QualifyingNewerInfo->race_times, 1u);
        EXPECT_EQ(MainPlayer::Instance().QualifyingNewerScore, theirs.qualifying_newer_score);
        EXPECT_EQ(MainPlayer::Instance().Gold(), theirs.gold);
        // A value other than zero would be a turn at which the client's match differed from the
        // relay's.
        EXPECT_FALSE(TurnController::Instance().syncCheck()->outsyncFrame());
        EXPECT_FALSE(MainPlayer::Instance().inPvpJoining);
        EXPECT_FALSE(view->isHidden);
    }

    TestClient client{MatchesOf40Seconds()};
    TestPresenter* view = nullptr;
};

// ---- in the hall

TEST_F(reconnect, InTheHall) {
    CutLine();
    // Cleared after the cut, so that only attempts to come back are counted and not the one at the
    // login.
    client.log().Clear();
    ReconnectAfter(7);
    const size_t attempts = client.log().Count("begin to connect to server");
    EXPECT_TRUE(attempts >= 3 && attempts <= 5) << attempts << " attempts, instead of one every two to four seconds.";
    // The wait screen may vanish without a working connection behind it. A change that the
    // platform sends by itself proves that messages arrive again.
    client.servers().Change([](standin::Account& account) { account.info.gold = 4321; });
    client.RunUntilDelivered();
    EXPECT_EQ(MainPlayer::Instance().Gold(), 4321u);
}

TEST_F(reconnect, SilentConnectionIsDetected) {
    // Nothing is cut here, so the client isn't told of any loss. It can notice it only because no
    // answers come.
    network().set_reach(kPlatformPort, Reach::silent);
    client.RunUntilShown("NetLoading", 22);
    ReconnectAfter(3);
}

TEST_F(reconnect, FailedReconnectsLeadToLoginScreen) {
    CutLine();
    ExpectQuestion();
    client.Run(0.5);
    client.Picture("try-again");
    // The question comes once for an outage. If the second countdown fails too, the message is
    // final and only the login screen remains.
    client.Tap("PopupMessage1/Window/OK");
    client.RunUntilShown("NetLoading", 1);
    ExpectPopup("KICK_OFFLINE", 16);
    ExpectWayToLogin();
}

TEST_F(reconnect, EachLongConnectionLossAsksWhetherToRetry) {
    // The second round shows that a successful return counts as a new beginning. Otherwise, the
    // second outage could lead straight to the final message.
    for (int evening = 0; evening < 2; ++evening) {
        CutLine();
        ExpectQuestion();
        OpenLine();
        client.Tap("PopupMessage1/Window/OK");
        client.RunUntilShown("NetLoading", 1);
        client.RunUntilGone("NetLoading", 3);
    }
}

TEST_F(reconnect, DecliningRetryLeadsToLoginScreen) {
    CutLine();
    ExpectQuestion();
    ExpectWayToLogin("PopupMessage1/Window/Cancel");
}

TEST_F(reconnect, InvalidSessionShowsMessageAndStopsRetrying) {
    client.servers().Replace(
        EnterPlatID,
        [](standin::Line& line, const Pack&) {
            line.Send(EnterPlatRespID, msg::EnterPlatResp{.result = standin::Code(msg::ErrorID::INVALID_SESSION)});
            line.HangUp();
        },
        100);
    network().Cut(kPlatformPort);
    ExpectPopup("OUT_OF_SESSION", 2);
    client.Run(5);
    // The first entry is that of the login, the second was refused. During the five seconds in
    // between, no third one may come, although each would be answered in the same way.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 2u);
    ExpectWayToLogin();
}

// After a change of network, a platform may still count the old connection.
TEST_F(reconnect, AccountStillInUseIsAFailedAttempt) {
    // Refuses this many entries and then cuts the line, so that the client has to enter again.
    const auto refuse = [this](int times) {
        client.servers().Refuse<msg::EnterPlatResp>(EnterPlatID, EnterPlatRespID, msg::ErrorID::ACCOUNT_ALREADY_LOGIN,
                                                    times);
        network().Cut(kPlatformPort);
        client.RunUntilShown("NetLoading", 1);
    };
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // Three refusals and a successful entry fit into one countdown, so the match goes on without a
    // question.
    refuse(3);
    client.RunUntilGone("NetLoading", 13);
    ExpectOneRankedResult();

    // More refusals than the client can collect. Both countdowns run out, and question and final
    // message name the account in use instead of the lost connection.
    refuse(100);
    client.RunUntilShown("PopupMessage1", 16);
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"), "This account is logged in already.");
    client.Run(0.5);
    client.Picture("account-in-use");
    client.Tap("PopupMessage1/Window/OK");
    client.RunUntilShown("NetLoading", 1);
    ExpectPopup("STR_ACCOUNT_ALREAY_LOGIN", 16);
    ExpectWayToLogin();
}

// The platform can't know that the client has changed to another network. So it may count the old connection until that
// has been silent for long enough.
TEST_F(reconnect, ChangeOfNetworkIsNoticedAtOnceAndCausesNoQuestion) {
    double countsUntil = 0;
    // Sees each message before the servers do. With true, it has answered the message itself; with
    // false, the servers handle it as usual. Entries are refused until the moment that move has
    // set.
    client.servers().meddler = [&](standin::Line& line, const Pack& pack) {
        if (pack.MessageID != EnterPlatID || Clock::Seconds() >= countsUntil) return false;
        line.Send(EnterPlatRespID, msg::EnterPlatResp{.result = standin::Code(msg::ErrorID::ACCOUNT_ALREADY_LOGIN)});
        return true;
    };
    int address = 1;
    const auto move = [&](double secondsOfOldConnection) {
        // Set before the address changes, since the client may try to enter at once.
        countsUntil = Clock::Seconds() + secondsOfOldConnection;
        network().set_address(++address);
        client.RunUntilShown("NetLoading", 1.5);
    };
    // 16 and 20 seconds are longer than the ordinary countdown of 15. After a change of network,
    // the client must wait longer before it asks.
    for (const int seconds : {0, 12, 16, 20}) {
        SCOPED_TRACE(seconds);
        client.Run(3);
        move(seconds);
        client.RunUntilGone("NetLoading", seconds + 4);
        EXPECT_FALSE(client.IsShown("PopupMessage1"));
    }
    // Its patience has an end too. The question must come between 25 and 30 seconds after the wait
    // screen, and with the reason for the refusals.
    move(100);
    client.Run(25);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
    client.RunUntilShown("PopupMessage1", 5);
    EXPECT_EQ(client.TextOf("PopupMessage1/Window/Message"), "This account is logged in already.");
}

// For example, a public Wi-Fi may want the player to confirm its terms first.
TEST_F(reconnect, NewNetworkMayNeedTwentySecondsToWork) {
    // Silent before the address changes, so that no attempt from the new network can succeed by
    // chance. The 20 seconds that follow exceed the ordinary countdown.
    network().set_reach(kPlatformPort, Reach::silent);
    network().set_address(2);
    client.Run(20);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
    OpenLine();
    client.RunUntilGone("NetLoading", 6);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

TEST_F(reconnect, ConnectionSurvivesWhileItsAddressMayComeBack) {
    // Goes to another address and returns to the first one. The seven seconds afterwards give a
    // needless reconnection the time to show itself.
    const auto leaveFor = [&](int address, double seconds) {
        network().set_address(address);
        client.Run(seconds);
        network().set_address(1);
        client.Run(7);
    };
    leaveFor(0, 4);    // no other network
    leaveFor(2, 0.7);  // another one, but only for a moment
    // Only the entry of the login. The change of the gold then shows that this old connection
    // still carries messages.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 1u);
    EXPECT_FALSE(client.IsShown("NetLoading"));
    client.servers().Change([](standin::Account& account) { account.info.gold = 4321; });
    client.RunUntilDelivered();
    EXPECT_EQ(MainPlayer::Instance().Gold(), 4321u);
}

// The device begins to prefer another network, for example because a cable is plugged in.
TEST_F(reconnect, ConnectionThatSurvivesAChangeOfNetworkCountsAsAnyOther) {
    // A reference to the growing list, so its size is always the current number of entries.
    const auto& entries = client.servers().Heard(EnterPlatID);
    const auto changeTo = [this](int preferred) {
        network().set_preferred(preferred);
        client.Run(10);
        client.RunUntilDelivered();  // The platform's next answer shows that the connection has survived.
    };
    for (const int preferred : {2, 3, 1}) {
        SCOPED_TRACE(preferred);
        changeTo(preferred);
        // Nine seconds of silence are harmless on an ordinary connection. Here they follow a
        // change of network, after which a client that is still suspicious would give up sooner.
        // The answer in changeTo must have ended that suspicion.
        network().set_reach(kPlatformPort, Reach::silent);
        client.Run(9);
        OpenLine();
        client.Run(4);
        EXPECT_EQ(entries.size(), 1u) << "A reconnection would take him out of his room.";
    }
    changeTo(2);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    client.Run(3);
    EXPECT_EQ(entries.size(), 1u) << "The match must not begin with a reconnection.";
}

TEST_F(reconnect, ChangeOfNetworkThatKillsTheConnectionIsNoticedSoonAlsoAfterHarmlessOnes) {
    int preferred = 1;
    // The pause lies between a change that the connection survives and one that kills it. With 0,
    // the second change comes before the client can know how the first one ended.
    for (const double pause : {20.0, 9.9, 3.0, 0.0}) {
        SCOPED_TRACE(pause);
        network().set_preferred(++preferred);
        client.Run(pause);
        network().set_preferred(++preferred);
        // The connection dies without a word. After a change, 11 seconds must be enough to notice
        // it, half of what silence alone may take.
        network().set_reach(kPlatformPort, Reach::silent);
        client.RunUntilShown("NetLoading", 11);
        OpenLine();
        client.RunUntilGone("NetLoading", 6);
        // A quiet time, so that this loss doesn't influence the next round.
        client.Run(12);
    }
}

// A phone may stop the game in the background. Then no heartbeat is answered until shortly after his return.
TEST_F(reconnect, RoomOutlastsASleepSoonAfterAChangeOfNetwork) {
    client.servers().options.faults = {};  // they could delay this answer for too long
    client.servers().Restart();
    client.Restart();
    Arrive();
    // With a delay, the heartbeat can't be answered in the very frame of his return. The client
    // must allow for that and not count the time asleep as silence.
    network().set_quality(kPlatformPort, {.delay = std::chrono::milliseconds(60)});
    const auto& entries = client.servers().Heard(EnterPlatID);
    const size_t before = entries.size();
    for (const int preferred : {2, 3}) {
        network().set_preferred(preferred);
        client.Run(3);
        // Time passes without a single frame, as on a device that has stopped the game.
        client.clock().Skip(std::chrono::seconds(7));
        client.Run(4);
        EXPECT_EQ(entries.size(), before) << "A reconnection would take him out of his room.";
    }
}

// A match may use another network than the connection to the platform, which can survive a change.
TEST_F(reconnect, MatchFollowsEachChangeOfNetworkButBeginsWithout) {
    struct Change {
        int preferred;
        double seconds;  // until the next change, or until he asks for the match
    };
    const std::vector<Change> evenings[] = {
        {{2, 2}},                           // a cable is plugged in just before the match
        {{2, 10}},                          // or earlier
        {{2, 10}, {1, 0}},                  // it is unplugged just before the match
        {{2, 3}, {1, 3}, {2, 12}, {1, 0}},  // it comes and goes twice
        {{2, 10}, {3, 10}, {2, 10}},        // a VPN starts and stops
    };
    const auto& entries = client.servers().Heard(EnterPlatID);
    for (const std::vector<Change>& evening : evenings) {
        SCOPED_TRACE(&evening - evenings);
        network().set_preferred(1);
        // Each evening has to start from the same state, whatever network the last match ended on.
        network().Cut(kPlatformPort);  // so that his connection begins on the first network again
        client.RunUntilShown("NetLoading", 1);
        client.RunUntilGone("NetLoading", 5);
        // Counted after the forced return, which has added an entry itself.
        const size_t before = entries.size();
        for (const Change& change : evening) {
            network().set_preferred(change.preferred);
            client.Run(change.seconds);
        }
        AskForRankedMatch(client);
        RunUntilPlaying(client);
        client.Run(3);
        EXPECT_EQ(entries.size(), before) << "The match must not begin with a reconnection.";
        const int last = evening.back().preferred;
        // The evenings end on network 1 or 2, so 3 - last is the other one. After 2, the match
        // sees 1, 2 and 1. Unlike before the match, each of these changes must now lead to a short
        // wait screen and a return.
        for (const int preferred : {3 - last, last, 3 - last}) {
            network().set_preferred(preferred);
            client.RunUntilShown("NetLoading", 1.5);
            client.RunUntilGone("NetLoading", 5);
            client.Run(2);
        }
        // Not ExpectOneRankedResult, because this account plays a match on each evening.
        AwaitResult();
    }
}

TEST_F(reconnect, ShortLooksIntoTheHallBetweenLongPausesAreWelcome) {
    const auto& entries = client.servers().Heard(EnterPlatID);
    // The login is the first entry, so look number 3 must bring the fourth. The looks last only
    // about five seconds, but they end with a pause and not with a loss. They mustn't be taken for
    // a platform that hangs up after each entry.
    for (size_t look = 1; look <= 6; ++look) {
        client.Run(5);
        client.GoToBackground(400);
        client.RunUntil([&] { return entries.size() == look + 1; }, 5, "a new entry");
    }
    client.Run(1);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

TEST_F(reconnect, SessionExpiresAfterTenMinutesInBackground) {
    client.GoToBackground(400);
    client.RunUntil([&] { return client.servers().Heard(EnterPlatID).size() == 2; }, 2, "a new entry");
    // Exactly 600 seconds are still allowed, and one millisecond more is too much. The pause of
    // 400 shows that a shorter one costs a new entry but not the session.
    client.GoToBackground(600);
    client.Run(1);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    client.GoToBackground(600.001);
    ExpectPopup("OUT_OF_SESSION", 1);
    ExpectWayToLogin();
}

TEST_F(reconnect, BackgroundBeforeServerTimeIsKnownKeepsSession) {
    client.Restart();
    const auto& entries = client.servers().Heard(EnterPlatID);
    // The second entry belongs to the login after the restart. He leaves right after it, before
    // LogIn has gone through, and the client mustn't judge this pause as one that is too long. No
    // third entry may follow.
    client.RunUntil([&] { return entries.size() == 2; }, 30, "the entry");
    client.GoToBackground(10);
    LogIn(client);
    client.Run(1);
    EXPECT_EQ(entries.size(), 2u);
}

TEST_F(reconnect, UnansweredGatewayHandshakeIsRetried) {
    // Three handshakes without an answer and a fourth that works must fit into 14 seconds, so that
    // the countdown doesn't run out. An attempt must therefore be given up after a few seconds.
    client.servers().Swallow(GatewayHandshakeReqID, 3);
    network().Cut(kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.RunUntilGone("NetLoading", 14);
}

TEST_F(reconnect, ReconnectWorksWithSlowGateway) {
    for (const msg::MsgID id : {GatewayHandshakeRespID, EnterPlatRespID}) {
        // The two answers take 4.7 seconds each, 9.4 together. That is within the countdown,
        // provided that the client waits for them and doesn't begin again.
        client.servers().options.faults.late[id] = std::chrono::milliseconds(4700);
    }
    client.servers().Restart();
    client.Restart();
    Arrive();
    ConfigManager::GetConfig<CommonConfig>()->configs.InsertOrAssign("gConnTimeout", "1");  // less than it needs
    network().Cut(kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.RunUntilGone("NetLoading", 15);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

// The countdown ends while the platform lets him in.
TEST_F(reconnect, AttemptThatHasBegunOutlastsTheCountdown) {
    for (int outage = 0; outage < 2; ++outage) {
        CutLine();
        ExpectQuestion();
        // This answers the only question of the outage. If the second countdown gave up an attempt
        // that is nearly through, he would land at the login screen.
        client.Tap("PopupMessage1/Window/OK");
        client.RunUntilShown("NetLoading", 1);
        client.Run(10);
        standin::Line* platform = nullptr;
        // Keeps the line of the entry without answering it. It must be in place before the line
        // opens, or the platform could answer the entry itself.
        client.servers().Replace(EnterPlatID, [&](standin::Line& line, const Pack&) { platform = &line; });
        OpenLine();
        client.RunUntil([&] { return platform; }, 7, "the entry");
        client.RunUntil([&] { return client.TextOf("NetLoading/Info") == "Reconnecting (...)"; }, 5, "the last second");
        // The countdown has run out by now, and the attempt is still waiting for its answer.
        client.Run(1);
        // The answer comes late. The client's own copy of the response to its last entry serves as
        // its content.
        platform->Send(EnterPlatRespID, *PlatNetwork::Instance().respInfo());
        client.RunUntilGone("NetLoading", 3);
        EXPECT_FALSE(client.IsShown("PopupMessage"));
        client.Run(12);
    }
}

TEST_F(reconnect, ServerThatAcceptsAndStaysSilentIsGivenUpAfterTwentySeconds) {
    // The connection is accepted in both cases. First the gateway stays silent, then the platform
    // behind it.
    for (const msg::MsgID request : {GatewayHandshakeReqID, EnterPlatID}) {
        SCOPED_TRACE(static_cast<int>(request));
        client.servers().Swallow(request, 100);
        network().Cut(kPlatformPort);
        // After 16 seconds, the countdown has ended, but an attempt has begun and is given its
        // time. It is over before 22 seconds have passed, and the same limit holds for the second
        // round.
        client.Run(16);
        EXPECT_TRUE(client.IsShown("NetLoading"));
        client.RunUntilShown("PopupMessage1", 6);
        client.Tap("PopupMessage1/Window/OK");
        client.RunUntilShown("NetLoading", 1);
        ExpectPopup("KICK_OFFLINE", 22);
        // Ends the swallowing before the restart. Otherwise the next login would stay without an
        // answer too.
        client.servers().Swallow(request, 0);
        client.Restart();
        Arrive();
    }
}

TEST_F(reconnect, WaitEndsIfAScriptClearsTheSession) {
    CutLine();
    client.RunUntilShown("NetLoading", 1);
    // Without a session there is nothing to enter with. Although the line is open again, the
    // client must say so and not keep the wait screen.
    PlatNetwork::Instance().ClearSession();
    OpenLine();
    ExpectPopup("OUT_OF_SESSION", 1);
    ExpectWayToLogin();
}

// The second tap may come while the box disappears.
TEST_F(reconnect, TwoTapsOnReconnectBeginOneAttempt) {
    CutLine();
    ExpectQuestion();
    OpenLine();
    const size_t entries = client.servers().Heard(EnterPlatID).size();
    // The place is remembered before the taps. The second one goes to where the button was,
    // whether or not it can still be found.
    const Vector2 button = client.PlaceOf(client.RunUntilShown("PopupMessage1/Window/OK"));
    client.Run(3);  // until it can be tapped
    for (int tap = 0; tap < 2; ++tap) {
        client.FingerDown(0, button);
        client.Frame();
        client.FingerUp(0);
        client.Frame();
    }
    client.RunUntilGone("NetLoading", 3);
    // A second attempt would show itself by now, as one more entry or as a connection that
    // replaces the first.
    client.Run(5);
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), entries + 1);
    EXPECT_EQ(NetworkManager::Current()->line().state(), LineState::connected);
}

TEST_F(reconnect, GatewayDisconnectAfterHandshakeIsRetriedQuickly) {
    client.servers().Replace(GatewayHandshakeReqID, [](standin::Line& line, const Pack&) {
        // The answer makes the attempt look successful, and then the line is gone. The replacement
        // works once, so the next attempt gets through if it comes soon enough.
        line.Send(GatewayHandshakeRespID, msg::GatewayHandshakeResp());
        line.HangUp();
    });
    network().Cut(kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.RunUntilGone("NetLoading", 5);
}

// One request makes the platform hang up, and the client sends it again after each entry.
TEST_F(reconnect, PlatformThatHangsUpAfterEachEntryIsSoonLeftAlone) {
    const auto& entries = client.servers().Heard(EnterPlatID);
    client.Run(30);
    client.servers().Replace(
        RankListReqID, [](standin::Line& line, const Pack&) { line.HangUp(); }, 10'000);
    Links::Instance().SendToPlatform(RankListReqID, msg::RankListReq());
    client.Run(60);
    // One entry of the login and five returns. After that, the client stops by itself and asks,
    // although it could reach the platform at any time.
    EXPECT_EQ(entries.size(), 1u + 5u);
    ExpectQuestion();
    client.Tap("PopupMessage1/Window/OK");
    client.Run(60);
    // His answer allows one more entry. It lasts, because the request that made the platform hang
    // up isn't repeated.
    EXPECT_EQ(entries.size(), 1u + 5u + 1u) << "The request isn't sent any more.";
    EXPECT_EQ(NetworkManager::Current()->line().state(), LineState::connected);
}

// On a train, for example.
TEST_F(reconnect, FrequentLossesDontInterruptMatch) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // More losses than the five returns after which the client gives up on a platform that hangs
    // up. But the connection holds for 12 seconds each time, so these losses don't add up.
    for (int loss = 0; loss < 6; ++loss) {
        client.Run(12);
        network().Cut(kPlatformPort);
        client.RunUntilShown("NetLoading", 1);
        client.RunUntilGone("NetLoading", 5);
    }
    ExpectOneRankedResult();
}

TEST_F(reconnect, OutageAfterShortVisitsStillAsksWhetherToRetry) {
    // The line is open all the time, and each return succeeds. Seven seconds are too short to
    // count as a lasting connection, so the losses add up until the question comes.
    for (int loss = 0; loss < 6; ++loss) {
        client.Run(7);
        network().Cut(kPlatformPort);
    }
    ExpectQuestion();
    client.Tap("PopupMessage1/Window/OK");
    CutLine();
    client.RunUntilShown("NetLoading", 1);
    // The outage that follows must bring the question again and not the final message.
    ExpectQuestion();
}

// ---- in a match between persons

TEST_F(reconnect, LosingRelayAfterMatchCausesNoReconnect) {
    // Here, the match runs without datagrams, so that cutting the relay's port means the loss of a
    // connection.
    client.servers().options.relaysByDatagrams = false;
    client.servers().Restart();
    client.Restart();
    Arrive();
    AskForRankedMatch(client);
    RunUntilOver(client);
    // Holds back the platform's answer for long enough that the relay is lost between the report
    // and the result. At that moment the relay isn't needed any more.
    network().set_quality(kPlatformPort, {.delay = std::chrono::seconds(3)});
    client.RunUntil([] { return MatchMsgCenter::Instance().phase() == MatchPhase::reporting; }, 5, "the report");
    network().Cut(standin::kRelayPort);
    ExpectOneRankedResult();
    // One entry for each of the two logins.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 2u);
}

TEST_F(reconnect, FirstMatchAfterLongBackgroundCausesNoReconnect) {
    client.GoToBackground(400);
    client.Run(2);
    client.RunUntilGone("NetLoading");
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // The login and the return after the pause. The loss of the old connection must be settled
    // then, and the match mustn't discover it a second time.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 2u);
}

TEST_F(reconnect, ThreadForDatagramsRunsOnlyWhileMatchOrPlatformUsesThem) {
    const KcpLink::SessionManager& sessions = Links::Instance().sessions();
    // The time of the last frame advances only while the thread runs, so two readings a tenth of a
    // second apart tell whether it does.
    const auto isRunning = [&] {
        const uint32_t before = sessions.LastFrameTime();
        client.Run(0.1);
        return sessions.LastFrameTime() != before;
    };
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    EXPECT_TRUE(isRunning());
    MatchMsgCenter::Instance().OptionExitMatch();
    client.Run(0.5);
    EXPECT_FALSE(isRunning());

    NetworkManager& connections = *NetworkManager::Current();
    // Now the platform itself uses datagrams. Closing the connection to the relay mustn't stop the
    // thread, because both share it.
    connections.m_platConnType = static_cast<uint32_t>(msg::EndpointProtocol::ENDPOINT_PROTOCOL_UDP);
    connections.ConnectToPS("127.0.0.1", kPlatformPort);
    connections.CloseGameServerConn();
    EXPECT_TRUE(isRunning());
}

TEST_F(reconnect, MatchNotificationMayArriveBeforeReconnectResponse) {
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    // A copy of the announcement of the running match, marked as one to return to.
    msg::NotifyGameStart again = *MatchMsgCenter::Instance().notifyGameStart();
    again.rejoin = 1;
    standin::Line* platform = nullptr;
    // Turns the order round: the announcement goes out at once, and the response to the entry is
    // held back for a second.
    client.servers().Replace(EnterPlatID, [&](standin::Line& line, const Pack&) {
        line.Send(NotifyGameStartID, again);
        platform = &line;
    });
    network().Cut(kPlatformPort);
    client.RunUntil([&] { return platform; }, 5, "a new entry");
    client.Run(1);
    platform->Send(EnterPlatRespID, *PlatNetwork::Instance().respInfo());
    client.Run(8);
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    const int32_t turn = match.curTurnID;
    client.Run(2);
    // A match has 20 turns a second, so two seconds bring about 40. More than 20 of them prove
    // that it runs on, with room for a late start.
    EXPECT_GT(match.curTurnID, turn + 20);
}

TEST_F(reconnect, WhileAnOnlineMatchLoads) {
    // The match needs longer to load than the outage lasts, so he is back before it begins.
    view->loadingSeconds = 12;
    AskForRankedMatch(client);
    CutLine();
    ReconnectAfter(1);
    ExpectOneRankedResult();
}

TEST_F(reconnect, LoadingProgressIsReportedOnlyAfterEntry) {
    client.Restart();
    LogIn(client);
    AskForRankedMatch(client);
    bool hasEntered = false;
    std::vector<uint32_t> progress;
    // Set after the login, so the first entry that it sees is the one after the cut. It only
    // watches and leaves each message to the servers.
    client.servers().meddler = [&](standin::Line&, const Pack& pack) {
        if (pack.MessageID == EnterPlatID) hasEntered = true;
        if (pack.MessageID == PVPLoadProgressID) {
            EXPECT_TRUE(hasEntered);
            progress.push_back(pack.Deserialize<msg::PVPLoadProgress>().progress);
        }
        return false;
    };
    network().Cut(kPlatformPort);
    // The delay stretches the time between the new connection and the entry, in which a report of
    // the progress could slip through.
    network().set_quality(kPlatformPort, {.delay = std::chrono::milliseconds(300)});
    RunUntilBegun(client);
    ASSERT_FALSE(progress.empty());
    EXPECT_EQ(progress.back(), 100u);
}

TEST_F(reconnect, JustAsAnOnlineMatchHasLoaded) {
    // Loading ends during the outage, so the client can't report at that moment that it is ready.
    // It must do so after its return.
    view->loadingSeconds = 1;
    AskForRankedMatch(client);
    CutLine();
    ReconnectAfter(4);
    ExpectOneRankedResult();
}

TEST_F(reconnect, WhileAnOnlineMatchPlays) {
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    CutLine();
    const int32_t turn = match.curTurnID;
    ReconnectAfter(5);
    client.Run(5);
    // Five seconds of outage and five afterwards make at least 200 turns. A client that didn't
    // fetch the turns of the outage would stay well below.
    EXPECT_GT(match.curTurnID, turn + 20 * 10) << "It went on without him, and he has caught up.";
    ExpectOneRankedResult();
}

// The client has missed no turns, and the relay refuses its request for them. But it sends the new turns.
TEST_F(reconnect, WaitScreenDisappearsWhenNewTurnsArrive) {
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    standin::Line* relay = nullptr;
    uint32_t next = 0;
    client.servers().Replace(
        NextPlayFrameID,
        [&](standin::Line& line, const Pack& pack) {
            relay = &line;
            // The relay's refusal contains no turns. The number from the request tells which turn
            // the client needs next, and the test sends the turns from there by hand.
            next = pack.Deserialize<msg::NextPlayFrame>().next_frame_num;
            line.Send(NextPlayFrameRespID, msg::NextPlayFrameResp{.result = standin::Code(msg::ErrorID::FAILED)});
        },
        100);
    network().Cut(kPlatformPort);
    client.RunUntil([&] { return relay; }, 5, "the request for turns");
    const int32_t turn = match.curTurnID;
    // Forty turns, one every 0.05 seconds, which is the usual pace. At least 30 must be played,
    // and their arrival has to close the wait screen, because no answer to the request will.
    for (int i = 0; i < 40; ++i) {
        relay->Send(PlayFrameID, msg::PlayFrame{.frames = {{.frame_num = next++, .inputs = {0x1819}}}});
        client.Run(0.05);
    }
    EXPECT_GT(match.curTurnID, turn + 30);
    EXPECT_FALSE(client.IsShown("NetLoading"));
}

TEST_F(reconnect, MatchResultIsReportedAgainIfFirstReportIsLost) {
    client.servers().Swallow(ExitGameReqID);
    AskForRankedMatch(client);
    RunUntilOver(client);
    // Time for the report to leave. The platform ignores it, and the cut then takes away the hope
    // of an answer.
    client.Run(0.2);
    CutLine();
    ReconnectAfter(2);
    ExpectOneRankedResult();
    const auto& reports = client.servers().Heard(ExitGameReqID);
    ASSERT_EQ(reports.size(), 2u);
    // Both reports must be equal to the last byte, so that the platform can recognise the second
    // as a repetition and not as a new result.
    EXPECT_EQ(reports[0], reports[1]);
}

// While the platform waits for the other players' results, it refuses repeated reports.
TEST_F(reconnect, RefusalOfRepeatedReportsDoesntCoverTheResult) {
    const auto& reports = client.servers().Heard(ExitGameReqID);
    client.servers().Swallow(ExitGameReqID);
    AskForRankedMatch(client);
    client.RunUntil([&] { return reports.size() == 1; }, 400, "the report");
    const auto refuse = [](standin::Line& line, const Pack&) {
        line.Send(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(msg::ErrorID::INVALID_OPERATION),
                                                    .match_type = msg::MatchType::MT_NORMAL,
                                                    .league_type = msg::LeagueType::LT_QUALIFYING,
                                                    .exit_type = msg::ExitMatchType::EMT_END});
    };
    client.servers().Replace(ExitGameReqID, refuse, 2);
    // The number of reports so far, including the first, which was swallowed. Each return to the
    // platform adds one.
    for (const size_t repeated : {2, 3}) {
        CutLine();
        ReconnectAfter(1);
        client.RunUntil([&] { return reports.size() == repeated; }, 4, "the repeated report");
        client.Run(0.5);
        // A refused repetition says nothing about the first report, so it mustn't show him a
        // message.
        EXPECT_FALSE(client.IsShown("PopupMessage"));
    }
    ExpectOneRankedResult();
}

TEST_F(reconnect, MatchResultCountsOnceIfPlatformResponseIsLost) {
    AskForRankedMatch(client);
    RunUntilOver(client);
    network().set_quality(kPlatformPort, {.delay = std::chrono::milliseconds(500)});
    // The report is on the platform, and its answer needs half a second. Cutting now loses exactly
    // this answer. The assertion checks that it hasn't arrived already, or the test would prove
    // nothing.
    client.RunUntil([&] { return !client.servers().Heard(ExitGameReqID).empty(); }, 2, "the report");
    ASSERT_FALSE(MatchMsgCenter::Instance().serverResponsed());
    CutLine();
    network().set_quality(kPlatformPort, {});
    ReconnectAfter(2);
    // The client can't know that its report has arrived and sends it again. The match must still
    // be counted once.
    ExpectOneRankedResult();
}

TEST_F(reconnect, MatchResultIsNotReportedAgainAfterResponse) {
    AskForRankedMatch(client);
    client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, 400, "the result");
    // The same loss as in the tests before, but after the answer. Now the client knows that the
    // result has arrived, and one report must be enough.
    CutLine();
    ReconnectAfter(1);
    ExpectOneRankedResult();
    EXPECT_EQ(client.servers().Heard(ExitGameReqID).size(), 1u);
}

TEST_F(reconnect, EndOfAbandonedMatchCausesNoReconnect) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    MatchMsgCenter::Instance().OptionExitMatch();
    client.Run(2);
    AskForRankedMatch(client);  // this ends the old match on the relay
    RunUntilPlaying(client);
    // When the relay closes the old match, its message concerns a connection that he has given up.
    // It mustn't touch the new match.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 1u);
}

TEST_F(reconnect, RelayGoingOfflineCausesReconnect) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // This reason means that the server goes away and not that the match is over, so the client
    // has to find its way back.
    ForceLogoutByRelay(msg::LogoutType::LOGOUT_SERVER_OFFLINE);
    ExpectOneRankedResult();
}

// The match has moved to another relay, and only the platform knows where that is. Here, both have the same port.
TEST_F(reconnect, MatchIsFoundAgainAfterItsRelayHasMoved) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    network().set_reach(standin::kRelayPort, Reach::silent);
    const auto& entries = client.servers().Heard(EnterPlatID);
    client.RunUntil([&] { return entries.size() == 2; }, 20, "the question to the platform where the match is");
    // Only opened after the client has asked the platform. If it were open earlier, the old
    // connection could recover without that question.
    network().set_reach(standin::kRelayPort, Reach::open);
    ExpectOneRankedResult();
}

// The relay has heard no heartbeat for a while, for example because the phone was asleep.
TEST_F(reconnect, MatchGoesOnAfterTheRelayHasGivenUpTheConnection) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    ForceLogoutByRelay(msg::LogoutType::LOGOUT_HEARTBEAT);
    ExpectOneRankedResult();
}

TEST_F(reconnect, AMatchThatTheRelayEndsWithoutAResultEndsAtTheLoginScreen) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // The relay says that the match is over, but no result has come. There is nothing left to
    // return to or to wait for.
    ForceLogoutByRelay(msg::LogoutType::LOGOUT_GAME_OVER);
    ExpectPopup("STR_PVP_DISCONNECT", 6);
    ExpectWayToLogin();
}

TEST_F(reconnect, MatchMissingAfterReconnectLeadsToLoginScreen) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    // The entry succeeds, but no announcement of a match follows it. A client that still believes
    // in its match must notice that and not wait for turns for ever.
    client.servers().Replace(EnterPlatID, [](standin::Line& line, const Pack&) {
        line.Send(EnterPlatRespID, *PlatNetwork::Instance().respInfo());
    });
    network().Cut(kPlatformPort);
    ExpectPopup("STR_PVP_DISCONNECT", 6);
    ExpectWayToLogin();
}

TEST_F(reconnect, RestartedClientCatchesUpWithHiddenView) {
    AskForRankedMatch(client);
    client.Run(25);
    client.Restart();
    Arrive();
    client.RunUntil([] { return MatchReplayer::Instance().Replaying(); }, 10, "the catching up");
    // While the turns of 25 seconds run through in a moment, nobody may see them. The view returns
    // when they are done, which ExpectOneRankedResult checks at the end.
    EXPECT_TRUE(view->isHidden);
    client.RunUntil([] { return !MatchReplayer::Instance().Replaying(); }, 2, "its end");
    // At least the 500 turns that were played before the restart.
    EXPECT_GT(Client::Current()->mCurMatch()->curTurnID, 20 * 25);
    ExpectOneRankedResult();
}

TEST_F(reconnect, RestartedClientShowsMatchOnceItHasCaughtUp) {
    AskForRankedMatch(client);
    client.Run(12);
    client.Restart();
    // Only LogIn and not Arrive. Without the headless presenter, the figures, sounds and screens
    // that this test examines are there.
    LogIn(client);
    client.RunUntil([] { return ClientStatus::Instance().curClientState == ClientState::gameLoading; }, 10, "the way");
    client.Run(1);
    // The hall can be seen behind what leads him to the match, but its buttons mustn't react. A
    // tap could otherwise take him elsewhere.
    EXPECT_FALSE(client.IsInReach(client.RunUntilShown(In("UIHall", "Ways/Squad")))) << "He is on his way already.";
    const GameMatch& match = RunUntilBegun(client);
    EXPECT_EQ(client.TextOf(In("UIChallengeLoading_1", "Window/Middle/NarrowBase/Tip")),
              CommonFunction::GetConstString("MATCH_CATCHES_UP"));
    int heard = 0;
    // Counts the sounds of the match from the start of the catching up to its end.
    Subscription ear = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t) { ++heard; });
    client.RunUntil([] { return !MatchReplayer::Instance().Replaying(); }, 5, "the end of the catching up");
    EXPECT_EQ(heard, 0) << "What he has missed is not heard.";
    // Gives up the subscription, because the sounds of the visible match are welcome.
    ear = {};
    client.RunUntilGone(In("UIChallengeLoading_1"), 1);
    const int32_t firstTurn = match.curTurnID;
    client.Run(1);
    // One second has 20 turns, and two more are allowed for. A larger step would mean that turns
    // are still being made up before his eyes.
    EXPECT_LE(match.curTurnID, firstTurn + 22) << "Nor is it seen to race.";
    RunUntilPlaying(client);
    // The marker of the ball's holder and the shot clock must be visible from the first frame, and not only after their
    // next change.
    for (int frame = 0; frame < 60; ++frame) {
        client.Frame();
        const Player* const holder = match.mCurScene->mBall()->m_owner();
        // Without a holder there is no marker, and outside of play no shot clock is expected. Such
        // frames are skipped.
        if (!holder || match.curState() != MatchStateType::ePlaying) continue;
        const SceneObject& figure = *MatchView::Current()->GetPlayerView(holder->index)->sceneObject();
        ASSERT_TRUE(figure.Find("RebPlacement(Clone)") && client.IsShown("TimeCounter24")) << frame;
    }
    client.Picture("back-in-the-match");
    EXPECT_FALSE(Client::Current()->presenter().isLoadingScreenOpen());
    // The loading screen is closed already, so the progress of others must be harmless now.
    client.servers().Push(PVPLoadProgressBroadcastID, msg::PVPLoadProgressBroadcast());  // somebody else joins late
    client.Run(0.2);

    CutLine();
    const int32_t turn = match.curTurnID;
    ReconnectAfter(3);
    client.Run(3);
    // The outage and the time after it are six seconds, or 120 turns. A client that has rejoined
    // must be able to fetch turns once more and compute the same match from them.
    client.RunUntil([&] { return match.curTurnID > turn + 20 * 6; }, 1, "the missing turns");
    EXPECT_FALSE(TurnController::Instance().syncCheck()->outsyncFrame());
}

TEST_F(reconnect, ControlsStayHiddenInTrailerModeAfterRejoining) {
    AskForRankedMatch(client);
    client.Run(12);
    client.Restart();
    LogIn(client);
    // Set after the restart and before the match begins, so the match starts with it.
    ConfigManager::GetConfig<CommonConfig>()->configs.InsertOrAssign("gIsRecordVedio", "2");
    RunUntilBegun(client);
    client.RunUntilGone(In("UIChallengeLoading_1"), 10);
    RunUntilPlaying(client);
    // Looked for only after the catching up, since showing the view again is what could bring the
    // controls back.
    EXPECT_FALSE(client.IsShown("UIController(Clone)"));
}

TEST_F(reconnect, MatchThatEndsDuringCatchUpShowsResult) {
    AskForRankedMatch(client);
    RunUntilBegun(client);
    // The platform mustn't learn the result before the restart, or there would be no match to
    // return to.
    client.servers().Swallow(ExitGameReqID);
    client.RunUntil([&] { return !client.servers().Heard(ExitGameReqID).empty(); }, 210, "his report");
    client.Restart();
    LogIn(client);
    client.RunUntilShown(In("UIChallengeResult"), 30);
    client.Run(0.5);
    // Catching up is silent. The end of the match lies within it, so the music has to begin
    // afterwards for the result screen.
    EXPECT_NE(client.Tell().find("music Crowd"), std::string::npos) << "He sees his result in silence.";
    client.Picture("result-of-a-missed-end");
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("UIQualifyingNewerResultPanel"));
}

// ---- after a phone call

// After a few seconds in the background, the match stays visible while the client catches up, but it mustn't race.
// After a long time, a wait screen hides the match until the client has caught up.
TEST_F(reconnect, NoVisibleFastForwardWhenCatchingUpAfterPhoneCall) {
    client.servers().options.matchSeconds = 180;
    client.servers().Restart();
    client.Restart();
    LogIn(client);
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    int heard = 0;
    const Subscription ear = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t) { ++heard; });
    // Two seconds are made up in view of the player, 60 behind the wait screen.
    for (const int seconds : {2, 60}) {
        SCOPED_TRACE(seconds);
        const int32_t first = match.curTurnID;
        client.GoToBackground(seconds);
        // What was heard while he was away isn't judged.
        heard = 0;
        bool wasHidden = false;
        for (int frame = 0; frame < 90; ++frame) {
            const int32_t turn = match.curTurnID;
            // The sounds of this frame don't count, because sounds return one frame before the wait screen closes.
            const int heardBefore = heard;
            client.Frame();
            const bool isHidden = client.IsShown("NetLoading");
            // The exchange remembers that the wait screen was there and is true only from the
            // second such frame on, so that there is one picture of it.
            if (isHidden && !std::exchange(wasHidden, true)) client.Picture("after-a-call");
            if (isHidden) {
                EXPECT_EQ(client.TextOf("NetLoading/Info"), CommonFunction::GetConstString("MATCH_CATCHES_UP"));
                EXPECT_EQ(heardBefore, 0);
            } else if (frame > 0) {  // the first frame includes the time away, so it plays more turns
                ASSERT_LE(match.curTurnID, turn + 4) << "He sees it race.";
            }
        }
        EXPECT_EQ(wasHidden, seconds > 3);
        EXPECT_FALSE(client.IsShown("NetLoading")) << "The wait screen stays, although the client has caught up.";
        // He must have made up the time away and two seconds of the frames since. For 60 seconds,
        // that is 20 * 62 = 1240 turns.
        EXPECT_GE(match.curTurnID, first + 20 * (seconds + 2));
    }
    client.Picture("back-from-a-call");
    EXPECT_FALSE(TurnController::Instance().syncCheck()->outsyncFrame());
}

TEST_F(reconnect, RoleSelectionTimerRunsOnDuringPhoneCall) {
    client.servers().Change([](standin::Account& account) { account.info.level = 3; });
    client.Restart();
    EnterHall(client);
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    client.Tap(In("UIQualifyingNewer", "Play"));
    client.RunUntilShown(In("UISelectRole"));
    const auto secondsLeft = [&] { return std::stoi(client.TextOf(In("UISelectRole", "Clock"))); };
    const int before = secondsLeft();
    client.GoToBackground(10);
    client.Run(0.2);
    // The clock shows whole seconds, and a little time passes besides the ten, so a difference of
    // one is allowed. A clock that stood still in the background would be ten off.
    EXPECT_NEAR(secondsLeft(), before - 10, 1);
}

TEST_F(reconnect, ResultIsShownAfterReturningLongAfterMatchEnd) {
    client.Restart();
    LogIn(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    network().set_quality(kPlatformPort, {.delay = std::chrono::seconds(1)});
    client.GoToBackground(200);
    // Waits for either of the two. If the popup comes, the test fails with its words and not
    // merely because the time is up.
    client.RunUntil([&] { return client.IsShown("PopupMessage") || client.IsShown(In("UIChallengeResult")); }, 60);
    EXPECT_FALSE(client.IsShown("PopupMessage")) << client.TextOf("PopupMessage/Window/Message");
}

// ---- in an offline match

TEST_F(reconnect, AnOfflineMatchGoesOnAndReconnectsWhenItIsOver) {
    const GameMatch& match = AskForCareerMatch(client);
    RunUntilPlaying(client);
    CutLine();
    // Throws away what the client has told so far, so that the next call returns only what
    // happened during the match.
    client.Tell();
    RunUntilOver(client);
    EXPECT_EQ(client.Tell().find("wait screen"), std::string::npos);
    // The line has been gone for the whole match, but the countdown must start at 15 only now,
    // when the platform is needed for the result.
    ReconnectAfter(3);
    AwaitResult();
    ASSERT_EQ(client.servers().Heard(ExitGameReqID).size(), 1u);
    const auto report = Decode<msg::ExitGameReq>(client.servers().Heard(ExitGameReqID)[0]);
    EXPECT_EQ(report.career->score_away, static_cast<uint32_t>(match.m_awayScore()));
    // He plays for the home team. The report contains data of roles only after a win: 10 : 8 sends
    // them, 8 : 8 and 8 : 10 don't.
    EXPECT_EQ(report.career->role_data.empty(), match.m_homeScore() <= match.m_awayScore());
    EXPECT_EQ(MainPlayer::Instance().Gold(), client.servers().account().info.gold);

    // A result that is answered is never reported again.
    CutLine();
    ReconnectAfter(1);
    client.Run(1);
    EXPECT_EQ(client.servers().Heard(ExitGameReqID).size(), 1u);
}

TEST_F(reconnect, OfflineMatchStillCountsAfterTwoDaysSuspended) {
    AskForCareerMatch(client);
    RunUntilPlaying(client);
    // Much longer than the ten minutes for which a session outlasts the background in the hall.
    // The match must still be reported, and only once.
    client.clock().Skip(std::chrono::days(2));
    AwaitResult();
    EXPECT_EQ(client.servers().Heard(ExitGameReqID).size(), 1u);
    EXPECT_EQ(MainPlayer::Instance().Gold(), client.servers().account().info.gold);
}

// ---- after the end of a match

// The player's laptop sleeps during a ranked match, or he has left it. Two minutes later, the match is closed.
class reconnectLate : public testing::Test {
protected:
    reconnectLate() { EnterHall(client); }

    // Both ports fall silent, but nothing is cut, so neither side is told that the other has gone.
    void FallAsleep() {
        for (const uint16_t port : {kPlatformPort, standin::kRelayPort}) network().set_reach(port, Reach::silent);
    }
    void WakeUp() {
        for (const uint16_t port : {kPlatformPort, standin::kRelayPort}) network().set_reach(port, Reach::open);
    }
    MemoryNetwork& network() { return client.servers().network(); }
    // Begins a match between the player and Ann. Returns its announcement to Ann.
    msg::NotifyGameStart MeetAnn() {
        ann.LogIn();
        const msg::CreateRoomReq room{.match_type = msg::MatchType::MT_NORMAL,
                                      .league_type = msg::LeagueType::LT_QUALIFYING};
        ann.platform->Send(CreateRoomReqID, room);
        ann.platform->Send(StartMatchReqID, msg::StartMatchReq());
        SearchRankedMatch(client);
        const auto offer = ann.platform->Await<msg::NotifyMatchInfo>(NotifyMatchInfoID);
        ann.platform->Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = offer.role_list.at(0)});
        const auto start = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
        // The platform only accepts players whose clients have the same version and attributes.
        const auto& begins = client.servers().Heard(GameBeginReqID);
        // The number of requests is taken before the wait starts. In a second match, the list
        // still holds the request of the first one, and that mustn't be copied.
        client.RunUntil([&, before = begins.size()] { return begins.size() > before; }, 30, "the request to begin");
        ann.platform->Send(GameBeginReqID, Decode<msg::GameBeginReq>(begins.back()));
        return start;
    }
    // Reports a final score in Ann's name. It names the session and room from her announcement and
    // waits for the platform's response, so the report has been dealt with when this returns.
    void Report(const msg::NotifyGameStart& start, uint32_t home, uint32_t away) {
        msg::ExitGameReq report{.session_id = start.session_id, .room_id = start.match_data->room_id};
        report.team_data = msg::TeamMatchData{.home_score = home, .away_score = away};
        ann.platform->Ask<msg::ExitGameResp>(ExitGameReqID, report, ExitGameRespID);
    }

    // The servers take the new length with their restart, and the client needs a new login after
    // it. Called before MeetAnn, because Ann logs in there.
    void PlayShortMatches() {
        client.servers().options.matchSeconds = 40;
        client.servers().Restart();
        client.Restart();
        EnterHall(client);
    }
    // Waits for the result of a ranked match that Ann or this client has reported, and returns to the hall.
    void ReadResult(double seconds) {
        client.RunUntilShown(In("UIChallengeResult", "Continue"), seconds);
        client.Run(1);  // he reads it
        client.Tap(In("UIChallengeResult", "Continue"));
        client.Tap(In("UIMatchResult", "Window/Continue"));
        client.RunUntilShown("Middle/ButtonOK", 20);
        client.Tap("Middle/ButtonOK");
        client.RunUntilShown(In("UIQualifyingNewer"));
    }

    TestClient client;
    // Declared after the client, which her waiting uses: it runs the client's frames, so that both
    // make progress.
    BarePlayer ann{"ann", [this] { client.Frame(); }};
};

TEST_F(reconnectLate, PlayerReadsHowTheMatchHasEnded) {
    struct Case {
        int32_t own, rivals;  // when he falls asleep
        bool isFinished;      // whether Ann finishes the match, with a score of 12 : 7 or 7 : 12
        const char *banner, *score, *verdict;
    };
    // The score at which he falls asleep never has the final word if Ann finishes the match: he is
    // behind with 4 : 6 and reads 12 : 7. In the last case he leads with 14 : 10 and still loses,
    // because the match was closed without a proper end.
    for (const Case& c :
         {Case{4, 6, true, "We won!", "12 : 7", "Victory!"}, Case{6, 4, true, "That's the game", "7 : 12", "Defeat"},
          Case{14, 10, false, "That's the game", "14 : 10", "Defeat"}}) {
        SCOPED_TRACE(c.score);
        const auto start = c.isFinished ? MeetAnn() : msg::NotifyGameStart();
        if (!c.isFinished) AskForRankedMatch(client);
        RunUntilPlaying(client);
        GameMatch& match = *CurrentMatch();
        const bool isHome = match.m_homeTeam->InTeam(MainPlayer::Instance().AccountID());
        match.set_m_homeScore(isHome ? c.own : c.rivals);
        match.set_m_awayScore(isHome ? c.rivals : c.own);
        const bool wins = std::string_view(c.verdict) == "Victory!";
        // The comparison is true if the home team wins. A defeat as the guest gives false ==
        // false, so the home team gets 12 points. The screens then show his own points first,
        // whichever side he is on.
        if (c.isFinished) Report(start, wins == isHome ? 12 : 7, wins == isHome ? 7 : 12);
        FallAsleep();
        // More than the two minutes after which the match is closed.
        client.GoToBackground(200);
        WakeUp();
        if (!c.isFinished) {
            for (int times = 0; times < 2; ++times) {
                client.RunUntilShown("PopupMessage");
                EXPECT_EQ(client.TextOf("PopupMessage/Window/Message"), "Too few players are left. The match is over.");
                // The second popup stays open for the tap below. The first one went away with the
                // connection before he confirmed it, so the message has to come again after his
                // return.
                if (times > 0) break;
                network().Cut(kPlatformPort);  // before he has confirmed it
                client.RunUntilGone("PopupMessage");
            }
            client.Tap("PopupMessage/Window/OK");
        }
        client.RunUntilShown(In("UIGameOver"), 20);
        client.Run(0.5);
        client.Picture(Format("missed_end_{0}", c.own));
        EXPECT_EQ(client.TextOf(In("UIGameOver", "Sprite/Words")), c.banner);
        EXPECT_EQ(client.TextOf(In("UIGameOver", "Sprite/Line")), c.score);
        client.RunUntilShown(In("UIChallengeResult", "Continue"), 40);
        client.Run(0.6);
        client.Picture(Format("missed_result_{0}", c.own));
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Verdict")), c.verdict);
        EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Score")), c.score);
        client.Tap(In("UIChallengeResult", "Continue"));
        client.Tap(In("UIMatchResult", "Window/Continue"));
        client.RunUntilShown("Middle/ButtonOK", 20);
        client.Tap("Middle/ButtonOK");
        client.RunUntilShown(In("UIQualifyingNewer"));
        // After all this, the client must be back in an ordinary state, with a connection to the
        // platform.
        EXPECT_TRUE(MatchMsgCenter::isPlatformHere());
    }
}

// For example, a network may block datagrams. The others play on without him.
TEST_F(reconnectLate, PlayerWhoReachesOnlyThePlatformGetsTheResult) {
    const auto start = MeetAnn();
    RunUntilPlaying(client);
    const bool isHome = CurrentMatch()->m_homeTeam->InTeam(MainPlayer::Instance().AccountID());
    // The match is playing, and from now on no turn arrives. The platform can still be reached, so
    // the result must come from there.
    network().set_reach(standin::kRelayPort, Reach::silent);
    Report(start, isHome ? 12 : 7, isHome ? 7 : 12);
    client.RunUntilShown(In("UIChallengeResult", "Continue"), 150);
    EXPECT_EQ(client.TextOf(In("UIChallengeResult", "Score")), "12 : 7");
    EXPECT_FALSE(client.IsShown("PopupMessage"));
}

// His line is gone when the match ends, and he doesn't wait until it is back. Two matches in a row.
TEST_F(reconnectLate, PlayerWhoLogsInAgainReadsHowTheMatchHasEnded) {
    PlayShortMatches();
    // He leaves by a restart first and by declining the retry the second time. Both ways end in a
    // new login.
    for (const bool restarts : {true, false}) {
        SCOPED_TRACE(restarts);
        const auto start = MeetAnn();
        RunUntilPlaying(client);
        FallAsleep();
        client.RunUntilShown("PopupMessage1", 60);
        // Longer than a match of 40 seconds, so it is over when the line returns.
        client.Run(50);
        WakeUp();
        // The silent port may have cost Ann her connection as well, so she enters again before she
        // reports.
        ann.Enter();
        Report(start, 12, 7);
        restarts ? client.Restart() : client.Tap("PopupMessage1/Window/Cancel");
        LogIn(client);
        ReadResult(60);

        client.Restart();
        EnterHall(client);
        client.Run(10);
        // The platform must not lead him to the same result at each login.
        EXPECT_FALSE(CurrentMatch()) << "He has read its result already.";
    }
}

// His line is gone when he reports the result. The report arrives after he has closed the game.
TEST_F(reconnectLate, PlayerWhoseReportIsDelayedReadsTheResultAfterTheNextLogin) {
    PlayShortMatches();
    // He closes the game before the client's time-out for the response, shortly after it, and long
    // after it.
    for (const double seconds : {1.0, 9.0, 25.0}) {
        SCOPED_TRACE(seconds);
        AskForRankedMatch(client);
        RunUntilOver(client);
        // Silent before the report is sent, so it stays under way while he closes the game.
        network().set_reach(kPlatformPort, Reach::silent);
        client.RunUntil([] { return MatchMsgCenter::Instance().phase() == MatchPhase::reporting; }, 5, "the report");
        client.Run(seconds);
        client.Quit();
        WakeUp();
        // The client isn't running, so only the servers use this second. In it, the delayed report
        // can arrive.
        client.clock().Advance(1.0);
        client.Start();
        EnterHall(client);
        ReadResult(60);
    }
}

// In both matches, he moves to a network that blocks datagrams. The relay still counts his old connection.
TEST_F(reconnectLate, PlayerWhoMovesToANetworkWithoutDatagramsGetsTheResult) {
    // The first address is 1, so each round brings a real change.
    for (const int address : {2, 3}) {
        SCOPED_TRACE(address);
        const auto start = MeetAnn();
        RunUntilPlaying(client);
        network().set_reach(standin::kRelayPort, Reach::silent);
        network().set_address(address);
        client.Run(20);
        ann.Enter();
        Report(start, 12, 7);
        ReadResult(150);
        // The next match needs a relay that can be reached.
        WakeUp();
    }
}

// He loses his line during a duel against the computer, and needs none until its end.
TEST_F(reconnectLate, MatchThatHeHasLeftDoesntEndADuel) {
    client.servers().Change([](standin::Account& account) { account.info.level = 3; });  // so he needs no lessons
    client.Restart();
    EnterHall(client);
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    MatchMsgCenter::Instance().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));
    client.Run(15);
    RunScript("jumpToUI('UIPracticeCourt')");
    client.Tap(In("UIPracticeCourt", "Duel"));
    RunUntilPlaying(client);
    network().set_reach(kPlatformPort, Reach::refusing);
    network().Cut(kPlatformPort);
    // Longer than the two minutes after which the platform closes the match that he has left. He
    // is told of it only when his line is back.
    client.Run(130);
    // The duel may have ended by itself in this time. Otherwise it is ended here, since only what
    // follows matters.
    if (!CurrentMatch()->over) CurrentMatch()->GameOver();
    WakeUp();
    client.Tell();
    client.RunUntilShown(In("UIChallengeResult", "Continue"), 40);
    // The whole text since the line came back is searched, because a message about the other match
    // could have appeared and vanished again before the result.
    EXPECT_EQ(client.Tell().find("PopupMessage"), std::string::npos);
}

// His request for a room is lost with the connection. A second one would take him out of the match.
TEST_F(reconnectLate, PlayerWhoOpensARoomIsStillLedBackToHisMatch) {
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    MatchMsgCenter::Instance().OptionExitMatch();
    client.RunUntilShown(In("UIQualifyingNewer"));
    client.servers().Swallow(CreateRoomReqID);
    RunScript("TopPanelManager:ShowPanel('UIRoom')");
    // Enough time for the request to leave, so that it is lost on its way and not still waiting in
    // the client.
    client.Run(0.1);
    network().Cut(kPlatformPort);
    // After the new entry, the platform announces his match again. This must win over the room
    // that he wanted to open.
    RunUntilPlaying(client);
}

}  // namespace
}  // namespace hc
