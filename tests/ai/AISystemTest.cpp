/*
 * Checks how an AISystem chooses among proposed states, changes between them and ticks them.
 * FakeBrain fills the system with FakeStates that write to one shared log, so a test can compare
 * the exact order of enter, tick and exit. SetTransaction only collects proposals; the next Update
 * makes the choice, and Update with zero does so without letting time pass towards a tick. The
 * tests also count the random numbers that are drawn on the way.
 */
#include "matchcore/ai/AISystem.h"

#include "tests/ai/AITest.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

using IM::Number;
using Type = AIStateType;

// 51/1024 s is 0.0498 s, so sums stay a little short of round times: 4 updates make 0.199 s and 40
// make 1.992 s.
constexpr Number STEP = Number::Raw(51);  // an update of 50 ms

// Logs its own calls.
class FakeState : public AIState {
public:
    FakeState(AISystem& system, AIStateType type, std::vector<std::string>& log) : AIState(system, type), m_log(log) {}
    void OnEnter(AIState* last) override {
        m_log.push_back(Format("enter {0} from {1}", m_eType, last ? Format("{0}", last->m_eType) : "none"));
    }
    void OnTick() override { m_log.push_back(Format("tick {0}", m_eType)); }
    void OnExit() override { m_log.push_back(Format("exit {0}", m_eType)); }

private:
    std::vector<std::string>& m_log;
};

class FakeBrain : public AISystem {
public:
    FakeBrain(GameMatch& match, Player& player, uint32_t aiID = 0) : AISystem(match, player, Type::eInit, aiID) {
        // _BuildAIState is virtual and hands out m_log, so it must run after the base constructor
        // has ended and m_log exists. Init also enters eInit, which leaves a first entry in the
        // log.
        Init();
    }
    std::vector<std::string> TakeLog() { return std::exchange(m_log, {}); }
    using AISystem::_SetAIState;

protected:
    void _BuildAIState() override {
        // eOffense is left out, and the test of a missing state relies on that.
        for (const Type type : {Type::eInit, Type::eDefense, Type::eSteal, Type::eShoot, Type::ePass}) {
            _AddState(std::make_unique<FakeState>(*this, type, m_log));
        }
    }

private:
    std::vector<std::string> m_log;
};

class AISystemTest : public AITest {
protected:
    FakeBrain brain{match, defender(0)};
};

TEST_F(AISystemTest, OneRandomNumberChoosesProposalByOdds) {
    struct Proposal {
        Type state;
        int odds;
    };
    struct Case {
        std::vector<Proposal> proposals;
        int32_t value;
        Type winner;
    };
    // Of 1024 steps, 30 in 100 is 307.2, rounded to 307: values 0 to 306 choose the steal, 307 and
    // above the defence.
    const std::vector<Proposal> steal = {{Type::eSteal, 30}, {Type::eDefense, 70}};
    // Each share is 341.3, rounded to 341, so the bounds are 341 and 682, and the last state gets
    // 342 steps.
    const std::vector<Proposal> thirds = {{Type::eSteal, 1}, {Type::eDefense, 1}, {Type::eShoot, 1}};
    // In the last case the defence has 100 of 100098, about 1 step of 1024, which the value 0 just
    // hits.
    const Case cases[] = {
        {{{Type::eSteal, 100}}, 1023, Type::eSteal},
        {steal, 306, Type::eSteal},
        {steal, 307, Type::eDefense},
        {thirds, 340, Type::eSteal},
        {thirds, 341, Type::eDefense},
        {thirds, 682, Type::eShoot},
        // The weights are converted to rounded shares, and the last proposal gets the remainder.
        {thirds, 1023, Type::eShoot},
        // A second proposal of the same state is ignored.
        {{{Type::eSteal, 30}, {Type::eSteal, 1000}, {Type::eDefense, 70}}, 307, Type::eDefense},
        // A pass with this weight is always chosen. With a lower weight, the random number decides.
        {{{Type::eDefense, 100}, {Type::ePass, 99999}}, 0, Type::ePass},
        {{{Type::eDefense, 100}, {Type::ePass, 99998}}, 0, Type::eDefense},
    };
    for (const auto& [proposals, value, winner] : cases) {
        SCOPED_TRACE(Format("{0} at {1}", winner, value));
        brain.Reset();
        for (const auto& [state, odds] : proposals) brain.SetTransaction(state, Number::FromInt(odds));
        SeedNextValue(value);
        // Read after seeding, since that replaces the generator whose count draws() returns.
        const uint64_t before = draws();
        brain.Update(Number::zero);
        EXPECT_EQ(brain.m_curState()->m_eType, winner);
        EXPECT_EQ(draws() - before, 1u);
    }
}

