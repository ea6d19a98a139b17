// The confirmation of a match by all players whom the platform has found for it. Without one, a host could take his
// guests into a ranked match against their will.
#include <algorithm>

#include "base/Find.h"
#include "standin/platform/Rooms.h"

namespace hc::standin {

namespace {

using Stage = Room::Stage;

constexpr std::chrono::seconds kTimeToConfirm{10};

}  // namespace

void Rooms::AskToConfirm(Room match, const std::vector<Room*>& parties) {
    const msg::RoomInfo info = match.Info();
    const msg::NotifyMatchingConfirm question{.home_member_info = info.home_info,
                                              .away_member_info = info.away_info,
                                              .confirm_time = kTimeToConfirm.count(),
                                              .match_type = match.type,
                                              .league_type = match.league,
                                              .game_room_id = match.id};
    Confirmation& confirmation = m_confirmations.emplace_back(Confirmation{std::move(match), parties});
    for (Room* const party : parties) {
        party->stage = Stage::confirming;
        party->stageEnd = Clock::Now() + kTimeToConfirm;
    }
    for (const Room::Member& member : confirmation.match.members) {
        confirmation.missing.insert(member.player);
        m_platform.Tell(member.player, msg::MsgID::NotifyMatchingConfirmID, question);
    }
}

Rooms::Confirmation* Rooms::ConfirmationOf(PlayerId player) {
    return FindIf(m_confirmations, [&](Confirmation& each) { return each.match.Find(player) != nullptr; });
}

void Rooms::Confirm(PlayerId player, const msg::MatchingConfirmed& answer) {
    Confirmation* const confirmation = ConfirmationOf(player);
    if (!confirmation || confirmation->missing.erase(player) == 0) return;
    const msg::NotifyMatchingConfirmed news{std::to_string(player), answer.index, answer.side};
    for (const Room::Member& member : confirmation->match.members) {
        m_platform.Tell(member.player, msg::MsgID::NotifyMatchingConfirmedID, news);
    }
    if (confirmation->missing.empty()) EndConfirmation(*confirmation);
}

bool Rooms::Decline(PlayerId player) {
    Confirmation* const confirmation = ConfirmationOf(player);
    if (!confirmation) return false;
    confirmation->missing = {player};  // the others still had time to confirm
    EndConfirmation(*confirmation);
    return true;
}

// Begins the match if everybody has confirmed it. Otherwise the rooms in which everybody has done so search on.
void Rooms::EndConfirmation(const Confirmation& ended) {
    const Confirmation confirmation = ended;
    m_confirmations.remove_if([&](const Confirmation& each) { return &each == &ended; });
    msg::MatchingConfirmOver news{.match_type = confirmation.match.type, .league_type = confirmation.match.league};
    for (const PlayerId player : confirmation.missing) news.acc_id.push_back(std::to_string(player));
    for (const Room::Member& member : confirmation.match.members) {
        m_platform.Tell(member.player, msg::MsgID::MatchingConfirmOverID, news);
    }
    if (confirmation.missing.empty()) return BeginMatch(confirmation.match, confirmation.parties);
    const auto isMissing = [&](const Room::Member& member) { return confirmation.missing.contains(member.player); };
    for (Room* const party : confirmation.parties) {
        party->stage = std::ranges::any_of(party->members, isMissing) ? Stage::gathering : Stage::searching;
        party->stageEnd = Clock::Now() + kSearchTime;
    }
}

}  // namespace hc::standin
