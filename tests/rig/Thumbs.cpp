/*
 * Turns the wish to push the stick or hold a command into touches on the controls that the match
 * view currently shows. Push() and Hold() advance by one step per call, such as touch, move or
 * lift, so a caller repeats them for as long as the wish lasts. With one finger, both share
 * m_held, m_leftStick and m_wantedButton, which keep the finger from being on stick and button at
 * once.
 */
#include "tests/rig/Thumbs.h"

#include "client/hud/input/UController.h"
#include "client/hud/input/UIJoystick.h"
#include "client/views/MatchView.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/UIRoot.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

constexpr int kLeftThumb = 90, kRightThumb = 91;
constexpr double kSecondsToGetThere = 0.3;  // from the stick to a button, or back

UController* ShownController() {
    const MatchView* const view = MatchView::Current();
    if (!view || view->matchLoading) return nullptr;  // the loading screen still covers the controls
    return view->m_uiController && view->m_uiController->isOn() ? view->m_uiController.get() : nullptr;
}

}  // namespace

bool Thumbs::hasOneFinger() const {
    return m_client.setup.fingers == 1;
}

void Thumbs::Push(Vector2 direction) {
    const UController* const controller = ShownController();
    // A button last wanted at 10.0 s keeps the single finger off the stick until 10.3 s, even if
    // the button is already released.
    const bool isAway =
        hasOneFinger() && (m_held != Command::None || Clock::Seconds() < m_wantedButton + kSecondsToGetThere);
    if (!controller || direction == Vector2() || isAway) {
        if (!std::exchange(m_isOnStick, false)) return;
        m_client.FingerUp(kLeftThumb);
        m_leftStick = Clock::Seconds();
        return;
    }
    const SceneObject& stick = *controller->joystick;
    const Vector2 middle = m_client.PlaceOf(*stick.Find("joystickDir"));
    if (!std::exchange(m_isOnStick, true)) return m_client.FingerDown(kLeftThumb, middle);
    // The radius is in units of the interface, while fingers move in pixels. Normalizing makes
    // even a tiny direction reach the rim.
    const float reach = stick.GetComponent<UIJoystick>()->radius * stick.GetComponentAbove<UIRoot>()->pixelsPerUnit();
    m_client.FingerMove(kLeftThumb, middle + Normalized(direction) * reach);
}

SceneObject* Thumbs::ButtonFor(Command command) {
    const UController* const controller = ShownController();
    if (!controller) return nullptr;
    for (const UController::Button& button : controller->m_btns) {
        if (button.icon->spriteName() == EnumName(command)) return &button.btn->object();
    }
    return nullptr;
}

bool Thumbs::Hold(Command command) {
    const SceneObject* const button = ButtonFor(command);
    if (button && hasOneFinger()) {
        m_wantedButton = Clock::Seconds();
        Push({});
        // The finger is still under way, so this reports success although m_held is still None. If
        // it left the stick at 5.0 s, it presses from 5.3 s on.
        if (Clock::Seconds() < m_leftStick + kSecondsToGetThere) return true;
    }
    if (m_held != Command::None) {
        // The pressed button may show another command by now. Then the thumb has to leave it.
        if (command == m_held && button && button->GetComponent<Button>()->isPressed()) return true;
        // A change of command takes two calls: this one lifts the thumb, and the next one presses
        // the new button.
        m_client.FingerUp(kRightThumb);
        m_held = Command::None;
    } else if (button) {
        m_client.FingerDown(kRightThumb, m_client.PlaceOf(*button));
        m_held = command;
    }
    return button != nullptr;
}

void Thumbs::LetGo() {
    Push({});
    Hold(Command::None);
}

}  // namespace hc
