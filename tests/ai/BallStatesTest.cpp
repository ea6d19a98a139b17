/*
 * Checks what the states of a player who has the ball, or goes after it, propose next, which skill
 * they prepare and where they send him. A test fetches a state from the player's own AI and calls
 * it directly, so neither the AI nor the player moves on to another state by itself. OnEnter
 * prepares a skill or target, and Update follows up when nothing comes of it or the scene changes.
 * Reading the proposals also removes them, so leftovers must be taken before the step under test.
 */
#include "matchcore/ai/BallStates.h"

#include "matchcore/engine/AOD.h"
#include "matchcore/players/MoveToHelper.h"
#include "tests/ai/AITest.h"

namespace hc {
namespace {

using IM::Number;
using Type = AIStateType;

class BallStatesTest : public AITest {
protected:
    // The player's AI must have a state of this type, because the pointer is dereferenced at once.
    // State is plain AIState where a test needs no members of the derived class.
    template <class State>
    State& StateOf(Player& player, Type type) {
        return *player.m_aiMgr->GetState<State>(type);
    }
};

TEST_F(BallStatesTest, AStoppedDribbleEndsWithAShotAPassOrNowAndThenAFake) {
    Player& holder = attacker(2);
    GiveBall(holder);
    holder.m_bMovedWithBall = true;
    Place(defender(2), 0, -1.8);
    Place(holder, 0, -3);
    auto& fake = StateOf<AI_FakeShoot>(holder, Type::eFakeShoot);
    // Ages are counted in updates of 50 ms: 34 updates are too soon for another fake, and 38 are
    // enough.
    match.curGameUpdateID = 100;
    fake.lastGameUpdateID = 100 - 34;  // 1.7 seconds ago
    EXPECT_EQ(Tick(holder, Type::eIdle), (Proposals{"eLayup 8", "eShoot 8", "ePass 75"}));
    fake.lastGameUpdateID = 100 - 38;  // 1.9 seconds ago
    EXPECT_EQ(Tick(holder, Type::eIdle), (Proposals{"eLayup 8", "eShoot 8", "eFakeShoot 10", "ePass 75"}));
}

TEST_F(BallStatesTest, OnlyFirstPlayerOfTeamGoesForReboundAtTipOff) {
    match.m_stateMachine->SetState(MatchStateType::eTipOff);
    ball().set_m_ballState(BallState::eRebound);
    EXPECT_EQ(Tick(attacker(0), Type::eIdle), Proposals{"eTraceBall 100"});
    EXPECT_EQ(Tick(attacker(1), Type::eIdle), Proposals{});
}

// Angles run round the full circle, so 330 is 30 degrees to the other side and gives the opposite
// turn. Straight ahead, 0, turns like 30. At 120 and 250 the defender is not in the way, and there
// is no turn.
TEST_F(BallStatesTest, TheBallIsTakenOutRoundADefender) {
    const auto turn = [](int angle) { return AI_CheckBall::TurnAwayFrom(Number::FromInt(angle)); };
    EXPECT_EQ(turn(0), Number::FromInt(-40));
    EXPECT_EQ(turn(30), Number::FromInt(-40));
    EXPECT_EQ(turn(120), std::nullopt);
    EXPECT_EQ(turn(250), std::nullopt);
    EXPECT_EQ(turn(330), Number::FromInt(40));
}

TEST_F(BallStatesTest, TheBallIsTakenOutFromTheBaselineAndFromRightBelowTheRim) {
    Player& holder = attacker(0);
    GiveBall(holder, PlayerStateType::eRun);
    match.m_ruler->set_m_toCheckBallTeam(match.m_homeTeam.get());
    Place(holder, 0.3, 1.2);
    AIState& state = *holder.m_aiMgr->GetState(Type::eCheckBall);
    state.OnEnter(nullptr);
    Player& guard = *holder.m_defenseTarget;
    Place(guard, 1.0, 1.2);
    guard.m_AOD->GameUpdate(Number::zero);
    // The holder is not moved between the calls, so the time he has stood adds up to 0, 2 and 3
    // seconds. The standstill is updated before the state, so that the state sees the new time.
    const auto runOnTheSpot = [&](int seconds) {
        holder.m_aiMgr->standstill.Update(holder, Number::FromInt(seconds));
        state.Update(Number::zero);
    };
    runOnTheSpot(0);
    runOnTheSpot(2);
    // After 2 s he tries further behind the basket, and after 3 s he heads for the z of the rim
    // itself.
    EXPECT_GT(state.m_moveTarget().z, holder.position().z);
    runOnTheSpot(1);
    EXPECT_EQ(state.m_moveTarget().z, rim().z);

    // Exactly below the rim there is no direction from the rim to the player, yet the target must
    // still lie more than 6 m out in front.
    Place(holder, 0, 0);
    state.OnEnter(nullptr);
    state.Update(Number::zero);
    EXPECT_LT(state.m_moveTarget().z, rim().z - N(6));
}

TEST_F(BallStatesTest, BallToTakeOutIsPassedToCallerOutsideThreePointLine) {
    Player& holder = attacker(0);
    GiveBall(holder, PlayerStateType::eRun);
    match.m_ruler->set_m_toCheckBallTeam(match.m_homeTeam.get());
    Player& caller = attacker(2);
    Perform(caller, Command::RequireBall, PlayerStateType::eRequireBall);
    AISystem& brain = *holder.m_aiMgr;
    for (const auto& [dist, isCalled] : {std::pair(-4.0, false), std::pair(-9.0, true)}) {
        Place(caller, 0, dist);
        TakeProposals(holder);
        brain.GetState(Type::eCheckBall)->Update(Number::zero);
        EXPECT_EQ(TakeProposals(holder), isCalled ? Proposals{"ePass 99999"} : Proposals{}) << dist;
    }
    brain.GetState(Type::ePass)->OnEnter(nullptr);
    EXPECT_EQ(holder.m_passTarget, &caller);
}

// Records the kind of shot that a computer player logs as his choice.
class ShotLog : public ILogger {
public:
    // The logger is registered for as long as this object lives. The destructor takes it out
    // again, so that Debug is not left with a dangling pointer.
    ShotLog() { Debug::set_logger(this); }
    ~ShotLog() override { Debug::set_logger(nullptr); }
    bool enabled() const override { return true; }
    void Log(std::string_view message) override {
        // The prefix is 9 characters long. Only the first such message is kept.
        if (message.starts_with("AIShoot, ") && choice.empty()) choice = message.substr(9);
    }
    void LogWarning(std::string_view) override {}
    void LogError(std::string_view) override {}

