// Computes the attributes of a match player. The server sends values that already depend on his role's level and
// quality. An attribute that the server doesn't send has its value from the table RoleBase. Passive skills and clothing
// then raise the attributes. Every client of a match computes them itself, and all must get exactly the same values. So
// the order of the steps and the rounding matter. Attribute values must stay below 2048, where PrecNumber overflows.
// datacheck checks this only for the values in the tables.
//
// Level attributes (AttributeType::HEDGINGLEVEL) and multiplier attributes (HEDGINGMULT) only serve to raise other
// attributes. HedgingConfig defines which.
#pragma once

#include <cstdint>

#include "matchcore/config/AttrData.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"

namespace hc {

struct AttrHelper {
    // Returns a role's attributes. `book` has no effect.
    static AttrData GetRoleAttrs(const core::RoleInfoCore& roleInfo, const core::BadgeBook* book = nullptr);
    // Returns the role's level attributes, including what clothing adds to them.
    static AttrValues GetHedgingsLevel(const core::RoleInfoCore& roleInfo, const core::BadgeBook* book = nullptr);
    static uint32_t GetAttrValue(const core::RoleInfoCore& roleInfo, uint32_t attrID);  // the roster's value

    // Adds what the role's clothing contributes to the level attributes, `levels`, and the multiplier attributes,
    // `mults`.
    static void FashionPromoteAttr(const core::RoleInfoCore& roleInfo, AttrValues& levels, AttrValues& mults);
    // Raises the attributes in `attrData`, by the factors from HedgingConfig. First, each level attribute multiplies
    // the attribute that it raises by (1 + level * factor). Then each multiplier attribute adds to every attribute that
    // it raises: old * multiplier * factor. `old` is the value from before the level attributes were applied.
    static void CalcPromoteAttr(AttrData& attrData, const AttrValues& levels, const AttrValues* mults);

    // Sets the fighting capacity: a tenth of the sum of all attributes that are compared in contests.
    static void CalcFightingCapacity(uint32_t id, AttrData& attrData);
    // Returns the fighting capacity from the roster's values alone. Returns 0, and logs an error, for an unknown role.
    static IM::Number CalcBaseFighting(uint32_t id);

    // Does nothing, and is never called.
    static void SendFightPowerChange() {}
};

}  // namespace hc
