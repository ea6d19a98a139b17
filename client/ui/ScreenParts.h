// Small components for the templates of screens.
#pragma once

#include <functional>
#include <string>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

// Shows the text for `key` in the player's language: as the placeholder if its object has an Input, otherwise in
// the object's label.
class TextKey : public Component {
public:
    std::string key;

protected:
    void OnCreated() override;
};

// Plays a click sound on the interface channel, so that the player's sound setting applies.
class ButtonSound : public Component, public TouchTarget {
public:
    std::string clip = "UI/Click";

protected:
    void OnClick() override;
};

// Shows the sprite "return_pressed" while a finger taps it, otherwise "return".
class ReturnButton : public Component {
public:
    void ButtonPressed(bool isPress);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    bool m_isPressed = false;
};

// Adapts the UI root whenever the window's size changes.
class FollowScreenShape : public Component {
protected:
    void OnUpdate(const StageTime& time) override;

private:
    Vector2 m_size;
};

// Shrinks its object while the display's aspect ratio exceeds `ratio`. Keeps a scale that a tween or a script has set.
class UIAdapt : public Component {
public:
    float ratio = 16.0f / 9;

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    Vector3 m_original;  // the object's scale before this component changed it
    Vector3 m_adapted;   // the scale that this component has set
};

// Sets its widget's width to fit the display.
class LoadBarAdaptive : public Component {
protected:
    void OnCreated() override;
};

// When its object or the child "ButtonClose" is clicked, destroys the object's parent, and then calls closeCallBack.
class UICloseOnClick : public Component {
public:
    std::function<void()> closeCallBack;

    void SelfClicked();

protected:
    void OnStarted() override;

private:
    Subscription m_clicked;
};

}  // namespace hc
