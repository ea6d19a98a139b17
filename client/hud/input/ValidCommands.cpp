/*
 * Works out which commands suit the player's present situation and appends them in the order of
 * their priority. One pass reads the team's role, the state of the ball and the player's position
 * and skills. It lists either the attack or the defence commands, then those for a ball that
 * nobody controls. Commands pass a filter of the match's mode on their way into the list, except
 * FreeDunk, which has its own condition.
 */
#include "client/hud/input/ValidCommands.h"

#include <algorithm>

#include "matchcore/ai/AISystem_Assist.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AlleyoopBuff.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

namespace {

using enum BallState;
using enum core::PositionType;

// Lives for one listing and keeps references, so it must not outlive the player or the vector. The
// ball may be null. IsBall reads it unchecked, so the methods that use IsBall run only behind the
// check in List.
class Lister {
public:
    Lister(Player& player, std::vector<Command>& commands)
        : m_player(player)
        , m_match(*player.match)
        , m_team(*player.m_team)
        , m_ball(m_match.mCurScene->mBall())
        , m_commands(commands) {}

    void List() {
        if (m_ball && m_match.mCurScene->mBasket) {
            m_team.m_role == MatchRole::eOffense ? ListAttack() : ListDefence();
            if (IsBall({eLoseBall, eRebound, eUseBall_Shoot, eOnBasket, eNone})) ListFightForBall();
        }
        // Stays outside the check above because CanRush never reads the ball.
        if (CanRush()) Offer(Command::Rush);
    }

private:
    void ListAttack() {
        m_player.m_bWithBall() ? ListWithBall() : ListWithoutBall();
        // ListFightForBall leaves Rebound out during a shot, so attackers get it here, the shooter
        // included.
        if (IsBall({eUseBall_Shoot})) Offer(Command::Rebound);
    }

    void ListWithBall() {
        if (hasMates()) Offer(Command::Pass);
        Offer(Command::Shoot);
        // Bypasses Offer, which would ask the mode about FreeDunk. CanFreeDunk has asked it about
        // Dunk instead.
        if (CanFreeDunk()) m_commands.push_back(Command::FreeDunk);
        const Command move = isBig() ? Command::BackToBack : Command::CrossOver;
        // After the dribble is used up, the move is offered only if the player's current state
        // accepts it.
        if (!hasStoppedDribbling() || m_player.m_StateMachine->m_curState()->IsCommandValid(move)) Offer(move);
    }

    void ListWithoutBall() {
        if (IsBall({eUseBall})) {
            Offer(Command::RequireBall);
            Offer(Command::PickAndRoll);
            if (CanCallForLob()) Offer(Command::RequireAlleyoop);
        }
        Offer(Command::CutIn);
        if (m_team.isEnableSwitch() && IsBall({eUseBall_Shoot})) Offer(Command::Switch);
    }

    void ListDefence() {
        if (IsBall({eUseBall, eUseBall_Pass})) {
            Offer(Command::Defense);
            Offer(Command::Steal);
        }
        // While a pass is under way, Defense and Steal are offered but not Block. During a shot it
        // is the other way round.
        if (IsBall({eUseBall, eUseBall_Shoot, eUseBall_Alleyoop})) Offer(Command::Block);
        if (m_team.isEnableSwitch()) Offer(Command::Switch);
    }

    void ListFightForBall() {
        const bool canTip = IsBall({eRebound}) && isBig() && HasSkillFor(Command::ReboundingBall);
        Offer(canTip ? Command::ReboundingBall : Command::TraceBall);
        if (hasMates()) Offer(Command::Switch);
        // BodyThrowCatch is a dive. It is offered only for a loose ball, not while a shot or a rebound is in the air.
        if (Plays({PT_PG, PT_SG}) && IsBall({eLoseBall, eNone})) Offer(Command::BodyThrowCatch);
        if (isBig()) Offer(Command::Boxout);
        // Some modes offer this only in the rebound state. In the others, a loose ball or one on
        // the basket is enough, unless a goal has been scored.
        if (m_match.OffersOnlyRealRebounds() ? IsBall({eRebound}) : !IsBall({eUseBall_Shoot}) && !m_ball->m_bGoal) {
            Offer(Command::Rebound);
        }
    }

    bool CanFreeDunk() const {
        // A team that still has to take the ball out can't free dunk. Having the skill isn't
        // enough either: one of the player's free dunks must be valid at this moment.
        return m_player.area != core::Area::eSpecialPass && m_match.IsCommandValid(Command::Dunk) && isBig() &&
               m_match.m_ruler->m_toCheckBallTeam() != &m_team && HasSkillFor(Command::FreeDunk) &&
               !m_player.m_skillSystem->GetVaildFreeDunkSkills().empty();
    }

    bool CanCallForLob() const {
        // The cast gives null both for a missing buff and for one of another type, so one check
        // covers both.
        const auto* const buff = dynamic_cast<AlleyoopBuff*>(m_player.m_buffSystem->GetSkillBuff(BuffName::Alleyoop));
        return isBig() && buff && buff->CanActivate();
    }

    bool CanRush() const { return !m_player.m_bWithBall() && Plays({PT_PG, PT_SF}) && HasSkillFor(Command::Rush); }

    // Adds the command, unless the mode forbids it.
    void Offer(Command command) {
        if (m_match.IsCommandValid(command)) m_commands.push_back(command);
    }

    // Returns whether the player has used up his dribble. Then he can only pass or shoot.
    bool hasStoppedDribbling() const {
        using enum PlayerStateType;
        const PlayerStateMachine& states = *m_player.m_StateMachine;
        // Holding the ball alone doesn't count. A player who has not moved with it yet may still
        // start his move.
        return m_player.m_bMovedWithBall && (states.IsIn(eHold) || states.IsIn(ePrepareToShoot) || states.IsIn(eShoot));
    }

    bool IsBall(std::initializer_list<BallState> states) const {
        return std::ranges::count(states, m_ball->m_ballState()) > 0;
    }
    bool Plays(std::initializer_list<core::PositionType> positions) const {
        return std::ranges::count(positions, m_player.m_position) > 0;
    }
    bool isBig() const { return IsInsidePosition(m_player); }
    bool hasMates() const { return m_team.GetMemberCount() > 1; }
    bool HasSkillFor(Command command) const { return !m_player.m_skillSystem->GetSkillList(command).empty(); }

    Player& m_player;
    GameMatch& m_match;
    const Team& m_team;
    const UBasketball* const m_ball;
    std::vector<Command>& m_commands;
};

}  // namespace

void ListValidCommands(Player& player, std::vector<Command>& commands) {
    Lister(player, commands).List();
}

bool IsDelayAction(const Player* player, Command current, Command next) {
    // Without a player or his assist, nothing is delayed.
    return player && player->m_aiAssist && player->m_aiAssist->IsDelayAction(current, next);
}

bool MustTakeBallOut(const Player& player) {
    const GameMatch& match = *player.match;
    // If he is behind the line already, the engine lets him shoot from its next turn on.
    return player.m_bWithBall() && match.m_ruler->m_toCheckBallTeam() == player.m_team &&
           match.mCurScene->mGround->In3PointRange(player.position().xz());
}

}  // namespace hc
