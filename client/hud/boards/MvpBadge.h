// The best player's badge: it springs up in the middle of the screen, then flies to him and shrinks away.
#pragma once

#include <functional>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class MvpBadge : public Component {
public:
    void Show(const SceneObject* figure, std::function<void()> onArrived);

private:
    void Fly();

    Ref<const SceneObject> m_figure;
    std::function<void()> m_onArrived;
    Subscription m_arrival;
};

}  // namespace hc
