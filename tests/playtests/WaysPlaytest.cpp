// Wherever a player is, and whatever happens to him there, he must get a message and a way to continue.
//
// Each place and each event is one line below, and each possible pair is a case of its own, such as
// "ways.Room_LineCut". In "ways.Room_LineCut_AndMore", more happens before he has answered the first message.
#include <gtest/gtest.h>

#include "client/common/ClientStatus.h"
#include "client/platform/LoginManager.h"
#include "client/platform/publisher/SDKStaticManager.h"
#include "client/session/Client.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/Bodies.h"
#include "schema/codec/RecordInfo.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Login.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Rooms.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/Traveller.h"

namespace hc {
namespace {

using enum msg::MsgID;
using msg::ErrorID;
using msg::LogoutType;
using Reach = MemoryNetwork::Reach;

// ---- how the player gets to each place

TestSetup Usual() {
    // Every case starts from this setup, and TestBody() only adds whether the introduction is
    // skipped. SeeResult() and MeetNewPlayer() wait for the end of a match, so the match length
    // set here goes straight into the running time of their cases.
    TestSetup setup;
    setup.framesPerSecond = 10;
    setup.firstScene = "Startup";
    setup.servers.matchSeconds = 12;
    return setup;
}

void ChooseAccount(TestClient& client) {
    client.RunUntilShown("FBLogin");
}

void TypeAccount(TestClient& client) {
    ChooseAccount(client);
    client.Tap("FBLogin/normal");
    client.RunUntilShown("UIInputAccount(Clone)");
}

// The server state has to be closed before the sign-in, because it is the resulting popup that
// stops the player here. Once he has tapped OK, the default state is put back, so that a later
// attempt to enter can succeed.
void ChooseServer(TestClient& client) {
    client.servers().standIns().set_state({.isOpen = false, .closedMessage = "Back soon."});
    SignIn(client, "player@example.org", "jump shot");
    client.Tap("PopupMessage/Window/OK");
    client.servers().standIns().set_state({});
    client.Run(6);  // the client reuses the last server state for 5 seconds
}

// Stops as soon as the client state is loginLoading, so the event strikes while loading is still
// going on. EnterHall() is not used here because it would go past this moment.
void ReadTables(TestClient& client) {
    SignIn(client, "player@example.org", "jump shot");
    client.RunUntil([] { return ClientStatus::Instance().curClientState == ClientState::loginLoading; }, 30, "tables");
}

// SearchRivals(), ChooseRole(), LoadMatch(), PlayWithPersons() and SeeResult() form a chain in
// which each begins by calling the one before. A change here therefore moves the starting point of
// five places.
void SearchRivals(TestClient& client) {
    EnterHall(client);
    // The account is raised to level 3 on the server while the player is in the hall. The short
    // run lets the client show the level-up, which must be closed before the hall can be tapped
    // again.
    client.servers().Change([](standin::Account& account) { account.info.level = 3; });
    client.Run(0.3);
    CloseLevelUp(client);
    OpenFromHall(client, "Ranked", "UIQualifyingNewer");
    client.Tap(In("UIQualifyingNewer", "Play"));
    client.RunUntilShown(In("UIRoom", "Search"));
}

void ChooseRole(TestClient& client) {
    SearchRivals(client);
    client.RunUntilShown(In("UISelectRole"));
}

// Returns during gameLoading, before play begins. PlayWithPersons() goes on from exactly this
// point, so both places have the stage relay.
void LoadMatch(TestClient& client) {
    ChooseRole(client);
    client.Tap("Roles/Role1005");
    client.Tap("Ready");
    client.RunUntil([] { return ClientStatus::Instance().curClientState == ClientState::gameLoading; }, 20, "loading");
}

void PlayWithPersons(TestClient& client) {
    LoadMatch(client);
    RunUntilPlaying(client);
}

void SeeResult(TestClient& client) {
    PlayWithPersons(client);
    client.RunUntilShown(In("UIChallengeResult"), 200);
}

void SeeGoal(TestClient& client) {
    PlayAlone(client);
    // The condition reads the current match without a null check, so it may only be polled once
    // PlayAlone() has brought the client into a match.
    const auto isGoal = [] { return Client::Current()->mCurMatch()->curState() == MatchStateType::eGoal; };
    ScriptedPerson(client).PlayUntil(isGoal, 200, "a goal");
}

void MeetNewPlayer(TestClient& client) {
    PlayAlone(client);
    // The handler must be in place before the match ends, since it answers the client's request to
    // leave the match. Its answer carries an award with id 1004, and the steps below go through
    // both result windows until the popup for a new role is shown.
    client.servers().Replace(ExitGameReqID, [](standin::Line& line, const Pack&) {
        line.Send(ExitGameRespID, msg::ExitGameResp{.match_type = msg::MatchType::MT_NORMAL,
                                                    .league_type = msg::LeagueType::LT_CAREER,
                                                    .exit_type = msg::ExitMatchType::EMT_END,
                                                    .awards = {{.id = 1004, .value = 1}},
                                                    .career = msg::EndCareerResp()});
    });
    client.RunUntilShown(In("UIChallengeResult"), 300);
    client.Tap(In("UIChallengeResult", "Continue"));
    client.Tap(In("UIMatchResult", "Window/Continue"));
    client.RunUntilShown(In("RoleAcquirePopupNew"));
}

// The id picks the widget to tap: 10004 gives "Drills/Drill10004/Widget". The function returns
// once Pupil::Lesson reports true, so callers can start acting in the drill at once.
void BeginDrill(TestClient& client, uint32_t id) {
    EnterHall(client);
    OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
    client.Tap(Format("Drills/Drill{0}/Widget", id));
    client.RunUntil(Pupil::Lesson, 30, "the drill");
}

void Drill(TestClient& client) {
    BeginDrill(client, 10004);
}

// Unlike Drill(), which stops at the start of a lesson, this one has the pupil play the lesson
// through until the award popup is open.
void SeeAward(TestClient& client) {
    BeginDrill(client, 10001);
    Pupil(client).LearnUntil([&] { return client.IsShown(In("GoodsAcquirePopup")); }, 400, "the award");
}

// Works only for an account that still gets the introduction, so its entry in kPlaces must set
// isNewcomer. The same holds for ChooseCaptain(), which goes on from the same sign-in to the
// welcome.
void Learn(TestClient& client) {
    SignIn(client, "player@example.org", "jump shot");
    client.RunUntil(Pupil::Step, 60, "the tutorial");
}

void ChooseCaptain(TestClient& client) {
    SignIn(client, "player@example.org", "jump shot");
    SkipToWelcome(client);
}

// How far a player has come: to the login, into the game, or into a match on the relay. Some events are possible only
// from a certain stage on.
enum class Stage { login, game, relay };

// A place is a function that brings a fresh client there, plus the stage which decides what can
// happen to him. A new entry that leaves out the stage counts as in the game, but not on the
// relay.
struct Place {
    const char* name;
    void (*reach)(TestClient&);
    Stage stage = Stage::game;
    bool isNewcomer = false;
};

// The stage tells where the player is now, not the furthest he has been: "Result" comes after a
// match with persons but has the stage game again, and "MatchAlone" never gets the relay's events.
// The order of the entries also decides which share of messages each "_AndMore" case receives.
constexpr Place kPlaces[] = {
    {"ChoiceOfAccount", ChooseAccount, Stage::login},
    {"AccountWindow", TypeAccount, Stage::login},
    {"ChoiceOfServer", ChooseServer, Stage::login},
    {"Tables", ReadTables},
    {"Hall", EnterHall},
    {"Popup", OpenNotices},
    {"Room", OpenRoom},
    {"Search", SearchRivals},
    {"ChoiceOfRole", ChooseRole},
    {"MatchLoading", LoadMatch, Stage::relay},
    {"MatchWithPersons", PlayWithPersons, Stage::relay},
    {"Result", SeeResult},
    {"MatchAlone", PlayAlone},
    {"Paused", Pause},
    {"Goal", SeeGoal},
    {"NewPlayer", MeetNewPlayer},
    {"Drill", Drill},
    {"Award", SeeAward},
    {"Tutorial", Learn, Stage::game, true},
    {"Welcome", ChooseCaptain, Stage::game, true},
};

// ---- what happens to the player at these places. Only SilenceRelay() leaves a server unreachable

constexpr std::array kServers = {standin::kWebPort, standin::kLoginPort, standin::kPlatformPort, standin::kRelayPort};

// Only the existing connections are cut. The reach of the ports is left as it was, so the client
// can connect again straight away.
void CutLines(TestClient& client, Traveller&) {
    for (const uint16_t port : kServers) client.servers().network().Cut(port);
}

// The lines are not cut here, the servers just stop being heard. The person keeps acting
// meanwhile, so he can meet and answer messages during the silence, and all ports are open again
// when this returns.
void Silence(TestClient& client, Traveller& person, double seconds) {
    for (const uint16_t port : kServers) client.servers().network().set_reach(port, Reach::silent);
    person.ActFor(seconds);
    for (const uint16_t port : kServers) client.servers().network().set_reach(port, Reach::open);
}

// Cuts the connection until the player is asked whether to go on trying. When he answers, the platform works again.
void ReconnectAfterQuestion(TestClient& client, Traveller&) {
    // Refusing must be set before the cut, or the client could reconnect at once and no question
    // would come. Nobody acts during the 18 seconds, so the question is still open when the
    // platform can be reached again.
    client.servers().network().set_reach(standin::kPlatformPort, Reach::refusing);
    client.servers().network().Cut(standin::kPlatformPort);
    client.Run(18);
    client.servers().network().set_reach(standin::kPlatformPort, Reach::open);
}

void SilenceForAMinute(TestClient& client, Traveller& person) {
    Silence(client, person, 60);
}

// Silences the servers for 200 seconds, and then restarts them, which ends all sessions.
void SilenceForGood(TestClient& client, Traveller& person) {
    Silence(client, person, 200);
    client.servers().Restart();
}

// The relay stays silent for the rest of the case, so the player has to find his way on without
// it.
void SilenceRelay(TestClient& client, Traveller&) {
    client.servers().network().set_reach(standin::kRelayPort, Reach::silent);
}

// Returns the id of a request's answer, by its name: "RoomActionReq" has "RoomActionResp", and "EnterPlat" has
// "EnterPlatResp".
std::optional<msg::MsgID> AnswerTo(msg::MsgID request) {
    // The two endings are removed in this order because "ID" stands last: "RoomActionReqID"
    // becomes "RoomActionReq" and then "RoomAction", to which "RespID" is added. "EnterPlatID"
    // loses only "ID" and gives "EnterPlatRespID".
    std::string name = EnumText(request);
    for (const std::string_view ending : {"ID", "Req"}) {
        if (name.ends_with(ending)) name.resize(name.size() - ending.size());
    }
    const auto answer = EnumValue<msg::MsgID>(name + "RespID");
    const RecordInfo* const body = answer ? BodyOf(*answer) : nullptr;
    // Yields nothing if no such id exists, if it has no known body, or if the body has no "result"
    // field. Refuse() relies on this when it dereferences both the body and the field without
    // checking.
    return body && body->Find("result") ? answer : std::nullopt;
}

// Refuses the next request whose answer has a result.
void Refuse(TestClient& client, uint32_t code) {
    // The code is captured by value because the handler runs long after Refuse() has returned.
    // Returning false leaves the request to its usual treatment, and returning true means that it
    // has been dealt with here.
    client.servers().meddler = [&client, code](standin::Line& line, const Pack& request) {
        const std::optional<msg::MsgID> id = AnswerTo(request.MessageID);
        if (!id) return false;
        const RecordInfo& info = *BodyOf(*id);
        // The answer is built from the record's description, so one handler can refuse any kind of
        // request. Only "result" is filled in, and the other fields stay as Create() made them.
        const AnyRecord answer = info.Create();
        info.Find("result")->In<uint32_t>(answer.get()) = code;
        std::string body;
        EncodeRecord(info, answer.get(), body);
        line.SendBody(*id, body);
        client.Note(Format("refused {0}", request.MessageID));
        // Disarms the handler so that just one request is refused and the player's next attempt
        // can succeed. This may discard the closure with its captures, so nothing after it may use
        // them.
        client.servers().meddler = nullptr;
        return true;
    };
}

void RefuseForAReason(TestClient& client, Traveller&) {
    Refuse(client, standin::Code(ErrorID::INVALID_OPERATION));
}

void RefuseForNoKnownReason(TestClient& client, Traveller&) {
    Refuse(client, 987654);
}

void AnswerNothing(TestClient& client, Traveller&) {
    // Claims the request by returning true without sending anything, so the client waits in vain.
    // It uses the same slot as Refuse(), so the two can't be combined in one case.
    client.servers().meddler = [&client](standin::Line&, const Pack& request) {
        if (!AnswerTo(request.MessageID)) return false;
        client.Note(Format("unanswered {0}", request.MessageID));
        client.servers().meddler = nullptr;
        return true;
    };
}

template <LogoutType kType>
void ForceLogout(TestClient& client, Traveller&) {
    // The logout arrives unasked, as a push, and carries a type but no result code.
    // ForceLogoutWithReason() covers the variant with both.
    client.servers().Push(LogoutRespID, msg::LogoutResp{.type = static_cast<uint32_t>(kType)});
}

// Makes the relay send the player away when it receives his next digest.
template <LogoutType kType>
void ForceLogoutByRelay(TestClient& client, Traveller&) {
    // The answer goes out on the line that brought the digest, so the client hears of the logout
    // from the relay and not from the platform. Nothing happens until the client sends a digest,
    // which is why these events are listed for the stage relay only.
    client.servers().Replace(CheckFrameSyncID, [](standin::Line& line, const Pack&) {
        line.Send(LogoutRespID, msg::LogoutResp{.type = static_cast<uint32_t>(kType)});
    });
}

void ForceLogoutWithReason(TestClient& client, Traveller&) {
    client.servers().Push(LogoutRespID, msg::LogoutResp{.result = standin::Code(ErrorID::LOGIN_SERVER_BUSY),
                                                        .type = static_cast<uint32_t>(LogoutType::LOGOUT_KICK)});
}

void TakeOver(TestClient& client, Traveller&) {
    TakeAccountOver(client);
}

void Freeze(TestClient& client, Traveller&) {
    // The refusal must be prepared before the cut. The cut makes the client enter the platform
    // anew, and that request is the one which is told that the account is frozen.
    client.servers().Refuse<msg::EnterPlatResp>(EnterPlatID, EnterPlatRespID, ErrorID::ACCOUNT_FROZEN);
    client.servers().network().Cut(standin::kPlatformPort);
}

void LogOutByPublisher(TestClient&, Traveller&) {
    SDKStaticManager::LoginOut();
}

void FindUpdate(TestClient&, Traveller&) {
    SDKManager::LoginManager::Instance().onUpdateWanted();
}

void GoAway(TestClient& client, Traveller&) {
    // 360 seconds are the six minutes in the name of the case.
    client.GoToBackground(360);
}

// An event is tried at each place whose stage is at least its "from". With the default, login,
// that is everywhere.
struct Happening {
    const char* name;
    void (*strike)(TestClient&, Traveller&);
    Stage from = Stage::login;
    bool isWanted = false;  // whether the player caused the event himself, so that no message has to explain it
};

using enum LogoutType;
constexpr Happening kHappenings[] = {
    {"LineCut", CutLines},
    {"SilentForAMinute", SilenceForAMinute},
    {"SilentForGood", SilenceForGood},
    {"MendedAfterQuestion", ReconnectAfterQuestion, Stage::game},
    {"RelaySilent", SilenceRelay, Stage::relay},
    {"Refused", RefuseForAReason},
    {"RefusedWithUnknownCode", RefuseForNoKnownReason},
    {"Unanswered", AnswerNothing},
    {"SentAway", ForceLogout<LOGOUT_NONE>, Stage::game},
    {"SocketError", ForceLogout<LOGOUT_SOCKET_ERROR>, Stage::game},
    {"BadMessage", ForceLogout<LOGOUT_BAD_MESSAGE>, Stage::game},
    {"Kicked", ForceLogout<LOGOUT_KICK>, Stage::game},
    {"HeartbeatLost", ForceLogout<LOGOUT_HEARTBEAT>, Stage::game},
    {"Cheat", ForceLogout<LOGOUT_CHEAT>, Stage::game},
    {"ServerOffline", ForceLogout<LOGOUT_SERVER_OFFLINE>, Stage::game},
    {"GameOver", ForceLogout<LOGOUT_GAME_OVER>, Stage::game},
    {"ReadyTimeout", ForceLogout<LOGOUT_GAME_READY_TIMEOUT>, Stage::game},
    {"BlackList", ForceLogout<LOGOUT_GAME_IN_BLACK_LIST>, Stage::game},
    {"KickedForAReason", ForceLogoutWithReason, Stage::game},
    {"KickedByRelay", ForceLogoutByRelay<LOGOUT_KICK>, Stage::relay},
    {"CheatSeenByRelay", ForceLogoutByRelay<LOGOUT_CHEAT>, Stage::relay},
    {"RelayOffline", ForceLogoutByRelay<LOGOUT_SERVER_OFFLINE>, Stage::relay},
    {"OverForRelay", ForceLogoutByRelay<LOGOUT_GAME_OVER>, Stage::relay},
    {"TooLateForRelay", ForceLogoutByRelay<LOGOUT_GAME_READY_TIMEOUT>, Stage::relay},
    {"TakenOver", TakeOver, Stage::game},
    {"Frozen", Freeze, Stage::game},
    {"LoggedOutByPublisher", LogOutByPublisher, Stage::login, true},
    {"UpdateFound", FindUpdate, Stage::login, true},
    {"SixMinutesAway", GoAway},
};

// ---- more trouble while a popup is open: the platform sends messages, and then can't be reached

// The message ids are divided into this many parts. Each case receives the messages of one part.
constexpr int kShares = 16;

// Sends every known message of one share with an empty body, wherever the player is. Share 3, for
// example, covers the ids 3, 19, 35 and so on up to 65523, so all 16 shares together cover each id
// below 0x10000 once.
void PushShareOfMessages(TestClient& client, int share) {
    for (int32_t number = share; number < 0x10000; number += kShares) {
        const msg::MsgID id{number};
        // These three could end the session or the match by themselves, and then the case would no
        // longer test the popup that is open. The answer to the handshake is left out below as
        // well.
        const bool mayEndIt = id == LogoutRespID || id == ExitGameRespID || id == EnterPlatRespID;
        if (BodyOf(id) && !mayEndIt && id != GatewayHandshakeRespID) client.servers().PushBody(id, "");
    }
    // This notification opens a popup, which may replace the one that is open.
    using enum msg::AppointmentOperationType;
    client.servers().Push(AppointmentOperationRespID,
                          msg::AppointmentOperationResp{.type = AOT_NOTIFY_ACCEPT_APPOINTMENT,
                                                        .user_info = msg::UserInfo{.acc_id = "77", .name = "Ann"}});
    client.Run(0.3);
}

// Called through onOffer, in the middle of the person's own actions. It lets him act for six more
// seconds while the platform refuses connections, and opens the platform again before it returns,
// so he can still get to a match afterwards.
void MakeItWorse(TestClient& client, Traveller& person, int share) {
    client.Note("---- and more");
    // Before the client has asked to enter the platform, there is no session to push messages
    // into, so places at the login get only the lost connection.
    if (!client.servers().Heard(EnterPlatID).empty()) PushShareOfMessages(client, share);
    client.servers().network().set_reach(standin::kPlatformPort, Reach::refusing);
    client.servers().network().Cut(standin::kPlatformPort);
    person.ActFor(6);
    client.servers().network().set_reach(standin::kPlatformPort, Reach::open);
}

// ---- the cases

class Case : public testing::Test {
public:
    Case(const Place& place, const Happening& happening, std::optional<int> share)
        : m_place(place), m_happening(happening), m_share(share) {}

private:
    void TestBody() override {
        TestSetup setup = Usual();
        // Newcomers must go through the introduction, as their places lie inside it. For everyone
        // else it would stand between the sign-in and the place.
        setup.servers.skipsIntroduction = !m_place.isNewcomer;
        TestClient client(setup);
        // Requests that the servers left unanswered or refused cause errors in the log.
        for (const char* words : {"Unhandled pack", "OnTimeOut", "Complete section error"})
            client.log().AllowError(words);
        m_place.reach(client);
        client.Tell();
        client.Note(Format("---- {0}", m_happening.name));

        Traveller person(client);
        if (m_share) {
            client.log().AllowError("");
            // Must be set before the event strikes, because some events, such as Silence(), let
            // the person act and may already bring up the first message. The captured references
            // stay valid, as the client, the person and this case all outlive the calls.
            person.onOffer = [&] { MakeItWorse(client, person, *m_share); };
        }
        m_happening.strike(client, person);
        // This is the check for a way to continue: from whatever the event left behind, the person
        // has to get to a match.
        person.FindMatch();
        // A non-empty mystery means that something happened to him without an explanation. It is
        // ignored if he caused the event himself.
        EXPECT_EQ(m_happening.isWanted ? "" : person.mystery(), "");
        for (const std::string& words : person.words()) {
            // Finds texts that show an internal name instead of a sentence. "INVALID_OPERATION"
            // fails, as do a bare number such as "987654" and an empty text, while "Back soon."
            // passes because of its small letters.
            const bool isBareName = words.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_") == words.npos;
            EXPECT_FALSE(isBareName) << "He is told: " << words;
        }
    }

