// Slow motion: the main camera keeps a schedule of rates, counted in real time, and an effect's template may ask for
// one. The client multiplies the rate with whatever else decides its pace.
#pragma once

#include <vector>

#include "stage/objects/Component.h"

namespace hc {

struct CamSlowMotionNode {
    float m_fDuration = 0;  // seconds
    float m_fSlowRate = 1;
};

class UCamSlowMotionMgr : public Component {
public:
    using CamSlowMotionParam = std::vector<CamSlowMotionNode>;

    // Both in place of one that runs. With `smoothFade` it comes back to full pace in five steps.
    void SetSlowMotionSimple(float duration, float rate, bool smoothFade);
    void SetSlowMotion(CamSlowMotionParam param);
    void Reset();

protected:
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override { Reset(); }

private:
    CamSlowMotionParam m_Param;
    double m_fRealTimeAtStart = 0;
};

class UCamSlowMotion : public Component {
public:
    float fDurationSec = 0;
    float fSlowRate = 1;
    bool bSmoothFade = false;

protected:
    // Each time, since effects come from pools.
    void OnEnabled() override { m_isDue = true; }
    void OnUpdate(const StageTime& time) override;

private:
    bool m_isDue = false;
};

}  // namespace hc
