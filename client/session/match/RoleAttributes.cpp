/*
 * Copies each player's final attributes into a message list and, unless the trace already has
 * attributes, into the trace in the same pass.
 */
#include "client/session/match/RoleAttributes.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"
#include "schema/msg/MatchEntry.h"

namespace hc {

std::vector<msg::RoleAttrs> CollectRoleAttributes(const GameMatch& match) {
    std::vector<msg::RoleAttrs> list;
    const auto isAllPersons = [](const Team& team) { return team.GetRealMemberCount() == team.GetMemberCount(); };
    // The client may send its request to begin the match several times, but the trace needs the attributes only once.
    const bool isTraced = !match.tracer->traceData().attr_data.empty();
    // One computer-controlled player in either team is enough to leave both the list and the trace
    // untouched.
    if (!isAllPersons(*match.m_homeTeam) || !isAllPersons(*match.m_awayTeam)) return list;
    for (const Player* player : *match.playerMgr) {
        msg::RoleAttrs& role = list.emplace_back();
        role.index = static_cast<uint32_t>(player->index);
        for (const auto& [name, value] : player->m_finalAttrs())
            role.attrs.push_back({.name = name.text(), .value = value});
        // isTraced was read before the loop, so the entry added for the first player doesn't keep
        // the later players out of the trace.
        if (!isTraced) match.tracer->AddRoleAttr(core::conv::Converter::ToCore(role));
    }
    return list;
}

}  // namespace hc