    // References suffice, since both objects are elements of the constexpr tables and live as long
    // as the program.
    const Place& m_place;
    const Happening& m_happening;
    const std::optional<int> m_share;  // the part of all messages that MakeItWorse() sends; nullopt if it isn't called
};

// The initializer registers the cases while the program starts, which has to be done before
// GoogleTest runs its tests. The tables it reads are constexpr and so are ready by then.
const bool kPlacesAreListed = [] {
    int number = 0;
    for (const Place& place : kPlaces) {
        for (const Happening& happening : kHappenings) {
            // Relies on the order of the enumerators in Stage. "RelaySilent" is thus listed only
            // for "MatchLoading" and "MatchWithPersons", and "SentAway" for no place at the login.
            if (happening.from > place.stage) continue;
            const auto list = [&](const std::string& name, std::optional<int> share) {
                // GoogleTest calls the factory later, when the case runs, and deletes the object
                // itself. The share is copied because the parameter is gone by then, while place
                // and happening refer to the tables.
                testing::RegisterTest("ways", name.c_str(), nullptr, nullptr, __FILE__, __LINE__,
                                      [&, share] { return new Case(place, happening, share); });
            };
            const std::string name = Format("{0}_{1}", place.name, happening.name);
            list(name, {});
            // The counter advances only for pairs that are listed, and deals out the shares in
            // turn. The first place has nine events and so takes shares 0 to 8,
            // "AccountWindow_LineCut" gets 9, and "ChoiceOfServer_LineCut", with number 18, gets
            // 2. A new place or event shifts the shares of all pairs after it.
            list(name + "_AndMore", number++ % kShares);
        }
    }
    return true;
}();

}  // namespace
}  // namespace hc
