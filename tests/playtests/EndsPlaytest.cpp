// Ends the player's session for every reason, and at every moment. A message must give the reason, and its button must
// lead back to the login.
#include <gtest/gtest.h>

#include "client/account/MainPlayer.h"
#include "client/common/LanguageConfig.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Popups.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Login.h"
#include "schema/msg/MatchResults.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "tests/rig/Career.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using CommonFunction::GetConstString;
using msg::ErrorID;
using msg::LogoutType;

constexpr const char* kMessage = "PopupMessage/Window/Message";
constexpr const char* kOk = "PopupMessage/Window/OK";

class ends : public testing::Test {
protected:
    // Sends type and result as plain integers, so a test can also send values that have no name.
    // It doesn't wait for the client to react; the caller does that by running the client or by
    // tapping.
    void ForceLogout(LogoutType type, ErrorID result = ErrorID::SUCCESS) {
        client.servers().Push(
            LogoutRespID, msg::LogoutResp{.result = static_cast<int32_t>(result), .type = static_cast<uint32_t>(type)});
    }
    // Expects the login screen with nothing left of the session, and enters the hall again.
    void ExpectWayBackIn() {
        // Must be called after the message was confirmed. It leaves the client in the hall, and
        // callers with several cases rely on that for their next one.
        client.RunUntilShown("FBLogin");
        // Runs on a little, so that a popup or screen that comes late is caught by the checks
        // below.
        client.Run(1);
        EXPECT_EQ(client.TextOf("FBLogin/normal"), "Continue as guest");
        EXPECT_FALSE(Client::Current()->mCurMatch());
        // The client and the world each have a time scale of their own, so both must be back at 1.
        EXPECT_EQ(Client::Current()->timeScale, 1);
        EXPECT_EQ(World::Instance().timeScale, 1) << "The slow motion of his match goes on.";
        EXPECT_EQ(client.Tell().find("Error"), std::string::npos);
        // Looks only at the direct children of the UI root. Inactive ones may stay, since nobody
        // sees them, but the login must be the only active one.
        for (const SceneObject* open : UIManager::Current()->m_uiRootBasePanel->children()) {
            EXPECT_TRUE(!open->activeSelf() || open->name == "UILogin(Clone)") << open->name;
        }
        client.Tap("FBLogin/normal");
        EnterHall(client);
    }
    // Gives a fixed word for a good text and the text itself for a bad one, so that a failed
    // EXPECT_EQ prints what was shown. For example, "LOGIN_SERVER_CLOSED" has no space and gives
    // "no words: LOGIN_SERVER_CLOSED". An underscore anywhere fails the text too, even between
    // proper words.
    static std::string Words(const std::string& text) {
        // A text must be neither empty nor a bare key.
        return text.find(' ') == text.npos || text.find('_') != text.npos ? "no words: " + text : "words";
    }

    TestClient client;
};

TEST_F(ends, EachLogoutReasonShowsMessageAndLeadsToLogin) {
    using enum LogoutType;
    EnterHall(client);
    // Some types come with several results, because the response carries both. The last two rows
    // use bare numbers, first for the type alone and then for both, and must still lead to
    // readable words.
    const std::pair<LogoutType, ErrorID> cases[] = {
        {LOGOUT_NONE, ErrorID::SUCCESS},
        {LOGOUT_KICK, ErrorID::SUCCESS},
        {LOGOUT_KICK, ErrorID::LOGIN_SERVER_CLOSED},
        {LOGOUT_SERVER_OFFLINE, ErrorID::ACCOUNT_FROZEN},
        {LOGOUT_SERVER_OFFLINE, ErrorID::FAILED},
        {LOGOUT_REPEATED_LOGIN, ErrorID::SUCCESS},
        {LOGOUT_GAME_READY_TIMEOUT, ErrorID::SUCCESS},
        {LOGOUT_GAME_READY_TIMEOUT, ErrorID::NEED_TO_LOGOUT_IMMEDIATELY_BAN_PLAY},
        {LOGOUT_CHEAT, ErrorID::ERROR_CHEAT},
        {LOGOUT_HEARTBEAT, ErrorID::KICK_OFFLINE},
        {LogoutType{77}, ErrorID::SUCCESS},
        {LogoutType{77}, ErrorID{4242}},
    };
    for (const auto& [type, result] : cases) {
        SCOPED_TRACE(Format("{0} {1}", type, result));
        ForceLogout(type, result);
        // A repeated login has a box of its own. Both boxes name their parts Window/Message and
        // Window/OK, so the same paths serve for either.
        const char* const box = type == LOGOUT_REPEATED_LOGIN ? "accreditPrompt" : "PopupMessage";
        client.RunUntilShown(box, 2);
        EXPECT_EQ(Words(client.TextOf(Format("{0}/Window/Message", box))), "words");
        client.Tap(Format("{0}/Window/OK", box));
        ExpectWayBackIn();
    }
}

