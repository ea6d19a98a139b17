/*
 * Fills a SkillSpecs from a table cell. Parse splits the cell into pairs and passes each to Add,
 * which appends the spec and records its place under the parameter's number for Find.
 */
#include "matchcore/config/SkillSpecs.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/TableReader.h"

namespace hc {

void SkillSpecs::Add(const SkillSpec& spec) {
    const auto number = static_cast<uint32_t>(spec.paramId);
    if (number >= m_places.size()) {
        Debug::LogErrorFormat("{0}: there is no special parameter {1}.", TableCursor::Text(), number);
        return;
    }
    if (m_places[number] > 0) throw FormatError(Format("The special parameter {0} occurs twice.", spec.paramId));
    m_specs.push_back(spec);
    // The size after the push is the index plus 1: the first spec gets 1, leaving 0 for "not set".
    m_places[number] = static_cast<uint8_t>(m_specs.size());
}

SkillSpecs SkillSpecs::Parse(std::string_view cell) {
    SkillSpecs specs;
    ForEachPair(cell, '&', [&specs](std::string_view param, std::string_view value) {
        SkillSpec spec;
        spec.paramId = static_cast<SkillSpecParam>(ParseOr<uint32_t>(param));
        if (value.find('%') != std::string_view::npos) {
            spec.paramOp = SkillSpecParamOp::eMulti;
            // In "4.0%", the last character other than "%" is at index 2, so 3 characters remain:
            // "4.0".
            value = value.substr(0, value.find_last_not_of('%') + 1);
        }
        spec.value = IM::Number::Parse(value);
        specs.Add(spec);
    });
    return specs;
}

}  // namespace hc
