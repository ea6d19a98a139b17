// MainPlayer: roles, the squad, and the squad's equipment.
#include "client/account/MainPlayer.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Find.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/ConvertRoleInfo.h"
#include "client/account/Goods.h"
#include "client/account/Role.h"
#include "client/common/Texts.h"
#include "client/halltables/RoleShopConfig.h"
#include "client/halltables/StoreGoodsConfig.h"
#include "matchcore/config/AttrHelper.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/Converter.h"
#include "schema/core/MatchData.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Items.h"
#include "schema/msg/Players.h"
#include "schema/msg/Roles.h"

namespace hc {

namespace {

// Skill slots with this id or a higher one hold the skills that a role has only as captain.
constexpr uint32_t kFirstCaptainSlot = 2000;

// Gives null for a role that the roster doesn't know, so the callers test the row before they read
// it.
const RoleBaseData* RosterRow(uint32_t roleId) {
    return ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(roleId);
}

// Accepts null, so the result of GetEquipInfoByPos can be passed straight in without a test of its
// own.
msg::EquipmentSlot* SlotIn(std::vector<msg::EquipmentSlot>* slots, msg::EquipmentSlotID id) {
    return slots ? FindBy(*slots, &msg::EquipmentSlot::id, id) : nullptr;
}

}  // namespace

Role* MainPlayer::GetRole(uint32_t roleID) const {
    const auto* role = FindBy(RoleList, &Role::ID, roleID);
    // The list holds shared pointers, so FindBy returns a pointer to one of those and get() takes
    // the role out of it. The list keeps its ownership.
    return role ? role->get() : nullptr;
}

Role* MainPlayer::GetRoleByIndex(int32_t index) const {
    return index >= 0 && index < std::ssize(RoleList) ? RoleList[static_cast<size_t>(index)].get() : nullptr;
}

// Don't keep this pointer across SetRoleInfo, which puts a new record in the role's place for the
// old one.
msg::RoleInfo* MainPlayer::GetRoleInfo(uint32_t roleId) const {
    const Role* role = GetRole(roleId);
    return role ? role->m_roleInfo.get() : nullptr;
}

uint32_t MainPlayer::RoleCountByType(uint32_t roleType) const {
    return static_cast<uint32_t>(std::ranges::count(RoleList, roleType, &Role::RoleType));
}

uint32_t MainPlayer::GetHaveSkillCount(uint32_t roleID) const {
    const msg::RoleInfo* role = GetRoleInfo(roleID);
    return role ? static_cast<uint32_t>(role->skill_slot_info.size()) : 0;
}

// -1 marks a role that the account doesn't have, while 0 is a role without matches. A league
// without a record adds 0, so 3 qualifying matches and no regular record give 3.
int32_t MainPlayer::GetRoleMatchTimes(uint32_t roleId) const {
    const msg::RoleInfo* role = GetRoleInfo(roleId);
    if (!role) return -1;
    const auto played = [](const auto& league) { return league ? league->show_race_times : 0; };
    return static_cast<int32_t>(played(role->qualifying) + played(role->regular));
}

std::vector<uint32_t> MainPlayer::GetRoleIDList() const {
    std::vector<uint32_t> ids;
    for (const auto& role : RoleList) {
        // Roles without this configuration row are left out, so the result can be shorter than
        // RoleList and its indexes don't match GetRoleByIndex.
        if (ConfigManager::GetConfig<BaseDataConfig>()->GetConfigDataAppraisalServer(role->ID()))
            ids.push_back(role->ID());
    }
    return ids;
}

std::vector<int32_t> MainPlayer::GetRolePositionList() const {
    std::vector<int32_t> positions;
    for (const auto& role : RoleList) {
        const RoleBaseData* row = RosterRow(role->ID());
        // Adds a position only at its first appearance: roles at 2, 1 and 2 give the list 2, 1.
        if (row && std::ranges::count(positions, row->position) == 0) positions.push_back(row->position);
    }
    return positions;
}

// Three conditions must hold: the account's level has reached init_existed, the role shop has a
// row for the role, and the account doesn't have the role yet. At level 9 an init_existed of 10
// refuses.
bool MainPlayer::IsCanCreateRole(const RoleBaseData& rolebase) const {
    const auto id = static_cast<uint32_t>(rolebase.id);
    if (static_cast<int32_t>(_level) < rolebase.init_existed) return false;
    return ConfigManager::GetConfig<RoleShopConfig>()->GetConfig(id) && !HasRole(id);
}

std::optional<AttrData> MainPlayer::GetRoleAttrData(uint32_t roleID) const {
    const msg::RoleInfo* role = GetRoleInfo(roleID);
    if (!role) return std::nullopt;
    const core::RoleInfoCore record = GameUtils::ConvertRoleInfo(*role);
    // Book id 0 stands for no book, so no lookup is made. An id that isn't found ends the same
    // way, with attributes computed without badges.
    const auto* book = role->badge_book_id == 0 ? nullptr : badgeSystemInfo->GetBadgeBookByBookId(role->badge_book_id);
    if (!book) return AttrHelper::GetRoleAttrs(record);
    const core::BadgeBook engineBook = core::conv::Converter::ToCore(*book);
    // The converted book is a local object passed by address, so it has to live until this call
    // returns.
    return AttrHelper::GetRoleAttrs(record, &engineBook);
}

// Adds without looking for an existing role of the same id, so the caller must check first, as
// AddInviteRoleInList does. A role unknown to the roster brings a warning but is still added.
Role& MainPlayer::AddRole(const msg::RoleInfo& info) {
    if (!ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas.Contains(info.id)) {
        Debug::LogWarningFormat("The account has the role {0}, whom the roster doesn't know.", info.id);
    }
    const SharedRecord<msg::RoleInfo> record = Hold(info);
    record->acc_id = _accountID;
    // Puts the skill slots in ascending order of id; slots with equal ids keep their given order.
    std::ranges::stable_sort(record->skill_slot_info, {}, &msg::SkillSlotProto::id);
    // The reference is to the Role itself, not to the list element, so it stays valid when
    // RoleList grows and moves its shared pointers.
    Role& role = *RoleList.emplace_back(std::make_shared<Role>(record));
    role.SetPlayerAttriData();
    role.SetRestAttributePoint();
    return role;
}

void MainPlayer::AddInviteRoleInList(const msg::RoleInfo& info) {
    // Noted for every invitation, also when the account already has the role.
    addedRoleIdList.push_back(info.id);
    // A role already held keeps its level, skills and other data; only its identity and time limit
    // are taken from the invitation, and no goods log is sent.
    if (msg::RoleInfo* held = GetRoleInfo(info.id)) {
        held->identity = info.identity;
        held->free_time_limit = info.free_time_limit;
        return;
    }
    AddRole(info);
    // The log entry needs the role's name from the roster, so a role without a row is added but
    // not logged.
    if (const RoleBaseData* row = RosterRow(info.id))
        SendGoodsLog("1", std::to_string(info.id), row->name(), 1, "add Role");
}

void MainPlayer::SetRoleInfo(const msg::RoleInfo& info) {
    Role* role = GetRole(info.id);
    if (!role) return;
    role->m_roleInfo = Hold(info);
    // The whole record was replaced, so the account id has to be written again, and the two
    // attribute steps that AddRole runs are repeated for the new data.
    role->m_roleInfo->acc_id = _accountID;
    role->SetPlayerAttriData();
    role->SetRestAttributePoint();
    // Only the role that matches _masterID passes its badge books on, and only when the record
    // brings badge data.
    if (role->m_roleInfo->badge_info && role->ID() == _masterID) badgeSystemInfo->UseBooksOf(role->m_roleInfo);
}

void MainPlayer::SetRoleQuality(uint32_t roleId, uint32_t newQulaity) {
    if (msg::RoleInfo* role = GetRoleInfo(roleId)) role->quality = newQulaity;
}

void MainPlayer::SetRoleLvAndExp(uint32_t roleId, uint32_t level, uint32_t exp) {
    msg::RoleInfo* role = GetRoleInfo(roleId);
    // A missing role is reported as an error here, whereas SetRoleQuality ignores it silently.
    if (!role) return Debug::LogErrorFormat("can not find role: {0}", roleId);
    role->level = level;
    role->exp = exp;
}

void MainPlayer::SetRoleFashionShow(uint32_t roleId, uint32_t is_show) {
    for (const auto& role : RoleList) {
        if (role->ID() == roleId) role->m_roleInfo->is_show_fashion = is_show;
    }
}

bool MainPlayer::RemoveRole(uint32_t roleId) {
    const auto role = std::ranges::find(RoleList, roleId, &Role::ID);
    if (role == RoleList.end()) return false;
    RoleList.erase(role);
    return true;
}

void MainPlayer::RemoveSlotInfo(uint32_t roleid, const std::string& uuid) {
    msg::RoleInfo* role = GetRoleInfo(roleid);
    if (!role) return;
    for (msg::FashionSlotProto& slot : role->fashion_slot_info) {
        // Empties the slot but keeps it in the list: the new value carries over only the id and
        // sets the other fields to their defaults.
        if (slot.fashion_uuid == uuid) slot = {.id = slot.id};
    }
}

// Takes the captain's skills off the old captain and unequips all clothing before the new id is
// set. The order matters, because _captainID must still name the old captain when his record is
// looked up. Without that record only the skill step is skipped.
void MainPlayer::SwitchCaptain(uint32_t newCaptainID) {
    if (msg::RoleInfo* captain = GetCaptainInfo(_captainID)) {
        for (msg::SkillSlotProto& slot : captain->skill_slot_info) {
            // Slots below 2000 stay with the role: 1999 is kept, 2000 is cleared. Slots without a
            // usable uuid have nothing to take off.
            if (slot.id < kFirstCaptainSlot || GameUtils::CheckStringInvalid(slot.skill_uuid)) continue;
            // The slot is cleared even when the goods can't be found, so no reference to a missing
            // skill stays behind.
            if (Goods* skill = GetGoods(msg::GoodsCategory::GC_SKILL, slot.skill_uuid)) skill->Unequip();
            slot.skill_uuid.clear();
        }
    }
    for (const auto& [uuid, clothing] : FashionGoodsList) clothing->Unequip();
    set_CaptainID(newCaptainID);
}

bool MainPlayer::CheckSkillInRole(uint32_t roleID, const std::string& skillUUID) const {
    const msg::RoleInfo* role = GetRoleInfo(roleID);
    return role && FindBy(role->skill_slot_info, &msg::SkillSlotProto::skill_uuid, skillUUID);
}

bool MainPlayer::CheckSkillInRoleList(uint32_t roleID, const std::vector<Goods*>& skillGoods) const {
    return std::ranges::any_of(skillGoods, [&](const Goods* skill) {
        // Goods without a valid uuid are skipped, because an empty uuid would match any slot that
        // SwitchCaptain has cleared.
        return skill && !GameUtils::CheckStringInvalid(skill->GetUUID()) && CheckSkillInRole(roleID, skill->GetUUID());
    });
}

bool MainPlayer::CheckGShowInRole(uint32_t roleID, const std::string& gShowUUID) const {
    const msg::RoleInfo* role = GetRoleInfo(roleID);
    return role && FindBy(role->goal_show_slot_info, &msg::GoalShowSlotProto::goal_show_uuid, gShowUUID);
}

// Reports through the callback and not at all when the store has no offer for the goods. Any
// category other than GC_SKILL is treated as a goal show, both for the store and for the check of
// use.
void MainPlayer::CheckGoodsStateInRole(msg::GoodsCategory cateGory, uint32_t roleId, uint32_t goodsId,
                                       const GoodsStateCallback& callBack) const {
    const bool isSkill = cateGory == msg::GoodsCategory::GC_SKILL;
    const auto store = static_cast<uint32_t>(isSkill ? msg::StoreType::ST_SKILL : msg::StoreType::ST_GOAL_SHOW);
    const StoreGoodsData* offer = ConfigManager::GetConfig<StoreGoodsConfig>()->GetStoreGoodsData(store, goodsId);
    if (!offer || !callBack) return;
    const std::vector<Goods*> held = GetGoodsList(cateGory, goodsId);
    // The test for an empty list comes first, because held[0] exists only when the account has
    // such goods.
    const bool isUsed = !held.empty() && (isSkill ? CheckSkillInRole(roleId, held[0]->GetUUID())
                                                  : CheckGShowInRole(roleId, held[0]->GetUUID()));
    // The callback gets, in this order: is_sell is 0, the goods are held, the role uses them, the
    // level is high enough. The level is widened to 64 bits so that the comparison can't go wrong
    // over signedness.
    callBack(offer->is_sell == 0, !held.empty(), isUsed, int64_t{_level} >= offer->apply_min_level);
}

uint32_t MainPlayer::GetFightRole(msg::FightStatus pos) const {
    const msg::FightRole* place = FindBy(SquadInfo, &msg::FightRole::status, pos);
    // 0 stands both for a place that isn't in the squad list and for one whose role_id is 0.
    return place ? place->role_id : 0;
}

bool MainPlayer::IsInSquad(uint32_t roleId) const {
    return FindBy(SquadInfo, &msg::FightRole::role_id, roleId);
}

// Changes only places that SquadInfo already has. A status it doesn't know is ignored, and places
// not named in info keep their role.
void MainPlayer::SetFightRole(const std::vector<msg::FightRole>& info) {
    for (const msg::FightRole& given : info) {
        if (auto* place = FindBy(SquadInfo, &msg::FightRole::status, given.status)) place->role_id = given.role_id;
    }
}

std::vector<msg::EquipmentSlot>* MainPlayer::GetEquipInfoByPos(msg::FightStatus pos) {
    msg::EquipInfo* place = FindBy(EquipInfo, &msg::EquipInfo::pos, pos);
    return place ? &place->slot_info : nullptr;
}

// An empty result means either that the place or slot doesn't exist or that the slot has no
// equipment.
std::optional<std::string> MainPlayer::GetEquipInfoBySlotID(msg::FightStatus pos, msg::EquipmentSlotID slotID) const {
    for (const msg::EquipInfo& place : EquipInfo) {
        if (place.pos != pos) continue;
        if (const auto* slot = FindBy(place.slot_info, &msg::EquipmentSlot::id, slotID)) return slot->equipment_uuid;
    }
    return std::nullopt;
}

void MainPlayer::SetEquipInfoByPos(msg::FightStatus pos, const std::vector<msg::EquipmentSlot>& slotInfo) {
    // Slots that the given list doesn't name keep their equipment, so this merges and doesn't
    // replace.
    for (const msg::EquipmentSlot& given : slotInfo) SetEquipInfoBySlotID(pos, given.id, given.equipment_uuid);
}

// Passing an empty optional takes the equipment off. An unknown place or slot is ignored, since no
// slot is created here.
void MainPlayer::SetEquipInfoBySlotID(msg::FightStatus pos, msg::EquipmentSlotID slotID,
                                      std::optional<std::string> uuid) {
    if (msg::EquipmentSlot* slot = SlotIn(GetEquipInfoByPos(pos), slotID)) slot->equipment_uuid = std::move(uuid);
}

}  // namespace hc
