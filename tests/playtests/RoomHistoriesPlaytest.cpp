// Plays random histories of a guest and of a host, on a platform with all the habits that platforms may have: a room
// gets a new id with each mode, people are removed seconds after the news, messages come late or twice or overtake each
// other, and answers are slow or missing. Whatever happens, the player must soon see the room that the platform has for
// him. To play others, set HALFCOURT_SEED.
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "base/ParseNumber.h"
#include "client/account/MainPlayer.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "tests/rig/BarePlayer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
using enum msg::RoomActionType;
using msg::MatchType;
using standin::Line;

// The friend's account. She exists only in the messages of RoomPlatform, which acts for her.
constexpr const char* kFriend = "7";

// In seconds. The client asks for the last time 9 s after the news of his removal. Until then, all answers from before
// the removal must have arrived.
constexpr double kSlowestAnswer = 2.5, kLatestNews = 5, kLatestChange = 3, kLatestRemoval = 6;

// The part of the platform that handles rooms, for the player and a friend.
class RoomPlatform {
public:
    // Copied as a whole, so that m_former and invitation stay as they were when the player's room
    // changes.
    struct Room {
        std::string id;
        // Delayed changes compare it before they act. One that was meant for room 1 does nothing
        // if the player now has room 2, or none, which has number 0.
        int number = 0;  // stays the same when the room gets another id
        MatchType type = MatchType::MT_NORMAL;
        bool isHost = true;  // the player; otherwise his friend
        bool hasFriend = false;
    };

    // The seed decides the whole history: the habits of this platform, what happens and all
    // delays. An even seed describes "no room" with an empty id, an odd one without a room.
    RoomPlatform(TestServers& servers, uint32_t seed)
        : m_servers(servers), m_random(seed), m_namesNoRoom(seed % 2 == 0) {
        m_servers.meddler = [this](Line&, const Pack& request) { return Answer(request); };
    }
    // The handler refers to this object, but the servers live on for the next history.
    ~RoomPlatform() { m_servers.meddler = nullptr; }

    // Makes the changes and sends the messages that are due.
    void Update() {
        // Actions run in the order of their times. One that adds another for this very moment gets
        // it run in the same call.
        while (!m_agenda.empty() && m_agenda.begin()->first <= Clock::Seconds()) {
            lastEvent = Clock::Seconds();
            // The action leaves the agenda before it runs, since it may itself add entries.
            const std::function<void()> act = std::move(m_agenda.extract(m_agenda.begin()).mapped());
            act();
        }
    }
    bool isIdle() const { return m_agenda.empty(); }

    // Each draw moves the generator on, so one draw more or less changes the rest of the history
    // of a seed.
    double Below(double limit) { return std::uniform_real_distribution(0.0, limit)(m_random); }
    bool Maybe(double probability = 0.5) { return Below(1) < probability; }

    // Something happens on the platform.
    void Surprise() {
        const bool isGuest = room.hasFriend && !room.isHost;
        // The news says no more than that she has left. He learns that his own room is gone from
        // the answer to his question, so this needs a platform that answers people without a room.
        if (isGuest && m_answersAll && Maybe(0.2)) return EndWithHost();
        if (Maybe(0.4)) return isGuest ? ChangeMode() : Remove(DestroyRoomID, Encode(msg::DestroyRoom()));
        // Yields 0 to 5. Both 4 and 5 close the room, so that is twice as likely as each of the
        // other cases.
        switch (static_cast<int>(Below(6))) {
            case 0:
                return room.hasFriend ? FriendLeaves() : FriendJoins();
            case 1:
                return LoseConnection();
            case 2:
                return SendOldNews();
            case 3:
                return Remove(RoomActionRespID, Encode(msg::RoomActionResp{.type = RAT_NOTIFY_KICK}));
            default:
                return Remove(DestroyRoomID, Encode(msg::DestroyRoom()));
        }
    }
    // The friend invites the player to his room.
    void Invite() {
        // Kept apart from the player's room until he asks to join. If he declines, the platform
        // still has no room for him.
        invitation = NewRoom(MatchType::MT_NORMAL);
        invitation.isHost = false;
        invitation.hasFriend = true;
        m_servers.Push(RoomActionRespID,
                       msg::RoomActionResp{.user_info = msg::UserInfo{.acc_id = kFriend, .name = "Ann"},
                                           .type = RAT_NOTIFY_INVITE,
                                           .room_id = invitation.id,
                                           .match_type = invitation.type,
                                           .league_type = msg::LeagueType::LT_ROOM});
    }

