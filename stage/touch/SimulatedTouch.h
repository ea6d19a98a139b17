// A finger that keys move, for playing with a keyboard what is made for thumbs. It goes through TouchInput like any
// other. It lands only where it reaches its own object, so it never presses what a popup has put there; and there is
// none while somebody types a text.
#pragma once

#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class TouchInput;
class UICamera;

class SimulatedTouch : public Component {
public:
    // The camera calls it before it looks at a frame's touches.
    static void MoveAll(const UICamera& camera);

protected:
    void OnEnabled() override { s_all.push_back(this); }
    void OnDisabled() override;

    // Lands, moves or lifts the finger, as the keys of this frame say.
    virtual void FollowKeys(const TouchInput& input, const UICamera& camera) = 0;

    bool isDown() const { return m_isDown; }
    void Land(const UICamera& camera);  // on the middle of its object
    void MoveTo(Vector2 localPoint, const UICamera& camera);
    void Lift(bool isCancelled = false);

private:
    Vector2 OnScreen(Vector2 localPoint, const UICamera& camera) const;
    int64_t device() const;

    static inline std::vector<SimulatedTouch*> s_all;
    bool m_isDown = false;
};

}  // namespace hc
