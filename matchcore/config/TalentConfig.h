// Talents: passive traits that switch on buffs during a match, until something that they name ends them.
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

// A threshold of the talent's buff.
struct TalentCondtionParam {
    uint32_t paramID = 0;
    IM::Number value;
};
using TalentCondtionParams = OrderedMap<uint32_t, TalentCondtionParam>;

struct TalentItem : ItemBase {
    // Texts to show, from the keys that the table holds.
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

    // What the two parameter texts say; none for an empty text and for one that can't be read.
    std::optional<SkillSpecs> specs;
    std::optional<TalentCondtionParams> conditions;

private:
    static std::string TextOf(const std::string& key) { return ActionEventHandler::GetConstString(key); }
};

class TalentConfig : public ConfigBase {
public:
    TalentConfig();

    // None for an id without a talent.
    const TalentItem* GetConfigData(uint32_t id) const;
    // What an active talent changes in its player's skills, and the thresholds of its buff. None for a talent without.
    const SkillSpecs* GetTalentSpecialAttr(uint32_t id) const;
    const TalentCondtionParams* GetTalentConditionParams(uint32_t id) const;

    OrderedMap<uint32_t, TalentItem> TalentItems;

private:
    void Read(std::string_view text);
};

}  // namespace hc
