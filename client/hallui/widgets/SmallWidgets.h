// Widgets of a few lines each: dots for pages, a swipe, the way to matches against the computer, and an aid for authors.
#pragma once

#include <functional>
#include <vector>

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Sprite;

// A dot for each page, in the Grid beside it.
class UIDragPageNum : public Component {
public:
    Ref<SceneObject> goDuplicate;

    // Pages count from 0; beyond the last one no dot is white.
    void SetPage(int32_t page, int32_t total);

protected:
    void OnStarted() override;

private:
    void MakeDots();

    std::vector<Ref<Sprite>> arPageIcon;
    int32_t nTotalPage = 0;
};

// Tells of a finger that is drawn sideways, anywhere on the screen. To the left it tells at each further move.
class SliderDectector : public Component {
public:
    int32_t adjust = 200;  // pixels
    std::function<void()> leftDlg, rightDlg;

protected:
    void OnUpdate(const StageTime& time) override;

private:
    float m_anchor = 0;
};

// Has one handler for each of its buttons "Close", "Career" and "Tour".
class PVEEntrance : public Component {
public:
    using Handler = std::function<void(SceneObject*)>;
    Handler onClose, onCareer, onTour;

protected:
    void OnCreated() override;

private:
    void Connect(std::string_view button, const Handler& handler);
};

// Shows the render queue of its object's material, for whoever inspects it.
class ShowProp : public Component {
public:
    int32_t intProp = 0;

protected:
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
