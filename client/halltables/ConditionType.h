// The types of conditions that the tables of guides and of locked features use. A condition is about the account, such
// as its level, or about the screens of the hall. The tables contain the types as numbers.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class ConditionType : int32_t {
    None,
    CaptainLevel,
    CareerSectionComplete,
    CareerSectionUI,
    GuideModuleComplete,
    TaskComplete,
    CareerChapterUI,
    StarAwardReceive,
    SkillEquip,
    TattooEquip,
    TattooUpgrade,
    TrainingComplete,
    CreateStep,
    RoleAllTrainingQuality,
    CurCareerStar,
    SquadRoleHeadEquiped,
    AnyEquipmentUpgraded,
    TaskAwardReceived,
    AnyRoleAnyExercised,
    RoleCannotReset,
    NoExpGoods,
    RoleNotInSquad,
    AnyRoleImproved,
    AcquiringGoods,
    FailedAtSection,
    AnyRoleUpgraded,
    SkillOwned,
    SkillUpgraded,
    BadgeEquiped,
    LotteryFree,
    GuideRunning,
    BadgeSlotEquiped,
    RoleLevelAchieve,
    FirstRoleLevelAchieve,
};
HC_ENUM_NAMES(ConditionType, None, CaptainLevel, CareerSectionComplete, CareerSectionUI, GuideModuleComplete,
              TaskComplete, CareerChapterUI, StarAwardReceive, SkillEquip, TattooEquip, TattooUpgrade, TrainingComplete,
              CreateStep, RoleAllTrainingQuality, CurCareerStar, SquadRoleHeadEquiped, AnyEquipmentUpgraded,
              TaskAwardReceived, AnyRoleAnyExercised, RoleCannotReset, NoExpGoods, RoleNotInSquad, AnyRoleImproved,
              AcquiringGoods, FailedAtSection, AnyRoleUpgraded, SkillOwned, SkillUpgraded, BadgeEquiped, LotteryFree,
              GuideRunning, BadgeSlotEquiped, RoleLevelAchieve, FirstRoleLevelAchieve)

}  // namespace hc
