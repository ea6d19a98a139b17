/*
 * Plays a match with one ball and moves the main role between players. GameUpdate lets it follow
 * the ball through UpdateMainRole, while OnSwitch moves it on request. For each side, m_sides
 * holds a cooldown and the target of the next request, and a change of ball owner clears the
 * targets of both sides.
 */
#include "matchcore/engine/modes/GameMatch_Normal.h"

#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

void GameMatch_Normal::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch::OnGameBegin(resp);
    m_hitGround = mCurScene->CreateBall()->onHitGround.Add([this](UBasketball*) { ResumeDefenseTarget(); });
    AssumeDefenseTarget();
    m_stateMachine->SetState(MatchStateType::eOpening);
    m_gameTime->set_m_game24CountEnable(true);
    m_gameTime->set_m_gameMatchCountEnable(true);
}

void GameMatch_Normal::GameUpdate(IM::Number dt) {
    GameMatch::GameUpdate(dt);
    UBasketball* ball = mCurScene->mBall();
    if (ball && ball->m_owner() != m_ballOwner) {
        for (Side& side : m_sides) side.m_nextSwitchTarget = nullptr;
        m_ballOwner = ball->m_owner();
    }
    for (Side& side : m_sides) {
        // The value may end below zero, which OnSwitch treats like zero. With updates of 0.2 s it
        // goes 0.5, 0.3, 0.1, -0.1, so the third update permits a new switch.
        if (side.m_switchCD > IM::Number::zero) side.m_switchCD -= dt;
    }
    const MatchStateType state = curState();
    if (ball && state != MatchStateType::eOpening && state != MatchStateType::eOverTime) UpdateMainRole(*ball);
}

void GameMatch_Normal::UpdateMainRole(const UBasketball& ball) {
    if (ball.m_owner()) {
        SwitchMainrole(ball.m_owner());
    } else if (ball.m_ballState() == BallState::eUseBall_Pass || ball.m_ballState() == BallState::eUseBall_Alleyoop) {
        // With an interceptor, both he and the player he defends against get the main role, and
        // the catcher is ignored. A ball without an owner in any other state changes nothing.
        if (ball.m_interceptor) {
            SwitchMainrole(ball.m_interceptor);
            SwitchMainrole(ball.m_interceptor->m_defenseTarget);
        } else {
            SwitchMainrole(ball.m_catcher);
        }
    }
}

// A practice or career match ends when its time is up, even with a draw.
void GameMatch_Normal::MatchTimeUp() {
    if (leagueType() == core::LeagueType::LT_PRACTISE || leagueType() == core::LeagueType::LT_CAREER) {
        GameOver();
    } else {
        GameMatch::MatchTimeUp();
    }
}

void GameMatch_Normal::OnSwitch(Player* player) {
    if (player->m_team->m_side == TeamSide::eNone) return;
    Side& side = m_sides[player->m_team->m_side == TeamSide::eHome ? 0 : 1];
    if (side.m_switchCD > IM::Number::zero) return;
    // The cooldown starts before the checks below, so a request that finds no ball or no target
    // uses it up too.
    side.m_switchCD = IM::Number::half;
    if (!mCurScene->mBall()) return;
    const Player* cur = GetMainRole(player->m_roleInfo.acc_id);
    Player* target = side.m_nextSwitchTarget ? side.m_nextSwitchTarget : FindNearestMate(*player, cur);
    if (!cur || !target) return;
    SwitchMainrole(target);
    // Suppose A has the main role in a team of A, B and C, and B is nearest to the ball. The first
    // request picks B and remembers C, and the next picks C and remembers A. A team of two has no
    // third member to remember, and without this reset a remembered target would remain after its
    // use.
    side.m_nextSwitchTarget = nullptr;
    for (Player* member : *cur->m_team) {
        if (member != cur && member != target) {
            side.m_nextSwitchTarget = member;
            break;
        }
    }
}

// Returns the team member nearest to the ball, but never `except`. If two are equally near, returns the later one in
// the team's order.
Player* GameMatch_Normal::FindNearestMate(const Player& player, const Player* except) const {
    const UBasketball& ball = *mCurScene->mBall();
    // The caller must have checked that there is a ball, as OnSwitch does.
    const IM::Vector3& origin = ball.m_owner() ? ball.m_owner()->position() : ball.position();
    Player* nearest = nullptr;
    IM::Number least = IM::Number::max;
    for (Player* member : *player.m_team) {
        if (member == except) continue;
        const IM::Number distance = MatchUtils::HorizonalDistance(member->position(), origin);
        if (distance > least) continue;
        least = distance;
        nearest = member;
    }
    return nearest;
}

}  // namespace hc
