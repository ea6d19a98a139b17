// The post-up. A player with the ball turns his back to the basket and backs his defender down. When they touch, they
// lean on each other. This is a contest: their strength and a random number decide repeatedly who is winning. While the
// attacker is winning, he pushes the defender back. From there he shoots, turns to the basket, or spins away.
//
//     BackToBack <-> BackToBackForward -> BackCompete -> BackToStand -> BackTurnRun
//     the defender:                       BackBlock, or BackDown when he is knocked over
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

// The player stands with his back to the basket.
class PlayerState_BackToBack : public PlayerState_Skill {
public:
    PlayerState_BackToBack(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    IM::Vector3 m_dirPlayerToBasket;  // direction to the basket when he turned round
    bool m_bKeepState = false;        // the stick points away from the basket, which keeps him in this state
};

// The player backs towards the basket.
class PlayerState_BackToBackForward : public PlayerState {
public:
    PlayerState_BackToBackForward(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    bool MeetDefender(Player& defender);

    IM::Vector3 m_dirPlayerToBasket;
};

// The attacker's side of the contest: he leans on his defender.
class PlayerState_BackCompete : public PlayerState {
public:
    PlayerState_BackCompete(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

private:
    bool _Competing(const Player& defender) const;
    void _CalcCompete(Player* defender);
    void End(PlayerStateType next, bool isForced);

    IM::Vector3 m_dirPlayerToBasket;
    bool isCompeteWin = false;
    // The contest is decided again when the clip has played this many times since it started. Each decision adds 1. If
    // the player enters this state with 1, a new contest begins. Otherwise the previous contest continues, and its last
    // winner is still winning.
    int32_t curAnimStep = 1;
    bool m_bKeepState = false;
};

// The defender's side of the contest: he leans against the attacker.
class PlayerState_BackBlock : public PlayerState {
public:
    PlayerState_BackBlock(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    Player* m_competor = nullptr;  // the attacker who leans on him; set before the transition

private:
    IM::Vector3 dirAttackerToBasket;
    bool isCompeteWin = false;
};

class PlayerState_BackDown : public PlayerState {
public:
    PlayerState_BackDown(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;

protected:
    void _OnActionDone() override;
};

// The player turns to the basket.
class PlayerState_BackToStand : public PlayerState {
public:
    PlayerState_BackToStand(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    bool isCompeting = false;  // whether the defender was leaning on the player when the turn began

protected:
    void _OnActionDone() override;
};

// The player spins past his defender on one side. A defender who moves towards the other side is beaten.
class PlayerState_BackTurnRun : public PlayerState {
public:
    static constexpr IM::Number STAMINA_COST = IM::Number::FromInt(45);

    PlayerState_BackTurnRun(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    void OnBallGrounded();

    bool isTurnLeft = false;

protected:
    void _OnActionDone() override;

private:
    IM::Vector3 dirToBasket;
    Player* m_beaten = nullptr;  // the defender who moved towards the wrong side: he stands still until he stumbles
    bool eventHandled = false;
};

}  // namespace hc
