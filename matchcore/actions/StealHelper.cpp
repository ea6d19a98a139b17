/*
 * Works from two distances of a skill, one for stealing from the front and one for stealing from
 * behind. A back distance above zero makes the whole skill a back steal, and both the position
 * check and the place to stand then use that distance alone. StealAngleFilter() differs: it reads
 * the distance for the side on which the stealer stands now.
 */
#include "matchcore/actions/StealHelper.h"

#include "base/Debug.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// A quarter circle to either side still counts, so a stealer exactly beside the holder is in front
// of him.
bool IsInFrontOf(const Player& holder, const Player& stealer) {
    return Vector3::Angle(holder.forward(), holder.GetDirToOther(&stealer)) <= IM::Math::QTR_CIRCLE;
}

}  // namespace

Number StealHelper::GetStealDist(const Player& stealer, const SkillInstance* skill) {
    return stealer.GetSkillSpecValue(SkillSpecParam::eSteal_dist, skill);
}

Number StealHelper::GetBackStealDist(const Player& stealer, const SkillInstance* skill) {
    return stealer.GetSkillSpecValue(SkillSpecParam::eSteal_back_dist, skill);
}

bool StealHelper::StealAngleFilter(const UBasketball* ball, const Player& stealer, const SkillInstance* skill) {
    const Player* holder = ball ? ball->m_owner() : nullptr;
    if (!holder) return false;
    // A distance of zero marks a side from which the skill can't be used.
    const Number reach =
        IsInFrontOf(*holder, stealer) ? GetStealDist(stealer, skill) : GetBackStealDist(stealer, skill);
    return reach != Number::zero;
}

bool StealHelper::InStealPosition(Player& player, const UBasketball& ball, const SkillInstance* skill) {
    const bool isBackSteal = IsUseBackStealSkill(player, skill);
    const Number reach = isBackSteal ? GetBackStealDist(player, skill) : GetStealDist(player, skill);
    return InSuitablePostion(player, ball, reach, isBackSteal);
}

bool StealHelper::InSuitablePostion(Player& player, const UBasketball& ball, Number distThreshold, bool isBackSteal) {
    const Player* holder = ball.m_owner();
    if (!holder) return false;
    const auto fail = [&player](SkillFailReason reason) {
        player.match->Notify(&IGameMatchListener::OnSkillFailed, &player, Command::Steal, reason);
        return false;
    };
    const Number distance = player.GetDistToOther(holder);
    if (distance > distThreshold) {
        Debug::LogFormat("Steal distance: {0} greater than {1}", distance, distThreshold);
        // Reports only a near miss. With a reach of 2, a player at 2.5 causes a notification, but
        // one at 4 just gets false.
        return distance < Number::FromInt(3) ? fail(SkillFailReason::InvalidDist) : false;
    }
    // The order matters: a back steal passes on distance alone, and the failure is sent only if
    // both tests before it are false.
    return isBackSteal || IsInFrontOf(*holder, player) || fail(SkillFailReason::InvalidAngle);
}

Vector3 StealHelper::GetStealPosition(const Player& stealer, const Player& stealTarget, const SkillInstance* skill) {
    // The minus sign puts the place behind the target. If he stands at z = 5 and faces along +z, a
    // back distance of 1 gives z = 4.
    const Number along =
        IsUseBackStealSkill(stealer, skill) ? -GetBackStealDist(stealer, skill) : GetStealDist(stealer, skill);
    Vector3 place = stealTarget.position() + stealTarget.forward() * along;
    stealer.match->mCurScene->mGround->BoundInZone(place);
    return place;
}

}  // namespace hc
