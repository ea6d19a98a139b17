// A switch: a click turns it on or off. Of those that share a group number, one is on at a time.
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

    Ref<Widget> mark;  // seen while it is on
    int group = 0;     // 0: none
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