TEST_F(AISystemTest, ZeroOddsDrawNoRandomNumber) {
    brain.SetTransaction(Type::eSteal, Number::zero);
    const uint64_t before = draws();
    brain.Update(Number::zero);
    brain.Update(Number::zero);
    EXPECT_EQ(draws(), before);
    EXPECT_EQ(brain.m_curState()->m_eType, Type::eInit);
}

TEST_F(AISystemTest, OnlyAForcedProposalEntersTheCurrentStateAgain) {
    EXPECT_EQ(brain.TakeLog(), Proposals{"enter eInit from none"});
    brain.SetTransaction(Type::eInit);
    brain.Update(Number::zero);
    EXPECT_EQ(brain.TakeLog(), Proposals{});
    brain.SetTransaction(Type::eInit, AISystem::DEFAULT_ODDS, true);
    brain.Update(Number::zero);
    EXPECT_EQ(brain.TakeLog(), (Proposals{"exit eInit", "enter eInit from eInit"}));
}

TEST_F(AISystemTest, TurnedOffItForgetsItsProposalsAndBeginsAnew) {
    brain.SetTransaction(Type::eSteal);
    brain.Update(Number::zero);
    brain.SetTransaction(Type::eShoot);
    brain.TakeLog();
    brain.set_m_enable(false);
    EXPECT_EQ(brain.TakeLog(), (Proposals{"exit eSteal", "enter eInit from eSteal"}));
    // A second is more than enough for a tick, yet time spent turned off must not lead to one
    // later.
    brain.Update(Number::one);
    brain.set_m_enable(true);
    brain.Update(Number::zero);
    EXPECT_EQ(brain.TakeLog(), Proposals{});
}

TEST_F(AISystemTest, StatesTickAtThePaceOfTheProfile) {
    brain.TakeLog();
    for (int update = 0; update < 4; ++update) brain.Update(STEP);
    EXPECT_EQ(brain.TakeLog(), Proposals{});
    brain.Update(STEP);
    EXPECT_EQ(brain.TakeLog(), Proposals{"tick eInit"});
}

TEST_F(AISystemTest, OnlyComputerPlayersDrawStickDirectionEveryTwoSeconds) {
    for (const auto& [mode, drawn] : {std::pair(PlayerOperMode::AI, 1u), std::pair(PlayerOperMode::None, 0u)}) {
        FakeBrain fresh(match, defender(0));
        defender(0).set_operMode(mode);
        defender(0).m_curInputDir = 20;
        const uint64_t before = draws();
        for (int update = 0; update < 40; ++update) fresh.Update(STEP);
        // After 1.992 s the mark 20 is still there. The 41st update passes 2 s and replaces it
        // with a value below 16, without drawing a random number if the mode is None.
        EXPECT_EQ(defender(0).m_curInputDir, 20);
        fresh.Update(STEP);
        EXPECT_EQ(draws() - before, drawn);
        EXPECT_LT(defender(0).m_curInputDir, 16);
    }
}

TEST_F(AISystemTest, MissingStateOrProfileIsLoggedAndIgnored) {
    LogRecorder log;
    brain.SetTransaction(Type::eOffense);
    EXPECT_EQ(log.Take(), Proposals{"error: Unsupported state: eOffense"});
    brain._SetAIState(Type::eOffense, true);
    EXPECT_EQ(log.Take(), Proposals{"error: Can not find state: eOffense"});
    EXPECT_EQ(brain.m_curState()->m_eType, Type::eInit);

    // An ID without a profile costs one log entry and leads to the same profile as ID 0, which
    // brain uses.
    const FakeBrain stranger(match, defender(0), 12345);
    EXPECT_EQ(log.Take().size(), 1u);
    EXPECT_EQ(&stranger.AI, &brain.AI);
}

}  // namespace
}  // namespace hc