    Room room, invitation;  // without an id if the player has none
    // Added to the random delay of each answer.
    double fastestAnswer = 0;
    // Play waits for 15 s of quiet after this time before it compares.
    double lastEvent = Clock::Seconds();
    std::string story;  // what happened, a line each

private:
    void Tell(std::string line) { story += Format("{0:F1} {1}\n", Clock::Seconds(), line); }
    void Later(double seconds, std::function<void()> act) {
        m_agenda.emplace(Clock::Seconds() + seconds, std::move(act));
    }
    void Send(msg::MsgID id, const std::string& body) {
        Tell(Format("sends {0}", id));
        m_servers.PushBody(id, body);
    }
    // About three in ten news are sent twice. Each copy draws its own delay, either none or up to
    // 5 s, so copies and different news can overtake each other.
    void SendNews(msg::MsgID id, const std::string& body) {
        for (int copies = Maybe(0.3) ? 2 : 1; copies > 0; --copies) {
            Later(Maybe() ? 0 : Below(kLatestNews), [=, this] { Send(id, body); });
        }
    }
    // Answers are lost with the connection.
    template <class T>
    void SendAnswer(msg::MsgID id, const T& answer) {
        // The body is encoded now, so a slow answer describes the room as it was at the request.
        // If LoseConnection has raised m_connections in the meantime, the answer is dropped.
        Later(fastestAnswer + Below(m_slowness), [=, this, body = Encode(answer), connection = m_connections] {
            if (connection == m_connections) Send(id, body);
        });
    }

    // The first room is "room 1" with number 1. After two changes of mode its id is "room 1''",
    // but its number is still 1.
    Room NewRoom(MatchType type) {
        const int number = ++m_rooms;
        return {.id = Format("room {0}", number), .number = number, .type = type};
    }
    // The player sits at home and his friend away, whoever is the host. That is told by
    // master_acc_id alone.
    msg::RoomInfo Info(const Room& which) const {
        const std::string self = MainPlayer::Instance().AccountID();
        const auto member = [](const std::string& id, const char* name) {
            return msg::RoomMemberInfo{
                .pos = 1, .role_id = 1005, .user_info = msg::UserInfo{.acc_id = id, .name = name}};
        };
        msg::RoomInfo info{.id = which.id, .master_acc_id = which.isHost ? self : kFriend};
        info.home_info = {member(self, "He")};
        if (which.hasFriend) info.away_info = {member(kFriend, "Ann")};
        return info;
    }
    msg::NotifyRoomInfo Description(const Room& which) const {
        if (which.id.empty())
            return m_namesNoRoom ? msg::NotifyRoomInfo{.room_info = msg::RoomInfo{.id = ""}} : msg::NotifyRoomInfo{};
        return {which.type, msg::LeagueType::LT_ROOM, Info(which)};
    }

    // --- events

