/*
 * Steers a player in a guided practice by the wishes of the practice's behaviour. On each update,
 * a state can ask wanted() what this player should be doing; Idle translates the answer into
 * another state, and that state returns to Idle when its action is over or, in some cases, when
 * the wish has changed. Movement and defence are written out as states of their own, while actions
 * such as shooting and passing build on AI_PractiseSkill. _BuildAIState registers the states with
 * the system.
 */
#include "client/practice/tutorial/AISystem_PractiseGuide.h"

#include "client/practice/match/AI_PractiseSkill.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/tutorial/PractiseBehaviourGuide.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

namespace {

using enum AIStateType;
using IM::Number;
using Skill = AI_PractiseSkill;
using Wanted = PractiseStepBehaviourType;

// The hub of the system: the other states end here, and from here the next wish is served.
class AI_PractiseGuide_Idle : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_Idle(AISystem& system) : AI_PractiseGuide_Base(system, ePractiseGuide_Idle) {}

    // Ends a run that the previous state may have left unfinished.
    void OnEnter(AIState* lastState) override { m_player.m_moveHelper->StopMove(); }

    void Update(Number fDeltaTime) override {
        const bool hasBall = m_player.m_bWithBall();
        const bool isLoose = m_ball() && m_ball()->m_ballState() == BallState::eLoseBall;
        // Built anew on each update, because the conditions follow the ball. A wish that isn't
        // possible yet is kept waiting: a player who should shoot but has no ball stays idle, and
        // shoots on a later update, once he has it.
        const struct {
            Wanted wanted;
            AIStateType state;
            bool isPossible;
        } ways[] = {
            {Wanted::Face2Mate, ePractiseGuide_Face2Mate, true},
            {Wanted::PickRun2Target, ePractiseGuide_TraceBall, isLoose},
            {Wanted::PickBall, ePractiseGuide_TraceBall, isLoose},
            {Wanted::Run2WayPoint, ePractiseGuide_Run2Pos, true},
            {Wanted::Run2Basket, ePractiseGuide_Positioning, true},
            {Wanted::Layup, ePractiseGuide_Layup, hasBall},
            {Wanted::Dunk, ePractiseGuide_Dunk, hasBall},
            {Wanted::Shoot, ePractiseGuide_Shoot, hasBall},
            {Wanted::Pass, ePractiseGuide_Pass, hasBall},
            {Wanted::RequireBall, ePractiseGuide_RequireBall, true},
            {Wanted::Defense, ePractiseGuide_Defense, true},
            {Wanted::Block, ePractiseGuide_Block, true},
            {Wanted::Rebound, ePractiseGuide_Rebound, true},
        };
        const Wanted now = wanted();
        // Each wish occurs once in the table, so at most one transition is made. Wanted::None has
        // no row and leaves the player idle.
        for (const auto& way : ways) {
            if (way.wanted == now && way.isPossible) m_system.SetTransaction(way.state);
        }
    }
};

class AI_PractiseGuide_Face2Mate : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_Face2Mate(AISystem& system) : AI_PractiseGuide_Base(system, ePractiseGuide_Face2Mate) {}

    void OnEnter(AIState* lastState) override {
        m_player.set_m_dir(-1);
        m_player.m_moveType = core::MoveType::eMT_Stand;
    }

    void Update(Number fDeltaTime) override {
        // There may be no mate; then the player just keeps his direction.
        if (const Player* const mate = MateOf(m_player)) m_player.FaceTo(mate->position());
        if (wanted() != Wanted::Face2Mate) GoIdle();
    }
};

