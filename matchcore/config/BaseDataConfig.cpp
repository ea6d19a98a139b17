/*
 * Loads the table RoleBase, the roster, and answers look-ups about single roles or the whole list.
 * The reader functions turn compound cells into fields of a role, and ReadConfigTxt stores each
 * role under its id unless it is hidden. Most getters then find the role and return one field, or
 * a default if there is no such role. Returned pointers and references to role data lead into
 * roleBaseDatas, so reading the table again invalidates them.
 */
#include "matchcore/config/BaseDataConfig.h"

#include <algorithm>

#include "base/DateTime.h"
#include "base/Debug.h"
#include "matchcore/config/ActionEventHandler.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

using Role = RoleBaseData;

// Attributes with ids up to this one also go into `attrs_symbol`, from which
// AttrHelper::CalcBaseFighting starts.
constexpr uint32_t kLastSymbolAttr = 999;

constexpr std::string_view kNoRoleError = "不存在ID：{0}对应的角色, from 配置文件[RoleBase]";
constexpr std::string_view kNoRoleDataError =
    "不存在roleID：{0}对应的角色或该角色或角色数据错误, from 配置文件[RoleBase]";
constexpr std::string_view kNoRoleEffectError = "不存在roleID：{0}对应的角色或角色数据错误, from 配置文件[RoleBase]";

uint32_t Unsigned(std::string_view text) {
    return ParseOr<uint32_t>(text);
}

// Applies only while IsAppraisalServer is set. It is tested on reading and again in GetConfigData
// and GetConfig, so a role that was stored before the flag was set is still left out there. The
// other look-ups don't repeat the test.
bool IsHidden(const Role& role) {
    return CoreConst::IsAppraisalServer && role.open_appraisal == 0;
}

//
// Cells
//

void ReadStartTime(Role& role, std::string_view cell) {
    role.startTime = 0;
    // An empty cell or a single character such as "0" means no start time, and isn't logged as an
    // error.
    if (cell.size() < 2) return;
    if (const auto time = ParseDateTime(cell)) {
        // Stored a day early: a start at noon on the 10th becomes noon on the 9th, and
        // GetRoleIdList lists the role from then on.
        role.startTime = *time - kDay;
        return;
    }
    Debug::LogErrorFormat("球员配置的开始时间不对，当前为：{0}，正确配置格式应该为：YYYY-MM-DD hh:mm:ss", cell);
    // Marks an unreadable time. As -1 is below any limit from 0 up, GetRoleIdList still lists such
    // a role if it is displayed.
    role.startTime = -1;
}

// Reads an id and a value: "3:1.5" sets talent to 3 and talent_value to 1.5. A cell without a
// colon changes neither.
void ReadTalent(Role& role, std::string_view cell) {
    std::string_view id, value;
    if (!SplitPair(cell, ':', id, value)) return;
    role.talent = ParseOr<int32_t>(id);
    ReadLenient(value, role.talent_value);
}

// Fills two parallel lists, which must stay equally long: "101:2&205:1" gives the skills 101 and
// 205 and the levels 2 and 1. The level at an index belongs to the skill at that index.
void ReadShownSkills(Role& role, std::string_view cell) {
    ForEachPair(cell, '&', [&role](std::string_view skill, std::string_view level) {
        role.training_skill_show.push_back(Unsigned(skill));
        role.training_skill_level.push_back(Unsigned(level));
    });
}

// A price is either text or a list of goods. After a leading '@' the rest is kept unparsed and
// recruit_consume gets nothing. Otherwise "1:50&2:3" asks for 50 of goods 1 and 3 of goods 2, and
// the first count wins if goods are repeated.
void ReadPrice(Role& role, std::string_view cell) {
    if (cell.starts_with('@')) {
        role.recruit_consume_string = cell.substr(1);
        return;
    }
    ForEachPair(cell, '&', [&role](std::string_view goods, std::string_view count) {
        role.recruit_consume.InsertIfAbsent(Unsigned(goods), Unsigned(count));
    });
}

void ReadRecruitOutput(Role& role, std::string_view cell) {
    std::string_view goods, count;
    if (!SplitPair(cell, ':', goods, count)) return;
    role.recruit_output_id = Unsigned(goods);
    role.recruit_output_value = Unsigned(count);
}

