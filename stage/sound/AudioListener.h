// The ears of the scene. Without one nothing is heard; when there are several, the first one listens. The volume is that
// of all sound, and belongs to the program: it can be set before there is a listener, and outlives it.
#pragma once

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class AudioListener : public Component {
public:
    static float volume();  // 0 to 1
    static void set_volume(float volume);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate(const StageTime& time) override;

private:
    Subscription m_paused;
};

}  // namespace hc
