#include "client/hud/input/InputReader.h"

#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "client/hud/input/InputManager.h"
#include "client/hud/input/UController.h"
#include "client/hud/input/ValidCommands.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/UIManager.h"
#include "client/views/MatchView.h"
#include "matchcore/ai/AISystem_Assist.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

constexpr float kDegreesPerCode = 15;
// Index of the button that makes the player run for a loose ball or, if he has the ball, pass it.
constexpr size_t kChaseButton = 3;

}  // namespace

bool InputReader::HidesControls(MatchStateType state) {
    using enum MatchStateType;
    return state == eGoal || state == eGoalSpecial || state == eOverTime;
}

void ReadMatchInput(GameMatch* match, MatchView* view) {
    InputManager& manager = InputManager::Instance();
    const bool isFormOpen = UIManager::Current() && UIManager::Current()->IsUIActived();
    if (isFormOpen) manager.Reset();
    if (!match || !view) return;
    if (!isFormOpen) manager.Update(view->m_uiController.get());
    InputReader::Instance().Update(match, view);
}

void InputReader::Update(GameMatch* match, MatchView* view) {
    if (!match || !view) return;
    UController* const controller = view->m_uiController.get();
    validCmdList.clear();
    if (player && player->m_team && player->m_skillSystem && match->mCurScene) {
        ListValidCommands(*player, validCmdList);
        if (controller) controller->UpdateBtnCmd(validCmdList, player, InputManager::Instance().CmdBtnClicked);
    }
    // Makes the controls visible only after UpdateBtnCmd(). In the frame in which a cutscene ends, the buttons still
    // have the cutscene's commands until that call.
    if (controller) controller->set_isTransparent(HidesControls(match->curState()));
    // After this client has joined a game server, the server assumes that stick and buttons are released.
    const uint32_t enterCount = MatchMsgCenter::Instance().enterCount();
    if (std::exchange(m_enterCount, enterCount) != enterCount) {
        curDir = InputDirection::None;
        curCmd = Command::None;
    }
    // While input is disabled, stick and buttons count as released. If the release couldn't be sent, this sends it
    // again.
    const InputDirection direction =
        m_isEnabled ? ConvertToDirection(InputManager::Instance().HvDirection) : InputDirection::None;
    const double turn = static_cast<double>(match->config().turnLength()) / 1000;
    const Command command = m_isEnabled ? LetBoxoutEnd(DropEarlyPass(ChooseCommand(controller)), turn) : Command::None;
    if ((direction != curDir || command != curCmd) && !Send(direction, command)) return;
    if (command == Command::TouchScreen) screenTouched = false;
    if (command == Command::EndShowRule) endShowRule = false;
}

Command InputReader::ChooseCommand(const UController* controller) const {
    if (screenTouched) return Command::TouchScreen;
    if (endShowRule) return Command::EndShowRule;
    if (!controller) return Command::None;
    const InputManager::ButtonStates& held = InputManager::Instance().CmdBtnClicked;
    for (size_t i = 0; i < std::min(held.size(), controller->m_btns.size()); ++i) {
        const Command command = controller->m_btns[i].cmd;
        if (!held[i] || command == Command::None) continue;
        return i == kChaseButton && IsDelayAction(player, curCmd, command) ? player->m_aiAssist->curCommand() : command;
    }
    return Command::None;
}

// Returns None for a pass that the player can't make yet. The engine wouldn't let him pass now, but it would already
// choose the receiver of his next pass.
Command InputReader::DropEarlyPass(Command wanted) const {
    const PlayerState* const state = player ? player->m_StateMachine->m_curState() : nullptr;
    return wanted == Command::Pass && state && !state->CanPass() ? Command::None : wanted;
}

// Boxing out ends only in a simulation turn without a pressed button, but a thumb that rolls from one button to the
// next never releases both. So this function returns None first, and then the new command. Each lasts for two turns.
// Otherwise both could arrive in the same turn, which keeps only the latest input.
Command InputReader::LetBoxoutEnd(Command wanted, double turn) {
    const double now = World::Instance().time().realNow;
    if (now < m_staysUntil) {
        if (wanted != Command::None && wanted != curCmd) m_next = wanted;
        return curCmd;
    }
    // The player may also be boxing out because the computer controlled him until now.
    const bool isBoxingOut = curCmd == Command::Boxout ||
                             (curCmd != Command::None && player && player->m_moveType == core::MoveType::eMT_Boxout);
    const bool goesOn = !isBoxingOut || wanted == curCmd || wanted == Command::Boxout;
    if (goesOn && m_next == Command::None) return wanted;
    m_staysUntil = now + 2 * turn;
    if (m_next != Command::None) return std::exchange(m_next, Command::None);
    m_next = wanted;
    return Command::None;
}

bool InputReader::Send(InputDirection direction, Command command) {
    if (!GameMsgSender::SendInput(direction, command)) return false;
    Debug::LogFormat("Input: {0} {1}", static_cast<int>(direction), command);
    curDir = direction;
    curCmd = command;
    onSent(direction, command);
    return true;
}

void InputReader::Reset() {
    player = nullptr;
    validCmdList.clear();
    m_next = Command::None;
}

void InputReader::set_enabled(bool enabled) {
    m_isEnabled = enabled;
    m_next = Command::None;
    if (!enabled) Send(InputDirection::None, Command::None);
}

InputDirection InputReader::ConvertToDirection(float horizontal, float vertical) {
    if (horizontal == 0 && vertical == 0) return InputDirection::None;
    float degrees = std::atan2(horizontal, vertical) * kRadToDeg;
    if (degrees < 0) degrees += 360;
    const auto code = static_cast<InputDirection>(1 + static_cast<int>(degrees / kDegreesPerCode));
    // The protocol has no code for the last sector, so this uses the first one, which is next to it.
    return IsRealDirection(code) ? code : InputDirection{1};
}

}  // namespace hc
