// The stick and the five buttons. A button's command changes with the play. The table "KeySetting" says which commands
// each button can have. In every frame, the button shows the first of these in the list of valid commands (see
// ValidCommands.h). If none is valid, the button is disabled.
#pragma once

#include <optional>
#include <vector>

#include "client/hud/input/InputManager.h"
#include "matchcore/terms/Command.h"
#include "stage/objects/Component.h"

namespace hc {

class Button;
class Label;
class Player;
class Sprite;
struct KeySetting;

class UController : public Component {
public:
    struct Button {
        size_t index = 0;
        Ref<hc::Button> btn;  // the button itself; nullptr if the XML template has none
        Ref<Sprite> icon;
        Ref<Label> caption;         // shows the command's name; nullptr if the XML template has none
        Ref<SceneObject> effectBg;  // glows while the button is held
        Command cmd = Command::None;
        Command resting = Command::None;  // command that the finger still holds, although the button shows another one
        std::vector<Command> validCmds;
        std::vector<Command> filterCmds;  // when one of these is replaced by another command, the button is released
        std::optional<float> ownAlpha{};  // only while the button is faint: its alpha before that

        void set_pressEffectEnable(bool enable);
    };

    // Shows on each button the first command in `valid` that this button can have. If a button is released because its
    // command has changed, its flag in `held` is cleared.
    void UpdateBtnCmd(const std::vector<Command>& valid, const Player* player, InputManager::ButtonStates& held);
    // Reads which buttons are held.
    void FetchBtnState(InputManager::ButtonStates& flags);
    // Sets which buttons are held. Only tests use this.
    void UpdateBtnState(const InputManager::ButtonStates& flags);
    // Adds a copy of `effectTemplate` to an icon, or removes that copy.
    static void HightlightTime(bool on, const SceneObject* effectTemplate, SceneObject* icon);
    // Returns the button that serves a command, or nullptr.
    Button* GetButton(Command command);
    void RefreshButtonState();
    void RefreshFourthBtn(const Player* player);
    void set_visible(bool visible);
    // Hides the controls during a cutscene by making them transparent. Deactivating them would release a stick that the
    // player holds.
    void set_isTransparent(bool isTransparent);

    std::vector<Button> m_btns;

    // The controls that a settings screen can move. This repository has no such screen. These references are set in the
    // XML template.
    Ref<SceneObject> joystick;
    std::vector<Ref<SceneObject>> btns;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void BindButtons(const std::vector<KeySetting>& rows);
    void ApplyLayoutPreferences();
    static void Show(Button& button, Command command);
    static void SetFaint(Button& button, bool isFaint);
    static void LetGo(Button& button);

    Ref<SceneObject> _button_highlight_template;
    bool m_wasMultiTouch = false;  // UICamera::multiTouch before this controller switched it on
};

}  // namespace hc
