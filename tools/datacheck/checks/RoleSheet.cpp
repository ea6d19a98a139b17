/*
 * Writes one player's attributes as text, with his fighting capacity at the end. The id is looked
 * up among the roles first and then among the computer players, so a role wins if both tables have
 * it. The tables must be loaded before the call.
 */
#include "tools/datacheck/checks/RoleSheet.h"

#include "matchcore/config/AttrHelper.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/NPCDataConfig.h"

namespace hc::datacheck {

std::string RoleSheet(uint32_t id) {
    const auto& roles = *ConfigManager::GetConfig<BaseDataConfig>();
    const auto& computerPlayers = *ConfigManager::GetConfig<NPCDataConfig>();
    std::string name;
    AttrData attributes;
    if (const RoleBaseData* role = roles.roleBaseDatas.Find(id)) {
        name = role->name();
        attributes = AttrHelper::GetRoleAttrs({.id = id});
    } else if (const AttrData* own = computerPlayers.attrs.Find(id)) {
        name = computerPlayers.GetName(id);
        // This copies the attributes, so the calculation below works on a local value and leaves
        // the loaded table as it is.
        attributes = *own;
    } else {
        return {};
    }
    AttrHelper::CalcFightingCapacity(id, attributes);
    std::string sheet = Format("{0} {1}\n", id, name);
    const auto& names = *ConfigManager::GetConfig<AttrNameConfig>();
    for (const auto& [attribute, value] : attributes.attrs) {
        sheet += Format("{0,6}  {1,-22} {2,5}\n", attribute, names.GetAttrSymbol(attribute), value);
    }
    return sheet + Format("fighting capacity {0}", attributes.fightingCapacity);
}

}  // namespace hc::datacheck