    void ChangeMode() {
        // The change takes up to 3 s and its news up to 5 s, independently. So the client may hear
        // of a new mode while the platform still describes the old room, or find the new id first.
        Later(Below(kLatestChange), [this, number = room.number] {
            if (room.number != number) return;
            Change(MatchType::MT_BULLFIGHT);
            if (Maybe()) FriendLeaves();
        });
        SendNews(RoomActionRespID, Encode(msg::RoomActionResp{.type = RAT_CHANGE_ROOM}));
    }
    // The copy for m_former is made before the id changes, so that SendOldNews can describe the
    // room under an id that is no longer valid.
    void Change(MatchType type) {
        room.type = type;
        m_former = room;
        room.id = Format("{0}'", room.id);
        Tell(Format("is {0}", room.id));
    }
    void FriendJoins() {
        room.hasFriend = true;
        SendNews(NotifyRoomUserID, Encode(msg::NotifyRoomUser()));
    }
    // Whoever is left becomes the host, so a guest turns into one here.
    void FriendLeaves() {
        room.hasFriend = false;
        room.isHost = true;
        Tell("friend leaves");
        SendNews(NotifyRoomUserExitID, Encode(msg::NotifyRoomUserExit{kFriend, MainPlayer::Instance().AccountID()}));
    }
    // The host leaves, which closes the room. But the platform only reports that she has left.
    void EndWithHost() {
        // The room is gone at once, while the news of it may take seconds.
        Leave();
        SendNews(NotifyRoomUserExitID, Encode(msg::NotifyRoomUserExit{.exit_acc_id = kFriend}));
    }
    // The news and the removal have separate delays. For up to 6 s after the news, the platform
    // may still describe the room as if nothing had happened.
    void Remove(msg::MsgID id, const std::string& news) {
        SendNews(id, news);
        Later(Below(kLatestRemoval), [this, number = room.number] {
            if (room.number == number) Leave();
        });
    }
    void Leave() {
        Tell(Format("leaves {0}", room.id));
        m_former = room;
        // Number 0 and the empty id also cancel what is still planned for this room.
        room = {};
    }
    // Nothing changes on the platform here. The client gets a description of an earlier room, a
    // closing or his own exit, and must find out that it doesn't concern his present room.
    void SendOldNews() {
        if (!m_former.id.empty() && Maybe()) return SendNews(NotifyRoomInfoID, Encode(Description(m_former)));
        if (Maybe()) return SendNews(DestroyRoomID, Encode(msg::DestroyRoom()));
        SendNews(NotifyRoomUserExitID, Encode(msg::NotifyRoomUserExit{MainPlayer::Instance().AccountID()}));
    }
    void LoseConnection() {
        Tell("cut");
        // In half of the cases the room is lost with the connection. Otherwise, if the friend is
        // there, a guest's room gets a new id and one of the two becomes the host. If that is the
        // player, his friend is gone.
        if (Maybe()) {
            Leave();
        } else if (room.hasFriend) {
            if (!room.isHost) Change(MatchType::MT_BULLFIGHT);
            room.isHost = Maybe();
            room.hasFriend = !room.isHost;
        }
        // From here on, answers to requests from before the cut are dropped.
        ++m_connections;
        m_servers.network().Cut(standin::kPlatformPort);
    }

    // --- requests

    bool Answer(const Pack& request) {
        switch (request.MessageID) {
            case EnterPlatID:
                lastEvent = Clock::Seconds();
                Tell("enters");
                return false;
            case GetRoomInfoID:
                // A silent platform still counts the request as handled. The client has to find
                // out by waiting.
                if (!room.id.empty() || m_answersAll) SendAnswer(NotifyRoomInfoID, Description(room));
                return true;
            case CreateRoomReqID:
                Create(request.Deserialize<msg::CreateRoomReq>());
                return true;
            case JoinRoomReqID:
                // Who already has a room keeps it, so accepting the second copy of an invitation
                // changes nothing.
                if (room.id.empty()) room = invitation;
                Tell(Format("joins {0}", room.id));
                SendAnswer(JoinRoomRespID, msg::JoinRoomResp{room.type, msg::LeagueType::LT_ROOM, 0, Info(room)});
                return true;
            case ExitRoomReqID:
                Exit(request.Deserialize<msg::ExitRoomReq>());
                return true;
            case RoomActionReqID:
                Act(request.Deserialize<msg::RoomActionReq>());
                return true;
            case StartMatchReqID:
                // A start is refused at best, so no match takes the player out of his room during
                // a history.
                if (!room.id.empty() || m_answersAll)
                    SendAnswer(StartMatchRespID,
                               msg::StartMatchResp{.result = standin::Code(msg::ErrorID::INVALID_OPERATION)});
                return true;
            default:
                return false;
        }
    }
    void Create(const msg::CreateRoomReq& request) {
        lastEvent = Clock::Seconds();
        msg::CreateRoomResp answer{
            .acc_id = request.acc_id, .match_type = request.match_type, .league_type = request.league_type};
        if (room.id.empty()) {
            room = NewRoom(request.match_type);
            answer.room_info = Info(room);
        } else {
            // The old room stays. A client that forgot to leave it gets an error and no second
            // room.
            answer.result = standin::Code(msg::ErrorID::FRIEND_IN_ROOM);
        }
        Tell(Format("creates {0}, {1}", room.id, answer.result));
        SendAnswer(CreateRoomRespID, answer);
    }
    void Exit(const msg::ExitRoomReq& request) {
        lastEvent = Clock::Seconds();
        // A request without an id fits whatever room he has. After a change from "room 1" to "room
        // 1'", a request to leave "room 1" is refused.
        const bool isRight = request.room_id.empty() || request.room_id == room.id;
        SendAnswer(ExitRoomRespID,
                   msg::ExitRoomResp{.acc_id = request.acc_id,
                                     .match_type = request.match_type,
                                     .league_type = request.league_type,
                                     .result = isRight ? 0 : standin::Code(msg::ErrorID::INVALID_OPERATION)});
        if (!isRight) return Tell("can't leave " + request.room_id);
        Leave();
        // Half of the time he also hears that the room he has just left is closed, perhaps when he
        // is already in another.
        if (Maybe()) SendNews(DestroyRoomID, Encode(msg::DestroyRoom()));
    }
    void Act(const msg::RoomActionReq& request) {
        msg::RoomActionResp answer{.type = request.type};
        // The id is checked too, because "no room" also has isHost set.
        const bool isHost = !room.id.empty() && room.isHost;
        if (request.type == RAT_CHANGE_ROOM) {
            lastEvent = Clock::Seconds();
            if (isHost && m_changesRooms) {
                Change(request.match_type);
            } else {
                answer.result = standin::Code(msg::ErrorID::INVALID_OPERATION);
            }
        } else if (request.type == RAT_KICK && isHost) {
            room.hasFriend = false;
        }
        SendAnswer(RoomActionRespID, answer);
    }

