/*
 * Gathers a role's attributes from the server's values and the roster, splits them by kind, and
 * lets the level and multiplier kinds raise the rest. GetRoleAttrs and GetHedgingsLevel both start
 * with SplitByKind, then let FashionPromoteAttr add clothing to the two raising maps before
 * CalcPromoteAttr applies them. Only GetRoleAttrs adds passive skills, and it does so before the
 * raising, so that their amounts are multiplied too. Nothing is kept between calls, since the
 * tables are fetched from ConfigManager each time.
 */
#include "matchcore/config/AttrHelper.h"

#include <algorithm>
#include <vector>

#include "base/Debug.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/SkillConfig.h"

namespace hc {

namespace {

// CalcFightingCapacity looks up only ids above this one in NPCDataConfig.
constexpr uint32_t kLastRoleId = 9999;

// Throws instead of returning null, so that callers can bind the result to a reference without a
// check.
template <class Table>
const Table& Get() {
    const Table* table = ConfigManager::GetConfig<Table>();
    if (!table) throw MissingError("A player's attributes need a table that is not registered.");
    return *table;
}

// Drops any fraction, so callers round first. The step through int64_t gives a negative value a
// defined result, as converting a negative float straight to uint32_t would not.
uint32_t ToUnsigned(IM::PrecNumber value) {
    return static_cast<uint32_t>(static_cast<int64_t>(static_cast<float>(value)));
}

// Creates an entry if the id has none. Callers that must not introduce a new attribute have to
// check with Find first, as CalcPromoteAttr does.
void AddTo(AttrValues& values, uint32_t id, uint32_t amount) {
    values.GetOrAdd(id) += amount;
}

struct AttrsByKind {
    AttrValues base, levels, mults;
};

// Returns the role's attributes by kind. Values from the server take precedence over those of the roster.
AttrsByKind SplitByKind(const core::RoleInfoCore& roleInfo) {
    AttrsByKind split;
    // Each row gets an entry, with 0 if neither source has a value. Later steps rely on finding
    // these entries.
    for (const AttrNameData& row : Get<AttrNameConfig>().AttrNameDatas) {
        const uint32_t* sent = roleInfo.ext_attrs.Find(row.id);
        // The test is on the pointer, so a 0 that was sent counts as sent and the roster isn't
        // asked.
        const uint32_t value = sent ? *sent : AttrHelper::GetAttrValue(roleInfo, row.id);
        AttrValues& values = row.type == AttributeType::HEDGINGLEVEL  ? split.levels
                             : row.type == AttributeType::HEDGINGMULT ? split.mults
                                                                      : split.base;
        values.InsertIfAbsent(row.id, value);
    }
    return split;
}

// Logs an error for every contest attribute that is 0, since it gives the player the lowest chances in contests.
void CheckContestAttrs(const AttrValues& attrs) {
    for (const AttrNameData& row : Get<AttrNameConfig>().AttrNameDatas) {
        if (row.type != AttributeType::HEDGING) continue;
        // Find's result is dereferenced unchecked. This holds because SplitByKind put every
        // HEDGING row into the base map, so `attrs` must be that map, before it is moved from.
        Debug::AssertFormat(*attrs.Find(row.id) != 0, "heding attr:{0} = 0", row.name);
    }
}

// Adds the amounts of the passive skills in the role's slots, at each slot's level. A skill that
// sits in two slots counts twice, whereas FashionPromoteAttr counts a repeated piece once.
void AddPassiveSkills(const core::RoleInfoCore& roleInfo, AttrValues& attrs) {
    const auto& skills = Get<SkillConfig>();
    const auto& names = Get<AttrNameConfig>();
    for (const core::SkillSlotProto& slot : roleInfo.skill_slot_info) {
        const SkillAttr* skill = slot.skill_id == 0 ? nullptr : skills.GetSkill(slot.skill_id);
        if (!skill || skill->type != SkillType::PASSIVE) continue;
        const SkillLevel* level = skill->GetSkillLevel(slot.skill_level);
        if (!level) continue;
        for (const auto& [symbol, amount] : level->additional_attrs) AddTo(attrs, names.GetIdByName(symbol), amount);
    }
}

}  // namespace

uint32_t AttrHelper::GetAttrValue(const core::RoleInfoCore& roleInfo, uint32_t attrID) {
    return Get<BaseDataConfig>().GetAttrValue(roleInfo.id, attrID);
}

AttrData AttrHelper::GetRoleAttrs(const core::RoleInfoCore& roleInfo, const core::BadgeBook*) {
    auto [base, levels, mults] = SplitByKind(roleInfo);
    // Runs before the skills are added, so that a skill can't mask a 0 that came from the server
    // or the roster.
    CheckContestAttrs(base);
    AddPassiveSkills(roleInfo, base);
    AttrData attrData;
    attrData.attrs = std::move(base);
    FashionPromoteAttr(roleInfo, levels, mults);
    Debug::LogFormat("Hedging level, calc begin. Role ID: {0}", roleInfo.id);
    CalcPromoteAttr(attrData, levels, &mults);
    // Must come last, because it sums the raised values.
    CalcFightingCapacity(roleInfo.id, attrData);
    return attrData;
}

// Passive skills are left out here, so the logged values can differ from those of GetRoleAttrs.
// The returned levels are unaffected, since CalcPromoteAttr only reads them.
AttrValues AttrHelper::GetHedgingsLevel(const core::RoleInfoCore& roleInfo, const core::BadgeBook*) {
    AttrsByKind split = SplitByKind(roleInfo);
    FashionPromoteAttr(roleInfo, split.levels, split.mults);
    // The rest is computed only for the log, which then shows how the level attributes raise the others.
    Debug::LogFormat("Hedging level, calc begin. Role ID: {0}", roleInfo.id);
    AttrData scratch;
    scratch.attrs = std::move(split.base);
    CalcPromoteAttr(scratch, split.levels, &split.mults);
    return split.levels;
}

void AttrHelper::FashionPromoteAttr(const core::RoleInfoCore& roleInfo, AttrValues& levels, AttrValues& mults) {
    const auto& fashions = Get<FashionConfig>();
    const auto& names = Get<AttrNameConfig>();
    std::vector<uint32_t> worn;
    for (const core::FashionSlotProto& slot : roleInfo.fashion_slot_info) {
        const uint32_t id = slot.goods_id;
        // The same goods id in several slots counts once. It is recorded before the look-up, so an
        // unknown id is looked up only once too.
        if (id == 0 || std::find(worn.begin(), worn.end(), id) != worn.end()) continue;
        worn.push_back(id);
        const FashionData* fashion = fashions.GetFashionData(id);
        if (!fashion) continue;
        for (const auto& [attr, amount] : fashion->attrs) {
            const AttrNameData* row = names.GetAttrNameDataById(attr);
            if (!row) continue;
            // Clothing raises only these two kinds. Amounts for attributes of other types are
            // ignored.
            if (row->type == AttributeType::HEDGINGLEVEL) AddTo(levels, attr, amount);
            if (row->type == AttributeType::HEDGINGMULT) AddTo(mults, attr, amount);
        }
    }
}

// For example, take an attribute of 200, a level of 10 with factor 0.01, and a multiplier of 20
// with factor 0.005. The bonus is 200 * 0.1 = 20, the level makes 200 into 220, and the result is
// 240. Computing the bonus after the level would give 242.
void AttrHelper::CalcPromoteAttr(AttrData& attrData, const AttrValues& levels, const AttrValues* mults) {
    const auto& hedging = Get<HedgingConfig>();
    AttrValues& attrs = attrData.attrs;

    // The bonus from multiplier attributes is computed before the level attributes are applied, but added at the end.
    // If several multipliers raise the same attribute, their bonuses add up.
    AttrValues bonus;
    if (mults) {
        for (const auto& [mult, value] : *mults) {
            const auto* targets = hedging.GetMultHedgeDataById(mult);
            if (!targets) continue;
            for (const auto& target : *targets) {
                const uint32_t* attr = attrs.Find(target.oppositeID);
                if (!attr) continue;
                // Multiplying by the factor first keeps the intermediate value small. With a value
                // of 50, an attribute of 100 and a factor of 0.01, 50 * 100 would pass the limit
                // of 2048, while 0.5 * 100 doesn't.
                const IM::PrecNumber share = IM::PrecNumber::FromInt(value) * target.factor;
                AddTo(bonus, target.oppositeID, ToUnsigned((IM::PrecNumber::FromInt(*attr) * share).round()));
            }
        }
    }

    // HedgingConfig defines which attribute a level attribute raises. If it defines none, the level is added to the
    // entry of `attrs` with the level attribute's own id, if there is one. Such levels are added before any attribute
    // is multiplied.
    std::vector<std::pair<uint32_t, const HedgingConfig::hedgeLevelData*>> raising;
    for (const auto& [id, level] : levels) {
        if (const auto* raised = hedging.GetHedgeLevelFactor(id)) {
            raising.emplace_back(level, raised);
        } else if (uint32_t* attr = attrs.Find(id)) {
            *attr += level;
        }
    }
    // Levels that raise the same attribute compound, with rounding after each: two raises of 10%
    // take 100 to 110 and then to 121.
    for (const auto& [level, raised] : raising) {
        uint32_t* attr = attrs.Find(raised->oppositeID);
        if (!attr) continue;
        if (level != 0) Debug::LogFormat("Hedging level, before: {0} -> {1}", raised->oppositeID, *attr);
        const IM::PrecNumber factor = IM::PrecNumber::one + IM::PrecNumber::FromInt(level) * raised->factor;
        *attr = ToUnsigned((IM::PrecNumber::FromInt(*attr) * factor).round());
        if (level != 0) Debug::LogFormat("Hedging level, after: {0} -> {1}", raised->oppositeID, *attr);
    }

    // Creates no entries, because a bonus exists only for attributes found in `attrs` above.
    for (const auto& [id, amount] : bonus) AddTo(attrs, id, amount);
}

void AttrHelper::CalcFightingCapacity(uint32_t id, AttrData& attrData) {
    if (id > kLastRoleId) Get<NPCDataConfig>().GetConfigData(id);  // called only to log an unknown id
    const auto& names = Get<AttrNameConfig>();
    IM::Number sum;
    for (const auto& [attr, value] : attrData.attrs) {
        // An id that AttrName lacks has the type NONE and so isn't counted.
        if (names.GetTypeBySymbolById(attr) == AttributeType::HEDGING) sum += IM::Number::FromInt(value);
    }
    attrData.fightingCapacity = sum / IM::Number::FromInt(10);
}

// Also returns 0 for a role that GetConfigData hides. Only attributes from `attrs_symbol` that
// AttrName knows are summed.
IM::Number AttrHelper::CalcBaseFighting(uint32_t id) {
    const RoleBaseData* role = Get<BaseDataConfig>().GetConfigData(id);
    if (!role) {
        Debug::LogErrorFormat("cannot find baseFighting for id={0}", id);
        return IM::Number::zero;
    }
    const auto& names = Get<AttrNameConfig>();
    AttrData attrData;
    for (const auto& [attr, value] : role->attrs_symbol) {
        if (names.GetAttrNameDataById(attr)) attrData.attrs.InsertIfAbsent(attr, value);
    }
    CalcFightingCapacity(id, attrData);
    return attrData.fightingCapacity;
}

}  // namespace hc