// Reads the factors for open shots. Only areas 1 (far) to 4 (under the basket) can have one.
void ReadOpenShootRate(Role& role, std::string_view cell) {
    ForEachPair(cell, '&', [&role](std::string_view areaText, std::string_view rate) {
        const auto area = ParseOr<uint32_t>(areaText);
        // The area is used as an index, so it must be checked before the access. "2:1.1&7:2" sets
        // only area 2, and index 0 is never written here.
        if (area >= 1 && area <= 4) ReadLenient(rate, role.open_shoot_rate[area]);
    });
}

// "5:80&1200:3" puts both attributes into `attrs`, but only attribute 5 into `attrs_symbol`. If an
// id is repeated, its first value stays.
void ReadAttrs(Role& role, std::string_view cell) {
    ForEachPair(cell, '&', [&role](std::string_view idText, std::string_view value) {
        const uint32_t id = Unsigned(idText);
        role.attrs.InsertIfAbsent(id, Unsigned(value));
        if (id <= kLastSymbolAttr) role.attrs_symbol.InsertIfAbsent(id, Unsigned(value));
    });
}

void ReadGoalPose(Role& role, std::string_view cell) {
    // The default has two parts, so an empty cell doesn't trigger the error below.
    if (cell.empty()) cell = "posGoal:UIidle";
    const auto poses = Split(cell, ':');
    role.goal_pose.assign(poses.begin(), poses.end());
    // An incomplete pose is logged but still stored, so users of goal_pose can't count on two
    // parts. The message shows the right role only if the ID cell has been read before this one.
    if (poses.size() < 2) Debug::LogErrorFormat("此进球秀动作缺少对接动作：ID是{0}", role.id);
}

// Needs exactly one '/': "a/b" gives the atlas a and the picture b, while "a" or "a/b/c" leaves
// both fields unchanged.
void ReadSharePicture(Role& role, std::string_view cell) {
    const auto parts = Split(cell, '/');
    if (parts.size() != 2) return;
    role.ShareAtlas = parts[0];
    role.SharePic = parts[1];
}

// Makes a reader that appends the parsed sequences to the given member, so that one function
// serves all four animation columns. An empty cell leaves the list as it is.
CellReader<Role> Sequences(std::vector<AnimationSequence> Role::*member) {
    return SkipEmptyReader<Role>([member](Role& role, std::string_view cell) {
        for (AnimationSequence& sequence : ParseAnimationSequences(cell)) {
            (role.*member).push_back(std::move(sequence));
        }
    });
}

}  // namespace

//
// One role
//

std::string RoleBaseData::name() const {
    // The table holds only a key. The text is fetched at each call and isn't stored in the role.
    return ActionEventHandler::GetConstString(nameKey);
}
std::string RoleBaseData::goodAt() const {
    return ActionEventHandler::GetConstString(goodAtKey);
}

bool RoleBaseData::IsMainAttrsContain(uint32_t attrId) const {
    return std::find(attrs_main.begin(), attrs_main.end(), attrId) != attrs_main.end();
}

uint32_t RoleBaseData::GetRecommendedIDByIndex(int32_t index) const {
    // A negative index turns into a huge unsigned number, such as 4294967295 for -1, so the single
    // comparison below rejects both ends of the range.
    const auto place = static_cast<uint32_t>(index);
    return place < recommendedAttrID.size() ? recommendedAttrID[place] : 0;
}

//
// The table
//

BaseDataConfig::BaseDataConfig() {
    RegisterFile("RoleBase", [this](std::string_view text) { ReadConfigTxt(text); });
}

void BaseDataConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<Role> kColumns = {
        {"ID", &Role::id},
        {"display", &Role::display},
        {"bias", &Role::bias},
        {"position", &Role::position},
        {"icon", &Role::icon},
        {"icon_bust", &Role::icon_bust},
        {"paint", &Role::icon_paint},
        {"icon_bg", &Role::icon_bg},
        {"iconRect", &Role::iconRect},
        {"shape", &Role::shape},
        {"name", &Role::nameKey},
        {"intro", &Role::intro},
        {"gender", &Role::gender},
        {"somatotype", &Role::bodyType},
        {"proficiency", &Role::proficiency},
        {"goodAt", &Role::goodAtKey},
        {"init_star", &Role::init_star},
        {"is_authorised", &Role::authorised},
        {"specialityInfo", &Role::specialityInfo},
        {"start_time", ReadStartTime},
        {"talent", ReadTalent},
        {"training_slots", List(&Role::training_slots, '&')},
        {"training_skill",
         [](Role& role, std::string_view cell) {
             // Only the skill ids are kept; the second half of each pair is dropped.
             ForEachPair(cell, '&', [&role](std::string_view skill, std::string_view) {
                 role.training_skill_all.push_back(Unsigned(skill));
             });
         }},
        {"role_skill", ReadShownSkills},
        {"hiding_skill", ValidList(&Role::hiding_skills, '&')},
        {"special_skill", &Role::special_skill},
        {"normal_fashion", &Role::normal_fashion},
        {"recruit_consume", ReadPrice},
        {"recruit_output", ReadRecruitOutput},
        {"access_way", &Role::access_way},
        {"open_shoot_rate", ReadOpenShootRate},
        {"attrs", ReadAttrs},
        {"main_attrs", List(&Role::attrs_main, '&')},
        {"display_action", Sequences(&Role::displayAnimation)},
        {"special_attr", &Role::special_attr},
        {"sound",
         SkipEmptyReader<Role>([](Role& role, std::string_view cell) { role.player_sound.emplace_back(cell); })},
        {"match_msg_id", ValidList(&Role::match_msg_ids, '&')},
        {"display_effect", &Role::display_effect},
        {"mvp_action", Sequences(&Role::mvpAnimation)},
        {"onStageAni", Sequences(&Role::onStageAni)},
        {"downStageAni", Sequences(&Role::downStageAni)},
        {"sharepic", ReadSharePicture},
        {"goal_pose", ReadGoalPose},
        {"open_appraisal", &Role::open_appraisal},
        {"StrategyLink", &Role::StrategyLink},
        {"ability", &Role::ability},
        {"init_existed", &Role::init_existed},
        {"video", &Role::video},
        {"recommendedAttrID", List(&Role::recommendedAttrID, ',')},
    };
    // Makes a second reading replace the roster. Without it, InsertIfAbsent would keep the old
    // rows.
    roleBaseDatas.Clear();
    kColumns.Read(text, [this](Role& role) {
        // The first row with an id wins. Hidden roles aren't stored at all, so they stay absent
        // until the table is read again.
        if (!IsHidden(role)) roleBaseDatas.InsertIfAbsent(static_cast<uint32_t>(role.id), role);
    });
}

// Neither tests IsHidden nor calls CheckState. Callers that need either must do it themselves.
const RoleBaseData* BaseDataConfig::Find(uint32_t roleID, std::string_view complaint) const {
    const Role* role = roleBaseDatas.Find(roleID);
    if (!role) Debug::LogErrorFormat(complaint, roleID);
    return role;
}

// Logs nothing, so a caller that needs a message must write it. An unknown role and a hidden one
// look the same to it.
const RoleBaseData* BaseDataConfig::GetConfigData(uint32_t roleID) const {
    CheckState();
    const Role* role = roleBaseDatas.Find(roleID);
    return role && !IsHidden(*role) ? role : nullptr;
}

// Returns 0 both for an unknown role and for an attribute the role lacks, but logs only the first
// case.
uint32_t BaseDataConfig::GetAttrValue(uint32_t roleID, uint32_t attrId) const {
    CheckState();
    const Role* role = Find(roleID, "No base data for role id:{0}");
    const uint32_t* value = role ? role->attrs.Find(attrId) : nullptr;
    return value ? *value : 0;
}

// Returns 0 for an unknown role, without logging.
int32_t BaseDataConfig::GetPosition(uint32_t roleID) const {
    CheckState();
    const Role* role = roleBaseDatas.Find(roleID);
    return role ? role->position : 0;
}

uint32_t BaseDataConfig::GetPlayerSpecilTalnetAttr(uint32_t roleID) const {
    const Role* role = roleBaseDatas.Find(roleID);
    return role ? role->special_attr : 0;
}

// An unknown role gets a talent value of one, and GetIntTalent likewise returns 1.
IM::Number BaseDataConfig::GetTalent(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, kNoRoleError);
    return role ? role->talent_value : IM::Number::one;
}

