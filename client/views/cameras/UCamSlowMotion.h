// Slow motion. UCamSlowMotionMgr, a component of the main camera, plays a schedule: a list of speeds, each with its
// duration in real time. UCamSlowMotion, a component in an effect's XML template, starts such a schedule. The client
// multiplies the speed with other factors.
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

    // Starts a slow motion with the speed `rate`, and ends any current one. With `smoothFade` the speed returns to 1 in
    // five steps.
    void SetSlowMotionSimple(float duration, float rate, bool smoothFade);
    // Starts a slow motion with several speeds, one after the other, and ends any current one.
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
    // Slow motion starts each time the effect is enabled, not only once, because effects are reused from pools.
    void OnEnabled() override { m_isDue = true; }
    void OnUpdate(const StageTime& time) override;

private:
    bool m_isDue = false;
};

}  // namespace hc
