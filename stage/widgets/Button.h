// A button. It shows its state by shading its widget and everything below that widget, and by `pressedSprite` and
// `disabledSprite` if these are set. While the component is off, the button looks disabled and doesn't click. While the
// finger that holds the button is elsewhere or scrolls a list, the button looks normal, because it won't click.
// While the finger drags a copy of the button, the button itself stays dark.
#pragma once

#include <memory>
#include <string>

#include "base/Event.h"
#include "stage/maths/Colour.h"
#include "stage/objects/BoundCalls.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class Widget;
struct AudioClip;

enum class ButtonState { Normal, Pressed, Disabled };
HC_ENUM_NAMES(ButtonState, Normal, Pressed, Disabled)

class Button : public Component, public TouchTarget {
public:
    Event<SceneObject&> onClick;
    BoundCalls clickCalls;  // functions that an XML template has chosen, called after onClick

    Ref<Widget> target;  // shows the state; nullptr: the object's own widget
    Colour pressedShade = {0.72f, 0.72f, 0.76f, 1};
    Colour disabledShade = {0.5f, 0.5f, 0.55f, 1};
    std::string pressedSprite, disabledSprite;
    float fadeSeconds = 0.08f;

    // Whether the button is held down. Setting it to false releases the button, even if the finger stays. Switching the
    // component off and on again doesn't release it.
    bool isPressed() const { return m_isPressed && isOn(); }
    void set_isPressed(bool isPressed);

    ButtonState state() const { return m_state; }
    void SetState(ButtonState state, bool atOnce = false);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate(const StageTime& time) override;
    void OnPress(bool isDown) override { set_isPressed(isDown); }
    void OnClick() override;

private:
    Widget* Target() const;
    const Colour& ShadeOf(ButtonState state) const;
    ButtonState StateOfPress() const;

    bool m_isPressed = false;
    bool m_isLeft = false;  // the finger is elsewhere, or has begun a drag
    ButtonState m_state = ButtonState::Normal;
    Colour m_from;
    float m_progress = 1;  // 0: the shade is still m_from; 1: it is that of the state
    std::string m_normalSprite;
};

// Makes its object shrink a little while a finger taps it, and spring back. The object's touch area doesn't shrink.
class PressScale : public Component {
public:
    float pressedScale = 0.92f;
    float seconds = 0.1f;

    float scale() const { return m_scale; }

protected:
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override { Apply(1); }

private:
    void Apply(float scale);

    float m_scale = 1;
};

// Plays a sound when its object is clicked, unless the object has a button that is off. The sound plays to its end,
// even if the click closes the screen.
class ClickSound : public Component, public TouchTarget {
public:
    std::shared_ptr<const AudioClip> clip;
    float volume = 1;

protected:
    void OnClick() override;
};

}  // namespace hc