    TestServers& m_servers;
    // Must stay above the constants below, which draw from it when the object is made.
    std::mt19937 m_random;
    std::multimap<double, std::function<void()>> m_agenda;
    Room m_former;
    int m_rooms = 0, m_connections = 0;
    // Half of the platforms answer within 0.1 s, the others within 2.5 s.
    const double m_slowness = Maybe() ? 0.1 : kSlowestAnswer;
    const bool m_answersAll = Maybe();  // otherwise it doesn't answer people without a room
    const bool m_changesRooms = Maybe(0.7);
    const bool m_namesNoRoom;  // describes "no room" as a room with an empty id
};

class roomHistories : public testing::Test {
protected:
    static constexpr const char* kAccept = "PopupMessage3/Window/OK";

    // One client plays the histories of all seeds, so each has to end in the hall with nothing
    // under way.
    roomHistories() { EnterHall(client); }

    // Lets the client and the platform take turns, and closes messages as a player would, but not
    // while the spinner lies over them.
    void Run(RoomPlatform& platform, double seconds) {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end;) {
            client.Frame();
            platform.Update();
            const bool isFree = !client.IsShown("UIWait/Mask");
            if (isFree && client.IsShown("PopupMessage/Window/OK")) client.Tap("PopupMessage/Window/OK");
        }
    }
    // Does nothing if the button is not there, because the room may have changed under the
    // player's finger.
    void Tap(RoomPlatform& platform, const std::string& path) {
        while (client.IsShown("UIWait/Mask")) Run(platform, 0.1);
        // An invitation may have come twice.
        if (path != kAccept && client.IsShown(kAccept)) client.Tap("PopupMessage3/Window/Cancel");
        if (client.IsShown(path)) client.Tap(path);
    }
    // The player enters a room.
    void Enter(RoomPlatform& platform, bool asHost) {
        if (asHost) return Tap(platform, In("UIHall", "Ways/Room"));
        platform.Invite();
        // Waits 10 s at most. Without an invitation he stays in the hall, and the platform has no
        // room for him either.
        for (int waits = 0; waits < 20 && !client.IsShown(kAccept); ++waits) Run(platform, 0.5);
        Tap(platform, kAccept);
    }
    // Returns which room the player sees, and as what.
    std::string Seen() {
        if (!client.IsShown(In("UIRoom"))) return client.IsShown(In("UIHall")) ? "hall" : "?";
        // Nothing but the host's view has this button, so it tells the role that the client
        // believes in.
        const bool isHost = client.IsShown(In("UIRoom", "Start"));
        return RunScript("return TopPanelManager:Current().id") + (isHost ? ", host" : ", guest");
    }
    // Returns an empty text if the player ends where the platform has him. Otherwise, returns what happened.
    std::string Play(uint32_t seed, bool asHost) {
        RoomPlatform platform(client.servers(), seed);
        Enter(platform, asHost);
        Run(platform, 4);
        for (int events = 0; events < 2; ++events) {
            Run(platform, platform.Below(4));
            const char* const tab = platform.Maybe() ? "Modes/MT_BULLFIGHT" : "Modes/MT_MASSBALL";
            if (client.IsShown(In("UIHall"))) {
                // If the platform has a room although he sees the hall, he waits instead of asking
                // for a second one.
                if (platform.room.id.empty()) Enter(platform, platform.Maybe());
            } else if (platform.Maybe(0.3) && client.IsShown(tab)) {
                Tap(platform, tab);
            } else if (platform.Maybe(0.2)) {
                Tap(platform, In("UIRoom", "Back"));
                Tap(platform, "HostQuestion/Window/OK");
            } else if (!platform.room.id.empty()) {
                platform.Surprise();
                if (platform.Maybe(0.3)) {
                    Run(platform, platform.Below(6));
                    // He may have lost the room by now, so this also tries Play in a room that
                    // exists only on his screen.
                    Tap(platform, In("UIRoom", "Start"));
                }
            }
        }
        while (!platform.isIdle() || Clock::Seconds() < platform.lastEvent + 15) Run(platform, 0.1);
        // The agenda is empty and 15 s have passed since the last event. That covers the client's
        // last question after 9 s and the slowest answer after 2.5 s more.
        const auto& room = platform.room;
        const std::string expected = room.id.empty() ? "hall" : room.id + (room.isHost ? ", host" : ", guest");
        const std::string seen = Seen();
        // What he sees has been read before this, since the jump takes him out of the room.
        RunScript("jumpToUI('UIHall')");
        Run(platform, 12);  // until all answers have arrived
        return seen == expected ? "" : Format("sees {0}, but has {1}:\n{2}", seen, expected, platform.story);
    }

    TestClient client;
};

