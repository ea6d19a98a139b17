/*
 * Looks up the members of one side and orders them by position, by distance or at random. The
 * order of the member vector gives the indices for GetMember() and for the turns of
 * GetInitialBallHolder(), so SortMember() changes whom they return. Sorts break ties by player
 * index, and the random order controls how its numbers are drawn, so that equal inputs give equal
 * results.
 */
#include "matchcore/engine/Team.h"

#include <algorithm>
#include <array>

#include "base/Debug.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

// Returns the rank of a position in the order of a team. The centre has the highest, then forwards, then guards.
int PositionPriority(core::PositionType position) {
    // Indexed by the number of the position; a greater value sorts earlier. Number 3 gets 5 and
    // comes first, number 1 gets 4 and follows, and number 0 gets 0 and goes last.
    static constexpr std::array<int, 6> kPriority = {0, 4, 3, 5, 1, 2};
    const auto number = static_cast<size_t>(position);
    // The unsigned number needs just this one comparison. A position beyond the table ranks like
    // number 0.
    return number < kPriority.size() ? kPriority[number] : 0;
}

}  // namespace

Player* Team::GetMember(int idx) const {
    return idx >= 0 && idx < GetMemberCount() ? m_members[static_cast<size_t>(idx)] : nullptr;
}

int Team::GetRealMemberCount() const {
    return static_cast<int>(std::count_if(begin(), end(), [](const Player* p) { return !p->isNPC(); }));
}

Player* Team::GetFirstRealMember() const {
    const auto first = std::find_if(begin(), end(), [](const Player* p) { return !p->isNPC(); });
    return first == end() ? nullptr : *first;
}

bool Team::InTeam(const std::string& accid) const {
    return std::any_of(begin(), end(), [&](const Player* p) { return p->m_roleInfo.acc_id == accid; });
}

bool Team::isEnableSwitch() const {
    // A lone member gives false, as there is nobody to switch to. One NPC or one different account
    // is enough to rule switching out.
    return GetMemberCount() >= 2 && std::all_of(begin(), end(), [this](const Player* p) {
               return !p->isNPC() && p->m_roleInfo.acc_id == m_members[0]->m_roleInfo.acc_id;
           });
}

IM::Number Team::fightingCapacity() {
    // Zero marks the sum as not yet computed. A non-zero sum is kept, so the members and their
    // values should be complete before the first call.
    if (m_fightingCapacity == IM::Number::zero) {
        for (const Player* member : m_members) m_fightingCapacity += member->m_fightingCapacity();
    }
    return m_fightingCapacity;
}

Player* Team::GetInitialBallHolder() {
    if (initialBallHolderIndex >= GetMemberCount()) initialBallHolderIndex = 0;  // a tutorial may have removed members
    Player* member = GetMember(initialBallHolderIndex);
    Debug::LogFormat("{0} InitialBallHolder: {1} {2}", m_side, initialBallHolderIndex, member ? member->m_name : "");
    // Advances after the member was read, and wraps around: with three members, successive calls
    // use indices 0, 1, 2 and 0. An empty team gives nullptr and leaves the index at 0.
    if (++initialBallHolderIndex >= GetMemberCount()) initialBallHolderIndex = 0;
    return member;
}

std::vector<Player*> Team::GetSortedPlayersByDistance(const Player* target, bool ascend) const {
    std::vector<Player*> sorted = m_members;
    std::sort(sorted.begin(), sorted.end(), [=](const Player* a, const Player* b) {
        const IM::Number da = a->GetDistToOther(target);
        const IM::Number db = b->GetDistToOther(target);
        if (da != db) return ascend ? da < db : db < da;
        // Decides equal distances in both directions, so the result doesn't depend on how
        // std::sort places ties.
        return a->index < b->index;
    });
    return sorted;
}

// Puts the team-mates in random order by sorting them with random comparisons. Each comparison draws a random number,
// so all clients must make the same comparisons. std::sort doesn't guarantee that.
std::vector<Player*> Team::GetTeamMates(const Player* player) const {
    std::vector<Player*> mates;
    for (Player* member : m_members) {
        if (member != player) mates.push_back(member);
    }
    if (mates.size() < 2) return mates;
    IM::Random& random = *player->match->m_random;
    const auto drawFirstBefore = [&] { return random.value() > IM::Number::half; };
    // Two mates take one draw and three mates take three, whatever the draws turn out to be.
    if (mates.size() <= 3) {
        const auto order = [&](size_t a, size_t b) {
            if (!drawFirstBefore()) std::swap(mates[a], mates[b]);
        };
        order(0, 1);
        if (mates.size() == 3) {
            order(0, 2);
            order(1, 2);
        }
        return mates;
    }
    // Insertion sort: a draw above one half moves the mate one place forward, and the first other
    // draw stops him. The mate at index k therefore takes between 1 and k draws.
    for (size_t k = 1; k < mates.size(); ++k) {
        for (size_t i = k; i > 0 && drawFirstBefore(); --i) std::swap(mates[i], mates[i - 1]);
    }
    return mates;
}

void Team::SortMember() {
    for (const Player* p : m_members) Debug::LogFormat(" team prev seq: {0} {1}", *p, p->m_position);
    std::sort(m_members.begin(), m_members.end(), [](const Player* a, const Player* b) {
        const int pa = PositionPriority(a->m_position);
        const int pb = PositionPriority(b->m_position);
        return pa != pb ? pa > pb : a->index < b->index;
    });
    for (const Player* p : m_members) Debug::LogFormat(" team seq: {0} {1}", *p, p->m_position);
    // The tracer is reached through the first member, so an empty team has to leave here.
    if (m_members.empty()) return;
    std::vector<int32_t> sequence;
    for (const Player* p : m_members) sequence.push_back(p->index);
    m_members[0]->match->tracer->Log(TraceType::TeamPlayerSeq, m_side, sequence);
}

}  // namespace hc
