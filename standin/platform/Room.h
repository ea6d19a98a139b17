// People who want to play together, on two sides. Computers take the seats that stay empty. This is the room as a
// thing: who sits where, and how that looks in messages and in match data. Its life is told in Rooms.h.
#pragma once

#include <string>
#include <vector>

#include "schema/msg/MatchData.h"
#include "schema/msg/Rooms.h"
#include "standin/platform/Platform.h"

namespace hc {
struct GameMode;
}

namespace hc::standin {

msg::UserInfo UserInfoOf(const Account& account);

class Room {
public:
    enum class Stage { gathering, searching, choosing, preparing };
    struct Member {
        PlayerId player = 0;
        bool isHome = true;
        uint32_t role = 0;
        bool hasChosen = false;
    };

    // Throws a Refusal for what can't be played between persons.
    Room(Platform& platform, std::string roomId, msg::MatchType matchType, msg::LeagueType leagueType);

    const std::string id;
    const msg::MatchType type;
    const msg::LeagueType league;
    Stage stage = Stage::gathering;
    Clock::Duration stageEnd{};
    std::vector<Member> members;  // the first is the master

    // Friends play ranked on one side; in any other room a newcomer takes the emptier one. Throws a Refusal when full.
    void Seat(const Account& account);
    void ChangeSide(Member& member);
    void SwapSides();
    // All of another room onto one side, if they fit.
    bool Absorb(const Room& party);
    void FillWithComputers();

    bool isMaster(PlayerId player) const { return members.front().player == player; }
    Member* Find(PlayerId player);
    // His place on his side, from 0.
    uint32_t PlaceOf(const Member& member) const;

    msg::RoomInfo Info() const;
    msg::MatchDetailData MatchData() const;

private:
    size_t FreeSeats(bool isHome) const;
    std::vector<msg::RoomMemberInfo> SideInfo(bool isHome) const;
    void FieldSide(msg::MatchDetailData& match, bool isHome) const;

    Platform& m_platform;
    const size_t m_sideSize;
    const GameMode* m_mode = nullptr;  // none for three against three
    std::vector<Member> m_computers;
};

}  // namespace hc::standin
