// The roster: the basketball players that a user can own, with their appearance, skills, attributes and prices. Ids up
// to 9999 are roles. Ids from 10001 on are computer players, which have their own table (NPCDataConfig).
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/AnimationSequence.h"
#include "matchcore/config/AttrData.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

struct RoleBaseData {
    int32_t id = 0;
    int32_t display = 1;  // 1: appears in lists of roles
    int32_t bias = 0;
    int32_t position = 0;  // core::PositionType
    int32_t gender = 0;    // core::GenderType
    int32_t bodyType = 0;  // core::BodyType
    int32_t shape = 0;     // id in the table RoleShape
    std::string nameKey, goodAtKey;
    std::string intro, specialityInfo;
    std::string icon, icon_bust, icon_bg, iconRect, icon_paint;
    std::string normal_fashion;
    int32_t init_star = 0;
    int32_t authorised = 0;
    int32_t proficiency = 0;
    int32_t ability = 0;
    int32_t init_existed = 0;     // level that a user needs to get the role
    int64_t startTime = 0;        // release time, in seconds since 1970: one day before the date in the table
    uint32_t open_appraisal = 1;  // 0: hidden from the reviewers of an app store (CoreConst::IsAppraisalServer)

    int32_t talent = 0;  // only for scripts, like talent_value; his talent in a match is special_attr
    IM::Number talent_value;
    uint32_t special_attr = 0;   // id of his talent in the table Talent
    uint32_t special_skill = 0;  // only for scripts; has no effect in a match
    std::vector<uint32_t> training_slots;
    std::vector<uint32_t> training_skill_all;   // the skills that he has in every match
    std::vector<uint32_t> hiding_skills;        // skills that he doesn't get, whatever other lists contain
    std::vector<uint32_t> training_skill_show;  // skills to show; training_skill_level has their levels
    std::vector<uint32_t> training_skill_level;
    std::vector<int32_t> special_skills;  // always empty: no file sets it

    AttrValues attrs;
    AttrValues attrs_symbol;  // the attributes with ids up to 999
    std::vector<uint32_t> attrs_main;
    std::vector<uint32_t> recommendedAttrID;
    std::array<IM::Number, 6> open_shoot_rate;  // factor for open shots, by core::Area; 0: the default factor

    OrderedMap<uint32_t, uint32_t> recruit_consume;  // price: amounts by goods id
    std::string recruit_consume_string;              // the price as a text instead, if the cell begins with "@"
    uint32_t recruit_output_id = 0;
    uint32_t recruit_output_value = 0;
    std::string access_way;
    std::string StrategyLink;

    std::vector<std::string> goal_pose;  // a pose, then the clips that follow it
    std::vector<AnimationSequence> displayAnimation, mvpAnimation, onStageAni, downStageAni;
    std::string display_effect;
    std::vector<std::string> player_sound;
    std::vector<uint32_t> match_msg_ids;
    std::string ShareAtlas, SharePic;
    std::string video;

    // Texts to show, translated from nameKey and goodAtKey.
    std::string name() const;
    std::string goodAt() const;

    const std::vector<uint32_t>& GetTrainingSkill() const { return training_skill_show; }
    const std::vector<uint32_t>& GetTrainingSkillLevel() const { return training_skill_level; }
    bool IsMainAttrsContain(uint32_t attrId) const;
    uint32_t GetRecommendedIDByIndex(int32_t index) const;  // 0 for an invalid index
};

class BaseDataConfig : public ConfigBase {
public:
    BaseDataConfig();

    // Returns nullptr for an unknown role. On a server for app store reviewers, also returns nullptr for a role that is
    // hidden from them.
    const RoleBaseData* GetConfigData(uint32_t roleID) const;
    const RoleBaseData* GetConfigDataAppraisalServer(uint32_t roleID) const { return GetConfigData(roleID); }

    // For an unknown role, these return 0, an empty text or nullptr, unless noted otherwise. Most also log an error.
    uint32_t GetAttrValue(uint32_t roleID, uint32_t attrId) const;
    int32_t GetPosition(uint32_t roleID) const;
    uint32_t GetPlayerSpecilTalnetAttr(uint32_t roleID) const;
    IM::Number GetTalent(uint32_t roleID) const;  // 1 for an unknown role
    int32_t GetIntTalent(uint32_t roleID) const;  // 1 for an unknown role
    uint32_t GetRecruitIdByID(uint32_t roleID) const;
    uint32_t GetRecruitValueByID(uint32_t roleID) const;
    const std::string& GetIcon(uint32_t roleID) const;
    const std::string& GetIntro(uint32_t roleID) const;
    const std::string& GetPlayerEffectByID(uint32_t roleID) const;
    const std::vector<std::string>* GetPlayerSoundByID(uint32_t roleID) const;
    const std::vector<AnimationSequence>* GetPlayerMvpAnimation(uint32_t roleID) const;
    const std::vector<AnimationSequence>* GetPlayerDisplayAnimation(uint32_t roleID) const;
    const std::vector<AnimationSequence>* GetOnStageAni(uint32_t roleID) const;
    const std::vector<AnimationSequence>* GetDownStageAni(uint32_t roleID) const;

    // Returns all roles in file order. On a server for app store reviewers, leaves out the roles that reviewers
    // mustn't see.
    std::vector<const RoleBaseData*> GetConfig() const;
    std::vector<std::string> GetIconList() const;
    // Returns the ids of the roles whose `display` is 1 and whose `startTime` isn't after `limitTime`.
    std::vector<uint32_t> GetRoleIdList(int64_t limitTime) const;
    uint32_t GetIDByIcon(std::string_view icon) const;  // 0 for an unknown icon

    OrderedMap<uint32_t, RoleBaseData> roleBaseDatas;

private:
    void ReadConfigTxt(std::string_view text);
    const RoleBaseData* Find(uint32_t roleID, std::string_view complaint) const;
};

}  // namespace hc
