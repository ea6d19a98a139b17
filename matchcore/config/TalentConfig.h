// Talents: special traits of roles. The column `disable_condition` has an effect only for the talents in TalentType.
// All other talents are buffs, which end by their own rules.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ActionEventHandler.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/ItemBase.h"
#include "matchcore/config/SkillSpecs.h"

namespace hc {

// A limit of a talent's buff, such as its range in metres or its duration in seconds.
struct TalentCondtionParam {
    uint32_t paramID = 0;
    IM::Number value;
};
using TalentCondtionParams = OrderedMap<uint32_t, TalentCondtionParam>;

struct TalentItem : ItemBase {
    // Texts to show, translated from the keys in the table.
    std::string name() const { return TextOf(nameKey); }
    std::string desc() const { return TextOf(descKey); }
    std::string attr_desc() const { return TextOf(attrDescKey); }
    std::string use_desc() const { return TextOf(useDescKey); }

    std::string nameKey, descKey, attrDescKey, useDescKey;
    std::string icon;
    std::string special_parameter;
    std::string condition_parameter;
    int32_t disableCondition = 0;  // bits of TalentCondition
    std::vector<uint32_t> effects_id;

    // Parsed from special_parameter and condition_parameter. nullopt if that text is empty or invalid.
    std::optional<SkillSpecs> specs;
    std::optional<TalentCondtionParams> conditions;

private:
    static std::string TextOf(const std::string& key) { return ActionEventHandler::GetConstString(key); }
};

class TalentConfig : public ConfigBase {
public:
    TalentConfig();

    // Returns nullptr for an unknown id.
    const TalentItem* GetConfigData(uint32_t id) const;
    // Returns the special skill parameters that an active talent changes, or nullptr.
    const SkillSpecs* GetTalentSpecialAttr(uint32_t id) const;
    // Returns the limits of a talent's buff, or nullptr if the table sets none.
    const TalentCondtionParams* GetTalentConditionParams(uint32_t id) const;

    OrderedMap<uint32_t, TalentItem> TalentItems;

private:
    void Read(std::string_view text);
};

}  // namespace hc
