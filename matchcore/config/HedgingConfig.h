// The numbers behind contested actions: contest curves, what attributes weigh, how attributes become rates and
// reaches, and what levels of one attribute do for another. The file is structured, and its parts are asked for by
// name; play takes what it needs from values(), which is read once.
//
// The file writes two forms of numbers: with a point for contests, with a comma for finer rates.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "matchcore/config/AttrData.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

namespace hc {

struct HedgingValues;

class HedgingConfig : public ConfigBase {
public:
    struct hedgeLevelData {
        IM::PrecNumber factor;
        uint32_t oppositeID = 0;  // the attribute that is raised
    };

    HedgingConfig();
    ~HedgingConfig() override;

    // Everything that play asks for again and again. What is missing in the file is logged at the first call.
    const HedgingValues& values() const;

    // Zero, with an error in the log, for what is not there. A function may be a path: "Shoot/Far".
    IM::Number GetAttribute(std::string_view attr, std::string_view func) const;
    IM::Number GetSkillNodeAttribute(std::string_view skillNode, std::string_view attrNode,
                                     std::string_view attr) const;
    IM::PrecNumber GetRatio(std::string_view attr, std::string_view func) const;

    // What a player's attributes add to the special parameter `attr` of his skills; `ex` is what he has of it
    // already. Throws MissingError for an attribute that he lacks.
    IM::Number GetSkillAddAttr(std::string_view attr, uint32_t ex, const AttrValues& attrs) const;

    // By attribute id; none, with an error in the log, for an unknown one.
    const hedgeLevelData* GetHedgeLevelFactor(uint32_t hedgeLevelID) const;
    const std::vector<hedgeLevelData>* GetMultHedgeDataById(uint32_t multHedgeID) const;

    IM::Number factorMin, factorMax;
    OrderedMap<uint32_t, hedgeLevelData> hedgeLevelFactor;
    OrderedMap<uint32_t, std::vector<hedgeLevelData>> multHedgeLevel;

private:
    void ReadConfig(std::string_view text);
    pugi::xml_node root() const;

    std::unique_ptr<pugi::xml_document> m_doc;
    mutable std::unique_ptr<HedgingValues> m_values;
};

}  // namespace hc
