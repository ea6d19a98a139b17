/*
 * Checks the match phase and the mode first, then the input, and lets the idle clock run only
 * after that. inTakeOver records that the computer was given control here, so returning input
 * switches the AI off only after such a takeover.
 */
#include "matchcore/ai/IdleTakeOver.h"

#include "base/Debug.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/Debugger.h"

namespace hc {

using IM::Number;

void IdleTakeOver::Update(Player& player, const TurnInput& input, Number deltaTime) {
    constexpr Number MAX_UNCONTROL_TIME = Number::half;
    GameMatch& match = *player.match;
    if (match.curState() != MatchStateType::ePlaying) {
        *this = {};
        return;
    }
    if (!match.EnableTakeOver()) {
        inTakeOver = false;
        return;
    }
    AISystem* brain = player.m_aiMgr.get();
    const bool isAIOn = Debugger::Instance().EnableAI;
    // No command at all also counts as control, so a person who touches nothing keeps the clock at
    // zero.
    const bool isControlled = input.dir != InputDirection::None || input.cmd == Command::None;
    if (isControlled) {
        uncontrolTime = Number::zero;
        if (inTakeOver) {
            inTakeOver = false;
            Debug::Log("InputDispatcher, Resume.");
            if (brain && brain->m_enable()) brain->set_m_enable(false);
        }
        return;
    }
    const UBasketball* ball = match.mCurScene->mBall();
    const bool isPassedTo =
        ball && ball->m_catcher == &player &&
        (ball->m_ballState() == BallState::eUseBall_Pass || ball->m_ballState() == BallState::eUseBall_Alleyoop);
    // A pass pauses the clock without resetting it: 0.4 s before the pass is still 0.4 s after it.
    if (!isPassedTo) uncontrolTime += deltaTime;
    if (inTakeOver) {
        // Switches the AI back on if it was disabled during the takeover.
        if (isAIOn && brain && !brain->m_enable()) brain->set_m_enable(true);
    } else if (uncontrolTime > MAX_UNCONTROL_TIME) {
        inTakeOver = true;
        Debug::Log("InputDispatcher, Take over.");
        if (brain) brain->set_m_enable(isAIOn);
    }
}

}  // namespace hc
