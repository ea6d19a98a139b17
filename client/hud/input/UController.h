// The stick and the five buttons. What a button stands for changes with the play: the table "KeySetting" gives each a
// list of commands, and in every frame it shows the first of those that are valid now, or goes dark.
#pragma once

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
        Ref<hc::Button> btn;  // none for a row of the table that found no button
        Ref<Sprite> icon;
        Ref<Label> caption;         // the command in a word, if the template has a place for it
        Ref<SceneObject> effectBg;  // glows while it is held
        Command cmd = Command::None;
        Command resting = Command::None;  // what a finger held that is still there, though the button changed
        std::vector<Command> validCmds;
        std::vector<Command> filterCmds;  // a finger's hold ends when one of these gives way to another command

        void set_pressEffectEnable(bool enable);
    };

    // Shows the first of these that each button serves. One whose meaning changes under a finger is no longer `held`.
    void UpdateBtnCmd(const std::vector<Command>& valid, const Player* player, InputManager::ButtonStates& held);
    // Which buttons are held; and the reverse, for a replay that shows what was pressed.
    void FetchBtnState(InputManager::ButtonStates& flags);
    void UpdateBtnState(const InputManager::ButtonStates& flags);
    // Puts a ring of that template around an icon, or takes it away.
    static void HightlightTime(bool on, const SceneObject* effectTemplate, SceneObject* icon);
    // The one that serves a command, or none.
    Button* GetButton(Command command);
    void RefreshButtonState();
    void RefreshFourthBtn(const Player* player);
    void set_visible(bool visible);
    // Out of the picture of a show; a thumb that rests on the stick keeps it.
    void set_isVeiled(bool isVeiled);

    std::vector<Button> m_btns;

    // From the template: what the player may move about in the settings.
    Ref<SceneObject> joystick;
    std::vector<Ref<SceneObject>> btns;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void BindButtons(const std::vector<KeySetting>& rows);
    void ApplyLayoutPreferences();
    static void Show(Button& button, Command command);
    static void LetGo(Button& button);

    Ref<SceneObject> _button_highlight_template;
    bool m_wasMultiTouch = false;  // the screen, before it was for two thumbs
};

}  // namespace hc
