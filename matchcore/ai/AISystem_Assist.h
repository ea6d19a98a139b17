// A small AI that carries out two commands for a person. Defense keeps his player between the attacker and the basket,
// until the person moves the stick. TraceBall runs the player to the ball, while the person holds the button. The AI
// switches itself on for such a command, and off after it.
#pragma once

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"

namespace hc {

class AI_Assist_Init;

class AISystem_Assist : public AISystem {
public:
    AISystem_Assist(GameMatch& match, Player& player);

    void Update(IM::Number fDeltaTime) override;
    // Ends the current command, and switches this AI off.
    void Disable();

    // The command that this AI carries out. Defense lasts for one update, and InputDispatcher repeats it. TraceBall
    // lasts until another command comes.
    Command curCommand() const { return _curCommand; }
    void set_curCommand(Command command);
    // Whether the next command only ends `currentCmd`, and isn't carried out itself.
    bool IsDelayNextCommand(Command currentCmd) const { return currentCmd == Command::TraceBall; }
    // Whether `nextCmd` has to wait until the person releases the button. One button is used both to run for the ball
    // and to pass. If the person still holds it down when his player gets the ball, the player must not pass
    // immediately. `currentCmd` has no effect.
    bool IsDelayAction(Command currentCmd, Command nextCmd) const {
        return _curCommand == Command::TraceBall && nextCmd == Command::Pass;
    }
    SkillInstance* toSkillInstance() const { return _toSkillInstance; }

protected:
    void _BuildAIState() override;

private:
    void Enable(AIStateType state);

    Command _curCommand = Command::None;
    SkillInstance* _toSkillInstance = nullptr;  // the skill for AI_Assist_Steal; always nullptr
    AI_Assist_Init* stateInit = nullptr;
};

// ---- states

class AI_AssistState : public AIState {
protected:
    AI_AssistState(AISystem_Assist& assist, AIStateType type) : AIState(assist, type), m_assist(assist) {}

    // Steers the player along `way`, the vector to his target. At the target he stops, and his move type becomes
    // `moveTypeThere`.
    void SteerAlong(const IM::Vector3& way, core::MoveType moveTypeThere);

    AISystem_Assist& m_assist;
};

// Waits for a command, then proposes the state that carries it out.
class AI_Assist_Init : public AI_AssistState {
public:
    explicit AI_Assist_Init(AISystem_Assist& assist) : AI_AssistState(assist, Type::eAssistInit) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    AIStateType nextState = Type::eAssistInit;
};

// Goes to the holder of the ball and steals it. Unused: no command leads to this state.
class AI_Assist_Steal : public AI_AssistState {
public:
    explicit AI_Assist_Steal(AISystem_Assist& assist) : AI_AssistState(assist, Type::eAssistSteal) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void ArriveAtMoveTarget() override { arrived = true; }

private:
    static bool InAutoPosition(const Player& player, const UBasketball* ball);
    void Steal(SkillInstance* skill);

    SkillInstance* cachedSkill = nullptr;
    bool arrived = false;
};

class AI_Assist_Defense : public AI_AssistState {
public:
    explicit AI_Assist_Defense(AISystem_Assist& assist) : AI_AssistState(assist, Type::eAssistDefense) {}
    void Update(IM::Number fDeltaTime) override;

    // Returns how far in front of the attacker to stand, in metres. The distance grows with his distance from the
    // basket.
    static IM::Number GuardDistance(IM::Number attackerToBasket);

private:
    void Disturb(const Player& attacker);
};

class AI_Assist_TraceBall : public AI_AssistState {
public:
    explicit AI_Assist_TraceBall(AISystem_Assist& assist) : AI_AssistState(assist, Type::eAssistTraceBall) {}
    void Update(IM::Number fDeltaTime) override;
};

}  // namespace hc
