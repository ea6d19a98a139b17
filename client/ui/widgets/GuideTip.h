// A speech bubble with advice. It has a text, a button, a mark for "there is more", the coach's portrait, and an area
// that covers the whole screen and takes taps. In the bubble's XML template, these parts are named Tip, Button, Next,
// Instructor and FullscreenHitArea; only Tip is required. Releasing the space key calls the click handlers of Button
// and FullscreenHitArea, even if these parts are hidden.
#pragma once

#include <functional>
#include <string>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class GuideTip : public Component {
public:
    using OnClick = std::function<void(SceneObject* sender)>;

    std::string tip() const;
    void set_tip(const std::string& text);
    std::string firstButtonText() const;
    void set_firstButtonText(const std::string& text);

    bool firstButtonVisible() const { return IsShown("Button"); }
    void set_firstButtonVisible(bool isVisible) { ShowPart("Button", isVisible); }
    bool nextButtonVisible() const { return IsShown("Next"); }
    void set_nextButtonVisible(bool isVisible) { ShowPart("Next", isVisible); }
    bool enableFullscreenClick() const { return IsShown("FullscreenHitArea"); }
    void set_enableFullscreenClick(bool isOn) { ShowPart("FullscreenHitArea", isOn); }

    bool instructorVisible() const { return IsShown("Instructor"); }
    void set_instructorVisible(bool isVisible) { ShowPart("Instructor", isVisible); }
    std::string instructor() const;
    void set_instructor(const std::string& spriteName);  // also sets the portrait to the sprite's original size
    Vector3 instructorPos() const;
    void set_instructorPos(const Vector3& position);

    OnClick onFirstButtonClick;
    OnClick onFullscreenClick;

    void Show();  // the bubble stays hidden while GIS_RECORD_VEDIO_HIDE_PART() returns true
    void Hide();
    // Hides the bubble after `delay` seconds. Hide() cancels this, but Show() doesn't.
    void AutoHide(float delay);

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    // Throws MissingError if the bubble's XML template has no such part.
    template <class T>
    T& Part(std::string_view name) const;
    bool IsShown(std::string_view name) const;  // false if there is no such part
    void ShowPart(std::string_view name, bool isShown);
    Routine HideAfter(float delay);

    Subscription m_buttonClick, m_screenClick;
};

}  // namespace hc
