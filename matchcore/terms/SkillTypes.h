// The vocabulary of the skill tables. Their cells hold these numbers, and special parameters also these names.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class SkillType : int32_t {
    PASSIVE,
    ACTIVE,
};
HC_ENUM_NAMES(SkillType, PASSIVE, ACTIVE)

// SPEC replaces a basic skill.
enum class SkillSubType : int32_t {
    SPEC,
    BASIC,
    NORMAL,
};
HC_ENUM_NAMES(SkillSubType, SPEC, BASIC, NORMAL)

// Only scripts ask for it.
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

// What a skill level may set beside its attributes.
enum class SkillSpecParam : int32_t {
    eShoot_antiBlock = 1,
    eShoot_rate,
    eLayup_antiBlock,
    eLayup_rate,
    eLayup_dist_min,
    eLayup_dist_max,
    eDunk_antiBlock,
    eDunk_rate,
    eDunk_dist_min,
    eDunk_dist_max,
    ePass_speed,
    ePass_dist_min,
    ePass_dist_max,
    eInterception_dist,
    eInterception_way,
    eRebound_dist,
    eRebound_height,
    eBlock_rate,
    eBlock_back_dist,
    eBlock_front_dist,
    eBlock_stun_rate,
    eBlock_passBall_min,
    eBlock_passBall_max,
    eBodyThrowCatch_dist,
    eBodyThrowCatch_rate,
    eSteal_rate,
    eSteal_dist,
    eSteal_get_ball_rate,
    eCrossOver_crossed_falldown_rate,
    eCrossOver_crosser_falldown_rate,
    ePickAndRoll_range,
    eDefendCrossOver_get_ball_rate = 34,
    eDefendCrossOver_rate,
    eInterception_get_ball_rate,
    eSteal_back_dist,
    eShoot_rate_far,
    eShoot_rate_middle,
    eShoot_rate_near,
    eShoot_rate_far_open = 45,
    eShoot_rate_middle_open,
    eShoot_rate_near_open,
    eBack_down_rate,
    eFollowingDunk_angle,
    eFollowingDunk_forwardAngle,
    eFollowingDunk_radius,
    eFollowingDunk_thresholdHeight,
    ePass_defender,
    ePass_type,
    ePass_face_to_target,
    ePass_height,
    eDisturb_male,
    eAnti_disturb_male,
    eDisturb_female,
    eAnti_disturb_female,
    eBoxoutTurnRound_minAngle,
    eBoxoutTurnRound_maxAngle,
    eReboundingBall_minHeight,
    eReboundingBall_maxHeight,
    eReboundingball_maxRadius,
    eReboundingBall_maxTimes,
    eRunSpeed,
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
