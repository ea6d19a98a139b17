/*
 * Translates events of a player's match logic into calls to his effect system. Once registered as
 * a listener to the state machine and the player, it creates effects when a skill or sprint state
 * begins, drops them when the action is done, and passes on changes of buffs. It holds no effects
 * itself.
 */
#include "client/views/players/SkillView.h"

#include "client/views/players/PlayerView.h"
#include "client/views/players/SkillEffectSystem.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

std::string SkillView::name() const {
    return Format("SkillView({0})", _skillSystem.player);
}

// Each player adds one copy of every effect that his skills can show.
void SkillView::InitPreloadList(PreloadList& list) {
    for (const auto& instance : _skillSystem.instances()) {
        for (const SkillAction* action : instance->skill->actions) {
            for (const SkillEffectData* row : SkillEffectSystem::RowsOf(*action)) {
                list.InsertIfAbsent(SkillEffect::PathOf(*row), 1);
            }
        }
    }
}

void SkillView::RegisterListeners() {
    _skillSystem.player.m_StateMachine->AddListener(this, 0);
    _skillSystem.player.AddListener(this, 0);
}

// Has to mirror RegisterListeners(), as both lists were given a pointer to this object.
void SkillView::UnregisterListeners() {
    _skillSystem.player.m_StateMachine->RemoveListener(this);
    _skillSystem.player.RemoveListener(this);
}

void SkillView::OnEnterState(PlayerState* lastState, PlayerState* state) {
    if (const auto* const skill = dynamic_cast<const PlayerState_Skill*>(state)) {
        _playerView.m_skillEffectSystem()->GenerateEffects(skill->m_curExecSkill, skill->m_curAction);
        const auto* const rebound = dynamic_cast<const PlayerState_Rebound*>(state);
        // The order matters: GenerateEffects() has just added the rebound's effects, and a failed
        // rebound removes them before an update can show them. Effects waiting for a shot's result
        // stay.
        if (rebound && !rebound->m_success) _playerView.m_skillEffectSystem()->ClearEffects(false);
    } else if (state->m_eState == PlayerStateType::eRush) {
        // A player can sprint without a skill, but a sprint skill may add effects.
        const auto& sprints = _skillSystem.GetSkillList(Command::Rush);
        // Only the first sprint skill supplies effects. Without one, the previous action's effects
        // are left alone.
        if (!sprints.empty()) _playerView.m_skillEffectSystem()->GenerateEffects(sprints.front(), state->m_curAction);
    }
}

// Effects that wait for a shot's result survive, because the action can end while the ball is
// still in the air.
void SkillView::OnActionDone() {
    _playerView.m_skillEffectSystem()->ClearEffects(false);
}

// Serves both the start and the end of a buff, as GenerateEffects() decides by the buff's state.
void SkillView::OnBuffStateChanged(SkillBuff* buff) {
    _playerView.m_skillEffectSystem()->GenerateEffects(*buff);
}

}  // namespace hc