TEST_F(ends, ForcedLogoutLeadsToLoginAtAnyMoment) {
    // Each function brings the client to its moment and returns at once, without letting things
    // settle. The first two restart the client and so need no state before them; the others start
    // from the hall in which the previous round ended. A new moment must keep to one of these two
    // ways.
    const std::pair<const char*, std::function<void()>> moments[] = {
        {"the tables load",
         [&] {
             client.Restart();
             client.RunUntilShown(In("UILoading"), 30);
         }},
        {"the hall comes",
         [&] {
             client.Restart();
             // Waits for a scene to start loading before it asks for the active one. It doesn't
             // wait for the hall's screens, so the logout arrives while they may still be coming.
             client.RunUntil([] { return SceneManager::Instance().isSceneLoading(); }, 30, "it");
             client.RunUntil([] { return Scenes::Instance().active() == "Hall"; }, 30, "it");
         }},
        {"a match loads",
         [&] {
             StartSection(client, 101);
             client.RunUntilShown("UIChallengeLoading_1(Clone)");
         }},
        {"a court comes",
         [&] {
             StartSection(client, 101);
             // Stops as soon as the court's scene is active, which is earlier than RunUntilPlaying
             // would.
             client.RunUntil([] { return Scenes::Instance().active() == "Harbour"; }, 30, "it");
         }},
        {"his match is slow, and paused",
         [&] {
             StartSection(client, 101);
             RunUntilPlaying(client, 60);
             // Sets the slowness by hand instead of waiting for play to cause it. ExpectWayBackIn
             // fails if a scale of 0.5 outlives the match.
             Client::Current()->timeScale = 0.5f;
             Client::Current()->set_slowMotion(0.5f);
             client.Tap("ButtonPause(Clone)");
         }},
        {"a question is open",
         [] {
             // Neither answer does anything, so the question itself can't be what leads to the
             // login.
             CommonFunction::ShowPopupMsg(
                 "Buy it?", nullptr, [](SceneObject&) {}, [](SceneObject&) {});
         }},
    };
    for (const auto& [moment, reach] : moments) {
        // Every moment is reached twice, once for each result, which makes twelve rounds for the
        // six moments.
        for (const ErrorID result : {ErrorID::SUCCESS, ErrorID::LOGIN_SERVER_CLOSED}) {
            SCOPED_TRACE(moment);
            reach();
            ForceLogout(LogoutType::LOGOUT_KICK, result);
            client.Tap(kOk);
            ExpectWayBackIn();
        }
    }
}

TEST_F(ends, ForcedLogoutWorksInSameFrameAsLeavingMatch) {
    EnterHall(client);
    StartSection(client, 101);
    RunUntilPlaying(client);
    // Leaves the match from within the receipt of the logout response, so that both ways out meet
    // in one frame. The subscription is held in a variable to last for the whole test.
    const Subscription tap = Links::Instance().onReceived.Add([](msg::MsgID id) {
        if (id == LogoutRespID) MatchMsgCenter::Instance().OptionExitMatch();
    });
    ForceLogout(LogoutType::LOGOUT_KICK);
    client.Tap(kOk);
    ExpectWayBackIn();
}

