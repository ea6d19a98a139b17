// The numbers behind contests between players: the curves, the weights of attributes, and how attributes become rates
// and reaches. The values in the XML file are looked up by name. The match engine uses values(), which are read only
// once.
//
// The table also defines which attributes are raised by level attributes (AttributeType::HEDGINGLEVEL) and by
// multiplier attributes (HEDGINGMULT).
//
// The file uses two decimal separators: a point in values of type Number, and a comma in values of type PrecNumber.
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
        uint32_t oppositeID = 0;  // id of the attribute that the level or multiplier attribute raises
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
    // "ePass_dist_max". `ex` is the value of his attribute with that name. `attrs` are all his attributes, and the
    // table lists which of them also count. Throws MissingError if `attrs` lacks an attribute from that list.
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
