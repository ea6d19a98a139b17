/*
 * Folds the state of play into one 64-bit number, value by value, so the order of the calls is
 * part of the result.
 */
#include "matchcore/engine/MatchDigest.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

// The cast to unsigned keeps a negative value from filling the upper half: -1 changes only the low
// 32 bits. The product wraps at 64 bits, and the shift then mixes its upper half into the lower.
void MatchDigest::Add(int32_t value) {
    m_value = (m_value ^ static_cast<uint32_t>(value)) * 0x100000001b3;
    m_value ^= m_value >> 32;
}

void MatchDigest::Fold(const GameMatch& match) {
    const auto addVector = [this](const IM::Vector3& v) {
        Add(v.x.raw);
        Add(v.y.raw);
        Add(v.z.raw);
    };
    Add(static_cast<int32_t>(match.curState()));
    Add(match.m_homeScore());
    Add(match.m_awayScore());
    Add(match.m_gameTime->remainingTime.raw);
    Add(match.m_gameTime->m_count24Time().raw);
    Add(match.m_random->curState());
    for (const Player* player : *match.playerMgr) {
        addVector(player->position());
        const IM::Quaternion& rotation = player->rotation();
        addVector({rotation.x, rotation.y, rotation.z});
        Add(rotation.w.raw);
        const PlayerState* state = player->m_StateMachine->m_curState();
        // A missing state adds 0 instead of nothing, so each player contributes equally many
        // values.
        Add(state ? static_cast<int32_t>(state->m_eState) : 0);
    }
    for (const auto& ball : match.mCurScene->balls) {
        addVector(ball->position());
        addVector(ball->curVel);
        Add(static_cast<int32_t>(ball->m_ballState()));
    }
}

}  // namespace hc
