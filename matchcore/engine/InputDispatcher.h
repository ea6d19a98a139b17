// Turns a person's input into actions of his player: the stick into a direction to move, a button into a skill that the
// player's state performs in the next update. Inputs wait in a queue, from which each game update takes one.
#pragma once

#include <deque>
#include <memory>
#include <set>

#include "base/Event.h"
#include "matchcore/ai/IdleTakeOver.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/TurnInfo.h"

namespace hc {

class AutoDefenseTakeOver;
class GameMatch;
class Player;
struct SkillAttr;

class InputDispatcher {
public:
    enum class OffenseType : int32_t { eNone, eShot, eLayup, eDunk, eMax };

    InputDispatcher(GameMatch& match, Player& receiver);
    ~InputDispatcher();

    void AddInput(TurnInput input);
    // Whether new inputs are ignored, because a shot or pass waits in the queue until the player has turned. Always
    // false at present, because a player leaves eLockTurn in the turn in which he enters it.
    bool IsInputQBlock() const;
    void Update(IM::Number deltaTime);
    // Chooses a skill for a command, and stores it in the player.
    void CommandToAction(Command cmd);

    // Returns the direction in which the player moves: forward, back, left or right. `type` defines what counts as
    // forward, such as towards the basket. For ePassTarget, returns the direction of his pass, relative to the way he
    // faces.
    EDirection GetMoveDirection(InputDirType type) const;
    static EDirection GetMoveDirection(const IM::Vector3& forward, const IM::Vector3& dir);

    void DisableCommand(Command cmd) { disabledCommand.insert(cmd); }
    void CancelDisableCommand(Command cmd) { disabledCommand.erase(cmd); }
    void TransmitUncontrolInfo(const InputDispatcher& other);
    // Returns the object that decides whether the player defends automatically.
    const AutoDefenseTakeOver& autoDefTakeOver() const { return *m_autoDefTakeOver; }
    // Returns the object that decides whether the computer plays for a person who holds a button, but doesn't move the
    // stick.
    const IdleTakeOver& idleTakeOver() const { return m_idleTakeOver; }

    bool m_enable() const { return m_enabled; }
    void set_m_enable(bool enable);  // false also clears the queue

    Event<> onScreenTouched;
    Event<> onEndShowRule;
    bool m_enableMove = true;
    Command curCommand = Command::Null;

private:
    void UpdateExtendRushState(IM::Number deltaTime);
    void UpdateInputDirection();
    bool IsAllowedNow(Command cmd) const;
    void DispatchCommand();
    Command ChooseAttack(EDirection direction);
    OffenseType CalcOffenseType(const std::vector<OffenseType>& candidates);
    bool ChoosePassTarget();
    bool IsAlleyoopReady();
    bool MatchShootTurnCondition(const SkillAttr& skill) const;
    void TurnImmediatelyCacheShoot();

    GameMatch& m_match;
    Player& m_player;
    bool m_enabled = true;
    IM::Number rushExtRemain;
    bool rushExtending = false;  // whether a sprint continues although its button was released
    std::unique_ptr<AutoDefenseTakeOver> m_autoDefTakeOver;
    IdleTakeOver m_idleTakeOver;
    TurnInput m_prev = {InputDirection::None, Command::None};
    TurnInput m_current = {InputDirection::None, Command::None};
    std::set<Command> disabledCommand;
    std::deque<TurnInput> inputQ;
};

// Rounds one of the 24 input directions to the nearest of eight.
struct LockTurnHelper {
    static const IM::Vector3& GetLockTurnTo(int dir);
};

}  // namespace hc
