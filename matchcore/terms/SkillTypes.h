// The enumerations of the skill tables. The tables contain the enumerators' numbers. The table AttrName also refers to
// special parameters by name.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class SkillType : int32_t {
    PASSIVE,
    ACTIVE,
};
HC_ENUM_NAMES(SkillType, PASSIVE, ACTIVE)

// The group of a skill. A skill of the group SPEC replaces a basic one.
enum class SkillSubType : int32_t {
    SPEC,
    BASIC,
    NORMAL,
};
HC_ENUM_NAMES(SkillSubType, SPEC, BASIC, NORMAL)

// The type of a skill that a shop sells. Only scripts use it.
enum class SkillExType : int32_t {
    NORMAL,
    GNORMAL,
    GSUB,
};
HC_ENUM_NAMES(SkillExType, NORMAL, GNORMAL, GSUB)

enum class SkillSpecParamOp : int32_t {
    eAdd,
    eMulti,
};
HC_ENUM_NAMES(SkillSpecParamOp, eAdd, eMulti)

// Special parameters, which a skill's level can set besides attributes. In a table cell, "27:1.6" sets the reach for
// steals to 1.6 metres, "26:0.8" adds 0.8 to the probability of a steal, and "26:0.8%" multiplies it by 0.8.
enum class SkillSpecParam : int32_t {
    eShoot_antiBlock = 1,
    eShoot_rate = 2,
    eLayup_antiBlock = 3,
    eLayup_rate = 4,
    eLayup_dist_min = 5,
    eLayup_dist_max = 6,
    eDunk_antiBlock = 7,
    eDunk_rate = 8,
    eDunk_dist_min = 9,
    eDunk_dist_max = 10,
    ePass_speed = 11,
    ePass_dist_min = 12,
    ePass_dist_max = 13,
    eInterception_dist = 14,
    eInterception_way = 15,
    eRebound_dist = 16,
    eRebound_height = 17,
    eBlock_rate = 18,
    eBlock_back_dist = 19,
    eBlock_front_dist = 20,
    eBlock_stun_rate = 21,
    eBlock_passBall_min = 22,
    eBlock_passBall_max = 23,
    eBodyThrowCatch_dist = 24,
    eBodyThrowCatch_rate = 25,
    eSteal_rate = 26,
    eSteal_dist = 27,
    eSteal_get_ball_rate = 28,
    eCrossOver_crossed_falldown_rate = 29,
    eCrossOver_crosser_falldown_rate = 30,
    ePickAndRoll_range = 31,
    eDefendCrossOver_get_ball_rate = 34,
    eDefendCrossOver_rate = 35,
    eInterception_get_ball_rate = 36,
    eSteal_back_dist = 37,
    eShoot_rate_far = 38,
    eShoot_rate_middle = 39,
    eShoot_rate_near = 40,
    eShoot_rate_far_open = 45,
    eShoot_rate_middle_open = 46,
    eShoot_rate_near_open = 47,
    eBack_down_rate = 48,
    eFollowingDunk_angle = 49,
    eFollowingDunk_forwardAngle = 50,
    eFollowingDunk_radius = 51,
    eFollowingDunk_thresholdHeight = 52,
    ePass_defender = 53,
    ePass_type = 54,
    ePass_face_to_target = 55,
    ePass_height = 56,
    eDisturb_male = 57,
    eAnti_disturb_male = 58,
    eDisturb_female = 59,
    eAnti_disturb_female = 60,
    eBoxoutTurnRound_minAngle = 61,
    eBoxoutTurnRound_maxAngle = 62,
    eReboundingBall_minHeight = 63,
    eReboundingBall_maxHeight = 64,
    eReboundingball_maxRadius = 65,
    eReboundingBall_maxTimes = 66,
    eRunSpeed = 67,
    eCount,
};
HC_ENUM_NAMES(SkillSpecParam, eShoot_antiBlock, eShoot_rate, eLayup_antiBlock, eLayup_rate, eLayup_dist_min,
              eLayup_dist_max, eDunk_antiBlock, eDunk_rate, eDunk_dist_min, eDunk_dist_max, ePass_speed, ePass_dist_min,
              ePass_dist_max, eInterception_dist, eInterception_way, eRebound_dist, eRebound_height, eBlock_rate,
              eBlock_back_dist, eBlock_front_dist, eBlock_stun_rate, eBlock_passBall_min, eBlock_passBall_max,
              eBodyThrowCatch_dist, eBodyThrowCatch_rate, eSteal_rate, eSteal_dist, eSteal_get_ball_rate,
              eCrossOver_crossed_falldown_rate, eCrossOver_crosser_falldown_rate, ePickAndRoll_range,
              eDefendCrossOver_get_ball_rate, eDefendCrossOver_rate, eInterception_get_ball_rate, eSteal_back_dist,
              eShoot_rate_far, eShoot_rate_middle, eShoot_rate_near, eShoot_rate_far_open, eShoot_rate_middle_open,
              eShoot_rate_near_open, eBack_down_rate, eFollowingDunk_angle, eFollowingDunk_forwardAngle,
              eFollowingDunk_radius, eFollowingDunk_thresholdHeight, ePass_defender, ePass_type, ePass_face_to_target,
              ePass_height, eDisturb_male, eAnti_disturb_male, eDisturb_female, eAnti_disturb_female,
              eBoxoutTurnRound_minAngle, eBoxoutTurnRound_maxAngle, eReboundingBall_minHeight,
              eReboundingBall_maxHeight, eReboundingball_maxRadius, eReboundingBall_maxTimes, eRunSpeed, eCount)

// Why a skill did not work, for the message on the screen.
enum class SkillFailReason : int32_t {
    Prob,
    InvalidDist,
    InvalidAngle,
    BadShootStrength,
    BadCShoot,
    BadPFShoot,
    BadSGRebound,
    BadPGRebound,
    TooEarly,
    TooLate,
    LongHolding,
    DoubleDribble,
    MidDisturb,
    HeavyDisturb,
    ValideDefend,
    BestDefend,
};
HC_ENUM_NAMES(SkillFailReason, Prob, InvalidDist, InvalidAngle, BadShootStrength, BadCShoot, BadPFShoot, BadSGRebound,
              BadPGRebound, TooEarly, TooLate, LongHolding, DoubleDribble, MidDisturb, HeavyDisturb, ValideDefend,
              BestDefend)

}  // namespace hc
