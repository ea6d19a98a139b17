// A box that notices what comes into it. Its place and size are those of the BoxCollider beside it; at each fixed step
// it is compared with all other colliders in the scene, except those of widgets and of other such boxes.
#pragma once

#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/touch/BoxCollider.h"

namespace hc {

// Whether two boxes share a place in the world, however they are turned.
bool Overlap(const BoxCollider& a, const BoxCollider& b);

class TriggerBox : public Component {
public:
    Event<BoxCollider&> onEntered;  // once, until it has left again

protected:
    void OnFixedStep(const StageTime& time) override;
    void OnDisabled() override { m_inside.clear(); }

private:
    std::vector<Ref<BoxCollider>> m_inside;
};

}  // namespace hc
