// Two cameras for looking at a scene while it is made.
#pragma once

#include "stage/maths/Quaternion.h"
#include "stage/objects/Component.h"

namespace hc {

// Circles its target. Alt with the left button turns it; the wheel, or Alt and Control with the middle button, brings it
// nearer.
class UCamCtrl_Max : public Component {
public:
    Ref<SceneObject> target;  // none: a point `distance` ahead
    Vector3 targetOffset;
    float distance = 5;
    float maxDistance = 20;
    float minDistance = 0.6f;
    float xSpeed = 200;
    float ySpeed = 200;
    int yMinLimit = -80;  // degrees
    int yMaxLimit = 80;
    int zoomRate = 40;
    float zoomDampening = 5;

    void Init();
    static float ClampAngle(float angle, float min, float max);

protected:
    void OnEnabled() override { Init(); }
    void OnLateUpdate(const StageTime& time) override;

private:
    float xDeg = 0, yDeg = 0;
    float currentDistance = 0, desiredDistance = 0;
    Vector2 m_pointer;
};

// Keeps behind its target and above it, and swings round softly when that turns.
class SmoothFollowTarget : public Component {
public:
    Ref<SceneObject> target;
    float distance = 10;
    float height = 5;
    float heightDamping = 2;
    float rotationDamping = 3;
    float followAngle = 0;  // degrees aside
    int canFollow = 1;      // otherwise it only keeps the offset `move`
    Vector3 move;

    void setCanFollow() { canFollow = 0; }

protected:
    void OnLateUpdate(const StageTime& time) override;
};

}  // namespace hc