int32_t BaseDataConfig::GetIntTalent(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, kNoRoleError);
    return role ? role->talent : 1;
}

uint32_t BaseDataConfig::GetRecruitIdByID(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, kNoRoleError);
    return role ? role->recruit_output_id : 0;
}

uint32_t BaseDataConfig::GetRecruitValueByID(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, "不存在ID：{0}对应的角色,  from 配置文件[RoleBase]");
    return role ? role->recruit_output_value : 0;
}

const std::string& BaseDataConfig::GetIcon(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, kNoRoleError);
    return role ? role->icon : kNoText;
}

const std::string& BaseDataConfig::GetIntro(uint32_t roleID) const {
    CheckState();
    const Role* role = roleBaseDatas.Find(roleID);
    return role ? role->intro : kNoText;
}

const std::string& BaseDataConfig::GetPlayerEffectByID(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, kNoRoleEffectError);
    return role ? role->display_effect : kNoText;
}

// Returns nullptr also for a role without sounds, so a list that is returned has at least one
// entry. The animation getters differ: they return nullptr only for an unknown role, and their
// lists can be empty.
const std::vector<std::string>* BaseDataConfig::GetPlayerSoundByID(uint32_t roleID) const {
    CheckState();
    const Role* role = Find(roleID, kNoRoleDataError);
    return role && !role->player_sound.empty() ? &role->player_sound : nullptr;
}

const std::vector<AnimationSequence>* BaseDataConfig::GetPlayerMvpAnimation(uint32_t roleID) const {
    const Role* role = Find(roleID, "Not Role In BaseData : {0},  from 配置文件[RoleBase]");
    return role ? &role->mvpAnimation : nullptr;
}

const std::vector<AnimationSequence>* BaseDataConfig::GetPlayerDisplayAnimation(uint32_t roleID) const {
    const Role* role = Find(roleID, "Not Role In BaseData : {0} , from 配置文件[RoleBase]");
    return role ? &role->displayAnimation : nullptr;
}

const std::vector<AnimationSequence>* BaseDataConfig::GetOnStageAni(uint32_t roleID) const {
    const Role* role = Find(roleID, "Not Role In BaseData : {0} , from 配置文件[RoleBase]");
    return role ? &role->onStageAni : nullptr;
}

const std::vector<AnimationSequence>* BaseDataConfig::GetDownStageAni(uint32_t roleID) const {
    const Role* role = Find(roleID, "Not Role In BaseData : {0} , from 配置文件[RoleBase]");
    return role ? &role->downStageAni : nullptr;
}

// The pointers lead into roleBaseDatas and must not be kept across another reading of the table.
std::vector<const RoleBaseData*> BaseDataConfig::GetConfig() const {
    CheckState();
    std::vector<const Role*> roles;
    for (const auto& [_, role] : roleBaseDatas) {
        if (!IsHidden(role)) roles.push_back(&role);
    }
    if (roles.empty()) Debug::LogError("获取到的tempList中没有元素, from 配置文件[RoleBase]");
    return roles;
}

// Has the same order and the same roles as GetConfig, so hidden roles are left out and an empty
// roster is logged there.
std::vector<std::string> BaseDataConfig::GetIconList() const {
    std::vector<std::string> icons;
    for (const Role* role : GetConfig()) icons.push_back(role->icon);
    return icons;
}

// `limitTime` is compared with the stored start, which is already a day early. A role without a
// start time has 0 and so passes any limit from 0 up. Only roles whose display is exactly 1 are
// listed.
std::vector<uint32_t> BaseDataConfig::GetRoleIdList(int64_t limitTime) const {
    std::vector<uint32_t> ids;
    for (const auto& [id, role] : roleBaseDatas) {
        if (role.display == 1 && role.startTime <= limitTime) ids.push_back(id);
    }
    if (ids.empty()) Debug::LogError("获取到的idList中没有元素, from 配置文件[RoleBase]");
    return ids;
}

// Scans all roles and returns the first match, so if roles share an icon, the order of the map
// decides. Returns 0 if none has it.
uint32_t BaseDataConfig::GetIDByIcon(std::string_view icon) const {
    CheckState();
    for (const auto& [id, role] : roleBaseDatas) {
        if (role.icon == icon) return id;
    }
    return 0;
}

}  // namespace hc
