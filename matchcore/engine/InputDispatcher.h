// Turns a person's input into play: the stick into a direction to move, a button into a skill that the player's state
// carries out in the next update. Inputs wait in a queue; each game update takes one.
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
    // While the player turns towards the basket, the shot that waits for it keeps later inputs out.
    bool IsInputQBlock() const;
    void Update(IM::Number deltaTime);
    // Chooses a skill for a command and leaves it with the player.
    void CommandToAction(Command cmd);

    // The direction that the player moves in, as one of forward, back, left and right.
    EDirection GetMoveDirection(InputDirType type) const;
    static EDirection GetMoveDirection(const IM::Vector3& forward, const IM::Vector3& dir);

    void DisableCommand(Command cmd) { disabledCommand.insert(cmd); }
    void CancelDisableCommand(Command cmd) { disabledCommand.erase(cmd); }
    void TransmitUncontrolInfo(const InputDispatcher& other);
    // Whether the player defends by himself.
    const AutoDefenseTakeOver& autoDefTakeOver() const { return *m_autoDefTakeOver; }
    // Whether the computer plays for a person who does nothing.
    const IdleTakeOver& idleTakeOver() const { return m_idleTakeOver; }

    bool m_enable() const { return m_enabled; }
    void set_m_enable(bool enable);  // off also forgets what waits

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
    bool rushExtending = false;  // the sprint goes on after its button was released
    std::unique_ptr<AutoDefenseTakeOver> m_autoDefTakeOver;
    IdleTakeOver m_idleTakeOver;
    TurnInput m_prev = {InputDirection::None, Command::None};
    TurnInput m_current = {InputDirection::None, Command::None};
    std::set<Command> disabledCommand;
    std::deque<TurnInput> inputQ;
};

// Snaps one of the 24 input directions to the nearest of eight.
struct LockTurnHelper {
    static const IM::Vector3& GetLockTurnTo(int dir);
};

}  // namespace hc