TEST_F(roomHistories, EndInTheRoomThatThePlatformHas) {
    for (const uint32_t seed : Seeds(16)) {
        for (const bool asHost : {false, true}) {
            const std::string fault = Play(seed, asHost);
            EXPECT_EQ(fault, "") << "seed " << seed << (asHost ? ", host" : ", guest");
        }
    }
}

// An evening on the stand-ins: the player and Ann share a room, and each of them loses the connection now and then, for
// up to 7 s. Meanwhile the other changes things.
class EveningWithAnn {
public:
    // Whoever is the host opens the room and invites the other. The player does his part on the
    // screen, Ann hers by messages. The generator is declared before m_isAnnHost, which draws from
    // it.
    EveningWithAnn(TestClient& player, uint32_t seed) : m_client(player), m_random(seed), m_isAnnHost(Maybe()) {
        m_ann.LogIn();
        const std::string him = MainPlayer::Instance().AccountID();
        if (m_isAnnHost) {
            const msg::CreateRoomReq room{.match_type = MatchType::MT_NORMAL, .league_type = msg::LeagueType::LT_ROOM};
            m_ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, room, CreateRoomRespID);
            Act({.type = RAT_INVITE, .user_info = msg::UserInfo{.acc_id = him}});
            m_client.Tap("PopupMessage3/Window/OK");
            m_client.RunUntilShown(In("UIRoom"));
        } else {
            OpenFromHall(m_client, "Room", "UIRoom");
            m_client.Tap("Away/Seat1");
            m_client.Type(In("RoomInvite", "Window/Name"), m_ann.entry.info->name);
            m_client.Press(Key::Return);
            m_client.RunUntilGone(In("RoomInvite"), 2);
            const msg::JoinRoomReq join{.room_id = SeenRoom(), .invite_source = msg::RoomInviteSource::RIS_WORLD};
            m_ann.platform->Ask<msg::JoinRoomResp>(JoinRoomReqID, join, JoinRoomRespID);
        }
    }

    // Returns an empty text if the two are still in the same room. Otherwise, returns what happened.
    std::string Play() {
        for (int events = 0; events < 6; ++events) {
            Surprise();
            Run(Below(8));
        }
        Run(12);
        if (!m_ann.platform) Return();
        Run(5);
        // Ann asks the platform itself, so the client is compared with the platform's view and not
        // with her memory.
        const auto room =
            m_ann.platform->Ask<msg::NotifyRoomInfo>(GetRoomInfoID, msg::GetRoomInfo{}, NotifyRoomInfoID).room_info;
        const std::string seen = m_client.IsShown(In("UIRoom")) ? SeenRoom() : "";
        const bool isHost = m_client.IsShown(In("UIRoom", "Start"));
        const size_t others =
            seen.empty() ? 0 : ParseStrict<size_t>(RunScript("return #TopPanelManager:Current():Others()"));
        // Both must be in one room, with exactly one host, and the client must see one other
        // person there.
        const bool areTogether = room && room->id == seen && isHost != m_isAnnHost && others == 1;
        RunScript("jumpToUI('UIHall')");
        m_ann.platform->Send(ExitRoomReqID, msg::ExitRoomReq{});
        Run(31);  // until she can be invited again
        return areTogether ? "" : Format("{0}, Ann is {1}", m_story, m_isAnnHost ? "host" : "guest");
    }

