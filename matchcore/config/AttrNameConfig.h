// The list of all attributes. Tables and servers refer to an attribute by its id, the match engine by its symbol, such
// as "shoot_near". The list also defines how attributes are shown and counted.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/EnumNames.h"
#include "base/NameMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

enum class AttributeType : uint8_t {
    NONE = 0,
    BASIC = 1,
    HEDGING = 2,       // "contest attribute": compared in contests, and counted in the fighting capacity
    HEDGINGLEVEL = 3,  // "level attribute": each point raises one other attribute by a percentage
    HEDGINGMULT = 4,   // "multiplier attribute": each point raises several others by a percentage
    SKILLSPECADD = 5,  // added to the special skill parameter that has the attribute's symbol as its name
    OTHER = 10,
};
HC_ENUM_NAMES(AttributeType, NONE, BASIC, HEDGING, HEDGINGLEVEL, HEDGINGMULT, SKILLSPECADD, OTHER)

struct AttrNameData {
    uint32_t id = 0;
    AttributeType type = AttributeType::NONE;
    Name symbol;
    std::string name;
    uint32_t display = 0;   // 0: hidden
    uint32_t new_type = 0;  // the group in which the attribute is shown
    uint32_t max_point = 0;
    uint32_t sort = 0;
    std::string intro;
    std::string relation_attr;
};

class AttrNameConfig : public ConfigBase {
public:
    AttrNameConfig();

    // These return the first row with that id or symbol, or nullptr. Every look-up by id or symbol logs an error if
    // there is no row.
    const AttrNameData* GetAttrNameDataById(uint32_t id) const;
    const AttrNameData* GetAttrData(Name symbol) const;

    const std::string& GetAttrName(uint32_t id) const;
    const std::string& GetAttrNameById(uint32_t id) const { return GetAttrName(id); }
    const std::string& GetAttrName(Name symbol) const;
    Name GetAttrSymbol(uint32_t id) const;
    uint32_t GetIdByName(Name symbol) const;  // 0 for an unknown symbol
    AttributeType GetTypeBySymbolById(uint32_t id) const;
    AttributeType GetTypeBySymbol(Name symbol) const;
    uint32_t GetMaxPointByID(uint32_t id) const;  // 1 for an unknown id
    bool isHide(uint32_t id) const;               // true for an unknown id
    std::vector<const AttrNameData*> GetDataByType(uint32_t newType) const;

    std::deque<AttrNameData> AttrNameDatas;    // every row, in file order
    NameMap<const AttrNameData*> AttrNameMap;  // the first row of each symbol

private:
    void ReadConfigTxt(std::string_view text);
    const AttrNameData* Find(uint32_t id, std::string_view complaint) const;
    const AttrNameData* Find(Name symbol, std::string_view complaint) const;

    std::unordered_map<uint32_t, const AttrNameData*> m_byId;
};

}  // namespace hc
