// A switch that a click turns on or off. Of the toggles with the same group number, only one is on at a time.
#pragma once

#include "base/Event.h"
#include "stage/objects/BoundCalls.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class Widget;

class Toggle : public Component, public TouchTarget {
public:
    Event<Toggle&> onChange;
    BoundCalls changeCalls;

    Ref<Widget> mark;  // visible while the toggle is on
    int group = 0;     // 0: no group
    bool canAllBeOff = false;

    bool value() const { return m_value; }
    void set_value(bool value);

protected:
    void OnEnabled() override { ShowMark(); }
    void OnClick() override;

private:
    void ShowMark();

    bool m_value = false;
};

}  // namespace hc
