// What a player is called. Persons are called what their club is called, where a match shows that; everybody else has
// the key of a text for a name.
#pragma once

#include <string>

#include "client/common/Texts.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"

namespace hc {

inline std::string NameOf(const Player& player) {
    const bool isOwn = !player.isNPC() && player.match->config().needShowAccountName();
    return isOwn ? player.m_name : CommonFunction::GetConstString(player.m_name);
}

}  // namespace hc
