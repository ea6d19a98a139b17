/*
 * Turns the block frame of the clip's combo key frame into a time, remembers a pass command given
 * up to then, and makes it pending from that time on.
 */
#include "matchcore/actions/PassFromShot.h"

#include "base/Debug.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

using IM::Number;

void PassFromShot::Begin(const PlayerState& state) {
    const Player& player = state.m_player;
    const Name clip = state.m_curAction;
    const AnimAttr* attr = player.m_animAttributes.GetAnimAttrById(state.m_eState, clip);
    const auto* window = attr && state.HasComboFrames() ? attr->Get<KeyFrame_Combo>() : nullptr;
    if (!window) return;
    // Block frame 12 at 30 frames per second gives 0.4 seconds.
    eventPassTime = Number::FromInt(window->blockFrame) / player.animMgr->GetFrameRate(clip);
    Debug::LogFormat("Layup to pass event time:{0} action:{1}", eventPassTime, clip);
}

void PassFromShot::Update(const PlayerState& state, Number fDeltaTime) {
    Player& player = state.m_player;
    const Number time = state.clipTime() + fDeltaTime;
    SkillInstance* pending = player.m_toSkillInstance;
    if (pending && pending->skill->command() == Command::Pass && time <= eventPassTime) passSkillInstance = pending;
    // Overwrites the pending skill in each update, which drops other commands and holds back an
    // early pass. A pass given exactly at eventPassTime is stored and released in the same update.
    player.m_toSkillInstance = passSkillInstance && time >= eventPassTime ? passSkillInstance : nullptr;
}

bool PassFromShot::MayStillPass(const PlayerState& state) const {
    return state.clipTime() < eventPassTime;
}

}  // namespace hc
