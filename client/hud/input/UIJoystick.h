// The joystick on the screen. Its object is the area that a finger may press. The stick moves to the finger, and then
// the thumb, its movable part, follows the finger up to `radius`.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class Sprite;

class UIJoystick : public Component, public TouchTarget {
public:
    // The thumb's offset from the stick's middle; zero within the dead zone.
    Vector2 position;
    void ResetJoystick();

    // --- set in the XML template
    Ref<SceneObject> target;  // the thumb, which follows the finger
    Vector3 scale = Vector3::one;
    float radius = 40;
    float deadZone = 2;
    bool normalize = false;
    bool centerOnPress = true;
    float range = 0.3f;                             // how far the stick moves towards a finger, in world units
    std::vector<Ref<SceneObject>> widgetsToCenter;  // widgets that move with the stick
    Ref<Sprite> circleSpeedUp;                      // lights up when the thumb is at the rim
    Colour colSpeedHighlight = Colour32{245, 252, 126, 255};
    Colour colWhite;
    float doubleTapTimeWindow = 0.5f;
    Ref<SceneObject> doubleTapMessageTarget;
    std::string doubleTabMethodeName;

    int tapCount = 0;

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override;
    void OnPress(bool isDown) override;
    void OnDrag(Vector2 delta) override;
    bool usesDrags() const override { return true; }

private:
    void CountTap();
    void Grip();
    Vector3 TouchPoint() const;
    void PlaceThumb(Vector3 offset);
    void MoveWidgetsTo(const Vector3& place) const;
    void FollowKeys();
    void ShowDeflection();

    bool mPressed = false;
    bool m_isUnread = false;        // whether the stick was pushed since the match last read `position`
    int m_finger = 0;               // the last finger that has pressed the stick
    std::optional<Vector3> m_home;  // local position before the press, because `widgetsToCenter` may contain the stick
    Vector3 userInitTouchPos;       // world position from which the thumb's offset is measured
    double lastTapTime = 0;
    Ref<SceneObject> dragDirEffect;
    bool m_followsKeys = false;  // while a video is recorded, the stick follows W, A, S and D instead of a finger
    Vector2 dragDelta;           // while a video is recorded: direction of the held keys W, A, S and D
};

}  // namespace hc