// Serves two wishes, PickBall and PickRun2Target, which differ in what follows once the player has
// the ball.
class AI_PractiseGuide_TraceBall : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_TraceBall(AISystem& system) : AI_PractiseGuide_Base(system, ePractiseGuide_TraceBall) {}

    void Update(Number fDeltaTime) override {
        const Player* const rival = m_player.m_defenseTarget;
        // The ball isn't tested for nullptr, because Idle enters this state only with a loose
        // ball. If another player takes it, the chase is over. If this player has it, he passes or
        // runs to his rival, as wanted; with another wish, such as PickBall, he stays in this
        // state.
        if (!m_ball()->m_owner()) {
            PlayerTryMoveToTarget(m_ball()->position());
        } else if (!m_player.m_bWithBall()) {
            GoIdle();
        } else if (wanted() == Wanted::Pass) {
            m_system.SetTransaction(ePractiseGuide_Pass);
        } else if (wanted() == Wanted::PickRun2Target && rival) {
            // The target is 2 m from the rival, on the horizontal line through both players, so
            // the run doesn't end inside him.
            PlayerTryMoveToTarget(rival->position() +
                                  MatchUtils::HorizonalNormalized(m_player.position(), rival->position()) *
                                      Number::two);
        }
    }

    void OnPlayerCollided(Player* colPlayer) override {
        // A collision matters only when nothing is wanted. Positioning then finds that the wish
        // isn't Run2Basket, and goes on to Idle with its next update.
        if (wanted() == Wanted::None) m_system.SetTransaction(ePractiseGuide_Positioning);
    }
};

// Runs to the basket until the player arrives or the wish changes. If the wish is still Run2Basket
// after the arrival, Idle sends him here again.
class AI_PractiseGuide_Positioning : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_Positioning(AISystem& system)
        : AI_PractiseGuide_Base(system, ePractiseGuide_Positioning) {}

    void Update(Number fDeltaTime) override {
        if (wanted() != Wanted::Run2Basket) return GoIdle();
        PlayerTryMoveToTarget(m_basket.m_vShootTarget());
    }

    void ArriveAtMoveTarget() override { GoIdle(); }
};

// Keeps the defender between his attacker and the basket, 2 m from the attacker.
class AI_PractiseGuide_Defense : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_Defense(AISystem& system) : AI_PractiseGuide_Base(system, ePractiseGuide_Defense) {}

    void Update(Number fDeltaTime) override {
        const Player* const rival = m_player.m_defenseTarget;
        if (wanted() != Wanted::Defense || !rival) return GoIdle();
        // Example: with the rival at (0, 0, 0) and the basket in direction (0, 0, 1), the post is
        // (0, 0, 2).
        const IM::Vector3 post = rival->position() + rival->dirToBasket * Number::two;
        // The tolerance of half a metre keeps him from starting to run at each small move of the
        // rival: 0.4 m away he stands in defence, 0.6 m away he runs.
        if (MatchUtils::HorizonalDistance(m_player.position(), post) > Number::half) {
            PlayerTryMoveToTarget(post);
        } else {
            m_player.m_moveHelper->StopMove();
            m_player.m_moveType = core::MoveType::eMT_Defense;
        }
        // Requested again on each update, whether he runs or stands, so the defence lasts as long
        // as this state.
        Skill::Basic(Command::Defense)(m_player);
    }

    // Clears the last request, which would otherwise still be pending in the next state.
    void OnExit() override { m_player.m_toSkillInstance = nullptr; }
};

// Calls for the ball once a second, until the player has it.
class AI_PractiseGuide_RequireBall : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_RequireBall(AISystem& system)
        : AI_PractiseGuide_Base(system, ePractiseGuide_RequireBall)
        , timer(Number::one, [this] { Skill::Basic(Command::RequireBall)(m_player); }) {}

    // Time left over from an earlier stay must not shorten the first interval.
    void OnEnter(AIState* lastState) override { timer.Reset(); }

    // The wish isn't checked here, so the ball alone ends this state. A call may still be
    // requested in the update in which the ball arrives; OnExit then clears it.
    void Update(Number fDeltaTime) override {
        timer.Update(fDeltaTime);
        if (m_player.m_bWithBall()) GoIdle();
    }

    void OnExit() override { m_player.m_toSkillInstance = nullptr; }

