// Special parameters: what a skill level or a talent sets beside attributes, such as how far a pass may go. Play
// asks for them by number in every turn, so they are found without a search.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "matchcore/fixmath/Number.h"
#include "matchcore/terms/SkillTypes.h"

namespace hc {

struct SkillSpec {
    SkillSpecParam paramId{};
    IM::Number value;
    IM::Number dynamicValue;  // with what the player adds to it; only in the copy that a player hands out
    SkillSpecParamOp paramOp = SkillSpecParamOp::eAdd;
};

// Special parameters, one of each kind at most, found by their number alone.
class SkillSpecs {
public:
    const SkillSpec* Find(SkillSpecParam param) const {
        const auto number = static_cast<uint32_t>(param);
        return number < m_places.size() && m_places[number] > 0 ? &m_specs[m_places[number] - 1u] : nullptr;
    }
    // The configured value; zero for a parameter that is not there.
    IM::Number Value(SkillSpecParam param) const {
        const SkillSpec* spec = Find(param);
        return spec ? spec->value : IM::Number::zero;
    }
    // Throws for a parameter that is there already. One that doesn't exist is logged and left out.
    void Add(const SkillSpec& spec);
    // "5:2.5&6:4.0%" as it stands in tables: parameter and value, with a "%" when it multiplies.
    static SkillSpecs Parse(std::string_view cell);

    bool empty() const { return m_specs.empty(); }
    auto begin() const { return m_specs.begin(); }
    auto end() const { return m_specs.end(); }

private:
    std::array<uint8_t, static_cast<size_t>(SkillSpecParam::eCount)> m_places{};  // in m_specs, from 1
    std::vector<SkillSpec> m_specs;
};

}  // namespace hc
