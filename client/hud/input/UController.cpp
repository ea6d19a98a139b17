/*
 * Connects the buttons in the scene with the commands of the match. Creation binds each row of the
 * key settings to one object and applies a stored layout. After that, UpdateBtnCmd() gives the
 * buttons their commands and releases those whose command was replaced, while FetchBtnState()
 * reports which are pressed. Both work on `m_btns`, whose order is also the order of the flags
 * that callers pass in, so an index means the same button everywhere.
 */
#include "client/hud/input/UController.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "base/Find.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/hud/input/UIJoystick.h"
#include "client/hud/input/ValidCommands.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/KeySettingConfig.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/Preferences.h"
#include "stage/play/Tweens.h"
#include "stage/touch/KeyFinger.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr Key kKeys[InputManager::kButtons] = {Key::J, Key::I, Key::K, Key::L, Key::U};

bool Contains(const std::vector<Command>& commands, Command command) {
    return std::ranges::count(commands, command) > 0;
}

// Returns whether a command lasts as long as its button is held. If the button shows another command for a while, such
// a command continues afterwards without a new press.
bool IsGivenByHolding(Command command) {
    return command == Command::Defense || command == Command::TraceBall;
}

// Asks the camera instead of the button, because LetGo() clears the button's pressed state while
// the finger may still be on it.
bool IsTouched(const Button& button) {
    const UICamera* const camera = UICamera::Current();
    return camera && camera->IsHolding(button.object());
}

// Switches multi-touch on or off, and returns whether it was on before.
bool SetMultiTouch(bool isOn) {
    const UIManager* const manager = UIManager::Current();
    // Without a manager or camera, nothing is switched and the result is false.
    return manager && manager->m_uiCamera && std::exchange(manager->m_uiCamera->multiTouch, isOn);
}

// Changes a copy of the tutorial's tap effect, in which a ring grows out of a finger. Here the ring shrinks onto the
// button that is pressed.
void MakePressRing(const SceneObject& effect) {
    ShowPart(effect, "Finger", false);
    ShowPart(effect, "Diffusion", false);
    for (const std::string_view part : {"Tap", "Diffusion1"}) {
        if (auto* const fade = GameUtils::GetComponentInChild<TweenAlpha>(&effect, part)) {
            fade->from = 1;
            fade->to = 0;
        }
    }
    if (auto* const fall = GameUtils::GetComponentInChild<TweenScale>(&effect, "Diffusion1")) {
        fall->from = Vector3::one * 1.5f;
        fall->to = Vector3::one * 0.7f;
    }
}

}  // namespace

void UController::Button::set_pressEffectEnable(bool enable) {
    if (effectBg) effectBg->SetActive(enable);
}

// --- creation

void UController::OnCreated() {
    // The earlier setting is kept so that OnDestroyed() can restore it.
    m_wasMultiTouch = SetMultiTouch(true);
    BindButtons(ConfigManager::GetConfig<KeySettingConfig>()->KeySettings);
    // Otherwise the template stays null, and UpdateBtnState() shows no rings.
    if (GlobalConst::GIS_RECORD_VEDIO_HIDE_PART()) {
        _button_highlight_template =
            ResourceLoadManager::Instance().LoadPrefab("Prefab/GUI/TapEffect", true, ResourceTag::etGameMatch);
    }
    ApplyLayoutPreferences();
}

void UController::OnDestroyed() {
    SetMultiTouch(m_wasMultiTouch);
    m_btns.clear();
}

// Binds rows to the objects Btn1, Btn2 and so on, and stops at the first number without an object.
// `m_btns` still gets one entry per row. The entries left over have a null `btn` and no commands,
// which is why the other methods test `btn` before they use it.
void UController::BindButtons(const std::vector<KeySetting>& rows) {
    m_btns.assign(rows.size(), {});
    size_t bound = 0;
    for (const KeySetting& row : rows) {
        const SceneObject* const place = object().FindDeep(Format("Btn{0}", bound + 1));
        if (!place) break;
        Button& button = m_btns[bound];
        button = {.index = bound++,
                  .btn = place->GetComponentBelow<hc::Button>(Inactive::Include),
                  .icon = GameUtils::FindComponent<Sprite>(place, "Icon"),
                  .caption = GameUtils::FindComponent<Label>(place, "Caption"),
                  .effectBg = place->Find("Button/Background1"),
                  .validCmds = row.cmds,
                  .filterCmds = row.filters};
        // Starts the button disabled and blank until UpdateBtnCmd() finds a valid command for it.
        Show(button, Command::None);
        // Other teams' templates have no part for the keyboard.
        if (button.btn && button.index < std::size(kKeys) && !button.btn->object().GetComponent<KeyFinger>())
            button.btn->object().AddComponent<KeyFinger>().key = kKeys[button.index];
    }
    if (bound < InputManager::kButtons) {
        Debug::LogErrorFormat("The controller has {0} buttons of {1}.", bound, InputManager::kButtons);
    }
}

