// What a player brings to a contest with another player: his attributes, and what his current skill adds to them. A
// HedgingHelper turns the values of both sides into a success rate.
#pragma once

#include "matchcore/players/Player.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

// Names of the values that a skill's levels add to attributes.
struct SkillAddition {
    static inline const Name disturb{"addn_disturb"};
    static inline const Name anti_disturb{"addn_anti_disturb"};
    static inline const Name strength{"addn_strength"};
    static inline const Name pass{"addn_pass"};
    static inline const Name interception{"addn_interception"};
    static inline const Name steal{"addn_steal"};
    static inline const Name control{"addn_control"};
    static inline const Name block{"addn_block"};
    static inline const Name anti_block{"addn_anti_block"};
};

inline IM::Number AttrOf(const Player& player, Name attribute) {
    return IM::Number::FromInt(player.GetAttr(attribute));
}

// Returns what the player's current skill adds to an attribute, or 0.
inline uint32_t AdditionOf(const Player& player, Name addition) {
    uint32_t value = 0;
    player.m_skillSystem->HegdingToValue(addition, value);
    return value;
}

inline IM::Number AttrOf(const Player& player, Name attribute, Name addition) {
    return IM::Number::FromInt(player.GetAttr(attribute) + AdditionOf(player, addition));
}

// Applies a skill's special parameter to a rate: multiplies the rate, or adds to it. Returns the rate unchanged if
// `spec` is nullopt.
template <class T>
T ApplySpec(const std::optional<SkillSpec>& spec, T rate) {
    if (!spec) return rate;
    const T change = spec->dynamicValue;
    return spec->paramOp == SkillSpecParamOp::eMulti ? rate * change : rate + change;
}

}  // namespace hc
