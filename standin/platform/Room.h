// A room: players who want to play a match, on two sides, with computers in the seats that stay empty. This class
// stores who has which seat, and creates the room's messages and the match data. Rooms.h describes the stages of a
// room, and what happens to the seat of a player who loses his connection.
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
    enum class Stage { gathering, searching, confirming, choosing, preparing };
    struct Member {
        PlayerId player = 0;
        bool isHome = true;
        uint32_t role = 0;
        bool hasChosen = false;
        PlayerId wantsSeatOf = 0;  // the rival with whom he has asked to change places
    };

    // Throws a Refusal if players can't play each other in this type of match, or not in this league.
    Room(Platform& platform, std::string roomId, msg::MatchType matchType, msg::LeagueType leagueType);

    const std::string id;
    const msg::MatchType type;
    const msg::LeagueType league;
    Stage stage = Stage::gathering;
    Clock::Duration stageEnd{};
    Clock::Duration searchBeganAt{};  // the last search; 0 if there was none
    Clock::Duration waitsUntil{};     // the search doesn't end before, because somebody was absent
    std::vector<Member> members;      // the first is the host

    // Returns how long the stage still lasts, rounded up.
    uint32_t secondsLeft() const;

    // Adds a player: in a ranked room to the home side, otherwise to the side with more free seats. Throws a Refusal if
    // that side is full, or if he has no captain yet.
    void Seat(const Account& account);
    // Returns whether Seat() would find no free seat.
    bool isFull() const { return FreeSeats(isNextAtHome()) == 0; }
    // Returns whether a player has reached the level for the room's league.
    bool IsOpenTo(const Account& account) const;
    // Moves a player to the other side. If only an absent player's seat is left there, the two change places.
    void ChangeSide(Member& member);
    // Two rivals change places.
    void Exchange(Member& one, Member& other);
    void SwapSides();
    // Adds all members of another room to one side. Returns false if they don't fit, or want another kind of match.
    bool Absorb(const Room& party);
    void FillWithComputers();

    bool isMaster(PlayerId player) const { return members.front().player == player; }
    Member* Find(PlayerId player);
    // Returns whether a member of a gathering or searching room has no connection. Others then see his seat empty.
    bool IsAbsent(const Member& member) const;
    // Returns whether the room is searching, and doesn't wait for absent players.
    bool isMatchable() const;
    // Returns the member's seat on his side, counted from 0.
    uint32_t PlaceOf(const Member& member) const;

    msg::RoomInfo Info() const;
    // Returns the data of the room's match. For three against three, the court is still missing.
    msg::MatchDetailData MatchData() const;

private:
    size_t FreeSeats(bool isHome) const;
    bool isNextAtHome() const;
    std::vector<uint32_t> RankedRivals() const;
    std::vector<msg::RoomMemberInfo> SideInfo(bool isHome) const;
    void AddSide(msg::MatchDetailData& match, bool isHome) const;

    Platform& m_platform;
    const size_t m_sideSize;
    const GameMode* m_mode = nullptr;  // nullptr for three against three
    std::vector<Member> m_computers;
};

}  // namespace hc::standin
