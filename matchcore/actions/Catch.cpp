/*
 * Plays the catching clip that CatchHelper has chosen and settles the catch once for each time the
 * state is entered. OnEnter() looks up the moment of the catch in the clip, Update() waits for it,
 * and OnExit() makes up for it if the state ends sooner. HandleCatchEvent() then checks that the
 * pass is still meant for this player, and either gives him the ball or reports a miss. The second
 * state plays a gesture that calls for the ball and notifies listeners according to the command.
 */
#include "matchcore/actions/Catch.h"

#include "base/Debug.h"
#include "matchcore/actions/CatchHelper.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PickupDetector.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/KeyFrameNames.h"

namespace hc {

using IM::Number;
using enum core::AnimType;

PlayerState_Catch::PlayerState_Catch(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eCatch) {
    m_mapAnimType = {{N_TYPE_0, Name("runcatchball")},
                     {N_TYPE_1, Name("runcatchballR")},
                     {N_TYPE_2, Name("runcatchballL")},
                     {N_TYPE_3, Name("runcatchballBL")},
                     {N_TYPE_4, Name("runcatchballBR")},
                     {N_TYPE_5, Name("runJumpCatchBallLHand")},
                     {N_TYPE_6, Name("runJumpCatchBallRHand")},
                     {N_TYPE_7, Name("jieqiujiangzhi")},
                     {N_TYPE_8, Name("jieqiumiss")}};
}

std::vector<Name> PlayerState_Catch::GetMixingAnimationList() const {
    return ClipsOf({N_TYPE_0, N_TYPE_1, N_TYPE_2, N_TYPE_3, N_TYPE_4, N_TYPE_5, N_TYPE_6, N_TYPE_7, N_TYPE_8});
}

void PlayerState_Catch::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    // The helper must have settled the type before this state is entered. It decides the clip and
    // the hand here, and later whether the ball is caught or missed.
    m_animType = m_player.m_catchHelper->catchAnimType;
    m_curAction = clipOf(m_animType);
    Debug::LogFormat("PlayerState_Catch.OnEnter action:{0}", m_curAction);
    if (m_player.m_catchHelper->isJumpCatch()) {
        const UBasketball* ball = m_ball();
        // A jump catch plays a whole clip of its own, so the player is first turned to whoever
        // launched the ball.
        if (ball && ball->m_actor) m_player.FaceTo(ball->m_actor->position());
        m_player.animMgr->Play(m_curAction, true).rootMotion->Reset();
    } else {
        m_player.animMgr->CrossFade(Mixing(m_curAction), false);
    }
    m_eventTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnCatch);
    Debug::LogFormat("OnCatchTime:{0}", m_eventTime);
    m_eventHandled = false;
    // Types 1, 4 and 6 reach the default and use the right hand. Types 7 and 8 put the ball in
    // neither hand.
    switch (m_animType) {
        case N_TYPE_0:
        case N_TYPE_2:
        case N_TYPE_3:
        case N_TYPE_5:
            m_player.m_eHandWithBall = PlayerHandWithBall::eLeft;
            break;
        case N_TYPE_7:
        case N_TYPE_8:
            m_player.m_eHandWithBall = PlayerHandWithBall::eNone;
            break;
        default:
            m_player.m_eHandWithBall = PlayerHandWithBall::eRight;
            break;
    }
}

void PlayerState_Catch::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // A waiting skill goes first, and the catch isn't handled in that update. If the skill ends
    // this state, OnExit() still settles the catch.
    if (m_player.m_toSkillInstance) {
        _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
    } else if (m_time >= m_eventTime && !m_eventHandled) {
        HandleCatchEvent();
    }
}

