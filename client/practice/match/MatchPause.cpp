#include "client/practice/match/MatchPause.h"

#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/session/Client.h"
#include "client/session/match/VirtualGameServer.h"
#include "client/views/MatchView.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/players/Player.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"

namespace hc {

namespace {

bool IsHeld(const Button& button) {
    const UICamera* const camera = UICamera::Current();
    return camera && camera->IsTapping(button.object());
}

// Raises the button's press event if the player still holds it after he has had time to read what to do.
Routine PressIfStillHeld(Ref<Button> button) {
    constexpr double kSecondsToRead = 2;
    co_await WaitRealSeconds(kSecondsToRead);
    if (button && IsHeld(*button)) EventListener::Get(button->object()).onPress(button->object(), true);
}

}  // namespace

bool MatchPause::UntilPressed(MatchView& view, const std::vector<Command>& commands, std::function<void()> onPress) {
    m_presses.clear();
    // Updates the buttons, so that they show the commands that are valid now.
    InputReader::Instance().Update(view.match(), &view);
    for (const UController::Button& button : view.m_uiController->m_btns) {
        if (std::ranges::count(commands, button.cmd) == 0) continue;
        const auto hear = [this, command = button.cmd, onPress](SceneObject&, bool isDown) {
            VirtualGameServer* const server = VirtualGameServer::Instance();
            if (!isDown || !server) return;
            if (onPress) onPress();
            // Simulation turns from before the pause may still be queued, and are played before the turn with this
            // command. So the player also gets the command directly.
            if (const Player* const player = InputReader::Instance().player)
                player->m_inputDispatcher->AddInput({InputDirection::None, command});
            server->ForceExecCmd(command);
            Resume();
        };
        m_presses.push_back(EventListener::Get(button.btn->object()).onPress.Add(hear));
        if (IsHeld(*button.btn)) view.StartCoroutine(PressIfStillHeld(button.btn));
    }
    Client::Current()->set_pause(isWaiting());
    return isWaiting();
}

void MatchPause::Resume() {
    if (!std::exchange(m_presses, {}).empty()) Client::Current()->set_pause(false);
}

}  // namespace hc
