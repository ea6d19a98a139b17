// What a defender does with his body: he slides in front of his opponent, follows a crossover, and disturbs a shooter.
#pragma once

#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/PseudoRandom.h"

namespace hc {

// The defensive stance, held as long as the command is. The ball's holder is knocked back if he runs into the defender.
class PlayerState_Defense : public PlayerState {
public:
    PlayerState_Defense(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

private:
    bool GoesOn() const;
    bool _IsDefended(const Player& target) const;
    core::AnimType _GetDefenseType() const;

    IM::Number m_fSpeedDefense;
    IM::Number m_changeTypeCD;  // seconds until the clip may change again
};

// Follows an opponent's crossover or drive to the position where it ends. The two players may collide there.
class PlayerState_DefenseCross : public PlayerState {
public:
    PlayerState_DefenseCross(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    // Sends a defender to `targetPos`, which the crosser reaches after `time` seconds.
    static void Follow(Player& defender, Player& crosser, const IM::Vector3& targetPos, IM::Number time);

    bool mustCollide = false;  // for a tutorial: the two players always collide
    bool dontFall = false;     // for a tutorial: the crosser stays on his feet

protected:
    void _OnActionDone() override;

private:
    static IM::Number _CalcCrossCollideRate(const Player& crosser, const Player& defender);
    void InitState();
    void Collide();

    Player* crosser = nullptr;
    IM::Vector3 targetPos;
    IM::Number time;
    IM::Vector3 dirMove;
    IM::Number speed;
    bool toCollide = false;
    bool collided = false;
    IM::Number elapsedTime;
    PseudoRandom random;
};

class PlayerState_Disturb : public PlayerState {
public:
    PlayerState_Disturb(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

protected:
    void _OnActionDone() override;
};

}  // namespace hc
