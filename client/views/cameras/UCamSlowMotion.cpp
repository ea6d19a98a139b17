/*
 * Turns a schedule of speeds into the client's slow-motion rate. A schedule is stored with its
 * start in real time, each frame then looks up the entry for the time elapsed, and Reset()
 * restores the rate 1 at the end.
 */
#include "client/views/cameras/UCamSlowMotion.h"

#include "client/session/Client.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"

namespace hc {

namespace {

void SetRate(float rate) {
    if (Client* const client = Client::Current()) client->set_slowMotion(rate);
}

}  // namespace

void UCamSlowMotionMgr::SetSlowMotionSimple(float duration, float rate, bool smoothFade) {
    const int steps = smoothFade ? 5 : 1;
    CamSlowMotionParam schedule;
    // With smooth fading and a rate of 0.5, the speeds are 0.5, 0.6, 0.7, 0.8 and 0.9, each for a
    // fifth of the duration.
    for (int step = steps; step > 0; --step) {
        const float share = static_cast<float>(step) / static_cast<float>(steps);
        schedule.push_back({duration / static_cast<float>(steps), 1 - (1 - rate) * share});
    }
    SetSlowMotion(std::move(schedule));
}

void UCamSlowMotionMgr::SetSlowMotion(CamSlowMotionParam param) {
    Reset();
    m_Param = std::move(param);
    m_fRealTimeAtStart = World::Instance().time().realNow;
}

void UCamSlowMotionMgr::Reset() {
    // Touches the rate only if a schedule was running, because OnUpdate() also gets here in each
    // idle frame.
    if (!std::exchange(m_Param, {}).empty()) SetRate(1);
}

void UCamSlowMotionMgr::OnUpdate(const StageTime& time) {
    double left = time.realNow - m_fRealTimeAtStart;
    for (const CamSlowMotionNode& node : m_Param) {
        left -= node.m_fDuration;
        if (left < 0) return SetRate(node.m_fSlowRate);
    }
    Reset();
}

void UCamSlowMotion::OnUpdate(const StageTime& time) {
    if (!std::exchange(m_isDue, false)) return;
    const Camera* const camera = Camera::Main();
    if (auto* const manager = camera ? camera->object().GetComponent<UCamSlowMotionMgr>() : nullptr) {
        manager->SetSlowMotionSimple(fDurationSec, fSlowRate, bSmoothFade);
    }
}

}  // namespace hc
