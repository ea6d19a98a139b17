// Two cameras for viewing a scene during its development.
#pragma once

#include "stage/maths/Quaternion.h"
#include "stage/objects/Component.h"

namespace hc {

// A camera that circles its target. Dragging with Alt and the left mouse button rotates it. The mouse wheel changes its
// distance, and so does dragging with Alt, Control and the middle button.
class UCamCtrl_Max : public Component {
public:
    Ref<SceneObject> target;  // nullptr: a point `distance` ahead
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

// Follows behind and above its target, and swings round smoothly when the target turns.
class SmoothFollowTarget : public Component {
public:
    Ref<SceneObject> target;
    float distance = 10;
    float height = 5;
    float heightDamping = 2;
    float rotationDamping = 3;
    float followAngle = 0;  // added to the target's direction, in degrees
    int canFollow = 1;      // 1: follows behind the target; otherwise: stays at the offset `move` from the target
    Vector3 move;

    void setCanFollow() { canFollow = 0; }

protected:
    void OnLateUpdate(const StageTime& time) override;
};

}  // namespace hc
