// One thing that a computer player can have in mind: to guard his man, to go for a loose ball, to shoot. It decides on
// its tick, which comes at the pace of the player's profile, or in every update; it acts by choosing a skill for the
// player and by sending him somewhere, and proposes to its brain what should come next. A state lives as long as its
// brain, and keeps its fields from one visit to the next.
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

    // The state before; none for the first, and this one itself when it is entered again.
    virtual void OnEnter(AIState* lastState) {}
    // Drives the tick. A state that decides in every update doesn't call it.
    virtual void Update(IM::Number fDeltaTime) { m_timerTick.Update(fDeltaTime); }
    virtual void OnTick() {}
    virtual void OnExit() {}
    // In every update in which he touches another player.
    virtual void OnPlayerCollided(Player* colPlayer) {}
    virtual void ArriveAtMoveTarget() {}

    // Where he was sent last.
    const IM::Vector3& m_moveTarget() const;
    // False when he stands there already or can't move.
    bool PlayerTryMoveToTarget(const IM::Vector3& value);
    // The ball he holds, or the match's.
    UBasketball* m_ball() const;

    const AIStateType m_eType;
    AISystem& m_system;
    Player& m_player;
    GameMatch& m_match;
    UBasket& m_basket;

protected:
    bool PlayerIsIn(PlayerStateType state) const;
    // Whether what he does now leaves room for a command.
    bool PlayerAccepts(Command command) const;
    // The computer only stands in for a person who has left him alone.
    bool InIdleTakeOver() const;
    // Makes the skill that fits a command best the player's next one; none when nothing fits.
    SkillInstance* RequestSkill(Command command, EDirection direction = EDirection::eNone);
    void WarnNoSkill(Command command) const;

private:
    MatchTimer m_timerTick;
};

}  // namespace hc
