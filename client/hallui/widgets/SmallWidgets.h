// Small widgets: page dots, a swipe detector, the menu for matches against the computer, and a debugging aid for people
// who edit XML templates.
#pragma once

#include <functional>
#include <vector>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Sprite;

// Shows a dot for each page, in the Grid on the same object.
class UIDragPageNum : public Component {
public:
    Ref<SceneObject> goDuplicate;

    // Makes the dot of the current page white, and all others grey. Pages count from 0.
    void SetPage(int32_t page, int32_t total);

protected:
    void OnStarted() override;

private:
    void MakeDots();

    std::vector<Ref<Sprite>> arPageIcon;
    int32_t nTotalPage = 0;
};

// Detects swipes to the left and to the right, anywhere on the screen. During a long swipe to the left, every further
// move calls `leftDlg` again.
class SliderDectector : public Component {
public:
    int32_t adjust = 200;  // minimum length of a swipe, in pixels
    std::function<void()> leftDlg, rightDlg;

protected:
    void OnUpdate(const StageTime& time) override;

private:
    float m_anchor = 0;
};

// The menu for matches against the computer. It has a handler for each of its buttons "Close", "Career" and "Tour".
class PVEEntrance : public Component {
public:
    using Handler = std::function<void(SceneObject*)>;
    Handler onClose, onCareer, onTour;

protected:
    void OnCreated() override;

private:
    void Connect(std::string_view button, const Handler& handler);
};

// Copies the render queue of its object's material to `intProp`, where people who edit XML templates can inspect it.
class ShowProp : public Component {
public:
    int32_t intProp = 0;

protected:
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