TEST_F(ends, LogoutMessageSurvivesOtherPopupsAndSceneChanges) {
    EnterHall(client);
    // Most messages that begin with a colour code are shown as tips, which fade and have no button. This message must
    // be shown in a box nevertheless.
    ConfigManager::GetConfig<LanguageConfig>()->constStringConfig.InsertOrAssign("LOGIN_SERVER_CLOSED",
                                                                                 "[F2644B]Closed[-] for tonight.");
    // The text must be replaced before this push, because the message is made from the entry for
    // this result.
    ForceLogout(LogoutType::LOGOUT_KICK, ErrorID::LOGIN_SERVER_CLOSED);
    client.RunUntilShown("PopupMessage");
    const std::string words = client.TextOf(kMessage);
    // From here three things threaten the box in turn: another popup, a change of scene, and the
    // removal of all screens. The text noted above tells the logout message apart from the other
    // popup.
    CommonFunction::ShowPopupMsg("Something else.");
    SceneManager::Instance().GoTo("Welcome");
    client.RunUntilScene("Welcome");
    UIManager::Current()->DestroyBasePanelObjects();
    client.Run(0.5);
    EXPECT_EQ(client.TextOf(kMessage), words);
    client.Tap(kOk);
    ExpectWayBackIn();
}

// The message that a match can't continue appears again, whatever covers or removes it. Its button leads back to the
// hall.
TEST_F(ends, MatchErrorMessageStaysOpenUntilConfirmed) {
    EnterHall(client);
    // The match must be a ranked one, since the test ends by expecting the ranked screen.
    AskForRankedMatch(client);
    RunUntilPlaying(client);
    client.servers().Push(ExitGameRespID, msg::ExitGameResp{.result = standin::Code(ErrorID::MATCH_SERVER_ERROR)});
    client.RunUntilShown("PopupMessage", 2);
    const std::string words = client.TextOf(kMessage);
    EXPECT_EQ(Words(words), "words");
    // The spoilers run one after another on the same message, so each must leave the client in a
    // state where that message can show again.
    const std::pair<const char*, std::function<void()>> spoilers[] = {
        {"a message", [] { CommonFunction::ShowPopupMsg("Something else."); }},
        {"popups that are cleared", [] { UIManager::Current()->ClearPopups(); }},
        {"screens that are cleared", [] { UIManager::Current()->DestroyBasePanelObjects(); }},
        {"somebody who takes the box away", [&] { client.RunUntilShown("PopupMessage").DestroyNow(); }},
        {"a platform that is away",
         [&] {
             // The platform must refuse connections before the line is cut. Otherwise the client
             // could reconnect at once, and the question PopupMessage1 would never come.
             client.servers().network().set_reach(standin::kPlatformPort, MemoryNetwork::Reach::refusing);
             client.servers().network().Cut(standin::kPlatformPort);
             client.RunUntilShown("PopupMessage1", 20);
             EXPECT_FALSE(client.IsShown("PopupMessage")) << "One question at a time.";
             // The platform must be reachable again before OK is tapped, or the new attempt would
             // fail as well.
             client.servers().network().set_reach(standin::kPlatformPort, MemoryNetwork::Reach::open);
             client.Tap("PopupMessage1/Window/OK");
             client.RunUntilGone("NetLoading");
         }},
    };
    for (const auto& [what, spoil] : spoilers) {
        SCOPED_TRACE(what);
        spoil();
        client.Run(0.5);
        EXPECT_EQ(client.TextOf(kMessage), words);
    }
    client.Tap(kOk);
    client.RunUntilShown(In("UIQualifyingNewer"));
    EXPECT_FALSE(client.IsShown("PopupMessage"));
    EXPECT_FALSE(Client::Current()->mCurMatch());
}

