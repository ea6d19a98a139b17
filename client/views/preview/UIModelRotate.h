// Turns a model while a finger drags over the model's parent object.
#pragma once

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class UIModelRotate : public Component {
public:
    float speed = 0.5f;  // degrees per unit of the drag

protected:
    void OnEnabled() override;
    void OnDisabled() override { m_drags = {}; }

private:
    Subscription m_drags;
};

}  // namespace hc
