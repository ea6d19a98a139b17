// The stick. Its object is the area in which a finger may land; the stick comes to meet it, and from then on the thumb
// follows the finger as far as `radius` lets it.
#pragma once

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

    // --- from the template
    Ref<SceneObject> target;  // the thumb
    Vector3 scale = Vector3::one;
    float radius = 40;
    float deadZone = 2;
    bool normalize = false;
    bool centerOnPress = true;
    float range = 0.3f;                             // how far from home the stick comes to a finger, in the world
    std::vector<Ref<SceneObject>> widgetsToCenter;  // what comes along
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

private:
    void CountTap();
    Vector3 TouchPoint() const;
    void PlaceThumb(Vector3 offset);
    void MoveWidgetsTo(const Vector3& place) const;
    void FollowKeys();
    void ShowDeflection();

    bool mPressed = false;
    bool m_isUnread = false;  // pushed since the match looked at it
    int m_finger = 0;
    Vector3 userInitTouchPos;  // in the world: from where the offset is measured
    double lastTapTime = 0;
    Ref<SceneObject> dragDirEffect;
    bool m_isFilmed = false;  // then it follows W, A, S and D, and no finger
    Vector2 dragDelta;        // of those keys
};

}  // namespace hc
