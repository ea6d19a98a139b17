// Raises an event when a collider enters its box, which is the BoxCollider on the same object. At each fixed step that
// box is compared with all other colliders in the scene, except those of widgets and of other trigger boxes.
#pragma once

#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/touch/BoxCollider.h"

namespace hc {

// Whether two boxes overlap in the world, however they are rotated.
bool Overlap(const BoxCollider& a, const BoxCollider& b);

class TriggerBox : public Component {
public:
    Event<BoxCollider&> onEntered;  // raised once each time a collider enters

protected:
    void OnFixedStep(const StageTime& time) override;
    void OnDisabled() override { m_inside.clear(); }

private:
    std::vector<Ref<BoxCollider>> m_inside;
};

}  // namespace hc
