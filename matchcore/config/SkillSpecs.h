// Special parameters of skills, such as how far a pass may go. Skill levels and talents set them. The match engine
// reads them in every update, so they are found by index, without a search.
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
    IM::Number dynamicValue;  // `value` with the player's addition; set only in the copy that Player returns
    SkillSpecParamOp paramOp = SkillSpecParamOp::eAdd;
};

// A set of special parameters, with at most one of each kind.
class SkillSpecs {
public:
    const SkillSpec* Find(SkillSpecParam param) const {
        const auto number = static_cast<uint32_t>(param);
        return number < m_places.size() && m_places[number] > 0 ? &m_specs[m_places[number] - 1u] : nullptr;
    }
    // Returns the configured value, or 0 for a parameter that isn't set.
    IM::Number Value(SkillSpecParam param) const {
        const SkillSpec* spec = Find(param);
        return spec ? spec->value : IM::Number::zero;
    }
    // Throws FormatError if the parameter is set already. An unknown one is logged and left out.
    void Add(const SkillSpec& spec);
    // Parses a table cell such as "5:2.5&6:4.0%": parameters with their values. A value with "%" is a factor: "4.0%"
    // multiplies by 4.
    static SkillSpecs Parse(std::string_view cell);

    bool empty() const { return m_specs.empty(); }
    auto begin() const { return m_specs.begin(); }
    auto end() const { return m_specs.end(); }

private:
    std::array<uint8_t, static_cast<size_t>(SkillSpecParam::eCount)> m_places{};  // index in m_specs + 1; 0: not set
    std::vector<SkillSpec> m_specs;
};

}  // namespace hc
