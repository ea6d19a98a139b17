// The computer players: their names, appearance, attributes and AI profiles. Their ids begin at 10001. Ids up to 9999
// are roles (BaseDataConfig).
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/AttrData.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/RobotRecords.h"
#include "schema/Namespaces.h"
#include "schema/core/NpcConfig.h"

namespace hc {

// The base attributes of an opponent in the qualifying ladder, by position and level. GetQualifyingNPCAttrData() adapts
// them to a RobotTeam.
struct NPCproperty {
    uint32_t position = 0;
    uint32_t level = 0;
    AttrData attrs;
};

class NPCDataConfig : public ConfigBase {
public:
    NPCDataConfig();

    // For an unknown id, these return nullptr, 0 or an empty text, and log an error. A match copies the attributes
    // before it changes them.
    const cfg::core::NPCConfig* GetConfigData(uint32_t ID) const;
    const AttrData* GetNPCAttrData(uint32_t npcid) const;
    uint32_t GetNpcAbility(uint32_t ID) const;
    uint32_t GetShapeID(uint32_t ID) const;
    const std::string& GetName(uint32_t ID) const;
    const std::string& GetIcon(uint32_t ID) const;
    // Returns whether a computer player has that name, or could be given it.
    bool ExistNPC(std::string_view name) const;

    // Returns the attributes of a ladder opponent who plays in the same position as the role `id`. Returns nullopt if
    // TourNpcs or QualifyingConfig has no matching entry, or if QualifyingConfig isn't registered.
    std::optional<AttrData> GetQualifyingNPCAttrData(uint32_t id, uint32_t level) const;

    OrderedMap<uint32_t, cfg::core::NPCConfig> NPCDatas;
    OrderedMap<uint32_t, uint32_t> NPCAbility;
    OrderedMap<uint32_t, AttrData> attrs;
    std::vector<NPCproperty> TourNpcs;                            // empty unless a script fills it
    OrderedMap<uint32_t, std::vector<PropertyModify>> NPCmodify;  // changes of attributes by level

private:
    void ReadNPCs(std::string_view text);
    void ReadModifiers(std::string_view text);
};

}  // namespace hc
