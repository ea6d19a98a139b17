// Two small gauges in a corner of the HUD, which look at their source every three seconds: the battery, and how long
// the server takes to answer.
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
    // Milliseconds below which it is green, and yellow. Without these settings it stays hidden.
    float greenMax = 0;
    float yellowMax = 0;
    bool m_hasLimits = false;
};

}  // namespace hc
