// Bars that show a value from 0 to 1. A ProgressBar only shows it, a Slider can be dragged, and a ScrollBar shows which
// part of a list is visible.
#pragma once

#include "base/Event.h"
#include "stage/objects/BoundCalls.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class Widget;

enum class BarDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
HC_ENUM_NAMES(BarDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

class ProgressBar : public Component {
public:
    // The bar that is raising onChange, for handlers that serve several bars. Otherwise nullptr.
    static ProgressBar* Current() { return s_current; }
    Event<float> onChange;  // the value has changed, by a finger or by code
    BoundCalls changeCalls;

    Ref<Widget> fill;        // squeezed into the part up to the value
    Ref<SceneObject> thumb;  // placed where the fill ends
    BarDirection direction = BarDirection::LeftToRight;
    int steps = 0;  // 0: any value; 5: 0, 0.25, 0.5, 0.75, 1

    float value() const { return m_value; }
    void set_value(float value);

protected:
    void OnEnabled() override { Show(); }
    void OnLayout() override;
    virtual void Show();
    void ShowPart(float from, float to);
    bool isVertical() const { return direction >= BarDirection::BottomToTop; }
    bool isReversed() const { return direction == BarDirection::RightToLeft || direction == BarDirection::TopToBottom; }

private:
    static inline ProgressBar* s_current = nullptr;
    float m_value = 0;
    float m_length = 0;  // the bar's length when the thumb was last placed
};

class Slider : public ProgressBar, public TouchTarget {
public:
    Event<float> onDragFinished;  // not raised after a tap, which only changes the value

protected:
    void OnPress(bool isDown) override;
    void OnDrag(Vector2 delta) override { FollowTouch(); }
    void OnDragEnd() override { onDragFinished(value()); }
    bool usesDrags() const override { return true; }
    // Returns the position of the touch along the bar: 0 at its beginning, 1 at its end.
    float TouchedPart() const;
    virtual void FollowTouch() { set_value(TouchedPart()); }
};

// The fill of a ScrollBar is the part that moves. Its length shows how much of the list is visible.
class ScrollBar : public Slider {
public:
    float barSize() const { return m_barSize; }  // visible part of the list, up to 1
    void set_barSize(float size);

protected:
    void OnPress(bool isDown) override;
    void FollowTouch() override;
    void Show() override;

private:
    float m_barSize = 1;
    // Distance from the beginning of the fill to the finger that drags the fill, as a fraction of the bar's length.
    float m_dragOffset = 0;
};

}  // namespace hc