void UController::ApplyLayoutPreferences() {
    const Preferences& preferences = Preferences::Instance();
    const auto placeOf = [&preferences](const std::string& name) {
        return Vector3{preferences.GetFloat(name + "_x"), preferences.GetFloat(name + "_y"), 0};
    };
    // A moved stick stays at its stored place: with `centerOnPress` off, it no longer jumps to the
    // finger.
    if (joystick && preferences.GetInt("JoyMove") != 0) {
        if (auto* const stick = joystick->GetComponentBelow<UIJoystick>(Inactive::Include))
            stick->centerOnPress = false;
        joystick->transform.set_localPosition(placeOf("JoyMove"));
    }
    // An x of 0 for the first button counts as "no layout stored". The buttons then keep the
    // position, scale and opacity of the template. The stick has its own switch above and isn't
    // affected.
    if (preferences.GetFloat("Btn_1_x") == 0) return;
    constexpr size_t kStaysInPlace = 2;
    const float scale = preferences.GetFloat("BtnScale");
    for (size_t i = 0; i < btns.size(); ++i) {
        // The third button (index 2) is never moved, but it gets the stored scale and opacity like
        // the others.
        if (i != kStaysInPlace) btns[i]->transform.set_localPosition(placeOf(Format("Btn_{0}", i + 1)));
        btns[i]->transform.set_localScale({scale, scale, 1});
        if (auto* const ground = GameUtils::GetComponentInChild<Sprite>(btns[i].get(), "Button/Background")) {
            ground->set_colour({1, 1, 1, preferences.GetFloat("BtnAlpha")});
        }
    }
}

// --- the buttons' commands

void UController::UpdateBtnCmd(const std::vector<Command>& valid, const Player* player,
                               InputManager::ButtonStates& held) {
    // Runs even if no command has changed, since this button's visibility depends on the player's
    // state and not on `valid`.
    RefreshFourthBtn(player);
    for (Button& button : m_btns) {
        if (!button.btn) continue;
        // The order of `valid` decides, not that of the button's own list. If `valid` has Defense
        // before Shoot, a button that can have both shows Defense.
        const Command* const first =
            FindIf(valid, [&button](Command command) { return Contains(button.validCmds, command); });
        const Command old = button.cmd;
        const Command now = first ? *first : Command::None;
        // Must come before the early `continue`: once the finger is lifted, the remembered command
        // has to be forgotten even if the button's command stays the same.
        if (!IsTouched(*button.btn)) button.resting = Command::None;
        // The button stays enabled, so that a press still shows why he can't shoot yet.
        SetFaint(button, now == Command::Shoot && player && MustTakeBallOut(*player));
        if (now == old) continue;
        // Read before LetGo(), which clears the pressed state.
        const bool isHeld = button.btn->isPressed();
        Show(button, now);
        // Releasing stops a press meant for the old command from triggering the new one. If the
        // old command isn't in `filterCmds`, or IsDelayAction() is true for the change, the press
        // isn't released here.
        if (Contains(button.filterCmds, old) && !IsDelayAction(player, old, now)) {
            if (isHeld && IsGivenByHolding(old)) button.resting = old;
            LetGo(button);
            if (button.index < held.size()) held[button.index] = false;
        }
        // Resumes a held command. Suppose Defense is filtered and gives way to Shoot under a
        // resting finger: the button is released and `resting` becomes Defense. When Defense
        // returns and the finger hasn't left, the button counts as pressed again. `held` isn't set
        // here, so the press shows up at the next FetchBtnState().
        if (now != Command::None && now == button.resting) button.btn->set_isPressed(true);
    }
}

