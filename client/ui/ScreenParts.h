// Small components that templates of screens carry. None keeps anything beyond its own object.
#pragma once

#include <functional>
#include <string>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

// Gives its label the text of a key, in the player's language; beside an Input it gives that its placeholder.
class TextKey : public Component {
public:
    std::string key;

protected:
    void OnCreated() override;
};

// Lets a click be heard on the interface's channel, so that the player's switch for sounds counts.
class ButtonSound : public Component, public TouchTarget {
public:
    std::string clip = "UI/Click";

protected:
    void OnClick() override;
};

// Shows the sprite "return", or "return_pressed".
class ReturnButton : public Component, public TouchTarget {
public:
    void ButtonPressed(bool isPress);

protected:
    void OnPress(bool isDown) override { ButtonPressed(isDown); }
};

// On the UI root: fits it anew whenever the window gets another shape.
class FollowScreenShape : public Component {
protected:
    void OnUpdate(const StageTime& time) override;

private:
    Vector2 m_size;
};

// Shrinks its object on screens that are wider than `ratio`.
class UIAdapt : public Component {
public:
    float ratio = 16.0f / 9;

protected:
    void OnStarted() override;
};

// Takes its widget's width from the screen's.
class LoadBarAdaptive : public Component {
protected:
    void OnCreated() override;
};

// A click on it, or on its child "ButtonClose", destroys its parent and then calls back.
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
