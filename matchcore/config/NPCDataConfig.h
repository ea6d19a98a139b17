// The computer-controlled players: who they are, how good they are and how they think. Their ids are above 9999;
// any other player stands in the roster of roles.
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

// What an opponent of the qualifying ladder has at his position and level, before his robot team changes it.
struct NPCproperty {
    uint32_t position = 0;
    uint32_t level = 0;
    AttrData attrs;
};

class NPCDataConfig : public ConfigBase {
public:
    NPCDataConfig();

    // None, with a line in the log, for an unknown player. A match copies the attributes before it changes them.
    const cfg::core::NPCConfig* GetConfigData(uint32_t ID) const;
    const AttrData* GetNPCAttrData(uint32_t npcid) const;
    uint32_t GetNpcAbility(uint32_t ID) const;
    uint32_t GetShapeID(uint32_t ID) const;
    const std::string& GetName(uint32_t ID) const;
    const std::string& GetIcon(uint32_t ID) const;
    // Also true for a name that computer players may be given.
    bool ExistNPC(std::string_view name) const;

    // A ladder opponent of the role's position; none without a fitting entry in TourNpcs, or without the ladder's
    // table.
    std::optional<AttrData> GetQualifyingNPCAttrData(uint32_t id, uint32_t level) const;

    OrderedMap<uint32_t, cfg::core::NPCConfig> NPCDatas;
    OrderedMap<uint32_t, uint32_t> NPCAbility;
    OrderedMap<uint32_t, AttrData> attrs;
    std::vector<NPCproperty> TourNpcs;                            // scripts fill it
    OrderedMap<uint32_t, std::vector<PropertyModify>> NPCmodify;  // by level

private:
    void ReadNPCs(std::string_view text);
    void ReadModifiers(std::string_view text);
};

}  // namespace hc