void PlayerState_Catch::HandleCatchEvent() {
    // Set before the ball is touched, so that leaving the state as a result of the catch can't
    // handle it a second time.
    m_eventHandled = true;
    UBasketball* ball = m_match.mCurScene->mBall();
    if (!ball) {
        Debug::LogError("Catch: unable to find ball.");
        return;
    }
    // Somebody was faster, and there is nothing left to catch.
    if (ball->m_ballState() != BallState::eUseBall_Pass || ball->m_catcher != &m_player) return;
    // The skill of the throw is counted as a success before the outcome is known, so a pass that
    // is then missed counts too.
    if (ball->m_castedSkill && ball->m_actor) {
        ball->m_actor->mStatistics->SkillUsageSuccess(ball->m_castedSkill->skill->id, true);
    }
    if (m_animType == N_TYPE_8) {
        _OnMissCatch(*ball);
    } else {
        _OnCatch(*ball);
    }
}

void PlayerState_Catch::_OnCatch(UBasketball& ball) {
    m_player.GrabBall(&ball, true);
    Debug::LogFormat("OnCatch: {0}", m_time);
}

void PlayerState_Catch::_OnMissCatch(UBasketball& ball) {
    Debug::LogFormat("OnMissCatch: {0}", m_time);
    // Without a passer a miss changes nothing on the ball.
    if (ball.m_passer) ball.OnMissCatch(ball.m_passer, &m_player);
}

// Returns the clip's full duration, since this state doesn't end early for the fade into the next clip.
Number PlayerState_Catch::_GetActionDoneTime(Name fromAction, Name toAction) const {
    return m_player.animMgr->GetDuration(fromAction);
}

void PlayerState_Catch::_OnActionDone() {
    if (m_stateMachine.IsRunning()) {
        m_stateMachine.SetState(State::eRun, true);
    } else {
        m_stateMachine.SetState(State::eHold);
    }
}

void PlayerState_Catch::OnExit() {
    PlayerState::OnExit();
    // This covers each player in the match, not just the one who leaves the state.
    for (Player* player : *m_match.playerMgr) player->m_pickupDetector->m_enable = true;
    // The state can end before the key frame is reached, for instance when another skill takes
    // over. The catch is then settled now instead of being lost.
    if (!m_eventHandled) {
        Debug::LogWarning("没能接到球，接球帧可能被溶掉了。请从日志查看动作切换信息。");
        HandleCatchEvent();
    }
    // This has to follow the late catch above, which may just have given the player the ball.
    if (!m_player.m_bWithBall()) m_player.m_eHandWithBall = PlayerHandWithBall::eNone;
    m_time = Number::zero;
    // CatchHelper::Update() does nothing while this is false, so no further catch starts until it
    // is set again.
    m_player.m_bToCatch = false;
    m_player.m_bMovedWithBall = false;
}

PlayerState_RequireBall::PlayerState_RequireBall(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eRequireBall) {
    m_animType = N_TYPE_0;
    m_mapAnimType = {{N_TYPE_0, Name("requireBallStand")}};
}

std::vector<Name> PlayerState_RequireBall::GetMixingAnimationList() const {
    return ClipsOf({N_TYPE_0});
}

bool PlayerState_RequireBall::EnableSendShortMsg() const {
    // Only Command::RequireBall allows the message; an alley-oop call doesn't.
    return m_curExecSkill && m_curExecSkill->skill->command() == Command::RequireBall;
}

void PlayerState_RequireBall::OnEnter(PlayerState* lastState) {
    // The skill is dereferenced below without a null check, so nothing may go on when EnterSkill()
    // fails.
    if (!EnterSkill(lastState)) return;
    m_curAction = clipOf(N_TYPE_0);
    const Command command = m_curExecSkill->skill->command();
    const core::PositionType position = m_player.m_position;
    if (command == Command::RequireBall) {
        // The buff is reset only for these two positions, and only by the plain call, not by
        // RequireAlleyoop.
        if (position == core::PositionType::PT_PF || position == core::PositionType::PT_C) {
            m_player.m_buffSystem->ResetBuff(BuffName::Alleyoop);
        }
        m_player.eventHandler->NotifyAllListeners(AnimEvent::eRequireBall);
    } else if (command == Command::RequireAlleyoop) {
        m_player.eventHandler->NotifyAllListeners(AnimEvent::eRequireAlleyoop);
    }
    m_player.animMgr->CrossFade(Mixing(m_curAction), false);
}

}  // namespace hc
