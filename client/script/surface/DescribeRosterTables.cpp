// Registers the match's tables for roles: their attributes, appearance and clothes.
#include "base/ClassInfo.h"
#include "client/script/DescribeScript.h"
#include "matchcore/config/AttrData.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BadgeAttrConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/RoleShapeConfig.h"

namespace hc {

namespace {

// A table's record type is registered ahead of the table, here and in the two functions below. The
// strings in braces name a function's parameters in order and leave out the object that it is
// called on: the lambda that takes a table and an id is registered with {"id"} alone.
// Constructor<>() registers construction without arguments; the records that scripts may create
// have it, and the tables don't.
void DescribeAttributes() {
    ClassInfo::DescribeEnum<AttributeType>("AttributeType");
    ClassInfo::Describe<AttrData>("AttrData")
        .HC_MEMBERS(AttrData, level, quality, bias, talent, fightingCapacity, skills, attrs)
        .Constructor<>();
    ClassInfo::Describe<AttrNameData>("AttrNameData")
        .Constructor<>()
        .HC_MEMBERS(AttrNameData, id, type, symbol, name, display, new_type, max_point, sort, intro, relation_attr);
    // ConfigBase is given as the base of this table, as it is for each table in this file.
    // GetAttrName is registered twice under one name, once for a uint32_t id and once for a Name
    // symbol. Both need a lambda, because &AttrNameConfig::GetAttrName alone can't say which
    // overload is meant, while the call inside each lambda settles it by the type of its argument.
    // GetAttrNameById has a name of its own, so its address can be given directly.
    ClassInfo::Describe<AttrNameConfig, ConfigBase>("AttrNameConfig")
        .HC_MEMBERS(AttrNameConfig, AttrNameDatas)
        .Function<&AttrNameConfig::GetAttrNameDataById>("GetAttrNameDataById", {"id"})
        .Function<&AttrNameConfig::GetAttrData>("GetAttrData", {"symbol"})
        .Function("GetAttrName", [](const AttrNameConfig& table, uint32_t id) { return table.GetAttrName(id); }, {"id"})
        .Function<&AttrNameConfig::GetAttrNameById>("GetAttrNameById", {"id"})
        .Function("GetAttrName", [](const AttrNameConfig& table, Name symbol) { return table.GetAttrName(symbol); },
                  {"symbol"})
        .Function<&AttrNameConfig::GetAttrSymbol>("GetAttrSymbol", {"id"})
        .Function<&AttrNameConfig::GetIdByName>("GetIdByName", {"name"})
        .Function<&AttrNameConfig::GetTypeBySymbolById>("GetTypeBySymbolById", {"attrId"})
        .Function<&AttrNameConfig::GetTypeBySymbol>("GetTypeBySymbol", {"symbol"})
        .Function<&AttrNameConfig::GetMaxPointByID>("GetMaxPointByID", {"id"})
        .Function<&AttrNameConfig::isHide>("isHide", {"skillID"})
        .Function<&AttrNameConfig::GetDataByType>("GetDataByType", {"newType"});
    // HC_FUNCTIONS takes bare function names, so GetAddAttrs is registered without names for its
    // parameters. Function is the form to use where they should be named, as for GetBaseConfig
    // below.
    ClassInfo::Describe<BadgeAttrBaseConfig>("BadgeAttrBaseConfig")
        .Constructor<>()
        .HC_MEMBERS(BadgeAttrBaseConfig, id, name, weight, addAttr, levelAddAttr, icon)
        .HC_FUNCTIONS(BadgeAttrBaseConfig, GetAddAttrs);
    ClassInfo::Describe<BadgeAttrConfig, ConfigBase>("BadgeAttrConfig")
        .HC_MEMBERS(BadgeAttrConfig, allConfig)
        .Function<&BadgeAttrConfig::GetBaseConfig>("GetBaseConfig", {"badgeId"});
}

void DescribeRoles() {
    using cfg::core::NPCConfig;
    ClassInfo::Describe<AnimationSequence>("AnimationSequence").HC_MEMBERS(AnimationSequence, first, others);
    // Members are listed by hand, so a field added to RoleBaseData stays unknown to scripts until
    // it is added here too. name and goodAt are getters and stand apart from the plain members
    // nameKey and goodAtKey, which give a script the stored keys.
    ClassInfo::Describe<RoleBaseData>("RoleBaseData")
        .Constructor<>()
        .HC_MEMBERS(RoleBaseData, id, display, bias, position, gender, bodyType, shape, nameKey, goodAtKey, intro,
                    specialityInfo, icon, icon_bust, icon_bg, iconRect, icon_paint, normal_fashion, init_star,
                    authorised, proficiency, ability, init_existed, startTime, open_appraisal, talent, talent_value,
                    special_attr, special_skill, training_slots, training_skill_all, hiding_skills, training_skill_show,
                    training_skill_level, special_skills, attrs, attrs_symbol, attrs_main, recommendedAttrID,
                    open_shoot_rate, recruit_consume, recruit_consume_string, recruit_output_id, recruit_output_value,
                    access_way, StrategyLink, goal_pose, displayAnimation, mvpAnimation, onStageAni, downStageAni,
                    display_effect, player_sound, match_msg_ids, ShareAtlas, SharePic, video)
        .HC_GETTERS(RoleBaseData, name, goodAt)
        .HC_FUNCTIONS(RoleBaseData, GetTrainingSkill, GetTrainingSkillLevel, IsMainAttrsContain,
                      GetRecommendedIDByIndex);
    // Function gives the C++ method and the script's name separately, so a method can be renamed
    // in C++ while its string, and with it each script that calls it, stays as it is. HC_FUNCTIONS
    // uses one word for both, so renaming GetConfig or GetIconList would change what scripts must
    // call. The strings are matched to nothing at compile time: a change of spelling in one of
    // them still builds.
    ClassInfo::Describe<BaseDataConfig, ConfigBase>("BaseDataConfig")
        .HC_MEMBERS(BaseDataConfig, roleBaseDatas)
        .HC_FUNCTIONS(BaseDataConfig, GetConfig, GetIconList)
        .Function<&BaseDataConfig::GetConfigData>("GetConfigData", {"roleID"})
        .Function<&BaseDataConfig::GetConfigDataAppraisalServer>("GetConfigDataAppraisalServer", {"roleID"})
        .Function<&BaseDataConfig::GetAttrValue>("GetAttrValue", {"roleId", "attrid"})
        .Function<&BaseDataConfig::GetPosition>("GetPosition", {"roleID"})
        .Function<&BaseDataConfig::GetPlayerSpecilTalnetAttr>("GetPlayerSpecilTalnetAttr", {"roleID"})
        .Function<&BaseDataConfig::GetTalent>("GetTalent", {"roleID"})
        .Function<&BaseDataConfig::GetIntTalent>("GetIntTalent", {"roleID"})
        .Function<&BaseDataConfig::GetRecruitIdByID>("GetRecruitIdByID", {"roleID"})
        .Function<&BaseDataConfig::GetRecruitValueByID>("GetRecruitValueByID", {"roleID"})
        .Function<&BaseDataConfig::GetIcon>("GetIcon", {"roleID"})
        .Function<&BaseDataConfig::GetIntro>("GetIntro", {"roleID"})
        .Function<&BaseDataConfig::GetPlayerEffectByID>("GetPlayerEffectByID", {"roleID"})
        .Function<&BaseDataConfig::GetPlayerSoundByID>("GetPlayerSoundByID", {"roleID"})
        .Function<&BaseDataConfig::GetPlayerMvpAnimation>("GetPlayerMvpAnimation", {"roleID"})
        .Function<&BaseDataConfig::GetPlayerDisplayAnimation>("GetPlayerDisplayAnimation", {"roleID"})
        .Function<&BaseDataConfig::GetOnStageAni>("GetOnStageAni", {"roleID"})
        .Function<&BaseDataConfig::GetDownStageAni>("GetDownStageAni", {"roleID"})
        .Function<&BaseDataConfig::GetRoleIdList>("GetRoleIdList", {"limitTime"})
        .Function<&BaseDataConfig::GetIDByIcon>("GetIDByIcon", {"icon"});
    // The string decides the name that scripts see, not the C++ type: cfg::core::NPCConfig goes by
    // a package name with dots, while the records around it go by their bare type names. Moving
    // the type to another namespace would leave the script's name alone.
    ClassInfo::Describe<NPCConfig>("zarn.proto.config.core.NPCConfig")
        .Constructor<>()
        .HC_MEMBERS(NPCConfig, npc_id, name, icon, level, quality, position, shape, aiid, skills, attrs, talent);
    ClassInfo::Describe<NPCproperty>("NPCproperty").HC_MEMBERS(NPCproperty, position, level, attrs);
    ClassInfo::Describe<PropertyModify>("PropertyModify").HC_MEMBERS(PropertyModify, basic, hedging);
    // ExistNPC is keyed by a name, where the lookups before it are keyed by an ID.
    // GetQualifyingNPCAttrData needs a level as well as an id, in that order.
    ClassInfo::Describe<NPCDataConfig, ConfigBase>("NPCDataConfig")
        .HC_MEMBERS(NPCDataConfig, NPCDatas, NPCAbility, attrs, TourNpcs, NPCmodify)
        .Function<&NPCDataConfig::GetConfigData>("GetConfigData", {"ID"})
        .Function<&NPCDataConfig::GetNPCAttrData>("GetNPCAttrData", {"npcid"})
        .Function<&NPCDataConfig::GetNpcAbility>("GetNpcAbility", {"ID"})
        .Function<&NPCDataConfig::GetShapeID>("GetShapeID", {"ID"})
        .Function<&NPCDataConfig::GetName>("GetName", {"ID"})
        .Function<&NPCDataConfig::GetIcon>("GetIcon", {"ID"})
        .Function<&NPCDataConfig::ExistNPC>("ExistNPC", {"name"})
        .Function<&NPCDataConfig::GetQualifyingNPCAttrData>("GetQualifyingNPCAttrData", {"id", "level"});
}

// Bodies come first, then shapes, then clothes. Each table has its own key, namely bodyId,
// roleShapeId and fashion_id, so an id from one group isn't valid as the key of another.
void DescribeLooks() {
    ClassInfo::DescribeEnum<eBodyPartName>("eBodyPartName");
    ClassInfo::Describe<BodyInfo>("BodyInfo")
        .Constructor<>()
        .HC_MEMBERS(BodyInfo, body_id, type_id, head_id, complexion, figure);
    ClassInfo::Describe<BodyInfoListConfig, ConfigBase>("BodyInfoListConfig")
        .HC_MEMBERS(BodyInfoListConfig, configs)
        .Function<&BodyInfoListConfig::GetConfig>("GetConfig", {"bodyId"});
    // SetBodyPart is registered beside the getters, so a script can change a RoleShape as well as
    // read it. As there is also a constructor, a script can build a shape of its own and needn't
    // start from one in RoleShapeConfig.
    ClassInfo::Describe<RoleShape>("RoleShape")
        .HC_MEMBERS(RoleShape, roleShapeId, height, BodyData)
        .HC_FUNCTIONS(RoleShape, SetBodyPart, GetBodyPart, GetBodyPartByInt, GetPartByFashionId, CopyBodyPart,
                      GetPartsArray, ToText)
        .Constructor<>();
    ClassInfo::Describe<RoleShapeConfig, ConfigBase>("RoleShapeConfig")
        .HC_MEMBERS(RoleShapeConfig, configs)
        .Function<&RoleShapeConfig::GetConfig>("GetConfig", {"roleShapeId"});
    ClassInfo::Describe<FashionMatch>("FashionMatch")
        .Constructor<>()
        .HC_MEMBERS(FashionMatch, body_type, shape_id, hide_id);
    ClassInfo::Describe<pointsFashionData>("pointsFashionData")
        .HC_MEMBERS(pointsFashionData, bodyType, bindName, resName, boneColliderList);
    // Animations and sounds can be reached in two ways: as members, such as displayAnimation and
    // displayAnimationAudio, and through functions, such as GetDisplayFashionAnimations and
    // GetDisplaySoundName. The effects, such as goalAnimationEffect, are registered as members
    // only.
    ClassInfo::Describe<FashionItem>("FashionItem")
        .Constructor<>()
        .HC_MEMBERS(FashionItem, fashion_id, fashion_matchs, belongRoles, pointsFashion, bindBoneName, displayAnimation,
                    mvpAnimation, downStageAnimation, goalAnimation, displayAnimationAudio, downStageAnimationAudio,
                    mvpAnimationAudio, goalAnimationAudio, goalAnimationEffect, downStageAnimationEffect,
                    mvpAnimationEffect, displayAnimationEffect)
        .HC_FUNCTIONS(FashionItem, GetDisplayFashionAnimations, GetDownStageFashionAnimations, GetMvpFashionAnimation,
                      GetGoalFashionAnimation, GetDisplaySoundName, GetDownStageSoundName, GetMvpSoundName,
                      GetGoalSoundName);
    ClassInfo::Describe<HidePart>("HidePart").HC_MEMBERS(HidePart, hide_id, part_id);
    ClassInfo::Describe<FashionAttr>("FashionAttr")
        .Constructor<>()
        .HC_MEMBERS(FashionAttr, attr_id, player_attr_id, player_attr_num);
    // The empty SplitAttrs keeps the name callable, so a script that calls it before it reads
    // attrs doesn't fail on a missing function. The lambda takes the record as const and returns
    // nothing, so add_attrs and attrs are the same after the call as before it.
    ClassInfo::Describe<FashionData>("FashionData")
        .Constructor<>()
        .HC_MEMBERS(FashionData, fashion_id, bind_ids, max_ids, reset_id, reset_num, add_attrs, attrs)
        .Function("SplitAttrs", [](const FashionData&) {});  // does nothing, since the table has already split them
    // The functions that find a pose or a goal sound take a gender beside the fashion_id, and
    // IsBelongRole takes a role_id, so for these the fashion alone isn't enough. GetFashionAttr is
    // keyed by attr_id and GetFashionData by fashion_id; the two kinds of id mustn't be mixed,
    // though both are passed as a single argument.
    ClassInfo::Describe<FashionConfig, ConfigBase>("FashionConfig")
        .HC_MEMBERS(FashionConfig, configs, mapHideParts, fashionAttrs, fashionDatas)
        .HC_FUNCTIONS(FashionConfig, GetRandomFashionAttr)
        .Function<&FashionConfig::GetConfig>("GetConfig", {"fashion_id"})
        .Function<&FashionConfig::IsBelongRole>("IsBelongRole", {"fashion_id", "role_id"})
        .Function<&FashionConfig::GetBelongRoles>("GetBelongRoles", {"fashion_id"})
        .Function<&FashionConfig::GetGoalAnimationPose>("GetGoalAnimationPose", {"fashion_id", "gender"})
        .Function<&FashionConfig::GetDisplayAnimationPose>("GetDisplayAnimationPose", {"fashion_id", "gender"})
        .Function<&FashionConfig::GetGoalAnimationAudioName>("GetGoalAnimationAudioName", {"fashion_id", "gender"})
        .Function<&FashionConfig::MappingPart>("MappingPart", {"hide_id"})
        .Function<&FashionConfig::GetFashionAttr>("GetFashionAttr", {"attr_id"})
        .Function<&FashionConfig::GetFashionData>("GetFashionData", {"fashion_id"})
        .Function<&FashionConfig::GetShap>("GetShap", {"shap_id"});
}

}  // namespace

// The three helpers are in an unnamed namespace, so other source files can reach them only through
// this function. A helper added above registers nothing until it is called here.
void DescribeRosterTables() {
    DescribeAttributes();
    DescribeRoles();
    DescribeLooks();
}

}  // namespace hc
