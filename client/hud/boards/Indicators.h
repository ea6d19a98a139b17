// Two small indicators in a corner of the HUD, updated every three seconds: the battery, and the server's latency.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class Indicator : public Component {
protected:
    void OnStarted() override;
    void OnDestroyed() override;

    virtual void Read() = 0;
};

class ButtonBattery : public Indicator {
protected:
    void Read() override;
};

class ButtonWifi : public Indicator {
public:
    void ShowLatency(int milliseconds);

protected:
    void OnCreated() override;
    void Read() override;

private:
    // Latencies in milliseconds below which the icon is green, or yellow. Without these settings the icon stays hidden.
    float greenMax = 0;
    float yellowMax = 0;
    bool m_hasLimits = false;
};

}  // namespace hc
