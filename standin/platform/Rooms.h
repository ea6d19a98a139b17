// Every match that the platform announces starts with a request for a room. Career matches and drills need no room, so
// they are announced immediately. For all other matches, a room is created. It goes through these stages, and ends when
// its match is announced:
//
//     gathering   players join and leave, until the host starts
//     searching   ranked matches only: for a few seconds, other ranked rooms may join
//     confirming  ranked matches with guests only: all players must confirm the match
//     choosing    computers have filled the seats; each person picks his role
//     preparing   a short pause in which all see who plays
//
// A seat belongs to the player, not to his connection. Whoever loses his connection is absent, and leaves the room if
// he isn't back within 10 s. No newcomer gets his seat meanwhile, but others see it empty, so that the host notices.
//
// Nobody is matched while he is absent. So a search goes on until all are back or have lost their seats, and no other
// search finds the room meanwhile. Then it goes on for another 3 s: if somebody's request to cancel it was lost with
// his connection, his client repeats it now. After 18 s, it ends as soon as all are there, even if a line breaks again
// and again. A confirmation waits for absent players until its time is up. Friendly matches don't wait: absent
// players leave when the host starts. Once roles are being chosen, absent players keep their seats in the match.
#pragma once

#include <list>
#include <map>
#include <set>

#include "schema/msg/Matching.h"
#include "standin/platform/Room.h"

namespace hc::standin {

class Matches;

class Rooms {
public:
    static constexpr std::chrono::seconds kSearchTime{3};

    Rooms(Platform& platform, Matches& matches);

    void Update();
    // Returns whether a room is in a stage that ends by itself.
    bool hasTimers() const;

private:
    struct Question {
        Clock::Duration askedAt{};
        bool mayRepeat = false;  // once, before the pause is over
    };
    using Questions = std::map<std::pair<PlayerId, PlayerId>, Question>;  // by who has asked whom

    // --- gathering
    void Create(RequestContext& context, const msg::CreateRoomReq& request, msg::CreateRoomResp& answer);
    void Close(const Room& room);
    void Join(RequestContext& context, const msg::JoinRoomReq& request, msg::JoinRoomResp& answer);
    void Exit(RequestContext& context, const msg::ExitRoomReq& request, msg::ExitRoomResp& answer);
    void Act(RequestContext& context, const msg::RoomActionReq& request, msg::RoomActionResp& answer);
    void ChangeKind(Room& old, const Account& master, const msg::RoomActionReq& request);
    void ChangePlaces(Room& room, const Account& account, const msg::RoomActionReq& request);
    void CancelChange(Room& room, const Account& account, const msg::RoomActionReq& request);
    void Invite(const Room& room, const Account& inviter, const msg::RoomActionReq& request);
    static void CheckPause(Questions& earlier, PlayerId from, PlayerId to);
    void set_mayBeInvitedAgain(PlayerId guest, bool mayBe);
    Room* RoomToLeave(PlayerId player);
    void Leave(Room* room, PlayerId player);
    void TellRoom(const Room& room, PlayerId except = 0);
    void TellHisRoom(PlayerId player, const msg::GetRoomInfo& request);

    // --- starting the match
    void Start(RequestContext& context, const msg::StartMatchReq& request, msg::StartMatchResp& answer);
    void Cancel(RequestContext& context, const msg::CancelMatchReq& request, msg::CancelMatchResp& answer);
    void EndSearch(Room& room);
    void BeginMatch(const Room& match, const std::vector<Room*>& parties);
    void DrawSides(Room& room);
    void BeginChoosing(Room& room);
    void TellChoice(const Room& room, const Room::Member& member);
    void Choose(PlayerId player, const msg::SelectFightRole& request);
    void Prepare(Room& room);
    void TellPreparation(const Room& room, const Room::Member& member);
    uint32_t NextCourt(const Room& room);

    // --- confirming the match (Confirmation.cpp)
    struct Confirmation {
        Room match;                  // the players of all parties
        std::vector<Room*> parties;  // the rooms from which they come
        msg::NotifyMatchingConfirm question;
        std::set<PlayerId> missing{};  // those who haven't confirmed
    };
    void AskToConfirm(Room match, const std::vector<Room*>& parties);
    Confirmation* ConfirmationOf(PlayerId player);
    void AskAgain(PlayerId player);
    void Confirm(PlayerId player, const msg::MatchingConfirmed& answer);
    void EndIfAllAreReady(const Confirmation& confirmation);
    // Ends the confirmation in which the player takes part. Returns false if there is none.
    bool Decline(PlayerId player);
    void EndConfirmation(const Confirmation& ended);

    // --- players who disconnect and reconnect
    void OnLeft(PlayerId player);
    void OnEntered(PlayerId player, bool isSameClient);
    void TellSearch(const Room& room, PlayerId player);
    void Prolong(Room& room, Clock::Duration time);
    void TakeOutOverdue();

    Room* RoomOf(PlayerId player);
    Room& RoomAt(Room::Stage stage, PlayerId player);
    template <class T>
    void TellAll(const Room& room, msg::MsgID id, const T& message, PlayerId except = 0);

    Platform& m_platform;
    Matches& m_matches;
    std::list<Room> m_rooms;
    std::list<Confirmation> m_confirmations;
    Questions m_invitations, m_seatRequests;
    std::map<PlayerId, Clock::Duration> m_lostAt;  // when players with a seat lost their connection
    uint32_t m_lastId = 1000;
    std::map<PlayerId, size_t> m_lastCourts;  // index of the court where each player played last
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc::standin
