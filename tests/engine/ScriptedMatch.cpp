/*
 * Plays a match from scripted inputs, so that a test can bring about an exact situation. Each
 * turn, the persons are called in order for their inputs, the match plays one turn with them, and
 * the log then notes the outcome. Between turns, a test can skip to open play or put players where
 * it needs them.
 */
#include "tests/engine/ScriptedMatch.h"

#include <gtest/gtest.h>

#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

Person Script(std::vector<Step> steps) {
    return [steps = std::move(steps), at = size_t{0}, turn = 0]() mutable -> TurnInput {
        // A loop, so that steps of zero turns are skipped. With steps of 1 and 2 turns, call 1
        // plays the first step, calls 2 and 3 the second, and from call 4 on `at` is 2 and no
        // input is sent.
        while (at < steps.size() && turn >= steps[at].turns) {
            ++at;
            turn = 0;
        }
        ++turn;
        return at < steps.size() ? TurnInput{steps[at].stick, steps[at].button}
                                 : TurnInput{InputDirection::None, Command::None};
    };
}

MatchSetup OneOnOne() {
    MatchSetup setup;
    setup.seconds = 60;
    setup.home = {.roles = {1001}, .driver = MatchSetup::Side::Driver::Persons};
    setup.away = {.roles = {1009}, .driver = MatchSetup::Side::Driver::Persons};
    return setup;
}

MatchSetup ThreeOnThree() {
    MatchSetup setup;
    setup.home = {.roles = {1009, 1001, 1005}, .driver = MatchSetup::Side::Driver::OnePerson};
    setup.away.roles = {1010, 1003, 1007};
    return setup;
}

ScriptedMatch::ScriptedMatch(const MatchSetup& setup) : m_game(setup) {}

void ScriptedMatch::Play(int turns) {
    for (; turns > 0; --turns) {
        std::vector<TurnInput> inputs;
        for (const Person& person : persons) inputs.push_back(person());
        m_game.PlayTurn(std::move(inputs));
        m_log.Note();
    }
}

bool ScriptedMatch::PlayUntil(const std::function<bool()>& isThere, int mostTurns) {
    // The condition is checked before each turn and once more after the last one. With `mostTurns`
    // 0 it is checked once and nothing is played.
    for (int turn = 0; !isThere(); ++turn) {
        if (turn == mostTurns) return false;
        Play();
    }
    return true;
}

void ScriptedMatch::StartPlaying() {
    match.m_stateMachine->SetState(MatchStateType::ePlaying);
    for (Player* player : *match.playerMgr) player->m_StateMachine->SetState(PlayerStateType::eStand);
}

UBasketball& ScriptedMatch::ball() {
    return *match.mCurScene->mBall();
}

void ScriptedMatch::Place(Player& player, double x, double z, int facing) {
    player.set_position({N(x), IM::Number::zero, N(z)});
    // `facing` is an index into the table of move directions, so it must not be negative or beyond
    // its end.
    player.set_forward(Player::moveDirections[static_cast<size_t>(facing)]);
    match.playerMgr->GameLateUpdate(IM::Number::zero);
}

}  // namespace hc
