// Receives the sounds of the scene. Without a listener nothing is heard; if there are several, only the first one
// counts. `volume` is the master volume. It belongs to the program, so it can be set before there is a listener, and
// outlives it.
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
