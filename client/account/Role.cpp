/*
 * Answers questions about a role from three sources: the shared record, the configuration tables
 * and the account's goods. The attributes are a separate copy in m_attributes, which the
 * constructor leaves empty. So SetPlayerAttriData() must run before the attribute getters can
 * return the server's values, and SetRestAttributePoint() before m_RestAttributePoint is valid.
 * The bonuses from skills and clothes are calculated anew on each call and aren't added to the
 * attributes.
 */
#include "client/account/Role.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Find.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "schema/msg/Items.h"
#include "schema/msg/Roles.h"

namespace hc {

Role::Role(SharedRecord<msg::RoleInfo> info) : m_roleInfo(std::move(info)) {
    if (!m_roleInfo) throw ArgumentError("A role needs his record.");
}

const RoleBaseData* Role::Base() const {
    // Keeps the row after the first successful lookup. If the roster has no such role, the pointer
    // stays null, and each call searches again.
    if (!roleBase) roleBase = ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(ID());
    return roleBase;
}

uint32_t Role::BaseValue(uint32_t id) const {
    return ConfigManager::GetConfig<BaseDataConfig>()->GetAttrValue(ID(), id);
}

uint32_t Role::ID() const {
    return m_roleInfo->id;
}

std::string Role::m_name() const {
    return Base() ? Base()->name() : "";
}

msg::PositionType Role::m_position() const {
    return static_cast<msg::PositionType>(Base() ? Base()->position : 0);
}

uint32_t Role::RoleType() const {
    return m_roleInfo->identity;
}

uint32_t Role::OwnLimitTime() const {
    return m_roleInfo->free_time_limit;
}

uint32_t Role::GetQuality() const {
    return m_roleInfo->quality;
}

void Role::SetQuality(uint32_t q) {
    constexpr uint32_t kBest = 15;
    // Limits the quality to 15, so 20 is stored as 15. The record is shared, so its other holders
    // see the change.
    m_roleInfo->quality = std::min(q, kBest);
}

uint32_t Role::Getproficiency() const {
    return m_roleInfo->proficiency;
}

uint32_t Role::GetGrade() const {
    return m_roleInfo->grade;
}

void Role::SetPlayerAttriData() {
    SetPlayerAttriData(m_roleInfo->ext_attrs);
}

void Role::SetPlayerAttriData(const std::vector<msg::KeyValueData>& list) {
    // Merges the list into the map. Attributes that aren't in the list keep their values, and if
    // an id occurs twice, the last value wins.
    for (const msg::KeyValueData& attribute : list) m_attributes.InsertOrAssign(attribute.id, attribute.value);
}

void Role::RefreshPlayerAttriData(uint32_t key, uint32_t value) {
    m_attributes.InsertOrAssign(key, value);
    // The record must change together with the map. Otherwise the next SetPlayerAttriData()
    // without arguments would bring the old value back.
    if (msg::KeyValueData* attribute = FindBy(m_roleInfo->ext_attrs, &msg::KeyValueData::id, key)) {
        attribute->value = value;
    } else {
        m_roleInfo->ext_attrs.push_back({.id = key, .value = value});
    }
}

void Role::SetRestAttributePoint() {
    m_RestAttributePoint = m_roleInfo->remain_attrs_points;
}

uint32_t Role::GetAttriNumByID(uint32_t id) const {
    if (const uint32_t* value = m_attributes.Find(id)) return *value;
    Debug::LogErrorFormat("获取到不存在于服务器的属性值  ID:{0}", id);
    return BaseValue(id);
}

uint32_t Role::GetAttrAddNum(uint32_t id) const {
    const uint32_t* value = m_attributes.Find(id);
    // An unknown attribute counts as unchanged and isn't logged, unlike in GetAttriNumByID(). A
    // value of 50 over a base of 40 gives 10.
    return value ? *value - BaseValue(id) : 0;
}

bool Role::IsAttrisChanged() const {
    return std::ranges::any_of(m_attributes, [this](const auto& each) { return each.second != BaseValue(each.first); });
}

uint32_t Role::GetPassiveAddNum(uint32_t id) const {
    // Skill levels list their bonuses by symbol and not by id.
    const hc::Name symbol = ConfigManager::GetConfig<AttrNameConfig>()->GetAttrSymbol(id);
    uint32_t sum = 0;
    for (const msg::SkillSlotProto& slot : m_roleInfo->skill_slot_info) {
        if (slot.skill_id == 0) continue;
        const SkillAttr* skill = ConfigManager::GetConfig<SkillConfig>()->GetSkill(slot.skill_id);
        if (!skill || skill->type != SkillType::PASSIVE) continue;
        // The slot names the skill, but its level belongs to the item that the account owns. A
        // slot whose item isn't found adds nothing.
        const Goods* owned = MainPlayer::Instance().GetGoods(msg::GoodsCategory::GC_SKILL, slot.skill_uuid);
        const SkillLevel* level = owned ? skill->GetSkillLevel(owned->GetLevel()) : nullptr;
        if (const uint32_t* added = level ? level->additional_attrs.Find(symbol) : nullptr) sum += *added;
    }
    return sum;
}

uint32_t Role::GetFashionAddNum(uint32_t id) const {
    uint32_t sum = 0;
    for (const msg::FashionSlotProto& slot : m_roleInfo->fashion_slot_info) {
        if (GameUtils::CheckStringInvalid(slot.fashion_uuid)) continue;
        const Goods* clothing = MainPlayer::Instance().GetGoods(msg::GoodsCategory::GC_FASHION, slot.fashion_uuid);
        if (!clothing) continue;
        // Each row grants one attribute. A piece of clothing can have several rows for the same
        // attribute, and all of them count.
        for (const uint32_t rowId : clothing->GetFashionAttrIDList()) {
            const FashionAttr* row = ConfigManager::GetConfig<FashionConfig>()->GetFashionAttr(rowId);
            if (row && row->player_attr_id == id) sum += row->player_attr_num;
        }
    }
    return sum;
}

}  // namespace hc
