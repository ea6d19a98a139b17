// Returns the name to display for a player. If the match shows account names, a person's m_name is displayed, with its
// forbidden words masked. In all other cases m_name is the key of a text.
#pragma once

#include <string>

#include "client/common/Texts.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"

namespace hc {

inline std::string NameOf(const Player& player) {
    const bool isOwn = !player.isNPC() && player.match->config().needShowAccountName();
    return isOwn ? CommonFunction::FilterDirtyWordFilter(player.m_name, false)
                 : CommonFunction::GetConstString(player.m_name);
}

}  // namespace hc
