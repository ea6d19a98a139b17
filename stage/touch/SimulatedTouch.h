// The base of simulated fingers that follow keys, so that a touch game can be played with a keyboard. TouchInput
// reports them like real fingers. A finger lands only where its own object is uppermost, so it never presses a popup.
// While a text is being typed, there are no simulated fingers.
#pragma once

#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class TouchInput;
class UICamera;

class SimulatedTouch : public Component {
public:
    // Updates all simulated fingers. UICamera calls it before it reads a frame's touches.
    static void MoveAll(const UICamera& camera);

protected:
    void OnEnabled() override { s_all.push_back(this); }
    void OnDisabled() override;

    // Lands, moves or lifts the finger, as the keys of this frame say.
    virtual void FollowKeys(const TouchInput& input, const UICamera& camera) = 0;

    bool isDown() const { return m_isDown; }
    void Land(const UICamera& camera);  // on the centre of its object
    void MoveTo(Vector2 localPoint, const UICamera& camera);
    void Lift(bool isCancelled = false);

private:
    Vector2 OnScreen(Vector2 localPoint, const UICamera& camera) const;
    int64_t device() const;

    static inline std::vector<SimulatedTouch*> s_all;
    bool m_isDown = false;
};

}  // namespace hc
