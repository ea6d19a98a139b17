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
    // Latencies in milliseconds. Below `greenMax` the icon is green, and below `yellowMax` yellow.
    float greenMax = 0;
    float yellowMax = 0;
    bool m_hasLimits = false;  // whether the settings contain both latencies; if not, the icon stays hidden
};

}  // namespace hc
