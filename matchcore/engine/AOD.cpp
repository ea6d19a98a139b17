/*
 * Rates opponents by their distance from the owner and their angle to his line to the basket.
 * GameUpdate stores one rating per rival, and the other getters read these stored values, so they
 * show the state of the last update.
 */
#include "matchcore/engine/AOD.h"

#include "base/ProfileTool.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

constexpr IM::Number circleDefenseRadius = IM::Number::FromInt(1);
constexpr IM::Number bestDefenseRadius = IM::Number::Parts(1, 500);
constexpr IM::Number validDefenseRadius = IM::Number::FromInt(2);

}  // namespace

void AOD::GameUpdate(IM::Number deltaTime) {
    // Without a direct opponent, the ratings stay as they were, but m_zone returns eInvalid.
    if (!owner.m_defenseTarget) return;
    for (const Player* rival : *owner.m_defenseTarget->m_team) {
        // Player indexes must be 0 to 5, because m_zones has six entries.
        m_zones[static_cast<size_t>(rival->index)] = GetStateByPos(rival, IM::Number::zero, IM::Number::zero);
    }
}

AOD::Zone AOD::GetStateByPlayer(const Player* other) const {
    return m_zones[static_cast<size_t>(other->index)];
}

AOD::Zone AOD::m_zone() const {
    return owner.m_defenseTarget ? GetStateByPlayer(owner.m_defenseTarget) : Zone::eInvalid;
}

AOD::Zone AOD::GetStateByPos(const Player* defender, IM::Number devAngle, IM::Number devDist) const {
    const ProfileTool section("PlayerAOD.GetStateByPos");
    if (!owner.match || !owner.match->mCurScene) return Zone::eInvalid;
    // A devDist of 0.1 turns a distance of 2 into 1.8.
    const IM::Number dist = owner.GetDistToOther(defender) * (IM::Number::one - devDist);
    if (dist >= validDefenseRadius) return Zone::eInvalid;
    // This close, the angle no longer matters, only whether the defender is on the basket's side.
    if (dist <= circleDefenseRadius) {
        const IM::Number side = IM::Vector3::Dot(defender->position() - owner.position(), owner.dirToBasket);
        return side > IM::Number::zero ? Zone::eBest : Zone::eValid;
    }
    const IM::Number offLine =
        IM::Vector3::AngleNormalized(owner.GetDirToOther(defender), owner.dirToBasket) * (IM::Number::one - devAngle);
    // `angle` is the full cone, so 45 allows 22.5 degrees to either side.
    if (offLine > angle * IM::Number::half) return Zone::eInvalid;
    return dist > bestDefenseRadius ? Zone::eValid : Zone::eBest;
}

}  // namespace hc