    std::string choice;
};

TEST_F(BallStatesTest, AShooterLeansAwayFromARivalCloseBy) {
    struct Case {
        double x, z;  // position of the rival relative to the shooter
        const char* choice;
    };
    // At 1.2 m he leans away, while 1.6 m is too far and 0.7 m too near for it. Then he still
    // shoots, but logs no choice.
    const Case cases[] = {{0, 1.2, "back shoot."},
                          {1.2, 0, "left drift shoot."},
                          {-1.2, 0, "right drift shoot."},
                          {0, 1.6, ""},
                          {0, 0.7, ""}};
    Player& shooter = attacker(2);
    GiveBall(shooter);
    Place(shooter, 0, -5.5);
    for (const Case& c : cases) {
        Place(defender(2), c.x, c.z - 5.5);
        ShotLog log;
        StateOf<AIState>(shooter, Type::eShoot).OnEnter(nullptr);
        EXPECT_EQ(log.choice, c.choice) << c.x << ", " << c.z;
        EXPECT_TRUE(shooter.m_toSkillInstance);
        EXPECT_TRUE(shooter.m_bForceShoot);
    }
    StateOf<AIState>(shooter, Type::eFakeShoot).OnEnter(nullptr);
    EXPECT_TRUE(shooter.m_toSkillInstance);
    EXPECT_FALSE(shooter.m_bForceShoot);
}

TEST_F(BallStatesTest, AShotWithoutTheBallIsGivenUp) {
    Player& player = attacker(2);
    AIState& shoot = StateOf<AIState>(player, Type::eShoot);
    shoot.OnEnter(nullptr);
    EXPECT_FALSE(player.m_toSkillInstance);
    shoot.Update(Number::zero);
    EXPECT_EQ(TakeProposals(player), Proposals{"eIdle 100"});
}

TEST_F(BallStatesTest, APassThatNeverBeginsIsChosenAnew) {
    Player& passer = attacker(0);
    GiveBall(passer);
    AIState& pass = StateOf<AIState>(passer, Type::ePass);
    pass.OnEnter(nullptr);
    ASSERT_TRUE(passer.m_toSkillInstance);
    // Nothing here starts the prepared pass. After exactly 1 s the state still waits, and
    // Number::epsilon more makes it propose the pass again.
    pass.Update(Number::one);
    EXPECT_EQ(TakeProposals(passer), Proposals{});
    pass.Update(Number::epsilon);
    EXPECT_EQ(TakeProposals(passer), Proposals{"ePass 100"});
}

TEST_F(BallStatesTest, APlayerWithoutTeamMatesGivesUpHisPass) {
    Player& passer = attacker(0);
    GiveBall(passer);
    match.m_homeTeam->Clear();
    match.m_homeTeam->AddMember(&passer);
    AIState& pass = StateOf<AIState>(passer, Type::ePass);
    pass.OnEnter(nullptr);
    EXPECT_FALSE(passer.m_passTarget);
    EXPECT_FALSE(passer.m_toSkillInstance);
    pass.Update(Number::zero);
    EXPECT_EQ(TakeProposals(passer), Proposals{"eIdle 100"});
}

TEST_F(BallStatesTest, ACrossoverLeadsAwayFromHisMan) {
    Player& holder = attacker(2);
    GiveBall(holder, PlayerStateType::eRun);
    Place(holder, 0, -6);
    holder.set_forward(IM::Vector3::forward);
    AIState& crossOver = StateOf<AIState>(holder, Type::eCrossOver);
    // The defender stands 0.8 m to one side and 0.5 m ahead, so 0.94 m away both times. His side
    // alone decides between the two actions.
    for (const auto& [x, action] : {std::pair(0.8, 72502u), std::pair(-0.8, 72503u)}) {
        Place(defender(2), x, -5.5);  // close enough for a tight crossover
        const uint64_t before = draws();
        crossOver.OnEnter(nullptr);
        EXPECT_EQ(draws() - before, 1u);
        ASSERT_TRUE(holder.m_toSkillInstance);
        EXPECT_EQ(holder.m_toSkillInstance->curActionId(), action);
    }
    // Without a defender to get past, the random number is still drawn, but no crossover follows.
    crossOver.OnExit();
    holder.m_defenseTarget = nullptr;
    const uint64_t before = draws();
    crossOver.OnEnter(nullptr);
    EXPECT_EQ(draws() - before, 1u);
    EXPECT_FALSE(holder.m_toSkillInstance);
}

TEST_F(BallStatesTest, RebounderCalculatesJumpTimeOnce) {
    Player& rebounder = attacker(0);
    Place(rebounder, 0, -3);
    AIState& trace = StateOf<AIState>(rebounder, Type::eTraceBall);
    trace.OnEnter(nullptr);
    ball().ReboundingBall(rebounder.position() + IM::Vector3{Number::zero, N(3.4), Number::zero}, IM::Vector3::zero);
    SeedNextValue(50);  // a small misjudgement of the ball's height
    const uint64_t before = draws();
    trace.Update(match.deltaTime);
    EXPECT_EQ(draws() - before, 1u);
    int updates = 0;
    // The loop ends at the first proposal, whatever its state. The limit of 20 keeps it from
    // running for ever if he does not jump.
    while (TakeProposals(rebounder).empty() && updates < 20) {
        trace.Update(match.deltaTime);
        ++updates;
    }
    // Still one draw in total: the later updates wait without judging the height again.
    EXPECT_EQ(draws() - before, 1u);
    EXPECT_GT(updates, 0);
    EXPECT_LT(updates, 20);
}

TEST_F(BallStatesTest, BlockedPlayerStepsAsideBeforeChasingLooseBall) {
    Player& chaser = attacker(0);
    Place(defender(0), 0, -4);
    // Seen from the chaser, the ball lies 1 m behind the defender, who blocks the way.
    ball().SetInitPos(defender(0).position() + IM::Vector3::forward);
    ball().set_m_ballState(BallState::eLoseBall);
    ball().curVel = IM::Vector3::zero;
    AIState& trace = StateOf<AIState>(chaser, Type::eTraceBall);
    for (const double side : {-1.0, 1.0}) {
        Place(chaser, 0.2 * side, -4.8);
        chaser.m_StateMachine->SetState(PlayerStateType::eBoxoutKnocked, true);
        // The state has to see the knock in an update of its own, before he stands again.
        trace.Update(Number::zero);
        chaser.m_StateMachine->SetState(PlayerStateType::eStand, true);
        trace.Update(Number::zero);
        // He steps 1 m to the side he is already on: from x -0.2 to -1.2, or from 0.2 to 1.2.
        EXPECT_EQ(trace.m_moveTarget(), chaser.position() + IM::Vector3::right * N(side));
        trace.ArriveAtMoveTarget();
        trace.Update(Number::zero);
        EXPECT_EQ(trace.m_moveTarget(), ball().position());
    }
}

}  // namespace
}  // namespace hc
