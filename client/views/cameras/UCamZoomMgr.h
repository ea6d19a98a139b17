// A close-up. After a delay the camera flies to a point above a target, on the same side of it as the follow camera,
// and stays there for a while. Then the follow camera takes over again. Until then, the follow camera calls Advance()
// in each frame.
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
    float m_distance = 3;      // metres from the target
    float m_targetAngle = 30;  // degrees above the target
    float m_timeDelay = 0;     // seconds before the camera begins to move
    float m_timeZoomStay = 1.5f;
};

class UCamZoomMgr : public Component {
public:
    // Indexed by ZoomType; a type without an entry has the defaults. In an XML template, an entry is written as its
    // five numbers, and "|" separates two entries.
    std::vector<ZoomParam> m_zoomParam;

    bool m_bZoomState() const { return m_phase != Phase::Idle; }
    // Starts a close-up, and ends any current one.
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
