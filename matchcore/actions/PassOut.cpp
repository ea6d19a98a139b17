/*
 * Holds back a pass command until the block frame of a clip, like PassFromShot, but works from a
 * player and a state type instead of the state object.
 */
#include "matchcore/actions/PassOut.h"

#include "base/Debug.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

using IM::Number;

void PassOut::Begin(const Player& player, PlayerStateType state) {
    const Name clip = player.m_StateMachine->GetState(state)->m_curAction;
    const AnimAttr* attr = player.m_animAttributes.GetAnimAttrById(state, clip);
    const auto* window = attr ? attr->Get<KeyFrame_Combo>() : nullptr;
    // Without a combo key frame, eventPassTime keeps its earlier value.
    if (!window) return;
    eventPassTime = Number::FromInt(window->blockFrame) / player.animMgr->GetFrameRate(clip);
    Debug::LogFormat("Layup to pass event time:{0} action:{1}", eventPassTime, clip);
}

void PassOut::Update(Player& player, Number fDeltaTime) {
    const AnimationManager::PlayInfo* clip = player.animMgr->curPlayInfo();
    // With no clip playing, the time counts from zero, so only this frame's step is compared.
    const Number time = (clip ? clip->time : Number::zero) + fDeltaTime;
    SkillInstance* pending = player.m_toSkillInstance;
    if (pending && pending->skill->command() == Command::Pass && time <= eventPassTime) passSkillInstance = pending;
    // Until the time is reached, the pending skill is cleared in each update; passSkillInstance
    // keeps the early pass.
    player.m_toSkillInstance = passSkillInstance && time >= eventPassTime ? passSkillInstance : nullptr;
}

}  // namespace hc
