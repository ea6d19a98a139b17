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
    Confirmation& confirmation = m_confirmations.emplace_back(Confirmation{std::move(match), parties, question});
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

// A player who has lost his connection is back. Repeats the question, unless he has confirmed the match.
void Rooms::AskAgain(PlayerId player) {
    const Confirmation& confirmation = *ConfirmationOf(player);
    if (!confirmation.missing.contains(player)) return EndIfAllAreReady(confirmation);
    msg::NotifyMatchingConfirm question = confirmation.question;
    question.confirm_time = confirmation.parties.front()->secondsLeft();
    m_platform.Tell(player, msg::MsgID::NotifyMatchingConfirmID, question);
}

void Rooms::Confirm(PlayerId player, const msg::MatchingConfirmed& answer) {
    Confirmation* const confirmation = ConfirmationOf(player);
    if (!confirmation || confirmation->missing.erase(player) == 0) return;
    const msg::NotifyMatchingConfirmed news{std::to_string(player), answer.index, answer.side};
    for (const Room::Member& member : confirmation->match.members) {
        m_platform.Tell(member.player, msg::MsgID::NotifyMatchingConfirmedID, news);
    }
    EndIfAllAreReady(*confirmation);
}

// Begins the match once everybody has confirmed it. But whoever has lost his connection since may still come back.
void Rooms::EndIfAllAreReady(const Confirmation& confirmation) {
    const auto isHere = [&](const Room::Member& member) { return m_platform.IsOnline(member.player); };
    if (confirmation.missing.empty() && std::ranges::all_of(confirmation.match.members, isHere))
        EndConfirmation(confirmation);
}

bool Rooms::Decline(PlayerId player) {
    Confirmation* const confirmation = ConfirmationOf(player);
    if (!confirmation) return false;
    confirmation->missing = {player};  // the others still had time to confirm
    EndConfirmation(*confirmation);
    return true;
}

// Begins the match if everybody has confirmed it. Otherwise the rooms in which everybody has done so search on. Whoever
// has no connection now counts as missing, even if he has confirmed.
void Rooms::EndConfirmation(const Confirmation& ended) {
    Confirmation confirmation = ended;
    m_confirmations.remove_if([&](const Confirmation& each) { return &each == &ended; });
    msg::MatchingConfirmOver news{.match_type = confirmation.match.type, .league_type = confirmation.match.league};
    for (const Room::Member& member : confirmation.match.members) {
        if (m_platform.IsOnline(member.player)) continue;
        confirmation.missing.insert(member.player);
        news.offline_acc_id.push_back(std::to_string(member.player));
    }
    for (const PlayerId player : confirmation.missing) news.acc_id.push_back(std::to_string(player));
    for (const Room::Member& member : confirmation.match.members) {
        m_platform.Tell(member.player, msg::MsgID::MatchingConfirmOverID, news);
    }
    if (confirmation.missing.empty()) return BeginMatch(confirmation.match, confirmation.parties);
    const auto isMissing = [&](const Room::Member& member) { return confirmation.missing.contains(member.player); };
    for (Room* const party : confirmation.parties) {
        party->stage = std::ranges::any_of(party->members, isMissing) ? Stage::gathering : Stage::searching;
        party->searchBeganAt = Clock::Now();
        party->stageEnd = Clock::Now() + kSearchTime;
        if (party->stage == Stage::gathering) TellRoom(*party);  // the seats of absent players are empty now
    }
}

}  // namespace hc::standin
