// One state of the AI: what a computer player is trying to do, such as guarding his opponent, going for a loose ball or
// shooting. It decides in OnTick(), at the pace of the player's profile, or in Update(). It acts by choosing a skill
// for the player and by steering him, and proposes the next state to its AISystem. Each state exists as long as its
// AISystem, and keeps its fields from one visit to the next.
#pragma once

#include "matchcore/engine/MatchTasks.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/AIStateType.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/Directions.h"
#include "matchcore/terms/PlayerStateType.h"

namespace hc {

class AISystem;
class GameMatch;
class Player;
class SkillInstance;
class UBasket;
class UBasketball;

class AIState {
public:
    using Type = AIStateType;
    using State = PlayerStateType;

    AIState(AISystem& system, AIStateType type);
    virtual ~AIState() = default;

    // `lastState` is nullptr for the first state, and this state itself if it is entered again.
    virtual void OnEnter(AIState* lastState) {}
    // Calls OnTick() at the pace of the player's profile. An override must call this function if it needs OnTick().
    virtual void Update(IM::Number fDeltaTime) { m_timerTick.Update(fDeltaTime); }
    virtual void OnTick() {}
    virtual void OnExit() {}
    // Called in every update in which he touches another player.
    virtual void OnPlayerCollided(Player* colPlayer) {}
    virtual void ArriveAtMoveTarget() {}

    // Returns the position to which he was last sent.
    const IM::Vector3& m_moveTarget() const;
    // Sends him to a position. False if he stands there already or can't move.
    bool PlayerTryMoveToTarget(const IM::Vector3& value);
    // Returns the ball that he holds, or else the match's ball.
    UBasketball* m_ball() const;

    const AIStateType m_eType;
    AISystem& m_system;
    Player& m_player;
    GameMatch& m_match;
    UBasket& m_basket;

protected:
    bool PlayerIsIn(PlayerStateType state) const;
    // Whether the player's current state accepts a command.
    bool PlayerAccepts(Command command) const;
    // Whether IdleTakeOver lets the computer play for a person.
    bool InIdleTakeOver() const;
    // Chooses a skill for a command at random, by weight. Makes it the player's pending skill, and returns it, or
    // nullptr if none fits.
    SkillInstance* RequestSkill(Command command, EDirection direction = EDirection::eNone);
    void WarnNoSkill(Command command) const;

private:
    MatchTimer m_timerTick;
};

}  // namespace hc