// None disables the button and empties its icon and caption. Otherwise the command's enum text
// serves as the sprite name and as the end of the key for its caption.
void UController::Show(Button& button, Command command) {
    const bool isLive = command != Command::None;
    button.cmd = command;
    if (button.btn) button.btn->set_enabled(isLive);
    if (button.icon) {
        button.icon->set_spriteName(isLive ? EnumText(command) : "");
        button.icon->MakePixelPerfect();
    }
    if (button.caption) {
        button.caption->set_text(isLive ? CommonFunction::GetConstString(Format("MATCH_COMMAND_{0}", command)) : "");
    }
}

// Halves the button's alpha, or restores it.
void UController::SetFaint(Button& button, bool isFaint) {
    Widget* const widget = button.btn->object().GetComponent<Widget>();
    // `ownAlpha` has a value exactly while the button is faint, so a repeated call does nothing.
    // Without this test, an alpha of 0.8 would drop to 0.4, then 0.2, frame after frame.
    if (!widget || isFaint == button.ownAlpha.has_value()) return;
    if (isFaint) {
        button.ownAlpha = widget->alpha();
        widget->set_alpha(widget->alpha() / 2);
    } else {
        widget->set_alpha(*std::exchange(button.ownAlpha, {}));
    }
}

// Needs a button whose `btn` isn't null; UpdateBtnCmd() skips the others.
void UController::LetGo(Button& button) {
    button.btn->set_isPressed(false);
    if (button.btn->isOn()) button.btn->SetState(ButtonState::Normal, true);
    button.set_pressEffectEnable(false);
}

// The result points into `m_btns`, so don't keep it beyond BindButtons() or OnDestroyed(), which
// replace or clear the entries.
UController::Button* UController::GetButton(Command command) {
    return FindIf(m_btns, [command](const Button& button) { return Contains(button.validCmds, command); });
}

// Shows or hides whichever button can have Shaking, wherever the key settings put it. It is active
// during a dribble move, or in eHold once `m_bMovedWithBall` is set. Without a player, it stays as
// it was.
void UController::RefreshFourthBtn(const Player* player) {
    const Button* const button = GetButton(Command::Shaking);
    if (!player || !button || !button->btn) return;
    const bool hasStopped = player->m_StateMachine->IsIn(PlayerStateType::eHold) && player->m_bMovedWithBall;
    button->btn->object().SetActive(hasStopped || player->IsDribbleMove());
}

// --- which buttons are held

void UController::FetchBtnState(InputManager::ButtonStates& flags) {
    // Flags beyond the last entry of `m_btns` keep the value they had.
    for (size_t i = 0; i < std::min(flags.size(), m_btns.size()); ++i) {
        flags[i] = m_btns[i].btn && m_btns[i].btn->isPressed();
        m_btns[i].set_pressEffectEnable(flags[i]);
    }
}

void UController::UpdateBtnState(const InputManager::ButtonStates& flags) {
    for (size_t i = 0; i < std::min(flags.size(), m_btns.size()); ++i) {
        Button& button = m_btns[i];
        if (button.btn) button.btn->set_isPressed(flags[i]);
        button.set_pressEffectEnable(flags[i]);
        if (button.icon && _button_highlight_template) {
            HightlightTime(flags[i], _button_highlight_template.get(), &button.icon->object());
        }
    }
}

// Resets only the button's state and glow. Unlike LetGo(), it doesn't call set_isPressed(false).
void UController::RefreshButtonState() {
    for (Button& button : m_btns) {
        if (button.btn && button.btn->isOn()) button.btn->SetState(ButtonState::Normal, true);
        button.set_pressEffectEnable(false);
    }
}

void UController::HightlightTime(bool on, const SceneObject* effectTemplate, SceneObject* icon) {
    if (!icon) return;
    // The copy is found by its name, so the template has to be called TapEffect. Finding it keeps
    // a button that is held for many frames from getting a second ring.
    SceneObject* const effect = icon->Find("TapEffect(Clone)");
    if (!on) {
        if (effect) effect->Destroy();
    } else if (!effect && effectTemplate) {
        SceneObject& ring = Instantiate(*effectTemplate, icon);
        MakePressRing(ring);
        AdjustDepth(ring, 1000);
    }
}

void UController::set_visible(bool visible) {
    object().SetActive(visible);
}

// Works through the Panel on the controller's own object and does nothing without one. Showing the
// controls again sets alpha 1, whatever it was before.
void UController::set_isTransparent(bool isTransparent) {
    if (Panel* const panel = object().GetComponent<Panel>()) panel->set_alpha(isTransparent ? 0 : 1);
}

}  // namespace hc
