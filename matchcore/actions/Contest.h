// What a player brings to a contest with another one: his attributes, and what the skill that he is carrying out adds
// to them. The curve that turns both sides into a rate is a HedgingHelper.
#pragma once

#include "matchcore/players/Player.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

// The additions, by the names that skill levels give them.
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

// 0 while he carries out no skill that lists it.
inline uint32_t AdditionOf(const Player& player, Name addition) {
    uint32_t value = 0;
    player.m_skillSystem->HegdingToValue(addition, value);
    return value;
}

inline IM::Number AttrOf(const Player& player, Name attribute, Name addition) {
    return IM::Number::FromInt(player.GetAttr(attribute) + AdditionOf(player, addition));
}

// A special parameter as it changes a rate; no change when the skill lacks it.
template <class T>
T ApplySpec(const std::optional<SkillSpec>& spec, T rate) {
    if (!spec) return rate;
    const T change = spec->dynamicValue;
    return spec->paramOp == SkillSpecParamOp::eMulti ? rate * change : rate + change;
}

}  // namespace hc
