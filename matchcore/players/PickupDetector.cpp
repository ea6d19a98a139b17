/*
 * Compares loose balls with heights sampled from the player's own pick-up clips, and starts the
 * pick-up state for the first ball within reach. The constructor samples the heights once, Touches
 * uses them to test a ball and choose a clip, and PickUp hands both to the state.
 * Player::GameUpdate runs Update before it sets m_enable again, so the flag comes from an earlier
 * moment and Touches checks the player's condition itself.
 */
#include "matchcore/players/PickupDetector.h"

#include "base/Debug.h"
#include "matchcore/actions/Pickup.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/LoseBallSimulator.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

PickupDetector::PickupDetector(Player& owner) : m_owner(owner) {
    using enum core::AnimType;
    const PlayerState* pickup = owner.m_StateMachine->GetState(PlayerStateType::ePickup);
    size_t level = 0;
    // The order of the keys fixes the meaning of the levels: Touches takes level 0 as the upper
    // limit of reach and expects levels 1 and 2 to be lower.
    for (const core::AnimType key : {B_TYPE_0, B_TYPE_1, B_TYPE_2, B_TYPE_3}) {
        Number& height = m_heightLvl[level++];
        const Name clip = pickup->clipOf(key);
        const AnimAttr* attr = owner.m_animAttributes.GetAnimAttrById(PlayerStateType::ePickup, clip);
        const KeyFrame* frame = attr ? attr->GetKeyFrame(kOnPickUp) : nullptr;
        // A missing clip or key frame is only logged, and its level stays at zero.
        if (!attr) {
            Debug::LogErrorFormat("Unable to get anim:{0}", clip);
        } else if (!frame) {
            Debug::LogErrorFormat("Unable to get anim key OnPickUp in anim:{0}", clip);
        } else {
            Vector3 ball;
            // The height that counts is that of the ball's node at the moment when the clip grasps
            // it.
            owner.GetNodePosition(SampleNode::Ball, clip, frame->TimeAt(owner.animMgr->GetFrameRate(clip)), ball);
            height = ball.y;
        }
    }
}

void PickupDetector::Update(Number fDeltTime) {
    if (!m_enable) return;
    for (const auto& ball : m_owner.match->mCurScene->balls) {
        core::AnimType key = core::AnimType::B_TYPE_0;
        if (!Touches(*ball, fDeltTime, key)) continue;
        PickUp(*ball, key);
        return;
    }
}

bool PickupDetector::Touches(const UBasketball& ball, Number fDeltTime, core::AnimType& key) const {
    using enum core::AnimType;
    constexpr Number kReach = Number::Parts(0, 650);
    const bool isLoose = ball.m_ballState() == BallState::eLoseBall || ball.m_ballState() == BallState::eRebound;
    // A ball with a picker is already claimed, so a second player can't start to pick it up.
    if (!isLoose || !ball.m_pickable || ball.m_picker || ball.m_owner() || m_owner.m_bWithBall()) return false;
    if (!m_owner.m_enableAction() || !m_owner.m_enableMovement || m_owner.m_alwaysForbiddenPickup) return false;
    const PlayerStateMachine& states = *m_owner.m_StateMachine;
    // The state is tested again, because it may have changed since m_enable was set.
    if (!states.IsIn(PlayerStateType::eStand) && !states.IsIn(PlayerStateType::eRun) &&
        !states.IsIn(PlayerStateType::eRush) && !states.IsIn(PlayerStateType::eDefense) &&
        !states.IsIn(PlayerStateType::eBlocked)) {
        return false;
    }
    // Where the ball will be at the end of this update.
    const Vector3 next = ball.PredictLoose(fDeltTime - m_owner.match->deltaTime, fDeltTime);
    if (MatchUtils::HorizonalDistance(m_owner.position(), next) > kReach || next.y > m_heightLvl[0]) return false;
    // With levels of 1.5, 1.0 and 0.5 m, a ball at 1.2 m gives B_TYPE_0 and one at 0.7 m gives
    // B_TYPE_1. At 0.3 m, chance decides between B_TYPE_2 and B_TYPE_3. Above 1.5 m it is out of
    // reach.
    if (next.y > m_heightLvl[1]) {
        key = B_TYPE_0;
    } else if (next.y > m_heightLvl[2]) {
        key = B_TYPE_1;
    } else {
        // Low balls are sometimes flipped up with the foot, mostly by guards.
        const Number value = m_owner.match->m_random->value();
        const core::PositionType position = m_owner.m_position;
        const bool isForward = position == core::PositionType::PT_PF || position == core::PositionType::PT_SF;
        const Number rate = Number::Parts(0, isForward ? 500 : position == core::PositionType::PT_C ? 300 : 800);
        key = value < rate ? B_TYPE_3 : B_TYPE_2;
    }
    return true;
}

void PickupDetector::PickUp(UBasketball& ball, core::AnimType key) {
    auto* pickup = m_owner.m_StateMachine->GetState<PlayerState_Pickup>(PlayerStateType::ePickup);
    if (!pickup) return;
    // The state needs its clip and ball before it starts, so both are set ahead of the switch.
    pickup->m_animType = key;
    pickup->m_ballToPickup = &ball;
    ball.m_picker = &m_owner;
    // Only the flip with the foot goes through SetState. The other clips go through
    // SetParallalState.
    if (key == core::AnimType::B_TYPE_3) {
        m_owner.m_StateMachine->SetState(PlayerStateType::ePickup);
    } else {
        m_owner.m_StateMachine->SetParallalState(PlayerStateType::ePickup);
    }
}

}  // namespace hc