private:
    MatchTimer timer;
};

// A layup or a dunk, which lasts until the player has released the ball.
class AI_PractiseGuide_Finish : public Skill {
public:
    // Lists no player states, because isLasting ties the duration to the ball instead.
    AI_PractiseGuide_Finish(AISystem& system, Type type, Command command)
        : Skill(system, type, Basic(command), {}, ePractiseGuide_Idle) {}

protected:
    // Idle starts these actions only for a player with the ball; without it, this would be false
    // from the beginning.
    bool isLasting() const override { return m_player.m_bWithBall(); }
};

struct AI_PractiseGuide_Layup : AI_PractiseGuide_Finish {
    explicit AI_PractiseGuide_Layup(AISystem& system)
        : AI_PractiseGuide_Finish(system, ePractiseGuide_Layup, Command::Layup) {}
};

struct AI_PractiseGuide_Dunk : AI_PractiseGuide_Finish {
    explicit AI_PractiseGuide_Dunk(AISystem& system)
        : AI_PractiseGuide_Finish(system, ePractiseGuide_Dunk, Command::Dunk) {}
};

// The action spans two player states, the preparation and the shot itself, so both are listed.
struct AI_PractiseGuide_Shoot : Skill {
    explicit AI_PractiseGuide_Shoot(AISystem& system)
        : Skill(system, ePractiseGuide_Shoot, ForcedShot, {State::ePrepareToShoot, State::eShoot},
                ePractiseGuide_Idle) {}
};

struct AI_PractiseGuide_Pass : Skill {
    explicit AI_PractiseGuide_Pass(AISystem& system)
        : Skill(system, ePractiseGuide_Pass, PassToMate, {State::ePass}, ePractiseGuide_Idle) {}
};

struct AI_PractiseGuide_Block : Skill {
    explicit AI_PractiseGuide_Block(AISystem& system)
        : Skill(system, ePractiseGuide_Block, Fitting(Command::Block), {State::eBlock}, ePractiseGuide_Idle) {}
};

// Jumps for the rebound, but loses it, so that the pupil gets the ball.
void LoseRebound(Player& player) {
    Skill::Basic(Command::Rebound)(player);
    // Without a skill instance there is no jump to lose, and the flag must not be left behind for
    // a later rebound.
    if (!player.m_toSkillInstance) return;
    player.m_StateMachine->GetState<PlayerState_Rebound>(PlayerStateType::eRebound)->m_forceToLose = true;
}

struct AI_PractiseGuide_Rebound : Skill {
    explicit AI_PractiseGuide_Rebound(AISystem& system)
        : Skill(system, ePractiseGuide_Rebound, LoseRebound, {State::eRebound}, ePractiseGuide_Idle) {}
};

}  // namespace

// Asks the behaviour on each call and stores nothing, so a new wish takes effect with the next
// update. The casts are to references and throw std::bad_cast if the match isn't a
// GameMatch_Practise or its behaviour isn't a PractiseBehaviourGuide. The behaviour must therefore
// exist before the first update.
PractiseStepBehaviourType AI_PractiseGuide_Base::wanted() const {
    const auto& match = dynamic_cast<GameMatch_Practise&>(m_match);
    return dynamic_cast<PractiseBehaviourGuide&>(*match.practise_behaviour()).GetBehaviour(m_player.index);
}

// A state has to be added here before a transition can lead to it, so a new row in Idle's table
// needs its counterpart in this list. The system takes over the ownership.
void AISystem_PractiseGuide::_BuildAIState() {
    _AddState(std::make_unique<AI_PractiseGuide_Idle>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Face2Mate>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_TraceBall>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Positioning>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Pass>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Block>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Layup>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Shoot>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Defense>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_RequireBall>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Dunk>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Run2WayPoint>(*this));
    _AddState(std::make_unique<AI_PractiseGuide_Rebound>(*this));
}

}  // namespace hc
