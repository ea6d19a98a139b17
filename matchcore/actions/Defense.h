// What a defender does with his body: slides before his man, answers a crossover, and stretches a hand into a shooter's
// sight.
#pragma once

#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/PseudoRandom.h"

namespace hc {

// Lasts as long as the command is held. A man with the ball who runs into him bounces off.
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
    IM::Number m_changeTypeCD;  // until the clip may change again
};

// He read a crossover or a drive, and goes where it leads. There the two may collide.
class PlayerState_DefenseCross : public PlayerState {
public:
    PlayerState_DefenseCross(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    // Sends a defender to the place that the crosser reaches after that time.
    static void Follow(Player& defender, Player& crosser, const IM::Vector3& targetPos, IM::Number time);

    bool mustCollide = false;  // a lesson wants to show the collision,
    bool dontFall = false;     // and the crosser on his feet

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
