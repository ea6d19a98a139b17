// A close-up: after a wait the camera flies to a point above and before a target, stays there a while, and is then the
// follow camera's again. That one moves it on in each frame.
#pragma once

#include <vector>

#include "base/EnumNames.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

enum class ZoomType { eMatch, eGoal, ePlayerCloseUp, eMax };
HC_ENUM_NAMES(ZoomType, eMatch, eGoal, ePlayerCloseUp, eMax)

struct ZoomParam {
    float m_zoomSpeed = 3;     // metres a second
    float m_distance = 3;      // from the target
    float m_targetAngle = 30;  // degrees above it
    float m_timeDelay = 0;     // seconds before the flight
    float m_timeZoomStay = 1.5f;
};

class UCamZoomMgr : public Component {
public:
    // By ZoomType; a kind without an entry takes the defaults. In a template: the five numbers of each, "|" between.
    std::vector<ZoomParam> m_zoomParam;

    bool m_bZoomState() const { return m_phase != Phase::Idle; }
    // In place of one that is running.
    void SetZoom(const Vector3& target, ZoomType type);
    void ReleaseZoom() { m_phase = Phase::Idle; }
    void Advance(float deltaTime);

private:
    enum class Phase { Idle, Waiting, Flying, Staying };

    void Enter(Phase phase, float seconds);
    void BeginFlight();

    Phase m_phase = Phase::Idle;
    float m_phaseLength = 0;
    float m_phaseTime = 0;
    Vector3 m_zoomTarget;
    ZoomParam m_curZoomParam;
    Vector3 m_targetPos;
    Vector3 m_targetToCamera;
    Vector3 m_beginZoomPos;
    Vector3 m_beginZoomDir;
};

}  // namespace hc
