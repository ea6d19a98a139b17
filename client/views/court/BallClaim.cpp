/*
 * Predicts which player will get or block the ball next, when, and where his hand will then be.
 * For each player, the current state is looked up in a table of key frames, and WillHave() checks
 * whether the engine has given him the ball. The time to the key frame is then rounded up to a
 * simulation step, and the earliest claim wins.
 */
#include "client/views/court/BallClaim.h"

#include <algorithm>
#include <cmath>

#include "client/views/ViewSpace.h"
#include "matchcore/actions/Block.h"
#include "matchcore/actions/Pickup.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/KeyFrameNames.h"

namespace hc {

namespace {

struct Moment {
    PlayerStateType state;
    Name key;
    // Differs from `state` for eBodyThrowCatch, whose key frame is found under eCatch.
    PlayerStateType family;  // the state type with which Player::GetAnimKeyFrameTime() finds the key frame
    float reach = 0;
    bool isOneHanded = false;
};

const Moment* MomentOf(PlayerStateType state) {
    using enum PlayerStateType;
    constexpr float kStoop = 0.4f, kStretch = 0.5f;
    static const Moment kMoments[] = {{eRebound, kOnRebound, eRebound},
                                      {eReboundingBall, kOnRebound, eReboundingBall, 0, true},
                                      {eFollowingDunk, kOnCatchBall, eFollowingDunk},
                                      {ePickup, kOnPickUp, ePickup, kStoop},
                                      {eBodyThrowCatch, kOnCatch, eCatch},
                                      {eBlock, kOnBlock, eBlock, kStretch, true}};
    // Other states give nullptr, and FindClaim() then skips the player.
    const auto found = std::ranges::find(kMoments, state, &Moment::state);
    return found == std::end(kMoments) ? nullptr : found;
}

bool WillHave(const UBasketball& ball, const Player& player, const PlayerState& state) {
    // Both the player's state and the ball must record the block as successful.
    if (const auto* const block = dynamic_cast<const PlayerState_Block*>(&state)) {
        return block->m_success && ball.m_bBlockSuccess;
    }
    // Doesn't check `m_picker` for a pick-up, because the end of another player's pick-up clears it. This player still
    // gets the ball.
    const auto* const pickup = dynamic_cast<const PlayerState_Pickup*>(&state);
    return pickup ? pickup->m_ballToPickup == &ball && !ball.m_owner() : ball.m_picker == &player;
}

}  // namespace

std::optional<BallClaim> FindClaim(const UBasketball& ball, const std::optional<BallClaim>& before) {
    std::optional<BallClaim> first;
    for (const Player* player : *ball.match.playerMgr) {
        const PlayerState* const state = player->m_StateMachine->m_curState();
        const Moment* const moment = state ? MomentOf(state->m_eState) : nullptr;
        // A claim from the last frame skips WillHave(), but lasts only while the player is still
        // in the same state object.
        if (!moment || !((before && before->state == state) || WillHave(ball, *player, *state))) continue;
        const IM::Number time = player->GetAnimKeyFrameTime(moment->family, state->m_curAction, moment->key);
        // Once the key frame has passed, the claim ends, even one carried over from the last
        // frame.
        if (time < state->m_time) continue;
        // The engine lets the player get or block the ball in the first simulation step after the key frame.
        const float turn = ToFloat(ball.match.deltaTime);
        // With steps of 0.05 seconds, 0.12 seconds to the key frame become 0.15. At the key frame
        // itself, one whole step is left.
        const float seconds = (std::floor(ToFloat(time - state->m_time) / turn) + 1) * turn;
        // If two claims have equal times, the player who comes first in the player manager keeps
        // his.
        if (first && first->seconds <= seconds) continue;
        IM::Vector3 hand;
        AnimationManager& clips = *player->animMgr;
        clips.GetWorldNodePos(SampleNode::Ball, clips.GetPlayInfo(state->m_curAction), time, hand);
        first = BallClaim{state, seconds, ToStage(hand), moment->reach, moment->isOneHanded};
    }
    return first;
}

}  // namespace hc
