// The numbers behind contests between players: the curves, the weights of attributes, and the formulas that turn
// attributes into success rates and distances. The getters look up a value in the XML file by its name. The match
// engine reads most values as fields of values() instead, which is faster.
//
// The table also defines which attributes are raised by level attributes (AttributeType::HEDGINGLEVEL) and by
// multiplier attributes (HEDGINGMULT).
//
// The file uses two decimal separators: a point in the values that GetAttribute() reads, and a comma in those that
// GetSkillNodeAttribute() and GetRatio() read.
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
        uint32_t oppositeID = 0;  // id of the attribute that is raised
    };

    HedgingConfig();
    ~HedgingConfig() override;

    // Returns the values that the match engine needs all the time. The first call reads them, and logs those that are
    // missing.
    const HedgingValues& values() const;

    // These return an attribute of an element. If it is missing, they return 0 and log an error. In GetAttribute,
    // `func` may be a path: "Shoot/Far".
    IM::Number GetAttribute(std::string_view attr, std::string_view func) const;
    IM::Number GetSkillNodeAttribute(std::string_view skillNode, std::string_view attrNode,
                                     std::string_view attr) const;
    IM::PrecNumber GetRatio(std::string_view attr, std::string_view func) const;

    // Returns the bonus that a player's attributes give to the special skill parameter `attr`, such as
    // "ePass_dist_max". `ex` is the value of the attribute that has the same name as the parameter. The table lists
    // further attributes that count. They are read from `attrs`. Throws MissingError if one of them is missing there.
    IM::Number GetSkillAddAttr(std::string_view attr, uint32_t ex, const AttrValues& attrs) const;

    // These return which attributes are raised by a level attribute or a multiplier attribute, and by which factor. For
    // an unknown id they return nullptr and log an error.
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
