/*
 * Chooses how a player will catch a pass and starts the clip at the moment that lets his hands and
 * the ball meet. OnPass() comes first: it settles the outcome of a far throw by chance, or makes a
 * first guess at the pose for other passes. Update() then refines that guess while the ball is
 * far, and enters the catch state when the ball's remaining flight is shorter than the clip's
 * lead-in. _bDetermineAnimType links the two: once it is true, the type no longer changes.
 */
#include "matchcore/actions/CatchHelper.h"

#include "base/Debug.h"
#include "matchcore/actions/Pass.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;

CatchHelper::CatchHelper(Player& player)
    : _player(player), missCatchProb(player.match->tables->common.GetNumber("MissCatchProb")) {}

core::AnimType CatchHelper::_DetermineCatchPose(const UBasketball& ball) const {
    const Vector3 toBall = MatchUtils::HorizonalNormalized(ball.position(), _player.position());
    const Number angle = Vector3::Angle(toBall, _player.forward());
    const bool isRight = Vector3::Cross(toBall, _player.forward()).y > Number::zero;
    // Exactly 45 and exactly 135 degrees both belong to the side poses, types 1 and 2.
    if (angle < Number::FromInt(45)) return N_TYPE_0;
    if (angle <= Number::FromInt(135)) return isRight ? N_TYPE_1 : N_TYPE_2;
    return isRight ? N_TYPE_3 : N_TYPE_4;
}

void CatchHelper::OnPass(const UBasketball& ball) {
    _isJumpCatch = ball.m_castedSkill && PlayerState_Pass::IsFarThrow(ball.m_castedSkill->skill->id);
    // The type of a jump catch is final from the start, so Update() neither recalculates it nor
    // waits for the ball to come near.
    _bDetermineAnimType = _isJumpCatch;
    if (!_isJumpCatch) {
        catchAnimType = _DetermineCatchPose(ball);
        return;
    }
    const auto* pass = ball.m_passer->m_StateMachine->GetState<PlayerState_Pass>(PlayerStateType::ePass);
    const Number clean = pass->passFactor;
    const Number drawn = _player.match->m_random->value();
    // One draw is compared with two rising limits. With a passFactor of 0.6 and a missCatchProb of
    // 0.25, held is 0.6 + 0.4 * 0.75 = 0.9: a draw below 0.6 gives type 6, one below 0.9 gives
    // type 7, and the rest give type 8, which PlayerState_Catch treats as a miss.
    const Number held = clean + (Number::one - clean) * (Number::one - missCatchProb);
    catchAnimType = drawn < clean ? N_TYPE_6 : drawn < held ? N_TYPE_7 : N_TYPE_8;
}

void CatchHelper::Update(Number deltaTime) {
    constexpr Number kNear = Number::FromInt(3);  // metres; when the ball is closer, the pose no longer changes
    const UBasketball* ball = _player.match->mCurScene->mBall();
    if (!enabled || !_player.m_bToCatch || !ball || !ball->m_actor ||
        _player.m_StateMachine->IsIn(PlayerStateType::eCatch)) {
        return;
    }
    if (!_bDetermineAnimType) {
        catchAnimType = _DetermineCatchPose(*ball);
        // The return keeps the clip from starting while the pose can still change. Once the ball
        // is near, the pose is fixed and the timing is tested in the same update.
        if (MatchUtils::HorizonalDistance(ball->position(), _player.position()) >= kNear) return;
        _bDetermineAnimType = true;
    }
    PlayerState* catching = _player.m_StateMachine->GetState(PlayerStateType::eCatch);
    Number eventTime;
    // If the clip catches at 0.4 seconds and the ball flies at 12 metres per second, 6 metres take
    // 0.5 seconds and the player waits; 4.2 metres take 0.35 and the clip starts. A clip without
    // the key frame gives zero for both times, so it isn't started.
    if (_CalcAnimBeginTime(catching->clipOf(catchAnimType), *ball, eventTime) >= eventTime) return;
    // A jump catch replaces what the player is doing. Other catches run alongside his current
    // state, and PlayerState_Catch plays a mixing clip for them.
    if (_isJumpCatch) {
        _player.m_StateMachine->SetState(catching);
    } else {
        _player.m_StateMachine->SetParallalState(catching);
    }
    _bDetermineAnimType = false;
}

bool CatchHelper::GetCatchAnimBeginPos(Name anim, Vector3& pos, Number& eventTime) const {
    // Both results are cleared first, so they hold defined values if the key frame isn't found.
    pos = Vector3::zero;
    eventTime = Number::zero;
    const AnimAttr* attr = _player.m_animAttributes.GetAnimAttrById(PlayerStateType::eCatch, anim);
    const KeyFrame* moment = attr ? attr->GetKeyFrame(kOnCatch) : nullptr;
    if (!moment) {
        Debug::LogErrorFormat("No keyevent:{0} on clip:{1}", kOnCatch, anim);
        return false;
    }
    eventTime = moment->TimeAt(_player.animMgr->GetFrameRate(anim));
    if (_player.animMgr->GetWorldNodePos(SampleNode::Ball, _player.animMgr->GetPlayInfo(anim), eventTime, pos)) {
        return true;
    }
    Debug::LogErrorFormat("Failed to get world node pos on clip{0}", anim);
    return false;
}

// Returns the seconds until the ball reaches the point where the hands would catch it. `eventTime` is set to the
// seconds from the start of the clip until the hands catch. The clip must begin as soon as the returned time is less
// than `eventTime`.
Number CatchHelper::_CalcAnimBeginTime(Name anim, const UBasketball& ball, Number& eventTime) const {
    Vector3 hands;
    if (!GetCatchAnimBeginPos(anim, hands, eventTime)) return Number::zero;
    // Only the horizontal distance counts, so height differences don't affect the timing. The pass
    // speed must not be zero.
    return MatchUtils::HorizonalDistance(hands, ball.position()) / ball.m_passSpeed;
}

}  // namespace hc