private:
    static constexpr const char* kMessage = "PopupMessage/Window/OK";
    static constexpr const char* kQuestion = "PopupMessage1/Window/OK";  // "Try again?", after many short connections

    double Below(double limit) { return std::uniform_real_distribution(0.0, limit)(m_random); }
    bool Maybe(double probability = 0.5) { return Below(1) < probability; }
    static std::string SeenRoom() { return RunScript("return TopPanelManager:Current().id"); }

    // Ann's heartbeats keep her connected. This loop also brings her back when her time has come,
    // so she can't return while nobody calls it.
    void Run(double seconds) {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end; m_client.Run(0.1)) {
            if (!m_ann.platform && Clock::Seconds() > m_returnsAt) Return();
            if (m_ann.platform) m_ann.platform->Send(HeartbeatID, msg::Heartbeat{});
            for (const char* const button : {kMessage, kQuestion}) {
                if (m_client.IsShown(button) && !m_client.IsShown("UIWait/Mask")) m_client.Tap(button);
            }
        }
    }
    void Return() {
        m_ann.Enter();
        m_story += " returns";
    }
    void Act(const msg::RoomActionReq& request) { m_ann.platform->Send(RoomActionReqID, request); }

    void Surprise() {
        const int event = static_cast<int>(Below(6));
        while (m_client.IsShown("UIWait/Mask") || m_client.IsShown(kMessage) || m_client.IsShown(kQuestion)) Run(0.1);
        m_story += Format(" {0:F1}:{1}", Clock::Seconds(), event);
        switch (event) {
            case 0:  // the player, and Ann for a moment
            case 1:  // both
                m_client.servers().network().Cut(standin::kPlatformPort);
                // Event 0 gives a delay of 0 s, so Ann is back at once. Event 1 gives up to 7 s.
                return LoseAnn(event * Below(7));
            case 2:  // Ann, but the platform doesn't notice
                // The old line stays open in m_dead, so the platform sees no loss and has two
                // lines of hers when she returns.
                if (m_ann.platform) m_dead.push_back(std::move(m_ann.platform));
                [[fallthrough]];
            case 3:
                return LoseAnn(Below(7));
            case 4:
                return ChangeMode();
            default:
                if (m_client.IsShown(In("UIRoom", "Swap"))) m_client.Tap(In("UIRoom", "Swap"));
        }
    }
    void LoseAnn(double seconds) {
        // If she is away already, her return is not put off.
        if (m_returnsAt < Clock::Seconds()) m_returnsAt = Clock::Seconds() + seconds;
        m_ann.platform.reset();
    }
    void ChangeMode() {
        const bool isNormal = Maybe();
        // Changes come from the host. Nothing happens if she is offline, or if he doesn't see the
        // modes.
        if (m_isAnnHost && m_ann.platform) {
            Act({.type = RAT_CHANGE_ROOM,
                 .match_type = isNormal ? MatchType::MT_NORMAL : MatchType::MT_BULLFIGHT,
                 .league_type = msg::LeagueType::LT_ROOM});
        } else if (!m_isAnnHost && m_client.IsShown("Modes/MT_BULLFIGHT")) {
            m_client.Tap(isNormal ? "Modes/MT_NORMAL" : "Modes/MT_BULLFIGHT");
        }
    }

    TestClient& m_client;
    std::mt19937 m_random;
    const bool m_isAnnHost;
    BarePlayer m_ann{"ann", [this] { m_client.Frame(); }};
    std::vector<std::unique_ptr<BareLine>> m_dead;
    double m_returnsAt = 0;
    std::string m_story;
};

TEST_F(roomHistories, EndTogetherHoweverOftenLinesBreak) {
    for (const uint32_t seed : Seeds(16)) EXPECT_EQ(EveningWithAnn(client, seed).Play(), "") << "seed " << seed;
}

// Each answer takes longer than the client waits, so it reconnects.
TEST_F(roomHistories, EvenVerySlowPlatformGivesHimRoom) {
    RoomPlatform platform(client.servers(), 1);
    // With the random part, answers take between 8 s and 10.5 s.
    platform.fastestAnswer = 8;
    Enter(platform, true);
    Run(platform, 40);
    EXPECT_EQ(Seen(), "room 1, host") << platform.story;
}

}  // namespace
}  // namespace hc