// The hall, and the next match, must not be paused. Nor may the question whether to leave stay open.
TEST_F(ends, PlatformCanEndPausedMatch) {
    EnterHall(client);
    // Ends the running match from the platform's side and goes back from the given screen, so that
    // the next match can start from the hall. With EMT_OPTION no message has to be confirmed; with
    // EMT_BLANK there is one, and its OK is tapped first.
    const auto end = [&](msg::LeagueType league, msg::ExitMatchType how, const char* screen) {
        client.servers().Push(ExitGameRespID, msg::ExitGameResp{.league_type = league, .exit_type = how});
        if (how != msg::ExitMatchType::EMT_OPTION) client.Tap(kOk);
        client.RunUntilShown(In(screen));
        client.RunUntilGone(In("UISwitchLoading"), 5);
        EXPECT_FALSE(client.IsShown(In("UIPause")));
        client.Tap(In(screen, "Back"));
    };
    using enum msg::ExitMatchType;
    for (const msg::ExitMatchType how : {EMT_OPTION, EMT_BLANK}) {
        SCOPED_TRACE(Format("{0}", how));
        StartSection(client, 101);
        RunUntilPlaying(client);
        client.Tap(In("ButtonPause"));
        client.RunUntilShown(In("UIPause"));
        end(msg::LeagueType::LT_CAREER, how, "UICareer");

        OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
        client.Tap(In("UIPracticeCourt", "Duel"));
        // Here the lesson pauses the match by itself, without the pause button, so a second source
        // of the pause is covered.
        client.RunUntil([] { return Client::Current()->pause(); }, 60, "a text for which the lesson waits");
        end(msg::LeagueType::LT_PRACTISE, how, "UIPracticeCourt");
    }
}

TEST_F(ends, ResultScreenDoesntCloseLogoutMessage) {
    EnterHall(client);
    StartOfflineMatch(client, {.roles = {MainPlayer::Instance().CaptainID()}});
    client.servers().Push(ExitGameRespID, msg::ExitGameResp{.league_type = msg::LeagueType::LT_ROOM,
                                                            .exit_type = msg::ExitMatchType::EMT_END});
    // Waits only until the response has been stored. The logout can then come between the result's
    // arrival and its display.
    client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, 2, "the result");
    ForceLogout(LogoutType::LOGOUT_KICK, ErrorID::LOGIN_SERVER_CLOSED);
    const SceneObject& box = client.RunUntilShown("PopupMessage");
    // A search by name would also find a box that was closed and opened again. This reference
    // tells whether the very same object is still there.
    const Ref<SceneObject> kept = box;
    MatchMsgCenter::Instance().ShowGameResult();
    client.Run(0.5);
    EXPECT_TRUE(kept);
    client.Tap(kOk);
    ExpectWayBackIn();
}

TEST_F(ends, RefusedReconnectLeadsToLogin) {
    EnterHall(client);
    for (const ErrorID refusal : {ErrorID::ACCOUNT_FROZEN, ErrorID::LOGIN_SERVER_BUSY, ErrorID::REGISTER_MAX}) {
        // The refusal is prepared before the cut, so that the reconnect runs into it.
        client.servers().Refuse<msg::EnterPlatResp>(EnterPlatID, EnterPlatRespID, refusal);
        client.servers().network().Cut(standin::kPlatformPort);
        client.RunUntilShown("PopupMessage", 5);
        EXPECT_EQ(Words(client.TextOf(kMessage)), "words");
        client.Tap(kOk);
        ExpectWayBackIn();
    }
}

TEST_F(ends, UnansweredReconnectIsRetried) {
    EnterHall(client);
    // Swallowed after the hall was entered, so that the login itself is answered and only the
    // reconnect goes without reply.
    client.servers().Swallow(EnterPlatID);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntilShown("NetLoading", 1);
    client.RunUntilGone("NetLoading", 14);
    // An exact count catches both a client that gives up after the silence and one that asks too
    // often. PopupMessage1 must stay away, because the retry needs no decision from the player.
    EXPECT_EQ(client.servers().Heard(EnterPlatID).size(), 3u);
    EXPECT_FALSE(client.IsShown("PopupMessage1"));
}

TEST_F(ends, ACourtThatIsNotThereLeadsBackToTheHall) {
    EnterHall(client);
    client.log().AllowError("");
    // The entry is const to everybody else, so the cast is needed. It must be changed before the
    // section starts, or the match would find its real court.
    const_cast<core::Scene*>(ConfigManager::GetConfig<SceneConfig>()->GetConfig(1))->resourceId = "Nowhere";
    StartSection(client, 101);
    client.RunUntilShown("PopupMessage");
    EXPECT_EQ(client.TextOf(kMessage), GetConstString("MATCH_NOT_PLAYABLE"));
    client.Run(0.5);
    client.Picture("not-playable-here");
    client.Tap(kOk);
    client.RunUntilShown(In("UICareer"));
}

}  // namespace
}  // namespace hc
