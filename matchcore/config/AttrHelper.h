// Turns a role as the server describes it into the attributes that a match player has: those of the roster, raised
// by passive skills and by clothing. Every peer computes them, so steps and rounding are part of the match.
// Attribute values have to stay below 2048, where the fine numbers wrap; the check of the data sees to that.
#pragma once

#include <cstdint>

#include "matchcore/config/AttrData.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"

namespace hc {

struct AttrHelper {
    // A badge book may be given and changes nothing.
    static AttrData GetRoleAttrs(const core::RoleInfoCore& roleInfo, const core::BadgeBook* book = nullptr);
    // The levels that raise other attributes, with what clothing adds to them.
    static AttrValues GetHedgingsLevel(const core::RoleInfoCore& roleInfo, const core::BadgeBook* book = nullptr);
    static uint32_t GetAttrValue(const core::RoleInfoCore& roleInfo, uint32_t attrID);

    // The steps of the above. Levels scale an attribute by (1 + level * factor) one after the other; multipliers add
    // attribute * value * factor, from the attribute as it was before any level.
    static void FashionPromoteAttr(const core::RoleInfoCore& roleInfo, AttrValues& levels, AttrValues& mults);
    static void CalcPromoteAttr(AttrData& attrData, const AttrValues& levels, const AttrValues* mults);

    // A tenth of all attributes that are compared in contests.
    static void CalcFightingCapacity(uint32_t id, AttrData& attrData);
    // The same from the roster alone; 0, with an error in the log, for an unknown role.
    static IM::Number CalcBaseFighting(uint32_t id);

    // Called when a user's strength may have changed; nobody listens yet.
    static void SendFightPowerChange() {}
};

}  // namespace hc
