/*
 * Plays long stretches of a match turn by turn and checks what only shows over time: how many
 * updates the phases and the clock take, the final score, and whether players without a will of
 * their own stay in place. Simulated persons choose their input from the current state of the
 * match instead of a fixed script. The debugger's switches are shared by the whole process, so
 * objects set them and their destructors switch them back, even if a test returns early.
 */
#include <gtest/gtest.h>

#include <map>

#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/states/StartStates.h"
#include "matchcore/terms/Debugger.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

// Returns a person who runs to a loose ball. Once he has it, he shoots if `wantsToShoot`, and otherwise stands still.
Person Player1On1(ScriptedMatch& game, int index, const bool& wantsToShoot) {
    // The game and the flag are captured by reference, so both must outlive the person. This also
    // lets the test change the flag during the match, with effect from the next turn.
    return [&game, index, &wantsToShoot]() -> TurnInput {
        const Player& self = game.player(index);
        // The scene may have no ball yet. This counts as eNone, for which the person stands still.
        const BallState ball = game.match.mCurScene->mBall() ? game.ball().m_ballState() : BallState::eNone;
        if (self.m_bWithBall() && wantsToShoot) return {InputDirection::None, Command::Shoot};
        if (ball != BallState::eLoseBall && ball != BallState::eRebound) return {InputDirection::None, Command::None};
        return {StickTowards(self, game.ball().position()), Command::None};
    };
}

// While this object exists, every shot of the home team goes in.
struct SureShots {
    SureShots() {
        Debugger::Instance().EnableShootRate = true;
        Debugger::Instance().HomeRate = IM::Number::one;
    }
    ~SureShots() { Debugger::Instance().EnableShootRate = false; }
};

}  // namespace

// A turn lasts 50 ms. Each phase must wait for the same number of updates on every machine.
TEST(WholeMatch, EveryPhaseTakesItsExactTime) {
    const SureShots sure;
    ScriptedMatch game;
    bool wantsToShoot = true;
    const bool never = false;
    game.persons = {Player1On1(game, 0, wantsToShoot), Player1On1(game, 1, never)};
    const GameTime& time = *game.match.m_gameTime;
    auto* tipOff = static_cast<MatchStateTipOff*>(game.match.m_stateMachine->GetState(MatchStateType::eTipOff));

    std::map<MatchStateType, std::vector<int>> updates;  // updates that a phase took, each time it was played
    MatchStateType phase = MatchStateType::eNone;
    int running = 0;  // updates of the match clock
    int sinceEntry = 0;
    int toss = 0;
    int zero = 0;
    int timeUp = 0;
    // The limit of 6000 turns, or 300 seconds, ends the loop if the match gets stuck. The check
    // for eOver below then fails.
    while (game.match.curState() != MatchStateType::eOver && game.match.curTurnID < 6000) {
        // Both values are read before the turn, so that the update which brings the clock to zero
        // is still counted, and later ones are not.
        const IM::Number before = time.remainingTime;
        const bool isRunning = !time.m_gameMatchCountStop;
        game.Play();
        ++sinceEntry;
        if (isRunning && before != IM::Number::zero) ++running;
        if (toss == 0 && tipOff->counterDone) toss = sinceEntry;
        if (zero == 0 && time.remainingTime == IM::Number::zero) zero = running;
        // If time is up in the same turn in which the clock reaches zero, `before` is not yet zero
        // and both counts are equal. If it is up later, the count is one higher.
        if (timeUp == 0 && time.m_bTimeUp) timeUp = zero + (before == IM::Number::zero ? 1 : 0);
        if (game.match.curState() == phase) continue;
        // The turn that changes the phase still counts for the phase that ends, and the new phase
        // starts from 0.
        updates[phase].push_back(sinceEntry);
        phase = game.match.curState();
        sinceEntry = 0;
        // After the first goal nobody shoots any more, so the score stays at 2:0 until the time
        // runs out.
        if (phase == MatchStateType::eGoal) wantsToShoot = false;
    }
    SCOPED_TRACE(game.log());
    using enum MatchStateType;
    for (const auto& [waiting, expected] :
         {std::pair(ePlayerCloseUp, 101), std::pair(eGoal, 62), std::pair(eFoul, 42), std::pair(eBegin, 81)}) {
        // Without this check, a phase that never occurred would pass, as the loop below would have
        // nothing to compare.
        EXPECT_FALSE(updates[waiting].empty()) << EnumText(waiting);
        for (const int taken : updates[waiting]) EXPECT_EQ(taken, expected) << EnumText(waiting);
    }
    EXPECT_EQ(toss, 61);
    // More than 60 s / 50 ms = 1200, because the clock uses fixed-point numbers with 1024 parts to
    // the second. A turn is 51.2 parts, cut to 51, and 61440 / 51 = 1204.7, so the clock reaches
    // zero in update 1205.
    EXPECT_EQ(zero, 1205);
    EXPECT_EQ(timeUp, 1206);
    EXPECT_EQ(game.match.curState(), eOver);
    EXPECT_EQ(game.match.m_homeScore(), 2);
    EXPECT_EQ(game.match.m_awayScore(), 0);
    EXPECT_EQ(game.exceptions(), 0);
}

TEST(WholeMatch, DisabledComputerPlayersStandStill) {
    struct Switch {
        Switch() { Debugger::Instance().EnableAI = false; }
        ~Switch() { Debugger::Instance().EnableAI = true; }
    } off;
    MatchSetup setup = ThreeOnThree();
    setup.home.driver = MatchSetup::Side::Driver::Computer;
    // With the computer driving the home team too, no person has to send input, so the match is
    // played directly and without a script.
    HeadlessMatch game(setup);
    const auto places = [&] {
        std::vector<IM::Vector3> all;
        for (const Player* player : *game.match().playerMgr) all.push_back(player->position());
        return all;
    };
    for (int turn = 0; turn < 300; ++turn) game.PlayTurn();  // until the ball lies still
    const auto before = places();
    for (int turn = 0; turn < 100; ++turn) game.PlayTurn();
    // Positions are fixed-point numbers and can be compared exactly: the smallest step by one
    // player within the 100 turns would remain visible here, unless he returned to his place.
    EXPECT_EQ(places(), before);
}

}  // namespace hc
